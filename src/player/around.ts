import { adoptStyles } from '../kernel/base/dom'

/**
 * A figure can be as narrow as its place. Where that is as wide as what it holds, a long text beside it would
 * leave it nothing. There something without height, which is cut off in a place that is narrower all the
 * same, asks for a part of the room. Rules of the page count before these, also later ones.
 */
const styles = `
  :where(.kvxPart)::after {
    content: '';
    display: grid;
    grid-template-columns: min(var(--kvxWidth), var(--kvxPart) * var(--kvxRoom));
    height: 0;
    overflow: hidden;
  }
  :where(.kvxGivesWay) {
    min-width: 100px;
    max-width: 100%;
  }`

/** Lets the place of a figure that is scrolled be narrower than what it holds. */
export function letGiveWay(place: Element): () => void {
  adoptStyles(styles, place)
  place.classList.add('kvxGivesWay')
  return () => place.classList.remove('kvxGivesWay')
}

/** What is around an element, also for one in a shadow tree. */
function frameOf({ assignedSlot, parentNode }: Element): HTMLElement | null {
  const frame = parentNode instanceof ShadowRoot ? parentNode.host : parentNode
  return assignedSlot ?? (frame instanceof HTMLElement ? frame : null)
}

const lays = (element: Element, how: RegExp) => how.test(getComputedStyle(element).display)

function isRow(element: Element): boolean {
  const { display, flexDirection } = getComputedStyle(element)
  return /grid|table-row$/.test(display) || (/flex/.test(display) && /^row/.test(flexDirection))
}

/** The part of a row that each of its figures asks for: together they leave a third to the texts there. */
function partIn(row: Element): number {
  const { display, flexWrap, overflowX, gridTemplateColumns } = getComputedStyle(row)
  // What does not fit there is scrolled.
  if (/flex/.test(display) && flexWrap === 'nowrap' && /auto|scroll/.test(overflowX)) return 1
  const hasFigure = (each: Element) => each.matches('.kvxPart') || each.querySelector('.kvxPart')
  const withFigure = [...row.children].filter(hasFigure)
  const columns = /grid/.test(display) ? gridTemplateColumns.split(' ').length : withFigure.length
  return 2 / 3 / Math.max(1, Math.min(withFigure.length, columns))
}

/** Says how wide a row can be, as a part of the window; the result is the element that bounds it. */
function tellRoom(row: HTMLElement): HTMLElement {
  let bounds = row
  // A table is as wide as what it holds.
  for (let each: HTMLElement | null = row; each && lays(each, /^table/); each = frameOf(each))
    bounds = frameOf(each) ?? each
  const known = Number.parseFloat(row.style.getPropertyValue('--kvxRoom')) / 100
  // A scroll bar that comes and goes with the figures must not make them follow it for ever.
  if (!(Math.abs(bounds.clientWidth - known * window.innerWidth) < 20))
    row.style.setProperty('--kvxRoom', `${(100 * bounds.clientWidth) / window.innerWidth}vw`)
  return bounds
}

interface Part {
  /** When its width changes, the part must be asked for anew. */
  readonly bounds: Element | null
  leave(): void
}

/**
 * Keeps a figure from getting much too small beside others, as the page is at the moment. In most places
 * there is nothing beside it.
 */
export function takePart(svg: SVGSVGElement, width: number): Part | null {
  let place: HTMLElement | null = null
  for (let each = frameOf(svg); each; each = frameOf(each)) {
    if (lays(each, /block|flow-root|list-item|table-cell/)) place ??= each
    // What lies over the others has half of the room when a page centres it.
    const isOver = /absolute|fixed/.test(getComputedStyle(each).position)
    const row = isOver ? each : frameOf(each)
    if (!place || !row || !(isOver || isRow(row))) continue
    const holder = place
    adoptStyles(styles, holder)
    holder.classList.add('kvxPart')
    holder.style.setProperty('--kvxWidth', `${width}px`)
    row.style.setProperty('--kvxPart', `${isOver ? 0.9 : partIn(row)}`)
    if (isOver) row.style.setProperty('--kvxRoom', '100vw')
    const leave = () => {
      holder.classList.remove('kvxPart')
      holder.style.removeProperty('--kvxWidth')
      if (row.querySelector('.kvxPart')) return
      for (const name of ['--kvxPart', '--kvxRoom']) row.style.removeProperty(name)
    }
    return { bounds: isOver ? null : tellRoom(row), leave }
  }
  return null
}
