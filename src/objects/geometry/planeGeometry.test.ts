/*
 * Checks the plane geometry functions on fixed cases and on sweeps of angles where rounding
 * matters. The functions that find meets return a code and write points into objects passed to
 * them, so the tests hand in places with known coordinates and look at what was written. Computed
 * points are compared with a small tolerance, while a call that finds no single meet must leave
 * its places untouched.
 */
import { expect, test } from 'vitest'
import {
  CircleCircleIntersectionResult as Circles,
  intersectCircles,
  intersectLineCircle,
  intersectLines,
  LineCircleIntersectionResult as LineCircle,
  LineLineIntersectionResult as Lines,
  pointInTriangle,
  pointOnSegment,
  triangleBarycentricCoords,
} from './planeGeometry'

const at = (x: number, y: number) => ({ x: expect.closeTo(x, 9), y: expect.closeTo(y, 9) })
/**
 * Fresh objects for each call, as they get written to; no meet expected below is at (-1, -1), so
 * that value means nothing was written.
 */
const places = () => [
  { x: -1, y: -1 },
  { x: -1, y: -1 },
]

test('what lies on a segment', () => {
  // Each row is the point, then both ends. The last one is only about 9e-7 off its line, yet must
  // be refused.
  const rows: [number[], boolean][] = [
    [[5, 5, 0, 0, 10, 10], true],
    [[5, 5.001, 0, 0, 10, 10], false],
    [[3, 10, 3, 0, 3, 10], true],
    [[3, 10 + 1e-9, 3, 0, 3, 10], true],
    [[3, 10.1, 3, 0, 3, 10], false],
    [[3, 3, 3, 3, 3, 3], true],
    [[3, 4, 3, 3, 3, 3], false],
    [[0.1 + 1e-7, 0.3 + 1e-6, 0.1, 0.3, 300.1, 100.3], false],
  ]
  for (const [[x, y, x1, y1, x2, y2], on] of rows)
    expect(pointOnSegment(x, y, x1, y1, x2, y2)).toBe(on)
  // Next to an end rounding decides in which direction a meet is seen from there.
  for (let k = 1; k < 500; k++) {
    const [ux, uy] = [300 * Math.cos(k), 300 * Math.sin(k)]
    const [out] = places()
    const crossing = { x: Math.cos(k + 1), y: Math.sin(k + 1) }
    // The two directions are one radian apart, so the lines are never parallel, and the meet lies
    // about 3e-6 from the end.
    intersectLines(300 + 1e-8 * ux, 200 + 1e-8 * uy, crossing, 300, 200, { x: ux, y: uy }, out)
    expect(pointOnSegment(out.x, out.y, 300, 200, 300 + ux, 200 + uy)).toBe(true)
  }
})

test('lines meet unless they are parallel, which leaves the place as it was', () => {
  const [out] = places()
  const right = { x: 2, y: 0 }
  expect(intersectLines(0, 0, right, 5, 0, { x: -3, y: 0 }, out)).toBe(Lines.Confondues)
  expect(intersectLines(0, 0, right, 5, 1, right, out)).toBe(Lines.Paralleles)
  expect(out).toEqual({ x: -1, y: -1 })
  // t = (7 * 1 + 4 * 1) / (2 * 1) = 5.5, so x = 0 + 5.5 * 2 = 11.
  expect(intersectLines(0, 4, right, 7, 0, { x: 1, y: 1 }, out)).toBe(Lines.Secantes)
  expect(out).toEqual(at(11, 4))
})

test('a line meets a circle first further along its direction', () => {
  const meet = (y: number, r: number) => {
    const [one, two] = places()
    return [intersectLineCircle(-7, y, { x: 3, y: 0 }, 0, 0, r, one, two), one, two]
  }
  expect(meet(3, 5)).toEqual([LineCircle.Secants, at(4, 3), at(-4, 3)])
  expect(meet(5 + 1e-10, 5)).toEqual([LineCircle.Tangents, at(0, 5), at(0, 5)])
  expect(meet(6, 5)).toEqual([LineCircle.Vide, ...places()])
})

test('a line that nearly touches a huge circle meets it somewhere', () => {
  for (let k = 1; k < 5000; k++) {
    const [one, two] = places()
    const r = 1e9 + k * 1e5
    const [cos, sin] = [Math.cos(k), Math.sin(k)]
    // Just inside the circle, where a difference of squares could round below zero and its root
    // give NaN. The code returned is not checked, as rounding may decide it.
    const near = r * (1 - 2 ** -52)
    intersectLineCircle(near * cos, near * sin, { x: -sin * 37, y: cos * 37 }, 0, 0, r, one, two)
    expect(Number.isFinite(one.x + two.y)).toBe(true)
  }
})

test('circles meet first to the right of the way between their centres', () => {
  const meet = (x2: number, r2: number, y2 = 0) => {
    const [one, two] = places()
    return [intersectCircles(0, 0, 5, x2, y2, r2, one, two), one, two]
  }
  expect(meet(8, 5)).toEqual([Circles.Secants, at(4, 3), at(4, -3)])
  expect(meet(0, 5, 8)).toEqual([Circles.Secants, at(-3, 4), at(3, 4)])
  // The common chord crosses the axis at 4 + (25 - 9) / 2 / 8 = 5, exactly one radius from the
  // first centre.
  expect(meet(8, 3)).toEqual([Circles.Tangents, at(5, 0), at(5, 0)])
  expect(meet(0, 5)).toEqual([Circles.Confondus, ...places()])
  expect(meet(0, 4)).toEqual([Circles.Vide, ...places()])
  expect(meet(20, 4)).toEqual([Circles.Vide, ...places()])
})

test('a triangle holds its sides; weights give the point back', () => {
  const triangle = [0, 0, 12, 0, 0, 9] as const
  const reversed = [0, 0, 0, 9, 12, 0] as const
  const inside = [
    [4, 3],
    [0, 4],
    [6, 4.5],
    [0, 0],
    [1, 0],
  ]
  for (const [x, y] of inside) {
    expect([pointInTriangle(x, y, ...triangle), pointInTriangle(x, y, ...reversed)]).toEqual([
      true,
      true,
    ])
    const [a, b, c] = triangleBarycentricCoords(x, y, ...triangle)
    // With the first vertex at the origin, x is 12 * b and y is 9 * c; (4, 3) gives a third for
    // each weight.
    expect([a + b + c, 12 * b, 9 * c]).toEqual([1, x, y].map(v => expect.closeTo(v, 9)))
  }
  // 3/4 of the way along sides that are neither level nor upright
  const slanting = [1, 2, 9, 6, 5, 14] as const
  for (const [x, y, weights] of [
    [7, 5, [0.25, 0.75, 0]],
    [4, 11, [0.25, 0, 0.75]],
    [6, 12, [0, 0.25, 0.75]],
    [6, 9.5, [0.125, 0.375, 0.5]],
  ] as const)
    expect(triangleBarycentricCoords(x, y, ...slanting)).toEqual(
      weights.map(weight => expect.closeTo(weight, 9)),
    )
  // The second point is just past the slanting side, as 7/12 + 4.5/9 exceeds 1; the third is in
  // line with a side but beyond its end.
  for (const [x, y] of [
    [-1, 4],
    [7, 4.5],
    [13, 0],
  ])
    expect(pointInTriangle(x, y, ...triangle)).toBe(false)
})
