/*
 * Lets a formula tree refer to another object of the figure: a node holds the object itself and
 * passes questions on to it, so values are read when they are asked for and not stored here. The
 * complex node adds complex values and the test for vectors. Both can also turn themselves into a
 * formula of plain constants, for which the value is first cleaned of rounding and then built up
 * as sign, quotient and imaginary part.
 */
import { approxFraction, asWritten, isRoundingOfZero } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CValDyn } from '../objects/CValDyn'
import { CCb, type ComplexValues, type Evaluator, type MatrixValue } from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes, Operators } from './codes'
import { CConstante, CConstantei } from './leaves'
import { COperation } from './operators'
import { CMoinsUnaire } from './power'

/** The value of another object of the figure, by its name. */
export class CResultatValeur extends CCb {
  static override readonly className: string = 'CResultatValeur'
  static override readonly record = fields<CResultatValeur>(f => [
    f.ref('valeurAssociee', 'CValDyn'),
  ])

  valeurAssociee: CValDyn

  /**
   * Without its second argument the field stays undefined in spite of its type, and has to be set
   * before the node is evaluated or written out.
   */
  constructor(list: CListeObjets, valeurAssociee?: CValDyn) {
    super(list)
    this.valeurAssociee = valeurAssociee as CValDyn
  }

  override nature(): number {
    return NodeCodes.natResultatValeur
  }

  protected override objetsReferes(): readonly CValDyn[] {
    return [this.valeurAssociee]
  }

  protected override compile(): Evaluator {
    // The object is fixed when the formula is compiled, its value is not: each evaluation asks for
    // it anew.
    const { valeurAssociee } = this
    return () => valeurAssociee.rendValeur()
  }

  override resultatMatFonction(): MatrixValue {
    return this.valeurAssociee.rendValeurMat()
  }

  override estConstant(): boolean {
    return this.valeurAssociee.className === 'CCalcConst'
  }

  override membreGauche(): CCb | null {
    return this.valeurAssociee.membreGauche()
  }

  override membreDroit(): CCb | null {
    return this.valeurAssociee.membreDroit()
  }

  /** A matrix has no constant to stand for it. */
  override calculAvecValeursRemplacees(fractions: boolean): CCb {
    const { valeurAssociee } = this
    if (valeurAssociee.estMatrice()) return this
    return realConstant(this.listeProprietaire, typed(valeurAssociee.rendValeur()), fractions)
  }

  override chaineCalcul(): string {
    return this.valeurAssociee.nomDansFormules()
  }

  override chaineLatex(): string {
    const name = this.valeurAssociee.nomDansFormules()
    // The space ends the LaTeX command, so that a letter after it is not read as part of its name.
    return name === 'pi' ? '\\pi ' : name
  }
}

/** The same in complex formulas, where some names may stand for vectors. */
export class CResultatValeurComplexe extends CResultatValeur {
  static override readonly className: string = 'CResultatValeurComplexe'

  override nature(): number {
    return NodeCodes.natResultatValeurComplexe
  }

  override resultatFonctionComplexe(
    _random: boolean,
    _values: ComplexValues,
    out: ComplexNumber,
  ): void {
    this.valeurAssociee.rendValeurComplexe(out)
  }

  override isVectNul(): boolean {
    // Goes by class and name, not by value: a complex calculation that happens to be 0 under
    // another name is no null vector.
    const { className } = this.valeurAssociee
    return className === 'CCalculComplexe' && this.valeurAssociee.getNom() === 'vect0'
  }

  override isCalcVect(vectors: readonly string[]): boolean {
    const { className } = this.valeurAssociee
    if (className !== 'CCalculComplexe' && className !== 'CMesureAffixe') return false
    // The null vector counts even where the caller's list leaves it out.
    return vectors.includes(this.valeurAssociee.getNom()) || this.isVectNul()
  }

  override calculAvecValeursRemplacees(fractions: boolean): CCb {
    const [z] = this.scratch
    this.valeurAssociee.rendValeurComplexe(z)
    return complexConstant(this.listeProprietaire, typed(z.x), typed(z.y), fractions)
  }
}

/** A computed value as the number that a pupil types for it: 0.3 for 0.1+0.2, and 0 for 0.3-0.1-0.2. */
const typed = (value: number): number => (isRoundingOfZero(value) ? 0 : asWritten(value))

/** A real number as a formula: a constant, a quotient where asked for, with its sign in front. */
function realConstant(list: CListeObjets, value: number, fractions: boolean): CCb {
  // Constants are built from the size alone and the sign is put in front: with fractions, -0.75
  // split into 3 and 4 becomes -(3/4).
  const size = Math.abs(value)
  const [p, q] = fractions ? approxFraction(size) : [size, 1]
  const shown =
    q === 1
      ? new CConstante(list, size)
      : new COperation(list, Operators.Divi, new CConstante(list, p), new CConstante(list, q))
  return value < 0 ? new CMoinsUnaire(list, shown) : shown
}

function complexConstant(list: CListeObjets, x: number, y: number, fractions: boolean): CCb {
  const real = realConstant(list, x, fractions)
  // This has to come before the test of x, so that 0 gives the constant 0 and not a multiple of i.
  // For 3-2i the result is 3-2*i, for -i just -i: a factor 1 is left out, and the sign of y goes
  // into the operator or in front.
  if (y === 0) return real
  const i = new CConstantei(list)
  const size = Math.abs(y)
  const imaginary =
    size === 1 ? i : new COperation(list, Operators.Mult, realConstant(list, size, fractions), i)
  if (x === 0) return y < 0 ? new CMoinsUnaire(list, imaginary) : imaginary
  return new COperation(list, y < 0 ? Operators.Moin : Operators.Plus, real, imaginary)
}
