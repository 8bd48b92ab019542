import { CValeurAngle } from '../../calculation/objects/CValeur'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { distanceBetween, normalizeAngle } from '../../kernel/base/numbers'
import { PlaneVector, type Position, type WindowSize } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { ArcKinds, balayage } from './arcKinds'
import { CCercle } from './circles'
import type { CPt } from './points'

const turn = 2 * Math.PI
/** Directions as near as this are the same one; arcs shorter than it do not exist. */
const angleTolerance = 1e-5
/** Once around, for the arcs that have a direction. */
const wholeTurns: Partial<Record<number, number>> = {
  [ArcKinds.ArcDirect]: turn,
  [ArcKinds.ArcIndirect]: -turn,
}

/** Base of the arcs: a start on the circle and the angle at the centre. */
export class CArcDeCercleAncetre extends CCercle {
  static override readonly className: string = 'CArcDeCercleAncetre'

  origine_x = 0
  origine_y = 0
  /** From the start to the end, counterclockwise on the screen: in (-π, π], or a whole turn. */
  valeurAngleAuCentre = 0

  override getNature(): NatureMask {
    return ObjectNatures.NArc
  }

  override setClone(other: CArcDeCercleAncetre): void {
    super.setClone(other)
    this.origine_x = other.origine_x
    this.origine_y = other.origine_y
    this.valeurAngleAuCentre = other.valeurAngleAuCentre
  }

  /** The signed angle that the arc runs through. */
  balayage(): number {
    return balayage(this.natureArc(), this.valeurAngleAuCentre)
  }

  /** How far along the arc a polar angle lies, as a fraction of the whole; past 1 beyond its end. */
  private fraction(angle: number): number {
    const start = Math.atan2(this.centreY - this.origine_y, this.origine_x - this.centreX)
    const sweep = this.balayage()
    const along = (angle - start) * Math.sign(sweep)
    const wrapped = along - turn * Math.floor(along / turn)
    return (wrapped > turn - angleTolerance ? wrapped - turn : wrapped) / Math.abs(sweep)
  }

  override surArc(x: number, y: number): boolean {
    const angle = Math.atan2(this.centreY - y, x - this.centreX)
    return this.fraction(angle) <= 1 + angleTolerance / Math.abs(this.balayage())
  }

  override abscisseMinimale(): number {
    return 0
  }

  override abscisseMaximale(): number {
    return 1
  }

  // The abscissa grows from the start; that of a clockwise arc from its end.

  override abscisseCurviligne(angle: number): number {
    const fraction = Math.min(Math.max(this.fraction(angle), 0), 1)
    return this.natureArc() === ArcKinds.ArcIndirect ? 1 - fraction : fraction
  }

  override positionDe(abscissa: number, out: Position): void {
    const t = this.natureArc() === ArcKinds.ArcIndirect ? 1 - abscissa : abscissa
    this.pointA(t * this.balayage(), out)
  }

  /** Start, middle and end: there is one arc through them. */
  reperes(): readonly Position[] {
    return [0, 0.5, 1].map(abscissa => {
      const at = { x: 0, y: 0 }
      this.positionDe(abscissa, at)
      return at
    })
  }

  /** The point of the circle at a signed angle from the start, which is exactly there after a turn. */
  protected pointA(angle: number, out: Position): void {
    const { centreX, centreY } = this
    new PlaneVector(centreX, centreY, this.origine_x, this.origine_y).tourne(angle % turn, out)
    out.x += centreX
    out.y += centreY
  }

  /** The arc alone as path data. A whole circle goes in two halves: no arc is drawn back to its start. */
  path(): string {
    const { rayon: r, valeurAngleAuCentre: angle } = this
    const sweep = this.balayage()
    const large = sweep === angle ? 0 : 1
    const clockwise = sweep < 0 ? 1 : 0
    const ways = (Math.abs(angle) === turn ? [angle / 2, angle] : [angle]).map(to => {
      const end = { x: 0, y: 0 }
      this.pointA(to, end)
      return `A${r},${r} 0 ${large} ${clockwise} ${end.x},${end.y}`
    })
    return `M ${this.origine_x} ${this.origine_y}${ways.join('')}`
  }

  override dessine(d: Drawing): void {
    d.open('path').set('d', this.path()).set('style', `${this.styleTrait()}fill:none`).close()
  }
}

/** The short arc between two directions; base of the other ways around. */
export class CArcDeCercle extends CArcDeCercleAncetre {
  static override readonly className: string = 'CArcDeCercle'
  static override readonly record = fields<CArcDeCercle>(f => [
    f.ref('o', 'CPt'),
    f.ref('a', 'CPt'),
    f.optionalRef('pointFinArc', 'CPt'),
    f.custom({
      name: 'angleAuCentre',
      read(arc, stream, list) {
        if (arc.pointFinArc !== null) return
        arc.angleAuCentre = new CValeurAngle(list)
        arc.angleAuCentre.read(stream, list)
      },
      write(arc, stream, list) {
        if (arc.pointFinArc === null) arc.angleAuCentre?.write(stream, list)
      },
      copy(from, to, source, target) {
        to.angleAuCentre = from.angleAuCentre?.getClone(source, target) ?? null
      },
      same: (a, b) =>
        a.angleAuCentre === b.angleAuCentre ||
        (b.angleAuCentre !== null && a.angleAuCentre?.confonduAvec(b.angleAuCentre) === true),
      antecedents: arc => arc.angleAuCentre,
    }),
  ])

  /** Centre and start. */
  o!: CPt
  a!: CPt
  /** The direction in which the arc ends, or else the angle to it. */
  pointFinArc: CPt | null = null
  angleAuCentre: CValeurAngle | null = null

  override natureArc(): number {
    return ArcKinds.PetitArc
  }

  /** The angle at the centre, null while what gives it does not exist. */
  private angle(infoRandom: boolean): number | null {
    const { o, a, pointFinArc: end, angleAuCentre: value } = this
    if (end === null) {
      value?.positionne(infoRandom)
      return value?.existe ? this.orWholeTurn(value.rendValeurRadian(), value.rendValeur()) : null
    }
    // An end at the centre gives no direction.
    if (!end.existe || end.presqueEgal(o)) return null
    const [px, py, qx, qy] = [a.x - o.x, a.y - o.y, end.x - o.x, end.y - o.y]
    const angle = normalizeAngle(Math.atan2(qx * py - qy * px, qx * px + qy * py))
    const turned = this.orWholeTurn(angle, end.tourneDepuis(a, o))
    // Just past a whole turn there is none yet: that is where a locus is cut.
    return angle * turned < 1e-6 ? turned : angle
  }

  /** A whole turn ends in the same direction as none: only a given angle tells them apart. */
  private orWholeTurn(angle: number, given: number): number {
    const whole = wholeTurns[this.natureArc()] ?? 0
    return Math.abs(angle) < angleTolerance && given * whole > 1 ? whole : angle
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, a } = this
    const angle = o.existe && a.existe ? this.angle(infoRandom) : null
    this.existe = angle !== null && Math.abs(angle) >= angleTolerance
    if (!this.existe) return
    this.centreX = o.x
    this.centreY = o.y
    this.rayon = distanceBetween(o.x, o.y, a.x, a.y)
    this.origine_x = a.x
    this.origine_y = a.y
    this.valeurAngleAuCentre = angle as number
    super.positionne(infoRandom, dimf)
  }

  override positionneFull(infoRandom: boolean, dimf: WindowSize): void {
    if (this.angleAuCentre !== null) this.angleAuCentre.dejaPositionne = false
    this.positionne(infoRandom, dimf)
  }
}

/** The long way around. */
export class CGrandArcDeCercle extends CArcDeCercle {
  static override readonly className = 'CGrandArcDeCercle'

  override natureArc(): number {
    return ArcKinds.GrandArc
  }
}

/** Counterclockwise on the screen. */
export class CArcDeCercleDirect extends CArcDeCercle {
  static override readonly className = 'CArcDeCercleDirect'

  override natureArc(): number {
    return ArcKinds.ArcDirect
  }
}

/** Clockwise on the screen. */
export class CArcDeCercleIndirect extends CArcDeCercle {
  static override readonly className = 'CArcDeCercleIndirect'

  override natureArc(): number {
    return ArcKinds.ArcIndirect
  }
}
