import { NatureMask, ObjectNatures } from '../base/kinds'
import type { CElementGraphique, Description } from './CElementGraphique'
import type { CListeObjets } from './CListeObjets'
import { Drawing } from './Drawing'

const { NAffLieAPoint, NObjLigne, NTtObj, NTtPoint } = ObjectNatures

/** What is thinner than a press can be off. */
const thin = NatureMask.or(NObjLigne, NTtPoint)

/** As wide as a press can be off, however large the page shows the figure. */
const style =
  'visibility:hidden;fill:none;stroke:#000;stroke-linecap:round;stroke-width:16px;' +
  'vector-effect:non-scaling-stroke;'

/**
 * A point or a line once more, unseen and wide: where a page listens to it, a press beside it counts. It
 * stands beside the object's own drawing, so that pictures do not have it.
 */
export class Reach extends Drawing {
  static needed(object: CElementGraphique): boolean {
    return object.pointerevents === 'all' && object.estDeNature(thin)
  }

  cover(object: CElementGraphique, describe: Description): void {
    const isPoint = object.estDeNature(NTtPoint)
    this.open('g')
    // The outline of a point is smaller than the stroke, and browsers leave a hole in the middle.
    if (isPoint) this.open('path').set('d', `M${object.x} ${object.y}h0.1`).set('style', '').close()
    else describe(this)
    // The inside of a line belongs to its drawing.
    this.close().setPointerEvents(isPoint ? 'all' : 'stroke')
  }

  override set(name: string, value: string | number): this {
    return super.set(name, name === 'style' ? style : value)
  }
}

/**
 * Over all other shapes that the page listens to, since one on the inside of a circle belongs to that; those
 * of points lie over the lines that meet in them.
 */
export function placeReaches(list: CListeObjets): void {
  const isAfter = (a: SVGElement, b: SVGElement) =>
    b.compareDocumentPosition(a) & Node.DOCUMENT_POSITION_FOLLOWING
  let last: SVGElement | null = null
  const lines: SVGElement[] = []
  const points: SVGElement[] = []
  for (const object of list.col) {
    if (!object.estDeNature(NTtObj) || object.estDeNature(NAffLieAPoint)) continue
    const { g, cbmap, reach } = object
    if (!g || !cbmap?.size) continue
    if (last === null || isAfter(g, last)) last = g
    if (reach?.root) (object.estDeNature(NTtPoint) ? points : lines).push(reach.root)
  }
  last?.after(...lines)
  last?.parentNode?.append(...points)
}
