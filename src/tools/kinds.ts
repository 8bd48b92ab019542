import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import type { CLieuDeBase } from '../objects/display/loci'
import type { CArcDeCercleAncetre } from '../objects/geometry/arcs'
import type { CCercle } from '../objects/geometry/circles'
import type { CDroite, CDroiteAncetre } from '../objects/geometry/lines'
import type { CPointLie } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import type { CLignePolygonaleAncetre, CPolygone } from '../objects/geometry/polygons'
import type { CSegment, CVecteur } from '../objects/geometry/segments'
import type { CMacro } from '../objects/macros/CMacro'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'

const O = ObjectNatures

/** What the user is to designate; it knows the class of what is then given. */
export interface Kind<T extends CElementGraphique> {
  readonly mask: NatureMask<T>
  /** An empty place gives a new free point: always, or where the user has chosen so. */
  readonly orNewPoint?: boolean | 'always'
  /** Points and lines without a name get one, which goes with the story. */
  readonly named?: boolean
}

const kind = <T extends CElementGraphique>(mask: NatureMask<T>): Kind<T> => ({ mask })

/** One that is there already. */
export const aPoint = kind<CPt>(O.NTtPoint)
/** One that is there, or a new one at an empty place. */
export const anyPoint: Kind<CPt> = { ...aPoint, orNewPoint: true }
/** The same whatever the user has chosen: something is put there. */
export const aPlace: Kind<CPt> = { ...aPoint, orNewPoint: 'always' }
/** What is spoken of by its name, or those of its points. */
export const aNamed = <T extends CElementGraphique>(kind: Kind<T>): Kind<T> => ({
  ...kind,
  named: true,
})
export const aNamedPoint = aNamed(aPoint)

export const anObject = kind<CElementGraphique>(O.NTtObj)
/** What shows its name beside it. */
export const aNameable = kind<CElementGraphique>(O.NObjNommable)
export const aLine = kind<CDroiteAncetre>(O.NTteDroite)
/** A line, a ray or a segment, but no vector. */
export const aStraight = kind<CDroiteAncetre>(O.NTteDroiteSaufVect)
/** A line that ends nowhere. */
export const aFullLine = kind<CDroite>(O.NDroite)
export const aSegment = kind<CSegment>(O.NSegment)
export const aVector = kind<CVecteur>(O.NVecteur)
export const aCircle = kind<CCercle>(O.NCercle)
export const anArc = kind<CArcDeCercleAncetre>(O.NArc)
export const aPolygon = kind<CPolygone>(O.NPolygone)
/** A polygon or a broken line. */
export const aPolygonalLine = kind<CLignePolygonaleAncetre>(O.NLigneOuPoly)
export const aLocus = kind<CLieuDeBase>(O.NLieu)
/** A point held on a line, a circle or the like. */
export const aLinkedPoint = kind<CPointLie>(O.NPointLie)
/** What a locus can repeat. */
export const aTraceable = kind<CElementGraphique>(
  NatureMask.or(O.NTtObjPourLieu, O.NSurface, O.NImage),
)
/** A point that can be dragged. */
export const aMobilePoint = kind<CPt>(O.NPointMobile)
export const anAngleMark = kind<CMarqueAngleAncetre>(O.NMarqueAngle)
/** A text, a picture, a button or a formula field. */
export const aDisplay = kind<CAffLiePt>(O.NAffLieAPoint)
/** A button of the figure. */
export const aButton = kind<CMacro>(O.NMacro)
/** What has looks of its own. */
export const aDressable = kind<CElementGraphique>(O.NTtObjSaufDuplique)
export const aDuplicable = kind<CElementGraphique>(O.NTtObjPourDup)
export const aCloneable = kind<CElementGraphique>(
  NatureMask.or(O.NTtPoint, O.NDroite, O.NSegment, O.NDemiDroite, O.NCercle, O.NArc),
)
/** What a transformation can map. */
export const anImageable = kind<CElementGraphique>(O.NTtObjPourTransf)

type Of<K> = K extends Kind<infer T> ? T : never

/** One or another; a new point can be made if one of them allows it. */
export function either<K extends readonly Kind<CElementGraphique>[]>(
  ...kinds: K
): Kind<Of<K[number]>> {
  return {
    mask: NatureMask.or(...kinds.map(({ mask }) => mask)),
    orNewPoint: kinds.some(({ orNewPoint }) => orNewPoint === true),
  }
}
