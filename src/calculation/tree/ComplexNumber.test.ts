/*
 * Checks the printed forms, the argument and the elementary functions of `ComplexNumber`. The
 * functions are tested through identities that tie one to another, with the result written over
 * the operand.
 */
import { expect, test } from 'vitest'
import { uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { ComplexNumber } from './ComplexNumber'

test('complex numbers as texts', () => {
  // Real part, imaginary part, text with two decimals, text with all digits. 0.004 rounds to 0, so
  // the first text drops it and the second keeps it.
  const rows: [number, number, string, string][] = [
    [0, -1, '- i', '0-1i'],
    [0, 1, ' i', '0+1i'],
    [2, -1, '2 - i', '2-1i'],
    [0.004, 3, '3 i', '0.004+3i'],
    [1.5, -0.25, '1.5 - 0.25 i', '1.5-0.25i'],
    [-2, 0.001, '- 2', '-2+0.001i'],
    [7, 0, '7', '7'],
  ]
  for (const [x, y, shown, all] of rows) {
    const z = new ComplexNumber(x, y)
    expect([z.chaineValeurComplexe(2), `${z}`]).toEqual([shown, all])
  }
})

test('arguments lie above -π; that of 0 is a right angle', () => {
  // -1e-16 lies just under the negative real axis and still has to give 180, not -180.
  const rows: [number, number, number][] = [
    [0, 0, -90],
    [-1, 0, 180],
    [-1, -0, 180],
    [-1, -1e-16, 180],
    [-1, -1, -135],
    [-1, 1, 135],
    [1, -1, -45],
  ]
  for (const [x, y, degrees] of rows)
    expect(new ComplexNumber(x, y).argument(uniteDegre)).toBeCloseTo(degrees, 12)
})

test('the elementary functions agree with each other, also written over their number', () => {
  const value = (x: number, y: number) => [expect.closeTo(x, 12), expect.closeTo(y, 12)]
  // Passing `z` as operand and target fails if a function overwrites a part that it still has to
  // read.
  const after = (change: (z: ComplexNumber) => void) => {
    const z = new ComplexNumber(0.6, -1.1)
    change(z)
    return [z.x, z.y]
  }
  const r = uniteRadian
  const sin = new ComplexNumber()
  const cos = new ComplexNumber()
  new ComplexNumber(0.6, -1.1).sinComp(r, sin)
  new ComplexNumber(0.6, -1.1).cosComp(r, cos)
  expect(after(z => z.sinComp(r, z))).toEqual(
    value(Math.sin(0.6) * Math.cosh(1.1), -Math.cos(0.6) * Math.sinh(1.1)),
  )
  expect(
    after(z => {
      z.tanComp(r, z)
      z.produitComp(cos, z)
    }),
  ).toEqual(value(sin.x, sin.y))
  expect(
    after(z => {
      z.lnComp(uniteDegre, z)
      z.expComp(uniteDegre, z)
    }),
  ).toEqual(value(0.6, -1.1))
  const power = new ComplexNumber()
  new ComplexNumber(0.6, -1.1).puisCompExpEnt(13, power)
  expect(after(z => z.puisComp({ x: 13, y: 0 }, z))).toEqual(value(power.x, power.y))
  // 255 has all eight bits set, so each round multiplies; i^255 = i^3 = -i.
  new ComplexNumber(0, 1).puisCompExpEnt(255, power)
  expect([power.x, power.y]).toEqual(value(0, -1))
  expect(after(z => z.thComp(r, z))[0]).toBeCloseTo(
    Math.sinh(1.2) / (Math.cosh(1.2) + Math.cos(2.2)),
    12,
  )
})
