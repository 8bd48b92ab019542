import { Matrix } from 'ml-matrix'
import { uniteDegre } from '../../kernel/base/constants'
import { CalcNatures } from '../../kernel/base/kinds'
import { approxFraction } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { COb } from '../../kernel/model/COb'
import { fields } from '../../kernel/model/record'
import {
  CCb,
  type ComplexValues,
  type Evaluator,
  type MatrixValue,
  type Names,
  type Values,
} from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes, Operators } from './codes'
import { calculationFailure, echec } from './failure'
import { Functions1Var, functionName } from './functionTable'
import { determinant } from './matrixArithmetic'
import { avantSigneLatex, type COperation, mapMatrix } from './operators'
import { beforeDraw, draw, noteDraw } from './randomDraws'
import { cosinus, sinus, tangente } from './trigonometry'

/** The value for a real argument, in a figure's angle unit. */
type RealRule = (x: number, unit: number) => number
type ComplexRule = (z: ComplexNumber, unit: number, out: ComplexNumber) => void

const toRadians = (x: number, unit: number) => (unit === uniteDegre ? (x * Math.PI) / 180 : x)
const fromRadians = (x: number, unit: number) => (unit === uniteDegre ? (x * 180) / Math.PI : x)

function squareRoot(x: number): number {
  if (x < 0) throw calculationFailure
  return Math.sqrt(x)
}

/** Exact up to 32, then Stirling's series. */
function factorial(x: number): number {
  if (x < 0 || !Number.isInteger(x)) throw calculationFailure
  if (x <= 32) {
    let product = 1
    for (let i = 2; i <= x; i++) product *= i
    return product
  }
  const series =
    1 +
    1 / (12 * x) +
    1 / (288 * x ** 2) -
    139 / (51840 * x ** 3) -
    571 / (2488320 * x ** 4) +
    163879 / (209018880 * x ** 5)
  return Math.exp(0.5 * Math.log(2 * Math.PI * x) + x * (Math.log(x) - 1)) * series
}

const c = Functions1Var

/** Rules by real code; complex codes without a rule of their own use them for real arguments. */
const realRules: Partial<Record<number, RealRule>> = {
  [c.Abso]: Math.abs,
  [c.Raci]: squareRoot,
  [c.Raci2]: squareRoot,
  [c.Enti]: Math.floor,
  [c.Sinu]: (x, unit) => sinus(toRadians(x, unit)),
  [c.Cosi]: (x, unit) => cosinus(toRadians(x, unit)),
  [c.Tang]: (x, unit) => tangente(toRadians(x, unit)),
  [c.Logn]: x => (x > 0 ? Math.log(x) : echec()),
  [c.Expo]: Math.exp,
  [c.ATan]: (x, unit) => fromRadians(Math.atan(x), unit),
  [c.ACos]: (x, unit) => fromRadians(Math.acos(x), unit),
  [c.ASin]: (x, unit) => fromRadians(Math.asin(x), unit),
  [c.Cosh]: Math.cosh,
  [c.Sinh]: Math.sinh,
  [c.Tanh]: Math.tanh,
  [c.ArgCh]: x => (x >= 1 ? Math.acosh(x) : echec()),
  [c.ArgSh]: Math.asinh,
  [c.ArgTh]: x => (x > -1 && x < 1 ? Math.atanh(x) : echec()),
  [c.fact]: factorial,
  [c.Transp]: x => x,
  [c.Deter]: x => x,
  [c.Inv]: x => (x === 0 ? echec() : 1 / x),
  [c.Nbcol]: () => 1,
  [c.Nbrow]: () => 1,
}

const complexRules: Partial<Record<number, ComplexRule>> = {
  [c.Abs]: (z, _unit, out) => out.set(z.module(), 0),
  // A real function called with a complex number still has its modulus.
  [c.Abso]: (z, _unit, out) => out.set(z.module(), 0),
  [c.Sin]: (z, unit, out) => z.sinComp(unit, out),
  [c.Cos]: (z, unit, out) => z.cosComp(unit, out),
  [c.Tan]: (z, unit, out) => z.tanComp(unit, out),
  [c.Log]: (z, unit, out) => z.lnComp(unit, out),
  [c.Exp]: (z, unit, out) => z.expComp(unit, out),
  [c.Ch]: (z, unit, out) => z.chComp(unit, out),
  [c.Sh]: (z, unit, out) => z.shComp(unit, out),
  [c.Th]: (z, unit, out) => z.thComp(unit, out),
  [c.Conj]: (z, _unit, out) => out.set(z.x, -z.y),
  [c.Arg]: (z, unit, out) => out.set(z.x === 0 && z.y === 0 ? echec() : z.argument(unit), 0),
  [c.Re]: (z, _unit, out) => out.set(z.x, 0),
  [c.Im]: (z, _unit, out) => out.set(z.y, 0),
}

/**
 * Real codes of the complex codes that mean the same for real arguments. The complex rules would
 * leave a tiny imaginary part there, and what takes real numbers alone would then have no value.
 */
const realTwin: Partial<Record<number, number>> = {
  [c.Sin]: c.Sinu,
  [c.Cos]: c.Cosi,
  [c.Tan]: c.Tang,
  [c.Exp]: c.Expo,
  [c.Ch]: c.Cosh,
  [c.Sh]: c.Sinh,
  [c.Th]: c.Tanh,
  [c.Rac]: c.Raci,
  [c.Rac2]: c.Raci2,
  [c.EntiC]: c.Enti,
  [c.ACosC]: c.ACos,
  [c.ASinC]: c.ASin,
  [c.ATanC]: c.ATan,
  [c.ArgChC]: c.ArgCh,
  [c.ArgShC]: c.ArgSh,
  [c.ArgThC]: c.ArgTh,
  [c.factC]: c.fact,
}

/** LaTeX before the argument in parentheses, where it is not the name; some are texts. */
const latexNames: Partial<Record<number, string | ((list: CListeObjets) => string | undefined)>> = {
  [c.Sinu]: '\\sin',
  [c.Sin]: '\\sin',
  [c.Cosi]: '\\cos',
  [c.Cos]: '\\cos',
  [c.Tang]: '\\tan',
  [c.Tan]: '\\tan',
  [c.Arg]: '\\arg',
  ...Object.fromEntries(
    (
      [
        ['lnlat', c.Logn, c.Log],
        ['arctanlat', c.ATan, c.ATanC],
        ['arccoslat', c.ACos, c.ACosC],
        ['arcsinlat', c.ASin, c.ASinC],
        ['chlat', c.Cosh, c.Ch],
        ['shlat', c.Sinh, c.Sh],
        ['thlat', c.Tanh, c.Th],
      ] as const
    ).flatMap(([key, ...codes]) =>
      codes.map(code => [code, ({ texts }: CListeObjets) => texts[key]]),
    ),
  ),
}

/** A figure is a stranger's: one byte of it must not name what is no function. */
const knownCode = (code: number) => code <= c.Core || (code >= c.Abs && code <= c.CoreC)

/** Functions that a processor knows itself. Work is measured by the others, see `spendWork`. */
const quick: ReadonlySet<number> = new Set([c.Abso, c.Enti, c.Raci, c.Raci2])

/** The call of a built-in function of one argument. */
export class CFonction extends CCb {
  static override readonly className: string = 'CFonction'
  static override readonly record = fields<CFonction>(f => [
    f.custom({
      name: 'opef',
      read(node, stream) {
        const code = stream.readByte()
        // The first version of this record numbered the complex functions from 19.
        node.opef = node.nVersion < 2 && code >= 19 ? code + 45 : code
        if (!knownCode(node.opef)) throw new Error(`no function ${node.opef}`)
      },
      write: (node, stream) => stream.writeByte(node.opef),
    }),
    f.framed('operande'),
    f.custom({
      name: 'valeurDejaPrise',
      read(node, stream) {
        if (node.opef !== c.Rand) return
        node.valeurDejaPrise = stream.readDouble()
        // Stored while nothing had been drawn
        node.dejaPositionne = node.valeurDejaPrise !== 0
      },
      write(node, stream) {
        if (node.opef === c.Rand) stream.writeDouble(node.valeurDejaPrise)
      },
      copy(from, to) {
        to.valeurDejaPrise = from.valeurDejaPrise
        to.dejaPositionne = from.dejaPositionne
      },
    }),
  ])

  opef: number
  operande: CCb
  /** The last random number, kept until new ones are asked for. */
  valeurDejaPrise = 0
  dejaPositionne = false

  constructor(list: CListeObjets, opef = 0, operande?: CCb) {
    super(list)
    this.opef = opef
    this.operande = operande as CCb
  }

  override numeroVersion(): number {
    return 2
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

  override avecOperandes([operande]: readonly CCb[]): CCb {
    return new CFonction(this.listeProprietaire, this.opef, operande)
  }

  protected override travailPropre(): number {
    return quick.has(this.opef) ? 0.25 : 1
  }

  private estRand(): boolean {
    return this.opef === c.Rand || this.opef === c.Rnd
  }

  private tire(anew: boolean): number {
    if (anew || !this.dejaPositionne) {
      const { valeurDejaPrise, dejaPositionne } = this
      beforeDraw(this, () => Object.assign(this, { valeurDejaPrise, dejaPositionne }))
      this.valeurDejaPrise = draw()
      this.dejaPositionne = true
    }
    noteDraw(this, this.valeurDejaPrise)
    return this.valeurDejaPrise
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
      case c.Left:
      case c.LeftC:
        return this.operande.membreGauche()
      case c.Right:
      case c.RightC:
        return this.operande.membreDroit()
      default:
        return this.operande.getCore()
    }
  }

  private get enveloppe(): boolean {
    return [c.Left, c.Right, c.Core, c.LeftC, c.RightC, c.CoreC].includes(this.opef as 20)
  }

  protected override compile(): Evaluator {
    const { listeProprietaire: list, opef } = this
    if (this.enveloppe)
      return (draw, values) => (this.remplacant() ?? echec()).resultatFonction(draw, values)
    if (this.estRand()) return draw => this.tire(draw)
    const a = this.operande.evaluateur
    const rule = realRules[opef]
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
    const real = realRules[realTwin[this.opef] ?? this.opef]
    if (z.y === 0 && real !== undefined) out.set(real(z.x, uniteAngle), 0)
    else (complexRules[this.opef] ?? echec)(z, uniteAngle, out)
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const { opef } = this
    if (this.enveloppe) return echec()
    const value = this.operande.resultatMatFonction(random, values)
    if (opef === c.Frac) return fractions(value)
    const rule = this.estRand() ? () => this.tire(random) : (realRules[opef] ?? echec())
    const { uniteAngle } = this.listeProprietaire
    if (typeof value === 'number') return rule(value, uniteAngle)
    switch (opef) {
      case c.Transp:
        return value.transpose()
      case c.Deter:
        return determinant(value)
      case c.Nbrow:
        return value.rows
      case c.Nbcol:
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
    if (!this.enveloppe || this.opef === c.Core || this.opef === c.CoreC) return this
    const member = this.remplacant()
    return member ? of(member) : null
  }

  override membreGauche(): CCb | null {
    return this.membre(formula => formula.membreGauche())
  }

  override membreDroit(): CCb | null {
    return this.membre(formula => formula.membreDroit())
  }

  override dependDePourBoucle(element: COb): boolean {
    // A loop over a variable draws new numbers at each of its steps.
    const drawn = this.opef === c.Rand && isVariable(element)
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
    return `${functionName(Functions1Var, this.opef, this.listeProprietaire)}(${this.operande.chaineCalculSansPar(names)})`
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
    const { operande, opef, listeProprietaire: list } = this
    if (!bare && (opef === c.Core || opef === c.CoreC)) {
      const core = operande.getCore()
      if (isNamed(core, names)) return core.chaineLatex(names, small)
    }
    const x = operande.chaineLatexSansPar(names, small)
    switch (opef) {
      case c.Abso:
      case c.Abs:
        return `\\left| {${x}} \\right|`
      case c.Raci:
      case c.Raci2:
      case c.Rac:
      case c.Rac2:
        return `\\sqrt{${x}}`
      case c.Expo:
      case c.Exp:
        return `e^{${x}}`
      case c.fact:
      case c.factC:
        return `${avantSigneLatex(operande, x)}!`
      case c.Conj: {
        const operator =
          operande.nature() === NodeCodes.natOperation ? (operande as COperation).ope : null
        if (operator === Operators.Divi) return `\\,\\overline {\\left(${x}\\right)}`
        return bare || operator === null || operator === Operators.Mult
          ? `\\,\\overline {${x}}`
          : `\\,\\left(\\overline {${x}}\\right)`
      }
      case c.Left:
      case c.LeftC:
      case c.Right:
      case c.RightC: {
        const member = this.remplacant() ?? operande
        return bare ? member.chaineLatexSansPar(names, small) : member.chaineLatex(names, small)
      }
      default: {
        const name = latexNames[opef] ?? functionName(Functions1Var, opef, list)
        return `${typeof name === 'string' ? name : name(list)}\\left(${x}\\right)`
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
