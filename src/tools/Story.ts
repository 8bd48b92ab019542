import { showToast } from '../dialogs/toast'
import type { KvxApp } from '../editor/KvxApp'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ListChoice } from './ListChoice'
import type { PointerMode } from './PointerMode'
import type { Preview } from './Preview'
import type { Tool } from './Tool'

// An error would keep the stack of its making, and with it the first editor of the page, in memory.

/** Thrown into a tool's story when the tool is left. */
const toolLeft = Symbol('tool left')
/** Ends the present part of a story: it begins again, or gives way to the capture tool. */
export const startAgain = Symbol('start again')
/** Ends the tool: who thinks better of its first question does not want to be asked again. */
export const givenUp = Symbol('given up')
/** What the user took back begins again in any case: the present stage, or all of the story. */
const takenBack = Symbol('taken back')
const storyTakenBack = Symbol('story taken back')
/** Only the last of several things that are designated one after another. */
const lastTakenBack = Symbol('last taken back')

/** Something that a story has done, with how to take it back. */
interface Deed {
  /**
   * What is made stays only if the story goes on, what is chosen is asked for again when the user takes
   * it back, and what passes is only shown for the time being. All that is settled has led to a step.
   */
  is: 'made' | 'chosen' | 'passing' | 'settled'
  back(): void
}

/**
 * One use of a tool, from its selection until it is left: its parts, and where it begins again. Whatever
 * it does is noted with how to take it back; what is committed stays.
 */
export abstract class Story {
  readonly app: KvxApp
  readonly tool: Tool
  readonly first: CElementBase | undefined
  private readonly leaving = new AbortController()
  private readonly deeds: Deed[] = []
  /** Where the present part of the story begins among them; null outside of all parts. */
  private begun: number | null = null
  /** Shown while the pointer moves. */
  protected preview: Preview | null = null
  /** A list that is being chosen: undo takes back one press after another. */
  protected choice: ListChoice<CElementGraphique> | null = null
  /** Where each of the things began that are designated one after another. */
  private collected: readonly number[] = []
  /** How many presses the present part of the story has had. */
  private presses = 0
  /** The next press is the first of a part, which can begin where the part before has ended. */
  protected goesOn = false
  /** The user has done something in the figure since the beginning. */
  protected hasActed = false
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

  /** What the tool does, from its first question to its last step. */
  protected abstract play(): Promise<void>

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
        again = (await this.once(() => this.play())) || !this.tool.once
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
    // What one press makes would be there twice.
    this.goesOn = this.presses > 1
    this.presses = 0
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
        this.app.gestionnaire.recordSettled()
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
    this.app.gestionnaire.recordSettled()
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

  protected note(is: Deed['is'], back: () => void): void {
    this.deeds.push({ is, back })
  }

  /** Has all that was made stay. */
  protected settle(): void {
    const { begun } = this
    for (const [i, deed] of this.deeds.entries()) {
      if (deed.is === 'made') Object.assign(deed, { is: 'settled', back() {} })
      else if (i < (begun ?? 0)) deed.is = 'settled'
    }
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
      this.presses++
      this.goesOn = false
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

  /** Has something taken back when this part of the story ends. */
  until(back: () => void): void {
    this.note('passing', back)
  }

  /** An answer that comes after the tool was left is for nobody. */
  protected async answer<T>(given: Promise<T>): Promise<T> {
    const answer = await given
    if (this.leaving.signal.aborted) throw toolLeft
    return answer
  }
}
