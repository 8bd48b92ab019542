import type { Matrix } from 'ml-matrix'
import { stampFor } from '../../kernel/base/dependencyStamp'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { COb } from '../../kernel/model/COb'
import {
  copyRecord,
  dependsThroughRecord,
  loopDependsThroughRecord,
} from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import type { CCalculAncetre, CValDyn } from '../objects/CValDyn'
import { ComplexNumber } from './ComplexNumber'
import { isRealFunction } from './complexContext'
import { echec, noRealValue } from './failure'

/** Values of the formal variables; the bound variable of an integral or a sum comes last. */
export type Values = readonly number[]
export type ComplexValues = readonly ComplexNumber[]
export type MatrixValue = number | Matrix
/** Names of the formal variables, for printing. */
export type Names = readonly string[] | null

/** A compiled formula; `draw` asks for new random numbers. */
export type Evaluator = (draw: boolean, values: Values) => number

/** What a new node takes, see `spendWork`. */
export const rewritingWork = 100
/** Complex formulas are not compiled, and most of their functions are made of several real ones. */
export const complexWork = 3
/** What it takes to evaluate most nodes: a number, a sum, a comparison. */
export const plainWork = 0.1

const noValues: Values = []
const noComplexValues: ComplexValues = []
const noObjects: readonly CValDyn[] = []
const noNodes: readonly CCb[] = []

/**
 * A node of a formula. Nodes never change once built: a formula that is edited gets a new tree, and
 * trees derived from others share what is equal. So each node compiles once to a closure for real
 * evaluation, which curves call thousands of times per redraw.
 *
 * A node class says what its operands are, how to build itself on others, how it evaluates and how
 * it prints; everything that only walks the tree is done here.
 */
export class CCb extends COb {
  static override readonly className: string = 'CCb'

  private compiled: Evaluator | null = null
  private used: readonly CValDyn[] | null = null
  private drawn: readonly CCb[] | null = null
  private answered = 0

  /** Node code, see `NodeCodes`. */
  nature(): number {
    return 0
  }

  /** The subtrees, in the order in which they are evaluated. */
  operandes(): readonly CCb[] {
    return []
  }

  /** The same node over other subtrees, as many as `operandes` gives. */
  avecOperandes(_operandes: readonly CCb[]): CCb {
    return this
  }

  /** Formulas that are rewritten can grow with each function that they call. */
  protected map(form: (operande: CCb) => CCb): CCb {
    if (!spendWork(rewritingWork)) echec()
    const operandes = this.operandes()
    return operandes.length === 0 ? this : this.avecOperandes(operandes.map(form))
  }

  private nodes = 0

  /** How many nodes the formula has when it is written out. */
  get taille(): number {
    if (this.nodes > 0) return this.nodes
    let nodes = 1
    for (const operande of this.operandes()) nodes += operande.taille
    this.nodes = nodes
    return nodes
  }

  /** Counts what has to be done with each node; fails where it is too much. */
  compteNoeuds(work: number): void {
    if (!spendWork(work * this.taille)) echec()
  }

  // Evaluation: whoever wants a value asks for `resultat` or `resultatComplexe`, which count the work
  // of the whole tree; nodes ask their operands for `evaluateur` and `resultatFonctionComplexe`.

  /** What it takes to evaluate the node itself, beside its operands. */
  protected travailPropre(): number {
    return plainWork
  }

  private work = 0

  /** What it takes to evaluate the formula, see `spendWork`; those that it calls count for themselves. */
  private get travail(): number {
    if (this.work > 0) return this.work
    let work = this.travailPropre()
    for (const operande of this.operandes()) work += operande.travail
    this.work = work
    return work
  }

  /** Counts evaluations that are about to be done; fails where they are too many. */
  compte(times = 1): void {
    if (!spendWork(times * this.travail)) echec()
  }

  /** Builds the closure for real evaluation, on the closures of the operands (`evaluateur`). */
  protected compile(): Evaluator {
    return () => {
      throw noRealValue
    }
  }

  get evaluateur(): Evaluator {
    this.compiled ??= this.compile()
    return this.compiled
  }

  // Curves ask for these two at each sample: what is known is not asked for again.

  resultat(random: boolean): number {
    if (!spendWork(this.work || this.travail)) echec()
    return (this.compiled ?? this.evaluateur)(random, noValues)
  }

  resultatFonction(random: boolean, values: number | Values): number {
    if (!spendWork(this.work || this.travail)) echec()
    const all = typeof values === 'number' ? [values] : values
    return (this.compiled ?? this.evaluateur)(random, all)
  }

  private numbers: ComplexNumber[] | null = null

  /** Three complex numbers to compute with; a node is never evaluated within itself. */
  protected get scratch(): ComplexNumber[] {
    this.numbers ??= [new ComplexNumber(), new ComplexNumber(), new ComplexNumber()]
    return this.numbers
  }

  /** Complex value into `out`; without a rule of its own, a node has its real value. */
  resultatFonctionComplexe(random: boolean, _values: ComplexValues, out: ComplexNumber): void {
    out.set(this.resultat(random), 0)
  }

  /** The value of a node that is real even in complex formulas, where it stands `alone`. */
  protected valeurReelle(random: boolean, values: ComplexValues, alone: () => number): number {
    if (!isRealFunction()) return alone()
    return this.evaluateur(
      random,
      values.map(z => (z.y === 0 ? z.x : echec())),
    )
  }

  resultatComplexe(random: boolean, out: ComplexNumber): void {
    this.compte(complexWork)
    this.resultatFonctionComplexe(random, noComplexValues, out)
  }

  resultatMatFonction(random: boolean, values: Values): MatrixValue {
    return this.evaluateur(random, values)
  }

  resultatMat(random: boolean): MatrixValue {
    this.compte()
    return this.resultatMatFonction(random, noValues)
  }

  // Questions about the tree

  /** The objects that the node itself refers to. */
  protected objetsReferes(): readonly CValDyn[] {
    return noObjects
  }

  /** All objects that the formula refers to. */
  objetsUtilises(): readonly CValDyn[] {
    this.used ??= [
      ...new Set([...this.objetsReferes(), ...this.operandes().flatMap(o => o.objetsUtilises())]),
    ]
    return this.used
  }

  /** The function or sequence that the node calls by its name. */
  calledFunction(): CCalculAncetre | null {
    return null
  }

  /** The random numbers that stand in the formula. */
  randomNumbers(): readonly CCb[] {
    if (this.drawn === null) {
      const drawn = this.operandes().flatMap(operande => operande.randomNumbers())
      this.drawn = drawn.length > 0 ? drawn : noNodes
    }
    return this.drawn
  }

  /** Whether what the node needs depends on values: then `existe` has to walk the tree. */
  besoinsVariables(): boolean {
    return this.operandes().some(operande => operande.besoinsVariables())
  }

  private walks: boolean | null = null

  /** Whether all values that the formula refers to exist now. */
  existe(): boolean {
    this.walks ??= this.besoinsVariables()
    if (!this.walks) {
      // Curves ask at each sample, and in their first frames browsers take their time over iterators.
      const objects = this.used ?? this.objetsUtilises()
      for (let k = 0; k < objects.length; k++) if (!objects[k].existe) return false
      return true
    }
    return (
      this.objetsReferes().every(object => object.existe) &&
      this.operandes().every(operande => operande.existe())
    )
  }

  /** `existe` of the body of a function, whose variables have no values yet. */
  existePourFonc(): boolean {
    return this.objetsUtilises().every(object => object.existe)
  }

  /** Whether the value can never change. */
  estConstant(): boolean {
    return this.operandes().length > 0 && this.operandes().every(operande => operande.estConstant())
  }

  estConstante0(): boolean {
    return false
  }

  depDe(element: COb): boolean {
    const stamp = stampFor(element)
    if (this.answered >= stamp) return this.answered !== stamp
    const answer = dependsThroughRecord(this, element)
    this.answered = answer ? stamp + 1 : stamp
    return answer
  }

  dependDePourBoucle(element: COb): boolean {
    return loopDependsThroughRecord(this, element)
  }

  /** Whether the formal variable of an index occurs; -1 asks for any. */
  dependDeVariable(index: number): boolean {
    return this.operandes().some(operande => operande.dependDeVariable(index))
  }

  /** Whether the symbolic derivative by a formal variable can be built. */
  deriveePossible(index: number): boolean {
    return this.operandes().every(operande => operande.deriveePossible(index))
  }

  /** Draws the random numbers of the formula anew, also those that it does not need at present. */
  tireAuSort(): void {
    for (const operande of this.operandes()) operande.tireAuSort()
  }

  // Copies

  getClone(source: CListeObjets, target: CListeObjets): this {
    return copyRecord(this, source, target)
  }

  /** What the built-in `core` shows: calls replaced by the formulas of what they call. */
  getCore(): CCb {
    return this.map(operande => operande.getCore())
  }

  /** The formula with the present values in the place of the objects it refers to. */
  calculAvecValeursRemplacees(fractions: boolean): CCb {
    return this.map(operande => operande.calculAvecValeursRemplacees(fractions))
  }

  // Members: the two sides of an equation, or of any operation of two operands

  membreGauche(): CCb | null {
    return this
  }

  membreDroit(): CCb | null {
    return this
  }

  // Vectors: complex formulas in which some complex numbers stand for vectors, given by their names

  isCalcVect(_vectors: readonly string[]): boolean {
    return false
  }

  isCalcOK4Vect(_vectors: readonly string[]): boolean {
    return true
  }

  isVectNul(): boolean {
    return false
  }

  /** Whether the node is a vector or the zero vector. */
  estVecteur(vectors: readonly string[]): boolean {
    return this.isCalcVect(vectors) || this.isVectNul()
  }

  getCalc4Prosca(_vectors: readonly string[]): CCb {
    return this
  }

  // Printing

  /** The formula as the parser reads it back, in parentheses where the node needs them. */
  chaineCalcul(_names: Names = null): string {
    return ''
  }

  /** The formula as it can be typed: with decimal points, whatever the figure shows numbers with. */
  chaineTapee(names: Names = null, withParentheses = false): string {
    const list = this.listeProprietaire
    const { decimalDot } = list
    list.decimalDot = true
    try {
      return withParentheses ? this.chaineCalcul(names) : this.chaineCalculSansPar(names)
    } finally {
      list.decimalDot = decimalDot
    }
  }

  chaineCalculSansPar(names: Names = null): string {
    return this.chaineCalcul(names)
  }

  /** LaTeX; `small` writes small fractions, as exponents need them. */
  chaineLatex(names: Names = null, _small = false): string {
    return this.chaineCalcul(names)
  }

  chaineLatexSansPar(names: Names = null, small = false): string {
    return this.chaineLatex(names, small)
  }

  /** Whether a factor written after its LaTeX would seem to belong to it, as after a sum. */
  prendFacteurSuivant(): boolean {
    return false
  }
}
