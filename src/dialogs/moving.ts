const within = (x: number, low: number, high: number) => Math.max(low, Math.min(x, high))

/** Puts an open dialog somewhere, as far as the window goes; a panel stays within the editor. */
export function moveTo(dialog: HTMLElement, left: number, top: number): void {
  const { offsetWidth: width, offsetHeight: height, offsetParent: editor } = dialog
  const room = editor?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  const style = {
    left: `${within(left - room.left, 0, room.width - width)}px`,
    top: `${within(top - room.top, 0, room.height - height)}px`,
  }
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
