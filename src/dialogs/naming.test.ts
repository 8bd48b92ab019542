/*
 * Tries six names on two points and a segment of one small figure and compares the whole table of
 * answers at once.
 */
import { expect, test } from 'vitest'
import { CLongueur } from '../calculation/objects/measures'
import { Recipe } from '../player/figures/Recipe'
import { nameError } from './naming'

test('a name suits what bears it, and nothing else has it', () => {
  const r = new Recipe()
  const [point1, point2] = [r.point(0, 0, { nom: 'A' }), r.point(9, 0, { nom: 'B' })]
  const point = r.point(0, 9, { nom: 'C' })
  const line = r.segment(point1, point)
  r.add(CLongueur, { point1, point2 })
  const names = ['A', 'D', "D'1", '(d)', 'a b', '']
  // Each row is an object and each column a name; in the column of '(d)' the segment passes where
  // both points fail.
  const told = [point1, point, line].map(object =>
    names.map(name => nameError(r.list, object, name)),
  )
  expect(told).toEqual([
    // The length AB is called by it.
    [null, null, null, 'NomInvalide', 'NomInvalide', 'ErrNomInd'],
    ['ExisteMemeNom', null, null, 'NomInvalide', 'NomInvalide', null],
    ['ExisteMemeNom', null, null, null, 'NomInvalide', null],
  ])
})
