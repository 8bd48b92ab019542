import { nombreMaxObj } from '../calculation/tree/codes'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { displayElts } from '../kernel/model/listDisplay'

/** What operations need of the editor or player that is driven. */
export interface Scripted {
  /** The objects that every operation reads and changes; null before a player has shown a figure. */
  listApi: CListeObjets | null
  /** Where they are drawn. */
  svgApi: SVGElement | null
  /** The one timer of its buttons. */
  timerKvxApi: number | null
}

/** What has been put in the place of objects that scripts may still hold. */
const successors = new WeakMap<CElementBase, CElementBase>()

/** The figure that a call works on. */
export class Scene {
  readonly app: Scripted
  readonly list: CListeObjets
  /** Completes when all that the call has added is drawn. */
  shown: Promise<unknown> = Promise.resolve()

  constructor(app: Scripted, list: CListeObjets) {
    this.app = app
    this.list = list
  }

  get doc(): CKorvantixDoc {
    return this.list.documentProprietaire as CKorvantixDoc
  }

  /** An object of the figure, or what stands in its place now; null for any other. */
  present<T extends CElementBase>(object: T): T | null {
    let found: CElementBase | undefined = object
    while (found !== undefined && !this.list.contains(found)) found = successors.get(found)
    return (found as T | undefined) ?? null
  }

  /** Scripts that hold an object go on with another one. */
  succeed(old: CElementBase, replacement: CElementBase): void {
    successors.set(old, replacement)
  }

  private makeRoom(): void {
    if (this.list.longueur() >= nombreMaxObj)
      throw new Error(`A figure can have no more than ${nombreMaxObj} objects`)
  }

  /** Draws objects, which are added if the figure does not have them yet. */
  show(objects: readonly CElementBase[]): void {
    const { list } = this
    const added = objects.filter(object => !list.contains(object))
    if (added.length > 0) this.makeRoom()
    for (const object of added) list.add(object)
    this.shown = displayElts(list, objects)
  }

  /** Adds what is not drawn. */
  add<T extends CElementBase>(object: T): T {
    this.makeRoom()
    this.list.add(object)
    this.list.recalcule([object], false)
    return object
  }
}
