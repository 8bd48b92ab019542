/*
 * Shows a value between two fixed texts that may mention the points it is measured on. Loading
 * notes the names of these points; each positioning compares them with the current names and
 * rewrites the texts if they differ, before the existence of the value is looked at. The displayed
 * string is then put together from the texts and the formatted number, as LaTeX or as plain text.
 */
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { convRadianEnDegre, uniteRadian } from '../../kernel/base/constants'
import { CalcNatures, NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { formatNumber, numberToLatex } from '../../kernel/base/numbers'
import type { WindowSize } from '../../kernel/base/values'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { held, released } from './arabicNumbers'
import { CAffLiePt, estLatex } from './CAffLiePt'

const anAngle = NatureMask.or(CalcNatures.NMesureAngleNonOriente, CalcNatures.NMesureAngleOriente)

/** A text in which points that stand together as a word have other names. */
function renomme(text: string, points: string, now: string): string {
  // Primes and digits count as part of a name: AB is replaced in "AB = " but not in "ABC", "AB'"
  // or "AB1".
  const letter = String.raw`[\p{L}\d'"]`
  return text.replace(new RegExp(`(?<!${letter})${points}(?!${letter})`, 'gu'), now)
}

/** A value with a text before and after it. */
export class CValeurAffichee extends CAffLiePt {
  static override readonly className = 'CValeurAffichee'
  static override readonly record = fields<CValeurAffichee>(f => [
    f.utf('enTete'),
    f.utf('postChaine'),
    f.byte('nombreDecimales'),
    f.ref('valeurAssociee', 'CValDyn'),
  ])

  valeurAssociee!: CValDyn
  enTete = ''
  postChaine = ''
  /** Most decimals shown. */
  nombreDecimales = 2
  /** The points of the value, as these texts may call them. */
  private points = ''

  override getNature(): NatureMask {
    return ObjectNatures.NValeurAffichee
  }

  override filled(): void {
    super.filled()
    this.points = this.valeurAssociee.nomDesPoints()
    this.enTete = mergeLatexAccents(this.enTete)
    this.postChaine = mergeLatexAccents(this.postChaine)
    // The opening and closing signs stand in different texts, so both are tested.
    if (this.enTete.startsWith('$') && this.postChaine.endsWith('$'))
      this.listeProprietaire.useLatex = true
  }

  override getClone(source: CListeObjets, target: CListeObjets): this {
    const copy = super.getClone(source, target)
    // The copied texts still use these names. With an empty string, the first positioning of the
    // copy would only note the current names and leave old ones in its texts.
    copy.points = this.points
    return copy
  }

  /**
   * When the points go from AB to AC, "AB = " becomes "AC = ". The names are noted even when there
   * were none before, so that a later change can be followed.
   */
  private suitNoms(): void {
    const { points, enTete, postChaine, valeurAssociee } = this
    const now = valeurAssociee.nomDesPoints()
    if (now === points) return
    this.points = now
    // An empty name would match between characters that are not letters, and the new name would be
    // inserted there.
    if (points === '') return
    this.enTete = renomme(enTete, points, now)
    this.postChaine = renomme(postChaine, points, now)
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    // Comes before the test of existence, so the texts keep up with new names even while the value
    // does not exist.
    this.suitNoms()
    this.existe = this.valeurAssociee.existe
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  /** A measured angle before "°" is in degrees, though the figure has come to count in radians. */
  private estEnDegres(): boolean {
    const { valeurAssociee, postChaine, listeProprietaire: list } = this
    // Only a text that begins with the degree sign counts; one with a space before it leaves the
    // value in radians.
    if (list.uniteAngle !== uniteRadian || !postChaine.startsWith('°')) return false
    return valeurAssociee.estDeNatureCalcul(anAngle)
  }

  override rendChaineAffichage(): string {
    const { valeurAssociee: value, nombreDecimales, enTete, postChaine } = this
    const list = this.listeProprietaire
    // Complex values are taken first. A right angle held as about 1.5708 radians is multiplied up
    // to 90 before rounding, so the decimals apply to degrees.
    const text = value.estDeNatureCalcul(CalcNatures.NTteValC)
      ? value.rendChaineValeurComplexe(nombreDecimales)
      : this.estEnDegres()
        ? formatNumber(value.rendValeur() * convRadianEnDegre, nombreDecimales, list.decimalDot)
        : value.rendChaineValeur(nombreDecimales)
    // The joined text decides whether this is LaTeX, because its signs can come from either side.
    // The number alone is then converted and joined again, which leaves the typed texts as they
    // are.
    const around = (number: string) => enTete + number + postChaine
    return estLatex(around(text)) ? around(numberToLatex(text)) : released(around(held(text)))
  }
}
