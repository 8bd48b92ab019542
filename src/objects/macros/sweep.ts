import { type CVariableBornee, enBornes } from '../../calculation/objects/CVariableBornee'
import type { Driver } from '../geometry/generatorRun'

/** Values this near to an end of the range are that end. */
const tolerance = 1e-11

export interface SweepRules {
  /** Positions from one end to the other, both included. */
  readonly nombrePointsPourAnimation: number
  /** After the far end comes the near one; otherwise the run turns back. */
  readonly animationCyclique: boolean
  /** From the greatest value down. */
  readonly inverserSens: boolean
  /** One pass from end to end. */
  readonly unCycle: boolean
}

/** Steps through a range as animations do. */
export class Sweep {
  private readonly min: number
  private readonly max: number
  private readonly rules: SweepRules
  private step: number
  private value: number

  /** The first step lands on `start`, or on the end where the run begins. */
  constructor([min, max]: readonly [number, number], rules: SweepRules, start?: number) {
    this.min = min
    this.max = max
    this.rules = rules
    const intervals = Math.max(1, rules.nombrePointsPourAnimation - 1)
    this.step = ((rules.inverserSens ? -1 : 1) * (max - min)) / intervals
    this.value = (start ?? (rules.inverserSens ? max : min)) - this.step
  }

  /** The greatest value, or the least if the run goes down. */
  get farEnd(): number {
    return this.rules.inverserSens ? this.min : this.max
  }

  /** The next value, and whether the run has started over or turned back for it. */
  next(): { value: number; turned: boolean } {
    const { min, max, rules } = this
    let value = this.value + this.step
    if (Math.abs(value - max) < tolerance) value = max
    else if (Math.abs(value - min) < tolerance) value = min
    const turned = !rules.unCycle && (value > max || value < min)
    if (value > max) value = turned && rules.animationCyclique ? min : max
    else if (value < min) value = turned && rules.animationCyclique ? max : min
    if (turned && !rules.animationCyclique) this.step = -this.step
    this.value = value
    return { value, turned }
  }

  /** The one pass is over. */
  get done(): boolean {
    return this.rules.unCycle && Math.abs(this.value - this.farEnd) < tolerance
  }
}

/** First and last value of what a macro moves; the same twice where there is no way to go. */
export function rangeOf(driver: Driver): readonly [number, number] {
  return driver.range() ?? [driver.read(), driver.read()]
}

/** Gives a value for the time being; the result gives back the present one. */
export function lend(driver: Driver, value: number): () => void {
  const now = driver.read()
  driver.give(value)
  return () => driver.give(now)
}

/**
 * The values of a variable from its least one, step by step, as its bounds are now. They end where a
 * step leads no further.
 */
export function* valeursDe(variable: CVariableBornee): Generator<number, void> {
  const { valeurMini, valeurMaxi, valeurPas } = variable
  let last = Number.NEGATIVE_INFINITY
  for (let k = 0; ; k++) {
    const value = enBornes(valeurMini + k * valeurPas, { valeurMini, valeurMaxi, valeurPas })
    if (value === null || value <= last) return
    yield value
    last = value
  }
}

/** Acts on one value after another; each call answers whether there are more. */
export function stepsOver(
  values: Iterator<number, void>,
  act: (value: number) => void,
): () => boolean {
  let next = values.next()
  return () => {
    if (next.done) return false
    act(next.value)
    next = values.next()
    return !next.done
  }
}
