/*
 * Drives the figure editor in a browser the way a person would, by keys and clicks, then reads the
 * outcome from the object list of the app and from the page. Before each test a small figure is
 * built and loaded into a shared container, and several tests replace it by opening a figure of
 * their own. Dialogs are reached through the bars, through selectTool, or by calling ask directly,
 * whose promise gives the entered values once the form is confirmed. Work in the page goes on
 * after a key or click, so nearly all steps wait for settled before looking at the result.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { CalcParser } from '../calculation/language/CalcParser'
import {
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../calculation/objects/CCalcul'
import { CValeur, CValeurAngle } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CMatrice } from '../calculation/objects/matrices'
import { CLongueur } from '../calculation/objects/measures'
import {
  CSuiteRec,
  CSuiteRec2,
  CSuiteRec3,
  CSuiteRecComplexe,
  CSuiteRecComplexe2,
  CSuiteRecComplexe3,
} from '../calculation/objects/sequences'
import { ask } from '../dialogs/ask'
import { choice, parsed } from '../dialogs/fields'
import type { Fields, Form } from '../dialogs/form'
import { modification } from '../dialogs/modification'
import { gridColors } from '../editing/frames'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { Builder } from '../objects/Builder'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CPointImage } from '../objects/display/images'
import { CRotation } from '../objects/display/transformations'
import { CCercleOA } from '../objects/geometry/circles'
import { CBarycentre, CNoeudPondere } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CLieuObjetParPtLie } from '../objects/geometry/objectLoci'
import type { CPt } from '../objects/geometry/points'
import { CMacroAnimationParVar } from '../objects/macros/animations'
import { CMacro } from '../objects/macros/CMacro'
import { CMacroBoucleAvecAnimation } from '../objects/macros/loops'
import { CMacroSuiteMacros } from '../objects/macros/sequence'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CMacroIncrementationVariable } from '../objects/macros/valueMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { openFile } from './files'
import type { KvxApp } from './KvxApp'

/**
 * One element serves the whole run: it is attached before a test and removed after it, while the
 * app inside is loaded anew. Queries start from here, so they see only what the editor draws.
 */
const container = document.createElement('div')
let app: KvxApp

beforeEach(async () => {
  document.body.append(container)
  // The tests below count on these names and values: points A and B 80 apart, AB = 1 as a
  // calculation, c = 3, and a text and a button that both mention c.
  const r = frameFigures.orthonormal('degree', {})
  const [point1, point2] = [r.point(100, 100, { nom: 'A' }), r.point(180, 100, { nom: 'B' })]
  // Formulas take AB for this one, not for the length.
  r.calculation('AB', '1')
  r.add(CLongueur, { point1, point2 })
  r.calculation('c', '3')
  r.add(CCommentaire, { chaineCommentaire: '#Val(c)', xNom: 50, yNom: 50 })
  // Pupils may use c.
  r.add(CMacroApparition, { intitule: 'Show', commentaireMacro: '{c}', xNom: 50, yNom: 90 })
  const size = { width: 960, height: 640, idSvg: 'numbers' }
  app = (await kvxLoad(container, size, { language: 'en', fig: r.code() })) as KvxApp
})
afterEach(() => container.remove())

/**
 * The short pause lets handlers of the last event start their work, and only then is it useful to
 * ask the app whether it is ready. Asked at once, it could answer before the work began.
 */
const settled = async () => {
  await new Promise(resolve => setTimeout(resolve, 20))
  await app.ready()
}
/**
 * Keys go to whatever has the focus, so a caller must have put it in the right field first.
 */
const type = async (keys: string) => {
  await userEvent.keyboard(keys)
  await settled()
}
/**
 * Gives the first object of that name, or undefined if there is none. The cast to T is not checked
 * at run time.
 */
const named = <T>(name: string) => app.listePr.col.find(each => each.getNom() === name) as T
/**
 * An empty message element is left out, so undefined means that nothing is complained about.
 */
const problem = () => container.querySelector('.problem:not(:empty)')?.textContent

/** Chooses something from the bars by keyboard. */
async function choose(bar: string, tool: string): Promise<void> {
  page.getByRole('button', { name: bar, exact: true }).element().focus()
  await type('{Enter}')
  // The menu item can be looked up only once the first Enter has settled, since element() takes
  // what is in the page at that moment.
  page.getByRole('menuitem', { name: tool, exact: true }).element().focus()
  await type('{Enter}')
}

test('what is computed by keyboard alone keeps its meaning through names and changes', async () => {
  await choose('Calculations', 'Real function')
  await type('f{Tab}{Tab}x+c{Tab} {Enter}')
  await choose('Calculations', 'Variable')
  // The fields are name, minimum, maximum, step and current value, so v starts at 2. The space
  // ticks the box that gives the variable a panel in the figure.
  await type('v{Tab}0{Tab}2*pi{Tab}1{Tab}2{Tab} {Enter}')
  const variable = named<CVariableBornee>('v')
  // The variable goes to index 1 instead of the end of the list. That puts it before c, so that
  // the formula of c can use it further down.
  expect([variable.index, variable.foreignElt?.isConnected]).toEqual([1, true])

  // With x for c the function would mean 2x.
  await choose('Calculations', 'More tools')
  await type('{Enter}')
  const names = page.getByRole('listbox')
  await userEvent.selectOptions(names, 'c')
  await type('{Tab}x{Enter}')
  expect(problem()).toBe('The name is not valid')
  // As a tablet writes it
  await type('{Control>}a{/Control}k’{Enter}')
  const text = () => app.listePr.col.find(o => o instanceof CCommentaire) as CCommentaire
  const button = app.listePr.col.find(o => o instanceof CMacroApparition)
  // A new name has to reach formulas, texts and macro comments alike. The typographic apostrophe
  // has also become the plain one that formulas use.
  expect([named<CFonc>('f').chaineCalcul, text().chaineCommentaire]).toEqual(["x+k'", "#Val(k')"])
  expect(button?.commentaireMacro).toBe("{k'}")
  await page.getByRole('button', { name: 'Close', exact: true }).click()

  // A formula names what stands before it: variables always do, the function does not.
  await page.getByRole('button', { name: 'Modify a numerical object' }).click()
  await userEvent.selectOptions(page.getByRole('listbox'), "k'")
  await type('{Enter}')
  await page.getByRole('button', { name: 'Values', exact: true }).click()
  // f is computed from k', so it stands after it and must not be offered here. Typing f(1) by hand
  // is refused for the same reason.
  const offered = [...container.querySelectorAll('.names button')]
  expect(offered.map(({ textContent }) => textContent)).not.toContain('f')
  await type('{Control>}a{/Control}f(1){Enter}')
  expect(problem()).toContain('Syntax error')
  await type('{Control>}a{/Control}10*v{Enter}')
  // v is 2, so k' = 10*2 = 20, and f(1) = 1 + 20 = 21. The change has passed through both
  // dependents.
  expect(named<CFonc>('f').rendValeurFonction(false, 1)).toBe(21)
  await userEvent.selectOptions(page.getByRole('listbox'), 'v')
  await page.getByRole('button', { name: 'Delete', exact: true }).click()
  await page.getByRole('button', { name: 'Yes', exact: true }).click()
  await settled()
  // Deleting v takes along k', whose formula is now 10*v, and then f, which needs k'.
  expect(['v', "k'", 'f'].map(name => named(name))).toEqual([undefined, undefined, undefined])
  await page.getByRole('button', { name: 'Close', exact: true }).click()
  const steps = [1, 2, 3].map(() => {
    // The label must be read before the undo, because it names the step that is about to be
    // undone. The steps come newest first: deletion, change of formula, renaming.
    const { undo } = app.gestionnaire.labels
    app.annule()
    return undo
  })
  expect(steps).toEqual(['Supprimer', 'ModifObj', 'RenommerCalcul'])
  await settled()
  // After three undos the renaming is gone too, but f itself is still there, since its creation
  // lies further back.
  expect([named<CFonc>('f').chaineCalcul, text().chaineCommentaire]).toEqual(['x+c', '#Val(c)'])
})

test('the frames that scale marks and arrows are made with are not offered', async () => {
  await page.getByRole('button', { name: 'New figure' }).click()
  for (const form of ['New figure', 'New figure with a frame'])
    await page.getByRole('dialog', { name: form, exact: true }).getByText('OK').click()
  await settled()
  await choose('Calculations', 'Real function')
  // Waiting for the dialog comes first: without an open dialog the next check would find no list
  // either and pass for nothing.
  await expect.element(page.getByRole('dialog', { name: 'Function' })).toBeVisible()
  expect(container.querySelector('dialog select:not([hidden])')).toBeNull()
})

test('the "=" of a panel opens the form of its variable, where the panel can be given up', async () => {
  await choose('Calculations', 'Variable')
  await type('v{Tab}0{Tab}10{Tab}1{Tab}2{Tab} {Enter}')
  const { foreignElt } = named<CVariableBornee>('v')
  // It lies above whatever comes later.
  await choose('Calculations', 'Real function')
  await type('f{Tab}{Tab}v*x{Enter}')
  // In SVG the last child is painted on top, so the panel has to stay last even though f was added
  // after it.
  expect(app.svg.lastElementChild).toBe(foreignElt)
  await userEvent.click(foreignElt?.querySelector('[value="="]') as Element)
  await settled()
  // The range is 0 to 10, so 11 is refused and the form stays open for the next entry.
  await type('11{Enter}')
  expect(problem()).toBe('The current value is not valid')
  // 7 is accepted, and the space unticks the box of the panel. Both changes belong to one step, so
  // a single undo brings back the value 2 and the panel.
  await type('{Control>}a{/Control}7{Tab} {Enter}')
  expect(named('v')).toMatchObject({ valeur: 7, dialogueAssocie: false, foreignElt: null })
  app.annule()
  await settled()
  expect(named('v')).toMatchObject({ valeur: 2, dialogueAssocie: true })
  // Undoing must put back one panel, not leave a second one beside it.
  expect(container.querySelectorAll('.kvxVariable')).toHaveLength(1)
})

/**
 * Opens the tool that makes a matrix from text, fills its area and confirms. Refused text leaves a
 * message in the dialog; accepted text gives a matrix that the tests find under the name mat.
 */
async function paste(text: string): Promise<void> {
  app.selectTool('MatriceParTxt')
  await settled()
  await userEvent.fill(container.querySelector('textarea') as Element, text)
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await settled()
}

test.each([
  [
    'decimal commas, an empty line at the end',
    '1,5\t2\r\n3\t4\r\n',
    [
      [1.5, 2],
      [3, 4],
    ],
  ],
  [
    'grouped digits, a typographic minus',
    '1 234,5\t−2\n1.234,5\t1,234.5',
    [
      [1234.5, -2],
      [1234.5, 1234.5],
    ],
  ],
  [
    'commas between thousands, as other cells tell',
    '1,234\t5.6\t39,538,223',
    [[1234, 5.6, 39538223]],
  ],
  ['points between thousands', '−1.234\t5,6', [[-1234, 5.6]]],
  ['what no other cell tells', '12,345\t987', [[12.345, 987]]],
  ['marks that contradict each other', '1,5\t2.5\t1,234', [[1.5, 2.5, 1.234]]],
  ['columns parted by blanks', '1 2 3\n4 5 6', null],
  ['an empty cell', '1\t\t2', [[1, 0, 2]]],
  ['a ragged table', '1\t2\n3', null],
  ['words', 'one\t2', null],
])('cells are pasted as they were: %s', async (_, text, rows) => {
  await paste(text)
  if (rows === null) expect(problem()).toBe('Invalid data')
  else expect(named<CMatrice>('mat').mat.to2DArray()).toEqual(rows)
})

// The first entry is how the reader's language writes a million, which shows its mark between
// thousands. There is a warning if a cell such as 1,050 was read as a decimal although that
// language would take it for 1050. With 0,980 beside it there is no doubt, because no grouped
// number starts with 0. A line end after the last row does not count as an empty cell.
test.each([
  ['1,000,000', '1,050\t980', 'decimal marks'],
  ['1.000.000', '1.050\t980', 'decimal marks'],
  ['1,000,000', '1.050\t\n980\t2', 'Empty cells'],
  ['1,000,000', '0,980\t1,050\n', undefined],
  ['1\u202f000\u202f000', '1,050\t1\u202f050\r\n', undefined],
])('who writes %s and pastes %j is told what can be wrong: %s', async (million, text, told) => {
  // The replacement answers for all numbers, so it is in force just while the text is pasted and
  // is taken back before anything else runs.
  const written = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue(million)
  await paste(text)
  written.mockRestore()
  const notice = container.querySelector('.kvxToast')?.textContent
  // Without a toast the optional chaining gives undefined, which is exactly what the last two rows
  // expect.
  if (told === undefined) expect(notice).toBe(told)
  else expect(notice).toContain(told)
})

test('a large matrix keeps its decimal points, whatever is typed beside them', async () => {
  // The matrix is only handed to the form and not added to the figure; the answer of the form is
  // what gets checked.
  const tabVal = Array.from({ length: 201 }, () => [new CValeur(app.listePr, 1.234)])
  const matrix = create(CMatrice, app.listePr, { nomCalcul: 'm', tabVal })
  const answer = ask(app, modification(matrix) as Form<Fields>, matrix)
  await settled()
  const area = container.querySelector('textarea') as HTMLTextAreaElement
  // In pasted text 5,6 would turn 1.234 into 1234. Here the points were written by the form
  // itself, so they have to stay decimal points whatever line is added.
  await userEvent.fill(area, `5,6\n${area.value}`)
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  const entered = (await answer) as { readonly tabVal: readonly (readonly CValeur[])[] }
  const values = entered.tabVal.flat().map(term => term.rendValeur())
  // 201 rows and the added one make 202 values. The set keeps the order of first appearance, hence
  // 5.6 before 1.234.
  expect([values.length, ...new Set(values)]).toEqual([202, 5.6, 1.234])
})

test('names come to where the caret was, and mean what was picked', async () => {
  app.selectTool('Calcul')
  await settled()
  // Enter in the name field leads on to the formula instead of confirming, so the rest is typed
  // there.
  await type('d{Enter}1+xx')
  const formula = container.querySelectorAll<HTMLInputElement>('dialog input')[1]
  // Selects xx, which the chosen function has to replace. The caret then belongs inside the
  // bracket, after the six characters of 1+max(.
  formula.setSelectionRange(2, 4)
  await page.getByRole('button', { name: 'Functions', exact: true }).click()
  await page.getByRole('button', { name: 'max', exact: true }).click()
  expect([formula.value, formula.selectionStart]).toEqual(['1+max(,)', 6])
  await page.getByRole('button', { name: 'Values', exact: true }).click()
  // The length is offered as BA because AB already means the calculation worth 1. The result tells
  // them apart: BA is 2, so 1+max(BA,1) is 3, while AB would have given 2.
  await page.getByRole('button', { name: 'BA', exact: true }).click()
  await type('{ArrowRight}1{Enter}')
  const d = named<CCalcul>('d')
  expect([d.rendValeur(), d.chaineCalcul]).toEqual([3, '1+max(BA,1)'])
})

test('each function that is offered takes decimals as the figure writes them', async () => {
  const taken: unknown[] = []
  for (const mark of ['.', ',']) {
    app.listePr.decimalDot = mark === '.'
    app.selectTool('Calcul')
    await settled()
    const formula = container.querySelectorAll<HTMLInputElement>('dialog input')[1]
    await page.getByRole('button', { name: 'Functions', exact: true }).click()
    const about = { list: app.listePr, object: null, ask: async () => null }
    // Tells whether the text that a button inserts can be parsed once its places are filled. With
    // a point, max(,) becomes max(1.5,1.5). The field is emptied first, as the buttons insert into
    // what is there.
    const fits = (button: HTMLElement) => {
      formula.value = ''
      button.click()
      // The pattern runs over the inserted text only once, so the commas of the added decimals are
      // not filled again.
      const filled = formula.value.replaceAll(/[(,;]/g, `$&1${mark}5`)
      return 'value' in parsed(filled, about, CalcParser, null)
    }
    const offered = [...container.querySelectorAll<HTMLElement>('.names button')]
    taken.push(offered.filter(fits).map(({ textContent }) => textContent))
    // The dialog has to be left before the next round, which opens a new one under the other
    // decimal mark.
    container.querySelector<HTMLElement>('dialog .buttons button:last-child')?.click()
    await settled()
  }
  // Two empty lists would be equal as well, so one known function must be among those that passed.
  expect(taken[0]).toContain('max')
  expect(taken[1]).toEqual(taken[0])
})

test('a formula comes back as it was typed, with the comma of the figure', async () => {
  app.listePr.decimalDot = false
  const c = named<CCalcul>('c')
  // Returns the promise without waiting for it: it is fulfilled only when the form is confirmed,
  // which the test does later by typing.
  const open = () => ask(app, modification(c) as Form<Fields>, c)
  const first = open()
  await settled()
  await type('{Control>}a{/Control}1,5{Enter}')
  // The form only delivers values; modifie is what puts them into the figure.
  app.modifie(c, (await first) as Partial<CCalcul>)
  const second = open()
  await settled()
  const { value } = container.querySelectorAll<HTMLInputElement>('dialog input')[1]
  expect([c.rendValeur(), value]).toEqual([1.5, '1,5'])

  // With a decimal comma this could mean two arguments or three, so the user is told how to write
  // it clearly. The form stays open through all the refusals, and the promise in second waits for
  // the last entry.
  await type('{Control>}a{/Control}max(0,5,2){Enter}')
  expect(problem()).toMatch(/^Write decimals with a point/)
  await type('{Control>}a{/Control}1;5{Enter}')
  expect(problem()).toMatch(/^Syntax error/)
  // The sum runs over AB, which already names a calculation. That reason has to be given, although
  // the formula parts its arguments with commas in one place and semicolons in the other.
  await type('{Control>}a{/Control}sum(AB^2, AB ,1,9,1)/sum(AB;AB;1;9;1){Enter}')
  expect(problem()).toMatch(/^This name is already in use/)
  await type('{Control>}a{/Control}0,5*max(0,5;8){Enter}')
  app.modifie(c, (await second) as Partial<CCalcul>)
  // 0.5*max(0.5,8) = 0.5*8 = 4. The formula is kept with decimal points and commas between
  // arguments, whatever the figure shows.
  expect([c.rendValeur(), c.chaineCalcul]).toEqual([4, '0.5*max(0.5,8)'])

  // A macro writes bounds with a point.
  const bounds = { valeurMini: -0.5, chaineValeurMini: '-0.5', chaineValeurMaxi: '2.5*pi' }
  const variable = create(CVariableBornee, app.listePr, { nomCalcul: 'v', ...bounds })
  void ask(app, modification(variable) as Form<Fields>, variable)
  await settled()
  const inputs = [...container.querySelectorAll<HTMLInputElement>('dialog input')]
  // The first input is the name, so these two are the bounds. A plain number is shown with the
  // comma of the figure, whereas a bound that is a formula keeps the text it was given.
  expect(inputs.slice(1, 3).map(({ value }) => value)).toEqual(['-0,5', '2.5*pi'])
})

// An unfinished formula has no worth yet but already shows the unit. Rounding noise must read as
// 0: in floating point 3680*cos(90°) is about 2e-13. Yet -1.6e-19 is a true result and must
// survive, so a fixed threshold for small numbers would not do.
test.each([
  ['10*sin(30', '', 'Angle unit: Degrees'],
  ['10*sin(30)', '= 5', 'Angle unit: Degrees'],
  ['-6.4/4/10^19', '= - 1.6e-19', undefined],
  ['0.1+0.2-0.3', '= 0', undefined],
  ['230*16*cos(AB/AB*90)', '= 0', 'Angle unit: Degrees'],
  ['6.626*10^(-34)*3*10^8/(121.6*10^(-9))', '= 1.634704e-18', undefined],
])('beside %s stand its worth and the unit of angles', async (formula, worth, unit) => {
  app.selectTool('Calcul')
  await settled()
  // Nothing is confirmed here, as the worth has to follow while one types.
  await type(`d{Tab}${formula}`)
  const text = (part: string) => container.querySelector(`dialog ${part}`)?.textContent
  expect([text('.worth'), text('.help')]).toEqual([worth, unit])
})

// Pairs each kind of sequence with a function of one, two or three variables, real or complex. The
// coefficients 1, 3 and 7 differ so that earlier terms passed in the wrong order would change the
// result.
test.each([
  [CSuiteRec, CFonc, 'x', '3*x+2'],
  [CSuiteRec2, CFoncNVar, ['x', 'y'], 'x+3*y+2'],
  [CSuiteRec3, CFoncNVar, ['x', 'y', 'z'], 'x+3*y+7*z+2'],
  [CSuiteRecComplexe, CFoncComplexe, 'x', '3*x+i'],
  [CSuiteRecComplexe2, CFoncComplexeNVar, ['x', 'y'], 'x+3*y+i'],
  [CSuiteRecComplexe3, CFoncComplexeNVar, ['x', 'y', 'z'], 'x+3*y+7*z+i'],
])('%o computes by the rule that its dialog shows', async (type, ofFunction, names, formula) => {
  const { listePr: list } = app
  const f = { nomCalcul: 'f', nomsVariables: names, chaineCalcul: formula }
  const fonctionAssociee = create(ofFunction as ClassOf<CFonc>, list, f as object)
  // The function goes into the list before the sequence that refers to it.
  app.ajouteElement(fonctionAssociee)
  const terms = { nomCalcul: 'w', fonctionAssociee, nombreTermes: new CValeur(list, 9) }
  const sequence = create(type as ClassOf<CSuiteRec>, list, terms)
  app.ajouteElement(sequence)
  void ask(app, modification(sequence) as Form<Fields>, sequence)
  await settled()
  const shown = container.querySelector('dialog .worth')?.textContent ?? ''
  // Splits the displayed rule into its two sides. Each side is then computed as a formula of its
  // own, so the text of the dialog is held against what the sequence really does.
  const [, next, given] = /^(w.*) = (f.*), n\s≥\s0$/.exec(shown) as RegExpExecArray
  const calculation = formula.endsWith('i') ? CCalculComplexe : CCalcul
  for (const n of [0, 1, 4]) {
    const [term, same] = [next, given].map(side => {
      // Both sides get the same number for n, so an index n+1 reads 4+1 when n is 4.
      const chaineCalcul = side.replaceAll('n', `${n}`)
      const value = create(calculation, list, { chaineCalcul })
      value.positionne(false)
      // A formula without a value gives false here, which fails the pattern check below instead of
      // comparing two missing values.
      return value.existe && value.rendChaineValeurPourCommentaire(6)
    })
    // Two zeros would agree under almost any rule, so the term must show a digit other than 0 or
    // an i.
    expect(term).toMatch(/[1-9i]/)
    expect(same).toBe(term)
  }
})

test('the protocol changes weights, angle marks and a text that a locus repeats', async () => {
  const r = frameFigures.withUnit()
  const [a, o, b] = [r.point(300, 100), r.point(300, 300), r.point(500, 300)]
  r.add(CBarycentre, { col: [a, o, b].map(point => new CNoeudPondere(r.list, point)) })
  r.add(CMarqueAngleGeometrique, { a, o, b, rayon: 20.4 })
  const pointLie = r.add(CPointLieCercle, { cercleLie: r.add(CCercleOA, { o, a }), abscisse: 1 })
  const elementAssocie = r.add(CCommentaire, { chaineCommentaire: 'hello', pointLie })
  r.add(CLieuObjetParPtLie, { elementAssocie, pointLieGenerateur: pointLie })
  // Saving and opening replaces the figure of the setup, so the objects made above are not those
  // in the app. They are looked up by type from here on.
  await openFile(app, new File([r.doc.getBytes()], ''))
  const find = <T extends CElementBase>(type: ClassOf<T>) =>
    app.listePr.col.find(object => object instanceof type) as T
  // Searches the list at each call, so after an undo or redo it reads the objects that are there
  // then.
  const state = () => [
    find(CBarycentre).col.map(({ poids }) => poids.rendValeur()),
    find(CMarqueAngleGeometrique).rayon,
    find(CLieuObjetParPtLie).copies.map(copy => (copy as CCommentaire).taillePolice),
  ]
  const before = state()
  app.selectTool('Protocole')
  const change = async (of: ClassOf<CElementBase>, keys: string) => {
    await settled()
    // The entries of the protocol follow the order of the list, so the index of an object finds
    // its line.
    container.querySelectorAll<HTMLElement>('.protocol li')[find(of).index].click()
    container.querySelector<HTMLElement>('.protocol [aria-label="Modify object"]')?.click()
    await settled()
    await type(keys)
  }
  // The first weight becomes 2, two Tabs pass over the second, and 3+ is refused. The caret stays
  // behind the plus, so the 1 typed next makes 3+1 = 4.
  await change(CBarycentre, '2{Tab}{Tab}3+{Enter}')
  expect(problem()).toContain('Syntax error')
  await type('1{Enter}')
  await change(CMarqueAngleGeometrique, '3{Enter}')
  // The invisible characters around the range isolate it from the direction of the surrounding
  // text. The refused 3 stays in the field, and another 3 makes 33, which lies between 4 and 600.
  expect(problem()).toBe('Incorrect value \u2066(4 – 600)\u2069')
  await type('3{Enter}')
  await change(CLieuObjetParPtLie, '2{Tab}{Tab}30{Enter}')
  const after = [[2, 1, 4], 33, [30, 30]]
  expect(state()).toEqual(after)
  // Each confirmed form is one step of the history; the refused entries have left none.
  for (let n = 0; n < 3; n++) app.annule()
  expect(state()).toEqual(before)
  for (let n = 0; n < 3; n++) app.refait()
  expect(state()).toEqual(after)
})

test('a rotation chosen in the protocol is changed for all its images', async () => {
  const r = frameFigures.withUnit('degree')
  const [centre, ...points] = [300, 400, 500].map(x => r.point(x, 300))
  const angle = new CValeurAngle(r.list, 90)
  const transformation = r.add(CRotation, { centre, angle })
  for (const antecedent of points) r.add(CPointImage, { antecedent, transformation })
  await openFile(app, new File([r.doc.getBytes()], ''))
  app.selectTool('Protocole')
  await settled()
  expect(container.querySelector('.protocol h2')?.textContent).toBe('Protocol of the figure')
  // The last entry is the image of the point at 500. What it depends on lights up, in list order:
  // the centre at 300, then its antecedent at 500.
  container.querySelector<HTMLElement>('.protocol li:last-child')?.click()
  const lit = (app.listePr.col as CPt[]).filter(object =>
    object.g?.classList.contains('kvxOffered'),
  )
  expect(lit.map(({ x }) => x)).toEqual([300, 500])
  const { index } = app.listePr.col.find(object => object instanceof CRotation) as CRotation
  container.querySelectorAll<HTMLElement>('.protocol li')[index].click()
  container.querySelector<HTMLElement>('.protocol [aria-label="Modify object"]')?.click()
  await settled()
  await type('{Control>}a{/Control}180{Enter}')
  const images = app.listePr.col.filter(object => object instanceof CPointImage)
  // Half a turn about x = 300 takes 400 to 200 and 500 to 100. Both images share one rotation, so
  // one change moves both; rounding removes the error of the trigonometry.
  expect(images.map(({ x }) => Math.round(x))).toEqual([200, 100])
})

test('a value is typed while an animation runs through the variable, and stays', async () => {
  const r = frameFigures.empty('degree')
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  const variableAssociee = r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  r.add(CMacroAnimationParVar, { variableAssociee, intitule: 'go' })
  await openFile(app, new File([r.doc.getBytes()], ''))
  const macro = app.listePr.col.find(object => object instanceof CMacro) as CMacro
  macro.lance()
  // Leaves the animation time to get going, so that the form is opened while the variable is being
  // changed.
  await new Promise(resolve => setTimeout(resolve, 200))
  container.querySelector<HTMLElement>('.kvxVariable [value="="]')?.click()
  await settled()
  page.getByLabelText('Current value').element().focus()
  await type('{Control>}a{/Control}5{Enter}')
  // Stops the animation before the value is read; 5 has to be what was typed and not overwritten
  // by a later step.
  app.listePr.arreteMacros()
  expect(named<CVariableBornee>('a').valeur).toBe(5)
})

test('a loop whose form is confirmed keeps the macros that it has', async () => {
  const r = frameFigures.empty('degree')
  const variableAssociee = r.add(CVariableBornee, { nomCalcul: 'a' })
  const step = r.add(CMacroIncrementationVariable, { variableAssociee, intitule: 'step' })
  // It could be chosen before it had this one.
  const all = r.add(CMacroSuiteMacros, { listeAssociee: [step], intitule: 'all' })
  const macros = { macroAvantBoucles: step, macroFinBoucle: all }
  r.add(CMacroBoucleAvecAnimation, { variableAssociee, intitule: 'loop', ...macros })
  await openFile(app, new File([r.doc.getBytes()], ''))
  const loop = app.listePr.col.at(-1) as CMacroBoucleAvecAnimation
  const values = ask(app, modification(loop) as Form<Fields>, loop)
  await settled()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // These are the macros of the opened figure, not those built above. Confirming an untouched form
  // must give back the very ones the loop refers to.
  const { macroAvantBoucles, macroFinBoucle } = loop
  expect(await values).toMatchObject({ macroAvantBoucles, macroFinBoucle })
  // Had both been lost on opening, the comparison above would still hold, so their titles are
  // checked too.
  expect([macroAvantBoucles, macroFinBoucle].map(macro => macro?.intitule)).toEqual(['step', 'all'])
})

test('Enter leads from the size of a matrix to its cells, and ends there', async () => {
  app.selectTool('Matrice')
  await settled()
  container.querySelector<HTMLElement>('dialog input')?.focus()
  // Name, 3 rows, 1 column, then 7 in the first cell. Enter in a cell confirms the form, so the
  // two cells below keep 0.
  await type('M{Enter}3{Enter}1{Enter}7{Enter}')
  expect(named<CMatrice>('M').mat.to2DArray()).toEqual([[7], [0], [0]])
})

test('dots that take the place of grid lines can be seen, and the lines come back', async () => {
  const frame = app.listePr.col.find(object => object instanceof CRepere) as CRepere
  const both = { quadrillageHorizontal: true, quadrillageVertical: true }
  Object.assign(frame, { ...both, couleur: gridColors.lines })
  const values = ask(app, modification(frame) as Form<Fields>, frame)
  await settled()
  const seen = () =>
    [
      ...container.querySelectorAll<HTMLInputElement>('dialog :is([type=checkbox], [type=color])'),
    ].map(({ type, checked, value }) => (type === 'color' ? value : checked))
  // In order: dots, horizontal lines, vertical lines, colour. Choosing dots unticks both lines and
  // takes a darker grey, and unticking dots has to restore all three.
  const lined = [false, true, true, '#e6e6e6']
  expect(seen()).toEqual(lined)
  const dots = page.getByLabelText('Dots instead of lines')
  await dots.click()
  expect(seen()).toEqual([true, false, false, '#a4a4a4'])
  await dots.click()
  expect(seen()).toEqual(lined)
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  expect((await values)?.couleur).toBe(frame.couleur)

  // Starts again from a frame without lines, where there is nothing to untick, but the dots still
  // need the darker colour.
  Object.assign(frame, { quadrillageHorizontal: false, quadrillageVertical: false })
  ask(app, modification(frame) as Form<Fields>, frame)
  await settled()
  await dots.click()
  expect(seen()).toEqual([true, false, false, '#a4a4a4'])
  await page.getByRole('button', { name: 'OK', exact: true }).click()
})

test('an animation of one cycle that is to go on does so until a press', async () => {
  const r = frameFigures.empty('degree')
  const variableAssociee = r.add(CVariableBornee, { nomCalcul: 'a' })
  const once = { unCycle: true, dureeAnimation: 50 }
  r.add(CMacroAnimationParVar, { variableAssociee, intitule: 'go', ...once })
  await openFile(app, new File([r.doc.getBytes()], ''))
  const macro = app.listePr.col.at(-1) as CMacroAnimationParVar
  const values = ask(app, modification(macro) as Form<Fields>, macro)
  await settled()
  await page.getByLabelText('One cycle only').click()
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // Unticking the single cycle must also clear the duration of 50. Left in place it would still
  // end the animation, whereas 0 sets no end.
  expect(await values).toMatchObject({ unCycle: false, dureeAnimation: 0 })
})

test('what is wrong with the only choice is said beside it', async () => {
  const only = { k: choice('Const', [[1, 'Spiral']]) }
  // verify names the message and the field it concerns, here the list with its single entry.
  ask(app, { title: 'Const', fields: only, verify: () => ['ErrLong', 'k'] })
  await settled()
  const height = () => container.querySelector<HTMLElement>('dialog select')?.offsetHeight
  // A list with one entry leaves nothing to choose and takes no room. Once the complaint is about
  // it, it has to appear so that the message has something to stand beside.
  expect(height()).toBe(0)
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  expect(problem()).toContain('cannot be applied')
  expect(height()).toBeGreaterThan(0)
})

test('a form looks the same in a page that has styles for all its elements', async () => {
  app.selectTool('Calcul')
  await settled()
  // Compares sizes and colours but not positions, so a page may move the form without failing
  // this. The inside of drawings is left out.
  const look = () =>
    [...container.querySelectorAll('dialog, dialog :not(svg *)')].map(element => {
      const { width, height } = element.getBoundingClientRect()
      const { color, backgroundColor } = getComputedStyle(element)
      return [element.localName, width, height, color, backgroundColor]
    })
  const before = look()
  const style = document.createElement('style')
  style.textContent = `* { margin: 9px; color: red } dialog, p { background: #000 }
    button, input, label { display: block; width: 100%; height: 60px; text-transform: uppercase }
    #content button, #content h2 { padding: 30px; color: red; background: #000 }`
  // The id makes the last rules apply, and rules with an id outrank those that use only classes or
  // element names.
  container.id = 'content'
  document.head.append(style)
  // No waiting is needed, because measuring an element makes the browser apply the new styles
  // first.
  expect(look()).toEqual(before)
  style.remove()
})

test('marks of an axis that cannot be there are not passed over in silence', async () => {
  app.selectTool('GraduationAxes')
  await settled()
  // The first two fields stay as offered and 1 replaces the third. The form accepts this, so the
  // message comes as a toast and not inside the dialog.
  await type('{Tab}{Tab}{Control>}a{/Control}1{Enter}')
  expect(container.querySelector('.kvxToast.warning')?.textContent).toContain("doesn't exist")
})

test('who looks for two solutions at once is told to look for one', async () => {
  app.selectTool('SolutionEq')
  await settled()
  // x*x=4 is solved by -2 and by 2, and both lie between the bounds -3 and 3.
  await type('s{Tab}x{Tab}x*x=4{Tab}-3{Tab}3{Tab}0.01{Enter}')
  expect(container.querySelector('.kvxToast.warning')?.textContent).toContain('only one between')
})

test('what takes too long to be computed is named', async () => {
  const builder = new Builder(app.listePr)
  const f = (n: number, chaineCalcul: string) =>
    builder.add(CFonc, { nomCalcul: `f${n}`, chaineCalcul })
  f(0, 'x')
  // Each function calls the one before it twice, so f29(1) needs 2^29 calls of f0, more than 500
  // million. The order of creation matters, as a formula can only name what stands before it.
  for (let n = 1; n < 30; n++) f(n, `f${n - 1}(x)+f${n - 1}(x)`)
  app.listePr.positionne(false, app.dimf)
  app.selectTool('Calcul')
  await settled()
  await type('t{Tab}f29(1){Enter}')
  // Several warnings may be shown together, so all are collected and one of them has to match.
  const said = [...container.querySelectorAll('.kvxToast.warning')].map(toast => toast.textContent)
  expect(said).toContainEqual(expect.stringMatching(/^Takes too long to compute/))
})
