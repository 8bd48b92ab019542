/*
 * Checks when two geometric objects count as the same, either by lying at one place or by having
 * equal names and lengths. The largest test builds pairs of objects on three shared points, each
 * with its expected verdict, then moves the points and judges the pairs again, so a verdict has to
 * hold for the construction and not just for one drawing. The smaller tests fix coordinates by
 * hand, close to the tolerance or with equal sides, to show where a verdict tips. Comparisons read
 * computed coordinates, so each figure is positioned after its points are set and before anything
 * is judged.
 */
import { beforeAll, expect, test } from 'vitest'
import { ObjectNatures } from '../kernel/base/kinds'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CLieuDePoints } from '../objects/display/loci'
import { CSurfaceDeuxLieux, CSurfaceLieu } from '../objects/display/locusSurfaces'
import {
  CDemiPlan,
  CSurfaceArc,
  CSurfaceDisque,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from '../objects/display/surfaces'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../objects/geometry/arcs'
import { CCercleOA, CCercleOAB } from '../objects/geometry/circles'
import { CDroitePerpendiculaire, CMediatrice } from '../objects/geometry/derivedLines'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDemiDroiteOA, type CDroite, CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, type CPolygone } from '../objects/geometry/polygons'
import { CVecteur } from '../objects/geometry/segments'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import { answers } from './answers'
import { coincideAvec, coincidence, isIsomTo, premierPointNommeProcheDe } from './coincidence'

beforeAll(() => setBaseTexts(fr))

const dimf = new WindowSize(800, 600)

test('each class coincides in its own way, or never', () => {
  const isDrawn = (object: CElementBase) => object.estDeNature(ObjectNatures.NTtObj)
  expect(answers(coincidence, isDrawn)).toMatchSnapshot()
})

/** What a pupil builds beside what is expected, and whether it is right. */
function attempts(r: Recipe, [a, b, c]: readonly CPt[]) {
  const pair = { point1: a, point2: b }
  const middle = r.add(CMilieu, pair)
  const line = r.add(CDroiteAB, { a, b })
  // Two rays need the same start and the same direction: through b or through the middle it is one
  // ray from a, while the rays from the middle to b and to a differ though they share a line.
  const ray = (o: CPt, to: CPt) => r.add(CDemiDroiteOA, { o, a: to })
  const segment = r.segment(a, b)
  const vector = (point1: CPt, point2: CPt) => r.add(CVecteur, { point1, point2 })
  const circle = r.add(CCercleOA, { o: a, a: b })
  const ends = { o: a, a: b, pointFinArc: c }
  // Both arcs have the same centre and ends, so only the way round tells them apart.
  const arc = r.add(CArcDeCercle, ends)
  const large = r.add(CGrandArcDeCercle, ends)
  // Turning b about a keeps its distance, so this point stays on the circle wherever the corners
  // go and can end an arc that starts at b.
  const onCircle = r.turned(b, a, '40')
  // One arc run through from either end: direct from b, indirect from the turned point. They
  // coincide because arcs are compared in both orders.
  const [there, back] = [
    r.add(CArcDeCercleDirect, { ...ends, pointFinArc: onCircle }),
    r.add(CArcDeCercleIndirect, { o: a, a: onCircle, pointFinArc: b }),
  ]
  const shortArc = (from: CPt, pointFinArc: CPt) =>
    r.add(CArcDeCercle, { o: a, a: from, pointFinArc })
  const broken = (...colPoints: CPt[]) => r.add(CLigneBrisee, { colPoints })
  const triangle = r.polygon(a, b, c)
  // Surfaces of one class are compared through the objects they are built on, so two discs match
  // when their circles do. An arc's segment and its sector differ by class even on the same arc.
  const disc = (bord: CCercleOA | CCercleOAB) => r.add(CSurfaceDisque, { bord })
  const filled = (bord: CPolygone) => r.add(CSurfacePolygone, { bord })
  const segmentOf = (bord: CArcDeCercle) => r.add(CSurfaceArc, { bord })
  const sectorOf = (bord: CArcDeCercle) => r.add(CSurfaceSecteurCirculaire, { bord })
  const half = (bord: CDroite, pointDemiPlan: CPt) => r.add(CDemiPlan, { bord, pointDemiPlan })
  const bisector = r.add(CMediatrice, pair)
  // The radius is given by the pair a, b instead of by a point on the circle, which yields the
  // same circle by another construction.
  const sameCircle = r.add(CCercleOAB, { o: a, a: b, b: a })
  const traced = r.add(CPointLieCercle, { cercleLie: circle })
  const locus = (pointATracer: CPt) =>
    r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: traced })
  // The first locus runs along the circle itself, the second along one of half the radius. Even
  // the first is no match for the circle object, since a locus is compared with lines and other
  // loci only.
  const [one, two] = [locus(traced), locus(r.add(CMilieu, { point1: a, point2: traced }))]
  const inside = (bord: CLieuDePoints) => r.add(CSurfaceLieu, { bord })
  const between = (bord: CLieuDePoints, deuxiemeLieu: CLieuDePoints) =>
    r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu })
  // Each row holds a name, the expected object, the pupil's answer and the verdict. The order
  // matters: a vector answers for a segment, because its rule falls back on that of segments, but
  // a segment does not answer for a vector.
  const rows: readonly (readonly [string, CElementBase, CElementBase, boolean])[] = [
    ['middle', middle, r.add(CIntDroiteDroite, { droite1: bisector, droite2: line }), true],
    ['bisector', bisector, r.add(CDroitePerpendiculaire, { a: middle, d: line }), true],
    ['line, segment', line, segment, false],
    ['ray', ray(a, b), ray(a, middle), true],
    ['opposite ray', ray(middle, b), ray(middle, a), false],
    ['segment', segment, r.segment(b, a), true],
    ['vector', vector(a, b), vector(a, b), true],
    ['opposite vector', vector(a, b), vector(b, a), false],
    ['vector for a segment', segment, vector(b, a), true],
    ['segment for a vector', vector(a, b), segment, false],
    ['circle', circle, sameCircle, true],
    ['arc for a circle', circle, arc, false],
    ['circle for an arc', arc, circle, false],
    ['arc', there, back, true],
    ['arc from its other end', shortArc(b, onCircle), shortArc(onCircle, b), true],
    ['the other arc', arc, large, false],
    ['triangle', triangle, r.polygon(c, b, a), true],
    ['other triangle', triangle, r.polygon(a, b, middle), false],
    ['broken line', broken(a, middle, b, c), broken(c, b, a), true],
    ['part of a broken line', broken(a, b, c), broken(a, b), false],
    ['broken line for a circle', circle, broken(a, b, c), false],
    ['filled triangle', filled(triangle), filled(r.polygon(b, a, c)), true],
    ['disc', disc(circle), disc(sameCircle), true],
    ['arc and chord', segmentOf(there), segmentOf(back), true],
    ['sector for an arc and its chord', segmentOf(there), sectorOf(there), false],
    ['half-plane for a disc', disc(circle), half(line, c), false],
    ['half-plane', half(line, c), half(r.segment(middle, a), c), true],
    ['other half-plane', half(line, c), half(line, r.turned(c, middle, '180')), false],
    ['locus', one, circle, false],
    ['other locus', one, two, false],
    ['inside a locus', inside(one), inside(locus(traced)), true],
    ['between two loci', between(one, two), between(two, one), true],
    ['between two loci for the inside of one', inside(one), between(one, two), false],
  ]
  return rows
}

test('an answer is right when it lies where it should, however it was built and wherever that moves', () => {
  const r = new Recipe()
  // The corners start on one spot; the real places come later, so that one set of objects serves
  // for all of them.
  const corners = [r.point(0, 0), r.point(0, 0), r.point(0, 0)]
  const rows = attempts(r, corners)
  // Each line is x and y for a, b and c in turn. The last one makes the line through a and b
  // vertical, with a right angle at a.
  for (const places of [
    [100, 100, 420, 130, 250, 400],
    [333.3, 71.7, 90.1, 402.9, 512.5, 333.1],
    [400, 300, 400, 100, 123.4, 300],
  ]) {
    corners.forEach((point, k) => {
      point.placeEn(places[2 * k], places[2 * k + 1])
    })
    // Without this the dependent objects would still lie where the previous places had put them.
    r.list.positionneFull(false, dimf)
    // The answer goes first, since its class chooses the rule. Names stay in the result so that a
    // failure tells which row is wrong.
    const judged = rows.map(([name, expected, answer]) => [name, coincideAvec(answer, expected)])
    expect(judged).toEqual(rows.map(([name, , , right]) => [name, right]))
  }
})

test('points are at one place within a tolerance; a named one is found there', () => {
  const r = new Recipe()
  // With a tolerance of 1e-9, a gap of 5e-10 is still the same place and 2e-9 is not; a tolerance
  // of 1e-6 takes in both.
  const [a, near, off] = [0, 5e-10, 2e-9].map(x => r.point(x, 7))
  const named = r.point(0, 7, { nom: 'A' })
  r.list.positionne(false, dimf)
  expect([near, off].map(point => coincideAvec(a, point))).toEqual([true, false])
  expect(coincideAvec(a, off, 1e-6)).toBe(true)
  // The named point gets null because a point is never its own neighbour and the others there have
  // no name.
  expect([a, off, named].map(premierPointNommeProcheDe)).toEqual([named, null, null])
  // The coordinates still agree, but an object that does not exist coincides with nothing.
  named.existe = false
  expect(coincideAvec(a, named)).toBe(false)
})

test('figures are alike with the same names and lengths; a rhombus is no square', () => {
  const r = new Recipe()
  // Letter k names the vertex at numbers 2k and 2k + 1, so a different order of letters gives the
  // same places other names.
  const polygon = (names: string, ...places: number[]) =>
    r.polygon(...[...names].map((nom, k) => r.point(places[2 * k], places[2 * k + 1], { nom })))
  // The sides are AB 30, BC 40 and CA 50. The copy named CBA keeps them; named BCA, the same
  // places make AB 50, so it fails.
  const triangle = polygon('ABC', 0, 0, 30, 0, 30, 40)
  // The rhombus below also has four sides of 50, but its diagonal AC is about 89.4 where the
  // square has 70.7.
  const square = polygon('ABCD', 0, 0, 50, 0, 50, 50, 0, 50)
  // The radius is 30 wherever the centre lies, so only the centre's name can make two of these
  // differ.
  const circle = (nom: string, x: number) =>
    r.add(CCercleOA, { o: r.point(x, 0, { nom }), a: r.point(x + 30, 0) })
  const segment = (a: string, b: string, length: number) =>
    r.segment(r.point(9, 9, { nom: a }), r.point(9, 9 + length, { nom: b }))
  const rows: [CElementBase, CElementBase, boolean][] = [
    [triangle, polygon('CBA', 100, 140, 100, 100, 130, 100), true],
    [triangle, polygon('BCA', 100, 140, 100, 100, 130, 100), false],
    [square, polygon('CDAB', 200, 0, 200, 50, 250, 50, 250, 0), true],
    [square, polygon('ABCD', 0, 0, 50, 0, 80, 40, 30, 40), false],
    [circle('O', 0), circle('O', 200), true],
    [circle('O', 0), circle('P', 0), false],
    [segment('A', 'B', 70), segment('B', 'A', 70), true],
    [segment('A', 'B', 70), segment('A', 'B', 71), false],
    // One of them is a part of the other, or of another kind.
    [triangle, polygon('ABCD', 0, 0, 30, 0, 30, 40, 0, 90), false],
    [triangle, segment('A', 'B', 30), false],
    [segment('A', 'B', 30), triangle, false],
  ]
  r.list.positionne(false, dimf)
  expect(rows.map(([a, b]) => isIsomTo(a, b))).toEqual(rows.map(([, , alike]) => alike))
})
