/*
 * Checks what host pages can ask of a figure by name, first through the functions of `listValues`
 * and then through the methods of the list itself. Both parts use one list, so its order and each
 * change to a formula matter for the expectations further down. New formulas are followed by
 * `calculateNG` before values are read again.
 */
import { beforeAll, expect, test } from 'vitest'
import { CCalcul, CCalculComplexe, CFonc } from '../../calculation/objects/CCalcul'
import '../../objects/registerAll'
import { CLatex } from '../../objects/texts/CLatex'
import fr from '../../texts/base/fr'
import { setBaseTexts } from '../base/texts'
import { create } from '../model/record'
import { CKorvantixDoc } from './CKorvantixDoc'
import {
  containsCalc,
  getFormula,
  getLatexCode,
  getLatexFormula,
  getSimplifiedLatexFormula,
  setFormula4Prosca,
  valeurDe,
} from './listValues'

beforeAll(() => setBaseTexts(fr))

test('host pages read values and formulas by name', () => {
  const { listePr: list, dimf } = new CKorvantixDoc('fig')
  for (const [nomCalcul, chaineCalcul] of [
    ['a', '3'],
    ['none', '1/0'],
    ['S', 'a/(a+1)'],
  ])
    list.add(create(CCalcul, list, { nomCalcul, chaineCalcul }))
  list.add(create(CFonc, list, { nomCalcul: 'f', chaineCalcul: 't^2+a*t+0', nomsVariables: 't' }))
  list.add(create(CCalculComplexe, list, { nomCalcul: 'z', chaineCalcul: 'a*i' }))
  const texts = ['\\displaystyle x\\,y', '\\Val{a}']
  for (const chaineCommentaire of texts) list.add(create(CLatex, list, { chaineCommentaire }))
  ;(list.col[5] as CLatex).tag = 'first'
  // `lost` refers to `none`, which is 1/0 and has no value, so it has none either.
  list.add(create(CCalcul, list, { nomCalcul: 'lost', chaineCalcul: 'none+a' }))
  list.metAJourEtPositionne(false, dimf)

  // S is 3/(3+1) = 0.75. The answer -1 stands for a name not found, here because of its case, as
  // well as for a calculation without a value or a complex one.
  expect([valeurDe(list, 'S'), valeurDe(list, 's'), valeurDe(list, 's', true)]).toEqual([
    0.75, -1, 0.75,
  ])
  expect(['none', 'lost', 'z'].map(name => valeurDe(list, name))).toEqual([-1, -1, -1])
  expect(['f', 'z', 'F', 'x'].map(name => containsCalc(list, name))).toEqual([
    true,
    true,
    false,
    false,
  ])
  expect([getFormula(list, 'f'), getFormula(list, 'x')]).toEqual(['(t^2+a*t+0)', null])
  expect([getLatexFormula(list, 'S'), getLatexFormula(list, 'x')]).toEqual(['\\dfrac{a}{a+1}', ''])
  expect(getSimplifiedLatexFormula(list, 'f')).toBe('t^{2}+3t')
  // Numbers count among the LaTeX texts only, while strings are ids or tags in the whole list: 5
  // is out of range, "5" is the first text, and "0" is the calculation `a`, hence empty.
  expect([0, -1, 5, '5', '#first', '0'].map(key => getLatexCode(list, key))).toEqual([
    '  x y',
    '3',
    '',
    '  x y',
    '  x y',
    '',
  ])
  // Only complex formulas can be rewritten, so the real `a` is refused.
  expect([setFormula4Prosca(list, 'z', ['u']), setFormula4Prosca(list, 'a', [])]).toEqual([
    true,
    false,
  ])

  // What a host page gets of a figure that is only computed
  list.calculateNG()
  expect([list.valueOf('S'), list.getFormula('a'), list.getLatexCode(-1)]).toEqual([0.75, '3', '3'])
  expect([
    list.valueOf('s', true),
    list.containsCalc('s', true),
    list.getFormula('A', true),
    list.getLatexFormula('S'),
    list.getSimplifiedLatexFormula('f'),
    list.getForSimp('f'),
  ]).toEqual([0.75, true, '3', '\\dfrac{a}{a+1}', 't^{2}+3t', 't^{2}+3t'])
  expect([list.giveFormula2('a', '1'), list.giveFormula2('a', '1+')]).toEqual([true, false])
  list.decimalDot = false
  // With `decimalDot` off, formulas are still taken and given back with a decimal point and a
  // comma between arguments.
  expect([list.giveFormula2('a', 'max(1.5,2)'), list.getFormula('a')]).toEqual([true, 'max(1.5,2)'])
  expect(list.giveFormula2('a', '1')).toBe(true)
  list.calculateNG()
  // With `a` now 1, S is 1/(1+1) = 0.5.
  expect([list.valueOf('S'), list.getLatexCode(-1)]).toEqual([0.5, '1'])
  // Chance draws again only where that is asked for.
  list.add(create(CCalcul, list, { nomCalcul: 'chance', chaineCalcul: 'rand(0)' }))
  // The middle pass computes without a new draw and has to repeat the first number.
  const [first, same, next] = [true, false, true].map(again => {
    list.calculateNG(again)
    return list.valueOf('chance')
  })
  expect([same === first, next === first]).toEqual([true, false])
})
