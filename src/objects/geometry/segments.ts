/*
 * Places the part of a line between two points and cuts it to what the window shows. The true ends
 * stay in `x1` to `y2`, while `xext1` to `yext2` hold the visible part, which clipping may
 * shorten. `positionne` first takes over the end points, then clips the whole line through the
 * base class, and last puts back an end that lies inside. `CVecteur` keeps this placing and adds
 * an arrow head to the drawing.
 */
import type { RgbaColor } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { isNearZero } from '../../kernel/base/numbers'
import { ArrowStyles } from '../../kernel/base/styles'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CDroite, samePair } from './lines'
import { pointOnSegment } from './planeGeometry'
import type { CPt } from './points'

export class CSegment extends CDroite {
  static override readonly className: string = 'CSegment'
  static override readonly record = fields<CSegment>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
  ])

  point1!: CPt
  point2!: CPt
  /** The end points at the last positioning, visible or not. */
  x1 = 0
  y1 = 0
  x2 = 0
  y2 = 0

  override setClone(other: CSegment): void {
    super.setClone(other)
    this.x1 = other.x1
    this.y1 = other.y1
    this.x2 = other.x2
    this.y2 = other.y2
  }

  /** Takes over the end points; without a window the whole segment counts as visible. */
  placeEntrePoints(): void {
    const { point1, point2 } = this
    this.existe = point1.existe && point2.existe
    if (!this.existe) return
    this.x1 = this.xext1 = this.point_x = point1.x
    this.y1 = this.yext1 = this.point_y = point1.y
    this.x2 = this.xext2 = point2.x
    this.y2 = this.yext2 = point2.y
    this.vect.setVecteur(point1, point2)
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeEntrePoints()
    if (!this.existe) return
    // Equal end points give no direction to clip along. The segment still exists, but counts as
    // outside the window.
    if (this.vect.nul()) {
      this.horsFenetre = true
      return
    }
    const { x1, y1, x2, y2, point1, point2 } = this
    // The window is a rectangle, so with both ends inside nothing between them can leave it, and
    // the ends set above are already the visible part.
    if (point1.dansFenetre && point2.dansFenetre) {
      this.horsFenetre = false
      return
    }
    super.positionne(infoRandom, dimf)
    if (this.horsFenetre) return
    const ahead1 = this.along(this.xext1, this.yext1)
    const ahead2 = this.along(this.xext2, this.yext2)
    // The clipped ends can come in either order along the line. From x = 100 to 800 in a window
    // from 0 to 600, the line is cut at 0 and 600; the end at 0 lies behind `point1` and gives way
    // to 100.
    if (point1.dansFenetre) this.cutAt(x1, y1, ahead1 < ahead2)
    else if (point2.dansFenetre) this.cutAt(x2, y2, ahead1 > ahead2)
    else {
      // With both ends outside, the segment covers the visible stretch of the line wholly or not
      // at all, so its middle decides for all of it.
      const middle = (ahead1 + ahead2) / 2
      this.horsFenetre = middle < 0 || middle > this.along(x2, y2)
    }
  }

  /** Puts an end point that lies in the window in the place of a clipped end beyond it. */
  private cutAt(x: number, y: number, atEnd1: boolean): void {
    if (atEnd1) {
      this.xext1 = x
      this.yext1 = y
    } else {
      this.xext2 = x
      this.yext2 = y
    }
    // An end on the border of a segment that leads outwards leaves a single point, which counts as
    // nothing visible.
    this.horsFenetre = isNearZero(this.xext1 - this.xext2) && isNearZero(this.yext1 - this.yext2)
  }

  override positionneNom(): void {}

  /**
   * The range runs between the true ends, so points on the segment may lie beyond the window.
   */
  override abscisseMinimale(): number {
    return this.abscisseDe(this.x1, this.y1)
  }

  override abscisseMaximale(): number {
    return this.abscisseDe(this.x2, this.y2)
  }

  override appartientA(x: number, y: number): boolean {
    return this.existe && pointOnSegment(x, y, this.x1, this.y1, this.x2, this.y2)
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other.className === this.className &&
      samePair(this.point1, this.point2, (other as CSegment).point1, (other as CSegment).point2)
    )
  }

  override getNature() {
    return ObjectNatures.NSegment
  }
}

/** A segment with an arrow head at its second end. */
export class CVecteur extends CSegment {
  static override readonly className = 'CVecteur'
  static override readonly record = fields<CVecteur>(f => [f.byte('motifFleche')])

  motifFleche: number = ArrowStyles.FlecheLonguePleine

  override dessine(d: Drawing, _svg: SVGElement, _couleurFond: RgbaColor): void {
    d.open('g')
    this.dessineTrait(d)
    ArrowStyles.dessineFleche(
      d,
      this.x1,
      this.y1,
      this.x2,
      this.y2,
      this.motifFleche,
      this.listeProprietaire,
      this.color,
      `stroke-width:${this.style.strokeWidth};stroke:${this.color};opacity:${this.couleur.opacity};`,
    )
    d.close()
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }

  override getNature() {
    return ObjectNatures.NVecteur
  }
}
