import { kvxLoad } from '../player/kvxLoad'

const size = () => ({ width: window.innerWidth, height: window.innerHeight })
const fig = new URLSearchParams(location.hash.slice(1)).get('fig') ?? ''

const app = await kvxLoad('main', size(), {
  fig,
  pointsAuto: true,
  zoomOnWheel: true,
  translatable: true,
})
window.addEventListener('resize', () => {
  const { width, height } = size()
  app?.resize(width, height)
})
