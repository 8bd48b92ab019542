import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { nombreMaxParentheses } from '../tree/codes'
import { nameAt, validationNomCalculSansMessage } from './names'
import { type Dialect, endOfArgument, realDialect, wholeMatrixFunction } from './parser'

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

/** A formula longer or made of more parts than this would take the machine too long or too deep. */
const longestFormula = 10_000
const mostTokens = 2000

/** Position just after the parenthesis that closes too much; the length when one stays open. */
function balance(text: string): number | null {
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
  names: readonly string[] | null,
  dialect: Dialect,
): number | null {
  if (text === '' || text === '.') return 0
  if (text.length > longestFormula) return longestFormula
  const unbalanced = balance(text)
  if (unbalanced !== null) return unbalanced
  if (dialect === realDialect && wholeMatrixFunction(text, list) !== null) return null
  return new Scan(text, list, last, names, dialect).run()
}

class Scan {
  private previous: Token = 'open'
  private tokens = 0
  /** Commas still to come in each open parenthesis: none but in those of calls. */
  private readonly commas: number[] = []
  private pendingCommas = 0
  private readonly text: string
  private readonly list: CListeObjets
  private readonly last: number
  private readonly names: readonly string[] | null
  private readonly dialect: Dialect

  constructor(
    text: string,
    list: CListeObjets,
    last: number,
    names: readonly string[] | null,
    dialect: Dialect,
  ) {
    this.text = text
    this.list = list
    this.last = last
    this.names = names
    this.dialect = dialect
  }

  run(): number | null {
    const { text } = this
    for (let at = 0; at < text.length; ) {
      if (text[at] === ' ') {
        at++
        continue
      }
      const next = this.step(at)
      if (typeof next !== 'number') return Math.min(next.error, text.length)
      if (++this.tokens > mostTokens) return at
      at = next
    }
    return follows[this.previous].includes('close') ? null : text.length
  }

  /** Takes the token at a place; gives the place after it, or that of an error. */
  private step(at: number): number | { error: number } {
    const { text } = this
    const number = /^[0-9.]+/.exec(text.slice(at, at + 400))?.[0]
    if (number !== undefined) {
      const second = number.indexOf('.', number.indexOf('.') + 1)
      if (number.includes('.') && second !== -1) return { error: at + second - 1 }
      return this.accept('number', at + number.length)
    }
    const name = nameAt(text, at, this.list, this.names, this.dialect.names)
    if (name !== null) return this.name(name, at)
    const c = text[at]
    if (c === '(') {
      if (this.commas.length >= nombreMaxParentheses - 1) return { error: at }
      this.commas.push(this.pendingCommas)
      this.pendingCommas = 0
      return this.accept('open', at + 1)
    }
    if (c === ')') {
      this.commas.pop()
      return this.accept('close', at + 1)
    }
    if (c === ',') {
      const open = this.commas.length - 1
      if (open < 0 || this.commas[open] === 0) return { error: at }
      this.commas[open]--
      return this.accept('comma', at + 1)
    }
    const comparison = /^(<=|>=|<>|[<>=])/.exec(text.slice(at, at + 2))?.[0]
    if (comparison !== undefined) return this.accept('comparison', at + comparison.length)
    const token = single[c]
    return token === undefined ? { error: Math.max(at - 1, 0) } : this.accept(token, at + 1)
  }

  private accept(token: Token, next: number): number | { error: number } {
    if (!follows[this.previous].includes(token)) return { error: next - 1 }
    this.previous = token
    return next
  }

  private name(name: NonNullable<ReturnType<typeof nameAt>>, at: number) {
    const { text } = this
    const after = at + name.length
    if (name.kind === 'variable' || name.kind === 'unit') return this.accept('value', after)
    if (name.kind === 'builtIn') {
      if (!follows[this.previous].includes('function')) return { error: at }
      const { arity, code } = name.builtIn
      const wrong = wrongArguments(text, after, arity)
      if (wrong !== null) return { error: wrong }
      return arity > 3 ? this.bound(after, arity, code) : this.call(after, arity)
    }
    const { object } = name
    if (this.list.indexOf(object) > this.last) return { error: at }
    if (name.kind === 'value' && !object.estMatrice()) return this.accept('value', after)
    if (text[after] !== '(')
      return this.dialect.matrices && object.estMatrice()
        ? this.accept('value', after)
        : { error: after }
    const arity = name.kind === 'function' ? name.object.nombreVariables() : 2
    const wrong = wrongArguments(text, after, arity)
    if (wrong !== null) return { error: arity === 1 ? text.indexOf(',', after) : wrong }
    return this.call(after, arity)
  }

  private call(after: number, arity: number) {
    this.pendingCommas = arity - 1
    return this.accept('function', after)
  }

  /**
   * An integral or a sum: its first argument is a formula of its own, with the variable named
   * second. The scan goes on with the bounds.
   */
  private bound(open: number, arity: number, _code: number) {
    const { text, dialect } = this
    const comma = endOfArgument(text, open + 1)
    const second = endOfArgument(text, comma + 1)
    const variable = text.slice(comma + 1, second).trim()
    const { complex } = dialect.names
    if (!validationNomCalculSansMessage(this.list, variable, !complex, this.last))
      return { error: second }
    // In complex formulas the integrand is a real one in its variable alone, and so are its bounds.
    const aloneReal = arity === 4 && complex
    const names = aloneReal ? [variable] : [...(this.names ?? []), variable]
    const body = text.slice(open + 1, comma)
    const inner = aloneReal ? realDialect : dialect
    const error = this.inner(body, names, inner)
    if (error !== null) return { error: open + 1 + error }
    if (aloneReal) {
      for (let at = second; text[at] === ','; ) {
        const end = endOfArgument(text, at + 1)
        const wrong = this.inner(text.slice(at + 1, end), null, dialect)
        if (wrong !== null) return { error: at + 1 + wrong }
        at = end
      }
    }
    if (this.commas.length >= nombreMaxParentheses - 1) return { error: open }
    this.commas.push(arity - 3)
    this.previous = 'comma'
    return second + 1
  }

  private inner(text: string, names: readonly string[] | null, dialect: Dialect): number | null {
    if (text.trim() === '') return 0
    const scan = new Scan(text, this.list, this.last, names, dialect)
    scan.commas.push(...this.commas.map(() => 0), 0)
    const error = scan.run()
    this.tokens += scan.tokens
    return error
  }
}
