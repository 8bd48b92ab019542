/** Until it is released, wherever that is, the pointer belongs to this figure. */
export function holdPointer(svg: SVGSVGElement, { pointerId }: PointerEvent): void {
  try {
    svg.setPointerCapture(pointerId)
  } catch {
    // Events made by scripts have no pointer to capture.
  }
}

/** A finger that is at work in the figure does not scroll the page; any other may. */
export function holdPage(
  svg: SVGSVGElement,
  isAtWork: () => boolean,
  options: AddEventListenerOptions = {},
): void {
  const hold = (event: Event) => {
    if (isAtWork()) event.preventDefault()
  }
  for (const touch of ['touchstart', 'touchmove'])
    svg.addEventListener(touch, hold, { ...options, passive: false })
}
