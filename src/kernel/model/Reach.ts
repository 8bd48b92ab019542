import { NatureMask, ObjectNatures } from '../base/kinds'
import type { CElementGraphique, Description } from './CElementGraphique'
import type { CListeObjets } from './CListeObjets'
import { Drawing } from './Drawing'

const { NAffLieAPoint, NObjLigne, NTtObj, NTtPoint } = ObjectNatures

/** What is thinner than a press can be off. */
const thin = NatureMask.or(NObjLigne, NTtPoint)

/**
 * As wide as a press can be off, however large the page shows the figure, and over that once more about as
 * wide as it is drawn: who presses a line does not mean the one beside it.
 */
const widths = [16, 5]

class Outline extends Drawing {
  private readonly style: string

  constructor(width: number) {
    super()
    this.style =
      `visibility:hidden;fill:none;stroke:#000;stroke-linecap:round;stroke-width:${width}px;` +
      'vector-effect:non-scaling-stroke;'
  }

  override set(name: string, value: string | number): this {
    return super.set(name, name === 'style' ? this.style : value)
  }
}

/**
 * A point or a line once more, unseen and wide: where a page listens to it, a press beside it counts. It
 * stands beside the object's own drawing, so that pictures do not have it.
 */
export class Reach {
  private readonly outlines = widths.map(width => new Outline(width))

  static needed(object: CElementGraphique): boolean {
    return object.pointerevents === 'all' && object.estDeNature(thin)
  }

  /** From the widest on. */
  get elements(): readonly SVGElement[] {
    return this.outlines.map(({ root }) => root as SVGElement)
  }

  cover(object: CElementGraphique, describe: Description): void {
    const isPoint = object.estDeNature(NTtPoint)
    for (const outline of this.outlines) {
      const isNew = outline.root === null
      outline.open('g')
      // The outline of a point is smaller than the stroke, and browsers leave a hole in the middle.
      if (isPoint)
        outline.open('path').set('d', `M${object.x} ${object.y}h0.1`).set('style', '').close()
      else describe(outline)
      // The inside of a line belongs to its drawing.
      outline.close().setPointerEvents(isPoint ? 'all' : 'stroke')
      if (isNew) outline.root?.addEventListener('mouseover', () => this.takeCursor(object))
    }
  }

  /** A page can have given the object's own element a cursor. */
  private takeCursor({ g }: CElementGraphique): void {
    if (!g?.parentElement) return
    const { cursor } = getComputedStyle(g)
    const isOwn = cursor !== getComputedStyle(g.parentElement).cursor
    for (const { style } of this.elements) style.cursor = isOwn ? cursor : ''
  }

  remove(): void {
    for (const element of this.elements) element.remove()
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
  const lines: (readonly SVGElement[])[] = []
  const points: (readonly SVGElement[])[] = []
  for (const object of list.col) {
    if (!object.estDeNature(NTtObj) || object.estDeNature(NAffLieAPoint)) continue
    const { g, cbmap, reach } = object
    if (!g || !cbmap?.size) continue
    if (last === null || isAfter(g, last)) last = g
    if (reach) (object.estDeNature(NTtPoint) ? points : lines).push(reach.elements)
  }
  const layers = [lines, points].flatMap(all => widths.map((_, i) => all.map(each => each[i])))
  for (const element of layers.flat()) {
    // What is moved while it is pressed would not be told of the click.
    if (last?.nextSibling !== element) last?.after(element)
    last = element
  }
}
