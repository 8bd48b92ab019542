import { colorFromString } from '../kernel/base/colors'
import { defaultFillOpacity } from '../kernel/base/constants'
import { FillStyles, PointMotifs } from '../kernel/base/styles'
import { Looks } from '../tools/looks'
import type { Tool } from '../tools/Tool'
import type { KvxApp } from './KvxApp'

/** The looks that the user has chosen in the style panel. */
export class Styles extends Looks {
  private readonly app: KvxApp
  private before: Tool['starts'] = {}

  constructor(app: KvxApp) {
    super()
    this.app = app
    const { dys, stylePointCroix } = app.options
    if (dys) {
      this.thickness = 2
      this.tailleNom = 22
      this.stylePoint = PointMotifs.grandRond
    }
    if (stylePointCroix) this.stylePoint = PointMotifs.grandMult
  }

  protected override get list() {
    return this.app.listePr
  }

  /** The active colour as pages write it. */
  get couleur(): string {
    return this.couleurActive.hex()
  }

  set couleur(text: string) {
    this.couleurActive = colorFromString(text)
  }

  /**
   * Surfaces are made light, unless they are hatched or the user has chosen otherwise; all else is opaque.
   * What a tool has chosen for itself ends with it.
   */
  begin({ styles = [], starts = {}, dresses = false }: Tool, copied = false): void {
    Object.assign(this, this.before)
    const names = Object.keys(starts) as (keyof typeof starts)[]
    this.before = Object.fromEntries(names.map(name => [name, this[name]]))
    Object.assign(this, starts)
    if (dresses && copied) return
    if (dresses || !styles.includes('surface')) this.opacity = 1
    else {
      const isHatched = this.styleRemplissage !== FillStyles.transp
      const [usual, other] = isHatched ? [1, defaultFillOpacity] : [defaultFillOpacity, 1]
      if (this.opacity === other) this.opacity = usual
    }
  }
}
