type Write = (...values: unknown[]) => void
type Told = 'error' | 'warn'

const own: Partial<Record<Told, Write>> = {}
/** The consoles that presently hear what the page's console is told. */
const hearing = new Set<Write>()

/** The page's own console, whoever else hears it. */
export const pageConsole = (name: keyof Console) => (own[name as Told] ?? console[name]) as Write

function listen(): void {
  for (const name of ['error', 'warn'] as const) {
    own[name] = console[name]
    console[name] = (...values: unknown[]) => {
      for (const write of hearing) write(...values)
      own[name]?.(...values)
    }
  }
}

function stop(): void {
  for (const name of ['error', 'warn'] as const) {
    if (own[name]) console[name] = own[name]
    delete own[name]
  }
}

/**
 * Has warnings and errors written until the function that it gives is called; the work of several
 * consoles can overlap.
 */
export function hear(write: Write): () => void {
  const hears: Write = (...values) => write(...values)
  if (hearing.size === 0) listen()
  hearing.add(hears)
  return () => {
    if (hearing.delete(hears) && hearing.size === 0) stop()
  }
}
