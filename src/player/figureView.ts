import { RgbaColor } from '../kernel/base/colors'
import { pointerTolerance } from '../kernel/base/constants'
import { createSvgElement, setupFigureSvg } from '../kernel/base/dom'
import { base64Encode } from '../kernel/base/figureCode'
import { ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { Position } from '../kernel/base/values'
import { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import { afficheTout, setReady4Typesetting } from '../kernel/model/listDisplay'
import { creePaneVariables } from '../kernel/model/listFields'
import { executeDemarrage } from '../objects/macros/press'
import { enlargeTexts } from './legible'

const pictureTypes = ['png', 'gif', 'jpeg']

/**
 * Gives a figure its page element; a figure that asks for more room gets scroll bars, unless a part of
 * it is to be shown as large as there is room.
 */
export function attachSvg(
  doc: CKorvantixDoc,
  svg: SVGSVGElement,
  size: WindowSize,
  part: WindowSize | null = null,
): void {
  const least = part === null ? doc.dimMinFig : size
  const width = Math.max(size.x, least.x)
  const height = Math.max(size.y, least.y)
  const isLarger = width > size.x || height > size.y
  setupFigureSvg({ width, height, svg })
  if (isLarger) {
    const container = svg.parentElement
    if (container) container.style.overflow = 'auto'
  }
  doc.svg = svg
  doc.dimf = part ?? (isLarger ? new WindowSize(width, height) : size)
  doc.dimWork = size
  const { left, top, x, y } = doc.dimf
  svg.setAttribute('viewBox', `${left} ${top} ${x - left} ${y - top}`)
  tellReduced(doc, (x - left) / width)
}

/**
 * How large points and letters are in a figure that is shown so many times smaller than it was made: they
 * can be seen as well as before, but do not cover what is between them.
 */
export const legibleAt = (reduced: number): number => Math.max(1, 0.75 * reduced)

export function tellReduced({ svg, listePr: list }: CKorvantixDoc, reduced: number): void {
  svg?.style.setProperty('--kvxReduced', `${reduced}`)
  list.coefMult = legibleAt(reduced)
}

/** Where in its element a place of a figure is shown, in pixels. */
export function placeInElement({ x, y }: Position, svg: SVGSVGElement): Position {
  const { x: left, y: top, width } = svg.viewBox.baseVal
  const scale = svg.width.baseVal.value / width
  return { x: scale * (x - left), y: scale * (y - top) }
}

/** Empties the figure's element but for what lies under the objects: background and traces. */
export function prepareBackground(doc: CKorvantixDoc): void {
  const { svg, couleurFond, imageFond } = doc
  if (svg === null) return
  const couleur = couleurFond ?? RgbaColor.white
  // Where only a part is shown, the layer does not cover it.
  svg.style.background = couleur.rgb()
  const layers: SVGElement[] = [
    createSvgElement('rect', {
      width: '100%',
      height: '100%',
      style: `fill:${couleur.rgb()}`,
      'pointer-events': 'none',
    }),
  ]
  if (imageFond !== null && doc.imageFondVisible) {
    const type = pictureTypes[doc.natImageFond] ?? pictureTypes[0]
    const picture = createSvgElement('image', {
      href: `data:image/${type};base64,${base64Encode(imageFond, true)}`,
      x: 0,
      y: 0,
      'pointer-events': 'none',
    })
    if (doc.widthImageFond > 0) picture.setAttribute('width', String(doc.widthImageFond))
    if (doc.heightImageFond > 0) picture.setAttribute('height', String(doc.heightImageFond))
    layers.push(picture)
  }
  doc.gTraces = createSvgElement('g', { id: `${doc.idDoc}Traces`, 'pointer-events': 'none' })
  svg.replaceChildren(...layers, doc.gTraces)
}

/** Runs what a figure does at its start and computes every object. */
export function startFigure({ listePr: list, dimf }: CKorvantixDoc, random = false): void {
  // Macros need the objects that they act on.
  if (list.macroDemarrage !== null) {
    list.positionneFull(random, dimf)
    executeDemarrage(list)
  }
  list.positionneFull(random && list.macroDemarrage === null, dimf)
}

/** Draws a whole figure; completes when it can be seen. */
export function displayFigure(doc: CKorvantixDoc): Promise<unknown> {
  const { listePr: list, idDoc } = doc
  addQueue(() => prepareBackground(doc), idDoc)
  // In a smaller figure the others leave room for formulas that a button shows.
  setReady4Typesetting(list, list.coefMult !== 1)
  afficheTout(list)
  return addQueue(() => {
    creePaneVariables(list)
    for (const object of list.col)
      if (object.estDeNature(ObjectNatures.NTtObj)) object.resetEventListeners()
    doc.isDisplayed = true
    enlargeTexts(doc)
  }, idDoc)
}

/** Lets the user act on a figure, or only look at it. */
export function setFigureActive(doc: CKorvantixDoc, active: boolean): void {
  doc.isActive = active
  for (const object of doc.listePr.col) {
    const { foreignElt } = object as CElementBase & { foreignElt?: SVGForeignObjectElement }
    for (const input of foreignElt?.querySelectorAll('input') ?? [])
      if (input.type === 'button') input.disabled = !active
      else if (object.estDeNature(ObjectNatures.NEditeurFormule)) input.readOnly = !active
  }
}

/** How the figure lies on the screen; null while the page does not show it. */
function toScreen({ svg }: CKorvantixDoc): DOMMatrix | null {
  const matrix = svg?.getScreenCTM() ?? null
  if (svg === null || matrix === null || matrix.a * matrix.d === matrix.b * matrix.c) return null
  if (matrix.b !== 0 || matrix.c !== 0 || matrix.a < 0 || matrix.d < 0) return matrix
  // Not every browser counts into the matrix how the page scales the elements around the figure.
  const { left, top, width, height } = svg.getBoundingClientRect()
  const { x, y, width: shownWidth, height: shownHeight } = svg.viewBox.baseVal
  const style = getComputedStyle(svg)
  const [ownWidth, ownHeight] = [style.width, style.height].map(Number.parseFloat)
  // The drawing keeps its proportions where the page gives its element others.
  const drawn = Math.min(ownWidth / shownWidth, ownHeight / shownHeight)
  return new DOMMatrix()
    .translate(left, top)
    .scale((drawn * width) / ownWidth, (drawn * height) / ownHeight)
    .translate(-x, -y)
}

/** Where in the figure an event happened, however the page scales or turns it. */
export function figurePosition(
  { clientX, clientY }: { clientX: number; clientY: number },
  doc: CKorvantixDoc,
): Position {
  const matrix = toScreen(doc)
  if (matrix === null) return { x: clientX, y: clientY }
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(matrix.inverse())
  return { x, y }
}

/** How many times as large as it was made the page shows a figure. */
function figureScale(doc: CKorvantixDoc): number {
  const matrix = toScreen(doc)
  return matrix === null ? 1 : Math.hypot(matrix.a, matrix.b)
}

/** How far from a pointer an object is still meant, in figure pixels: fingers stay as large as they are. */
export const reachOf = (doc: CKorvantixDoc, device: keyof typeof pointerTolerance): number =>
  pointerTolerance[device] / figureScale(doc)
