/*
 * Turns the terms of a sequence into pixel places in a frame, then draws them or measures how far
 * a position is from them. Both pictures rebuild their places from the current terms at each
 * drawing and each measurement, so nothing has to be kept in step when the sequence changes.
 * Measuring and drawing share the same place builders, which keeps what can be picked equal to
 * what is seen. Positioning has to come first, as it settles whether the picture exists and
 * records the window.
 */
import type { CSuiteRec, CSuiteRecComplexe } from '../../calculation/objects/sequences'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { inShortRange } from '../../kernel/base/numbers'
import { PointMotifs } from '../../kernel/base/styles'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import type { CRepere } from '../geometry/frame'
import { CElementLigne } from '../geometry/lines'
import { distanceToPath } from '../geometry/planeGeometry'
import { dessinePoint } from '../geometry/points'

type Place = readonly [x: number, y: number]

/** Distance from a point to the nearest of some lines, each drawn from place to place. */
function distanceToWays(x: number, y: number, ways: readonly (readonly Place[])[]): number {
  // Stays infinite when there is no place at all, which no tolerance can reach; this differs from
  // the -1 that the callers give for a hidden picture.
  let nearest = Number.POSITIVE_INFINITY
  for (const way of ways) {
    // A way of one place is still measured, as the distance to that point; only an empty one has
    // nothing to offer.
    if (way.length === 0) continue
    const [xs, ys] = [way.map(place => place[0]), way.map(place => place[1])]
    nearest = Math.min(nearest, distanceToPath(x, y, xs, ys))
  }
  return nearest
}

/** Base of the pictures of a sequence in a frame. */
abstract class GrapheSuite extends CElementLigne {
  abstract suiteAssociee: CSuiteRec | CSuiteRecComplexe
  repereAssocie!: CRepere
  /**
   * Null until the first positioning; the complex picture draws no points without it.
   */
  protected dimf: WindowSize | null = null

  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    this.existe = this.suiteAssociee.existe && this.repereAssocie.existe
    this.dimf = dimf
  }

  /** One term alone makes no picture. */
  override hasg(hideMasked: boolean, force = false): boolean {
    // The index counts from 0, so above 0 means at least two terms. Forcing the display does not
    // lift this condition.
    return super.hasg(hideMasked, force) && this.suiteAssociee.indiceDernierTermeExistant > 0
  }

  /** Position in pixels of a pair of numbers, null too far away for the page. */
  protected place(x: number, y: number): Place | null {
    const at = this.repereAssocie.getAbsCoord(x, y)
    return inShortRange(at.x, at.y) ? [at.x, at.y] : null
  }

  /**
   * Options such as joined points or lines to the axis are not compared: two pictures of one kind,
   * sequence and frame coincide even when they look different.
   */
  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof GrapheSuite &&
      other.className === this.className &&
      other.suiteAssociee === this.suiteAssociee &&
      other.repereAssocie === this.repereAssocie
    )
  }
}

/** The steps from term to term between the curve of the function and the line y = x. */
export class CGrapheSuiteRec extends GrapheSuite {
  static override readonly className = 'CGrapheSuiteRec'
  static override readonly record = fields<CGrapheSuiteRec>(f => [
    f.ref('suiteAssociee', 'CSuiteRec'),
    f.ref('repereAssocie', 'CRepere'),
    f.bool('traitsDeRappelSurAbscisses'),
  ])

  suiteAssociee!: CSuiteRec
  /** Lines down to the terms on the first axis. */
  traitsDeRappelSurAbscisses = false

  override getNature(): NatureMask {
    return ObjectNatures.NGrapheSuiteRec
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    if (!this.hasg(excludeMasked)) return -1
    // Each line to the axis is a way of its own; in a single way, the gaps between them would
    // count as lines too.
    return distanceToWays(x, y, [this.marches(), ...this.traitsDeRappel()])
  }

  /**
   * Two places for each term after the first. The terms 0, 1, 2 give (0, 1), (1, 1), (1, 2), (2,
   * 2): up to the curve, across to the diagonal, and so on.
   */
  private marches(): readonly Place[] {
    const { valeurs: u } = this.suiteAssociee
    const places: Place[] = []
    for (let t = 1; t < u.length; t++) {
      const onCurve = this.place(u[t - 1], u[t])
      const onDiagonal = this.place(u[t], u[t])
      // Both places of a step are added or neither, so the line ends on the diagonal before the
      // first step that does not fit.
      if (onCurve === null || onDiagonal === null) break
      places.push(onCurve, onDiagonal)
    }
    return places
  }

  private traitsDeRappel(): readonly (readonly Place[])[] {
    if (!this.traitsDeRappelSurAbscisses) return []
    const { valeurs: u } = this.suiteAssociee
    const lines: Place[][] = []
    for (let t = 0; t < u.length; t++) {
      const foot = this.place(u[t], 0)
      // The last term has no successor, so its line stops on the diagonal: for 0, 1, 2 the tops
      // are (0, 1), (1, 2) and (2, 2).
      const top = this.place(u[t], u[Math.min(t + 1, u.length - 1)])
      if (foot === null || top === null) break
      lines.push([foot, top])
    }
    return lines
  }

  override dessine(d: Drawing): void {
    // Without a fill of none, SVG would fill the area that the open line spans with black.
    const style = `${this.styleTrait()}fill:none`
    d.open('g')
    // A place turns into "x,y" when the array is joined, which gives the "100,200 200,200" form
    // that points takes.
    d.open('polyline').set('points', this.marches().join(' ')).set('style', style).close()
    const feet = this.traitsDeRappel().map(([foot, top]) => `M${foot.join(' ')}L${top.join(' ')}`)
    if (feet.length > 0) d.open('path').set('d', feet.join('')).set('style', style).close()
    d.close()
  }
}

/** The terms of a complex sequence as points, joined or not. */
export class CGrapheSuiteRecComplexe extends GrapheSuite {
  static override readonly className = 'CGrapheSuiteRecComplexe'
  static override readonly record = fields<CGrapheSuiteRecComplexe>(f => [
    f.ref('suiteAssociee', 'CSuiteRecComplexe'),
    f.ref('repereAssocie', 'CRepere'),
    f.bool('pointsRelies'),
    f.byte('motif'),
  ])

  suiteAssociee!: CSuiteRecComplexe
  pointsRelies = false
  motif: number = PointMotifs.rond

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    if (!this.hasg(excludeMasked)) return -1
    const places = this.places()
    // Unjoined terms become ways of one place each, so that the gaps between them are not picked.
    return distanceToWays(x, y, this.pointsRelies ? [places] : places.map(at => [at]))
  }

  private places(): readonly Place[] {
    const places: Place[] = []
    for (const { x, y } of this.suiteAssociee.valeurs) {
      // Loose points skip a term that does not fit and go on with later ones.
      const at = this.place(x, y)
      if (at !== null) places.push(at)
      // A line cannot go on from a term that has no place.
      else if (this.pointsRelies) break
    }
    return places
  }

  override getNature(): NatureMask {
    return ObjectNatures.NGrapheSuiteRecComplexe
  }

  override dessine(d: Drawing): void {
    const { color, couleur, motif, dimf } = this
    const { coefMult } = this.listeProprietaire
    const places = this.places()
    d.open('g')
    if (this.pointsRelies)
      d.open('polyline')
        .set('points', places.join(' '))
        .set('style', `${this.styleTrait()}fill:none`)
        .close()
    // Points come after the line and so lie on top of it. Those outside the window are left out,
    // while the line still runs through their places.
    for (const [x, y] of places)
      if (dimf?.dansFenetre(x, y)) dessinePoint(d, x, y, motif, color, couleur.opacity, coefMult)
    d.close()
  }
}
