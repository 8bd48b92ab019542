import { kvxLoad } from '../src/player/kvxLoad'
import { showError } from './result'

const main = document.getElementById('main') as HTMLElement
const count = document.getElementById('count') as HTMLInputElement
const time = document.getElementById('time') as HTMLOutputElement

async function show(n: number): Promise<void> {
  const figRef = `fig${n % 14}`
  const title = document.createElement('h2')
  title.textContent = `${n + 1} : ${figRef}`
  const container = document.createElement('div')
  container.id = `container${n}`
  main.append(title, container)
  const size = { width: 640, height: 440, idSvg: `svg${n}` }
  await kvxLoad(container, size, { isEditable: false, figRef }).catch(showError)
}

/** Loads as many figures as the page's address says after "#". */
async function refresh(): Promise<void> {
  count.value = location.hash.slice(1) || '10'
  main.replaceChildren()
  const start = performance.now()
  await Promise.all(Array.from({ length: Number(count.value) }, (_, n) => show(n)))
  time.value = `${Math.round(performance.now() - start)} ms`
}

count.addEventListener('change', () => {
  location.hash = count.value
})
window.addEventListener('hashchange', refresh)
await refresh()
