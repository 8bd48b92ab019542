import { UiConstants } from '../kernel/base/constants'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { zoomFigure } from './zoom'

/** Least milliseconds between two steps. */
const pause = 50
/** Pixels that the page would scroll for a step. A trackpad sends many small moves, a wheel large ones. */
const step = 100
const notch = 50

/** How many pixels a move is in: the browser's own unit, a line, a page. */
const pixels = [1, step / 3, step]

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
    const move = event.deltaY * pixels[event.deltaMode]
    // Whoever turns back begins anew.
    moved = moved * move < 0 ? move : moved + move
    if (Math.abs(move) < notch && Math.abs(moved) < step) return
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
