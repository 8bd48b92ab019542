/*
 * Loads one figure in a player, then logs the player or the error.
 */
import { kvxLoad } from '../src/player/kvxLoad'

try {
  const size = { width: 1310, height: 714 }
  console.log('player', await kvxLoad('main', size, { isEditable: false, figRef: 'fig8' }))
} catch (error) {
  console.error(error)
}
