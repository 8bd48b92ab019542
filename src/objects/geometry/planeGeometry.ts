import {
  distanceBetween,
  isNearZero,
  lineIntersectionPoint,
  pointOnLine,
  vectorsCollinear,
} from '../../kernel/base/numbers'
import type { Position } from '../../kernel/base/values'

export const LineLineIntersectionResult = { Paralleles: 0, Confondues: 1, Secantes: 2 } as const
export const LineCircleIntersectionResult = { Secants: 0, Tangents: 1, Vide: 2 } as const
export const CircleCircleIntersectionResult = {
  Confondus: 0,
  Vide: 1,
  Secants: 2,
  Tangents: 3,
} as const

/** How two objects lie to each other. */
export const RelativePositions = {
  appartient: 0,
  nappartient: 1,
  paralleles: 2,
  confondus: 3,
  secants: 4,
  secants1Point: 5,
  secants2Point: 6,
  tangents: 7,
  vide: 8,
  memeSupportDroite: 9,
  memeSupportCercle: 10,
} as const

export function pointsCollinear(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  x3: number,
  y3: number,
): boolean {
  return vectorsCollinear({ x: x2 - x1, y: y2 - y1 }, { x: x3 - x1, y: y3 - y1 })
}

export function pointOnSegment(
  x: number,
  y: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): boolean {
  const dx = x2 - x1
  const dy = y2 - y1
  if (isNearZero(dx) && isNearZero(dy)) return isNearZero(x - x1) && isNearZero(y - y1)
  if (!pointOnLine(x, y, x1, y1, { x: dx, y: dy })) return false
  const u = Math.abs(dy) > Math.abs(dx) ? (y - y1) / dy : (x - x1) / dx
  return (u >= 0 && u <= 1) || isNearZero(u) || isNearZero(1 - u)
}

/** Weights of the ends for a point of a segment; of one without length, the first end's. */
export function segmentBarycentricCoords(
  x: number,
  y: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): [number, number] {
  const d1 = distanceBetween(x, y, x1, y1)
  const d2 = distanceBetween(x, y, x2, y2)
  return d1 + d2 === 0 ? [1, 0] : [d2 / (d1 + d2), d1 / (d1 + d2)]
}

/** Weights of the vertices for a point of a triangle. */
export function triangleBarycentricCoords(
  x: number,
  y: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  x3: number,
  y3: number,
): [number, number, number] {
  if (pointOnSegment(x, y, x1, y1, x2, y2)) {
    const [w1, w2] = segmentBarycentricCoords(x, y, x1, y1, x2, y2)
    return [w1, w2, 0]
  }
  if (pointOnSegment(x, y, x1, y1, x3, y3)) {
    const [w1, w3] = segmentBarycentricCoords(x, y, x1, y1, x3, y3)
    return [w1, 0, w3]
  }
  const q = { x: 0, y: 0 }
  const side = { x: x3 - x2, y: y3 - y2 }
  lineIntersectionPoint(x1, y1, { x: x1 - x, y: y1 - y }, x2, y2, side, q)
  const [w1, across] = segmentBarycentricCoords(x, y, x1, y1, q.x, q.y)
  const [w2, w3] = segmentBarycentricCoords(q.x, q.y, x2, y2, x3, y3)
  return [w1, across * w2, across * w3]
}

/** Sides included. */
export function pointInTriangle(
  x: number,
  y: number,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  x3: number,
  y3: number,
): boolean {
  if (pointOnSegment(x, y, x1, y1, x2, y2) || pointOnSegment(x, y, x2, y2, x3, y3)) return true
  const side = (ax: number, ay: number, bx: number, by: number) =>
    Math.sign((bx - ax) * (y - ay) - (by - ay) * (x - ax))
  const turn = side(x1, y1, x2, y2)
  return turn !== 0 && turn === side(x2, y2, x3, y3) && side(x3, y3, x1, y1) * turn >= 0
}

/** Meet of two lines, each given by a point and a direction. */
export function intersectLines(
  x1: number,
  y1: number,
  e1: Position,
  x2: number,
  y2: number,
  e2: Position,
  out: Position,
): number {
  if (vectorsCollinear(e1, e2))
    return pointOnLine(x2, y2, x1, y1, e1)
      ? LineLineIntersectionResult.Confondues
      : LineLineIntersectionResult.Paralleles
  // Counted from the first point, which finds a point that both lines are drawn through as it is.
  const t = ((x2 - x1) * e2.y - (y2 - y1) * e2.x) / (e1.x * e2.y - e1.y * e2.x)
  out.x = x1 + t * e1.x
  out.y = y1 + t * e1.y
  return LineLineIntersectionResult.Secantes
}

/** Meets of a line and a circle; `out1` is the one that lies further along the direction. */
export function intersectLineCircle(
  px: number,
  py: number,
  v: Position,
  cx: number,
  cy: number,
  r: number,
  out1: Position,
  out2: Position,
): number {
  const ux = px - cx
  const uy = py - cy
  const along = v.x * ux + v.y * uy
  const across = v.x * uy - v.y * ux
  const square = v.x * v.x + v.y * v.y
  const distance = Math.abs(across) / Math.sqrt(square)
  const tangent = isNearZero(distance - r)
  if (distance > r && !tangent) return LineCircleIntersectionResult.Vide
  // As a product, which rounding cannot make negative however large the circle.
  const root = tangent ? 0 : Math.sqrt(square * (r - distance) * (r + distance))
  const t1 = (root - along) / square
  const t2 = (-root - along) / square
  out1.x = px + t1 * v.x
  out1.y = py + t1 * v.y
  out2.x = px + t2 * v.x
  out2.y = py + t2 * v.y
  return tangent ? LineCircleIntersectionResult.Tangents : LineCircleIntersectionResult.Secants
}

/** Meets of two circles; `out1` lies to the right on the screen when going from centre to centre. */
export function intersectCircles(
  x1: number,
  y1: number,
  r1: number,
  x2: number,
  y2: number,
  r2: number,
  out1: Position,
  out2: Position,
): number {
  const dx = x2 - x1
  const dy = y2 - y1
  if (isNearZero(dx) && isNearZero(dy))
    return isNearZero(r1 - r2)
      ? CircleCircleIntersectionResult.Confondus
      : CircleCircleIntersectionResult.Vide
  const d = Math.sqrt(dx * dx + dy * dy)
  const u = { x: dx / d, y: dy / d }
  const toAxis = (r1 * r1 - r2 * r2) / 2 / d
  const hx = (x1 + x2) / 2 + toAxis * u.x
  const hy = (y1 + y2) / 2 + toAxis * u.y
  switch (intersectLineCircle(hx, hy, { x: -u.y, y: u.x }, x1, y1, r1, out1, out2)) {
    case LineCircleIntersectionResult.Secants:
      return CircleCircleIntersectionResult.Secants
    case LineCircleIntersectionResult.Tangents:
      return CircleCircleIntersectionResult.Tangents
    default:
      return CircleCircleIntersectionResult.Vide
  }
}

/** Distance from a point to a line drawn from one place to the next; -1 without any. */
export function distanceToPath(
  x: number,
  y: number,
  xs: ArrayLike<number>,
  ys: ArrayLike<number>,
  first = 0,
  count = xs.length,
): number {
  let nearest = Number.POSITIVE_INFINITY
  for (let k = first; k < first + count; k++) {
    const next = Math.min(k + 1, first + count - 1)
    const [dx, dy] = [xs[next] - xs[k], ys[next] - ys[k]]
    const length = dx * dx + dy * dy
    const along = length === 0 ? 0 : ((x - xs[k]) * dx + (y - ys[k]) * dy) / length
    const t = Math.min(Math.max(along, 0), 1)
    nearest = Math.min(nearest, Math.hypot(x - xs[k] - t * dx, y - ys[k] - t * dy))
  }
  return count === 0 ? -1 : nearest
}

/** Foot of the perpendicular from a point to a line. */
export function orthogonalProjection(
  x: number,
  y: number,
  px: number,
  py: number,
  v: Position,
  out: Position,
): void {
  const t = ((x - px) * v.x + (y - py) * v.y) / (v.x * v.x + v.y * v.y)
  out.x = px + t * v.x
  out.y = py + t * v.y
}
