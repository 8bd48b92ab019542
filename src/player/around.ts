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

/** What bounds an element: for one that lies over the others, as a hint does, that is the page. */
function frameOf(element: Element): Element | null {
  const page = pageDocument.documentElement
  if (element === page) return null
  if (/absolute|fixed/.test(getComputedStyle(element).position)) return page
  const { parentNode } = element
  return parentNode instanceof ShadowRoot ? parentNode.host : element.parentElement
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
  svg.style.width = '0'
  const without = around.map(({ clientWidth }) => clientWidth)
  svg.style.width = `${fullWidth}px`
  const keeps = around.findIndex(
    ({ clientWidth }, i) => clientWidth > 0 && clientWidth === without[i],
  )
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

/**
 * A column of a grid is as wide as the figure in it. Figures beside each other share a grid that they would
 * leave; beside a text a figure keeps its size.
 */
export function shareGrid(svg: SVGSVGElement, fullWidth: number): void {
  const place = svg.parentElement
  const grid = place?.parentElement
  if (!place || !grid || !getComputedStyle(grid).display.includes('grid')) return
  svg.style.width = `${fullWidth}px`
  const { top, bottom } = place.getBoundingClientRect()
  const row = [...grid.children].filter(each => {
    const box = each.getBoundingClientRect()
    return box.top < bottom && top < box.bottom
  })
  for (const { classList } of row) classList.remove('kvxGivesWay')
  const isTooNarrow = grid.scrollWidth > grid.clientWidth
  if (isTooNarrow && row.every(({ classList }) => classList.contains('kvxFigContainer')))
    for (const each of row) letGiveWay(each)
}
