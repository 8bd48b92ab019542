import { ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import type { Position } from '../kernel/base/values'
import { getDimf } from '../kernel/model/listDisplay'
import type { CLieuDeBase } from '../objects/display/loci'
import { type Driver, parcourt } from '../objects/geometry/generatorRun'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import { distanceToPath } from '../objects/geometry/planeGeometry'
import { CPointLieLieuAncetre } from '../objects/geometry/pointsOnLoci'

const { NDroite, NDemiDroite } = ObjectNatures

/** In so many steps a curve is followed, and at so many places the other one must run. */
const looks = 1500
const compared = 200
/** How far from the window's middle curves are compared, in pixels: as far in small windows as in large ones. */
const reach = 1500
/**
 * So many times as far goes what draws a curve on a line or a ray: a little further where that is turned,
 * and much further where the curve is slow.
 */
const ways = [1.5, 15, 150]
/** In steps so many times as long as usual a curve is on its way to infinity: few samples lie there to compare it. */
const steep = 20
/** Where a curve leaps or ends, its step is halved so many times: both sides are compared, and nothing is between. */
const halvings = 16
/** And each step so often, at most, to find a place on it: a logarithm ends far below. */
const divisions = 70
/** Steps as short as this are mostly straight, and as near to a place the curve runs through it, in pixels. */
const straight = 0.05
export const exact = 1e-3
/** In steps as short as this, in pixels, a point stays where it is: all together they lead to no other place. */
const still = exact / looks
/** Places further away count as none, in pixels: the square of the largest numbers is none. */
const farthest = 1e9

/** Where the point of a curve is for a value of what draws it; nowhere, where it does not exist. */
interface Sample {
  readonly value: number
  readonly at: Position | null
}

type Range = readonly [number, number]
/** Leads what draws a curve to a value. */
type Show = (value: number) => Sample

/** In pixels; infinite at an end of the curve. */
function lengthOf({ at: a }: Sample, { at: b }: Sample): number {
  if (a && b) return distanceBetween(a.x, a.y, b.x, b.y)
  return a === b ? 0 : Number.POSITIVE_INFINITY
}

/** Some of many, evenly: others each time, for curves are compared again when the figure has moved. */
function someOf<T>(all: readonly T[]): readonly T[] {
  const every = Math.max(1, all.length / compared)
  const first = Math.random() * every
  return all.filter((_, k) => (k + first) % every < 1)
}

/** The line on which runs what draws a curve, also by way of another curve. */
function lineUnder({ element }: Driver): CDroiteAncetre | null {
  if (element instanceof CPointLieLieuAncetre) return lineUnder(element.lieuAssocie.generateur())
  return element instanceof CPointLieDroite ? element.droiteLiee : null
}

/** The values that a curve is drawn for, and those further away: on lines and rays the window has no say. */
function rangesOf(driver: Driver): readonly Range[] {
  const [from, to] = driver.range() ?? [0, 0]
  const line = lineUnder(driver)
  const isLine = line?.estDeNature(NDroite)
  if (!line || !(isLine || line.estDeNature(NDemiDroite))) return [[from, to]]
  const [middle, aside] = [(from + to) / 2, reach / line.vect.norme()]
  const least = isLine ? Number.NEGATIVE_INFINITY : 0
  const ranges = ways.map(
    (way): Range => [Math.max(middle - way * aside, least), middle + way * aside],
  )
  const beside = ranges.slice(1).flatMap(([start, end], k): readonly Range[] => [
    [start, ranges[k][0]],
    [ranges[k][1], end],
  ])
  return [ranges[0], ...beside.filter(([start, end]) => start < end)]
}

/** Follows a step to where it leaps or ends. */
function sidesOf(from: Sample, to: Sample, show: Show): readonly [Sample, Sample] {
  let [a, b] = [from, to]
  for (let k = 0; k < halvings; k++) {
    // Halves of round numbers are round: a place for itself, where it leaps, would be taken for a side.
    const middle = show(0.49 * a.value + 0.51 * b.value)
    if (lengthOf(a, middle) > lengthOf(middle, b)) b = middle
    else a = middle
  }
  return [a, b]
}

/** Part of a curve, and how far the point went beside it: so far it can have gone here too, and turned back. */
interface Step {
  readonly from: Sample
  readonly to: Sample
  readonly way: number
}

const isStep = ({ from, to }: Step) => from.at !== null || to.at !== null

/** Whether a step leads through a place: while it can, it is divided. */
function leads({ from, to, way }: Step, place: Position, show: Show, left = divisions): boolean {
  const [a, b] = [from.at, to.at]
  if (a === null && b === null) return false
  let part = 0.5
  if (a !== null && b !== null) {
    const { x, y } = place
    const length = distanceBetween(a.x, a.y, b.x, b.y)
    const longest = Math.max(length, 2 * way)
    const off = Math.min(distanceBetween(x, y, a.x, a.y), distanceBetween(x, y, b.x, b.y))
    if (off < exact) return true
    // Most steps are far away.
    if (off > longest) return false
    if (longest < straight && distanceToPath(x, y, [a.x, b.x], [a.y, b.y]) < exact) return true
    // On a curve that hardly bends the place is found at once; near an end that would divide nothing.
    const along = ((x - a.x) * (b.x - a.x) + (y - a.y) * (b.y - a.y)) / length ** 2
    if (left % 2 === 0 && along > 0.01 && along < 0.99) part = along
  }
  if (left === 0) return false
  const middle = show(from.value + part * (to.value - from.value))
  // At a cusp it goes faster and faster: each part tells of the other one.
  const wayOf = (share: number, beside: number) =>
    Math.min(way, Math.max(way * share, (beside * share) / (1 - share)))
  const [before, after] = [lengthOf(from, middle), lengthOf(middle, to)]
  return (
    leads({ from, to: middle, way: wayOf(part, after) }, place, show, left - 1) ||
    leads({ from: middle, to, way: wayOf(1 - part, before) }, place, show, left - 1)
  )
}

/** The steps between samples. */
function stepsOf(samples: readonly Sample[]): readonly Step[] {
  const lengths = samples.slice(1).map((to, k) => lengthOf(samples[k], to))
  return lengths.map((length, k) => {
    const way = Math.min(lengths[k - 1] ?? length, lengths[k + 1] ?? length)
    return { from: samples[k], to: samples[k + 1], way: Number.isFinite(way) ? way : 0 }
  })
}

/** The parts of a step beside a leap or an end in it. */
function partsOf(step: Step, show: Show): readonly Step[] {
  const { from, to, way } = step
  const length = lengthOf(from, to)
  if (length <= 2 * way + exact) return [step]
  const [a, b] = sidesOf(from, to, show)
  // What is only steep, or bends, gets shorter.
  if (Number.isFinite(length) && lengthOf(a, b) <= length / 2) return [step]
  const parts = [
    { from, to: a, way },
    { from: b, to, way },
  ]
  return a.at && b.at ? parts : [parts[0], { from: a, to: b, way }, parts[1]]
}

/**
 * The steps of a curve from leap to leap, without those in which its point rests. What stays at one place
 * between two leaps is no piece of it, unless there is nothing else.
 */
function piecesOf(parts: readonly (readonly Step[])[]): readonly (readonly Step[])[] {
  const all: Step[][] = [[]]
  for (const [first, ...others] of parts) {
    all[all.length - 1].push(first)
    if (others.length > 0) all.push(others.slice(-1))
  }
  const isMoving = ({ from, to }: Step) => lengthOf(from, to) > still
  const drawn = all.map(piece => piece.filter(isMoving)).filter(({ length }) => length > 0)
  return drawn.length > 0 ? drawn : all
}

/** The way of the point that draws a curve, between the drawn places too and beyond the window. */
export class Course {
  private readonly curve: CLieuDeBase
  private readonly driver: Driver
  private readonly isEndless: boolean
  /** Longer steps are not compared. */
  private readonly longest: number
  private steps: readonly Step[]
  /** Where it goes on, as long as nobody has asked for that. */
  private further: readonly Range[]
  /** The step that led through the last place: the next one is near. */
  private latest = 0
  /** Where the other curve must run too. */
  readonly places: readonly Position[]
  /** Where the curve ends, and both sides of where it leaps. */
  readonly ends: readonly Position[]

  constructor(curve: CLieuDeBase) {
    this.curve = curve
    this.driver = curve.generateur()
    const [range, ...further] = rangesOf(this.driver)
    this.further = further
    this.isEndless = further.length > 0
    const steps = stepsOf(this.between(range))
    let parts: readonly (readonly Step[])[] = []
    this.look(show => {
      parts = steps.map(step => partsOf(step, show))
    })
    this.steps = parts.flat().filter(isStep)
    const pieces = piecesOf(parts)
    const drawn = pieces.flat()
    const lengths = drawn.map(({ from, to }) => lengthOf(from, to)).sort((a, b) => a - b)
    this.longest = steep * (lengths[lengths.length >> 1] ?? 0)
    const { isFollowed } = this
    const followed = drawn.filter(isFollowed).map(({ from }) => from)
    const near = this.near(followed)
    this.places = someOf(near.length > 0 ? near : followed.flatMap(({ at }) => at ?? []))
    const first = pieces.flatMap(piece => piece.slice(0, 1))
    const last = pieces.flatMap(piece => piece.slice(-1))
    const ends = [
      ...first.filter(isFollowed).map(({ from }) => from),
      ...last.filter(isFollowed).map(({ to }) => to),
    ]
    this.ends = someOf(this.near(ends))
  }

  private readonly isFollowed = ({ from, to, way }: Step) =>
    Math.max(lengthOf(from, to), way) <= this.longest

  private sampleOf(value: number): Sample {
    const { existe, x, y } = this.curve.pointATracer
    const isThere = existe && Math.abs(x) < farthest && Math.abs(y) < farthest
    return { value, at: isThere ? { x, y } : null }
  }

  private between(range: Range): readonly Sample[] {
    const { curve } = this
    const driver: Driver = { ...this.driver, range: () => range, closed: () => false }
    const found: Sample[] = []
    const dimf = getDimf(curve.listeProprietaire)
    parcourt(driver, curve.elementsAncetres(), looks + 1, dimf, (_, value) => {
      found.push(this.sampleOf(value))
    })
    // Places for themselves, as those of x^x for x < 0, are no curve.
    const isAlone = (k: number) => !found[k - 1]?.at && !found[k + 1]?.at
    return found.map(({ value, at }, k) => ({ value, at: isAlone(k) ? null : at }))
  }

  /** Looks at the curve for some values, and leaves the figure as it was. */
  private look(look: (show: Show) => void): void {
    const { curve, driver } = this
    const dimf = getDimf(curve.listeProprietaire)
    parcourt(driver, curve.elementsAncetres(), 1, dimf, (_, __, show) => {
      look(value => (show(value) ? this.sampleOf(value) : { value, at: null }))
    })
  }

  /** Where samples are, of endless curves those that are near the window. */
  private near(samples: readonly Sample[]): readonly Position[] {
    const { x: width, y: height } = getDimf(this.curve.listeProprietaire)
    const isNear = ({ x, y }: Position) =>
      !this.isEndless || Math.max(Math.abs(x - width / 2), Math.abs(y - height / 2)) < reach
    return samples.flatMap(({ at }) => (at && isNear(at) ? at : []))
  }

  private find(place: Position): boolean {
    const { steps, latest } = this
    let found: number | undefined
    this.look(show => {
      const isOn = (k: number) => k >= 0 && k < steps.length && leads(steps[k], place, show)
      for (let n = 0; n < steps.length && found === undefined; n++)
        found = [latest + n, latest - n].find(isOn)
    })
    this.latest = found ?? latest
    return found !== undefined
  }

  leadsThrough(place: Position): boolean {
    if (this.find(place)) return true
    if (this.further.length === 0) return false
    const more = this.further.flatMap(range => stepsOf(this.between(range)).filter(isStep))
    this.further = []
    this.latest = this.steps.length
    this.steps = [...this.steps, ...more]
    return this.find(place)
  }

  /** The places on both sides of the last one through which the curve led. */
  get beside(): readonly Position[] {
    const step = this.steps[this.latest]
    return step && this.isFollowed(step) ? this.near([step.from, step.to]) : []
  }
}

/** Whether one curve runs where another one does, and leaps and ends where that one does. */
const covers = (one: Course, other: Course) =>
  other.places.length > 0 &&
  other.places.every(place => one.leadsThrough(place)) &&
  other.ends.every(
    end => one.leadsThrough(end) && one.beside.every(place => other.leadsThrough(place)),
  )

/** Whether two curves run through the same places, whatever draws them and how finely. */
export function isSameCurve(a: CLieuDeBase, b: CLieuDeBase): boolean {
  const [one, other] = [new Course(a), new Course(b)]
  return covers(one, other) && covers(other, one)
}
