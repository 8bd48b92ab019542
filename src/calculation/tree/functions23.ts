/*
 * Evaluates and prints calls of built-in functions with two arguments, and of the conditional with
 * three. For two arguments, a table gives the rule on plain numbers: the node works out both
 * operands, in a real, complex or matrix formula, and hands them to the rule, which throws where
 * they lie outside its domain. Sorting and the termwise product stand apart from the table, as
 * they need whole matrices. The conditional chooses its branch anew at each evaluation, while
 * display and questions about its structure go through branche, which settles on a branch only if
 * the condition depends on no variable.
 */
import type { Matrix } from 'ml-matrix'
import {
  asWhole,
  binomialCoefficient,
  gcdOf,
  lcmOf,
  permutationCount,
} from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import { fromAllDigits, longNumber } from './allDigits'
import { CAppelPredefini } from './CAppelPredefini'
import {
  type CCb,
  type ComplexValues,
  type Evaluator,
  type MatrixValue,
  type Names,
  plainWork,
  type Values,
} from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes } from './codes'
import { calculationFailure, echec } from './failure'
import { type Function2, functions2, functions3 } from './functionTable'
import { unwrap, zipMatrices } from './operators'
import { puisExpEnt } from './power'

type Rule = (a: number, b: number) => number

/**
 * Zero counts as natural; NaN and the infinities do not, since Number.isInteger refuses them.
 */
const natural = (x: number) => x >= 0 && Number.isInteger(x)
/** Whether a number can have all its digits. */
const isShort = (x: number) => Math.abs(x) <= Number.MAX_SAFE_INTEGER
/** Whether rounding may have reached the last digit of two numbers. */
const isLong = (a: number, b: number) => !(Math.abs(a) + Math.abs(b) < longNumber)

/** A rule for some whole numbers only, with what it takes, see `spendWork`. */
function guarded(
  accepts: (a: number, b: number) => boolean,
  rule: Rule,
  work: Rule = () => 0,
): Rule {
  return (x, y) => {
    const [a, b] = [asWhole(x), asWhole(y)]
    // The order matters. The work is estimated only for accepted numbers, so a negative one never
    // reaches the logarithm in euclid, and it is charged before the rule starts.
    if (!accepts(a, b) || !spendWork(work(a, b))) throw calculationFailure
    return rule(a, b)
  }
}

/** The largest k such that k^p divides n. */
function largestPowerDivisor(n: number, p: number): number {
  // The sign plays no part in divisibility. For n = -72 and p = 2, m is 72 and root is 8; the
  // squares of 2, 3 and 6 divide 72, and the last of them, 6, is returned. Where none divides, 1
  // remains.
  const m = Math.abs(n)
  // Rounded, not cut off: 1000 ** (1 / 3) comes out just below 10, and 10 would be missed. A root
  // rounded up does no harm, as its power exceeds m and leaves a remainder.
  const root = Math.round(m ** (1 / p))
  let largest = 1
  for (let k = 2; k <= root; k++) if (m % puisExpEnt(k, p) === 0) largest = k
  return largest
}

/** From these numbers of factors on, results exceed the largest number: none is worked out. */
const endlessChoice = 1024
/**
 * There are at least b! arrangements of b things, and 171! is past the largest double while 170!
 * is about 7.26e306. For choices, 1024 on both sides means at least C(2048, 1024), near 2^2042.
 */
const endlessArrangement = 171

/** Euclid's algorithm needs more divisions the more digits both numbers have. */
const euclid: Rule = (a, b) => Math.log2(1 + Math.min(a, b)) / 2

/**
 * The three names left out have no rule on numbers; resultatMatFonction deals with them itself. A
 * guarded entry gives the accepted arguments, then the rule, then the work to be charged.
 */
const rules: Record<Exclude<Function2, 'dotmult' | 'sortbyrow' | 'sortbycol'>, Rule> = {
  // Maximum and minimum take fractions and negative numbers as they are, without asWhole and
  // without a charge.
  maxi: (a, b) => Math.max(a, b),
  mini: (a, b) => Math.min(a, b),
  gcd: guarded((a, b) => natural(a) && natural(b) && a + b > 0 && isShort(a + b), gcdOf, euclid),
  lcm: guarded((a, b) => natural(a) && natural(b) && isShort(a + b), lcmOf, euclid),
  ncr: guarded(
    (a, b) => natural(a) && natural(b) && b <= a,
    (a, b) => (Math.min(b, a - b) < endlessChoice ? binomialCoefficient(a, b) : Infinity),
    (a, b) => plainWork * Math.min(b, a - b, endlessChoice),
  ),
  npr: guarded(
    (a, b) => natural(a) && natural(b) && b <= a,
    (a, b) => (b < endlessArrangement ? permutationCount(a, b) : Infinity),
    (_a, b) => plainWork * Math.min(b, endlessArrangement),
  ),
  mod: guarded(
    (a, b) => natural(b) && b > 0 && isShort(a),
    (a, b) => {
      const remainder = a % b
      // Must come before the test of the sign: -6 % 3 is -0, and adding b to it would give 3
      // instead of 0.
      if (remainder === 0) return 0
      // The % operator follows the sign of a: -7 % 3 is -1, which b lifts to 2.
      return a >= 0 ? remainder : remainder + b
    },
  ),
  divmaxp: guarded(
    (a, b) =>
      Number.isInteger(a) && natural(b) && b >= 2 && b < 256 && a !== 0 && Math.abs(a) <= 1_000_000,
    largestPowerDivisor,
    (a, b) => plainWork * Math.abs(a) ** (1 / b),
  ),
}

/** Functions that go by the last digits of their numbers. */
const byDigits: ReadonlySet<Function2> = new Set(['gcd', 'lcm', 'mod'])

/** The call of a built-in function of two arguments. */
export class CFonction2Var extends CAppelPredefini<Function2> {
  static override readonly className: string = 'CFonction2Var'
  static override readonly record = fields<CFonction2Var>(f => [
    f.framed('operande1'),
    f.framed('operande2'),
  ])

  operande1: CCb
  operande2: CCb

  constructor(
    list: CListeObjets,
    opef: Function2 = 'maxi',
    operande1?: CCb,
    operande2?: CCb,
    complexe = false,
  ) {
    super(list, opef, complexe)
    // The casts let a node be made without operands. They have to be filled in before it is
    // evaluated or printed, as the methods below use them without a test.
    this.operande1 = operande1 as CCb
    this.operande2 = operande2 as CCb
  }

  protected override get functions() {
    return functions2
  }

  override nature(): number {
    return NodeCodes.natFonction2Var
  }

  nombreVariables(): number {
    return 2
  }

  /**
   * In the order of the arguments, which avecOperandes and both printing methods rely on.
   */
  override operandes(): readonly CCb[] {
    return [this.operande1, this.operande2]
  }

  /**
   * Leaves this node as it is; the owner list, the function and the complex flag pass to the new
   * one.
   */
  override avecOperandes([a, b]: readonly CCb[]): CCb {
    return new CFonction2Var(this.listeProprietaire, this.opef, a, b, this.complexe)
  }

  override getCore(): CCb {
    return this
  }

  /**
   * For a name without a rule this gives echec itself, uncalled, so that dotmult in a real formula
   * fails when it is evaluated and not already when it is compiled.
   */
  private get rule(): Rule {
    return (rules as Partial<Record<Function2, Rule>>)[this.opef] ?? echec
  }

  protected override compile(): Evaluator {
    const a = this.operande1.evaluateur
    const b = this.operande2.evaluateur
    // Looked up once, outside the closure, as are the operands' evaluators.
    const { rule } = this
    return (draw, values) => {
      const x = a(draw, values)
      const y = b(draw, values)
      // Large numbers may have lost their last digits. The negated comparison in isLong sends NaN
      // along this path too.
      return isLong(x, y) ? this.valeurLongue(x, y, values) : rule(x, y)
    }
  }

  private valeurLongue(a: number, b: number, values: Values): number {
    // The node is passed on instead of a and b, which may already be rounded. Null means that the
    // ordinary rule must do; ?? lets a result of 0 stand, as for a mod without remainder.
    return (byDigits.has(this.opef) ? fromAllDigits(this, values) : null) ?? this.rule(a, b)
  }

  /** These functions are real; complex formulas may use them on numbers without imaginary part. */
  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    // Two separate numbers, since the first value must outlast the evaluation of the second
    // operand.
    const [a, b] = this.scratch
    this.operande1.resultatFonctionComplexe(random, values, a)
    this.operande2.resultatFonctionComplexe(random, values, b)
    // The test is exact: even a tiny imaginary part left by rounding makes the call fail.
    if (a.y !== 0 || b.y !== 0) echec()
    out.set(this.rule(a.x, b.x), 0)
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const a = this.operande1.resultatMatFonction(random, values)
    const b = this.operande2.resultatMatFonction(random, values)
    switch (this.opef) {
      case 'dotmult':
        if (typeof a === 'number' && typeof b === 'number') return a * b
        // A number is not spread over a matrix here: mixing the two fails.
        if (typeof a === 'number' || typeof b === 'number') return echec()
        return unwrap(zipMatrices(a, b, (x, y) => x * y))
      // For both sorts, b is no second matrix but the number of the row or column that sets the
      // order.
      case 'sortbyrow':
        return sorted(a, b, true)
      case 'sortbycol':
        return sorted(a, b, false)
      default:
        // The other functions work on numbers alone, and then take the same two paths as in
        // compile.
        if (typeof a !== 'number' || typeof b !== 'number') return echec()
        return isLong(a, b) ? this.valeurLongue(a, b, values) : this.rule(a, b)
    }
  }

  override chaineCalcul(names: Names = null): string {
    const [a, b] = this.operandes().map(operande => operande.chaineCalculSansPar(names))
    return `${this.nomFonction}(${a},${b})`
  }

  override chaineLatex(names: Names = null, small = false): string {
    const [a, b] = this.operandes().map(operande => operande.chaineLatexSansPar(names, small))
    return `${this.nomFonction}\\left(${a},${b}\\right)`
  }
}

/** A matrix with its columns in the order of one row's elements, or its rows in that of a column. */
function sorted(matrix: MatrixValue, by: MatrixValue, byRow: boolean): MatrixValue {
  if (typeof by !== 'number') return echec()
  const line = asWhole(by)
  // A single number has nothing to reorder and is returned whatever the line asked for.
  if (typeof matrix === 'number') return matrix
  // Transposing turns the columns to be moved into rows, so that the steps below serve both cases;
  // the last line turns the result back. The upper bound checked next is then right for both as
  // well.
  const lines: Matrix = byRow ? matrix.transpose() : matrix
  if (!natural(line) || line < 1 || line > lines.columns) echec()
  const order = Array.from({ length: lines.rows }, (_, i) => i)
  // Sorts row numbers, not rows. Equal elements keep their order, as the sort is stable: for 5, 2,
  // 5 the order is 1, 0, 2.
  order.sort((i, j) => lines.get(i, line - 1) - lines.get(j, line - 1))
  const all = Array.from({ length: lines.columns }, (_, j) => j)
  // Builds a new matrix, so the operand's own value is not rearranged.
  const result = lines.selection(order, all)
  return byRow ? result.transpose() : result
}

/** The conditional: `si(condition, a, b)` is a where the condition is exactly 1, else b. */
export class CFonction3Var extends CAppelPredefini<'si'> {
  static override readonly className: string = 'CFonction3Var'
  static override readonly record = fields<CFonction3Var>(f => [
    f.framed('operande1'),
    f.framed('operande2'),
    f.framed('operande3'),
  ])

  operande1: CCb
  operande2: CCb
  operande3: CCb

  constructor(
    list: CListeObjets,
    operande1?: CCb,
    operande2?: CCb,
    operande3?: CCb,
    complexe = false,
  ) {
    super(list, 'si', complexe)
    this.operande1 = operande1 as CCb
    this.operande2 = operande2 as CCb
    this.operande3 = operande3 as CCb
  }

  protected override get functions() {
    return functions3
  }

  override nature(): number {
    return NodeCodes.natFonction3Var
  }

  nombreVariables(): number {
    return 3
  }

  /**
   * The condition comes first, then the value where it holds, then the other; compile takes them
   * by position.
   */
  override operandes(): readonly CCb[] {
    return [this.operande1, this.operande2, this.operande3]
  }

  override avecOperandes([a, b, d]: readonly CCb[]): CCb {
    return new CFonction3Var(this.listeProprietaire, a, b, d, this.complexe)
  }

  protected override compile(): Evaluator {
    const [condition, a, b] = this.operandes().map(operande => operande.evaluateur)
    // Only one branch runs, so si(x=0,0,1/x) is 0 at x = 0 without a division.
    return (draw, values) => (condition(draw, values) === 1 ? a(draw, values) : b(draw, values))
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const [z] = this.scratch
    this.operande1.resultatFonctionComplexe(random, values, z)
    // A condition that is not real fails; it does not count as false.
    if (z.y !== 0) echec()
    const branch = z.x === 1 ? this.operande2 : this.operande3
    branch.resultatFonctionComplexe(random, values, out)
  }

  /** Only the chosen branch is evaluated, so that a condition can guard the inverse of a matrix. */
  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const condition = this.operande1.resultatMatFonction(random, values)
    if (typeof condition !== 'number') return echec()
    const branch = condition === 1 ? this.operande2 : this.operande3
    return branch.resultatMatFonction(random, values)
  }

  /** The condition's value, in the kind of numbers that the formula is about. */
  private condition(): number {
    // No values of variables are passed on, so this suits only a condition that depends on none,
    // which branche makes sure of first.
    const { operande1: condition } = this
    if (this.complexe) {
      const [z] = this.scratch
      condition.resultatComplexe(false, z)
      return z.y === 0 ? z.x : echec()
    }
    // The evaluation with matrices is kept for conditions that refer to one, such as deter(B)=5.
    // Even then the outcome has to be a number.
    if (!condition.objetsUtilises().some(object => object.estMatrice()))
      return condition.resultat(false)
    const value = condition.resultatMat(false)
    return typeof value === 'number' ? value : echec()
  }

  /** The branch that holds at present; null where that depends on variables or cannot be told. */
  private branche(): CCb | null {
    // Asking about -1 means whichever variable: a variable node answers yes to it, whatever its
    // index.
    if (this.operande1.dependDeVariable(-1) || !this.operande1.existe()) return null
    try {
      return this.condition() === 1 ? this.operande2 : this.operande3
    } catch {
      // A failed condition counts as undecided, so that callers can still show or examine both
      // branches.
      return null
    }
  }

  override besoinsVariables(): boolean {
    return true
  }

  override existe(): boolean {
    if (!this.operande1.existe()) return false
    // Once the condition is settled, the other branch may lack a value. Undecided, either may be
    // needed, so both must exist. A false from the chosen branch stands, as ?? replaces null only.
    return this.branche()?.existe() ?? (this.operande2.existe() && this.operande3.existe())
  }

  // What shows the formula shows the branch that holds; a condition on variables is shown whole.

  override getCore(): CCb {
    return this.branche()?.getCore() ?? super.getCore()
  }

  /**
   * A settled choice disappears from the result: with a and b at -0.75, si(a<0,b,1) becomes -0.75.
   */
  override calculAvecValeursRemplacees(fractions: boolean): CCb {
    return (
      this.branche()?.calculAvecValeursRemplacees(fractions) ??
      super.calculAvecValeursRemplacees(fractions)
    )
  }

  /** For normal forms, which follow the branch as well. */
  brancheActuelle(): CCb | null {
    return this.branche()
  }

  /** A member of the branch that holds, or the choice between those of both. */
  private membre(of: (branch: CCb) => CCb | null): CCb | null {
    const branch = this.branche()
    if (branch !== null) return of(branch)
    const [a, b] = [of(this.operande2), of(this.operande3)]
    // Undecided, both branches must have the member, or there is none. From members l and m comes
    // a new si with the same condition, l and m.
    return a && b && this.avecOperandes([this.operande1, a, b])
  }

  override membreGauche(): CCb | null {
    return this.membre(branch => branch.membreGauche())
  }

  override membreDroit(): CCb | null {
    return this.membre(branch => branch.membreDroit())
  }

  private call(parts: string[], open: string, close: string): string {
    return `${this.nomFonction}${open}${parts.join(',')}${close}`
  }

  /**
   * Keeps all three arguments even where the condition is settled, unlike the LaTeX below.
   */
  override chaineCalcul(names: Names = null): string {
    return this.call(
      this.operandes().map(operande => operande.chaineCalculSansPar(names)),
      '(',
      ')',
    )
  }

  private latexEntier(names: Names, small: boolean): string {
    const parts = this.operandes().map(operande => operande.chaineLatexSansPar(names, small))
    return this.call(parts, '\\left(', '\\right)')
  }

  override chaineLatex(names: Names = null, small = false): string {
    return this.branche()?.chaineLatex(names, small) ?? this.latexEntier(names, small)
  }

  /**
   * The branch is asked for the same form as the call was, since it stands in its place and
   * settles its own parentheses.
   */
  override chaineLatexSansPar(names: Names = null, small = false): string {
    return this.branche()?.chaineLatexSansPar(names, small) ?? this.latexEntier(names, small)
  }

  override prendFacteurSuivant(): boolean {
    // A sum shown in place of the call could swallow a factor written after it, so the branch
    // decides. The undecided call ends with its own parenthesis.
    return this.branche()?.prendFacteurSuivant() ?? false
  }
}
