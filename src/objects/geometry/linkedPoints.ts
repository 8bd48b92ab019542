import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { distanceBetween, isNearZero, isNearZero13 } from '../../kernel/base/numbers'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import type { CCercle } from './circles'
import type { CDroiteAncetre } from './lines'
import { orthogonalProjection, pointOnSegment } from './planeGeometry'
import { CPointAncetrePointsMobiles, CPt } from './points'
import type { CLignePolygonaleAncetre } from './polygons'

/** Base of the points held on an object by their abscissa along it. */
export class CPointLie extends CPointAncetrePointsMobiles {
  static override readonly className: string = 'CPointLie'
  static override readonly record = fields<CPointLie>(f => [f.double('abscisse')])

  abscisse = 0
  /** How far the figure has been zoomed. */
  private zoomedBy = 1

  override getNature(): NatureMask {
    return ObjectNatures.NPointLie
  }

  override setClone(other: CPointLie): void {
    super.setClone(other)
    this.abscisse = other.abscisse
  }

  /** The object that holds the point. */
  protected porteur(): CElementBase | null {
    return null
  }

  donneAbscisse(abscissa: number): void {
    this.abscisse = abscissa
  }

  /** The result brings the point back to where it is now, also in a figure that has been zoomed since. */
  hold(): () => void {
    const { abscisse, zoomedBy } = this
    return () => this.donneAbscisse(this.abscisseZoomee(abscisse, this.zoomedBy / zoomedBy))
  }

  /** Where a place along the object lies in a figure that has been zoomed. */
  abscisseZoomee(abscissa: number, _ratio: number): number {
    return abscissa
  }

  override zoom(ratio: number): void {
    this.abscisse = this.abscisseZoomee(this.abscisse, ratio)
    this.zoomedBy *= ratio
  }

  /** The abscissa nearest to a place; null where the point cannot follow. */
  abscisseVers(_dimf: WindowSize, _x: number, _y: number): number | null {
    return null
  }

  override deplaceVers(dimf: WindowSize, x: number, y: number): boolean {
    const abscissa = this.abscisseVers(dimf, x, y)
    if (abscissa === null || !Number.isFinite(abscissa)) return false
    this.donneAbscisse(abscissa)
    return true
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CPointLie &&
      other.className === this.className &&
      other.porteur() === this.porteur() &&
      isNearZero(other.abscisse - this.abscisse)
    )
  }
}

export class CPointLieDroite extends CPointLie {
  static override readonly className = 'CPointLieDroite'
  static override readonly record = fields<CPointLieDroite>(f => [
    f.ref('droiteLiee', 'CDroiteAncetre'),
  ])

  droiteLiee!: CDroiteAncetre

  protected override porteur(): CElementBase {
    return this.droiteLiee
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { existe, point_x, point_y, vect } = this.droiteLiee
    const at = { x: point_x + this.abscisse * vect.x, y: point_y + this.abscisse * vect.y }
    this.placeOuAbsent(existe ? at : null, infoRandom, dimf)
  }

  override abscisseVers(dimf: WindowSize, x: number, y: number): number | null {
    const line = this.droiteLiee
    const { vect, point_x, point_y } = line
    if (vect.nul()) return null
    const out = { x: 0, y: 0 }
    orthogonalProjection(x, y, point_x, point_y, vect, out)
    const abscissa =
      Math.abs(vect.x) > Math.abs(vect.y) ? (out.x - point_x) / vect.x : (out.y - point_y) / vect.y
    if (line.estDeNature(ObjectNatures.NSegment)) {
      // The ends of a segment attract the point, and can be reached even from beyond them.
      const near = (px: number, py: number) =>
        Math.abs(out.x - px) <= 1 && Math.abs(out.y - py) <= 1
      if (near(point_x, point_y)) return 0
      if (near(point_x + vect.x, point_y + vect.y)) return 1
    }
    return line.appartientA(out.x, out.y) && dimf.dansFenetre(out.x, out.y) ? abscissa : null
  }

  override abscisseMinimale(): number {
    return this.droiteLiee.abscisseMinimale()
  }

  override abscisseMaximale(): number {
    return this.droiteLiee.abscisseMaximale()
  }

  /** A pinned point keeps its distance on a line whose direction has a length of its own. */
  override abscisseZoomee(abscissa: number, ratio: number): number {
    const { fixed, droiteLiee: line } = this
    if (fixed) return line.className === 'CDroiteDirectionFixe' ? abscissa / ratio : abscissa
    return line.longueurInvariable ? abscissa * ratio : abscissa
  }
}

export class CPointLieCercle extends CPointLie {
  static override readonly className = 'CPointLieCercle'
  static override readonly record = fields<CPointLieCercle>(f => [f.ref('cercleLie', 'CCercle')])

  cercleLie!: CCercle

  protected override porteur(): CElementBase {
    return this.cercleLie
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { cercleLie: circle, abscisse } = this
    const at = { x: 0, y: 0 }
    if (circle.existe) circle.positionDe(abscisse, at)
    // Between its ends a point is on the arc, whatever rounding makes of its direction.
    const within = abscisse >= circle.abscisseMinimale() && abscisse <= circle.abscisseMaximale()
    const exists = circle.existe && (within || circle.surArc(at.x, at.y))
    this.placeOuAbsent(exists ? at : null, infoRandom, dimf)
  }

  override abscisseVers(dimf: WindowSize, x: number, y: number): number | null {
    const { centreX, centreY } = this.cercleLie
    if ((x === centreX && y === centreY) || !this.cercleLie.surArc(x, y)) return null
    const angle = Math.atan2(centreY - y, x - centreX)
    const abscissa = this.cercleLie.abscisseCurviligne(angle < 0 ? angle + 2 * Math.PI : angle)
    const at = { x: 0, y: 0 }
    this.cercleLie.positionDe(abscissa, at)
    return dimf.dansFenetre(at.x, at.y) ? abscissa : null
  }

  override abscisseMinimale(): number {
    return this.cercleLie.abscisseMinimale()
  }

  override abscisseMaximale(): number {
    return this.cercleLie.abscisseMaximale()
  }

  override lieALigneFermee(): boolean {
    return this.abscisseMaximale() - this.abscisseMinimale() === 2 * Math.PI
  }
}

/** A place along an outline: how far on which of its sides, and by which abscissa it was given. */
interface PlaceOnSide {
  readonly side: number
  readonly part: number
  readonly abscissa: number
}

function placeOnSide(abscissa: number, sides: readonly number[], total: number): PlaceOnSide {
  let before = 0
  let side = 0
  while (side < sides.length - 1 && (before + sides[side]) / total < abscissa)
    before += sides[side++]
  return { side, part: (total * abscissa - before) / sides[side], abscissa }
}

const sum = (lengths: readonly number[]) => lengths.reduce((total, length) => total + length, 0)

/**
 * Where corners meet a trace of the side is left, or the abscissa would not say how far on it a point is. The
 * next side lends it, or the one before: all other corners keep their abscissas.
 */
function withTraces(sides: readonly number[], total: number): readonly number[] {
  let lent = 0
  const lend = (side: number) => {
    const left = Math.max(side - lent, total * 1e-8)
    lent += left - side
    return left
  }
  return sides.map(lend).reverse().map(lend).reverse()
}

/**
 * On a broken line or the outline of a polygon; the abscissa is a fraction of its length. The point
 * stays at its part of the side where it was put, and the abscissa follows.
 */
export class CPointLieLigne extends CPointLie {
  static override readonly className = 'CPointLieLigne'
  static override readonly record = fields<CPointLieLigne>(f => [
    f.ref('ligneLiee', 'CLignePolygonaleAncetre'),
  ])

  ligneLiee!: CLignePolygonaleAncetre
  /** Found anew when an abscissa was given. */
  private onSide: PlaceOnSide | null = null

  protected override porteur(): CElementBase {
    return this.ligneLiee
  }

  override donneAbscisse(abscissa: number): void {
    super.donneAbscisse(abscissa)
    this.onSide = null
  }

  override hold(): () => void {
    const { abscisse, onSide } = this
    return () => {
      this.donneAbscisse(abscisse)
      this.onSide = onSide
    }
  }

  private longueurs(): { readonly sides: readonly number[]; readonly total: number } {
    const p = this.ligneLiee.colPoints
    const sides = p.slice(1).map((q, k) => distanceBetween(p[k].x, p[k].y, q.x, q.y))
    return { sides, total: sum(sides) }
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const at = this.ligneLiee.existe ? this.place() : null
    this.placeOuAbsent(at, infoRandom, dimf)
  }

  private place(): Position | null {
    const { sides: lengths, total } = this.longueurs()
    if (total === 0) return null
    const sides = withTraces(lengths, total)
    this.onSide ??= placeOnSide(this.abscisse, sides, total)
    const { side, part, abscissa: given } = this.onSide
    const abscissa = (sum(sides.slice(0, side)) + part * sides[side]) / total
    // Rounding alone does not change a figure.
    this.abscisse = isNearZero13(abscissa - given) ? given : abscissa
    const [from, to] = [this.ligneLiee.colPoints[side], this.ligneLiee.colPoints[side + 1]]
    return { x: from.x + part * (to.x - from.x), y: from.y + part * (to.y - from.y) }
  }

  override abscisseVers(_dimf: WindowSize, x: number, y: number): number | null {
    const p = this.ligneLiee.colPoints
    const { sides, total } = this.longueurs()
    if (total === 0) return null
    let nearest = Number.POSITIVE_INFINITY
    let along = 0
    let before = 0
    const consider = (px: number, py: number, length: number) => {
      const distance = distanceBetween(px, py, x, y)
      if (distance >= nearest) return
      nearest = distance
      along = length
    }
    const foot = { x: 0, y: 0 }
    sides.forEach((side, k) => {
      const [a, b] = [p[k], p[k + 1]]
      consider(a.x, a.y, before)
      if (side > 0) {
        orthogonalProjection(x, y, a.x, a.y, { x: b.x - a.x, y: b.y - a.y }, foot)
        if (pointOnSegment(foot.x, foot.y, a.x, a.y, b.x, b.y))
          consider(foot.x, foot.y, before + distanceBetween(a.x, a.y, foot.x, foot.y))
      }
      before += side
    })
    const last = p[p.length - 1]
    if (!this.ligneLiee.lieALigneFermee()) consider(last.x, last.y, total)
    return along / total
  }

  override abscisseMinimale(): number {
    return this.ligneLiee.abscisseMinimale()
  }

  override abscisseMaximale(): number {
    return this.ligneLiee.abscisseMaximale()
  }
}

/** A point that goes where another one is. */
export class CPointLiePoint extends CPt {
  static override readonly className = 'CPointLiePoint'
  static override readonly record = fields<CPointLiePoint>(f => [f.ref('pointAssocie', 'CPt')])

  pointAssocie!: CPt

  override getNature(): NatureMask {
    return ObjectNatures.NPointLiePoint
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeOuAbsent(this.pointAssocie.existe ? this.pointAssocie : null, infoRandom, dimf)
  }
}
