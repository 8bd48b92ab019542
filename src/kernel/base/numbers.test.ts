/*
 * Feeds the number helpers and the merging of LaTeX accents with tables of inputs and expected
 * results. The functions keep nothing between calls, so the order of the tests is free. Most
 * single results are compared with `toBe`, which fails on a difference in the last bit and on -0
 * where 0 is expected.
 */
import { expect, test } from 'vitest'
import { mergeLatexAccents } from './legacyTexts'
import {
  anglesPerpendicular,
  approxFraction,
  asWritten,
  binomialCoefficient,
  decimalsWithinLimit,
  formatFixed3,
  formatNumber,
  isRoundingOfZero,
  lcmOf,
  primeFactors,
  stepped,
} from './numbers'

test('numbers for the user', () => {
  // 1.005 gives '1' because its binary value lies just below the tie: `toFixed(2)` yields 1.00,
  // whose zeros are cut. -0.0001 passes through '-0.00' and '-0' before it becomes '0'.
  const rows: [number, number, string][] = [
    [Math.PI, 2, '3.14'],
    [2.5, 0, '3'],
    [-2.5, 0, '- 3'],
    [1.005, 2, '1'],
    [-0.0001, 2, '0'],
    [1200, 2, '1200'],
    [-1.5e21, 2, '- 1.5e+21'],
    [1.23456e25, 0, '1.23456e+25'],
    [9000.7, 12, '9000.7'],
    [1.5e-7, 12, '0.00000015'],
    [Number.NEGATIVE_INFINITY, 2, '-∞'],
  ]
  for (const [x, decimals, text] of rows) expect(formatNumber(x, decimals)).toBe(text)
  expect(formatNumber(-0.5, 3, false)).toBe('- 0,5')
})

test('directions at right angles, whichever way round', () => {
  const degrees = [90, 270, -90, 180, 240, 0]
  const are = degrees.map(turn => anglesPerpendicular(1, 1 + (turn * Math.PI) / 180))
  expect(are).toEqual([true, true, true, false, false, false])
})

test('at most 12 decimals that mean something may be typed', () => {
  expect(decimalsWithinLimit('1.5+0.1234567890120000')).toBe(true)
  expect(decimalsWithinLimit('1.5+0.1234567890123')).toBe(false)
})

test('fractions and whole numbers', () => {
  expect([0.75, 1 / 3, -0.125, 7, 1e-10].map(approxFraction)).toEqual([
    [3, 4],
    [1, 3],
    [-1, 8],
    [7, 1],
    [1e-10, 1],
  ])
  // Doubles near 9160 lie about 1.8e-12 apart, so this sum can miss 27482/3 by more than 1e-12.
  // Denominators below 100 may therefore miss by 1e-15 of the value, here 9.2e-12.
  expect([9160.4 + 4 / 15, 1e6 + 0.1 + 0.7 + 0.2].map(approxFraction)).toEqual([
    [27482, 3],
    [1_000_001, 1],
  ])
  // Five right in the lottery, and what rounding has made a little less than 1/100000.
  expect([258 / 13_983_816, 1 - 0.99999].map(approxFraction)).toEqual([
    [43, 2_330_636],
    [1, 100_000],
  ])
  const [p, q] = approxFraction(Math.PI)
  expect(Math.abs(p / q - Math.PI)).toBeLessThan(1e-12)
  expect([binomialCoefficient(10, 7), lcmOf(4, 6), lcmOf(0, 6)]).toEqual([120, 12, 0])
  // Between 1e13 and the largest safe integer the product is counted again with BigInt, which this
  // value needs to be exact.
  expect(binomialCoefficient(61, 17)).toBe(536_830_054_536_825)
})

test('prime factors are prime, rise and give the number', () => {
  const isPrime = (n: number) => {
    for (let d = 2; d < n; d++) if (n % d === 0) return false
    return true
  }
  // 3137 is prime, so its square is factored only if the loop still tries a divisor whose square
  // equals what is left. 9,999,991 is prime too and comes out as the remainder.
  for (const n of [...Array(2500).keys()].slice(2).concat(9_999_991, 3137 ** 2)) {
    const [primes, exponents] = primeFactors(n)
    expect(primes.reduce((product, p, k) => product * p ** exponents[k], 1)).toBe(n)
    expect(
      primes.filter((p, k) => !isPrime(p) || p <= primes[k - 1]),
      `${n}`,
    ).toEqual([])
  }
})

test('steps go through the numbers that are written, and back', () => {
  // First value, step and last one as whole numbers of the same parts, to be exact
  const rows: [number, number, number, number][] = [
    [-50, 1, 50, 10],
    [-25, 1, 25, 5],
    [-100, 1, 500, 100],
    [5, 10, 305, 100],
    [-1e10, 1, -1e10 + 40, 10],
    [-9, 3, 9, 1e20],
    [9e15 - 20, 1, 9e15, 1],
    [-7, 1, 7, 1 / (Math.PI / 4)],
  ]
  for (const [first, by, last, parts] of rows) {
    const step = by / parts
    let value = first / parts
    for (let k = first; k < last; k += by) {
      expect(value, `${step}`).toBe(k / parts)
      value = stepped(value, step)
    }
    // The way up stops before comparing `last`, so the first pass down does it. Stepping from 0.1
    // by -0.1 computes 0 * -0.1, which is -0; `asWritten` adds 0 to it, or `toBe` would fail.
    for (let k = last; k >= first; k -= by, value = stepped(value, -step))
      expect(value, `- ${step}`).toBe(k / parts)
  }
  let third = -2
  for (let k = 0; k < 6; k++) third = stepped(third, 1 / 3)
  expect(third).toBe(0)
})

test('what was computed is the number that is written, if rounding alone has led away from it', () => {
  // 0.3 - 0.2 - 0.1 leaves about -2.8e-17. Judged by its own size it would stay; beside the size
  // 0.1 it is within 1e-16 of 0.
  const computed = [0.1 + 0.2, 0.3 - 0.2 - 0.1, 10_000.1 + 0.1, 10 ** -5]
  expect(computed.map(x => asWritten(x, 0.1))).toEqual([0.3, 0, 10_000.2, 0.00001])
  // For 1e300 / 3 the index into the powers of ten is negative, the unit undefined and the
  // comparison with NaN false, so x comes back unchanged.
  const meant = [1 / 3, Math.PI / 4, 1 + 1e-13, 100.000000000001, 2 ** -48, 1e-14 / 3, 1e300 / 3]
  for (const x of meant) expect(asWritten(x, 0.1)).toBe(x)
})

test('what two equal numbers leave is told from a small one that is meant, as the radius of a proton', () => {
  const left = 0.1 + 0.2 - 0.3
  // The first is a power of two and passes as a short binary number; a third of it passes by
  // having more than 12 decimal digits.
  expect([left, left / 3, -7 * left, 0].map(isRoundingOfZero)).toEqual([true, true, true, true])
  expect([8.4e-16, -5e-14, 1.602e-19, 1e-9 / 3].some(isRoundingOfZero)).toBe(false)
})

test('coordinates have three decimals, however far away', () => {
  const rows: [number, string][] = [
    [0.0004, '0.000'],
    [-7.0625, '-7.063'],
    [12.05, '12.050'],
    [999_999.9996, '1000000.000'],
    [-2_147_483.648, '-2147483.648'],
    [5e9, '5000000000.000'],
  ]
  for (const [x, text] of rows) expect(formatFixed3(x)).toBe(text)
})

test('accents of old texts join their words, however many there are', () => {
  const rows = [
    ['\\text{caf}\\acute{e}', '\\text{café}'],
    ['\\text{pr}\\acute{e} \\text{sent}\\text{ici}', '\\text{présentici}'],
    ['x+\\hat{a}', 'x+\\hat{a}'],
  ]
  for (const [old, text] of rows) expect(mergeLatexAccents(old)).toBe(text)
  const marks = { acute: '\u0301', grave: '\u0300', hat: '\u0302' }
  const accents = { acute: 'e', grave: 'eau', hat: 'aeoi' } as const
  for (const name of ['acute', 'grave', 'hat'] as const)
    for (const letter of accents[name]) {
      const word = `\\text{${(letter + marks[name]).normalize('NFC')}x}`
      expect(mergeLatexAccents(`\\text{}\\${name}{${letter}}\\text{x}`)).toBe(word)
    }
  // No group is closed here, so nothing may change. The length shows that the patterns, which
  // can't run across a brace, stay fast.
  const long = `${'\\text{'.repeat(200_000)}\\acute{e}`
  expect(mergeLatexAccents(long)).toBe(long)
})
