/*
 * Drives the editor's tools in a real browser page and checks what users see and get: previews on
 * the way, messages, dragged texts, answers in dialogs, mouse buttons and the ends of curves. Each
 * test calls `open`, which builds a fresh editor and puts it into the shared `app`; the helpers
 * from `userOf` read that variable at each use. Where one test goes through many tools, it undoes
 * everything after each of them, so that the next one meets the same figure.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { CFonc } from '../calculation/objects/CCalcul'
import { chaineDesignation } from '../editing/designation'
import { tellChanges, tellFigure } from '../editing/told'
import { getText } from '../kernel/base/texts'
import type { Rect } from '../kernel/base/values'
import { CElementGraphique } from '../kernel/model/CElementGraphique'
import { refresh } from '../kernel/model/listDisplay'
import { CLieuDeBase } from '../objects/display/loci'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import { frameFigures } from '../player/figures/frames'
import { tellReduced } from '../player/figureView'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { tools } from '../tools/tools'
import type { KvxApp } from './KvxApp'
import {
  centre,
  figureForTools,
  hidden,
  linkedText,
  looksOnly,
  mark,
  nowhere,
  type Place,
  pinned,
  pinnedMark,
  pinnedText,
  text,
  userOf,
} from './toolUses'

/** Gives a question of a dialog another answer; what then tells whether there was one, and it has stayed. */
function answerOtherwise(row: Element): () => boolean {
  // Takes the first control that can be changed. A radio button that is already chosen is passed
  // over, since clicking it would change nothing.
  const inputs = [...row.querySelectorAll<HTMLInputElement>('input, select, textarea')]
  const input = inputs.find(
    ({ type, checked, disabled }) => !disabled && !(type === 'radio' && checked),
  )
  if (input === undefined) return () => false
  const state = () => `${input.value} ${input.checked}`
  const before = state()
  // A click fires the events of a checkbox or radio button by itself. A select goes on to its next
  // option and wraps around, so one with a single option stays unchanged and counts as no answer.
  // Texts of digits only, and empty ones, become 9, while others get a 9 at the end: 12 turns into
  // 9, and x^2 into x^29.
  if (/checkbox|radio/.test(input.type)) input.click()
  else if (input instanceof HTMLSelectElement)
    input.selectedIndex = (input.selectedIndex + 1) % input.length
  else if (input.type === 'color') input.value = '#123456'
  else input.value = /^\d*$/.test(input.value) ? '9' : `${input.value}9`
  input.dispatchEvent(new Event('input', { bubbles: true }))
  const now = state()
  // Called after the step has been taken, so it also tells of an answer that the dialog has since
  // put back.
  return () => now !== before && state() === now
}

let app: KvxApp
/**
 * These can be taken out before any editor exists, because `app` is read only when one of them is
 * called.
 */
const { settled, pointer, drag, take, choose, dialog, answer, useOf } = userOf(() => app)

/**
 * The size of the window is fixed because places are given in pixels and snapshots hold what is
 * found there. A test's own options come last and can replace the language.
 */
async function open(options: LoadOptions): Promise<void> {
  document.body.replaceChildren()
  const container = document.createElement('div')
  document.body.append(container)
  await page.viewport(1200, 700)
  const size = { width: 1200, height: 640, idSvg: 'figure' }
  app = (await kvxLoad(container, size, { language: 'en', ...options })) as KvxApp
}

// Puts back what tests have spied on or mocked, such as `trace` and `Math.random`, before the next
// one runs.
afterEach(() => {
  document.body.replaceChildren()
  vi.restoreAllMocks()
})

const places = [...new Set(tools.map(({ at }) => at[0]))]

/** An empty place, from which all that is built with it stays in sight. */
const elsewhere: Place = [240, 120]

/**
 * The keys are the words that appear in the snapshot.
 */
const hiddenPoints = { 'a point of a button': hidden, 'another one': centre }

test.each(places)(
  'tools of %s show on their way what is to be seen, and say what has become of it',
  async place => {
    await open({ fig: figureForTools(), pointsAuto: true, translatable: false })
    // The spy lets the real method run and only notes the objects on which it was called. The
    // notes pile up over all tools of a place, so `onItsWay` has to sift them.
    const traced = vi.spyOn(CElementGraphique.prototype, 'trace')
    /** What goes with the pointer. */
    const onItsWay = async (place: Place) => {
      await pointer('move', place)
      // Waits for the next frame, so that what the move has set off can be drawn. Objects from
      // earlier moves drop out because their element is no longer a visible child of the preview.
      await new Promise(requestAnimationFrame)
      return [...new Set(traced.mock.contexts as CElementGraphique[])].filter(
        ({ g }) => g?.isConnected && g.matches('.kvxPreview > [visibility=visible]'),
      )
    }
    /** As in "point, 2 × segment". */
    const told = (objects: readonly CElementGraphique[]) => {
      // Objects are counted by their designation, and the words are sorted, so the order of
      // drawing does not show in the snapshot.
      const found = new Map<string, number>()
      for (const object of objects) {
        const words = getText(chaineDesignation(object)).replace('this ', '')
        found.set(words, (found.get(words) ?? 0) + 1)
      }
      return [...found]
        .sort()
        .map(([words, count]) => (count > 1 ? `${count} × ${words}` : words))
        .join(', ')
    }
    /** Where it is drawn, whatever it looks like: points can be larger than on the way. */
    const shapeOf = ({ g }: CElementGraphique) =>
      `${g?.outerHTML.match(/ (d|points|transform|c?[xy][12]?|r(?=="\d\d))="[^"]*"/g)}`
    // A shape is the text of those attributes that place an element. A radius counts only from two
    // digits on, so 30 is compared but the 3 of a small point is not.
    const drawn = () => new Set((app.listePr.col as CElementGraphique[]).map(shapeOf))
    const stopButton = () => app.root.querySelector('.kvxStop')
    const lines: string[] = []
    for (const tool of tools) {
      const { name, at } = tool
      if (at[0] !== place || looksOnly.has(name)) continue
      // Taken before the tool is chosen, to tell afterwards which shapes are new.
      const before = drawn()
      await choose(name)
      const seen: string[] = []
      const offered: number[] = []
      const said: string[] = []
      let last: readonly (readonly [CElementGraphique, shape: string])[] = []
      const taken = new Set<string>()
      for (const step of useOf(tool)) {
        // While a dialog is open there is nothing to preview, and the stop button must be out of
        // sight. A missing button would give undefined and fail as well.
        if (dialog()) expect(stopButton()?.checkVisibility(), `${name} asks one thing`).toBe(false)
        else {
          const shown = await onItsWay(elsewhere)
          seen.push(told(shown) || '-')
          offered.push(app.svg.querySelectorAll('.kvxOffered').length)
          const shapes = shown.map(shapeOf)
          // Two previews with the same shape would mean that something is drawn twice over.
          expect(new Set(shapes).size, `${name} shows nothing twice`).toBe(shapes.length)
          // The pointer passes over both hidden points. Only if the tool names one of them as
          // something it would take must that point be made visible.
          for (const [where, place] of Object.entries(hiddenPoints)) {
            await pointer('move', place)
            const words = app.root.querySelector('.kvxDesignation:not([hidden])')?.textContent
            if (words !== 'this point') continue
            const isSeen = app.svg.querySelector('.kvxHidden.kvxHovered') !== null
            expect(isSeen, `${name} shows what it takes`).toBe(true)
            taken.add(where)
          }
          // The pointer ends at the place of the coming click. Shapes are kept as text, since the
          // objects can change once the click is made, and the last such place is what counts
          // after the loop.
          if (typeof step !== 'function')
            last = (await onItsWay(step)).map(object => [object, shapeOf(object)])
        }
        await take(step)
        // Messages are removed once read, so that none is counted again at the next step.
        for (const toast of app.dialogs.querySelectorAll('.kvxToast')) {
          said.push([...toast.children].map(part => part.textContent).join(': '))
          toast.remove()
        }
      }
      await choose('Capt')
      expect(stopButton()?.checkVisibility(), `${name} has ended`).toBe(false)
      const after = drawn()
      // What was previewed at the last place stays if its shape is now in the figure and was not
      // there before the tool.
      const isNew = (shape: string) => after.has(shape) && !before.has(shape)
      const stays = told(last.flatMap(([object, shape]) => (isNew(shape) ? object : [])))
      if (taken.size > 0) lines.push(`${name} takes what is hidden: ${[...taken].join(', ')}`)
      if (offered.some(count => count > 0)) lines.push(`${name} offers: ${offered.join('; ')}`)
      if (seen.some(words => words !== '-'))
        lines.push(`${name} shows: ${seen.join('; ')}${stays && ` (stays: ${stays})`}`)
      if (said.length > 0) lines.push(`${name} says: ${said.join('; ')}`)
      // Undoes to the very beginning, so the tools can follow each other on one figure.
      while (app.gestionnaire.annulationPossible()) app.annule()
      await settled()
    }
    expect(lines.join('\n')).toMatchSnapshot()
  },
)

test('texts and marks go with the pointer that drags them, unless the figure holds them in place', async () => {
  await open({ fig: figureForTools(), translatable: false })
  await choose('Capt')
  const hold = (on: boolean) =>
    Object.assign(app.doc, { affichagesFiges: on, marquesAnglesFigees: on })
  hold(true)
  // Taken after the flags are set, as they belong to the document; from here on only a drag could
  // change the code.
  const held = app.doc.getBase64Code()
  // The pinned point, text and mark are tried too, and none of the six drags may leave a trace.
  for (const [x, y] of [text, linkedText, mark, pinned, pinnedText, pinnedMark])
    await drag([x, y], [x + 20, y - 10])
  expect(app.doc.getBase64Code()).toBe(held)
  hold(false)
  const told: string[] = []
  // The last of the four drags starts where the second has left the linked text, 20 further right
  // and 10 higher.
  const [x1, y1] = linkedText
  for (const [x, y] of [text, linkedText, mark, [x1 + 20, y1 - 10]]) {
    const before = tellFigure(app.doc)
    await drag([x, y], [x + 20, y - 10])
    told.push(...tellChanges(before, tellFigure(app.doc, before), { exact: true }))
  }
  // The mark is dragged to (861, 211), which is 41 to the right of its corner at (820, 200) and 11
  // below it, hence a `rayon` of 41.
  expect(told).toEqual([
    'txt1 { xNom 810 → 830, yNom 400 → 390 }',
    'txt3 { decX 0 → 20, decY 0 → -10 }',
    // The square of a right angle reaches as far aside as the pointer.
    'ma1 { rayon 30 → 41 }',
    // It goes on from where it was left.
    'txt3 { decX 20 → 40, decY -10 → -20 }',
  ])
})

test.each([1, 2])(
  'a name goes with the pointer in a figure shown %i times smaller',
  async reduced => {
    await open({ fig: figureForTools() })
    // The scale must be told before the refresh, which then lays out the name for it.
    tellReduced(app.doc, reduced)
    await refresh(app.listePr)
    await choose('CaptNom')
    const point = app.listePr.col.find(each => (each as CPt).nom === 'A') as CPt
    const place = () => point.empriseNom as Rect
    // The second round grabs the name where the first has left it, which shows that its offset
    // adds up. The name must move by 20 and -10 at both scales, just as the pointer does.
    for (const _ of [1, 2]) {
      const { x, y, width, height } = place()
      const [left, top] = [x + width / 2, y + height / 2]
      await drag([left, top], [left + 20, top - 10])
      expect([place().x - x, place().y - y].map(Math.round)).toEqual([20, -10])
    }
  },
)

test('each answer in the dialogs of a tool has its effect', async () => {
  // Two runs of a tool are compared by the code of the figure, so chance must not make them
  // differ.
  vi.spyOn(Math, 'random').mockReturnValue(0.25)
  await open({ fig: figureForTools(), pointsAuto: true })
  const idle: string[] = []
  // Many forms share a field.
  const seen = new Set<string>()
  for (const tool of tools) {
    const { name, at } = tool
    // What others ask for goes into the object as it is.
    if ('make' in tool || at[0] === 'MacroAdd' || looksOnly.has(name)) continue
    const questions: string[] = []
    /** The dialog before each step. */
    const course: unknown[] = []
    /** What comes of another answer to one of the questions; null where it has none. */
    const use = async (other?: number) => {
      // Without `other` this is the usual run, which always counts as heard and fills `course` and
      // `questions`.
      let isHeard = () => other === undefined
      // Counts the questions of earlier dialogs, as `other` runs through those of all dialogs.
      // With 3 questions in the first and 2 in the second, number 4 finds no row at first and then
      // row 4 - 3 = 1.
      let asked = 0
      await choose(name)
      for (const [i, step] of useOf(tool).entries()) {
        // The title shows whether the run still follows the usual course. If another answer has
        // led to a different dialog, the remaining steps no longer fit and are dropped.
        const title = dialog()?.querySelector('h2')?.textContent
        const rows = [...(dialog()?.querySelectorAll('.field:not([hidden])') ?? [])]
        if (other === undefined) {
          course.push(title)
          questions.push(...rows.map(row => `${at[0]}: ${row.firstElementChild?.textContent}`))
        } else if (course[i] !== title) break
        else if (rows[other - asked]) isHeard = answerOtherwise(rows[other - asked])
        asked += rows.length
        await take(step)
      }
      // What is refused has been heard, too.
      const made = dialog() ? 'a question' : app.doc.getBase64Code()
      // The last button closes whatever is still open, since the next run needs an editor without
      // dialogs.
      while (dialog()) await answer('last')
      await choose('Capt')
      while (app.gestionnaire.annulationPossible()) app.annule()
      await settled()
      return isHeard() ? made : null
    }
    // Has to come first: the loop below goes through the questions that this run collects.
    const usual = await use()
    for (const [i, words] of questions.entries()) {
      // A question that has been tried with another tool of the same place is skipped. Once heard,
      // it is not tried again even if it had no effect, so it is reported at most once.
      const made = seen.has(words) ? null : await use(i)
      if (made !== null) seen.add(words)
      // The same code as in the usual run means that the other answer has changed nothing. A null
      // is never equal to it, as the usual run always gives a text.
      if (made === usual) idle.push(`${name}, ${words}`)
    }
  }
  expect(idle).toEqual([])
})

test('only the main button of a mouse means the figure', async () => {
  await open({ fig: figureForTools() })
  await choose('PtLib')
  const { left, top } = app.svg.getBoundingClientRect()
  const at = { clientX: left + nowhere[0], clientY: top + nowhere[1], isPrimary: true }
  const before = app.listePr.longueur()
  // Pairs of a button and the number of objects made since the start: the secondary button 2 and
  // the middle button 1 add nothing, the main button 0 adds one point.
  for (const [button, made] of [
    [2, 0],
    [1, 0],
    [0, 1],
  ]) {
    for (const type of ['pointerdown', 'pointerup'])
      app.svg.dispatchEvent(new PointerEvent(type, { ...at, button, bubbles: true }))
    await settled()
    expect(app.listePr.longueur() - before).toBe(made)
  }
})

test('a curve of a function goes from one end of its interval to the other', async () => {
  const r = frameFigures.orthonormal('degree', {})
  r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x/9' })
  await open({ fig: r.code() })
  // Finds a control by the words of its label among the fields that are shown; undefined if there
  // is no such field.
  const field = (words: string) => {
    const rows = [...(dialog()?.querySelectorAll('.field:not([hidden])') ?? [])]
    const row = rows.find(each => each.firstElementChild?.textContent === words)
    return row?.querySelector<HTMLInputElement & HTMLSelectElement>('input, select')
  }
  for (const name of ['CourbeFonc', 'CourbeFoncCr'])
    for (let i = 0, count = 1; i < count; i++) {
      await choose(name)
      const interval = field('Interval') as HTMLSelectElement
      // The loop starts with a count of 1 just to open the dialog once; the real number of
      // intervals is read from the list there.
      count = interval.length
      interval.selectedIndex = i
      // Choosing an option from code fires no event, so the form has to be told, as its fields for
      // the ends depend on the interval.
      interval.dispatchEvent(new Event('input', { bubbles: true }))
      const { text } = interval.selectedOptions[0]
      // An infinite end has no value to ask for, so its field may be missing.
      for (const [end, value] of Object.entries({ a: '-2', b: '3' })) {
        const input = field(`Value of ${end}`)
        if (input) input.value = value
      }
      await answer('first')
      const { col } = app.listePr
      const frame = col.find(each => each instanceof CRepere) as CRepere
      const curve = col.findLast(each => each instanceof CLieuDeBase) as CLieuDeBase
      // The box of the drawn curve is in pixels. The frame turns its left and right edges into
      // coordinates, and rounding removes the small inaccuracy of drawing.
      const { x, width } = (curve.g as SVGGraphicsElement).getBBox()
      const ends = [x, x + width].map(at => Math.round(frame.coordonnees(at, 0).x))
      // An edge at -2 is `a` and one at 3 is `b`. Any other edge comes from a curve that runs on,
      // and its sign tells to which side.
      const [from, to] = ends.map(end => ({ '-2': 'a', 3: 'b' })[end] ?? (end < 0 ? '-∞' : '+∞'))
      // Where an end is none of its points, the curve stops at an arc.
      const stops = col.flatMap(arc =>
        arc instanceof CArcDeCercle ? Math.round(frame.coordonnees(arc.o.x, 0).x) : [],
      )
      // An end is open if an arc is centred on it or if it is infinite. With the edges -2 and 3
      // and an arc at 3, the interval is told as [a, b).
      const isOpen = ends.map((end, k) => stops.includes(end) || /∞/.test([from, to][k]))
      const told = `${isOpen[0] ? '(' : '['}${from}, ${to}${isOpen[1] ? ')' : ']'}`
      // For `CourbeFonc` the brackets are taken off both texts, so only the ends are compared; for
      // the other tool the empty pattern leaves them on.
      const signs = name === 'CourbeFonc' ? /[[\]()]/g : ''
      expect(told.replace(signs, ''), name).toBe(text.replace(signs, ''))
      // Removes the curve, so the next interval is tried on the figure as it was.
      app.annule()
      await settled()
    }
})
