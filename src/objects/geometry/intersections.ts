/*
 * Works out where lines and circles meet and gives these places to points of the figure. Two
 * helpers return a pair with fixed slots; the `CBipoint` classes keep such a pair and
 * `CPointLieBipoint` reads one slot of it, so the pair has to be positioned before its points. Two
 * lines meet at most once and need no pair. The classes with a `pointExclu` compute both meets
 * afresh and let `otherThan` drop the known one.
 */
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { distanceBetween } from '../../kernel/base/numbers'
import type { Position, WindowSize } from '../../kernel/base/values'
import { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CCercle } from './circles'
import { type CDroiteAncetre, samePair } from './lines'
import {
  CircleCircleIntersectionResult,
  intersectCircles,
  intersectLineCircle,
  intersectLines,
  LineCircleIntersectionResult,
  LineLineIntersectionResult,
} from './planeGeometry'
import { CPt } from './points'

/** Where two objects meet: up to two places, null where there is none; one that they only touch. */
type Meets = readonly [Position | null, Position | null, touching?: boolean]

const none: Meets = [null, null]

/** First the meet that lies further along the line, and only what both objects really reach. */
function lineAndCircle(line: CDroiteAncetre, circle: CCercle): Meets {
  // A line that does not exist can still hold the numbers of an earlier state, since its
  // `positionne` returns before it sets them.
  if (!line.existe || !circle.existe) return none
  // New objects each time: the calculation writes into them, and the result hands them on to a
  // `CBipoint` that keeps them.
  const one = { x: 0, y: 0 }
  const two = { x: 0, y: 0 }
  const { centreX, centreY, rayon } = circle
  const result = intersectLineCircle(
    line.point_x,
    line.point_y,
    line.vect,
    centreX,
    centreY,
    rayon,
    one,
    two,
  )
  if (result === LineCircleIntersectionResult.Vide) return none
  // The calculation takes the whole carrier and the full circle, so a ray or an arc can miss a
  // meet. That one is then null in its own slot and the other does not move up: a point with index
  // 2 goes on showing the second meet.
  const reached = (p: Position) =>
    line.appartientA(p.x, p.y) && circle.surArc(p.x, p.y) ? p : null
  const touching = result === LineCircleIntersectionResult.Tangents
  return [reached(one), touching ? null : reached(two), touching]
}

/** First the meet to the right on the screen when going from centre to centre. */
function circleAndCircle(a: CCercle, b: CCercle): Meets {
  if (!a.existe || !b.existe) return none
  const one = { x: 0, y: 0 }
  const two = { x: 0, y: 0 }
  const result = intersectCircles(
    a.centreX,
    a.centreY,
    a.rayon,
    b.centreX,
    b.centreY,
    b.rayon,
    one,
    two,
  )
  const { Vide, Confondus, Tangents } = CircleCircleIntersectionResult
  // Circles that coincide share all their places, so no pair can be singled out.
  if (result === Vide || result === Confondus) return none
  const reached = (p: Position) => (a.surArc(p.x, p.y) && b.surArc(p.x, p.y) ? p : null)
  return [reached(one), result === Tangents ? null : reached(two), result === Tangents]
}

/** Base of the pairs of meets, which points then show one by one. */
export class CBipoint extends CElementBase {
  static override readonly className: string = 'CBipoint'

  point1: Position | null = null
  point2: Position | null = null

  override getNature(): NatureMask {
    return ObjectNatures.NBipoint
  }

  override setClone(other: CBipoint): void {
    super.setClone(other)
    this.point1 = other.point1
    this.point2 = other.point2
  }

  protected rencontres(): Meets {
    return none
  }

  override positionne(): void {
    ;[this.point1, this.point2] = this.rencontres()
    // One place is enough: a ray that starts inside a circle meets it once, and the other slot
    // stays null.
    this.existe = this.point1 !== null || this.point2 !== null
  }
}

export class CIntDroiteCercle extends CBipoint {
  static override readonly className = 'CIntDroiteCercle'
  static override readonly record = fields<CIntDroiteCercle>(f => [
    f.ref('d', 'CDroiteAncetre'),
    f.ref('c', 'CCercle'),
  ])

  d!: CDroiteAncetre
  c!: CCercle

  protected override rencontres(): Meets {
    return lineAndCircle(this.d, this.c)
  }

  /**
   * A line and a circle cannot change places, so no swapped order has to be tried as it is for two
   * circles.
   */
  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}

export class CIntCercleCercle extends CBipoint {
  static override readonly className = 'CIntCercleCercle'
  static override readonly record = fields<CIntCercleCercle>(f => [
    f.ref('c1', 'CCercle'),
    f.ref('c2', 'CCercle'),
  ])

  c1!: CCercle
  c2!: CCercle

  protected override rencontres(): Meets {
    return circleAndCircle(this.c1, this.c2)
  }

  override confonduAvec(other: CElementBase): boolean {
    return other instanceof CIntCercleCercle && samePair(this.c1, this.c2, other.c1, other.c2)
  }
}

/** One of the two points of a pair. */
export class CPointLieBipoint extends CPt {
  static override readonly className = 'CPointLieBipoint'
  static override readonly record = fields<CPointLieBipoint>(f => [
    f.byte('indiceDansBipoint', { defines: true }),
    f.ref('ptBipoint', 'CBipoint'),
  ])

  indiceDansBipoint = 1
  ptBipoint!: CBipoint

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { point1, point2 } = this.ptBipoint
    // Index 1 takes the first slot, any other value the second; an empty slot passes null on.
    this.placeOuAbsent(this.indiceDansBipoint === 1 ? point1 : point2, infoRandom, dimf)
  }

  override ajouteAntecedents(list: CListeObjets): void {
    this.ptBipoint.ajouteAntecedents(list)
  }
}

export class CIntDroiteDroite extends CPt {
  static override readonly className = 'CIntDroiteDroite'
  static override readonly record = fields<CIntDroiteDroite>(f => [
    f.ref('droite1', 'CDroiteAncetre'),
    f.ref('droite2', 'CDroiteAncetre'),
  ])

  droite1!: CDroiteAncetre
  droite2!: CDroiteAncetre

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { droite1: a, droite2: b } = this
    const at = { x: 0, y: 0 }
    // The order counts: `intersectLines` must have filled `at` before `appartientA` can test it,
    // and parallel or coinciding lines stop the chain before that.
    const meets =
      a.existe &&
      b.existe &&
      intersectLines(a.point_x, a.point_y, a.vect, b.point_x, b.point_y, b.vect, at) ===
        LineLineIntersectionResult.Secantes &&
      a.appartientA(at.x, at.y) &&
      b.appartientA(at.x, at.y)
    this.placeOuAbsent(meets ? at : null, infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CIntDroiteDroite &&
      samePair(this.droite1, this.droite2, other.droite1, other.droite2)
    )
  }
}

/** The meet that is not the known point; where the objects touch, both are the point of contact. */
function otherThan(known: Position, [one, two, touching]: Meets): Position | null {
  // Must come first: at a contact the second slot is null and the first lies at the known point,
  // so the steps below would give null and the point would vanish.
  if (touching) return one
  const distance = (p: Position) => distanceBetween(p.x, p.y, known.x, known.y)
  // Objects that nearly touch give their meets, which are close then, with few exact digits.
  const isKnown = (p: Position) => distance(p) < 1e-4
  // `two` is the answer only if `one` is within 1e-4 of the known point and no farther from it
  // than `two`. With distances 0.00003 for `one` and 0.00001 for `two`, both are near enough to be
  // the known point, and `one`, the farther, is returned.
  if (one !== null && two !== null)
    return isKnown(one) && distance(one) <= distance(two) ? two : one
  // A single meet is the other one unless it lies at the known point; then there is nothing else
  // to show.
  const only = one ?? two
  return only !== null && isKnown(only) ? null : only
}

/** The second meet of two circles, where the first is already a point of the figure. */
export class CAutrePointIntersectionCercles extends CPt {
  static override readonly className = 'CAutrePointIntersectionCercles'
  static override readonly record = fields<CAutrePointIntersectionCercles>(f => [
    f.ref('c1', 'CCercle'),
    f.ref('c2', 'CCercle'),
    f.ref('pointExclu', 'CPt'),
  ])

  c1!: CCercle
  c2!: CCercle
  pointExclu!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const meets = circleAndCircle(this.c1, this.c2)
    this.placeOuAbsent(otherThan(this.pointExclu, meets), infoRandom, dimf)
  }

  override ajouteAntecedents(list: CListeObjets): void {
    list.add(this.c1)
    list.add(this.c2)
  }

  /**
   * The same circles with another excluded point can give the other meet, so that point has to
   * match too.
   */
  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CAutrePointIntersectionCercles &&
      this.pointExclu === other.pointExclu &&
      samePair(this.c1, this.c2, other.c1, other.c2)
    )
  }
}

/**
 * Recomputes both meets of a line and a circle and shows the one that `pointExclu` does not
 * occupy.
 */
export class CAutrePointIntersectionDroiteCercle extends CPt {
  static override readonly className = 'CAutrePointIntersectionDroiteCercle'
  static override readonly record = fields<CAutrePointIntersectionDroiteCercle>(f => [
    f.ref('c', 'CCercle'),
    f.ref('d', 'CDroiteAncetre'),
    f.ref('pointExclu', 'CPt'),
  ])

  c!: CCercle
  d!: CDroiteAncetre
  pointExclu!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const meets = lineAndCircle(this.d, this.c)
    this.placeOuAbsent(otherThan(this.pointExclu, meets), infoRandom, dimf)
  }

  override ajouteAntecedents(list: CListeObjets): void {
    list.add(this.c)
    list.add(this.d)
  }
}
