/**
 * Also when the window gets smaller, as it does for a keyboard on the screen, and when the dialog grows:
 * `size` is one of those that its style knows.
 */
const within = (at: number, size: string) => `max(0px, min(${at}px, 100% - var(${size})))`

/** Keeps the size of a dialog in its style. */
function measure(dialog: HTMLElement): void {
  const { width, height } = getComputedStyle(dialog)
  dialog.style.setProperty('--own-width', width)
  dialog.style.setProperty('--own-height', height)
}

/** Puts an open dialog somewhere, as far as the window goes; a panel stays within the editor. */
export function moveTo(dialog: HTMLElement, left: number, top: number): void {
  const room = dialog.offsetParent?.getBoundingClientRect() ?? new DOMRect()
  const style = {
    left: within(left - room.left, '--own-width'),
    top: within(top - room.top, '--own-height'),
  }
  measure(dialog)
  Object.assign(dialog.style, { margin: '0', right: 'auto', bottom: 'auto', ...style })
}

/** The figure under a dialog or panel can be seen by moving it away. */
export function dragBy(handle: HTMLElement, dialog: HTMLElement): void {
  // Within the same frame the browser would complain of it to the page.
  new ResizeObserver(() => requestAnimationFrame(() => measure(dialog))).observe(dialog)
  // Else some browsers select the texts under the pointer.
  handle.addEventListener('selectstart', event => event.preventDefault())
  handle.addEventListener('pointerdown', ({ clientX, clientY, pointerId }) => {
    const { left, top } = dialog.getBoundingClientRect()
    const move = (event: PointerEvent) =>
      moveTo(dialog, left + event.clientX - clientX, top + event.clientY - clientY)
    handle.setPointerCapture(pointerId)
    handle.addEventListener('pointermove', move)
    handle.addEventListener('lostpointercapture', () =>
      handle.removeEventListener('pointermove', move),
    )
  })
}
