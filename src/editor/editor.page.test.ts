/*
 * Drives the whole editor in a browser page, as a user or a host page would. Each test calls open,
 * which puts a fresh editor into container and sets app; the helpers from userOf then click,
 * choose tools and answer dialogs on that app. Results are read from the list of objects, from the
 * labels of undo and redo, from the page's elements, and often by comparing the figure's code as a
 * string before and after. Most gestures need settled before their effect is read, and the helpers
 * that are awaited see to that or are followed by it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { CCalcul } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CMatriceAleat } from '../calculation/objects/matrices'
import { showToast } from '../dialogs/toast'
import { getNom } from '../editing/describe/composedNames'
import { peutEtreMacroFinBoucle } from '../editing/roles'
import { construit } from '../editing/userConstructions'
import { getTitle } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CLieuParVariable } from '../objects/display/loci'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CPointLie } from '../objects/geometry/linkedPoints'
import { CPointBase } from '../objects/geometry/points'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CMacro } from '../objects/macros/CMacro'
import { CMacroConstructionIterative } from '../objects/macros/constructionMacros'
import { CMacroApparition } from '../objects/macros/showMacros'
import type { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { macroTools } from '../tools/macroTools'
import type { Tool } from '../tools/Tool'
import { toolByName, tools } from '../tools/tools'
import { readAddress } from './address'
import { commandsOf } from './commands'
import type { KvxApp } from './KvxApp'
import { listNumbers } from './numbers'
import type { EditorResult } from './options'
import { listShortcuts } from './shortcuts'
import {
  a,
  alone,
  b,
  c,
  figureForTools,
  free,
  hidden,
  linked,
  nowhere,
  onCircle,
  onPolygon,
  onSegment,
  type Place,
  type Step,
  text,
  userOf,
} from './toolUses'

/**
 * Shared by the tests and replaced by open, so nothing taken from an earlier app may be kept
 * across tests.
 */
let container: HTMLElement
let app: KvxApp

/** An editor about the figure for tools, or another one. */
async function open(options: LoadOptions = {}): Promise<void> {
  container = document.createElement('div')
  document.body.append(container)
  await page.viewport(1200, 700)
  const size = { width: 1200, height: 640, idSvg: 'figure' }
  // The given options are spread last, so a test can replace the language or the figure as well as
  // add its own.
  const loaded = await kvxLoad(container, size, {
    language: 'en',
    fig: figureForTools(),
    ...options,
  })
  app = loaded as KvxApp
}

// The question mark covers a test that fails before open has made a container.
afterEach(() => container?.remove())

/**
 * userOf gets a function instead of the app itself, because no app exists yet when this line runs
 * and each open brings another one.
 */
const { settled, drag, click, take, choose, dialog, answer, ok, press, stop, labelled, useOf } =
  userOf(() => app)

/**
 * The event goes to the element that has the keyboard and bubbles from there, so both a field and
 * listeners further up can take it. A dispatched key writes no text, which is why the tests set
 * the value of a field themselves.
 */
const key = async (name: string, keys: KeyboardEventInit = {}) => {
  const target = document.activeElement ?? document.body
  target.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, ...keys }))
  await settled()
}

/**
 * Names of the free points in the order of the list, so the last entries belong to the points made
 * last. An unnamed point gives an empty string.
 */
const names = () =>
  app.listePr.col
    .filter(object => object.className === 'CPointBase')
    .map(object => (object as CElementGraphique).nom)

test('marks that come by themselves say of nothing that it is equal but what a construction made so', async () => {
  await open({ autoComplete: true })
  const use = async (tool: string, ...places: readonly Place[]) => {
    await choose(tool)
    for (const place of places) await click(place)
  }
  // Two entries for a pair of equal segments, in the order in which the marks were made. Equal
  // numbers therefore belong to the same construction.
  const marks = () =>
    app.listePr.col.flatMap(object => (object instanceof CMarqueSegment ? [object.motif] : []))
  await use('Milieu', a, b)
  // One that comes back has them already.
  await use('Gomme', [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2])
  await use('Milieu', a, b)
  await use('DtMed', b, c)
  await use('Milieu', c, a)
  await use('Milieu', a, alone)
  // Milieu on a and b was used twice but gives one pair, numbered 0. The bisector of b and c has
  // 1, the midpoint of c and a has 2, and the midpoint of a and alone has 3, which uses up the
  // four.
  expect(marks()).toEqual([0, 0, 1, 1, 2, 2, 3, 3])
  // There are no more. One that has gone can be taken again.
  await use('Milieu', b, alone)
  expect(marks()).toHaveLength(8)
  // Deletes the midpoint of c and a, and with it the pair numbered 2. The next midpoint takes that
  // number, but its marks stand at the end of the list, hence 3, 3 before 2, 2.
  await use('Sup', [(c[0] + a[0]) / 2, (c[1] + a[1]) / 2])
  await answer('first')
  await use('Milieu', c, alone)
  expect(marks()).toEqual([0, 0, 1, 1, 3, 3, 2, 2])

  // Square marks are left out, as they tell a right angle and have no partner to equal. The figure
  // brings one arc of style 1, so the first bisector takes style 2 for its two halves and the
  // second one takes 4.
  const arcs = () =>
    app.listePr.col.flatMap(object =>
      object instanceof CMarqueAngleGeometrique && !object.enCarre() ? [object.styleMarque] : [],
    )
  const before = arcs()
  await use('DtBis', a, b, c)
  await use('DtBis', b, c, a)
  expect([before, arcs()]).toEqual([[1], [1, 2, 2, 4, 4]])
})

test('every number is changed by the form that made it, and stays the same when nothing is typed', async () => {
  await open()
  // The tools whose place is in one of the two groups of calculations. One object of each kind is
  // made first, and the second half of the test goes through the list of them.
  const made = tools.filter(({ at }) => ['Calculs', 'AddCalcul'].includes(at[0]))
  for (const [i, tool] of made.entries()) {
    await choose(tool.name)
    for (const step of useOf(tool)) await take(step)
    // The next one is called the same.
    for (const object of app.listePr.col)
      if (object.getNom() === 'n') app.modifie(object as CCalcul, { nomCalcul: `number${i}` })
  }
  let before = app.getBase64Code()
  // Not awaited here: the promise is settled when the list is closed, and that happens at the end
  // of the test.
  const list = listNumbers(app)
  await settled()
  // Looked up anew at each call, since the dialog may have rebuilt its list after a form was
  // closed.
  const names = () => app.dialogs.querySelector('select') as HTMLSelectElement
  const modify = () => app.dialogs.querySelector<HTMLButtonElement>('.deed') as HTMLButtonElement
  for (let i = 0; i < names().length; i++) {
    names().selectedIndex = i
    // Setting selectedIndex from code sends no event, and the dialog learns of the choice by this
    // one.
    names().dispatchEvent(new Event('input'))
    if (modify().disabled) continue
    names().dispatchEvent(new MouseEvent('dblclick'))
    await settled()
    const form = [...app.dialogs.querySelectorAll('dialog')].at(-1)
    // The form must have opened above the list. A select with a size would mean that the topmost
    // dialog is still the list itself.
    expect(form?.querySelector('select[size]'), names().value).toBeNull()
    form?.querySelector<HTMLElement>('.buttons button')?.click()
    await settled()
    // One dialog left means that the form was accepted without a question or a complaint, and that
    // the list is still open.
    expect(app.dlg, names().value).toHaveLength(1)
    const object = app.listePr.col.find(each => getNom(each) === names().value)
    // A random matrix is drawn again.
    if (object instanceof CMatriceAleat) before = app.getBase64Code()
    expect(app.getBase64Code(), names().value).toBe(before)
  }
  dialog()?.querySelector<HTMLElement>('.buttons button')?.click()
  await list
})

test('what a tool has begun goes first, and leaves the steps before it alone', async () => {
  await open({ pointsAuto: true, zoomOnWheel: true })
  const before = app.getBase64Code()
  await choose('Seg')
  await click(a)
  await click(c)
  const segment = app.getBase64Code()
  await click(nowhere)
  // The two codes differ while a tool is under way: app.doc has the point just begun,
  // app.getBase64Code gives the last recorded state without it.
  expect(app.doc.getBase64Code()).not.toBe(segment)
  expect(app.getBase64Code()).toBe(segment)
  // The first undo takes the unfinished point and nothing else; the segment recorded before it
  // stays.
  await key('z', { ctrlKey: true })
  expect(app.doc.getBase64Code()).toBe(segment)

  // A zoom on the way keeps the point that was designated, and is a step of its own if it goes.
  await click(nowhere)
  app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
  // This undo removes the point designated before the zoom, although the zoom came later. The zoom
  // stays as the step on top, and the two undos that follow take back first the zoom and then the
  // segment.
  await key('z', { ctrlKey: true })
  expect(app.gestionnaire.labels.undo).toBe('Zoom')
  for (const expected of [segment, before]) {
    await key('z', { ctrlKey: true })
    expect(app.getBase64Code()).toBe(expected)
  }
  // Two redos bring back the segment and the zoom, which leaves nothing more to redo.
  for (const _ of [1, 2]) await key('z', { ctrlKey: true, shiftKey: true })
  expect(app.gestionnaire.labels).toEqual({ undo: 'Zoom', redo: '' })

  // Who has made room for an object keeps the room when the object is undone.
  await choose('Seg')
  await click(nowhere)
  app.press('ZoomMoins')
  app.press('TaillePlus')
  // Taken while the first end of the segment is waiting, so it holds the zoom and the larger texts
  // but not that point. Undoing the finished segment must lead back to exactly this state.
  const zoomed = app.getBase64Code()
  await click([200, 400])
  expect(app.gestionnaire.labels.undo).toBe('Seg')
  await key('z', { ctrlKey: true })
  expect(app.getBase64Code()).toBe(zoomed)
  // Makes sure that the comparison before it says something: the zoom and the size did change the
  // figure.
  expect(zoomed).not.toBe(segment)
})

test('each step says what it waits for; what is refused or taken back begins with the first again', async () => {
  await open()
  const hint = () => container.querySelector('.kvxHint')?.textContent?.split(': ')[1]
  // The list starts with the hint before the first step, so it is one longer than the steps. An
  // open dialog is noted as such, whatever the hint says meanwhile.
  const hints = async (...steps: readonly Step[]) => {
    const said = [hint()]
    for (const step of steps) {
      await take(step)
      said.push(dialog() ? 'dialog' : hint())
    }
    return said
  }
  const undo = async () => {
    app.annule()
    await settled()
  }
  const [first, vertex] = ['Click on the first point', 'Click on the vertex of the angle']
  const third = 'Click on the third point'
  await choose('MesAngNor')
  // The undo after a and b goes back to the first point, not to the vertex: a tool with a fixed
  // number of steps starts over. After c the measure is made, and the tool waits for a first point
  // again.
  expect(await hints(a, b, undo, a, b, c)).toEqual([
    first,
    vertex,
    third,
    first,
    vertex,
    third,
    first,
  ])
  // The same measure is there already.
  expect(await hints(a, b, c, ok())).toEqual([first, vertex, third, 'dialog', first])
  const counted = [1, 2, 3].map(n => `Click on point no. ${n} of the curve`)
  await choose('CourbePoly')
  await ok()()
  // Where a tool collects a list, undo takes back one point at a time. After a and b it waits for
  // point 3, one undo brings it back to 2, c leads to 3 again, and two more undos lead to 2 and 1.
  expect(await hints(a, b, undo, c, undo, undo)).toEqual([0, 1, 2, 1, 2, 1, 0].map(n => counted[n]))
  const centre = 'Click on the center'
  await choose('CerOR')
  // Giving up the dialog for the radius drops the centre too.
  expect(await hints(a, () => answer('last'))).toEqual([centre, 'dialog', centre])
  await choose('ImpConstFig')
  await ok()()
  expect(await hints(a)).toEqual(['Click on a point (1/2)', 'Click on a point (2/2)'])
  const [place, point] = [
    'Click where you want it',
    'Click on the point whose coordinates you want',
  ]
  await choose('AffichageCoord')
  expect(await hints(nowhere, undo, alone)).toEqual([place, point, place, point])
  await choose('PolygoneReg')
  // This tool begins with its dialog, while the first entry is the bare hint, hence the slice.
  // Undoing after the number of vertices was given opens the dialog again.
  expect((await hints(ok('5'), undo)).slice(1)).toEqual([centre, 'dialog'])
})

test('what makes no sense is refused with a reason, and leaves nothing', async () => {
  await open()
  const before = app.getBase64Code()
  const [inButton, alsoInButton]: readonly Place[] = [
    [820, 200],
    [900, 200],
  ]
  // Each entry ends at a dialog that says why. The polygon and the polyline are closed on their
  // first vertex after two, the weights 1 and -1 add up to 0, and the point for PtInterieur is
  // clicked outside the circle.
  const attempts: Record<string, readonly Step[]> = {
    Polygone: [a, c, a],
    LigneBrisee: [a, c, a],
    Barycentre: [a, ok('1'), c, ok('-1'), stop],
    PtInterieur: [onCircle, nowhere],
    Int: [onSegment, onCircle],
    CreationLiaison: [a, onSegment],
    SuppressionLiaison: [[330, 480]],
    AddObjMac: [ok(), [480, 480]],
    SupObjMac: [ok(), hidden, inButton, alsoInButton],
    CreationConst: [a, b, c, stop, onSegment, stop],
    MacAffPtLie: [nowhere, ok('Go'), [330, 480]],
  }
  const told: string[] = []
  for (const [name, steps] of Object.entries(attempts)) {
    await choose(name)
    for (const step of steps) await take(step)
    // Only the reason is kept here; the texts are compared together at the end, in the order of
    // the entries.
    told.push(`${name}: ${dialog()?.querySelector('p')?.textContent}`)
    await answer('last')
    // Leaves the refused tool, so that the next attempt starts from the same figure and nothing
    // half done is left over.
    await choose('Capt')
    expect(app.getBase64Code(), name).toBe(before)
  }
  // The line breaks at both ends keep the first and the last message on lines of their own in the
  // snapshot.
  expect(`\n${told.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    Polygone: A polygon needs at least three vertices
    LigneBrisee: A polyline needs at least three vertices
    Barycentre: This cannot be created: the sum of the weights is zero
    PtInterieur: The place you clicked is not inside
    Int: These objects do not intersect
    CreationLiaison: This is not possible
    SuppressionLiaison: The link cannot be removed because the positions of this point are used by a point or object locus or by a macro
    AddObjMac: This object cannot be added to the macro: it was defined after the macro.
    First move it toward the beginning of the list
    SupObjMac: At least one object must remain
    CreationConst: Construction rejected: one of the source objects is not used
    MacAffPtLie: This cannot be created: no other point linked to the same object is visible
    "
  `)
})

test('what takes too long to compute is told when that begins, not at every change', async () => {
  const r = frameFigures.withUnit()
  const n = r.add(CVariableBornee, { nomCalcul: 'n', valeur: 1, valeurMaxi: 100000 })
  const variableGeneratrice = r.add(CVariableBornee, { nomCalcul: 't', valeurMaxi: 6 })
  const pointATracer = r.turned(r.point(400, 300), r.point(300, 300), 't+somme(sin(k*t),k,1,n,1)')
  // A locus of 1000 points, each with a sum of n terms: n = 100000 makes a hundred million terms
  // for one drawing, against a thousand for the n = 1 with which it opens.
  r.add(CLieuParVariable, { pointATracer, variableGeneratrice, nombreDePoints: 1000 })
  await open({ fig: r.code() })
  const told: number[] = []
  for (const valeur of [2, 100000, 99999, 3, 100000]) {
    // The figure in the editor was read from code, so its n is another object than the one built
    // above; the index is what they share.
    app.modifie(app.listePr.col[n.index], { valeur } as Partial<CVariableBornee>)
    app.gestionnaire.recordBeside('Variable')
    const toasts = app.dialogs.querySelectorAll('.kvxToast.warning')
    told.push(toasts.length)
    // Removed at once, so that the next count tells what the next change alone has said.
    for (const toast of toasts) toast.remove()
  }
  // The warning comes at 100000, not again at 99999, where it is still slow, and once more at
  // 100000 after 3 was quick in between.
  expect(told).toEqual([0, 1, 0, 0, 1])
})

test('the value of a polygon is headed as its perimeter', async () => {
  await open()
  await choose('MesLongLigne')
  await click(onPolygon)
  await ok()()
  expect(app.listePr.col.at(-1)).toMatchObject({
    enTete: expect.stringMatching(/^Perimeter of .*: $/),
  })
})

test('the coordinates of a point go on after its name, as a text does that is linked to it', async () => {
  await open()
  await choose('AffichageCoordLie')
  await click(a)
  await click(a)
  await ok()()
  // decX moves the text to the right of its point, so that it begins behind the name and does not
  // cover it.
  expect((app.listePr.col.at(-1) as CCommentaire).decX).toBeGreaterThan(5)
  await choose('CreationLiaisonAff')
  await click(text)
  await click(b)
  const linkedTexts = app.listePr.col.filter(each => (each as CCommentaire).pointLie?.nom === 'B')
  // Matching against a list of one also makes sure that a single text is linked to B.
  expect(linkedTexts).toMatchObject([{ decX: expect.toSatisfy(x => x > 5) }])
})

test('forms take a radius that has no value yet, and a number that another one equals', async () => {
  await open()
  await choose('CerOR')
  await click(c)
  // 1/0 has no value. The first press brings a warning and keeps the dialog open; the second press
  // accepts the radius as it is, since it may get a value later.
  await ok('1/0')()
  expect(dialog()?.textContent).toContain('does not exist at present')
  await ok()()
  // The two forms differ in the name alone, so the second number equals the first, and it is to be
  // taken without a question.
  for (const name of ['r', 's']) {
    await choose('PartieReelle')
    await ok(name)()
  }
  const made = app.listePr.col.slice(-3).map(({ className }) => className)
  // No dialog may be left, and the last three objects are the circle and both numbers.
  expect([dialog(), made]).toEqual([null, ['CCercleOR', 'CPartieReelle', 'CPartieReelle']])
})

test('a curve with tangents names its points from left to right', async () => {
  await open()
  await choose('CourbeAvecTan')
  await ok()()
  for (const place of [free, c, alone]) await click(place)
  await settled()
  const captions = [...(dialog()?.querySelectorAll('.field > :first-child') ?? [])]
  // The first three captions belong to the clicked points. Their order is to follow the places of
  // the points on the curve, not the order of the clicks.
  expect(captions.slice(0, 3).map(({ textContent }) => textContent)).toEqual(['C', 'D', 'E'])
})

test('new points are named one after the other', async () => {
  await open({ pointsAuto: true })
  const field = container.querySelector('.kvxNameInput') as HTMLInputElement
  await choose('DtAB')
  // Two new points are made in a row, and the field asks for their names one after the other,
  // beginning with the earlier one.
  await click(nowhere)
  await click([200, 400])
  const type = async (name: string) => {
    field.focus()
    field.value = name
    await key('Enter')
  }
  await type('A')
  // A is taken already, so the field marks it and stays with the same point. The curved apostrophe
  // of the next name is turned into a straight one, and an empty answer leaves the second point
  // without a name.
  expect(field.className).toContain('wrong')
  await type('M’')
  await type('')
  expect(field.hidden).toBe(true)
  expect(names().slice(-2)).toEqual(["M'", ''])

  // A name that was typed counts without Enter, and belongs to the point's own step.
  await choose('PtLib')
  await click([100, 450])
  field.value = 'P’'
  // The click for the next point also takes over the text in the field. The name then belongs to
  // the step of the first point: one undo removes the second point and leaves the name, another
  // one removes the named point.
  await click([200, 450])
  expect(names().slice(-2)).toEqual(["P'", ''])
  app.annule()
  expect(names().at(-1)).toBe("P'")
  app.annule()
  expect(names().at(-1)).toBe('')

  // Keys that edit a name are the field's, as long as it has one.
  await choose('PtLib')
  await click([300, 450])
  field.focus()
  field.value = 'K'
  const points = names().length
  await key('z', { ctrlKey: true })
  // With the field in use, Ctrl+Z is left to the text: no point goes and K stays where it is.
  // Escape then closes the field and gives no name.
  expect([field.value, names().length]).toEqual(['K', points])
  await key('Escape')
  expect([field.hidden, names().at(-1)]).toEqual([true, ''])

  // Who types in the middle of a tool means its last point; the field goes with that.
  await choose('Seg')
  await click([400, 450])
  // The key is sent while the field has no focus. It must open the field for the point just made
  // and move the keyboard there.
  await key('k')
  expect([field.hidden, document.activeElement]).toEqual([false, field])
  app.annule()
  expect(field.hidden).toBe(true)

  // Also where the tool has come to its end.
  await choose('PtParCoord')
  // Here the point comes from a dialog and not from a click, and the tool is finished when the
  // name is typed.
  await ok('1', '2')()
  await type('Q')
  expect(app.listePr.col.at(-1)).toMatchObject({ nom: 'Q' })

  await choose('Nommer')
  await click(a)
  // The box hides the name, so the point has one that is not drawn.
  dialog()?.querySelector<HTMLElement>('[type=checkbox]')?.click()
  await answer('first', 'Z')
  const named = app.listePr.col.find(object => (object as CElementGraphique).nom === 'Z')
  expect(named).toMatchObject({ nomMasque: true })
})

test('among near objects the user chooses; a finger can slide to the second', async () => {
  await open()
  await choose('DtHor')
  await click(c)
  await choose('DtVer')
  await click(a)
  await choose('Gomme')
  // The horizontal line through c and the vertical line through a cross at this place, so the
  // click can mean either of them.
  await click([a[0], c[1]])
  const offered = () => [...app.dialogs.querySelectorAll<HTMLElement>('[role=menuitem]')]
  expect(offered().map(each => each.textContent)).toEqual([
    'd1: horizontal line through C',
    'd2: vertical line through A',
  ])
  await key('Escape')
  // Escape leaves no menu, and the last step is still the line made before.
  expect([offered().length, app.gestionnaire.labels.undo]).toEqual([0, 'DtVer'])
  // Those names were given for the choice alone.
  expect(app.listePr.col.at(-1)).toMatchObject({ nom: '' })
  await click([a[0], c[1]])
  offered()[0].click()
  await settled()
  expect(app.gestionnaire.labels.undo).toBe('Gomme')

  await choose('Seg')
  // A finger that slips by six pixels still means the point a, so together with c it makes a
  // segment.
  await drag(a, [a[0] + 6, a[1]], 'touch')
  await drag(c, c, 'touch')
  expect(app.gestionnaire.labels.undo).toBe('Seg')
  await drag(b, c, 'touch')
  // A finger that goes from b to c gives both ends in one movement. The count includes the
  // segments that the figure had before.
  expect(app.listePr.col.filter(object => object.className === 'CSegment')).toHaveLength(5)
})

test.each([0, 1, 2, 3])('each tool of level %i has its button, row or entry', async level => {
  await open({ level })
  const seen = new Set<string | undefined>()
  // A button is known by its title and a menu entry by its text. What is hidden does not count as
  // reachable.
  const see = (elements: Iterable<HTMLElement>) => {
    for (const { hidden, title, textContent } of elements)
      if (!hidden) seen.add(title || textContent || '')
  }
  see(container.querySelectorAll<HTMLElement>('.kvxTool'))
  // Bars that are hidden are skipped. Each group is opened by its arrow, and where it has an entry
  // for more tools, the dialog behind that is read too.
  for (const arrow of container.querySelectorAll<HTMLElement>('.kvxBar:not([hidden]) .more')) {
    arrow.click()
    see(arrow.parentElement?.querySelectorAll<HTMLElement>('[role=menuitem]') ?? [])
    const more = [...(arrow.parentElement?.querySelectorAll('button') ?? [])].find(
      ({ textContent }) => textContent === 'More tools',
    )
    more?.click()
    await settled()
    see(app.dialogs.querySelectorAll<HTMLElement>('[role=menuitem]'))
  }
  const offered = tools.filter(tool => app.offers(tool)).map(({ name }) => getTitle(name))
  // Checked in one direction: a tool on offer must be found somewhere, while other buttons may be
  // there as well.
  expect(offered.filter(title => !seen.has(title))).toEqual([])
})

test('a level of use and the figure itself decide which tools there are', async () => {
  await open({ level: 0, newFig: false, save: false })
  const shown = (name: string) =>
    container.querySelector<HTMLElement>(`[title="${name}"]`)?.hidden === false
  const offered = tools.filter(tool => app.offers(tool)).map(tool => tool.name)
  expect(offered).toEqual(expect.arrayContaining(['Capt', 'Seg']))
  expect(offered).not.toContain('Vect')
  expect([shown('Name a point or a line'), shown('New figure')]).toEqual([true, false])
  // The list names what is forbidden at first: number 32807 takes away the tool that hides
  // objects, and the one that shows them again stays.
  app.doc.listeIdMenus = [32807]
  app.refreshTools()
  expect(shown('Hide an object')).toBe(false)
  expect(shown('Show a hidden object')).toBe(true)
  // What the floating bar has comes with its button.
  const extra = () =>
    [...commandsOf(app), ...tools]
      .filter(({ id, at }) => id === -1 && at[0] !== 'top')
      .map(offer => app.offers(offer))
  app.extraTools.hidden = false
  // Turns the meaning of the list around: from here on it names what is allowed. With 32807 alone
  // the floating bar is out, and takes up no room although hidden is false. Adding 32900 brings it
  // back with its contents.
  app.doc.itemsCochesInterdits = false
  app.refreshTools()
  expect(new Set(extra())).toEqual(new Set([false]))
  expect(app.extraTools.offsetHeight).toBe(0)
  app.doc.listeIdMenus = [32807, 32900]
  expect(new Set(extra())).toEqual(new Set([true]))
  // One with the number of another would be forbidden with it.
  const offers = [...commandsOf(app), ...tools]
  const numbers = offers.flatMap(({ id }) => (id === -1 ? [] : `${id}`))
  // Numbers, names and places are checked in the same way: an entry whose first index is not its
  // own is a duplicate. The number -1 is left out, since many share it.
  for (const own of [numbers, offers.map(({ name }) => name), offers.map(({ at }) => at.join(' '))])
    expect(own.filter((each, i) => own.indexOf(each) !== i)).toEqual([])
})

test('keys choose tools and go back to the one before; each is listed with what it does', async () => {
  await open()
  await key('k', { ctrlKey: true })
  // Chosen twice, it is still the same tool.
  for (const _ of [1, 2]) await key('d', { ctrlKey: true, shiftKey: true })
  const active = () => container.querySelector<HTMLElement>('[aria-pressed=true]')?.title
  expect(active()).toBe('Segment')
  // A key that is held acts once.
  await key('F2', { repeat: true })
  expect(active()).toBe('Segment')
  // Also while a button of the editor has the keyboard.
  container.querySelector<HTMLElement>('[aria-pressed=true]')?.focus()
  expect(document.activeElement).not.toBe(document.body)
  await key('F2')
  expect(active()).toBe('Polygon')
  // Where the keyboard has other letters, the place of the key counts.
  await key('ي', { ctrlKey: true, code: 'KeyD' })
  expect(active()).toBe('Line through two points')
  // Not all of them are tools.
  await key('F3')
  expect(dialog()?.textContent).toContain('Numerical objects')
  await answer('last')
  const list = listShortcuts()
  expect(list).toContainEqual({ key: 'd', modifiers: ['Ctrl', 'Shift'], desc: 'Segment' })
  // An entry without a description would be a shortcut of which nobody is told what it does.
  expect(list.filter(({ desc }) => desc === '')).toEqual([])
})

test('a group of tools has the last one at hand, and closes by the arrow that has opened it', async () => {
  await open()
  const arrow = container.querySelector('.kvxBar:not([hidden]) .more') as HTMLElement
  const isOpen = () => arrow.getAttribute('aria-expanded') === 'true'
  const active = () => container.querySelector<HTMLElement>('[aria-pressed=true]')?.title
  arrow.click()
  // Opening puts the keyboard on the first entry. Two steps down and one up end at the second,
  // which has index 1.
  for (const name of ['ArrowDown', 'ArrowDown', 'ArrowUp']) await key(name)
  const second = document.activeElement as HTMLElement
  expect(second).toBe(arrow.parentElement?.querySelectorAll('[role=menuitem]')[1])
  second.click()
  const tool = active()
  expect([isOpen(), tool]).toEqual([false, second.textContent])
  // Another tool is made active first, so that pressing the button beside the arrow shows that it
  // still holds the one chosen last.
  await choose('Capt')
  ;(arrow.previousElementSibling as HTMLElement).click()
  expect(active()).toBe(tool)
  for (const expected of [true, false]) {
    arrow.click()
    expect(isOpen()).toBe(expected)
  }
})

test('unsaved changes hold the page and are asked about', async () => {
  await open()
  // dispatchEvent answers false when a listener has called preventDefault, which is how a page
  // asks to be held. The negation makes true mean that leaving is stopped.
  const leaving = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(leaving()).toBe(false)
  await choose('PtLib')
  await click(nowhere)
  expect(leaving()).toBe(true)
  const changed = app.getBase64Code()
  // Ctrl+Alt+N asks for a new figure. The last button turns that down, and the figure must be the
  // same afterwards.
  await key('n', { ctrlKey: true, altKey: true })
  expect(dialog()?.textContent).toContain('not been saved')
  await answer('last')
  expect(dialog()).toBeNull()
  expect(app.getBase64Code()).toBe(changed)
  app.annule()
  // Undoing the change does not count as saving it, so the page is still held.
  expect(leaving()).toBe(true)
  app.fileName = 'lesson'
  // Replaces the click on the download link, so that no file is really offered; the link itself is
  // then read from the recorded call.
  const offered = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  app.press('Save')
  await expect.poll(() => offered).toHaveBeenCalled()
  const { download, href } = offered.mock.contexts[0] as HTMLAnchorElement
  expect(download).toBe('lesson.kvf')
  // Browsers fetch the file when the press is over.
  const file = await (await fetch(href)).arrayBuffer()
  // The file holds the bytes of the document as they are, without further wrapping.
  expect(new Uint8Array(file)).toEqual(app.doc.getBytes())
  await settled()
  offered.mockRestore()
  expect(leaving()).toBe(false)
})

test('a series of changes that ends where it began differs from what was saved on the way', async () => {
  const r = frameFigures.empty('degree')
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  // With a function for saving the figure goes to that function, and without the notice no dialog
  // stands between the presses.
  await open({ fig: r.code(), functionOnSave: () => {}, avertOnSave: false })
  const press = (sign: string) =>
    container.querySelector<HTMLElement>(`.kvxVariable [value="${sign}"]`)?.click()
  press('+')
  app.press('Save')
  await settled()
  expect(app.doc.isDirty).toBe(false)
  // The value is 1 again, as when the figure was opened, but 2 was saved in between, so the figure
  // counts as changed.
  press('-')
  expect(app.doc.isDirty).toBe(true)
  // What follows an undo is a step again.
  press('+')
  app.annule()
  press('+')
  expect(app.gestionnaire.annulationPossible()).toBe(true)
})

test('what would go with a deleted object is asked about, wherever that is deleted', async () => {
  await open()
  const { listePr: list, tablePrototypes } = app.doc
  // The macro depends on the first construction, so deleting that one has something to take along.
  // It is added from code and recorded by hand, which makes it part of the state to return to.
  list.add(create(CMacroConstructionIterative, list, { proto: tablePrototypes[0] }))
  app.gestionnaire.recordBeside('MacConsIter')
  const before = app.getBase64Code()
  const deleteConstruction = async () => {
    await choose('SupConst')
    await answer('first')
  }
  const deletePoint = async () => {
    await choose('Sup')
    await click(a)
  }
  const deleteFunction = async () => {
    app.press('ModifObjNum')
    await settled()
    // The function is looked for by its text, as its index depends on what else the figure has.
    const list = dialog()?.querySelector('select') as HTMLSelectElement
    list.selectedIndex = [...list.options].findIndex(({ text }) => text === 'f')
    list.dispatchEvent(new Event('input'))
    const deeds = [...(dialog()?.querySelectorAll<HTMLElement>('.deed') ?? [])]
    deeds.find(({ textContent }) => textContent === 'Delete')?.click()
    await settled()
  }
  // Each way of deleting is tried twice: the last button refuses and the first one agrees.
  for (const act of [deleteConstruction, deletePoint, deleteFunction])
    for (const button of ['last', 'first']) {
      await act()
      // The question is the topmost dialog. When a number is deleted, the list of numbers lies
      // open below it.
      const question = [...app.dialogs.querySelectorAll('dialog')].at(-1)
      expect(question?.textContent).toContain('will also be deleted')
      question?.querySelector<HTMLElement>(`.buttons button:${button}-child`)?.click()
      await settled()
      // The figure is the same exactly when the deletion was refused.
      expect(app.getBase64Code() === before, `${act.name}, ${button}`).toBe(button === 'last')
      // The list of numbers stays open.
      while (dialog()) await answer('last')
      // Takes back the deletion that was agreed to, so that before is valid for the next round as
      // well.
      if (button === 'first') app.annule()
      expect(app.getBase64Code() === before, `${act.name}, then undone`).toBe(true)
    }
})

test('an object that cannot be written costs its own step, and none that follows', async () => {
  await open()
  const before = app.getBase64Code()
  app.ajouteElement(create(CPointBase, app.listePr, { x: Number.NaN, y: 1 }))
  // NaN cannot be written into a figure's code, so the recording throws. The recorded state must
  // still be the one before, without the point.
  expect(() => app.gestionnaire.enregistreFigureEnCours('PtLib')).toThrow('NaN')
  expect(app.getBase64Code()).toBe(before)
})

test('undo goes back panel by panel, and leaves the variable of one that was just made', async () => {
  const r = frameFigures.empty('degree')
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  await open({ fig: r.code() })
  await choose('Variable')
  // The box gives the new variable a panel, so that b has buttons like a.
  dialog()?.querySelector<HTMLElement>('[type=checkbox]')?.click()
  await answer('first', 'b', '0', '9', '1', '1')
  const value = (name: string) =>
    (app.listePr.col.find(each => each.getNom() === name) as CVariableBornee | undefined)?.valeur
  const values = () => ['a', 'b'].map(value)
  // Two presses on each panel take both values from 1 to 3. The focus goes along, as it would with
  // a real press.
  for (const name of ['a', 'a', 'b', 'b']) {
    const button = container.querySelector<HTMLElement>(`[aria-label="${name} +"]`)
    button?.focus()
    button?.click()
  }
  const seen = [values()]
  for (let i = 0; i < 3; i++) {
    await key('z', { ctrlKey: true })
    seen.push(values())
  }
  // Presses on the same panel are one step: the first undo brings b from 3 to 1, the second does
  // so with a, and the third removes b itself, as its making was a step before them.
  expect(seen).toEqual([
    [3, 3],
    [3, 1],
    [1, 1],
    [1, undefined],
  ])
})

test('panels and formula fields of the figure change it as tools do', async () => {
  const r = frameFigures.empty('degree')
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  r.add(CEditeurFormule, { calculAssocie: r.calculation('b', 'a+1'), xNom: 50, yNom: 50 })
  await open({ fig: r.code() })
  const [field] = container.querySelectorAll<HTMLInputElement>('foreignObject input[id]')
  // The field for the formula is the last object, so the variable a and the calculation b are the
  // third and second from the end.
  const state = () => [app.listePr.col.at(-3) as CVariableBornee, app.listePr.col.at(-2) as CCalcul]
  const shown = () => state().map(value => value.rendValeur())

  for (let i = 0; i < 3; i++)
    container.querySelector<HTMLElement>('.kvxVariable [value="+"]')?.click()
  field.focus()
  field.value = 'si'
  // Another window has the keyboard for a while.
  field.dispatchEvent(new FocusEvent('blur'))
  expect(field.selectionStart).toBe(2)
  field.value = '2*a'
  // This time the keyboard really goes, and the formula is taken: a is 4 after three presses, so b
  // changes from 5 to 8.
  field.blur()
  await settled()
  expect([shown(), app.doc.isDirty]).toEqual([[4, 8], true])
  app.annule()
  await settled()
  expect(shown()).toEqual([4, 5])
  app.annule()
  await settled()
  // The three presses were one step, so two undos lead back to a = 1 and b = 2, with nothing left
  // to undo.
  expect([shown(), app.annulationPossible()]).toEqual([[1, 2], false])
  app.refait()
  app.refait()
  await settled()
  expect(shown()).toEqual([4, 8])
})

test('an editor that gives way to a figure leaves the container as it was', async () => {
  await open()
  await choose('PtLib')
  await click(nowhere)
  const { style } = container
  expect([container.className, style.width]).toEqual(['', ''])
  // The same container is loaded again, now with a figure that is not editable. The editor had
  // unsaved changes at that moment, yet it must leave no bar, no size and no listener that holds
  // the page.
  await kvxLoad(container, { width: 300, height: 200 }, { figRef: 'fig0', isEditable: false })
  expect(container.querySelector('.kvxEditor')).toBeNull()
  expect(container.getBoundingClientRect().height).toBeLessThan(220)
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(true)
})

test('a host page takes figures, presses buttons and makes addresses that open them again', async () => {
  const saved: EditorResult[] = []
  const r = frameFigures.empty('degree')
  const point = r.point(300, 200, { nom: 'P', masque: true })
  r.add(CMacroApparition, { intitule: 'Show', xNom: 20, yNom: 20, listeAssociee: [point] })
  await open({ fig: r.code(), useLens: true, functionOnSave: result => saved.push(result) })
  // The button is the last object, the hidden point the one before it.
  const isHidden = () => (app.listePr.col.at(-2) as CElementGraphique).masque

  // While the editor is inactive, a click on the button of the figure does nothing. The same click
  // works when it is active again, and is a step that can be undone.
  app.setActive(false)
  await click([30, 25])
  expect(isHidden()).toBe(true)
  app.setActive(true)
  await click([30, 25])
  expect(isHidden()).toBe(false)
  expect(app.gestionnaire.labels.undo).toBe('ExecutionMacro')
  app.annule()
  await settled()
  expect(isHidden()).toBe(true)
  // The host runs the macro by the title on its button.
  app.executeMacro('Show')
  expect(isHidden()).toBe(false)

  await key('s', { ctrlKey: true })
  expect(dialog()?.textContent).toContain('has been saved')
  await answer('first')
  // The host gets the code that the app gives at this moment, once for one saving.
  expect(saved).toEqual([{ fig: app.getBase64Code(), level: 3, dys: false, nbObjInit: 3 }])
  expect(app.doc.isDirty).toBe(false)
  const { hash } = new URL(app.getPermanentUrl())
  // What is read back from the address must equal the current options and the saved figure, among
  // them useLens, which was set for this purpose at the start.
  expect(readAddress(hash)).toEqual({ ...app.getCurrentOptions(), fig: saved[0].fig })
})

test.each(macroTools.map(({ name }) => name))(
  'a button made by %s is pressed, changed and run in a sequence, also in a reopened figure',
  async name => {
    await open()
    // The macro made last, looked up at each call, because undo and reopening may put other
    // objects into the list.
    const made = () => app.listePr.col.filter(object => object instanceof CMacro).at(-1) as CMacro
    const run = async () => {
      const { intitule } = made()
      expect(made().executionPossible(), intitule).toBe(true)
      app.executeMacro(intitule)
      await settled()
      // Some macros go on until they are stopped, and would still be running during the next step.
      app.listePr.arreteMacros()
      await settled()
    }
    await choose(name)
    for (const step of useOf(toolByName.get(name) as Tool)) await take(step)
    const button = made()
    await run()
    // A construction is made once.
    if (app.listePr.longueur() > button.index + 1) {
      app.annule()
      await settled()
    }
    await choose('ModifObjGraph')
    // A little inside the place where the button was put, so that the click hits it.
    await click([nowhere[0] + 8, nowhere[1] + 8])
    await answer('first', 'Changed')
    expect(made().intitule).toBe('Changed')
    // Only some macros can end a loop. For those a loop is built around this one, chosen in the
    // last of the lists of roles, and run too.
    if (peutEtreMacroFinBoucle(made())) {
      await choose('MacBoucAnim')
      await click([200, 400])
      const roles = dialog()?.querySelectorAll('select') as NodeListOf<HTMLSelectElement>
      roles[roles.length - 1].selectedIndex = 1
      await answer('first', 'Loop')
      expect(made()).toMatchObject({ macroFinBoucle: { intitule: 'Changed' } })
      await run()
    }
    await choose('MacSuiteMac')
    await click([200, 300])
    const offered = dialog()?.querySelector('select') as HTMLSelectElement
    // The last macro on offer is the newest, and the button at the end of the row puts it into the
    // sequence.
    offered.selectedIndex = offered.length - 1
    await press('.kvxOrdered .acts button:last-child')()
    await answer('first', 'All')
    await run()
    app.ouvre(app.doc.getBytes())
    await settled()
    // A macro that makes a construction has done so in the sequence already, so it is not run
    // another time.
    if (!name.startsWith('MacCons')) await run()
  },
)

test('a list is marked while it is chosen, press by press; hidden objects stay hidden', async () => {
  await open()
  await choose('MacApp')
  for (const step of [...labelled, c, hidden]) await take(step)
  const marked = () => app.svg.querySelectorAll('.kvxChosen').length
  const canStop = () => container.querySelector<HTMLElement>('.kvxStop')?.hidden === false
  // Two objects are marked, and the list can be ended because it is not empty.
  expect([marked(), canStop()]).toEqual([2, true])
  await key('z', { ctrlKey: true })
  expect([marked(), canStop()]).toEqual([1, true])
  // A second click on an object takes it out of the list again. With none left, the button that
  // ends the list goes away.
  await click(c)
  expect([marked(), canStop()]).toEqual([0, false])
  await click(hidden)
  expect(app.svg.querySelectorAll('.kvxHidden.kvxChosen')).toHaveLength(1)
  await stop()
  const { listeAssociee } = app.listePr.col.at(-1) as CMacro
  // Choosing a hidden object for the list does not show it: H is still hidden in the figure, and
  // the mode that shows hidden objects is off again.
  expect(listeAssociee).toMatchObject([{ nom: 'H', masque: true }])
  expect([marked(), app.doc.masquesVisibles]).toEqual([0, false])
})

test('a linked point is moved until a press, and nothing has changed', async () => {
  await open()
  const before = app.doc.getBase64Code()
  const points = app.listePr.col.filter(object => object instanceof CPointLie)
  // The figure has several linked points; the one that is clicked is found by its height.
  const [point] = points.filter(({ y }) => y === linked[1])
  await choose('Animation')
  // Two ways to end the movement: a press somewhere else, or choosing another tool. Both must put
  // the point back where it was and leave no step.
  for (const leave of [() => click(nowhere), () => choose('Capt')]) {
    const { x } = point
    await click(linked)
    // Polled, since the movement goes on by itself and its first step comes some time after the
    // click.
    await expect.poll(() => point.x).not.toBe(x)
    await leave()
    expect([point.x, app.gestionnaire.annulationPossible()]).toEqual([x, false])
    expect(app.doc.getBase64Code()).toBe(before)
  }
})

test('a construction can start from numbers and give some; undo goes back press by press', async () => {
  const r = frameFigures.orthonormal('degree', {})
  r.calculation('c', '3')
  r.calculation('d', '2*c')
  await open({ fig: r.code() })
  const panel = () => app.dialogs.querySelector('.kvxPanel') as HTMLElement
  const add = async (value: string) => {
    const values = panel().querySelector('select') as HTMLSelectElement
    values.selectedIndex = [...values.options].findIndex(({ text }) => text === value)
    // The select acts on change, which setting its index from code does not send.
    values.dispatchEvent(new Event('change'))
    await settled()
  }
  const rows = () => panel().querySelectorAll('li').length
  await choose('CreationConst')
  expect(panel().querySelector('select')?.textContent).toContain('(O,I,J)')
  await add('d')
  // Takes back the number just added, so its row goes. The list then starts with c instead.
  await key('z', { ctrlKey: true })
  expect(rows()).toBe(0)
  await add('c')
  // Ends the sources; what is added next is a result. Two rows are then shown, c and d.
  await stop()
  await add('d')
  expect(rows()).toBe(2)
  await stop()
  await answer('first', 'Double')
  await choose('ImpConstFig')
  await answer('first')
  await answer('first', 'c+1')
  const values = app.listePr.col.slice(-3).map(object => (object as CCalcul).valeur)
  // The construction is applied to c+1, which is 4 as c is 3, and its result is twice that, 8.
  expect([values[0], values[2]]).toEqual([4, 8])
})

test('a variable that a construction gives has a panel of its own, which goes with it', async () => {
  const r = frameFigures.empty('degree')
  const v = r.add(CVariableBornee, { nomCalcul: 'v', valeurMaxi: 9, dialogueAssocie: true })
  const proto = construit(r.list, [v], [v, r.calculation('d', '2*v')])
  // The construction is put into the document from code, as making it in the editor is not what is
  // tested here.
  r.doc.tablePrototypes.push(Object.assign(proto, { nom: 'Double' }))
  await open({ fig: r.code() })
  const panels = () => container.querySelectorAll('.kvxVariable').length
  await choose('ImpConstFig')
  await answer('first')
  // The figure's own v has one panel, and the variable that the construction makes adds the
  // second. Undoing must take away the panel together with its variable.
  expect(panels()).toBe(2)
  app.annule()
  await settled()
  expect(panels()).toBe(1)
})

test('a construction is kept in a file, from which it comes to those that a figure has', async () => {
  await open()
  // Serves as the disk of the test: what the host is given to save lands here, and the mocked file
  // dialog reads it back.
  const files = new DataTransfer()
  const save = async (name: string, content: Blob) => {
    files.items.add(new File([content], name))
  }
  app.host = { asksName: true, save }
  app.press('ToggleToolsAdd')
  app.extraTools.querySelector<HTMLElement>('[title="Manage constructions"]')?.click()
  await settled()
  const offered = [...app.dialogs.querySelectorAll<HTMLElement>('[role=menuitem]')]
  offered.find(({ textContent }) => textContent?.startsWith('Save'))?.click()
  await settled()
  await answer('first')
  expect(files.files[0].name).toBe('Middles.kvc')
  // Stands in for the dialog of the browser, which a test cannot answer: it sets the chosen files
  // and sends the event that follows a choice.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (
    this: HTMLInputElement,
  ) {
    this.files = files.files
    this.dispatchEvent(new Event('change'))
  })
  await choose('AddConst')
  const names = () => app.doc.tablePrototypes.map(({ nom }) => nom)
  // The name is taken by the construction that the figure has, so the one from the file gets a
  // number behind it.
  await expect.poll(names).toEqual(['Middles', 'Middles 2'])
  app.annule()
  expect(names()).toEqual(['Middles'])
  // What can't be read takes nothing away.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  files.items.clear()
  files.items.add(new File(['nothing'], 'damaged.kvc'))
  await choose('AddConst')
  await expect.poll(() => app.dialogs.textContent).toContain('No valid file chosen')
  expect(names()).toEqual(['Middles'])
  vi.restoreAllMocks()
})

test('objects have names for as long as a construction lists them, and it does not hold those', async () => {
  const r = frameFigures.empty('degree')
  const [first, last, middle]: Place[] = [
    [100, 100],
    [300, 100],
    [200, 100],
  ]
  // Points without names, so that those in the panel can only have been given for the list.
  const [point1, point2] = [first, last].map(([x, y]) => r.point(x, y))
  r.add(CMilieu, { point1, point2 })
  await open({ fig: r.code() })
  const before = app.getBase64Code()
  await choose('CreationConst')
  for (const place of [first, last]) await click(place)
  await stop()
  await click(middle)
  const rows = [...app.dialogs.querySelectorAll('.kvxPanel li > span')]
  expect(rows.map(row => row.textContent)).toEqual([
    ...['A: free point', 'B: free point', 'C: midpoint of [AB]'],
  ])
  // The names A, B and C are seen in the panel while the recorded figure is unchanged. The
  // finished construction must not have them either.
  expect(app.getBase64Code()).toBe(before)
  await stop()
  await answer('first', 'Middle')
  const [made] = app.doc.tablePrototypes
  expect(made.col.map(object => object.getNom())).toEqual(['', '', ''])
})

test('results are listed in the order in which the construction has them', async () => {
  const r = frameFigures.empty('degree')
  const [left, right, up]: Place[] = [
    [100, 100],
    [300, 100],
    [200, 300],
  ]
  const [point1, point2, point3] = [left, right, up].map(([x, y]) => r.point(x, y))
  r.add(CMilieu, { point1, point2 })
  r.add(CMilieu, { point1: point2, point2: point3 })
  await open({ fig: r.code() })
  await choose('CreationConst')
  for (const place of [left, right, up]) await click(place)
  const sources = () => [...app.dialogs.querySelectorAll('.kvxPanel .sources li > span')]
  const upwards = app.dialogs.querySelectorAll<HTMLElement>('.sources [title="Move up"]')
  // The first row has no button to move up, so index 1 belongs to the third source, which goes
  // above the second.
  upwards[1].click()
  expect(sources().map(({ textContent }) => textContent?.[0])).toEqual(['A', 'C', 'B'])
  await stop()
  // Clicked are the second midpoint, the point A, which is a source too, and then the first
  // midpoint. They are listed as A, D, E, the order of the figure, and not in the order of the
  // clicks.
  for (const place of [[250, 200], left] as Place[]) await click(place)
  await click([200, 100])
  const results = () => [...app.dialogs.querySelectorAll('.kvxPanel .results li')]
  expect(results().map(row => row.querySelector('span')?.textContent)).toEqual([
    ...['A: free point', 'D: midpoint of [AB]', 'E: midpoint of [BC]'],
  ])
  // Three buttons for three rows: one to each, so results cannot be moved up or down as sources
  // can.
  expect(results().flatMap(row => [...row.querySelectorAll('button')]).length).toBe(3)
})

test('what is said in passing can be read, and goes by itself', async () => {
  await open()
  // Only the timeouts are replaced. They stand still until the test moves them on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  app.hints.again()
  showToast(app, { title: 'CopyOk' })
  // The times add up: the looks are at 0, at 2.5 and at 62.5 seconds. The hint and the message are
  // both there for the first two and gone at the third.
  const seen = [0, 2500, 60_000].map(milliseconds => {
    vi.advanceTimersByTime(milliseconds)
    return container.querySelectorAll('.kvxHint:not(.gone), .kvxToast').length
  })
  // Real time comes back before the comparison, so that a failure does not leave the next test
  // with stopped clocks.
  vi.useRealTimers()
  expect(seen).toEqual([2, 2, 0])
})

test('a finger that rests on a button is told what it is for, and presses nothing', async () => {
  await open()
  const before = app.getBase64Code()
  const zoom = container.querySelector('[title="Zoom in"]') as HTMLElement
  const finger = { bubbles: true, pointerType: 'touch' }
  zoom.dispatchEvent(new PointerEvent('pointerdown', finger))
  const said = () => container.querySelector('.kvxHint')?.textContent
  const hint = said()
  // The finger stays down until the name of the button has replaced the hint.
  await expect.poll(said).toBe('Zoom in')
  // Nor does the browser open a menu of its own.
  const menu = new MouseEvent('contextmenu', { bubbles: true, cancelable: true })
  expect(zoom.dispatchEvent(menu)).toBe(false)
  const lift = async () => {
    zoom.dispatchEvent(new PointerEvent('pointerup', finger))
    // A browser sends a click after the finger is lifted, and the editor must ignore it when the
    // finger has rested.
    zoom.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    await settled()
  }
  await lift()
  expect(app.getBase64Code()).toBe(before)
  // What to do next is there to be read again.
  app.press('LastInd')
  expect(said()).toBe(hint)
  // Lifted at once this time, so the same events count as a press and the figure is zoomed.
  zoom.dispatchEvent(new PointerEvent('pointerdown', finger))
  await lift()
  expect(app.getBase64Code()).not.toBe(before)
})
