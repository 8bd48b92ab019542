import { ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { getDimf } from '../kernel/model/listDisplay'
import { follow } from '../kernel/model/pauses'
import type { CRepere } from '../objects/geometry/frame'

/**
 * About which a figure is zoomed unless somebody names a place: where the unit length begins, else the
 * origin of the first frame, else the middle of the window. Pinned, the first two would not move.
 */
function zoomCentre(list: CListeObjets): Position {
  const unit = list.pointeurLongueurUnite?.point1 as (Position & { existe: boolean }) | undefined
  if (unit?.existe) return unit
  const frame = list.col.find(
    object =>
      object.estDeNature(ObjectNatures.NRepere) &&
      object.existe &&
      !object.estElementIntermediaire(),
  )
  if (frame !== undefined) return (frame as CRepere).o
  const { x, y, left, top } = getDimf(list)
  return { x: (left + x) / 2, y: (top + y) / 2 }
}

/** Shows a figure larger or smaller, as the wheel and the tools do. */
export function zoomFigure(list: CListeObjets, ratio: number): void {
  const { x, y } = zoomCentre(list)
  list.zoom(x, y, ratio)
  follow(list)
}
