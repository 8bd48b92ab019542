import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { nombreMaxParentheses } from '../tree/codes'
import type { BuiltIn } from '../tree/functionTable'
import { CCbNull } from '../tree/leaves'
import { bodyScope, boundsScope, indexScope, type Scope } from './dialects'
import { type Name, nameAt, validationNomCalculSansMessage } from './names'
import { endOfArgument, highestTree, longestFormula, parse, wholeMatrixFunction } from './parser'

type Token =
  | 'number'
  | 'sum'
  | 'product'
  | 'power'
  | 'function'
  | 'value'
  | 'open'
  | 'close'
  | 'comparison'
  | 'square'
  | 'comma'

const afterOperand: readonly Token[] = [
  'sum',
  'product',
  'power',
  'square',
  'close',
  'comparison',
  'comma',
]
const operand: readonly Token[] = ['number', 'value', 'function', 'open']

/** What may follow a token; a sign only opens a formula, an argument or a side of a comparison. */
const follows: Record<Token, readonly Token[]> = {
  number: afterOperand,
  value: afterOperand,
  square: afterOperand,
  close: afterOperand,
  sum: operand,
  product: operand,
  power: operand,
  open: ['sum', ...operand],
  comparison: ['sum', ...operand],
  comma: ['sum', ...operand],
  function: ['open'],
}

const single: Record<string, Token> = {
  '+': 'sum',
  '-': 'sum',
  '*': 'product',
  '/': 'product',
  '^': 'power',
  '²': 'square',
  '&': 'comparison',
  '|': 'comparison',
}

/** What stands in an open parenthesis. */
interface Inside extends Scope {
  /** Where the formula begins that the place belongs to: no error of its text shows before. */
  readonly start: number
  /** Commas still to come: none but in the parentheses of calls. */
  commas: number
  /** After the first argument of an integral or a sum: what follows its variable, and where. */
  readonly bounds?: { readonly at: number; readonly inside: Inside }
}

/** Position just after the parenthesis that closes too much; the length when one stays open. */
function unbalanced(text: string): number | null {
  let depth = 0
  for (let at = 0; at < text.length; at++) {
    if (text[at] === '(') depth++
    else if (text[at] === ')' && --depth < 0) return at + 1
  }
  return depth === 0 ? null : text.length
}

/** Where a wrong number of arguments shows, null when it is right; `open` is the parenthesis. */
function wrongArguments(text: string, open: number, expected: number): number | null {
  let at = open
  for (let count = 1; ; count++) {
    at = endOfArgument(text, at + 1)
    if (text[at] !== ',') {
      if (count === expected) return null
      return count === 1 && expected > 1 ? text.length - 1 : Math.min(at + 1, text.length)
    }
    if (count === expected) return expected === 1 ? Math.max(text.length - 2, 0) : at
  }
}

/**
 * Position of the first error of a formula, null when it has none. `last` is the last object that
 * it may refer to: a formula uses what stands before its own object.
 */
export function firstError(
  text: string,
  list: CListeObjets,
  last: number,
  scope: Scope,
): number | null {
  if (text === '') return 0
  if (text.length > longestFormula) return longestFormula
  const balance = unbalanced(text)
  if (balance !== null) return balance
  const matrix = wholeMatrixFunction(text, list, scope)?.objetsUtilises()[0]
  if (matrix !== undefined && list.indexOf(matrix) <= last) return null
  const error = new Scan(text, list, last, scope).run()
  // No tree is higher than its text is long; else only the tree tells whether it is too high.
  if (error !== null || text.length <= highestTree) return error
  return parse(text, list, scope) instanceof CCbNull ? text.length : null
}

/** The place after a token, or that of an error. */
type Step = number | { readonly error: number }

class Scan {
  private previous: Token = 'open'
  /** The parentheses open now, the whole formula first. */
  private readonly open: Inside[]
  /** What the parenthesis of the call just named will hold. */
  private called: Inside | null = null
  private readonly text: string
  private readonly list: CListeObjets
  private readonly last: number

  constructor(text: string, list: CListeObjets, last: number, scope: Scope) {
    this.text = text
    this.list = list
    this.last = last
    this.open = [{ ...scope, start: 0, commas: 0 }]
  }

  private get inside(): Inside {
    return this.open[this.open.length - 1]
  }

  run(): number | null {
    const { text } = this
    for (let at = 0; at < text.length; ) {
      const next = text[at] === ' ' ? at + 1 : this.step(at)
      if (typeof next !== 'number') return next.error
      at = next
    }
    return follows[this.previous].includes('close') ? null : text.length
  }

  private accept(token: Token, next: number): Step {
    if (!follows[this.previous].includes(token)) return { error: next - 1 }
    this.previous = token
    return next
  }

  private step(at: number): Step {
    const { text, open, inside } = this
    const token = /[0-9.]+|<=|>=|<>|[<>=]/y
    token.lastIndex = at
    const found = token.exec(text)?.[0]
    if (found !== undefined) {
      if (/[<>=]/.test(found)) return this.accept('comparison', at + found.length)
      const second = found.indexOf('.', found.indexOf('.') + 1)
      if (second > 0) return { error: at + second - 1 }
      return found === '.' || Number(found) === Number.POSITIVE_INFINITY
        ? { error: at }
        : this.accept('number', at + found.length)
    }
    const name = nameAt(text, at, this.list, inside.names, inside.dialect.names)
    if (name !== null) return this.name(name, at)
    switch (text[at]) {
      case '(': {
        if (open.length >= nombreMaxParentheses) return { error: at }
        open.push(this.called ?? { ...inside, commas: 0, bounds: undefined })
        this.called = null
        return this.accept('open', at + 1)
      }
      case ')':
        open.pop()
        return this.accept('close', at + 1)
      case ',':
        return this.comma(at)
      default: {
        const sign = single[text[at]]
        return sign === undefined
          ? { error: Math.max(at - 1, inside.start) }
          : this.accept(sign, at + 1)
      }
    }
  }

  private comma(at: number): Step {
    const { open, inside } = this
    if (inside.commas === 0) return { error: at }
    inside.commas--
    const next = this.accept('comma', at + 1)
    if (inside.bounds === undefined || typeof next !== 'number') return next
    open[open.length - 1] = inside.bounds.inside
    return inside.bounds.at
  }

  private name(name: Name, at: number): Step {
    const { text, inside } = this
    const after = at + name.length
    if (name.kind === 'variable' || name.kind === 'unit') return this.accept('value', after)
    if (name.kind === 'builtIn') {
      if (!follows[this.previous].includes('function')) return { error: at }
      const { arity } = name.builtIn
      const wrong = wrongArguments(text, after, arity)
      if (wrong !== null) return { error: wrong }
      return arity > 3 ? this.bound(after, name.builtIn) : this.call(after, arity, inside)
    }
    const { object } = name
    if (this.list.indexOf(object) > this.last) return { error: at }
    if (name.kind === 'function') {
      const arity = name.object.nombreVariables()
      const wrong = wrongArguments(text, after, arity)
      if (wrong !== null) return { error: arity === 1 ? text.indexOf(',', after) : wrong }
      return this.call(after, arity, inside)
    }
    if (!object.estMatrice()) return this.accept('value', after)
    if (text[after] !== '(')
      return inside.dialect.matrices ? this.accept('value', after) : { error: after }
    const wrong = wrongArguments(text, after, 2)
    return wrong === null ? this.call(after, 2, indexScope(inside)) : { error: wrong }
  }

  private call(after: number, arity: number, { dialect, names }: Scope): Step {
    this.called = { dialect, names, start: this.inside.start, commas: arity - 1 }
    return this.accept('function', after)
  }

  /** Integrals, sums and products: the variable is named after the argument that uses it. */
  private bound(after: number, { arity }: BuiltIn): Step {
    const { text, inside } = this
    const first = endOfArgument(text, after + 1)
    const second = endOfArgument(text, first + 1)
    const variable = text.slice(first + 1, second).trim()
    if (
      !validationNomCalculSansMessage(this.list, variable, !inside.dialect.names.complex, this.last)
    )
      return { error: second }
    const { dialect, names } = boundsScope(inside, arity)
    const { start } = inside
    this.called = {
      ...bodyScope(inside, arity, variable),
      start: after + 1,
      commas: 1,
      bounds: { at: second + 1, inside: { dialect, names, start, commas: arity - 3 } },
    }
    return this.accept('function', after)
  }
}
