import type { Position, Rect } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CPt } from '../objects/geometry/points'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import type { ToolRun } from './ToolRun'

/** How far a text is moved at most, beyond which nobody would know what it is about; in pixels. */
const farthest = 80
const step = 4
/** Two numbers side by side would be read as one. */
const between = 8

type Box = Pick<Rect, 'x' | 'y' | 'width' | 'height'>

/** Where all other texts and names are that can be seen. */
function takenPlaces({ list }: ToolRun, text: CAffLiePt): readonly Box[] {
  const others = (list.col as CElementGraphique[]).filter(({ g }) => g?.isConnected && g !== text.g)
  return others.flatMap<Box>(object => {
    if (object instanceof CAffLiePt) {
      const { x, y, width, height } = object.emprise
      return [{ x: x - between, y, width: width + 2 * between, height }]
    }
    return object.empriseNom ?? []
  })
}

const areNear = (a: Box, b: Box) =>
  Math.max(a.x - b.x - b.width, b.x - a.x - a.width, a.y - b.y - b.height, b.y - a.y - a.height) <
  step

/**
 * Moves a new text on in some direction until it covers no other and no name, beginning at a distance
 * from its place; false where the window has no room for it.
 */
export function moveClear(run: ToolRun, text: CAffLiePt, { x, y }: Position, from = 0): boolean {
  const taken = takenPlaces(run, text)
  const { decX, decY, emprise: box } = text
  const length = Math.hypot(x, y) || 1
  for (let way = from; way <= from + farthest; way += step) {
    const [dx, dy] = [(way * x) / length, (way * y) / length]
    const place = { ...box, x: box.x + dx, y: box.y + dy }
    const { dimf } = run.app
    const isInside =
      dimf.dansFenetre(place.x, place.y) &&
      dimf.dansFenetre(place.x + place.width, place.y + place.height)
    if (!isInside || taken.some(other => areNear(place, other))) continue
    if (way > 0) run.change(text, { decX: decX + dx, decY: decY + dy })
    return true
  }
  return false
}

/** Puts a new text from the middle of a side beside it, outside of the figure where there is room. */
export function moveOffSide(
  run: ToolRun,
  text: CAffLiePt,
  [a, b]: readonly CPt[],
  corners: readonly CPt[],
): void {
  const across = { x: a.y - b.y, y: b.x - a.x }
  const { width, height } = text.emprise
  const length = Math.hypot(across.x, across.y) || 1
  const away = (Math.abs(across.x) * width + Math.abs(across.y) * height) / (2 * length) + 2 * step
  const inside = corners.reduce(
    (sum, { x, y }) => sum + across.x * (x - a.x) + across.y * (y - a.y),
    0,
  )
  const outward = inside > 0 ? -1 : 1
  for (const side of [outward, -outward])
    if (moveClear(run, text, { x: side * across.x, y: side * across.y }, away)) return
}
