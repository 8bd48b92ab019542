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
  }

  getCouleur(): RgbaColor {
    return RgbaColor.colorWithOpacity(this.couleurActive, this.opacity)
  }

  getStyleTrait(): StrokeStyle {
    return new StrokeStyle(this.app.listePr, this.lineStyle, this.thickness)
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
