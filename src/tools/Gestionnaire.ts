import { drawsOf } from '../calculation/tree/randomDraws'
import type { KvxApp } from '../editor/KvxApp'

/** Most steps that can be undone. */
const nombreMaxiAnnulations = 50

/** What one step has changed in the bytes of the figure. */
interface Patch {
  readonly start: number
  readonly before: Uint8Array
  readonly after: Uint8Array
  readonly label: string
  /** Random values before and after. */
  readonly draws: readonly [readonly number[], readonly number[]]
}

type Difference = Pick<Patch, 'start' | 'before' | 'after'>

function difference(old: Uint8Array, now: Uint8Array): Difference | null {
  const shorter = Math.min(old.length, now.length)
  let start = 0
  while (start < shorter && old[start] === now[start]) start++
  let tail = 0
  while (tail < shorter - start && old[old.length - 1 - tail] === now[now.length - 1 - tail]) tail++
  if (start === old.length && old.length === now.length) return null
  const before = old.slice(start, old.length - tail)
  return { start, before, after: now.slice(start, now.length - tail) }
}

function replace(
  bytes: Uint8Array,
  start: number,
  old: Uint8Array,
  now: Uint8Array,
): Uint8Array<ArrayBuffer> {
  const result = new Uint8Array(bytes.length - old.length + now.length)
  result.set(bytes.subarray(0, start))
  result.set(now, start)
  result.set(bytes.subarray(start + old.length), start + now.length)
  return result
}

/**
 * The history of the figure. A state is the figure as it would be saved; of each step only the bytes
 * that it has changed are kept, so that fifty steps of a large figure take little room.
 */
export class Gestionnaire {
  private readonly app: KvxApp
  private bytes: Uint8Array<ArrayBuffer> = new Uint8Array(0)
  private draws: readonly number[] = []
  private steps: Patch[] = []
  /** How many of the steps are in force. */
  private done = 0

  constructor(app: KvxApp) {
    this.app = app
  }

  /** Begins a history with the figure as it is. */
  initialise(): void {
    this.bytes = this.app.doc.getBytes()
    this.draws = this.presentDraws()
    this.steps = []
    this.done = 0
    this.app.refreshTools()
  }

  private presentDraws(): readonly number[] {
    const { listePr: list } = this.app
    return drawsOf(() => list.recalcule(list.col, false))
  }

  /** Records what has changed since the last step; without a change there is no step. */
  enregistreFigureEnCours(label: string): void {
    const { app } = this
    const now = app.doc.getBytes()
    const changed = difference(this.bytes, now)
    if (changed === null) return
    const draws = [this.draws, this.presentDraws()] as const
    this.bytes = now
    this.draws = draws[1]
    this.steps.length = this.done
    this.steps.push({ ...changed, label, draws })
    if (this.steps.length > nombreMaxiAnnulations) this.steps.shift()
    this.done = this.steps.length
    app.doc.setDirty(true, true)
    app.refreshTools()
  }

  /** A series of zooms is one step. */
  enregistreFigureEnCoursPourZoom(): void {
    const last = this.steps[this.done - 1]
    if (last?.label === 'Zoom') {
      this.bytes = replace(this.bytes, last.start, last.after, last.before)
      this.done--
    }
    this.enregistreFigureEnCours('Zoom')
  }

  annulationPossible(): boolean {
    return this.done > 0
  }

  refairePossible(): boolean {
    return this.done < this.steps.length
  }

  /** Labels of the steps that undo and redo would go over. */
  get labels(): { readonly undo: string; readonly redo: string } {
    return {
      undo: this.steps[this.done - 1]?.label ?? '',
      redo: this.steps[this.done]?.label ?? '',
    }
  }

  annuleAction(): void {
    if (!this.annulationPossible()) return
    const { start, before, after, draws } = this.steps[--this.done]
    this.restore(replace(this.bytes, start, after, before), draws[0])
  }

  refaitAction(): void {
    if (!this.refairePossible()) return
    const { start, before, after, draws } = this.steps[this.done++]
    this.restore(replace(this.bytes, start, before, after), draws[1])
  }

  private restore(bytes: Uint8Array<ArrayBuffer>, draws: readonly number[]): void {
    this.bytes = bytes
    this.draws = draws
    this.app.restaure(bytes, draws)
    this.app.doc.setDirty(true, true)
    this.app.refreshTools()
  }
}
