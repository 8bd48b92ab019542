/*
 * Stands in for real time in tests: once constructed it is the clock in use, and its timers tick
 * only inside `advance`, in the order they fall due.
 */
import { setClock } from './clock'

interface Timer {
  next: number
  readonly period: number
  readonly tick: () => void
}

/** A clock that goes on only when it is told to. */
export class TestClock {
  private time = 0
  private readonly timers = new Set<Timer>()
  /** What looking at the clock takes, in milliseconds. */
  cost = 0

  constructor() {
    setClock(this)
  }

  now(): number {
    this.time += this.cost
    return this.time
  }

  every(milliseconds: number, tick: () => void): () => void {
    // A period of 0 would keep a timer due for ever and `advance` would not return.
    const period = Math.max(1, milliseconds)
    const timer = { next: this.time + period, period, tick }
    this.timers.add(timer)
    return () => this.timers.delete(timer)
  }

  get running(): number {
    return this.timers.size
  }

  advance(milliseconds: number): void {
    const end = this.time + milliseconds
    for (;;) {
      const [timer] = [...this.timers].sort((a, b) => a.next - b.next)
      if (timer === undefined || timer.next > end) break
      this.time = Math.max(this.time, timer.next)
      // Set before the tick, which may itself cancel this timer.
      timer.next = this.time + timer.period
      timer.tick()
    }
    this.time = Math.max(this.time, end)
  }
}
