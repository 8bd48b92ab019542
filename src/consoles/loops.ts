import type { Node } from 'acorn'
import { getText } from '../kernel/base/texts'

/** A page that does not answer for longer makes its users close it, in milliseconds. */
const longest = 5000
let since: number | null = null

/** Loops call this again and again: one that keeps the page busy for long is stopped if the user says so. */
export function checkLoop(stop: (reason: string) => void): void {
  const now = performance.now()
  if (since === null) {
    since = now
    // The page has its turn again.
    setTimeout(() => {
      since = null
    })
  } else if (now - since > longest) {
    const goesOn = confirm(getText('apiCodeGoesOn'))
    since = performance.now()
    if (!goesOn) stop('This loop goes on and on')
  }
}

/** The name under which programs find `countTurn`; in a condition or as a statement it is as long. */
export const turnName = 'kvxTurn'
const calls = { condition: `${turnName}(),`, statement: `${turnName}();` }

let turns = 0
export function countTurn(): void {
  if (++turns % 100 === 0)
    checkLoop(reason => {
      throw new Error(reason)
    })
}

type Parsed = Node & { readonly [key: string]: unknown }

/** All parts of a program, in their order. */
function* partsOf(node: Parsed): Generator<Parsed> {
  yield node
  for (const value of Object.values(node))
    for (const part of [value].flat() as (Parsed | null)[])
      if (typeof part?.type === 'string') yield* partsOf(part)
}

interface Call {
  readonly text: string
  readonly line: number
  readonly column: number
}

/** Where each program calls `countTurn`, by its name in stacks. */
const added = new Map<string, readonly Call[]>()

/** Has every loop of a program count its turns. */
export function countingTurns(program: Node, code: string, file: string): string {
  const found: Call[] = []
  for (const { type, test, body } of partsOf(program as Parsed)) {
    if (!/^(Do)?While|^For/.test(type)) continue
    const [condition, block] = [test, body] as [Parsed | null, Parsed]
    const start = (condition ?? block).loc?.start
    if (!start || (!condition && block.type !== 'BlockStatement')) continue
    const { line, column } = start
    found.push(
      condition
        ? { text: calls.condition, line, column }
        : { text: calls.statement, line, column: column + 1 },
    )
  }
  found.sort((a, b) => a.line - b.line || a.column - b.column)
  added.set(file, found)
  const lines = code.split('\n')
  for (const { text, line, column } of [...found].reverse()) {
    const old = lines[line - 1]
    lines[line - 1] = `${old.slice(0, column)}${text}${old.slice(column)}`
  }
  return lines.join('\n')
}

/** The column, from 1, that a place has in the program as it was written. */
export function writtenColumn(file: string, line: number, column: number): number {
  let found = column
  for (const call of added.get(file) ?? [])
    if (call.line === line && found > call.column + 1)
      found = Math.max(found - call.text.length, call.column + 1)
  return found
}
