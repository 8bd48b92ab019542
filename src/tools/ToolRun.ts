import { ask } from '../dialogs/ask'
import { confirm, decide, warn } from '../dialogs/Dialog'
import type { Fields, Form, Values } from '../dialogs/form'
import { modification } from '../dialogs/modification'
import { showToast, tellAbsent } from '../dialogs/toast'
import { antecedentDirect, imagesPar } from '../editing/antecedents'
import type { Construction } from '../editing/constructions/construction'
import { roundingOf } from '../editing/constructions/sliders'
import { genereNomPour, nommesPour } from '../editing/names'
import { insereElement } from '../editing/order'
import { select } from '../editing/queries'
import { detruitDependants } from '../editing/remove'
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
import { PickMode, type PickRequest } from './PickMode'
import { PlaceMode } from './PlaceMode'
import type { Pointer } from './PointerMode'
import { Preview } from './Preview'
import { givenUp, Story, startAgain } from './Story'
import type { Workshop } from './sequence'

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
  /** These can be designated again. A quick second press is meant only if the last thing is one of them. */
  readonly again?: readonly CElementGraphique[]
  /** Hidden objects can be designated too. */
  readonly evenMasked?: boolean
}

const isHidden = (object: CElementBase): object is CElementGraphique =>
  (object as CElementGraphique).masque === true

/** What a tool tells its story with: it has the user designate and answer, builds and commits. */
export class ToolRun extends Story implements Workshop {
  /** What cannot be designated now. */
  private readonly excluded = new Set<CElementGraphique>()
  private added: CElementBase[] = []
  private lastMarked: CElementGraphique | null = null

  protected play(): Promise<void> {
    return this.tool.run(this)
  }

  get list(): CListeObjets {
    return this.app.listePr
  }

  /** Whether the user may change an object. */
  readonly isOwn = (object: CElementBase): boolean => this.app.isOwn(object)

  get styles(): Looks {
    return this.app.styles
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
    const { app } = this
    const { hint, words, among, accepts, preview, slides, again, evenMasked = false } = options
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
        ...this.nextPress(again),
        together,
        accepts: candidate =>
          (among?.includes(candidate as T) ?? true) && (accepts?.(candidate as T) ?? true),
        newPoint: this.makesPoint(kind) ? at => this.add(this.newPoint(at)) : undefined,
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

  /** What can't be designated by the next press, and what that means if it follows quickly. */
  private nextPress(
    again?: readonly CElementBase[],
  ): Pick<PickRequest, 'excluded' | 'secondPress'> {
    const { excluded, lastMarked, goesOn } = this
    const canBeMeant = again?.some(each => each === lastMarked) ?? goesOn
    return {
      excluded: new Set([...excluded].filter(each => !again?.includes(each))),
      secondPress: canBeMeant ? 'canBeMeant' : 'none',
    }
  }

  /** A point on the way to a surface is none itself: chosen as light as that, it could hardly be seen. */
  private newPoint(at: Position): CPt {
    const { styles, tool } = this
    const point = styles.newPoint(at)
    if (tool.styles?.includes('surface')) point.donneCouleur(styles.couleurActive)
    return point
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
    const { app } = this
    const { hint, start = [], evenMasked, again } = options
    if (evenMasked || start.some(({ masque }) => masque)) await this.uncover()
    app.indication(hint, this.tool.name)
    this.show()
    const choice = new ListChoice(app, options)
    this.note('chosen', () => choice.light(false))
    this.choice = choice
    const { excluded, secondPress } = this.nextPress(again)
    await this.wait<void>(done => choice.mode(kind, excluded, secondPress, done))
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

  /** Shows something beside the figure until this part of the story ends. */
  panel(element: HTMLElement): void {
    this.app.dialogs.append(element)
    this.note('passing', () => element.remove())
  }

  /** Shows what is not in the figure yet, until this part of the story ends. */
  sketch(object: CElementBase): void {
    this.show()
    const { doc } = this.app
    const sketch = new Preview(doc, () => [object])
    object.positionne(false, doc.dimf)
    object.setReady4Typesetting()
    addQueue(() => sketch.moveTo(this.app.lastPointer), this.list.id)
    this.note('chosen', () => sketch.remove())
  }

  /** Marks an object, which cannot be designated again unless a pick says so. */
  mark(object: CElementGraphique): void {
    const { excluded, lastMarked } = this
    const isAgain = excluded.has(object)
    excluded.add(object)
    this.lastMarked = object
    object.g?.classList.add('kvxChosen')
    this.note('chosen', () => {
      this.lastMarked = lastMarked
      // Where a polygon passes a point twice, the first time still holds.
      if (!isAgain) this.unmark(object)
    })
  }

  /** Lets an object that was designated be designated again from now on. */
  release(object: CElementGraphique): void {
    this.excluded.delete(object)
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

  /** What the last press has made, if it did not take something that was there. */
  get lastAdded(): CElementBase | undefined {
    return this.added.find(object => object === this.lastMarked)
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
    const { app } = this
    this.added = []
    this.settle()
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
    const rounding = roundingOf(changed)
    if (rounding) app.modifie(...rounding)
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

  /** Explains something at leisure, but not again in the same figure. */
  tellOnce(title: TextKey, message: TextKey): void {
    const { app } = this
    if (app.told.has(title)) return
    app.told.add(title)
    showToast(app, { title, message, type: 'notice' })
  }

  /** The same when something that was made has no place in the figure as things stand. */
  tellAbsent(...objects: readonly CElementBase[]): void {
    tellAbsent(this.app, ...objects)
  }

  async warn(message: TextKey): Promise<void> {
    return this.answer(warn(this.app, message))
  }
}
