import { adoptStyles, pageDocument } from '../kernel/base/dom'

/** Rules of the page count before this one, also later ones. */
const givesWay = `
  :where(.kvxGivesWay) {
    min-width: 100px;
    max-width: 100%;
  }`

/** Lets the place of a figure be narrower than what it holds. */
export function letGiveWay(place: Element): void {
  adoptStyles(givesWay, place)
  place.classList.add('kvxGivesWay')
}

/**
 * What bounds an element: for one that lies over the others, as a hint does, that is the page, or a slide
 * that is larger and shown smaller.
 */
function frameOf(element: Element): Element | null {
  const page = pageDocument.documentElement
  if (element === page) return null
  if (/absolute|fixed/.test(getComputedStyle(element).position)) {
    const { offsetParent } = element as HTMLElement
    return offsetParent && offsetParent.clientWidth > page.clientWidth ? offsetParent : page
  }
  const { assignedSlot, parentNode, parentElement } = element
  return assignedSlot ?? (parentNode instanceof ShadowRoot ? parentNode.host : parentElement)
}

/** Keeps what is scrolled where it is, while something in it is smaller for a moment. */
function keepScrolled(elements: readonly Element[]): () => void {
  const places = elements.map(({ scrollLeft, scrollTop }) => ({ left: scrollLeft, top: scrollTop }))
  return () => {
    for (const [i, { left, top }] of places.entries()) {
      const { scrollLeft, scrollTop } = elements[i]
      if (scrollLeft !== left || scrollTop !== top)
        elements[i].scrollTo({ left, top, behavior: 'instant' })
    }
  }
}

/**
 * The elements around a figure, up to the nearest that keeps its width however wide the figure is. Those
 * before it are as wide as what they hold, as where a page centres them, and would leave the page with it.
 * From here on the figure has its full width.
 */
export function followersOf(svg: SVGSVGElement, fullWidth: number): readonly Element[] {
  const around: Element[] = []
  for (let each: Element | null = svg.parentElement; each; each = frameOf(each)) around.push(each)
  const scrollBack = keepScrolled(around)
  const widthsWith = (width: number) => {
    svg.style.width = `${width}px`
    return around.map(({ clientWidth }) => clientWidth)
  }
  const without = widthsWith(0)
  // Wider than any other figure that could hold them open.
  const keeps = widthsWith(100_000).findIndex((width, i) => width > 0 && width === without[i])
  svg.style.width = `${fullWidth}px`
  scrollBack()
  return around.slice(0, keeps + 1 || around.length)
}

/** An automatic margin is negative where the element is too wide, which gives it no room. */
const sum = (...lengths: readonly string[]) =>
  lengths.reduce((all, length) => all + Math.max(0, Number.parseFloat(length) || 0), 0)

/** How wide a figure can be in the elements around it. */
export function roomIn(around: readonly Element[]): number {
  let room = Number.POSITIVE_INFINITY
  let taken = 0
  for (const element of around) {
    const style = getComputedStyle(element)
    taken += sum(style.paddingLeft, style.paddingRight)
    // What stands in a line of text has no width of its own.
    if (element.clientWidth > 0) room = Math.min(room, element.clientWidth - taken)
    taken += sum(style.borderLeftWidth, style.borderRightWidth, style.marginLeft, style.marginRight)
  }
  return room
}

/** Whether a grid has too little room for its figures, all as wide as they were made. */
function isTooNarrow(grid: Element): boolean {
  const figures = [...grid.querySelectorAll<SVGSVGElement>(':scope > * > .kvxFigure[viewBox]')]
  const widths = figures.map(({ style }) => style.width)
  for (const { style, viewBox } of figures) style.width = `${viewBox.baseVal.width}px`
  const isSo = grid.scrollWidth > grid.clientWidth
  for (const [i, { style }] of figures.entries()) style.width = widths[i]
  return isSo
}

/**
 * A column of a grid is as wide as the figures in it. Where figures stand only beside each other, they share
 * a grid that they would leave; beside a text a figure keeps its size. Each figure of a grid finds the same,
 * or they would answer each other for ever.
 */
export function shareGrid(svg: SVGSVGElement, fullWidth: number): void {
  const grid = svg.parentElement?.parentElement
  if (!grid || !getComputedStyle(grid).display.includes('grid')) return
  svg.style.width = `${fullWidth}px`
  const all = [...grid.children]
  for (const { classList } of all) classList.remove('kvxGivesWay')
  if (!isTooNarrow(grid)) return
  const boxes = all.map(each => each.getBoundingClientRect())
  const isBesideText = ({ top, bottom }: DOMRect) =>
    all.some(
      ({ classList }, i) =>
        !classList.contains('kvxFigContainer') && boxes[i].top < bottom && top < boxes[i].bottom,
    )
  for (const [i, each] of all.entries()) if (!isBesideText(boxes[i])) letGiveWay(each)
}
