import {
  CLongueur,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
  CMesureX,
  CMesureY,
} from '../../calculation/objects/measures'
import { CMarqueAngleGeometrique, CMarqueAngleOriente } from '../../objects/display/angleMarks'
import { CCercleOR } from '../../objects/geometry/circles'
import { CBissectrice } from '../../objects/geometry/derivedLines'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { CPt } from '../../objects/geometry/points'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import type { Builder } from '../../player/figures/Builder'
import { construction } from './construction'

const centred = {
  alignementHorizontal: CAffLiePt.alignHorCent,
  alignementVertical: CAffLiePt.alignVerCent,
}

/** A frame that counts pixels from a point, to the right and upwards. */
function pixels(b: Builder, origin: CPt): CRepere {
  const cercleLie = b.add(CCercleOR, { o: origin, r: b.value('100'), inPixels: true })
  const [i, j] = [0, Math.PI / 2].map(abscisse => b.add(CPointLieCercle, { cercleLie, abscisse }))
  const [uniteX, uniteY] = [b.value('100'), b.value('100')]
  return b.add(CRepere, { o: origin, i, j, uniteX, uniteY })
}

/** A value at the middle of a segment, standing on it whichever way it lies. */
function standing(b: Builder, length: CLongueur, A: CPt, B: CPt): CValeurAffichee {
  const pointLie = b.add(CMilieu, { point1: A, point2: B })
  const place = { repereAssocie: pixels(b, pointLie), pointMesure: B }
  b.add(CMesureX, { ...place, nomCalcul: 'x' })
  b.add(CMesureY, { ...place, nomCalcul: 'y' })
  const angText = b.angle('si(x=0,arccos(0),arctan(y/x))')
  const low = { ...centred, alignementVertical: CAffLiePt.alignVerLow }
  return b.add(CValeurAffichee, { ...low, valeurAssociee: length, pointLie, angText })
}

/** A length and its value above the middle. */
export const mesureLongueur = construction('MesureLongueur', [CPt, CPt], (b, A, B) => {
  const pointLie = b.add(CMilieu, { point1: A, point2: B })
  const length = b.add(CLongueur, { point1: A, point2: B })
  const place = { ...centred, pointLie, decY: -10 }
  return { length, display: b.add(CValeurAffichee, { ...place, valeurAssociee: length }) }
})

export const mesLongOr = construction('MesLongOr', [CPt, CPt], (b, A, B) => {
  const length = b.add(CLongueur, { point1: A, point2: B })
  return { length, display: standing(b, length, A, B) }
})

/** The same for a length that the figure has already. */
export const affValOr = construction('AffValOr', [CLongueur, CPt, CPt], (b, length, A, B) => ({
  display: standing(b, length, A, B),
}))

/** The place of an angle's value: on the bisector, away from the vertex. */
function besideVertex(b: Builder, A: CPt, O: CPt, B: CPt): CPt {
  const droiteLiee = b.add(CBissectrice, { b: A, a: O, c: B })
  return b.onLine(droiteLiee, 480)
}

const degrees = { ...centred, nombreDecimales: 0, postChaine: '°' }

export const mesureAngle = construction('MesureAngle', [CPt, CPt, CPt], (b, A, O, B) => {
  const pointLie = besideVertex(b, A, O, B)
  const sides = { a: A, o: O, b: B }
  const angle = b.add(CMesureAngleGeometrique, sides)
  const mark = b.add(CMarqueAngleGeometrique, { ...sides, rayon: 30 })
  const display = b.add(CValeurAffichee, { ...degrees, valeurAssociee: angle, pointLie })
  return { angle, mark, display }
})

export const mesureAngleOriente = construction(
  'MesureAngleOriente',
  [CPt, CPt, CPt],
  (b, A, O, B) => {
    const pointLie = besideVertex(b, A, O, B)
    const sides = { a: A, o: O, b: B }
    const angle = b.add(CMesureAngleOriente, sides)
    const display = b.add(CValeurAffichee, { ...degrees, valeurAssociee: angle, pointLie })
    return { angle, display, mark: b.add(CMarqueAngleOriente, { ...sides, rayon: 30 }) }
  },
)
