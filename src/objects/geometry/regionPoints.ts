/*
 * Defines draggable points that remember their place relative to a disc, a polygon or the grid of
 * a frame, and so follow it when it changes. Positioning turns the stored numbers into a place on
 * the page, and dragging turns a place back into such numbers. In a disc or polygon a drag also
 * moves the point at once; on a grid it only changes the step counts, and the next positioning
 * gives the place. When the support is absent the point is too, but its numbers are kept for its
 * return.
 */
import { CValeur } from '../../calculation/objects/CValeur'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { added, distanceBetween } from '../../kernel/base/numbers'
import { PlaneVector, type Position, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import type { CCercle } from './circles'
import type { CRepere } from './frame'
import { CPointAncetrePointsMobiles } from './points'
import type { CPolygone } from './polygons'

/** A point that can be dragged inside a disc and keeps its place when the disc changes. */
export class CPointInterieurCercle extends CPointAncetrePointsMobiles {
  static override readonly className = 'CPointInterieurCercle'
  static override readonly record = fields<CPointInterieurCercle>(f => [
    f.ref('cercleAssocie', 'CCercle'),
    f.double('rapportHomothetie'),
    f.double('anglePolaire'),
  ])

  cercleAssocie!: CCercle
  /** Distance from the centre as a fraction of the radius, and direction. */
  rapportHomothetie = 0
  /**
   * In radians, counterclockwise as seen on the page.
   */
  anglePolaire = 0

  override getNature(): NatureMask {
    return ObjectNatures.NPointInterieurCercle
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { existe, centreX, centreY, rayon } = this.cercleAssocie
    const distance = this.rapportHomothetie * rayon
    const x = centreX + distance * Math.cos(this.anglePolaire)
    // The y of the page grows downwards, hence the minus sign. With centre (100,100), radius 50,
    // ratio 0.5 and an angle of a quarter turn, the point is at (100,75), above the centre.
    const y = centreY - distance * Math.sin(this.anglePolaire)
    this.placeOuAbsent(existe ? { x, y } : null, infoRandom, dimf)
  }

  override placeEn(x: number, y: number): void {
    super.placeEn(x, y)
    const { centreX, centreY, rayon } = this.cercleAssocie
    // At 20 from the centre of a disc of radius 50 the ratio is 0.4; once the radius is 100,
    // positioning puts the point at 40.
    this.rapportHomothetie = distanceBetween(x, y, centreX, centreY) / rayon
    this.anglePolaire = new PlaneVector(centreX, centreY, x, y).angleRad()
  }

  override deplaceVers(_dimf: WindowSize, x: number, y: number): boolean {
    const { centreX, centreY, rayon } = this.cercleAssocie
    // A place outside is refused rather than brought back to the circle; the circle itself is
    // allowed.
    if (distanceBetween(x, y, centreX, centreY) > rayon) return false
    this.placeEn(x, y)
    return true
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other) && this.presqueEgal(other as CPointInterieurCercle)
  }
}

/** A point that can be dragged inside a polygon and keeps its place among the vertices. */
export class CPointInterieurPolygone extends CPointAncetrePointsMobiles {
  static override readonly className = 'CPointInterieurPolygone'
  static override readonly record = fields<CPointInterieurPolygone>(f => [
    f.ref('polygoneAssocie', 'CPolygone'),
    f.bool('estSurCote'),
    f.int('indicePremierSommet'),
    f.double('alpha'),
    f.double('beta'),
    f.double('gamma'),
  ])

  polygoneAssocie!: CPolygone
  /** On the side that begins at a vertex, or in the triangle of that side and the first vertex. */
  estSurCote = false
  /**
   * With the starting weights 1, 0, 0 the point stands on the first vertex.
   */
  indicePremierSommet = 1
  /** Weights of the vertices of that side or triangle. */
  alpha = 1
  beta = 0
  /**
   * Not used on a side, which has only two weights.
   */
  gamma = 0

  override getNature(): NatureMask {
    return ObjectNatures.NPointInterieurPolygone
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeOuAbsent(this.polygoneAssocie.existe ? this.place() : null, infoRandom, dimf)
  }

  private place(): Position | null {
    const { alpha, beta, gamma, indicePremierSommet: k } = this
    const vertices = this.polygoneAssocie.sommets()
    const [first, a, b] = [vertices[0], vertices[k], vertices[k + 1]]
    // The stored index may go past the last side when the polygon has fewer vertices than the
    // point was made for.
    if (a === undefined || b === undefined) return null
    if (this.estSurCote) return { x: alpha * a.x + beta * b.x, y: alpha * a.y + beta * b.y }
    // Weights 0.5, 0.25, 0.25 on (0,0), (4,0), (4,4) give (2,1). If the last vertex goes to (4,8),
    // the same weights give (2,2).
    const x = alpha * first.x + beta * a.x + gamma * b.x
    const y = alpha * first.y + beta * a.y + gamma * b.y
    if (this.polygoneAssocie.pointInterieur(x, y)) return { x, y }
    // The triangle has left the polygon: the point stays on its outer side.
    const sum = beta + gamma
    // Leaves out the first vertex and scales the other two weights to a sum of 1: 0.2 and 0.6
    // become 0.25 and 0.75.
    return { x: (beta * a.x + gamma * b.x) / sum, y: (beta * a.y + gamma * b.y) / sum }
  }

  override placeEn(x: number, y: number): void {
    const found = this.polygoneAssocie.determinePositionInterieure(x, y)
    // Nothing is changed when no side or triangle holds the place, so the position and the weights
    // stay in agreement.
    if (found === null) return
    super.placeEn(x, y)
    this.estSurCote = found.onEdge
    // Index and weights are only meaningful together. A side gives two weights, and gamma then
    // becomes 0 instead of keeping the value from a former triangle.
    this.indicePremierSommet = found.index
    ;[this.alpha, this.beta, this.gamma = 0] = found.weights
  }

  override deplaceVers(_dimf: WindowSize, x: number, y: number): boolean {
    if (!this.polygoneAssocie.pointInterieur(x, y)) return false
    this.placeEn(x, y)
    return true
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other) && this.presqueEgal(other as CPointInterieurPolygone)
  }
}

const clamp = (x: number, [low, high]: readonly [number, number]) =>
  Math.min(Math.max(x, low), high)
/**
 * Clamping to these leaves a number as it is, so free axes need no case of their own.
 */
const unbounded = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY] as const

/** A point that can be dragged from crossing to crossing of a frame's grid. */
export class CPointBaseEnt extends CPointAncetrePointsMobiles {
  static override readonly className = 'CPointBaseEnt'
  static override readonly record = fields<CPointBaseEnt>(f => [
    f.ref('rep', 'CRepere'),
    f.double('abs', { defines: true }),
    f.double('ord', { defines: true }),
    f.bool('absLibres'),
    f.bool('ordLibres'),
    f.custom({
      name: 'absMin',
      // The record holds bounds only for the axes that are not free. `absLibres` and `ordLibres`
      // must therefore come before this field, as they decide how many values are read.
      read(point, stream, list) {
        for (const name of point.bornesUtiles()) {
          point[name] = new CValeur(list)
          point[name].read(stream, list)
        }
      },
      write(point, stream, list) {
        for (const name of point.bornesUtiles()) point[name].write(stream, list)
      },
      // All four bounds are cloned, even those of a free axis, which a record leaves out.
      copy(from, to, source, target) {
        for (const name of ['absMin', 'absMax', 'ordMin', 'ordMax'] as const)
          to[name] = from[name].getClone(source, target)
      },
      antecedents: point => point.bornesUtiles().map(name => point[name]),
    }),
  ])

  rep!: CRepere
  /** Steps along the axes from the first point of the frame. */
  abs = 0
  ord = 0
  absLibres = true
  ordLibres = true
  /** Bounds of the coordinates, where these are not free. */
  absMin = new CValeur(this.listeProprietaire, -5)
  absMax = new CValeur(this.listeProprietaire, 5)
  ordMin = new CValeur(this.listeProprietaire, -5)
  ordMax = new CValeur(this.listeProprietaire, 5)
  /**
   * Found at the last successful positioning, and kept for dragging, which does not compute the
   * bounds again.
   */
  private limitesAbs: readonly [number, number] = unbounded
  private limitesOrd: readonly [number, number] = unbounded

  /**
   * The order is that of the values in a record, for reading as for writing.
   */
  private bornesUtiles(): ('absMin' | 'absMax' | 'ordMin' | 'ordMax')[] {
    return [
      ...(this.absLibres ? [] : (['absMin', 'absMax'] as const)),
      ...(this.ordLibres ? [] : (['ordMin', 'ordMax'] as const)),
    ]
  }

  override getNature(): NatureMask {
    return ObjectNatures.NPointBaseEnt
  }

  /** Bounds of the steps along an axis; null when there is no step between them. */
  private limites(
    free: boolean,
    [min, max]: readonly [CValeur, CValeur],
    origin: number,
    unit: number,
    infoRandom: boolean,
  ): readonly [number, number] | null {
    if (free) return unbounded
    min.positionne(infoRandom)
    max.positionne(infoRandom)
    if (!min.existe || !max.existe) return null
    // Turns a coordinate into a number of steps: with origin 1 and unit 2, the bounds -5 and 5
    // become -3 and 2.
    const low = Math.round((min.rendValeur() - origin) / unit)
    const high = Math.round((max.rendValeur() - origin) / unit)
    return low <= high ? [low, high] : null
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeOuAbsent(this.rep.existe ? this.noeud(infoRandom) : null, infoRandom, dimf)
  }

  override positionneFull(infoRandom: boolean, dimf: WindowSize): void {
    // The bounds in use are marked as not yet positioned before `limites` positions them and asks
    // for their values.
    for (const name of this.bornesUtiles()) this[name].dejaPositionne = false
    this.positionne(infoRandom, dimf)
  }

  private noeud(infoRandom: boolean): Position | null {
    const { rep, absMin, absMax, ordMin, ordMax } = this
    const { valAbscisseOrigine: x0, valOrdonneeOrigine: y0, unitex, unitey } = rep
    const abs = this.limites(this.absLibres, [absMin, absMax], x0, unitex, infoRandom)
    const ord = this.limites(this.ordLibres, [ordMin, ordMax], y0, unitey, infoRandom)
    // Both axes are settled before anything is stored, so a failure on one leaves the former
    // limits and steps untouched.
    if (abs === null || ord === null) return null
    this.limitesAbs = abs
    this.limitesOrd = ord
    // The clamped step replaces the stored one: a point at step 4 brought to 2 by narrower bounds
    // stays at 2 when they widen again.
    this.abs = clamp(this.abs, abs)
    this.ord = clamp(this.ord, ord)
    return this.position(this.abs, this.ord)
  }

  /**
   * Place on the page of a crossing. With o at (100,200), u = (30,0) and v = (0,-30), steps 2 and
   * 1 give (160,170).
   */
  private position(abs: number, ord: number): Position {
    const { o, u, v } = this.rep
    return { x: o.x + abs * u.x + ord * v.x, y: o.y + abs * u.y + ord * v.y }
  }

  override coordonneesDans(rep: CRepere): Position {
    // In its own frame the coordinates come straight from the steps, without the rounding of a way
    // through the page: origin 1, unit 0.5 and step 3 give 2.5. Another frame has to go by the
    // place.
    if (rep !== this.rep) return super.coordonneesDans(rep)
    const { valAbscisseOrigine, valOrdonneeOrigine, unitex, unitey } = rep
    return {
      x: added(valAbscisseOrigine, this.abs * unitex),
      y: added(valOrdonneeOrigine, this.ord * unitey),
    }
  }

  override deplaceVers(dimf: WindowSize, x: number, y: number): boolean {
    if (!this.rep.existe || !dimf.dansFenetre(x, y)) return false
    const steps = this.rep.getCoord(x, y)
    // A half goes down, unlike with `Math.round`: 2.5 gives 2, while 2.6 gives 3.
    const nearest = (s: number) => Math.ceil(s - 0.5)
    let [abs, ord] = [nearest(steps.x), nearest(steps.y)]
    const visible = (a: number, b: number) => {
      const at = this.position(a, b)
      return dimf.dansFenetre(at.x, at.y)
    }
    if (!visible(abs, ord)) {
      // Beyond the border the nearest crossing of the same cell that can be seen is taken.
      const [left, low] = [Math.floor(steps.x), Math.floor(steps.y)]
      const corners = [
        [left, low],
        [left + 1, low],
        [left + 1, low + 1],
        [left, low + 1],
      ]
      // Measured in steps, not on the page, so both axes count alike whatever the lengths of u and
      // v.
      const distance = ([a, b]: number[]) => Math.hypot(a - steps.x, b - steps.y)
      // At steps (2.8, 1.1) with (3,1) out of sight, (2,1) at about 0.81 is preferred to (3,2) at
      // about 0.92, and (2,2) is dropped for being more than a step away. If none is left, the
      // corner with the lower steps is taken.
      const seen = corners.filter(([a, b]) => visible(a, b) && distance([a, b]) < 1)
      ;[abs, ord] = seen.sort((p, q) => distance(p) - distance(q))[0] ?? corners[0]
    }
    // The bounds come last and so prevail over what can be seen.
    this.abs = clamp(abs, this.limitesAbs)
    this.ord = clamp(ord, this.limitesOrd)
    this.existe = true
    return true
  }
}
