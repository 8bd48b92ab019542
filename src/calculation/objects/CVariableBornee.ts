import { CalcNatures } from '../../kernel/base/kinds'
import { fields } from '../../kernel/model/record'
import { CValDyn } from './CValDyn'

/** A number that the user changes between two bounds; it can have a panel in the figure. */
export class CVariableBornee extends CValDyn {
  static override readonly className = 'CVariableBornee'
  static override readonly record = fields<CVariableBornee>(f => [
    f.utf('nomCalcul'),
    f.double('valeur'),
    f.double('valeurMini'),
    f.double('valeurMaxi'),
    f.double('valeurPas'),
    f.bool('dialogueAssocie'),
    f.utf('chaineValeurMini'),
    f.utf('chaineValeurMaxi'),
    f.utf('chaineValeurPas'),
  ])

  nomCalcul = ''
  valeurMini = 0
  valeurMaxi = 10
  valeurPas = 1
  /** The bounds and the step as they were typed. */
  chaineValeurMini = ''
  chaineValeurMaxi = ''
  chaineValeurPas = ''
  /** Shows its panel in the figure. */
  dialogueAssocie = false

  // The panel, while there is one
  foreignElt: SVGForeignObjectElement | null = null
  editeur: HTMLInputElement | null = null

  override getNatureCalcul() {
    return CalcNatures.NVariable
  }

  override getNom(): string {
    return this.nomCalcul
  }

  donneNom(name: string): void {
    this.nomCalcul = name
  }

  override setClone(other: CVariableBornee): void {
    super.setClone(other)
    this.valeurMini = other.valeurMini
    this.valeurMaxi = other.valeurMaxi
    this.valeurPas = other.valeurPas
  }

  /** Sets the value, between the bounds or not: loci and macros go their own ways. */
  donneValeur(value: number): void {
    this.valeur = value
  }

  incremente(): void {
    this.avance(this.valeurPas)
  }

  decremente(): void {
    this.avance(-this.valeurPas)
  }

  /** A step that ends past a bound by rounding alone ends on it; any other is not taken. */
  private avance(step: number): void {
    const { valeurMini, valeurMaxi } = this
    const next = this.valeur + step
    const tolerance = 1e-9 * Math.abs(step)
    if (next >= valeurMini - tolerance && next <= valeurMaxi + tolerance)
      this.valeur = Math.min(Math.max(next, valeurMini), valeurMaxi)
  }

  override hasComponent(): boolean {
    return this.dialogueAssocie
  }

  override deleteComponent(): void {
    this.foreignElt?.remove()
    this.foreignElt = null
    this.editeur = null
  }

  updateDisplay(): void {
    if (this.editeur !== null)
      this.editeur.value = `${this.nomCalcul} = ${this.rendChaineValeur(12)}`
  }
}
