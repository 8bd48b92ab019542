/*
 * Evaluates and prints the unary minus and the power. Powers go through realPower, complexPower or
 * matrixPower according to the kind of value, and each tries its special cases in a fixed order
 * before the general method. Whole exponents below 256 use repeated squaring where they can, which
 * also keeps negative bases out of the general formula. In printing, both classes add parentheses
 * where a sign or a second exponent would change the reading. For vectors, the minus passes the
 * question on, while the power accepts a square and rewrites it with the length.
 */
import { Matrix } from 'ml-matrix'
import { asWhole, isRoundingOfZero, isWhole } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import {
  CCb,
  type ComplexValues,
  type Evaluator,
  type MatrixValue,
  type Names,
  plainWork,
  type Values,
} from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { estTest, NodeCodes, Operators } from './codes'
import { echec } from './failure'
import { CFonction } from './functions1'
import { CConstante } from './leaves'
import { inverse, multiply } from './matrixArithmetic'
import {
  apresOperateur,
  apresOperateurLatex,
  avantSigneLatex,
  type COperation,
  mapMatrix,
} from './operators'

const isOperation = (node: CCb): node is COperation => node.nature() === NodeCodes.natOperation
const isPower = (node: CCb) => node.nature() === NodeCodes.natPuissance
const isMinus = (node: CCb) => node.nature() === NodeCodes.natMoinsUnaire
/**
 * Relies on Plus and Moin having the two lowest operator codes.
 */
const isSum = (node: CCb) => isOperation(node) && node.ope <= Operators.Moin
const isTest = (node: CCb) => isOperation(node) && estTest(node.ope)

/** The minus sign in front of an expression. */
export class CMoinsUnaire extends CCb {
  static override readonly className: string = 'CMoinsUnaire'
  static override readonly record = fields<CMoinsUnaire>(f => [f.framed('operande')])

  operande: CCb

  constructor(list: CListeObjets, operande?: CCb) {
    super(list)
    this.operande = operande as CCb
  }

  override nature(): number {
    return NodeCodes.natMoinsUnaire
  }

  override operandes(): readonly CCb[] {
    return [this.operande]
  }

  override avecOperandes([operande]: readonly CCb[]): CCb {
    return new CMoinsUnaire(this.listeProprietaire, operande)
  }

  protected override compile(): Evaluator {
    const a = this.operande.evaluateur
    return (draw, values) => -a(draw, values)
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    this.operande.resultatFonctionComplexe(random, values, out)
    // The operand was written straight into out, so the sign changes in place and no scratch
    // number is needed. A zero part may become -0, which still passes the tests against 0.
    out.set(-out.x, -out.y)
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const value = this.operande.resultatMatFonction(random, values)
    return typeof value === 'number' ? -value : mapMatrix(value, element => -element)
  }

  override membreGauche(): CCb | null {
    const member = this.operande.membreGauche()
    // An operand without members gives null, which is passed on. For the minus of x=3 the members
    // are -x and 3.
    return member && new CMoinsUnaire(this.listeProprietaire, member)
  }

  /** The sign goes with the left member. */
  override membreDroit(): CCb | null {
    return this.operande.membreDroit()
  }

  override chaineCalculSansPar(names: Names = null): string {
    const { operande } = this
    // A product or a power can follow the sign bare, but -(a+b) without its parentheses would
    // negate a alone.
    const full = isSum(operande) || isTest(operande) || isMinus(operande)
    const text = full ? operande.chaineCalcul(names) : operande.chaineCalculSansPar(names)
    return `-${apresOperateur(text)}`
  }

  override chaineCalcul(names: Names = null): string {
    return `(${this.chaineCalculSansPar(names)})`
  }

  override chaineLatexSansPar(names: Names = null, small = false): string {
    const { operande } = this
    const full = isSum(operande) || isTest(operande) || isMinus(operande)
    const latex = full
      ? operande.chaineLatex(names, small)
      : operande.chaineLatexSansPar(names, small)
    return `-${apresOperateurLatex(latex)}`
  }

  override chaineLatex(names: Names = null, small = false): string {
    return `\\left(${this.chaineLatexSansPar(names, small)}\\right)`
  }

  override isCalcVect(vectors: readonly string[]): boolean {
    return this.operande.isCalcVect(vectors)
  }

  override isCalcOK4Vect(vectors: readonly string[]): boolean {
    return this.operande.isCalcOK4Vect(vectors)
  }

  override getCalc4Prosca(vectors: readonly string[]): CCb {
    return this.map(operande => operande.getCalc4Prosca(vectors))
  }
}

/** x to a whole power from 1 to 255, by repeated squaring. */
export function puisExpEnt(x: number, n: number): number {
  // With n = 5, binary 101, result takes x, base goes through x² to x⁴, and result becomes x⁵. The
  // last squaring of base is not used, so its overflow does no harm.
  let result = 1
  let base = x
  for (let left = n; left > 0; left >>= 1) {
    if (left & 1) result *= base
    base *= base
  }
  return result
}

function realPower(a: number, n: number): number {
  // Comes before the test for a zero base, so 0 to the power 0 is 1 here, whereas complexPower
  // fails for it.
  if (n === 0) return 1
  if (a === 0) return n > 0 ? 0 : echec()
  if (n > 0 && n < 256 && Number.isInteger(n)) return puisExpEnt(a, n)
  if (a > 0) return a ** n
  // The base is negative by now. The exponent is made exactly whole first, because ** gives NaN
  // for a negative base and a fractional exponent.
  if (isWhole(n)) return a ** asWhole(n)
  // A negative base with a fractional exponent has no real value, so (-8)^0.5 fails; a base that
  // is merely a rounding of zero counts as 0.
  return n > 0 && isRoundingOfZero(a) ? 0 : echec()
}

function complexPower(a: ComplexNumber, w: ComplexNumber, out: ComplexNumber): void {
  const zero = a.moduleCarre() === 0
  if (w.x === 0 && w.y === 0) {
    if (zero) echec()
    out.set(1, 0)
  } else if (zero) {
    // Zero can be raised to a positive real exponent alone; a negative one would divide by zero.
    if (w.y !== 0 || w.x <= 0) echec()
    out.set(0, 0)
  } else if (a.y === 0 && w.y === 0 && (a.x > 0 || isWhole(w.x))) {
    // Both numbers are real and so is the result. A negative base with a fractional exponent does
    // not come here but goes on to puisComp, which can give a complex value.
    out.set(realPower(a.x, w.x), 0)
  } else if (w.y === 0 && Number.isInteger(w.x) && Math.abs(w.x) < 256) {
    a.puisCompExpEnt(Math.abs(w.x), out)
    // The positive power is computed first and then inverted in place: for i to the power -1, out
    // holds i and then -i.
    if (w.x < 0) out.inverseComp(out)
  } else a.puisComp(w, out)
}

function matrixPower(a: MatrixValue, exponent: MatrixValue): MatrixValue {
  if (typeof exponent !== 'number') return echec()
  if (typeof a === 'number') return realPower(a, exponent)
  const n = asWhole(exponent)
  // Rounding noise in the exponent has been removed by asWhole; what is still not whole is
  // refused, as are matrices that are not square.
  if (a.rows !== a.columns || !Number.isInteger(n) || n < -1 || n >= 256) echec()
  if (n === -1) return inverse(a)
  let result = Matrix.eye(a.rows)
  let base = a
  for (let left = n; left > 0; left >>= 1) {
    if (left & 1) result = multiply(result, base)
    // Skips the squaring after the last bit, a whole matrix product. For n = 6, result takes a²,
    // then a² times a⁴.
    if (left > 1) base = multiply(base, base)
  }
  return result
}

/**
 * The node for an operand raised to an exponent; a constant exponent of 2 has its own shorter
 * evaluation.
 */
export class CPuissance extends CCb {
  static override readonly className: string = 'CPuissance'
  static override readonly record = fields<CPuissance>(f => [
    f.framed('operande'),
    f.framed('exposant'),
  ])

  operande: CCb
  exposant: CCb

  constructor(list: CListeObjets, operande?: CCb, exposant?: CCb) {
    super(list)
    this.operande = operande as CCb
    this.exposant = exposant as CCb
  }

  override nature(): number {
    return NodeCodes.natPuissance
  }

  override operandes(): readonly CCb[] {
    return [this.operande, this.exposant]
  }

  override avecOperandes([operande, exposant]: readonly CCb[]): CCb {
    return new CPuissance(this.listeProprietaire, operande, exposant)
  }

  private estCarre(): boolean {
    const { exposant } = this
    // Looks at the form of the exponent, not its value: the constant 2 qualifies, 1+1 does not.
    return exposant instanceof CConstante && exposant.valeur === 2
  }

  protected override travailPropre(): number {
    // Has to follow the same test as compile, where a square comes down to one multiplication.
    return this.estCarre() ? plainWork : 1
  }

  protected override compile(): Evaluator {
    const a = this.operande.evaluateur
    const n = this.exposant.evaluateur
    if (this.estCarre())
      return (draw, values) => {
        // The operand is evaluated once and kept; calling a twice could multiply two different
        // random draws.
        const x = a(draw, values)
        return x * x
      }
    return (draw, values) => realPower(a(draw, values), n(draw, values))
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const [a, w] = this.scratch
    this.operande.resultatFonctionComplexe(random, values, a)
    this.exposant.resultatFonctionComplexe(random, values, w)
    complexPower(a, w, out)
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const a = this.operande.resultatMatFonction(random, values)
    return matrixPower(a, this.exposant.resultatMatFonction(random, values))
  }

  override chaineCalcul(names: Names = null): string {
    const text = (node: CCb, closed: boolean) =>
      closed ? `(${node.chaineCalcul(names)})` : apresOperateur(node.chaineCalcul(names))
    const { operande, exposant } = this
    // A power prints without parentheses of its own, so they are added here: (a^b)^c and a^(b^c)
    // stay distinct.
    return `${text(operande, isPower(operande))}^${text(exposant, isPower(exposant) || isExp(exposant))}`
  }

  override chaineLatex(names: Names = null, _small = false): string {
    const { operande, exposant } = this
    const base = avantSigneLatex(operande, operande.chaineLatexSansPar(names))
    // The braces already delimit the exponent, so it needs no parentheses; it is printed with
    // small fractions.
    return `${base}^{${exposant.chaineLatexSansPar(names, true)}}`
  }

  /** The square of a vector is that of its length. */
  override getCalc4Prosca(vectors: readonly string[]): CCb {
    if (!this.operande.isCalcVect(vectors)) return this
    const { listeProprietaire: list } = this
    const length = new CFonction(list, 'abs', this.operande)
    // The exponent is set to 2 without looking at the present one, which relies on isCalcOK4Vect
    // refusing other exponents for a vector.
    return new CPuissance(list, length, new CConstante(list, 2))
  }

  /** Of a vector only the square means something. */
  override isCalcOK4Vect(vectors: readonly string[]): boolean {
    const { operande, exposant } = this
    if (exposant.isCalcVect(vectors)) return false
    if (!operande.isCalcVect(vectors)) return true
    if (!exposant.estConstant()) return false
    this.listeProprietaire.initialiseNombreIterations()
    const [value] = this.scratch
    try {
      // Here the value decides, so a constant expression such as 1+1 is accepted as a square.
      exposant.resultatComplexe(false, value)
    } catch {
      // An exponent that cannot be computed, such as 1/0, makes the formula unfit instead of
      // passing the failure on.
      return false
    }
    return value.x === 2 && value.y === 0
  }
}

function isExp(node: CCb): boolean {
  return node instanceof CFonction && node.opef === 'exp'
}
