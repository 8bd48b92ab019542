import type { RgbaColor } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { vectorsSameDirection } from '../../kernel/base/numbers'
import { ArrowStyles } from '../../kernel/base/styles'
import { PlaneVector, type WindowSize } from '../../kernel/base/values'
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
    if (this.vect.nul()) {
      this.horsFenetre = true
      return
    }
    const { x1, y1, x2, y2, point1, point2 } = this
    if (point1.dansFenetre && point2.dansFenetre) {
      this.horsFenetre = false
      return
    }
    super.positionne(infoRandom, dimf)
    if (this.horsFenetre) return
    if (point1.dansFenetre) this.cutAt(x1, y1, x2, y2)
    else if (point2.dansFenetre) this.cutAt(x2, y2, x1, y1)
    else
      this.horsFenetre = !(
        pointOnSegment(this.xext1, this.yext1, x1, y1, x2, y2) &&
        pointOnSegment(this.xext2, this.yext2, x1, y1, x2, y2)
      )
  }

  /** With one end (x, y) in the window, keeps the clipped carrier on the side of the other end. */
  private cutAt(x: number, y: number, otherX: number, otherY: number): void {
    const towards = new PlaneVector(x, y, otherX, otherY)
    const toEnd1 = new PlaneVector(x, y, this.xext1, this.yext1)
    if (toEnd1.presqueNul()) {
      const toEnd2 = new PlaneVector(x, y, this.xext2, this.yext2)
      this.horsFenetre = !vectorsSameDirection(toEnd2, towards)
    } else if (vectorsSameDirection(toEnd1, towards)) {
      this.xext2 = x
      this.yext2 = y
    } else {
      this.xext1 = x
      this.yext1 = y
    }
  }

  override positionneNom(): void {}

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

  override chaineDesignation(): string {
    return 'desSegment'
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

  override chaineDesignation(): string {
    return 'desVecteur'
  }
}
