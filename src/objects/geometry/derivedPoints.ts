/*
 * Computes points from other objects: midpoints, centres, weighted means, projections, and points
 * given by numbers along a line, along a vector or in a frame. The usual path is to position the
 * formulas the point owns, work out a place, and pass it to placeOuAbsent, or null when a parent
 * or formula does not exist. Parents are read as they stand, so they have to be positioned first.
 * The confonduAvec overrides recognise the same construction with its arguments in another order,
 * not points that merely happen to coincide.
 */
import { CValeur, CValeurComp } from '../../calculation/objects/CValeur'
import { ComplexNumber } from '../../calculation/tree/ComplexNumber'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { COb } from '../../kernel/model/COb'
import { dependsThroughRecord, fields, loopDependsThroughRecord } from '../../kernel/model/record'
import type { CCercle } from './circles'
import type { CRepere } from './frame'
import { type CDroiteAncetre, samePair } from './lines'
import { orthogonalProjection } from './planeGeometry'
import { CPt } from './points'
import type { CVecteur } from './segments'

export class CMilieu extends CPt {
  static override readonly className = 'CMilieu'
  static override readonly record = fields<CMilieu>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
  ])

  point1!: CPt
  point2!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { point1: a, point2: b } = this
    this.existe = a.existe && b.existe
    // Leaves x and y at their former values; existe alone tells that they no longer hold.
    if (!this.existe) return
    this.x = (a.x + b.x) / 2
    this.y = (a.y + b.y) / 2
    super.positionne(infoRandom, dimf)
  }

  /**
   * The midpoint of A and B is also that of B and A, so the two points are compared as an
   * unordered pair.
   */
  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CMilieu && samePair(this.point1, this.point2, other.point1, other.point2)
    )
  }
}

/** Whether two lists hold the same, in any order. */
function pairedUp<T>(a: readonly T[], b: readonly T[], same: (a: T, b: T) => boolean): boolean {
  // A copy, because matched entries are removed from it and the caller's list must stay intact.
  const left = [...b]
  return (
    a.length === b.length &&
    a.every(one => {
      const at = left.findIndex(other => same(one, other))
      // Each entry serves once, so repeats are counted: [A, A, B] against [A, B, B] fails at the
      // second A.
      if (at !== -1) left.splice(at, 1)
      return at !== -1
    })
  )
}

/** The centre of gravity of three points. */
export class CCentreGravite extends CPt {
  static override readonly className = 'CCentreGravite'
  static override readonly record = fields<CCentreGravite>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
    f.ref('point3', 'CPt'),
  ])

  point1!: CPt
  point2!: CPt
  point3!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { point1: a, point2: b, point3: c } = this
    const exists = a.existe && b.existe && c.existe
    // May be worked out from outdated coordinates of an absent point; it is then dropped in favour
    // of null.
    const at = { x: (a.x + b.x + c.x) / 3, y: (a.y + b.y + c.y) / 3 }
    this.placeOuAbsent(exists ? at : null, infoRandom, dimf)
  }

  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CCentreGravite)) return false
    const { point1, point2, point3 } = other
    // Points are matched by identity: A, B, C and C, A, B give the same centre.
    return pairedUp(
      [this.point1, this.point2, this.point3],
      [point1, point2, point3],
      (own, one) => own === one,
    )
  }
}

export class CCentreCercle extends CPt {
  static override readonly className = 'CCentreCercle'
  static override readonly record = fields<CCentreCercle>(f => [f.ref('cercleAssocie', 'CCercle')])

  cercleAssocie!: CCercle

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    // Follows the existence of the circle, not of its centre: a circle shrunk to radius 0 is
    // absent, and this point with it.
    const { existe, centreX: x, centreY: y } = this.cercleAssocie
    this.placeOuAbsent(existe ? { x, y } : null, infoRandom, dimf)
  }
}

/** A point and its weight in a barycentre. */
export class CNoeudPondere extends COb {
  static override readonly className = 'CNoeudPondere'
  static override readonly record = fields<CNoeudPondere>(f => [
    f.value('poids', CValeur),
    f.ref('pointAssocie', 'CPt'),
  ])

  pointAssocie!: CPt
  poids: CValeur

  /**
   * Without pointAssocie the field is undefined despite its type and has to be filled before the
   * node is used. The weight defaults to 1.
   */
  constructor(list: CListeObjets, pointAssocie?: CPt, poids = new CValeur(list, 1)) {
    super(list)
    this.pointAssocie = pointAssocie as CPt
    this.poids = poids
  }

  depDe(element: COb): boolean {
    return dependsThroughRecord(this, element)
  }

  dependDePourBoucle(element: COb): boolean {
    return loopDependsThroughRecord(this, element)
  }

  /**
   * The point has to be the same object, whereas the weights are compared by their own
   * confonduAvec.
   */
  confonduAvec(other: CNoeudPondere): boolean {
    return this.pointAssocie === other.pointAssocie && this.poids.confonduAvec(other.poids)
  }

  remplacePoint(old: COb, replacement: COb): void {
    if (this.pointAssocie === old) this.pointAssocie = replacement as CPt
  }
}

export class CBarycentre extends CPt {
  static override readonly className = 'CBarycentre'
  static override readonly record = fields<CBarycentre>(f => [f.parts('col', CNoeudPondere)])

  col: readonly CNoeudPondere[] = []

  override getNature(): NatureMask {
    return ObjectNatures.NBarycentre
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeOuAbsent(this.centre(infoRandom), infoRandom, dimf)
  }

  /**
   * Returns null when a point or weight is absent or when the weights cancel out. Weight 1 at (0,
   * 0) and weight 2 at (30, 0) sum to x = 60 and sum = 3, hence (20, 0). An empty list gives 0 <=
   * 0 in the last test, so null as well.
   */
  private centre(infoRandom: boolean): Position | null {
    let [x, y, sum, size] = [0, 0, 0, 0]
    for (const { pointAssocie: point, poids } of this.col) {
      // Has to precede the test of poids.existe and the reading of its value.
      poids.positionne(infoRandom)
      if (!point.existe || !poids.existe) return null
      const weight = poids.rendValeur()
      x += weight * point.x
      y += weight * point.y
      sum += weight
      // The scale for judging whether the sum is zero: weights 0.1, 0.2 and -0.3 give a size of
      // about 0.6 and so a threshold near 6e-15, well above their rounding error. A fixed
      // threshold would be wrong for very large or very small weights.
      size += Math.abs(weight)
    }
    // 0.1, 0.2 and -0.3 make 0, but for rounding.
    return Math.abs(sum) <= 1e-14 * size ? null : { x: x / sum, y: y / sum }
  }

  override positionneFull(infoRandom: boolean, dimf: WindowSize): void {
    // Clears the mark on each weight first, so that none passes for already positioned when
    // positionne runs.
    for (const { poids } of this.col) poids.dejaPositionne = false
    this.positionne(infoRandom, dimf)
  }

  /**
   * Gives the weighted points themselves, since the nodes are only holders and not objects of the
   * figure.
   */
  override ajouteAntecedents(list: CListeObjets): void {
    for (const { pointAssocie } of this.col) list.add(pointAssocie)
  }

  /** The same weighted points in any order. */
  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CBarycentre &&
      pairedUp(this.col, other.col, (own, node) => own.confonduAvec(node))
    )
  }
}

/** The foot of the perpendicular from a point to a line. */
export class CPointProjete extends CPt {
  static override readonly className = 'CPointProjete'
  static override readonly record = fields<CPointProjete>(f => [
    f.ref('a', 'CPt'),
    f.ref('d', 'CDroiteAncetre'),
  ])

  a!: CPt
  d!: CDroiteAncetre

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { a, d } = this
    const foot = { x: 0, y: 0 }
    const exists = a.existe && d.existe
    // Writes its result into foot, and is called only when both parents exist.
    if (exists) orthogonalProjection(a.x, a.y, d.point_x, d.point_y, d.vect, foot)
    // The foot is found on the endless line, so on an object with an end it can fall beyond that
    // end; appartientA then refuses it and the point is absent.
    this.placeOuAbsent(exists && d.appartientA(foot.x, foot.y) ? foot : null, infoRandom, dimf)
  }
}

/** On the line through two points, at an abscissa given by a formula. */
export class CPointParAbscisse extends CPt {
  static override readonly className = 'CPointParAbscisse'
  static override readonly record = fields<CPointParAbscisse>(f => [
    f.ref('origine', 'CPt'),
    f.ref('extremite', 'CPt'),
    f.value('abscisse', CValeur),
  ])

  origine!: CPt
  extremite!: CPt
  abscisse = new CValeur(this.listeProprietaire, 0)

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { origine: o, extremite: e, abscisse } = this
    abscisse.positionne(infoRandom)
    const k = abscisse.rendValeur()
    // 0 gives origine, 1 gives extremite, and values outside that range go past them: from (10,
    // 20) to (50, 20), k = 0.25 gives (20, 20) and k = -1 gives (-30, 20).
    const at = { x: o.x + k * (e.x - o.x), y: o.y + k * (e.y - o.y) }
    this.placeOuAbsent(o.existe && e.existe && abscisse.existe ? at : null, infoRandom, dimf)
  }

  /**
   * The abscissa has its 0 at one of these points and its 1 at the other, so it means nothing
   * without both.
   */
  override nomIndispensable(element: CElementBase): boolean {
    return element === this.origine || element === this.extremite
  }
}

/** A point moved by a multiple of a vector. */
export class CPointParMultVect extends CPt {
  static override readonly className = 'CPointParMultVect'
  static override readonly record = fields<CPointParMultVect>(f => [
    f.ref('antecedent', 'CPt'),
    f.ref('vect', 'CVecteur'),
    f.value('coef', CValeur),
  ])

  antecedent!: CPt
  vect!: CVecteur
  coef = new CValeur(this.listeProprietaire, 1)

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { antecedent: a, vect: v, coef } = this
    coef.positionne(infoRandom)
    const k = coef.rendValeur()
    // Only the difference of the vector's ends counts, not where it is drawn: from (10, 10), a
    // vector from (0, 0) to (30, -20) taken twice leads to (70, -30). A coefficient of 0 leaves
    // the point on its antecedent.
    const at = { x: a.x + k * (v.x2 - v.x1), y: a.y + k * (v.y2 - v.y1) }
    this.placeOuAbsent(a.existe && v.existe && coef.existe ? at : null, infoRandom, dimf)
  }
}

/** A point moved by the sum of two vectors. */
export class CPointParSommeVect extends CPt {
  static override readonly className = 'CPointParSommeVect'
  static override readonly record = fields<CPointParSommeVect>(f => [
    f.ref('antecedent', 'CPt'),
    f.ref('vecteur1', 'CVecteur'),
    f.ref('vecteur2', 'CVecteur'),
  ])

  antecedent!: CPt
  vecteur1!: CVecteur
  vecteur2!: CVecteur

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { antecedent: a, vecteur1: v, vecteur2: w } = this
    // Adds both displacements, end minus start, so swapping the vectors gives the same point.
    const at = { x: a.x + v.x2 - v.x1 + w.x2 - w.x1, y: a.y + v.y2 - v.y1 + w.y2 - w.y1 }
    this.placeOuAbsent(a.existe && v.existe && w.existe ? at : null, infoRandom, dimf)
  }

  /**
   * Antecedents and vectors are compared by their own confonduAvec rather than by identity, so
   * equal constructions match even when built on distinct objects. The vectors may come in either
   * order.
   */
  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CPointParSommeVect) || !this.antecedent.confonduAvec(other.antecedent))
      return false
    const { vecteur1: v, vecteur2: w } = this
    return (
      (v.confonduAvec(other.vecteur1) && w.confonduAvec(other.vecteur2)) ||
      (v.confonduAvec(other.vecteur2) && w.confonduAvec(other.vecteur1))
    )
  }
}

/** A point given by its coordinates in a frame. */
export class CPointDansRepere extends CPt {
  static override readonly className = 'CPointDansRepere'
  static override readonly record = fields<CPointDansRepere>(f => [
    f.ref('rep', 'CRepere'),
    f.value('abs', CValeur),
    f.value('ord', CValeur),
  ])

  rep!: CRepere
  abs = new CValeur(this.listeProprietaire, 0)
  ord = new CValeur(this.listeProprietaire, 0)

  override getNature(): NatureMask {
    return ObjectNatures.NPointDansRepere
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { rep, abs, ord } = this
    abs.positionne(infoRandom)
    ord.positionne(infoRandom)
    const exists = rep.existe && abs.existe && ord.existe
    // The frame is asked to convert only once it and both formulas are known to exist.
    const at = exists ? rep.getAbsCoord(abs.rendValeur(), ord.rendValeur()) : null
    this.placeOuAbsent(at, infoRandom, dimf)
  }

  /**
   * In its own frame the point gives back the formulas' values directly, free of the rounding of a
   * conversion to the window and back. They are those of the last positionne.
   */
  override coordonneesDans(rep: CRepere): Position {
    if (rep !== this.rep) return super.coordonneesDans(rep)
    return { x: this.abs.rendValeur(), y: this.ord.rendValeur() }
  }

  /**
   * Replaces the frame by the three points it is built on.
   */
  override ajouteAntecedents(list: CListeObjets): void {
    for (const point of [this.rep.o, this.rep.i, this.rep.j]) list.add(point)
  }
}

/** A point given by a complex number in a frame. */
export class CPointParAffixe extends CPt {
  static override readonly className = 'CPointParAffixe'
  static override readonly record = fields<CPointParAffixe>(f => [
    f.ref('rep', 'CRepere'),
    f.value('affixe', CValeurComp),
  ])

  rep!: CRepere
  affixe = new CValeurComp(this.listeProprietaire)
  /**
   * Filled by positionne and read again by coordonneesDans, which is therefore valid only after a
   * placing.
   */
  private readonly z = new ComplexNumber()

  override getNature(): NatureMask {
    return ObjectNatures.NPointParAffixe
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { rep, affixe, z } = this
    affixe.positionne(infoRandom)
    // Copies the value into z even when the formula does not exist; the test on the next line
    // keeps such a value from placing the point.
    affixe.rendValeurComplexe(z)
    const at = rep.existe && affixe.existe ? rep.getAbsCoord(z.x, z.y) : null
    this.placeOuAbsent(at, infoRandom, dimf)
  }

  /**
   * In its own frame the real and imaginary parts are the coordinates: 2 + 3i gives (2, 3), with
   * no conversion back from the window.
   */
  override coordonneesDans(rep: CRepere): Position {
    return rep === this.rep ? { x: this.z.x, y: this.z.y } : super.coordonneesDans(rep)
  }
}
