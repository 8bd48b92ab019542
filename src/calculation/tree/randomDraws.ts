let inSum = false
/** What tells apart the terms and states that have random values of their own; 0 has those drawn. */
let term = 0

/** First and last index of a sum, and the step from one to the next. */
export type Indices = readonly [start: number, end: number, step: number]

/** Works out the terms of a sum, each with random values of its own. */
export function termByTerm([start, end, step]: Indices, work: (index: number) => void): void {
  const isWithin = inSum
  const outer = term
  inSum = true
  try {
    for (let k = start; k <= end; k += step) {
      work(k)
      term++
    }
  } finally {
    inSum = isWithin
    if (!isWithin) term = outer
  }
}

/**
 * Computes something for one of many states that are seen together: a term of a sequence, a throw along
 * a locus. Each has random values of its own. They follow from what was drawn, so that all stays as it is
 * until the figure draws anew.
 */
export function inState<T>(number: number, compute: () => T): T {
  const outer = term
  term = joined(term, number)
  try {
    return compute()
  } finally {
    term = outer
  }
}

/** One number for a state and one of those within it. */
export const joined = (state: number, number: number): number =>
  (Math.imul(state, 0x2c1b3c6d) + Math.imul(number + 1, 0x297a2d39)) | 0

function scrambled(value: number, state: number): number {
  let x = value + Math.imul(state, 0x6d2b79f5)
  x = Math.imul(x ^ (x >>> 15), x | 1)
  x ^= x + Math.imul(x ^ (x >>> 7), x | 61)
  return x ^ (x >>> 14)
}

/** The call of a random function that is being worked out, as a number; 0 beside such calls. */
let call = 0

export const presentCall = () => call

/** Works out a call of a random function, which has random values of its own. */
export function inCall<T>(number: number, compute: () => T): T {
  const outer = call
  call = number
  try {
    return compute()
  } finally {
    call = outer
  }
}

/**
 * What a call has in the place of a random value, and as well the value in whose place it has this one:
 * each value has one partner. So from what any one of the calls has follows what all others have.
 */
export function valueInCall(value: number, number = call): number {
  if (number === 0) return value
  // All 53 bits of the value in two parts, each changed by what the other one is.
  let high = Math.floor(value * 2 ** 26)
  let low = Math.floor((value * 2 ** 26 - high) * 2 ** 27)
  const byHigh = () => scrambled(high, number) >>> 5
  low ^= byHigh()
  high ^= scrambled(low, ~number) >>> 6
  low ^= byHigh()
  return (high + low / 2 ** 27) / 2 ** 26
}

/** What the present term or state makes of a random value. */
export function valueInTerm(value: number): number {
  return term === 0 ? value : (scrambled(Math.trunc(value * 2 ** 32), term) >>> 0) / 2 ** 32
}

let noted: Map<object, number> | null = null
let given: number[] = []
/** Some formula of the page draws random values: others need no bookkeeping. */
let used = false

/** A new random value, for an owner that is written with it or not. */
export function draw(isWritten: boolean): number {
  used = true
  return (isWritten ? undefined : given.shift()) ?? Math.random()
}

/** To be called by an owner that is written without its random value and gives it out, new or not. */
export function noteUnwritten(owner: object, value: number): void {
  if (noted !== null && !noted.has(owner)) noted.set(owner, value)
}

/** The unwritten random values that a computation rests on, in the order in which it asks for them. */
export function drawsOf(compute: () => void): readonly number[] {
  if (!used) return []
  noted = new Map()
  try {
    compute()
    return [...noted.values()]
  } finally {
    noted = null
  }
}

/** Computes a figure that has just been read with the random values that it had before. */
export function withDraws(draws: readonly number[], compute: () => void): void {
  given = [...draws]
  try {
    compute()
  } finally {
    given = []
  }
}
