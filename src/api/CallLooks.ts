/*
 * Turns the options of one script call into the fields with which new objects are built. The
 * constructor lays the given options over the defaults that come from Looks. After that, line,
 * point, surface and text each put together a record from this state and add the name, tag and
 * hidden flags kept in own.
 */
import { RgbaColor } from '../kernel/base/colors'
import { defaultFillOpacity } from '../kernel/base/constants'
import { FillStyles, MarkStyles } from '../kernel/base/styles'
import { FrameStyle } from '../kernel/base/values'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { Looks } from '../tools/looks'
import type { AnyOptions } from './options'

/** The looks that a call asks for, under which the code of the tools builds. */
export class CallLooks extends Looks {
  protected override readonly list: CListeObjets
  private readonly options: AnyOptions
  /** What belongs to one new object alone. */
  readonly own: object

  constructor(list: CListeObjets, options: AnyOptions, usual = RgbaColor.black) {
    super()
    this.list = list
    this.options = options
    this.abscisseNom = 0.9
    // The color option is a function from an opacity to a color. Without it usual is taken, and
    // opacity is then read back from whichever color was chosen.
    this.couleurActive = options.color?.(options.opacity ?? 1) ?? usual
    this.opacity = this.couleurActive.opacity
    this.lineStyle = options.lineStyle ?? this.lineStyle
    this.thickness = options.thickness ?? this.thickness
    this.stylePoint = options.pointStyle ?? this.stylePoint
    this.styleFleche = options.arrowStyle ?? this.styleFleche
    this.styleMarqueAngle = options.angleMarkStyle ?? MarkStyles.marquePleine
    this.styleMarqueSegment = options.segmentMarkStyle ?? this.styleMarqueSegment
    this.styleRemplissage = options.fillStyle ?? this.styleRemplissage
    this.tailleNom = options.fontSize ?? this.tailleNom
    const { name = '', hiddenName = false, hidden = false, tag = '' } = options
    this.own = { nom: name, nomMasque: hiddenName, masque: hidden, tag }
  }

  override line() {
    return { ...super.line(), ...this.own }
  }

  override point() {
    const { offsetX: decX = 0, offsetY: decY = 3 } = this.options
    // own is spread last, so the name and flags of the call win over those from super.
    return { ...super.point(), decX, decY, ...this.own }
  }

  /** Surfaces are made light, unless the script says otherwise. */
  override surface() {
    const { styleRemplissage: fill, opacity } = this
    // An opacity of 1, also the default, becomes defaultFillOpacity under the fill transp; 0.5
    // stays 0.5, and other fills keep their 1.
    const light = fill === FillStyles.transp && opacity === 1
    const couleur = RgbaColor.colorWithOpacity(
      this.couleurActive,
      light ? defaultFillOpacity : opacity,
    )
    return { couleur, styleRemplissage: fill, ...this.own }
  }

  text() {
    const { options, list } = this
    const { transparent, opaque = false } = options
    // When transparent is given it decides alone: with opaque true and transparent true the result
    // is false.
    const effacementFond = transparent === undefined ? opaque : !transparent
    // Also the background of a text that is not opaque, even if the call names a backgroundColor.
    const page = list.documentProprietaire?.couleurFond ?? RgbaColor.white
    const { offsetX: decX = 0, offsetY: decY = 3, border = FrameStyle.Sans } = options
    return {
      couleur: this.getCouleur(),
      taillePolice: this.tailleNom,
      decX,
      decY,
      ...this.own,
      effacementFond,
      encadrement: border,
      couleurFond: (effacementFond && options.backgroundColor?.(1)) || page,
      alignementHorizontal: options.hAlign ?? CAffLiePt.alignHorLeft,
      alignementVertical: options.vAlign ?? CAffLiePt.alignVerTop,
      align: options.textAlign ?? 0,
    }
  }
}
