import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { inState } from '../../calculation/tree/randomDraws'
import { epoch } from '../../kernel/base/dependencyStamp'
import { added } from '../../kernel/base/numbers'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { asOneRecomputation, canDisturb, spendStep } from '../../kernel/model/work'
import type { CPointLie } from './linkedPoints'

/** What can be moved through a range: a linked point along its object, a variable between bounds. */
export interface Driver {
  readonly element: CElementBase
  read(): number
  give(value: number): void
  /** The result brings it back to where it is now, also in a figure that has been zoomed since. */
  hold(): () => void
  /** First and last value; null while there is no range. */
  range(): readonly [number, number] | null
  /** The value so far from another one; that of a variable is the number that it shows. */
  away(from: number, way: number): number
  /** The end of the range is its start again. */
  closed(): boolean
}

export function pointDriver(point: CPointLie): Driver {
  return {
    element: point,
    read: () => point.abscisse,
    give: value => point.donneAbscisse(value),
    hold: () => point.hold(),
    range() {
      const [a, b] = [point.abscisseMinimale(), point.abscisseMaximale()]
      if (!point.existe || a === b) return null
      return a < b ? [a, b] : [b, a]
    },
    away: (from, way) => from + way,
    closed: () => point.lieALigneFermee(),
  }
}

export function variableDriver(variable: CVariableBornee): Driver {
  return {
    element: variable,
    read: () => variable.valeur,
    give: value => variable.donneValeur(value),
    hold() {
      const { valeur } = variable
      return () => variable.donneValeur(valeur)
    },
    range: () => (variable.existe ? [variable.valeurMini, variable.valeurMaxi] : null),
    away: added,
    closed: () => false,
  }
}

/** So many values over the range of a driver. */
function samples(driver: Driver, count: number): Float64Array {
  const [a, b] = driver.range() ?? [0, 0]
  const steps = driver.closed() ? count : count - 1
  const values = new Float64Array(count)
  for (let k = 0; k < count; k++)
    values[k] = k === steps ? b : driver.away(a, (k * (b - a)) / steps)
  return values
}

/**
 * What lies between a driver and an element that depends on it, in construction order: all that
 * must be recomputed to see the element for another value.
 */
export class Chain {
  private objects: readonly CElementBase[] = []
  private known = -1

  of(driver: Driver, element: CElementBase): readonly CElementBase[] {
    if (this.known === epoch) return this.objects
    this.known = epoch
    const list = element.listeProprietaire
    const { element: source } = driver
    const needed = element.antecedentsDepuis(source)
    this.objects = list.col
      .slice(list.indexOf(source), list.indexOf(element) + 1)
      .filter(object => needed.has(object) && object.depDe(source))
    return this.objects
  }
}

/** Looks at state k, that of a value; `show` leads to others, unless that would be too heavy. */
type Look = (k: number, value: number, show: (value: number) => boolean) => void

/**
 * Puts a driver through values, looks at each state, and leaves the figure as it was. What is too
 * heavy is left off: whoever asked for it will not exist.
 */
function run(
  driver: Driver,
  chain: readonly CElementBase[],
  values: ArrayLike<number>,
  dimf: WindowSize,
  look: Look,
  areSeparate = false,
): void {
  if (!canDisturb(chain)) return
  const goBack = driver.hold()
  const show = (value: number) => {
    if (!spendStep(chain)) return false
    driver.give(value)
    for (let k = 0; k < chain.length; k++) chain[k].positionne(false, dimf)
    return true
  }
  const showState = (k: number) =>
    areSeparate ? inState(k, () => show(values[k])) : show(values[k])
  try {
    asOneRecomputation(() => {
      for (let k = 0; k < values.length && showState(k); k++) look(k, values[k], show)
    })
  } finally {
    goBack()
    driver.element.listeProprietaire.retablit(chain, dimf)
  }
}

/** Shows an element in `count` states of its driver, one after the other: the samples of one curve. */
export function parcourt(
  driver: Driver,
  chain: readonly CElementBase[],
  count: number,
  dimf: WindowSize,
  look: Look,
): void {
  run(driver, chain, samples(driver, count), dimf, look)
}

/** The same where each state is seen for itself, with random values of its own. */
export const parcourtSepares: typeof parcourt = (driver, chain, count, dimf, look) =>
  run(driver, chain, samples(driver, count), dimf, look, true)

/** Shows an element in one other state. */
export function parcourtUneValeur(
  driver: Driver,
  chain: readonly CElementBase[],
  value: number,
  dimf: WindowSize,
  look: () => void,
): void {
  run(driver, chain, [value], dimf, look)
}
