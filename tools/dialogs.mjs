// All dialogs of the editor on one sheet, in one language, about a figure that has every kind of object.
// `node tools/dialogs.mjs de sheet.png` makes sheet-1.png and so on of all; with words after it only of
// those whose names have one of them.
import { readdirSync } from 'node:fs'
import { root } from './install.mjs'
import { openSheet } from './sheet.mjs'

const [language = 'en', file = 'dialogs.png', ...asked] = process.argv.slice(2)

const width = 1900
/**
 * Only modules whose names end with Forms.ts are searched for forms. The list is made here because
 * the page cannot read folders.
 */
const files = readdirSync(`${root}/src/dialogs`).filter(name => name.endsWith('Forms.ts'))

const { page, close } = await openSheet(width)
/**
 * This function runs in the browser, where the variables of this script do not exist, so what it
 * needs is handed in as the array after it. Only plain data can come back, here the names and
 * messages of what failed.
 */
const missing = await page.evaluate(
  async ([language, asked, files]) => {
    const { kvxLoad } = await import('/src/player/kvxLoad.ts')
    const { loadTextes } = await import('/src/player/loadTextes.ts')
    // The formulas of that figure are written in French.
    await loadTextes('fr')
    const { everything } = await import('/src/objects/everything.ts')
    const { ask } = await import('/src/dialogs/ask.ts')
    const { modification } = await import('/src/dialogs/modification.ts')
    const { tools } = await import('/src/tools/tools.ts')
    const { commandsOf } = await import('/src/editor/commands.ts')

    // The figure is built and turned into its code while the French texts are loaded; the next
    // line replaces them with those of the language asked for.
    const fig = everything().getBase64Code()
    await loadTextes(language)

    const sheet = document.querySelector('main')
    const place = document.createElement('div')
    sheet.before(place)
    const size = { width: 1200, height: 900, idSvg: 'sheet' }
    const options = { language, fig, level: 3 }
    const app = await kvxLoad(place, size, options)
    const editor = app.dialogs.parentElement
    const shown = document.createElement('div')
    // The copies stand outside the running editor, so their container takes over its class and
    // text direction to be styled alike.
    shown.className = editor.className
    shown.dir = getComputedStyle(app.dialogs).direction
    shown.style.cssText =
      'display: flex; flex-wrap: wrap; align-items: start; gap: 16px; background: #fff; ' +
      'container: none; overflow: visible; width: auto; height: auto; padding: 8px'
    sheet.append(shown)

    // Upper and lower case count, and a part of a name is enough: "Circ" finds "Circle" but "circ"
    // does not.
    const wanted = name => asked.length === 0 || asked.some(word => name.includes(word))
    const pause = ms => new Promise(resolve => setTimeout(resolve, ms))
    // Texts of the dialogs already on the sheet. All three loops share it, so a dialog that comes
    // up again under another name appears once.
    const seen = new Set()
    const missing = []
    /** Puts a copy of the open dialog on the sheet and closes it. */
    async function show(name) {
      // The callers start a dialog without waiting for its answer, since it has to be still open
      // here. The pause gives it time to appear.
      await pause(40)
      const open = [...app.dialogs.querySelectorAll('dialog')]
      if (open.length === 0) return false
      // The last dialog in the document comes first, so one opened from another is closed before
      // the one it came from.
      for (const dialog of open.reverse()) {
        const copy = dialog.cloneNode(true)
        const controls = copy.querySelectorAll('input, textarea, select')
        // A clone need not keep the current state of its controls, such as the choice in a select.
        // Both lists come from the same selector, so equal indices mean the same control.
        dialog.querySelectorAll('input, textarea, select').forEach((control, i) => {
          controls[i].value = control.value
          controls[i].checked = control.checked
        })
        const buttons = [...dialog.querySelectorAll('.buttons button')]
        // The last button has to close the dialog, or it would be found again at the next call.
        // This comes before the check for duplicates, so that those are closed too.
        buttons.at(-1).click()
        await pause(10)
        const text = copy.textContent
        if (seen.has(text)) continue
        seen.add(text)
        copy.open = true
        copy.style.cssText = 'position: static; margin: 0'
        const cell = document.createElement('div')
        const title = document.createElement('small')
        title.textContent = name
        cell.append(title, copy)
        shown.append(cell)
      }
      // True means that a dialog was open, even if its text was on the sheet already; such a name
      // does not count as missing.
      return true
    }

    for (const object of app.listePr.col) {
      const form = modification(object)
      if (!form || !wanted(object.className)) continue
      // Not awaited, because show has to work while the dialog is open. A rejection ends up in the
      // list instead of stopping the run.
      ask(app, form, object).catch(error => missing.push(`${object.className}: ${error.message}`))
      if (!(await show(object.className))) missing.push(object.className)
    }
    for (const file of files)
      for (const [name, form] of Object.entries(await import(`/src/dialogs/${file}`))) {
        // Exports without fields are not forms and are passed over.
        if (!wanted(name) || !form.fields) continue
        ask(app, form, null).catch(error => missing.push(`${name}: ${error.message}`))
        if (!(await show(name))) missing.push(name)
      }
    for (const tool of [...tools, ...commandsOf(app)]) {
      if (!app.isAvailable(tool) || !wanted(tool.name)) continue
      // Entries with an act run at once, the others are selected as tools. The result of show is
      // ignored, as a tool may well open no dialog.
      if ('act' in tool) tool.act(app)
      else app.selectTool(tool.name)
      await show(tool.name)
    }
    // Hides the live editor, so that the pictures start with the sheet.
    place.style.display = 'none'
    return missing
  },
  [language, asked, files],
)
if (missing.length > 0) console.error(`Not shown: ${missing.join(', ')}`)
await page.waitForTimeout(300)
// No browser draws a page of this height at once.
const [, stem, kind] = file.match(/(.*)(\..*)/)
const height = await page.evaluate(() => document.documentElement.scrollHeight)
const step = 1500
await page.setViewportSize({ width, height: step })
// A height of 3200 gives tops 0, 1500 and 3000, thus three pictures. The page cannot scroll beyond
// 1700, so the last one shows 1700 to 3200 and repeats part of the second.
for (let top = 0; top < height; top += step) {
  await page.evaluate(top => scrollTo(0, top), top)
  await page.screenshot({ path: `${stem}-${top / step + 1}${kind}` })
}
await close()
