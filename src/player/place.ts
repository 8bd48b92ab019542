import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { update } from '../kernel/model/listDisplay'

/**
 * Shows a figure as large as it was made, or as its place in the page allows: a phone, a column, a tab
 * that opens later. A figure that asks for more than the page gave it keeps its size and is scrolled.
 */
export function fitToPlace({ svg, dimf, dimWork }: CKorvantixDoc, signal: AbortSignal): void {
  const place = svg?.parentElement
  if (!svg || !place || dimf !== dimWork) return
  const show = (width: number) => {
    svg.style.width = `${width}px`
    svg.style.height = `${(width * dimf.y) / dimf.x}px`
    svg.style.setProperty('--kvxReduced', `${dimf.x / width}`)
  }
  const adapt = () => {
    // At its full size first: the place may be as wide as what it holds.
    show(dimf.x)
    const { paddingLeft, paddingRight } = getComputedStyle(place)
    const room =
      place.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight)
    if (room > 0 && room < dimf.x) show(room)
  }
  adapt()
  // A change within the observer's own turn could come back to it, which browsers report as an error.
  const observer = new ResizeObserver(() => requestAnimationFrame(adapt))
  observer.observe(place)
  signal.addEventListener('abort', () => observer.disconnect())
  window.addEventListener('resize', adapt, { signal })
}

/** Texts are measured: a font that comes late changes how they lie. */
export function remeasure({ isDisplayed, listePr: list }: CKorvantixDoc): void {
  if (isDisplayed) update(list)
}
