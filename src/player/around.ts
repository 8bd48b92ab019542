import { adoptStyles, windowSize } from '../kernel/base/dom'

/**
 * A figure can be as narrow as its place. Where that is as wide as what it holds, a long text beside it would
 * leave it nothing. There something without height asks for a part of the row, and is never wider than the
 * place.
 */
const styles = `
  :where(.kvxAsks)::before {
    content: '';
    display: block;
    width: var(--kvxAsked);
    max-width: 100%;
    height: 0;
  }
  :where(.kvxGivesWay) {
    min-width: 100px;
    max-width: 100%;
  }`

/** Lets the place of a figure that is scrolled be narrower than what it holds, unless the page bounds it. */
export function letGiveWay(place: Element): () => void {
  if (getComputedStyle(place).maxWidth !== 'none') return () => {}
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

/** Whether elements share the room there: one alone has all of it. */
function isRow(element: Element): boolean {
  const { display, flexDirection } = getComputedStyle(element)
  const isFlexRow = /flex/.test(display) && /^row/.test(flexDirection)
  return element.children.length > 1 && (isFlexRow || /grid|table-row$/.test(display))
}

/** The part of a row that a figure in one of its items asks for. */
function partIn(row: Element, item: Element): number {
  const { display, flexWrap, overflowX, gridTemplateColumns } = getComputedStyle(row)
  const isFlex = /flex/.test(display)
  // What does not fit there is scrolled.
  if (isFlex && flexWrap === 'nowrap' && /auto|scroll/.test(overflowX)) return 1
  // Some pages share the room out themselves.
  const isShared = isFlex && getComputedStyle(item).flexBasis !== 'auto'
  const hasFigure = (each: Element) =>
    each.matches('.kvxFigure') || each.querySelector('.kvxFigure')
  const shares = /grid/.test(display)
    ? gridTemplateColumns.split(' ')
    : [...row.children].filter(each => isShared || hasFigure(each))
  return Math.min(0.45, 2 / 3 / shares.length)
}

/** What is in a row, and hidden as yet, has no width: then it is taken for as wide as the window. */
function widthOf(row: Element): number {
  let bounds = row
  // A table is as wide as what it holds; one that shares a row has a part of that.
  while (lays(bounds, /^table/)) {
    const frame = frameOf(bounds)
    if (!frame || isRow(frame)) break
    bounds = frame
  }
  return bounds.clientWidth || windowSize().width
}

interface Room {
  /** How much a figure asks for, as a part of the window's width. */
  readonly part: number
  /** The row that it shares with others, and its item there. */
  readonly row?: Element
  readonly item?: Element
}

/** The room that a figure asks for, as the page is at the moment. Most have nothing beside them. */
function roomIn(place: Element): Room {
  let part = 1
  let most = 0
  let nearest: Omit<Room, 'part'> | null = null
  for (let item: Element | null = place; item; item = frameOf(item)) {
    // What lies over the others has half of the room when a page centres it.
    if (liesOver(item)) return nearest ? { part: most, ...nearest } : { part: 0.9, item }
    const row = frameOf(item)
    if (!row || !isRow(row)) continue
    nearest ??= { row, item }
    // A row within a row can be as wide as what it holds: there it is a part of a part.
    part *= partIn(row, item)
    most = Math.max(most, (part * widthOf(row)) / windowSize().width)
  }
  return { part: most, ...nearest }
}

/** How wide a figure can be in the window and in all that is around it, as far as its item of a row. */
function roomAround(svg: SVGSVGElement, item: Element): number {
  let room = Number.POSITIVE_INFINITY
  let frames = 0
  for (let each = frameOf(svg); each; each = each === item ? null : frameOf(each)) {
    const { clientWidth, offsetWidth } = each
    // What lies in a line of text, or is not shown, has no width of its own.
    if (clientWidth === 0) continue
    const { paddingLeft, paddingRight } = getComputedStyle(each)
    const padding = Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight)
    room = Math.min(room, clientWidth - padding - frames)
    frames += padding + offsetWidth - clientWidth
  }
  return Math.min(room, windowSize().width - frames)
}

/** For each figure what looks anew at the room that it asks for. */
const looks = new WeakMap<Element, () => Room>()

/** Keeps a figure from getting much too small beside others. */
export function askForRoom(svg: SVGSVGElement, place: HTMLElement) {
  adoptStyles(styles, place)
  const isFree = /^(none|normal)$/.test(getComputedStyle(place, '::before').content)
  let [asked, widthThen, width] = [0, 0, '']
  const ask = () => {
    const canAsk = isFree && lays(place, /^(block|inline-block|flow-root|list-item|table-cell)$/)
    place.classList.toggle('kvxAsks', canAsk && width !== '')
    place.style.setProperty('--kvxAsked', canAsk ? width : '')
    svg.style.minWidth = canAsk ? '' : width
  }
  const look = () => {
    const room = roomIn(place)
    const { part, item } = room
    const { width: whole } = windowSize()
    const more = (part - asked) * whole
    // A scroll bar that comes and goes with the figures must not make them follow it for ever. They get
    // smaller at once: what they hold open themselves shrinks step by step.
    if (whole !== widthThen || more > 10 || more < -1) {
      ;[asked, widthThen] = [part, whole]
      width = part > 0 ? `min(${svg.viewBox.baseVal.width}px, ${100 * part}vw)` : ''
    }
    // Pages write the classes and styles of their elements anew.
    ask()
    const most = item ? roomAround(svg, item) : Number.POSITIVE_INFINITY
    // There the page says itself how much it has. Other figures that hold it open are still to be fitted.
    if (part * whole > most && svg.clientWidth > most + 1) {
      width = `${(100 * most) / whole}vw`
      ask()
    }
    return room
  }
  looks.set(svg, look)
  const { row } = look()
  // With one more, each of them asks for less.
  for (const each of row?.querySelectorAll('.kvxFigure') ?? []) looks.get(each)?.()
  const leave = () => {
    looks.delete(svg)
    width = ''
    ask()
  }
  return { row, look, leave }
}
