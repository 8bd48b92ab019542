import { UiConstants } from '../kernel/base/constants'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { refresh } from '../kernel/model/listDisplay'

/** Least time between two steps: one turn of a wheel sends many events. */
const pause = 50

/** Has the mouse wheel zoom a figure about its centre; `zoomed` is told of each step. */
export function installWheelZoom(doc: CKorvantixDoc, zoomed?: () => void): void {
  const { svg, listePr: list } = doc
  if (svg === null) return
  if (doc.wheelListener !== null) svg.removeEventListener('wheel', doc.wheelListener)
  let last = Number.NEGATIVE_INFINITY
  doc.wheelListener = event => {
    event.preventDefault()
    if (event.timeStamp - last < pause || event.deltaY === 0) return
    last = event.timeStamp
    const { rapportZoomPlus, rapportZoomMoins } = UiConstants
    list.zoom(doc.dimf.x / 2, doc.dimf.y / 2, event.deltaY < 0 ? rapportZoomPlus : rapportZoomMoins)
    refresh(list)
    zoomed?.()
  }
  svg.addEventListener('wheel', doc.wheelListener, { passive: false })
}
