import type { Values } from './CCb'
import { calculationFailure, echec } from './failure'

/** An integral has seven right digits where every other value leads to six of them. */
const trusted = 1e-6
/** How far one part may be off, as a share of the whole: there can be a hundred leaps. */
const partPrecision = 1e-9
/** The same while nobody knows yet how large the whole is, as a share of what was found so far. */
const roughPrecision = 0.01
/** Where so many halvings have brought nothing there may be a pole. */
const vainHalvings = 16
/** A function that gets so many times larger when one is 32 times as near has no integral: 1/√x gets 6 times. */
const growthAtPole = 22
/** An integral that needs more of them is left as it is. */
const mostParts = 10_000

/** Exact at both ends, however far one of them is out. */
const between = (a: number, b: number, share: number) => a * (1 - share) + b * share

/** A part of an integral, by five values at equal distances: how much it is, and how far this may be off. */
function partOf(a: number, b: number, values: Values) {
  const [v0, v1, v2, v3, v4] = values
  const unit = (b - a) / 12
  // From what every other value leads to
  const change = unit * (4 * (v1 + v3) - 6 * v2 - v0 - v4)
  const amount = unit * (v0 + 4 * (v1 + v3) + 2 * v2 + v4) + change / 15
  // Two equal leaps balance each other as a slope does, but between them it is level.
  const bend = Math.abs(v4 - v0 - 2 * (v3 - v1))
  const leaps = bend > Math.abs(v4 - v0) / 2 ? unit * bend : 0
  return { a, b, values, amount, error: Math.max(Math.abs(change), Math.abs(leaps)) }
}

type Part = ReturnType<typeof partOf>

function halvesOf({ a, b, values }: Part, f: (x: number) => number): readonly [Part, Part] {
  const [v0, v2, v4, v6, v8] = values
  const at = (share: number) => f(between(a, b, share))
  const middle = between(a, b, 0.5)
  return [
    partOf(a, middle, [v0, at(1 / 8), v2, at(3 / 8), v4]),
    partOf(middle, b, [v4, at(5 / 8), v6, at(7 / 8), v8]),
  ]
}

/** Whether equally distant values are near enough to each other for Simpson's rule. */
export function areClose(values: Values): boolean {
  let [error, size] = [0, 0]
  for (let k = 0; k + 4 < values.length; k += 4) {
    const outer = values[k] + values[k + 4]
    const inner = values[k + 1] + values[k + 3]
    error += Math.abs(4 * inner - 6 * values[k + 2] - outer)
    size += Math.abs(4 * inner + 2 * values[k + 2] + outer)
  }
  return !(error > trusted * size)
}

/** Thrown where there is no integral. Others that can't be refined are left as they are. */
export const poleMet = new Error('pole')

type Sampled = Pick<Part, 'a' | 'b' | 'values'>

/**
 * Whether a function has a pole between two bounds: it is followed from the largest of its known values to
 * where it is largest, in so many steps at most.
 */
export function hasPole(
  f: (x: number) => number,
  { a, b }: Sampled,
  known: Sampled,
  steps = 60,
): boolean {
  // At the pole itself there may be no value.
  const at = (x: number) => {
    try {
      return Math.abs(f(x))
    } catch {
      return Number.POSITIVE_INFINITY
    }
  }
  const { values } = known
  let [top, most] = [0, 0]
  for (let k = 0; k < values.length; k++) {
    const size = Math.abs(values[k])
    if (size > most) [top, most] = [k, size]
  }
  let x = between(known.a, known.b, top / (values.length - 1))
  let [from, to] = [a, b]
  const rounding = () => Number.EPSILON * Math.abs(x)
  for (let k = 0; k < steps && Math.abs(to - from) > 4 * rounding(); k++) {
    const isBefore = Math.abs(x - from) > Math.abs(to - x)
    // By the golden section
    const next = between(x, isBefore ? from : to, 0.382)
    const size = at(next)
    const isLarger = size > most
    const end = isLarger ? x : next
    if (isBefore === isLarger) to = end
    else from = end
    if (isLarger) [x, most] = [next, size]
  }
  const near = 8 * (Math.abs(to - from) + rounding())
  // Rounding makes 0 of x²-2x+1 all around 1: the pole of its reciprocal shows further out.
  const apart = 1e-7 * (Math.abs(x) + Math.abs(b - a))
  const distances = most < Number.POSITIVE_INFINITY ? [near, -near] : [near, -near, apart, -apart]
  return distances.some(d => {
    const far = x + 1024 * d
    // In two steps, each of which grows: a leap is one.
    const [v0, v1, v2] = [at(x + d), at(x + 32 * d), at(far)]
    return (far - a) * (far - b) <= 0 && v0 > growthAtPole * v1 && v1 > growthAtPole * v2
  })
}

/**
 * The integral of a function of which equally distant values are known, with more of them wherever it
 * needs them.
 */
export function refinedIntegral(
  f: (x: number) => number,
  a: number,
  b: number,
  values: Values,
): { sum: number; size: number } {
  const whole = { a, b, values }
  // It takes more of them to see that 1/√(x²+y²) has a top at 0, however small y is.
  if (hasPole(f, whole, whole, 84)) throw poleMet
  let refining: Sampled = whole
  const last = values.length - 1
  let parts = Array.from({ length: last / 4 }, (_, i) => {
    const [from, to] = [4 * i, 4 * i + 4]
    return partOf(between(a, b, from / last), between(a, b, to / last), values.slice(from, to + 1))
  })
  let expected = parts.reduce((total, { amount }) => total + Math.abs(amount), 0)
  let [sum, size, share] = [0, 0, roughPrecision]
  /** As much as the present part is known to have: a peak in one of them hides none in another. */
  let found = 0
  const add = (part: Part, leastError: number, vain: number) => {
    const { amount, error } = part
    // Where halving makes so much of a difference, the amount is far better than the error says.
    const isSmooth = leastError < Number.POSITIVE_INFINITY && 16 * error < leastError
    const precision = isSmooth ? 100 * partPrecision : partPrecision
    if (!(error > Math.max(precision * expected, share * found))) {
      sum += amount
      size += Math.abs(amount)
      found += Math.abs(amount)
      parts.push(part)
      return
    }
    refining = part
    if (vain === vainHalvings || parts.length > mostParts) echec()
    const isBetter = error < leastError
    for (const half of halvesOf(part, f))
      add(half, isBetter ? error : leastError, isBetter ? 0 : vain + 1)
  }
  try {
    for (;;) {
      const before = parts
      parts = []
      sum = size = 0
      for (const part of before) {
        found = expected
        add(part, Number.POSITIVE_INFINITY, 0)
      }
      if (share === 0) return { sum, size }
      // A peak at a bound that is far out has made it seem much larger.
      if (size >= expected / 2) share = 0
      expected = size
    }
  } catch {
    // So near to 0 rounding can have hidden a pole, as that of 1/(exp(x)-1).
    throw hasPole(f, whole, refining) ? poleMet : calculationFailure
  }
}
