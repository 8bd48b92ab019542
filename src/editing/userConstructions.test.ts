/*
 * Builds small figures with Recipe, turns parts of them into constructions with construit, applies
 * these to other points with implemente and checks the outcome by coordinates, texts or order.
 * Three of the tests start from the same ellipse, whose parts cover points, a locus, a measure, a
 * calculation and a text. Coordinates count only once metAJourEtPositionne has run on the list, so
 * it follows the adding or moving of points.
 */
import { beforeAll, expect, test } from 'vitest'
import { CLongueur } from '../calculation/objects/measures'
import { BinaryInputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import { Builder } from '../objects/Builder'
import { implemente } from '../objects/constructions'
import { CLieuDePoints } from '../objects/display/loci'
import { CCercleOA } from '../objects/geometry/circles'
import { CMediatrice } from '../objects/geometry/derivedLines'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CMacroConstructionIterative } from '../objects/macros/constructionMacros'
import { CMacroSuiteMacros } from '../objects/macros/sequence'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import {
  construit,
  emportesAvec,
  finauxPossibles,
  peutEtreSource,
  renomme,
  sourcesInutiles,
} from './userConstructions'

beforeAll(() => setBaseTexts(fr))

const dimf = new WindowSize(800, 600)

/** An ellipse as the locus of a point, drawn from two foci and a point of the directing circle. */
function ellipse(r: Recipe) {
  const [o, a, f] = [
    r.point(300, 300, { nom: 'O' }),
    r.point(500, 300, { nom: 'A' }),
    r.point(380, 320),
  ]
  const cercleLie = r.add(CCercleOA, { o, a })
  const m = r.add(CPointLieCercle, { cercleLie, abscisse: 1 })
  const droite1 = r.add(CMediatrice, { point1: f, point2: m })
  const droite2 = r.add(CDroiteAB, { a: o, b: m })
  // This point P lies on the bisector of FM, so PF = PM, and on the line OM. F is inside the
  // circle, hence PO + PF = OM, the radius, wherever m stands: that is the constant sum of an
  // ellipse.
  const pointATracer = r.add(CIntDroiteDroite, { droite1, droite2 })
  const curve = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: m })
  const length = r.add(CLongueur, { point1: o, point2: a })
  // The formula reaches the length by its name OA, and the text below reaches the calculation by
  // the name r. The text thus depends on both without being given either as an object.
  r.calculation('r', '2*OA')
  const text = r.add(CCommentaire, { chaineCommentaire: 'r = #Val(r)', xNom: 20, yNom: 20 })
  r.list.metAJourEtPositionne(false, dimf)
  return { sources: [o, a, f] as const, m, curve, length, text }
}

test('a construction from a deep figure works on other points, again and again, also when read', () => {
  const from = new Recipe()
  const { sources, m, curve, length, text } = ellipse(from)
  const possible = finauxPossibles(from.list, sources)
  expect([curve, length, text, m].map(object => possible.has(object))).toEqual([
    true,
    true,
    true,
    true,
  ])
  // The results are deliberately not in drawing order: construit takes their order from the list
  // of the figure, not from this array.
  const results = [text, curve, length]
  const proto = construit(from.list, sources, results)
  proto.nom = 'Ellipse'
  // The construction has to be in the table before getBytes is called, as it is looked for there
  // after reading.
  from.doc.tablePrototypes.push(proto)

  const { doc } = from
  const again = new CKorvantixDoc('')
  again.read(new BinaryInputStream(doc.getBytes()))
  again.dimf = dimf
  const { listePr: list } = again
  const [read] = again.tablePrototypes
  const builder = new Builder(list)
  // They stand for O, A and F in this order, which is that of the sources. O and A are 200 apart,
  // so the sum of distances must be 200.
  const points = [
    [100, 100],
    [100, 300],
    [130, 80],
  ].map(([x, y]) => builder.point(x, y))
  list.metAJourEtPositionne(false, dimf)
  const { objects } = implemente(list, read, points, 16)
  const find = <T extends CElementBase>(type: { readonly className: string }) =>
    objects.find(({ className }) => className === type.className) as T
  // The locus is looked up and its points are read at each call, so the same check serves before
  // and after A is moved. Three indices sample the curve.
  const sumsTo = (expected: number) => {
    const { absPoints, ordPoints } = find<CLieuDePoints>(CLieuDePoints)
    const [o, , f] = points
    const to = (p: CPt, i: number) => Math.hypot(absPoints[i] - p.x, ordPoints[i] - p.y)
    for (const i of [3, 40, 77]) expect(to(o, i) + to(f, i)).toBeCloseTo(expected)
  }
  sumsTo(200)
  // The radius OA shrinks from 200 to 150, and the applied locus has to follow.
  points[1].placeEn(100, 250)
  list.metAJourEtPositionne(false, dimf)
  sumsTo(150)
  // OA is 150 pixels long here, yet the text shows 2: the length serves as the unit, so 2*OA is 2.
  expect(find<CCommentaire>(CCommentaire).chaineAAfficher).toBe('r = 2')
})

test('sources follow from none of the others, and each has a use', () => {
  const r = new Recipe()
  const { sources, m, curve, length, text: label } = ellipse(r)
  const [o, a, f] = sources
  // m and the curve are built on O, so they cannot join it as sources; A depends on neither O nor
  // F.
  expect([m, curve, a].map(object => peutEtreSource(object, [o, f]))).toEqual([false, false, true])
  // With no sources yet, dependence cannot rule anything out: the text is refused for its kind
  // alone.
  expect([label, a].map(object => peutEtreSource(object, []))).toEqual([false, true])
  // All that a result counts with or shows has to follow from them.
  const [p, q] = ['P', 'Q'].map(nom => r.point(10, 10, { nom }))
  r.add(CLongueur, { point1: p, point2: q })
  const sum = r.calculation('s', 'r+PQ')
  const text = r.add(CCommentaire, { chaineCommentaire: '#Val(r) #Val(s)', pointLie: m })
  r.list.metAJourEtPositionne(false, dimf)
  // The text shows r, which follows from the first three sources, and s, which also needs P and Q.
  // One value that does not follow is enough to exclude it.
  const possible = [sources, [...sources, p, q]].map(given => finauxPossibles(r.list, given))
  expect(possible.map(results => [sum, text].map(one => results.has(one)))).toEqual([
    [false, false],
    [true, true],
  ])
  // The length runs from O to A, so nothing in this result is built on F.
  expect(sourcesInutiles(sources, [length])).toEqual([f])
})

test('a construction is renamed where it was applied; what needs it goes with it', () => {
  const r = new Recipe()
  const { sources, curve } = ellipse(r)
  const proto = construit(r.list, sources, [curve])
  proto.nom = 'Ellipse'
  r.doc.tablePrototypes.push(proto)
  // The header keeps the name of the applied construction in nomProto; renomme finds it by
  // comparing that name.
  const { header } = implemente(r.list, proto, sources, 16)
  const macro = r.add(CMacroConstructionIterative, { proto, listeAssociee: sources })
  const suite = r.add(CMacroSuiteMacros, { listeAssociee: [macro] })
  // Another one has such a button among its steps.
  const [point] = sources
  // The macro is a result of user and applies proto, so user cannot stay without proto. The
  // construction after it has only a midpoint and does not need proto.
  const user = construit(r.list, sources, [macro])
  const other = construit(r.list, sources, [r.add(CMilieu, { point1: point, point2: sources[1] })])
  r.doc.tablePrototypes.push(user, Object.assign(other, { nom: 'Milieu' }))
  renomme(proto, 'Conique')
  expect(header.nomProto).toBe('Conique')
  expect(emportesAvec(proto)).toEqual({
    constructions: new Set([proto, user]),
    objects: [macro, suite],
  })
  // Which of two with one name was applied, nothing tells any more.
  other.nom = 'Conique'
  // When other gives up the name, proto still bears "Conique", so renomme returns before it
  // touches the header.
  renomme(other, 'Milieu')
  expect(header.nomProto).toBe('Conique')
})

test('what an applied construction has made can be part of another one', () => {
  const r = new Recipe()
  const [a, b] = [r.point(0, 0), r.point(80, 0)]
  const half = r.add(CMilieu, { point1: a, point2: b })
  const inner = construit(r.list, [a, b], [r.add(CMilieu, { point1: a, point2: half })])
  const [c, d] = [r.point(100, 0), r.point(500, 0)]
  r.list.metAJourEtPositionne(false, dimf)
  // The midpoint of c and d is made first, as a step, and the quarter point comes second.
  const [, quarter] = implemente(r.list, inner, [c, d], 16).objects as CPt[]
  const end = r.add(CMilieu, { point1: quarter, point2: d })
  expect(finauxPossibles(r.list, [c, d]).has(end)).toBe(true)
  const outer = construit(r.list, [c, d], [end])
  const [point] = implemente(r.list, outer, [a, b], 16).objects.slice(-1) as CPt[]
  // On 100 and 500 the half is 300 and the quarter 200. On 0 and 80 they are 40 and 20, and the
  // midpoint of 20 and 80 is 50.
  expect([quarter.x, point.x]).toEqual([200, 50])
})

test('a triangle drawn before the midpoints of its sides can be made again from them', () => {
  const r = new Recipe()
  const corners = [r.point(0, 0), r.point(80, 0), r.point(0, 80)]
  const [a, b, c] = corners
  // The first corner is repeated at the end to close the polygon.
  const triangle = r.add(CPolygone, { colPoints: [...corners, a] })
  const middle = (point1: CPt, point2: CPt) => r.add(CMilieu, { point1, point2 })
  const middles = [middle(a, b), middle(b, c), middle(c, a)]
  // A construction begins with its sources, here the three corners, so slicing them off leaves the
  // steps and results in their order.
  const orderOf = (results: readonly CElementBase[]) =>
    construit(r.list, corners, results)
      .col.slice(3)
      .map(({ className }) => className)
  // construit also tries the midpoints ahead of the triangle, and takes that order because fewer
  // sources then have to stay fixed when it is applied to its own results.
  expect(orderOf([triangle, ...middles])).toEqual([...Array(3).fill('CMilieu'), 'CPolygone'])
  // Where that is possible anyway, all is drawn as it was drawn in the figure.
  const inner = r.add(CPolygone, { colPoints: [...middles, middles[0]] })
  // This midpoint could be a source as well, so moving such points ahead would put it before the
  // inner polygon. That order fixes no fewer sources, and on a tie construit keeps the figure's
  // own.
  const last = middle(a, middles[1])
  const kept = orderOf([...middles, inner, last])
  expect(kept).toEqual([...Array(3).fill('CMilieu'), 'CPolygone', 'CMilieu'])
})
