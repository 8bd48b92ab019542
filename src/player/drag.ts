import type { Position } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { initialiseTraces, refresh } from '../kernel/model/listDisplay'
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
  return () => {
    refresh(list, followers)
  }
}

export function dragPoint(point: CPt): Drag {
  const follow = followersOf(point)
  return {
    moveTo({ x, y }) {
      if (Math.abs(x - point.x) < 1 && Math.abs(y - point.y) < 1) return
      const { dimf } = point.listeProprietaire.documentProprietaire ?? {}
      if (dimf !== undefined && point.deplaceVers(dimf, x, y)) follow()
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
      refresh(list)
    },
  }
}
