/*
 * Checks the automatic names: the beginnings by class, the free names for single objects, and
 * those given to a whole list for good or for a time. `figure` builds the same small list for each
 * of these tests but the first, and `names` reads it in list order, so the expected arrays depend
 * on the order of construction.
 */
import { beforeAll, expect, test } from 'vitest'
import { CAbsMaxRep, COrdonneeOrigineRep } from '../calculation/objects/frameValues'
import { addTexts, setBaseTexts } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CCercleOA } from '../objects/geometry/circles'
import { CDroiteParallele } from '../objects/geometry/derivedLines'
import { CRepere } from '../objects/geometry/frame'
import { CDemiDroiteOA, CDroite, CDroiteAB } from '../objects/geometry/lines'
import { CPt } from '../objects/geometry/points'
import { Recipe } from '../player/figures/Recipe'
import base from '../texts/base/en'
import editor from '../texts/editor/en'
import { answers } from './answers'
import { debutNomAutomatique, genereNomPour, genereNoms, nommePourUnTemps } from './names'

beforeAll(() => {
  setBaseTexts(base)
  addTexts(editor)
})

/**
 * An empty `nom` is kept as it is; only objects without that field fall back to `getNom`.
 */
const names = (objects: readonly CElementBase[]) =>
  objects.map(object => (object as CElementGraphique).nom ?? object.getNom())

test('every class has the automatic names that it should', () => {
  expect(answers(debutNomAutomatique)).toMatchSnapshot()
})

/** Points A and two unnamed ones, lines, circles, a ray, a mark, numbers of a frame. */
function figure(): Recipe {
  const r = new Recipe()
  const [o, i, j] = [r.point(0, 0, { nom: 'B' }), r.point(1, 0), r.point(0, 1)]
  // Differs from the 13 that generated names get, so a size that is not restored would show.
  i.tailleNom = 20
  const a = r.add(CDroiteAB, { a: o, b: i })
  r.add(CDroiteParallele, { a: j, d: a })
  r.add(CDemiDroiteOA, { o, a: j })
  for (const end of [i, j]) r.add(CCercleOA, { o, a: end })
  r.add(CMarqueAngleGeometrique, { a: i, o, b: j })
  const rep = r.add(CRepere, { o, i, j })
  r.add(CAbsMaxRep, { rep })
  r.add(COrdonneeOrigineRep, { rep })
  return r
}

test('a point gets the first free letter, a line a D', () => {
  const r = figure()
  const next = (object: CElementGraphique) => {
    // The name is given at once, so the next object finds it taken: the second line gets D1.
    object.donneNom(genereNomPour(object))
    return object.nom
  }
  const [, i, j] = r.list.col.filter(object => object instanceof CPt)
  const lines = r.list.col.filter(object => object instanceof CDroite)
  expect([i, j, ...lines].map(next)).toEqual(['A', 'C', 'D', 'D1'])
})

test('names for a protocol are the same each time, and leave no trace', () => {
  const r = figure()
  const { list, doc } = r
  const saved = doc.getBase64Code()
  for (const _ of [1, 2]) {
    const end = nommePourUnTemps(list)
    expect(names(list.col)).toEqual([
      'pi',
      'B',
      'A',
      'C',
      '',
      'd1',
      'ray1',
      'circ1',
      'circ2',
      'ma1',
      '',
      'absMax1',
      'ordor1',
    ])
    // The given names are suspended while the figure is written; the next line checks that they
    // come back.
    expect(doc.getBase64Code()).toBe(saved)
    expect(names(list.col)[2]).toBe('A')
    end()
    expect(doc.getBase64Code()).toBe(saved)
  }
  const end = nommePourUnTemps(list)
  const [, , point] = list.col as CElementGraphique[]
  point.donneNom('P')
  end()
  // Taking names back spares fields changed meanwhile: P stays, while the size returns from 13 to
  // 20.
  expect([point.nom, point.tailleNom]).toEqual(['P', 20])
})

test('large figures get their names by number', () => {
  const r = figure()
  // With `i` and `j` more than 100 objects are unnamed, so points are numbered instead of
  // lettered.
  for (let i = 0; i < 101; i++) r.point(i, 9)
  genereNoms(r.list)
  expect(names(r.list.col).slice(1, 8)).toEqual(['B', 'Pt1', 'Pt2', '', 'lin1', 'ray1', 'circ1'])
})
