import { ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { initialiseTraces } from '../kernel/model/listDisplay'
import { follow } from '../kernel/model/pauses'
import type { CPt } from '../objects/geometry/points'

/** Something on its way with the pointer. */
export interface Drag {
  moveTo(at: Position): void
}

/** Has all that changes with a dragged object follow it; what that is is found once, at the start. */
export function followersOf(object: CElementGraphique): () => void {
  const list = object.listeProprietaire
  initialiseTraces(list)
  const followers = list.dependantsPourCapture(object)
  return () => follow(list, followers)
}

/**
 * A point follows the pointer to where it can go; out of the window a free one stays where it was. A
 * fast pointer leaves out places on its way: what holds a point, such as the track of a slider, still
 * lets it go as far as a slow pointer had taken it.
 */
export function dragPoint(point: CPt): Drag {
  const bringAlong = followersOf(point)
  const isHeld = !point.estDeNature(ObjectNatures.NPointBase)
  let followed: Position = { x: point.x, y: point.y }
  return {
    moveTo(at) {
      if (Math.abs(at.x - point.x) < 1 && Math.abs(at.y - point.y) < 1) return
      const { dimf } = point.listeProprietaire.documentProprietaire ?? {}
      if (dimf === undefined) return
      const { x, y, listeProprietaire: list } = point
      const before = followed
      let [next, refused] = [at, at]
      do {
        if (point.deplaceVers(dimf, next.x, next.y)) followed = next
        else refused = next
        next = { x: (followed.x + refused.x) / 2, y: (followed.y + refused.y) / 2 }
      } while (isHeld && Math.hypot(refused.x - followed.x, refused.y - followed.y) > 0.5)
      if (followed === before) return
      // From step to step most moves change nothing.
      list.recalcule([point], false)
      if (point.x !== x || point.y !== y || !point.existe) bringAlong()
    },
  }
}

/** The whole figure, held at a place. */
export function dragFigure(list: CListeObjets, from: Position): Drag {
  let last = from
  return {
    moveTo(at) {
      const [dx, dy] = [at.x - last.x, at.y - last.y]
      if ((dx === 0 && dy === 0) || !list.translateDe(dx, dy)) return
      last = at
      follow(list)
    },
  }
}
