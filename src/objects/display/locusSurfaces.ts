import { ObjectNatures } from '../../kernel/base/kinds'
import { distanceBetween, isNearZero } from '../../kernel/base/numbers'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import type { CDroite } from '../geometry/lines'
import { CPointLieCercle } from '../geometry/linkedPoints'
import { distanceToPath, orthogonalProjection } from '../geometry/planeGeometry'
import type { CPt } from '../geometry/points'
import type { CLieuDeBase } from './loci'
import { CSurface } from './surfaces'

/** The points of a locus through all its pieces, x and y in turn. */
function points({ infoLignes, absPoints, ordPoints }: CLieuDeBase): number[] {
  const found: number[] = []
  for (const { indicePremierPoint: first, nombrePoints } of infoLignes)
    for (let k = first; k < first + nombrePoints; k++) found.push(absPoints[k], ordPoints[k])
  return found
}

/** Whether a locus goes around a circle that has shrunk to its centre: it encloses nothing then. */
function hasShrunk(locus: CLieuDeBase): boolean {
  const { pointATracer: point } = locus
  if (!(point instanceof CPointLieCercle) || point !== locus.generateur().element) return false
  const { cercleLie: circle } = point
  return circle.estDeNature(ObjectNatures.NCercle) && isNearZero(circle.rayon)
}

/** The region that a locus encloses. */
export class CSurfaceLieu extends CSurface {
  static override readonly className: string = 'CSurfaceLieu'

  declare bord: CLieuDeBase

  override positionne(_infoRandom: boolean, _dimf: WindowSize): void {
    this.existe = this.bord.existe && this.bord.contientAuMoinsUneLigne()
    if (this.existe) this.contour = points(this.bord)
  }
}

/** Base of the regions that a locus encloses with something else. */
abstract class SurfaceEntre extends CSurface {
  declare bord: CLieuDeBase

  protected override distanceBord(x: number, y: number): number {
    const [xs, ys] = this.parAxe()
    return distanceToPath(x, y, [...xs, xs[0]], [...ys, ys[0]])
  }
}

/** The region between two loci. */
export class CSurfaceDeuxLieux extends SurfaceEntre {
  static override readonly className = 'CSurfaceDeuxLieux'
  static override readonly record = fields<CSurfaceDeuxLieux>(f => [
    f.ref('deuxiemeLieu', 'CLieuDeBase'),
  ])

  deuxiemeLieu!: CLieuDeBase

  /** Along the first locus, and back along the second; a ring without a hole has only one of them. */
  override positionne(): void {
    const borders = [this.bord, this.deuxiemeLieu].filter(border => !hasShrunk(border))
    this.existe = borders.length > 0 && borders.every(border => border.existe)
    if (!this.existe) return
    const [one, other = []] = borders.map(points)
    this.contour = one
    for (let k = other.length - 2; k >= 0; k -= 2) this.contour.push(other[k], other[k + 1])
  }

  /** A ring keeps its hole whichever way round each border was drawn. */
  protected override forme(d: Drawing): void {
    super.forme(d)
    d.set('fill-rule', 'evenodd')
  }
}

/** Base of the regions between a locus and a straight side. */
abstract class SurfaceACote extends SurfaceEntre {
  /** The ends of the straight side, the one joined to the end of the locus first. */
  protected abstract cote(start: Position, end: Position): readonly Position[]

  protected fermeLe(existe: boolean): void {
    this.existe = existe
    if (!existe) return
    const outline = points(this.bord)
    const [x, y] = outline.slice(-2)
    for (const corner of this.cote({ x: outline[0], y: outline[1] }, { x, y }))
      outline.push(corner.x, corner.y)
    this.contour = outline
  }
}

/** The region between a locus and the segment of two points. */
export class CSurfaceLieuDeuxPoints extends SurfaceACote {
  static override readonly className = 'CSurfaceLieuDeuxPoints'
  static override readonly record = fields<CSurfaceLieuDeuxPoints>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
  ])

  point1!: CPt
  point2!: CPt

  override positionne(): void {
    this.fermeLe(this.bord.existe && this.point1.existe && this.point2.existe)
  }

  /** The first point closes the start, unless both ends of the locus are nearer to the other one. */
  protected override cote(start: Position, end: Position): readonly Position[] {
    const { point1, point2 } = this
    const nearer = (at: Position, a: CPt, b: CPt) =>
      distanceBetween(at.x, at.y, a.x, a.y) < distanceBetween(at.x, at.y, b.x, b.y)
    return nearer(start, point2, point1) && nearer(end, point1, point2)
      ? [point1, point2]
      : [point2, point1]
  }
}

/** The region between a locus and a line, closed at right angles to it. */
export class CSurfaceLieuDroite extends SurfaceACote {
  static override readonly className = 'CSurfaceLieuDroite'
  static override readonly record = fields<CSurfaceLieuDroite>(f => [
    f.ref('droiteAssociee', 'CDroite'),
  ])

  droiteAssociee!: CDroite

  override positionne(): void {
    this.fermeLe(this.bord.existe && this.droiteAssociee.existe)
  }

  protected override cote(start: Position, end: Position): readonly Position[] {
    const { point_x, point_y, vect } = this.droiteAssociee
    const { debut, fin } = this.bord
    return [fin ?? end, debut ?? start].map(({ x, y }) => {
      const foot = { x: 0, y: 0 }
      orthogonalProjection(x, y, point_x, point_y, vect, foot)
      return foot
    })
  }
}
