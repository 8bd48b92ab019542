import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { type Appel, CCommentaire, nomDans } from './CCommentaire'
import { latexCodes, remplaceCode } from './latexCodes'

const names = latexCodes.map(code => code.name).join('|')
/** A code up to the end of its first argument. */
const naming = new RegExp(`\\\\(${names}|Lat)( *\\{)([^}]*)\\}`, 'g')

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

  /** Other texts are named by their tags. */
  protected override nomDe(object: CElementBase): string {
    return object instanceof CLatex ? object.tag : super.nomDe(object)
  }

  protected override *appels(text: string): Generator<Appel> {
    for (const { 1: code, 2: brace, 3: inside, index } of text.matchAll(naming)) {
      const [first, second] = inside.split(',')
      const from = index + 1 + code.length + brace.length
      const nom = nomDans(first, from)
      const { kinds } = latexCodes.find(({ name }) => name === code) ?? latexCodes[0]
      const designe = (start: number) =>
        code === 'Lat' ? this.latexDeTag(nom.name, start) : this.pointeur(kinds, nom.name, start)
      yield { ...nom, designe }
      if (code !== 'FracRed' || second === undefined) continue
      const other = nomDans(second, from + first.length + 1)
      yield {
        ...other,
        designe: start => this.pointeur(CalcNatures.NTteValRPourComDyn, other.name, start),
      }
    }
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
}
