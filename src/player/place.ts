import { heightOfPanels } from '../calculation/objects/variablePanel'
import { asTyped } from '../kernel/base/dom'
import { addQueue } from '../kernel/base/queue'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { update } from '../kernel/model/listDisplay'
import { creePaneVariables, variablesWithPanel } from '../kernel/model/listFields'
import { fontsChanged } from '../objects/texts/markup'
import { askForRoom, letGiveWay } from './around'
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

/** What is around a figure stays in the page when that has thrown the figure away. */
function observeFor(adapt: () => void): ResizeObserver {
  const weak = new WeakRef(adapt)
  // A change within the observer's own turn could come back to it, which browsers report as an error.
  return new ResizeObserver(() => requestAnimationFrame(() => weak.deref()?.()))
}

/**
 * Shows a figure as large as it was made, or as its place in the page allows: a phone, a column, a tab that
 * opens later. The browser gives it its size, as it does for pictures. A figure that asks for more than the
 * page gave it keeps its size and is scrolled. The result ends that.
 */
export function fitToPlace(doc: CKorvantixDoc): (() => void) | undefined {
  const { svg, dimf, dimWork, listePr: list } = doc
  const place = svg?.parentElement
  if (!svg || !place) return undefined
  if (dimf !== dimWork) return letGiveWay(place)
  let count = 0
  const show = (reduced: number, hasRoomBelow = true) => {
    // On a phone the panels of variables would cover half of the figure: they stand under it.
    const isBelow = hasRoomBelow && legibleAt(reduced) > 1
    count = variablesWithPanel(list).length
    const height = dimf.y + reduced * (isBelow ? heightOfPanels(count) : 0)
    // Written anew, the same would have the page laid out again for each of its figures.
    if (svg.viewBox.baseVal.height === height) return
    svg.setAttribute('viewBox', `0 0 ${dimf.x} ${height}`)
    svg.setAttribute('height', `${height}`)
    svg.style.aspectRatio = `${dimf.x} / ${height}`
  }
  // With "auto" it would be as high as what is beside it in some places.
  Object.assign(svg.style, { maxWidth: '100%', height: 'max-content' })
  const room = askForRoom(svg, place)
  const adapt = () => {
    room.look()
    // Where it is not shown as yet it has no width.
    const reduced = dimf.x / (svg.clientWidth || dimf.x)
    show(reduced)
    // Some places have a height of their own, and cut off what goes beyond.
    const { overflowY } = getComputedStyle(place)
    if (/hidden|clip/.test(overflowY) && place.scrollHeight > place.clientHeight)
      show(reduced, false)
    const { coefMult } = list
    tellReduced(doc, reduced)
    if (!doc.isDisplayed || list.coefMult === coefMult) return
    update(list)
    creePaneVariables(list)
    addQueue(() => enlargeTexts(doc), doc.idDoc)
  }
  const observer = observeFor(adapt)
  // Where others leave it nothing it has no size, shown or not; what it asks for follows the row.
  for (const each of [svg, place, room.row]) if (each) observer.observe(each)
  adapt()
  fitted.set(list, () => {
    if (variablesWithPanel(list).length !== count) adapt()
  })
  return () => {
    observer.disconnect()
    fitted.delete(list)
    room.leave()
    // Another figure in the same element has the size that the page gave.
    svg.setAttribute('height', `${dimf.y}`)
  }
}

/** Texts are measured: a font that comes late changes how they lie. */
export function remeasure({ isDisplayed, listePr: list }: CKorvantixDoc): void {
  fontsChanged()
  if (isDisplayed) update(list)
}
