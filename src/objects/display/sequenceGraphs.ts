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

/** Base of the pictures of a sequence in a frame. */
abstract class GrapheSuite extends CElementLigne {
  abstract suiteAssociee: CSuiteRec | CSuiteRecComplexe
  repereAssocie!: CRepere
  protected dimf: WindowSize | null = null

  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    this.existe = this.suiteAssociee.existe && this.repereAssocie.existe
    this.dimf = dimf
  }

  /** One term alone makes no picture. */
  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && this.suiteAssociee.indiceDernierTermeExistant > 0
  }

  /** Position in pixels of a pair of numbers, null too far away for the page. */
  protected place(x: number, y: number): readonly [number, number] | null {
    const at = this.repereAssocie.getAbsCoord(x, y)
    return inShortRange(at.x, at.y) ? [at.x, at.y] : null
  }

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
    const steps = this.getPointsForPolyline().trim().split(/[ ,]/).map(Number)
    const along = (coordinate: number) => steps.filter((_, k) => k % 2 === coordinate)
    return steps.length < 4 ? -1 : distanceToPath(x, y, along(0), along(1))
  }

  private getPointsForPolyline(): string {
    const { valeurs: u } = this.suiteAssociee
    let points = ''
    for (let t = 1; t < u.length; t++) {
      const onCurve = this.place(u[t - 1], u[t])
      const onDiagonal = this.place(u[t], u[t])
      if (onCurve === null || onDiagonal === null) break
      points += `${onCurve} ${onDiagonal} `
    }
    return points
  }

  private getdForPath(): string {
    const { valeurs: u } = this.suiteAssociee
    let path = ''
    for (let t = 0; t < u.length; t++) {
      const foot = this.place(u[t], 0)
      const top = this.place(u[t], u[Math.min(t + 1, u.length - 1)])
      if (foot === null || top === null) break
      path += `M${foot[0]} ${foot[1]}L${top[0]} ${top[1]}`
    }
    return path
  }

  override dessine(d: Drawing): void {
    const style = `${this.styleTrait()}fill:none`
    d.open('g')
    d.open('polyline').set('points', this.getPointsForPolyline()).set('style', style).close()
    if (this.traitsDeRappelSurAbscisses)
      d.open('path').set('d', this.getdForPath()).set('style', style).close()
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
    const places = this.suiteAssociee.valeurs.map(term => this.place(term.x, term.y))
    const distances = places.map(at => (at === null ? 1e9 : Math.hypot(x - at[0], y - at[1])))
    return Math.min(...distances)
  }

  override getNature(): NatureMask {
    return ObjectNatures.NGrapheSuiteRecComplexe
  }

  override dessine(d: Drawing): void {
    const { color, couleur, motif, dimf } = this
    const { coefMult } = this.listeProprietaire
    const places: (readonly [number, number])[] = []
    for (const { x, y } of this.suiteAssociee.valeurs) {
      const at = this.place(x, y)
      if (at !== null) places.push(at)
      // A line cannot go on from a term that has no place.
      else if (this.pointsRelies) break
    }
    d.open('g')
    if (this.pointsRelies)
      d.open('polyline')
        .set('points', places.join(' '))
        .set('style', `${this.styleTrait()}fill:none`)
        .close()
    for (const [x, y] of places)
      if (dimf?.dansFenetre(x, y)) dessinePoint(d, x, y, motif, color, couleur.opacity, coefMult)
    d.close()
  }
}
