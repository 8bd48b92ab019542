/*
 * Checks that brackets in LaTeX are paired by position with escaped ones left out, and that the
 * code written for a value names just what differs from its defaults.
 */
import { expect, test } from 'vitest'
import { Recipe } from '../player/figures/Recipe'
import { brackets } from './latexArea'
import { valueCodes } from './valueCodes'

// Partners are listed by the position of their bracket: in a{b(c)} those at 1, 3, 5 and 6 give 6,
// 5, 3, 1. Null stands for a bracket without a partner, while an escaped one has no entry.
test.each([
  ['a{b(c)}', [6, 5, 3, 1]],
  ['{{}}{(())}', [3, 2, 1, 0, 9, 8, 7, 6, 5, 4]],
  ['\\{ {', [null]],
  ['\\\\{ }', [4, 2]],
  ['\\left( } \\right)', [15, null, 5]],
])('brackets of %s find their partners, but for escaped ones', (latex, partners) => {
  const found = [...brackets(latex)].sort(([a], [b]) => a - b)
  expect(found.map(([, partner]) => partner)).toEqual(partners)
})

const value = new Recipe().calculation('a', '1')
const [[textValue, textFormula], [latexValue, latexFormula]] = [false, true].map(valueCodes)

// Two digits go unsaid in a text code, but three are written out.
test.each([
  [textValue, { digits: 2 }, '#Val(a)'],
  [textValue, { digits: 3, plus: true }, '#Val(a,3,+)'],
  [textValue, { digits: 2, plus: true }, '#Val(a,+)'],
  [latexValue, { digits: 0 }, '\\Val{a,0}'],
  [latexValue, { fraction: true, plus: true }, '\\ValFrac{a,+}'],
  [textFormula, {}, '#For(a)'],
  [latexFormula, { way: 'ForSimp', fraction: true }, '\\ForSimpFrac{a}'],
  [latexFormula, { way: 'For' }, '\\For{a}'],
])('a code for a value says no more than it must', ({ codeOf }, chosen, code) => {
  expect(codeOf({ value, ...chosen })).toBe(code)
})
