import { CalcNatures, NatureMask } from '../../kernel/base/kinds'
import { asWritten } from '../../kernel/base/numbers'
import { ValueRef } from '../../kernel/base/values'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { baseTables } from '../../texts/baseTables'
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

  /**
   * The tree of a formula that a page or a program gives, null for what is none. Pages don't know what
   * their readers speak: it is read in the figure's language, else in one of the others. With `typed` it
   * can be as a user of the figure types it.
   */
  read(
    list: CListeObjets,
    given: string,
    names: Names = null,
    last = list.longueur() - 1,
    typed = false,
  ): CCb | null {
    const { ownTexts } = list
    try {
      for (const texts of new Set([ownTexts, ...Object.values(baseTables)])) {
        list.ownTexts = texts
        // Only a known function tells which commas part its arguments.
        const text = typed ? this.written(list, given) : given
        if (this.verifieSyntaxe(list, text, undefined, last, names))
          return this.parse(text, list, names)
        // Beside a value a, asin(x) can be its product with the sine.
        const product = typed && texts === ownTexts ? addImplicitMult(list, text) : text
        if (product !== text && this.verifieSyntaxe(list, product, undefined, last, names))
          return null
      }
      return null
    } finally {
      list.ownTexts = ownTexts
    }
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

function formulaFor(list: CListeObjets, object: CCalculAncetre, given: string, typed: boolean) {
  const last = list.indexOf(object) - 1
  return languageOf(object).read(list, given, object.variableFormelle(), last, typed)
}

/** Gives a calculation or function a new formula; false, and nothing changed, for a wrong one. */
export function giveFormula2Calc(
  list: CListeObjets,
  object: CCalculAncetre,
  formula: string,
  typed = false,
): boolean {
  const calcul = formulaFor(list, object, formula, typed)
  if (calcul === null) return false
  object.calcul = calcul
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
  const text = typeof formula === 'number' ? digitsOf(asWritten(formula)) : formula
  return giveFormula2Calc(list, object, text, true)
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
  // As pages get them to be given: in the figure's language only.
  const text = addProducts ? addImplicitMult(list, formula) : formula
  return formulaFor(list, object, text, true) !== null
}
