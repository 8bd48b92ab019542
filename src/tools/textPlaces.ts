import { ObjectNatures } from '../kernel/base/kinds'
import { pointOnLine } from '../kernel/base/numbers'
import type { Position, Rect } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAncetre } from '../objects/geometry/lines'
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

/** How far a text goes along a side to be in the window when it is moved away from there. */
function wayAlong({ app }: ToolRun, { emprise: box }: CAffLiePt, { x, y }: Position): Position {
  const { left, top, x: right, y: bottom } = app.dimf
  const into = (at: number, least: number, most: number) => Math.max(least, Math.min(at, most)) - at
  const dx = into(box.x + x, left, right - box.width)
  const dy = into(box.y + y, top, bottom - box.height)
  return dx === 0 ? { x: (-dy * y) / (x || 1), y: dy } : { x: dx, y: (-dx * x) / (y || 1) }
}

/**
 * How a new text gets on in some direction until it covers no other and no name, beginning at a distance
 * from its place; null where the window has no room for it. One that slides also goes along the side, as far
 * as it must to be in the window.
 */
function wayClear(
  run: ToolRun,
  text: CAffLiePt,
  { x, y }: Position,
  from: number,
  slides = false,
): Position | null {
  const taken = takenPlaces(run, text)
  const { emprise: box } = text
  const { dimf } = run.app
  const length = Math.hypot(x, y) || 1
  for (let way = from; way <= from + farthest; way += step) {
    const away = { x: (way * x) / length, y: (way * y) / length }
    const along = slides ? wayAlong(run, text, away) : { x: 0, y: 0 }
    if (Math.hypot(along.x, along.y) > farthest) continue
    const [dx, dy] = [away.x + along.x, away.y + along.y]
    const place = { ...box, x: box.x + dx, y: box.y + dy }
    const isInside =
      dimf.dansFenetre(place.x, place.y) &&
      dimf.dansFenetre(place.x + place.width, place.y + place.height)
    if (isInside && !taken.some(other => areNear(place, other))) return { x: dx, y: dy }
  }
  return null
}

/** Moves a new text on in some direction until it covers no other and no name, where there is room. */
export function moveClear(run: ToolRun, text: CAffLiePt, direction: Position): void {
  const way = wayClear(run, text, direction, 0)
  if (way !== null) run.change(text, { decX: text.decX + way.x, decY: text.decY + way.y })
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
 * The sides of a line beside which a text is not read as one about another figure, or else all; first
 * those from an index on.
 */
function freeSides(run: ToolRun, line: CLignePolygonaleAncetre, index: number): readonly Side[] {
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
  const inOrder = [...sides.slice(first), ...sides.slice(0, first)]
  const free = inOrder.filter(isFree)
  return free.length > 0 ? free : inOrder
}

/** The axes of a frame, which run through whatever stands around its origin. */
function isAxis(line: CElementBase, { list }: ToolRun): boolean {
  if (!(line instanceof CDroiteAncetre)) return false
  const passes = ({ x, y }: CPt) => pointOnLine(x, y, line.point_x, line.point_y, line.vect)
  return list.col.some(
    one => one instanceof CRepere && passes(one.o) && (passes(one.i) || passes(one.j)),
  )
}

/** Whether a place lies behind a text or at its edge. */
const isBehind =
  ({ emprise: { x, y, width, height } }: CAffLiePt) =>
  (at: Position): boolean =>
    at.x > x - step && at.x < x + width + step && at.y > y - step && at.y < y + height + step

/** Whether a text that is not drawn yet would hide a point, or a part of a line that is no axis. */
function hides(run: ToolRun, text: CAffLiePt): boolean {
  const { x, y, width, height } = text.emprise
  const reach = height / 2 + step
  const count = Math.ceil(width / reach)
  const places = Array.from(
    { length: count + 1 },
    (_, k) => x + height / 2 + (k / count) * (width - height),
  )
  const isCrossedBy = (line: CElementGraphique) =>
    places.some(at => {
      const distance = line.distancePoint(at, y + height / 2, true, reach)
      return distance !== -1 && distance < reach
    })
  return run.list.col.some(one =>
    one.estDeNature(ObjectNatures.NObjLigne)
      ? isCrossedBy(one) && !isAxis(one, run)
      : one instanceof CPt && one.hasg(true) && isBehind(text)(one),
  )
}

/** Moves a text that is not drawn yet from the middle of a side beside it; false where it has no room. */
function moveBeside(run: ToolRun, text: CAffLiePt, { x, y }: Position, slides: boolean): boolean {
  const { width, height } = text.emprise
  const length = Math.hypot(x, y) || 1
  const from = (Math.abs(x) * width + Math.abs(y) * height) / (2 * length) + 2 * step
  const way = wayClear(run, text, { x, y }, from, slides)
  if (way !== null) Object.assign(text, { decX: text.decX + way.x, decY: text.decY + way.y })
  return way !== null
}

/**
 * A text beside a line: outside of the figure where there is room at one of its sides, or else inside, and
 * where it hides nothing if possible. Only where the window is too narrow for that it leaves the middle of
 * the side. `textAt` puts one there, and doesn't draw it yet.
 */
export function besideLine<T extends CAffLiePt>(
  run: ToolRun,
  line: CLignePolygonaleAncetre,
  index: number,
  textAt: (side: Side) => T,
): T {
  const { left, x: right } = run.app.dimf
  const sides = freeSides(run, line, index)
  const unmoved = textAt(sides[0])
  // The names of a hundred corners have room nowhere.
  if (unmoved.emprise.width > right - left) return unmoved
  let clear: T | null = null
  for (const slides of [false, true])
    for (const way of [1, -1])
      for (const side of sides) {
        const text = textAt(side)
        const { x, y } = outward(side, line.colPoints)
        // It goes with its point out of the window.
        const isSeen = text.hasg(true)
        if (!isSeen || !moveBeside(run, text, { x: way * x, y: way * y }, slides)) continue
        if (!hides(run, text)) return text
        clear ??= text
      }
  return clear ?? unmoved
}

/**
 * Whether a text that is not drawn yet has room in a polygon where it stands, and is not read as one about
 * another that lies there too.
 */
export function fitsInside(run: ToolRun, text: CAffLiePt, polygon: CPolygone): boolean {
  const { x, y, width, height } = text.emprise
  const [left, top, right, bottom] = [x - step, y - step, x + width + step, y + height + step]
  const places = [left, (left + right) / 2, right].flatMap(x => [top, bottom].map(y => ({ x, y })))
  const holds = (one: CPolygone) => (at: Position) => one.pointInterieur(at.x, at.y)
  const isAround = (one: CPolygone) => polygon.colPoints.every(holds(one))
  return (
    places.every(at => run.app.dimf.dansFenetre(at.x, at.y) && holds(polygon)(at)) &&
    !otherPolygons(run, polygon).some(one => places.some(holds(one)) && !isAround(one)) &&
    !polygon.colPoints.some(isBehind(text)) &&
    !takenPlaces(run, text).some(other => areNear(text.emprise, other)) &&
    !hides(run, text)
  )
}
