import { kvxLoad } from '../src/player/kvxLoad'

const asked = new URLSearchParams(location.search)
const app = await kvxLoad(
  'main',
  { width: 700, height: 480 },
  { isEditable: false, figRef: asked.get('fig') ?? 'fig0', translatable: true, useLens: true },
)
console.log('chargement ok, app :', app)
