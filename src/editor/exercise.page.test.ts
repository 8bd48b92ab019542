/*
 * Plays exercises through in a browser page, from the side of the pupil who solves them and of the
 * teacher who makes them. An exercise is a figure with hidden target objects and a button titled
 * #Solution# that lists them. Tests build one with Recipe or with the tools, load it by open(),
 * act on it through pointer events, dialogs and direct calls, and read score, missing names and
 * figure code. Several feed the stored result into a second open() to check that work goes on
 * where it stopped. The last tests follow the protocol of a figure's objects back and forth.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ScriptedApp } from '../api/install'
import { CalcParser } from '../calculation/language/CalcParser'
import type { CCalcul } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur } from '../calculation/objects/measures'
import { parsed } from '../dialogs/fields'
import { nameError } from '../dialogs/naming'
import { select } from '../editing/queries'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CSurfacePolygone } from '../objects/display/surfaces'
import { CCercleOR } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { Recipe } from '../player/figures/Recipe'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import type { Tool } from '../tools/Tool'
import { toolByName, tools } from '../tools/tools'
import { commandsOf } from './commands'
import { saveFigure } from './files'
import type { KvxApp } from './KvxApp'
import { newFigure } from './newFigure'
import type { EditorResult } from './options'

const { NSegment, NCercle } = ObjectNatures

type Place = readonly [number, number]

/**
 * Positions in figure pixels. The third is exactly halfway between the first two, (200 + 400) / 2
 * = 300, so a click there meets their midpoint.
 */
const [a, b, middle, elsewhere]: readonly Place[] = [
  [200, 200],
  [400, 200],
  [300, 200],
  [300, 320],
]

let container: HTMLElement
let app: KvxApp

/** Two points; the one between them, hidden, is to be constructed and called M. */
function exercise(): string {
  const r = new Recipe()
  const [point1, point2] = [r.point(...a, { nom: 'A' }), r.point(...b, { nom: 'B' })]
  // The target is hidden by masque and depends on A and B, so a correct answer has to be
  // constructed from them too.
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  const text = { chaineCommentaire: 'Construct M', xNom: 300, yNom: 40 }
  r.add(CCommentaire, text)
  r.add(CMacroApparition, {
    intitule: '#Solution#',
    commentaireMacro: '#Enonce#cercle',
    xNom: 20,
    yNom: 20,
    listeAssociee: [target],
  })
  return r.code()
}

async function open(options: LoadOptions): Promise<void> {
  // Nothing exists yet at the first call. Later the previous figure has to go first, because the
  // id of its svg is used again.
  container?.remove()
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 800, height: 600, idSvg: 'figure' }
  // The options come last, so a test can turn avertOnSave on again.
  app = (await kvxLoad(container, size, {
    language: 'en',
    avertOnSave: false,
    ...options,
  })) as KvxApp
}

afterEach(() => container.remove())

const settled = async () => {
  // Lets tasks that an event has queued begin before ready() is asked; otherwise the app could
  // seem ready too early.
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

async function use(tool: string, ...places: readonly Place[]): Promise<void> {
  app.selectTool(tool)
  await settled()
  // Measured after the tool was chosen, when the layout has settled. Places count from the corner
  // of the figure, while pointer events count from that of the window.
  const { left, top } = app.svg.getBoundingClientRect()
  for (const [x, y] of places) {
    for (const type of ['pointermove', 'pointerdown', 'pointerup']) {
      const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true }
      app.svg.dispatchEvent(new PointerEvent(type, { ...at, pointerType: 'mouse', pointerId: 1 }))
    }
    // Waits after each press, as the next one may depend on what this one has made.
    await settled()
  }
}

/**
 * A test with edition compares the whole list, so these names stand in the order in which
 * commandsOf() gives them.
 */
const withheld = ['Open', 'ModeTrace', 'ModePointsAuto', 'Recalculer', 'ModeAutoComplete']
/** Which of them the bar above the figure has. */
const offeredAbove = () =>
  commandsOf(app)
    .filter(each => withheld.includes(each.name) && app.offers(each))
    .map(({ name }) => name)

/**
 * New objects are appended, so this is what the latest tool has made. The cast is not checked: the
 * caller must know that it is a graphical object.
 */
const last = () => app.listePr.col.at(-1) as CElementGraphique

test('a pupil constructs what the teacher has hidden, undoes, and goes on with the stored answer', async () => {
  await open({ fig: exercise() })
  // The number of objects that were given. Whatever comes after them in the list is the pupil's.
  const { nbObjInit } = app.getResult()
  expect([app.objectConstructed(), app.getNbObjConst()]).toEqual([false, 0])
  expect([app.getMissingTypes(), app.getMissingNames()]).toEqual([['point'], ['M']])
  // Must leave the exercise in place: the checks below still find its objects and their number.
  await newFigure(app)
  // Index 0 is taken by an object that the figure has from the start, so A is at 1. The name M
  // must be free for the pupil, although the hidden target already bears it.
  expect(nameError(app.listePr, app.listePr.col[1] as CElementGraphique, 'M')).toBeNull()
  expect(offeredAbove()).toEqual([])
  expect(app.getResult().score).toBe(0)

  const changing = ['Punaiser', 'PunaiserAff', 'CreationLiaisonAff', 'CreationConst', 'AddConst']
  expect(changing.filter(name => app.isAvailable(toolByName.get(name) as Tool))).toEqual([])

  // The solution can neither be shown nor designated, and what was given cannot go.
  app.selectTool('Rideau')
  // Neither A nor the hidden target may go. The count below proves it: after the midpoint there is
  // exactly one object more than was given.
  await use('Sup', a, middle)
  await use('Milieu', a, b)
  expect(app.listePr.longueur()).toBe(nbObjInit + 1)
  // The right object alone does not solve the exercise. It is constructed, but the name M is still
  // missing, so the score stays 0.
  expect([app.objectConstructed(), app.getNbObjConst()]).toEqual([true, 1])
  expect([app.getMissingTypes(), app.getMissingNames()]).toEqual([[], ['M']])
  expect(app.getResult().score).toBe(0)
  app.nomme(last(), 'M')
  // nomme() only changes the name; this records it as a step of its own. Hence two undos below,
  // one for the name and one for the midpoint.
  app.gestionnaire.recordBeside('Nommer')
  expect(app.getResult()).toMatchObject({ score: 1, nbObjInit })
  app.annule()
  app.annule()
  await settled()
  // The statement has to be the topmost drawing again after the figure was rebuilt by undo.
  expect(app.svg.lastElementChild?.textContent).toBe('Construct M')
  expect([NSegment, NCercle].map(kind => kind.isOfNature(app.natPourImages()))).toEqual([
    false,
    true,
  ])
  expect(app.getResult().score).toBe(0)
  // A free point laid on the right spot by eye has the place and the name of the target, but is
  // not tied to A and B. It must not score.
  await use('PtLib', middle)
  app.nomme(last(), 'M')
  app.gestionnaire.recordBeside('Nommer')
  const byEye = app.getResult()
  expect(byEye.score).toBe(0)

  await open({ fig: byEye.fig, resultatContenu: byEye })
  expect(app.getResult()).toEqual(byEye)
  // Unlike the given objects, the pupil's own point from the stored answer can be deleted after
  // reopening.
  await use('Sup', middle)
  expect(app.listePr.longueur()).toBe(nbObjInit)
  await use('Milieu', a, b)
  app.nomme(last(), 'M')
  expect(app.getResult()).toMatchObject({ score: 1, nbObjInit })

  // For the correction, the host page shows the solution.
  app.annule()
  await settled()
  app.activateForCor()
  expect([...container.querySelectorAll('.top .kvxTool:not([hidden])')]).toHaveLength(1)
  // Finds the teacher's midpoint, since given objects come before those of the pupil.
  const target = app.listePr.col.find(object => object instanceof CMilieu) as CElementGraphique
  // A hidden target has no element at all in the page, until the solution is run.
  expect(target.hasgElement).toBe(false)
  app.executeMacro('#Solution#')
  await settled()
  expect([target.hasgElement, target.g?.isConnected]).toEqual([true, true])
})

test.each([1, 1000])(
  'nothing is solved by the result of another exercise, of %i objects',
  async other => {
    // The foreign count is too low or too high for this figure. If 1 were believed, given objects
    // would pass for the pupil's; with 1000, the pupil's midpoint would pass for given. Both must
    // score 0 before and 1 after the construction.
    await open({ fig: exercise(), resultatContenu: { nbObjInit: other } })
    expect(app.getResult().score).toBe(0)
    await use('Milieu', a, b)
    app.nomme(last(), 'M')
    expect(app.getResult().score).toBe(1)
  },
)

test('a teacher makes an exercise with the tools alone; a pupil solves it and finds the answer again', async () => {
  const press = async (selector: string) => {
    container.querySelector<HTMLElement>(selector)?.click()
    await settled()
  }
  const nowhere: Place = [600, 500]
  // The mark has its vertex at B, (400, 200). This place is 14 to the left and 7 below, some 27
  // degrees under the side to A, about the middle of the 50 degrees up to the other side.
  const onMark: Place = [386, 207]
  await open({ pointsAuto: true })
  await use('PtLib', a, b, elsewhere)
  await use('Milieu', a, b)
  app.nomme(last(), 'M')
  await use('MarqueAng', a, b, elsewhere)
  // Hides the midpoint, which makes it fit to be a target.
  await use('Gomme', middle)
  await use('MacApp', nowhere)
  const [title, comment] = app.dialogs.querySelectorAll<HTMLInputElement>('input, textarea')
  title.value = '#Solution#'
  comment.value = '#Enonce'
  await press('.buttons button')
  // No answer can be compared with a mark.
  await use('', onMark)
  expect(app.dialogs.textContent).toContain('cannot be part of a solution')
  await press('dialog button')
  // With an empty tool name the press goes on with the button being made, whose objects are still
  // being gathered.
  await use('', middle)
  await press('.kvxStop')
  const made = last() as CMacroApparition
  expect([made.intitule, made.commentaireMacro]).toEqual(['#Solution#', '#Enonce'])
  expect(made.listeAssociee.map(({ className }) => className)).toEqual(['CMilieu'])
  // Taken before the mark and A are hidden below, so the pupil later gets the exercise with both
  // of them visible.
  const fig = app.getBase64Code()
  // With a point that nothing shows, the middle can be anywhere.
  expect(app.dialogs.querySelector('dialog')).toBeNull()
  await use('Gomme', onMark, a)
  expect(app.dialogs.textContent).toContain('Whatever students draw')
  await press('dialog button')
  // The warning came when A was hidden; an unrelated change must not bring it again.
  await use('PtLib', [500, 400])
  expect(app.dialogs.querySelector('dialog')).toBeNull()

  await open({ fig })
  // What was given keeps its looks.
  await use('Palette', a)
  // Nothing to undo means that the press on the given point has changed nothing.
  expect(app.annulationPossible()).toBe(false)
  await use('Milieu', a, b)
  app.nomme(last(), 'M')
  app.gestionnaire.recordBeside('Nommer')
  const answer = app.getResult()
  expect(answer.score).toBe(1)
  await open({ fig: answer.fig, resultatContenu: answer })
  expect(app.getResult()).toEqual(answer)
})

test('pupils see given numbers at work, and use those that the solution names', async () => {
  const r = new Recipe()
  r.calculation('open', '2')
  r.calculation('closed', '3')
  const target = r.point(...a, { masque: true })
  // Shows the value of "closed" to pupils without opening the number itself to them.
  r.add(CCommentaire, { chaineCommentaire: 'h = #Val(closed)', xNom: 300, yNom: 40 })
  r.add(CMacroApparition, {
    intitule: '#Solution#',
    commentaireMacro: '#Enonce{open}',
    listeAssociee: [target],
  })
  await open({ fig: r.code() })
  // The parser needs only the list and the edited object from a dialog, so a stub with these two
  // does. A result with "value" means that the formula was accepted.
  const tryFormula = (typed: string) =>
    'value' in parsed(typed, { list: app.listePr, object: null } as never, CalcParser, null)
  const offered = () =>
    select(app.listePr, { calculation: CalcNatures.NTtCalcNomme }).map(each => each.getNom())
  // The undo rebuilds the figure, and the checks after it show that the limits still hold then.
  await use('PtLib', b)
  app.annule()
  await settled()
  expect(offered()).toEqual(['pi', 'open'])
  expect(['open+pi', 'closed+1'].map(tryFormula)).toEqual([true, false])
  expect(app.svg.lastElementChild?.textContent).toBe('h = 3')
})

test('a program answers by the names that are asked for, to the random numbers of its pupil', async () => {
  const r = new Recipe()
  r.calculation('n', 'rand(0)')
  const [point1, point2] = [r.point(...a, { nom: 'A' }), r.point(...b, { nom: 'B' })]
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target] })
  const options = { brandom: true, loadApi: true }
  // Index 1 is the first object that the recipe adds, here n.
  const number = () => (app.listePr.col[1] as CCalcul).rendValeur()
  await open({ fig: r.code(), ...options })
  const drawn = number()
  const program = app as KvxApp & ScriptedApp
  // The script may use the name M, though the hidden target has it.
  program.addMidpoint('A', 'B', 'M')
  const answer = app.getResult()
  expect(answer.score).toBe(1)
  await open({ fig: answer.fig, resultatContenu: answer, ...options })
  // The random number was drawn at the first opening. It must come back with the answer, or the
  // pupil would face other values than those that were answered.
  expect(number()).toBe(drawn)
})

test('pupils measure what the teacher has measured, and call a function as the teacher does', async () => {
  const r = new Recipe()
  r.unit(r.point(20, 500), r.point(60, 500))
  const [point1, point2] = [r.point(...a, { nom: 'A' }), r.point(...b, { nom: 'B' })]
  r.add(CLongueur, { point1, point2 })
  r.calculation('f', '3')
  // The radius is AB/f with f = 3. The pupil may use neither the teacher's AB nor f, and has to
  // find both anew.
  const target = r.add(CCercleOR, { o: point1, r: r.value('AB/f'), masque: true })
  const third = r.add(CMilieu, { point1, point2, nom: 'C', masque: true })
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target, third] })
  await open({ fig: r.code() })
  // The name of what is wanted is left to who constructs it.
  expect(app.genereNomPourPoint()).toBe('D')
  await use('Milieu', a, b)
  app.nomme(last(), 'C')
  app.gestionnaire.recordBeside('Nommer')
  const enter = async (...values: readonly string[]) => {
    const fields = app.dialogs.querySelectorAll<HTMLInputElement>('.field:not([hidden]) input')
    values.forEach((value, i) => {
      fields[i].value = value
    })
    app.dialogs.querySelector<HTMLElement>('.primary')?.click()
    await settled()
    // True if the values were accepted: a refused entry leaves its dialog open.
    return app.dialogs.querySelector('dialog') === null
  }
  const press = async (name: string) => {
    app.press(name)
    await settled()
  }
  await press('ModifObjNum')
  // The teacher's AB and f exist, but a pupil without numbers of their own has nothing to change.
  expect(app.dialogs.textContent).toContain('No numerical object')
  await enter()
  await use('CerOR', a)
  // AB is refused here because the pupil has not measured it yet; after the measurement below the
  // name can be used.
  expect(await enter('AB/3')).toBe(false)
  app.dialogs.querySelector<HTMLElement>('.buttons button:last-child')?.click()
  await use('MesLong', a, b)
  await use('Calcul')
  // The pupil's f is 1/3 where the teacher's is 3, so AB*f gives the same radius as AB/f. The
  // names are equal, but each side must be calculated with its own.
  expect(await enter('f', '1/3')).toBe(true)
  await use('Variable')
  expect(await enter('v', '0', '9', '1', '3')).toBe(true)
  // What was given can't be changed among them, nor can it change its place.
  await press('ModifObjNum')
  const numbers = [...(app.dialogs.querySelector('select')?.options ?? [])]
  expect(numbers.map(({ text }) => text)).toEqual(['v', 'AB', 'f'])
  const deeds = [...app.dialogs.querySelectorAll<HTMLButtonElement>('.deed')]
  expect(deeds.map(({ disabled }) => disabled)).toEqual([false, false, true, true])
  app.dialogs.querySelector<HTMLElement>('.buttons button')?.click()
  await use('CerOR', a)
  expect(await enter('AB*f')).toBe(true)
  expect(app.getResult().score).toBe(1)
})

test('what was given stays as it is, and what is kept from pupils is told by no text', async () => {
  const r = new Recipe()
  const bounds = { valeur: 2, valeurMini: 0, valeurMaxi: 5, valeurPas: 1, dialogueAssocie: true }
  const k = r.add(CVariableBornee, { nomCalcul: 'k', ...bounds })
  r.calculation('closed', '3')
  r.add(CVariableBornee, { nomCalcul: 'still', valeur: 1 })
  r.point(...a, { nom: 'A', fixed: true })
  r.point(...b, { nom: 'B' })
  r.calculation('told', '4')
  r.add(CCommentaire, { chaineCommentaire: '#Val(told)', xNom: 300, yNom: 40 })
  // A hidden text shows nothing, so naming "closed" in it must not open that number to pupils.
  r.add(CCommentaire, { chaineCommentaire: '#Val(closed)', masque: true })
  // A field tells the formula that it begins with.
  r.calculation('used', '5')
  const typed = r.add(CEditeurFormule, { calculAssocie: r.calculation('h', 'used+1') })
  const listeAssociee = [r.point(...middle, { masque: true })]
  r.add(CMacroApparition, { intitule: '#Solution#', commentaireMacro: '{k}', listeAssociee })
  await open({ fig: r.code(), autoComplete: true })
  // Pupils may change k, and its value is part of the code. It is set to 2 for the moment of
  // coding and then put back, so that two codes differ only if something else has changed.
  const withoutK = () => {
    const { valeur } = app.listePr.col[k.index] as CVariableBornee
    Object.assign(app.listePr.col[k.index], { valeur: 2 })
    const code = app.getBase64Code()
    Object.assign(app.listePr.col[k.index], { valeur })
    return code
  }
  const given = withoutK()
  const field = () => app.dialogs.querySelectorAll<HTMLInputElement>('.field:not([hidden]) input')
  const press = async (selector: string) => {
    container.querySelector<HTMLElement>(selector)?.click()
    await settled()
  }

  // Just inside the text that begins at (300, 40).
  const statement: Place = [305, 45]
  for (const tool of ['Gomme', 'Sup', 'Nommer', 'CaptNom', 'ModifObjGraph', 'Palette']) {
    await use(tool, a, b, statement)
    expect(app.dialogs.querySelector('dialog'), tool).toBeNull()
  }
  app.press('DepunaiserTout')
  // Its code, in an address or a picture's place, would tell all of it.
  const writeText = vi.fn()
  const clipboard = { write: writeText, writeText }
  const there = vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(clipboard as never)
  // A spy without a replacement still runs the real method, and its results give the promise to
  // wait for.
  const attempt = vi.spyOn(app, 'attempt')
  for (const held of [{ altKey: true }, { shiftKey: true }]) {
    const keys = { key: 'c', ctrlKey: true, bubbles: true, ...held }
    document.body.dispatchEvent(new KeyboardEvent('keydown', keys))
    await attempt.mock.results.at(-1)?.value
  }
  // Both key presses must have been handled. Without that count, an untouched clipboard would
  // prove nothing.
  expect([attempt, writeText].map(({ mock }) => mock.calls.length)).toEqual([2, 0])
  there.mockRestore()
  const changing = ['Recalculer', 'MacReaff', 'MacActTr', 'New', 'OptionsFig']
  const offers = [...tools, ...commandsOf(app)].filter(({ name }) => changing.includes(name))
  expect(offers.filter(each => app.offers(each))).toEqual([])
  // The figure was opened with autoComplete, but an exercise turns it off. The last check of this
  // test finds it on again once another figure is opened.
  expect(app.options.autoComplete).toBe(false)
  // One of its values is all that a variable can be given.
  await press('.kvxVariable [value="="]')
  expect(field()).toHaveLength(1)
  // k goes from 0 to 5, so 7 is refused and its dialog stays open for the next turn; 4 is then
  // accepted.
  for (const value of ['7', '4']) {
    field()[0].value = value
    await press('.primary')
  }
  expect((app.listePr.col[k.index] as CVariableBornee).valeur).toBe(4)
  // After all these attempts nothing but the value of k may differ.
  expect(withoutK()).toBe(given)

  await use('Commentaire', elsewhere)
  const text = () => app.dialogs.querySelector('textarea') as HTMLTextAreaElement
  text().value = '#Val(closed)'
  await press('.primary')
  expect(app.dialogs.querySelector('dialog')?.textContent).toContain('Syntax error')
  text().value = '#Val(k)'
  await press('.primary')
  expect(last()).toBeInstanceOf(CCommentaire)

  const formula = app.listePr.col[typed.index] as CEditeurFormule
  const takes = (name: string) => {
    formula.setEditorValue(name)
    return formula.validation(true)
  }
  const numbers = ['k', 'told', 'used', 'closed', 'still']
  // k is named in the braces, "told" in a visible text and "used" in the formula that the field
  // begins with. "closed" occurs only in a hidden text and "still" nowhere, so both are refused.
  expect(numbers.map(takes)).toEqual([true, true, true, false, false])

  // Another figure is drawn as its user had it before.
  app.ouvre(new Recipe().doc.getBytes())
  expect(app.options.autoComplete).toBe(true)
})

test('what pupils draw is filled, and leaves the statement and the page free', async () => {
  await open({ fig: exercise(), options: true, newFig: true })
  await use('PtLib', elsewhere)
  await use('Polygone', a, b, elsewhere, a)
  // The tool is that for a polygon, but the last object is its filled surface.
  expect(last()).toBeInstanceOf(CSurfacePolygone)
  expect(app.svg.lastElementChild?.textContent).toBe('Construct M')
  // dispatchEvent() returns false if a listener prevented the default, so true means that the page
  // can be left without a question.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(true)
  // Options are those of the editor alone.
  const isZoomed = () => {
    const before = app.getBase64Code()
    app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
    return app.getBase64Code() !== before
  }
  for (const [option, holds] of [
    ['Zoom with', isZoomed],
    ['Decimal', () => !app.listePr.decimalDot],
  ] as const) {
    expect(holds(), option).toBe(false)
    app.press('OptionsFig')
    // The dialog does not open at once, so its text is polled for.
    await expect.poll(() => app.dialogs.querySelector('dialog')?.textContent).toContain('Language')
    expect(app.dialogs.querySelector('dialog')?.textContent).not.toMatch(/Angle unit|Level|Export/)
    const rows = [...app.dialogs.querySelectorAll('.field')]
    rows
      .find(row => row.textContent?.startsWith(option))
      ?.querySelector('input')
      ?.click()
    app.dialogs.querySelector<HTMLElement>('.primary')?.click()
    await expect.poll(holds, { message: option }).toBe(true)
  }
  app.press('New')
  await expect.poll(() => app.dialogs.textContent).toContain('not been saved')
})

test('a teacher has all tools, and whoever saves is told what is missing', async () => {
  await open({ fig: exercise(), edition: true })
  expect(offeredAbove()).toEqual(withheld)
  expect(app.getResult()).not.toHaveProperty('score')
  // Looked up anew at each call, since open() brings another figure with other objects.
  const button = () => app.listePr.col.find(object => object instanceof CMacroApparition)
  // The button is there for whoever reads an answer; one that was hidden on purpose stays so.
  for (const isAnswer of [true, false]) {
    await open({ fig: exercise() })
    // Only a figure in which the pupil has drawn something counts as an answer. Its hidden button
    // appears for the teacher, while in an untouched exercise it stays hidden.
    if (isAnswer) await use('Milieu', a, b)
    const fig = app.getBase64Code()
    expect(button()?.masque).toBe(true)
    await open({ fig, edition: true })
    expect(button()?.masque).toBe(!isAnswer)
  }

  const saved: EditorResult[] = []
  const functionOnSave = (result: EditorResult) => saved.push(result)
  await open({ fig: exercise(), preview: true, avertOnSave: true, functionOnSave })
  const save = async () => {
    // Not awaited yet: saving waits for its dialog to be answered, so awaiting it here would never
    // come to an end.
    const done = saveFigure(app)
    await settled()
    const dialog = app.dialogs.querySelector('dialog')
    const text = dialog?.querySelector('p')?.textContent
    dialog?.querySelector<HTMLElement>('footer button, button')?.click()
    await done
    return text
  }
  expect(await save()).toContain('No object')
  await use('PtLib', elsewhere)
  expect(await save()).toMatch(/named: M$/)
  app.nomme(last(), 'M')
  expect(await save()).toContain('not been solved')
  // Three attempts, but one result: the page received nothing while an object or its name was
  // missing, and got the answer with score 0 once both were there.
  expect(saved.map(({ score }) => score)).toEqual([0])

  // Without a page that takes the answer nothing is saved.
  for (const [tool, places, result] of [
    ['PtLib', [elsewhere], ['has not been solved yet', 'has not been solved and is saved']],
    ['Milieu', [a, b], ['has been solved', 'has been solved and is saved']],
  ] as const) {
    // The index picks the message: with preview the text does not speak of saving and no file is
    // written; without it one file is.
    for (const [i, preview] of [true, false].entries()) {
      await open({ fig: exercise(), preview, avertOnSave: true })
      app.fileName = 'answer'
      // Replaced so that no file is really written. Each open() brings a new document, so the spy
      // is set again for each.
      const file = vi.spyOn(app.doc, 'saveAs').mockReturnValue()
      await use(tool, ...places)
      app.nomme(last(), 'M')
      expect(await save()).toBe(`The exercise ${result[i]}`)
      expect(file.mock.calls.length).toBe(preview ? 0 : 1)
      expect(app.dialogs.querySelector('dialog')).toBeNull()
    }
  }
})

test('the protocol of a pupil has what the pupil has drawn, to be hidden or shown, and nothing else', async () => {
  await open({ fig: exercise() })
  await use('Seg', a, b)
  await use('PtLib', elsewhere)
  await use('Protocole')
  // offsetParent is null for what is not displayed, so only the controls that a pupil can see are
  // counted.
  const all = (selector: string) =>
    [...container.querySelectorAll<HTMLElement>(`.protocol ${selector}`)].filter(
      each => each.offsetParent !== null,
    )
  expect(all('[role=option]').map(({ textContent }) => textContent)).toEqual([
    'segment [AB]',
    'C: free point',
  ])
  expect(all('.acts button').map(({ title }) => title)).toEqual(['Hide or show'])
  expect([all('input').length, all('.count')]).toEqual([1, []])
  // The text that was given, but no name of what is to be found.
  expect(app.svg.textContent).toBe('ABCConstruct M')
})

test('the protocol goes back and forth, changes objects, and leaves the figure as it was', async () => {
  const r = new Recipe()
  const [point1, point2] = [r.point(...a), r.point(...b, { nom: 'B' })]
  r.add(CMilieu, { point1, point2 })
  r.point(...elsewhere, { nom: 'H', masque: true })
  await open({ fig: r.code() })
  const before = app.getBase64Code()
  const press = async (label: string) => {
    container.querySelector<HTMLElement>(`.protocol [aria-label="${label}"]`)?.click()
    await settled()
  }
  const drawn = () =>
    (app.listePr.col as CElementGraphique[])
      .filter(({ g }) => g instanceof Element && getComputedStyle(g).visibility === 'visible')
      .map(({ className }) => className)
  const labels = () =>
    [...app.svg.querySelectorAll('text:not([visibility=hidden])')].map(each => each.textContent)
  await use('Protocole')
  // All four objects have a visible element while the protocol is open, even H, which was added
  // hidden.
  expect(drawn()).toHaveLength(4)
  for (const label of ['First object', 'Previous object']) await press(label)
  // One step back from the first object is the state before it, in which nothing is drawn. Three
  // steps forward then bring both points and the midpoint, but not yet H.
  expect(drawn()).toEqual([])
  for (let n = 0; n < 3; n++) await press('Next object')
  expect(drawn()).toEqual(['CPointBase', 'CPointBase', 'CMilieu'])
  expect(container.querySelector('.protocol .words')?.textContent).toMatch(/midpoint/)
  expect(container.querySelector('.protocol .words')?.textContent).toMatch(
    /Index in the figure: \d+$/,
  )
  // Going through the protocol only changes what is shown, never the figure's code.
  expect(app.getBase64Code()).toBe(before)

  const midpoint = () => app.listePr.col.find(each => each instanceof CMilieu) as CMilieu
  app.styles.couleur = '#ff0000'
  await press('Apply the chosen style to an object')
  expect(midpoint().couleur.red).toBe(255)
  const { index } = midpoint()
  for (const [down, up] of [
    ['Move down', 'Move up'],
    ['Move toward the end of the list', 'Move toward the beginning of the list'],
  ]) {
    await press(down)
    expect(midpoint().index).toBe(index + 1)
    await press(up)
    expect(midpoint().index).toBe(index)
  }
  // One step for the style and four for the moves, two down and two up.
  for (let n = 0; n < 5; n++) app.annule()
  await settled()
  expect(app.getBase64Code()).toBe(before)
  await use('Protocole')
  // The protocol opens at its end, on H, so one step back reaches the midpoint.
  await press('Previous object')

  await press('Remove')
  expect(app.listePr.col.some(object => object instanceof CMilieu)).toBe(false)
  expect(container.querySelectorAll('.protocol [role=option]')).toHaveLength(4)
  await press('First object')
  await press('Next object')
  await press('Remove')
  await press('Hide or show')
  await press('Close')
  expect(container.querySelector('.protocol')).toBeNull()
  expect((app.listePr.col as CElementGraphique[]).some(object => object.hasgElement)).toBe(false)
  expect(labels()).toEqual([])
  // Two removals and one hiding were recorded. Closing the protocol is not a step.
  for (let n = 0; n < 3; n++) app.annule()
  await settled()
  expect(app.getBase64Code()).toBe(before)
  expect(drawn()).toHaveLength(4)

  // What was hidden is shown again with its name.
  await use('Rideau', elsewhere)
  app.activeOutilCapt()
  await settled()
  expect(labels()).toEqual(['B', 'H'])
  app.annule()
  await settled()

  // One object goes next to another, and all from there on can go. Undo leaves the protocol open.
  await use('Protocole')
  const rows = () => [...container.querySelectorAll<HTMLElement>('.protocol [role=option]')]
  // Gives the former position of each object now in the list. With [0, 1, 4, 2, 3] the last object
  // has moved before the third; deleted ones are simply absent.
  const places = (objects: readonly unknown[]) =>
    app.listePr.col.map(object => objects.indexOf(object))
  const objects = [...app.listePr.col]
  const click = new MouseEvent('click', { bubbles: true, ctrlKey: true })
  // Pressing a row with Ctrl marks where the current object, here the last one, is to go.
  rows()[2].dispatchEvent(click)
  await press('Move toward the beginning of the list')
  expect(places(objects)).toEqual([0, 1, 4, 2, 3])
  // The moved object is still the current one, so 4, 2 and 3 go, and 0 and 1 stay.
  await press('Delete this object and all after it')
  expect(places(objects)).toEqual([0, 1])
  await press('First object')
  // Nothing can be removed at the start of the list. This leaves no step either: the two undos
  // below are enough for the move and the deletion.
  await press('Remove')
  expect(places(objects)).toEqual([0, 1])
  for (let n = 0; n < 2; n++) app.annule()
  await settled()
  expect([rows().length, app.getBase64Code()]).toEqual([5, before])

  // A change beside the protocol leaves it, and nothing of it.
  await use('Protocole')
  // Hides the later objects, so that leaving the protocol has something to put back.
  await press('First object')
  app.activeOutilCapt()
  await settled()
  expect([drawn().length, app.getBase64Code()]).toEqual([4, before])
})
