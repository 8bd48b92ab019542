import { warn } from '../dialogs/Dialog'
import { ask, type Field, type Form } from '../dialogs/form'
import type { KvxApp } from '../editor/KvxApp'
import type { NatureMask } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { CPt } from '../objects/geometry/points'
import { PickMode } from './PickMode'
import { PlaceMode } from './PlaceMode'
import type { PointerMode } from './PointerMode'
import { Preview } from './Preview'
import type { Tool } from './Tool'

/** Thrown into a tool's story when the tool is left. */
const toolLeft = new Error('tool left')
/** Ends the present story: the tool begins again, or gives way to the capture tool. */
const startAgain = new Error('start again')

export interface PickOptions {
  /** Key of what the user is asked for. */
  readonly hint: TextKey
  /** An empty place gives a new free point, where the user has chosen so. */
  readonly orNewPoint?: boolean
  /** What this choice would lead to, shown while the pointer moves. */
  preview?(mousePoint: CPt): readonly CElementGraphique[]
  accepts?(object: CElementGraphique): boolean
  /** A finger can slide on to this object from the one before, and is lifted there. */
  readonly slides?: boolean
  /** Hidden objects can be designated too. */
  readonly evenMasked?: boolean
}

/** One use of a tool, from its selection until it is left. */
export class ToolRun {
  readonly app: KvxApp
  readonly tool: Tool
  private readonly leaving = new AbortController()
  private preview: Preview | null = null
  /** Objects of the story so far: they stay only if it is committed. */
  private readonly batch: CElementBase[] = []
  private readonly named: CElementGraphique[] = []
  /** What was designated, marked in the figure. */
  private readonly chosen = new Set<CElementGraphique>()
  /** What cannot be designated now. */
  private readonly excluded = new Set<CElementGraphique>()

  constructor(app: KvxApp, tool: Tool) {
    this.app = app
    this.tool = tool
  }

  get list(): CListeObjets {
    return this.app.listePr
  }

  /** There is something to lose in the present story. */
  get isWorking(): boolean {
    return this.chosen.size > 0 || this.batch.length > 0
  }

  async start(): Promise<void> {
    const { signal } = this.leaving
    try {
      do {
        try {
          await this.tool.run(this)
        } catch (error) {
          if (error !== startAgain) throw error
        } finally {
          // After `leave` the pointer belongs to the next tool.
          if (!signal.aborted) this.clear()
        }
      } while (!signal.aborted && !this.tool.once)
      if (!signal.aborted) this.app.activeOutilCapt()
    } catch (error) {
      if (error === toolLeft) return
      console.error(error)
      this.app.activeOutilCapt()
    }
  }

  /** Takes back all that was not committed, and ends the story. */
  leave(): void {
    this.clear()
    this.leaving.abort()
  }

  private clear(): void {
    const { app, batch, named, chosen, excluded } = this
    app.setPointerMode(null)
    this.preview?.remove()
    this.preview = null
    for (const object of chosen) object.g?.classList.remove('kvxChosen')
    chosen.clear()
    excluded.clear()
    for (const point of named.splice(0)) app.nomme(point, '')
    if (batch.length > 0) app.retire(batch.splice(0))
    app.storyEnded()
  }

  /** Lets the pointer act in a mode until its result is there. */
  private async wait<T>(mode: (done: (result: T) => void) => PointerMode): Promise<T> {
    const { signal } = this.leaving
    if (signal.aborted) throw toolLeft
    const { app } = this
    let leave = () => {}
    try {
      return await new Promise<T>((resolve, reject) => {
        leave = () => reject(toolLeft)
        signal.addEventListener('abort', leave)
        app.setPointerMode(mode(resolve))
      })
    } finally {
      signal.removeEventListener('abort', leave)
      if (!signal.aborted) app.setPointerMode(null)
    }
  }

  /** Gives the pointer to a mode for as long as the tool is active. */
  hold(mode: PointerMode): Promise<never> {
    return this.wait<never>(() => mode)
  }

  /** Waits for the user to designate an object of some kinds; it stays marked until the end. */
  async pick(kinds: NatureMask, options: PickOptions): Promise<CElementGraphique> {
    const { app, excluded } = this
    app.indication(options.hint, this.tool.name)
    this.preview?.remove()
    this.preview = options.preview ? new Preview(app.doc, options.preview) : null
    const object = await this.wait<CElementGraphique>(
      done =>
        new PickMode(app, kinds, {
          preview: this.preview,
          accepts: candidate => !excluded.has(candidate) && (options.accepts?.(candidate) ?? true),
          newPoint: options.orNewPoint ? at => this.newPoint(at) : null,
          slides: options.slides ?? false,
          evenMasked: options.evenMasked ?? false,
          done,
        }),
    )
    this.mark(object)
    app.refreshTools()
    return object
  }

  /** The same where the user can also press the stop button, which gives null. */
  async pickOrStop(
    kinds: NatureMask,
    options: PickOptions,
    canStop: boolean,
  ): Promise<CElementGraphique | null> {
    const { app } = this
    const stopped = new Promise<null>(resolve => {
      app.showStopButton(canStop ? () => resolve(null) : null)
    })
    try {
      return await Promise.race([this.pick(kinds, options), stopped])
    } finally {
      app.showStopButton(null)
    }
  }

  mark(object: CElementGraphique): void {
    this.chosen.add(object)
    this.excluded.add(object)
    object.g?.classList.add('kvxChosen')
  }

  /** Lets an object that was designated be designated again. */
  release(object: CElementGraphique): void {
    this.excluded.delete(object)
  }

  /** Waits for a place in the figure. */
  place(hint: TextKey): Promise<Position> {
    this.app.indication(hint, this.tool.name)
    return this.wait(done => new PlaceMode(done))
  }

  private newPoint(at: Position): CPt {
    const point = this.app.styles.newPoint(at)
    this.add(point)
    return point
  }

  /** Puts an object into the figure, for as long as the story holds. */
  add<T extends CElementBase>(object: T): T {
    this.app.ajouteElement(object)
    this.batch.push(object)
    return object
  }

  /** Gives a point that has none the first free name, which goes with the story. */
  name(point: CElementGraphique): void {
    if (point.nom !== '') return
    this.app.nomme(point, this.app.genereNomPourPoint())
    this.named.push(point)
  }

  /** Adds an object, unless the figure has the same one: then the story begins again. */
  async addNew<T extends CElementBase>(object: T): Promise<T> {
    object.positionne(false, this.app.dimf)
    if (this.app.existeDeja(object)) {
      await warn(this.app, 'DejaCree')
      throw startAgain
    }
    return this.add(object)
  }

  /** Adds an object that completes the figure, unless it is there already. */
  addMissing<T extends CElementBase>(object: T): T {
    object.positionne(false, this.app.dimf)
    return (this.app.objetDejaCree(object) as T | null) ?? this.add(object)
  }

  /** Makes all of the story stay, as one step that can be undone. */
  commit(): void {
    const added = this.batch.splice(0)
    this.named.length = 0
    this.app.gestionnaire.enregistreFigureEnCours(this.tool.name)
    this.app.nameEditor.propose(added)
  }

  /** Asks for values; the story begins again if the user thinks better of it. */
  async ask<F extends Record<string, Field<unknown>>>(form: Form<F>) {
    const values = await ask(this.app, this.list, form)
    if (this.leaving.signal.aborted) throw toolLeft
    if (values === null) throw startAgain
    return values
  }
}
