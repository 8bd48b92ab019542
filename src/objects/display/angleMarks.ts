/*
 * Places, draws and measures the marks that show an angle at a vertex, as an arc or as a square.
 * The positionne of a subclass fills the vertex, held as the circle's centre, and the side vectors
 * u and v; angle and enCarre then give the signed sweep and the shape on which drawing and hit
 * tests rest. Because the oriented subclasses override angle and enCarre, the same drawing code
 * serves short and long arcs in both directions. A positive angle runs counterclockwise although y
 * grows downwards on the screen, so the signs here are the reverse of the usual formulas.
 */
import { RgbaColor } from '../../kernel/base/colors'
import { defaultFillOpacity } from '../../kernel/base/constants'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import {
  anglesPerpendicular,
  isNearZero5,
  lineIntersectionPoint,
  normalizeAngle,
} from '../../kernel/base/numbers'
import { ArrowStyles, MarkStyles, SegmentMarkKinds } from '../../kernel/base/styles'
import { PlaneVector, type Position, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CCercle } from '../geometry/circles'
import type { CDroitePerpendiculaire } from '../geometry/derivedLines'
import { distanceToPath } from '../geometry/planeGeometry'
import type { CPt } from '../geometry/points'

const turn = 2 * Math.PI

/** Base of the marks between two sides: an arc or a square, filled or not, with ticks or without. */
export class CMarqueAngleAncetre extends CCercle {
  static override readonly className: string = 'CMarqueAngleAncetre'
  static override readonly leastVersion = 2
  static override readonly record = fields<CMarqueAngleAncetre>(f => [
    f.custom({
      name: 'styleMarque',
      read(mark, stream, list) {
        // Below object version 2 nothing is read for the style, so the next field starts at the
        // same place in the stream.
        mark.styleMarque = mark.nVersion >= 2 ? stream.readWhole() : 0
        // For lists below version 20 the opacity of the colour is replaced by that of the
        // document, or by the default where there is no document.
        if (list.numeroVersion >= 20) return
        const opacity = list.documentProprietaire?.opacity ?? defaultFillOpacity
        mark.donneCouleur(RgbaColor.colorWithOpacity(mark.couleur, opacity))
      },
      write: (mark, stream) => stream.writeInt(mark.styleMarque),
    }),
    f.double('rayon'),
    f.bool('fixed', { since: 21 }),
  ])

  styleMarque: number = MarkStyles.marqueSimple
  override rayon = 16
  /** Directions of the sides, the first one towards the start of the mark. */
  readonly u = new PlaneVector()
  readonly v = new PlaneVector()
  /**
   * Derived together with u and v in CMarqueAngleGeometrique.positionne, so it holds only for the
   * vectors of that same pass.
   */
  protected angleDroit = false

  override getNature(): NatureMask {
    return ObjectNatures.NMarqueAngle
  }

  /**
   * setCopy writes its receiver into its argument, so the values go from other to this. The
   * vectors and the flag are results of positionne, and without them a clone would have no sides
   * until it is positioned itself.
   */
  override setClone(other: CMarqueAngleAncetre): void {
    super.setClone(other)
    other.u.setCopy(this.u)
    other.v.setCopy(this.v)
    this.angleDroit = other.angleDroit
  }

  /** The signed angle that the mark shows, counterclockwise on the screen. */
  angle(): number {
    const { u, v } = this
    // The cross product is that of v with u, since y grows downwards. With u = (50, 0) and v =
    // (30, -40) it is 2000 and the dot product 1500, which gives about 0.93, counterclockwise.
    const between = Math.atan2(v.x * u.y - v.y * u.x, u.x * v.x + u.y * v.y)
    // Rounding can turn half a turn into either π or -π. Both become π, so that the mark doesn't
    // jump to the other side when a point moves slightly.
    return isNearZero5(Math.abs(between) - Math.PI) ? Math.PI : between
  }

  enCarre(): boolean {
    return this.angleDroit
  }

  override travailCopie(): number {
    return 300
  }

  /**
   * The opacity of the colour goes into the fill alone, by way of fond; outlines, ticks and arrow
   * heads stay opaque.
   */
  private couleurTrait(): string {
    return this.couleur.rgbWithoutOpacity()
  }

  private trait(): string {
    const { stroke, strokeWidth } = this.style
    const dash = stroke === '' ? '' : `stroke-dasharray:${stroke};`
    return `${dash}stroke-width:${strokeWidth};stroke:${this.couleurTrait()};`
  }

  private fond(): string {
    if (!(this.styleMarque & MarkStyles.marqueRemplie)) return 'stroke:none;fill:none'
    return `stroke:none;fill-opacity:${this.couleur.opacity};fill:${this.couleurTrait()};`
  }

  /** A point at a distance from the vertex, in the direction of the first side turned. */
  private at(distance: number, angle: number): Position {
    const point = new PlaneVector()
    // The length is set before the turn, so a distance of 1 gives a unit direction once the centre
    // is taken off again, as dessineTraits and pointe do.
    this.u.vecteurColineaire(distance, point)
    point.tourne(angle, point)
    return { x: this.centreX + point.x, y: this.centreY + point.y }
  }

  override dessine(d: Drawing): void {
    d.open('g')
    if (this.enCarre()) this.dessineCarre(d)
    else this.dessineArc(d)
    // The head comes after the arc or square and so lies on top of it.
    this.dessineFleche(d)
    d.close()
  }

  /** The square without its corner at the vertex, x and y apart. */
  private carre(): readonly (readonly number[])[] {
    const { centreX: x, centreY: y, rayon } = this
    const [p, q] = [new PlaneVector(), new PlaneVector()]
    this.u.vecteurColineaire(rayon, p)
    this.v.vecteurColineaire(rayon, q)
    // With the vertex at (200, 100), u to the right, v upwards and a radius of 16, the corners are
    // (200, 84), (216, 84) and (216, 100): the end on v, the far corner, the end on u.
    return [
      [x + q.x, x + p.x + q.x, x + p.x],
      [y + q.y, y + p.y + q.y, y + p.y],
    ]
  }

  override distancePointPourSurface(x: number, y: number): number {
    if (!this.existe || !this.enCarre()) return super.distancePointPourSurface(x, y)
    // Only the two far sides count, as in the outline; the circle's own distance would miss the
    // corner, which lies √2 radii from the vertex.
    const [xs, ys] = this.carre()
    return distanceToPath(x, y, xs, ys)
  }

  /** The radius with which the mark passes through a place. */
  rayonVers({ x, y }: Position): number {
    const { u, centreX, centreY } = this
    const [dx, dy] = [x - centreX, y - centreY]
    if (!this.enCarre()) return Math.hypot(dx, dy)
    // These are the offsets along u and across it, both still multiplied by the length of u. For u
    // = (50, 0) and a place at (12, -16) from the vertex they are 600 and 800, so the radius is
    // 800 / 50 = 16.
    const along = [u.x * dx + u.y * dy, u.x * dy - u.y * dx].map(Math.abs)
    return Math.max(...along) / u.norme()
  }

  private dessineCarre(d: Drawing): void {
    const { centreX, centreY } = this
    const [xs, ys] = this.carre()
    const sides = xs.map((x, k) => `${x},${ys[k]}`).join(' ')
    // The vertex closes the shape for the filling, while the polyline below leaves it out, so that
    // no line is drawn over the sides of the angle.
    d.open('polygon')
      .set('points', `${centreX},${centreY} ${sides}`)
      .set('style', this.fond())
      .close()
    d.open('polyline').set('points', sides).set('style', `${this.trait()}fill:none`).close()
  }

  private dessineArc(d: Drawing): void {
    const { rayon: r } = this
    const angle = this.angle()
    const [start, end] = [this.at(r, 0), this.at(r, angle)]
    // Exactly half a turn counts as small. The flag becomes 1 only for the oriented subclasses,
    // whose angle can go beyond π.
    const large = Math.abs(angle) > Math.PI ? 1 : 0
    // In SVG a sweep flag of 1 means clockwise on the screen, hence 1 for negative angles.
    const arc = `M ${start.x} ${start.y}A${r},${r} 0 ${large} ${angle < 0 ? 1 : 0} ${end.x},${end.y}`
    d.open('path')
      .set('d', `${arc}L${this.centreX},${this.centreY}Z`)
      .set('style', this.fond())
      .close()
    d.open('path').set('d', arc).set('style', `${this.trait()}fill:none`).close()
    if (this.styleMarque & MarkStyles.marqueAvecTrait) this.dessineTraits(d, angle / 2)
  }

  /** Ticks across the middle of the arc. */
  private dessineTraits(d: Drawing, middle: number): void {
    const { rayon: r } = this
    const half = 5 * this.listeProprietaire.coefMult
    const style = this.trait()
    // Draws one tick centred on the arc at the given angle. Its direction is taken from the middle
    // of the arc and not from its own place, which keeps neighbouring ticks parallel.
    const tick = (angle: number, tilt: number) => {
      const centre = this.at(r, angle)
      const direction = this.at(1, middle + tilt)
      const [dx, dy] = [direction.x - this.centreX, direction.y - this.centreY]
      d.open('line')
        .set('x1', centre.x - half * dx)
        .set('y1', centre.y - half * dy)
        .set('x2', centre.x + half * dx)
        .set('y2', centre.y + half * dy)
        .set('style', style)
        .close()
    }
    const kind = MarkStyles.styleMarqueSegment(this.styleMarque)
    // The cross is two ticks through the same place, each 45° off the radius.
    if (kind === SegmentMarkKinds.marqueCroix) {
      tick(middle, Math.PI / 4)
      tick(middle, -Math.PI / 4)
      return
    }
    // The double mark has no tick in the middle; the kinds that go on past the next line have one
    // there and one on either side.
    if (kind !== SegmentMarkKinds.marqueDouble) tick(middle, 0)
    if (kind === SegmentMarkKinds.marqueSimple) return
    // Turns a distance along the arc into an angle: 3 at a radius of 16 gives about 0.185, which
    // puts the two ticks of a double mark nearly 6 apart.
    const apart = Math.atan((kind === SegmentMarkKinds.marqueDouble ? 3 : 5) / r)
    tick(middle + apart, 0)
    tick(middle - apart, 0)
  }

  /** Whether a place lies between the sides. */
  override surArc(x: number, y: number): boolean {
    const { u } = this
    const [dx, dy] = [x - this.centreX, y - this.centreY]
    const whole = this.angle()
    // Multiplying by the sign measures the place in the direction in which the mark itself runs.
    // For a mark of -90° a place 45° counterclockwise of u gives -45°, which becomes 315° below
    // and is outside; one 45° clockwise gives 45° and is inside.
    const from = Math.atan2(dx * u.y - dy * u.x, u.x * dx + u.y * dy) * Math.sign(whole)
    return (from < 0 ? from + turn : from) <= Math.abs(whole)
  }

  /**
   * Does nothing for marks without an arrow; CMarqueAngleOriente overrides it.
   */
  protected dessineFleche(_d: Drawing): void {}

  /** The end of the arc, where an arrow head has its tip, and the way back along the head. */
  pointe(motif: number): { readonly tip: Position; readonly back: PlaneVector } {
    const { rayon: r } = this
    const length = ArrowStyles.longeurFlechePourArc(motif, this.listeProprietaire)
    const angle = this.angle()
    // The head lies along the chord of its own length, except on a square, whose sides are straight.
    const turned = this.enCarre() ? 0 : Math.asin(Math.min(1, length / (2 * r)))
    // From the tip the tangent leads back at 90° to the radius, and a chord leans inwards from it
    // by asin(length / 2r). With a length of 16 and a radius of 16 that is 30°, so the back of the
    // head lies on the arc again. The sign makes it point back in both directions.
    const shaft = this.at(1, angle - Math.sign(angle) * (Math.PI / 2 + turned))
    const back = new PlaneVector(0, 0, shaft.x - this.centreX, shaft.y - this.centreY)
    back.vecteurColineaire(length, back)
    return { tip: this.at(r, angle), back }
  }

  /** Draws an arrow head at the end of the arc. */
  protected fleche(d: Drawing, motif: number): void {
    const { tip, back } = this.pointe(motif)
    // Each barb is the vector back turned by 30° about the tip, so the head opens by 60°.
    const end = (tilt: number) => {
      const w = new PlaneVector()
      back.tourne(tilt, w)
      return `${tip.x + w.x} ${tip.y + w.y}`
    }
    const full =
      motif === ArrowStyles.FlecheLonguePleine || motif === ArrowStyles.FlecheCourtePleine
    d.open('path')
      .set('d', `M${end(Math.PI / 6)}L${tip.x} ${tip.y}L${end(-Math.PI / 6)}${full ? 'Z' : ''}`)
      .set('style', `${this.trait()}fill:${full ? this.couleurTrait() : 'none'}`)
      .close()
  }

  /**
   * Two marks on the same sides stay distinct objects unless a subclass compares definitions, as
   * CMarqueAngleDroit does.
   */
  override confonduAvec(other: CElementBase): boolean {
    return this === other
  }
}

/** The right angle between a line and its perpendicular. */
export class CMarqueAngleDroit extends CMarqueAngleAncetre {
  static override readonly className = 'CMarqueAngleDroit'
  static override readonly record = fields<CMarqueAngleDroit>(f => [
    f.ref('perp', 'CDroitePerpendiculaire'),
  ])

  perp!: CDroitePerpendiculaire

  override enCarre(): boolean {
    return true
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { existe, a, d, vect } = this.perp
    this.existe = existe
    if (!existe) return
    const meet = { x: 0, y: 0 }
    // The vertex isn't a point of the figure here but the meeting of the perpendicular with its
    // line d, written into meet.
    lineIntersectionPoint(a.x, a.y, vect, d.point_x, d.point_y, d.vect, meet)
    this.centreX = meet.x
    this.centreY = meet.y
    vect.setCopy(this.u)
    d.vect.setCopy(this.v)
    // Comes last, as the circle's own positioning has to find the new centre.
    super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}

/** The angle between two sides, the short way. */
export class CMarqueAngleGeometrique extends CMarqueAngleAncetre {
  static override readonly className: string = 'CMarqueAngleGeometrique'
  static override readonly record = fields<CMarqueAngleGeometrique>(f => [
    f.ref('a', 'CPt'),
    f.ref('o', 'CPt'),
    f.ref('b', 'CPt'),
  ])

  /** A point of the first side, the vertex, a point of the second side. */
  a!: CPt
  o!: CPt
  b!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { a, o, b, u, v } = this
    // A side whose point falls on the vertex has no direction, so such a mark doesn't exist.
    this.existe = a.existe && o.existe && b.existe && !a.presqueEgal(o) && !b.presqueEgal(o)
    if (!this.existe) return
    this.centreX = o.x
    this.centreY = o.y
    u.setVecteur(o, a)
    v.setVecteur(o, b)
    const [first, second] = [u.angleRad(), v.angleRad()]
    // Sides in the same direction leave nothing to show, whereas opposite sides are kept and give
    // half a turn.
    this.existe = !isNearZero5(normalizeAngle(first - second))
    this.angleDroit = anglesPerpendicular(first, second)
    if (this.existe) super.positionne(infoRandom, dimf)
  }
}

/** The same with an arrow from the first side to the second. */
export class CMarqueAngleOriente extends CMarqueAngleGeometrique {
  static override readonly className: string = 'CMarqueAngleOriente'
  static override readonly record = fields<CMarqueAngleOriente>(f => [f.byte('motifFleche')])

  motifFleche: number = ArrowStyles.FlecheLonguePleine

  protected override dessineFleche(d: Drawing): void {
    this.fleche(d, this.motifFleche)
  }
}

/** Always counterclockwise on the screen. */
export class CMarqueAngleOrienteDirecte extends CMarqueAngleOriente {
  static override readonly className = 'CMarqueAngleOrienteDirecte'

  override angle(): number {
    const angle = super.angle()
    // The inherited angle lies between -π and π, so one turn is enough: -0.93 becomes about 5.36,
    // the long way round.
    return angle < 0 ? angle + turn : angle
  }

  override enCarre(): boolean {
    // Perpendicular sides also enclose 270° when taken the long way, and that has to be an arc, as
    // a square would show the wrong part.
    return this.angleDroit && this.angle() < Math.PI
  }
}

/** Always clockwise on the screen. */
export class CMarqueAngleOrienteIndirecte extends CMarqueAngleOriente {
  static override readonly className = 'CMarqueAngleOrienteIndirecte'

  override angle(): number {
    const angle = super.angle()
    // Half a turn, which the inherited method gives as π, becomes -π here and so runs clockwise.
    return angle > 0 ? angle - turn : angle
  }

  override enCarre(): boolean {
    // The square is kept for -90°; at -270° the mark is an arc.
    return this.angleDroit && this.angle() > -Math.PI
  }
}
