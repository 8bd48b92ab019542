import { formatNumber } from '../../kernel/base/numbers'
import { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { genereNomPourCalcul } from '../language/names'
import type { CCb, MatrixValue } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { echec } from '../tree/failure'
import type { Chance } from '../tree/randomCalls'

/** Base of every object of a figure that has a value. */
export class CValDyn extends CElementBase {
  static override readonly className: string = 'CValDyn'

  /** The last value computed. */
  valeur = 0

  rendValeur(): number {
    return this.valeur
  }

  override setClone(other: CValDyn): void {
    super.setClone(other)
    this.valeur = other.valeur
  }

  rendValeurComplexe(out: ComplexNumber): void {
    out.set(this.rendValeur(), 0)
  }

  /** The value in matrix formulas; a matrix for matrix objects. */
  rendValeurMat(): MatrixValue {
    return this.rendValeur()
  }

  rendChaineValeur(decimals: number): string {
    return formatNumber(this.rendValeur(), decimals, this.listeProprietaire.decimalDot)
  }

  rendChaineValeurComplexe(decimals: number): string {
    const z = new ComplexNumber()
    this.rendValeurComplexe(z)
    const text = z.chaineValeurComplexe(decimals)
    return this.listeProprietaire.decimalDot ? text : text.replaceAll('.', ',')
  }

  /** The value as texts of the figure show it. */
  rendChaineValeurPourCommentaire(decimals: number): string {
    return this.rendChaineValeur(decimals)
  }

  /** The name, in all the ways in which it can be written. */
  noms(): readonly string[] {
    return [this.getNom()]
  }

  /** The points by which readers know it, "" for a value with a name of its own. */
  nomDesPoints(): string {
    return ''
  }

  /** How formulas call it. */
  nomDansFormules(): string {
    return this.getNom()
  }

  chaineEgaleANom(text: string): boolean {
    return this.noms().includes(text)
  }

  /** Length of the object's name where it stands at a place of a text, else 0. */
  longueurNomDans(text: string, from: number): number {
    const name = this.getNom()
    return text.startsWith(name, from) ? name.length : 0
  }

  nomCommencePar(prefix: string): boolean {
    return this.getNom().startsWith(prefix)
  }

  /** Called with arguments in formulas, as functions and sequences are. */
  estFonctionOuSuite(): boolean {
    return false
  }

  /** What it makes of random numbers where it is called. */
  get chance(): Chance {
    return 'none'
  }

  estMatrice(): boolean {
    return false
  }

  /** The two sides of the formula, where there is one. */
  membreGauche(): CCb | null {
    return null
  }

  membreDroit(): CCb | null {
    return null
  }

  estConstant(): boolean {
    return false
  }
}

/** Base of the values that have a name. */
export class CCalculAncetre extends CValDyn {
  static override readonly className: string = 'CCalculAncetre'
  static override readonly record = fields<CCalculAncetre>(f => [
    f.custom({
      name: 'nomCalcul',
      read(object, stream, list) {
        object.nomCalcul =
          object.nVersion >= object.versionAvecNom
            ? stream.readUTF()
            : genereNomPourCalcul(list, object.debutNom())
      },
      write: (object, stream) => stream.writeUTF(object.nomCalcul),
    }),
  ])

  nomCalcul = ''

  /** First class version whose records hold the name: some measures had none at first. */
  get versionAvecNom(): number {
    return 1
  }

  /** Beginning of the names given to unnamed objects of the class. */
  debutNom(): string {
    return 'val'
  }

  /** The formula, for those that have one. */
  calcul: CCb | null = null

  override getNom(): string {
    return this.nomCalcul
  }

  donneNom(name: string): void {
    this.nomCalcul = name
  }

  nombreVariables(): number {
    return 0
  }

  /** Value for given arguments; what is no function ignores them. */
  rendValeurFonction(_random: boolean, _x: number | readonly number[]): number {
    return this.rendValeur()
  }

  rendValeurFonctionComplexe(
    _random: boolean,
    _z: ComplexNumber | readonly ComplexNumber[],
    _out: ComplexNumber,
  ): void {
    echec()
  }

  deriveePossible(_index: number): boolean {
    return true
  }

  /** Stands for the object in formulas that show their values. */
  avecValeursRemplacees(_fractions: boolean): CCalculAncetre {
    return this
  }

  /** Names of the variables that the formula is written in. */
  variableFormelle(): readonly string[] | null {
    return null
  }
}
