import { type CVariableBornee, enBornes } from '../../calculation/objects/CVariableBornee'
import { stepped } from '../../kernel/base/numbers'
import type { Driver } from '../geometry/generatorRun'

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
  /** Where the next step leads, in the range or out of it. */
  private ahead: number

  /** The first value is `start`, or the end where the run begins. */
  constructor([min, max]: readonly [number, number], rules: SweepRules, start?: number) {
    this.min = min
    this.max = max
    this.rules = rules
    const intervals = Math.max(1, rules.nombrePointsPourAnimation - 1)
    this.step = ((rules.inverserSens ? -1 : 1) * (max - min)) / intervals
    this.ahead = start ?? (rules.inverserSens ? max : min)
  }

  /** The greatest value, or the least if the run goes down. */
  get farEnd(): number {
    return this.rules.inverserSens ? this.min : this.max
  }

  /** The next value, whether the run has started over or turned back for it, and whether it is over. */
  next(): { value: number; turned: boolean; done: boolean } {
    const { min, max, rules, ahead } = this
    const within = enBornes(ahead, { valeurMini: min, valeurMaxi: max, valeurPas: this.step })
    const turned = within === null && !rules.unCycle
    const startsOver = turned && rules.animationCyclique
    const [passed, other] = ahead > max ? [max, min] : [min, max]
    const value = within ?? (startsOver ? other : passed)
    if (turned && !startsOver) this.step = -this.step
    this.ahead = stepped(value, this.step)
    return { value, turned, done: rules.unCycle && value === this.farEnd }
  }
}

/** First and last value of what a macro moves; the same twice where there is no way to go. */
export function rangeOf(driver: Driver): readonly [number, number] {
  return driver.range() ?? [driver.read(), driver.read()]
}

/**
 * Brings what a macro moves back for the time being; the result returns to the present state. What
 * follows is computed each time: the abscissae of some points depend on the shape of an outline.
 */
export function lend(driver: Driver, goBack: () => void): () => void {
  const { element } = driver
  const list = element.listeProprietaire
  const followers = list.dependantsPourCapture(element)
  const resume = driver.hold()
  const bring = (move: () => void) => {
    move()
    list.recalcule(followers, false)
  }
  bring(goBack)
  return () => bring(resume)
}

/**
 * The values of a variable from its least one, step by step, as its bounds are now. They end where a
 * step leads no further.
 */
export function* valeursDe(variable: CVariableBornee): Generator<number, void> {
  const { valeurMini, valeurMaxi, valeurPas } = variable
  const range = { valeurMini, valeurMaxi, valeurPas }
  let last = Number.NEGATIVE_INFINITY
  let value = enBornes(valeurMini, range)
  while (value !== null && value > last) {
    yield value
    last = value
    value = enBornes(stepped(value, valeurPas), range)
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
