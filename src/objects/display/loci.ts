import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { formatFixed3 } from '../../kernel/base/numbers'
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
import { LocusPen, mostForEnds } from './LocusPen'

/** Most samples of a locus. */
export const mostSamples = 5000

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
  valeurs = new Float64Array(0)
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
    // The last place closes the curve.
    const room = count + mostForEnds(count) + 1
    if (this.valeurs.length !== room) {
      this.absPoints = new Float64Array(room)
      this.ordPoints = new Float64Array(room)
      this.valeurs = new Float64Array(room)
    }
    const { pointATracer: point } = this
    const placeTooFar = () => (point.existe && point.horsEcran ? { x: point.x, y: point.y } : null)
    const pen = new LocusPen(this, dimf)
    parcourt(driver, this.elementsAncetres(), count, dimf, (k, value, show) => {
      if (k === 0) this.debut = placeTooFar()
      if (k === count - 1) this.fin = placeTooFar()
      pen.follow(value, show)
    })
    this.infoLignes = pen.finish(this.fermeOuNon)
    this.existe = this.contientAuMoinsUneLigne()
  }

  override setClone(other: CLieuDeBase): void {
    super.setClone(other)
    const last = other.infoLignes.at(-1)
    const count = last ? last.indicePremierPoint + last.nombrePoints : 0
    this.absPoints = other.absPoints.slice(0, count)
    this.ordPoints = other.ordPoints.slice(0, count)
    this.infoLignes = other.infoLignes.map(piece => ({ ...piece }))
  }

  /** At least one piece that is more than a single point. */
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
