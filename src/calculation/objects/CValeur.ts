import { epoch } from '../../kernel/base/dependencyStamp'
import { normalizeAngle } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { COb } from '../../kernel/model/COb'
import { type EmbeddedValue, fields } from '../../kernel/model/record'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { NodeCodes } from '../tree/codes'
import { CConstante } from '../tree/leaves'
import type { CResultatValeur } from '../tree/references'

const isReference = (node: CCb): node is CResultatValeur =>
  node.nature() === NodeCodes.natResultatValeur

/** What values given by formulas share: the formula, and when it must be evaluated. */
abstract class ValeurParFormule extends COb implements EmbeddedValue {
  static override readonly record = fields<ValeurParFormule>(f => [f.framed('calcul')])

  calcul: CCb
  existe = false
  estConst = false
  /**
   * Evaluated at least once, which is enough for a constant as long as the angle unit stays, and the
   * functions that it calls.
   */
  dejaPositionne = false
  private unite = -1
  private epoch = -1

  constructor(list: CListeObjets, calcul: CCb | number = 0) {
    super(list)
    this.calcul = typeof calcul === 'number' ? new CConstante(list, calcul) : calcul
  }

  /** Evaluates the formula; false when the result is no finite number. Failures are caught here. */
  protected abstract evalue(infoRandom: boolean): boolean
  protected abstract oublie(): void
  protected abstract reprend(source: this): void

  positionne(infoRandom: boolean): void {
    const { listeProprietaire: list } = this
    const { uniteAngle } = list
    if (this.epoch !== epoch) {
      this.epoch = epoch
      this.estConst = this.calcul.estConstant()
      this.dejaPositionne = false
    }
    if (this.dejaPositionne && this.estConst && this.unite === uniteAngle) return
    this.unite = uniteAngle
    list.initialiseNombreIterations()
    this.existe = this.calcul.existe()
    if (!this.existe) return
    try {
      this.existe = this.evalue(infoRandom)
    } catch {
      this.existe = false
    }
    if (!this.existe) this.oublie()
    this.dejaPositionne = true
  }

  estConstant(): boolean {
    return this.estConst
  }

  depDe(element: COb): boolean {
    return this.calcul.depDe(element)
  }

  dependDePourBoucle(element: COb): boolean {
    return this.calcul.dependDePourBoucle(element)
  }

  tireAuSort(): void {
    this.calcul.tireAuSort()
  }

  protected abstract memeValeur(other: this): boolean

  /** Whether both are the same constant. */
  confonduAvec(other: this): boolean {
    if (!this.dejaPositionne) this.positionne(false)
    if (!other.dejaPositionne) other.positionne(false)
    return this.estConst && other.estConst && this.memeValeur(other)
  }

  /** The formula as text. */
  chaineInfo(): string {
    return this.calcul.chaineTapee()
  }

  getClone(source: CListeObjets, target: CListeObjets): this {
    const type = this.constructor as new (list: CListeObjets, calcul: CCb) => this
    const clone = new type(target, this.calcul.getClone(source, target))
    clone.existe = this.existe
    clone.estConst = this.estConst
    clone.dejaPositionne = this.dejaPositionne
    clone.unite = this.unite
    clone.epoch = this.epoch
    clone.reprend(this)
    return clone
  }
}

/** A number that an object takes from a formula: a radius, an abscissa, a weight. */
export class CValeur extends ValeurParFormule {
  static override readonly className: string = 'CValeur'

  valeur: number

  constructor(list: CListeObjets, calcul: CCb | number = 0) {
    super(list, calcul)
    this.valeur = typeof calcul === 'number' ? calcul : 0
  }

  protected override evalue(infoRandom: boolean): boolean {
    this.valeur = this.calcul.resultat(infoRandom)
    return Number.isFinite(this.valeur)
  }

  protected override oublie(): void {
    this.valeur = 0
  }

  protected override reprend({ valeur }: this): void {
    this.valeur = valeur
  }

  protected override memeValeur(other: this): boolean {
    return this.valeur === other.valeur
  }

  /** The same constant, or a reference to the same object. */
  override confonduAvec(other: this): boolean {
    const [a, b] = [this.calcul, other.calcul]
    const sameObject = isReference(a) && isReference(b) && a.valeurAssociee === b.valeurAssociee
    return sameObject || super.confonduAvec(other)
  }

  rendValeur(): number {
    return this.valeur
  }

  /** Fixes the value, dropping the formula. */
  donneValeur(valeur: number): void {
    this.calcul = new CConstante(this.listeProprietaire, valeur)
    this.valeur = valeur
    this.existe = true
    this.estConst = true
    this.dejaPositionne = true
  }
}

/** An angle in the figure's angle unit. */
export class CValeurAngle extends CValeur {
  static override readonly className = 'CValeurAngle'

  rendValeurRadian(): number {
    const degrees = this.listeProprietaire.uniteAngle === 1
    return normalizeAngle(degrees ? (this.valeur * Math.PI) / 180 : this.valeur)
  }
}

/** A complex number that an object takes from a formula, such as the affix of a point. */
export class CValeurComp extends ValeurParFormule {
  static override readonly className = 'CValeurComp'

  readonly valeurComplexe = new ComplexNumber()

  protected override evalue(infoRandom: boolean): boolean {
    this.calcul.resultatComplexe(infoRandom, this.valeurComplexe)
    return Number.isFinite(this.valeurComplexe.x) && Number.isFinite(this.valeurComplexe.y)
  }

  protected override oublie(): void {
    this.valeurComplexe.set(0, 0)
  }

  protected override reprend({ valeurComplexe: z }: this): void {
    this.valeurComplexe.set(z.x, z.y)
  }

  protected override memeValeur({ valeurComplexe: z }: this): boolean {
    return this.valeurComplexe.x === z.x && this.valeurComplexe.y === z.y
  }

  rendValeurComplexe(out: ComplexNumber): void {
    out.set(this.valeurComplexe.x, this.valeurComplexe.y)
  }
}
