/*
 * Pins the sign conventions and boundary cases of vectors and windows, with y pointing down.
 */
import { expect, test } from 'vitest'
import { PlaneVector, WindowSize } from './values'

const vector = (x: number, y: number) => new PlaneVector(0, 0, x, y)
const { PI } = Math

test('angles turn counterclockwise on the screen, where y points down', () => {
  const polar: [number, number, number][] = [
    [1, 0, 0],
    [0, -1, PI / 2],
    [-1, -1, (3 * PI) / 4],
    [-1, 0, PI],
    [0, 1, (3 * PI) / 2],
    [0, 0, 0],
  ]
  for (const [x, y, angle] of polar) expect(vector(x, y).angleRad()).toBeCloseTo(angle, 14)

  // Here clockwise is positive: (0, 1) gives dot 0 and cross 1, so PI / 2; the null vector's cross
  // of 0 falls to -PI / 2.
  const fromRight: [number, number, number][] = [
    [0, 1, PI / 2],
    [-1, 0, PI],
    [-1, -1, (-3 * PI) / 4],
    [0, 0, -PI / 2],
  ]
  for (const [x, y, angle] of fromRight)
    expect(vector(x, y).mesureAngleVecteurs(vector(1, 0))).toBeCloseTo(angle, 14)

  // Source and target are one object, so `tourne` must copy x and y before writing.
  const turned = vector(1, 0)
  turned.tourne(PI / 2, turned)
  expect([turned.x, turned.y]).toEqual([expect.closeTo(0, 14), -1])
})

test('a vector along an axis gets the length asked for exactly', () => {
  const out = { x: 0, y: 0 }
  for (let n = 1; n < 100; n++) {
    vector(0, -n).vecteurColineaire(1, out)
    expect(out.y).toBe(-1)
  }
})

test('a window can begin beside the corner of the figure', () => {
  const part = new WindowSize(600, 400, 100, 50)
  const places = [
    [101, 51],
    [99, 51],
    [101, 49],
    [599, 401],
  ]
  // The size is the far edge, not an extent: y = 401 fails against 400 although top is 50.
  expect(places.map(([x, y]) => part.dansFenetre(x, y))).toEqual([true, false, false, false])
})

test('a circle is drawn when its line can cross the window', () => {
  const window = new WindowSize(600, 400)
  // From (603, 404) the nearest corner is 3 and 4 away, so radius 5 just touches; radius 1000
  // passes the farthest corner, about 361 from the centre.
  const rows: [number, number, number, boolean][] = [
    [300, 200, 1000, false],
    [300, 200, 10, true],
    [-5, 200, 10, true],
    [-5, 200, 4, false],
    [603, 404, 5, true],
    [603, 404, 4.9, false],
    [300, -50, 60, true],
  ]
  for (const [x, y, r, seen] of rows) expect(window.testCercleDansFen(x, y, r)).toBe(seen)
})
