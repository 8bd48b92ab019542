/*
 * These tests compare what appartientParDefinition and pointAtMeet conclude from the construction
 * of a figure with where its points really lie. Two tests grow figures from a seed, move the free
 * points and measure distances: one looks for claims that are false, the other for lasting
 * incidences that go unrecognized. The other three use small figures with known answers. The
 * builder gives each figure its own list and random numbers, and an object has to be added before
 * others can be built on it.
 */
import { beforeAll, expect, test } from 'vitest'
import { CalcParser } from '../calculation/language/CalcParser'
import { CValeur, CValeurAngle } from '../calculation/objects/CValeur'
import { CLongueur } from '../calculation/objects/measures'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf } from '../kernel/model/COb'
import { create, isOfClass, recordOf, referencedObjects } from '../kernel/model/record'
import { CDroiteImage, CPointImage } from '../objects/display/images'
import {
  CRotation,
  CSymetrieCentrale,
  type CTransformation,
  CTranslation,
  CTransParVect,
} from '../objects/display/transformations'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { type CCercle, CCercleOA, CCercleOAB } from '../objects/geometry/circles'
import { CSegmentClone } from '../objects/geometry/clones'
import { CDroiteParEq, CDroitePerpendiculaire, CMediatrice } from '../objects/geometry/derivedLines'
import { CBarycentre, CMilieu, CNoeudPondere } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import {
  CIntCercleCercle,
  CIntDroiteCercle,
  CPointLieBipoint,
} from '../objects/geometry/intersections'
import { CDemiDroiteOA, type CDroite, CDroiteAB } from '../objects/geometry/lines'
import { CPointLie, CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { classRegistry } from '../objects/registerAll'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import { appartientParDefinition, pointAtMeet } from './incidence'

beforeAll(() => setBaseTexts(fr))

const window = new WindowSize(1000, 700)

const {
  NTtPoint,
  NTteDroite,
  NDroite,
  NTtCercle,
  NLigneOuPoly,
  NBipoint,
  NTransformation,
  NRepere,
} = ObjectNatures
/**
 * Whatever a point can lie on here. The tests also use this mask to drop pairs whose second object
 * is neither line nor circle.
 */
const lines = NatureMask.or(NTteDroite, NTtCercle)
const built = NatureMask.or(NTtPoint, lines, NLigneOuPoly, NBipoint, NTransformation, NRepere)

/** Every class of points, lines and circles, and of what they can be built on. */
const classes = [...classRegistry].flatMap(([name, type]) => {
  const object = new type(new CListeObjets())
  // A class registered under a second name is taken once, under its own className. The instanceof
  // check has to precede estDeNature, which is called on the next line only if it holds.
  const isOne = name === type.className && object instanceof CElementBase
  const isBuilt = isOne && object.estDeNature(built) && recordOf(object).antecedents.length > 0
  return isBuilt ? [type as ClassOf<CElementBase>] : []
})

/**
 * These join the random choice in every figure, so that lines, segments, rays and circles are at
 * hand for the rarer classes to refer to.
 */
const usual = [CDroiteAB, CSegment, CDemiDroiteOA, CCercleOA, CPointImage]

/** Builds at random, with the numbers that a seed gives. */
function builder(seed: number) {
  // The seed must not be 0, or every number would be 0. From 1, the first state is 48271 and the
  // first number about 0.00002. Products stay below 2 ** 53, so they are exact and a seed gives
  // the same figure again.
  let state = seed
  const random = () => {
    state = (state * 48271) % 2147483647
    return state / 2147483647
  }
  const list = new CListeObjets()
  /** Often one of the first: so that much is built on the same. */
  const some = <T>(things: readonly T[]) => things[Math.floor(random() ** 2 * things.length)]
  // Positions the object first and then lists it, so whatever grow finds in the list has already
  // been calculated once.
  const keep = <T extends CElementBase>(object: T) => {
    object.positionne(false, window)
    list.add(object)
    return object
  }
  const add = <T extends CElementBase>(type: ClassOf<T>, of: Parameters<typeof create<T>>[2]) =>
    keep(create(type, list, of))

  /** An object on others of the figure; null where these are not there yet. */
  function grow(type: ClassOf<CElementBase>): CElementBase | null {
    // Starts from the defaults of the class and replaces its recorded fields one by one. The
    // object enters the list only through keep at the end, so an attempt given up halfway leaves
    // no trace in the figure.
    const object = new type(list)
    const held = object as unknown as Record<string, unknown>
    // Values run from -1 to 2, so weights and ratios can be negative or exceed 1 and lead a point
    // out of the segment it refers to.
    const number = () => new CValeur(list, 3 * random() - 1)
    for (const { name, refersTo } of recordOf(object).all) {
      // Asked before CValeur, so that an angle field gets an angle even if its value passes for a
      // plain one too.
      if (held[name] instanceof CValeurAngle) held[name] = new CValeurAngle(list, random())
      else if (held[name] instanceof CValeur) held[name] = number()
      if (!refersTo) continue
      const fitting = list.col.filter(one => isOfClass(one, refersTo))
      // An object already held in another field is not taken again: a line through twice the same
      // point would have no direction.
      const unused = fitting.filter(one => !Object.values(held).includes(one))
      if (unused.length === 0) return null
      // A list field gets three objects, which may repeat; a single field gets one that is not yet
      // in use.
      held[name] = Array.isArray(held[name]) ? [0, 1, 2].map(() => some(fitting)) : some(unused)
    }
    // The outline is closed by repeating its first point: three corners give a list of four.
    if (object instanceof CPolygone) object.colPoints = [...object.colPoints, object.colPoints[0]]
    // The ends have to be those of the very segment chosen above, a link between fields that the
    // loop does not know.
    if (object instanceof CSegmentClone)
      Object.assign(object, { point1: object.segment.point1, point2: object.segment.point2 })
    if (object instanceof CBarycentre)
      object.col = [0, 1].map(() => {
        const points = list.col.filter(one => one.estDeNature(NTtPoint)) as CPt[]
        return new CNoeudPondere(list, some(points), number())
      })
    if (object instanceof CDroiteParEq)
      object.equation = object.fonction = CalcParser.parse('x+2*y-3', list, ['x', 'y'])
    // Called once all fields have their final values, and before keep calculates the position.
    object.filled()
    return keep(object)
  }
  const scatter = () => {
    for (const object of list.col) {
      if (object instanceof CPointBase) object.placeEn(100 + 800 * random(), 80 + 540 * random())
      // On a whole line or a ray the abscissa goes up to 3, past the points that define it; on a
      // segment it stays below 1.
      const isFar = object instanceof CPointLieDroite && !(object.droiteLiee instanceof CSegment)
      if (object instanceof CPointLie) object.donneAbscisse((isFar ? 3 : 1) * random())
    }
    // Everything is recalculated only after all free and linked points have moved, so no object is
    // left at a place from the previous turn.
    list.positionneFull(false, window)
  }
  // The places are (100, 90), (300, 220), (500, 350) and (700, 90). The first three are in line by
  // chance, which must not influence any answer.
  const points = [0, 1, 2, 3].map(i => add(CPointBase, { x: 100 + 200 * i, y: 90 + 130 * (i % 3) }))
  list.pointeurLongueurUnite = add(CLongueur, { point1: points[0], point2: points[1] })
  return { list, random, some, add, grow, scatter, points }
}

/** How far a point lies off a line or circle, as far as that reaches. */
function offBy(point: CPt, object: CElementBase): number {
  const { x, y } = point
  if (object.estDeNature(NTteDroite)) {
    const { point_x, point_y, vect } = object
    // The foot of the perpendicular, counted in lengths of vect: 0 at the starting point, 1 at the
    // tip.
    const t =
      ((x - point_x) * vect.x + (y - point_y) * vect.y) / (vect.x * vect.x + vect.y * vect.y)
    // A ray stops at 0 and a segment also at 1. For a segment from (0, 0) to (10, 0) and the point
    // (13, 4), t is 1.3 and becomes 1, so the distance is 5; off the whole line it would be 4.
    const least = object.estDeNature(ObjectNatures.NDroite) ? t : Math.max(t, 0)
    const along = object instanceof CSegment ? Math.min(least, 1) : least
    return Math.hypot(x - point_x - along * vect.x, y - point_y - along * vect.y)
  }
  // An arc is measured as its whole circle, so a point beyond its ends still counts as on it.
  const { centreX, centreY, rayon } = object as CCercle
  return Math.abs(Math.hypot(x - centreX, y - centreY) - rayon)
}

test('what lies on a line or circle by definition is there in every position', () => {
  const wrong = new Set<string>()
  // Counts the distances really measured, so that the test cannot pass merely because nothing
  // existed or no pair was found.
  let asked = 0
  for (let seed = 1; seed <= 200; seed++) {
    const { list, random, some, grow, scatter } = builder(seed)
    // A few classes in each figure: so they come to be built on one another.
    const chosen = [
      ...usual,
      ...Array.from({ length: 6 }, () => classes[Math.floor(random() * classes.length)]),
    ]
    for (let i = 0; i < 30; i++) grow(some(chosen))
    const points = list.col.filter(object => object.estDeNature(NTtPoint)) as CPt[]
    // The pairs are settled once, before anything moves; each claim then has to hold in all four
    // positions that follow.
    const pairs = list.col
      .filter(object => object.estDeNature(lines))
      .flatMap(object =>
        points
          .filter(point => appartientParDefinition(point, object))
          .map(p => [p, object] as const),
      )
    for (let turn = 0; turn < 4; turn++) {
      scatter()
      for (const [point, object] of pairs) {
        // Very far from the origin, rounding alone could exceed the tolerance of 1e-4, so such
        // positions are passed over.
        const size = Math.hypot(point.x, point.y)
        if (!point.existe || !object.existe || size > 1e5) continue
        asked++
        if (offBy(point, object) > 1e-4) wrong.add(`${point.className} on ${object.className}`)
      }
    }
  }
  expect([...wrong]).toEqual([])
  expect(asked).toBeGreaterThan(4000)
})

// The converse of the test above: a point found on a line or circle in every position tried must
// also be known to lie there. Each class is grown in eight figures.
test('a line knows the points that it is drawn through, a point the lines that it is found on', () => {
  const forgotten = new Set<string>()
  for (const type of classes)
    for (let seed = 1; seed <= 8; seed++) {
      const { add, grow, scatter } = builder(seed)
      const point = () => add(CPointBase, {})
      // Two of each kind, on points of their own, let a class that needs two different lines or
      // circles find them.
      for (let k = 0; k < 2; k++) {
        add(CDroiteAB, { a: point(), b: point() })
        add(CDemiDroiteOA, { o: point(), a: point() })
        add(CSegment, { point1: point(), point2: point() })
        add(CVecteur, { point1: point(), point2: point() })
        add(CCercleOA, { o: point(), a: point() })
        add(CArcDeCercle, { o: point(), a: point(), pointFinArc: point() })
        add(CRepere, { o: point(), i: point(), j: point() })
        add(CSymetrieCentrale, { centre: point() })
      }
      const object = grow(type)
      if (object === null) continue
      const others = referencedObjects(object)
      const sources = others.filter((other): other is CPt => other.estDeNature(NTtPoint))
      // Lines through what it is built on, too
      const through = sources.slice(1).map((b, k) => add(CDroiteAB, { a: sources[k], b }))
      const pairs = [...others, ...through].map(other => [object, other])
      // What is moved along a line, or to it from a parallel one
      for (const from of object.estDeNature(NDroite) ? [object, ...others] : []) {
        if (!from.estDeNature(NDroite)) continue
        // Two points are linked to the line from and one to the object. Leading from or to ex
        // takes a parallel line onto the object, and where from is the object itself, it slides
        // along itself.
        const [antecedent, or, ex] = [from, from, object].map(droiteLiee =>
          add(CPointLieDroite, { droiteLiee: droiteLiee as CDroite }),
        )
        const vecteurTrans = add(CVecteur, { point1: or, point2: ex })
        for (const transformation of [
          add(CTranslation, { or, ex }),
          add(CTransParVect, { vecteurTrans }),
          add(CSymetrieCentrale, { centre: or }),
        ])
          pairs.push([object, add(CPointImage, { antecedent, transformation })])
      }
      // Either one of a pair may be the point, so both orders are tried and the unsuitable ones
      // dropped.
      for (const [one, other] of [...pairs, ...pairs.map(([a, b]) => [b, a])]) {
        if (!one.estDeNature(NTtPoint) || !other.estDeNature(lines)) continue
        let [seen, off] = [0, 0]
        for (let turn = 0; turn < 20; turn++) {
          scatter()
          if (!one.existe || !other.existe) continue
          seen++
          if (offBy(one, other) > 1e-4) off++
        }
        // A pair that never existed proves nothing, hence seen. Twenty positions without a miss
        // are taken as proof that the incidence is no accident.
        if (seen > 0 && off === 0 && !appartientParDefinition(one, other))
          forgotten.add(`${one.className} on ${other.className}`)
      }
    }
  // Of a bisector only the vertex is known.
  expect([...forgotten]).toEqual(['CPointImage on CBissectrice'])
})

test('an image lies on that of a line through its object, unless it is inverted', () => {
  const transformations = classes.filter(type =>
    isOfClass(new type(new CListeObjets()), 'CTransformation'),
  )
  const found = transformations.flatMap(type => {
    const { add, grow, points } = builder(1)
    const [point1, point2, o] = points
    const line = add(CDroiteAB, { a: point1, b: point2 })
    const half = add(CMilieu, { point1, point2 })
    // The vector and the frame are there only for grow to find, for transformations that refer to
    // one.
    add(CVecteur, { point1, point2: o })
    add(CRepere, { o, i: point1, j: point2 })
    const transformation = grow(type) as CTransformation
    const [a, b, image] = [point1, point2, half].map(antecedent =>
      add(CPointImage, { antecedent, transformation }),
    )
    const others = [
      add(CSegment, { point1: a, point2: b }),
      add(CDroiteImage, { antecedent: line, transformation }),
    ]
    const isOn = others.every(other => appartientParDefinition(image, other))
    return isOn ? [] : [type.className]
  })
  // Guards against a filter that finds too few classes, which would leave little to check below.
  expect(transformations.length).toBeGreaterThan(8)
  // An inversion generally bends a line into a circle, so the image of the midpoint leaves the
  // segment between the images of the ends.
  expect(found).toEqual(['CInversion'])
})

test('a right construction made another way counts, a chance position does not', () => {
  const { list, add } = builder(1)
  const [a, b, c] = [
    add(CPointBase, { x: 100, y: 100 }),
    add(CPointBase, { x: 300, y: 100 }),
    add(CPointBase, { x: 200, y: 100 }),
  ]
  const line = add(CDroiteAB, { a, b })
  const half = add(CMilieu, { point1: a, point2: b })
  const side = add(CSegment, { point1: a, point2: b })
  const held = add(CPointLieDroite, {
    droiteLiee: add(CSegment, { point1: b, point2: a }),
    abscisse: 0.3,
  })
  // The point c sits at (200, 100), exactly where the midpoint is, yet is refused because it can
  // be dragged away. The point held is accepted, as both ends of its segment lie on the line.
  expect([c, half, held].map(p => appartientParDefinition(p, line))).toEqual([false, true, true])
  expect(appartientParDefinition(held, side)).toBe(true)

  // The third corner of an equilateral triangle, by two circles, lies on the third circle too.
  const [first, second] = [add(CCercleOA, { o: a, a: b }), add(CCercleOA, { o: b, a })]
  const pair = add(CIntCercleCercle, { c1: first, c2: second })
  // Of two on one place, the one that can be seen is meant.
  add(CPointLieBipoint, { indiceDansBipoint: 1, ptBipoint: pair, masque: true })
  const corner = add(CPointLieBipoint, { indiceDansBipoint: 1, ptBipoint: pair })
  // This circle is defined through a only. That b is on it follows from the two earlier circles
  // about a and b, which both pass through the corner; they must precede this one in the list to
  // be asked.
  const back = add(CCercleOA, { o: corner, a })
  expect([a, b].map(p => appartientParDefinition(p, back))).toEqual([true, true])

  // The ends are given in reverse on purpose: the midpoint must be recognized in either order.
  const across = add(CMediatrice, { point1: b, point2: a })
  expect(pointAtMeet(list, half, line, across)).toBe(half)
  // Nobody sees what is missing, or a step of a construction.
  for (const state of [
    { existe: false },
    { existe: true, impProto: new CImplementationProto(list) },
  ])
    expect(pointAtMeet(list, Object.assign(half, state), line, across)).toBe(null)
  expect(
    pointAtMeet(
      list,
      c,
      add(CSegment, { point1: a, point2: b }),
      add(CDroitePerpendiculaire, { a: held, d: line }),
    ),
  ).toBe(null)
  // The hidden twin comes first in the list, so this also shows that a visible point is preferred
  // to an earlier one.
  expect(pointAtMeet(list, corner, first, second)).toBe(corner)
})

test('what moves like a line or circle lies on it, and nothing else does', () => {
  const r = new Recipe()
  const [a, b, c] = [0, 1, 2].map(k => r.point(100 * k, 90 * k ** 2))
  const upright = (d: CDroite) => r.add(CDroitePerpendiculaire, { a: c, d })
  const line = r.add(CDroiteAB, { a, b })
  // Perpendicular to a perpendicular, so parallel to the line and through c, without being built
  // as a parallel.
  const parallel = upright(upright(line))
  const half = r.add(CMilieu, { point1: a, point2: b })
  const transformation = r.add(CRotation, { centre: c, angle: r.angle('50') })
  const image = (antecedent: CPt) => r.add(CPointImage, { antecedent, transformation })
  const side = r.segment(image(a), image(b))
  const [circle, compass] = [r.add(CCercleOA, { o: a, a: b }), r.add(CCercleOAB, { o: c, a, b })]
  const ptBipoint = r.add(CIntDroiteCercle, { d: line, c: circle })
  const cut = r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint: 1 })
  // Each row holds a point, an object and the expected answer. Most cases that hold stand beside a
  // near miss, such as a turn about c instead of about the circle's own centre a.
  const rows: [CPt, CElementBase, boolean][] = [
    [r.moved(b, a, c), parallel, true],
    [r.moved(b, a, half), parallel, false],
    [r.moved(a, b, image(b)), r.add(CDroiteImage, { antecedent: line, transformation }), false],
    [image(half), side, true],
    [image(r.point(7, 7)), side, false],
    [r.turned(b, a, '40'), circle, true],
    [r.turned(b, c, '40'), circle, false],
    [r.turned(r.moved(c, a, b), c, '40'), compass, true],
    [cut, line, true],
    [cut, parallel, false],
  ]
  expect(rows.map(([point, object]) => appartientParDefinition(point, object))).toEqual(
    rows.map(([, , lies]) => lies),
  )
})
