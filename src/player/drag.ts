import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { initialiseTraces, redessine } from '../kernel/model/listDisplay'
import type { CPt } from '../objects/geometry/points'

/** A point on its way with the pointer. What follows it is found once, at the start. */
export class PointDrag {
  readonly point: CPt
  private readonly followers: readonly CElementBase[]

  constructor(point: CPt) {
    this.point = point
    const list = point.listeProprietaire
    initialiseTraces(list)
    this.followers = list.dependantsPourCapture(point)
  }

  moveTo({ x, y }: Position): void {
    const { point, followers } = this
    if (Math.abs(x - point.x) < 1 && Math.abs(y - point.y) < 1) return
    const list = point.listeProprietaire
    const { dimf } = list.documentProprietaire ?? {}
    if (dimf === undefined || !point.deplaceVers(dimf, x, y)) return
    list.recalcule(followers, false)
    redessine(list, followers)
  }
}

export const isMovablePoint = (object: CElementGraphique | null): object is CPt =>
  object?.estLibre() === true
