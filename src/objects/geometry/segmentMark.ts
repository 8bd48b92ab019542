import { ObjectNatures } from '../../kernel/base/kinds'
import { SegmentMarkKinds } from '../../kernel/base/styles'
import { PlaneVector } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CElementLigne } from './lines'
import { distanceToPath } from './planeGeometry'
import type { CSegment } from './segments'

/** Half the length of a stroke, and the distance between two, in pixels. */
const half = 7
const gap = 4

/** Strokes across the middle of a segment, which say that it is as long as others marked so. */
export class CMarqueSegment extends CElementLigne {
  static override readonly className = 'CMarqueSegment'
  static override readonly record = fields<CMarqueSegment>(f => [
    f.byte('motif', { defines: true }),
    f.ref('segmentAssocie', 'CSegment'),
  ])

  motif: number = SegmentMarkKinds.marqueSimple
  segmentAssocie!: CSegment
  /** Ends of the strokes. */
  traits: readonly (readonly [number, number, number, number])[] = []

  override getNature() {
    return ObjectNatures.NMarqueSegment
  }

  donneMotif(motif: number): void {
    this.motif = motif
  }

  override setClone(other: CMarqueSegment): void {
    super.setClone(other)
    this.traits = other.traits
  }

  override positionne(): void {
    const { existe, horsFenetre, point1: a, point2: b } = this.segmentAssocie
    this.existe = existe && !horsFenetre
    if (!this.existe) return
    const scale = this.listeProprietaire.coefMult
    const [mx, my] = [(a.x + b.x) / 2, (a.y + b.y) / 2]
    const u = new PlaneVector(a, b)
    u.vecteurColineaire(scale, u)
    const stroke = (angle: number, shift: number) => {
      const across = new PlaneVector()
      u.tourne(angle, across)
      const [x, y] = [mx + shift * u.x, my + shift * u.y]
      const [dx, dy] = [half * across.x, half * across.y]
      return [x + dx, y + dy, x - dx, y - dy] as const
    }
    const quarter = Math.PI / 2
    switch (this.motif) {
      case SegmentMarkKinds.marqueDouble:
        this.traits = [stroke(quarter, gap / 2), stroke(quarter, -gap / 2)]
        break
      case SegmentMarkKinds.marqueTriple:
        this.traits = [stroke(quarter, 0), stroke(quarter, gap), stroke(quarter, -gap)]
        break
      case SegmentMarkKinds.marqueCroix:
        this.traits = [stroke(quarter / 2, 0), stroke(-quarter / 2, 0)]
        break
      default:
        this.traits = [stroke(quarter, 0)]
    }
  }

  override dessine(d: Drawing): void {
    const style = this.styleTrait()
    d.open('g')
    for (const [x1, y1, x2, y2] of this.traits)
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
    if (!this.hasg(excludeMasked)) return -1
    const distances = this.traits.map(([x1, y1, x2, y2]) =>
      distanceToPath(x, y, [x1, x2], [y1, y2]),
    )
    return Math.min(...distances)
  }
}
