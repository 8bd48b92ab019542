/*
 * Evaluates and prints the nodes that have a variable of their own: integrals, differences of an
 * antiderivative, sums and products, also of matrices. The bounds are evaluated with the values of
 * the enclosing formula, the body with a copy of them that has one more slot at its end, rewritten
 * for each sample or term. Before the body is evaluated, the steps are added to a counter on the
 * list and the work of the body is counted, so that too long a calculation fails early. Integrals
 * use Simpson's rule first and are refined where its samples are not close enough.
 */
import { asWhole } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { improve, spendWork } from '../../kernel/model/work'
import {
  CCb,
  type ComplexValues,
  complexWork,
  type Evaluator,
  type MatrixValue,
  type Names,
  type Values,
} from './CCb'
import { ComplexNumber } from './ComplexNumber'
import { NodeCodes, nombreMaxiIterations, nombreSubdivisionsPourSimpson, Operators } from './codes'
import { namesInIntegral, namesInSum } from './complexContext'
import { calculationFailure, echec } from './failure'
import type { FunctionName } from './functionTable'
import type { COperation } from './operators'
import { matrixRule } from './operators'
import { type Indices, termByTerm } from './randomDraws'
import { areClose, poleMet, refinedIntegral } from './refinedIntegral'

/** What a sum or an integral takes before its first term: short ones within others are mostly that. */
const beginningWork = 6
/** What it takes to refine an integral by one more value. */
const valueWork = 2

/** Counts the steps of one evaluation, which fails when they are too many. */
function spend(list: CListeObjets, amount: number): void {
  // The counter belongs to the list, so the steps of nested sums and integrals add up with those
  // of the enclosing one.
  list.nombreIterations += amount
  if (list.nombreIterations > nombreMaxiIterations) throw calculationFailure
}

/** The values of the enclosing formula with one more slot at the end, for the bound variable. */
function extended(values: Values): number[] {
  // A copy, as the values belong to the caller and the last slot changes all the time: [3] becomes
  // [3, 0], and the body finds its variable at index 1.
  const inner = values.slice()
  inner.push(0)
  return inner
}

/** Composite Simpson rule; the variable is the last of the values. Random numbers are the same all along. */
export function integrale(
  f: Evaluator,
  values: number[],
  a: number,
  b: number,
  n = nombreSubdivisionsPourSimpson,
  samples: number[] = [],
): number {
  // Nothing is evaluated here, and `samples` keeps what it held before.
  if (a === b) return 0
  // Each of the n parts has two ends and a middle. From 0 to 1 with n = 2, h is 0.5: the ends 0,
  // 0.5 and 1 go to the even places 0, 2 and 4, the middles 0.25 and 0.75 to the odd places 1 and
  // 3. So `samples` runs from `a` to `b` although it is not filled in that order.
  const h = (b - a) / n
  const last = values.length - 1
  const at = (x: number, place: number) => {
    values[last] = x
    const y = f(false, values)
    samples[place] = y
    return y
  }
  const ends = at(a, 0) + at(b, 2 * n)
  let inner = 0
  let x = a
  for (let k = 1; k < n; k++) {
    x += h
    inner += at(x, 2 * k)
  }
  let middles = 0
  // Half a part before `a`, so that the first addition lands on the middle of the first part.
  x = a - h / 2
  for (let k = 0; k < n; k++) {
    x += h
    middles += at(x, 2 * k + 1)
  }
  // For x² from 0 to 1 with n = 2: (1 + 2 · 0.25 + 4 · 0.625) / 12 = 1/3. When `b` is below `a`,
  // the factor b - a turns the sign.
  return ((b - a) * (ends + 2 * inner + 4 * middles)) / (6 * n)
}

function realPart(node: CCb, random: boolean): number {
  const z = new ComplexNumber()
  // Evaluates the node without formal variables and counts its work, which suits bounds that stand
  // outside of a function. An imaginary part other than 0 is a failure.
  node.resultatComplexe(random, z)
  return z.y === 0 ? z.x : echec()
}

/** The integral of a formula over a variable of its own. */
export class CIntegraleDansFormule extends CCb {
  static override readonly className: string = 'CIntegraleDansFormule'
  static override readonly record = fields<CIntegraleDansFormule>(f => [
    f.utf('nomVariable'),
    f.framed('calculASommer'),
    f.framed('bornea'),
    f.framed('borneb'),
  ])

  calculASommer: CCb
  bornea: CCb
  borneb: CCb
  nomVariable: string

  constructor(
    list: CListeObjets,
    calculASommer?: CCb,
    bornea?: CCb,
    borneb?: CCb,
    nomVariable = '',
  ) {
    super(list)
    // The casts hide that a node built from the list alone has no operands yet; they must be set
    // before anything walks or evaluates it.
    this.calculASommer = calculASommer as CCb
    this.bornea = bornea as CCb
    this.borneb = borneb as CCb
    this.nomVariable = nomVariable
  }

  override nature(): number {
    return NodeCodes.natIntegraleDansFormule
  }

  override operandes(): readonly CCb[] {
    // `avecOperandes` takes them apart in this same order, so the two have to change together.
    return [this.calculASommer, this.bornea, this.borneb]
  }

  override avecOperandes([f, a, b]: readonly CCb[]): CCb {
    // The class of the node itself, so that a rewritten `CPrimitive` remains one.
    const type = this.constructor as typeof CIntegraleDansFormule
    return new type(this.listeProprietaire, f, a, b, this.nomVariable)
  }

  protected override travailPropre(): number {
    return beginningWork
  }

  protected nomFonction(): FunctionName {
    return 'integrale'
  }

  /** The values of the formula at equal distances; a node is never evaluated within itself. */
  private readonly samples: number[] = []

  /** The value between two bounds; `values` has the slot of the variable at its end. */
  protected entre(values: number[], a: number, b: number): number {
    const { calculASommer: f, samples } = this
    const simple = integrale(f.evaluateur, values, a, b, nombreSubdivisionsPourSimpson, samples)
    // `areClose` may look at the samples only when the bounds differ, since with equal ones they
    // are left from an earlier evaluation.
    return a === b || areClose(samples) ? simple : this.refined(values, a, b, simple)
  }

  /** What was right to seven digits stays as it is; so does what can't be had any better. */
  private refined(values: number[], a: number, b: number, simple: number): number {
    const { calculASommer: f, listeProprietaire: list, samples } = this
    // Kept because each further value sets the counter to 0, which gives the body its full number
    // of steps every time. What limits the refinement as a whole is the work, counted value by
    // value as nobody knows beforehand how many are needed.
    const { nombreIterations } = list
    const at = (x: number) => {
      if (!spendWork(valueWork)) echec()
      f.compte()
      list.nombreIterations = 0
      values[values.length - 1] = x
      const y = f.evaluateur(false, values)
      // A value that is infinite or NaN must not get into the refined sum.
      return Number.isFinite(y) ? y : echec()
    }
    try {
      const { sum, size } = improve(() => refinedIntegral(at, a, b, samples))
      // With a size of 2 the limit is 2e-7: a simple value of 1.9999999 for a sum of 2 stays, one
      // of 1.9 is replaced.
      return Math.abs(sum - simple) > 1e-7 * size ? sum : simple
    } catch (error) {
      // A pole makes the whole integral fail. After any other failure, also for lack of work, the
      // value of Simpson's rule is still good enough to give.
      return error === poleMet ? echec() : simple
    } finally {
      // Also after a failure, so that the enclosing evaluation goes on counting from where it was.
      list.nombreIterations = nombreIterations
    }
  }

  /**
   * What the integral adds to the counter of the list: one step for each part, not for each value
   * of the body.
   */
  protected cout(): number {
    return nombreSubdivisionsPourSimpson
  }

  /** How often the formula is evaluated. */
  protected evaluations(): number {
    // The n + 1 ends of the parts and their n middles.
    return 2 * nombreSubdivisionsPourSimpson + 1
  }

  private commence(): void {
    // Both counts come before the first value, so that an integral that is too long is refused
    // instead of begun. The refinement counts its own values.
    spend(this.listeProprietaire, this.cout())
    this.calculASommer.compte(this.evaluations())
  }

  protected override compile(): Evaluator {
    const a = this.bornea.evaluateur
    const b = this.borneb.evaluateur
    return (draw, values) => {
      this.commence()
      // The bounds get `values` without the new slot, so they can't see the variable of the
      // integral. `draw` reaches them alone: the body is evaluated with its present random
      // numbers.
      return this.entre(extended(values), a(draw, values), b(draw, values))
    }
  }

  /** In complex formulas the bounds are complex formulas with real values; the rest stays real. */
  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    // Used outside of real functions. There are no formal values to hand on, so the body gets an
    // array with nothing but its own variable.
    const alone = () => {
      this.commence()
      const a = realPart(this.bornea, random)
      return this.entre([0], a, realPart(this.borneb, random))
    }
    out.set(this.valeurReelle(random, values, alone), 0)
  }

  override deriveePossible(index: number): boolean {
    // There is no rule for an integral that contains the variable, be it in the body or in a
    // bound.
    return !this.dependDeVariable(index)
  }

  override chaineCalcul(names: Names = null): string {
    // The name of the variable is known in the body only; the bounds are printed with the names
    // from outside.
    const inner = namesInIntegral(names, this.nomVariable)
    const parts = [
      this.calculASommer.chaineCalculSansPar(inner),
      this.nomVariable,
      this.bornea.chaineCalculSansPar(names),
      this.borneb.chaineCalculSansPar(names),
    ]
    return `${this.listeProprietaire.texts[this.nomFonction()]}(${parts.join(',')})`
  }

  protected bounds(names: Names): string {
    const [a, b] = [this.bornea, this.borneb].map(bound => bound.chaineLatexSansPar(names, true))
    return `_{${a}}^{${b}}`
  }

  override chaineLatex(names: Names = null, small = false): string {
    const f = this.calculASommer
    const inner = namesInIntegral(names, this.nomVariable)
    // Such a body keeps its own parentheses, so that the d of the variable is read as belonging to
    // all of it.
    const isSum = f.nature() === NodeCodes.natOperation && (f as COperation).ope <= Operators.Moin
    const body = isSum ? f.chaineLatex(inner, small) : f.chaineLatexSansPar(inner, small)
    return `\\int${this.bounds(names)}${body}d${this.nomVariable}`
  }

  override prendFacteurSuivant(): boolean {
    return true
  }
}

/** The difference of a given antiderivative between two bounds. */
export class CPrimitive extends CIntegraleDansFormule {
  static override readonly className = 'CPrimitive'

  protected override nomFonction(): FunctionName {
    return 'primitive'
  }

  protected override cout(): number {
    // Two values need no place in the count of steps; the work of the body is still counted
    // through `evaluations`.
    return 0
  }

  protected override evaluations(): number {
    return 2
  }

  protected override entre(values: number[], a: number, b: number): number {
    // The body is already the antiderivative: x² between 1 and 3 gives 9 - 1 = 8. There are no
    // samples, and nothing to refine.
    const f = this.calculASommer.evaluateur
    const last = values.length - 1
    values[last] = b
    const upper = f(false, values)
    values[last] = a
    return upper - f(false, values)
  }

  override chaineLatex(names: Names = null, small = false): string {
    const inner = namesInIntegral(names, this.nomVariable)
    const body = this.calculASommer.chaineLatexSansPar(inner, small)
    return `\\left[${body}\\right]${this.bounds(names)}`
  }

  /**
   * The closing bracket shows where it ends, unlike an integral.
   */
  override prendFacteurSuivant(): boolean {
    return false
  }
}

/**
 * `x | 0` wraps around at 32 bits: 2^31 becomes -2^31 and is refused. Infinity and NaN fail the
 * first test.
 */
const is32bit = (x: number) => Number.isInteger(x) && x === (x | 0)

/** The sum of a formula over an index of its own. */
export class CSommeDansFormule extends CCb {
  static override readonly className: string = 'CSommeDansFormule'
  static override readonly record = fields<CSommeDansFormule>(f => [
    f.utf('nomVariable'),
    f.framed('calculASommer'),
    f.framed('indiceDebut'),
    f.framed('indiceFin'),
    f.framed('pas'),
  ])

  calculASommer: CCb
  indiceDebut: CCb
  indiceFin: CCb
  pas: CCb
  nomVariable: string

  constructor(
    list: CListeObjets,
    calculASommer?: CCb,
    indiceDebut?: CCb,
    indiceFin?: CCb,
    pas?: CCb,
    nomVariable = '',
  ) {
    super(list)
    this.calculASommer = calculASommer as CCb
    this.indiceDebut = indiceDebut as CCb
    this.indiceFin = indiceFin as CCb
    this.pas = pas as CCb
    this.nomVariable = nomVariable
  }

  override nature(): number {
    return NodeCodes.natSommeDansFormule
  }

  override operandes(): readonly CCb[] {
    return [this.calculASommer, this.indiceDebut, this.indiceFin, this.pas]
  }

  override avecOperandes([term, start, end, step]: readonly CCb[]): CCb {
    // Products and the matrix classes inherit this and keep their own class.
    const type = this.constructor as typeof CSommeDansFormule
    return new type(this.listeProprietaire, term, start, end, step, this.nomVariable)
  }

  protected override travailPropre(): number {
    return beginningWork
  }

  protected nomFonction(): FunctionName {
    return 'somme'
  }

  protected symbol(): string {
    return '\\sum'
  }

  /** How a term joins the result so far: the operator, and what an empty result would be. */
  protected operateur(): number {
    return Operators.Plus
  }

  /** Checks the range of the index and counts its steps, each as long as `work` real ones. */
  private range(bound: (node: CCb) => number, work = 1): Indices {
    // How a bound is evaluated is left to the caller, so real, complex and matrix evaluation share
    // these checks.
    const start = asWhole(bound(this.indiceDebut))
    const end = asWhole(bound(this.indiceFin))
    const step = asWhole(bound(this.pas))
    // With a step of 0 or less the index would never get to the end.
    if (!is32bit(start) || !is32bit(end) || !is32bit(step) || step < 1) echec()
    // A sum that just ends before it starts has no terms, as in the trapezium rule with one part.
    if (end < start - step) echec()
    // Steps are one fewer than terms: from 1 to 10 by 3 there are 3 steps and the 4 terms 1, 4, 7
    // and 10. From 1 to 0 by 1 the quotient is -1, which must not lower the counter.
    const steps = Math.max(0, (end - start) / step)
    spend(this.listeProprietaire, steps)
    this.calculASommer.compte((steps + 1) * work)
    return [start, end, step]
  }

  protected override compile(): Evaluator {
    const term = this.calculASommer.evaluateur
    const product = this.operateur() === Operators.Mult
    return (draw, values) => {
      // Checked at each evaluation, because the bounds can depend on the formal variables.
      const range = this.range(node => node.evaluateur(draw, values))
      // One array serves all terms, but each evaluation makes its own, so a function that is
      // called again within a term does not disturb the index.
      const inner = extended(values)
      const last = values.length
      // What remains when the range has no terms.
      let result = product ? 1 : 0
      termByTerm(range, k => {
        inner[last] = k
        if (product) result *= term(draw, inner)
        else result += term(draw, inner)
      })
      return result
    }
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const bound = (node: CCb) => {
      const z = new ComplexNumber()
      node.resultatFonctionComplexe(random, values, z)
      return z.y === 0 ? z.x : echec()
    }
    const range = this.range(bound, complexWork)
    // Stands in `inner` as an object, so changing it in place is enough to give the term its next
    // index.
    const index = new ComplexNumber()
    const inner = [...values, index]
    const product = this.operateur() === Operators.Mult
    const result = new ComplexNumber(product ? 1 : 0)
    const term = new ComplexNumber()
    termByTerm(range, k => {
      index.set(k, 0)
      this.calculASommer.resultatFonctionComplexe(random, inner, term)
      // Writing over the operand is allowed by `ComplexNumber`.
      if (product) result.produitComp(term, result)
      else result.sommeComp(term, result)
    })
    // Only now, so that a failure in a term leaves `out` as it was.
    out.set(result.x, result.y)
  }

  /** The same over matrices, which must all be of the first one's size. */
  protected resultatMatriciel(random: boolean, values: Values): MatrixValue {
    const bound = (node: CCb) => {
      const value = node.resultatMatFonction(random, values)
      return typeof value === 'number' ? value : echec()
    }
    const range = this.range(bound)
    const inner = extended(values)
    const product = this.operateur() === Operators.Mult
    // Null until the first term has come; a plain number counts as one row and one column.
    let size: readonly [number, number] | null = null
    let result: MatrixValue = 0
    termByTerm(range, k => {
      inner[values.length] = k
      const term = this.calculASommer.resultatMatFonction(random, inner)
      const [rows, columns] = typeof term === 'number' ? [1, 1] : [term.rows, term.columns]
      // Matrices of one and the same size can only be multiplied when they are square: two of 2 by
      // 3 can't.
      if (product && rows !== columns) echec()
      if (size === null) {
        size = [rows, columns]
        // The first term is taken as it is, which spares a zero or identity matrix of a size not
        // known before.
        result = term
      } else {
        if (size[0] !== rows || size[1] !== columns) echec()
        // The result so far stays on the left, as the order of the factors matters for matrices.
        result = matrixRule(this.operateur(), result, term)
      }
    })
    // Without terms nobody knows its size.
    return size === null ? echec() : result
  }

  /** The derivative of a sum is that of its terms over the same range, which is of whole numbers. */
  override deriveePossible(index: number): boolean {
    // The range is not asked, even if it contains the variable.
    return this.calculASommer.deriveePossible(index)
  }

  override chaineCalcul(names: Names = null): string {
    const inner = namesInSum(names, this.nomVariable)
    const parts = [
      this.calculASommer.chaineCalculSansPar(inner),
      this.nomVariable,
      ...[this.indiceDebut, this.indiceFin, this.pas].map(node => node.chaineCalculSansPar(names)),
    ]
    return `${this.listeProprietaire.texts[this.nomFonction()]}(${parts.join(',')})`
  }

  override chaineLatex(names: Names = null, small = false): string {
    const { pas } = this
    const start = this.indiceDebut.chaineLatexSansPar(names, true)
    const end = this.indiceFin.chaineLatexSansPar(names, true)
    // The nature is tested first, so that only a constant is evaluated for printing; a step that
    // depends on something is always written out.
    const single = pas.nature() === NodeCodes.natConstante && pas.resultat(false) === 1
    const step = single
      ? ''
      : `\\text{ ${this.listeProprietaire.texts.step} }${pas.chaineLatex(names, true)}`
    const term = this.calculASommer.chaineLatex(namesInSum(names, this.nomVariable), small)
    return `${this.symbol()}\\limits_{${this.nomVariable}=${start}}^{${end}${step}}{${term}}`
  }

  override prendFacteurSuivant(): boolean {
    return true
  }
}

export class CProduitDansFormule extends CSommeDansFormule {
  static override readonly className: string = 'CProduitDansFormule'

  override nature(): number {
    return NodeCodes.natProduitDansFormule
  }

  protected override nomFonction(): FunctionName {
    return 'produit'
  }

  protected override symbol(): string {
    return '\\prod'
  }

  /**
   * The evaluations of the parent class read this to choose between adding and multiplying, and to
   * start from 1 instead of 0.
   */
  protected override operateur(): number {
    return Operators.Mult
  }

  override deriveePossible(index: number): boolean {
    // Stricter than for sums, where the terms can be derived one by one: the product must not
    // contain the variable at all.
    return !this.dependDeVariable(index)
  }
}

/** Sums and products of matrix formulas. */
export class CSommeMatDansForm extends CSommeDansFormule {
  static override readonly className = 'CSommeMatDansForm'

  /**
   * Without this override a node would answer with its real evaluator, which adds terms as
   * numbers.
   */
  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    return this.resultatMatriciel(random, values)
  }
}

export class CProduitMatDansForm extends CProduitDansFormule {
  static override readonly className = 'CProduitMatDansForm'

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    return this.resultatMatriciel(random, values)
  }
}
