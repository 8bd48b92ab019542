/*
 * Checks how complex formulas are sorted when some names stand for vectors. A small figure is
 * filled with calculations and functions, each text is parsed against it, and the tree's two
 * answers put it into one of three groups. At the end a formula with squares of vectors is
 * computed.
 */
import { expect, test } from 'vitest'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { ComplexCalcParser } from '../language/CalcParser'
import { CCalculComplexe, CFoncComplexe, CFoncComplexeNVar } from '../objects/CCalcul'
import { ComplexNumber } from './ComplexNumber'

test('pages learn which formulas mean something where names are vectors, and which are one', () => {
  setBaseTexts(fr)
  const list = new CListeObjets('vectors')
  const add = (object: CCalculComplexe | CFoncComplexe | CFoncComplexeNVar) => {
    list.add(object)
    object.positionne(false)
  }
  for (const [nomCalcul, chaineCalcul] of Object.entries({
    u: '3+4*i',
    v: '1-i',
    vect0: '0',
    k: 'i',
  }))
    add(create(CCalculComplexe, list, { nomCalcul, chaineCalcul }))
  add(create(CFoncComplexe, list, { nomCalcul: 'f', chaineCalcul: '2*x' }))
  // Both have the same formula, so only the name can make a difference between them.
  for (const nomCalcul of ['prosca', 'g'])
    add(create(CFoncComplexeNVar, list, { nomCalcul, chaineCalcul: 're(x*conj(y))' }))
  const parse = (text: string) => ComplexCalcParser.parse(text, list)

  const answers = { vectors: '', others: '', nonsense: '' }
  const texts = [
    ...['u+v', 'u-2*v', '-u', 'k*u', '2/3*(u-v)', 'u+vect0', 'u=2*v', 'u+1', 'u*2', 'u*v', 'u/2'],
    ...['u^2', 'u^3', '2^u', 'k^2+1', 'k*2', 'k/2', 'f(u)', 'f(k)', 'prosca(u,v-u)', 'prosca(u,2)'],
    ...['2/u', '-(u+1)', 'k-u^2', 'u-v^2', 'k*(u*v)', '(u+1)*k', 'g(k,2)'],
  ]
  for (const text of texts) {
    const tree = parse(text)
    const isVector = tree.isCalcVect(['u', 'v'])
    // Whether a formula means something is asked first; being a vector counts only after that.
    const kind = !tree.isCalcOK4Vect(['u', 'v']) ? 'nonsense' : isVector ? 'vectors' : 'others'
    answers[kind] += ` ${text}`
  }
  expect(answers).toEqual({
    vectors: ' u+v u-2*v -u k*u 2/3*(u-v) u+vect0 u=2*v',
    others: ' u^2 k^2+1 k*2 k/2 f(k) prosca(u,v-u) k-u^2 g(k,2)',
    nonsense: ' u+1 u*2 u*v u/2 u^3 2^u f(u) prosca(u,2) 2/u -(u+1) u-v^2 k*(u*v) (u+1)*k',
  })

  // Squares of vectors are scalar products here: u^2 is 9+16=25 and v^2 is 2, while k^2 stays the
  // complex square -1, so -25-1-4=-30.
  const z = new ComplexNumber()
  parse('-u^2+k^2-2*v^2').getCalc4Prosca(['u', 'v']).resultatComplexe(false, z)
  expect(`${z}`).toBe('-30')
})
