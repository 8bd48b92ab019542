import '../src/player/elements'
import { kvxLoad } from '../src/player/kvxLoad'

await kvxLoad('fig1', { width: 500, height: 360 }, { isEditable: false, figRef: 'fig5' })
