import { heightOfPanels } from '../calculation/objects/variablePanel'
import { asTyped, listenFor } from '../kernel/base/dom'
import { addQueue } from '../kernel/base/queue'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { update } from '../kernel/model/listDisplay'
import { creePaneVariables, variablesWithPanel } from '../kernel/model/listFields'
import { fontsChanged } from '../objects/texts/markup'
import { followersOf, letGiveWay, roomIn, shareGrid } from './around'
import { legibleAt, tellReduced } from './figureView'
import { enlargeTexts } from './legible'

/**
 * Prepares an element of the page that holds nothing but a figure: it is read from left to right, and the
 * page's typesetter leaves it alone, of which some ask only HTML elements. The result gives it back.
 */
export function takePlace(place: HTMLElement | SVGElement): () => void {
  const { classList, style } = place
  const dir = place.getAttribute('dir')
  const { overflow } = style
  const names = [...asTyped, 'kvxFigContainer'].filter(name => !classList.contains(name))
  place.setAttribute('dir', 'ltr')
  classList.add(...names)
  return () => {
    if (dir === null) place.removeAttribute('dir')
    else place.setAttribute('dir', dir)
    classList.remove(...names)
    if (classList.length === 0) place.removeAttribute('class')
    style.overflow = overflow
  }
}

/** For each figure what gives it its size when it has got other panels. */
const fitted = new WeakMap<CListeObjets, () => void>()

installHooks({ panelsChange: list => fitted.get(list)?.() })

/** Stands here, since a function keeps all in memory that is around it. */
const run = (act: () => void) => act()

/** What is around a figure stays in the page when that has thrown the figure away. */
function observeFor(adapt: (ifNew: boolean) => void): ResizeObserver {
  const weak = new WeakRef(adapt)
  // A change within the observer's own turn could come back to it, which browsers report as an error.
  return new ResizeObserver(() => requestAnimationFrame(() => weak.deref()?.(true)))
}

/**
 * Shows a figure as large as it was made, or as its place in the page allows: a phone, a column, a tab
 * that opens later. A figure that asks for more than the page gave it keeps its size and is scrolled. The
 * result ends that.
 */
export function fitToPlace(doc: CKorvantixDoc, signal: AbortSignal): (() => void) | undefined {
  const { svg, dimf, dimWork, listePr: list } = doc
  const place = svg?.parentElement
  if (!svg || !place) return undefined
  if (dimf !== dimWork) {
    if (followersOf(svg, dimf.x).length > 1) letGiveWay(place)
    return () => place.classList.remove('kvxGivesWay')
  }
  let count = 0
  const show = (width: number, hasRoomBelow = true) => {
    const reduced = dimf.x / width
    // On a phone the panels of variables would cover half of the figure: they stand under it.
    const isBelow = hasRoomBelow && legibleAt(reduced) > 1
    count = variablesWithPanel(list).length
    const panels = isBelow ? heightOfPanels(count) : 0
    const height = dimf.y + reduced * panels
    svg.setAttribute('viewBox', `0 0 ${dimf.x} ${height}`)
    svg.setAttribute('height', `${height}`)
    svg.style.width = `${width}px`
    svg.style.height = `${height / reduced}px`
    svg.style.setProperty('--kvxWidth', `${width}px`)
  }
  let around: readonly Element[] = [place]
  const fitting = () => {
    const room = roomIn(around)
    return room > 0 && room < dimf.x ? room : dimf.x
  }
  const widthAround = () => around.at(-1)?.clientWidth ?? 0
  const sizeOfPlace = () => `${fitting()} ${place.clientHeight} ${widthAround()}`
  let answered = ''
  const adapt = (ifNew = false) => {
    // A place as wide as what it holds follows the figure, which must not follow it in turn. Paper has rules
    // of its own, after which the screen is as before.
    if (ifNew && (sizeOfPlace() === answered || matchMedia('print').matches)) return
    shareGrid(svg, dimf.x)
    around = followersOf(svg, dimf.x)
    const before = widthAround()
    let width = fitting()
    show(width)
    // Scroll bars come and go with its size, and so does their room, of which a place as wide as what it
    // holds tells nothing. The figure must not follow them for ever.
    const gained = widthAround() - before
    const now = fitting()
    // A place that may be narrower than what it holds shares its row anew with what is beside it.
    const room = now < width ? now : Math.min(dimf.x, Math.max(now, width + gained))
    if (room !== width) {
      show(room)
      width = Math.min(room, fitting())
      show(width)
    }
    // Some places have a height of their own, and cut off what goes beyond.
    const { overflowY } = getComputedStyle(place)
    if (/hidden|clip/.test(overflowY) && place.scrollHeight > place.clientHeight) show(width, false)
    answered = sizeOfPlace()
    // A place as wide as what it holds does not grow by itself: what is around it tells that there is room.
    observer.disconnect()
    for (const each of new Set([place, ...around.slice(-1)])) observer.observe(each)
    const { coefMult } = list
    tellReduced(doc, dimf.x / width)
    if (!doc.isDisplayed || list.coefMult === coefMult) return
    update(list)
    creePaneVariables(list)
    addQueue(() => enlargeTexts(doc), doc.idDoc)
  }
  const observer = observeFor(adapt)
  adapt()
  fitted.set(list, () => {
    if (variablesWithPanel(list).length !== count) adapt()
  })
  listenFor(adapt, window, 'resize', run, signal)
  return () => {
    observer.disconnect()
    fitted.delete(list)
    place.classList.remove('kvxGivesWay')
    // Another figure in the same element has the size that the page gave.
    svg.setAttribute('height', `${dimf.y}`)
  }
}

/** Texts are measured: a font that comes late changes how they lie. */
export function remeasure({ isDisplayed, listePr: list }: CKorvantixDoc): void {
  fontsChanged()
  if (isDisplayed) update(list)
}
