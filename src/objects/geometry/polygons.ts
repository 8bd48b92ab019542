/*
 * Places and draws broken lines and polygons given by an ordered list of points, and finds where a
 * place lies relative to them. Positioning copies the coordinates of the vertices into two
 * parallel arrays, which drawing and distance then read, so it has to run before them. The
 * interior tests read the vertices themselves. A polygon repeats its first vertex at the end, so
 * the last index is an end of the closing side and not one more corner.
 */
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import { CElementLigne } from './lines'
import { lineText } from './lineText'
import {
  distanceToPath,
  pointInTriangle,
  pointOnSegment,
  segmentBarycentricCoords,
  triangleBarycentricCoords,
} from './planeGeometry'
import type { CPt } from './points'

/** Where a point lies in a polygon: on an edge, or in a triangle that the first vertex makes. */
export interface PositionInterieure {
  /**
   * Edge k goes from vertex k to vertex k + 1; triangle k is made of vertices 0, k and k + 1.
   */
  readonly index: number
  readonly onEdge: boolean
  /**
   * In the order of those vertices: two for an edge, three for a triangle.
   */
  readonly weights: readonly number[]
}

/** Base of what is drawn from vertex to vertex. */
export class CLignePolygonaleAncetre extends CElementLigne {
  static override readonly className: string = 'CLignePolygonaleAncetre'
  static override readonly record = fields<CLignePolygonaleAncetre>(f => [
    f.refs('colPoints', 'CPt'),
  ])

  /** The vertices; a polygon has its first one again at the end. */
  colPoints: readonly CPt[] = []
  /** Coordinates at the last positioning. */
  absPoints: number[] = []
  ordPoints: number[] = []

  sommets(): readonly CPt[] {
    return this.colPoints
  }

  get nombrePoints(): number {
    return this.colPoints.length
  }

  /**
   * The arrays are copied because positioning writes into them in place: shared ones would make
   * the clone move with its model.
   */
  override setClone(other: CLignePolygonaleAncetre): void {
    super.setClone(other)
    this.absPoints = other.absPoints.slice()
    this.ordPoints = other.ordPoints.slice()
  }

  override positionne(): void {
    const { colPoints, absPoints, ordPoints } = this
    spendWork(colPoints.length)
    this.existe = colPoints.length >= 2
    for (let k = 0; k < colPoints.length; k++) {
      const { existe, horsEcran, x, y } = colPoints[k]
      // One vertex that is absent or too far away makes the whole line absent. The arrays may then
      // mix new and former coordinates, so `existe` has to be tested before they are used for a
      // distance.
      if (!existe || horsEcran) {
        this.existe = false
        return
      }
      absPoints[k] = x
      ordPoints[k] = y
    }
  }

  override distancePointPourSurface(x: number, y: number): number {
    return this.existe ? distanceToPath(x, y, this.absPoints, this.ordPoints) : -1
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    return this.hasg(excludeMasked) ? this.distancePointPourSurface(x, y) : -1
  }

  /**
   * `count` leaves out the closing vertex of a polygon, since an SVG polygon joins its last point
   * to the first by itself.
   */
  protected dessineLigne(d: Drawing, tag: 'polyline' | 'polygon', count: number): void {
    d.open(tag)
      .set('points', lineText(this.absPoints, this.ordPoints, 0, count))
      .set('style', `${this.styleTrait()}fill:none`)
      .close()
  }
}

export class CLigneBrisee extends CLignePolygonaleAncetre {
  static override readonly className = 'CLigneBrisee'

  override getNature(): NatureMask {
    return ObjectNatures.NLigneBrisee
  }

  override dessine(d: Drawing): void {
    this.dessineLigne(d, 'polyline', this.nombrePoints)
  }

  /** The same vertices, read from either end. */
  override confonduAvec(other: CElementBase): boolean {
    // Vertices are compared as objects, not by place: A B C matches C B A, but not three other
    // points lying on the same spots.
    if (!(other instanceof CLigneBrisee) || other.nombrePoints !== this.nombrePoints) return false
    const last = this.nombrePoints - 1
    return (
      this.colPoints.every((point, k) => point === other.colPoints[k]) ||
      this.colPoints.every((point, k) => point === other.colPoints[last - k])
    )
  }
}

export class CPolygone extends CLignePolygonaleAncetre {
  static override readonly className = 'CPolygone'

  override getNature(): NatureMask {
    return ObjectNatures.NPolygone
  }

  override dessine(d: Drawing): void {
    this.dessineLigne(d, 'polygon', this.nombrePoints - 1)
  }

  /** Along the outline, 1 would be its start again. */
  override abscisseMaximale(): number {
    return 1 - 1e-12
  }

  override lieALigneFermee(): boolean {
    return true
  }

  /** The same vertices around, from any start and either way. */
  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CPolygone) || other.nombrePoints !== this.nombrePoints) return false
    // Without the repeated vertex the list can be turned freely. Own A B C against B C A matches
    // at shift 2: index 0 meets 2, then 1 meets 0 and 2 meets 1.
    const own = this.colPoints.slice(0, -1)
    const count = own.length
    const turned = (vertices: readonly CPt[]) =>
      own.some((_, shift) => vertices.every((v, k) => v === other.colPoints[(k + shift) % count]))
    return turned(own) || turned([...own].reverse())
  }

  /** Sides included; of an outline that crosses itself, what it goes around an odd number of times. */
  pointInterieur(x: number, y: number): boolean {
    // Counts the sides crossed by a ray going right from the place. In the square (0,0) (4,0)
    // (4,4) (0,4), the place (1,2) crosses only the side at x = 4, so it is inside.
    const { colPoints } = this
    let inside = false
    for (let k = 1; k < colPoints.length; k++) {
      const { x: x1, y: y1 } = colPoints[k - 1]
      const { x: x2, y: y2 } = colPoints[k]
      if (pointOnSegment(x, y, x1, y1, x2, y2)) return true
      // A side counts when exactly one of its ends has a greater y. A corner level with the ray is
      // thus not counted twice where the outline passes through it, and a horizontal side is
      // skipped before the division by y2 - y1.
      if (y1 > y !== y2 > y && x < x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside
    }
    return inside
  }

  determinePositionInterieure(x: number, y: number): PositionInterieure | null {
    const p = this.colPoints
    const count = p.length - 1
    // Sides are tried before triangles, so that a place on the outline stays tied to its side when
    // the vertices move.
    for (let k = 0; k < count; k++) {
      const edge = [p[k].x, p[k].y, p[k + 1].x, p[k + 1].y] as const
      if (pointOnSegment(x, y, ...edge))
        return { index: k, onEdge: true, weights: segmentBarycentricCoords(x, y, ...edge) }
    }
    // A quadrilateral has count 4 and gives the triangles 0 1 2 and 0 2 3. The first one that
    // holds the place is taken.
    for (let k = 1; k < count - 1; k++) {
      const triangle = [p[0].x, p[0].y, p[k].x, p[k].y, p[k + 1].x, p[k + 1].y] as const
      if (pointInTriangle(x, y, ...triangle))
        return { index: k, onEdge: false, weights: triangleBarycentricCoords(x, y, ...triangle) }
    }
    return null
  }
}
