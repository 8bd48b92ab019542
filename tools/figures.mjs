// All figures that come with the program on one sheet, as a page shows them.
// `node tools/figures.mjs sheet.png` draws all, with names after it only these.
import { openSheet } from './sheet.mjs'

const [file = 'figures.png', ...asked] = process.argv.slice(2)

const { page, close } = await openSheet(1830)
await page.evaluate(async asked => {
  const { figures } = await import('/src/player/figures/figures.ts')
  const { kvxLoad } = await import('/src/player/kvxLoad.ts')
  const { loadTextes } = await import('/src/player/loadTextes.ts')
  await loadTextes()
  const sheet = document.querySelector('main')
  sheet.style.cssText = 'display: grid; grid-template-columns: repeat(3, 600px); gap: 8px'
  const different = new Map(Object.keys(figures).map(name => [figures[name], name]))
  for (const figRef of asked.length > 0 ? asked : different.values()) {
    const cell = document.createElement('div')
    const place = document.createElement('div')
    cell.append(figRef, place)
    sheet.append(cell)
    const options = { figRef, isEditable: false }
    await kvxLoad(place, { width: 600, height: 400, idSvg: figRef }, options)
  }
}, asked)
await page.waitForTimeout(500)
await page.screenshot({ path: file, fullPage: true })
await close()
