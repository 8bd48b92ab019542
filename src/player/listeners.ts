import { addQueue } from '../kernel/base/queue'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { redessine } from '../kernel/model/listDisplay'
import { placeReaches } from '../kernel/model/Reach'
import { figurePosition } from './figureView'

export type FigureListener = (event: Event, x?: number, y?: number) => void

/** Tells a host page of an event, and where in the figure the pointer is. */
function tell(listener: FigureListener, event: Event, doc: CKorvantixDoc): void {
  const source =
    'targetTouches' in event ? (event as TouchEvent).targetTouches[0] : (event as MouseEvent)
  if (source?.clientX === undefined) {
    listener(event)
    return
  }
  const { x, y } = figurePosition(source, doc)
  listener(event, x, y)
}

/** The figure that an object is in; after an undo that is another document. */
export const docOf = (object: CElementGraphique): CKorvantixDoc =>
  object.listeProprietaire.documentProprietaire as CKorvantixDoc

/** The elements in which a page hears an object. */
export const partsOf = ({ g, reach }: CElementGraphique): readonly (SVGElement | null)[] => [
  g,
  ...(reach?.elements ?? []),
]

/** Only passes from one part of an object to another. */
function staysOn(object: CElementGraphique, event: Event): boolean {
  const { relatedTarget = null } = event as MouseEvent
  return partsOf(object).some(part => part?.contains(relatedTarget as Node | null))
}

/** Pages know an object by its own element, also where a press beside that counts. */
function tellOf(object: CElementGraphique, listener: FigureListener, event: Event): void {
  const own = { value: object.g, configurable: true }
  if (object.reach?.elements.includes(event.currentTarget as SVGElement))
    Object.defineProperties(event, { target: own, currentTarget: own })
  try {
    tell(listener, event, docOf(object))
  } finally {
    for (const name of ['target', 'currentTarget']) Reflect.deleteProperty(event, name)
  }
}

/** Calls back at an event of an object, once that is drawn; one listener for each event. */
export function listenToObject(
  object: CElementGraphique,
  eventName: string,
  callback: FigureListener,
): void {
  ignoreObject(object, eventName)
  object.cbmap ??= new Map()
  object.cbmap.set(eventName, event => {
    if (!staysOn(object, event)) tellOf(object, callback, event)
  })
  const { idDoc, isDisplayed } = docOf(object)
  object.pointerevents = 'all'
  if (isDisplayed) redessine(object.listeProprietaire, [object])
  addQueue(() => {
    object.resetEventListeners()
    placeReaches(object.listeProprietaire)
  }, idDoc)
}

export function ignoreObject(object: CElementGraphique, eventName: string): boolean {
  const listener = object.cbmap?.get(eventName)
  if (listener === undefined) return false
  object.cbmap?.delete(eventName)
  for (const element of partsOf(object)) element?.removeEventListener(eventName, listener)
  if (object.cbmap?.size === 0) {
    object.pointerevents = 'none'
    object.endReach()
    for (const element of object.g ? [object.g, ...object.g.children] : [])
      element.setAttribute('pointer-events', 'none')
  }
  return true
}

/** Calls back at an event anywhere in a figure that can be acted on. */
export function listenToFigure(
  doc: CKorvantixDoc,
  eventName: string,
  callback: FigureListener,
): void {
  ignoreFigure(doc, eventName)
  const listener = {
    doc,
    handleEvent(event: Event) {
      if (this.doc.isActive) tell(callback, event, this.doc)
    },
  }
  doc.cbmap ??= new Map()
  doc.cbmap.set(eventName, listener)
  doc.svg?.addEventListener(eventName, listener)
}

export function ignoreFigure(doc: CKorvantixDoc, eventName: string): boolean {
  const listener = doc.cbmap?.get(eventName)
  if (listener === undefined) return false
  doc.svg?.removeEventListener(eventName, listener)
  return doc.cbmap?.delete(eventName) ?? false
}

/** For a figure that goes. */
export function ignoreAll(doc: CKorvantixDoc): void {
  for (const eventName of doc.cbmap?.keys() ?? []) ignoreFigure(doc, eventName)
}

/** What host pages listen to goes on with another state of the same figure. */
export function passListeners({ cbmap }: CKorvantixDoc, doc: CKorvantixDoc): void {
  doc.cbmap = cbmap
  for (const listener of cbmap?.values() ?? []) listener.doc = doc
}
