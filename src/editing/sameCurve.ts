import { ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import type { Position } from '../kernel/base/values'
import { getDimf } from '../kernel/model/listDisplay'
import type { CLieuDeBase } from '../objects/display/loci'
import { type Driver, parcourt, parcourtUneValeur } from '../objects/geometry/generatorRun'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import { distanceToPath } from '../objects/geometry/planeGeometry'

const { NDroite, NDemiDroite } = ObjectNatures

/** How finely a curve is looked at, at least and at most, and at how many places the other one must run. */
const [fewest, most] = [200, 1000]
const compared = 60
/** Steps as short as this are straight, and as near to a place the curve runs through it, in pixels. */
const straight = 0.05
export const exact = 1e-3
/** Places further away count as none, in pixels: the square of the largest numbers is none. */
const farthest = 1e9

/** Where the point of a curve is for a value of what draws it; nowhere, where it does not exist. */
interface Sample {
  readonly value: number
  readonly at: Position | null
}

interface Step {
  readonly from: Sample
  readonly to: Sample
  /** In pixels; infinite at an end of the curve. */
  readonly length: number
}

const step = (from: Sample, to: Sample): Step => {
  const [a, b] = [from.at, to.at]
  return {
    from,
    to,
    length: a && b ? distanceBetween(a.x, a.y, b.x, b.y) : Number.POSITIVE_INFINITY,
  }
}

/** All values that what draws a curve can take: on lines and rays the range ends with the window. */
function valuesOf({ element }: Driver, range: readonly [number, number]): typeof range {
  const line = element instanceof CPointLieDroite ? element.droiteLiee : null
  if (line?.estDeNature(NDroite)) return [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY]
  return line?.estDeNature(NDemiDroite) ? [0, Number.POSITIVE_INFINITY] : range
}

/** The way of the point that draws a curve, between the drawn places too and beyond the window. */
export class Course {
  private readonly curve: CLieuDeBase
  private readonly driver: Driver
  /** Samples between the ends that the curve is drawn with. */
  private readonly samples: number
  /** The curve with as much again where the window ends it, shortest steps first. */
  private readonly steps: readonly Step[]
  private readonly furtherRanges: readonly (readonly [number, number])[]
  private further: readonly Step[] | null = null

  /** Another curve can need a finer look. */
  constructor(curve: CLieuDeBase, other = curve) {
    const asked = Math.max(curve.nombreDePoints, other.nombreDePoints, fewest)
    this.curve = curve
    this.samples = Math.min(asked, most)
    this.driver = curve.generateur()
    const [from, to] = this.driver.range() ?? [0, 0]
    const length = to - from
    const [least, greatest] = valuesOf(this.driver, [from, to])
    const [first, last] = [Math.max(from - length, least), Math.min(to + length, greatest)]
    this.steps = this.between(first, last)
    this.furtherRanges = [3, 30]
      .flatMap(further => [
        [Math.max(first - further * length, least), first] as const,
        [last, Math.min(last + further * length, greatest)] as const,
      ])
      .filter(([start, end]) => start < end)
  }

  private get chain() {
    return this.curve.elementsAncetres()
  }

  private get dimf() {
    return getDimf(this.curve.listeProprietaire)
  }

  private place(): Position | null {
    const { existe, x, y } = this.curve.pointATracer
    return existe && Math.abs(x) < farthest && Math.abs(y) < farthest ? { x, y } : null
  }

  private between(from: number, to: number): readonly Step[] {
    const [least, greatest] = this.driver.range() ?? [from, to]
    const parts = Math.ceil(this.samples * Math.min((to - from) / (greatest - least), 3))
    const driver: Driver = { ...this.driver, range: () => [from, to], closed: () => false }
    const found: Sample[] = []
    parcourt(driver, this.chain, parts + 1, this.dimf, k => {
      found.push({ value: from + (k * (to - from)) / parts, at: this.place() })
    })
    return found
      .slice(1)
      .map((sample, k) => step(found[k], sample))
      .filter(({ from, to }) => from.at !== null || to.at !== null)
      .sort((a, b) => a.length - b.length)
  }

  private sample(value: number): Sample {
    let at: Position | null = null
    parcourtUneValeur(this.driver, this.chain, value, this.dimf, () => {
      at = this.place()
    })
    return { value, at }
  }

  /** Whether a step leads through a place: while it can, it is halved until it is straight. */
  private leads({ from, to, length }: Step, place: Position, halvings = 30): boolean {
    const [a, b] = [from.at, to.at]
    if (a === null && b === null) return false
    if (a !== null && b !== null) {
      // Most steps are far away.
      if (distanceBetween(place.x, place.y, a.x, a.y) > 2 * length + exact) return false
      const off = distanceToPath(place.x, place.y, [a.x, b.x], [a.y, b.y])
      if (length < straight) return off < exact
      if (off > length / 2) return false
    }
    if (halvings === 0) return false
    const middle = this.sample((from.value + to.value) / 2)
    return [step(from, middle), step(middle, to)].some(half =>
      this.leads(half, place, halvings - 1),
    )
  }

  leadsThrough(place: Position): boolean {
    const isOn = (steps: readonly Step[]) => steps.some(one => this.leads(one, place))
    if (isOn(this.steps)) return true
    this.further ??= this.furtherRanges.flatMap(range => this.between(...range))
    return isOn(this.further)
  }

  /** Where the other curve must run too, but for parts on the way to infinity: few samples lie there. */
  get places(): readonly Position[] {
    const { steps } = this
    const usual = steps[Math.floor(steps.length / 2)]?.length ?? 0
    const slow = steps.filter(({ length }) => length <= 20 * usual)
    slow.sort((a, b) => a.from.value - b.from.value)
    const every = Math.ceil(slow.length / compared)
    const chosen = slow.filter((_, k) => k % every === 0).map(({ from }) => from)
    return [...chosen, ...slow.slice(-1).map(({ to }) => to)].flatMap(({ at }) => at ?? [])
  }
}

/** Whether two curves run through the same places, whatever draws them and how finely. */
export function isSameCurve(a: CLieuDeBase, b: CLieuDeBase): boolean {
  const [one, other] = [new Course(a, b), new Course(b, a)]
  return (
    one.places.every(place => other.leadsThrough(place)) &&
    other.places.every(place => one.leadsThrough(place))
  )
}
