import { ObjectNatures } from '../kernel/base/kinds'
import type { Position, WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import {
  CPointLieCercle,
  CPointLieDroite,
  CPointLieLigne,
  CPointLiePoint,
} from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CPointLieLieuParPtLie, CPointLieLieuParVar } from '../objects/geometry/pointsOnLoci'
import type { CLignePolygonaleAncetre } from '../objects/geometry/polygons'
import { aCircle, aLine, aLocus, anArc, aPoint, aPolygonalLine, either } from './kinds'
import type { Workshop } from './sequence'

const { NTteDroite, NTtCercle, NLieu } = ObjectNatures

/** What can hold a point. */
export const aCarrier = either(aLine, aCircle, anArc, aPolygonalLine, aLocus)

function linkedTo({ list, styles }: Workshop, object: CElementGraphique): CPt {
  const look = styles.point()
  if (object.estDeNature(aPoint.mask))
    return create(CPointLiePoint, list, { ...look, pointAssocie: object })
  if (object.estDeNature(NTteDroite))
    return create(CPointLieDroite, list, { ...look, droiteLiee: object })
  if (object.estDeNature(NTtCercle))
    return create(CPointLieCercle, list, { ...look, cercleLie: object })
  if (object.estDeNature(NLieu)) {
    const type = object.className === 'CLieuDePoints' ? CPointLieLieuParPtLie : CPointLieLieuParVar
    return create(type, list, { ...look, lieuAssocie: object })
  }
  return create(CPointLieLigne, list, { ...look, ligneLiee: object as CLignePolygonaleAncetre })
}

/** How far from a press its point may come to lie, in pixels. */
const farthest = 120

/**
 * A point held on an object where that was pressed. Beside the border of the window the nearest place
 * of a line can lie outside, where the point is not let go: then it is put as near as it can be seen.
 */
export function pointOn(
  workshop: Workshop,
  object: CElementGraphique,
  { x, y }: Position,
  dimf: WindowSize,
): CPt {
  const point = linkedTo(workshop, object)
  if (point.deplaceVers(dimf, x, y)) return point
  for (let r = 2; r <= farthest; r += 2)
    for (let turn = 0; turn < 2 * Math.PI; turn += Math.PI / 8)
      if (point.deplaceVers(dimf, x + r * Math.cos(turn), y + r * Math.sin(turn))) return point
  return point
}
