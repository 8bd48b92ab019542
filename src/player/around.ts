import { adoptStyles } from '../kernel/base/dom'

/**
 * A figure can be as narrow as its place. Where that is as wide as what it holds, a long text beside it would
 * leave it nothing. There something without height asks for a part of the room, never wider than its place
 * where the page says how wide that is. In a place that is a flexible row it would stand beside the figure:
 * there the figure asks itself, and gives way all the same. Rules of the page count before these, also later
 * ones.
 */
const styles = `
  :where(.kvxPart) {
    max-width: var(--kvxMost);
  }
  :where(.kvxPart)::before {
    content: '';
    display: block;
    grid-area: 1 / 1;
    width: min(var(--kvxWidth), var(--kvxPart) * var(--kvxRoom));
    max-width: 100%;
    height: 0;
  }
  :where(.kvxPart) > svg:only-child {
    grid-area: 1 / 1;
  }
  svg.kvxPart {
    width: min(var(--kvxWidth), var(--kvxPart) * var(--kvxRoom)) !important;
    min-width: 0 !important;
    max-width: none !important;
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

const liesOver = (element: Element) => /absolute|fixed/.test(getComputedStyle(element).position)

function isFlexRow(element: Element): boolean {
  const { display, flexDirection } = getComputedStyle(element)
  return /flex/.test(display) && /^row/.test(flexDirection)
}

/** Whether elements share the room there by what they hold: one alone has all of it. */
const isRow = (element: Element) =>
  element.children.length > 1 && (lays(element, /grid|table-row$/) || isFlexRow(element))

const isWrapped = (row: Element) => getComputedStyle(row).flexWrap !== 'nowrap'

/** Whether something can ask for room there: pages have signs and frames of their own in the same place. */
function canAsk(element: Element): boolean {
  const { content, position } = getComputedStyle(element, '::before')
  const isFree = /^(none|normal|"\s*")$/.test(content) && !/absolute|fixed/.test(position)
  // Among the other parts of a grid or a column it would take a place of its own.
  const isAlone = element.firstElementChild?.matches('.kvxFigure:only-child')
  return (
    isFree && lays(element, isAlone ? /block|list|cell|root|flex|grid/ : /block|list|cell|root/)
  )
}

/** The part of a row that each of its figures asks for: together they leave a third to the texts there. */
function partIn(row: Element): number {
  const { display, overflowX, gridTemplateColumns } = getComputedStyle(row)
  // What does not fit there is scrolled.
  if (/flex/.test(display) && !isWrapped(row) && /auto|scroll/.test(overflowX)) return 1
  const hasFigure = (each: Element) => each.matches('.kvxPart') || each.querySelector('.kvxPart')
  const withFigure = [...row.children].filter(hasFigure)
  const columns = /grid/.test(display) ? gridTemplateColumns.split(' ').length : withFigure.length
  return 2 / 3 / Math.max(1, Math.min(withFigure.length, columns))
}

/**
 * Says which part of the window each figure of a row asks for; the result is the element that bounds it. A row
 * within a row is as wide as what it holds: there it is a part of a part.
 */
function tellPart(row: HTMLElement): HTMLElement {
  let bounds = row
  let part = partIn(row)
  for (let each: HTMLElement | null = row; each && !liesOver(each); ) {
    each = frameOf(each)
    if (!each || !isRow(each)) continue
    bounds = each
    part *= partIn(each)
  }
  row.style.setProperty('--kvxPart', `${part}`)
  // A table is as wide as what it holds.
  for (let each: HTMLElement | null = bounds; each && lays(each, /^table/); each = frameOf(each))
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
  /** What asks for the part. */
  readonly holder: HTMLElement | SVGSVGElement
  leave(): void
}

/** Has an element ask for its part of a row, which is as much as the widest figure in it was made for. */
function askFor(
  svg: SVGSVGElement,
  holder: HTMLElement | SVGSVGElement,
  row: HTMLElement,
  isOver: boolean,
): Part {
  const { classList, style } = holder
  adoptStyles(styles, holder)
  classList.add('kvxPart')
  const figures = [svg, ...holder.querySelectorAll<SVGSVGElement>('.kvxFigure')]
  const width = Math.max(...figures.map(({ viewBox }) => viewBox.baseVal.width))
  style.setProperty('--kvxWidth', `${width}px`)
  // Some pages let it keep its width, however narrow the row.
  style.setProperty('--kvxMost', isOver ? 'none' : '100%')
  if (isOver) {
    row.style.setProperty('--kvxPart', '0.9')
    row.style.setProperty('--kvxRoom', '100vw')
  }
  const leave = () => {
    classList.remove('kvxPart')
    for (const name of ['--kvxWidth', '--kvxMost']) style.removeProperty(name)
    if (row.querySelector('.kvxPart')) return
    for (const name of ['--kvxPart', '--kvxRoom']) row.style.removeProperty(name)
  }
  return { bounds: isOver ? null : tellPart(row), holder, leave }
}

/**
 * Keeps a figure from getting much too small beside others, as the page is at the moment. In most places
 * there is nothing beside it.
 */
export function takePart(svg: SVGSVGElement): Part | null {
  let holder: HTMLElement | SVGSVGElement | null = null
  for (let each = frameOf(svg); each; each = frameOf(each)) {
    // The outermost one: what is between it and the figure can be narrower.
    if (canAsk(each)) holder = isFlexRow(each) ? svg : each
    // What lies over the others has half of the room when a page centres it.
    const isOver = liesOver(each)
    const row = isOver ? each : frameOf(each)
    if (!holder || !row || !(isOver || isRow(row))) continue
    // It would be no wider than what it asks for, also in a line of its own.
    if (holder === svg && isWrapped(row)) continue
    return askFor(svg, holder, row, isOver)
  }
  return null
}
