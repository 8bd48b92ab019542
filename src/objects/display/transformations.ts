/*
 * Maps points, vectors and lengths to their images under rotations, similarities, dilations,
 * inversions, symmetries and translations. Positioning comes first: it settles whether the
 * transformation exists and stores numbers such as the angle, the ratio or the displacement, which
 * the mapping methods then use without checking existence again. Results are written into an
 * object that the caller supplies. With a centre or an axis, a point is mapped through its vector
 * from there, which is transformed and added back; an inversion instead computes a ratio for each
 * point, and a translation just adds its displacement.
 */
import { CValeur, CValeurAngle } from '../../calculation/objects/CValeur'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { PlaneVector, type Position } from '../../kernel/base/values'
import { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import type { CRepere } from '../geometry/frame'
import type { CDroiteAncetre } from '../geometry/lines'
import type { CPt } from '../geometry/points'
import type { CVecteur } from '../geometry/segments'

/** Base of the transformations, under which other objects have images. */
export abstract class CTransformation extends CElementBase {
  /**
   * The kinds are powers of two so that one number can stand for a set of them and be tested with
   * a bitwise and.
   */
  static override readonly className: string = 'CTransformation'

  // Kinds, one bit each
  static readonly translation = 1
  static readonly rotation = 2
  static readonly symetrieCentrale = 4
  static readonly symetrieAxiale = 8
  static readonly homothetie = 16
  static readonly similitude = 32
  static readonly inversion = 64
  static readonly translationParCoord = 128
  static readonly translationParVect = 256
  /**
   * The three translations together: 1 + 128 + 256.
   */
  static readonly tteTrans = 385
  /** Under which a line and its image are parallel. */
  static readonly tteTransImDtePar = 405

  abstract natureTransformation(): number
  /**
   * The image goes into out; nothing is returned. Callers have to look at existe first, and at
   * pointAUneImage for the point itself.
   */
  abstract transformePoint(x: number, y: number, out: Position): void
  abstract transformeVecteur(v: Position, out: Position): void

  override getNature(): NatureMask {
    return ObjectNatures.NTransformation
  }

  /**
   * For single points that have no image although the transformation exists, as the centre of an
   * inversion.
   */
  pointAUneImage(_point: CPt): boolean {
    return true
  }

  /** Turns the other way round, as a mirror does. */
  renverse(): boolean {
    return false
  }

  /**
   * Right as it stands for rotations, symmetries and translations; those with a ratio override it.
   */
  transformeLongueur(length: number): number {
    return length
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}

/** Base of the transformations that leave one point where it is. */
abstract class TransformationDeCentre extends CTransformation {
  static override readonly record = fields<TransformationDeCentre>(f => [f.ref('centre', 'CPt')])

  centre!: CPt

  override transformePoint(x: number, y: number, out: Position): void {
    const { centre } = this
    // With centre (100, 100) and a ratio of 2, (130, 140) gives the vector (30, 40), then (60,
    // 80), then (160, 180). The centre is added after out is written, so out must not be the
    // centre itself.
    this.transformeVecteur({ x: x - centre.x, y: y - centre.y }, out)
    out.x += centre.x
    out.y += centre.y
  }
}

export class CRotation extends TransformationDeCentre {
  static override readonly className: string = 'CRotation'
  static override readonly record = fields<CRotation>(f => [f.value('angle', CValeurAngle)])

  angle = new CValeurAngle(this.listeProprietaire, 0)
  /**
   * In radians, whatever unit the angle is entered in; keeps its last value while the rotation
   * does not exist.
   */
  valeurAngle = 0

  override natureTransformation(): number {
    return CTransformation.rotation
  }

  override positionne(infoRandom: boolean): void {
    // The angle has to be computed before its existence is asked for, and its value is read only
    // once it exists.
    this.angle.positionne(infoRandom)
    this.existe = this.centre.existe && this.angle.existe
    if (this.existe) this.valeurAngle = this.angle.rendValeurRadian()
  }

  override transformeVecteur({ x, y }: Position, out: Position): void {
    new PlaneVector(0, 0, x, y).tourne(this.valeurAngle, out)
  }

  /** Two centres that can never part are one. */
  override confonduAvec(other: CElementBase): boolean {
    // The class name is compared as well, because a similarity is also an instance of CRotation
    // and must not pass for a plain rotation.
    return (
      other instanceof CRotation &&
      other.className === this.className &&
      this.centre.confonduAvec(other.centre) &&
      this.angle.confonduAvec(other.angle)
    )
  }
}

export class CSimilitude extends CRotation {
  static override readonly className = 'CSimilitude'
  static override readonly record = fields<CSimilitude>(f => [f.value('rapport', CValeur)])

  rapport = new CValeur(this.listeProprietaire, 1)
  valeurRapport = 1

  /**
   * Gives its own bit alone, without that of the rotation it extends: a mask meant to take in both
   * needs 2 + 32.
   */
  override natureTransformation(): number {
    return CTransformation.similitude
  }

  override positionne(infoRandom: boolean): void {
    super.positionne(infoRandom)
    this.rapport.positionne(infoRandom)
    // Narrows what the rotation has just settled, so the base call has to come first.
    this.existe &&= this.rapport.existe
    if (this.existe) this.valeurRapport = this.rapport.rendValeur()
  }

  override transformeVecteur(v: Position, out: Position): void {
    // Turns first, then scales in place; a negative ratio also reverses the vector.
    super.transformeVecteur(v, out)
    out.x *= this.valeurRapport
    out.y *= this.valeurRapport
  }

  override transformeLongueur(length: number): number {
    // A length stays positive under a negative ratio: -2 turns 30 into 60.
    return Math.abs(this.valeurRapport) * length
  }

  override confonduAvec(other: CElementBase): boolean {
    // The base comparison has already required the same class name, which is what lets the cast
    // hold; the order of the two tests matters.
    return super.confonduAvec(other) && this.rapport.confonduAvec((other as CSimilitude).rapport)
  }
}

export class CHomothetie extends TransformationDeCentre {
  static override readonly className: string = 'CHomothetie'
  static override readonly record = fields<CHomothetie>(f => [f.value('rapport', CValeur)])

  rapport = new CValeur(this.listeProprietaire, 1)
  valeurRapport = 1

  override natureTransformation(): number {
    return CTransformation.homothetie
  }

  override positionne(infoRandom: boolean): void {
    // Computed even when the centre is missing, so that the ratio is up to date once the centre
    // comes back.
    this.rapport.positionne(infoRandom)
    this.existe = this.centre.existe && this.rapport.existe
    if (this.existe) this.valeurRapport = this.rapport.rendValeur()
  }

  override transformeVecteur({ x, y }: Position, out: Position): void {
    // Both coordinates were taken out of the vector beforehand, so out may be the very object
    // passed in.
    out.x = this.valeurRapport * x
    out.y = this.valeurRapport * y
  }

  override transformeLongueur(length: number): number {
    return Math.abs(this.valeurRapport) * length
  }
}

/** Distances to the centre and those of the images multiply to the ratio, in unit lengths. */
export class CInversion extends CHomothetie {
  static override readonly className = 'CInversion'
  /**
   * The unit length belongs to the list and is no field of the inversion, so the dependency has to
   * be declared apart.
   */
  static override readonly record = fields<CInversion>(f => [
    f.alsoDependsOn(inversion => inversion.listeProprietaire.pointeurLongueurUnite),
  ])

  override natureTransformation(): number {
    return CTransformation.inversion
  }

  /**
   * 0 stands for no usable unit, whether none is set or the one set does not exist; positionne
   * then makes the inversion not exist.
   */
  private unite(): number {
    const unit = this.listeProprietaire.pointeurLongueurUnite
    return unit?.existe ? unit.rendLongueur() : 0
  }

  override positionne(infoRandom: boolean): void {
    super.positionne(infoRandom)
    this.existe &&= this.unite() !== 0
  }

  override transformePoint(x: number, y: number, out: Position): void {
    const { centre } = this
    const [dx, dy] = [x - centre.x, y - centre.y]
    // The unit is squared because the product of two distances is an area. With a ratio of 4 and a
    // unit of 50 pixels, a point 40 pixels away gets the factor 10000 / 1600 = 6.25 and lands at
    // 250 pixels: 0.8 * 5 = 4 in units.
    const ratio = (this.valeurRapport * this.unite() ** 2) / (dx * dx + dy * dy)
    out.x = centre.x + ratio * dx
    out.y = centre.y + ratio * dy
  }

  override pointAUneImage(point: CPt): boolean {
    // At the centre the squared distance is 0 and the division gives no usable place; points that
    // nearly coincide with it are refused too.
    return !point.presqueEgal(this.centre)
  }
}

export class CSymetrieCentrale extends TransformationDeCentre {
  static override readonly className = 'CSymetrieCentrale'

  override natureTransformation(): number {
    return CTransformation.symetrieCentrale
  }

  override positionne(): void {
    this.existe = this.centre.existe
  }

  override transformeVecteur({ x, y }: Position, out: Position): void {
    out.x = -x
    out.y = -y
  }
}

export class CSymetrieAxiale extends CTransformation {
  static override readonly className = 'CSymetrieAxiale'
  static override readonly record = fields<CSymetrieAxiale>(f => [f.ref('axe', 'CDroiteAncetre')])

  axe!: CDroiteAncetre

  override natureTransformation(): number {
    return CTransformation.symetrieAxiale
  }

  override renverse(): boolean {
    return true
  }

  override positionne(): void {
    // A direction of zero length would make the division by its square fail in transformeVecteur.
    this.existe = this.axe.existe && !this.axe.vect.nul()
  }

  override transformePoint(x: number, y: number, out: Position): void {
    // Any point of the axis would do as origin, since the axis stays where it is.
    const { point_x, point_y } = this.axe
    this.transformeVecteur({ x: x - point_x, y: y - point_y }, out)
    out.x += point_x
    out.y += point_y
  }

  override transformeVecteur({ x, y }: Position, out: Position): void {
    const { x: dx, y: dy } = this.axe.vect
    // Dividing by the square makes the length of the direction irrelevant. For (1, 1), a is 0 and
    // b is 1, so (30, 10) becomes (10, 30).
    const square = dx * dx + dy * dy
    const a = (dx * dx - dy * dy) / square
    const b = (2 * dx * dy) / square
    out.x = a * x + b * y
    out.y = b * x - a * y
  }
}

/** Base of the translations; directions stay. */
abstract class Translation extends CTransformation {
  /**
   * One object for the whole life of the translation: subclasses overwrite its coordinates in
   * positionne.
   */
  protected readonly deplacement = { x: 0, y: 0 }

  override transformePoint(x: number, y: number, out: Position): void {
    out.x = x + this.deplacement.x
    out.y = y + this.deplacement.y
  }

  override transformeVecteur({ x, y }: Position, out: Position): void {
    // A vector has no position, so shifting both of its ends leaves it unchanged.
    out.x = x
    out.y = y
  }
}

/** By the vector from a point to another. */
export class CTranslation extends Translation {
  static override readonly className = 'CTranslation'
  static override readonly record = fields<CTranslation>(f => [
    f.ref('or', 'CPt'),
    f.ref('ex', 'CPt'),
  ])

  or!: CPt
  ex!: CPt

  override natureTransformation(): number {
    return CTransformation.translation
  }

  override positionne(): void {
    const { or, ex } = this
    // The displacement below is written even when a point does not exist; existe alone tells
    // whether it means anything.
    this.existe = or.existe && ex.existe
    this.deplacement.x = ex.x - or.x
    this.deplacement.y = ex.y - or.y
  }
}

/** By coordinates in a frame. */
export class CTranslationParCoord extends Translation {
  static override readonly className = 'CTranslationParCoord'
  static override readonly record = fields<CTranslationParCoord>(f => [
    f.ref('rep', 'CRepere'),
    f.value('x', CValeur),
    f.value('y', CValeur),
  ])

  rep!: CRepere
  x = new CValeur(this.listeProprietaire, 0)
  y = new CValeur(this.listeProprietaire, 0)

  override natureTransformation(): number {
    return CTransformation.translationParCoord
  }

  override positionne(infoRandom: boolean): void {
    const { rep, x, y } = this
    x.positionne(infoRandom)
    y.positionne(infoRandom)
    this.existe = rep.existe && x.existe && y.existe
    // Leaves the former displacement in place rather than reading values that do not exist.
    if (!this.existe) return
    // Coordinates are counted in graduations, and unitex says how many of them the vector u spans.
    // With u = (100, 0) and unitex = 2, an x of 3 gives a = 1.5 and a shift of 150 pixels.
    const [a, b] = [x.rendValeur() / rep.unitex, y.rendValeur() / rep.unitey]
    this.deplacement.x = a * rep.u.x + b * rep.v.x
    this.deplacement.y = a * rep.u.y + b * rep.v.y
  }
}

/** By a vector of the figure. */
export class CTransParVect extends Translation {
  static override readonly className = 'CTransParVect'
  static override readonly record = fields<CTransParVect>(f => [f.ref('vecteurTrans', 'CVecteur')])

  vecteurTrans!: CVecteur

  override natureTransformation(): number {
    return CTransformation.translationParVect
  }

  override positionne(): void {
    const { existe, x1, y1, x2, y2 } = this.vecteurTrans
    this.existe = existe
    // Only the difference of the ends counts, so moving the vector without turning or stretching
    // it changes no image.
    this.deplacement.x = x2 - x1
    this.deplacement.y = y2 - y1
  }
}
