import { ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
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

const { NTtPoint, NDroite, NDemiDroite, NSegment, NVecteur, NCercle, NArc } = ObjectNatures

/** What differs by less is the same, in pixels. Who moves the figure before comparing allows more. */
const usualTolerance = 1e-9

type Places = readonly Position[]

const isAt = (a: Position, b: Position, tolerance: number) =>
  Math.abs(a.x - b.x) < tolerance && Math.abs(a.y - b.y) < tolerance

const areAt = (a: Places, b: Places, tolerance: number) =>
  a.length === b.length && a.every((place, k) => isAt(place, b[k], tolerance))

const inEitherOrder = (a: Places, b: Places, tolerance: number) =>
  areAt(a, b, tolerance) || areAt([...a].reverse(), b, tolerance)

/** The vertices of a polygon in all the orders that give the same one. */
function rounds({ colPoints }: CPolygone): CPt[][] {
  const vertices = colPoints.slice(0, -1)
  return [vertices, [...vertices].reverse()].flatMap(way =>
    way.map((_, k) => [...way.slice(k), ...way.slice(0, k)]),
  )
}

// At the same place

/** See `coincideAvec`; both objects exist. */
export const coincidence = operation<[CElementBase, number], boolean>(() => false)

/**
 * Whether two objects of one kind lie at the same place now, however they were built. Whether that is
 * by chance shows when the figure is moved.
 */
export function coincideAvec(
  object: CElementBase,
  other: CElementBase,
  tolerance = usualTolerance,
): boolean {
  return object.existe && other.existe && coincidence(object, other, tolerance)
}

coincidence.for(CPt, (a, b, tolerance) => b.estDeNature(NTtPoint) && isAt(a, b, tolerance))

/** Whether two lines, or what is cut out of them, lie on one line. */
function onOneLine(a: CDroiteAncetre, b: CDroiteAncetre, tolerance: number): boolean {
  const [along, far] = [a.vect.norme(), Math.hypot(b.point_x - a.point_x, b.point_y - a.point_y)]
  const off = (x: number, y: number) => Math.abs(a.vect.x * y - a.vect.y * x) / along
  return (
    off(b.vect.x, b.vect.y) < tolerance * b.vect.norme() &&
    off(b.point_x - a.point_x, b.point_y - a.point_y) < tolerance * Math.max(1, far)
  )
}

const start = ({ point_x: x, point_y: y }: CDroiteAncetre): Position => ({ x, y })

coincidence.for(
  CDroiteAncetre,
  (a, b, tolerance) => b.estDeNature(NDroite) && onOneLine(a, b, tolerance),
)
coincidence.for(CDemiDroite, (a, b, tolerance) => {
  if (!b.estDeNature(NDemiDroite)) return false
  const ahead = a.vect.x * b.vect.x + a.vect.y * b.vect.y > 0
  return ahead && isAt(start(a), start(b), tolerance) && onOneLine(a, b, tolerance)
})

const ends = ({ x1, y1, x2, y2 }: CSegment): Places => [
  { x: x1, y: y1 },
  { x: x2, y: y2 },
]

coincidence.for(
  CSegment,
  (a, b, tolerance) => b.estDeNature(NSegment) && inEitherOrder(ends(a), ends(b), tolerance),
)
// Drawn with an arrow, a segment is still there.
coincidence.for(CVecteur, (a, b, tolerance) =>
  b.estDeNature(NVecteur)
    ? areAt(ends(a), ends(b), tolerance)
    : coincidence.above(CVecteur, a, b, tolerance),
)

coincidence.for(CCercle, (a, b, tolerance) => {
  if (!b.estDeNature(NCercle)) return false
  const { centreX: x, centreY: y, rayon } = b
  return (
    isAt({ x: a.centreX, y: a.centreY }, { x, y }, tolerance) &&
    Math.abs(a.rayon - rayon) < tolerance
  )
})
coincidence.for(CMarqueAngleAncetre, () => false)

coincidence.for(
  CArcDeCercleAncetre,
  (a, b, tolerance) => b.estDeNature(NArc) && inEitherOrder(a.reperes(), b.reperes(), tolerance),
)

coincidence.for(
  CPolygone,
  (a, b, tolerance) =>
    b instanceof CPolygone &&
    rounds(a).some(way => areAt([...way, way[0]], b.colPoints, tolerance)),
)

/** The vertices of a broken line without those at which it goes straight on. */
function getMinColPoints({ colPoints }: CLigneBrisee, tolerance: number): Places {
  const kept = [...colPoints]
  for (let k = 1; k < kept.length - 1; ) {
    const [from, { x, y }, to] = kept.slice(k - 1)
    if (distanceToPath(x, y, [from.x, to.x], [from.y, to.y]) < tolerance) kept.splice(k, 1)
    else k++
  }
  return kept
}

coincidence.for(
  CLigneBrisee,
  (a, b, tolerance) =>
    b instanceof CLigneBrisee &&
    inEitherOrder(getMinColPoints(a, tolerance), getMinColPoints(b, tolerance), tolerance),
)

/** A part of a curve: its samples, which are joined, with one more step at both ends. */
interface Path {
  readonly xs: readonly number[]
  readonly ys: readonly number[]
  /** How far the curve itself can run beside the steps. */
  readonly bends: readonly number[]
}

function pathsOf({ infoLignes, absPoints, ordPoints }: CLieuDeBase): readonly Path[] {
  const drawn = infoLignes.filter(({ nombrePoints }) => nombrePoints > 1)
  return drawn.map(({ indicePremierPoint: first, nombrePoints: count }) => {
    const [xs, ys] = [absPoints, ordPoints].map(all => {
      const own = [...all.subarray(first, first + count)]
      return [2 * own[0] - own[1], ...own, 2 * own[count - 1] - own[count - 2]]
    })
    const off = (k: number) => {
      const [from, to] = [k - 1, k + 1]
      return distanceToPath(xs[k], ys[k], [xs[from], xs[to]], [ys[from], ys[to]])
    }
    // Within a step the curve leaves it by a quarter of what it turns away from in two.
    const turns = xs.map((_, k) => (k > 1 && k < count ? off(k) / 2 : 0))
    return { xs, ys, bends: xs.map((_, k) => Math.max(...turns.slice(Math.max(0, k - 1), k + 3))) }
  })
}

/** How many samples are enough to tell where a curve runs. */
const enoughSamples = 50

/** Whether the samples of some paths lie on others. */
function runAlong(paths: readonly Path[], others: readonly Path[], tolerance: number): boolean {
  const isOn = (x: number, y: number) =>
    others.some(({ xs, ys, bends }) =>
      bends.some(
        (bend, k) => k + 1 < xs.length && distanceToPath(x, y, xs, ys, k, 2) < tolerance + bend,
      ),
    )
  return paths.every(({ xs, ys }) => {
    const every = Math.ceil(xs.length / enoughSamples)
    return xs.every((x, k) => k % every > 0 || k === 0 || k === xs.length - 1 || isOn(x, ys[k]))
  })
}

coincidence.for(CLieuDeBase, (a, b, tolerance) => {
  if (!(b instanceof CLieuDeBase)) return false
  const [one, other] = [pathsOf(a), pathsOf(b)]
  return runAlong(one, other, tolerance) && runAlong(other, one, tolerance)
})

/** Whether what surfaces are made of is the same, one by one. */
const areSame = (
  a: readonly CElementBase[],
  b: readonly CElementBase[],
  tolerance: number,
): boolean => a.every((part, k) => part === b[k] || coincideAvec(part, b[k], tolerance))

coincidence.for(
  CSurface,
  (a, b, tolerance) =>
    a.className === b.className && areSame(referencedObjects(a), referencedObjects(b), tolerance),
)
coincidence.for(CSurfaceDeuxLieux, (a, b, tolerance) => {
  if (!(b instanceof CSurfaceDeuxLieux)) return false
  const borders = [a.bord, a.deuxiemeLieu]
  return [
    [b.bord, b.deuxiemeLieu],
    [b.deuxiemeLieu, b.bord],
  ].some(others => areSame(borders, others, tolerance))
})
coincidence.for(
  CDemiPlan,
  (a, b, tolerance) =>
    b instanceof CDemiPlan &&
    onOneLine(a.bord, b.bord, tolerance) &&
    a.dansDemiPlan(b.pointDemiPlan.x, b.pointDemiPlan.y),
)

/** The first point with a name that can be seen at the place of another one. */
export function premierPointNommeProcheDe(point: CElementBase): CPt | null {
  const found = (point.listeProprietaire.col as CElementGraphique[]).find(
    other =>
      other !== point &&
      other.estDeNature(NTtPoint) &&
      !other.masque &&
      !other.estElementIntermediaire() &&
      other.nom !== '' &&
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
