import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CLieuDeBase } from '../display/loci'
import { parcourtUneValeur } from './generatorRun'
import { CPointLie } from './linkedPoints'

/** Base of the points held on a curve: they are where its point would be for another state. */
export abstract class CPointLieLieuAncetre extends CPointLie {
  static override readonly className: string = 'CPointLieLieuAncetre'
  static override readonly record = fields<CPointLieLieuAncetre>(f => [
    f.ref('lieuAssocie', 'CLieuDeBase'),
    // Stored twice; the second one counts.
    f.double('abscisse'),
  ])

  lieuAssocie!: CLieuDeBase

  protected override porteur(): CElementBase {
    return this.lieuAssocie
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const locus = this.lieuAssocie
    const driver = locus.generateur()
    let at: Position | null = null
    // Where the window shows nothing of the curve there is no locus, but the point still has its place.
    if (driver.element.existe)
      parcourtUneValeur(driver, locus.elementsAncetres(), this.abscisse, dimf, () => {
        const { existe, x, y } = locus.pointATracer
        if (existe) at = { x, y }
      })
    this.placeOuAbsent(at, infoRandom, dimf)
  }

  override ajouteAntecedents(list: CListeObjets): void {
    list.add(this.lieuAssocie)
  }

  override abscisseMinimale(): number {
    return this.lieuAssocie.generateur().range()?.[0] ?? 0
  }

  override abscisseMaximale(): number {
    return this.lieuAssocie.generateur().range()?.[1] ?? 0
  }
}

export class CPointLieLieuParPtLie extends CPointLieLieuAncetre {
  static override readonly className = 'CPointLieLieuParPtLie'

  override abscisseVers(dimf: WindowSize, x: number, y: number): number {
    return this.lieuAssocie.valeurVers(x, y, (px, py) => dimf.dansFenetre(px, py))
  }
}

export class CPointLieLieuParVar extends CPointLieLieuAncetre {
  static override readonly className = 'CPointLieLieuParVar'

  override abscisseVers(_dimf: WindowSize, x: number, y: number): number {
    return this.lieuAssocie.valeurVers(x, y, () => true)
  }
}
