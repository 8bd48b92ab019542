import { kvxLoad } from '../player/kvxLoad'
import { readAddress } from './address'
import { keptOptions } from './options'

const size = () => ({ width: window.innerWidth, height: window.innerHeight })

const app = await kvxLoad('main', size(), {
  pointsAuto: true,
  zoomOnWheel: true,
  pwa: true,
  ...keptOptions(),
  ...readAddress(location.hash),
  translatable: true,
})
document.documentElement.lang = app?.getCurrentOptions().language ?? ''
window.addEventListener('resize', () => {
  const { width, height } = size()
  app?.resize(width, height)
})
