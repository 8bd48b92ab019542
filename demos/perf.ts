import { kvxLoad } from '../src/player/kvxLoad'

const main = document.getElementById('main') as HTMLElement
const count = document.getElementById('count') as HTMLInputElement
const time = document.getElementById('time') as HTMLOutputElement

/** Loads as many figures as the page's address says after "#". */
async function refresh(): Promise<void> {
  count.value = location.hash.slice(1) || '10'
  main.replaceChildren()
  const start = performance.now()
  const loads = Array.from({ length: Number(count.value) }, (_, n) => {
    const container = document.createElement('div')
    container.id = `container${n}`
    main.append(container)
    const size = { width: 640, height: 440, idSvg: `svg${n}` }
    return kvxLoad(container, size, { isEditable: false, figRef: `fig${n % 14}` })
  })
  await Promise.all(loads)
  time.value = `${Math.round(performance.now() - start)} ms`
}

count.addEventListener('change', () => {
  location.hash = count.value
})
window.addEventListener('hashchange', refresh)
await refresh()
