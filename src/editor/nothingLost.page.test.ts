/*
 * Checks that no work is lost by undoing, saving, opening another figure or running a script, and
 * that `isDirty` tells whether something is still unsaved. `open` loads an editor into the shared
 * `app`; the helpers then draw a point as a recorded step, or click in the drawing with pointer
 * events. Saving goes through `saveFigure`, either to the page's `functionOnSave` or to a file,
 * and the tests compare what arrives there with the present figure. Much of this ends later than
 * the call that begins it, hence the many polls.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { addApi } from '../api/install'
import type { CCalcul } from '../calculation/objects/CCalcul'
import { select } from '../editing/queries'
import { base64Decode } from '../kernel/base/figureCode'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import { getPointByName } from '../kernel/model/listNames'
import { create } from '../kernel/model/record'
import type { CRepere } from '../objects/geometry/frame'
import { CPointBase } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { CMacroSuiteMacros } from '../objects/macros/sequence'
import { CMacroApparition, CMacroClignotement } from '../objects/macros/showMacros'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { openFile, saveFigure } from './files'
import type { KvxApp } from './KvxApp'

let app: KvxApp

/**
 * Can be called several times in a test: the editors before stay in the page until the test ends,
 * but `app` is the last one. The options come after the language and can replace it.
 */
async function open(options: LoadOptions = {}): Promise<void> {
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 600 }
  app = (await kvxLoad(container, size, { language: 'en', ...options })) as KvxApp
}

afterEach(() => document.body.replaceChildren())

/**
 * Adds a point and records it, which makes it one step of undo and leaves the figure unsaved.
 * Without the record, undo would have no step of its own for it.
 */
function drawPoint(x: number): CPointBase {
  const point = create(CPointBase, app.listePr, { x, y: 90 })
  app.ajouteElement(point)
  app.gestionnaire.enregistreFigureEnCours('PtLib')
  return point
}

/**
 * Pointer events count from the corner of the window, so the place of the drawing is added to
 * coordinates within the figure. The pause of no length lets what the events have set going begin
 * before `ready` is awaited.
 */
async function click(x: number, y: number): Promise<void> {
  const { left, top } = app.svg.getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true }
  for (const type of ['down', 'up']) app.svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

test('undo stops a button that changes nothing, and leaves the step before it alone', async () => {
  // Blink leaves nothing changed in the figure, Show makes the hidden point H visible, and Both
  // runs one after the other.
  const r = frameFigures.empty()
  const listeAssociee = [r.point(200, 200)]
  const blink = r.add(CMacroClignotement, { intitule: 'Blink', listeAssociee })
  const hidden = r.point(300, 200, { nom: 'H', masque: true })
  const show = r.add(CMacroApparition, { intitule: 'Show', listeAssociee: [hidden] })
  r.add(CMacroSuiteMacros, { intitule: 'Both', listeAssociee: [show, blink] })
  await open({ fig: r.code() })
  expect(app.annulationPossible()).toBe(false)
  // The figure has no step yet, so it is the running macro alone that makes undo possible.
  app.executeMacro('Blink')
  expect(app.annulationPossible()).toBe(true)
  app.annule()
  const point = drawPoint(90)
  // The point is now the last real step. Undo has to stop the macro and go no further, or the
  // point would be lost with it.
  app.executeMacro('Blink')
  app.annule()
  expect(app.listePr.macroEnCours).toBe(null)
  expect(app.listePr.contains(point)).toBe(true)
  // What one has done by then is taken back with it.
  const isHidden = () => getPointByName(app.listePr, 'H')?.masque
  // These two do change the figure: H must be hidden again after the undo, while the point that
  // was drawn earlier stays.
  for (const name of ['Both', 'Show']) {
    app.executeMacro(name)
    await expect.poll(isHidden).toBe(false)
    app.annule()
    expect([isHidden(), app.listePr.contains(point)]).toEqual([true, true])
  }
  // One more undo reaches the point, so the macros have left no steps of their own behind.
  app.annule()
  expect(app.listePr.contains(point)).toBe(false)
})

test('a slow save does not replace a later one', async () => {
  const kept: string[] = []
  // The first save takes 200 ms and the second none. If they ran side by side, the older figure
  // would arrive last and replace the newer one.
  const pauses = [200, 0]
  await open({
    avertOnSave: false,
    async functionOnSave({ fig }) {
      await new Promise(resolve => setTimeout(resolve, pauses.shift()))
      kept.push(fig)
    },
  })
  drawPoint(90)
  const first = saveFigure(app)
  drawPoint(180)
  const second = saveFigure(app)
  await first
  // The first save is done, but the second point was drawn after it began, so the figure still
  // counts as unsaved.
  expect(app.doc.isDirty).toBe(true)
  await second
  expect(kept).toHaveLength(2)
  // Figures are added to `kept` when their save ends, so the last entry is what a server would be
  // left with.
  expect(kept[1]).toBe(app.getBase64Code())
  expect(app.doc.isDirty).toBe(false)
})

test('a name that is still being typed is saved', async () => {
  const functionOnSave = vi.fn()
  await open({ fig: '', avertOnSave: false, functionOnSave })
  app.selectTool('PtLib')
  await click(200, 300)
  // The number identifies the point that was just made, as its name alone could also be that of a
  // point of the frame.
  const { index } = app.listePr.col.at(-1) as CPointBase
  // The frame has such a point, but nobody sees its name.
  Object.assign(app.root.querySelector('.kvxNameInput') as HTMLElement, { value: 'I' })
  // The name was put into the field without any event or key, so saving itself has to take it
  // over.
  await saveFigure(app)
  const named = (app.listePr.col as CPointBase[]).filter(({ nom }) => nom === 'I')
  // Exactly one point bears the name afterwards, and it is the new one.
  expect(named.map(each => each.index)).toEqual([index])
  expect(functionOnSave.mock.lastCall?.[0].fig).toBe(app.getBase64Code())
})

// Each row has the words for the title, what `functionOnSave` gives or throws, and whether the
// figure is unsaved afterwards. The 403 and `Response.error()` both have a false `ok`, yet only
// the first is a refusal, so `ok` alone cannot decide.
test.each([
  ['refuses it', new Response('', { status: 403 }), true],
  ['cannot be reached', new Error('no network'), true],
  ['took it', new Response(), false],
  // What another site answers cannot be read.
  ['may not tell', Response.error(), false],
  ['answers nothing', undefined, false],
])('a figure is saved unless the server refuses it: one that %s', async (_, answer, isDirty) => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const functionOnSave = async () => {
    if (answer instanceof Error) throw answer
    return answer
  }
  await open({ avertOnSave: true, functionOnSave })
  drawPoint(90)
  // Not awaited, because a message comes up that nobody answers here; the test reads its text
  // instead.
  saveFigure(app)
  const told = isDirty ? 'could not be saved' : 'has been saved'
  await expect.poll(() => app.dialogs.textContent).toContain(told)
  if (answer instanceof Error) expect(app.dialogs.textContent).toContain(answer.message)
  expect(app.doc.isDirty).toBe(isDirty)
  quiet.mockRestore()
})

test('a figure is saved under the name of its file, and the next one asks for its own', async () => {
  await open()
  await openFile(app, new File([app.doc.getBytes()], 'lesson.kvf'))
  const save = vi.spyOn(app.doc, 'saveAs').mockReturnValue()
  // What a script has just drawn is no step yet.
  addApi(app).addFreePoint(300, 200, 'K')
  saveFigure(app)
  // The bytes are taken from the figure as it is now, so the point K has to be among what is saved
  // although no step was recorded for it.
  await expect.poll(() => save).toHaveBeenCalledWith('lesson', app.doc.getBytes())
  save.mockRestore()
  // Now the real `saveAs` runs up to the click on its link, which is caught so that no download
  // begins.
  const link = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  drawPoint(90)
  expect(app.doc.isDirty).toBe(true)
  saveFigure(app)
  await expect.poll(() => link.mock.contexts.length).toBe(1)
  expect(app.doc.isDirty).toBe(false)
  link.mockRestore()
  // A figure set by its code comes from no file, so the name "lesson" must not be used for it, and
  // a dialog asks for one.
  await app.setFigByCode(app.getBase64Code())
  const saveNext = vi.spyOn(app.doc, 'saveAs').mockReturnValue()
  saveFigure(app)
  await expect.poll(() => app.dlg.length).toBe(1)
  const name = app.dialogs.querySelector('input') as HTMLInputElement
  name.value = 'homework'
  app.dialogs.querySelector<HTMLElement>('.primary')?.click()
  await expect.poll(() => saveNext.mock.lastCall?.[0]).toBe('homework')
})

test('a figure that is opened or dropped is there, once its user lets the present one go', async () => {
  const r = frameFigures.empty()
  r.calculation('k', '7')
  // A list of files cannot be made directly, but a `DataTransfer` has one, which serves both the
  // file input and the drop.
  const files = new DataTransfer()
  files.items.add(new File([r.doc.getBytes()], 'lesson.KVF'))
  // The real click would open the system's file dialog, which no test can answer. Here the input
  // gets its files at once and reports the change; it has to be a `function`, since `this` is the
  // input.
  const choose = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (
    this: HTMLInputElement,
  ) {
    this.files = files.files
    this.dispatchEvent(new Event('change'))
  })
  const drop = () =>
    app.svg.dispatchEvent(new DragEvent('drop', { dataTransfer: files, bubbles: true }))
  for (const give of [() => app.press('Open'), drop]) {
    await open()
    drawPoint(90)
    // The last button keeps the present figure, the first lets it go. `valueOf` gives -1 while
    // there is no `k`, so the check in the second round also shows that the first answer has
    // changed nothing.
    for (const answer of ['last', 'first']) {
      give()
      await expect.poll(() => app.dialogs.textContent).toContain('not been saved')
      expect(app.valueOf('k')).toBe(-1)
      app.dialogs.querySelector<HTMLElement>(`.buttons button:${answer}-child`)?.click()
      await expect.poll(() => app.dlg).toEqual([])
      await app.ready()
    }
    // The extension is taken off the name even in capitals.
    await expect.poll(() => [app.valueOf('k'), app.fileName]).toEqual([7, 'lesson'])
  }
  choose.mockRestore()
  // A page can keep other figures out.
  await open({ open: false })
  drawPoint(90)
  // The figure has unsaved changes, so a drop that was accepted would bring up the question. No
  // dialog and no `k` mean that it was ignored.
  drop()
  await app.ready()
  expect([app.valueOf('k'), app.dlg]).toEqual([-1, []])
})

test('the key that saves, in a formula field, also saves what was typed there, and typing goes on', async () => {
  const kept: string[] = []
  const r = frameFigures.empty()
  // The calculation `b` is followed by its field at the end of the list, which is why `at(-2)`
  // finds the formula below.
  r.add(CEditeurFormule, { calculAssocie: r.calculation('b', '1'), xNom: 50, yNom: 50 })
  await open({ fig: r.code(), avertOnSave: true, functionOnSave: ({ fig }) => kept.push(fig) })
  const field = app.svg.querySelector('foreignObject input') as HTMLInputElement
  // Gives what `dispatchEvent` returns: false if somebody has prevented the key's usual effect,
  // true if it was left to the browser.
  const press = (key: string) =>
    field.dispatchEvent(
      new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true }),
    )
  // Returns the formula as it stands in the code that was saved, the text in the field, and the
  // place of the cursor. Before that it waits until the closed dialog has given the focus back to
  // the field.
  const save = async (typed: string) => {
    field.value = typed
    press('s')
    await expect.poll(() => app.dlg.length).toBe(1)
    app.dialogs.querySelector<HTMLElement>('.primary')?.click()
    await expect.poll(() => document.activeElement).toBe(field)
    const { listePr } = app.lit(base64Decode(kept.at(-1) as string))
    return [(listePr.col.at(-2) as CCalcul).chaineCalcul, field.value, field.selectionStart]
  }
  field.focus()
  expect(await save('2+3')).toEqual(['2+3', '2+3', 3])
  // What is no formula stays in the field, which says so.
  expect(await save('2+*3')).toEqual(['2+3', '2+*3', 2])
  // So does a page that saves by itself.
  const hear = (event: Event) => event.preventDefault()
  app.root.parentElement?.addEventListener('keydown', hear, { once: true })
  field.value = '7'
  press('s')
  // Nothing is awaited after the key, so the formula must have been taken over while the event was
  // still on its way.
  expect((app.listePr.col.at(-2) as CCalcul).chaineCalcul).toBe('7')
  // All other keys are the field's own.
  expect(press('z')).toBe(true)
  // An undo by the editor would have left something to redo, so the key has not reached it.
  expect(app.gestionnaire.refairePossible()).toBe(false)
})

test('what is built on something outside the figure is taken back, and named', async () => {
  await open()
  const point1 = drawPoint(90)
  const before = app.getBase64Code()
  const { listePr: list } = app
  // Created for the list but not added to it, so the segment below ends in a point that the figure
  // does not have.
  const outside = create(CPointBase, list, { x: 10, y: 10, nom: 'Z' })
  app.ajouteElement(create(CSegment, list, { point1, point2: outside }))
  const record = () => app.gestionnaire.enregistreFigureEnCours('Seg')
  // The message names the object and what it lacks. The figure is put back before the error goes
  // on to the caller, and the user is told in a dialog as well.
  expect(record).toThrow('CSegment (2): CPointBase Z does not stand before it')
  expect(app.getBase64Code()).toBe(before)
  expect(app.dialogs.textContent).toContain('could not be done')
})

test('what a script draws on the corners of an unfinished polygon goes with them', async () => {
  await open({ pointsAuto: true })
  const before = app.getBase64Code()
  app.selectTool('Polygone')
  // Two corners are not enough for a polygon, so the tool is still at work when the segment is
  // drawn.
  for (const x of [100, 300]) await click(x, 100)
  const [a, b] = select(app.listePr, { kind: ObjectNatures.NTtPoint })
  addApi(app).addSegment(a, b)
  // Changing to another tool gives up the polygon and its corners. The segment is built on them
  // and has to go too, or the code would differ from the one before.
  app.activeOutilCapt()
  await app.ready()
  expect(app.getBase64Code()).toBe(before)
})

test('an editor begins with the figure that it is asked for', async () => {
  const lines = { quadrillageHorizontal: true, quadrillageVertical: true, pointilles: false }
  // Each row has the options and what is expected of the frame, with null for a figure that has no
  // frame. A type that is not known gives such a figure too, with a unit of length.
  const asked: [LoadOptions, object | null][] = [
    [{ fig: '' }, lines],
    [{ figData: { type: 'orthonormal' } }, lines],
    [
      { figData: { type: 'orthogonal', datarep: { quadver: true, grid: true } } },
      // Upright lines follow one another along the axis that lies.
      { quadrillageHorizontal: true, quadrillageVertical: false, pointilles: true },
    ],
    [{ figData: { type: 'unity' } }, null],
    [{ figData: { type: 'else' as never } }, null],
  ]
  for (const [options, look] of asked) {
    await open(options)
    const { listePr: list, dimf } = app
    const frame = list.col.find(each => each.estDeNatureCalcul(CalcNatures.NRepere)) as CRepere
    expect(list.pointeurLongueurUnite).not.toBe(null)
    if (look === null) expect(frame).toBe(undefined)
    else {
      expect(frame).toMatchObject(look)
      const { x, y } = frame.origine
      // The origin is in the middle of the drawing, give or take a pixel.
      expect([Math.abs(x - dimf.x / 2), Math.abs(y - dimf.y / 2)].every(d => d <= 1)).toBe(true)
      // The lengths of the two units on the screen, again with y turned round. They differ only in
      // the frame that is merely orthogonal.
      const [i, j] = [frame.i.x - x, y - frame.j.y]
      expect(Math.abs(i - j) < 0.01).toBe(options.figData?.type !== 'orthogonal')
      expect(list.col.some(({ impProto }: CElementBase) => impProto !== null)).toBe(true)
    }
  }
})
