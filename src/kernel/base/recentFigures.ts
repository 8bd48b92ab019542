/** A figure that the user replaced, and when. */
export interface RecentFigure {
  readonly code: string
  readonly time: number
}

const slots = 6
const keyOf = (slot: number) => `kvxFig${slot}`

/** The kept figures once another is put away; the same one takes no second place. */
export const withRecent = (code: string, before: readonly RecentFigure[]): RecentFigure[] =>
  [{ code, time: Date.now() }, ...before.filter(figure => figure.code !== code)].slice(0, slots)

/** Whether the browser has done it: it can be short of room, or keep nothing at all. */
function succeeds(act: () => void): boolean {
  try {
    act()
    return true
  } catch (error) {
    console.error(error)
    return false
  }
}

/** Keeps the code of a figure that the user replaced, the latest in slot 1; the oldest make room. */
export function storeRecentFigure(code: string | null | undefined): void {
  if (!code || code === 'null') return
  const figures = withRecent(code, recentFigures())
  const isFree = succeeds(() => {
    for (let slot = 1; slot <= slots; slot++) localStorage.removeItem(keyOf(slot))
  })
  if (!isFree) return
  let slot = 1
  for (const figure of figures) {
    const isKept = succeeds(() => {
      localStorage.setItem(`${keyOf(slot)}ts`, String(figure.time))
      localStorage.setItem(keyOf(slot), figure.code)
    })
    // One that is too large leaves its place to the next.
    if (isKept) slot++
  }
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
