import { Matrix } from 'ml-matrix'
import { uniteDegre } from '../../kernel/base/constants'
import { CalcNatures } from '../../kernel/base/kinds'
import { approxFraction, asWhole, isNearZero13, isRoundingOfZero } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { COb } from '../../kernel/model/COb'
import { fields } from '../../kernel/model/record'
import { presentRecomputation } from '../../kernel/model/work'
import { CAppelPredefini } from './CAppelPredefini'
import type { CCb, ComplexValues, Evaluator, MatrixValue, Names, Values } from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes, Operators } from './codes'
import { calculationFailure, echec } from './failure'
import {
  type ComplexFunction1,
  type Function1,
  functions1,
  type RealFunction1,
} from './functionTable'
import { determinant } from './matrixArithmetic'
import { avantSigneLatex, type COperation, mapMatrix } from './operators'
import { firstCall } from './randomCalls'
import { draw, noteUnwritten, valueInCall, valueInTerm } from './randomDraws'
import { cosinus, sinus, tangente } from './trigonometry'

/** The value for a real argument, in a figure's angle unit. */
type RealRule = (x: number, unit: number) => number
type ComplexRule = (z: ComplexNumber, unit: number, out: ComplexNumber) => void

const toRadians = (x: number, unit: number) => (unit === uniteDegre ? (x * Math.PI) / 180 : x)
const fromRadians = (x: number, unit: number) => (unit === uniteDegre ? (x * 180) / Math.PI : x)

function squareRoot(x: number): number {
  if (x < 0) return isRoundingOfZero(x) ? 0 : echec()
  return Math.sqrt(x)
}

/** A cosine or a sine; what rounding alone has taken past 1 is 1. */
const atMostOne = (x: number) =>
  Math.abs(x) > 1 && isNearZero13(Math.abs(x) - 1) ? Math.sign(x) : x

/**
 * What misses the next whole number by rounding alone is that number: (2.55-2)*60 is 33. The seconds of
 * an angle miss it by up to 6e-11, and more where whole degrees and minutes have left less than 0.
 */
function wholePart(x: number): number {
  const next = Math.ceil(x)
  const rounding = (next === 0 ? 1e-8 : 6e-11) + Math.abs(x) * 2 ** -51
  return next - x < Math.min(rounding, 1e-6) ? next + 0 : Math.floor(x)
}

/** From 0! to the largest one that is a number, each as near as a number can be. */
const factorials = [1]
for (let n = 1n, product = 1n; n <= 170n; n++) {
  product *= n
  factorials.push(Number(product))
}

function factorial(given: number): number {
  const x = asWhole(given)
  if (x < 0 || !Number.isInteger(x)) throw calculationFailure
  return factorials[x] ?? Number.POSITIVE_INFINITY
}

/** They stand for a part of their argument. */
type Enveloppe = 'left' | 'right' | 'core'

const realRules: Readonly<Record<Exclude<RealFunction1, Enveloppe | 'rand' | 'frac'>, RealRule>> = {
  abs: Math.abs,
  sqrt: squareRoot,
  rac: squareRoot,
  intgr: wholePart,
  sin: (x, unit) => sinus(toRadians(x, unit)),
  cos: (x, unit) => cosinus(toRadians(x, unit)),
  tan: (x, unit) => tangente(toRadians(x, unit)),
  ln: x => (x > 0 ? Math.log(x) : echec()),
  exp: Math.exp,
  arctan: (x, unit) => fromRadians(Math.atan(x), unit),
  arccos: (x, unit) => fromRadians(Math.acos(atMostOne(x)), unit),
  arcsin: (x, unit) => fromRadians(Math.asin(atMostOne(x)), unit),
  ch: Math.cosh,
  sh: Math.sinh,
  th: Math.tanh,
  argch: x => (x >= 1 ? Math.acosh(x) : isNearZero13(x - 1) ? 0 : echec()),
  argsh: Math.asinh,
  argth: x => (x > -1 && x < 1 ? Math.atanh(x) : echec()),
  fact: factorial,
  transp: x => x,
  deter: x => x,
  inv: x => (x === 0 ? echec() : 1 / x),
  nbcol: () => 1,
  nbrow: () => 1,
}

const isZero = ({ x, y }: ComplexNumber) => x === 0 && y === 0

/** Complex formulas give these numbers without imaginary part alone. */
type RealOnly =
  | ('sqrt' | 'rac' | 'intgr' | 'fact' | 'arccos' | 'arcsin' | 'arctan')
  | ('argch' | 'argsh' | 'argth')

const complexRules: Readonly<
  Record<Exclude<ComplexFunction1, Enveloppe | 'rand' | RealOnly>, ComplexRule>
> = {
  abs: (z, _unit, out) => out.set(z.module(), 0),
  sin: (z, unit, out) => z.sinComp(unit, out),
  cos: (z, unit, out) => z.cosComp(unit, out),
  tan: (z, unit, out) => z.tanComp(unit, out),
  ln: (z, unit, out) => (isZero(z) ? echec() : z.lnComp(unit, out)),
  exp: (z, unit, out) => z.expComp(unit, out),
  ch: (z, unit, out) => z.chComp(unit, out),
  sh: (z, unit, out) => z.shComp(unit, out),
  th: (z, unit, out) => z.thComp(unit, out),
  conj: (z, _unit, out) => out.set(z.x, -z.y),
  arg: (z, unit, out) => out.set(isZero(z) ? echec() : z.argument(unit), 0),
  re: (z, _unit, out) => out.set(z.x, 0),
  im: (z, _unit, out) => out.set(z.y, 0),
}

const realRule = (name: Function1): RealRule | undefined =>
  (realRules as Partial<Record<Function1, RealRule>>)[name]
const complexRule = (name: Function1): ComplexRule | undefined =>
  (complexRules as Partial<Record<Function1, ComplexRule>>)[name]

/** Functions that LaTeX writes otherwise than as a name and the argument in parentheses. */
type Symbolic = 'abs' | 'sqrt' | 'rac' | 'exp' | 'fact' | 'conj' | 'left' | 'right'

/** What stands before the parentheses: a command, a text of the language, or the function's name. */
const latexNames: Readonly<Record<Exclude<Function1, Symbolic>, 'command' | 'text' | 'name'>> = {
  sin: 'command',
  cos: 'command',
  tan: 'command',
  arg: 'command',
  ln: 'text',
  arctan: 'text',
  arccos: 'text',
  arcsin: 'text',
  ch: 'text',
  sh: 'text',
  th: 'text',
  argch: 'name',
  argsh: 'name',
  argth: 'name',
  intgr: 'name',
  rand: 'name',
  core: 'name',
  re: 'name',
  im: 'name',
  frac: 'name',
  transp: 'name',
  deter: 'name',
  inv: 'name',
  nbcol: 'name',
  nbrow: 'name',
}

/** Functions that a processor knows itself. Work is measured by the others, see `spendWork`. */
const quick: ReadonlySet<Function1> = new Set(['abs', 'intgr', 'sqrt', 'rac'])

/** The call of a built-in function of one argument. */
export class CFonction extends CAppelPredefini<Function1> {
  static override readonly className: string = 'CFonction'
  static override readonly leastVersion = 2
  static override readonly record = fields<CFonction>(f => [
    f.framed('operande'),
    f.custom({
      name: 'valeurDejaPrise',
      read(node, stream) {
        if (node.opef !== 'rand' || node.complexe) return
        node.valeurDejaPrise = stream.readDouble()
        // Stored while nothing had been drawn
        node.dejaPositionne = node.valeurDejaPrise !== 0
        node.isStored = node.dejaPositionne
      },
      write(node, stream) {
        if (node.opef === 'rand' && !node.complexe) stream.writeDouble(node.storedNumber())
      },
      copy(from, to) {
        to.valeurDejaPrise = from.commonNumber()
        to.dejaPositionne = from.dejaPositionne
      },
    }),
  ])

  operande: CCb
  /** The last random number, kept until new ones are asked for; calls of a function make theirs of it. */
  valeurDejaPrise = 0
  dejaPositionne = false
  /** It comes from a file, which has what the first call makes of it. */
  private isStored = false

  constructor(list: CListeObjets, opef: Function1 = 'abs', operande?: CCb, complexe = false) {
    super(list, opef, complexe)
    this.operande = operande as CCb
  }

  protected override get functions() {
    return functions1
  }

  /** The first version of these records numbered the complex functions from 19. */
  protected override codeActuel(code: number): number {
    return this.nVersion < 2 && code >= 19 ? code + 45 : code
  }

  override nature(): number {
    return NodeCodes.natFonction
  }

  nombreVariables(): number {
    return 1
  }

  override operandes(): readonly CCb[] {
    return [this.operande]
  }

  override randomNumbers(): readonly CCb[] {
    return this.estRand() ? [this] : super.randomNumbers()
  }

  override avecOperandes([operande]: readonly CCb[]): CCb {
    return new CFonction(this.listeProprietaire, this.opef, operande, this.complexe)
  }

  protected override travailPropre(): number {
    return quick.has(this.opef) ? 0.25 : 1
  }

  private estRand(): boolean {
    return this.opef === 'rand'
  }

  /** The recomputation for which the number was drawn: a function gives it to all that call it there. */
  private recalcul = 0

  override tireAuSort(): void {
    super.tireAuSort()
    const recalcul = presentRecomputation()
    if (!this.estRand() || (recalcul !== 0 && recalcul === this.recalcul)) return
    this.recalcul = recalcul
    this.valeurDejaPrise = draw(!this.complexe)
    this.dejaPositionne = true
    this.isStored = false
  }

  private commonNumber(): number {
    if (this.isStored) this.valeurDejaPrise = valueInCall(this.valeurDejaPrise, firstCall(this))
    this.isStored = false
    return this.valeurDejaPrise
  }

  private storedNumber(): number {
    return this.dejaPositionne ? valueInCall(this.commonNumber(), firstCall(this)) : 0
  }

  private tire(anew: boolean): number {
    if (anew || !this.dejaPositionne) this.tireAuSort()
    const common = this.commonNumber()
    if (this.complexe) noteUnwritten(this, common)
    return valueInTerm(valueInCall(common))
  }

  /**
   * What `left`, `right` and `core` stand for: null when the argument has no such member. It can
   * depend on present values, so it is looked up at each use.
   */
  remplacant(): CCb | null | undefined {
    if (!this.enveloppe) return undefined
    // Formulas whose members are those of others can be as long as they like.
    this.compteNoeuds(1)
    switch (this.opef) {
      case 'left':
        return this.operande.membreGauche()
      case 'right':
        return this.operande.membreDroit()
      default:
        return this.operande.getCore()
    }
  }

  private get enveloppe(): boolean {
    return this.opef === 'left' || this.opef === 'right' || this.opef === 'core'
  }

  protected override compile(): Evaluator {
    const { listeProprietaire: list } = this
    if (this.enveloppe)
      return (draw, values) => (this.remplacant() ?? echec()).resultatFonction(draw, values)
    if (this.estRand()) return draw => this.tire(draw)
    const a = this.operande.evaluateur
    const rule = this.complexe ? undefined : realRule(this.opef)
    if (rule === undefined) return () => echec()
    return (draw, values) => rule(a(draw, values), list.uniteAngle)
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    if (this.enveloppe) {
      ;(this.remplacant() ?? echec()).resultatFonctionComplexe(random, values, out)
      return
    }
    if (this.estRand()) {
      out.set(this.tire(random), 0)
      return
    }
    const [z] = this.scratch
    const { uniteAngle } = this.listeProprietaire
    this.operande.resultatFonctionComplexe(random, values, z)
    this.rules ??= this.findRules()
    const [real, complex] = this.rules
    if (z.y === 0 && real !== undefined) out.set(real(z.x, uniteAngle), 0)
    else complex(z, uniteAngle, out)
  }

  private rules: ReturnType<CFonction['findRules']> | null = null

  /**
   * The rules for real and for other numbers. For real ones the second would leave a tiny imaginary
   * part, and what takes real numbers alone would have no value. Real functions know no others, but
   * for the modulus; the complex logarithm knows negative ones.
   */
  private findRules(): readonly [RealRule | undefined, ComplexRule] {
    const { opef, complexe } = this
    const complex = (complexe || opef === 'abs') && complexRule(opef)
    return [complexe && opef === 'ln' ? undefined : realRule(opef), complex || echec]
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const { opef } = this
    if (this.enveloppe) return echec()
    const value = this.operande.resultatMatFonction(random, values)
    if (opef === 'frac') return fractions(value)
    const rule = this.estRand() ? () => this.tire(random) : (realRule(opef) ?? echec())
    const { uniteAngle } = this.listeProprietaire
    if (typeof value === 'number') return rule(value, uniteAngle)
    switch (opef) {
      case 'transp':
        return value.transpose()
      case 'deter':
        return determinant(value)
      case 'nbrow':
        return value.rows
      case 'nbcol':
        return value.columns
      default:
        return mapMatrix(value, element => rule(element, uniteAngle))
    }
  }

  /** The called function itself: only what the figure defines is replaced by its formula. */
  override getCore(): CCb {
    return this
  }

  /** `left` and `right` stand for formulas that have members in their turn. */
  private membre(of: (formula: CCb) => CCb | null): CCb | null {
    if (!this.enveloppe || this.opef === 'core') return this
    const member = this.remplacant()
    return member ? of(member) : null
  }

  override membreGauche(): CCb | null {
    return this.membre(formula => formula.membreGauche())
  }

  override membreDroit(): CCb | null {
    return this.membre(formula => formula.membreDroit())
  }

  override besoinsVariables(): boolean {
    return this.enveloppe || super.besoinsVariables()
  }

  override dependDePourBoucle(element: COb): boolean {
    // A loop over a variable draws new numbers at each of its steps.
    const drawn = this.opef === 'rand' && isVariable(element)
    return drawn || super.dependDePourBoucle(element)
  }

  override dependDeVariable(index: number): boolean {
    return this.enveloppe
      ? (this.remplacant()?.dependDeVariable(index) ?? false)
      : super.dependDeVariable(index)
  }

  override estConstant(): boolean {
    return !this.estRand() && super.estConstant()
  }

  override chaineCalcul(names: Names = null): string {
    return `${this.nomFonction}(${this.operande.chaineCalculSansPar(names)})`
  }

  override chaineLatexSansPar(names: Names = null, small = false): string {
    return this.latex(names, small, true)
  }

  override chaineLatex(names: Names = null, small = false): string {
    return this.latex(names, small, false)
  }

  override prendFacteurSuivant(): boolean {
    return this.enveloppe && (this.remplacant()?.prendFacteurSuivant() ?? false)
  }

  private latex(names: Names, small: boolean, bare: boolean): string {
    const { operande, opef } = this
    const { texts } = this.listeProprietaire
    if (!bare && opef === 'core') {
      const core = operande.getCore()
      if (isNamed(core, names)) return core.chaineLatex(names, small)
    }
    const x = operande.chaineLatexSansPar(names, small)
    switch (opef) {
      case 'abs':
        return `\\left| {${x}} \\right|`
      case 'sqrt':
      case 'rac':
        return `\\sqrt{${x}}`
      case 'exp':
        return `e^{${x}}`
      case 'fact':
        return `${avantSigneLatex(operande, x)}!`
      case 'conj': {
        const operator =
          operande.nature() === NodeCodes.natOperation ? (operande as COperation).ope : null
        if (operator === Operators.Divi) return `\\,\\overline {\\left(${x}\\right)}`
        return bare || operator === null || operator === Operators.Mult
          ? `\\,\\overline {${x}}`
          : `\\,\\left(\\overline {${x}}\\right)`
      }
      case 'left':
      case 'right': {
        const member = this.remplacant() ?? operande
        return bare ? member.chaineLatexSansPar(names, small) : member.chaineLatex(names, small)
      }
      default: {
        const text = texts[`${opef}lat` as keyof typeof texts]
        const names = { command: `\\${opef}`, text, name: this.nomFonction }
        return `${names[latexNames[opef]]}\\left(${x}\\right)`
      }
    }
  }
}

/** Whether a formula can be printed: that of a function may have other variables than its caller. */
const isNamed = (formula: CCb, names: Names) =>
  ![0, 1, 2, 3, 4, 5].some(k => names?.[k] === undefined && formula.dependDeVariable(k))

const isVariable = (element: COb & { getNatureCalcul?: () => unknown }) =>
  element.getNatureCalcul?.() === CalcNatures.NVariable

/** Numerators and denominators of a number, or of the elements of a row or a column. */
function fractions(value: MatrixValue): Matrix {
  if (typeof value === 'number') return new Matrix([approxFraction(value)])
  if (value.rows > 1 && value.columns > 1) echec()
  const pairs = new Matrix(value.to1DArray().map(approxFraction))
  return value.rows === 1 ? pairs.transpose() : pairs
}
