import { ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { referencedObjects } from '../kernel/model/record'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CLieuDeBase } from '../objects/display/loci'
import { CSurfaceDeuxLieux } from '../objects/display/locusSurfaces'
import { CDemiPlan, CSurface } from '../objects/display/surfaces'
import { CArcDeCercleAncetre } from '../objects/geometry/arcs'
import { CCercle, CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import { CDemiDroite, CDroiteAncetre } from '../objects/geometry/lines'
import { distanceToPath } from '../objects/geometry/planeGeometry'
import { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { estCercleParCentre } from './incidence'
import { operation } from './operation'
import { isSameCurve } from './sameCurve'
import { isThatLine, lineOf } from './straightCurve'

const { NTtPoint, NDroite, NDemiDroite, NSegment, NVecteur, NCercle, NArc } = ObjectNatures
const { NTteDroiteSaufVect } = ObjectNatures

/** What differs by less is the same, in pixels. Who moves the figure before comparing allows more. */
const usualTolerance = 1e-9
/** A vertex as near to the line between its neighbours is none. */
const straight = 1e-7

type Places = readonly Position[]

/** The vertices of a polygon in all the orders that give the same one. */
function rounds({ colPoints }: CPolygone): CPt[][] {
  const vertices = colPoints.slice(0, -1)
  return [vertices, [...vertices].reverse()].flatMap(way =>
    way.map((_, k) => [...way.slice(k), ...way.slice(0, k)]),
  )
}

// At the same place

/** How far one object lies from another in some of its measures; nothing is left where it is the same. */
export type Gaps = readonly number[]

/**
 * See `coincideAvec`. One row of gaps for each way in which an object can be the other one: a segment can
 * begin at either end. Objects of different kinds have none.
 */
export const coincidence = operation<[CElementBase], readonly Gaps[]>(() => [])

/**
 * Whether two objects of one kind lie at the same place now, however they were built. Whether that is
 * by chance shows when the figure is moved.
 */
export function coincideAvec(
  object: CElementBase,
  other: CElementBase,
  tolerance = usualTolerance,
): boolean {
  return (
    object.existe &&
    other.existe &&
    coincidence(object, other).some(gaps => gaps.every(gap => Math.abs(gap) < tolerance))
  )
}

const yes: readonly Gaps[] = [[]]

const apart = (a: Position, b: Position): Gaps => [a.x - b.x, a.y - b.y]

/** Between places in their order. */
const inTurn = (a: Places, b: Places): readonly Gaps[] =>
  a.length === b.length ? [a.flatMap((place, k) => apart(place, b[k]))] : []

const inEitherOrder = (a: Places, b: Places): readonly Gaps[] => [
  ...inTurn(a, b),
  ...inTurn([...a].reverse(), b),
]

coincidence.for(CPt, (a, b) => (b.estDeNature(NTtPoint) ? [apart(a, b)] : []))

/** Places on lines that are further apart, in pixels, are known less exactly. */
const near = 1000

/** Between two lines, or what is cut out of them. */
function offLine(a: CDroiteAncetre, b: CDroiteAncetre): Gaps {
  const [along, far] = [a.vect.norme(), Math.hypot(b.point_x - a.point_x, b.point_y - a.point_y)]
  const off = (x: number, y: number) => (a.vect.x * y - a.vect.y * x) / along
  return [
    off(b.vect.x, b.vect.y) / b.vect.norme(),
    off(b.point_x - a.point_x, b.point_y - a.point_y) / Math.max(1, far / near),
  ]
}

/** Lines, rays and segments can be what a curve is. */
const asCurve = (line: CDroiteAncetre, other: CElementBase): readonly Gaps[] =>
  other instanceof CLieuDeBase && isThatLine(other, line) ? yes : []

coincidence.for(CDroiteAncetre, (a, b) =>
  b.estDeNature(NDroite) ? [offLine(a, b)] : asCurve(a, b),
)

const direction = ({ vect }: CDroiteAncetre): Position => {
  const length = vect.norme()
  return { x: vect.x / length, y: vect.y / length }
}
const start = ({ point_x: x, point_y: y }: CDroiteAncetre): Position => ({ x, y })

coincidence.for(CDemiDroite, (a, b) => {
  if (!b.estDeNature(NDemiDroite)) return asCurve(a, b)
  return inTurn([start(a), direction(a)], [start(b), direction(b)])
})

const ends = ({ x1, y1, x2, y2 }: CSegment): Places => [
  { x: x1, y: y1 },
  { x: x2, y: y2 },
]

coincidence.for(CSegment, (a, b) =>
  b.estDeNature(NSegment) ? inEitherOrder(ends(a), ends(b)) : asCurve(a, b),
)
// Drawn with an arrow, a segment is still there.
coincidence.for(CVecteur, (a, b) =>
  b.estDeNature(NVecteur) ? inTurn(ends(a), ends(b)) : coincidence.above(CVecteur, a, b),
)

coincidence.for(CCercle, (a, b) => {
  if (!b.estDeNature(NCercle)) return []
  const { centreX, centreY, rayon } = b
  return [[a.centreX - centreX, a.centreY - centreY, a.rayon - rayon]]
})
coincidence.for(CMarqueAngleAncetre, () => [])

coincidence.for(CArcDeCercleAncetre, (a, b) =>
  b.estDeNature(NArc) ? inEitherOrder(a.reperes(), b.reperes()) : [],
)

coincidence.for(CPolygone, (a, b) =>
  b instanceof CPolygone ? rounds(a).flatMap(way => inTurn([...way, way[0]], b.colPoints)) : [],
)

/** The vertices of a broken line without those at which it goes straight on. */
function getMinColPoints({ colPoints }: CLigneBrisee): Places {
  const kept = [...colPoints]
  for (let k = 1; k < kept.length - 1; ) {
    const [from, { x, y }, to] = kept.slice(k - 1)
    if (distanceToPath(x, y, [from.x, to.x], [from.y, to.y]) < straight) kept.splice(k, 1)
    else k++
  }
  return kept
}

coincidence.for(CLigneBrisee, (a, b) =>
  b instanceof CLigneBrisee ? inEitherOrder(getMinColPoints(a), getMinColPoints(b)) : [],
)

coincidence.for(CLieuDeBase, (a, b) => {
  if (b.estDeNature(NDroite)) {
    // Where any line of a kind is wanted, gaps lead to it.
    const line = lineOf(a)
    return line === null ? [] : [offLine(line, b)]
  }
  if (b.estDeNature(NTteDroiteSaufVect)) return asCurve(b, a)
  return b instanceof CLieuDeBase && isSameCurve(a, b) ? yes : []
})

/** Between what surfaces are made of, one by one. */
const ofParts = (a: readonly CElementBase[], b: readonly CElementBase[]): readonly Gaps[] =>
  a.reduce((found, part, k) => {
    const more = part === b[k] ? yes : coincidence(part, b[k])
    return found.flatMap(gaps => more.map(others => [...gaps, ...others]))
  }, yes)

coincidence.for(CSurface, (a, b) =>
  a.className === b.className ? ofParts(referencedObjects(a), referencedObjects(b)) : [],
)
coincidence.for(CSurfaceDeuxLieux, (a, b) => {
  if (!(b instanceof CSurfaceDeuxLieux)) return []
  const borders = [a.bord, a.deuxiemeLieu]
  return [
    [b.bord, b.deuxiemeLieu],
    [b.deuxiemeLieu, b.bord],
  ].flatMap(others => ofParts(borders, others))
})
coincidence.for(CDemiPlan, (a, b) =>
  b instanceof CDemiPlan && a.dansDemiPlan(b.pointDemiPlan.x, b.pointDemiPlan.y)
    ? [offLine(a.bord, b.bord)]
    : [],
)

/** The first point with a name that can be seen at the place of another one. */
export function premierPointNommeProcheDe(point: CElementBase): CPt | null {
  const found = point.listeProprietaire.col.find(
    other =>
      other !== point &&
      other.estDeNature(NTtPoint) &&
      !other.masque &&
      !other.estElementIntermediaire() &&
      other.nom !== '' &&
      !other.nomMasque &&
      coincideAvec(other, point),
  )
  return (found as CPt | undefined) ?? null
}

// With the same names and lengths

/** See `isIsomTo`; both objects exist. */
const isometry = operation<[CElementBase, number], boolean>(() => false)

/** Whether two objects are drawn on points of the same names and have the same size, wherever they are. */
export function isIsomTo(
  object: CElementBase,
  other: CElementBase,
  tolerance = usualTolerance,
): boolean {
  return object.existe && other.existe && isometry(object, other, tolerance)
}

/** All distances count: with its sides alone, a rhombus would be a square. */
const areAlike = (a: readonly CPt[], b: readonly CPt[], tolerance: number): boolean =>
  a.length === b.length &&
  a.every((point, k) => point.nom === b[k].nom) &&
  a.every((p, k) =>
    a.every((q, l) => {
      const difference =
        distanceBetween(p.x, p.y, q.x, q.y) - distanceBetween(b[k].x, b[k].y, b[l].x, b[l].y)
      return Math.abs(difference) < tolerance
    }),
  )

isometry.for(CSegment, ({ point1, point2 }, b, tolerance) => {
  if (!b.estDeNature(NSegment)) return false
  return [
    [point1, point2],
    [point2, point1],
  ].some(way => areAlike(way, [b.point1, b.point2], tolerance))
})
isometry.for(
  [CCercleOA, CCercleOAB, CCercleOR],
  (a, b, tolerance) =>
    estCercleParCentre(b) && a.o.nom === b.o.nom && Math.abs(a.rayon - b.rayon) < tolerance,
)
isometry.for(
  CPolygone,
  (a, b, tolerance) =>
    b instanceof CPolygone &&
    rounds(a).some(way => areAlike(way, b.colPoints.slice(0, -1), tolerance)),
)
