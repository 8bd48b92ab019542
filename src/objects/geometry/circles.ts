/*
 * Finds, draws and measures circles. Subclasses differ in how they get a centre and a radius from
 * points or a formula: each writes them to centreX, centreY and rayon, then calls the base
 * positionne, which settles existence and visibility in the window. Drawing, distances, abscissae
 * and relative positions read those fields, so their answers are as fresh as the last positionne.
 * surArc is the hook through which distances and relative positions take partial circles into
 * account.
 */
import { CValeur } from '../../calculation/objects/CValeur'
import type { RgbaColor } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { distanceBetween, isNearZero } from '../../kernel/base/numbers'
import type { Position, ValueRef, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { ArcKinds } from './arcKinds'
import { CElementLigne, samePair } from './lines'
import {
  CircleCircleIntersectionResult,
  intersectCircles,
  RelativePositions,
} from './planeGeometry'
import type { CPt } from './points'

/** Base of everything circular: a centre, a radius, and the polar angle as abscissa. */
export class CCercle extends CElementLigne {
  static override readonly className: string = 'CCercle'

  /**
   * Window coordinates, with y growing downwards.
   */
  centreX = 0
  centreY = 0
  /** Below 0 as long as nothing gives it. */
  rayon = -1
  /**
   * Refreshed only when the circle exists. An absent circle keeps its last value, so this is to be
   * read together with existe.
   */
  horsFenetre = false

  /**
   * Carries over the geometry found by the last positionne, so a copy can be drawn at that place
   * without computing it again.
   */
  override setClone(other: CCercle): void {
    super.setClone(other)
    this.centreX = other.centreX
    this.centreY = other.centreY
    this.rayon = other.rayon
    this.horsFenetre = other.horsFenetre
  }

  /** Whether a point of the circle lies on the object; arcs narrow this. */
  surArc(_x: number, _y: number): boolean {
    return true
  }

  /** To be called by each kind of circle once it has found its centre and radius. */
  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    // Overwrites existe from the radius alone, so a subclass has to return before this call when
    // one of its parents is absent. A radius that is zero, negative or NaN makes the circle
    // absent.
    this.existe = this.rayon > 0
    if (this.existe)
      this.horsFenetre = !dimf.testCercleDansFen(this.centreX, this.centreY, this.rayon)
  }

  override dessine(d: Drawing, _svg: SVGElement, _couleurFond: RgbaColor): void {
    d.open('circle')
      .set('cx', this.centreX)
      .set('cy', this.centreY)
      .set('r', this.rayon)
      .set('style', `${this.styleTrait()}fill:none`)
      .close()
  }

  /**
   * force reaches the inherited test only: a circle that failed the window test stays undrawn even
   * when force is true.
   */
  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && !this.horsFenetre
  }

  horsCadre(): boolean {
    return this.horsFenetre
  }

  override dansFen(): boolean {
    return this.existe && !this.horsFenetre
  }

  override abscisseMaximale(): number {
    return 2 * Math.PI
  }

  /** Abscissa of the point of the object at a polar angle. */
  abscisseCurviligne(angle: number): number {
    // In radians and independent of the radius; a full circle needs no offset from a starting
    // point.
    return angle
  }

  /** The point of the object at an abscissa. */
  positionDe(abscissa: number, out: Position): void {
    out.x = this.centreX + this.rayon * Math.cos(abscissa)
    // The minus makes angles turn counterclockwise on screen: centre (100, 100), radius 50 and
    // abscissa π/2 give (100, 50), above the centre.
    out.y = this.centreY - this.rayon * Math.sin(abscissa)
  }

  natureArc(): number {
    return ArcKinds.ArcCercle
  }

  override getNature() {
    return ObjectNatures.NCercle
  }

  setRayon(rayon: number): void {
    this.rayon = rayon
  }

  /**
   * Points on the circumference count as inside, and surArc is not consulted. While the radius is
   * -1 no point is inside, since a distance is at least 0.
   */
  pointInterieur(x: number, y: number): boolean {
    return distanceBetween(x, y, this.centreX, this.centreY) <= this.rayon
  }

  /**
   * Distance to the curve, not to the disc: for centre (0, 0) and radius 5, the point (6, 8) gives
   * 10 - 5 = 5 and the centre itself gives 5. The result -1 means that there is no distance, so
   * callers must test for it before looking for the smallest.
   */
  override distancePointPourSurface(x: number, y: number): number {
    if (!this.existe || !this.surArc(x, y)) return -1
    return Math.abs(Math.hypot(x - this.centreX, y - this.centreY) - this.rayon)
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    return this.hasg(excludeMasked) ? this.distancePointPourSurface(x, y) : -1
  }

  /**
   * Answers through the returned RelativePositions code and through perpendicular, which is reset
   * first so that no value from an earlier call survives. Points and circles are handled here;
   * other kinds are asked from their side.
   */
  positionRelative(
    other: CElementGraphique & { positionRelative?: CCercle['positionRelative'] },
    perpendicular: ValueRef<boolean>,
  ): number {
    perpendicular.setValue(false)
    if (other.estDeNature(ObjectNatures.NTtPoint)) {
      const { x, y } = other
      // Compared within a tolerance, because a point computed to be on the circle rarely lands at
      // exactly the radius.
      const onCircle = isNearZero(distanceBetween(x, y, this.centreX, this.centreY) - this.rayon)
      return onCircle && this.surArc(x, y)
        ? RelativePositions.appartient
        : RelativePositions.nappartient
    }
    if (other.estDeNature(ObjectNatures.NTtCercle)) return this.positionDeCercle(other)
    // The roles are swapped: the other object judges its position against this circle and may set
    // perpendicular. One without such a method counts as having nothing in common.
    return other.positionRelative?.(this, perpendicular) ?? RelativePositions.vide
  }

  private positionDeCercle(other: CCercle): number {
    const one: Position = { x: 0, y: 0 }
    const two: Position = { x: 0, y: 0 }
    // Works on the full circles and fills one and two with the meeting points; surArc then sorts
    // out those that really belong to both objects.
    const met = intersectCircles(
      this.centreX,
      this.centreY,
      this.rayon,
      other.centreX,
      other.centreY,
      other.rayon,
      one,
      two,
    )
    const shared = ({ x, y }: Position) => this.surArc(x, y) && other.surArc(x, y)
    switch (met) {
      case CircleCircleIntersectionResult.Vide:
        return RelativePositions.vide
      case CircleCircleIntersectionResult.Confondus:
        // Coincident needs two full circles. As soon as one of them is an arc, all that is known
        // is that both lie on the same circle.
        return this.estDeNature(ObjectNatures.NCercle) && other.estDeNature(ObjectNatures.NCercle)
          ? RelativePositions.confondus
          : RelativePositions.memeSupportCercle
      case CircleCircleIntersectionResult.Tangents:
        // Tangent circles have a single contact point, which is read from one.
        return shared(one) ? RelativePositions.tangents : RelativePositions.vide
      default:
        // Two arcs on secant circles may share both points, one or none: if only two lies on both
        // arcs, the answer is secants1Point.
        if (shared(one) && shared(two)) return RelativePositions.secants2Point
        return shared(one) || shared(two) ? RelativePositions.secants1Point : RelativePositions.vide
    }
  }
}

/** The circle around a point through another. */
export class CCercleOA extends CCercle {
  static override readonly className = 'CCercleOA'
  static override readonly record = fields<CCercleOA>(f => [f.ref('o', 'CPt'), f.ref('a', 'CPt')])

  o!: CPt
  a!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, a } = this
    this.existe = o.existe && a.existe
    // Cleared before the existence test, so that an absent circle does not keep the radius of an
    // earlier placing.
    this.rayon = -1
    if (!this.existe) return
    this.centreX = o.x
    this.centreY = o.y
    // When both points coincide the radius is 0 and the base positionne makes the circle absent.
    this.rayon = distanceBetween(o.x, o.y, a.x, a.y)
    super.positionne(infoRandom, dimf)
  }
}

/** The circle around a point whose radius is the distance of two others. */
export class CCercleOAB extends CCercle {
  static override readonly className = 'CCercleOAB'
  static override readonly record = fields<CCercleOAB>(f => [
    f.ref('o', 'CPt'),
    f.ref('a', 'CPt'),
    f.ref('b', 'CPt'),
  ])

  o!: CPt
  a!: CPt
  b!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, a, b } = this
    this.existe = o.existe && a.existe && b.existe
    this.rayon = -1
    if (!this.existe) return
    this.centreX = o.x
    this.centreY = o.y
    // Only the gap between a and b counts, wherever they are: a (0, 0) and b (30, 40) give radius
    // 50 around o.
    this.rayon = distanceBetween(a.x, a.y, b.x, b.y)
    super.positionne(infoRandom, dimf)
  }

  /**
   * The centre has to be the same object, while a and b may be swapped, since their distance is
   * the same both ways.
   */
  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CCercleOAB &&
      this.o === other.o &&
      samePair(this.a, this.b, other.a, other.b)
    )
  }
}

/** The circle around a point with a radius given by a formula, in unit lengths or in pixels. */
export class CCercleOR extends CCercle {
  static override readonly className = 'CCercleOR'
  /**
   * The unit length of the list is a dependency only when the radius is expressed in it; in pixels
   * the extra dependency is null.
   */
  static override readonly record = fields<CCercleOR>(f => [
    f.ref('o', 'CPt'),
    f.value('r', CValeur),
    f.bool('inPixels', { classVersion: 2, defines: true }),
    f.alsoDependsOn(circle => (circle.inPixels ? null : circle.longueurUnite())),
  ])

  o!: CPt
  r = new CValeur(this.listeProprietaire, 1)
  inPixels = false

  private longueurUnite() {
    return this.listeProprietaire.pointeurLongueurUnite
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, r } = this
    // Must come before r.existe and rendValeur are read below.
    r.positionne(infoRandom)
    const unit = this.inPixels ? null : this.longueurUnite()
    // In pixels a missing unit length does not matter; otherwise the circle exists only if the
    // unit does.
    this.existe = o.existe && r.existe && (this.inPixels || unit?.existe === true)
    this.rayon = -1
    if (!this.existe) return
    this.centreX = o.x
    this.centreY = o.y
    // A formula worth 3 with a unit of 40 pixels gives 120, and 3 in pixels mode. A negative
    // result is turned into an absent circle by the base positionne.
    this.rayon = r.rendValeur() * (unit?.rendLongueur() ?? 1)
    super.positionne(infoRandom, dimf)
  }
}
