const slots = 6
const keyOf = (slot: number) => `kvxFig${slot}`

/** Keeps the code of a figure that the user replaced, the latest in slot 1; the oldest make room. */
export function storeRecentFigure(code: string | null | undefined): void {
  if (!code || code === 'null') return
  const kept = [{ code, time: Date.now() }, ...recentFigures()].slice(0, slots)
  try {
    for (let slot = 1; slot <= slots; slot++) localStorage.removeItem(keyOf(slot))
    kept.forEach((figure, i) => {
      localStorage.setItem(`${keyOf(i + 1)}ts`, String(figure.time))
      localStorage.setItem(keyOf(i + 1), figure.code)
    })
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
