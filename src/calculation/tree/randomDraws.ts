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
