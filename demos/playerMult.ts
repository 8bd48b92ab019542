/*
 * Puts two players on one page, one as an element configured by attributes, the other loaded by
 * `kvxLoad` into `fig1`.
 */
import '../src/player/elements'
import { kvxLoad } from '../src/player/kvxLoad'
import { small } from './small'

const player = document.createElement('korvantix-player')
for (const [name, value] of Object.entries({ fig: small(), width: '400', height: '250' }))
  player.setAttribute(name, value)
document.getElementById('small')?.append(player)

await kvxLoad('fig1', { width: 500, height: 360 }, { isEditable: false, figRef: 'fig5' })
