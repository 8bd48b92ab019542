/** Also when the window gets smaller, as it does for a keyboard on the screen. */
const within = (at: number, size: number) => `max(0px, min(${at}px, 100% - ${size}px))`

/** Puts an open dialog somewhere, as far as the window goes; a panel stays within the editor. */
export function moveTo(dialog: HTMLElement, left: number, top: number): void {
  const { offsetWidth: width, offsetHeight: height, offsetParent: editor } = dialog
  const room = editor?.getBoundingClientRect() ?? new DOMRect()
  const style = { left: within(left - room.left, width), top: within(top - room.top, height) }
  Object.assign(dialog.style, { margin: '0', right: 'auto', bottom: 'auto', ...style })
}

/** The figure under a dialog or panel can be seen by moving it away. */
export function dragBy(handle: HTMLElement, dialog: HTMLElement): void {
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
