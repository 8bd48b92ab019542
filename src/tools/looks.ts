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
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CPointBase } from '../objects/geometry/points'

/** The looks that new objects get, whoever makes them: a user with the style panel, or a script. */
export abstract class Looks {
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
  /** Where along a line its name stands. */
  abscisseNom = 0.1

  /** The figure that the objects are for. */
  protected abstract readonly list: CListeObjets

  getCouleur(): RgbaColor {
    return RgbaColor.colorWithOpacity(this.couleurActive, this.opacity)
  }

  getStyleTrait(): StrokeStyle {
    return new StrokeStyle(this.list, this.lineStyle, this.thickness)
  }

  /** What a new line takes over. */
  line() {
    const { tailleNom, abscisseNom } = this
    return { couleur: this.getCouleur(), style: this.getStyleTrait(), tailleNom, abscisseNom }
  }

  point() {
    const { stylePoint: motif, tailleNom } = this
    return { couleur: this.getCouleur(), motif, tailleNom, decX: 0, decY: 3 }
  }

  surface() {
    return { couleur: this.getCouleur(), styleRemplissage: this.styleRemplissage }
  }

  /** For what is light whatever opacity is chosen, unless it is hatched: that could hardly be seen. */
  lightSurface() {
    const { couleurActive, styleRemplissage } = this
    const couleur = RgbaColor.colorWithOpacity(couleurActive, defaultFillOpacity)
    return styleRemplissage === FillStyles.transp ? { couleur, styleRemplissage } : this.surface()
  }

  /** A mark is drawn a little stronger than what it marks. */
  mark(width: number) {
    const style = new StrokeStyle(this.list, StrokeStyle.styleTraitContinu, width)
    return { couleur: this.getCouleur(), style }
  }

  /** Marks of angles are filled lightly. */
  angleMark(width: number) {
    const couleur = RgbaColor.colorWithOpacity(this.couleurActive, defaultFillOpacity)
    return { ...this.mark(width), couleur, styleMarque: this.styleMarqueAngle }
  }

  newPoint({ x, y }: Position): CPointBase {
    return create(CPointBase, this.list, { ...this.point(), x, y })
  }
}
