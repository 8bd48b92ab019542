import type { WindowSize } from '../../kernel/base/values'
import type { CPt } from '../geometry/points'
import type { CLieuDeBase, LocusPiece } from './loci'

/** Between two samples the step is halved so many times: a steep end would seem cut off. */
const halvings = 16
/** Nearer to its end nobody sees what is missing, in pixels. */
const nearEnough = 0.2
/** Waves turn back as sharply as at a pole: after so many turns without one no more are looked into. */
const mostInVain = 3

/** All poles and ends together take no more than twice as many states as the curve itself. */
export const mostForEnds = (samples: number): number => 2 * samples

/** A value of what moves, and where the point is then. */
type CurvePoint = readonly [value: number, x: number, y: number]
/** Leads the point to where it is for a value, unless that would be too heavy. */
type Show = (value: number) => boolean

/** The value between two others for which something is farthest, as halves lead there from `top`, where it is 0. */
function farthest(from: number, top: number, to: number, far: (value: number) => number): number {
  let most = 0
  for (let step = 0; step < 2 * halvings && most < Number.POSITIVE_INFINITY; step++) {
    const isAfter = Math.abs(to - top) > Math.abs(top - from)
    const middle = (top + (isAfter ? to : from)) / 2
    const found = far(middle)
    if (found > most) {
      if (isAfter) from = top
      else to = top
      top = middle
      if (found - most < nearEnough) break
      most = found
    } else if (isAfter) to = middle
    else from = middle
  }
  return top
}

/**
 * Draws the curve of a point that is led from sample to sample. It is lifted where the curve is
 * interrupted, and looks between the samples for what they miss there: ends and poles.
 */
export class LocusPen {
  private readonly pieces: LocusPiece[] = []
  /** How many places are drawn. */
  private n = 0
  /** The first place of the piece being drawn, null while the pen is lifted. */
  private start: number | null = null
  /** The latest value that is not on the next piece; null where the curve begins. */
  private before: number | null = null
  private jumpsAreGaps: boolean
  private canBeRows: boolean
  /** How many states poles and ends may still take. */
  private forEnds: number
  /** Turns looked into since a pole was found. */
  private inVain = 0

  private readonly point: CPt
  private readonly dimf: WindowSize
  private readonly absPoints: Float64Array
  private readonly ordPoints: Float64Array
  private readonly valeurs: Float64Array

  constructor(locus: CLieuDeBase, dimf: WindowSize) {
    this.jumpsAreGaps = locus.gestionDiscontinuite
    this.canBeRows = locus.gestionDiscontinuite
    this.forEnds = mostForEnds(locus.nombreDePoints)
    this.point = locus.pointATracer
    this.dimf = dimf
    this.absPoints = locus.absPoints
    this.ordPoints = locus.ordPoints
    this.valeurs = locus.valeurs
  }

  /** Goes on to the next sample: the point is there now. */
  follow(value: number, show: Show): void {
    if (this.canBeRows && this.start !== null && this.point.existe) {
      this.lookForRows(value, show)
      if (!show(value)) return
    }
    if (this.turnsBack()) this.passPole(value, show)
    else this.drawTo(value, show)
  }

  /**
   * A curve goes on close to its places, also where it has a gap between them. Rows of a table have
   * nothing there, be it every hundredth that is taken: a line through them leaps as far as they do.
   */
  private lookForRows(value: number, show: Show): void {
    this.canBeRows = false
    const last = this.valeurs[this.n - 1]
    const exists = (way: number) => show(last + way * (value - last)) && this.point.existe
    if (!exists(0.0031) && !exists(0.9969)) this.jumpsAreGaps = false
  }

  /** Whether the curve turns back as sharply as at a pole, while any is still looked for. */
  private turnsBack(): boolean {
    if (this.start === null || this.n - this.start < 3 || !this.point.existe) return false
    // By less than a pixel any curve turns back.
    return this.jumpsAreGaps && this.inVain < mostInVain && this.beyond() < -1
  }

  /** How far the point is beyond the latest place, in the direction in which the curve ran there. */
  private beyond(): number {
    const { point, absPoints, ordPoints, n } = this
    return (
      (point.x - absPoints[n - 1]) * (absPoints[n - 2] - absPoints[n - 3]) +
      (point.y - ordPoints[n - 1]) * (ordPoints[n - 2] - ordPoints[n - 3])
    )
  }

  /** Draws on by way of the pole, if there is one: it can be on either side of the latest place. */
  private passPole(value: number, show: Show): void {
    const { point, valeurs, n } = this
    const [from, last] = [valeurs[n - 2], valeurs[n - 1]]
    const top = farthest(from, last, value, other => {
      if (this.forEnds-- <= 0 || !show(other)) return 0
      return this.isThere() ? this.beyond() : Number.POSITIVE_INFINITY
    })
    const next = [value]
    this.inVain++
    if (top !== last && show(top) && !(point.existe && point.dansFenetre)) {
      if (!this.isThere()) this.inVain = 0
      // The latest place is drawn again, in its turn.
      this.n--
      next.push(last, top)
      next.sort((a, b) => Math.abs(a - from) - Math.abs(b - from))
    }
    for (const other of next) if (show(other)) this.drawTo(other, show)
  }

  /** Draws on to where the point is now; if the curve does not go there, a piece ends and another begins. */
  private drawTo(value: number, show: Show): void {
    // They are lost when an end is looked for.
    const { x, y } = this.point
    const isThere = this.isThere()
    const latest = this.n - 1
    if (this.start !== null && !this.goesOnFrom(this.absPoints[latest], this.ordPoints[latest]))
      this.endPiece(value, show)
    if (isThere) {
      if (this.start === null) this.beginPiece([value, x, y], show)
      this.add(value, x, y)
    } else this.before = value
  }

  private endPiece(outside: number, show: Show): void {
    const k = this.n - 1
    const latest: CurvePoint = [this.valeurs[k], this.absPoints[k], this.ordPoints[k]]
    for (const place of this.toEnd(latest, outside, show)) this.add(...place)
    this.before = latest[0]
    this.lift()
  }

  private beginPiece(next: CurvePoint, show: Show): void {
    this.start = this.n
    if (this.before === null) return
    for (const place of this.toEnd(next, this.before, show).reverse()) this.add(...place)
  }

  /** The curve from a place on it towards a value to which it does not go, as far as it is seen. */
  private toEnd(from: CurvePoint, to: number, show: Show): CurvePoint[] {
    const { point, dimf } = this
    const found: CurvePoint[] = []
    let [last, outside] = [from, to]
    for (let step = 0; step < halvings && this.forEnds > 0; step++) {
      const [value, x, y] = last
      const middle = (value + outside) / 2
      this.forEnds--
      if (!show(middle)) break
      if (this.goesOnFrom(x, y)) {
        last = [middle, point.x, point.y]
        found.push(last)
        const moved = Math.hypot(point.x - x, point.y - y)
        if (moved < nearEnough || !dimf.dansFenetre(point.x, point.y)) break
      } else outside = middle
    }
    return found
  }

  /** Whether the curve goes on from a place to where the point is now. */
  private goesOnFrom(x: number, y: number): boolean {
    const { point, dimf } = this
    const jumps = Math.abs(point.x - x) > dimf.x || Math.abs(point.y - y) > dimf.y
    return this.isThere() && !(jumps && this.jumpsAreGaps)
  }

  private isThere(): boolean {
    return this.point.existe && !this.point.horsEcran
  }

  private add(value: number, x: number, y: number): void {
    this.absPoints[this.n] = x
    this.ordPoints[this.n] = y
    this.valeurs[this.n++] = value
  }

  private lift(): void {
    if (this.start === null) return
    this.pieces.push({ indicePremierPoint: this.start, nombrePoints: this.n - this.start })
    this.start = null
  }

  /** The pieces, after the last sample; the end of a closed curve is joined to its start. */
  finish(isClosed: boolean): LocusPiece[] {
    this.lift()
    const first = this.pieces.find(piece => piece.nombrePoints >= 2)
    if (isClosed && first !== undefined) {
      const { indicePremierPoint: start } = first
      this.pieces[this.pieces.length - 1].nombrePoints++
      this.absPoints[this.n] = this.absPoints[start]
      this.ordPoints[this.n] = this.ordPoints[start]
    }
    return this.pieces
  }
}
