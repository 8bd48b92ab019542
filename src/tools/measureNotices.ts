import { select } from '../editing/queries'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CPt } from '../objects/geometry/points'
import type { ToolRun } from './ToolRun'

/**
 * Says that lengths go by the unit of the first axis where a frame has another one on the second axis, and
 * none of the measured ways is level with the first.
 */
export function tellUnit(run: ToolRun, ...ways: (readonly CPt[])[]): void {
  const { list } = run
  const unit = list.pointeurLongueurUnite?.rendLongueur() ?? 0
  const isUnit = (length: number) => Math.abs(length - unit) < unit / 1000
  const frames = select(list, { kind: ObjectNatures.NRepere, shown: true, existing: true })
  const misleads = frames.some(({ u, v, unitex, unitey, j }) => {
    const size = Math.hypot(u.x, u.y)
    const leaves = ([start, ...others]: readonly CPt[]) =>
      others.some(({ x, y }) => Math.abs(u.x * (y - start.y) - u.y * (x - start.x)) > size)
    // A mere grid has no names: its steps are no units.
    const isUneven = isUnit(size / unitex) && !isUnit(Math.hypot(v.x, v.y) / unitey)
    return j.nom !== '' && isUneven && ways.every(leaves)
  })
  if (misleads) run.tellOnce('MesUnite', 'MesUniteVraie')
}

/** Says that an angle is that of the drawing where its points turn with a solid. */
export function tellDrawn(run: ToolRun, ...points: readonly CPt[]): void {
  // By these `Space` draws all that is turned.
  const turns = ['cθ', 'cφ'].map(name => run.list.col.find(object => object.getNom() === name))
  const isTurned = (point: CPt) => turns.every(turn => turn !== undefined && point.depDe(turn))
  if (points.some(isTurned)) run.tellOnce('MesDessin', 'MesDessinVraie')
}
