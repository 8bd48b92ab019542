import { RgbaColor } from '../kernel/base/colors'
import { defaultFillOpacity } from '../kernel/base/constants'
import { PointMotifs } from '../kernel/base/styles'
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
    const { red, green, blue } = this.couleurActive
    return `#${[red, green, blue].map(part => part.toString(16).padStart(2, '0')).join('')}`
  }

  set couleur(text: string) {
    const at = (i: number) => Number.parseInt(text.slice(i, i + 2), 16)
    this.couleurActive = new RgbaColor(at(1), at(3), at(5))
  }

  /**
   * Surfaces are made light, unless the user has chosen otherwise; all else is opaque. What a tool has
   * chosen for itself ends with it.
   */
  begin({ styles = [], starts = {}, dresses = false }: Tool, copied = false): void {
    Object.assign(this, this.before)
    const names = Object.keys(starts) as (keyof typeof starts)[]
    this.before = Object.fromEntries(names.map(name => [name, this[name]]))
    Object.assign(this, starts)
    if (dresses && copied) return
    if (dresses || !styles.includes('surface')) this.opacity = 1
    else if (this.opacity === 1) this.opacity = defaultFillOpacity
  }
}
