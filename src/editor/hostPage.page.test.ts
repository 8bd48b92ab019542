/*
 * Loads whole editors into a real browser page with `kvxLoad` and checks how they get on with the
 * page around them: keys, locks, undo, options, size, print, styles and pictures. The helper
 * `open` gives an editor with one step to undo; tests then send DOM events or call the app, and
 * read the figure, the tree or computed styles. Some of the work ends later than the call that
 * starts it, so tests await `app.ready()` or poll before they compare. Window size and emulated
 * media belong to the page and outlast a single check, so tests set them or put them back.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { cdp, page } from 'vitest/browser'
import type { ScriptedApp } from '../api/install'
import { ask } from '../dialogs/ask'
import { functionForm } from '../dialogs/numberForms'
import { showToast } from '../dialogs/toast'
import { getPointByName } from '../kernel/model/listNames'
import { create } from '../kernel/model/record'
import { centred } from '../objects/Builder'
import { CPointBase } from '../objects/geometry/points'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { tools } from '../tools/tools'
import { commandsOf } from './commands'
import { pictureSvg } from './exports/picture'
import { openFile } from './files'
import type { KvxApp } from './KvxApp'

// Editors of one page share its keys: one left over from an earlier test could take an undo that
// is sent to the body in the next.
afterEach(() => {
  document.body.replaceChildren()
})

/** An editor in a place of its own, with a step that can be undone. */
async function open(options: LoadOptions = {}, page: Node = document.body) {
  const place = document.createElement('div')
  page.appendChild(place)
  // The options come last, so a key that is there with the value undefined replaces the default
  // too. The test of options without a value needs this to reach `kvxLoad` with `fig: undefined`.
  const given = { language: 'en', fig: frameFigures.empty('degree').code(), ...options }
  const app = (await kvxLoad(place, { width: 700, height: 400 }, given)) as KvxApp & ScriptedApp
  // Changing the text alone records nothing; the call after it makes the step. Tests read the text
  // or `annulationPossible` to see whether an undo has arrived.
  app.doc.texteFigure = 'changed'
  app.gestionnaire.enregistreFigureEnCours('TextFig')
  return app
}

/**
 * Without `composed` the event would end at the root of a shadow tree, and listeners on the
 * document would not get it.
 */
const undo = { key: 'z', ctrlKey: true, bubbles: true, composed: true, cancelable: true }
const pressUndo = (target: EventTarget) => target.dispatchEvent(new KeyboardEvent('keydown', undo))

test('keys go to the editor that was pressed last, and to none from what is typed in the page', async () => {
  const host = document.createElement('div')
  host.innerHTML = '<p contenteditable>rich <b>text</b></p>'
  document.body.append(host)
  const inShadow = document.createElement('div')
  document.body.append(inShadow)
  const first = await open()
  const second = await open({}, inShadow.attachShadow({ mode: 'open' }))
  const hasStep = () => [first, second].map(app => app.gestionnaire.annulationPossible())

  // The target is the `b` within the editable paragraph, which has no such attribute itself: being
  // editable is inherited.
  pressUndo(host.querySelector('b') as Element)
  const question = document.createElement('dialog')
  host.append(question)
  // A modal dialog of the page keeps the keys as well, though nothing is typed in it. It is
  // removed before the next presses, which are meant for the editors.
  question.showModal()
  pressUndo(question)
  question.remove()
  expect(hasStep()).toEqual([true, true])
  // `second` was opened last, so it takes this press to show that the choice follows the pointer.
  // Each editor has a single step, so false in `hasStep` tells which of them took the undo.
  first.dialogs.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  pressUndo(document.body)
  expect(hasStep()).toEqual([false, true])
  // One that the page does not show now, or has no more, leaves them to another.
  ;(first.dialogs.parentElement as HTMLElement).style.display = 'none'
  // `first` is still the one pressed last and has no step left, so only a press that goes past it
  // can change the second value.
  pressUndo(document.body)
  expect(hasStep()).toEqual([false, false])

  // Slide programs go on at keys that mean nothing to them here.
  const heard = vi.fn()
  // The arrow key bubbles and is composed, so it would reach this listener if the editor let it
  // through.
  document.addEventListener('keydown', heard, { once: true })
  const arrow = new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true, composed: true })
  second.dialogs.dispatchEvent(arrow)
  expect(heard).not.toHaveBeenCalled()

  // In a shadow tree the page does not see where a press is.
  const [more] = second.dialogs.parentElement?.querySelectorAll<HTMLElement>('.more') ?? []
  more.click()
  const [tool] = more.parentElement?.querySelectorAll('[role=menuitem]') ?? []
  // For listeners on the document the target of this event is the shadow host, not the menu item.
  // A list that closes at presses outside itself would close here if it went by that target.
  tool.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, composed: true }))
  expect(more.getAttribute('aria-expanded')).toBe('true')
  // What closes the list does not close a window of the page around the editor as well.
  const leave = { key: 'Escape', bubbles: true, composed: true, cancelable: true }
  document.addEventListener('keydown', heard, { once: true })
  // `dispatchEvent` returns false when a listener has called `preventDefault`, which shows that
  // the editor has used the key.
  expect(tool.dispatchEvent(new KeyboardEvent('keydown', leave))).toBe(false)
  expect([more.getAttribute('aria-expanded'), heard.mock.calls.length]).toEqual(['false', 0])
})

test('a figure that the page has locked stays as it is until the page unlocks it', async () => {
  const app = await open({ loadApi: true, zoomOnWheel: true })
  const moved = vi.fn()
  app.addSvgListener({ eventName: 'mousemove', callBack: moved })
  const { left, top } = app.svg.getBoundingClientRect()
  const move = () =>
    app.svg.dispatchEvent(new MouseEvent('mousemove', { clientX: left + 50, clientY: top + 60 }))
  // Undo and redo come before the first move, so the listener has to outlive a change of figure.
  // They also leave a step to undo, which the locked editor must then refuse to take back.
  app.annule()
  app.refait()
  move()
  // The first argument is left out, and the two after it are the place within the drawing: 50 and
  // 60 from its corner, wherever it stands in the window.
  expect(moved.mock.calls[0].slice(1).map(Math.round)).toEqual([50, 60])

  const state = () => [app.getBase64Code(), app.gestionnaire.annulationPossible()]
  const before = state()
  // From here each way to change the figure is tried in turn: key, tool, command, wheel and
  // dropped file. The code and the undo state are compared once, after `ready`, so that a change
  // that comes late is found too.
  app.setActive(false)
  pressUndo(document.body)
  app.selectTool('PtLib')
  app.press('New')
  app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: 100, cancelable: true }))
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'a.svg'))
  app.svg.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  move()
  await app.ready()
  // No dialog may have opened, and the count of moves stays at 1: a locked figure does not report
  // the pointer to the page's listener either.
  expect([state(), app.dlg, moved.mock.calls.length]).toEqual([before, [], 1])
  expect(tools.filter(tool => app.isAvailable(tool)).map(({ name }) => name)).toEqual([
    'Capt',
    'Protocole',
  ])

  // Its protocol can be read.
  const buttons = (of: string) => app.dialogs.querySelectorAll(`.protocol ${of} button`).length
  // Both ways to lock are tried, each from an unlocked editor, so the second does not just profit
  // from the first. The four buttons that step through the protocol are there, those that act on
  // it are not.
  for (const lock of [() => app.setActive(false), () => app.activateForCor()]) {
    app.setActive(true)
    lock()
    app.selectTool('Protocole')
    await expect.poll(() => buttons('.moves')).toBe(4)
    expect(buttons('.acts')).toBe(0)
  }

  move()
  // Setting a figure ends the lock, even when the call names none. Of the moves before and after
  // it just one is reported, which takes the count from 1 to 2.
  await app.setFig()
  move()
  expect([moved.mock.calls.length, app.isLocked]).toEqual([2, false])
})

test('the buttons of a script work on the figure that an undo has brought back', async () => {
  const app = await open({ loadApi: true })
  app.addFreePoint(100, 100, 'K')
  app.addZoomButtons(2)
  // What the script has drawn must be in the recorded state before the next change, or the undo
  // below would bring back a figure without the point and the buttons.
  app.gestionnaire.recordWaiting()
  app.doc.texteFigure = 'changed again'
  app.gestionnaire.enregistreFigureEnCours('TextFig')
  app.annule()
  await app.ready()
  // The first button enlarges by 2 about the middle, the second shrinks by 2. In a figure 600 wide
  // the middle is 300, so K goes from 100 to 300 + 2 × (100 − 300) = −100, which is 200 − 600 / 2,
  // and then back to 100.
  const { x, y } = app.dimf
  const places = [
    { x: 200 - x / 2, y: 200 - y / 2 },
    { x: 100, y: 100 },
  ]
  const buttons = app.svg.querySelectorAll('g[pointer-events=all]')
  for (const [i, place] of places.entries()) {
    buttons[i].dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    // K is looked up in `app.listePr` at each press, because an object held from before the undo
    // need not belong to the figure that is shown now.
    expect(getPointByName(app.listePr, 'K')).toMatchObject(place)
  }
})

test('options that a component passes on without a value count as not given', async () => {
  // The type does not allow null here, but a component can pass it on, so the cast lets it
  // through.
  const figData = null as never
  const app = await open({
    fig: undefined,
    figData,
    open: undefined,
    save: undefined,
    dys: undefined,
  })
  const names = commandsOf(app).map(({ name }) => name)
  // `open` and `save` can be given by the page; undefined must not be taken for a wish to have no
  // such command.
  expect(names).toEqual(expect.arrayContaining(['New', 'Open', 'Save']))
})

test('the code of a figure may begin on a line of its own', async () => {
  const r = frameFigures.empty('degree')
  r.point(100, 100, { nom: 'A' })
  // The line break and the spaces stand on both sides of the code, as in an indented text of a
  // page.
  const { listePr: list } = await open({ fig: `\n  ${r.code()}\n` })
  expect(getPointByName(list, 'A')).toMatchObject({ x: 100, y: 100 })
})

test('options are also taken as 1 and 0', async () => {
  // The types ask for booleans, hence the cast. 0 must forbid as false does and 1 allow as true
  // does, while the level 1 comes back as the text '1'.
  const given = { newFig: 0, options: 0, dys: 1, brandom: 1, level: 1 } as never
  const app = await open({ ...(given as LoadOptions), fig: '' })
  expect([app.lets('newFig'), app.lets('options'), app.options.brandom]).toEqual([
    false,
    false,
    true,
  ])
  expect(app.getCurrentOptions()).toMatchObject({ dys: true, level: '1' })
})

test('a figure that the page has only computed at first is drawn whatever comes next', async () => {
  const r = frameFigures.orthonormal('degree', {})
  r.calculation('k', '3')
  const fig = r.code()
  const app = await open({ displayOnLoad: false, loadApi: true, fig })
  // Axes and grid are drawn as `line` elements, so a figure with a frame has some as soon as it is
  // drawn. Waiting for `ready` first keeps a false from meaning only that it was too early.
  const drawn = async () => {
    await app.ready()
    return app.svg.querySelectorAll('line').length > 0
  }
  expect(await drawn()).toBe(false)
  await app.setFig({ fig })
  expect(await drawn()).toBe(true)
  app.frame.montre(true)
  const ways = [() => app.display(), () => app.reDisplay(), () => app.calculateAndDisplay()]
  // Each way starts from a figure that was set without being drawn; otherwise the lines left by
  // the way before would make the check pass. The export frame has to come back with the figure
  // too.
  for (const show of ways) {
    app.setFigByCode(fig, false)
    expect(await drawn()).toBe(false)
    await show()
    expect([await drawn(), app.svg.querySelector('.kvxExportFrame')]).toEqual([
      true,
      expect.anything(),
    ])
  }

  // The page has its numbers, and what it changes is no part of what the user does next.
  expect([app.valueOf('k'), app.giveFormula2('k', 'k+')]).toEqual([3, false])
  const isExercise = [app.validateAnswer(), app.objectConstructed(), app.getNbObjConst()]
  expect([...isExercise, app.getMissingNames(), app.getMissingTypes()]).toEqual([
    ...[false, false, 0, [], []],
  ])
  // The page's change of k comes before the user's point is recorded. The undo takes away the
  // point alone, and k must still be 5 after it.
  app.giveFormula2('k', 5)
  app.calculate()
  app.selectTool('PtLib')
  app.ajouteElement(create(CPointBase, app.listePr, { x: 9, y: 9 }))
  app.gestionnaire.enregistreFigureEnCours('PtLib')
  app.annule()
  // Without a name `valueOf` gives the app itself, as it does for any object in JavaScript.
  expect([await drawn(), app.valueOf('k'), app.valueOf()]).toEqual([true, 5, app])
})

test('an editor that the page shows later has its frame in the middle, with what scripts drew', async () => {
  const tab = document.createElement('div')
  // Nothing in a hidden element has a size, so when the editor loads there is no middle yet to put
  // the frame in.
  tab.hidden = true
  document.body.append(tab)
  const app = await open({ fig: '', loadApi: true }, tab)
  app.addPointXY(2, 1, 'K')
  app.gestionnaire.recordWaiting()
  tab.hidden = false
  const room = app.svg.parentElement as HTMLElement
  const middle = () => [room.clientWidth / 2, room.clientHeight / 2].map(Math.round)
  const origin = () => getPointByName(app.listePr, 'O')
  await expect.poll(() => origin()).toMatchObject({ x: middle()[0], y: middle()[1] })
  // The point K was drawn and recorded while the tab was hidden, yet it counts as part of the
  // start: the user cannot undo it.
  await expect.poll(() => app.annulationPossible()).toBe(false)
  // What comes from now on is a step, and stays one.
  app.addPointXY(1, 2, 'L')
  app.activeOutilCapt()
  expect(app.annulationPossible()).toBe(true)
})

test('an editor that the page takes out for another one comes back with its work, in the language of now', async () => {
  const first = await open()
  const [tab] = document.body.children
  tab.remove()
  const second = await open()
  // The language changes while `first` is outside the document. It has to take it up when it comes
  // back.
  await second.setLanguage('de')
  await second.ready()
  expect(second.svg.querySelector('g')).not.toBeNull()
  // This puts the first editor back and takes the second one out in the same call, so the undo on
  // the body below can only be meant for the first.
  document.body.replaceChildren(tab)
  const root = tab.firstElementChild as HTMLElement
  await expect.poll(() => root.lang).toBe('de')
  await first.ready()
  expect(first.doc.texteFigure).toBe('changed')
  pressUndo(document.body)
  expect(first.doc.texteFigure).not.toBe('changed')
})

test('an editor without a size follows its window until the page gives it one; paper gets its figure alone', async () => {
  await page.viewport(390, 700)
  const place = document.createElement('div')
  document.body.append(place)
  const app = (await kvxLoad(place, {}, { fig: frameFigures.empty('degree').code() })) as KvxApp
  const size = () => [app.root.clientWidth, app.root.clientHeight]
  // The editor is 30 narrower than the window: 390 − 30 = 360. At a width of 800 a scroll bar
  // takes 15 more, which gives 755.
  expect(size()).toEqual([360, 700])
  await page.viewport(800, 390)
  // Until it follows, the page has a scroll bar.
  await expect.poll(size).toEqual([755, 390])
  // A frame that is as high as what it holds would grow with it.
  await page.viewport(800, 450)
  // Nothing is to change here, so a poll would pass at once. One frame gives a wrong change the
  // time to happen.
  await new Promise(requestAnimationFrame)
  expect(size()).toEqual([755, 390])
  // Nor when it gets wider or narrower after that.
  await page.viewport(700, 900)
  // A new width is followed, 700 − 30 = 670, but the height ends at 700 although the window has
  // 900.
  await expect.poll(size).toEqual([670, 700])
  app.resize(500, 300)
  await page.viewport(600, 500)
  await new Promise(requestAnimationFrame)
  expect(size()).toEqual([500, 300])

  await cdp().send('Emulation.setEmulatedMedia', { media: 'print' })
  const seen = [...app.root.querySelectorAll(':scope > *, .figure > *')].filter(
    e => e.clientWidth > 0,
  )
  // The medium is put back before the comparison, so a failure does not leave later tests in
  // print.
  await cdp().send('Emulation.setEmulatedMedia', { media: '' })
  expect(seen).toEqual([app.svg.parentElement, app.svg])
})

// The side that is given stays, the other is taken from the window: 390 high, or 800 − 30 = 770
// wide. An editor 300 high fits into the window, so no scroll bar takes its 15.
test.each([
  [{ width: 300 }, [300, 390]],
  [{ height: 300 }, [770, 300]],
])(
  'an editor that is given %o alone follows its window with the other',
  async (given, followed) => {
    await page.viewport(390, 700)
    const place = document.createElement('div')
    document.body.append(place)
    const fig = frameFigures.empty('degree').code()
    const { root } = (await kvxLoad(place, given, { fig })) as KvxApp
    await page.viewport(800, 390)
    await expect.poll(() => [root.clientWidth, root.clientHeight]).toEqual(followed)
  },
)

test('what an editor says can be seen, wherever the page puts, cuts or scrolls the editor', async () => {
  await page.viewport(1000, 600)
  document.body.append(Object.assign(document.createElement('h1'), { textContent: 'Angles' }))
  const app = await open()
  const place = document.body.lastElementChild as HTMLElement
  // The editor is twice as high as the window, so some of it is out of sight at each scroll
  // position.
  app.resize(700, 1200)
  // Hint and toast must lie within both the window and the editor. The list has one value for each
  // message found, so [true, true] also says that there are just two and none is left from the
  // round before.
  const isSeen = () => {
    const edge = app.root.getBoundingClientRect()
    return [...app.root.querySelectorAll('.kvxHint, .kvxToast')].map(said => {
      const { top, bottom } = said.getBoundingClientRect()
      return top > Math.max(0, edge.top) && bottom < Math.min(innerHeight, edge.bottom)
    })
  }
  // An `overflow` makes the place a scroll container, and a `transform` makes it the block that
  // fixed elements within are placed by, so neither can be handled as if the window were the only
  // reference.
  for (const [style, top] of [
    ['', 0],
    ['', 700],
    ['overflow-x: auto', 300],
    ['transform: translate(0, 400px) scale(0.8)', 500],
  ] as const) {
    place.style.cssText = style
    app.selectTool('PtLib')
    showToast(app, { title: 'NotDone', type: 'error' })
    scrollTo(0, top)
    await expect.poll(isSeen).toEqual([true, true])
  }
})

test('where the system has colours of its own, those of the next object and the tool in use can be seen', async () => {
  const app = await open()
  app.selectTool('PtLib')
  const theme = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] })
  await theme('active')
  const styles = (selector: string) =>
    [...app.root.querySelectorAll(selector)].map(each => ({ ...getComputedStyle(each) }))
  // With forced colours a browser replaces backgrounds by the system's own. Sixteen different ones
  // are left only if the swatches are exempt from that.
  const colors = new Set(styles('.colors span').map(({ backgroundColor }) => backgroundColor))
  const tools = ['true', 'false'].map(on => styles(`.kvxTool[aria-pressed=${on}]`)[0].outlineStyle)
  await theme('')
  expect([colors.size, ...tools]).toEqual([16, 'solid', 'none'])
})

test('in a frame that will be as high as what it holds an editor and a figure have room', async () => {
  // The window is very low while both are loaded, as a frame is before it takes the height of its
  // content. A height that was fixed at this moment would stay too small.
  await page.viewport(800, 150)
  const places = [1, 2].map(() => document.body.appendChild(document.createElement('div')))
  const fig = frameFigures.empty('degree').code()
  for (const [i, place] of places.entries()) await kvxLoad(place, {}, { fig, isEditable: i === 0 })
  await page.viewport(1000, 700)
  expect(places.map(({ clientHeight }) => clientHeight >= 450)).toEqual([true, true])
})

test('a dialog of an editor that the page hides does not hold the page, and is there again after', async () => {
  const app = await open()
  const asked = ask(app, functionForm)
  const dialog = app.dialogs.querySelector('dialog') as HTMLDialogElement
  const root = app.dialogs.parentElement as HTMLElement
  const isModal = () => dialog.matches(':modal')
  expect(isModal()).toBe(true)
  // In a dark page its dark letters stand on white all the same.
  document.documentElement.style.colorScheme = 'dark'
  expect(getComputedStyle(dialog).backgroundColor).toBe('rgb(255, 255, 255)')
  document.documentElement.style.colorScheme = ''
  root.style.display = 'none'
  // A modal dialog makes the rest of the page inert even when it is not displayed itself, so it
  // has to stop being modal with its editor hidden.
  await expect.poll(isModal).toBe(false)
  // Long enough to show that it does not open again while the editor is still hidden.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(isModal()).toBe(false)
  root.style.display = ''
  await expect.poll(isModal).toBe(true)
  // The promise of `ask` settles only when the dialog is answered, so it is closed here and
  // awaited.
  dialog.querySelector<HTMLElement>('.buttons button:last-child')?.click()
  await asked
})

test('a host page gets the figure as a picture, and gives another one by its code', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const app = await open({ displayOnLoad: false })
  await app.display()
  app.annule()
  await app.ready()
  const { x, y } = app.frame.size
  // `coef` multiplies both sides: a frame of 300 by 200 gives a picture of 600 by 400.
  const { width, height } = await createImageBitmap(await app.getBlobImage('png', { coef: 2 }))
  expect([width, height]).toEqual([2 * x, 2 * y])
  const address = await new Promise(tell => {
    app.getBase64ImageData('jpeg', { format: 'dataUrl' }, tell)
  })
  expect(address).toMatch(/^data:image\/jpeg;base64,/)
  // Nothing else said, pages get the data alone, or the text of a drawing.
  const png = await new Promise(tell => app.getBase64ImageData('png', tell))
  const svg = await new Promise(tell => app.getBase64ImageData('svg', {}, tell))
  expect([png, svg]).toEqual([expect.stringMatching(/^iVBOR/), expect.stringMatching(/^<svg/)])
  // Who has asked for it can end the editor at once.
  const other = await open()
  // The promise is not awaited before `remove`, so the picture has to be finished without its
  // editor.
  const last = other.getBlobImage('svg')
  other.remove()
  expect((await last).size).toBeGreaterThan(0)

  const code = frameFigures.withUnit('degree').code()
  await openFile(app, new File([app.doc.getBytes()], 'homework.kvf'))
  await new Promise<void>(done => {
    app.setFigByCode(code, true, done)
  })
  // Code that cannot be read leaves the figure set before in place and opens one dialog.
  app.setFigByCode('nothing')
  expect([app.getBase64Code(), app.dlg.length]).toEqual([code, 1])
  // A script gets the error, too.
  const scripted = await open({ loadApi: true })
  await expect(scripted.setFig({ fig: 'nothing' })).rejects.toThrow()
  expect(scripted.dlg.length).toBe(1)
  // It would be saved in the place of the file that was opened before.
  expect(app.fileName).toBe('')
  // Two codes have failed by now, one in each editor, but only one of them is written to the
  // console.
  expect(quiet).toHaveBeenCalledOnce()
  quiet.mockRestore()
})

test('what a page says of its charts changes no figure, nothing beside its drawings and no picture', async () => {
  const r = frameFigures.orthonormal('degree', {})
  // One text has a bold part, the other a formula with a dashed line between its columns, so the
  // page's rules for text, fill and dashes all find something to act on.
  for (const chaineCommentaire of [
    'a #Gbold# word',
    '$\\begin{array}{c:c}1&\\text{Ж}\\end{array}$',
  ])
    r.add(CCommentaire, { chaineCommentaire, xNom: 300, yNom: 100, ...centred })
  const app = await open({ fig: r.code() })
  app.frame.montre(true)
  await app.ready()
  const looks = async () => {
    const shown = [...app.svg.querySelectorAll('*')].map(element => {
      const { fill, fillOpacity, stroke, strokeDasharray, textAnchor } = getComputedStyle(element)
      const { left, width } = element.getBoundingClientRect()
      return [fill, fillOpacity, stroke, strokeDasharray, textAnchor, left, width].join(' ')
    })
    // The picture's text comes first, then one line for each element with its style and place. A
    // changed font shows up in `left` and `width`.
    return [await pictureSvg(app.doc, app.dimf), ...shown]
  }
  const own = await looks()
  const { stroke } = getComputedStyle(app.svg.querySelector('.kvxExportFrame') as Element)
  expect(stroke).toBe('rgb(211, 211, 211)')
  // The dashes of the array are among the values compared; without this check the comparison could
  // pass with no dashed line drawn.
  expect(own.slice(1).join()).toMatch(/ 140px /)
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(
    'text { font: 9px serif; text-anchor: end } tspan { fill: red }' +
      'line, path, rect { stroke: blue; stroke-dasharray: 3px; fill-opacity: 0.5 }' +
      'path, rect { fill: red }',
  )
  document.adoptedStyleSheets.push(sheet)
  try {
    expect(await looks()).toEqual(own)
  } finally {
    // The sheet belongs to the document, not to the body that is emptied after each test, so it
    // must be taken out even when the comparison fails.
    document.adoptedStyleSheets.splice(document.adoptedStyleSheets.indexOf(sheet), 1)
  }
})
