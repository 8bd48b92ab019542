import type { RgbaColor } from '../../kernel/base/colors'
import { StrokeStyle } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { isNearZero, pointOnLine } from '../../kernel/base/numbers'
import {
  PlaneVector,
  type Position,
  type ValueRef,
  type WindowSize,
} from '../../kernel/base/values'
import { hooks } from '../../kernel/hooks'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { lookChanged } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import type { CCercle } from './circles'
import {
  intersectLineCircle,
  intersectLines,
  LineCircleIntersectionResult,
  LineLineIntersectionResult,
  orthogonalProjection,
  RelativePositions,
} from './planeGeometry'
import type { CPt } from './points'

/** Base of everything drawn with a line: a dash pattern and a width. */
export class CElementLigne extends CElementGraphique {
  static override readonly className: string = 'CElementLigne'
  static override readonly record = fields<CElementLigne>(f => [
    f.custom({
      name: 'style',
      read(object, stream, list) {
        object.style = new StrokeStyle(list)
        if (list.numeroVersion < 15) object.style.readOld(stream, list, true)
        else object.style.read(stream, list)
      },
      write: (object, stream, _list) => object.style.write(stream),
      copy(from, to, _source, target) {
        to.style = new StrokeStyle(target, from.style.style, from.style.strokeWidth)
      },
    }),
  ])

  style = new StrokeStyle(this.listeProprietaire, StrokeStyle.styleTraitContinu, 1)

  donneStyle(style: StrokeStyle): void {
    this.style = style
  }

  /** CSS of the drawn line. */
  protected styleTrait(): string {
    const { stroke, strokeWidth } = this.style
    const dash = stroke === '' ? '' : `stroke-dasharray:${stroke};`
    return `${dash}stroke-width:${strokeWidth};stroke:${this.color};opacity:${this.couleur.opacity};`
  }

  setLineStyle(style: StrokeStyle, display: boolean): void {
    if (!(style instanceof StrokeStyle)) {
      hooks.callOperation('setLineStyle', this, style)
      return
    }
    this.donneStyle(style)
    lookChanged(this, display)
  }
}

/** Base of lines, rays and segments: a carrier, and its part inside the window. */
export class CDroiteAncetre extends CElementLigne {
  static override readonly className: string = 'CDroiteAncetre'

  /** A point of the carrier: for rays the origin, for segments the first end. */
  point_x = 0
  point_y = 0
  readonly vect = new PlaneVector()
  /** The direction keeps its length in a zoom, and so does not carry along what lies on the line. */
  longueurInvariable = false
  /** Ends of the visible part. */
  xext1 = 0
  yext1 = 0
  xext2 = 0
  yext2 = 0
  horsFenetre = false

  override setClone(other: CDroiteAncetre): void {
    super.setClone(other)
    this.xext1 = other.xext1
    this.yext1 = other.yext1
    this.xext2 = other.xext2
    this.yext2 = other.yext2
    this.point_x = other.point_x
    this.point_y = other.point_y
    this.vect.x = other.vect.x
    this.vect.y = other.vect.y
    this.longueurInvariable = other.longueurInvariable
    this.horsFenetre = other.horsFenetre
  }

  override hasName(): boolean {
    return true
  }

  override getNature() {
    return ObjectNatures.NDroite
  }

  /** Whether a point of the carrier lies on the object. */
  appartientA(_x: number, _y: number): boolean {
    return this.existe
  }

  /**
   * Clips the carrier given by `point_x`, `point_y` and `vect` at the window. End 1 is the one on
   * the left border if there is one, else on the right, else on the top one.
   */
  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    const { vect, point_x: px, point_y: py } = this
    this.existe = !vect.nul()
    if (!this.existe) return
    const { x: w, y: h } = dimf
    if (vect.x === 0) {
      this.horsFenetre = px < 0 || px > w
      this.placeEnds(px, 0, px, h)
    } else if (vect.y === 0) {
      this.horsFenetre = py < 0 || py > h
      this.placeEnds(0, py, w, py)
    } else {
      // Only the heights at both sides decide, so that rounding cannot lose a line in a corner.
      const slope = vect.y / vect.x
      const left = py - slope * px
      const right = py + slope * (w - px)
      this.horsFenetre = Math.max(left, right) <= 0 || Math.min(left, right) >= h
      if (this.horsFenetre) {
        // As far as the line faces the window, and from side to side: a steep one gets there only very far away.
        const from = this.projection(0, slope > 0 ? 0 : h)
        const to = this.projection(w, slope > 0 ? h : 0)
        const isSteep = Math.abs(slope) > 3
        const [x1, y1] = isSteep || from.x < 0 ? [from.x, from.y] : [0, left]
        const [x2, y2] = isSteep || to.x > w ? [to.x, to.y] : [w, right]
        this.placeEnds(x1, y1, x2, y2)
      } else {
        const y1 = Math.min(Math.max(left, 0), h)
        const y2 = Math.min(Math.max(right, 0), h)
        const atLeft = isNearZero(y1 - left)
        const atRight = isNearZero(y2 - right)
        const x1 = atLeft ? 0 : px + (y1 - py) / slope
        const x2 = atRight ? w : px + (y2 - py) / slope
        if (atLeft || (!atRight && y1 === 0)) this.placeEnds(x1, y1, x2, y2)
        else this.placeEnds(x2, y2, x1, y1)
      }
    }
    if (!this.horsFenetre) this.positionneNom()
  }

  protected placeEnds(x1: number, y1: number, x2: number, y2: number): void {
    this.xext1 = x1
    this.yext1 = y1
    this.xext2 = x2
    this.yext2 = y2
  }

  /** How far a place lies along the direction; only its sign and comparisons mean something. */
  protected along(x: number, y: number): number {
    return (x - this.point_x) * this.vect.x + (y - this.point_y) * this.vect.y
  }

  positionneNom(): void {}

  override dessine(d: Drawing, _svg: SVGElement, _couleurFond: RgbaColor): void {
    this.dessineTrait(d)
  }

  /** The visible part as one line. */
  protected dessineTrait(d: Drawing): void {
    d.open('line')
      .set('x1', this.xext1)
      .set('y1', this.yext1)
      .set('x2', this.xext2)
      .set('y2', this.yext2)
      .set('style', this.styleTrait())
      .close()
  }

  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && !this.horsFenetre
  }

  private projection(x: number, y: number): Position {
    const foot: Position = { x: 0, y: 0 }
    orthogonalProjection(x, y, this.point_x, this.point_y, this.vect, foot)
    return foot
  }

  /** To the foot of the perpendicular, where the object has one. */
  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    if (!this.hasg(excludeMasked)) return -1
    const foot = this.projection(x, y)
    return this.appartientA(foot.x, foot.y) ? Math.hypot(x - foot.x, y - foot.y) : -1
  }

  /** To the whole carrier, which is the border of a half-plane. */
  override distancePointPourSurface(x: number, y: number): number {
    if (!this.existe) return -1
    const foot = this.projection(x, y)
    return Math.hypot(x - foot.x, y - foot.y)
  }

  horsCadre(): boolean {
    return this.horsFenetre
  }

  override dansFen(): boolean {
    return this.existe && !this.horsFenetre
  }

  /** Abscissa of a point of the carrier, 0 at (`point_x`, `point_y`) and 1 one `vect` further. */
  protected abscisseDe(x: number, y: number): number {
    const { vect } = this
    if (vect.nul()) return 0
    return Math.abs(vect.x) >= Math.abs(vect.y)
      ? (x - this.point_x) / vect.x
      : (y - this.point_y) / vect.y
  }

  override abscisseMinimale(): number {
    return this.abscisseDe(this.xext1, this.yext1)
  }

  override abscisseMaximale(): number {
    return this.abscisseDe(this.xext2, this.yext2)
  }

  /** How another object lies to this one; `perpendicular` learns whether two lines are. */
  positionRelative(other: CElementGraphique, perpendicular: ValueRef<boolean>): number {
    perpendicular.setValue(false)
    if (other.estDeNature(ObjectNatures.NTtPoint)) return this.positionDePoint(other)
    if (other.estDeNature(ObjectNatures.NTteDroite))
      return this.positionDeDroite(other, perpendicular)
    if (other.estDeNature(ObjectNatures.NTtCercle)) return this.positionDeCercle(other)
    return RelativePositions.vide
  }

  private positionDePoint({ x, y }: CPt): number {
    return pointOnLine(x, y, this.point_x, this.point_y, this.vect) && this.appartientA(x, y)
      ? RelativePositions.appartient
      : RelativePositions.nappartient
  }

  private positionDeDroite(other: CDroiteAncetre, perpendicular: ValueRef<boolean>): number {
    const { vect } = this
    perpendicular.setValue(isNearZero(vect.x * other.vect.x + vect.y * other.vect.y))
    const at: Position = { x: 0, y: 0 }
    const { point_x, point_y } = this
    switch (intersectLines(point_x, point_y, vect, other.point_x, other.point_y, other.vect, at)) {
      case LineLineIntersectionResult.Confondues:
        return this.estDeNature(ObjectNatures.NDroite) && other.estDeNature(ObjectNatures.NDroite)
          ? RelativePositions.confondus
          : RelativePositions.memeSupportDroite
      case LineLineIntersectionResult.Secantes:
        return this.appartientA(at.x, at.y) && other.appartientA(at.x, at.y)
          ? RelativePositions.secants
          : RelativePositions.vide
      default:
        return RelativePositions.paralleles
    }
  }

  private positionDeCercle(circle: CCercle): number {
    const [one, two]: Position[] = [
      { x: 0, y: 0 },
      { x: 0, y: 0 },
    ]
    const { point_x, point_y, vect } = this
    const { centreX, centreY, rayon } = circle
    const met = intersectLineCircle(point_x, point_y, vect, centreX, centreY, rayon, one, two)
    const shared = ({ x, y }: Position) => this.appartientA(x, y) && circle.surArc(x, y)
    if (met === LineCircleIntersectionResult.Vide) return RelativePositions.vide
    if (met === LineCircleIntersectionResult.Tangents)
      return shared(one) ? RelativePositions.tangents : RelativePositions.vide
    const count = Number(shared(one)) + Number(shared(two))
    return [
      RelativePositions.vide,
      RelativePositions.secants1Point,
      RelativePositions.secants2Point,
    ][count]
  }
}

/** Where on its visible part a line shows its name, from end 1 to end 2. */
const abscisseNomParDefaut = 0.95

export class CDroite extends CDroiteAncetre {
  static override readonly className: string = 'CDroite'
  static override readonly record = fields<CDroite>(f => [
    f.custom({
      name: 'abscisseNom',
      read(line, stream, list) {
        line.abscisseNom =
          line.nom !== '' || list.numeroVersion < 11 ? stream.readDouble() : abscisseNomParDefaut
      },
      write(line, stream) {
        if (line.nom !== '') stream.writeDouble(line.abscisseNom)
      },
    }),
  ])

  abscisseNom = abscisseNomParDefaut

  override positionneNom(): void {
    const { xext1, yext1, abscisseNom } = this
    this.placeNom(
      xext1 + abscisseNom * (this.xext2 - xext1),
      yext1 + abscisseNom * (this.yext2 - yext1),
    )
  }
}

/** The line through two points. */
export class CDroiteAB extends CDroite {
  static override readonly className = 'CDroiteAB'
  static override readonly record = fields<CDroiteAB>(f => [f.ref('a', 'CPt'), f.ref('b', 'CPt')])

  a!: CPt
  b!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { a, b } = this
    this.existe = a.existe && b.existe
    if (!this.existe) return
    this.point_x = a.x
    this.point_y = a.y
    this.vect.setVecteur(a, b)
    super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return other instanceof CDroiteAB && samePair(this.a, this.b, other.a, other.b)
  }
}

/** Whether two pairs hold the same objects, in either order. */
export function samePair<T>(a: T, b: T, c: T, d: T): boolean {
  return (a === c && b === d) || (a === d && b === c)
}

export class CDemiDroite extends CDroiteAncetre {
  static override readonly className: string = 'CDemiDroite'

  /**
   * Clips the carrier, then keeps what lies on the side of `vect` from the origin. Outside the window
   * too: a curve can be drawn by a point that runs along an axis out of sight.
   */
  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    super.positionne(infoRandom, dimf)
    if (!this.existe) return
    const { point_x: x, point_y: y, xext1, yext1, xext2, yext2, horsFenetre } = this
    const ahead1 = this.along(xext1, yext1)
    const ahead2 = this.along(xext2, yext2)
    if (!horsFenetre && dimf.dansFenetre(x, y)) {
      if (ahead1 > ahead2) this.placeEnds(x, y, xext1, yext1)
      else this.placeEnds(x, y, xext2, yext2)
      return
    }
    this.horsFenetre = horsFenetre || ahead1 + ahead2 < 0
    this.placeEnds(
      ahead1 < 0 ? x : xext1,
      ahead1 < 0 ? y : yext1,
      ahead2 < 0 ? x : xext2,
      ahead2 < 0 ? y : yext2,
    )
  }

  override appartientA(x: number, y: number): boolean {
    // What goes through the origin itself meets the ray, however that was rounded.
    return this.existe && this.along(x, y) >= -1e-9 * this.vect.norme()
  }

  override getNature() {
    return ObjectNatures.NDemiDroite
  }
}

/** The ray from a point through another. */
export class CDemiDroiteOA extends CDemiDroite {
  static override readonly className = 'CDemiDroiteOA'
  static override readonly record = fields<CDemiDroiteOA>(f => [
    f.ref('o', 'CPt'),
    f.ref('a', 'CPt'),
  ])

  o!: CPt
  a!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, a } = this
    this.existe = o.existe && a.existe
    if (!this.existe) return
    this.point_x = o.x
    this.point_y = o.y
    this.vect.setVecteur(o, a)
    super.positionne(infoRandom, dimf)
  }
}
