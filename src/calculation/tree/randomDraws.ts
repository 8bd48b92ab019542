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
