/*
 * Drives the whole editor in a browser through its buttons, dialogs, keys and pointer, and checks
 * what a user would see. The tests share one app, which open() replaces with a new editor on a
 * prepared figure, so open() comes before whatever reads the app. For commands and options, look()
 * records the state and tries some movements, differences() puts into words what departs from a
 * usual look, and inline snapshots hold those words. The other tests compare figure codes, places
 * or messages directly.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { CCalcul } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { getText, getTitleAlone, type TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CPointBase } from '../objects/geometry/points'
import type { CMacro } from '../objects/macros/CMacro'
import { CMacroSuiteMacros } from '../objects/macros/sequence'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CImage } from '../objects/texts/CImage'
import { frameFigures } from '../player/figures/frames'
import { type KvxApp, kvxLoad } from '../player/kvxLoad'
import { commandsOf } from './commands'
import { listShortcuts } from './shortcuts'
import { userOf } from './toolUses'
// Here already, these open their dialogs at once.
import './exports/exports'
import './optionsDialog'

let app: KvxApp
/**
 * The helpers get a function and not the app itself, because open() sets the app later and
 * replaces it each time.
 */
const { settled, pointer, drag, click, choose } = userOf(() => app)

/**
 * The random number that the figure had when open() ended. look() compares with it to tell whether
 * the figure has been computed anew.
 */
let chance = 0

/** A figure with something for every command and option; of its two last points one has been undone. */
async function open(more = {}): Promise<void> {
  // What an earlier run kept there would show up in look() as a difference.
  localStorage.clear()
  const place = document.createElement('div')
  document.body.replaceChildren(place)
  const r = frameFigures.withUnit('degree')
  r.point(300, 200, { nom: 'A' }).marquePourTrace = true
  r.point(400, 200, { nom: 'B', fixed: true })
  // The last two points have no name. one(CPointBase) finds the first of them, the neighbour 100
  // to the right of C, so another unnamed point put before it would change what look() measures.
  const [o, right, up] = [r.point(600, 100, { nom: 'C' }), r.point(700, 100), r.point(600, 180)]
  r.add(CMarqueAngleGeometrique, { a: right, o, b: up, rayon: 40 })
  r.calculation('half', 'sin(30)')
  r.calculation('chance', 'rand(0)')
  r.calculation('last', '1')
  r.add(CVariableBornee, { nomCalcul: 'v', valeurMaxi: 9, dialogueAssocie: true })
  // The text shows the calculation half, the sine of 30, so it gives away both the angle unit and
  // the decimal sign in use.
  const says = { chaineCommentaire: '#Val(half,1)', taillePolice: 20, alignementVertical: 1 }
  r.add(CCommentaire, { ...says, xNom: 100, yNom: 100 })
  r.add(CMacroSuiteMacros, { intitule: 'Start', xNom: 50, yNom: 500 })
  // look() only asks whether the figure has an image element, so nine blank bytes do for a
  // background.
  Object.assign(r.doc, { imageFond: new Uint8Array(9), natImageFond: 0 })
  const own = { pwa: true, preview: true }
  // Whatever a test passes in more comes last and so wins over these, even over the figure. The
  // snapshots need the language to be English.
  const options = { language: 'en', ...own, translatable: false, fig: r.code(), ...more }
  app = (await kvxLoad(place, { width: 1200, height: 640 }, options)) as KvxApp
  // Two points are recorded as two steps and the second is then taken back, so that undo and redo
  // both have something to do. The figure is left with 19 objects: undo makes them 18, redo 20.
  for (const x of [800, 900]) {
    app.ajouteElement(create(CPointBase, app.listePr, { x, y: 400 }))
    app.gestionnaire.enregistreFigureEnCours('PtLib')
  }
  app.annule()
  await app.ready()
  // It has been read.
  app.root.querySelector('.kvxHint')?.classList.add('gone')
  chance = app.valueOf('chance')
}

// Some spies sit on shared objects such as console, navigator and the prototype of input elements,
// and would reach into the next test.
afterEach(() => {
  vi.restoreAllMocks()
  document.body.replaceChildren()
})

/**
 * Finds the first object of a type with that name, or the first unnamed one if no name is given.
 * The cast hides that the result is undefined when there is none, which the test with the dropped
 * picture makes use of.
 */
const one = <T extends CElementGraphique>(
  type: abstract new (...given: never[]) => T,
  name = '',
): T => app.listePr.col.find(each => each instanceof type && each.nom === name) as T

/** What is said in passing. */
const said = () => app.dialogs.querySelector('.kvxToasts')?.textContent

/**
 * With one dialog on top of another this gives the first in the document, so tests that go deeper
 * look for the last one themselves.
 */
const asked = () => app.dialogs.querySelector('dialog, [role=menu]')

const buttonOf = (name: TextKey) =>
  [...app.root.querySelectorAll<HTMLElement>('.top button')].find(({ ariaLabel }) =>
    ariaLabel?.startsWith(getTitleAlone(name)),
  )

/** The room for a figure depends a little on the letters of a machine. */
const about = (pixels: number) => 100 * Math.round(pixels / 100)

/** What a user sees, and what comes of some movements in the figure. */
async function look(): Promise<Record<string, unknown>> {
  const question = asked()
  // An open question ends the look before any movement, so it is reported as the one difference.
  if (question) return { asks: question.querySelector('h2')?.textContent ?? question.ariaLabel }
  const [A, B, C] = ['A', 'B', 'C'].map(name => one(CPointBase, name))
  const [right, value, angle] = [one(CPointBase), one(CCommentaire), one(CMarqueAngleGeometrique)]
  const { dimf, frame, svg, listePr: list } = app
  // Read before the movements below, which shift points, texts and marks. The keys are worded to
  // be read in the snapshots, each followed by its value.
  const seen = {
    says: said(),
    language: app.root.lang,
    'level of use': app.level.index,
    kept: JSON.stringify({ ...localStorage }),
    'more tools': app.extraTools.offsetHeight > 0,
    'area to export': svg.querySelector('.kvxExportFrame') !== null,
    'its width': about(frame.bounds.x),
    'its height': about(frame.bounds.y),
    'scale of pictures': frame.scale,
    width: about(dimf.x),
    height: about(dimf.y),
    paper: svg.style.background,
    picture: svg.querySelector('image') !== null,
    text: app.doc.texteFigure,
    'pace of animations': Object.values(app.pace).join(' '),
    'starts with': (list.macroDemarrage as CMacro | null)?.intitule,
    objects: list.longueur(),
    'C lies at': [C.x, C.y].map(Math.round).join(' '),
    'from C to its neighbour': Math.round(right.x - C.x),
    'size of names': A.tailleNom,
    'size of texts': value.taillePolice,
    'sin 30': value.g?.textContent,
    'another random number': app.valueOf('chance') !== chance,
    'B is pinned': B.fixed,
    'then offers': buttonOf('Annuler')?.title,
  }
  // These numbers stay as they were while the objects move, so subtracting them at the end gives
  // the distances dragged.
  const [{ xNom, yNom }, { rayon }] = [value, angle]
  await drag([xNom, yNom], [xNom, yNom + 30])
  // Takes hold beside the arc and pulls away from its centre. With C at 600 100 and a radius of 40
  // the pointer goes from 640 120 to 640 170, so its distance from C grows from about 45 to about
  // 81.
  await drag([C.x + rayon, C.y + 20], [C.x + rayon, C.y + rayon + 30])
  // Done in single steps, because the magnifying glass has to be looked for while the pointer is
  // still down.
  await pointer('down', [A.x, A.y])
  await pointer('move', [A.x, A.y + 30])
  const lens = document.querySelector('html > [popover]') !== null
  await pointer('up', [A.x, A.y])
  const width = right.x - C.x
  // The wheel comes last, since a zoom would move the places that the drags aim at. The widths are
  // compared without waiting, so the zoom has to be done by the time dispatchEvent returns.
  svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
  return {
    ...seen,
    'the wheel enlarges': right.x - C.x > width,
    'the text is dragged by': value.yNom - yNom,
    'the mark is dragged by': angle.rayon - rayon,
    lens,
    'traces of a drag': app.doc.gTraces?.childElementCount,
  }
}

/** Has something done, and waits for its end or its question. */
async function acts(act: () => unknown): Promise<void> {
  let isDone = false
  // The spy lets the real method run and only records its promise. The act has to reach
  // app.attempt before it returns, as the first result is read right after it. Since open() makes
  // a new app, that result belongs to this act and not to an earlier one.
  const attempt = vi.spyOn(app, 'attempt')
  act()
  attempt.mock.results[0].value.then(() => {
    isDone = true
  })
  // A command that asks something stays pending until it is answered, so an open question has to
  // end the wait too.
  while (!isDone && !asked()) await settled()
  await settled()
}

/** What is otherwise than without that, in words. */
async function differences(usual: Record<string, unknown>): Promise<string> {
  // Looked for before look(), so that it is the hint left by the deed and not what the movements
  // make of it. It is only mentioned when nothing else has changed.
  const hint = app.root.querySelector('.kvxHint:not(.gone)') ? 'a hint' : 'nothing'
  const now = await look()
  // Values are compared by identity. That is why look() joins coordinates and the pace of
  // animations into strings: two arrays with equal contents would count as a change.
  const changed = Object.entries(now).filter(([name, value]) => value !== usual[name])
  return changed.map(([name, value]) => `${name} ${value}`).join(', ') || hint
}

test('each command does what its button says', async () => {
  await page.viewport(1200, 700)
  await open()
  const usual = await look()
  const lines: string[] = []
  // Only the names are used from this list, because each round replaces the app. A new figure for
  // each command keeps their effects from adding up.
  for (const { name } of commandsOf(app)) {
    await open()
    // A new figure would first ask what is to become of this one.
    if (name === 'New' || name === 'Open') app.doc.setDirty(false, false)
    // A click on a file input would bring up the chooser of the browser, which the test cannot
    // answer. Here it is recorded and answered at once with a cancel event. It is a function and
    // not an arrow because it needs the input as this.
    const files = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (
      this: HTMLInputElement,
    ) {
      this.dispatchEvent(new Event('cancel'))
    })
    await acts(() => app.press(name))
    // A recorded click means that the command asked for a file. The types accepted, .kvf for Open,
    // then stand in the line, and look() is not run at all.
    const chosen = files.mock.contexts.map(input => (input as HTMLInputElement).accept)
    files.mockRestore()
    lines.push(`${getTitleAlone(name)}: ${chosen.join() || (await differences(usual))}`)
  }
  // Zooming in turns the 100 between C and its neighbour into 115, and zooming out into 87, which
  // is 100 divided by 1.15 and rounded.
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Show the last hint again: a hint
    New figure: asks New figure
    Open a figure: .kvf
    Save the figure: asks Save the figure
    Undo: objects 18, then offers Undo
    Redo: objects 20
    Options: asks Options
    Zoom in: C lies at 684 111, from C to its neighbour 115, then offers Undo Zoom
    Zoom out: C lies at 527 91, from C to its neighbour 87, then offers Undo Zoom
    Trace mode: then offers Undo Trace mode, traces of a drag 1
    Create points automatically: kept {"pointsAuto":"true"}
    Recalculate the figure and erase the traces: another random number true, then offers Undo Recalculate the figure and erase the traces
    Magnifying glass while dragging: kept {"useLens":"true"}, lens true
    Add marks to figures automatically: kept {"autoComplete":"true"}
    Unpin all objects: says All the pinned objects have been unpinned, B is pinned false, then offers Undo Unpin all objects
    Export area: area to export true
    Show or hide more tools: more tools true
    Export the figure: asks Export the figure
    Make texts larger: size of names 17, size of texts 21, then offers Undo Make texts larger
    Make texts smaller: size of names 15, size of texts 19, then offers Undo Make texts smaller
    Modify a numerical object: asks Numerical objects of the figure
    Rename a calculation: asks Rename a calculation
    "
  `)
})

test('whoever thinks better of something has changed nothing, and is told of no fault', async () => {
  await page.viewport(1200, 700)
  await open()
  // The figure counts as saved, so New goes straight to its own dialog, and a change made by a
  // question that was left would show in isDirty.
  app.doc.setDirty(false, false)
  // Only then is one asked for.
  app.doc.imageFond = null
  const save = vi.fn()
  // The save of the host is a mock, so state() can count whether something was saved after all.
  app.host = { asksName: false, save }
  vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(undefined as never)
  // Errors written to the console are part of state(), so treating a refusal as an error fails the
  // test.
  const faults = vi.spyOn(console, 'error')
  const top = () => [...app.dialogs.querySelectorAll<HTMLElement>('dialog, [role=menu]')].at(-1)
  const leaving = { key: 'Escape', bubbles: true, cancelable: true }
  // The calls are spread into a new list, so the state taken before holds those made up to then
  // and does not grow with later ones.
  const state = () => ({
    fig: app.getBase64Code(),
    steps: app.gestionnaire.labels,
    options: [app.getCurrentOptions(), app.pace, app.frame.bounds, app.doc.isDirty],
    told: [app.dialogs.querySelector('.kvxToast')?.textContent, ...faults.mock.calls],
    saved: save.mock.calls.length,
  })
  const before = state()
  const until = (condition: () => boolean) => expect.poll(condition, { interval: 5 }).toBe(true)
  /** Asks for something, then for each thing that the question leads to in turn, and leaves all of it. */
  const leave = async (ask: () => void, ways = () => [] as HTMLElement[]) => {
    // The first pass has i at -1, where ways()[-1] is undefined: it opens the question, leaves it
    // at once and learns how many ways there are. A menu of three items thus takes four passes.
    for (let i = -1, count = 0; i < count; i++) {
      ask()
      await until(() => top() !== undefined)
      const question = top()
      // The ways are looked up while the question is on top, and anew on each pass, because the
      // question is opened again each time.
      const [way, name] = [ways()[i], question?.querySelector('h2')?.textContent]
      count = ways().length
      way?.click()
      // A way has to lead to another question, otherwise this wait fails. Without it, a click that
      // did nothing would pass as a refusal.
      if (way) await until(() => top() !== question && top() !== undefined)
      // Leaves from the top down, and goes on to the next one only when the last is gone.
      for (let last = top(); last; last = top()) {
        // The last button is the one that leaves, also where it is the only one. A menu has no
        // such row of buttons and gets the Escape key.
        const no = last.querySelector<HTMLElement>('.buttons button:last-child')
        if (no) no.click()
        else last.dispatchEvent(new KeyboardEvent('keydown', leaving))
        await until(() => top() !== last)
        await settled()
      }
      expect(state(), `${name}: ${way?.parentElement?.textContent}`).toEqual(before)
    }
  }
  // Gives back a function, so that the search is made among whatever is on top when it is called.
  const all = (selector: string) => () => [
    ...(top()?.querySelectorAll<HTMLElement>(selector) ?? []),
  ]
  for (const name of ['Save', 'ModifObjNum', 'RenommerCalcul']) await leave(() => app.press(name))
  await leave(() => app.press('Export'), all('[role=menuitem]'))
  await leave(() => app.press('OptionsFig'), all('.field:not([hidden]) button.link'))
  // Accepting one of these kinds has to open a further question, as leave() waits for one. A kind
  // that made its figure at once would fail here.
  for (const kind of ['newFig1', 'newFig7', 'newFig14'] as const)
    await leave(
      () => app.press('New'),
      () => {
        // The list exists only while the dialog is open, so the kind is chosen here, each time the
        // ways are looked up and before the button is clicked.
        const kinds = top()?.querySelector('select') as HTMLSelectElement
        kinds.selectedIndex = [...kinds.options].findIndex(({ text }) => text === getText(kind))
        return all('.primary')()
      },
    )
  await leave(() =>
    app.extraTools.querySelector<HTMLElement>('[title="Manage constructions"]')?.click(),
  )
  // The row exists only once the menu of calculations is open. If either is not found, no question
  // appears and the wait in leave() fails.
  await leave(() => {
    app.root.querySelector<HTMLElement>('.more[title="Calculations"]')?.click()
    const rows = [...app.root.querySelectorAll<HTMLElement>('.kvxBar [role=menuitem]')]
    rows.find(({ textContent }) => textContent === 'More tools')?.click()
  })
})

/** Gives a field another answer. */
function change(field: HTMLInputElement | HTMLSelectElement): void {
  // A list moves on by one entry and wraps from the last to the first. In other fields 0 becomes
  // 1500, 2 becomes 3 and anything else 500, hence the minimum width of 1500, the scale of 3 and
  // the width of 500 in the snapshot.
  if (field instanceof HTMLSelectElement)
    field.selectedIndex = (field.selectedIndex + 1) % field.options.length
  else if (field.type === 'checkbox') field.click()
  else if (field.type === 'color') field.value = '#ffeecc'
  else field.value = { 0: '1500', 2: '3' }[field.value] ?? '500'
  // Setting a value from code sends no event, so one is sent by hand for whoever listens to the
  // field.
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

test('each option sets what it says, and nothing else', async () => {
  await page.viewport(1200, 700)
  await open()
  const usual = await look()
  const lines: string[] = []
  const fields = ':is(input, select, textarea)'
  // Each row is tried on a figure of its own and found again by its position among the visible
  // rows. Past the last one the result is undefined, which ends the loop.
  const openRow = async (i: number) => {
    await open()
    await acts(() => app.press('OptionsFig'))
    return asked()?.querySelectorAll(`.field:not([hidden]):has(${fields}, button)`)[i]
  }
  const accept = (dialog: Element | null) => dialog?.querySelector<HTMLElement>('.primary')?.click()
  for (let i = 0, row = await openRow(i); row; row = await openRow(++i)) {
    const options = asked()
    const own = row.querySelector<HTMLInputElement>(fields)
    if (own) change(own)
    else {
      // A row without a field of its own has a button. If that opens a second dialog, the first
      // field in it is changed, if there is one, and it is accepted before the options are.
      row.querySelector('button')?.click()
      await settled()
      const [, inner] = app.dialogs.querySelectorAll('dialog')
      const first = inner?.querySelector<HTMLInputElement>(`.body ${fields}`)
      if (first) change(first)
      accept(inner)
      await expect.poll(() => app.dlg).toHaveLength(1)
    }
    accept(options)
    // This is the promise that acts() recorded when the options were opened. It was left pending
    // there because of the question, and is waited for now that the dialog has been accepted.
    await vi.mocked(app.attempt).mock.results[0].value
    await settled()
    lines.push(`${row.firstElementChild?.textContent}: ${await differences(usual)}`)
  }
  // In radians the sine of 30 is -0.988, shown as - 1. A row that ends in a hint made no
  // difference that look() can see, as with the shortcuts, which are only shown.
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Angle unit: sin 30 - 1, then offers Undo Options
    Background color: paper rgb(255, 238, 204), then offers Undo Options
    Background picture visible: picture false, then offers Undo Options
    Delete the background picture: picture false, then offers Undo Delete the background picture
    Keep displays in place: then offers Undo Options, the text is dragged by 0
    Keep angle marks in place: then offers Undo Options, the mark is dragged by 0
    Macro run when the figure opens: starts with Start, then offers Undo Options
    Minimum width: its width 1500, width 1500, then offers Undo Options
    Minimum height: its height 1500, height 1500, then offers Undo Options
    Choice of tools: a hint
    Text of the figure: text 500, then offers Undo Text of the figure
    Language: language de, kept {"language":"de"}, then offers Rückgängig: Freier Punkt
    Tools: level of use 0
    Keep this level for the next start: kept {"level":"3"}
    Decimal point, not comma: kept {"decimalDot":"false"}, sin 30 0,5
    Display new measurements: kept {"displaymeasures":"false"}
    Zoom with the mouse wheel: kept {"zoomOnWheel":"true"}, the wheel enlarges true
    Accessible mode from the next start: larger texts, thicker lines: kept {"dysmode":"true"}
    Starting figure: kept {"startFig":"frameDotted"}
    Animation options: pace of animations 500 20 true false
    Keyboard shortcuts: a hint
    About Korvantix: a hint
    Width: its width 500
    Height: its height 500
    Scale factor for exported images (0.25 to 4): scale of pictures 3
    "
  `)
})

test('whoever opens the options again finds there what was chosen', async () => {
  await page.viewport(1200, 700)
  await open()
  const attempt = vi.spyOn(app, 'attempt')
  const fields = ':is(input, select, textarea):not(details *)'
  const top = () => [...app.dialogs.querySelectorAll('dialog')].at(-1)
  const accept = (dialog?: Element) => dialog?.querySelector<HTMLElement>('.primary')?.click()
  /** Goes through all that the dialog has and leads to. */
  const goThrough = async (deal: (field: HTMLInputElement, i: number) => void) => {
    app.press('OptionsFig')
    await expect.poll(() => app.dlg).toHaveLength(1)
    const options = top()
    for (const [i, row] of [...(options?.querySelectorAll('.field') ?? [])].entries()) {
      // The first pass turns the language to German, so in the second the rows about pictures are
      // known by the German word.
      const isPicture = /picture|bild/i.test(row.textContent ?? '')
      if (row.matches('[hidden]') || isPicture) continue
      const own = row.querySelector<HTMLInputElement>(fields)
      const link = row.querySelector('button')
      if (own) deal(own, i)
      else if (link) {
        link.click()
        await expect.poll(() => app.dlg).toHaveLength(2)
        for (const inner of top()?.querySelectorAll<HTMLInputElement>(`.field ${fields}`) ?? [])
          deal(inner, i)
        accept(top())
        await expect.poll(() => app.dlg).toHaveLength(1)
      }
    }
    accept(options)
    await attempt.mock.results.at(-1)?.value
    await settled()
    const { pace, frame } = app
    // Everything is put into one flat object, so that two passes can be compared whole. Where
    // storage and the current options share a name, such as language, the current option wins.
    const kept = { ...localStorage, ...app.getCurrentOptions() }
    return { ...kept, fig: app.getBase64Code(), pace, ...frame.bounds, scale: frame.scale }
  }
  const chosen = await goThrough((field, i) => {
    // Numbers above 1 go down by one, so the scale goes from 2 to 1. Others, and an empty field,
    // become 700 plus the position of the row, so that a mix-up between two rows shows.
    const number = Number(field.value)
    if (field instanceof HTMLSelectElement || /checkbox|color/.test(field.type)) change(field)
    else field.value = `${number > 1 ? number - 1 : 700 + i}`
  })
  // Makes sure that the first pass took hold, since two passes that both changed nothing would
  // agree as well.
  expect(chosen).toMatchObject({ language: 'de', level: '0', scale: 1 })
  // This pass touches no field but accepts each dialog again, so a choice that was shown wrongly
  // would be written back wrongly and be noticed.
  expect(await goThrough(() => {})).toEqual(chosen)
})

test('each button beside the list of numbers does what it says', async () => {
  const lines: string[] = []
  const names = () =>
    app.listePr.col.flatMap(object => (object instanceof CCalcul ? object.nomCalcul : []))
  // The count of 1 only lets the first round begin. The real number of buttons is known once the
  // dialog is open.
  for (let i = 0, count = 1; i < count; i++) {
    await open()
    await acts(() => app.press('ModifObjNum'))
    const list = asked()?.querySelector('select') as HTMLSelectElement
    // This calculation has one before it and one after it, so it can be moved both ways.
    list.selectedIndex = [...list.options].findIndex(({ text }) => text === 'chance')
    list.dispatchEvent(new Event('input'))
    const buttons = [...(asked()?.querySelectorAll<HTMLElement>('.deed') ?? [])]
    count = buttons.length
    const before = app.getBase64Code()
    buttons[i].click()
    await settled()
    // A second heading means that the button opened a form. Its title is then reported instead of
    // the list of names.
    const form = [...app.dialogs.querySelectorAll('dialog h2')][1]?.textContent
    const chosen = list.selectedOptions[0].text
    const after = names().map(name => (name === chosen ? `[${name}]` : name))
    const told = form ?? [after.join(', '), said()].filter(Boolean).join('. ')
    lines.push(`${buttons[i].textContent}: ${told}`)
    // The form has not changed anything yet, so there is nothing to undo.
    if (form) continue
    asked()?.querySelector<HTMLElement>('.buttons button')?.click()
    await settled()
    app.annule()
    // A single undo has to bring back exactly the figure from before the button.
    expect(app.getBase64Code(), buttons[i].textContent).toBe(before)
  }
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Modify: Real calculation
    Delete: pi, half, [last]
    Move toward the beginning of the list: pi, [chance], half, last. The object has been moved toward the beginning of the list
    Move toward the end of the list: pi, half, last, [chance]. The object has been moved toward the end of the list
    "
  `)
})

test('what is changed while a tool has begun something is saved as it is seen', async () => {
  const options = { zoomOnWheel: true, pointsAuto: true }
  await open(options)
  const panel = () => app.root.querySelector<HTMLElement>('.kvxVariable [value="+"]')?.click()
  const wheel = () =>
    app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
  // Open is left out, as it would bring up the file chooser of the browser.
  const deeds: (readonly [string, () => unknown])[] = [
    ['wheel', wheel],
    ['panel', panel],
    ...commandsOf(app)
      .filter(({ name }) => name !== 'Open')
      .map(({ name }) => [name, () => app.press(name)] as const),
  ]
  for (const [name, act] of deeds) {
    // Begins a segment and leaves it unfinished, so that the deed comes while the tool is at work.
    await choose('Seg')
    await click([700, 400])
    const before = app.getBase64Code()
    act()
    await settled()
    // A question leaves nothing to compare yet. A new editor clears it away for the next deed.
    if (asked()) {
      await open(options)
      continue
    }
    const saved = app.getBase64Code()
    // These two must change the figure, or the checks below could pass without anything having
    // happened.
    if (act === panel || act === wheel) expect(saved, name).not.toBe(before)
    // Another tool gives up the segment that was begun. What was saved before that has to equal
    // the figure after it.
    await choose('Capt')
    // Some changes are only saved with what the tool makes.
    if (saved !== before) expect(app.doc.getBase64Code(), name).toBe(saved)
    // Whatever comes next, undo leads back here.
    expect(app.gestionnaire.etat, name).toEqual(app.doc.getBytes())
  }
})

test('a picture lies where it was dropped, and the corner of the area to export where it was dragged', async () => {
  await open()
  app.press('ModeSelectRect')
  const { x, y } = app.frame.bounds
  // Takes the corner two pixels inside, yet it has to end exactly where the pointer does.
  await drag([x - 2, y - 2], [500, 300])
  expect(app.frame.bounds).toMatchObject({ x: 500, y: 300 })
  // Each edge is dragged alone, and has its end at the corner.
  const edges = [
    [[500, 150], [450, 200], '450 × 300'],
    [[200, 300], [150, 250], '450 × 250'],
    [[450, 350], [300, 350], '450 × 250'],
    [[550, 250], [550, 150], '450 × 250'],
  ] as const
  // The area goes on from one drag to the next. The right edge at 500 is pulled to 450, then the
  // lower one from 300 to 250, and movement along an edge does not count. The last two drags begin
  // in line with an edge but beyond the corner, at 450 350 and 550 250, so the size stays 450 ×
  // 250.
  for (const [from, to, size] of edges) {
    await drag(from, to)
    expect(`${app.frame.bounds.x} × ${app.frame.bounds.y}`).toBe(size)
  }

  const dataTransfer = new DataTransfer()
  const canvas = new OffscreenCanvas(40, 20)
  canvas.getContext('2d')
  dataTransfer.items.add(new File([await canvas.convertToBlob()], 'picture.png'))
  // A drop is placed from the corner of the window and the picture from that of the figure, so the
  // offset is added to get 400 150.
  const { left, top } = app.svg.getBoundingClientRect()
  const place = { clientX: left + 400, clientY: top + 150 }
  app.svg.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, ...place }))
  const lies = { xNom: 400, yNom: 150 }
  // Reading the dropped file takes a while, so the picture is waited for. Undo and redo are
  // checked without waiting.
  await expect.poll(() => one(CImage)).toMatchObject(lies)
  app.annule()
  expect(one(CImage)).toBeUndefined()
  app.refait()
  expect(one(CImage)).toMatchObject(lies)
})

test('each key that is listed does what its users know it for', async () => {
  await open()
  const done: string[] = []
  const note = (name: string) => {
    done.push(getTitleAlone(name as 'Seg'))
  }
  // Tools and commands are only noted and not run, and all count as available, so the test shows
  // just where each key leads.
  vi.spyOn(app, 'selectTool').mockImplementation(note)
  vi.spyOn(app, 'press').mockImplementation(note)
  vi.spyOn(app, 'isAvailable').mockReturnValue(true)
  const lines: string[] = []
  for (const { key, modifiers } of listShortcuts()) {
    // These copy the figure.
    if (key === 'c') continue
    // These are the spellings of the list, with alt in small letters. Any other would send the key
    // without its modifier.
    const [ctrlKey, shiftKey, altKey] = ['Ctrl', 'Shift', 'alt'].map(name =>
      modifiers.includes(name),
    )
    const pressed = { key, ctrlKey, shiftKey, altKey, bubbles: true }
    document.body.dispatchEvent(new KeyboardEvent('keydown', pressed))
    // Taking the names out empties the list, so each line has only what its own key did.
    lines.push(`${[...modifiers, key].join('+')}: ${done.splice(0)}`)
  }
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    f2: Drag
    f10: Show the last hint again
    Ctrl+o: Open a figure
    Ctrl+s: Save the figure
    Ctrl+z: Undo
    Ctrl+Shift+z: Redo
    f3: Modify a numerical object
    f4: Name a point or a line
    f6: Hide an object
    f7: Show a hidden object
    f8: Run a macro
    f9: Protocol of the figure
    Ctrl+Delete: Delete an object
    Ctrl+p: Free point
    Ctrl+Shift+p: Point on an object
    Ctrl+alt+p: Point given by its coordinates
    Ctrl+b: Circle by center and point
    Ctrl+Shift+b: Circle by center and radius
    Ctrl+d: Line through two points
    Ctrl+Shift+d: Segment
    Ctrl+alt+d: Ray
    Ctrl+e: Calculation
    Ctrl+Shift+e: Complex calculation
    Ctrl+f: Real function
    Ctrl+Shift+f: Complex function
    Ctrl+g: Translation
    Ctrl+j: Slider
    Ctrl+k: Polygon
    Ctrl+Shift+k: Surface
    Ctrl+l: Distance between two points
    Ctrl+Shift+l: Non-oriented angle measure
    Ctrl+m: Segment mark
    Ctrl+Shift+m: Angle mark
    Ctrl+alt+n: New figure
    Ctrl+h: Text
    Ctrl+Shift+h: LaTeX display
    Ctrl+u: Displayed value
    Ctrl+Shift+u: Displayed value linked to a point
    "
  `)
})

test('a key whose tool has nothing to work on says so', async () => {
  // The figure is empty, but open() still leaves one point in it. The distance between two points,
  // on Ctrl+l, needs another.
  await open({ fig: frameFigures.empty('degree').code() })
  const pressed = { key: 'l', ctrlKey: true, bubbles: true }
  document.body.dispatchEvent(new KeyboardEvent('keydown', pressed))
  await expect.poll(() => app.root.textContent).toContain('Not possible in the figure as it is')
})

test('traces go when the figure is computed anew, and when there are to be no more', async () => {
  await open()
  const traces = () => app.doc.gTraces?.childElementCount
  for (const eraser of ['Recalculer', 'ModeTrace']) {
    // The command switches the mode over, so it is pressed only while the mode is off. In the
    // second round it is still on from the first, and the eraser then turns it off.
    if (!app.doc.modeTraceActive) app.press('ModeTrace')
    // A is the point that open() marks to leave traces.
    const { x, y } = one(CPointBase, 'A')
    await drag([x, y], [x, y + 30])
    await drag([x, y + 30], [x, y + 60])
    // More than one trace is needed here, so that the single one left after Recalculer proves that
    // the others went.
    expect(traces()).toBeGreaterThan(1)
    app.press(eraser)
    await settled()
    // Where there are still to be some, the point begins with one.
    expect(traces(), eraser).toBe(eraser === 'Recalculer' ? 1 : 0)
  }
})
