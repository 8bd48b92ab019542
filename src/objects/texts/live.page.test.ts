/*
 * Loads figures into a real page and checks how texts, formulas, pictures and input fields look
 * there and how they react to the keyboard and to calls on the player. A test describes its figure
 * in a `Recipe`, `show` loads the code made from it, and the test then compares the objects in
 * `list` with the elements on the page. The objects of the recipe are not the ones on display, so
 * these are looked up in `list` by name, class, tag or index. Parts of the display are finished
 * later, which is why tests wait for `player.ready()` or poll before they compare.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import {
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../../calculation/objects/CCalcul'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CLongueur } from '../../calculation/objects/measures'
import { RgbaColor } from '../../kernel/base/colors'
import { createSvgElement } from '../../kernel/base/dom'
import { FrameStyle } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { ClassOf } from '../../kernel/model/COb'
import { refresh, updateDependants } from '../../kernel/model/listDisplay'
import { Recipe } from '../../player/figures/Recipe'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { changesWhenReopened } from '../../player/reopened'
import type { Definition } from '../Builder'
import { CObjetDuplique } from '../display/CObjetDuplique'
import { CLieuParVariable } from '../display/loci'
import { CRepere } from '../geometry/frame'
import { CLieuObjetParVariable } from '../geometry/objectLoci'
import { CMacroAffichantTout, CMacroApparition, CMacroDisparition } from '../macros/showMacros'
import { CAffLiePt } from './CAffLiePt'
import { CCommentaire } from './CCommentaire'
import { CEditeurFormule } from './CEditeurFormule'
import { CLatex } from './CLatex'
import { CValeurAffichee } from './CValeurAffichee'
import { textClasses } from './classes'

// `show` uses the id `fig` for every figure, so elements left on the page would be found by the
// next test. The size is put back because one test narrows the page to 300 pixels.
afterEach(async () => {
  document.body.replaceChildren()
  await page.viewport(1000, 700)
})

/**
 * The figure takes the way through its saved code, so `list` holds new objects. They keep the
 * index they had in the recipe, which some tests use to find them.
 */
async function show(recipe: Recipe) {
  const box = document.createElement('div')
  document.body.append(box)
  const size = { width: 600, height: 400, idSvg: 'fig' }
  const options = { isEditable: false, fig: recipe.code(), language: 'en' } as const
  const player = (await kvxLoad(box, size, options)) as KvxAppLecteur
  return { player, list: player.getList('fig') }
}

test('only a formula whose characters have changed is typeset again', async () => {
  const recipe = new Recipe()
  // The value will go from 1.11 to 1.12. With two decimals the characters change, with one decimal
  // both read 1.1, and the other two formulas do not use n at all.
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', valeur: 1.11 })
  const texts = ['\\Val{n,2}', '\\Val{n,1}', '\\frac{\\text{fixe}}{2}', '\\frac{a']
  for (const chaineCommentaire of texts) recipe.add(CLatex, { yNom: 50, chaineCommentaire })
  const hidden = { masque: true, chaineCommentaire: '\\text{\\Val{n}}' }
  // The formula itself is hidden and is seen through its duplicate alone, so a change of n has to
  // reach a hidden object too.
  recipe.add(CObjetDuplique, { elementDuplique: recipe.add(CLatex, hidden), tag: 'double' })
  // What a locus repeats is often hidden itself.
  const variableGeneratrice = recipe.add(CVariableBornee, { nomCalcul: 't', valeurMaxi: 2 })
  const elementAssocie = recipe.add(CLatex, {
    ...hidden,
    chaineCommentaire: '\\text{\\Val{t}: \\Val{n};}',
  })
  // Three copies with t going up to 2 stand for t = 0, 1 and 2.
  const copies = { elementAssocie, variableGeneratrice, nombreTraces: recipe.value('3') }
  recipe.add(CLieuObjetParVariable, { ...copies, tag: 'copies' })
  const { player, list } = await show(recipe)
  const double = () => player.getSVGElement('fig', '#double')?.textContent
  expect(double()).toBe('1.11')
  const repeated = () => player.getSVGElement('fig', '#copies')?.textContent
  expect(repeated()).toBe('0: 1.11;1: 1.11;2: 1.11;')
  // Hidden formulas are left out, so the result has the four of `texts` in their order. The svg
  // element inside each is what a new typesetting would replace.
  const formulas = () =>
    list.col
      .filter(object => object instanceof CLatex && !object.masque)
      .map(object => ((object as CLatex).g as SVGElement).querySelector('svg') as SVGElement)
  const before = formulas()
  expect(before.map(formula => formula.querySelectorAll('path, text').length > 0)).toEqual([
    ...[true, true, true, true],
  ])
  // What is wrong with a formula can be read.
  expect(before[3].textContent).toBe('Missing close brace')
  expect(before[3].querySelector('rect')).toBe(null)

  const variable = list.col.find(object => object.getNom() === n.nomCalcul) as CVariableBornee
  // Setting the value does not bring the display up to date. What depends on the variable is
  // calculated next, and then it is drawn, which has to be awaited because typesetting may end
  // later.
  variable.donneValeur(1.12)
  list.positionneDependantsDe(false, list.documentProprietaire?.dimf as never, variable)
  await updateDependants(list, variable)
  // Elements are compared by identity: the same element means that the formula was left alone,
  // even where a new one would look just like it.
  expect(formulas().map((formula, k) => formula === before[k])).toEqual([false, true, true, true])
  expect([double(), repeated()]).toEqual(['1.12', '0: 1.12;1: 1.12;2: 1.12;'])
})

test('a figure’s definitions serve its later texts and no other figure', async () => {
  const recipe = new Recipe()
  // The order matters. The first `\new` stands before its definition and is shown as it was
  // written; the two definitions show nothing themselves; the last two formulas reach 'good' by
  // way of `\new` and then `\old`.
  const texts = [
    '\\new',
    '\\def\\old{\\text{good}}',
    '\\def\\new{\\old}',
    '\\new',
    '\\text{a}\\new',
  ]
  for (const chaineCommentaire of texts) recipe.add(CLatex, { chaineCommentaire })
  const { list } = await show(recipe)
  const latex = list.col.filter(object => object instanceof CLatex)
  const shown = () => latex.map(({ g }) => g?.textContent)
  expect(shown()).toEqual(['\\new', '', '', 'good', 'agood'])
  latex[1].donneChaine('\\def\\old{\\text{better}}')
  // Just the changed definition is passed on, yet the formulas that use it through `\new` have to
  // follow.
  refresh(list, [latex[1]])
  await expect.poll(shown).toEqual(['\\new', '', '', 'better', 'abetter'])
  // Leaves out the first three texts, so what an unclosed definition shows in its own place is not
  // laid down here.
  const later = () => shown().slice(3)
  // One that is not closed takes no other with it.
  latex[1].donneChaine('\\def\\old{\\text{best}}\\def\\b{c')
  refresh(list, [latex[1]])
  await expect.poll(later).toEqual(['best', 'abest'])
  // Without the definition of `\new` the formulas behind it fall back to the name as it was
  // written, although `\old` is still defined.
  list.remove(latex[2].index)
  refresh(list, list.col)
  await expect.poll(later).toEqual(['\\new', 'a\\new'])

  const other = new Recipe()
  other.add(CLatex, { chaineCommentaire: '\\new' })
  expect((await show(other)).list.col.at(-1)).toHaveProperty('g.textContent', '\\new')
})

test('formulas are typed into the figure with the keyboard', async () => {
  const recipe = new Recipe()
  const a = recipe.calculation('a', '2')
  const f = recipe.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*x' })
  // With `variables1Car` a product can be typed without its signs: further down `axsin(2x)` is
  // stored as `a*x*sin(2*x)`. The function f gets two fields, so that one can be watched while the
  // other is typed into.
  const place = { xNom: 100, variables1Car: true, affichageFormule: true }
  for (const [calculAssocie, yNom] of [
    [a, 20],
    [f, 80],
    [f, 140],
  ] as const)
    recipe.add(CEditeurFormule, { ...place, calculAssocie, yNom })
  const { player, list } = await show(recipe)
  const inputs = [...document.querySelectorAll<HTMLInputElement>('foreignObject input')]
  const [first, second, third] = inputs
  // Reads the formula stored in the calculation, which can differ from the text in the field.
  const formula = (name: string) => (list.col.find(o => o.getNom() === name) as CFonc).chaineCalcul
  const marked = (input: HTMLInputElement) => input.style.backgroundColor === 'rgb(255, 153, 153)'
  // Selects all first, so what is typed takes the place of the former text.
  const type = (text: string) => userEvent.keyboard(`{Control>}a{/Control}${text}`)

  await userEvent.click(first)
  // A formula that is refused colours the field, leaves the calculation as it was and puts the
  // cursor at the fault: in `3+*2` the `*` that cannot follow stands at position 2.
  await type('3+*2{Enter}')
  expect([marked(first), first.selectionStart, formula('a')]).toEqual([true, 2, '2'])
  // This can be read but has no value, and it is refused as well, with the cursor at the end.
  await type('1/0{Enter}')
  expect([marked(first), first.selectionStart, formula('a')]).toEqual([true, 3, '2'])
  // Where it was typed, whatever products are written out
  await type('2(3+*2){Enter}')
  // In `2(3+*2)` the second sign stands at 4. In the form with the product written out,
  // `2*(3+*2)`, it would be at 5, so the position has to be brought back to the typed text.
  expect([marked(first), first.selectionStart, formula('a')]).toEqual([true, 4, '2'])
  // Tab accepts a formula as Enter does. The field keeps the short form, while the calculation
  // gets the one with all signs.
  await type('2(1+4){Tab}')
  expect([first.value, marked(first), formula('a')]).toEqual(['2(1+4)', false, '2*(1+4)'])

  // Now the comma is the decimal sign of the figure; the stored formula has a dot all the same.
  list.decimalDot = false
  await userEvent.click(first)
  await type('2,5{Tab}')
  expect([marked(first), formula('a')]).toEqual([false, '2.5'])
  list.decimalDot = true
  // Alone a number can have it in any figure, unless it could be one of thousands.
  await userEvent.click(first)
  await type('-12,5{Enter}')
  expect([marked(first), formula('a')]).toEqual([false, '-12.5'])
  // Three digits behind the comma could also mean 1250, so nothing is taken over. In `0,125`
  // below, the leading 0 rules that out.
  await type('1,250{Enter}')
  expect([marked(first), formula('a')]).toEqual([true, '-12.5'])
  await type('0,125{Tab}')
  expect([marked(first), formula('a')]).toEqual([false, '0.125'])

  // Nothing is made of itself.
  expect(document.activeElement).toBe(second)
  // The last Tab has moved the focus here, so no click is needed. A formula for f that calls f is
  // refused and the old one stays.
  await type('f(x)+1{Enter}')
  expect([marked(second), formula('f')]).toEqual([true, 'a*x'])
  // The other field of the same function follows.
  await type('axsin(2x){Enter}')
  await player.ready()
  // The field that was typed into keeps its text, and the other one shows the stored formula.
  expect([second, third].map(({ value }) => value)).toEqual(['axsin(2x)', 'a*x*sin(2*x)'])
  const field = list.col.findLast(object => object instanceof CEditeurFormule) as CElementGraphique
  // One svg is the label in front of the field, the other the typeset formula.
  expect(field.g?.querySelectorAll('svg')).toHaveLength(2)
})

test('a parenthesis brings the other one, unless something stands behind it', async () => {
  const recipe = new Recipe()
  recipe.add(CEditeurFormule, { calculAssocie: recipe.calculation('a', '0'), xNom: 100, yNom: 50 })
  await show(recipe)
  // The id of a field is that of the figure followed by the name of its calculation.
  const field = document.getElementById('figa') as HTMLInputElement
  await userEvent.click(field)
  // Keys on the left, the text they leave on the right. In `(2` the closing sign comes at once and
  // the cursor stays before it; a `)` typed there steps over it, so `(2)+(3)` gets no sign twice.
  // With the 4 or a `)` behind the cursor, `(` comes alone. In the last row the 4 is selected, so
  // `)` replaces it instead of stepping over the one behind, which leaves `())`.
  const rows = [
    ['(2', '(2)'],
    ['(2)+(3)', '(2)+(3)'],
    ['2)', '2)'],
    ['3+4{ArrowLeft}(', '3+(4'],
    ['){ArrowLeft}(', '()'],
    ['34{Control>}a{/Control}(2', '(2)'],
    ['(4{Shift>}{ArrowLeft}{/Shift})', '())'],
  ]
  for (const [keys, text] of rows) {
    // Rows share one field, so it is emptied before each of them.
    await userEvent.keyboard(`{Control>}a{/Control}{Delete}${keys}`)
    expect([keys, field.value]).toEqual([keys, text])
  }
  // Telephones compose what is typed.
  field.value = '12'
  // The composed text is already in the field when this event arrives, and it must not be put in a
  // second time.
  field.dispatchEvent(new CompositionEvent('compositionend', { data: '12' }))
  expect(field.value).toBe('12')
})

test('what is typed counts for all that uses it, and goes on following what it names', async () => {
  const recipe = new Recipe()
  const range = { valeur: 0, valeurMini: 0, valeurMaxi: 9, valeurPas: 1 }
  // Starts at 0 and moves by 1. Its dialogue brings the buttons that `step` presses.
  const n = recipe.add(CVariableBornee, { nomCalcul: 'no', dialogueAssocie: true, ...range })
  // What can have a field, what is typed there, who uses it, and what that is for no = 1 and no = 2
  const rows: [ClassOf<CCalcul>, object, string, string, string, string][] = [
    [CCalcul, {}, 'no+1', 'a*10', '20', '30'],
    [CCalculComplexe, {}, 'no+i', 'b*10', '10 + 10 i', '20 + 10 i'],
    [CFonc, {}, 'no*x', 'c(10)', '10', '20'],
    [CFoncComplexe, { nomsVariables: 'z' }, 'no*z', 'd(10*i)', '10 i', '20 i'],
    [CFoncNVar, { nomsVariables: ['x', 'y'] }, 'no*x+y', 'g(10,1)', '11', '21'],
    [CFoncComplexeNVar, { nomsVariables: ['x', 'y'] }, 'no*x+y', 'h(10,i)', '10 + i', '20 + i'],
  ]
  // The first letter of the using formula names the calculation that has the field: `a*10` uses a,
  // and its own result is called ua. The field starts out with the formula 0.
  rows.forEach(([type, of, , user], k) => {
    const definition = { nomCalcul: user[0], chaineCalcul: '0', ...of }
    const calculAssocie = recipe.add(type, definition as Definition<CCalcul>)
    recipe.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 20 + 40 * k })
    // Results such as `10 + 10 i` need a complex calculation to hold them, so the kind of the user
    // follows the kind of what it uses.
    const isComplex = type.className.includes('Complexe')
    const nomCalcul = `u${user[0]}`
    const uses = isComplex ? CCalculComplexe : CCalcul
    const valeurAssociee = recipe.add(uses, { nomCalcul, chaineCalcul: user })
    recipe.add(CValeurAffichee, { valeurAssociee, tag: nomCalcul })
  })
  const [o, i, j] = [recipe.point(300, 300), recipe.point(320, 300), recipe.point(300, 290)]
  const pointATracer = recipe.at(recipe.add(CRepere, { o, i, j }), 'no', 'a')
  // The traced point has the coordinates (no, a), so the locus depends on the variable both
  // directly and through a typed formula. The texts must still show the results for the current
  // value of `no`.
  recipe.add(CLieuParVariable, { pointATracer, variableGeneratrice: n })
  const { player } = await show(recipe)
  const worth = async () => {
    await player.ready()
    return rows.map(([, , , user]) => player.getSVGElement('fig', `#u${user[0]}`)?.textContent)
  }
  const step = () => document.querySelector<HTMLElement>('.kvxVariable [value="+"]')?.click()
  // The formulas are typed while `no` is 1. Then `no+1` is 2 and `a*10` gives 20.
  step()
  for (const [, , typed, user] of rows) {
    await userEvent.click(document.getElementById(`fig${user[0]}`) as Element)
    await userEvent.keyboard(`{Control>}a{/Control}${typed}{Enter}`)
  }
  expect(await worth()).toEqual(rows.map(row => row[4]))
  // Nothing is typed again: with `no` at 2 the same formula gives 30, which shows that the name
  // was kept and not the value it had when it was typed.
  step()
  expect(await worth()).toEqual(rows.map(row => row[5]))
  // The typed formulas must also survive saving: nothing may differ once the figure is opened
  // again.
  expect(await changesWhenReopened(player.docs[0])).toEqual([])
})

test('a field shows the formula that it holds, however that has come', async () => {
  const recipe = new Recipe()
  const [a, b] = [recipe.point(100, 300, { nom: 'A' }), recipe.point(200, 300, { nom: 'B' })]
  // Formulas call this length by the names of its two points, so renaming A to C must turn `AB*x`
  // into `CB*x`.
  recipe.add(CLongueur, { point1: a, point2: b })
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1 }
  recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true, ...bounds })
  const calculAssocie = recipe.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'n*x' })
  recipe.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 50, affichageFormule: true })
  const { player, list } = await show(recipe)
  const field = list.col.findLast(o => o instanceof CEditeurFormule) as CEditeurFormule
  const colour = () => field.editeur?.style.backgroundColor
  // Gives the text in the field and the formula typeset beside it, which must agree. The blank in
  // front of the latter is cut off.
  const state = async () => {
    await player.ready()
    return [field.getValue(), field.latex?.chaineLatex.trim()]
  }
  const press = () => document.querySelector<HTMLElement>('.kvxVariable [value="+"]')?.click()

  player.giveFormula2('fig', 'f', 'AB*x')
  player.updateFigure('fig')
  expect(await state()).toEqual(['AB*x', 'ABx'])
  player.rename('fig', 'A', 'C')
  expect(await state()).toEqual(['CB*x', 'CBx'])
  expect(await changesWhenReopened(player.docs[0])).toEqual([])

  // What was emptied stays so while all else moves on, until there is another formula.
  player.setEditorsEmpty('fig')
  // Renaming, another value of n and an update of the figure all reach the field, and none of them
  // may bring the formula back.
  player.rename('fig', 'C', 'D')
  press()
  player.updateFigure('fig')
  expect(await state()).toEqual(['', ''])
  // A new formula ends the emptied state, and both the field and the typeset formula show it.
  player.giveFormula2('fig', 'f', 'x^2')
  press()
  player.updateFigure('fig')
  expect(await state()).toEqual(['x^2', 'x^{2}'])
  expect(await changesWhenReopened(player.docs[0])).toEqual([])

  // What was wrong with another one is over.
  const before = colour()
  await userEvent.click(field.editeur as Element)
  // Wherever the click has put the cursor, `+*` cannot be part of a valid formula, so the colour
  // changes.
  await userEvent.keyboard('+*{Tab}')
  expect(colour()).not.toBe(before)
  player.giveFormula2('fig', 'f', 'x^3')
  player.updateFigure('fig')
  expect([...(await state()), colour()]).toEqual(['x^3', 'x^{3}', 'rgb(255, 255, 255)'])

  // Another one does not take away what is being typed.
  await userEvent.click(field.editeur as Element)
  await userEvent.keyboard('{Control>}a{/Control}4+x')
  // `4+x` has not been accepted yet when the calculation gets `x^4`. The field must keep the typed
  // text and the cursor, so that `+1` goes on from there and Tab stores `4+x+1`.
  player.giveFormula2('fig', 'f', 'x^4')
  player.updateFigure('fig')
  await userEvent.keyboard('+1{Tab}')
  expect(await state()).toEqual(['4+x+1', '4+x+1'])
})

test('a field that is left empty shows its formula again, unless the page wants an answer there', async () => {
  const recipe = new Recipe()
  // Four fields, each holding 12. The first is left empty by the user, the other three are emptied
  // by the page.
  for (const [k, name] of [...'abcd'].entries()) {
    const calculAssocie = recipe.calculation(name, '12')
    recipe.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 20 + 40 * k })
  }
  const { player } = await show(recipe)
  const inputs = document.querySelectorAll<HTMLInputElement>('foreignObject input')
  const [field, ...answers] = inputs
  await userEvent.click(field)
  await userEvent.keyboard('{Control>}a{/Control}{Delete}')
  // Another window has the keyboard for a while.
  field.dispatchEvent(new FocusEvent('blur'))
  // The event was sent by hand, so the field is still the active element. That is how leaving the
  // window differs from leaving the field, and the formula must not come back yet.
  expect(field.value).toBe('')
  await userEvent.keyboard('{Tab}')
  // Tab really leaves the field, so the 12 is back and the focus is on the next one.
  expect([field.value, document.activeElement]).toEqual(['12', answers[0]])
  // Saving leaves the field, too, and comes back: what is typed then takes the place of the formula.
  field.focus()
  // Nothing is selected by the test, yet the result must be 25 and not a mix with the 12 that was
  // there.
  await userEvent.keyboard('25{Tab}')
  expect([field.value, player.valueOf('fig', 'a')]).toEqual(['25', 25])
  // Undoing still works on the first field after its text was put back by code, and although Tab
  // has moved the focus on.
  await userEvent.keyboard('{Control>}zz{/Control}')
  expect(field.value).toBe('12')

  // Three ways for a page to ask for an answer: b is emptied through the player, c by setting its
  // value, and d likewise but with an input event after it.
  player.setEditorValue('fig', 'b', '')
  for (const input of answers.slice(1)) input.value = ''
  answers[2].dispatchEvent(new Event('input'))
  // The user leaves without typing, after deleting what was typed, or after deleting what Enter
  // had already accepted. None of these may fill in the formula.
  for (const typed of ['', '7{Backspace}', '7{Enter}{Backspace}'])
    for (const input of answers) {
      await userEvent.click(input)
      await userEvent.keyboard(`${typed}{Tab}`)
      expect(input.value, typed).toBe('')
    }
})

test('a field comes and goes as its figure says, and is only read where nothing can be changed', async () => {
  const recipe = new Recipe()
  const calculAssocie = recipe.calculation('a', '12')
  const listeAssociee = [
    recipe.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 100, masque: true }),
  ]
  recipe.add(CMacroApparition, { listeAssociee, intitule: 'show' })
  recipe.add(CMacroDisparition, { listeAssociee, intitule: 'hide' })
  const { player } = await show(recipe)
  // The figure is moved before looking, so a redraw must not bring back a hidden field or lose a
  // visible one. A field may be missing or just invisible; both count as not seen.
  const isSeen = async () => {
    player.translate('fig', 10, 0)
    await player.ready()
    const field = document.getElementById('figa')
    return field !== null && getComputedStyle(field).visibility === 'visible'
  }
  const seen = [await isSeen()]
  for (const title of ['show', 'hide', 'show']) {
    player.executeMacro('fig', title)
    seen.push(await isSeen())
  }
  expect(seen).toEqual([false, true, false, true])

  // The recipe is changed and its code taken again, so the second figure has its field visible
  // from the start.
  listeAssociee[0].masque = false
  document.body.append(createSvgElement('svg', { id: 'still', width: 600, height: 400 }))
  player.addDoc('still', recipe.code(), true, false)
  await player.calculateAndDisplayAll()
  // Both figures hold the calculation a, but the ids begin with that of the figure and so stay
  // apart.
  const fields = ['fig', 'still'].map(id => document.getElementById(`${id}a`) as HTMLInputElement)
  expect(fields.map(({ readOnly }) => readOnly)).toEqual([false, true])
})

/**
 * Serves for both directions of the alignment and for the lines within a text. 0 puts a text to
 * the right of or below its place, 1 about it, 2 to the left or above.
 */
const sides = [0, 1, 2]

test('texts and pictures lie on the side that was chosen, turned or not, and go with the figure', async () => {
  const recipe = new Recipe()
  const point = recipe.point(300, 200, { nom: 'P', tag: 'P' })
  // Lies on the first point, with its name displaced. The distance between the two names is then
  // just that displacement.
  recipe.point(300, 200, { nom: 'P', tag: 'Q', decX: 50, decY: -40 })
  const a = recipe.calculation('a', '12')
  // Keyed by class name. A class added to `textClasses` needs an entry here, or the test stops at
  // it.
  const contents: Record<string, object> = {
    CCommentaire: { chaineCommentaire: 'two\nlines' },
    CEditeurFormule: { calculAssocie: a, enTete: 'a = ' },
    CImage: { width: 60, height: 40 },
    CLatex: { chaineCommentaire: 'x^2+y' },
    CValeurAffichee: { valeurAssociee: a, enTete: 'a = ' },
    CMacroAffichantTout: { intitule: 'button' },
  }
  // The free place equals that of P, so free texts and those bound to the point should all lie at
  // 320, 190, the displacement included.
  const place = { xNom: 300, yNom: 200, decX: 20, decY: -10, taillePolice: 30 }
  for (const type of [...textClasses, CMacroAffichantTout]) {
    expect(contents, 'something to show').toHaveProperty(type.className)
    // A field is always upright.
    const angles = type === CEditeurFormule ? ['0'] : ['0', '40', '90']
    // Nine ways to lie, free or bound to P, make 18 objects for the field and, with three angles,
    // 54 for the other classes.
    for (const alignementHorizontal of sides)
      for (const alignementVertical of sides)
        for (const angle of angles)
          for (const pointLie of [null, point]) {
            const way = { alignementHorizontal, alignementVertical, pointLie }
            const look = { ...place, ...way, angText: recipe.angle(angle) }
            recipe.add<CAffLiePt>(type, { ...look, ...contents[type.className] })
          }
  }
  const { player, list } = await show(recipe)
  const texts = list.col.filter(object => object instanceof CAffLiePt)
  // A part that does not exist gets an empty rectangle, so its middle is 0, 0.
  const middle = (part: Element | null) => {
    const { x, y, width, height } = part?.getBoundingClientRect() ?? new DOMRect()
    return { x: x + width / 2, y: y + height / 2 }
  }
  const [p, q] = ['P', 'Q'].map(tag => list.getByTag(tag) as CElementGraphique)
  const [name, dragged] = [p, q].map(({ gname }) => middle(gname))
  expect([dragged.x - name.x, dragged.y - name.y].map(Math.round)).toEqual([50, -40])
  const from = middle(p.g)
  const figure = (document.getElementById('fig') as Element).getBoundingClientRect()
  const misplaced = texts.filter(text => {
    const { g, angText, alignementHorizontal, alignementVertical } = text
    const [dx, dy] = [middle(g).x - from.x - 20, middle(g).y - from.y + 10]
    // The page counts y downwards while a text turns the other way, hence the signs below. At 90
    // degrees the lines run upwards: a text whose middle lies 50 above its place has dx 0 and dy
    // -50, which gives 50 along its lines.
    const angle = angText.rendValeurRadian()
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    // Along its lines and across them, 0 about its place
    const [along, down] = [dx * cos - dy * sin, dx * sin + dy * cos].map(way =>
      Math.abs(way) < 8 ? 0 : Math.sign(way),
    )
    const isThere = along === 1 - alignementHorizontal && down === 1 - alignementVertical
    // The point asked for is the middle of the text in the coordinates of the figure; a press
    // there has to count as a hit.
    const isPressed = text.distancePoint(300 + 20 + dx, 200 - 10 + dy, true) === 0
    // A field belongs to its label.
    const field = text instanceof CEditeurFormule ? text.foreignElt : null
    // The field is an element apart from the group, so the space that the object claims is
    // compared with the outline of both together. The comparison takes the corner of the figure as
    // its origin.
    const parts = [g, field].flatMap(part => part?.getBoundingClientRect() ?? [])
    const { x, y, width, height } = text.emprise
    const edges = [
      [x, Math.min(...parts.map(({ left }) => left - figure.left))],
      [y, Math.min(...parts.map(({ top }) => top - figure.top))],
      [x + width, Math.max(...parts.map(({ right }) => right - figure.left))],
      [y + height, Math.max(...parts.map(({ bottom }) => bottom - figure.top))],
    ]
    const hasRoom = edges.every(([taken, seen]) => Math.abs(taken - seen) < 10)
    return !(isThere && isPressed && hasRoom)
  })
  const tell = ({ className, angText, alignementHorizontal, alignementVertical }: CAffLiePt) =>
    `${className} ${alignementHorizontal} ${alignementVertical}, turned by ${angText.valeur}`
  // Compares a list of descriptions, so one run names every object that is out of place.
  expect(misplaced.map(tell)).toEqual([])

  /** How all that stands by the point moves, and what stands by itself. */
  const moves = async (move: () => unknown) => {
    const parts = [...texts, p].flatMap(object => {
      const { g, gname, foreignElt } = object as CEditeurFormule
      const group = object === p || (object as CAffLiePt).pointLie ? 'by the point' : 'free'
      return [g, gname, foreignElt].map(part => ({ part, group, before: middle(part) }))
    })
    move()
    await player.ready()
    // A set keeps the different shifts of each group: if all parts move alike there is one entry
    // per group, and a single part that lags behind adds another.
    return new Set(
      parts.flatMap(({ part, group, before }) => {
        const { x, y } = middle(part)
        return part ? [`${group} ${Math.round(x - before.x)} ${Math.round(y - before.y)}`] : []
      }),
    )
  }
  expect(await moves(() => player.translate('fig', 40, -30))).toEqual(
    new Set(['free 40 -30', 'by the point 40 -30']),
  )
  // After the move P is at 340, 170. Doubling the distances from 240, 180 takes it to 440, 160, a
  // shift of 100 and -10, which its texts share. Free texts keep their place.
  expect(await moves(() => player.zoom('fig', 240, 180, 2))).toEqual(
    new Set(['free 0 0', 'by the point 100 -10']),
  )
  await player.setPointPosition('fig', 'P', -50, 100)
  // P is now outside the figure, and what is bound to it should no longer be drawn. Such a part
  // has an empty rectangle with its middle at 0, so the filter leaves those that still show.
  const seen = texts.filter(({ g }) => middle(g).x !== 0)
  expect(new Set(seen.map(({ pointLie }) => pointLie))).toEqual(new Set([null]))
})

test.each([1000, 300])('on %i pixels a field has its label and formula beside it', async width => {
  await page.viewport(width, 700)
  const recipe = new Recipe()
  const look = { xNom: 100, affichageFormule: true, preCodeLaTeX: 'y=' }
  // The first shows its formula from the beginning, the second once something was accepted, and
  // the third also during typing.
  const fields = [
    { nbcol: 20 },
    { nbcol: 5, affLaTeXPremierAffichage: false },
    { nbcol: 5, affLaTeXPremierAffichage: false, affichageTempsReel: true },
  ].map((way, i) => {
    const calculAssocie = recipe.add(CFonc, { nomCalcul: 'fgh'[i], chaineCalcul: 'x' })
    return recipe.add(CEditeurFormule, { ...look, ...way, calculAssocie, yNom: 40 + 60 * i })
  })
  const { player, list } = await show(recipe)
  const shown = async () => {
    await player.ready()
    // The label alone makes one svg, so the formula counts as shown when there are two.
    return fields.map(({ index }) => {
      const { g, latex } = list.col[index] as CEditeurFormule
      return g?.querySelectorAll('svg').length === 2 ? latex?.chaineLatex : ''
    })
  }
  expect(await shown()).toEqual(['y= x', '', ''])
  // The click on the next field accepts what was typed in the one before. Nothing accepts the text
  // of h before the check, so its formula must come from the typing itself.
  for (const name of 'fgh') {
    await userEvent.click(document.getElementById(`fig${name}`) as Element)
    await userEvent.keyboard('{Control>}a{/Control}x^2')
    if (name === 'h') expect(await shown()).toEqual(Array(3).fill('y= x^{2}'))
  }
  const shownWidth = document.getElementById('fig')?.getBoundingClientRect().width ?? 0
  const widths = fields.map(({ index }) => {
    const { g, foreignElt, emprise } = list.col[index] as CEditeurFormule
    const [label, formula] = [...(g?.querySelectorAll('svg') ?? [])].map(part =>
      part.getBoundingClientRect(),
    )
    const field = (foreignElt as Element).getBoundingClientRect()
    expect([label.right <= field.left, field.right <= formula.left]).toEqual([true, true])
    // On a narrow page the figure can be shown smaller than its 600 units, so shares of the width
    // are compared. The claimed width reaches from the label to the end of the field and leaves
    // out the formula.
    const taken = (field.right - label.left) / shownWidth
    expect(taken).toBeCloseTo(emprise.width / 600)
    const levels = [label, field, formula].map(({ top, bottom }) => (top + bottom) / 2)
    expect(Math.max(...levels) - Math.min(...levels)).toBeLessThan(6)
    return field.width
  })
  expect(widths[0] / widths[1]).toBeGreaterThan(2)
})

test('letters look as the signs before them say, and lines lie in their box as was chosen', async () => {
  const recipe = new Recipe()
  const large = { couleur: RgbaColor.red, taillePolice: 30 }
  // `#G` and `#I` add up, so c is bold and italic; `#N` ends them, and d is plain. `#H` and `#L`
  // apply to what their parentheses hold, which are not shown themselves.
  const marked = 'a#Gb#Ic#Nd#Ue#N#H(f)g#L(h)i'
  recipe.add(CCommentaire, { ...large, chaineCommentaire: marked, tag: 'marked' })
  for (const align of sides)
    recipe.add(CCommentaire, { align, chaineCommentaire: 'the longer line\nx', tag: `${align}` })
  recipe.add(CLatex, { ...large, chaineCommentaire: 'x', tag: 'formula' })
  recipe.add(CLatex, { chaineCommentaire: 'x', tag: 'smaller' })
  const framed = {
    encadrement: FrameStyle.Effet3D,
    effacementFond: true,
    couleurFond: RgbaColor.blue,
  }
  recipe.add(CCommentaire, { ...large, ...framed, chaineCommentaire: 'framed', tag: 'framed' })
  recipe.point(300, 200, { nom: '(d12)' })
  const { player, list } = await show(recipe)
  const lines = (tag: string) => [
    ...(player.getSVGElement('fig', `#${tag}`)?.querySelectorAll('text') ?? []),
  ]

  /** Each piece of a text, and what sets it apart. */
  const pieces = (text: SVGTextElement) => {
    // Counts characters over the whole text, as the position lookup does. The height of a piece is
    // read at its first character, before the count moves on.
    let at = 0
    // The first character sets the level for the others, so a text checked here has to begin with
    // a plain piece.
    const base = text.getStartPositionOfChar(0).y
    const full = Number.parseFloat(getComputedStyle(text).fontSize)
    return [...text.children].map(piece => {
      const { fontWeight, fontStyle, textDecorationLine, fontSize } = getComputedStyle(piece)
      const { y } = text.getStartPositionOfChar(at)
      at += piece.textContent?.length ?? 0
      const signs = [
        [fontWeight === '700', 'bold'],
        [fontStyle === 'italic', 'italic'],
        [textDecorationLine === 'underline', 'underlined'],
        [Number.parseFloat(fontSize) < full, 'small'],
        [y < base - 2, 'above'],
        [y > base + 2, 'below'],
      ]
      return [piece.textContent, ...signs.flatMap(([is, look]) => (is ? [look] : []))].join(' ')
    })
  }
  const [text] = lines('marked')
  expect(pieces(text)).toEqual([
    ...['a', 'b bold', 'c bold italic', 'd', 'e underlined'],
    ...['f small above', 'g', 'h small below', 'i'],
  ])
  // The point was added last. In its name the digits go below the line, while the letter and the
  // parentheses stay on it.
  const { gname } = list.col.at(-1) as CElementGraphique
  expect(pieces(gname?.querySelector('text') as SVGTextElement)).toEqual([
    ...['(d', '12 small below', ')'],
  ])

  const looks = (tag: string, part: string) => {
    const element = player.getSVGElement('fig', `#${tag}`)?.querySelector(part) as Element
    const { left, right } = element.getBoundingClientRect()
    const { fill, stroke, fontSize } = getComputedStyle(element)
    return { fill, stroke, fontSize, left, right }
  }
  const [red, blue] = ['rgb(255, 0, 0)', 'rgb(0, 0, 255)']
  expect(looks('marked', 'text')).toMatchObject({ fill: red, fontSize: '30px' })
  expect(looks('formula', 'path').fill).toBe(red)
  const [wide, narrow] = ['formula', 'smaller'].map(tag => looks(tag, 'path'))
  // The smaller formula has no size of its own and gets 16, so the widths should be as 30 to 16.
  expect((wide.right - wide.left) / (narrow.right - narrow.left)).toBeCloseTo(30 / 16, 1)
  const [frame, word, edge] = ['rect', 'text', 'path'].map(part => looks('framed', part))
  // The frame and its edge take the colour of the text, and just the filling has the background
  // colour.
  expect([frame.fill, frame.stroke, word.fill, edge.stroke]).toEqual([blue, red, red, red])
  expect(frame.left < word.left && word.right < frame.right).toBe(true)
  for (const align of sides) {
    const [long, short] = lines(`${align}`).map(line => line.getBoundingClientRect())
    expect(short.top).toBeGreaterThan(long.top + 8)
    // The share of the free room that lies left of the short line. It should be 0, 0.5 and 1 for
    // the alignments 0, 1 and 2.
    const part = (short.left - long.left) / (long.width - short.width)
    expect(part).toBeCloseTo(align / 2, 1)
  }
})
