/*
 * Defines the calculations and functions of a figure, each holding a typed text and the tree
 * parsed from it. A calculation evaluates its tree in positionne and keeps the result for its
 * readers, while a function only settles there whether it exists and evaluates its tree at each
 * call. Real and complex classes share this path and differ in the parser, the variable names and
 * the place of the result. A missing tree is built in filled, which therefore has to run before
 * positionne.
 */
import { epoch } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { create, fields } from '../../kernel/model/record'
import { CalcParser, ComplexCalcParser, type FormulaLanguage } from '../language/CalcParser'
import { type CCb, complexWork, rewritingWork } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { complexNames, realFunctionAt } from '../tree/complexContext'
import { echec } from '../tree/failure'
import { CConstante, estIncomplete } from '../tree/leaves'
import { type Chance, chanceOf } from '../tree/randomCalls'
import { hasDerivative, isConstant } from '../tree/remembered'
import { CCalculAncetre } from './CValDyn'

/** A named number given by a formula. */
export class CCalcul extends CCalculAncetre {
  static override readonly className: string = 'CCalcul'
  static override readonly record = fields<CCalcul>(f => [
    f.utf('chaineCalcul'),
    f.framed('calcul'),
  ])

  /** The text that the formula came from. */
  protected texteInitial = ''

  /** The formula as it can be typed now, in the names that functions and objects have. */
  get chaineCalcul(): string {
    // Without a tree, or while the list is a construction, the typed text comes back unchanged.
    // Otherwise the text is printed anew from the tree at each reading, so new names show without
    // any update here.
    const { calcul, texteInitial, listeProprietaire: list } = this
    return calcul === null || list.isConstruction ? texteInitial : this.ecrit(calcul)
  }

  /**
   * Stores the text only. The tree is parsed in filled, and only when it is absent or incomplete,
   * so setting a text on an object with a complete tree changes neither its value nor what the
   * getter prints.
   */
  set chaineCalcul(typed: string) {
    this.texteInitial = typed
  }

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NCalculReel
  }

  protected ecrit(calcul: CCb): string {
    return calcul.chaineTapee(this.variableFormelle())
  }

  /**
   * Besides choosing the parser, this tells real functions from complex ones in
   * rendValeurFonctionComplexe, which compares it with CalcParser itself.
   */
  protected langue(): FormulaLanguage {
    return CalcParser
  }

  /** An object made from a text alone gets its tree from it, and so does one that lacks a piece. */
  override filled(): void {
    super.filled()
    // A complete tree is kept and not parsed again. An empty text is not parsed either, so calcul
    // may stay null; positionne then makes a calculation nonexistent.
    const { calcul, texteInitial, listeProprietaire: list } = this
    if (texteInitial !== '' && (calcul === null || estIncomplete(calcul)))
      this.calcul = this.langue().parse(texteInitial, list, this.variableFormelle())
  }

  override positionne(infoRandom: boolean): void {
    const { calcul } = this
    // Conditions are evaluated to tell whether the formula exists.
    this.listeProprietaire.initialiseNombreIterations()
    // Existence is settled in two steps: the tree must exist, then its evaluation must neither
    // throw nor give a value that is not finite. Errors stop here and do not reach the caller.
    this.existe = calcul?.existe() ?? false
    if (!this.existe || calcul === null) return
    try {
      this.existe = this.evalue(calcul, infoRandom)
    } catch {
      this.existe = false
      this.oublie()
    }
  }

  /** Evaluates the formula; false when it gives no finite value. */
  protected evalue(calcul: CCb, infoRandom: boolean): boolean {
    this.valeur = calcul.resultat(infoRandom)
    return Number.isFinite(this.valeur)
  }

  /**
   * Puts a fixed value in the place of the last one, so that a failed evaluation does not leave an
   * earlier result behind. Classes that keep their result elsewhere must override this together
   * with evalue.
   */
  protected oublie(): void {
    this.valeur = -1
  }

  override estConstant(): boolean {
    return this.calcul?.estConstant() ?? false
  }

  override deriveePossible(index: number): boolean {
    return this.calcul?.deriveePossible(index) ?? false
  }

  override membreGauche(): CCb | null {
    return this.calcul?.membreGauche() ?? null
  }

  override membreDroit(): CCb | null {
    return this.calcul?.membreDroit() ?? null
  }

  chaineLatex(): string {
    return this.calcul?.chaineLatexSansPar(this.variableFormelle()) ?? ''
  }
}

/** The constant with which every figure begins. */
export class CCalcConst extends CCalcul {
  static override readonly className = 'CCalcConst'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NCalculReelConstant
  }

  /** It has more digits than a number. */
  protected override ecrit(): string {
    return this.texteInitial
  }

  override filled(): void {
    super.filled()
    // Since positionne does not evaluate here, this is where the value is set; a tree that is not
    // a single constant gives 0.
    this.valeur = this.calcul instanceof CConstante ? this.calcul.valeur : 0
  }

  override positionne(): void {
    this.existe = true
  }

  override estConstant(): boolean {
    return true
  }
}

/**
 * The tree is given along with the text, so filled does not have to parse, and the value is
 * Math.PI. The text keeps twenty decimals, more than the number can hold.
 */
export function ajouteConstantePi(list: CListeObjets): void {
  const calcul = new CConstante(list, Math.PI)
  const chaineCalcul = '3.14159265358979323846'
  list.add(create(CCalcConst, list, { nomCalcul: 'pi', chaineCalcul, calcul }))
}

export class CCalculComplexe extends CCalcul {
  static override readonly className = 'CCalculComplexe'

  /**
   * The same object is overwritten at each evaluation, so the methods below copy its two parts and
   * do not hand it out.
   */
  readonly resultatComplexe = new ComplexNumber()

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NCalculComplexe
  }

  protected override langue(): FormulaLanguage {
    return ComplexCalcParser
  }

  /**
   * The same list goes to the parser and to the printer. Trees hold variables by index, so both
   * must see the names in the same order.
   */
  override variableFormelle(): readonly string[] | null {
    return complexNames()
  }

  /**
   * The result goes to resultatComplexe alone; the inherited valeur is not updated, and readers
   * have to use rendValeurComplexe.
   */
  protected override evalue(calcul: CCb, infoRandom: boolean): boolean {
    calcul.resultatComplexe(infoRandom, this.resultatComplexe)
    return !this.resultatComplexe.isNanOrInfinite()
  }

  protected override oublie(): void {
    this.resultatComplexe.set(-1, 0)
  }

  override setClone(other: CCalculComplexe): void {
    super.setClone(other)
    this.resultatComplexe.set(other.resultatComplexe.x, other.resultatComplexe.y)
  }

  override rendValeurComplexe(out: ComplexNumber): void {
    out.set(this.resultatComplexe.x, this.resultatComplexe.y)
  }

  /**
   * The inherited method would show valeur, which complex calculations do not set.
   */
  override rendChaineValeurPourCommentaire(decimals: number): string {
    return this.rendChaineValeurComplexe(decimals)
  }
}

/** What functions of one and of several variables share: a formula evaluated by its callers. */
abstract class Fonction extends CCalcul {
  /** A function exists when all that its formula names does. */
  override positionne(): void {
    // Nothing is evaluated, since a value needs arguments; valeur therefore says nothing about a
    // function.
    this.existe = this.calcul?.existePourFonc() ?? false
  }

  override estFonctionOuSuite(): boolean {
    return true
  }

  override estConstant(): boolean {
    return this.calcul !== null && isConstant(this.calcul)
  }

  override deriveePossible(index: number): boolean {
    return this.calcul !== null && hasDerivative(this.calcul, index)
  }

  private draws: { readonly epoch: number; readonly chance: Chance } = { epoch: -1, chance: 'none' }

  override get chance(): Chance {
    // epoch is a live import, so its current value is seen at each reading. The answer is worked
    // out again only when epoch has changed, which means that a change of formula must come with a
    // new epoch to be noticed.
    if (this.draws.epoch !== epoch) {
      const chance = this.calcul ? chanceOf(this.calcul, this.nombreVariables()) : 'none'
      this.draws = { epoch, chance }
    }
    return this.draws.chance
  }

  /** A function never calls itself, so one array serves all its calls with one argument. */
  private readonly argument = [0]

  override rendValeurFonction(random: boolean, x: number | readonly number[]): number {
    const { argument } = this
    const calcul = this.calcul ?? echec()
    if (typeof x !== 'number') return calcul.resultatFonction(random, x)
    // x is already a number when it arrives, so in f(f(2)) the inner call is over before its
    // argument is overwritten. With f(x) = x^2+1, the calls receive 2, then 5, and give 26.
    argument[0] = x
    return calcul.resultatFonction(random, argument)
  }

  override rendValeurFonctionComplexe(
    random: boolean,
    z: ComplexNumber | readonly ComplexNumber[],
    out: ComplexNumber,
  ): void {
    const values = z instanceof ComplexNumber ? [z] : z
    const calcul = this.calcul ?? echec()
    calcul.compte(complexWork)
    // The tree of a real function comes from the real parser and numbers its variables without the
    // names that complexNames adds, so it goes through realFunctionAt.
    if (this.langue() === CalcParser) realFunctionAt(calcul, random, values, out)
    else calcul.resultatFonctionComplexe(random, values, out)
  }

  /** The same function outside the figure, its formula showing values in the place of names. */
  override avecValeursRemplacees(fractions: boolean): CCalculAncetre {
    if (this.calcul === null) return this
    this.calcul.compteNoeuds(rewritingWork)
    // Using the object's own constructor keeps its class, and with it its parser and kind. The
    // copy is not added to the list, and its state is copied by hand below: a subclass with more
    // state must pass it on in reprendVariables.
    const copy = new (this.constructor as new (list: CListeObjets) => Fonction)(
      this.listeProprietaire,
    )
    copy.nomCalcul = this.nomCalcul
    copy.existe = this.existe
    copy.calcul = this.calcul.calculAvecValeursRemplacees(fractions)
    copy.reprendVariables(this)
    return copy
  }

  protected abstract reprendVariables(source: Fonction): void
}

export class CFonc extends Fonction {
  static override readonly className: string = 'CFonc'
  static override readonly record = fields<CFonc>(f => [f.utf('nomsVariables')])

  /** Name of the one variable. */
  nomsVariables = 'x'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NFonction
  }

  override nombreVariables(): number {
    return 1
  }

  override variableFormelle(): readonly string[] {
    return [this.nomsVariables]
  }

  protected override reprendVariables(source: CFonc): void {
    this.nomsVariables = source.nomsVariables
  }
}

export class CFoncComplexe extends CFonc {
  static override readonly className = 'CFoncComplexe'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NFonctionComplexe
  }

  protected override langue(): FormulaLanguage {
    return ComplexCalcParser
  }

  /**
   * This list is for parsing and printing. The number of arguments of a call comes from
   * nombreVariables, which stays 1 here.
   */
  override variableFormelle(): readonly string[] {
    return complexNames(super.variableFormelle())
  }
}

const c = CalcNatures
/**
 * Ordered by number of variables from two up, as getNatureCalcul looks them up at nbVar - 2: three
 * variables give index 1, NFonction3Var. The complex list follows the same order.
 */
const realKinds = [
  c.NFonction2Var,
  c.NFonction3Var,
  c.NFonction4Var,
  c.NFonction5Var,
  c.NFonction6Var,
]
const complexKinds = [
  c.NFonctionComplexe2Var,
  c.NFonctionComplexe3Var,
  c.NFonctionComplexe4Var,
  c.NFonctionComplexe5Var,
  c.NFonctionComplexe6Var,
]

/** A function of two to six variables. */
export class CFoncNVar extends Fonction {
  static override readonly className: string = 'CFoncNVar'
  static override readonly record = fields<CFoncNVar>(f => [
    f.custom({
      name: 'nomsVariables',
      read(f, stream) {
        const count = stream.readInt()
        // Checked before any name is read, so a wrong count neither reads on through the stream
        // nor leads to an index outside the lists of kinds.
        if (count < 2 || count > 6) throw new Error(`a function of ${count} variables`)
        f.nomsVariables = Array.from({ length: count }, () => stream.readUTF())
      },
      write(f, stream) {
        // The count comes first because read needs it to know how many names follow.
        stream.writeInt(f.nbVar)
        for (const name of f.nomsVariables) stream.writeUTF(name)
      },
    }),
  ])

  nomsVariables: readonly string[] = ['x', 'y']

  /**
   * Derived from the names, so the two cannot disagree.
   */
  get nbVar(): number {
    return this.nomsVariables.length
  }

  override getNatureCalcul(): NatureMask {
    return realKinds[this.nbVar - 2]
  }

  override nombreVariables(): number {
    return this.nbVar
  }

  override variableFormelle(): readonly string[] {
    return this.nomsVariables
  }

  protected override reprendVariables(source: CFoncNVar): void {
    // The array is shared with the source, which works as long as names are replaced as a whole
    // and not changed in place.
    this.nomsVariables = source.nomsVariables
  }
}

export class CFoncComplexeNVar extends CFoncNVar {
  static override readonly className = 'CFoncComplexeNVar'

  override getNatureCalcul(): NatureMask {
    return complexKinds[this.nbVar - 2]
  }

  protected override langue(): FormulaLanguage {
    return ComplexCalcParser
  }

  /**
   * nbVar still counts the function's own names, not this longer list, so kinds and records do not
   * depend on what complexNames adds.
   */
  override variableFormelle(): readonly string[] {
    return complexNames(super.variableFormelle())
  }
}
