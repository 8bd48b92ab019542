import type { CValDyn } from '../../calculation/objects/CValDyn'
import { convRadianEnDegre, uniteRadian } from '../../kernel/base/constants'
import { CalcNatures, NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { formatNumber, numberToLatex } from '../../kernel/base/numbers'
import type { WindowSize } from '../../kernel/base/values'
import { fields } from '../../kernel/model/record'
import { CAffLiePt, estLatex } from './CAffLiePt'

const anAngle = NatureMask.or(CalcNatures.NMesureAngleNonOriente, CalcNatures.NMesureAngleOriente)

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

  override getNature(): NatureMask {
    return ObjectNatures.NValeurAffichee
  }

  override filled(): void {
    super.filled()
    this.enTete = mergeLatexAccents(this.enTete)
    this.postChaine = mergeLatexAccents(this.postChaine)
    if (this.enTete.startsWith('$') && this.postChaine.endsWith('$'))
      this.listeProprietaire.useLatex = true
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.existe = this.valeurAssociee.existe
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  /** A measured angle before "°" is in degrees, though the figure has come to count in radians. */
  private estEnDegres(): boolean {
    const { valeurAssociee, postChaine, listeProprietaire: list } = this
    if (list.uniteAngle !== uniteRadian || !postChaine.startsWith('°')) return false
    return valeurAssociee.estDeNatureCalcul(anAngle)
  }

  override rendChaineAffichage(): string {
    const { valeurAssociee: value, nombreDecimales, enTete, postChaine } = this
    const list = this.listeProprietaire
    const text = value.estDeNatureCalcul(CalcNatures.NTteValC)
      ? value.rendChaineValeurComplexe(nombreDecimales)
      : this.estEnDegres()
        ? formatNumber(value.rendValeur() * convRadianEnDegre, nombreDecimales, list.decimalDot)
        : value.rendChaineValeur(nombreDecimales)
    const around = (number: string) => enTete + number + postChaine
    return around(estLatex(around(text)) ? numberToLatex(text) : text)
  }
}
