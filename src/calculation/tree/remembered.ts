import { epoch } from '../../kernel/base/dependencyStamp'
import type { CCb } from './CCb'

/**
 * Keeps what has been worked out from a formula and one of its variables while the figure's
 * dependencies stay as they are. Functions that call others twice would else double the work with
 * each one more.
 */
export function remembered<T extends object | boolean>(
  workOut: (formula: CCb, variable: number) => T,
): (formula: CCb, variable?: number) => T {
  let known = new WeakMap<CCb, T[]>()
  let since = epoch
  return (formula, variable = 0) => {
    if (since !== epoch) {
      known = new WeakMap()
      since = epoch
    }
    const kept = known.get(formula) ?? []
    kept[variable] ??= workOut(formula, variable)
    known.set(formula, kept)
    return kept[variable]
  }
}

// What calls ask of the formula that they call
export const isConstant = remembered(formula => formula.estConstant())
export const dependsOnVariable = remembered((formula, k) => formula.dependDeVariable(k))
export const hasDerivative = remembered((formula, k) => formula.deriveePossible(k))
