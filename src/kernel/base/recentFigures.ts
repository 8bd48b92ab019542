const slots = 6
const keyOf = (slot: number) => `kvxFig${slot}`

/** Keeps the code of a figure that the user replaced, the latest in slot 1. */
export function storeRecentFigure(code: string | null | undefined): void {
  if (!code || code === 'null') return
  try {
    for (let slot = slots; slot > 1; slot--) {
      for (const suffix of ['', 'ts']) {
        const moved = localStorage.getItem(keyOf(slot - 1) + suffix)
        localStorage.setItem(keyOf(slot) + suffix, moved ?? 'null')
      }
    }
    localStorage.setItem(keyOf(1), code)
    localStorage.setItem(`${keyOf(1)}ts`, String(Date.now()))
  } catch (error) {
    console.error(error)
  }
}

/** The kept figures, the latest first, with the time at which they were put away. */
export function recentFigures(): readonly { readonly code: string; readonly time: number }[] {
  try {
    const found = []
    for (let slot = 1; slot <= slots; slot++) {
      const code = localStorage.getItem(keyOf(slot))
      if (!code || code === 'null') break
      found.push({ code, time: Number(localStorage.getItem(`${keyOf(slot)}ts`)) || 0 })
    }
    return found
  } catch {
    return []
  }
}
