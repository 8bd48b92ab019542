import { ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import {
  CArcDeCercleImage,
  CCercleImage,
  CDemiDroiteImage,
  CDroiteImage,
  CPointImage,
} from '../objects/display/images'
import {
  CRotation,
  CSymetrieCentrale,
  CTransformation,
  CTranslation,
  CTransParVect,
} from '../objects/display/transformations'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { type CCercle, CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import {
  CArcClone,
  CCercleClone,
  CDemiDroiteClone,
  CDroiteClone,
  CPointClone,
} from '../objects/geometry/clones'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteOm,
  CDroiteParallele,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../objects/geometry/derivedLines'
import {
  CBarycentre,
  CCentreGravite,
  CMilieu,
  CPointParAbscisse,
  CPointProjete,
} from '../objects/geometry/derivedPoints'
import {
  CAutrePointIntersectionCercles,
  CAutrePointIntersectionDroiteCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from '../objects/geometry/intersections'
import { CDemiDroiteOA, CDroite, CDroiteAB, type CDroiteAncetre } from '../objects/geometry/lines'
import { CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { operation } from './operation'

/**
 * Whether a point lies on a line or circle by the way both were built: it will still be there after
 * any drag. Where it is at present decides nothing.
 */
export function appartientParDefinition(point: CPt, object: CElementBase): boolean {
  const outermost = known === null
  known ??= new Map()
  const answers = known.get(object) ?? new Map<CPt, boolean>()
  known.set(object, answers)
  try {
    let answer = answers.get(point)
    if (answer === undefined) {
      // A question that leads back to itself has found nothing on the way.
      answers.set(point, false)
      answer = object.estDeNature(ObjectNatures.NTteDroite)
        ? holdsPoint(object, point) || isOnLine(point, object)
        : goesThrough(object, point) || isOnCircle(point, object as CCercle)
      answers.set(point, answer)
    }
    return answer
  } finally {
    if (outermost) known = null
  }
}

/** What has been answered since the outermost question: constructions ask about the same points. */
let known: Map<CElementBase, Map<CPt, boolean>> | null = null

const allLieOn = (points: readonly CPt[], object: CElementBase) =>
  points.every(point => appartientParDefinition(point, object))

/** Two lines that are the same by definition, such as segments with the same ends. */
const same = (a: CElementBase, b: CElementBase) =>
  a === b || (a.className === b.className && a.confonduAvec(b))

const isWhole = (line: CDroiteAncetre) => line.estDeNature(ObjectNatures.NDroite)

// What a point says of lines and circles

const isOnLine = operation<[CDroiteAncetre], boolean>(() => false)
const isOnCircle = operation<[CCercle], boolean>(() => false)

isOnLine.for(CIntDroiteDroite, (p, line) => same(p.droite1, line) || same(p.droite2, line))
isOnLine.for(CAutrePointIntersectionDroiteCercle, (p, line) => same(p.d, line))
isOnLine.for(CPointLieDroite, ({ droiteLiee: carrier }, line) => {
  if (same(carrier, line)) return true
  // A line that holds two points of the carrier holds all of it.
  if (carrier instanceof CSegment) return allLieOn([carrier.point1, carrier.point2], line)
  if (!isWhole(line)) return false
  if (carrier instanceof CDemiDroiteOA) return allLieOn([carrier.o, carrier.a], line)
  return carrier instanceof CDroiteAB && allLieOn([carrier.a, carrier.b], line)
})
isOnLine.for(CPointProjete, (p, line) => same(p.d, line))
isOnLine.for(
  CPointLieBipoint,
  ({ ptBipoint: pair }, line) => pair instanceof CIntDroiteCercle && same(pair.d, line),
)
isOnLine.for(CMilieu, (p, line) => allLieOn([p.point1, p.point2], line))
isOnLine.for(CCentreGravite, (p, line) => allLieOn([p.point1, p.point2, p.point3], line))
// Weights and abscissae can lead out of a segment that holds the points they refer to.
isOnLine.for(
  CBarycentre,
  (p, line) =>
    isWhole(line) &&
    allLieOn(
      p.col.map(({ pointAssocie }) => pointAssocie),
      line,
    ),
)
isOnLine.for(
  CPointParAbscisse,
  (p, line) => isWhole(line) && allLieOn([p.origine, p.extremite], line),
)
isOnLine.for(CPointClone, (p, line) => appartientParDefinition(p.point, line))

isOnCircle.for(
  CAutrePointIntersectionCercles,
  (p, circle) => same(p.c1, circle) || same(p.c2, circle),
)
isOnCircle.for(CAutrePointIntersectionDroiteCercle, (p, circle) => same(p.c, circle))
isOnCircle.for(CPointLieBipoint, ({ ptBipoint: pair }, circle) => {
  const { c, c1, c2 } = pair as Partial<Record<'c' | 'c1' | 'c2', CCercle>>
  return [c, c1, c2].some(each => each !== undefined && same(each, circle))
})
isOnCircle.for(CPointLieCercle, (p, circle) => same(p.cercleLie, circle))
isOnCircle.for(CPointClone, (p, circle) => appartientParDefinition(p.point, circle))

const areEnds = ({ point1, point2 }: CMilieu, point: CPt) => point === point1 || point === point2

// What a transformation does to a line

const { homothetie, symetrieCentrale, inversion, tteTransImDtePar } = CTransformation

/** From where to where a translation leads, null for what is none or is given by numbers. */
function path(transformation: CTransformation): readonly [CPt, CPt] | null {
  if (transformation instanceof CTranslation) return [transformation.or, transformation.ex]
  if (!(transformation instanceof CTransParVect)) return null
  const { point1, point2 } = transformation.vecteurTrans
  return [point1, point2]
}

/** Whether it moves the points of a whole line along the line. */
function keeps(transformation: CTransformation, line: CDroiteAncetre): boolean {
  const ends = path(transformation)
  if (ends !== null) return allLieOn(ends, line)
  const { centre } = transformation as CTransformation & { centre?: CPt }
  const kind = transformation.natureTransformation()
  return (
    (kind === homothetie || kind === symetrieCentrale) &&
    centre !== undefined &&
    appartientParDefinition(centre, line)
  )
}

/** Whether a point is moved from a line to another one, which is parallel to it. */
function comesFrom(point: CPt, from: CDroiteAncetre, to: CDroiteAncetre): boolean {
  if (!(point instanceof CPointImage) || !appartientParDefinition(point.antecedent, from))
    return false
  const ends = path(point.transformation)
  return (
    ends !== null && appartientParDefinition(ends[0], from) && appartientParDefinition(ends[1], to)
  )
}

// What lines say of points

const holdsPoint = operation<[CPt], boolean>(() => false)

holdsPoint.for(
  CDroite,
  (line, point) =>
    point instanceof CPointImage &&
    appartientParDefinition(point.antecedent, line) &&
    keeps(point.transformation, line),
)
holdsPoint.for(
  CDroiteAB,
  (line, point) => point === line.a || point === line.b || holdsPoint.above(CDroiteAB, line, point),
)
holdsPoint.for(
  CDroiteDirectionFixe,
  (line, point) => point === line.a || holdsPoint.above(CDroiteDirectionFixe, line, point),
)
holdsPoint.for(
  CDroiteOm,
  (line, point) => point === line.o || holdsPoint.above(CDroiteOm, line, point),
)
holdsPoint.for(
  CDroiteClone,
  (line, point) =>
    appartientParDefinition(point, line.droite) || holdsPoint.above(CDroiteClone, line, point),
)
holdsPoint.for(
  CDroiteParallele,
  (line, point) =>
    point === line.a ||
    holdsPoint.above(CDroiteParallele, line, point) ||
    comesFrom(point, line.d, line),
)
holdsPoint.for(
  CDroitePerpendiculaire,
  (line, point) =>
    point === line.a ||
    holdsPoint.above(CDroitePerpendiculaire, line, point) ||
    (line.d instanceof CDroitePerpendiculaire && comesFrom(point, line.d.d, line)),
)
holdsPoint.for(CDroiteImage, (line, point) => {
  if (holdsPoint.above(CDroiteImage, line, point)) return true
  if (isImageOn(line, point)) return true
  const isParallel = (line.transformation.natureTransformation() & tteTransImDtePar) !== 0
  return isParallel && comesFrom(point, line.antecedent, line)
})
holdsPoint.for(CMediatrice, (line, point) => {
  const ends = [line.point1, line.point2]
  const isHalfway = point instanceof CMilieu && ends.every(end => areEnds(point, end))
  return isHalfway || holdsPoint.above(CMediatrice, line, point)
})
holdsPoint.for(CBissectrice, (line, point) => point === line.a)
holdsPoint.for(CDemiDroiteOA, (ray, point) => point === ray.o || point === ray.a)
holdsPoint.for(CDemiDroiteClone, (ray, point) => appartientParDefinition(point, ray.demidroite))
holdsPoint.for(CDemiDroiteImage, isImageOn)
holdsPoint.for(CSegment, ({ point1, point2, listeProprietaire: list }, point) => {
  if (point === point1 || point === point2) return true
  if (!(point instanceof CPointImage) || point.transformation.natureTransformation() === inversion)
    return false
  const isSame = (end: CPt): end is CPointImage =>
    end instanceof CPointImage && end.transformation === point.transformation
  if (!isSame(point1) || !isSame(point2)) return false
  const ends = { point1: point1.antecedent, point2: point2.antecedent }
  return appartientParDefinition(point.antecedent, create(CSegment, list, ends))
})

interface ImageOfObject extends CElementBase {
  readonly antecedent: CElementBase
  readonly transformation: CTransformation
}

/** Whether a point is the image of one on the object that this is the image of. */
function isImageOn({ antecedent, transformation }: ImageOfObject, point: CPt): boolean {
  return (
    point instanceof CPointImage &&
    point.transformation === transformation &&
    transformation.natureTransformation() !== inversion &&
    appartientParDefinition(point.antecedent, antecedent)
  )
}

// What circles say of points

const goesThrough = operation<[CPt], boolean>(() => false)

/** Turned about the centre, a point stays on the circle. */
function isTurned(circle: CCercle & { readonly o: CPt }, point: CPt): boolean {
  if (!(point instanceof CPointImage)) return false
  const { transformation, antecedent } = point
  const turns = transformation instanceof CRotation || transformation instanceof CSymetrieCentrale
  // A similarity is a rotation that also changes lengths.
  const keepsLengths = turns && transformation.className !== 'CSimilitude'
  return (
    keepsLengths &&
    transformation.centre === circle.o &&
    appartientParDefinition(antecedent, circle)
  )
}

goesThrough.for(
  CCercleOA,
  (circle, point) => point === circle.a || isTurned(circle, point) || isThirdCorner(circle, point),
)
goesThrough.for(CCercleOR, isTurned)
goesThrough.for(CCercleOAB, (circle, point) => {
  if (isTurned(circle, point)) return true
  if (!(point instanceof CPointImage) || point.antecedent !== circle.o) return false
  const ends = path(point.transformation)
  return ends !== null && [circle.a, circle.b].every(end => ends.includes(end))
})
goesThrough.for([CCercleImage, CArcDeCercleImage], isImageOn)
goesThrough.for(CCercleClone, (circle, point) => appartientParDefinition(point, circle.cercle))
goesThrough.for(CArcClone, (arc, point) => appartientParDefinition(point, arc.arc))
goesThrough.for(CArcDeCercle, (arc, point) => point === arc.a)

/** Circles given by their centre, and how to find the centre. */
export const estCercleParCentre = (object: CElementBase): object is CCercleOA =>
  object instanceof CCercleOA || object instanceof CCercleOAB || object instanceof CCercleOR

/**
 * The third corner M of an equilateral triangle on O and A, found with circles: one about A through O
 * and M, and one about M through A and O. Only circles before this one are asked, so that the questions
 * end.
 */
function isThirdCorner(circle: CCercleOA, point: CPt): boolean {
  const { o, a, listeProprietaire: list } = circle
  const before = list.col.slice(0, Math.max(0, list.indexOf(circle))).filter(estCercleParCentre)
  const about = (centre: CPt, ...points: CPt[]) =>
    before.some(other => other.o === centre && allLieOn(points, other))
  return about(a, o, point) && about(point, a, o)
}

/** The figure's point where two objects meet, if it will always be there; rather one that can be seen. */
export function pointAtMeet(
  list: CListeObjets,
  { x, y }: Position,
  first: CElementBase,
  second: CElementBase,
): CPt | null {
  const isThere = (object: CElementBase): object is CPt => {
    if (!object.estDeNature(ObjectNatures.NTtPoint) || object.estElementIntermediaire())
      return false
    return (
      object.existe &&
      object.presqueEgal({ x, y }) &&
      appartientParDefinition(object, first) &&
      appartientParDefinition(object, second)
    )
  }
  const found = list.col.filter(isThere)
  return found.find(({ masque }) => !masque) ?? found[0] ?? null
}
