import type { CValDyn } from '../../calculation/objects/CValDyn'
import {
  CLongueur,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
} from '../../calculation/objects/measures'
import { uniteDegre } from '../../kernel/base/constants'
import { CMarqueAngleGeometrique, CMarqueAngleOriente } from '../../objects/display/angleMarks'
import { CCercleOR } from '../../objects/geometry/circles'
import { CBissectrice, CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CDemiDroiteOA } from '../../objects/geometry/lines'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { type Builder, centred } from '../../player/figures/Builder'
import { construction } from './construction'
import { pixels, rightAngle } from './pieces'
import { aLength, aNamedPoint, aNumber, aPoint } from './sources'

const ends = [aNamedPoint('A'), aNamedPoint('B')] as const
const sides = [aNamedPoint('A'), aNamedPoint('O'), aNamedPoint('B')] as const

/** The middle of two points, and names for the pixels from there to the second one. */
function middle(b: Builder, point1: CPt, point2: CPt) {
  const middle = b.add(CMilieu, { point1, point2 })
  const around = pixels(b, middle)
  b.coordinates(around, point2, 'x', 'y')
  return { middle, around }
}

/** The place above a segment, as far from its middle as a text needs that always lies level. */
function above(b: Builder, A: CPt, B: CPt) {
  const { around } = middle(b, A, B)
  b.calculation('half', 'sqrt(x^2+y^2)*si(x<0,-1,1)')
  b.calculation('away', '1+abs(10*x/half)+abs(24*y/half)')
  return { ...centred, pointLie: b.at(around, '-away*y/half', 'away*x/half') }
}

/** A value at the middle of a segment, standing on it whichever way it lies. */
function standing(b: Builder, length: CLongueur, A: CPt, B: CPt): CValeurAffichee {
  const { middle: pointLie } = middle(b, A, B)
  const angText = b.angle(`si(x=0,${rightAngle},arctan(y/x))`)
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

/** The place of an angle's value: on the bisector, away from the vertex. */
function besideVertex(b: Builder, A: CPt, O: CPt, B: CPt): CPt {
  const droiteLiee = b.add(CBissectrice, { b: A, a: O, c: B })
  return b.onLine(droiteLiee, 480)
}

/** The value of an angle beside its vertex, as the figure counts angles. */
function angleDisplay(b: Builder, valeurAssociee: CValDyn, pointLie: CPt): CValeurAffichee {
  const inDegrees = b.list.uniteAngle === uniteDegre
  const text = inDegrees ? { nombreDecimales: 0, postChaine: '°' } : { nombreDecimales: 2 }
  return b.add(CValeurAffichee, { ...centred, ...text, valeurAssociee, pointLie })
}

export const mesureAngle = construction('MesureAngle', sides, (b, A, O, B) => {
  const pointLie = besideVertex(b, A, O, B)
  const angle = b.add(CMesureAngleGeometrique, { a: A, o: O, b: B })
  const mark = b.add(CMarqueAngleGeometrique, { a: A, o: O, b: B, rayon: 30 })
  const display = angleDisplay(b, angle, pointLie)
  return { angle, mark, display }
})

export const mesureAngleOriente = construction('MesureAngleOriente', sides, (b, A, O, B) => {
  const pointLie = besideVertex(b, A, O, B)
  const angle = b.add(CMesureAngleOriente, { a: A, o: O, b: B })
  const display = angleDisplay(b, angle, pointLie)
  return { angle, display, mark: b.add(CMarqueAngleOriente, { a: A, o: O, b: B, rayon: 30 }) }
})

/** The second side of an angle given by its value, a point of the first side and the vertex. */
export const affAngle = construction(
  'AffAngle',
  [aNumber('a'), aPoint, aPoint],
  (b, _value, A, O) => {
    const B = b.turned(A, O, 'a')
    const angle = b.add(CMesureAngleGeometrique, { a: A, o: O, b: B })
    const pointLie = besideVertex(b, A, O, B)
    const side = b.add(CDemiDroiteOA, { o: O, a: B })
    const mark = b.add(CMarqueAngleGeometrique, { a: A, o: O, b: B, rayon: 30 })
    const display = angleDisplay(b, angle, pointLie)
    return { side, mark, display }
  },
)
