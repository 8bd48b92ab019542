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

/** Asks the user for a text; nobody has to answer as fast as a loop. */
export function ask(question: string): string {
  const asked = performance.now()
  const answer = prompt(question) ?? ''
  if (since !== null) since += performance.now() - asked
  return answer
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

/** All parts of a program. */
function partsOf(program: Parsed): readonly Parsed[] {
  const parts = [program]
  for (const part of parts)
    for (const value of Object.values(part))
      for (const inner of [value].flat() as (Parsed | null)[])
        if (typeof inner?.type === 'string') parts.push(inner)
  return parts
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
  const found: (Call & { readonly start: number })[] = []
  for (const { type, test, body } of partsOf(program as Parsed)) {
    if (!/^(Do)?While|^For/.test(type)) continue
    const block = body as Parsed
    const isBlock = block.type === 'BlockStatement'
    // Without a condition and without braces, what it repeats can begin with the call.
    const first = block.type === 'ExpressionStatement' ? block : block.test
    const place = (test ?? (isBlock ? block : first)) as Parsed | null
    if (!place?.loc) continue
    const { line, column } = place.loc.start
    const behind = place === block && isBlock ? 1 : 0
    const text = behind ? calls.statement : calls.condition
    found.push({ text, start: place.start + behind, line, column: column + behind })
  }
  found.sort((a, b) => a.start - b.start)
  added.set(file, found)
  let end = 0
  const parts = found.map(({ text, start }) => {
    const before = code.slice(end, start)
    end = start
    return before + text
  })
  return parts.join('') + code.slice(end)
}

/** The column, from 1, that a place has in the program as it was written. */
export function writtenColumn(file: string, line: number, column: number): number {
  let found = column
  for (const call of added.get(file) ?? [])
    if (call.line === line && found > call.column + 1)
      found = Math.max(found - call.text.length, call.column + 1)
  return found
}
