import { CalcNatures, NatureMask } from '../../kernel/base/kinds'
import { asWritten } from '../../kernel/base/numbers'
import { ValueRef } from '../../kernel/base/values'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CCalculAncetre } from '../objects/CValDyn'
import type { CCb, Names } from '../tree/CCb'
import { firstError } from './checker'
import { withoutDecimalCommas } from './decimalCommas'
import { complexDialect, type Dialect, matrixDialect, realDialect } from './dialects'
import { addImplicitMult } from './implicitProducts'
import { longestFormula, parse } from './parser'

/** Keyboards and texts bring curved quotes, and blanks that don't break, where formulas and names have plain ones. */
export const straight = (typed: string): string =>
  typed
    .replaceAll('’', "'")
    .replace(/[“”]/g, '"')
    .replace(/[\u00a0\u202f]/g, ' ')

/** One kind of formulas: what is typed is checked first, then parsed. */
export class FormulaLanguage {
  private readonly dialect: Dialect

  constructor(dialect: Dialect) {
    this.dialect = dialect
  }

  /** What a user has typed, as formulas are written; where numbers are shown with a comma, it can have some. */
  written(list: CListeObjets, typed: string): string {
    const text = straight(typed)
    return list.decimalDot || text.length > longestFormula
      ? text
      : withoutDecimalCommas(text, list, this.dialect.names)
  }

  /** The tree of a formula; what is none in a text that was not checked has no value. */
  parse(text: string, list: CListeObjets, names: Names = null, lookup = list): CCb {
    return parse(text, list, { dialect: this.dialect, names }, lookup)
  }

  /** Whether a text is a formula; `error` receives the caret position of its first error. */
  verifieSyntaxe(
    list: CListeObjets,
    text: string,
    error = new ValueRef<number>(),
    last = list.longueur() - 1,
    names: Names = null,
  ): boolean {
    const position = firstError(text, list, last, { dialect: this.dialect, names })
    if (position === null) return true
    error.setValue(position)
    return false
  }
}

export const CalcParser = new FormulaLanguage(realDialect)
export const ComplexCalcParser = new FormulaLanguage(complexDialect)
export const MatrixCalcParser = new FormulaLanguage(matrixDialect)

const complexKinds = NatureMask.or(CalcNatures.NCalculComplexe, CalcNatures.NTteFoncC)

/** The language in which the formula of an object is written. */
export function languageOf(object: CCalculAncetre): FormulaLanguage {
  if (object.estDeNatureCalcul(CalcNatures.NCalculMat)) return MatrixCalcParser
  return object.estDeNatureCalcul(complexKinds) ? ComplexCalcParser : CalcParser
}

/** Gives a calculation or function a new formula; false, and nothing changed, for a wrong one. */
export function giveFormula2Calc(
  list: CListeObjets,
  object: CCalculAncetre,
  formula: string,
): boolean {
  const language = languageOf(object)
  const names = object.variableFormelle()
  if (!language.verifieSyntaxe(list, formula, undefined, list.indexOf(object) - 1, names))
    return false
  object.calcul = language.parse(formula, list, names)
  list.initialiseDependances()
  return true
}

function withFormula(list: CListeObjets, name: string): CCalculAncetre | null {
  const found = list.col.find(
    object =>
      object.estDeNatureCalcul(CalcNatures.NCalcouFoncParFormule) &&
      !object.estElementIntermediaire() &&
      (object as CCalculAncetre).nomCalcul === name,
  )
  return (found as CCalculAncetre) ?? null
}

/** A number in digits alone: formulas know no exponents. */
export function digitsOf(value: number): string {
  const text = String(value)
  const parts = /^(-?)(\d)\.?(\d*)e(.*)$/.exec(text)
  if (parts === null) return text
  const [, sign, unit, decimals, exponent] = parts
  const power = Number(exponent)
  return power < 0
    ? `${sign}0.${'0'.repeat(-power - 1)}${unit}${decimals}`
    : sign + unit + decimals.padEnd(power, '0')
}

/** The formula can be as a user of the figure types it. */
export function giveFormula2(list: CListeObjets, name: string, formula: string | number): boolean {
  const object = withFormula(list, name)
  if (object === null) return false
  const text =
    typeof formula === 'number'
      ? digitsOf(asWritten(formula))
      : languageOf(object).written(list, formula)
  return giveFormula2Calc(list, object, text)
}

/** Whether a text could be the formula of a named calculation or function. */
export function syntaxValidation(
  list: CListeObjets,
  name: string,
  formula: string,
  addProducts = true,
): boolean {
  const object = withFormula(list, name)
  if (object === null) return false
  const typed = addProducts ? addImplicitMult(list, formula) : formula
  const language = languageOf(object)
  const text = language.written(list, typed)
  const last = list.indexOf(object) - 1
  return language.verifieSyntaxe(list, text, undefined, last, object.variableFormelle())
}
