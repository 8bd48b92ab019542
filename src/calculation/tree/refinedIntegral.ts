import type { Values } from './CCb'
import { echec } from './failure'

/** An integral has seven right digits where every other value leads to six of them. */
const trusted = 1e-6
/** How far one part may be off, as a share of the whole: there can be a hundred leaps. */
const partPrecision = 1e-9
/** The same while nobody knows yet how large the whole is, as a share of what was found so far. */
const roughPrecision = 0.01
/** Where so many halvings have brought nothing there is a pole. */
const vainHalvings = 16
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
  for (let k = 0; k < values.length - 1; k += 4) {
    const outer = values[k] + values[k + 4]
    const inner = values[k + 1] + values[k + 3]
    error += Math.abs(4 * inner - 6 * values[k + 2] - outer)
    size += Math.abs(4 * inner + 2 * values[k + 2] + outer)
  }
  return !(error > trusted * size)
}

/**
 * Whether the sign changes at a pole. Towards one the reciprocal is straight; towards a leap or a root it
 * gets steeper and steeper.
 */
function hasPole(f: (x: number) => number, a: number, b: number, values: Values): boolean {
  let [at, most, size] = [0, 0, 0]
  for (let k = 1; k < values.length; k++) {
    const smaller = Math.min(Math.abs(values[k - 1]), Math.abs(values[k]))
    if (values[k - 1] * values[k] < 0 && smaller > most) [at, most] = [k, smaller]
    size += Math.abs(values[k])
  }
  // A weaker pole can leave the integral as it is.
  if (!(most > trusted * size)) return false
  let [from, to] = [(at - 1) / (values.length - 1), at / (values.length - 1)]
  let [v0, v1] = [values[at - 1], values[at]]
  let least = Number.POSITIVE_INFINITY
  for (let k = 0; k < 40; k++) {
    const slope = Math.abs(1 / v1 - 1 / v0) / (to - from)
    if (slope > 1.5 * least) return false
    least = Math.min(least, slope)
    // Not quite halves: at round places a function can have no value.
    const place = between(from, to, 0.49)
    const value = f(between(a, b, place))
    if (value * v0 > 0) [from, v0] = [place, value]
    else [to, v1] = [place, value]
  }
  return true
}

/**
 * The integral of a function of which equally distant values are known, with more of them wherever it
 * needs them. Fails at poles.
 */
export function refinedIntegral(
  f: (x: number) => number,
  a: number,
  b: number,
  values: Values,
): { sum: number; size: number } {
  if (hasPole(f, a, b, values)) echec()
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
    if (vain === vainHalvings || parts.length > mostParts) echec()
    const isBetter = error < leastError
    for (const half of halvesOf(part, f))
      add(half, isBetter ? error : leastError, isBetter ? 0 : vain + 1)
  }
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
}
