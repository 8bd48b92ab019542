/*
 * Evaluates and prints the two-operand nodes of a formula tree. One operator code selects the work
 * for three kinds of value: reals through compiled closures, complex numbers through complexRule
 * and matrices through matrixRule, with realRules as the table they share. For each kind the left
 * operand is worked out before the right one. Printing goes by priority: a node asks its operands
 * for their text with or without parentheses and closes what a leading sign would spoil. The
 * vector checks also go down the tree and depend on the side where the vector stands.
 */
import { Matrix } from 'ml-matrix'
import { CalcNatures, NatureMask } from '../../kernel/base/kinds'
import { complexDivide } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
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
import { chaineOperateur, chaineOperateurLatex, estTest, NodeCodes, Operators } from './codes'
import { calculationFailure, echec } from './failure'
import { countTerms, multiply } from './matrixArithmetic'

/**
 * The codes double as indexes into realRules, so the order of that table and the codes must change
 * together.
 */
const { Plus, Moin, Mult, Divi, Egalite, Diff, And, Or } = Operators

type Binary = (a: number, b: number) => number

/** Only the exact value 1 counts as true; both operands are always evaluated. */
const realRules: readonly Binary[] = [
  (a, b) => a + b,
  (a, b) => a - b,
  (a, b) => a * b,
  (a, b) => (b === 0 ? echec() : a / b),
  (a, b) => (a < b ? 1 : 0),
  (a, b) => (a > b ? 1 : 0),
  (a, b) => (a <= b ? 1 : 0),
  (a, b) => (a >= b ? 1 : 0),
  (a, b) => (a === b ? 1 : 0),
  (a, b) => (a === b ? 0 : 1),
  (a, b) => (a === 1 && b === 1 ? 1 : 0),
  (a, b) => (a === 1 || b === 1 ? 1 : 0),
]

/**
 * Arithmetic and equality work on both parts of the numbers; the other operators fall back on
 * realRules with the real parts alone.
 */
function complexRule(ope: number, a: ComplexNumber, b: ComplexNumber, out: ComplexNumber): void {
  const real = a.y === 0 && b.y === 0
  switch (ope) {
    case Plus:
      return a.sommeComp(b, out)
    case Moin:
      return a.differenceComp(b, out)
    case Mult:
      return a.produitComp(b, out)
    case Divi:
      if (b.x === 0 && b.y === 0) echec()
      return complexDivide(a, b, out)
    case Egalite:
      return out.set(a.x === b.x && a.y === b.y ? 1 : 0, 0)
    case Diff:
      return out.set(a.x === b.x && a.y === b.y ? 0 : 1, 0)
    case And:
    case Or:
      // With an imaginary part on either side the result is 0: 1 or i gives 0, although 1 alone
      // counts as true.
      return out.set(real ? realRules[ope](a.x, b.x) : 0, 0)
    default:
      // Complex numbers have no order, so i < 2 fails instead of giving 0.
      if (!real) echec()
      return out.set(realRules[ope](a.x, b.x), 0)
  }
}

/** A product or the like that came out as one number is that number. */
export function unwrap(matrix: Matrix): MatrixValue {
  return matrix.rows === 1 && matrix.columns === 1 ? matrix.get(0, 0) : matrix
}

/**
 * The result is a new matrix, so the operand stays unchanged.
 */
export function mapMatrix(matrix: Matrix, rule: (value: number) => number): Matrix {
  countTerms(matrix)
  const result = Matrix.zeros(matrix.rows, matrix.columns)
  for (let i = 0; i < matrix.rows; i++)
    for (let j = 0; j < matrix.columns; j++) result.set(i, j, rule(matrix.get(i, j)))
  return result
}

/** Two matrices of one size, element by element. */
export function zipMatrices(a: Matrix, b: Matrix, rule: Binary): Matrix {
  // A smaller matrix is not stretched: a 2×3 and a 3×2 fail before any element is read.
  if (a.rows !== b.rows || a.columns !== b.columns) echec()
  countTerms(a)
  const result = Matrix.zeros(a.rows, a.columns)
  for (let i = 0; i < a.rows; i++)
    for (let j = 0; j < a.columns; j++) result.set(i, j, rule(a.get(i, j), b.get(i, j)))
  return result
}

function sameElements(a: Matrix, b: Matrix): boolean {
  // Diff yields 1 for a pair that differs and 0 otherwise, so nothing can cancel in the sum: [1,
  // 2] and [1, 3] give 0 + 1 = 1. Matrices of different sizes fail in zipMatrices rather than
  // count as unequal.
  return zipMatrices(a, b, realRules[Diff]).sum() === 0
}

/**
 * A number beside a matrix is combined with its elements, the sides kept in order: 6 divided by
 * [2, 3] gives [3, 2]. Comparisons do the same and give a matrix of 0 and 1, while equality
 * between two matrices gives one number.
 */
export function matrixRule(ope: number, a: MatrixValue, b: MatrixValue): MatrixValue {
  const rule = realRules[ope]
  if (typeof a === 'number')
    return typeof b === 'number' ? rule(a, b) : mapMatrix(b, element => rule(a, element))
  if (typeof b === 'number') return mapMatrix(a, element => rule(element, b))
  // Between two matrices Mult is the matrix product, but Divi works element by element. An
  // operator without a case here, such as an order comparison, fails.
  switch (ope) {
    case Mult:
      return unwrap(multiply(a, b))
    case Plus:
    case Moin:
    case Divi:
      return unwrap(zipMatrices(a, b, rule))
    case Egalite:
      return sameElements(a, b) ? 1 : 0
    case Diff:
      return sameElements(a, b) ? 0 : 1
    default:
      return echec()
  }
}

/** Measures whose names begin with a point's: written next to a letter they would read as one. */
const measureNames = NatureMask.or(CalcNatures.NMesureLongueur, CalcNatures.NMesureAngleNonOriente)

const isOperation = (node: CCb): node is COperation => node.nature() === NodeCodes.natOperation
const isMinus = (node: CCb) => node.nature() === NodeCodes.natMoinsUnaire
const isTest = (node: CCb) => isOperation(node) && estTest(node.ope)
const isArithmetic = (node: CCb) => isOperation(node) && !estTest(node.ope)
const isProduct = (node: CCb) => isOperation(node) && (node.ope === Mult || node.ope === Divi)
const isLogical = (node: CCb) => isOperation(node) && (node.ope === And || node.ope === Or)

/** What follows an operator: a sign cannot, and negative constants have no parentheses of their own. */
export const apresOperateur = (text: string): string => (text.startsWith('-') ? `(${text})` : text)
export const apresOperateurLatex = (text: string): string =>
  text.startsWith('-') ? `\\left(${text}\\right)` : text

/**
 * Natures serve as bits here, so that avantSigneLatex can test a node against several of them with
 * one mask.
 */
const {
  natPuissance,
  natOperation,
  natMoinsUnaire,
  natFonction,
  natFonction2Var,
  natFonction3Var,
  natIntegraleDansFormule,
  natSommeDansFormule,
  natProduitDansFormule,
} = NodeCodes

/** Of what these print, an exponent or a factorial sign would seem to belong to the end alone. */
const closedBeforeSign =
  natPuissance |
  natOperation |
  natMoinsUnaire |
  natFonction |
  natFonction2Var |
  natFonction3Var |
  natIntegraleDansFormule |
  natSommeDansFormule |
  natProduitDansFormule

/** The LaTeX of a node, as an exponent or a factorial sign can follow it. */
export const avantSigneLatex = (node: CCb, latex: string): string =>
  node.nature() & closedBeforeSign ? `\\left(${latex}\\right)` : apresOperateurLatex(latex)

/** The operators of two operands. */
export class COperation extends CCb {
  static override readonly className: string = 'COperation'
  static override readonly record = fields<COperation>(f => [
    f.byte('ope'),
    f.framed('operande1'),
    f.framed('operande2'),
  ])

  ope: number
  operande1: CCb
  operande2: CCb

  /**
   * Without operands the node is incomplete: the casts hide undefined from the type, and both
   * fields must be set before it is evaluated or printed.
   */
  constructor(list: CListeObjets, ope = 0, operande1?: CCb, operande2?: CCb) {
    super(list)
    this.ope = ope
    this.operande1 = operande1 as CCb
    this.operande2 = operande2 as CCb
  }

  override nature(): number {
    return NodeCodes.natOperation
  }

  /**
   * Or is the last code with an entry in realRules; a higher one would find no rule when the node
   * is evaluated.
   */
  override filled(): void {
    if (this.ope > Or) throw new Error(`no operator ${this.ope}`)
  }

  override operandes(): readonly CCb[] {
    return [this.operande1, this.operande2]
  }

  override avecOperandes([a, b]: readonly CCb[]): CCb {
    return new COperation(this.listeProprietaire, this.ope, a, b)
  }

  /**
   * The operands' evaluators and the operator are looked up once, here, so the returned closure
   * does not follow a later change of these fields.
   */
  protected override compile(): Evaluator {
    const a = this.operande1.evaluateur
    const b = this.operande2.evaluateur
    switch (this.ope) {
      case Plus:
        return (draw, values) => a(draw, values) + b(draw, values)
      case Moin:
        return (draw, values) => a(draw, values) - b(draw, values)
      case Mult:
        return (draw, values) => a(draw, values) * b(draw, values)
      case Divi:
        return (draw, values) => {
          const dividend = a(draw, values)
          const divisor = b(draw, values)
          if (divisor === 0) throw calculationFailure
          return dividend / divisor
        }
      default: {
        const rule = realRules[this.ope]
        return (draw, values) => rule(a(draw, values), b(draw, values))
      }
    }
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    // The left value has to survive the evaluation of the right operand, so these two numbers must
    // not be shared with the nodes below.
    const [a, b] = this.scratch
    this.operande1.resultatFonctionComplexe(random, values, a)
    this.operande2.resultatFonctionComplexe(random, values, b)
    complexRule(this.ope, a, b, out)
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const a = this.operande1.resultatMatFonction(random, values)
    return matrixRule(this.ope, a, this.operande2.resultatMatFonction(random, values))
  }

  override membreGauche(): CCb {
    return this.operande1
  }

  override membreDroit(): CCb {
    return this.operande2
  }

  // Printing: an operand keeps its parentheses unless the priorities make them needless

  private textOperands(names: Names): [string, string] {
    const { operande1: a, operande2: b } = this
    const text = (node: CCb, bare: boolean) =>
      bare ? node.chaineCalculSansPar(names) : node.chaineCalcul(names)
    switch (this.ope) {
      case Plus:
      case Moin: {
        // After a plus, a+(b-c) can lose its parentheses. After a minus only a product can:
        // 5-(3-1) is 3, but 5-3-1 is 1.
        const bare = this.ope === Plus ? isArithmetic(b) : isProduct(b)
        return [text(a, isArithmetic(a) || isMinus(a)), apresOperateur(text(b, bare))]
      }
      case Mult:
      case Divi:
        // An operation on the right keeps its parentheses, since 8/(4/2) is 4 and 8/4/2 is 1.
        return [text(a, isProduct(a)), apresOperateur(text(b, false))]
      case And: {
        // Or binds less tightly than And, so it is the one operation that needs parentheses here.
        const bare = (node: CCb) => isOperation(node) && node.ope !== Or
        return [text(a, bare(a)), text(b, bare(b))]
      }
      case Or:
        return [text(a, true), text(b, true)]
      default:
        return [text(a, !isTest(a)), text(b, !isTest(b))]
    }
  }

  override chaineCalculSansPar(names: Names = null): string {
    const [left, right] = this.textOperands(names)
    const text = left + chaineOperateur(this.ope) + right
    if (text === '0+0*i') return '0'
    // A subtraction from zero reads as a sign: 0-x prints as -x.
    return text.startsWith('0-') ? text.slice(1) : text
  }

  override chaineCalcul(names: Names = null): string {
    return `(${this.chaineCalculSansPar(names)})`
  }

  override chaineLatex(names: Names = null, small = false): string {
    return `\\left(${this.chaineLatexSansPar(names, small)}\\right)`
  }

  override chaineLatexSansPar(names: Names = null, small = false): string {
    const text = this.latex(names, small)
    return text.startsWith('0-') ? text.slice(1) : text
  }

  private latex(names: Names, small: boolean): string {
    const { ope, operande1: a, operande2: b } = this
    const bare = (node: CCb) => node.chaineLatexSansPar(names, small)
    const full = (node: CCb) => node.chaineLatex(names, small)
    const latex = (node: CCb, isBare: boolean) => (isBare ? bare(node) : full(node))
    switch (ope) {
      case Plus: {
        const left = latex(a, !isTest(a))
        const right = latex(b, !isTest(b))
        // A right side that brings its own minus replaces the plus: a and -b print as a-b.
        return right.startsWith('-') ? left + right : `${left}+${right}`
      }
      case Moin:
        return `${latex(a, isArithmetic(a) || isMinus(a))}-${apresOperateurLatex(latex(b, isProduct(b)))}`
      case Mult: {
        const first = latex(a, isProduct(a))
        // Left as it is, such a factor would take in what is written after it.
        const left = a.prendFacteurSuivant() ? `\\left(${first}\\right)` : first
        const right = latex(b, isProduct(b))
        return needsTimes(a, b, left, right)
          ? `${left}\\times ${apresOperateurLatex(right)}`
          : left + right
      }
      case Divi: {
        const fraction = small ? '\\frac{' : '\\dfrac{'
        // A fraction times a factor, over a divisor, is split into two fractions: ((1/2)*3)/4
        // prints as 1/2 × 3/4, and both are 0.375.
        if (isOperation(a) && a.ope === Mult) {
          const { operande1: quotient, operande2: factor } = a
          if (isOperation(quotient) && quotient.ope === Divi)
            return `${bare(quotient)}\\times${fraction}${bare(factor)}} {${bare(b)}}`
        }
        return `${fraction}${bare(a)}}{${bare(b)}}`
      }
      case And:
        return (
          latex(a, !(isOperation(a) && a.ope === Or)) +
          chaineOperateurLatex(ope) +
          latex(b, !isLogical(b))
        )
      case Or:
        // A logical operand on the right keeps its parentheses, one on the left does not, so the
        // grouping of a chain stays visible.
        return bare(a) + chaineOperateurLatex(ope) + latex(b, !isLogical(b))
      default:
        // The space keeps an operator written as a LaTeX command apart from a letter that follows.
        return `${latex(a, !isTest(a))}${chaineOperateurLatex(ope)} ${latex(b, !isTest(b))}`
    }
  }

  override prendFacteurSuivant(): boolean {
    // Only the last factor of a product touches what comes next, so the question is passed to the
    // right operand.
    return this.ope === Mult && this.operande2.prendFacteurSuivant()
  }

  // Vectors

  override isCalcVect(vectors: readonly string[]): boolean {
    const { operande1: a, operande2: b } = this
    // The vector has to stand on the right of its factor, as in 2*v.
    if (this.ope === Mult) return !a.isCalcVect(vectors) && b.estVecteur(vectors)
    if (this.ope !== Plus && this.ope !== Moin && this.ope !== Egalite) return false
    return a.estVecteur(vectors) && b.estVecteur(vectors)
  }

  override isCalcOK4Vect(vectors: readonly string[]): boolean {
    const { operande1: a, operande2: b } = this
    if (!a.isCalcOK4Vect(vectors) || !b.isCalcOK4Vect(vectors)) return false
    const [left, right] = [a.isCalcVect(vectors), b.isCalcVect(vectors)]
    // A sum takes two vectors or none; a vector plus a number is refused.
    if (this.ope === Plus || this.ope === Moin) return left === right
    // Refuses v*2 as well as the product of two vectors, since both have a vector on the left.
    if (this.ope === Mult) return !left
    return this.ope !== Divi || (!left && !right)
  }

  override getCalc4Prosca(vectors: readonly string[]): CCb {
    // The operator stays the same; a change comes from the operands, as when CPuissance replaces
    // the square of a vector.
    return this.map(operande => operande.getCalc4Prosca(vectors))
  }
}

/** Whether a product needs its sign: else 2 and 3, x and x, or 2 and a half would run together. */
function needsTimes(a: CCb, b: CCb, left: string, right: string): boolean {
  // Catches a right side that begins with a sign, a digit or a fraction: 2 and 3 would otherwise
  // read as 23.
  if (isMinus(b) || /^([-0-9]|\\d?frac)/.test(right)) return true
  if (b.nature() === NodeCodes.natResultatValeur && a.nature() !== NodeCodes.natConstante)
    if (b.objetsUtilises()[0].estDeNatureCalcul(measureNames)) return true
  // Compares one character, so x after 2x gets a sign while y after 2x does not.
  return right.length === 1 && left.endsWith(right)
}
