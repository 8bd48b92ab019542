import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CCommentaire } from './CCommentaire'
import { latexCodes, remplaceCode } from './latexCodes'

const names = latexCodes.map(code => code.name).join('|')
/** A code up to the end of its first argument. */
const namedValue = new RegExp(`\\\\(${names})\\{([^}]*)\\}`, 'g')

/** A text that is LaTeX as a whole; codes in it show values, formulas and other LaTeX texts. */
export class CLatex extends CCommentaire {
  static override readonly className = 'CLatex'

  override isLatex = true

  override getNature(): NatureMask {
    return ObjectNatures.NLatex
  }

  override filled(): void {
    super.filled()
    this.listeProprietaire.useLatex = true
  }

  override setClone(other: CLatex): void {
    super.setClone(other)
    this.isLatex = true
  }

  protected override objetsNommes(start: number): CElementBase[] {
    const found: CElementBase[] = []
    const add = (object: CElementBase | null) => {
      if (object !== null) found.push(object)
    }
    const text = this.chaineCommentaire.replaceAll(' ', '')
    for (const [, code, inside] of text.matchAll(namedValue)) {
      const { kinds } = latexCodes.find(({ name }) => name === code) ?? latexCodes[0]
      const [first, second] = inside.split(',')
      add(this.pointeur(kinds, first, start))
      if (code === 'FracRed' && second !== undefined)
        add(this.pointeur(CalcNatures.NTteValRPourComDyn, second, start))
    }
    for (const [, tag] of text.matchAll(/\\Lat\{([^}]*)\}/g)) add(this.latexDeTag(tag, start))
    return found
  }

  /** The first LaTeX text with a tag before a position. */
  private latexDeTag(tag: string, end: number): CLatex | null {
    const before = this.listeProprietaire.col.slice(0, end + 1)
    const found = before.find(object => object instanceof CLatex && object.tag === tag)
    return tag === '' ? null : ((found as CLatex | undefined) ?? null)
  }

  /** The LaTeX with its codes replaced; without a known value it stays as it was typed. */
  override rendChaineAffichage(): string {
    if (this.listValDynUsed.length === 0) return this.chaineCommentaire
    let text = this.chaineCommentaire
    for (const code of latexCodes)
      text = remplaceCode(text, code, groups => {
        try {
          return code.replace(groups, (name, kinds) => this.valeurNommee(name, kinds))
        } catch {
          return null
        }
      })
    return remplaceCode(text, { name: 'Lat', groups: 1 }, ([tag]) => {
      const other = this.listValDynUsed.find(o => o instanceof CLatex && o.tag === tag.trim())
      if (other === undefined) return null
      return other.existe ? ` ${(other as CLatex).chaineLatex} ` : '  '
    })
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.positionnePourIm(infoRandom, dimf)
    this.donneLatex(this.rendChaineAffichage())
    this.chaineAAfficher = this.chaineLatex
  }

  /** Hidden texts are typeset only for a duplicate that shows them. */
  override setReady4Typesetting(evenMasked = false): void {
    if (evenMasked || !this.masque || this.hasDuplicate) this.typeset()
  }

  override setReady4TypesettingUpdate(): boolean {
    return (!this.masque || this.hasDuplicate) && super.setReady4TypesettingUpdate()
  }

  override remplaceNomValeurDynamique(old: string, name: string): boolean {
    const before = this.chaineCommentaire
    const pattern = new RegExp(`(\\\\(?:${names}) *\\{)([^}]*)(?=\\})`, 'g')
    this.chaineCommentaire = before.replace(pattern, (_, opening: string, inside: string) => {
      const both = opening.startsWith('\\FracRed')
      const renamed = inside
        .split(',')
        .map((part, i) => (part.trim() === old && (i === 0 || (both && i === 1)) ? name : part))
      return opening + renamed.join(',')
    })
    return this.chaineCommentaire !== before
  }
}
