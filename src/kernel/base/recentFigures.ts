/** A figure that the user replaced, and when. */
export interface RecentFigure {
  readonly code: string
  readonly time: number
}

const slots = 6
const keyOf = (slot: number) => `kvxFig${slot}`

/** The kept figures once another is put away. */
export const withRecent = (code: string, before: readonly RecentFigure[]): RecentFigure[] =>
  [{ code, time: Date.now() }, ...before].slice(0, slots)

/** Fills the slots as far as there is room. */
export function keepRecentFigures(figures: readonly RecentFigure[]): void {
  try {
    for (let slot = 1; slot <= slots; slot++) localStorage.removeItem(keyOf(slot))
    figures.forEach((figure, i) => {
      localStorage.setItem(`${keyOf(i + 1)}ts`, String(figure.time))
      localStorage.setItem(keyOf(i + 1), figure.code)
    })
  } catch (error) {
    console.error(error)
  }
}

/** Keeps the code of a figure that the user replaced, the latest in slot 1; the oldest make room. */
export function storeRecentFigure(code: string | null | undefined): void {
  if (!code || code === 'null') return
  const before = recentFigures()
  keepRecentFigures(withRecent(code, before))
  // One that is larger than all the room does not cost the others theirs.
  if (recentFigures().length === 0) keepRecentFigures(before)
}

/** The kept figures, the latest first, with the time at which they were put away. */
export function recentFigures(): readonly RecentFigure[] {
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
