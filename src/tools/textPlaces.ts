import type { Position, Rect } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CPt } from '../objects/geometry/points'
import { type CLignePolygonaleAncetre, CPolygone } from '../objects/geometry/polygons'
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

type Side = readonly [a: CPt, b: CPt]

/** Straight out of a figure through one of its sides, which is as long. */
function outward([a, b]: Side, corners: readonly CPt[]): Position {
  const [x, y] = [a.y - b.y, b.x - a.x]
  const inside = corners.reduce((sum, at) => sum + x * (at.x - a.x) + y * (at.y - a.y), 0)
  return inside > 0 ? { x: -x, y: -y } : { x, y }
}

const otherPolygons = ({ list }: ToolRun, line: CLignePolygonaleAncetre) =>
  list.col.filter(
    (one): one is CPolygone => one instanceof CPolygone && one !== line && one.hasg(true),
  )

/**
 * The side of a line beside which a text is not read as one about another figure, that of an index if
 * possible.
 */
export function freeSide(run: ToolRun, line: CLignePolygonaleAncetre, index: number): Side {
  const { colPoints: corners } = line
  const sides = corners.slice(1).map((end, k): Side => [corners[k], end])
  const others = otherPolygons(run, line)
  const isFree = (side: Side) => {
    const [{ x, y }, [a, b]] = [outward(side, corners), side]
    const part = (2 * step) / (Math.hypot(x, y) || 1)
    const at = [(a.x + b.x) / 2 + part * x, (a.y + b.y) / 2 + part * y] as const
    return run.app.dimf.dansFenetre(...at) && !others.some(one => one.pointInterieur(...at))
  }
  const first = Math.min(index, sides.length - 1)
  return [...sides.slice(first), ...sides].find(isFree) ?? sides[first]
}

/** Puts a new text from the middle of a side beside it, outside of the figure where there is room. */
export function moveOffSide(
  run: ToolRun,
  text: CAffLiePt,
  side: Side,
  corners: readonly CPt[],
): void {
  const { x, y } = outward(side, corners)
  const { width, height } = text.emprise
  const away = (Math.abs(x) * width + Math.abs(y) * height) / (2 * Math.hypot(x, y) || 1) + 2 * step
  if (!moveClear(run, text, { x, y }, away)) moveClear(run, text, { x: -x, y: -y }, away)
}

/**
 * Whether a text that is not drawn yet has room in a polygon where it stands, and is not read as one about
 * another that lies there too.
 */
export function fitsInside(run: ToolRun, text: CAffLiePt, polygon: CPolygone): boolean {
  const { x, y, width, height } = text.emprise
  const [left, top, right, bottom] = [x - step, y - step, x + width + step, y + height + step]
  const places = [left, (left + right) / 2, right].flatMap(x => [top, bottom].map(y => ({ x, y })))
  const isCovered = (at: Position) => at.x > left && at.x < right && at.y > top && at.y < bottom
  const holds = (one: CPolygone) => (at: Position) => one.pointInterieur(at.x, at.y)
  const isAround = (one: CPolygone) => polygon.colPoints.every(holds(one))
  const points = run.list.col.filter(one => one instanceof CPt && one.hasg(true)) as CPt[]
  return (
    places.every(at => run.app.dimf.dansFenetre(at.x, at.y) && holds(polygon)(at)) &&
    !otherPolygons(run, polygon).some(one => places.some(holds(one)) && !isAround(one)) &&
    ![...polygon.colPoints, ...points].some(isCovered) &&
    !takenPlaces(run, text).some(other => areNear(text.emprise, other))
  )
}
