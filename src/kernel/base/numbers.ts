/**
 * A number for the user, with at most `decimals` decimals. Ties of the exact binary value go away
 * from zero, and a negative number is written "- 3", with the blank.
 */
export function formatNumber(x: number, decimals: number, decimalDot = true): string {
  if (x === 0) return '0'
  if (x === Number.POSITIVE_INFINITY) return '∞'
  if (x === Number.NEGATIVE_INFINITY) return '-∞'
  let text = fixed(x, decimals)
  let exponent = ''
  const e = text.indexOf('e')
  if (e !== -1) {
    exponent = text.slice(e)
    text = text.slice(0, e)
  }
  if (text.includes('.')) {
    let end = text.length
    while (text[end - 1] === '0') end--
    if (text[end - 1] === '.') end--
    text = text.slice(0, end)
  }
  if (!decimalDot) text = text.replace('.', ',')
  if (text === '-0') return '0'
  if (text.startsWith('-')) text = `- ${text.slice(1)}`
  return text + exponent
}

/** Decimals asked for say nothing about the digits that a number with an exponent must have. */
function fixed(x: number, decimals: number): string {
  const digits = Math.max(0, Math.min(100, decimals))
  // Behind its own decimals come those of its binary form: 9000.7 would be 9000.700000000001.
  const own = String(x)
  const point = own.indexOf('.')
  if (point !== -1 && own.length - point - 1 <= digits && !own.includes('e')) return own
  return Math.abs(x) < 1e21 ? x.toFixed(digits) : x.toExponential(Math.max(digits, 12))
}

/** A coordinate with three decimals: curves write thousands in each frame, and `toFixed` takes its time. */
export function formatFixed3(x: number): string {
  const size = Math.round(Math.abs(x) * 1000)
  if (!(size < 1e9)) return x.toFixed(3)
  const whole = (size / 1000) | 0
  const rest = size - 1000 * whole
  const text = `${whole}${rest < 10 ? '.00' : rest < 100 ? '.0' : '.'}${rest}`
  return x < 0 ? `-${text}` : text
}

/** Whether no number of a typed text has more than 12 decimals that mean something. */
export function decimalsWithinLimit(text: string): boolean {
  return !/\.\d{12}\d*[1-9]/.test(text)
}

// Tolerances: of lengths and coordinates, of finer and of angle tests

export function isNearZero(x: number): boolean {
  return Math.abs(x) < 1e-9
}

export function isNearZero11(x: number): boolean {
  return Math.abs(x) < 1e-11
}

export function isNearZero13(x: number): boolean {
  return Math.abs(x) < 1e-13
}

export function isNearZero5(x: number): boolean {
  return Math.abs(x) < 1e-5
}

// Arithmetic

/** The whole number that a computed one stands for: 3 for 0.3/0.1. Others stay as they are. */
export function asWhole(x: number): number {
  if (Number.isInteger(x)) return x
  const nearest = Math.round(x)
  return isNearZero(x - nearest) ? nearest + 0 : x
}

/** Whether a number is no greater than another one, but for rounding. */
export const atMost = (x: number, most: number): boolean => x <= most || isNearZero(x - most)

/**
 * Whether a small number is what rounding leaves of two equal ones, one less the other: that has few
 * binary digits, or, multiplied since, more decimal ones than a small number that is meant.
 */
export function isRoundingOfZero(x: number): boolean {
  if (isNearZero(x) && Math.fround(x) === x) return true
  const size = Math.abs(x)
  const isMeant = () => Math.abs(Number(x.toPrecision(12)) - x) < 1e-15 * size
  return isNearZero13(x) && size > 1e-18 && !isMeant()
}

export const isWhole = (x: number): boolean => Number.isInteger(asWhole(x))

/** Those that are exact, by their exponents. */
const powersOfTen = Array.from({ length: 23 }, (_, n) => Number(`1e${n}`))

/**
 * What has been computed, as it is written: 0.3 for 0.1+0.2. A decimal of 12 digits that it misses by
 * rounding alone is meant; others stay as they are, and so does what is below 1e-11 or from 1e12 on.
 * `size` is that of the numbers it comes from, where these are larger: what rounding leaves of them is 0.
 */
export function asWritten(x: number, size = 0): number {
  if (Number.isInteger(x)) return x + 0
  const largest = Math.max(Math.abs(x), Math.abs(size))
  const unit = powersOfTen[11 - Math.floor(Math.log10(largest))]
  const decimal = Math.round(x * unit) / unit
  return Math.abs(decimal - x) < 1e-15 * largest ? decimal + 0 : x
}

/** The sum of two numbers as it is written. */
export const added = (a: number, b: number): number =>
  asWritten(a + b, Math.max(Math.abs(a), Math.abs(b)))

/**
 * The next value in steps up or down. Multiples of the step are counted, not added up, so that a third
 * and pi/4 go through 0 and come back to where they were.
 */
export function stepped(value: number, step: number): number {
  const steps = asWhole(value / step)
  return Number.isSafeInteger(steps) ? asWritten((steps + 1) * step) : added(value, step)
}

/**
 * [numerator, denominator] of a fraction equal to x within 1e-12, by continued fractions. Sums of large
 * numbers miss it by more: there a short denominator is meant. Of long ones it is that of a fraction which
 * no other comes near to, where there is one, else the shortest.
 */
export function approxFraction(x: number): [number, number] {
  const y = Math.abs(x)
  if (Number.isInteger(x) || y > 1e9 || y < 1e-9) return [x, 1]
  const signed = (p: number, q: number): [number, number] => [x < 0 ? -p : p, q]
  const whole = Math.floor(y)
  const rounding = 1e-15 * y
  let remainder = y - whole
  if (remainder < Math.max(1e-10, rounding)) return signed(whole, 1)
  let a = Math.floor(1 / remainder)
  let [previousP, previousQ] = [whole, 1]
  let [p, q] = [whole * a + 1, a]
  let shortest: [number, number] | null = null
  for (let step = 0; step <= 50; step++) {
    const isExact = a === 1 / remainder
    const gap = Math.abs(y - p / q)
    if (isExact || gap <= Math.max(1e-12, q < 100 ? rounding : 0)) {
      shortest ??= signed(p, q)
      if (Math.max(gap, Number.EPSILON * y) * q * q < 1e-3) return signed(p, q)
      if (isExact) break
    }
    remainder = 1 / remainder - a
    a = Math.floor(1 / remainder)
    ;[previousP, p] = [p, a * p + previousP]
    ;[previousQ, q] = [q, a * q + previousQ]
  }
  return shortest ?? [x, 1]
}

/** A number as LaTeX: outside braces its decimal comma would be followed by a blank. */
export function numberToLatex(text: string): string {
  return text.replaceAll(',', '{,}').replaceAll(/e\+(\d+)/g, '\\times 10^{$1}')
}

export function fractionToLatex([p, q]: readonly [number, number]): string {
  return q === 1 ? String(p) : `\\dfrac{${p}}{${q}}`
}

/** [[primes], [exponents]] of a whole number from 2 to 10^7, primes rising. */
export function primeFactors(n: number): [number[], number[]] {
  const primes: number[] = []
  const exponents: number[] = []
  let left = Math.round(n)
  const take = (divisor: number) => {
    let exponent = 0
    while (left % divisor === 0) {
      left /= divisor
      exponent++
    }
    if (exponent === 0) return
    primes.push(divisor)
    exponents.push(exponent)
  }
  take(2)
  take(3)
  for (let divisor = 5, step = 2; divisor * divisor <= left; divisor += step, step = 6 - step)
    take(divisor)
  if (left !== 1) {
    primes.push(left)
    exponents.push(1)
  }
  return [primes, exponents]
}

export function gcdOf(a: number, b: number): number {
  let [x, y] = [a, b]
  while (y !== 0) [x, y] = [y, x % y]
  return x
}

export function lcmOf(a: number, b: number): number {
  return a === 0 || b === 0 ? 0 : Math.round((a / gcdOf(a, b)) * b)
}

export function binomialCoefficient(n: number, k: number): number {
  const least = k > n / 2 ? n - k : k
  let product = 1
  for (let i = 0; i < least; i++) product *= (n - i) / (least - i)
  if (product < 1e13 || product > Number.MAX_SAFE_INTEGER) return Math.round(product)
  // Rounding can have missed the last digit.
  let exact = 1n
  for (let i = 1; i <= least; i++) exact = (exact * BigInt(n - least + i)) / BigInt(i)
  return Number(exact)
}

export function permutationCount(n: number, k: number): number {
  let product = 1
  for (let i = 0; i < k; i++) product *= n - i
  return product
}

export function identityMatrix(n: number): number[][] {
  return Array.from({ length: n }, (_, i) => Array.from({ length: n }, (_, j) => (i === j ? 1 : 0)))
}

// Plane geometry

interface Vector {
  readonly x: number
  readonly y: number
}

interface Target {
  x: number
  y: number
}

export function distanceBetween(x1: number, y1: number, x2: number, y2: number): number {
  const dx = x2 - x1
  const dy = y2 - y1
  return Math.sqrt(dx * dx + dy * dy)
}

/** The same angle in [-π, π]. */
export function normalizeAngle(a: number): number {
  if (Math.abs(Math.abs(a) - Math.PI) < 1e-7) return Math.PI
  return a - 2 * Math.PI * Math.floor((a + Math.PI) / (2 * Math.PI))
}

/** Whether a place is near enough for the page to draw it. */
export function inShortRange(x: number, y: number): boolean {
  return x >= -32768 && x <= 32767 && y >= -32768 && y <= 32767
}

function norm({ x, y }: Vector): number {
  return Math.sqrt(x * x + y * y)
}

export function vectorsCollinear(u: Vector, v: Vector): boolean {
  const lengthU = norm(u)
  const lengthV = norm(v)
  if (lengthU < 1e-9 || lengthV < 1e-9) return true
  return isNearZero((u.x * v.y - u.y * v.x) / lengthU / lengthV)
}

/**
 * Whether a point lies on a line. Next to (`px`, `py`) by its distance from the line: rounding alone
 * decides in which direction so near a point is seen from there.
 */
export function pointOnLine(x: number, y: number, px: number, py: number, v: Vector): boolean {
  const [dx, dy, length] = [x - px, y - py, Math.hypot(v.x, v.y)]
  const distance = length === 0 ? 0 : (v.x * dy - v.y * dx) / length
  return isNearZero(distance / Math.max(1, Math.hypot(dx, dy)))
}

export function vectorsSameDirection(u: Vector, v: Vector): boolean {
  return u.x * v.x + u.y * v.y >= 0 && vectorsCollinear(u, v)
}

export function anglesPerpendicular(a: number, b: number): boolean {
  const d = Math.abs(b - a)
  return isNearZero5(d - Math.PI / 2) || isNearZero5(d - (3 * Math.PI) / 2)
}

/** Meet of two lines, each given by a point and a direction; they must not be parallel. */
export function lineIntersectionPoint(
  x1: number,
  y1: number,
  u: Vector,
  x2: number,
  y2: number,
  v: Vector,
  out: Target,
): void {
  const a = u.x * v.y - v.x * u.y
  const c = u.y * x1 - u.x * y1
  const l = v.y * x2 - v.x * y2
  out.x = (u.x * l - v.x * c) / a
  out.y = (u.y * l - v.y * c) / a
}

/** Complex quotient by the larger part of b, which neither overflows nor loses digits early. */
export function complexDivide(a: Vector, b: Vector, out: Target): void {
  const { x, y } = a
  if (Math.abs(b.y) <= Math.abs(b.x)) {
    const r = b.y / b.x
    const d = b.x + b.y * r
    out.x = (x + y * r) / d
    out.y = (y - x * r) / d
  } else {
    const r = b.x / b.y
    const d = b.x * r + b.y
    out.x = (x * r + y) / d
    out.y = (y * r - x) / d
  }
}

/** Into `out`: the index of the smallest value among t[0] to t[n], and that of the largest. */
export function minMaxIndices(n: number, t: readonly number[], out: Target): void {
  let smallest = 0
  let largest = 0
  for (let i = 1; i <= n; i++) {
    if (t[i] < t[smallest]) smallest = i
    if (t[i] > t[largest]) largest = i
  }
  out.x = smallest
  out.y = largest
}
