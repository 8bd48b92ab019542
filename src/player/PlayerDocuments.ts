import { listenFor, pageDocument } from '../kernel/base/dom'
import { base64Decode } from '../kernel/base/figureCode'
import { Kept } from '../kernel/base/Kept'
import { abortQueue, displayQueue, isTask, type Queue } from '../kernel/base/queue'
import { BinaryInputStream } from '../kernel/base/stream'
import { getUiLanguage } from '../kernel/base/texts'
import { loadTypesetterOnce } from '../kernel/base/typesetter'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import '../objects/registerAll'
import { baseTables } from '../texts/baseTables'
import { FigurePointer, type PointerOptions } from './FigurePointer'
import { attachSvg, displayFigure, prepareBackground, startFigure } from './figureView'
import { ignoreAll } from './listeners'
import { fitToPlace, remeasure, takePlace } from './place'
import { installWheelZoom, removeWheelZoom } from './wheelZoom'

export interface PlayerOptions extends PointerOptions {
  /** The wheel zooms the figure. */
  readonly zoomOnWheel: boolean
  /** Numbers are written with a point, not a comma. */
  readonly decimalDot: boolean
  /** The element of the page around the figure, where that has it for itself. */
  readonly place?: HTMLElement | SVGElement
}

/** A size attribute of the host page's element; a figure needs one to be drawn in. */
function sizeOf(svg: SVGSVGElement, name: 'width' | 'height', fallback: number): number {
  const written = svg.getAttribute(name)
  const size = Number(written ?? 0)
  if (size === 0) console.warn(`svg #${svg.id} avec ${name} à zéro`)
  if (!Number.isNaN(size)) return size
  console.error(Error(`svg #${svg.id} sans ${name} valide (${written}) => ${fallback} imposé`))
  return fallback
}

/** The figures of a player, each known by the page id of its SVG element. */
export class PlayerDocuments extends Kept {
  readonly options: PlayerOptions
  readonly docs: CKorvantixDoc[] = []
  /** What its figures speak, whatever the language of the page comes to be. */
  language = getUiLanguage()
  /** Ends what listens for a figure, and gives its place back to the page. */
  private readonly ends = new WeakMap<CKorvantixDoc, () => void>()
  /** Figures that the page has taken out. It can bring them back, as pages with tabs do. */
  private lost: readonly WeakRef<CKorvantixDoc>[] = []
  /** What the first figure of each place was given counts for those that take its place. */
  private readonly given = new WeakMap<SVGSVGElement, PlayerOptions>()

  constructor(zoomOnWheel = false, decimalDot = true, translatable = false, useLens = false) {
    super()
    this.options = { zoomOnWheel, decimalDot, translatable, useLens }
  }

  getDoc(idDoc: string): CKorvantixDoc | null {
    const known = this.docs.find(doc => doc.idDoc === idDoc)
    if (known?.svg?.isConnected) return known
    // Each tab can have a figure of that id.
    const back = this.lostDocs().find(doc => doc.idDoc === idDoc && doc.svg?.isConnected)
    if (back === undefined) return known ?? null
    this.removeLostDocs()
    this.lost = this.lost.filter(each => each.deref() !== back)
    this.docs.push(back)
    return back
  }

  private lostDocs(): CKorvantixDoc[] {
    return this.lost.map(each => each.deref()).filter(doc => doc !== undefined)
  }

  getList(idDoc: string): CListeObjets {
    const doc = this.getDoc(idDoc)
    if (doc === null) throw new Error(`Aucun document ${idDoc}`)
    return doc.listePr
  }

  getDocsIds(): string[] {
    return this.docs.map(doc => doc.idDoc)
  }

  /**
   * Reads a figure into the page's SVG element of that id, in the place of the one that was there. A
   * code that cannot be read changes nothing.
   */
  addDoc(
    idDoc: string,
    figureCode: string,
    displayOnLoad = true,
    isActive = true,
    svg: Element | null = this.getDoc(idDoc)?.svg ?? pageDocument.getElementById(idDoc),
  ): void {
    if (svg === null) {
      console.warn(`Aucun élément #${idDoc} dans le dom`)
      return
    }
    if (!(svg instanceof SVGSVGElement)) {
      console.error(Error(`L’élément d’id #${idDoc} n'est pas un svg`))
      return
    }
    const options = this.given.get(svg) ?? this.options
    const doc = this.readFigure(idDoc, figureCode, displayOnLoad, isActive, options)
    this.addFigure(svg, doc, options)
  }

  readFigure(
    idDoc: string,
    figureCode: string,
    displayOnLoad: boolean,
    isActive: boolean,
    { decimalDot }: PlayerOptions,
  ): CKorvantixDoc {
    const doc = new CKorvantixDoc(idDoc, displayOnLoad, isActive, decimalDot)
    doc.listePr.ownTexts = baseTables[this.language]
    doc.read(new BinaryInputStream(base64Decode(figureCode), figureCode))
    return doc
  }

  /** Shows a figure in an element, also in that of a shadow tree, which is not found by its id. */
  addFigure(svg: SVGSVGElement, doc: CKorvantixDoc, options: PlayerOptions): void {
    const { idDoc } = doc
    const known = this.getDoc(idDoc)
    if (known !== null) this.end(known)
    this.removeLostDocs()

    const giveBack = options.place && takePlace(options.place)
    const size = new WindowSize(sizeOf(svg, 'width', 500), sizeOf(svg, 'height', 300))
    attachSvg(doc, svg, size)
    svg.classList.add('kvxAppLecteur')
    // The typesetter is fetched while the figure is computed; a failure shows when it is needed.
    if (doc.listePr.useLatex) loadTypesetterOnce().catch(() => {})
    prepareBackground(doc)
    this.docs.push(doc)
    this.given.set(svg, options)
    const pointer = new FigurePointer(doc, options)
    const listening = new AbortController()
    const leavePlace = fitToPlace(doc)
    listenFor(doc, pageDocument.fonts, 'loadingdone', remeasure, listening.signal)
    this.ends.set(doc, () => {
      listening.abort()
      pointer.remove()
      leavePlace?.()
      giveBack?.()
    })
    if (options.zoomOnWheel) installWheelZoom(doc)
  }

  removeDoc(idDoc: string): void {
    const doc = this.getDoc(idDoc) ?? this.lostDocs().find(lost => lost.idDoc === idDoc)
    if (doc) this.end(doc)
  }

  private end(doc: CKorvantixDoc): void {
    this.ends.get(doc)?.()
    this.ends.delete(doc)
    if (this.docs.includes(doc)) this.docs.splice(this.docs.indexOf(doc), 1)
    this.lost = this.lost.filter(each => each.deref() !== doc)
    if (!this.getDocsIds().includes(doc.idDoc)) abortQueue(doc.idDoc)
    const { svg } = doc
    removeWheelZoom(doc)
    ignoreAll(doc)
    doc.svg = null
    doc.listePr.arreteMacros()
    if (svg === null) return
    svg.replaceChildren()
  }

  /** Leaves the figures whose element is not in the page now to the page alone. */
  removeLostDocs(): void {
    for (const doc of this.docs.filter(({ svg }) => !svg?.isConnected)) {
      this.docs.splice(this.docs.indexOf(doc), 1)
      doc.listePr.arreteMacros()
      this.lost = [...this.lostDocs().map(lost => new WeakRef(lost)), new WeakRef(doc)]
    }
  }

  removeAllDoc(): void {
    for (const doc of [...this.docs, ...this.lostDocs()]) this.end(doc)
  }

  /** Ends the figures in an element of the page. */
  removeDocsIn(place: Element): void {
    for (const doc of [...this.docs, ...this.lostDocs()]) if (place.contains(doc.svg)) this.end(doc)
  }

  /** Runs what the figure does at its start and computes every object. */
  calculateFirstTime(idDoc: string, random = false): void {
    const doc = this.getDoc(idDoc)
    if (doc !== null) startFigure(doc, random === true)
  }

  /** Draws a figure; completes when it can be seen. */
  display(idDoc: string): Promise<unknown> {
    const doc = this.getDoc(idDoc)
    if (doc === null) {
      console.error(Error(`Aucun document d’id ${idDoc}`))
      return Promise.resolve()
    }
    if (doc.svg?.isConnected !== true) {
      console.warn(`Le svg ${idDoc} n’existe plus`)
      this.removeDoc(idDoc)
      return Promise.resolve()
    }
    return displayFigure(doc)
  }

  async calculateAndDisplayAll(random = false): Promise<true> {
    const ids = this.getDocsIds()
    for (const id of ids) this.calculateFirstTime(id, random)
    await Promise.all(ids.map(id => this.display(id)))
    return true
  }

  /** The objects of a figure that is not shown anywhere. */
  createList(figureCode: string): CListeObjets {
    return this.readFigure('', figureCode, false, false, this.options).listePr
  }

  /** Completes when all display work queued so far is done. */
  async ready(callback?: () => void): Promise<void> {
    await Promise.all(this.queues().map(queue => queue.idle()))
    callback?.()
  }

  /** That of each figure, and one that is there without any. */
  private queues(): Queue[] {
    return ['', ...this.getDocsIds()].map(id => displayQueue(id))
  }

  /** Runs a function when all display work queued so far is done; what comes later waits for its end. */
  addFunctionToQueue(task: () => unknown): void {
    if (!isTask(task)) return
    const done = this.ready().then(task).catch(console.error)
    for (const queue of this.queues()) queue.add(done)
  }

  /** Gives up the display work of all figures. */
  abort(): void {
    for (const id of this.getDocsIds()) abortQueue(id)
  }
}
