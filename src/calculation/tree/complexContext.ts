import type { CCb, ComplexValues, Names } from './CCb'
import type { ComplexNumber } from './ComplexNumber'

/**
 * Complex formulas can hold what is always real: integrals and terms of matrices. That knows none of
 * the variables of the complex formula, so that its own variable is the first, in values and names.
 */
class ComplexNames extends Array<string> {}

/** The variables of a complex formula, for printing it. */
export const complexNames = (names: readonly string[] = []): readonly string[] =>
  ComplexNames.from(names)

/** The names inside a sum. */
export const namesInSum = (names: Names, variable: string): readonly string[] =>
  names instanceof ComplexNames ? complexNames([...names, variable]) : [...(names ?? []), variable]

/** The names inside an integral. */
export const namesInIntegral = (names: Names, variable: string): readonly string[] =>
  names instanceof ComplexNames ? [variable] : [...(names ?? []), variable]

let inRealFunction = false

/** Whether the formula being evaluated is a real one, although its variables are complex numbers. */
export const isRealFunction = (): boolean => inRealFunction

/** The value of a real function at complex numbers. */
export function realFunctionAt(
  formula: CCb,
  random: boolean,
  values: ComplexValues,
  out: ComplexNumber,
): void {
  const outer = inRealFunction
  inRealFunction = true
  try {
    formula.resultatFonctionComplexe(random, values, out)
  } finally {
    inRealFunction = outer
  }
}
