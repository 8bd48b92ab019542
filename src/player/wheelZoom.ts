import { UiConstants } from '../kernel/base/constants'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { zoomFigure } from './zoom'

/** Least milliseconds between two steps. */
const pause = 50
/** Pixels that the page would scroll for a step. A trackpad sends many small moves, a wheel large ones. */
const step = 100
const notch = 50
/** Fingers that pinch come as a wheel with the Ctrl key, which turns by 14 while the scale grows by a step. */
const pinch = 7
/** The least notch of a wheel on a Mac; one that turns faster gives multiples of it. */
const macNotch = 4.000244140625

/** How many pixels a move is in: the browser's own unit, a line, a page. */
const pixels = [1, step / 3, step]

/** Browsers give the moves of a zoomed page in its own, larger or smaller pixels. */
function isMacNotch(move: number): boolean {
  const notches = (move * devicePixelRatio) / macNotch
  const whole = Math.round(notches)
  return whole !== 0 && Math.abs(notches - whole) < 1e-5
}

export function removeWheelZoom({ svg, wheelListener }: CKorvantixDoc): void {
  if (wheelListener !== null) svg?.removeEventListener('wheel', wheelListener)
}

/** Has the mouse wheel zoom a figure; `zoomed` is told of each step. */
export function installWheelZoom(doc: CKorvantixDoc, zoomed?: (ratio: number) => void): void {
  const { svg, listePr: list } = doc
  if (svg === null) return
  removeWheelZoom(doc)
  let last = Number.NEGATIVE_INFINITY
  let moved = 0
  doc.wheelListener = event => {
    event.preventDefault()
    const [across, down] = [event.deltaX, event.deltaY].map(move => move * pixels[event.deltaMode])
    if (Math.abs(across) > Math.abs(down)) {
      // Where the figure is larger than its place, that scrolls.
      const place = svg.parentElement
      if (place && /auto|scroll/.test(getComputedStyle(place).overflowX)) place.scrollBy(across, 0)
      return
    }
    const move = event.ctrlKey ? pinch * down : down
    // Whoever turns back begins anew.
    moved = moved * move < 0 ? move : moved + move
    if (Math.abs(move) < notch && Math.abs(moved) < step && !isMacNotch(down)) return
    moved = 0
    if (event.timeStamp - last < pause) return
    last = event.timeStamp
    const { rapportZoomPlus, rapportZoomMoins } = UiConstants
    const ratio = move < 0 ? rapportZoomPlus : rapportZoomMoins
    zoomFigure(list, ratio)
    zoomed?.(ratio)
  }
  svg.addEventListener('wheel', doc.wheelListener, { passive: false })
}
