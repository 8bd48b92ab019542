/*
 * Checks what building a frame or a curve leaves in a figure. The first two tests put the four
 * builders of './frames' through the same expectations about ranks, order, coordinates, names and
 * unit length. The next three add curves to frames and look at their samples and at the line that
 * carries the generating point, and the last takes a unit length from a construction. Coordinates
 * are read only after the list has been positioned, so a change to a frame needs another pass
 * before it can be checked.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc } from '../calculation/objects/CCalcul'
import { COrdonneeOrigineRep } from '../calculation/objects/frameValues'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { addTexts, setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CPrototype } from '../kernel/figure/CPrototype'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { implemente } from '../objects/constructions'
import { CDroiteDirectionFixe } from '../objects/geometry/derivedLines'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAB } from '../objects/geometry/lines'
import type { CPointLieDroite } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CLatex } from '../objects/texts/CLatex'
import { Recipe } from '../player/figures/Recipe'
import base from '../texts/base/en'
import editor from '../texts/editor/en'
import { courbeSuraInfCrocheta } from './constructions/curves'
import { ajouteCourbe, type CurveOptions } from './curves'
import {
  ajouteLongueurUnite,
  ajouteRepereOblique,
  ajouteRepereObliqueNorme,
  ajouteRepereOrthogonal,
  ajouteRepereOrthonormal,
} from './frames'
import { select } from './queries'

beforeAll(() => {
  setBaseTexts(base)
  addTexts(editor)
})

// The places of j follow from a window of 600 by 400 with the origin at (300, 200). Orthonormal:
// 400 / 20 = 20 up gives 180. Orthogonal: 400 / 15 = 26.667 up gives 173.333. Oblique: 600 / 80 =
// 7.5 across and 400 / 30 = 13.333 up. With equal units at an angle of π/3 and a radius of 30, it
// is 15 across and 25.981 up.
test.each([
  ['orthonormal', ajouteRepereOrthonormal, [300, 180], 3],
  ['orthogonal', ajouteRepereOrthogonal, [300, 173.333], 2],
  ['oblique', ajouteRepereOblique, [307.5, 186.667], 2],
  ['obliquenorme', ajouteRepereObliqueNorme, [315, 174.019], 2],
] as const)('callers find the points of a frame by their rank: %s', (_, frame, [x, y], rank) => {
  const r = new Recipe()
  r.doc.dimf = new WindowSize(600, 400)
  const rep = frame(r, { vecteurs: ['i', 'j'], gradue: true })
  r.list.positionne(false, r.doc.dimf)
  const points = select(r.list, { kind: ObjectNatures.NTtPoint })
  // The orthonormal frame has j at rank 3 because the other intersection of its line and circle, a
  // hidden point, is added before it.
  expect([points[0], points[1], points[rank]]).toEqual([rep.o, rep.i, rep.j])
  expect(select(r.list, { kind: ObjectNatures.NPointLie })[0]).toBe(rep.i)
  // Where their names would stand there are numbers.
  expect([rep.o, rep.i, rep.j].map(({ nomMasque }) => nomMasque)).toEqual([false, true, true])
  expect(select(r.list, { calculation: CalcNatures.NRepere })).toEqual([rep])
  expect([rep.j.x, rep.j.y].map(n => Math.round(n * 1000) / 1000)).toEqual([x, y])
  // The unit of x is 1 by default and i is level with the origin, so the difference in x is the
  // whole unit length.
  expect(r.list.pointeurLongueurUnite?.rendLongueur()).toBeCloseTo(rep.i.x - rep.o.x)
  // These nine come from the end that the four builders share, so they are the same whatever axes
  // were built before. Each named vector adds a CVecteur and a CLatex.
  expect(r.list.col.map(({ className }) => className).slice(-9)).toEqual([
    ...['CRepere', 'CUnitexRep', 'CHomothetie', 'CPointImage', 'CLongueur'],
    ...['CVecteur', 'CLatex', 'CVecteur', 'CLatex'],
  ])
  expect(r.list.col.every(({ existe }) => existe)).toBe(true)
})

test.each([
  ['orthonormal', ajouteRepereOrthonormal],
  ['orthogonal', ajouteRepereOrthogonal],
  ['oblique', ajouteRepereOblique],
  ['obliquenorme', ajouteRepereObliqueNorme],
])('a frame counts, has names and a grid as it was asked for: %s', (_, frame) => {
  const r = new Recipe()
  r.doc.dimf = new WindowSize(600, 400)
  const origin = { abscisseOrigine: r.value('2'), ordonneeOrigine: r.value('3') }
  const units = { uniteX: r.value('4'), uniteY: r.value('5') }
  const grid = { quadrillageVertical: true, quadrillageHorizontal: false, pointilles: false }
  const names = { points: ['P', 'Q', 'R'], vecteurs: ['u', 'v'] } as const
  const rep = frame(r, { ...origin, ...units, ...grid, ...names })
  r.list.positionne(false, r.doc.dimf)
  const told = [rep.o, rep.i, rep.j].map(point => {
    const { x, y } = rep.coordonnees(point.x, point.y)
    return `${point.nom}(${Math.round(x)}; ${Math.round(y)})${point.nomMasque ? ' unseen' : ''}`
  })
  // The origin counts as (2, 3) and the units as 4 and 5, so i is at (2 + 4, 3) and j at (2, 3 +
  // 5). No name is unseen, as `gradue` was not asked for.
  expect(told).toEqual(['P(2; 3)', 'Q(6; 3)', 'R(2; 8)'])
  // The distance from o to i counts for 4 here, so the unit length is a quarter of it: the builder
  // shrinks i towards o by 1/unit.
  expect(r.list.pointeurLongueurUnite?.rendLongueur()).toBeCloseTo((rep.i.x - rep.o.x) / 4)
  expect(rep).toMatchObject(grid)
  // Dots as pale as lines could hardly be seen.
  const dotted = frame(new Recipe(), { pointilles: true })
  // Dots take the darker colour only when neither grid is drawn. `rep` has a vertical grid, so it
  // has the colour of lines.
  expect(dotted.couleur.red).toBeLessThan(rep.couleur.red)
  const vectors = r.list.col.filter(object => object instanceof CLatex)
  expect(vectors.map(({ chaineCommentaire, pointLie }) => [chaineCommentaire, pointLie])).toEqual([
    ['\\vec{u}', rep.i],
    ['\\vec{v}', rep.j],
  ])
})

/**
 * Made anew for each figure, because the style is taken from that figure's list. The ends `a` and
 * `b` are left out, and a test adds them where it needs them.
 */
const options = (r: Recipe): CurveOptions => ({
  noms: ['M', 'x1', 'y1'],
  nombreDePoints: 50,
  tailleNom: 16,
  gestionDiscontinuite: true,
  pointLieMasque: true,
  pointATracerMasque: true,
  couleur: RgbaColor.blue,
  style: StrokeStyle.stfc(r.list),
})

test('a curve runs over its interval, and shares the axis and its points with others', () => {
  const r = new Recipe()
  r.doc.dimf = new WindowSize(600, 400)
  const rep = ajouteRepereOrthonormal(r)
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^2/4' })
  r.list.positionne(false, r.doc.dimf)
  // Gives the least and the greatest sample in units of the frame, then how many objects the curve
  // has added. An end left out stays undefined.
  const ends = (a?: number, b?: number) => {
    const [from, to] = [a, b].map(end => (end === undefined ? end : r.value(`${end}`)))
    // Counted after the end values are made, so they cannot add to the difference.
    const before = r.list.longueur()
    const curve = ajouteCourbe(r, rep, f, { ...options(r), a: from, b: to })
    const { absPoints, infoLignes } = curve
    // Each entry describes a run of samples in `absPoints` by its first index and its length;
    // slots outside the runs are not read.
    const samples = infoLignes.flatMap(({ indicePremierPoint: first, nombrePoints }) => [
      ...absPoints.slice(first, first + nombrePoints),
    ])
    // One unit is 20 pixels, the origin is in the middle.
    const units = [samples[0], samples.at(-1) as number].map(x => Math.round((x - 300) / 20))
    // Sorted, so that it does not matter in which direction the curve was sampled.
    return [...units.sort((one, other) => one - other), r.list.longueur() - before]
  }
  // The window reaches 300 / 20 = 15 units to each side, which is where a missing end falls. A
  // curve with one end or both adds 8 objects, one without adds 5.
  expect([ends(), ends(-2, 3), ends(-2), ends(undefined, 3)]).toEqual([
    [-15, 15, 5],
    [-2, 3, 8],
    [-2, 15, 8],
    [-15, 3, 8],
  ])
  // From 20 to 30 units is from pixel 700 to 900, beyond the width of 600.
  const far = ajouteCourbe(r, rep, f, { ...options(r), a: r.value('20'), b: r.value('30') })
  expect(far.dansFen(r.doc.dimf)).toBe(false)
})

test('the first curve of a frame without an axis brings it, whatever other lines there are', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(320, 200), r.point(300, 180)]
  const rep = r.add(CRepere, { o, i, j })
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^2/4' })
  // This line passes through the origin but not through i, so a curve must not take it for the
  // axis.
  r.add(CDroiteAB, { a: o, b: j })
  r.list.positionne(false, r.doc.dimf)
  // The two curves hide opposite points, which shows that each flag reaches its own point and not
  // the other.
  const carriers = [false, true].map(pointLieMasque => {
    const chosen = { ...options(r), pointLieMasque, pointATracerMasque: !pointLieMasque }
    const { pointLieGenerateur, pointATracer } = ajouteCourbe(r, rep, f, chosen)
    expect(chosen).toMatchObject({
      pointLieMasque: pointLieGenerateur.masque,
      pointATracerMasque: pointATracer.masque,
    })
    return (pointLieGenerateur as CPointLieDroite).droiteLiee
  })
  // The first curve had to add the line through o and i; the second must use that very object and
  // not an equal one.
  expect(carriers[0]).toMatchObject({ a: o, b: i })
  expect(carriers[1]).toBe(carriers[0])
})

test('curves come in a slanting frame about other numbers, and what carries them stays on its axis', () => {
  const r = new Recipe()
  r.doc.dimf = new WindowSize(600, 400)
  const origin = { abscisseOrigine: r.value('20'), ordonneeOrigine: r.value('100') }
  const rep = ajouteRepereOblique(r, origin)
  // A second frame on the same points with its axes exchanged, and the ordinate of its origin as a
  // value. The curves are still expected to go by `rep`.
  r.add(COrdonneeOrigineRep, { rep: r.add(CRepere, { o: rep.o, i: rep.j, j: rep.i }) })
  // The lowest point is at (20, 100), just where the frame counts its origin, so the curve shows
  // in the window only if both offsets are taken into account.
  const calcul = r.formula('100+(x-20)^2/4', ['x'])
  const f = r.add(CFonc, { nomCalcul: 'f', nomsVariables: 'x', calcul })
  const [start, size] = ['18', '6'].map(number => r.calculation('', number))
  r.list.positionneFull(false, r.doc.dimf)
  const [a, b] = ['18', '23'].map(end => r.value(end))
  const open = courbeSuraInfCrocheta
  const applied = implemente(r.list, open.prototype(r.list), [rep, f, start, size], 16)
  const curves = [
    ...[{ a, b }, { a }, { b }].map(ends => ajouteCourbe(r, rep, f, { ...options(r), ...ends })),
    open.resultsOf(applied).curve,
  ]
  r.list.positionneFull(false, r.doc.dimf)
  expect(curves.map(curve => curve.dansFen(r.doc.dimf))).toEqual(curves.map(() => true))
  // This changes what the axis counts, not where it lies. A generating point held at the fixed
  // ordinate 100 would now leave the axis, so each must still be level with o.
  rep.ordonneeOrigine = r.value('40')
  r.list.positionneFull(false, r.doc.dimf)
  for (const { pointLieGenerateur } of curves) expect(pointLieGenerateur.y).toBeCloseTo(rep.o.y)
})

test('a figure gets its unit length from a construction', () => {
  const source = new Recipe()
  const o = source.point(40, 30, { nom: 'O' })
  const axis = source.add(CDroiteDirectionFixe, { a: o, longueurVecteur: 40 })
  const i = source.onLine(axis, 1, { nom: 'I' })
  source.segment(o, i)
  source.unit(o, i)
  const objects = new CListeObjets()
  for (const object of source.list.col.slice(1)) objects.add(object)
  const r = new Recipe()
  ajouteLongueurUnite(r.list, CPrototype.fromFigure(source.list, 0, 0, objects, objects))
  expect(r.list.pointeurLongueurUnite).toBe(r.list.col.at(-1))
  // Ranks 2 to 4 are O, the line and I. The points are set to 14, while the line keeps the 16 with
  // which the construction was applied.
  expect((r.list.col as CPt[]).slice(2, 5).map(({ tailleNom }) => tailleNom)).toEqual([14, 16, 14])
})
