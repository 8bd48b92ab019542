import { pointerTolerance } from '../base/constants'
import { type NatureMask, ObjectNatures } from '../base/kinds'
import type { Position } from '../base/values'
import type { CElementGraphique } from './CElementGraphique'
import type { CListeObjets } from './CListeObjets'
import type { ProximityInfo } from './ProximityInfo'

interface HitOptions {
  /** Near points hide everything else. */
  pointsFirst?: boolean
  /** How far away an object is still meant, in figure pixels. */
  reach?: number
  excluded?: CListeObjets | null
  /** Masked objects count too. */
  evenMasked?: boolean
  /** What else an object must be to count. */
  accepts?: (object: CElementGraphique) => boolean
}

/** Finds the objects of some kinds near a place of the figure; gives their number. */
export function procheDe(
  list: CListeObjets,
  kinds: NatureMask,
  { x, y }: Position,
  info: ProximityInfo,
  options: HitOptions = {},
): number {
  const { pointsFirst, reach = pointerTolerance.mouse } = options
  const { excluded, evenMasked = false, accepts } = options
  info.metAZero()
  for (const each of list.col) {
    const object = each as CElementGraphique
    if (object.getNature().isZero() || !object.estDeNature(kinds)) continue
    if (object.estElementIntermediaire() || excluded?.contains(object)) continue
    if (accepts && !accepts(object)) continue
    const distance = object.distancePoint(x, y, !evenMasked, reach)
    if (distance !== -1 && distance < reach) info.ajoute(object)
  }
  if (pointsFirst && info.nombrePointsVoisins > 0) info.metAZeroObjetsNonPoints()
  return info.nombreObjetsProches
}

/** The same for what can be dragged now. */
export function procheDePourCapture(
  list: CListeObjets,
  kinds: NatureMask,
  point: Position,
  info: ProximityInfo,
  options: HitOptions = {},
): number {
  const accepts = (object: CElementGraphique) =>
    !object.masque &&
    object.estCapturableSouris() &&
    (object.estLibre() || !object.estDeNature(ObjectNatures.NPointMobile))
  return procheDe(list, kinds, point, info, { ...options, evenMasked: false, accepts })
}
