/*
 * Drives the whole editor in a document, from a pressed command to the figure that results, and
 * checks what the options and the dialogs for a new figure leave behind. Each test calls open,
 * which sets the shared container and app; the helpers read both only when they are called, so
 * they work on whatever was mounted last. Dialogs can lie on one another, and field, choose and
 * press act on the last one, so an inner dialog has to be accepted before the outer one. The
 * editor answers asynchronously, which is why tests poll with until before they look at a result.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CCalcul } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { colorFromString } from '../kernel/base/colors'
import { uniteDegre, uniteRadian } from '../kernel/base/constants'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CRepere } from '../objects/geometry/frame'
import { CLieuObjetParVariable } from '../objects/geometry/objectLoci'
import type { CSegment } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import { type KvxApp, kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { tools } from '../tools/tools'

let container: HTMLElement
let app: KvxApp

async function open(options: LoadOptions = {}): Promise<void> {
  // A test may open the editor several times. The former container goes first, so that nothing of
  // it is left in the document; on the very first call there is none.
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const figure = frameFigures.withUnit('degree')
  // The commas here separate arguments. A test switches the decimal sign to a comma and expects
  // this formula to stay as it is.
  figure.calculation('k', 'somme(i,i,1,4,1)')
  const text = { chaineCommentaire: 'k', effacementFond: true }
  // Both texts hide what is behind them, but only this one has the colour of the paper. The yellow
  // one shows that a colour of its own survives a new paper.
  figure.add(CCommentaire, text)
  figure.add(CCommentaire, { ...text, couleurFond: colorFromString('#ffff00') })
  const fig = figure.code()
  const size = { width: 960, height: 640 }
  // The options come last, so a test can give a fig of its own in place of this one.
  app = (await kvxLoad(container, size, { language: 'en', fig, ...options })) as KvxApp
}

// Settings kept by one test would otherwise be the starting options of the next.
beforeEach(() => localStorage.clear())
afterEach(() => container.remove())

/**
 * The last dialog in the document is the one opened last. It is looked up anew each time, because
 * a link in one dialog opens another.
 */
const dialog = () => [...app.dialogs.querySelectorAll('dialog')].at(-1) as HTMLDialogElement

const until = (condition: () => unknown) => expect.poll(() => Boolean(condition())).toBe(true)

/** The field, or the button, beside some words. */
function field(words: string): HTMLInputElement & HTMLSelectElement {
  const row = [...dialog().querySelectorAll('.field')].find(
    each => each.firstElementChild?.textContent === words,
  )
  // Without such a row this is undefined despite the cast, and the test fails where it first uses
  // the field.
  return row?.querySelector('input, select, button') as HTMLInputElement & HTMLSelectElement
}

function choose(words: string, chosen: string): void {
  const select = field(words)
  select.selectedIndex = [...select.options].findIndex(({ text }) => text === chosen)
  // Setting selectedIndex from a script fires no event, so the dialog has to be told; rows that
  // depend on this one follow the bubbling input event.
  select.dispatchEvent(new Event('input', { bubbles: true }))
}

async function press(words: string): Promise<void> {
  // One dialog is open already, so waiting for any dialog would end at once. Only a higher count
  // shows that the inner one is there.
  const before = app.dlg.length
  field(words).click()
  await until(() => app.dlg.length > before)
}

async function accept(): Promise<void> {
  // Held before the click, since afterwards dialog() would find the one beneath, or none.
  const answered = dialog()
  answered.querySelector<HTMLElement>('.primary')?.click()
  await until(() => !answered.isConnected)
  // The dialog leaves the document before the code that awaited its answer has finished. The pause
  // lets that code begin its work, and ready() waits for the rest.
  await new Promise(resolve => setTimeout(resolve, 50))
  await app.ready()
}

async function openOptions(): Promise<void> {
  app.press('OptionsFig')
  await until(() => app.dlg.length > 0)
}

const title = (name: string) => container.querySelector(`[title^="${name}"]`)

test('options hold at once, are kept where the page is the editor’s, and those of the figure undone', async () => {
  // The same choices are made twice: in a host's page nothing may be stored, in the editor's own
  // page it must be.
  for (const pwa of [false, true]) {
    await open({ pwa })
    await openOptions()
    choose('Angle unit', 'Radians')
    choose('Language', 'French (Français)')
    choose('Tools', 'Elementary')
    field('Decimal point, not comma').click()
    field('Background color').value = '#ffeecc'
    field('Minimum width').value = '1200'
    await accept()

    // The language is the last thing that chooseOptions changes, so a French title means that the
    // other options hold too.
    await until(() => title('Nouvelle figure'))
    const k = (app.listePr.col as CCalcul[]).find(({ nomCalcul }) => nomCalcul === 'k')
    expect(k?.chaineCalcul).toBe('somme(i,i,1,4,1)')
    expect(app.level.index).toBe(0)
    const texts = () => app.listePr.col.filter(object => object instanceof CCommentaire)
    // The paper comes first, then the two texts in the order in which open added them.
    const papers = () => [app.doc, ...texts()].map(each => each.couleurFond.hex()).join()
    const figure = () => [app.listePr.uniteAngle, papers(), app.doc.dimf.x]
    // Paper and matching text go from #ffffff to #ffeecc together while the yellow text stays, and
    // the minimum of 1200 widens a figure that was opened narrower.
    const changed = [uniteRadian, '#ffeecc,#ffeecc,#ffff00', 1200]
    expect(figure()).toEqual(changed)
    // A single undo takes back unit, paper and text colour, so all of them must have been recorded
    // as one step.
    app.annule()
    expect(figure()[0]).toBe(uniteDegre)
    expect(figure()[1]).toBe('#ffffff,#ffffff,#ffff00')
    app.refait()
    expect(figure()).toEqual(changed)
    // The level is missing although it was changed, because the box that keeps it was not ticked.
    // Settings nobody touched leave no entry either.
    expect({ ...localStorage }).toEqual(pwa ? { decimalDot: 'false', language: 'fr' } : {})
  }
})

test('options that nobody changes leave the figure as it is, with whatever macro it starts with', async () => {
  const figure = frameFigures.withUnit('degree')
  // The dialog has to offer the macro that is already set, even one it would not offer otherwise;
  // else accepting would put another choice in its place.
  figure.list.macroDemarrage = figure.add(CMacroApparition, { intitule: 'show' })
  await open({ fig: figure.code() })
  const before = app.getBase64Code()
  await openOptions()
  await accept()
  expect(app.getBase64Code()).toBe(before)
})

test('a background picture is shown when it is chosen, though the one before it was hidden', async () => {
  await open()
  const drop = async () => {
    await press('Background picture')
    const dataTransfer = new DataTransfer()
    const canvas = new OffscreenCanvas(40, 20)
    // A canvas without a context can refuse to become a blob, so one is asked for though nothing
    // is drawn.
    canvas.getContext('2d')
    dataTransfer.items.add(new File([await canvas.convertToBlob()], 'picture.png'))
    const place = dialog().querySelector('.file')
    place?.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
    // Answers the picture's dialog only; the options stay open beneath it.
    await accept()
  }
  await openOptions()
  await drop()
  field('Background picture visible').click()
  await accept()
  expect(app.doc.imageFondVisible).toBe(false)
  await openOptions()
  field('Delete the background picture').click()
  // The row for choosing a picture applies only while there is none, so the deletion must have
  // taken effect before the next drop.
  await until(() => app.doc.imageFond === null)
  await drop()
  await accept()
  // The box was unticked for the first picture. Had it kept that state while there was no picture,
  // accepting the options would have hidden the new one.
  expect(app.doc.imageFondVisible).toBe(true)
})

test('what to do next and the field for a name are in sight, wherever a large figure is scrolled to', async () => {
  await open({ zoomOnWheel: true })
  await openOptions()
  // Both minimums exceed the 960 by 640 that the editor is given, so the figure has to scroll both
  // ways.
  field('Minimum width').value = '1400'
  field('Minimum height').value = '900'
  await accept()
  const figure = container.querySelector('.figure') as HTMLElement
  figure.scrollTo(300, 200)
  // What a trackpad does sideways is no zoom.
  app.svg.dispatchEvent(new WheelEvent('wheel', { deltaX: 100, deltaY: 10 }))
  const room = figure.getBoundingClientRect()
  app.selectTool('PtLib')
  // Five pixels inside the lower right corner, where anything placed to the right of or below the
  // pointer would run out of sight.
  const corner = { clientX: room.right - 5, clientY: room.bottom - 5 }
  // A scripted pointer event is not primary unless it says so.
  const at = { ...corner, isPrimary: true, bubbles: true }
  for (const type of ['down', 'up']) app.svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
  await until(() => container.querySelector('.kvxNameInput:not([hidden])'))
  // Compares each part with the visible area rather than with the scrolled figure. No match at all
  // would pass too, so the waits before the calls matter.
  const expectInSight = (parts: string) => {
    for (const part of container.querySelectorAll(parts)) {
      const { left, right, top, bottom } = part.getBoundingClientRect()
      expect([left - room.left, room.right - right].every(gap => gap >= 0)).toBe(true)
      expect([top - room.top, room.bottom - bottom].every(gap => gap >= 0)).toBe(true)
    }
  }
  expectInSight('.kvxHint, .kvxNameInput')
  // So does what a point under the pointer is called.
  app.selectTool('Sup')
  app.svg.dispatchEvent(new PointerEvent('pointermove', { ...at, pointerType: 'mouse' }))
  await until(() => container.querySelector('.kvxDesignation:not([hidden])'))
  expectInSight('.kvxDesignation')
  const said = container.querySelector('.kvxDesignation')?.getBoundingClientRect()
  // Being in sight is not enough: the words must also end close to the pointer, less than 40
  // pixels to its left at most.
  expect(said?.right).toBeGreaterThan(corner.clientX - 40)
  app.annule()
  // The 100 sideways of the wheel event add to the 300 scrolled before, while its 10 downwards
  // leave the 200 alone. Undoing the point moves nothing.
  expect([figure.scrollLeft, figure.scrollTop]).toEqual([400, 200])
  // As before the options
  app.annule()
  // Equal widths mean that nothing is left to scroll and that no scroll bar takes room, as
  // clientWidth leaves bars out.
  expect([figure.scrollWidth, figure.clientWidth]).toEqual([figure.offsetWidth, figure.offsetWidth])
})

test('another language is no step of the figure, and what was undone can be done again', async () => {
  await open()
  app.doc.texteFigure = 'changed'
  app.gestionnaire.enregistreFigureEnCours('TextFig')
  // Leaves a step that can be done again, which a newly recorded step would normally discard.
  app.annule()
  await openOptions()
  choose('Language', 'French (Français)')
  await accept()
  await until(() => title('Nouvelle figure'))
  // The language is saved with the figure, so a later record could take it for a change. The
  // labels show that no step was added and that the undone one is still there.
  app.gestionnaire.recordBeside('Zoom')
  expect(app.gestionnaire.labels).toEqual({ undo: '', redo: 'TextFig' })
  expect([app.doc.language, app.doc.isDirty]).toEqual(['fr', true])
})

test('a teacher chooses the tools of a figure, and makes a level of them', async () => {
  await open({ pwa: true })
  await openOptions()
  await press('Choice of tools')
  field('The figure has its own tools').click()
  const choice = dialog().querySelector('.kvxToolChoice') as HTMLElement
  const row = [...choice.querySelectorAll('label')].find(
    ({ textContent }) => textContent === 'Midpoint',
  )
  const headed = [...choice.querySelectorAll('details')].map(({ textContent }) => textContent)
  expect(headed).toContainEqual(expect.stringMatching(/^Top toolbar.*Zoom in/s))
  // The box of a group stands for all of its tools.
  const group = row?.closest('details')?.querySelector('summary') as HTMLElement
  // The first click ticks the whole group, and its heading ends in a count such as 7/7. The second
  // unticks it, and no number is left at the end.
  for (const ticked of [/(\d+)\/\1$/, /\D$/]) {
    group.querySelector('input')?.click()
    expect(group.textContent).toMatch(ticked)
  }
  row?.click()
  // A function, because the dialog is built anew each time it is opened.
  const mode = () => dialog().querySelector('.kvxToolChoice select') as HTMLSelectElement
  mode().selectedIndex = 0
  await accept()
  // Whoever looks at it again finds it so, and can turn it round.
  await press('Choice of tools')
  expect(mode().selectedOptions[0].text).toBe('allowed')
  mode().selectedIndex = 1
  field('Keep this choice for the next start').click()
  await accept()
  await accept()
  // The list still holds just the one ticked tool; turning the mode round changes what being
  // listed means, not the list.
  expect(app.doc.listeIdMenus).toHaveLength(1)
  const [id] = app.doc.listeIdMenus
  // Taken now as a plain string, to open another editor with it further down.
  const { level } = localStorage
  await openOptions()
  await press('Choice of tools')
  field('The figure has its own tools').click()
  await accept()
  await accept()
  // Without tools of its own the figure refuses none, so the filter must find nothing.
  expect(tools.filter(tool => !app.doc.toolDispo(tool.id))).toEqual([])
  // The choice can be that of another figure.
  const other = Object.assign(new CKorvantixDoc(''), { listeIdMenus: [id] })
  await openOptions()
  await press('Choice of tools')
  field('The figure has its own tools').click()
  const files = new DataTransfer()
  files.items.add(new File([other.getBytes()], 'other.kvf'))
  // A test cannot work the browser's file picker. The click on the file input is replaced once by
  // one that delivers the file itself; the spy is on inputs alone, so the button that starts it is
  // still clicked as usual.
  const choosing = vi.spyOn(HTMLInputElement.prototype, 'click')
  choosing.mockImplementationOnce(function (this: HTMLInputElement) {
    this.files = files.files
    this.dispatchEvent(new Event('change'))
  })
  dialog().querySelector<HTMLElement>('.kvxToolChoice > button')?.click()
  await until(() => dialog().querySelector('.kvxToolChoice label :checked'))
  choosing.mockRestore()
  await accept()
  await accept()
  expect(app.doc.listeIdMenus).toEqual([id])
  await open({ level })
  // Here the restriction comes from the level, not from the figure, whose own list stays empty.
  expect(app.doc.listeIdMenus).toEqual([])
  expect(app.level.doc?.toolDispo(id)).toBe(false)
  await openOptions()
  expect(field('Tools').selectedOptions[0].text).toBe('Custom')
  // What is made with these tools shows no others to whoever has more.
  await press('Choice of tools')
  field('The figure has its own tools').click()
  await accept()
  await accept()
  expect(app.doc.toolDispo(id)).toBe(false)
  expect(app.getCurrentOptions().level).toBe(level)
})

test('a new figure has the frame that was asked for, and what it replaces is among the last ones', async () => {
  await open()
  const before = app.getBase64Code()
  app.doc.setDirty(false, true)
  // Words come in pairs of a field and what to choose in it. Without words it only waits until a
  // dialog is there.
  const answer = async (...words: string[]) => {
    await until(() => app.dlg.length > 0)
    for (const [i, word] of words.entries()) if (i % 2 === 0) choose(word, words[i + 1])
  }
  app.press('New')
  await answer()
  await accept()
  await answer('Figure', 'Figure with a frame', 'Angle unit', 'Degrees')
  await accept()
  await answer('Tick marks', 'In multiples of π on the x-axis')
  field('Unit on the x-axis').value = 'pi/2'
  field('Label of the x-axis').value = 'time'
  await accept()
  // Degrees were chosen one dialog earlier, but tick marks in multiples of π make the figure use
  // radians.
  await until(() => app.listePr.uniteAngle === uniteRadian)
  await until(() => app.svg.textContent?.includes('time'))

  app.press('New')
  await until(() => app.dlg.length > 0)
  const kinds = [...field('Figure').options].map(({ text }) => text)
  // The figure that was replaced is offered as the last kind, after the built-in ones.
  choose('Figure', kinds.at(-1) as string)
  await accept()
  await until(() => app.getBase64Code() === before)
  // It is in no file still.
  expect(app.doc.isDirty).toBe(true)
})

test('graph paper is all around its origin, in any units, and scale marks go on with its lines', async () => {
  await open()
  app.press('New')
  await until(() => app.dlg.length > 0)
  choose('Figure', 'Figure with a frame on graph paper')
  await accept()
  await until(() => app.dlg.length > 0)
  const { listePr: before } = app
  field('x-coordinate of the origin').value = '100.005'
  field('Unit on the x-axis').value = '0.01'
  await accept()
  // A new figure brings a new list, so a different object shows that the old one has been
  // replaced.
  await until(() => app.listePr !== before)
  const loci = app.listePr.col.filter(object => object instanceof CLieuObjetParVariable)
  // Tenths, halves and wholes, upright and level.
  expect(loci.slice(0, 6).map(({ copies }) => copies.length)).toEqual([501, 401, 101, 81, 51, 41])
  const frame = app.listePr.col.find(object => object instanceof CRepere) as CRepere
  // With a unit of 0.01 neither origin is a whole number of units, so lines counted from zero
  // would miss it.
  for (const origin of [100.005, 100.002]) {
    frame.abscisseOrigine = new CValeur(app.listePr, origin)
    app.listePr.positionneFull(false, app.doc.dimf)
    // In half pixels, where the middle of any window lies.
    const [wholes, marks] = [loci[4], loci[6]].map(({ copies }) =>
      copies.map(copy => Math.round(2 * (copy as CSegment).x1)),
    )
    // Positions are doubled, so the middle of the window, half of dimf.x, appears as dimf.x
    // itself: a whole line runs through the origin.
    expect(wholes).toContain(app.doc.dimf.x)
    expect(wholes).toEqual(expect.arrayContaining(marks))
  }
})
