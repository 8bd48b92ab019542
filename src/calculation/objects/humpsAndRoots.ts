import { improve } from '../../kernel/model/work'
import { echec } from '../tree/failure'

/** What is searched: it fails where it has no finite value. */
type Searched = (x: number) => number

/** A search that needs more steps than this is given up. */
const mostSteps = 1000

/** Steps after which an interval shrinking by a ratio is shorter than asked; null for too many. */
function stepsFor(length: number, precision: number, ratio: number): number | null {
  if (!(precision > 0)) return null
  const steps = Math.floor(Math.log(length / precision) / Math.log(ratio)) + 1
  return steps > mostSteps ? null : Math.max(steps, 0)
}

/** With fewer steps by thirds chance would choose the last decimal that is shown. */
const leastThirds = 40

/**
 * Where a function is greatest between two bounds, by thirds. The values that are compared come closer at a
 * hump and part at a pole; `gap` lies between the last ones that differed.
 */
function greatest(f: Searched, low: number, high: number, steps: number) {
  let [place, gap, apart, before] = [(low + high) / 2, 0, 0, 0]
  for (let k = 0; k < steps; k++) {
    const third = (high - low) / 3
    const [x1, x2] = [low + third, high - third]
    place = (x1 + x2) / 2
    const [y1, y2] = [f(x1), f(x2)]
    if (y1 > y2) high = x2
    else low = x1
    if (y1 !== y2) gap = Math.abs(y1 - y2)
    apart = Math.max(gap, apart / 4)
    if (k < steps - leastThirds / 2) before = Math.max(before, apart)
  }
  return { place, gap, isPole: before > 0 && apart > 10 * before }
}

/** Where a function has a hump between two bounds; null where there is a pole instead. */
export function humpBetween(f: Searched, a: number, b: number, precision: number): number | null {
  const [low, high] = a <= b ? [a, b] : [b, a]
  const steps = stepsFor(high - low, precision, 1.5)
  if (steps === null) return null
  const enough = low < high ? Math.max(steps, leastThirds) : 0
  const { place, isPole } = greatest(f, low, high, enough)
  return isPole ? null : place
}

/** A place and the value there. */
interface Sample {
  readonly x: number
  readonly y: number
}

const isNearer = (y: number, other: number) => Math.abs(y) < Math.abs(other)

/** The value at a place, NaN where there is none. */
function valueAt(f: Searched, x: number): number {
  try {
    return f(x)
  } catch {
    return Number.NaN
  }
}

/** Where a function begins that has no value at a bound, and a bit further. */
function beginning(f: Searched, bound: number, other: number): number {
  let [before, behind] = [bound, other]
  for (let k = 0; k < 20; k++) {
    const x = (before + behind) / 2
    if (Number.isNaN(valueAt(f, x))) before = x
    else behind = x
  }
  // Right there the square root takes a little less than 0 for 0.
  return behind + 1e-6 * (other - behind)
}

/** From a bound inwards. A function can begin next to it, as the logarithm at 0, or further in. */
function firstSample(f: Searched, bound: number, inwards: number, other: number): Sample {
  const y = valueAt(f, bound)
  if (!Number.isNaN(y)) return { x: bound, y }
  let x = bound + inwards
  if (Number.isNaN(valueAt(f, x))) x = improve(() => beginning(f, bound, other))
  // What is 0 there is so by rounding.
  return { x, y: f(x) || echec() }
}

/** Where rounding has just taken a root past its bound, the sign changes next to it, and not by a leap. */
function rootAtBound(f: Searched, low: Sample, high: Sample): number | null {
  const { x, y } = isNearer(low.y, high.y) ? low : high
  const step = 1e-13 * Math.max(Math.abs(low.x), Math.abs(high.x))
  const [before, behind] = [valueAt(f, x - step), valueAt(f, x + step)]
  const isRoot = isNearer(2 * y, before) && isNearer(2 * y, behind)
  return isRoot && Math.sign(before) !== Math.sign(behind) ? x : null
}

/** Whether a function comes to 0 at a place: a hundredth of the way to the farther end it is far from it. */
function isNearZero(f: Searched, x: number, low: Sample, high: Sample, share: number): boolean {
  const farther = x - low.x > high.x - x ? low.x : high.x
  return isNearer(f(x), share * f(x + (farther - x) / 100))
}

/** Where a function that has the same sign at both ends comes to 0 and no further. */
function touchingRoot(f: Searched, low: Sample, high: Sample): number | null {
  const sign = Math.sign(low.y)
  const below = (x: number) => -sign * f(x)
  // Most have no such place, which a rough look tells.
  if (!isNearZero(f, greatest(below, low.x, high.x, 16).place, low, high, 0.5)) return null
  let nearest = { x: low.x, y: isNearer(low.y, high.y) ? low.y : high.y }
  const noted = (x: number) => {
    const y = below(x)
    if (isNearer(y, nearest.y)) nearest = { x, y }
    return y
  }
  const { gap } = greatest(noted, low.x, high.x, 100)
  const { x, y } = nearest
  // Next to a hump below 0 the values are all the same, but what rounding leaves of 0 is not.
  const isZero = Math.abs(y) <= 1000 * gap && isNearZero(f, x, low, high, 1e-10)
  return x > low.x && isZero ? x : null
}

/** Halvings after which the values at both sides tell a pole from a root. */
const halvingsToTell = 20
/** A pole multiplies them by 500 and more in the second half of these, a root makes them smaller. */
const growthAtPole = 100

/** Where the sign changes, by halves: at a root or at a pole, beside which the values grow. */
function signChange(f: Searched, low: Sample, high: Sample, steps: number) {
  // Signs are compared, not products, which would vanish for tiny values.
  const sign = Math.sign(low.y)
  const distance = () => Math.min(Math.abs(low.y), Math.abs(high.y))
  let [place, before] = [low.x, distance()]
  for (let k = 0; k < Math.max(steps, halvingsToTell); k++) {
    place = (low.x + high.x) / 2
    const y = f(place)
    if (Math.sign(y) * sign > 0) low = { x: place, y }
    else high = { x: place, y }
    if (k < halvingsToTell / 2) before = Math.max(before, distance())
  }
  return { place, isPole: distance() > growthAtPole * before }
}

/** A root of a function between two bounds; null where none is found. */
export function rootBetween(f: Searched, a: number, b: number, precision: number): number | null {
  const [first, last] = a <= b ? [a, b] : [b, a]
  const inwards = 1e-9 * (last - first)
  const low = firstSample(f, first, inwards, last)
  const high = firstSample(f, last, -inwards, low.x)
  const steps = stepsFor(high.x - low.x, precision, 2)
  if (steps === null) return null
  if (Math.sign(low.y) * Math.sign(high.y) > 0)
    return rootAtBound(f, low, high) ?? improve(() => touchingRoot(f, low, high))
  const { place, isPole } = signChange(f, low, high, steps)
  const isWhole = low.x === first && high.x === last
  // Rounding can also leap next to a bound without a value.
  const isRoot = isWhole ? !isPole : isNearZero(f, place, low, high, 0.1)
  return isRoot ? place : null
}
