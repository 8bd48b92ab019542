import { type Node, type Options, parse, tokenizer } from 'acorn'
import { asCall } from './reference'

export const language: Options = { ecmaVersion: 'latest', allowReturnOutsideFunction: true }

export interface SyntaxFault extends SyntaxError {
  loc?: { readonly line: number; readonly column: number }
  readonly pos?: number
}

/** How many letters have to be changed, added or left out to make one word of another. */
function distance(a: string, b: string): number {
  let row = Array.from({ length: b.length + 1 }, (_, i) => i)
  for (const [i, letter] of [...a].entries()) {
    const next = [i + 1]
    for (let j = 0; j < b.length; j++)
      next.push(Math.min(next[j] + 1, row[j + 1] + 1, row[j] + (letter === b[j] ? 0 : 1)))
    row = next
  }
  return row[b.length]
}

/** What was probably meant by a name; "" if none is near. */
function suggestion(wrong: string, names: Iterable<string>): string {
  const far = (name: string) => distance(wrong.toLowerCase(), name.toLowerCase())
  const [best] = [...names].map(name => ({ name, far: far(name) })).sort((a, b) => a.far - b.far)
  const most = wrong.length < 4 ? 0 : Math.max(1, wrong.length / 4)
  return best && best.far <= most && best.name !== wrong ? `. Did you mean: '${best.name}'?` : ''
}

const closedBy: Readonly<Record<string, string>> = { '(': ')', '[': ']', '{': '}', '${': '}' }

/** The bracket that nothing closes: what the parser stumbles over comes long after it. */
function openBracket(code: string) {
  const open = []
  try {
    for (const { type, loc } of tokenizer(code, { ...language, locations: true })) {
      const { label } = type
      if (label in closedBy) open.push({ label, loc })
      else if (/^[)\]}]$/.test(label)) {
        const last = open.pop()
        if (last === undefined || closedBy[last.label] !== label) return last
      }
    }
  } catch {
    // What comes behind it is wrong, too.
    return undefined
  }
  return open.pop()
}

const keywords = new Set(
  'async await break case catch class const continue else for function if let new return switch throw try var while'.split(
    ' ',
  ),
)

/** Tells of a syntax error in words that lead to it. */
export function explained(fault: SyntaxFault, code: string): SyntaxFault {
  // The line that it names counts ours, too.
  fault.message = fault.message.replace(/ \(\d+:\d+\)$/, '')
  const { pos = 0 } = fault
  if (!/^(Unexpected token|The keyword)/.test(fault.message)) return fault
  const bracket = openBracket(code)
  if (bracket) {
    fault.message = `'${bracket.label}' was never closed`
    fault.loc = bracket.loc?.start
    return fault
  }
  const before = code.slice(code.lastIndexOf('\n', pos - 1) + 1, pos).replace(/(["'`]).*?\1/g, '')
  if (/\bawait\s+$/.test(before)) fault.message = 'await needs a function that begins with async'
  else {
    const [found] = /^([\w$]+|\S?)/.exec(code.slice(pos)) ?? []
    if (fault.message === 'Unexpected token')
      fault.message = found ? `Unexpected '${found}'` : 'Unexpected end of the program'
    const capital = before.match(/[A-Z]\w+/g)?.find(word => keywords.has(word.toLowerCase()))
    if (capital) fault.message += `. Did you mean: '${capital.toLowerCase()}'?`
  }
  return fault
}

interface Names {
  readonly given: Set<string>
  readonly read: { readonly name: string; readonly line: number }[]
  /** The lines of the statement that is asked about. */
  readonly first: number
  last: number
}

/** Collects the names that a program gives a value somewhere, and those that it reads. */
function collect(node: Node & { [key: string]: unknown }, names: Names, isGiven = false): Names {
  const { type, loc, computed } = node
  if (type === 'Identifier') {
    const name = node.name as string
    if (isGiven) names.given.add(name)
    else names.read.push({ name, line: loc?.start.line ?? 0 })
  }
  if (type === 'MemberExpression' && !computed) {
    const [{ name: object }, { name }] = [node.object, node.property] as { name?: string }[]
    // Of these the language has its own spelling.
    if (object === 'Math')
      names.read.push({ name: `${object}.${name}`, line: loc?.start.line ?? 0 })
  }
  if (/^(Expression|Return|Variable)/.test(type) && loc) {
    const { start, end } = loc
    if (start.line <= names.first && names.first <= end.line) names.last = end.line
  }
  for (const [key, value] of Object.entries(node)) {
    if (key === 'label' || (/^(key|meta|property)$/.test(key) && !computed)) continue
    const gives = /^(id|params?)$/.test(key) || (key === 'left' && /^(Assi|For)/.test(type))
    for (const part of [value].flat() as (typeof node | null)[])
      if (typeof part?.type === 'string')
        collect(part, names, gives || (isGiven && type !== 'MemberExpression'))
  }
  return names
}

function namesIn(code: string, line: number): Names {
  const names: Names = { given: new Set(), read: [], first: line, last: line }
  try {
    const program = parse(code, { ...language, allowAwaitOutsideFunction: true, locations: true })
    return collect(program as never, names)
  } catch {
    return names
  }
}

const ofMath = Object.getOwnPropertyNames(Math).map(name => `Math.${name}`)
const methods = [Array.prototype, String.prototype, console].flatMap(Object.getOwnPropertyNames)

/**
 * What an error does not say of the line in which it arose: names that nobody has given a value read as
 * nothing, and so it often tells of what came of that.
 */
export function hint(
  { message }: Error,
  code: string,
  at: number,
  known: readonly string[],
): string {
  const [, object, wrong] = /(?:([\w$.[\]]+)\.)?([\w$]+) is not a function/.exec(message) ?? []
  const { given, read, last } = namesIn(code, at)
  const names = [...known, ...given, ...ofMath]
  const missing = read.filter(
    ({ name, line }) => at <= line && line <= last && !names.includes(name),
  )
  const isCalled = (name: string) => name === wrong || name === `${object}.${wrong}`
  const told = [...new Set(missing.map(({ name }) => name))].map(
    name => `${isCalled(name) ? '' : `. ${name} is not defined`}${suggestion(name, names)}`,
  )
  return (
    told.join('').replaceAll('?.', '?') ||
    (object ? asCall(object, wrong) : '') ||
    (wrong ? suggestion(wrong, methods) : '')
  )
}
