/*
 * Checks how `operation` picks an answer on two points and their midpoint, then what the pointer
 * calls the objects it can designate. Texts are shared state: the French ones are loaded once, and
 * the second test adds the English editor texts.
 */
import { beforeAll, expect, test } from 'vitest'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { addTexts, getText, setBaseTexts } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CPointBase, CPt } from '../objects/geometry/points'
import fr from '../texts/base/fr'
import english from '../texts/editor/en'
import editorTexts from '../texts/editor/fr'
import { calledBy } from './answers'
import { chaineDesignation } from './designation'
import { operation } from './operation'
import { say, T } from './sentence'

beforeAll(() => {
  setBaseTexts(fr)
  addTexts(editorTexts)
})

test('the nearest class answers, and can ask the one above; sentences name objects', () => {
  const list = new CListeObjets()
  const [point1, point2] = ['A', ''].map(nom => create(CPointBase, list, { nom }))
  const middle = create(CMilieu, list, { point1, point2, nom: 'I' })
  const tell = operation<[string], string>((_, word) => `nothing ${word}`)
  // Asked before there is a rule, so the default answers and that result is remembered for
  // CMilieu; `for` has to drop it, or the last check would get the default again.
  expect(tell(middle, 'yet')).toBe('nothing yet')
  tell.for(CPt, (o, word) => say`${o} ${word}`)
  tell.for(
    CMilieu,
    (o, word) => say`${tell.above(CMilieu, o, word)} : ${T.et} [${o.point1}${o.point2}]`,
  )
  // CPointBase has no row and answers through CPt; the nameless second point is written as "?".
  expect([tell(point1, 'free'), tell(middle, 'half')]).toEqual(['A free', 'I half : et [A?]'])
})

test('the pointer calls whatever it can designate by what that is', () => {
  const designable = NatureMask.or(...ObjectNatures.conversionNumeroNature)
  addTexts(english)
  const words = (object: CElementBase) => getText(chaineDesignation(object))
  expect(calledBy(words, object => object.estDeNature(designable))).toMatchSnapshot()
})
