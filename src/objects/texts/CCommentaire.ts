import type { CCalcul } from '../../calculation/objects/CCalcul'
import { forgetDependencies } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { numberToLatex } from '../../kernel/base/numbers'
import { CPrototype } from '../../kernel/figure/CPrototype'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { TextWithValues } from '../../kernel/model/listNames'
import { fields } from '../../kernel/model/record'
import { CAffLiePt, estLatex } from './CAffLiePt'

const { NTteValPourComDyn, NTteFoncRouC, NCalcRouC } = CalcNatures

/** #Val(name, decimals, +) and #For(name), on one line. */
const codes = /#(Val|For)\(([^)\n]*)\)/g

const parts = (inside: string) => inside.split(',').map(part => part.trim())

/** A number of decimals as it was typed; what does not begin with one counts as none. */
export function decimales(text: string): number {
  return Math.min(Number.parseInt(text, 10) || 0, 100)
}

/** A typed text as it will be when it has been stored and read again. */
export const texteLu = (text: string) => mergeLatexAccents(text).replace(/\$+/g, '$')

/** A text in which codes show values of the figure. */
export class CCommentaire extends CAffLiePt implements TextWithValues {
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

  /** The text as it was typed. */
  chaineCommentaire = ''
  /** Where the lines lie in their box: left, centred or right. */
  align = 0
  /** The objects that the codes name. */
  listValDynUsed: CElementBase[] = []

  override getNature(): NatureMask {
    return ObjectNatures.NCommentaire
  }

  override filled(): void {
    super.filled()
    if (estLatex(this.chaineCommentaire)) this.listeProprietaire.useLatex = true
    this.metAJour()
  }

  override metAJour(): void {
    const { listeProprietaire: list } = this
    // Within a construction the names mean nothing yet.
    if (!(list instanceof CPrototype || list.enApplication)) this.determineDependances()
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
    let within = impProto !== null
    for (let i = start; i >= 0; i--) {
      const object = list.col[i]
      if (object === impProto) within = false
      if (object.estElementIntermediaire() && !(within && object.impProto === impProto)) continue
      if (object.estDeNatureCalcul(kinds) && object.getNom() === name) return object
    }
    return null
  }

  /** Finds again what the codes name, among the objects before the text. */
  determineDependances(): void {
    const { listeProprietaire: list } = this
    const own = list.indexOf(this.original ?? this)
    this.listValDynUsed = this.objetsNommes((own === -1 ? list.longueur() : own) - 1)
    forgetDependencies()
  }

  protected objetsNommes(start: number): CElementBase[] {
    const found: CElementBase[] = []
    for (const [, code, inside] of this.chaineCommentaire.matchAll(codes)) {
      const value = this.pointeur(NTteValPourComDyn, parts(inside)[0], start)
      if (value !== null && (code === 'Val' || hasFormula(value))) found.push(value)
    }
    return found
  }

  /** The object that a code of this text names. */
  valeurNommee<T extends CElementBase>(name: string, kinds: NatureMask<T>): T | null {
    for (const object of this.listValDynUsed)
      if (object.estDeNatureCalcul(kinds) && object.getNom() === name) return object
    return null
  }

  override rendChaineAffichage(): string {
    const shown = estLatex(this.chaineCommentaire) ? numberToLatex : String
    return this.chaineCommentaire.replace(codes, (typed, code: string, inside: string) => {
      const [name, second = '2', third = ''] = parts(inside)
      const value = this.valeurNommee(name, NTteValPourComDyn)
      if (value === null) return typed
      if (!value.existe) return ''
      if (code === 'For') return hasFormula(value) ? (value as CCalcul).chaineCalcul : ''
      const digits = second === '+' ? 2 : decimales(second)
      const text = shown(value.rendChaineValeurPourCommentaire(digits))
      return (second === '+' || third === '+') && !text.startsWith('-') ? `+ ${text}` : text
    })
  }

  protected override lignes(): readonly string[] {
    return this.chaineAAfficher.split('\n')
  }

  protected override alignementLignes(): number {
    return this.align
  }

  /** Follows the new name of a value; true when the text has changed. */
  remplaceNomValeurDynamique(old: string, name: string): boolean {
    const before = this.chaineCommentaire
    this.chaineCommentaire = before.replace(codes, (typed, code: string, inside: string) => {
      const [first, ...others] = inside.split(',')
      return first.trim() === old ? `#${code}(${[name, ...others].join(',')})` : typed
    })
    return this.chaineCommentaire !== before
  }
}

function hasFormula(value: CElementBase): boolean {
  return value.estDeNatureCalcul(NCalcRouC) || value.estDeNatureCalcul(NTteFoncRouC)
}
