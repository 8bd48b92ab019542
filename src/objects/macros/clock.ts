/** What macros know of time, so that tests can have a clock of their own. */
export interface Clock {
  now(): number
  /** Calls `tick` again and again; the result stops it. */
  every(milliseconds: number, tick: () => void): () => void
}

const pageClock: Clock = {
  now: () => performance.now(),
  every(milliseconds, tick) {
    const timer = setInterval(tick, milliseconds)
    return () => clearInterval(timer)
  },
}

export let clock = pageClock

export function setClock(other: Clock): void {
  clock = other
}
