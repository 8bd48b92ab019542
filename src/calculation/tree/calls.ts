/*
 * Builds the formula nodes that stand for calls: a node works out its arguments, then hands them
 * to a function or sequence of the figure, or to a bare formula. Real evaluation runs in the
 * closure that compile returns, while complex numbers and matrices take their own methods, which
 * ask the operands directly. Evaluation that may involve chance goes through byChance together
 * with the calling node. A formula made by deriving a call passes that first call instead of
 * itself, which is what ties both to the same random values. Changing operands means building a
 * new node through avecOperandes.
 */
import { CalcNatures } from '../../kernel/base/kinds'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields, readPart } from '../../kernel/model/record'
import type { CCalculAncetre } from '../objects/CValDyn'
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
import { NodeCodes } from './codes'
import { echec } from './failure'
import { mapMatrix } from './operators'
import { byChance } from './randomCalls'
import { dependsOnVariable, hasDerivative, isConstant } from './remembered'

/** What a call takes beside the formula that it evaluates. */
const callWork = 1

function valueAt(node: CCb, f: CCalculAncetre, random: boolean, x: number | Values): number {
  // The evaluation is passed on as a function, not as a finished value, so that byChance has
  // control of it.
  return byChance(node, f, () => f.rendValeurFonction(random, x))
}

/** Base of the calls of the figure's own functions and sequences. */
abstract class Appel extends CCb {
  fonctionAssociee: CCalculAncetre

  constructor(list: CListeObjets, fonction?: CCalculAncetre) {
    super(list)
    this.fonctionAssociee = fonction as CCalculAncetre
  }

  protected override objetsReferes() {
    return [this.fonctionAssociee]
  }

  override calledFunction(): CCalculAncetre {
    return this.fonctionAssociee
  }

  protected override travailPropre(): number {
    return callWork
  }

  override getCore(): CCb {
    // A function whose calcul is null has no core to offer, and the call then stands for itself.
    return this.fonctionAssociee.calcul?.getCore() ?? this
  }

  /** The members of the called formula, whatever the argument. */
  override membreGauche(): CCb | null {
    return this.fonctionAssociee.membreGauche()
  }

  override membreDroit(): CCb | null {
    return this.fonctionAssociee.membreDroit()
  }
}

/** The call of a function of one variable, or a term of a sequence. */
export class CAppelFonction extends Appel {
  static override readonly className: string = 'CAppelFonction'
  static override readonly record = fields<CAppelFonction>(f => [
    f.ref('fonctionAssociee', 'CCalculAncetre'),
    f.framed('operande'),
  ])

  operande: CCb

  constructor(list: CListeObjets, fonction?: CCalculAncetre, operande?: CCb) {
    // The function and the operand are optional because a node can also be made empty and filled
    // from its record; the casts hide that state, so nothing may evaluate the node before then.
    super(list, fonction)
    this.operande = operande as CCb
  }

  override nature(): number {
    return NodeCodes.natAppelFonction
  }

  override operandes(): readonly CCb[] {
    return [this.operande]
  }

  override avecOperandes([operande]: readonly CCb[]): CCb {
    // Going through the constructor of the instance keeps the class: a CAppelFonctionComplexe
    // yields another one. Subclasses must therefore keep the order of the constructor's
    // parameters.
    const type = this.constructor as typeof CAppelFonction
    return new type(this.listeProprietaire, this.fonctionAssociee, operande)
  }

  protected override compile(): Evaluator {
    const f = this.fonctionAssociee
    const a = this.operande.evaluateur
    return (draw, values) => {
      const x = a(draw, values)
      // The chance of the function is looked up at each evaluation, not while compiling, so the
      // closure follows a change of it. Without chance the direct call spares a second closure for
      // each sample.
      return f.chance === 'none' ? f.rendValeurFonction(draw, x) : valueAt(this, f, draw, x)
    }
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const { fonctionAssociee: f } = this
    // The argument is written into a scratch number of this node, which the next evaluation
    // overwrites. It must be complete before the function reads it, hence the order of the two
    // calls below.
    const [z] = this.scratch
    this.operande.resultatFonctionComplexe(random, values, z)
    byChance(this, f, () => f.rendValeurFonctionComplexe(random, z, out))
  }

  /**
   * The function takes numbers, so a matrix goes to mapMatrix with f as the function for its
   * entries, while a plain number gives a plain number. Either way each value passes through
   * valueAt, without the shortcut that compile has for functions without chance.
   */
  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const value = this.operande.resultatMatFonction(random, values)
    const f = (x: number) => valueAt(this, this.fonctionAssociee, random, x)
    return typeof value === 'number' ? f(value) : mapMatrix(value, f)
  }

  private estSuite(): boolean {
    return this.fonctionAssociee.estDeNatureCalcul(CalcNatures.NTteSuiteRec)
  }

  override estConstant(): boolean {
    return this.fonctionAssociee.estConstant() && this.operande.estConstant()
  }

  /**
   * The operand must have a derivative even where it does not vary. After that, a term of a
   * sequence or an argument free of the variable needs nothing more: for f(3) the function is not
   * asked. For f(2x) it is asked about its variable 0, the only one it has.
   */
  override deriveePossible(index: number): boolean {
    if (!this.operande.deriveePossible(index)) return false
    if (this.estSuite() || !this.operande.dependDeVariable(index)) return true
    return this.fonctionAssociee.deriveePossible(0)
  }

  override calculAvecValeursRemplacees(fractions: boolean): CCb {
    // The called function is replaced as well as the operand, so the new call no longer refers to
    // the function of this one unless avecValeursRemplacees returns the same object.
    const f = this.fonctionAssociee.avecValeursRemplacees(fractions)
    const type = this.constructor as typeof CAppelFonction
    return new type(this.listeProprietaire, f, this.operande.calculAvecValeursRemplacees(fractions))
  }

  override isCalcOK4Vect(vectors: readonly string[]): boolean {
    return !this.operande.isCalcVect(vectors)
  }

  override chaineCalcul(names: Names = null): string {
    return `${this.fonctionAssociee.getNom()}(${this.operande.chaineCalculSansPar(names)})`
  }

  override chaineLatex(names: Names = null, small = false): string {
    const name = this.fonctionAssociee.getNom()
    const argument = this.operande.chaineLatexSansPar(names, small)
    // The index of a sequence is set as a subscript, as in u_{n+1}, where a function gets
    // f\left(x\right). The braces or parentheses come from here, which is why the argument is
    // printed without its own.
    return this.estSuite() ? `${name}_{${argument}}` : `${name}\\left(${argument}\\right)`
  }
}

/**
 * Differs from its base in className alone; record and evaluation are inherited, and copies stay
 * of this class because the base builds them through the constructor of the instance.
 */
export class CAppelFonctionComplexe extends CAppelFonction {
  static override readonly className = 'CAppelFonctionComplexe'
}

/** The call of a function of several variables. */
export class CAppelFonctionNVar extends Appel {
  static override readonly className: string = 'CAppelFonctionNVar'
  /**
   * The order of the fields matters: the reader of args uses nbVar, which must have been read by
   * then.
   */
  static override readonly record = fields<CAppelFonctionNVar>(f => [
    f.int('nbVar'),
    f.ref('fonctionAssociee', 'CFoncNVar'),
    f.custom({
      name: 'args',
      read(node, stream, list) {
        // The count is checked before any argument is read. Two to six pass; a stored 7 throws "7
        // arguments" instead of reading on at a wrong place in the stream.
        if (node.nbVar < 2 || node.nbVar > 6) throw new Error(`${node.nbVar} arguments`)
        node.args = Array.from({ length: node.nbVar }, () => readPart<CCb>(stream, list, 'CCb'))
      },
      write(node, stream) {
        for (const argument of node.args) stream.writeObject(argument)
      },
      copy(from, to, source, target) {
        to.args = from.args.map(argument => argument.getClone(source, target))
      },
      antecedents: node => node.args,
    }),
  ])

  nbVar: number
  args: readonly CCb[]

  constructor(list: CListeObjets, fonction?: CCalculAncetre, operandes: readonly CCb[] = []) {
    super(list, fonction)
    // The count is derived from the operands, so the two agree from the start. Code that sets args
    // otherwise has to keep nbVar equal to their number, since the record stores both.
    this.nbVar = operandes.length
    this.args = operandes
  }

  override nature(): number {
    return NodeCodes.natAppelFonctionNVar
  }

  override operandes(): readonly CCb[] {
    return this.args
  }

  override avecOperandes(operandes: readonly CCb[]): CCb {
    const type = this.constructor as typeof CAppelFonctionNVar
    return new type(this.listeProprietaire, this.fonctionAssociee, operandes)
  }

  protected override compile(): Evaluator {
    const f = this.fonctionAssociee
    const each = this.args.map(argument => argument.evaluateur)
    // One array serves all evaluations of this closure and is overwritten by each, which avoids an
    // allocation per sample. Its contents are valid only during the call that filled it.
    const values = each.map(() => 0)
    return (draw, given) => {
      for (let i = 0; i < each.length; i++) values[i] = each[i](draw, given)
      return f.chance === 'none'
        ? f.rendValeurFonction(draw, values)
        : valueAt(this, f, draw, values)
    }
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const { fonctionAssociee: f } = this
    // Unlike the call with one argument, this makes new complex numbers at each evaluation, so no
    // scratch space limits the number of arguments.
    const given = complexArguments(this.args, random, values)
    byChance(this, f, () => f.rendValeurFonctionComplexe(random, given, out))
  }

  /** The arguments may be worked out from matrices, but must be numbers. */
  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const given = this.args.map(argument => {
      const value = argument.resultatMatFonction(random, values)
      // A matrix as an argument makes the whole call fail, since echec throws and never returns a
      // value.
      return typeof value === 'number' ? value : echec()
    })
    return valueAt(this, this.fonctionAssociee, random, given)
  }

  override estConstant(): boolean {
    return this.fonctionAssociee.estConstant() && super.estConstant()
  }

  /**
   * An argument counts only if the body uses the variable it is given for. With f(a,b)=a^2, the
   * call f(1,x) does not depend on x: argument 1 varies, but the body ignores its variable 1. A
   * function with null calcul depends on nothing here.
   */
  override dependDeVariable(index: number): boolean {
    const { calcul } = this.fonctionAssociee
    return this.args.some(
      (argument, k) =>
        argument.dependDeVariable(index) && calcul !== null && dependsOnVariable(calcul, k),
    )
  }

  override deriveePossible(index: number): boolean {
    return derivableBy(index, this.args, k => this.fonctionAssociee.deriveePossible(k))
  }

  override isCalcOK4Vect(vectors: readonly string[]): boolean {
    // Only the function named 'prosca' sets a condition, that all its arguments are vectors; calls
    // of other names pass whatever they are given.
    return (
      this.fonctionAssociee.getNom() !== 'prosca' ||
      this.args.every(argument => argument.isCalcVect(vectors))
    )
  }

  private call(parts: string[]): string {
    // Where the decimal sign is a comma, arguments are parted by semicolons: f(1,5;2) has two
    // arguments, which f(1,5,2) would leave unclear.
    const separator = this.listeProprietaire.decimalDot ? ',' : ';'
    return `${this.fonctionAssociee.getNom()}(${parts.join(separator)})`
  }

  override chaineCalcul(names: Names = null): string {
    return this.call(this.args.map(argument => argument.chaineCalculSansPar(names)))
  }

  override chaineLatex(names: Names = null, small = false): string {
    return this.call(this.args.map(argument => argument.chaineLatexSansPar(names, small)))
  }
}

export class CAppelFonctionComplexeNVar extends CAppelFonctionNVar {
  static override readonly className = 'CAppelFonctionComplexeNVar'
}

function complexArguments(
  operandes: readonly CCb[],
  random: boolean,
  values: ComplexValues,
): ComplexNumber[] {
  return operandes.map(operande => {
    const value = new ComplexNumber()
    operande.resultatFonctionComplexe(random, values, value)
    return value
  })
}

/** A composition has a derivative where each argument that varies has one, and the body by it. */
function derivableBy(
  index: number,
  operandes: readonly CCb[],
  bodyBy: (k: number) => boolean,
): boolean {
  // Arguments free of the variable are skipped. For f(x,3) derived by x, only k = 0 is examined:
  // the body by its variable 0, then the argument x itself. Without arguments the answer is true.
  return operandes.every(
    (operande, k) =>
      !operande.dependDeVariable(index) || (bodyBy(k) && operande.deriveePossible(index)),
  )
}

/**
 * A formula applied to arguments without being a function of the figure: derivatives of calls are
 * made of these. They are rebuilt with their owner, never stored.
 */
export class CAppelFonctionInterne extends CCb {
  static override readonly className: string = 'CAppelFonctionInterne'
  static override readonly record = fields<CAppelFonctionInterne>(f => [
    f.alsoDependsOn(node => node.fonctionInterne),
    f.alsoDependsOn(node => node.args),
  ])

  readonly fonctionInterne: CCb
  readonly args: readonly CCb[]
  /** The call that was derived: both have the same random values. */
  readonly appel: Appel

  constructor(list: CListeObjets, fonction?: CCb, operandes: readonly CCb[] = [], appel?: Appel) {
    super(list)
    this.fonctionInterne = fonction as CCb
    this.args = operandes
    this.appel = appel as Appel
  }

  override nature(): number {
    return this.args.length > 1
      ? NodeCodes.natAppelFonctionInterneNVar
      : NodeCodes.natAppelFonctionInterne
  }

  protected override objetsReferes() {
    // The bare formula is no object of the figure, so the objects that it uses are given in its
    // place.
    return this.fonctionInterne.objetsUtilises()
  }

  override operandes(): readonly CCb[] {
    return this.args
  }

  override avecOperandes(operandes: readonly CCb[]): CCb {
    const type = this.constructor as typeof CAppelFonctionInterne
    // The derived call is carried along; without it the new node could not find the random values
    // to share.
    return new type(this.listeProprietaire, this.fonctionInterne, operandes, this.appel)
  }

  protected override travailPropre(): number {
    return callWork
  }

  protected override compile(): Evaluator {
    const { fonctionInterne: f, appel } = this
    const called = appel.calledFunction()
    const each = this.args.map(argument => argument.evaluateur)
    const values = each.map(() => 0)
    return (draw, given) => {
      for (let i = 0; i < each.length; i++) values[i] = each[i](draw, given)
      // Chance is judged by the function of the derived call, and byChance gets that call, not
      // this node. Passing this node would separate the random values of the derivative from those
      // of the function.
      return called.chance === 'none'
        ? f.resultatFonction(draw, values)
        : byChance(appel, called, () => f.resultatFonction(draw, values))
    }
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    const { fonctionInterne: f, appel } = this
    const given = complexArguments(this.args, random, values)
    f.compte(complexWork)
    byChance(appel, appel.calledFunction(), () => f.resultatFonctionComplexe(random, given, out))
  }

  override estConstant(): boolean {
    return isConstant(this.fonctionInterne) && super.estConstant()
  }

  override dependDeVariable(index: number): boolean {
    return this.args.some(
      (argument, k) =>
        argument.dependDeVariable(index) && dependsOnVariable(this.fonctionInterne, k),
    )
  }

  override deriveePossible(index: number): boolean {
    return derivableBy(index, this.args, k => hasDerivative(this.fonctionInterne, k))
  }

  override getCore(): CCb {
    return this.fonctionInterne.getCore()
  }

  override membreGauche(): CCb | null {
    return this.fonctionInterne.membreGauche()
  }

  override membreDroit(): CCb | null {
    return this.fonctionInterne.membreDroit()
  }

  // A formula without a name is shown with the arguments in the place of its variables

  override chaineCalcul(names: Names = null): string {
    // The printed arguments take the place of the variable names. For the body 2*x and the
    // argument a+1, the text "(a+1)" is passed as the name of x, giving 2*(a+1); the parentheses
    // keep the product from taking only a. An argument 3 is inserted bare.
    const inserted = this.args.map(argument => {
      const text = argument.chaineCalculSansPar(names)
      return argument.nature() & single ? text : `(${shortened(text, '…')})`
    })
    return this.fonctionInterne.chaineCalcul(inserted)
  }

  override chaineLatex(names: Names = null, small = false): string {
    const inserted = this.args.map(argument => {
      const latex = argument.chaineLatexSansPar(names, small)
      return argument.nature() & single ? latex : `\\left(${shortened(latex, '\\ldots ')}\\right)`
    })
    return this.fonctionInterne.chaineLatex(inserted, small)
  }
}

/**
 * Kinds that need no parentheses when inserted. As each code is one bit, a bitwise "and" with this
 * union is nonzero for just these three; an operation, 2048, gives 0 and is enclosed.
 */
const single = NodeCodes.natConstante | NodeCodes.natVariableFormelle | NodeCodes.natResultatValeur

/** Arguments within arguments can double at each step: longer ones are not written out. */
const longestArgument = 1000
/**
 * A text of exactly 1000 characters is still written, one of 1001 becomes dots. The dots are put
 * inside the parentheses, and arguments of the single kinds are never shortened.
 */
const shortened = (text: string, dots: string) => (text.length > longestArgument ? dots : text)

export class CAppelFonctionInterneNVar extends CAppelFonctionInterne {
  static override readonly className = 'CAppelFonctionInterneNVar'
}
