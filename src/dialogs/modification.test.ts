/*
 * These tests check which objects can be changed through a form, and which form they get. Most
 * build a small figure with Recipe, apply a construction with implemente, then ask isModifiable or
 * modification about the results. The others check how sourcesForm and firstFrame choose among the
 * objects already in the list.
 */
import { expect, test, vi } from 'vitest'
import { CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { answers } from '../editing/answers'
import { axisEnds } from '../editing/constructions/axes'
import { courbeSuraInfCrocheta } from '../editing/constructions/curves'
import { coord } from '../editing/constructions/equations'
import { construit } from '../editing/userConstructions'
import { recordOf } from '../kernel/model/record'
import { implemente } from '../objects/constructions'
import { CRepere } from '../objects/geometry/frame'
import { Recipe } from '../player/figures/Recipe'
import { firstFrame } from './geometryForms'
import { isModifiable, modification } from './modification'
import { sourcesForm } from './sourcesForm'

// The typesetter works in pages only.
vi.mock('../kernel/base/typesetter')

test('whatever has a value of its own has a form that changes it', () => {
  const forms = answers(modification, object => recordOf(object).values.length > 0)
  // A kind listed under default has values but no entry in modification. An entry that answers
  // null on purpose, as for CCalcConst, is still an entry.
  expect(forms.default ?? []).toEqual([])
})

test('a graph with marked ends can get more points, but its ends stay what they are', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  const rep = r.add(CRepere, { o, i, j })
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' })
  const numbers = ['0', '6'].map((value, k) => r.calculation(`n${k}`, value))
  // The order matters: frame, function, then the bounds 0 and 6.
  const sources = [rep, f, ...numbers]
  const made = implemente(r.list, courbeSuraInfCrocheta.prototype(r.list), sources, 16)
  const { curve, end } = courbeSuraInfCrocheta.resultsOf(made)
  expect([curve, end].map(isModifiable)).toEqual([true, false])
})

test('a variable that a construction gives has bounds of its own', () => {
  const r = new Recipe()
  const v = r.add(CVariableBornee, { nomCalcul: 'v' })
  const proto = construit(r.list, [v], [v, r.calculation('d', '2*v')])
  implemente(r.list, proto, [], 16)
  // The user's own v and d are in the same list, so the estElementFinal filter keeps just what
  // applying the construction made.
  const made = r.list.col.filter(({ estElementFinal }) => estElementFinal)
  expect(made.map(each => [each.className, isModifiable(each)])).toEqual([
    ['CVariableBornee', true],
    ['CCalcul', false],
  ])
})

test('a construction asks which function it is for, if there are two', () => {
  const r = new Recipe()
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' })
  const proto = construit(r.list, [f], [r.calculation('d', 'f(2)')])
  expect(sourcesForm(proto, r.list).isOpen).toBe(false)
  r.add(CFonc, { nomCalcul: 'g', chaineCalcul: 'x' })
  // The prototype is unchanged; with g added, two functions fit its single source, so the form has
  // something to ask.
  expect(sourcesForm(proto, r.list).isOpen).toBe(true)
})

test('new objects refer to a frame that is seen, if there is one', () => {
  const r = new Recipe()
  const [o, i, j] = [...'OIJ'].map((nom, k) => r.point(300 + 40 * k, 200 + (k % 2), { nom }))
  const frames = [true, false].map(masque => r.add(CRepere, { o, i, j, masque, existe: true }))
  const first = () => frames.indexOf(firstFrame({ list: r.list, object: null }))
  expect(first()).toBe(1)
  frames[1].masque = true
  // With both frames hidden the choice falls back to the first in the list, index 0, rather than
  // to none.
  expect(first()).toBe(0)
})

test('a text of a construction keeps its words where they show values of it, not those of the user', () => {
  const r = new Recipe()
  r.calculation('a', '2')
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  const rep = r.add(CRepere, { o, i, j })
  const named = implemente(r.list, axisEnds.x.label.prototype(r.list), [rep], 16)
  const { label } = axisEnds.x.label.resultsOf(named)
  // The value a belongs to the user, so showing it does not count as showing a value of the
  // construction.
  label.chaineCommentaire = 'time in #Val(a) s'
  label.metAJour()
  const { text } = coord.resultsOf(implemente(r.list, coord.prototype(r.list), [rep, i], 16))
  const haveWords = [label, text].map(
    each => 'chaineCommentaire' in (modification(each)?.fields ?? {}),
  )
  expect(haveWords).toEqual([true, false])
})
