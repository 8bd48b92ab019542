import { straight } from '../../calculation/language/CalcParser'
import type { CCalcul } from '../../calculation/objects/CCalcul'
import { forgetDependencies } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { numberToLatex } from '../../kernel/base/numbers'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { held, released } from './arabicNumbers'
import { CAffLiePt, estLatex } from './CAffLiePt'

const { NTteValPourComDyn, NTteValROuC, NTteFoncRouC, NCalcRouC } = CalcNatures

/** #Val(name, decimals, +) and #For(name), on one line. */
const codes = /#(Val|For)\(([^)\n]*)\)/g

/** Coordinates, as constructions write them with the decimal point: a comma keeps no others apart. */
const coordinates = /(\(#Val\([^)\n]*\)),(?= #Val\([^)\n]*\)\))/g

const parts = (inside: string) => inside.split(',').map(part => part.trim())

/** A number of decimals as it was typed; what does not begin with one counts as none. */
export function decimales(text: string): number {
  return Math.min(Number.parseInt(text, 10) || 0, 100)
}

/** A typed text as it will be when it has been stored and read again. */
export const texteLu = (text: string) => mergeLatexAccents(text).replace(/\$+/g, '$')

/** A name within a text, and where it begins. */
interface Nom {
  readonly name: string
  readonly at: number
}

/** One that a code may mean something by. */
export interface Appel extends Nom {
  /** The object of that name at or before a position of the list. */
  designe(start: number): CElementBase | null
}

/** A name between blanks, in a part of a text that begins at a place. */
export const nomDans = (part: string, from: number): Nom => ({
  name: part.trim(),
  at: from + part.length - part.trimStart().length,
})

/** A text in which codes show values of the figure. */
export class CCommentaire extends CAffLiePt {
  static override readonly className: string = 'CCommentaire'
  static override readonly leastVersion = 3
  static override readonly record = fields<CCommentaire>(f => [
    f.custom({
      name: 'chaineCommentaire',
      read(text, stream) {
        text.chaineCommentaire = texteLu(stream.readUTF())
      },
      write: (text, stream) => stream.writeUTF(text.chaineCommentaire),
    }),
    f.custom({
      name: 'align',
      read(text, stream) {
        text.align = text.nVersion >= 3 ? stream.readWhole() : text.alignementHorizontal
      },
      write: (text, stream) => stream.writeInt(text.align),
    }),
    f.alsoDependsOn(text => text.listValDynUsed),
  ])

  private texte = ''
  /** Where the lines lie in their box: left, centred or right. */
  align = 0
  /** The objects that the codes name. */
  listValDynUsed: readonly CElementBase[] = []
  /** By which names they do so. */
  private nomsUtilises: readonly Nom[] = []

  /** The text as it was typed; its codes name objects as these are called now. */
  get chaineCommentaire(): string {
    this.suitNoms()
    return this.texte
  }

  set chaineCommentaire(text: string) {
    this.texte = text
    this.listValDynUsed = []
  }

  override getNature(): NatureMask {
    return ObjectNatures.NCommentaire
  }

  override filled(): void {
    super.filled()
    if (estLatex(this.chaineCommentaire)) this.listeProprietaire.useLatex = true
    this.metAJour()
  }

  /** Where a construction is applied, its objects are called otherwise. */
  override getClone(source: CListeObjets, target: CListeObjets): this {
    const copy = super.getClone(source, target)
    if (!source.isConstruction) return copy
    this.designe(this.index - 1)
    copy.listValDynUsed = this.listValDynUsed.map(
      object => target.get(source.indexOf(object)) as CElementBase,
    )
    copy.nomsUtilises = this.nomsUtilises
    return copy
  }

  override metAJour(): void {
    const { listeProprietaire: list } = this
    // Within a construction nothing is shown.
    if (!list.isConstruction && !list.enApplication) this.determineDependances()
  }

  donneChaine(text: string): void {
    this.chaineCommentaire = text
  }

  placeEn(x: number, y: number): void {
    this.placeNom(x, y)
  }

  /**
   * The nearest object of a kind and name before a position. What a construction keeps to itself is
   * seen by the texts of the same application only, which look there first.
   */
  protected pointeur<T extends CElementBase>(
    kinds: NatureMask<T>,
    name: string,
    start: number,
  ): T | null {
    const { impProto, listeProprietaire: list } = this
    // Tablets write curved apostrophes.
    const names = [name, straight(name)]
    let within = impProto !== null
    for (let i = start; i >= 0; i--) {
      const object = list.col[i]
      if (object === impProto) within = false
      if (object.estElementIntermediaire() && !(within && object.impProto === impProto)) continue
      if (object.estDeNatureCalcul(kinds) && names.includes(object.getNom())) return object
    }
    return null
  }

  /** Finds again what the codes name, among the objects before the text. */
  determineDependances(): void {
    const { listeProprietaire: list } = this
    const own = list.indexOf(this.original ?? this)
    this.designe((own === -1 ? list.longueur() : own) - 1)
    forgetDependencies()
  }

  private designe(start: number): void {
    this.suitNoms()
    const found = [...this.appels(this.texte)].flatMap(appel => {
      const object = appel.designe(start)
      return object === null ? [] : [{ ...appel, object }]
    })
    this.listValDynUsed = found.map(({ object }) => object)
    this.nomsUtilises = found
  }

  /** The names in the codes of a text, in their order. */
  protected *appels(text: string): Generator<Appel> {
    for (const { 1: code, 2: inside, index } of text.matchAll(codes)) {
      const nom = nomDans(inside.split(',')[0], index + code.length + 2)
      const designe = (start: number) => {
        const value = this.pointeur(NTteValPourComDyn, nom.name, start)
        return value !== null && (code === 'Val' || hasFormula(value)) ? value : null
      }
      yield { ...nom, designe }
    }
  }

  /** What codes call an object. */
  protected nomDe(object: CElementBase): string {
    return object.getNom()
  }

  private suitNoms(): void {
    const { listValDynUsed: objects, nomsUtilises: names } = this
    if (objects.every((object, i) => this.nomDe(object) === names[i].name)) return
    let shift = 0
    this.nomsUtilises = objects.map((object, i) => {
      const before = names[i].name
      const name = this.nomDe(object) || before
      const at = names[i].at + shift
      this.texte = this.texte.slice(0, at) + name + this.texte.slice(at + before.length)
      shift += name.length - before.length
      return { name, at }
    })
  }

  /** The object that a code of this text names. */
  valeurNommee<T extends CElementBase>(name: string, kinds: NatureMask<T>): T | null {
    for (const object of this.listValDynUsed)
      if (object.estDeNatureCalcul(kinds) && object.getNom() === name) return object
    return null
  }

  override rendChaineAffichage(): string {
    const { chaineCommentaire, impProto, listeProprietaire: list } = this
    const shown = estLatex(chaineCommentaire) ? numberToLatex : held
    // What a user has typed stays.
    const isGiven = impProto !== null && !list.decimalDot
    const text = isGiven ? chaineCommentaire.replace(coordinates, '$1 ;') : chaineCommentaire
    const withValues = text.replace(codes, (typed, code: string, inside: string) => {
      const [name, second = '2', third = ''] = parts(inside)
      const value = this.valeurNommee(name, code === 'Val' ? NTteValROuC : NTteValPourComDyn)
      // Matrices and functions are no numbers.
      if (value === null) return typed
      if (!value.existe) return ''
      if (code === 'For') return hasFormula(value) ? (value as CCalcul).chaineCalcul : ''
      const digits = second === '+' ? 2 : decimales(second)
      const number = value.rendChaineValeurPourCommentaire(digits)
      const hasPlus = (second === '+' || third === '+') && !number.startsWith('-')
      return shown(hasPlus ? `+ ${number}` : number)
    })
    return released(withValues)
  }

  protected override lignes(): readonly string[] {
    return this.chaineAAfficher.split('\n')
  }

  protected override alignementLignes(): number {
    return this.align
  }
}

function hasFormula(value: CElementBase): boolean {
  return value.estDeNatureCalcul(NCalcRouC) || value.estDeNatureCalcul(NTteFoncRouC)
}
