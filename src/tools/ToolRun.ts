import { ask } from '../dialogs/ask'
import { confirm, decide, warn } from '../dialogs/Dialog'
import type { Fields, Form, Values } from '../dialogs/form'
import { modification } from '../dialogs/modification'
import { showToast, tellAbsent } from '../dialogs/toast'
import { antecedentDirect, imagesPar } from '../editing/antecedents'
import type { Construction } from '../editing/constructions/construction'
import { genereNomPour, nommesPour } from '../editing/names'
import { insereElement } from '../editing/order'
import { select } from '../editing/queries'
import { detruitDependants } from '../editing/remove'
import type { KvxApp } from '../editor/KvxApp'
import { chooseFile } from '../kernel/base/dom'
import { addQueue } from '../kernel/base/queue'
import type { TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { reclassForeignElts, redessine } from '../kernel/model/listDisplay'
import { Builder } from '../objects/Builder'
import { type Application, implemente } from '../objects/constructions'
import type { CPt } from '../objects/geometry/points'
import { looksOf } from './dressing'
import { anObject, type Kind } from './kinds'
import { ListChoice, type ListOptions } from './ListChoice'
import type { Looks } from './looks'
import { PickMode } from './PickMode'
import { PlaceMode } from './PlaceMode'
import type { Pointer, PointerMode } from './PointerMode'
import { Preview } from './Preview'
import type { Workshop } from './sequence'
import type { Tool } from './Tool'

// An error would keep the stack of its making, and with it the first editor of the page, in memory.

/** Thrown into a tool's story when the tool is left. */
const toolLeft = Symbol('tool left')
/** Ends the present part of a story: it begins again, or gives way to the capture tool. */
const startAgain = Symbol('start again')
/** Ends the tool: who thinks better of its first question does not want to be asked again. */
const givenUp = Symbol('given up')
/** What the user took back begins again in any case: the present stage, or all of the story. */
const takenBack = Symbol('taken back')
const storyTakenBack = Symbol('story taken back')
/** Only the last of several things that are designated one after another. */
const lastTakenBack = Symbol('last taken back')

export interface PickOptions<T> {
  /** What the user is asked for. */
  readonly hint: TextKey
  /** Words that the hint goes on with. */
  readonly words?: string
  /** What this choice would lead to, shown while the pointer moves. */
  preview?(mousePoint: CPt): readonly CElementBase[]
  accepts?(object: T): boolean
  /** Two near objects that one press takes together. */
  together?(first: T, second: T): boolean
  /** Only these; they are marked in the figure. */
  readonly among?: readonly T[]
  /** A finger that touches this object can slide on to the next one, and is lifted there. */
  readonly slides?: boolean
  /** Hidden objects can be designated too. */
  readonly evenMasked?: boolean
}

/** Something that a story has done, with how to take it back. */
interface Deed {
  /**
   * What is made stays only if the story goes on, what is chosen is asked for again when the user takes
   * it back, and what passes is only shown for the time being. All that is settled has led to a step.
   */
  is: 'made' | 'chosen' | 'passing' | 'settled'
  back(): void
}

const isHidden = (object: CElementBase): object is CElementGraphique =>
  (object as CElementGraphique).masque === true

/**
 * One use of a tool, from its selection until it is left. Whatever a story does is noted with how to
 * take it back; what is committed stays.
 */
export class ToolRun implements Workshop {
  readonly app: KvxApp
  readonly tool: Tool
  readonly first: CElementBase | undefined
  private readonly leaving = new AbortController()
  private preview: Preview | null = null
  private readonly deeds: Deed[] = []
  /** Where the present part of the story begins among them; null outside of all parts. */
  private begun: number | null = null
  /** A list that is being chosen: undo takes back one press after another. */
  private choice: ListChoice<CElementGraphique> | null = null
  /** Where each of the things began that are designated one after another. */
  private collected: readonly number[] = []
  /** What cannot be designated now. */
  private readonly excluded = new Set<CElementGraphique>()
  private added: CElementBase[] = []
  /** The user has done something in the figure since the beginning. */
  private hasActed = false
  /** The story is over, and nobody has cut it short. */
  hasEnded = false
  /** Where a tool that goes through the figure is now; undo and redo leave it active. */
  reached: () => CElementBase | undefined = () => this.first
  /** Sends the story back to a beginning. */
  private restart: ((why: symbol) => void) | null = null

  /** Such a tool begins at `first`, if it is given. */
  constructor(app: KvxApp, tool: Tool, first?: CElementBase) {
    this.app = app
    this.tool = tool
    this.first = first
  }

  get list(): CListeObjets {
    return this.app.listePr
  }

  /** Whether the user may change an object. */
  readonly isOwn = (object: CElementBase): boolean => this.app.isOwn(object)

  get styles(): Looks {
    return this.app.styles
  }

  /** The figure holds something that stays only if the story goes on. */
  get isUnfinished(): boolean {
    return this.deeds.some(({ is }) => is === 'made')
  }

  /** Something has begun that can be taken back by itself. */
  get isWorking(): boolean {
    return this.choice?.hasChanged === true || this.isWorkingSince(0)
  }

  private isWorkingSince(begun: number): boolean {
    return this.deeds.slice(begun).some(({ is }) => is === 'made' || is === 'chosen')
  }

  async start(): Promise<void> {
    const { signal } = this.leaving
    try {
      let again = true
      // The last pinned point is free now: there is nothing left to do.
      while (again && !signal.aborted && this.app.isAvailable(this.tool)) {
        this.hasActed = false
        again = (await this.once(() => this.tool.run(this))) || !this.tool.once
      }
      this.hasEnded = true
      if (!signal.aborted) this.app.activeOutilCapt()
    } catch (error) {
      if (error === toolLeft) return
      if (error !== givenUp) {
        console.error(error)
        showToast(this.app, { title: 'NotDone', type: 'error' })
      }
      this.app.activeOutilCapt()
    }
  }

  /** Runs a part of the story; what it leaves unfinished is taken back. True if the user did that. */
  private async once(part: () => Promise<void>): Promise<boolean> {
    const before = this.begun
    const begun = this.deeds.length
    this.begun = begun
    try {
      await part()
      return false
    } catch (error) {
      const isOver = error === storyTakenBack && before === null
      if (error !== startAgain && error !== takenBack && !isOver) throw error
      return error !== startAgain
    } finally {
      // After `leave` the pointer belongs to the next tool.
      if (!this.leaving.signal.aborted) {
        this.clear(begun)
        this.begun = before
        this.app.storyEnded()
      }
    }
  }

  /**
   * Goes on with a part of the story again and again, mostly until the tool is left: images by one rotation,
   * one after another. What was designated before stays, and what a part has begun is taken back
   * without it.
   */
  async stage(part: () => Promise<void>, goesOn = (): boolean => true): Promise<void> {
    while (goesOn()) await this.once(part)
  }

  /**
   * Takes back the last press of a list, or what the present stage has begun, which begins again. When
   * that is nothing, what has led to the stage goes: a centre, an axis.
   */
  abandon(): boolean {
    if (!this.isWorking) return false
    if (this.choice?.goBack()) return true
    const last = this.collected.at(-1)
    if (last !== undefined) {
      this.clear(last)
      this.restart?.(lastTakenBack)
      this.app.refreshTools()
      return true
    }
    const begun = this.begun ?? 0
    const inStage = this.isWorkingSince(begun)
    this.clear(inStage ? begun : 0)
    this.restart?.(inStage ? takenBack : storyTakenBack)
    return true
  }

  /** Takes back all that was not committed, and ends the story. */
  leave(): void {
    this.clear(0)
    this.leaving.abort()
    this.app.storyEnded()
  }

  /** Takes back what was done from a place in the story on, last things first. */
  private clear(from: number): void {
    this.app.setPointerMode(null)
    this.preview?.remove()
    this.preview = null
    this.choice = null
    while (this.deeds.length > from) this.deeds.pop()?.back()
    this.collected = this.collected.filter(begun => begun < from)
  }

  private note(is: Deed['is'], back: () => void): void {
    this.deeds.push({ is, back })
  }

  /** Lets the pointer act in a mode until its result is there. */
  async wait<T>(mode: (done: (result: T) => void) => PointerMode): Promise<T> {
    const { signal } = this.leaving
    if (signal.aborted) throw toolLeft
    const { app } = this
    let leave = () => {}
    try {
      const result = await new Promise<T>((resolve, reject) => {
        leave = () => reject(toolLeft)
        this.restart = reject
        signal.addEventListener('abort', leave)
        app.setPointerMode(mode(resolve))
      })
      this.hasActed = true
      return result
    } finally {
      this.restart = null
      signal.removeEventListener('abort', leave)
      if (!signal.aborted) app.setPointerMode(null)
    }
  }

  /** Gives the pointer to a mode for as long as the tool is active. */
  hold(mode: PointerMode): Promise<never> {
    return this.wait<never>(() => mode)
  }

  /** Waits for the user to designate an object of some kind; it stays marked until the end. */
  async pick<T extends CElementGraphique>(kind: Kind<T>, options: PickOptions<T>): Promise<T> {
    const [object] = await this.pickTogether(kind, options)
    return object
  }

  /** The same where a press can take two objects at once. */
  async pickTogether<T extends CElementGraphique>(
    kind: Kind<T>,
    options: PickOptions<T>,
  ): Promise<readonly T[]> {
    return (await this.designate(kind, options, () => {})) ?? []
  }

  /** The same where the user can also press the stop button, which gives null. */
  async pickOrStop<T extends CElementGraphique>(
    kind: Kind<T>,
    options: PickOptions<T>,
    canStop: boolean,
  ): Promise<T | null> {
    const { app } = this
    try {
      const found = await this.designate(kind, options, done =>
        app.showStopButton(canStop ? () => done(null) : null),
      )
      return found === null ? null : found[0]
    } finally {
      app.showStopButton(null)
    }
  }

  private async designate<T extends CElementGraphique>(
    kind: Kind<T>,
    options: PickOptions<T>,
    begin: (done: (objects: readonly T[] | null) => void) => void,
  ): Promise<readonly T[] | null> {
    const { app, excluded } = this
    const { hint, words, among, accepts, preview, slides, evenMasked = false } = options
    const { together } = options as PickOptions<CElementGraphique>
    app.indication(hint, this.tool.name, words)
    this.show(preview)
    const light = (on: boolean) => {
      for (const object of among ?? []) object.g?.classList.toggle('kvxOffered', on)
    }
    light(true)
    const objects = await this.wait<readonly T[] | null>(done => {
      begin(done)
      return new PickMode(app, kind.mask, {
        preview: this.preview,
        slides,
        evenMasked,
        excluded,
        together,
        accepts: candidate =>
          (among?.includes(candidate as T) ?? true) && (accepts?.(candidate as T) ?? true),
        newPoint: this.makesPoint(kind) ? at => this.add(this.styles.newPoint(at)) : undefined,
        done: (...found) => done(found as T[]),
      })
    }).finally(() => light(false))
    if (objects === null) return null
    for (const object of objects) {
      this.mark(object)
      if (kind.named) this.name(object)
    }
    app.refreshTools()
    return objects
  }

  /** Has a list grow until there is no next thing for it; undo takes back one after another. */
  async collect<T>(list: T[], next: () => Promise<T | null>): Promise<void> {
    for (;;) {
      const begun = this.deeds.length
      try {
        const found = await next()
        if (found === null) break
        list.push(found)
        this.collected = [...this.collected, begun]
      } catch (error) {
        if (error !== lastTakenBack) throw error
        list.pop()
      }
    }
    this.collected = []
  }

  private makesPoint({ orNewPoint }: Kind<CElementGraphique>): boolean {
    return orNewPoint === 'always' || (orNewPoint === true && this.app.options.pointsAuto)
  }

  /**
   * Has the user choose a list of objects, until the stop button is pressed. Its members are marked
   * all the time, also those that are hidden; a press on one takes it out.
   */
  async choose<T extends CElementGraphique>(
    kind: Kind<T>,
    options: ListOptions<T>,
  ): Promise<readonly T[]> {
    const { app, excluded } = this
    const { hint, start = [], evenMasked } = options
    if (evenMasked || start.some(({ masque }) => masque)) await this.uncover()
    app.indication(hint, this.tool.name)
    this.show()
    const choice = new ListChoice(app, options)
    this.note('chosen', () => choice.light(false))
    this.choice = choice
    await this.wait<void>(done => choice.mode(kind, excluded, done))
    this.choice = null
    app.showStopButton(null)
    return choice.list
  }

  /** Shows what is hidden, faintly, until this part of the story ends; gives all of it. */
  async uncover(): Promise<readonly CElementGraphique[]> {
    const { app } = this
    const { doc, listePr: list } = app
    const hiddenNow = () => select(list, { kind: anObject.mask, shown: false })
    const hidden = hiddenNow()
    const faint = (on: boolean) => {
      for (const object of hidden) object.g?.classList.toggle('kvxHidden', on && object.masque)
    }
    const cover = () => {
      doc.masquesVisibles = false
      faint(false)
      // What was hidden then can be shown by now, and the other way round.
      redessine(list, [...new Set([...hidden, ...hiddenNow()])])
    }
    this.note('passing', cover)
    doc.masquesVisibles = true
    await this.answer(redessine(list, hidden))
    faint(true)
    return hidden
  }

  /** Marks objects in some way until this part of the story ends. */
  light(objects: readonly CElementBase[], mark: string): void {
    const toggle = (on: boolean) => {
      for (const object of objects as readonly CElementGraphique[])
        object.g?.classList.toggle(mark, on)
    }
    toggle(true)
    this.note('passing', () => toggle(false))
  }

  /** Has something taken back when this part of the story ends. */
  until(back: () => void): void {
    this.note('passing', back)
  }

  /** Shows something beside the figure until this part of the story ends. */
  panel(element: HTMLElement): void {
    this.app.dialogs.append(element)
    this.note('passing', () => element.remove())
  }

  /** Shows what is not in the figure yet, until this part of the story ends. */
  sketch(object: CElementBase): void {
    const { doc } = this.app
    const sketch = new Preview(doc, () => [object])
    object.positionne(false, doc.dimf)
    object.setReady4Typesetting()
    addQueue(() => sketch.moveTo(this.app.lastPointer), this.list.id)
    this.note('chosen', () => sketch.remove())
  }

  /** Marks an object, which cannot be designated again. */
  mark(object: CElementGraphique): void {
    const { excluded } = this
    excluded.add(object)
    object.g?.classList.add('kvxChosen')
    this.note('chosen', () => {
      excluded.delete(object)
      object.g?.classList.remove('kvxChosen')
    })
  }

  /** Lets an object that was designated be designated again, or no longer. */
  release(object: CElementGraphique, free = true): void {
    if (free) this.excluded.delete(object)
    else this.excluded.add(object)
  }

  /** Lets it be as if an object had not been designated. */
  unmark(object: CElementGraphique): void {
    this.release(object)
    object.g?.classList.remove('kvxChosen')
  }

  /** Waits for a place in the figure. */
  async place(
    hint: TextKey,
    preview?: (mousePoint: CPt) => readonly CElementBase[],
  ): Promise<Position> {
    this.app.indication(hint, this.tool.name)
    this.show(preview)
    const { at } = await this.wait<Pointer>(done => new PlaceMode(this.preview, done))
    this.noteAnswer()
    return at
  }

  /** What leaves no mark in the figure is taken back as well: the user is asked for it again. */
  private noteAnswer(): void {
    this.note('chosen', () => {})
    this.app.refreshTools()
  }

  private show(preview?: (mousePoint: CPt) => readonly CElementBase[]): void {
    this.preview?.remove()
    this.preview = preview ? new Preview(this.app.doc, preview) : null
  }

  /** Puts an object into the figure, for as long as the story holds. */
  add<T extends CElementBase>(object: T): T {
    this.app.ajouteElement(object)
    this.added.push(object)
    this.note('made', () => detruitDependants(this.list, object))
    return object
  }

  /** Gives free names to an object, or to the points that it is called by, where they have none. */
  name(object: CElementGraphique): void {
    for (const bearer of nommesPour(object)) {
      if (bearer.nom !== '') continue
      const { nomMasque } = bearer
      this.app.nomme(bearer, genereNomPour(bearer))
      this.note('made', () => this.app.nomme(bearer, '', nomMasque))
    }
  }

  /** Gives an object other values; what is built on it follows. */
  change<T extends CElementBase>(object: T, values: Partial<T>): void {
    const keys = Object.keys(values) as (keyof T)[]
    const before = Object.fromEntries(keys.map(key => [key, object[key]])) as Partial<T>
    this.app.modifie(object, values)
    this.note('made', () => this.app.modifie(object, before))
  }

  /** Applies a construction that comes with the program; gives its results. */
  apply<S extends readonly CElementBase[], R extends Readonly<Record<string, CElementBase>>>(
    construction: Construction<S, R>,
    ...sources: S
  ): R {
    const application = this.implement(construction.prototype(this.list), sources)
    application.header.nomProto = this.tool.name
    const results = construction.resultsOf(application)
    this.added.push(...Object.values(results))
    return results
  }

  /** Applies a construction to objects of the figure. */
  implement(proto: CPrototype, sources: readonly CElementBase[]): Application {
    const { app, list } = this
    const names = sources.map(source => (source as CElementGraphique).nom)
    const application = implemente(list, proto, sources, this.styles.tailleNom)
    const block = [application.header, ...application.objects]
    app.affiche(block)
    this.note('made', () => {
      detruitDependants(list, ...block)
      sources.forEach((source, i) => {
        const point = source as CElementGraphique
        if (point.nom !== names[i]) app.nomme(point, names[i], point.nomMasque)
      })
    })
    return application
  }

  /** Builds several objects on one another. */
  build<T>(work: (builder: Builder) => T): T {
    const { app, list } = this
    const before = list.longueur()
    const result = work(new Builder(list))
    const block = list.col.slice(before)
    list.recalcule(block, false)
    app.affiche(block)
    this.note('made', () => detruitDependants(list, ...block))
    return result
  }

  /** Shows a hidden object with such looks, as if it were new. */
  reveal<T extends CElementGraphique>(object: T, looks: Partial<CElementGraphique>): T {
    this.change(object as CElementGraphique, { ...looks, masque: false })
    this.added.push(object)
    return object
  }

  /**
   * Adds an object, unless the figure has the same one: then the stage begins again. One that is
   * hidden is shown instead.
   */
  async addNew<T extends CElementBase>(object: T, { asksOutside = false } = {}): Promise<T> {
    const { app, list } = this
    list.recalcule([object], false)
    const same = list.contains(object) ? object : app.objetDejaCree(object)
    const hidden = same !== null && isHidden(same) ? same : null
    if (same !== null && hidden === null) {
      await this.warn('DejaCree')
      throw startAgain
    }
    if (asksOutside) await this.confirmUnseen(object as unknown as CElementGraphique)
    // It can come to be later: formulas and free points change.
    if (!asksOutside) tellAbsent(app, object)
    if (hidden === null) return this.add(object)
    return this.reveal(hidden, looksOf(object as unknown as CElementGraphique)) as unknown as T
  }

  /** What cannot be seen stays only if the user wants it: otherwise the stage begins again. */
  async confirmUnseen(object: CElementGraphique, outside: TextKey = 'HorsFen'): Promise<void> {
    if (object.existe && object.dansFen(this.app.dimf)) return
    if (!(await this.confirm(object.existe ? outside : 'GarderAbsent'))) throw startAgain
  }

  /** Adds an object that completes the figure, unless it is there already. */
  addMissing<T extends CElementBase>(object: T): T {
    object.positionne(false, this.app.dimf)
    return (this.app.objetDejaCree(object) as T | null) ?? this.add(object)
  }

  /** Makes all of the story stay, as one step that can be undone; some new objects can be named. */
  commit(named: readonly CElementBase[] = this.added): void {
    const { app, begun } = this
    this.added = []
    for (const [i, deed] of this.deeds.entries()) {
      if (deed.is === 'made') Object.assign(deed, { is: 'settled', back() {} })
      else if (i < (begun ?? 0)) deed.is = 'settled'
    }
    app.gestionnaire.enregistreFigureEnCours(this.tool.label ?? this.tool.name)
    // Only now: a field that is moved loses the focus, and what was typed in it is a step of its own.
    reclassForeignElts(this.list)
    // Some of them can have been taken back on the way.
    app.nameEditor.propose(named.filter(object => this.list.contains(object)))
  }

  /**
   * Has the user change an object. An image is changed with all others by its transformation, or gets
   * one of its own.
   */
  async modify(object: CElementBase): Promise<void> {
    const { app, list } = this
    const changed = antecedentDirect(object)
    let alone = false
    // The transformation itself can be chosen in the protocol.
    if (object !== changed && imagesPar(changed).length > 1) {
      const answers = ['ChoixTrans2', 'ChoixTrans3', 'Cancel'] as const
      const answer = await this.answer(decide(app, 'ChoixTrans1', answers, { title: 'ChoixAPrec' }))
      if (answer === 2) return
      alone = answer === 1
    }
    const form = modification(changed)
    const values = form && (await this.askIf(form, changed))
    if (values === null) return
    if (alone) {
      const own = Object.assign(changed.getClone(list, list), values)
      own.filled()
      insereElement(list, own, changed.index + 1)
      app.modifie(object, { transformation: own } as Partial<CElementBase>)
    } else app.modifie(changed, values as Partial<CElementBase>)
    tellAbsent(app, object)
    this.commit([])
  }

  /** Asks for values, an object's own to begin with; without an answer the stage begins again. */
  async ask<F extends Fields>(form: Form<F>, object?: CElementBase): Promise<Values<F>> {
    const values = await this.askIf(form, object)
    if (values === null) throw this.hasActed ? startAgain : givenUp
    this.noteAnswer()
    return values
  }

  /** The same where the story goes on without an answer. */
  askIf<F extends Fields>(form: Form<F>, object?: CElementBase): Promise<Values<F> | null> {
    return this.answer(ask(this.app, form, object))
  }

  async confirm(question: TextKey): Promise<boolean> {
    return this.answer(confirm(this.app, question))
  }

  /** Has the user choose a file; without one the tool ends. */
  async file(extension: string): Promise<File> {
    const file = await this.answer(chooseFile(extension))
    if (file === null) throw givenUp
    return file
  }

  /** Says something in passing. */
  tell(title: TextKey, message = ''): void {
    showToast(this.app, { title, message })
  }

  /** The same when something that was made has no place in the figure as things stand. */
  tellAbsent(...objects: readonly CElementBase[]): void {
    tellAbsent(this.app, ...objects)
  }

  async warn(message: TextKey): Promise<void> {
    return this.answer(warn(this.app, message))
  }

  /** An answer that comes after the tool was left is for nobody. */
  private async answer<T>(given: Promise<T>): Promise<T> {
    const answer = await given
    if (this.leaving.signal.aborted) throw toolLeft
    return answer
  }
}
