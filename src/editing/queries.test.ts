/*
 * Vitest checks for what the editor asks of a figure before it acts: what an object rests on, what
 * can be offered, what exists already and what a deletion takes along. Most tests build a small
 * figure with a Recipe, change it step by step and repeat the same question. The others run over
 * ready-made figures or a list of sample objects, and keep the answers per class as snapshots. The
 * order of statements inside a test matters, because later expectations count on objects that were
 * added, hidden or removed before. The base texts are set once, before the first test body runs.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc } from '../calculation/objects/CCalcul'
import { CDerivee } from '../calculation/objects/derivatives'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { setBaseTexts } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { implemente } from '../objects/constructions'
import { CPointImage } from '../objects/display/images'
import { CRotation } from '../objects/display/transformations'
import { everything } from '../objects/everything'
import { CCercleOA } from '../objects/geometry/circles'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteCercle, CPointLieBipoint } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointAncetrePointsMobiles, CPointBase } from '../objects/geometry/points'
import { CMacro } from '../objects/macros/CMacro'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { basicFigures } from '../player/figures/basic'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import base from '../texts/base/en'
import { answers } from './answers'
import { antecedentDirect, antecedentsOf } from './antecedents'
import { coord } from './constructions/equations'
import {
  existePtAbs,
  fonctionsSansDerivee,
  pointeurMesLong,
  pointeurValeurReelleOuComplexe,
  select,
} from './queries'
import { detruitDependants, eltASupprimer, emportes, lostWith } from './remove'
import * as roles from './roles'

beforeAll(() => setBaseTexts(base))

test('what an object depends on is what it is built on, step by step', () => {
  const recipes = [...Object.values(basicFigures), () => frameFigures.free('degree', {})]
  for (const recipe of recipes) {
    const { col } = recipe().list
    const behind = new Map<CElementBase, Set<CElementBase>>()
    for (const object of col) {
      // One pass in list order is enough as long as an object stands behind what it is built on:
      // the sets of its direct antecedents are then complete. An antecedent met too early would
      // add only itself.
      const all = antecedentsOf(object).flatMap(one => [one, ...(behind.get(one) ?? [])])
      behind.set(object, new Set(all))
      // Both sides filter the same list, so order and duplicates cannot matter. The object itself
      // is left out on the left only; finding it among its own antecedents would fail.
      expect(col.filter(one => one !== object && object.depDe(one))).toEqual(
        col.filter(one => all.includes(one)),
      )
    }
  }
})

test('each class plays the parts that it can', () => {
  const isDrawn = (object: CElementBase) => object.estDeNature(ObjectNatures.NTtObj)
  const isMacro = (object: CElementBase) => object instanceof CMacro
  // A class whose answer changes fails here until the stored snapshot is updated on purpose.
  expect(answers(antecedentDirect, isDrawn)).toMatchSnapshot()
  expect(answers(roles.peutEtreMacroFinBoucle, isMacro)).toMatchSnapshot()
  expect(answers(roles.utilisablePourDemarrage, isMacro)).toMatchSnapshot()
  expect(answers(roles.ajoutOuRetraitObjetsPossible, isMacro)).toMatchSnapshot()
  const isSurface = (object: CElementBase) => object.estDeNature(ObjectNatures.NSurface)
  expect(answers(roles.peutGenererLieuObjet, isSurface)).toMatchSnapshot()
})

test('the pointer can take every point that moves, and every text', () => {
  const { NPointMobile, NAffLieAPoint } = ObjectNatures
  // An object is kept when its class and its nature disagree, in either direction, for points or
  // for texts.
  const others = everything().listePr.col.filter(object => {
    const moves = object instanceof CPointBase || object instanceof CPointAncetrePointsMobiles
    const isText = object instanceof CAffLiePt
    return (
      moves !== object.estDeNature(NPointMobile) || isText !== object.estDeNature(NAffLieAPoint)
    )
  })
  // What moving points have in common is none itself.
  expect(others.map(({ className }) => className)).toEqual(['CPointAncetrePointsMobiles'])
})

test('tools and forms are offered what can be used now', () => {
  const r = new Recipe()
  const { list } = r
  const points = [r.point(0, 0), r.point(1, 1), r.point(2, 2)]
  const shown = () => select(list, { kind: ObjectNatures.NPointBase, shown: true })
  expect(shown()).toEqual(points)
  // The flag is set on the point, not through the list. select reads such flags at each call,
  // outside its cache by kind, so the next answer must already differ.
  points[0].masque = true
  expect(shown()).toEqual(points.slice(1))
  points[1].fixed = true
  const pinned = select(list, { kind: ObjectNatures.NPointBase, pinned: true })
  expect(pinned).toEqual([points[1]])
  // Now the cached lookup itself has to be renewed: the second and third points and this new one
  // make three. Being pinned does not hide the second.
  list.add(new CPointBase(list))
  expect(shown()).toHaveLength(3)
  // upTo is an inclusive index in the list, not a number of matches. The hidden first point counts
  // again, since shown is left open.
  expect(select(list, { kind: ObjectNatures.NPointBase, upTo: 2 })).toEqual(points.slice(0, 2))

  const [f, g] = ['f', 'g'].map(nomCalcul => r.add(CFonc, { nomCalcul, chaineCalcul: 'x+1' }))
  const derivative = r.add(CDerivee, { nomCalcul: "f'", fonctionAssociee: f })
  // f drops out because it has a derivative, which is itself a function that can be derived.
  // Passing f as the current choice below brings it back, in list order.
  expect(fonctionsSansDerivee(list)).toEqual([g, derivative])
  expect(fonctionsSansDerivee(list, -1, f)).toEqual([f, g, derivative])
  const k = r.calculation('k', '1')
  const find = (name: string, upTo?: number) => pointeurValeurReelleOuComplexe(list, name, upTo)
  // k stands behind position 3, so the second search finds no value but reports it as later.
  // Without a position the whole list is searched, and nothing can be later.
  expect([find('k'), find('k', 3), find('l', 3)]).toEqual([
    { value: k, later: false },
    { value: null, later: true },
    { value: null, later: false },
  ])
  // The search by name above does not ask whether a value exists, so it finds k even though no
  // real value counts as existing here.
  expect(select(list, { calculation: CalcNatures.NTteValR, existing: true })).toHaveLength(0)
})

test('what is there already is found again: a length in either order, a point at its coordinates', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  r.unit(o, i)
  const { pointeurLongueurUnite: unit } = r.list
  const pairs = [
    [o, i],
    [i, o],
    [o, j],
    [i, i],
  ]
  // j is as far from o as i is, 40 pixels, yet gives null: the end points are compared, not the
  // lengths.
  expect(pairs.map(([a, b]) => pointeurMesLong(r.list, a, b))).toEqual([unit, unit, null, null])
  const rep = r.add(CRepere, { o, i, j })
  // A decoy in a frame with swapped axes, ahead of the real points in the list. Its 2 and 3 lie
  // where the first frame has 3 and 2, so the null expected for that place shows that the frame
  // counts, not the position.
  r.at(r.add(CRepere, { o, i: j, j: i }), '2', '3')
  const points = [r.at(rep, '2', '3'), r.at(rep, '2', '0')]
  const places = [
    ['2', '3'],
    ['2', '0'],
    ['3', '2'],
  ]
  const found = places.map(([x, y]) => existePtAbs(rep, r.value(x), r.value(y)))
  expect(found).toEqual([...points, null])
})

test('with its last image goes the transformation, with an intersection the other point', () => {
  const r = new Recipe()
  const [centre, a, b] = [r.point(0, 0), r.point(1, 0), r.point(2, 0)]
  const transformation = r.add(CRotation, { centre, angle: r.angle('90') })
  const [one, other] = [a, b].map(antecedent => r.add(CPointImage, { antecedent, transformation }))
  // The other image does not depend on this one and still needs the rotation, so only the image
  // itself is proposed.
  expect(eltASupprimer(one)).toBe(one)
  // Removal runs towards dependants only: the rotation stays in the list, now with a single image.
  detruitDependants(r.list, other)
  expect(eltASupprimer(one)).toBe(transformation)

  const [d, c] = [r.add(CDroiteAB, { a, b }), r.add(CCercleOA, { o: centre, a })]
  const ptBipoint = r.add(CIntDroiteCercle, { d, c })
  const pair = [1, 2].map(indiceDansBipoint =>
    r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint }),
  )
  // Pointing at one intersection point leads to the pair's common object, and removing that takes
  // both points. The line and the circle stay, as they are not built on it.
  expect(emportes(r.list, eltASupprimer(pair[0]))).toEqual([ptBipoint, ...pair])
})

test('with the coordinates of a point goes nothing else that users know of', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  const rep = r.add(CRepere, { o, i, j })
  const { text } = coord.resultsOf(implemente(r.list, coord.prototype(r.list), [rep, i], 16))
  // Steps and the header of the applied construction may go too, but lostWith filters them out of
  // its answer.
  expect(lostWith(r.list, text)).toEqual([text])
})
