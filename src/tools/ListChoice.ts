import { warn } from '../dialogs/Dialog'
import type { KvxApp } from '../editor/KvxApp'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { Kind } from './kinds'
import { PickMode } from './PickMode'
import type { SecondPress } from './PointerMode'

export interface ListOptions<T> {
  /** What the user is asked for. */
  readonly hint: TextKey
  /** What the list begins with. */
  readonly start?: readonly T[]
  accepts?(object: T): boolean
  /** These can be chosen although they were designated before, as in a pick. */
  readonly again?: readonly CElementBase[]
  /** Why a press cannot add an object to the list, or take it out; null where it can. */
  refuses?(object: T, list: readonly T[]): TextKey | null
  /** Hidden objects can be chosen too. */
  readonly evenMasked?: boolean
  /** Told of the list at each change; it can be changed there too, and the choice be ended. */
  shows?(list: readonly T[], become: (list: readonly T[]) => void, stop: () => void): void
}

/** A list that grows and shrinks with each press on an object; its members are marked all the time. */
export class ListChoice<T extends CElementGraphique> {
  list: readonly T[]
  private readonly app: KvxApp
  private readonly options: ListOptions<T>
  /** What it was before each change. */
  private readonly before: (readonly T[])[] = []
  private stop = () => {}

  constructor(app: KvxApp, options: ListOptions<T>) {
    this.app = app
    this.options = options
    this.list = options.start ?? []
  }

  /** The pointer chooses until the stop button is pressed. */
  mode(
    kind: Kind<T>,
    excluded: ReadonlySet<CElementGraphique>,
    secondPress: SecondPress,
    stop: () => void,
  ): PickMode {
    const { accepts, evenMasked = false } = this.options
    this.stop = stop
    this.become(this.list)
    return new PickMode(this.app, kind.mask, {
      preview: null,
      evenMasked: true,
      excluded,
      secondPress,
      accepts: each => {
        const object = each as T
        if (this.list.includes(object)) return true
        return (evenMasked || !object.masque) && (accepts?.(object) ?? true)
      },
      done: object => this.press(object as T),
    })
  }

  light(on: boolean): void {
    for (const object of this.list) object.g?.classList.toggle('kvxChosen', on)
    this.app.showStopButton(on && this.list.length > 0 ? this.stop : null)
  }

  private become(list: readonly T[]): void {
    this.light(false)
    this.list = list
    this.light(true)
    this.options.shows?.(list, next => this.change(next), this.stop)
  }

  private change(list: readonly T[]): void {
    const { app, before } = this
    const last = this.list
    this.become(list)
    before.push(last)
    app.refreshTools()
  }

  get hasChanged(): boolean {
    return this.before.length > 0
  }

  /** Takes back the last change, if there is one. */
  goBack(): boolean {
    const list = this.before.pop()
    if (list === undefined) return false
    this.become(list)
    this.app.refreshTools()
    return true
  }

  private press(object: T): void {
    const { app, list, options } = this
    const wrong = options.refuses?.(object, list) ?? null
    if (wrong !== null) warn(app, wrong)
    else this.change(list.includes(object) ? list.filter(one => one !== object) : [...list, object])
  }
}
