/*
 * Provides the ends of a formula tree: written numbers, the imaginary unit, variables and stray
 * text. A constant evaluates to the number it captured, a variable to the entry at its index in
 * the values handed down through the tree. Since a variable stores no name, printing needs the
 * list of names as well. Stray text marks the formula as incomplete, which estIncomplete finds by
 * going down through the operands.
 */
import { formatNumber, numberToLatex } from '../../kernel/base/numbers'
import { TextTools } from '../../kernel/base/symbols'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { CCb, type ComplexValues, type Evaluator, type Names } from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes } from './codes'
import { noRealValue } from './failure'

/** A number written in a formula. */
export class CConstante extends CCb {
  static override readonly className: string = 'CConstante'
  static override readonly record = fields<CConstante>(f => [f.double('valeur')])

  valeur: number

  constructor(list: CListeObjets, valeur = 0) {
    super(list)
    this.valeur = valeur
  }

  override nature(): number {
    return NodeCodes.natConstante
  }

  protected override compile(): Evaluator {
    // Captured here, so an evaluator already made keeps this number if the field changes later.
    const { valeur } = this
    return () => valeur
  }

  override estConstant(): boolean {
    return true
  }

  override estConstante0(): boolean {
    return this.valeur === 0
  }

  private ecrit(valeur: number): string {
    // From 1e21 on, JavaScript would write an exponent, as in 1e+21, while BigInt gives all the
    // digits. Infinity has to be kept out, because BigInt throws on it.
    if (Math.abs(valeur) >= 1e21 && Number.isFinite(valeur)) return BigInt(valeur).toString()
    return formatNumber(valeur, 12, this.listeProprietaire.decimalDot)
  }

  override chaineCalcul(): string {
    const { valeur } = this
    const text = this.ecrit(valeur)
    if (text !== '0' || valeur === 0) return text
    // Too small for 12 decimals
    const [digits, exponent] = valeur.toExponential(11).split('e')
    // Written as a product: 2.5e-15 gives (2.5*10^(-15)) where the decimal sign is a dot. The
    // outer parentheses hold it together as one operand.
    return `(${this.ecrit(Number(digits))}*10^(${Number(exponent)}))`
  }

  /** Only shown, never read back: what rounding leaves of a zero is shown as one. */
  override chaineLatex(): string {
    return numberToLatex(this.ecrit(this.valeur))
  }
}

/** The imaginary unit. */
export class CConstantei extends CCb {
  static override readonly className: string = 'CConstantei'

  override nature(): number {
    return NodeCodes.natConstantei
  }

  override resultatFonctionComplexe(_draw: boolean, _values: unknown, out: ComplexNumber): void {
    out.set(0, 1)
  }

  override estConstant(): boolean {
    return true
  }

  override chaineCalcul(): string {
    return 'i'
  }
}

/** A variable of the function whose formula the node stands in, or a bound variable. */
export class CVariableFormelle extends CCb {
  static override readonly className: string = 'CVariableFormelle'
  static override readonly record = fields<CVariableFormelle>(f => [
    f.int('indvar', { classVersion: 2 }),
  ])

  /** Its place among the values. */
  indvar: number

  constructor(list: CListeObjets, indvar = 0) {
    super(list)
    this.indvar = indvar
  }

  override nature(): number {
    return NodeCodes.natVariableFormelle
  }

  protected override compile(): Evaluator {
    const { indvar } = this
    return (_draw, values) => {
      const value = values[indvar]
      // Without this test a missing value would turn into NaN in later arithmetic and the failure
      // would go unnoticed.
      if (value === undefined) throw noRealValue
      return value
    }
  }

  override resultatFonctionComplexe(
    _draw: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const value = values[this.indvar]
    if (value === undefined) throw noRealValue
    // Copies both parts, so that work done in out does not change the variable's own value.
    out.set(value.x, value.y)
  }

  override dependDeVariable(index: number): boolean {
    // Index -1 asks about dependence on whichever variable.
    return index === -1 || index === this.indvar
  }

  /**
   * True although the value varies; what depends on a variable is to be asked of dependDeVariable.
   */
  override estConstant(): boolean {
    return true
  }

  override chaineCalcul(names: Names = null): string {
    // Empty where no names are given or the index lies beyond them.
    return names?.[this.indvar] ?? ''
  }

  override chaineLatex(names: Names = null): string {
    const name = this.chaineCalcul(names)
    // A Greek name becomes a LaTeX command. Without the space behind it, theta followed by x would
    // be read as one command, thetax.
    return TextTools.estNomGrec(name) ? ` \\${name} ` : name
  }
}

/** A piece of text that is no formula; it has no value. Streams hold its place, not the text. */
export class CCbNull extends CCb {
  static override readonly className: string = 'CCbNull'

  readonly chaine: string

  constructor(list: CListeObjets, chaine = '') {
    super(list)
    this.chaine = chaine
  }

  override chaineCalcul(): string {
    return this.chaine
  }
}

/** Whether some piece of a formula is none. */
export const estIncomplete = (formula: CCb): boolean =>
  formula instanceof CCbNull || formula.operandes().some(estIncomplete)
