/*
 * Checks the panel of looks against what the tools really draw, in a browser. Drawings and the
 * small pictures in the panel have different sizes and colours, so both are reduced to a few
 * traits read from their markup, and the variations within one set are compared with those within
 * the other. Most checks go through one helper that draws with a tool, keeps a copy and undoes the
 * drawing, so the figure stays the same from one sample to the next. The last test is about the
 * panel alone: what it shows must outlast a change of tool.
 */
import { afterEach, expect, test } from 'vitest'
import { getText, type TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import type { Tool } from '../tools/Tool'
import { toolByName, tools } from '../tools/tools'
import type { KvxApp } from './KvxApp'
import { figureForTools, userOf } from './toolUses'

let app: KvxApp
const { settled, take, choose, useOf } = userOf(() => app)
const panel = () => app.root.querySelector('.styles') as HTMLElement

afterEach(() => document.body.replaceChildren())

/** What tells looks of a kind apart, wherever something is drawn and in whatever colour. */
function traits(drawing: Element) {
  // Everything is read from the markup as text, and a trait that is absent is undefined. Strokes
  // are moves and lines less closings: a closed outline counts 1 - 1 = 0, a cross of two lines
  // counts 2.
  const { outerHTML: html } = drawing
  const first = (pattern: RegExp) => pattern.exec(html)?.[1]
  return {
    dashes: first(/dasharray: (\d[^;]*)/),
    hatching: first(/<pattern.* d="([^"]*)/),
    shape: first(/<(circle|rect|polygon|polyline)/),
    radius: first(/ r="([^"]*)/),
    isClear: /fill-opacity: 0?\.\d/.test(html),
    isFilled: /fill-opacity|fill: (rgb|currentcolor)/i.test(html),
    // Each begins with a move; an outline ends where it began.
    strokes: html.split(/M|<line/).length - html.split('Z').length,
  }
}

/** How each differs from the first. */
function differences(drawings: readonly Element[]): readonly object[] {
  // Strokes are told as a difference in number, since a picture may hold more of them than the
  // drawing. Other traits appear when they differ from the first: a look that equals it gives just
  // `{ strokes: 0 }`.
  const [first, ...others] = drawings.map(traits)
  return others.map(({ strokes, ...look }) => ({
    strokes: strokes - first.strokes,
    ...Object.fromEntries(
      Object.entries(look).filter(([name, value]) => value !== first[name as 'shape']),
    ),
  }))
}

async function load(options: LoadOptions = {}): Promise<void> {
  const place = document.createElement('div')
  document.body.replaceChildren(place)
  // The options come last and so win over the language and the figure given here.
  const all = { language: 'en', fig: figureForTools(), ...options }
  app = (await kvxLoad(place, { width: 1200, height: 640 }, all)) as KvxApp
}

function slide(label: TextKey, value: string): void {
  // Rows are found by the beginning of their translated text, as the current value follows the
  // label.
  const row = [...panel().querySelectorAll('.kvxSlider')].find(each =>
    each.textContent?.startsWith(getText(label)),
  )
  const input = row?.querySelector('input') as HTMLInputElement
  input.value = value
  input.dispatchEvent(new Event('input'))
}

/** What a tool draws with the looks that are set in its panel. */
async function drawWith(name: string, set = () => {}): Promise<Element> {
  // The tool comes before the looks, because choosing one can bring looks of its own and would
  // undo what `set` did.
  await choose(name)
  set()
  for (const step of useOf(toolByName.get(name) as Tool)) await take(step)
  const { g } = app.listePr.col.at(-1) as CElementGraphique
  // Copied before the undo, which takes the object and its element out of the figure.
  const drawing = g?.cloneNode(true) as Element
  app.annule()
  await settled()
  return drawing
}

test('what is drawn has the look whose picture was chosen', async () => {
  await load()
  for (const [name, label] of [
    ['PtLib', 'ChoixStylePoint'],
    ['Vect', 'ChoixStyleTrait'],
    ['Vect', 'ChoixStyleFleche'],
    ['MarqueSeg', 'ChoixMarqueSeg'],
    ['MarqueAng', 'ChoixMarqueAng'],
    ['Surface', 'ChoixStyleRemp'],
  ] as const) {
    await choose(name)
    // A function and not a list: `drawWith` chooses the tool again, after which the panel may hold
    // new inputs.
    const inputs = () =>
      panel().querySelectorAll<HTMLElement>(`[aria-label="${getText(label)}"] input`)
    const pictures = [...inputs()].map(input => input.nextElementSibling as Element)
    const drawings: Element[] = []
    // One after the other, since all samples are drawn in the same figure and the last object of
    // the list is taken.
    for (const i of pictures.keys()) drawings.push(await drawWith(name, () => inputs()[i].click()))
    expect(differences(drawings), name).toEqual(differences(pictures))
  }
  // The fourth colour is red, and an opacity of 40 is written as 0.4 in the colour of the line.
  const { outerHTML } = await drawWith('Seg', () => {
    panel().querySelectorAll<HTMLElement>('.colors input')[3].click()
    slide('ChoixEpaisseur', '7')
    slide('ChoixOpacite', '40')
    const told = [...panel().querySelectorAll('.kvxSlider')].map(({ textContent }) => textContent)
    expect(told).toEqual([expect.stringContaining('7'), expect.stringContaining('40')])
  })
  expect(outerHTML).toMatch(/stroke-width: 7; stroke: rgba\(255, 0, 0, 0.4\)/)
})

test('surfaces are light and lines are not, and pages can ask for larger looks or for crosses', async () => {
  const opacityOf = async (name: string) =>
    /opacity: ([^;]*)/.exec((await drawWith(name)).outerHTML)?.[1]
  await load()
  expect([await opacityOf('Surface'), await opacityOf('Seg')]).toEqual(['0.2', '1'])
  // Hatchings are thin: only opaque ones can be seen. A light fill is light again after them.
  await choose('Surface')
  const fills = () =>
    panel().querySelectorAll<HTMLElement>(`[aria-label="${getText('ChoixStyleRemp')}"] input`)
  // The fourth and the second filling raise the opacity to 1; the first brings back 0.2 both
  // times, so the value from before must not be lost.
  const opacities = [3, 0, 1, 0].map(i => {
    fills()[i].click()
    return app.styles.opacity
  })
  expect(opacities).toEqual([1, 0.2, 1, 0.2])
  const look = async () => {
    // A point drawn without a circle has no radius and counts as 0, which is how the cross is
    // recognised below: no radius, two strokes.
    const { radius, strokes } = traits(await drawWith('PtLib'))
    return [Number(radius ?? 0), strokes, app.styles.tailleNom, app.styles.thickness]
  }
  const [usual] = await look()
  // Loading again replaces the editor; the usual radius was kept to compare with.
  await load({ dys: true })
  const [radius, , letters, thickness] = await look()
  expect([radius > usual, letters > 16, thickness > 1]).toEqual([true, true, true])
  await load({ stylePointCroix: true })
  expect((await look()).slice(0, 2)).toEqual([0, 2])
})

test('each press on a colour counts, and the panel still shows what was chosen after any other tool', async () => {
  await load()
  await choose('Vect')
  const own = () => panel().querySelector('[type=color]') as HTMLInputElement
  const red = () => panel().querySelectorAll<HTMLInputElement>('.colors input')[3]
  // Red comes twice, with another colour between. A radio button that is still checked fires no
  // change event when clicked again, so the second red shows whether the press itself counts.
  for (const colour of ['#ff0000', '#123456', '#ff0000', '#654321']) {
    if (colour === '#ff0000') red().click()
    else {
      own().value = colour
      own().dispatchEvent(new Event('input'))
    }
    expect([app.styles.couleur, own().value]).toEqual([colour, colour])
  }
  // Taking the last choice of each group moves the panel away from its first state; otherwise a
  // panel that was merely reset could pass.
  for (const group of panel().querySelectorAll('[role=radiogroup]:not(.colors)'))
    [...group.querySelectorAll('input')].at(-1)?.click()
  slide('ChoixEpaisseur', '7')
  const shown = () =>
    [...panel().querySelectorAll('input')].map(({ type, checked, value }) =>
      type === 'radio' ? checked : value,
    )
  const chosen = shown()
  // Some have looks of their own to begin with.
  for (const { name } of [...tools.filter(({ starts }) => starts), { name: 'Capt' }]) {
    await choose(name)
    await choose('Vect')
    expect(shown(), name).toEqual(chosen)
  }
})
