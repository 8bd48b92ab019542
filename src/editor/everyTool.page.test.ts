/*
 * Drives the editor in a browser page with its tools and checks what they make, ask and leave
 * behind. open() loads a fresh app into an emptied page, and the helpers from userOf act on
 * whatever app holds at that moment. For each place in the toolbar, a tool is first left
 * unfinished after each of its steps, then used completely, undone, redone and undone again, so
 * that the next tool meets the same starting figure. Passes without and with autoComplete end in
 * one snapshot. Smaller tests cover unique places, copied looks and the unit length.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { tellChanges, tellFigure } from '../editing/told'
import { CSegment } from '../objects/geometry/segments'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { tools } from '../tools/tools'
import type { KvxApp } from './KvxApp'
import { figureForTools, looksOnly, onCircle, onSegment, userOf } from './toolUses'

test('no two tools share a place, or the number by which figures forbid them', () => {
  // Turned into strings because two arrays with equal contents are still different to indexOf.
  const places = tools.map(({ at }) => `${at}`)
  // Tools may share the id -1, so it is left out before duplicates are looked for.
  const numbers = tools.map(({ id }) => `${id}`).filter(id => id !== '-1')
  for (const all of [places, numbers])
    expect(all.filter((one, i) => all.indexOf(one) !== i)).toEqual([])
})

/** What is chosen in the style panel, as objects hold it. */
const looks = {
  couleur: 'rgba(255,0,0,0.5)',
  style: '-.. 6',
  motif: '5',
  motifFleche: '3',
  styleMarque: '8',
  styleRemplissage: '2',
}

/** Takes one of all pictures, the fourth if nothing else is said, and the middle of all sliders. */
function chooseLooks(panel: Element, picture = 3): void {
  const groups = () => panel.querySelectorAll('.kvxStyleGroup')
  // The panel is another one after a fill was chosen.
  for (let i = 0; i < groups().length; i++) groups()[i].querySelectorAll('input')[picture].click()
  for (const slider of panel.querySelectorAll<HTMLInputElement>('[type=range]')) {
    slider.value = `${Number(slider.max) / 2}`
    // Setting value from a script fires no event, so the panel has to be told of it.
    slider.dispatchEvent(new Event('input'))
  }
}

/** What was typed in a dialog, by the captions of its fields. */
function typedIn(dialog: Element): string {
  const answers: string[] = []
  for (const row of dialog.querySelectorAll('.field')) {
    const inputs = [...row.querySelectorAll<HTMLInputElement>('[type=text], textarea')]
    // Fields left at their default are not answers. If both fields of a row were changed, to 1 and
    // 9, the row is told as "caption = 1,9".
    const typed = inputs.filter(({ value, defaultValue }) => value !== defaultValue)
    const caption = row.firstElementChild?.textContent?.replaceAll('\n', ' ')
    if (typed.length > 0)
      answers.push(`${caption} = ${typed.map(({ value }) => value.trim()).join()}`)
  }
  return answers.join(', ')
}

let app: KvxApp
/**
 * userOf gets a function, not the app itself, because app is still unset here and is replaced by
 * each open().
 */
const { settled, click, take, choose, dialog, answer, useOf } = userOf(() => app)

async function open(options: LoadOptions): Promise<void> {
  document.body.replaceChildren()
  const container = document.createElement('div')
  document.body.append(container)
  await page.viewport(1200, 700)
  const size = { width: 1200, height: 640, idSvg: 'figure' }
  app = (await kvxLoad(container, size, { language: 'en', ...options })) as KvxApp
}

afterEach(() => {
  document.body.replaceChildren()
  vi.restoreAllMocks()
})

const places = [...new Set(tools.map(({ at }) => at[0]))]

/** What a tool asks for next, by a dialog or a hint. */
function question(): string {
  // A dialog's heading takes precedence over the hint. Of the hint, what follows the last colon
  // and space is kept, so a tool's name in front of it is dropped.
  const hint = app.root.querySelector('.kvxHint')?.textContent?.split(': ').at(-1)
  return (dialog()?.querySelector('h2')?.textContent ?? hint ?? '').replaceAll('\n', ' ')
}

test.each(places)(
  'every tool of %s makes what it is called, and leaves nothing half made',
  async place => {
    // With a fixed value, whatever draws on Math.random gives the same result in both passes and
    // in the snapshot.
    vi.spyOn(Math, 'random').mockReturnValue(0.25)
    // Outlives both passes: the first one sets a tool's lines, the second adds those that only
    // completion brings.
    const made = new Map<string, string[]>()
    for (const autoComplete of [false, true]) {
      // Where the background moves the figure, a tool for that is not offered.
      const options = { pointsAuto: true, translatable: false, autoComplete }
      await open({ fig: figureForTools(), ...options })
      const answers: string[] = []
      const note = ({ target }: Event) => {
        const form = (target as Element).closest('.primary') && dialog()
        if (form) answers.push(typedIn(form))
      }
      // Listens in the capture phase, so the fields are read before the dialog's own handlers for
      // the click can close it or change them.
      app.dialogs.addEventListener('click', note, true)
      const before = app.getBase64Code()
      const drawings = app.svg.childElementCount
      const shapes = () =>
        app.svg.querySelectorAll('path, line, circle, polygon, polyline, text').length
      for (const tool of tools.filter(({ at }) => at[0] === place)) {
        if (looksOnly.has(tool.name)) continue
        const { name } = tool
        expect(app.isAvailable(tool), name).toBe(true)
        const steps = useOf(tool)
        const questions: string[] = []
        // Leaves the tool after 0, 1, … steps, short of the last one. With three steps it is left
        // after 0, 1 and 2; a tool without steps skips this loop.
        for (let last = 0; last < steps.length; last++) {
          await choose(name)
          for (const step of steps.slice(0, last)) await take(step)
          // A question that stays the same from one step to the next is told once.
          if (question() !== questions.at(-1)) questions.push(question())
          if (dialog()) await answer('last')
          // Its presses can also be taken back one after another.
          for (let i = 0; autoComplete && i < last && app.annulationPossible(); i++) {
            // At most as many undos as steps were taken. Fewer may do, but the code must be back
            // at the start and nothing more may be left to undo.
            app.annule()
            await settled()
            if (dialog()) await answer('last')
          }
          if (autoComplete) {
            expect(app.doc.getBase64Code(), `${name} undone from step ${last}`).toBe(before)
            // The sources of a construction can be chosen otherwise until its tool is left.
            const isOver = !app.annulationPossible() || name === 'CreationConst'
            expect(isOver, `each undo of ${name} takes back a step`).toBe(true)
          }
          // Choosing another tool is what drops the unfinished one. After it neither marks, code
          // nor the number of drawn elements may differ from the start.
          await choose('Capt')
          const marked = app.svg.querySelectorAll('.kvxChosen, .kvxOffered, .kvxHidden')
          expect(marked, `${name} marks nothing after step ${last}`).toHaveLength(0)
          expect(app.doc.getBase64Code(), `${name} left at step ${last}`).toBe(before)
          expect(app.svg.childElementCount, `${name} left at step ${last}`).toBe(drawings)
        }
        const told = tellFigure(app.doc)
        // The unfinished attempts have also filled in dialogs; only the answers of the complete
        // use are to be told.
        answers.length = 0
        await choose(name)
        chooseLooks(app.root)
        for (const step of steps) await take(step)
        const after = app.getBase64Code()
        expect(
          after,
          `${name} does something, or its clicks belong in uses of toolUses.ts`,
        ).not.toBe(before)
        for (const object of app.listePr.col)
          if (object instanceof CSegment && object.existe) {
            // Compares the drawn ends with the points themselves, so a segment that was not
            // recalculated after its points is noticed.
            const { point1, point2, x1, y1, x2, y2 } = object
            const ends = [point1.x, point1.y, point2.x, point2.y]
            expect([x1, y1, x2, y2], `${name}: ends of a segment`).toEqual(ends)
          }
        await choose('Capt')
        const changes = tellChanges(told, tellFigure(app.doc, told), { looks })
        const same = made.get(name)
        if (same === undefined)
          made.set(name, [
            ...(steps.length > 0 ? [`asks: ${questions.join('; ')}`] : []),
            ...answers.filter(Boolean).map(text => `(${text})`),
            ...changes,
          ])
        else
          same.push(
            ...changes.filter(line => !same.includes(line)).map(line => `completed by ${line}`),
          )
        const drawn = shapes()
        // A single undo has to take back the complete use, however many clicks and dialogs it had.
        app.annule()
        await settled()
        expect(app.gestionnaire.annulationPossible(), `one step of ${name}`).toBe(false)
        expect(app.getBase64Code(), `${name} undone`).toBe(before)
        app.refait()
        await settled()
        expect(app.getBase64Code(), `${name} redone`).toBe(after)
        expect(shapes(), `${name} drawn as when it is redone`).toBe(drawn)
        // Undone once more, since the next tool compares with the same starting code.
        app.annule()
        await settled()
      }
    }
    const lines = [...made].map(([name, told]) => [name, ...told].join('\n  '))
    expect(lines.join('\n')).toMatchSnapshot()
  },
  600_000,
)

test('looks are copied from one object to the next ones that are pressed', async () => {
  await open({ fig: figureForTools() })
  await choose('Palette')
  chooseLooks(app.root)
  await click(onCircle)
  // Now the panel holds other looks than the circle. If the segment gets the earlier ones, they
  // can only have come from the circle.
  chooseLooks(app.root, 0)
  await choose('CopierStyle')
  await click(onCircle)
  const told = tellFigure(app.doc)
  await click(onSegment)
  expect(tellChanges(told, tellFigure(app.doc, told))).toEqual([
    `[AB] { couleur rgba(0,0,0,1) → ${looks.couleur}, style - 1 → ${looks.style} }`,
  ])
})

test('two points give a figure its unit length', async () => {
  const r = frameFigures.empty()
  const [first, last] = [r.point(100, 100, { nom: 'A' }), r.point(300, 100, { nom: 'B' })]
  await open({ fig: r.code() })
  const told = tellFigure(app.doc)
  await choose('LongUnit')
  // The points are 200 pixels apart, and the length between them must then be told as 1.
  for (const { x, y } of [first, last]) await click([x, y])
  expect(tellChanges(told, tellFigure(app.doc, told))).toEqual([
    'length of AB; Unit length of the figure; Current value: 1',
  ])
})
