/*
 * Pins the set logic of kinds, their stored numbers and the texts found through them, working on
 * bare masks, so that no figure object has to be built.
 */
import { expect, test } from 'vitest'
import { calcKindText, objectKindText } from './kindNames'
import {
  CalcNatures as C,
  generalizeCalcNature,
  generalizePointNature,
  NatureMask,
  ObjectNatures as O,
} from './kinds'
import { addTexts } from './texts'

test('an object is of a kind when it shares one; of none only when it has none', () => {
  const rows: [NatureMask, NatureMask, boolean][] = [
    [O.NPointBase, O.NTtPoint, true],
    [O.NTtPoint, O.NPointLie, true],
    [O.NLatex, O.NTtObj, true],
    [O.NLatex, O.NTtPoint, false],
    [O.NAucunObjet, O.NAucunObjet, true],
    [O.NPointBase, O.NAucunObjet, false],
    [O.NAucunObjet, O.NTtObj, false],
  ]
  for (const [kind, mask, expected] of rows) expect(kind.isOfNature(mask)).toBe(expected)
  expect(NatureMask.and(O.NTtPoint, O.NTteDroite).isZero()).toBe(true)
})

test('each kind has its number, each designable one its place among the counters', () => {
  const numbers = [O.NAucunObjet, O.NRepere, O.NTransformation, O.NTtPoint, C.NMatriceDecomp]
  // 30 is the last kind in `low` and 31 the first in `high`, so both sides of the seam are met. A
  // union such as NTtPoint gives its lowest kind, 0.
  expect(numbers.map(mask => mask.indice())).toEqual([-1, 30, 31, 0, 59])
  // Kinds 30 to 33 have no counter, so 34 to 37 close up to places 30 to 33.
  expect(O.conversionNumeroNature.map(O.indiceDeNature)).toEqual([...Array(34).keys()])
})

test('constructions take and name the like of their sources', () => {
  expect([O.NPointLie, O.NBarycentre, O.NCercle].map(generalizePointNature)).toEqual([
    O.NPointLie,
    O.NTtPoint,
    O.NCercle,
  ])
  const values = [C.NCalculReel, C.NCalculComplexe, C.NMatriceAleat, C.NFonction]
  expect(values.map(generalizeCalcNature)).toEqual([
    C.NTteValR,
    C.NTteValC,
    C.NTteMatrice,
    C.NFonction,
  ])
  addTexts({ PointLie: 'linked point', Point: 'point', Fonc3Var: 'function', ValR: 'value' })
  expect([O.NPointLie, O.NBarycentre, O.NImage].map(objectKindText)).toEqual([
    'linked point',
    'point',
    '',
  ])
  // Neither kind has a row of its own; each gets its name from a union that holds it.
  expect([C.NFonction5Var, C.NMesureLongueur].map(calcKindText)).toEqual(['function', 'value'])
})
