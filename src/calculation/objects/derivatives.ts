import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { creeDerivee } from '../language/derivative'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { Operators } from '../tree/codes'
import { CConstante } from '../tree/leaves'
import { COperation } from '../tree/operators'
import type { CFonc, CFoncNVar } from './CCalcul'
import { CCalculAncetre, type CValDyn } from './CValDyn'

/** Base of the functions whose formula is the derivative of another's. */
abstract class Derivation extends CCalculAncetre {
  abstract readonly fonctionAssociee: CCalculAncetre
  /** The derived function's formula when `calcul` was made from it. */
  private derivedFrom: CCb | null = null

  protected indice(): number {
    return 0
  }

  /** Follows the formula of the function: that is replaced, never changed. */
  private suit(): void {
    const source = this.fonctionAssociee.calcul
    if (source === this.derivedFrom) return
    this.derivedFrom = source
    const list = this.listeProprietaire
    const derivable = source !== null && this.fonctionAssociee.deriveePossible(this.indice())
    this.calcul = derivable
      ? creeDerivee(source, this.indice())
      : new COperation(list, Operators.Divi, new CConstante(list, 1), new CConstante(list, 0))
  }

  override metAJour(): void {
    // The angle unit and called functions have their part in a derivative too.
    this.derivedFrom = null
    this.suit()
  }

  override positionne(): void {
    this.existe = this.fonctionAssociee.existe
    if (this.existe) this.suit()
  }

  override positionneFull(): void {
    this.derivedFrom = null
    this.positionne()
  }

  reconstruitChaineCalcul(): void {}

  override estFonctionOuSuite(): boolean {
    return true
  }

  override nombreVariables(): number {
    return this.fonctionAssociee.nombreVariables()
  }

  override variableFormelle(): readonly string[] | null {
    return this.fonctionAssociee.variableFormelle()
  }

  override deriveePossible(index: number): boolean {
    this.suit()
    return this.calcul?.deriveePossible(index) ?? false
  }

  override estConstant(): boolean {
    return this.fonctionAssociee.estConstant()
  }

  override rendValeurFonction(random: boolean, x: number | readonly number[]): number {
    this.suit()
    return (this.calcul as CCb).resultatFonction(random, x)
  }

  override rendValeurFonctionComplexe(
    random: boolean,
    z: ComplexNumber | readonly ComplexNumber[],
    out: ComplexNumber,
  ): void {
    this.suit()
    const values = z instanceof ComplexNumber ? [z] : z
    ;(this.calcul as CCb).resultatFonctionComplexe(random, values, out)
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
  static override readonly record = fields<CDerivee>(f => [f.ref('fonctionAssociee', 'CFonc')])

  fonctionAssociee!: CFonc

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NDerivee
  }
}

/** The derivative of a function of several variables by one of them. */
export class CDeriveePartielle extends Derivation {
  static override readonly className = 'CDeriveePartielle'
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
  private readonly z = new ComplexNumber()

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NPartieReelle
  }

  /** The part of a complex number; null where it has none. */
  protected partie(z: ComplexNumber): number | null {
    return z.x
  }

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
    return z.x === 0 && z.y === 0 ? null : z.argument(this.listeProprietaire.uniteAngle)
  }
}
