import { CElementBase } from '../kernel/model/CElementBase'

/** What JSON would leave out, or can't tell. */
function readable(value: unknown): unknown {
  if (value instanceof CElementBase) return String(value)
  if (value instanceof Map || value instanceof Set) return [...value]
  const isPlain = value !== undefined && (typeof value !== 'number' || Number.isFinite(value))
  return isPlain ? value : String(value)
}

/** A value as consoles show it: an object of the figure by its kind and name, others as their data. */
export function textOf(value: unknown): string {
  if (value instanceof Error) return String(value)
  const shown = readable(value)
  if (typeof shown === 'string') return shown
  try {
    return JSON.stringify(shown, (_, part) => readable(part), 2) ?? String(shown)
  } catch {
    return String(shown)
  }
}
