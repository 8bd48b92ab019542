import type { CValDyn } from '../../calculation/objects/CValDyn'
import {
  CLongueur,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
} from '../../calculation/objects/measures'
import { type Builder, centred, flatAngle, rightAngle } from '../../objects/Builder'
import { CMarqueAngleGeometrique, CMarqueAngleOriente } from '../../objects/display/angleMarks'
import { CCercleOR } from '../../objects/geometry/circles'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import type { CRepere } from '../../objects/geometry/frame'
import { CDemiDroiteOA } from '../../objects/geometry/lines'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { construction } from './construction'
import { pixels } from './pieces'
import { aLength, aNamedPoint, aNumber, aPoint } from './sources'

const ends = [aNamedPoint('A'), aNamedPoint('B')] as const
const sides = [aNamedPoint('A'), aNamedPoint('O'), aNamedPoint('B')] as const

/**
 * A frame about the middle of two points, and names for the pixels from there to the right one of
 * them. Of two that stand on each other it is the upper one, though rounding sets them apart.
 */
function fromMiddle(b: Builder, point1: CPt, point2: CPt): CRepere {
  const around = pixels(b, b.add(CMilieu, { point1, point2 }))
  b.coordinates(around, point2, 'dx', 'dy')
  b.calculation('upright', 'abs(dx)<0.001')
  b.calculation('sign', 'si(si(upright,dy,dx)<0,-1,1)')
  b.calculation('x', 'sign*dx')
  b.calculation('y', 'sign*dy')
  b.calculation('half', 'sqrt(x^2+y^2)')
  return around
}

/** The place above a segment, as far from its middle as a text needs that always lies level. */
function above(b: Builder, A: CPt, B: CPt) {
  const around = fromMiddle(b, A, B)
  b.calculation('away', '1+abs(14*x/half)+abs(24*y/half)')
  return { ...centred, pointLie: b.at(around, '-away*y/half', 'away*x/half') }
}

/** A value at the middle of a segment, standing on it whichever way it lies. */
function standing(b: Builder, length: CLongueur, A: CPt, B: CPt): CValeurAffichee {
  const around = fromMiddle(b, A, B)
  const angText = b.angle(`si(upright,${rightAngle},arctan(y/x))`)
  // Its background would cover the segment.
  const pointLie = b.at(around, '-3*y/half', '3*x/half')
  const low = { ...centred, alignementVertical: CAffLiePt.alignVerLow }
  return b.add(CValeurAffichee, { ...low, valeurAssociee: length, pointLie, angText })
}

export const mesureLongueur = construction('MesureLongueur', ends, (b, A, B) => {
  const place = above(b, A, B)
  const length = b.add(CLongueur, { point1: A, point2: B })
  return { length, display: b.add(CValeurAffichee, { ...place, valeurAssociee: length }) }
})

export const mesLongOr = construction('MesLongOr', ends, (b, A, B) => {
  const length = b.add(CLongueur, { point1: A, point2: B })
  return { length, display: standing(b, length, A, B) }
})

/** The same for a length that the figure has already. */
export const affValOr = construction('AffValOr', [aLength, aPoint, aPoint], (b, length, A, B) => ({
  display: standing(b, length, A, B),
}))

/** A segment from a point, which can be turned about it. */
export const segmentParLongueur = construction(
  'SegmentParLongueur',
  [aNumber('l'), aPoint],
  (b, valeurAssociee, A) => {
    const cercleLie = b.add(CCercleOR, { o: A, r: b.value('l') })
    const B = b.add(CPointLieCercle, { cercleLie, abscisse: 0 })
    const segment = b.segment(A, B)
    const place = above(b, A, B)
    return { B, segment, display: b.add(CValeurAffichee, { ...place, valeurAssociee }) }
  },
)

/** Two points whose distance becomes the unit of a figure that has none. */
export const longUnit = construction('LongUnit', [], b => {
  const O = b.point(40, 30, { nom: 'O' })
  const level = { a: O, droiteHorizontale: true, longueurVecteur: 40 }
  const I = b.onLine(b.add(CDroiteDirectionFixe, level), 1, { nom: 'I' })
  const segment = b.segment(O, I)
  return { O, I, segment, length: b.add(CLongueur, { point1: O, point2: I }) }
})

/** How far the marks of these angles reach from the vertex. */
const rayon = 30

/**
 * The place of an angle's value: on the bisector behind the mark, and in a narrow angle as far from
 * the vertex as it takes to fit between the sides.
 */
function besideVertex(b: Builder, A: CPt, O: CPt, B: CPt): CPt {
  const around = pixels(b, O)
  b.coordinates(around, A, 'ax', 'ay')
  b.coordinates(around, B, 'bx', 'by')
  b.calculation('la', 'sqrt(ax^2+ay^2)')
  b.calculation('lb', 'sqrt(bx^2+by^2)')
  // Of a flat angle the mark is on the left.
  b.calculation('flat', 'abs(ax*by-ay*bx)+abs(la*lb+ax*bx+ay*by)<la*lb/10^6')
  b.calculation('x', 'si(flat,-ay,ax/la+bx/lb)')
  b.calculation('y', 'si(flat,ax,ay/la+by/lb)')
  b.calculation('l', 'sqrt(x^2+y^2)')
  // A right angle is marked by a square, whose corner reaches further.
  b.calculation('behind', `${rayon + 18}+si(abs(ax*bx+ay*by)<la*lb/10^4,14,0)`)
  b.calculation('between', '18/sqrt(abs(1-si(flat,0,l^2/4))+0.01)')
  b.calculation('away', 'max(behind,between)')
  return b.at(around, 'away*x/l', 'away*y/l')
}

/** The value of an angle beside its vertex. */
function angleDisplay(b: Builder, valeurAssociee: CValDyn, pointLie: CPt): CValeurAffichee {
  const text = { nombreDecimales: 0, postChaine: '°' }
  return b.add(CValeurAffichee, { ...centred, ...text, valeurAssociee, pointLie })
}

export const mesureAngle = construction('MesureAngle', sides, (b, A, O, B) => {
  const pointLie = besideVertex(b, A, O, B)
  const angle = b.add(CMesureAngleGeometrique, { a: A, o: O, b: B })
  const mark = b.add(CMarqueAngleGeometrique, { a: A, o: O, b: B, rayon })
  const display = angleDisplay(b, angle, pointLie)
  return { angle, mark, display }
})

export const mesureAngleOriente = construction('MesureAngleOriente', sides, (b, A, O, B) => {
  const pointLie = besideVertex(b, A, O, B)
  const angle = b.add(CMesureAngleOriente, { a: A, o: O, b: B })
  const display = angleDisplay(b, angle, pointLie)
  return { angle, display, mark: b.add(CMarqueAngleOriente, { a: A, o: O, b: B, rayon }) }
})

/** The second side of an angle given in degrees, by a point of the first side and the vertex. */
export const affAngle = construction(
  'AffAngle',
  [aNumber('a'), aPoint, aPoint],
  (b, _value, A, O) => {
    const B = b.turned(A, O, `a*${flatAngle}/180`)
    const angle = b.add(CMesureAngleGeometrique, { a: A, o: O, b: B })
    const pointLie = besideVertex(b, A, O, B)
    const side = b.add(CDemiDroiteOA, { o: O, a: B })
    const mark = b.add(CMarqueAngleGeometrique, { a: A, o: O, b: B, rayon })
    const display = angleDisplay(b, angle, pointLie)
    return { side, mark, display }
  },
)
