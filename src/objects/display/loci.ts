import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { formatFixed3, inShortRange } from '../../kernel/base/numbers'
import { inputStreamError } from '../../kernel/base/stream'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import { Chain, type Driver, parcourt, pointDriver, variableDriver } from '../geometry/generatorRun'
import { CElementLigne } from '../geometry/lines'
import { lineText } from '../geometry/lineText'
import type { CPointLie } from '../geometry/linkedPoints'
import { distanceToPath } from '../geometry/planeGeometry'
import type { CPt } from '../geometry/points'

/** Most samples of a locus. */
export const mostSamples = 5000

/**
 * Where a curve ends between two samples the step is halved so many times: a steep end would seem cut
 * off. All poles and ends together take no more than twice as many states as the curve itself.
 */
const halvings = 16
/** Nearer to its end nobody sees what is missing, in pixels. */
const nearEnough = 0.2
/** Waves turn back as sharply as at a pole: after so many turns without one no more are looked into. */
const mostInVain = 3

/** A value of what moves, and where the point is then. */
type CurvePoint = readonly [value: number, x: number, y: number]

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

/** An unbroken part of a locus: its first point and their number. */
export interface LocusPiece {
  readonly indicePremierPoint: number
  nombrePoints: number
}

/** Base of the curves that a point draws while something it depends on moves. */
export abstract class CLieuDeBase extends CElementLigne {
  static override readonly className: string = 'CLieuDeBase'
  static override readonly record = fields<CLieuDeBase>(f => [
    f.ref('pointATracer', 'CPt'),
    f.int('nombreDePoints'),
    f.bool('fermeOuNon'),
    f.bool('gestionDiscontinuite'),
  ])

  pointATracer!: CPt
  nombreDePoints = 100
  /** The end is joined to the start. */
  fermeOuNon = false
  /** A jump larger than the window is taken for a gap. */
  gestionDiscontinuite = true

  /** The points of all pieces, one after the other, and the value of the driver for each. */
  absPoints = new Float64Array(0)
  ordPoints = new Float64Array(0)
  private valeurs = new Float64Array(0)
  infoLignes: LocusPiece[] = []
  /** Where it begins and ends, if that is too far away for the page to draw. */
  debut: Position | null = null
  fin: Position | null = null
  protected readonly chain = new Chain()

  abstract generateur(): Driver

  override getNature(): NatureMask {
    return ObjectNatures.NLieu
  }

  /** Refuses numbers that only a damaged figure has: users can ask for `mostSamples` at most. */
  override filled(): void {
    super.filled()
    if (this.nombreDePoints < 0 || this.nombreDePoints > 1_000_000)
      throw new Error(inputStreamError)
  }

  /** The objects recomputed for each sample. */
  elementsAncetres(): readonly CElementBase[] {
    return this.chain.of(this.generateur(), this.pointATracer)
  }

  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    const driver = this.generateur()
    const count = this.nombreDePoints
    this.existe = driver.range() !== null && count >= 2 && count <= mostSamples && spendWork(count)
    if (!this.existe) return
    let forEnds = 2 * count
    // And one that closes the curve.
    const room = count + forEnds + 1
    if (this.valeurs.length !== room) {
      this.absPoints = new Float64Array(room)
      this.ordPoints = new Float64Array(room)
      this.valeurs = new Float64Array(room)
    }
    const { pointATracer: point, absPoints, ordPoints, valeurs } = this
    let { gestionDiscontinuite } = this
    let canBeRows = gestionDiscontinuite
    const pieces: LocusPiece[] = []
    let open: LocusPiece | null = null
    let n = 0
    const add = (value: number, x: number, y: number) => {
      if (open === null) {
        open = { indicePremierPoint: n, nombrePoints: 0 }
        pieces.push(open)
      }
      open.nombrePoints++
      absPoints[n] = x
      ordPoints[n] = y
      valeurs[n++] = value
    }
    /** Whether the curve goes on from a place to where the point is now. */
    const goesOn = (fromX: number, fromY: number) => {
      const { existe, x, y } = point
      if (!existe || !inShortRange(x, y)) return false
      const jumps = Math.abs(x - fromX) > dimf.x || Math.abs(y - fromY) > dimf.y
      return !(gestionDiscontinuite && jumps)
    }
    /** The curve from a place on it towards a value to which it does not go, as far as it is seen. */
    const toEnd = (from: CurvePoint, to: number, show: (value: number) => boolean) => {
      const found: CurvePoint[] = []
      let [last, outside] = [from, to]
      for (let step = 0; step < halvings && forEnds > 0; step++) {
        const [value, x, y] = last
        const middle = (value + outside) / 2
        forEnds--
        if (!show(middle)) break
        if (goesOn(x, y)) {
          last = [middle, point.x, point.y]
          found.push(last)
          const moved = Math.hypot(point.x - x, point.y - y)
          if (moved < nearEnough || !dimf.dansFenetre(point.x, point.y)) break
        } else outside = middle
      }
      return found
    }
    let before: number | null = null
    const take = (value: number, show: (value: number) => boolean) => {
      const { x, y } = point
      if (open !== null && goesOn(absPoints[n - 1], ordPoints[n - 1])) add(value, x, y)
      else {
        const there = goesOn(x, y)
        if (open !== null) {
          const latest: CurvePoint = [valeurs[n - 1], absPoints[n - 1], ordPoints[n - 1]]
          for (const end of toEnd(latest, value, show)) add(...end)
        }
        open = null
        if (there) {
          const start = before === null ? [] : toEnd([value, x, y], before, show)
          for (const end of start.reverse()) add(...end)
          add(value, x, y)
        }
      }
      before = value
    }
    /** How far the point is beyond the latest place, in the direction in which the curve ran there. */
    const beyond = (): number =>
      (point.x - absPoints[n - 1]) * (absPoints[n - 2] - absPoints[n - 3]) +
      (point.y - ordPoints[n - 1]) * (ordPoints[n - 2] - ordPoints[n - 3])
    const placeTooFar = () => (point.existe && point.horsEcran ? { x: point.x, y: point.y } : null)
    let inVain = 0
    parcourt(driver, this.elementsAncetres(), count, dimf, (k, value, show) => {
      if (k === 0) this.debut = placeTooFar()
      if (k === count - 1) this.fin = placeTooFar()
      if (canBeRows && open !== null && point.existe) {
        canBeRows = false
        const last = valeurs[n - 1]
        const isThere = (way: number) => show(last + way * (value - last)) && point.existe
        // A curve goes on close to its places, also where it has a gap between them. Rows of a table have
        // nothing there, be it every hundredth that is taken: a line through them leaps as far as they do.
        if (!isThere(0.0031) && !isThere(0.9969)) gestionDiscontinuite = false
        if (!show(value)) return
      }
      // By less than a pixel any curve turns back.
      const turnsBack = n > 2 && beyond() < -1
      if (!turnsBack && open !== null && goesOn(absPoints[n - 1], ordPoints[n - 1])) {
        add(value, point.x, point.y)
        before = value
        return
      }
      const canLeap = gestionDiscontinuite && turnsBack && point.existe && inVain < mostInVain
      if (!canLeap || open === null || open.nombrePoints < 3) return take(value, show)
      // Where it turns back sharply there can be a pole, on either side of the latest place.
      const [from, last] = valeurs.subarray(n - 2, n)
      const top = farthest(from, last, value, other => {
        if (forEnds-- <= 0 || !show(other)) return 0
        return point.existe && !point.horsEcran ? beyond() : Number.POSITIVE_INFINITY
      })
      const next = [value]
      inVain++
      if (top !== last && show(top) && !(point.existe && point.dansFenetre)) {
        if (!point.existe || point.horsEcran) inVain = 0
        next.push(last, top)
        next.sort((a, b) => Math.abs(a - from) - Math.abs(b - from))
        open.nombrePoints--
        n--
        before = from
      }
      for (const other of next) if (show(other)) take(other, show)
    })
    this.infoLignes = pieces
    const first = pieces.find(piece => piece.nombrePoints >= 2)
    this.existe = first !== undefined
    if (!this.fermeOuNon || first === undefined) return
    const last = pieces[pieces.length - 1]
    const closing = last.indicePremierPoint + last.nombrePoints++
    absPoints[closing] = absPoints[first.indicePremierPoint]
    ordPoints[closing] = ordPoints[first.indicePremierPoint]
  }

  override setClone(other: CLieuDeBase): void {
    super.setClone(other)
    const last = other.infoLignes.at(-1)
    const count = last ? last.indicePremierPoint + last.nombrePoints : 0
    this.absPoints = other.absPoints.slice(0, count)
    this.ordPoints = other.ordPoints.slice(0, count)
    this.infoLignes = other.infoLignes.map(piece => ({ ...piece }))
  }

  /** Exactly one, or at least one, piece that is more than a single point. */
  contientUneSeuleLigne(): boolean {
    return this.infoLignes.filter(piece => piece.nombrePoints >= 2).length === 1
  }

  contientAuMoinsUneLigne(): boolean {
    return this.infoLignes.some(piece => piece.nombrePoints >= 2)
  }

  override dansFen(dimf: WindowSize): boolean {
    return (
      this.existe &&
      this.infoLignes.some(({ indicePremierPoint: first, nombrePoints }) => {
        for (let k = first; k < first + nombrePoints - 1; k++)
          if (dimf.dansFenetre(this.absPoints[k], this.ordPoints[k])) return true
        return false
      })
    )
  }

  /** The value of the driver for the point nearest to a place. */
  valeurVers(x: number, y: number, accepts: (x: number, y: number) => boolean): number {
    let nearest = Number.POSITIVE_INFINITY
    let found = 0
    for (const { indicePremierPoint: first, nombrePoints } of this.infoLignes)
      for (let k = first; k < first + nombrePoints; k++) {
        const [px, py] = [this.absPoints[k], this.ordPoints[k]]
        const distance = (px - x) ** 2 + (py - y) ** 2
        if (distance >= nearest || !accepts(px, py)) continue
        nearest = distance
        found = k
      }
    return this.valeurs[found]
  }

  override distancePointPourSurface(x: number, y: number): number {
    if (!this.existe) return -1
    const { absPoints, ordPoints } = this
    const distances = this.infoLignes.map(({ indicePremierPoint, nombrePoints }) =>
      distanceToPath(x, y, absPoints, ordPoints, indicePremierPoint, nombrePoints),
    )
    return Math.min(...distances)
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    return this.hasg(excludeMasked) ? this.distancePointPourSurface(x, y) : -1
  }

  override dessine(d: Drawing): void {
    const style = this.styleTrait()
    d.open('g')
    for (const piece of this.infoLignes) {
      const { indicePremierPoint: first, nombrePoints } = piece
      if (nombrePoints === 1)
        d.open('rect')
          .set('x', formatFixed3(this.absPoints[first]))
          .set('y', formatFixed3(this.ordPoints[first]))
          .set('width', 1)
          .set('height', 1)
          .set('style', `${style}fill:${this.color}`)
      else
        d.open('polyline')
          .set('points', lineText(this.absPoints, this.ordPoints, first, nombrePoints))
          .set('style', `${style}fill:none`)
      d.close()
    }
    d.close()
  }
}

/** The curve of a point while a linked point runs along its object. */
export class CLieuDePoints extends CLieuDeBase {
  static override readonly className = 'CLieuDePoints'
  static override readonly record = fields<CLieuDePoints>(f => [
    f.ref('pointLieGenerateur', 'CPointLie'),
    f.derivedRefs(locus => locus.elementsAncetres(), { classVersion: 2 }),
  ])

  pointLieGenerateur!: CPointLie

  override generateur(): Driver {
    return pointDriver(this.pointLieGenerateur)
  }

  /** The curve stays as it is while the point that draws it is dragged. */
  override dependDePourCapture(element: CElementBase): boolean {
    return element !== this.pointLieGenerateur && this.depDe(element)
  }
}

/** The curve of a point while a variable runs through its values. */
export class CLieuParVariable extends CLieuDeBase {
  static override readonly className = 'CLieuParVariable'
  static override readonly record = fields<CLieuParVariable>(f => [
    f.ref('variableGeneratrice', 'CVariableBornee'),
    f.derivedRefs(locus => locus.elementsAncetres(), { classVersion: 2 }),
  ])

  variableGeneratrice!: CVariableBornee

  override generateur(): Driver {
    return variableDriver(this.variableGeneratrice)
  }
}
