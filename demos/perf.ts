/*
 * Loads as many figures at once as the address asks for and shows the time this took. The address
 * holds the number: a change in the input only writes the hash, and the `hashchange` event then
 * redraws the page.
 */
import { kvxLoad } from '../src/player/kvxLoad'
import { showError } from './result'

const main = document.getElementById('main') as HTMLElement
const count = document.getElementById('count') as HTMLInputElement
const time = document.getElementById('time') as HTMLOutputElement

const usual = 10

async function show(n: number): Promise<void> {
  // Figures 0 to 13 come round again: n = 14 is titled "15 : fig0".
  const figRef = `fig${n % 14}`
  const title = document.createElement('h2')
  title.textContent = `${n + 1} : ${figRef}`
  const container = document.createElement('div')
  container.id = `container${n}`
  main.append(title, container)
  const size = { width: 640, height: 440, idSvg: `svg${n}` }
  // A failure is caught here, so `Promise.all` still waits for the other figures.
  await kvxLoad(container, size, { isEditable: false, figRef }).catch(showError)
}

/** How many figures the page's address asks for after "#". */
function asked(): number {
  // Without a hash this gives 10; "#abc" becomes NaN, which shows the error and also gives 10.
  const number = Number(location.hash.slice(1) || usual)
  if (Number.isInteger(number) && number >= 1 && number <= 250) return number
  showError(new Error(`${location.hash} : il faut un nombre de 1 à 250`))
  return usual
}

async function refresh(): Promise<void> {
  count.value = `${asked()}`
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
