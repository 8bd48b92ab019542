import { showError } from './result'

const folder = new URL('../dist/', location.href).href

try {
  // With an address of its own each time, a new build counts at once.
  const loader = `${folder}korvantix.js?${Date.now()}`
  const { kvxLoad } = await import(/* @vite-ignore */ loader)
  const typesetterBase = `${folder}parts/typesetter`
  await kvxLoad('main', { width: 1100, height: 680 }, { figRef: 'figRepOrthonorm', typesetterBase })
} catch (error) {
  showError(error)
  alert('Korvantix n’est pas correctement chargé')
}
