/*
 * Draws small strokes across a segment and measures how far a point is from them. `positionne`
 * keeps the middle and the direction of the segment, and `traits` works out the strokes from these
 * two on demand. Drawing and distance both go through `traits`, so what can be hit matches what is
 * seen at the current scale.
 */
import { ObjectNatures } from '../../kernel/base/kinds'
import { SegmentMarkKinds } from '../../kernel/base/styles'
import { PlaneVector, type Position } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CElementLigne } from './lines'
import { distanceToPath } from './planeGeometry'
import type { CSegment } from './segments'

/** Half the length of a stroke, and the distance between two, in pixels. */
const half = 7
const gap = 4

type Stroke = readonly [number, number, number, number]

/** Strokes across the middle of a segment, which say that it is as long as others marked so. */
export class CMarqueSegment extends CElementLigne {
  static override readonly className = 'CMarqueSegment'
  static override readonly record = fields<CMarqueSegment>(f => [
    f.byte('motif', { defines: true }),
    f.ref('segmentAssocie', 'CSegment'),
  ])

  motif: number = SegmentMarkKinds.marqueSimple
  segmentAssocie!: CSegment
  private milieu: Position = { x: 0, y: 0 }
  /** One pixel along the segment. */
  private u = new PlaneVector()

  override getNature() {
    return ObjectNatures.NMarqueSegment
  }

  donneMotif(motif: number): void {
    this.motif = motif
  }

  /**
   * The position and vector are shared with the other mark, not copied. This holds as long as
   * `positionne` puts new objects in their place instead of changing the old ones.
   */
  override setClone(other: CMarqueSegment): void {
    super.setClone(other)
    this.milieu = other.milieu
    this.u = other.u
  }

  override positionne(): void {
    const { existe, horsFenetre, point1: a, point2: b } = this.segmentAssocie
    // A segment of no length counts as `horsFenetre`, so the mark goes too and no zero vector has
    // to be scaled to length 1 below.
    this.existe = existe && !horsFenetre
    if (!this.existe) return
    this.milieu = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
    this.u = new PlaneVector(a, b)
    this.u.vecteurColineaire(1, this.u)
  }

  /** Ends of the strokes, so many times as large as they were made. */
  traits(scale = this.listeProprietaire.coefMult): readonly Stroke[] {
    const { milieu, u } = this
    // One stroke, turned by `angle` from the segment and moved `shift` along it. With the middle
    // at (50, 0) of a level segment, scale 1, a quarter turn and shift 2, it runs between (52, 7)
    // and (52, -7).
    const stroke = (angle: number, shift: number): Stroke => {
      const across = new PlaneVector()
      u.tourne(angle, across)
      const [x, y] = [milieu.x + scale * shift * u.x, milieu.y + scale * shift * u.y]
      const [dx, dy] = [scale * half * across.x, scale * half * across.y]
      return [x + dx, y + dy, x - dx, y - dy]
    }
    const quarter = Math.PI / 2
    switch (this.motif) {
      case SegmentMarkKinds.marqueDouble:
        // Shifts of 2 and -2 keep the pair centred on the middle, 4 pixels apart.
        return [stroke(quarter, gap / 2), stroke(quarter, -gap / 2)]
      case SegmentMarkKinds.marqueTriple:
        return [stroke(quarter, 0), stroke(quarter, gap), stroke(quarter, -gap)]
      case SegmentMarkKinds.marqueCroix:
        return [stroke(quarter / 2, 0), stroke(-quarter / 2, 0)]
      default:
        return [stroke(quarter, 0)]
    }
  }

  override dessine(d: Drawing): void {
    const style = this.styleTrait()
    d.open('g')
    for (const [x1, y1, x2, y2] of this.traits())
      d.open('line')
        .set('x1', x1)
        .set('y1', y1)
        .set('x2', x2)
        .set('y2', y2)
        .set('style', style)
        .close()
    d.close()
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    // The result is -1 for a mark that does not count, so callers must not take it for a very near
    // one.
    if (!this.hasg(excludeMasked)) return -1
    const distances = this.traits().map(([x1, y1, x2, y2]) =>
      distanceToPath(x, y, [x1, x2], [y1, y2]),
    )
    return Math.min(...distances)
  }
}
