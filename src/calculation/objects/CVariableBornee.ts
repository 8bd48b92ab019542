import { CalcNatures } from '../../kernel/base/kinds'
import { stepped } from '../../kernel/base/numbers'
import { fields } from '../../kernel/model/record'
import { CValDyn } from './CValDyn'
import { createPanel } from './variablePanel'

type Range = Readonly<Pick<CVariableBornee, 'valeurMini' | 'valeurMaxi' | 'valeurPas'>>

/** A value in the range of a variable, null for one outside; off a bound by rounding alone, it is that. */
export function enBornes(value: number, { valeurMini, valeurMaxi, valeurPas }: Range) {
  const tolerance = 1e-9 * Math.abs(valeurPas)
  if (!(value >= valeurMini - tolerance && value <= valeurMaxi + tolerance)) return null
  if (value < valeurMini + tolerance) return valeurMini
  return value > valeurMaxi - tolerance ? valeurMaxi : value
}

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
    this.valeur = this.apres(1) ?? this.valeur
  }

  decremente(): void {
    this.valeur = this.apres(-1) ?? this.valeur
  }

  /** Whether a step up (1) or down (-1) stays between the bounds. */
  peutAvancer(direction: 1 | -1): boolean {
    return this.existe && this.apres(direction) !== null
  }

  /** No step leaves the range. */
  private apres(direction: 1 | -1): number | null {
    return enBornes(stepped(this.valeur, direction * this.valeurPas), this)
  }

  override hasComponent(): boolean {
    return this.dialogueAssocie
  }

  /** Builds the panel, above those of `k` other variables. */
  creeDiv(k: number): void {
    createPanel(this, k)
  }

  override deleteComponent(): void {
    this.foreignElt?.remove()
    this.foreignElt = null
    this.editeur = null
  }

  updateDisplay(): void {
    if (this.editeur === null) return
    const text = `${this.nomCalcul} = ${this.rendChaineValeur(12)}`
    this.editeur.value = text
    this.editeur.title = text
  }
}
