import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { CFonc } from '../../calculation/objects/CCalcul'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CLongueur } from '../../calculation/objects/measures'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { refresh, updateDependants } from '../../kernel/model/listDisplay'
import { Recipe } from '../../player/figures/Recipe'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { changesWhenReopened } from '../../player/reopened'
import { CEditeurFormule } from './CEditeurFormule'
import { CLatex } from './CLatex'

afterEach(() => document.body.replaceChildren())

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
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', valeur: 1.11 })
  const texts = ['\\Val{n,2}', '\\Val{n,1}', '\\frac{\\text{fixe}}{2}', '\\frac{a']
  for (const chaineCommentaire of texts) recipe.add(CLatex, { yNom: 50, chaineCommentaire })
  const { list } = await show(recipe)
  const formulas = () =>
    list.col
      .filter(object => object instanceof CLatex)
      .map(({ g }) => (g as SVGElement).querySelector('svg') as SVGElement)
  const before = formulas()
  expect(before.map(formula => formula.querySelectorAll('path, text').length > 0)).toEqual([
    ...[true, true, true, true],
  ])
  // What is wrong with a formula can be read.
  expect(before[3].textContent).toBe('Missing close brace')
  expect(before[3].querySelector('rect')).toBe(null)

  const variable = list.col.find(object => object.getNom() === n.nomCalcul) as CVariableBornee
  variable.donneValeur(1.12)
  list.positionneDependantsDe(false, list.documentProprietaire?.dimf as never, variable)
  await updateDependants(list, variable)
  expect(formulas().map((formula, k) => formula === before[k])).toEqual([false, true, true, true])
})

test('a figure’s definitions serve its later texts and no other figure', async () => {
  const recipe = new Recipe()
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
  refresh(list, [latex[1]])
  await expect.poll(shown).toEqual(['\\new', '', '', 'better', 'abetter'])

  const other = new Recipe()
  other.add(CLatex, { chaineCommentaire: '\\new' })
  expect((await show(other)).list.col.at(-1)).toHaveProperty('g.textContent', '\\new')
})

test('formulas are typed into the figure with the keyboard', async () => {
  const recipe = new Recipe()
  const a = recipe.calculation('a', '2')
  const f = recipe.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*x' })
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
  const formula = (name: string) => (list.col.find(o => o.getNom() === name) as CFonc).chaineCalcul
  const marked = (input: HTMLInputElement) => input.style.backgroundColor === 'rgb(255, 153, 153)'
  const type = (text: string) => userEvent.keyboard(`{Control>}a{/Control}${text}`)

  await userEvent.click(first)
  await type('3+*2{Enter}')
  expect([marked(first), first.selectionStart, formula('a')]).toEqual([true, 2, '2'])
  await type('1/0{Enter}')
  expect([marked(first), first.selectionStart, formula('a')]).toEqual([true, 3, '2'])
  await type('2(1+4){Tab}')
  expect([first.value, marked(first), formula('a')]).toEqual(['2(1+4)', false, '2*(1+4)'])

  list.decimalDot = false
  await userEvent.click(first)
  await type('2,5{Tab}')
  expect([marked(first), formula('a')]).toEqual([false, '2.5'])
  list.decimalDot = true
  // Alone a number can have it in any figure, unless it could be one of thousands.
  await userEvent.click(first)
  await type('-12,5{Enter}')
  expect([marked(first), formula('a')]).toEqual([false, '-12.5'])
  await type('1,250{Enter}')
  expect([marked(first), formula('a')]).toEqual([true, '-12.5'])
  await type('0,125{Tab}')
  expect([marked(first), formula('a')]).toEqual([false, '0.125'])

  // The other field of the same function follows.
  expect(document.activeElement).toBe(second)
  await type('axsin(2x){Enter}')
  await player.ready()
  expect([second, third].map(({ value }) => value)).toEqual(['axsin(2x)', 'a*x*sin(2*x)'])
  const field = list.col.findLast(object => object instanceof CEditeurFormule) as CElementGraphique
  expect(field.g?.querySelectorAll('svg')).toHaveLength(2)
})

test('a field shows the formula that it holds, however that has come', async () => {
  const recipe = new Recipe()
  const [a, b] = [recipe.point(100, 300, { nom: 'A' }), recipe.point(200, 300, { nom: 'B' })]
  recipe.add(CLongueur, { point1: a, point2: b })
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1 }
  recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true, ...bounds })
  const calculAssocie = recipe.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'n*x' })
  recipe.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 50, affichageFormule: true })
  const { player, list } = await show(recipe)
  const field = list.col.findLast(o => o instanceof CEditeurFormule) as CEditeurFormule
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
  player.rename('fig', 'C', 'D')
  press()
  player.updateFigure('fig')
  expect(await state()).toEqual(['', ''])
  player.giveFormula2('fig', 'f', 'x^2')
  press()
  player.updateFigure('fig')
  expect(await state()).toEqual(['x^2', 'x^{2}'])
  expect(await changesWhenReopened(player.docs[0])).toEqual([])
})

test('a field that is left empty shows its formula again, unless the page wants an answer there', async () => {
  const recipe = new Recipe()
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
  expect(field.value).toBe('')
  await userEvent.keyboard('{Tab}')
  expect([field.value, document.activeElement]).toEqual(['12', answers[0]])
  // Saving leaves the field, too, and comes back: what is typed then takes the place of the formula.
  field.focus()
  await userEvent.keyboard('25{Tab}')
  expect([field.value, player.valueOf('fig', 'a')]).toEqual(['25', 25])
  await userEvent.keyboard('{Control>}zz{/Control}')
  expect(field.value).toBe('12')

  player.setEditorValue('fig', 'b', '')
  for (const input of answers.slice(1)) input.value = ''
  answers[2].dispatchEvent(new Event('input'))
  for (const typed of ['', '7{Backspace}', '7{Enter}{Backspace}'])
    for (const input of answers) {
      await userEvent.click(input)
      await userEvent.keyboard(`${typed}{Tab}`)
      expect(input.value, typed).toBe('')
    }
})
