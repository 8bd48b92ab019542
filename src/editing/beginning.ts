import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CPointBase } from '../objects/geometry/points'
import { isMobile, type Place, placeOf, putAt } from './freedom'
import { getMacroPourConst } from './solution'

/** What the pupil of an exercise is given. Undo reads the figure anew: objects are known by their positions. */
export interface Beginning {
  /** How many objects; the pupil's follow them. */
  readonly count: number
  /** Those that the pupil never sees: what the teacher has hidden, and the button that would show it. */
  readonly hidden: ReadonlySet<number>
  /** Where everything stood that can be dragged or changed. */
  readonly places: ReadonlyMap<number, Place>
}

export function beginningOf(list: CListeObjets, count: number): Beginning {
  const given = list.col.slice(0, count) as CElementGraphique[]
  const solution = getMacroPourConst(list)
  const hidden = given.filter(
    object => object.estDeNature(ObjectNatures.NTtObj) && (object.masque || object === solution),
  )
  return {
    count,
    hidden: new Set(hidden.map(({ index }) => index)),
    places: new Map(given.filter(isMobile).map(object => [object.index, placeOf(object)])),
  }
}

/** A free point with the place where it stood at first. */
type Stood = readonly [now: CPointBase, x: number, y: number]

/** How a figure has been zoomed and moved: two points that nobody has dragged tell it, and others agree. */
function viewOf(points: readonly Stood[]) {
  const agreeing = (ratio: number, dx: number, dy: number) =>
    points.filter(
      ([now, x, y]) => Math.hypot(ratio * x + dx - now.x, ratio * y + dy - now.y) < 1e-6,
    ).length
  let view = { ratio: 1, dx: 0, dy: 0, count: agreeing(1, 0, 0) }
  points.forEach(([a, x, y], k) => {
    const [b, u, v] = points[(k + 1) % points.length]
    const ratio = Math.hypot(b.x - a.x, b.y - a.y) / Math.hypot(u - x, v - y)
    const [dx, dy] = [a.x - ratio * x, a.y - ratio * y]
    const count = agreeing(ratio, dx, dy)
    if (count > view.count) view = { ratio, dx, dy, count }
  })
  return view
}

/**
 * Puts what was given where it stood at first, in the figure as it is zoomed now; false where it stands
 * there.
 */
export function putBackToStart({ col }: CListeObjets, { places }: Beginning): boolean {
  const isPinned = (object: CElementBase) => object instanceof CPointBase && object.fixed
  const free = [...places].flatMap(([index, [x, y]]): readonly Stood[] => {
    const point = col[index]
    return point instanceof CPointBase && !point.fixed ? [[point, x, y]] : []
  })
  const { ratio, dx, dy } = viewOf(free)
  let isElsewhere = false
  for (const [index, place] of places) {
    const object = col[index]
    const now = placeOf(object)
    putAt(object, place)
    if (object.estDeNature(ObjectNatures.NTtPoint) && !isPinned(object)) {
      object.zoom(ratio, 0, 0)
      object.translateDe(dx, dy)
    }
    isElsewhere ||= placeOf(object).some((number, k) => Math.abs(number - now[k]) > 1e-6)
  }
  return isElsewhere
}
