import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { defaultFillOpacity } from '../kernel/base/constants'
import {
  ArrowStyles,
  FillStyles,
  MarkStyles,
  PointMotifs,
  SegmentMarkKinds,
} from '../kernel/base/styles'
import type { Position } from '../kernel/base/values'
import { create } from '../kernel/model/record'
import { CPointBase } from '../objects/geometry/points'
import type { Tool } from '../tools/Tool'
import type { KvxApp } from './KvxApp'

/** The looks that new objects get. */
export class Styles {
  private readonly app: KvxApp
  couleurActive = RgbaColor.black
  opacity = 1
  lineStyle: number = StrokeStyle.styleTraitContinu
  thickness = 1
  stylePoint: number = PointMotifs.rond
  styleMarqueSegment: number = SegmentMarkKinds.marqueSimple
  styleFleche: number = ArrowStyles.FlecheLonguePleine
  styleMarqueAngle: number = MarkStyles.marqueSimple
  styleRemplissage: number = FillStyles.transp
  tailleNom = 16

  constructor(app: KvxApp) {
    this.app = app
    const { dys, stylePointCroix } = app.options
    if (dys) {
      this.thickness = 2
      this.tailleNom = 22
      this.stylePoint = PointMotifs.grandRond
    }
    if (stylePointCroix) this.stylePoint = PointMotifs.grandMult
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

  getCouleur(): RgbaColor {
    return RgbaColor.colorWithOpacity(this.couleurActive, this.opacity)
  }

  getStyleTrait(): StrokeStyle {
    return new StrokeStyle(this.app.listePr, this.lineStyle, this.thickness)
  }

  /** Surfaces are made light, unless the user has chosen otherwise; all else is opaque. */
  begin({ styles = [] }: Tool): void {
    if (!styles.includes('surface')) this.opacity = 1
    else if (this.opacity === 1) this.opacity = defaultFillOpacity
  }

  /** What a new line takes over. */
  line() {
    const { tailleNom } = this
    return { couleur: this.getCouleur(), style: this.getStyleTrait(), tailleNom, abscisseNom: 0.1 }
  }

  point() {
    const { stylePoint: motif, tailleNom } = this
    return { couleur: this.getCouleur(), motif, tailleNom, decX: 0, decY: 3 }
  }

  /** A mark is drawn a little stronger than what it marks. */
  mark(width: number) {
    const style = new StrokeStyle(this.app.listePr, StrokeStyle.styleTraitContinu, width)
    return { couleur: this.getCouleur(), style }
  }

  /** Marks of angles are filled lightly. */
  angleMark(width: number) {
    const couleur = RgbaColor.colorWithOpacity(this.couleurActive, defaultFillOpacity)
    return { ...this.mark(width), couleur, styleMarque: this.styleMarqueAngle }
  }

  newPoint({ x, y }: Position): CPointBase {
    return create(CPointBase, this.app.listePr, { ...this.point(), x, y })
  }
}
