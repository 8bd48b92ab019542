/*
 * Gives derivatives of functions, and the real numbers taken from a complex value. A derivative
 * has no typed formula: it refers to a function, builds its own formula from that function's and
 * rebuilds it when a stored key no longer matches; calls then go through that formula. The parts
 * of a complex value share one positioning routine, which fetches the complex value and asks an
 * overridable method for the number. In both families the source must be positioned first, since
 * its existence is copied.
 */
import { epoch } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { creeDerivee } from '../language/derivative'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { realFunctionAt } from '../tree/complexContext'
import { echec } from '../tree/failure'
import type { Chance } from '../tree/randomCalls'
import { hasDerivative } from '../tree/remembered'
import { SansDerivee } from '../tree/SansDerivee'
import type { CFonc, CFoncNVar } from './CCalcul'
import { CCalculAncetre, type CValDyn } from './CValDyn'

/** Base of the functions whose formula is the derivative of another's. */
abstract class Derivation extends CCalculAncetre {
  abstract readonly fonctionAssociee: CCalculAncetre
  /** Nothing was typed: texts that show formulas as typed show none. */
  readonly chaineCalcul = ''
  /**
   * What `calcul` was made from: the function's formula, the figure's dependencies, which change
   * with the functions that it calls, and the angle unit.
   */
  private made: { readonly source: CCb; readonly epoch: number; readonly unit: number } | null =
    null

  /**
   * Variable by which the function is derived, counted from 0; a function of one variable has just
   * this one.
   */
  protected indice(): number {
    return 0
  }

  override filled(): void {
    super.filled()
    this.suit()
  }

  /** Follows the formula of the function, which is replaced, never changed. */
  private suit(): void {
    const { made, listeProprietaire: list } = this
    // In a construction, what stands for its sources has no formula.
    const source = this.fonctionAssociee?.calcul ?? null
    // Without a formula to derive, both `calcul` and the key stay as they are.
    if (source === null) return
    if (made?.source === source && made.epoch === epoch && made.unit === list.uniteAngle) return
    this.made = { source, epoch, unit: list.uniteAngle }
    // A function that cannot be derived by this variable still gets a formula, a SansDerivee, so
    // `calcul` is not left null or on an old derivative.
    this.calcul = this.fonctionAssociee.deriveePossible(this.indice())
      ? creeDerivee(source, this.indice())
      : new SansDerivee(list)
  }

  /**
   * Forgetting the key makes `suit` rebuild even when formula, dependencies and angle unit are
   * unchanged.
   */
  override metAJour(): void {
    this.made = null
    this.suit()
  }

  /**
   * Reckons no value, as a function has one only for given arguments. While the function does not
   * exist the old formula is kept, and `suit` catches up once it does.
   */
  override positionne(): void {
    this.existe = this.fonctionAssociee.existe
    if (this.existe) this.suit()
  }

  override estFonctionOuSuite(): boolean {
    return true
  }

  override get chance(): Chance {
    return this.fonctionAssociee.chance
  }

  override nombreVariables(): number {
    return this.fonctionAssociee.nombreVariables()
  }

  override variableFormelle(): readonly string[] | null {
    return this.fonctionAssociee.variableFormelle()
  }

  /**
   * Asks about the derivative's own formula, not that of the function it comes from, since this
   * decides on deriving once more.
   */
  override deriveePossible(index: number): boolean {
    return this.calcul !== null && hasDerivative(this.calcul, index)
  }

  override estConstant(): boolean {
    return this.fonctionAssociee.estConstant()
  }

  override rendValeurFonction(random: boolean, x: number | readonly number[]): number {
    return (this.calcul ?? echec()).resultatFonction(random, x)
  }

  override rendValeurFonctionComplexe(
    random: boolean,
    z: ComplexNumber | readonly ComplexNumber[],
    out: ComplexNumber,
  ): void {
    // A single argument is wrapped, so that realFunctionAt gets an array in both cases.
    const values = z instanceof ComplexNumber ? [z] : z
    realFunctionAt(this.calcul ?? echec(), random, values, out)
  }

  override membreGauche(): CCb | null {
    return this.calcul?.membreGauche() ?? null
  }

  override membreDroit(): CCb | null {
    return this.calcul?.membreDroit() ?? null
  }
}

export class CDerivee extends Derivation {
  static override readonly className = 'CDerivee'
  static readonly countsAs = ['CFonc', 'CCalcul']
  /**
   * Just the reference is stored; the derivative's formula is rebuilt from it by `filled` or
   * `positionne`.
   */
  static override readonly record = fields<CDerivee>(f => [f.ref('fonctionAssociee', 'CFonc')])

  fonctionAssociee!: CFonc

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NDerivee
  }
}

/** The derivative of a function of several variables by one of them. */
export class CDeriveePartielle extends Derivation {
  static override readonly className = 'CDeriveePartielle'
  static readonly countsAs = ['CFoncNVar', 'CCalcul']
  static override readonly record = fields<CDeriveePartielle>(f => [
    f.ref('fonctionAssociee', 'CFoncNVar'),
    f.int('indiceVariableDerivation'),
  ])

  fonctionAssociee!: CFoncNVar
  indiceVariableDerivation = 0

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NDeriveePartielle
  }

  protected override indice(): number {
    return this.indiceVariableDerivation
  }
}

/** The real part of a complex value; base of its imaginary part, modulus and argument. */
export class CPartieReelle extends CCalculAncetre {
  static override readonly className: string = 'CPartieReelle'
  static override readonly record = fields<CPartieReelle>(f => [
    f.ref('complexeAssocie', 'CValDyn'),
  ])

  complexeAssocie!: CValDyn
  /**
   * Reused by each `positionne`, so it holds the last complex value fetched and must not be handed
   * out.
   */
  private readonly z = new ComplexNumber()

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NPartieReelle
  }

  /** The part of a complex number; null where it has none. */
  protected partie(z: ComplexNumber): number | null {
    return z.x
  }

  /**
   * When the part is null `existe` turns false and `valeur` keeps its last number, so readers must
   * look at `existe` first.
   */
  override positionne(): void {
    this.existe = this.complexeAssocie.existe
    if (!this.existe) return
    this.complexeAssocie.rendValeurComplexe(this.z)
    const part = this.partie(this.z)
    this.existe = part !== null
    if (part !== null) this.valeur = part
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }

  override estConstant(): boolean {
    return this.complexeAssocie.estConstant()
  }
}

export class CPartieImaginaire extends CPartieReelle {
  static override readonly className = 'CPartieImaginaire'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NPartieImaginaire
  }

  protected override partie(z: ComplexNumber): number {
    return z.y
  }
}

export class CModule extends CPartieReelle {
  static override readonly className = 'CModule'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NModule
  }

  protected override partie(z: ComplexNumber): number {
    return z.module()
  }
}

export class CArgument extends CPartieReelle {
  static override readonly className = 'CArgument'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NArgument
  }

  protected override partie(z: ComplexNumber): number | null {
    // 0 has no argument: for x = 0 and y = 0 the null makes `positionne` set `existe` to false.
    // Otherwise the angle comes in the figure's unit, so it changes with that unit.
    return z.x === 0 && z.y === 0 ? null : z.argument(this.listeProprietaire.uniteAngle)
  }
}
