/*
 * Gives the images of points, lines, rays, circles and arcs under a transformation. Nothing is
 * constructed by hand: on each positioning an image reads its antecedent, sends the defining
 * values through the transformation, writes them into its own inherited fields and then lets its
 * base class finish. Antecedent and transformation therefore have to be positioned first. Where
 * either is absent the image is absent too, and the base class of a line or circle isn't called.
 */
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { ArcKinds } from '../geometry/arcKinds'
import { CArcDeCercleAncetre } from '../geometry/arcs'
import { CCercle } from '../geometry/circles'
import { CDemiDroite, CDroite, type CDroiteAncetre } from '../geometry/lines'
import { CPt } from '../geometry/points'
import { CRotation, type CTransformation } from './transformations'

interface Image extends CElementBase {
  readonly antecedent: CElementBase
  readonly transformation: CTransformation
}

/** The same object under the same transformation. */
function sameImage(a: Image, b: CElementBase): boolean {
  const other = b as Image
  // The cast proves nothing by itself; className is compared first, so the other fields are read
  // only from an object of the same class. The antecedents must be one and the same object, while
  // the transformations need only coincide.
  return (
    a.className === b.className &&
    a.antecedent === other.antecedent &&
    a.transformation.confonduAvec(other.transformation)
  )
}

export class CPointImage extends CPt {
  static override readonly className = 'CPointImage'
  static override readonly record = fields<CPointImage>(f => [
    f.ref('antecedent', 'CPt'),
    f.ref('transformation', 'CTransformation'),
  ])

  antecedent!: CPt
  transformation!: CTransformation

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { antecedent, transformation } = this
    // The transformation is asked about the point only when both exist, as it can refuse a single
    // point even while it exists itself.
    const exists =
      antecedent.existe && transformation.existe && transformation.pointAUneImage(antecedent)
    const at = { x: 0, y: 0 }
    if (exists) transformation.transformePoint(antecedent.x, antecedent.y, at)
    // An absent point also goes through here, with null, so that existence and position are
    // settled in one place.
    this.placeOuAbsent(exists ? at : null, infoRandom, dimf)
  }

  override estPointImage(): boolean {
    return true
  }

  /** A similarity can lead back to the start by half a turn. */
  override tourneDepuis(point: CPt, centre: CPt): number {
    const { antecedent, transformation: by } = this
    // The centre has to be the same object, not merely a point at the same place, and the
    // similarity is told apart by its name because instanceof lets it through.
    const turns = by instanceof CRotation && by.className !== 'CSimilitude' && by.centre === centre
    return turns && antecedent === point ? by.angle.rendValeur() : 0
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CPointImage &&
      this.transformation.confonduAvec(other.transformation) &&
      this.antecedent.confonduAvec(other.antecedent)
    )
  }
}

/** Takes the image of a carrier; false where there is none. */
function carryOver(
  image: CDroiteAncetre,
  { existe, point_x, point_y, vect, longueurInvariable }: CDroiteAncetre,
  transformation: CTransformation,
): boolean {
  if (!existe || !transformation.existe) return false
  const at = { x: 0, y: 0 }
  transformation.transformePoint(point_x, point_y, at)
  image.point_x = at.x
  image.point_y = at.y
  // Writes into the vector that the image already has; point and direction go through separate
  // methods, since a translation moves the one and leaves the other alone.
  transformation.transformeVecteur(vect, image.vect)
  image.longueurInvariable = longueurInvariable
  return true
}

export class CDroiteImage extends CDroite {
  static override readonly className = 'CDroiteImage'
  static override readonly record = fields<CDroiteImage>(f => [
    f.ref('antecedent', 'CDroite'),
    f.ref('transformation', 'CTransformation'),
  ])

  antecedent!: CDroite
  transformation!: CTransformation

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.existe = carryOver(this, this.antecedent, this.transformation)
    // The base class works from the point and vector just carried over, so it runs after them and
    // only if there are any.
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return sameImage(this, other)
  }
}

export class CDemiDroiteImage extends CDemiDroite {
  static override readonly className = 'CDemiDroiteImage'
  static override readonly record = fields<CDemiDroiteImage>(f => [
    f.ref('antecedent', 'CDemiDroite'),
    f.ref('transformation', 'CTransformation'),
  ])

  antecedent!: CDemiDroite
  transformation!: CTransformation

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.existe = carryOver(this, this.antecedent, this.transformation)
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return sameImage(this, other)
  }
}

/** Takes the image of a centre and a radius; false where there is none. */
function carryCircle(
  image: CCercle,
  { existe, centreX, centreY, rayon }: CCercle,
  transformation: CTransformation,
): boolean {
  // The radius is set before the check on existence: it follows the transformation even while the
  // antecedent is absent, and is -1 without a transformation.
  image.rayon = transformation.existe ? transformation.transformeLongueur(rayon) : -1
  if (!existe || !transformation.existe) return false
  const at = { x: 0, y: 0 }
  transformation.transformePoint(centreX, centreY, at)
  image.centreX = at.x
  image.centreY = at.y
  return true
}

export class CCercleImage extends CCercle {
  static override readonly className = 'CCercleImage'
  static override readonly record = fields<CCercleImage>(f => [
    f.ref('antecedent', 'CCercle'),
    f.ref('transformation', 'CTransformation'),
  ])

  antecedent!: CCercle
  transformation!: CTransformation

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    // The centre and radius are in place before the base class runs.
    this.existe = carryCircle(this, this.antecedent, this.transformation)
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return sameImage(this, other)
  }
}

const { ArcDirect, ArcIndirect } = ArcKinds

export class CArcDeCercleImage extends CArcDeCercleAncetre {
  static override readonly className = 'CArcDeCercleImage'
  static override readonly record = fields<CArcDeCercleImage>(f => [
    f.ref('transformation', 'CTransformation'),
    f.ref('antecedent', 'CArcDeCercleAncetre'),
  ])

  transformation!: CTransformation
  antecedent!: CArcDeCercleAncetre

  /** A mirror makes a clockwise arc of a counterclockwise one. */
  override natureArc(): number {
    const kind = this.antecedent.natureArc()
    // Rotations and other transformations that keep the orientation leave the kind as it is.
    if (!this.transformation.renverse()) return kind
    if (kind === ArcDirect) return ArcIndirect
    // Kinds that are neither direct nor indirect don't depend on the orientation and pass through
    // a mirror unchanged.
    return kind === ArcIndirect ? ArcDirect : kind
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { antecedent, transformation } = this
    this.existe = carryCircle(this, antecedent, transformation)
    if (!this.existe) return
    const start = { x: 0, y: 0 }
    // The arc is carried as centre, radius, starting point and signed angle; its end isn't
    // transformed but follows from these.
    transformation.transformePoint(antecedent.origine_x, antecedent.origine_y, start)
    this.origine_x = start.x
    this.origine_y = start.y
    const angle = antecedent.valeurAngleAuCentre
    // The sign has to turn together with natureArc. A half circle of π above its centre gets -π in
    // a horizontal mirror and lies below; with the old sign it would bulge to the wrong side.
    this.valeurAngleAuCentre = transformation.renverse() ? -angle : angle
    super.positionne(infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return sameImage(this, other)
  }
}
