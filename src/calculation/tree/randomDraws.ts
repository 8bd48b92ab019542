/**
 * Some objects run the figure through many states to see what comes out. What was drawn at random
 * on the way must not stay: the figure has to look as it did before.
 */
let journal: Map<object, () => void> | null = null

/** To be called by whoever is about to replace its random values; `restore` puts them back. */
export function beforeDraw(owner: object, restore: () => void): void {
  if (journal !== null && !journal.has(owner)) journal.set(owner, restore)
}

/** Runs something and then takes back all that was drawn at random meanwhile. */
export function keepingDraws<T>(run: () => T): T {
  const outer = journal
  journal = new Map()
  try {
    return run()
  } finally {
    for (const restore of journal.values()) restore()
    journal = outer
  }
}

let sums = 0
/** The outermost sum that is being worked out, 0 for none, and the place of the present term. */
let sum = 0
let term = 0

/** First and last index of a sum, and the step from one to the next. */
export type Indices = readonly [start: number, end: number, step: number]

/** Works out the terms of a sum, each with random values of its own. */
export function termByTerm([start, end, step]: Indices, work: (index: number) => void): void {
  const isWithin = sum !== 0
  if (!isWithin) sum = ++sums
  try {
    for (let k = start; k <= end; k += step) {
      work(k)
      term++
    }
  } finally {
    if (!isWithin) {
      sum = 0
      term = 0
    }
  }
}

export const presentSum = () => sum

/**
 * What the present term makes of a random value: each has another one, and the sum of some dice stays
 * the same until they are thrown again.
 */
export function valueInTerm(value: number): number {
  if (term === 0) return value
  let x = Math.trunc(value * 2 ** 32) + Math.imul(term, 0x6d2b79f5)
  x = Math.imul(x ^ (x >>> 15), x | 1)
  x ^= x + Math.imul(x ^ (x >>> 7), x | 61)
  return ((x ^ (x >>> 14)) >>> 0) / 2 ** 32
}

let noted: Map<object, number> | null = null
let given: number[] = []
/** Some formula of the page draws random values: others need no bookkeeping. */
let used = false

/** A new random value for an owner. */
export function draw(): number {
  used = true
  return given.shift() ?? Math.random()
}

/** To be called by whoever gives out a random value, new or not. */
export function noteDraw(owner: object, value: number): void {
  if (noted !== null && !noted.has(owner)) noted.set(owner, value)
}

/** The random values that a computation rests on, in the order in which it asks for them. */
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
