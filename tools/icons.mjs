// All icons on one sheet, family by family, as the editor shows them and enlarged.
// `node tools/icons.mjs sheet.png` draws all, with names of families after it only these.
import { readdirSync } from 'node:fs'
import { root } from './install.mjs'
import { openSheet } from './sheet.mjs'

const size = 96
const [file = 'icons.png', ...asked] = process.argv.slice(2)
/**
 * With no names given, letters and pen are left out; they are drawn only when asked for by name. A
 * name without a file of its own adds nothing.
 */
const families = readdirSync(`${root}/src/editor/icons`)
  .map(name => name.replace('.ts', ''))
  .filter(name => (asked.length > 0 ? asked.includes(name) : !['letters', 'pen'].includes(name)))

const { page, close } = await openSheet(1200, '<div class="kvxEditor"></div>')
await page.evaluate(
  async ([families, size]) => {
    await import('/src/editor/editor.css')
    const { icon } = await import('/src/editor/icons.ts')
    const sheet = document.querySelector('.kvxEditor')
    sheet.style.cssText = 'display: block; container: none; overflow: visible; background: #fff'
    // Appends a new element to another and returns it, so that calls can build on each other.
    // Strings among the content become text.
    const add = (to, tag, style, ...content) => {
      const element = document.createElement(tag)
      element.style.cssText = style
      element.append(...content)
      to.append(element)
      return element
    }
    for (const family of families) {
      // The first export of a family's module is taken as its table of icons, whose keys are the
      // names that icon accepts.
      const names = Object.keys(Object.values(await import(`/src/editor/icons/${family}.ts`))[0])
      add(sheet, 'h3', 'margin: 10px 8px 0', family)
      const bar = add(sheet, 'div', 'display: flex; flex-wrap: wrap')
      for (const name of names) add(bar, 'div', 'padding: 7px', icon(name))
      const enlarged = add(sheet, 'div', 'display: flex; flex-wrap: wrap')
      for (const name of names) {
        // Asks for a second element, because one element can stand in only one place: appending
        // the small one here would take it out of the bar.
        const large = icon(name)
        large.style.cssText = `width: ${size}px; height: ${size}px; background: #f8f9fa`
        // With a size of 96 the cell is set to 112 pixels, which leaves some room for the name
        // under the icon.
        const cell = add(enlarged, 'div', `width: ${size + 16}px; padding: 6px; font-size: 10px`)
        cell.style.textAlign = 'center'
        cell.append(large, name)
      }
    }
  },
  [families, size],
)
await page.screenshot({ path: file, fullPage: true })
await close()
