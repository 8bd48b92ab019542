// What `npm run tour` takes pictures of, in a page: all that the program's own lists name.
import { ask } from '../src/dialogs/ask'
import { modification } from '../src/dialogs/modification'
import { commandsOf } from '../src/editor/commands'
import type { KvxApp } from '../src/editor/KvxApp'
import { figureForTools, userOf } from '../src/editor/toolUses'
import { supportedLanguages } from '../src/kernel/base/texts'
import { everything } from '../src/objects/everything'
import { CDroiteAB } from '../src/objects/geometry/lines'
import { figures } from '../src/player/figures/figures'
import { Recipe } from '../src/player/figures/Recipe'
import { kvxLoad, type LoadOptions } from '../src/player/kvxLoad'
import { loadTextes } from '../src/player/loadTextes'
import type { Tool } from '../src/tools/Tool'
import { tools } from '../src/tools/tools'
// Here already, these open their dialogs at once.
import '../src/editor/exports/exports'
import '../src/editor/optionsDialog'

/** What a page can't do itself, `tour.mjs` does. */
declare const photograph: (name: string) => Promise<void>
declare const resize: (width: number, height: number) => Promise<void>
/** What the first state has asked for is there in both. */
declare const share: (figure: string) => Promise<string>

const place = document.getElementById('main') as HTMLElement
let app!: KvxApp
const { settled, pointer, take, choose, useOf } = userOf(() => app)

// Pictures must not depend on the speed of a machine: the clock stands still, what is said in passing
// stays, and what waits for a moment of rest comes at once.
performance.now = () => 0
Date.now = () => 1.7e12
const { setTimeout } = window
window.setTimeout = ((act: TimerHandler, time = 0, ...given: unknown[]) =>
  time < 1000 ? setTimeout(act, 0, ...given) : 0) as typeof setTimeout

/** The same random numbers for each scene. */
function seedRandom(): void {
  let seed = 1
  Math.random = () => {
    seed = (seed * 48271) % 2147483647
    return seed / 2147483647
  }
}

/** A picture of the page, once nothing changes there any more. */
async function shoot(name: string): Promise<void> {
  for (let before = ''; before !== place.innerHTML; ) {
    before = place.innerHTML
    await settled()
    await document.fonts.ready
    await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  }
  await photograph(name)
}

async function load(width: number, height: number, options: LoadOptions): Promise<void> {
  localStorage.clear()
  seedRandom()
  await resize(width, height)
  const usual = { language: 'en', pointsAuto: true, zoomOnWheel: true, translatable: true }
  // On a phone the page leaves the size open.
  const size = width < 500 && options.isEditable === false ? {} : { width, height }
  app = (await kvxLoad(place, { ...size, idSvg: 'tour' }, { ...usual, ...options })) as KvxApp
}

async function start(language: string): Promise<void> {
  for (const [width, height] of [
    [1366, 768],
    [1024, 700],
    [390, 690],
    [700, 420],
  ]) {
    await load(width, height, { language })
    await shoot(`${width} × ${height}`)
  }
  await load(1200, 640, { language })
  await choose('Variable')
  await shoot('with a dialog')
}

/** What stands behind arrows: the tools of each group, and the names that formulas can have. */
async function unfold(language: string): Promise<void> {
  await load(1366, 768, { language })
  for (const more of app.root.querySelectorAll<HTMLElement>('.kvxBar:not([hidden]) > .more')) {
    if (more.hidden) continue
    more.click()
    await shoot(`tools: ${more.title}`)
    more.click()
  }
  await choose('Calcul')
  for (const list of app.dialogs.querySelectorAll<HTMLElement>(
    '.kvxPickers [aria-expanded]:not([hidden])',
  )) {
    list.click()
    await shoot(`names: ${list.textContent}`)
  }
}

/** Names on lines of every direction, at both ends and on the way. */
async function nameLines(): Promise<void> {
  const r = new Recipe()
  for (let k = 0; k < 8; k++) {
    const [angle, x, y] = [(k * Math.PI) / 8, 300, 200]
    const a = r.point(x, y, { masque: true })
    const b = r.point(x + 90 * Math.cos(angle), y + 90 * Math.sin(angle), { masque: true })
    r.add(CDroiteAB, { a, b, nom: `(d${k})`, abscisseNom: 0.1 + 0.1 * k })
  }
  await load(600, 400, { fig: r.code(), isEditable: false })
  await shoot('in a page')
}

async function showFigure(figRef: string): Promise<void> {
  await load(600, 400, { figRef, isEditable: false })
  await shoot('in a page')
  await load(390, 500, { figRef, isEditable: false })
  await shoot('on a phone')
}

async function useTool(tool: Tool): Promise<void> {
  await load(1200, 640, { fig: figureForTools() })
  await choose(tool.name)
  for (const [i, step] of useOf(tool).entries()) {
    // Many tools show beforehand what a press will make.
    if (typeof step !== 'function') await pointer('move', step)
    await shoot(`step ${i + 1}`)
    await take(step)
  }
  await choose('Capt')
  await shoot('done')
}

async function press(name: string): Promise<void> {
  await load(1200, 640, { fig: figureForTools() })
  const command = commandsOf(app).find(each => each.name === name)
  if (command && app.isAvailable(command)) command.act(app)
  await shoot('pressed')
}

/** The form that makes or changes something, on a figure that has every kind of object. */
async function openForm(form: Parameters<typeof ask>[1], index?: number): Promise<void> {
  await load(1200, 640, { fig: all })
  ask(app, form, index === undefined ? null : app.listePr.col[index])
  await shoot('open')
}

// The formulas of that figure are written in French.
await loadTextes('fr')
seedRandom()
const all = await share(everything().getBase64Code())
await load(1200, 640, { fig: all })
const forms = import.meta.glob<object>('../src/dialogs/*Forms.ts', { eager: true })

/** All scenes by name. */
export const scenes = new Map<string, () => Promise<void>>([
  ...supportedLanguages.map(language => [`start in ${language}`, () => start(language)] as const),
  ...supportedLanguages.map(
    language => [`unfolded in ${language}`, () => unfold(language)] as const,
  ),
  ['names of lines', nameLines],
  ...tools.map(tool => [`tool ${tool.name}`, () => useTool(tool)] as const),
  ...commandsOf(app).map(({ name }) => [`command ${name}`, () => press(name)] as const),
  ...Object.values(forms)
    .flatMap(file => Object.entries(file))
    .filter(([, form]) => form?.fields)
    .map(([name, form]) => [`dialog ${name}`, () => openForm(form)] as const),
  ...app.listePr.col.flatMap((object, i) => {
    const form = modification(object)
    return form ? [[`dialog of ${object.className}`, () => openForm(form, i)] as const] : []
  }),
  // Some figures have several names.
  ...[...new Map(Object.entries(figures).map(([name, code]) => [code, name])).values()].map(
    name => [`figure ${name}`, () => showFigure(name)] as const,
  ),
])
