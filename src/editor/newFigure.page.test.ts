/*
 * Goes through the dialogs for a new figure as a user would, and checks that the figure that comes
 * is the one that was chosen. Each test begins with an editor in English that has an empty figure
 * in degrees. `newFigure` opens the first dialog and `accept` confirms one after the other until
 * `app.listePr` is another object, which is the sign that the present figure was replaced. Fields
 * are found by the beginning of their captions, so the tests depend on the English words.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { uniteRadian } from '../kernel/base/constants'
import { textOr } from '../kernel/base/texts'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CRepere } from '../objects/geometry/frame'
import type { CPointLie } from '../objects/geometry/linkedPoints'
import { CVecteur } from '../objects/geometry/segments'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { frameFigures } from '../player/figures/frames'
import { type KvxApp, kvxLoad } from '../player/kvxLoad'
import { parts } from '../player/parts'

let app: KvxApp

beforeEach(async () => {
  // What an earlier test has left in the browser's memory must not change what this one is
  // offered.
  localStorage.clear()
  const place = document.createElement('div')
  document.body.append(place)
  const size = { width: 1000, height: 640 }
  const fig = frameFigures.empty('degree').code()
  app = (await kvxLoad(place, size, { language: 'en', fig })) as KvxApp
})
afterEach(() => document.body.replaceChildren())

const dialog = () => app.dialogs.querySelector('dialog')

/** The field whose caption begins with some words. */
const field = (words: string) =>
  [...(dialog()?.querySelectorAll<HTMLElement>('.field:not([hidden])') ?? [])]
    .find(({ textContent }) => textContent?.startsWith(words))
    ?.querySelector('input, select, textarea') as (HTMLInputElement & HTMLSelectElement) | null

/**
 * Gives the list of kinds in the first dialog. A dialog that is still open would end the wait at
 * once, so whoever calls this closes the last one first.
 */
async function newFigure(): Promise<HTMLSelectElement> {
  app.press('New')
  await expect.poll(dialog).not.toBeNull()
  return field('Figure') as HTMLSelectElement
}

/** Answers one dialog after the other, until the figure is there. */
async function accept(fill = () => {}): Promise<void> {
  // The list is compared by identity, not by content: a new figure brings a new list even if it
  // looks the same.
  const { listePr: before } = app
  while (app.listePr === before) {
    const asked = dialog()
    // Runs for every dialog in turn, so a `fill` has to cope with fields that the present dialog
    // lacks.
    fill()
    asked?.querySelector<HTMLElement>('.primary')?.click()
    // The first wait ends when this dialog has gone, the second when there is a next one or the
    // figure. Between two dialogs there can be none for a moment, and the next round would then
    // click on nothing. A dialog that refuses its input stays, and the first wait fails.
    await expect.poll(() => dialog() !== asked || app.listePr !== before).toBe(true)
    await expect.poll(() => dialog() !== null || app.listePr !== before).toBe(true)
  }
  await app.ready()
}

test('a new figure has what its name promises, and the angle unit that was chosen', async () => {
  const code = app.getBase64Code()
  const offered: string[] = []
  // The first dialog is opened here because its list tells how many rounds there are; each later
  // round opens its own.
  for (let i = 0, kinds = await newFigure(); i < kinds.length; i++) {
    if (i > 0) kinds = await newFigure()
    kinds.selectedIndex = i
    // Choosing by script fires no event, and without one the field for the angle unit would not be
    // shown or hidden to suit the kind.
    kinds.dispatchEvent(new Event('input', { bubbles: true }))
    const { text: name } = kinds.selectedOptions[0]
    const units = field('Angle unit')
    if (units) {
      // That of the present figure is proposed.
      expect(units.selectedIndex, name).toBe(app.listePr.uniteAngle === uniteRadian ? 1 : 0)
      // Radians are chosen wherever there is a choice. The first kind is thus proposed degrees,
      // and the next one radians, unless a figure with a unit of its own came between.
      units.selectedIndex = 1
    }
    // The only text area is that for the code of a figure, and it gets the code of the figure from
    // the start. The options of all dialogs are collected for the check of the titles at the end.
    await accept(() => {
      const area = dialog()?.querySelector('textarea')
      if (area) area.value = code
      const options = dialog()?.querySelectorAll('option') ?? []
      offered.push(...Array.from(options, ({ text }) => text))
    })
    const { listePr: list } = app
    const frames = list.col.filter(object => object instanceof CRepere)
    const vectors = list.col.filter(object => object instanceof CVecteur)
    const { pointeurLongueurUnite: length } = list
    if (units) expect(list.uniteAngle, name).toBe(uniteRadian)
    // A grid of dots does not count as lines.
    const hasLines = frames.some(frame => frame.quadrillageHorizontal && !frame.pointilles)
    const told = [
      [/(without .*)?frame/, frames.length > 0],
      [/(without .*)?vectors/, vectors.length > 0],
      [/(without .*)?unit/, length !== null],
      [/(without .*)?(checked|grid)/, hasLines],
    ] as const
    // The first group is set when "without" stands somewhere before the word, so in "without frame
    // or unit" both are expected to be missing. A name that does not mention a thing promises
    // nothing about it.
    for (const [words, isThere] of told) {
      const found = words.exec(name)
      if (found) expect(isThere, name).toBe(found[1] === undefined)
    }
  }
  // What the library has a title for can be chosen by it.
  const { figures } = await parts.figures()
  // A figure written in several languages has one entry for each, with the language at the end of
  // its name; the title belongs to the name without it.
  const names = Object.keys(figures).map(name => name.replace(/(fr|en|es)$/, ''))
  const missing = names.filter(name => textOr(name) !== name && !offered.includes(textOr(name)))
  expect(missing).toEqual([])
})

test('beginners get a new figure at once, others choose among what their level has', async () => {
  const offered: string[][] = []
  // Level 1 leaves out the kinds marked as advanced, level 3 has them all.
  for (const level of [1, 3]) {
    app.setLevel(level)
    offered.push([...(await newFigure()).options].map(({ text }) => text))
    dialog()?.querySelector<HTMLElement>('.buttons button:last-child')?.click()
    await expect.poll(dialog).toBeNull()
  }
  const [some, all] = offered
  expect([some[0], some.length < all.length]).toEqual([all[0], true])
  // Figures with texts are there for all, if need be in another language.
  for (const language of ['de', 'ar', 'en'] as const) {
    // A kind from the library is only offered if at least one of its figures can be found for the
    // language, so an equal number means that none has dropped out. English comes last because the
    // words below are English.
    await app.setLanguage(language)
    app.press('New')
    await expect.poll(() => dialog()?.querySelector('select')?.length).toBe(all.length)
    dialog()?.querySelector<HTMLElement>('.buttons button:last-child')?.click()
    await expect.poll(dialog).toBeNull()
  }
  app.setLevel(0)
  app.doc.setDirty(false, true)
  // At level 0 no kind is asked for. If a second dialog came after the question about the present
  // figure, nobody would answer it, and the wait for a new list would fail.
  const { listePr: before } = app
  app.press('New')
  // That the present one goes is all that is asked.
  await expect.poll(() => dialog()?.textContent).toContain('not been saved')
  dialog()?.querySelector<HTMLElement>('.buttons button')?.click()
  await expect.poll(() => app.listePr !== before).toBe(true)
})

test('a new frame is of the kind that was chosen', async () => {
  const told: string[] = []
  // The number of kinds is unknown until the dialog with the frame has been seen, so 1 lets the
  // first round begin and `accept` puts in the real count.
  for (let index = 0, count = 1; index < count; index++) {
    let name = ''
    await newFigure()
    await accept(() => {
      const kinds = field('Frame')
      if (!kinds) return
      kinds.selectedIndex = index
      count = kinds.length
      name = kinds.selectedOptions[0].text
    })
    const { listePr: list } = app
    const { o, i, j } = list.col.find(object => object instanceof CRepere) as CRepere
    const onAxis = i as CPointLie
    onAxis.donneAbscisse(2 * onAxis.abscisse)
    list.positionneFull(false, app.dimf)
    const isUpright = Math.abs(j.x - o.x) < 0.01
    const [first, second] = [i, j].map(({ x, y }) => Math.hypot(x - o.x, y - o.y))
    const hasEqualUnits = Math.abs(first - second) < 0.01
    told.push(`${name}: ${isUpright ? 'upright' : 'slanting'}${hasEqualUnits ? ', equal' : ''}`)
  }
  expect(told).toEqual([
    'Orthonormal frame: upright, equal',
    'Orthogonal frame: upright',
    'Oblique frame: slanting',
    'Oblique frame with equal units: slanting, equal',
  ])
})

test('each axis of a new frame gets what was typed for it', async () => {
  const typed = {
    'x-coordinate': '1',
    'y-coordinate': '2',
    'Unit on the x-axis': '3',
    'Unit on the y-axis': '2,5',
    'Label of the x-axis': 'time',
    'Label of the y-axis': 'speed',
  }
  // The comma in "2,5" is to be read as a decimal sign, giving 2.5.
  app.set('decimalDot', false)
  await newFigure()
  await accept(() => {
    for (const [words, value] of Object.entries(typed)) {
      const input = field(words)
      if (input) input.value = value
    }
  })
  const frame = app.listePr.col.find(object => object instanceof CRepere) as CRepere
  const { valAbscisseOrigine, valOrdonneeOrigine, unitex, unitey, o } = frame
  expect([valAbscisseOrigine, valOrdonneeOrigine, unitex, unitey]).toEqual([1, 2, 3, 2.5])
  // Says roughly where a label is, seen from the origin, with right and up as positive; y grows
  // downwards on the screen, hence the reversed difference. Steps of 200 pixels hide the small gap
  // between a label and its axis: 60 pixels give 0, 400 give 2.
  const placeOf = (text: string) => {
    const label = app.listePr.col.find(
      object => object instanceof CAffLiePt && object.chaineAAfficher === text,
    ) as CAffLiePt
    return [label.xNom - o.x, o.y - label.yNom].map(distance => Math.round(distance / 200))
  }
  const [[right, up], [rightToo, upToo]] = [placeOf('time'), placeOf('speed')]
  expect([right > 0, up, rightToo, upToo > 0]).toEqual([true, 0, 0, true])

  for (const [axis, text, ends] of [
    ['x', 'time', ['AddArrowy', 'AddLabelx']],
    ['y', 'time', ['AddArrowx', 'AddLabely']],
    ['y', '', ['AddArrowx']],
  ] as const) {
    await newFigure()
    await accept(() => {
      // Both arrows are there at first, so the click takes away that of the named axis, and the
      // construction for the other axis is the one expected.
      field(`Arrow on the ${axis}`)?.click()
      const label = field(`Label of the ${axis}`)
      if (label) label.value = text
      const marks = field('Tick marks')
      if (marks && text === '') marks.selectedIndex = marks.length - 1
      if (text === '') field('Unit vectors')?.click()
    })
    // Arrows of axes are some, too.
    const vectors = app.listePr.col.filter(object => object instanceof CVecteur)
    // One arrow is left in each case; the two unit vectors of the last row make it three.
    expect(vectors).toHaveLength(text === '' ? 3 : 1)
    const made = app.listePr.col.flatMap(object =>
      object instanceof CImplementationProto ? object.nomProto : [],
    )
    // Without any tick marks there is nothing else.
    expect(made.sort()).toEqual(text === '' ? ends : [...ends, 'Graduation'])
  }
})
