import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CCalculAncetre } from '../objects/CValDyn'
import { CIntegraleDansFormule, CPrimitive } from '../tree/bound'
import type { CCb } from '../tree/CCb'
import { nombreMaxParentheses, Operators } from '../tree/codes'
import { CFonction } from '../tree/functions1'
import { CFonction2Var, CFonction3Var } from '../tree/functions23'
import type { BuiltIn, Function1 } from '../tree/functionTable'
import { CCbNull, CConstante, CConstantei, CVariableFormelle } from '../tree/leaves'
import { CFonctionMat, CTermMat } from '../tree/matrixNodes'
import { COperation } from '../tree/operators'
import { CMoinsUnaire, CPuissance } from '../tree/power'
import { CResultatValeur } from '../tree/references'
import { bodyScope, boundsScope, indexScope, realDialect, type Scope } from './dialects'
import { nameAt, realNames } from './names'

/** Longer texts are no formulas: they would take the machine too long, and figures cannot store them. */
export const longestFormula = 10_000

/** Everything that walks a tree calls itself for each of its storeys, which the stack must hold. */
export const highestTree = 1000

const operators: Record<string, number> = {
  '+': Operators.Plus,
  '-': Operators.Moin,
  '*': Operators.Mult,
  '/': Operators.Divi,
  '<': Operators.Inf,
  '>': Operators.Sup,
  '<=': Operators.InfOuEgal,
  '>=': Operators.SupOuEgal,
  '=': Operators.Egalite,
  '<>': Operators.Diff,
  '&': Operators.And,
  '|': Operators.Or,
}

/** Operators from the loosest to the tightest; each level groups to the left. */
const levels: readonly RegExp[] = [/\|/y, /&/y, /<=|>=|<>|[<>=]/y, /[+-]/y, /[*/]/y]
const sums = 3

/** What may stand after an operand. */
const afterOperand = '|&<>=+-*/^²,)'

/**
 * Reads one formula, from the left. It reads any text, since formulas are shown while they are being
 * typed: what is no operand becomes a node that holds its text and has no value.
 */
class Reader {
  private at = 0
  private nesting = 0
  private scope: Scope
  private readonly text: string
  private readonly list: CListeObjets
  private readonly lookup: CListeObjets

  constructor(text: string, list: CListeObjets, lookup: CListeObjets, scope: Scope) {
    this.text = text
    this.list = list
    this.lookup = lookup
    this.scope = scope
  }

  whole(): CCb {
    const tree = this.level(0)
    return this.ended() ? tree : new CCbNull(this.list, this.text)
  }

  private blanks(): void {
    while (this.text[this.at] === ' ') this.at++
  }

  private ended(): boolean {
    this.blanks()
    return this.at === this.text.length
  }

  private take(pattern: RegExp): string | null {
    this.blanks()
    pattern.lastIndex = this.at
    const found = pattern.exec(this.text)?.[0] ?? null
    if (found !== null) this.at += found.length
    return found
  }

  private skip(character: string): boolean {
    this.blanks()
    if (this.text[this.at] !== character) return false
    this.at++
    return true
  }

  private level(depth: number): CCb {
    if (depth === levels.length) return this.power()
    const { list } = this
    const sign = depth === sums ? this.take(/[+-]/y) : null
    let left = this.level(depth + 1)
    if (sign === '-') left = new CMoinsUnaire(list, left)
    for (;;) {
      const operator = this.take(levels[depth])
      if (operator === null) return left
      left = new COperation(list, operators[operator], left, this.level(depth + 1))
    }
  }

  private power(): CCb {
    const { list } = this
    let base = this.operand()
    for (;;) {
      const operator = this.take(/[\^²]/y)
      if (operator === null) return base
      base = new CPuissance(list, base, operator === '²' ? new CConstante(list, 2) : this.operand())
    }
  }

  private operand(): CCb {
    this.blanks()
    const start = this.at
    this.nesting++
    const node = this.nesting > nombreMaxParentheses ? null : this.atom()
    this.nesting--
    if (node !== null && (this.ended() || afterOperand.includes(this.text[this.at]))) return node
    this.at = endOfOperand(this.text, start)
    return new CCbNull(this.list, this.text.slice(start, this.at).trim())
  }

  private atom(): CCb | null {
    const number = this.take(/\d+\.?\d*|\.\d+/y)
    if (number !== null) return new CConstante(this.list, Number(number))
    if (!this.skip('(')) return this.name()
    const inner = this.level(0)
    return this.skip(')') || this.ended() ? inner : null
  }

  private name(): CCb | null {
    const { list, scope } = this
    const { dialect, names } = scope
    const name = nameAt(this.text, this.at, this.lookup, names, dialect.names)
    if (name === null) return null
    this.at += name.length
    switch (name.kind) {
      case 'variable':
        return new CVariableFormelle(list, name.index)
      case 'unit':
        return new CConstantei(list)
      case 'builtIn':
        return name.builtIn.arity > 3 ? this.bound(name.builtIn) : this.builtIn(name.builtIn)
      case 'function':
        return this.userCall(name.object)
      case 'value': {
        if (!name.object.estMatrice() || this.text[this.at] !== '(')
          return new dialect.reference(list, name.object)
        const place = this.args(2, indexScope(scope))
        return place && new CTermMat(list, place[0], place[1], name.object)
      }
    }
  }

  private within(scope: Scope): CCb {
    const outer = this.scope
    this.scope = scope
    const tree = this.level(0)
    this.scope = outer
    return tree
  }

  /** The formulas between a pair of parentheses; null unless there are as many as wanted. */
  private args(count: number, scope = this.scope): CCb[] | null {
    const parts: CCb[] = []
    for (let i = 0; i < count; i++) {
      if (!this.skip(i === 0 ? '(' : ',')) return null
      parts.push(this.within(scope))
    }
    return this.skip(')') ? parts : null
  }

  private userCall(f: CCalculAncetre): CCb | null {
    const { list, scope } = this
    const operandes = this.args(f.nombreVariables())
    if (operandes === null) return null
    return operandes.length === 1
      ? new scope.dialect.call(list, f, operandes[0])
      : new scope.dialect.callNVar(list, f, operandes)
  }

  private builtIn(called: BuiltIn): CCb | null {
    const { list } = this
    const operandes = this.args(called.arity)
    if (operandes === null) return null
    const [a, b, c] = operandes
    const { arity, name, complex } = called
    if (arity === 1) return new CFonction(list, name, a, complex)
    return arity === 2
      ? new CFonction2Var(list, name, a, b, complex)
      : new CFonction3Var(list, a, b, c, complex)
  }

  /** Integrals, sums and products. */
  private bound({ name, arity }: BuiltIn): CCb | null {
    const { list, scope } = this
    const variable = boundVariable(this.text, this.at)
    if (!this.skip('(')) return null
    const body = this.within(bodyScope(scope, arity, variable))
    if (!this.skip(',')) return null
    this.at = endOfArgument(this.text, this.at)
    const range: CCb[] = []
    for (let i = 2; i < arity; i++) {
      if (!this.skip(',')) return null
      range.push(this.within(boundsScope(scope, arity)))
    }
    if (!this.skip(')')) return null
    const [a, b, step] = range
    if (arity === 4) {
      const type = name === 'primitive' ? CPrimitive : CIntegraleDansFormule
      return new type(list, body, a, b, variable)
    }
    const type = name === 'produit' ? scope.dialect.product : scope.dialect.sum
    return new type(list, body, a, b, step, variable)
  }
}

/** Where one of the characters stands outside the parentheses opened after a place, or one closes. */
function endBefore(text: string, from: number, characters: string): number {
  let depth = 0
  for (let at = from; at < text.length; at++) {
    const c = text[at]
    if (depth === 0 && (c === ')' || characters.includes(c))) return at
    if (c === '(') depth++
    else if (c === ')') depth--
  }
  return text.length
}

const endOfOperand = (text: string, from: number) => endBefore(text, from, afterOperand)

/** Position of the comma or parenthesis that ends the argument beginning at a place. */
export const endOfArgument = (text: string, from: number) => endBefore(text, from, ',')

/** Name of the variable of an integral or a sum, given the place of its parenthesis. */
function boundVariable(text: string, open: number): string {
  const first = endOfArgument(text, open + 1)
  return text.slice(first + 1, endOfArgument(text, first + 1)).trim()
}

/** `deter(A)` and its like as a whole real formula, where a matrix is otherwise not allowed. */
export function wholeMatrixFunction(
  text: string,
  list: CListeObjets,
  { dialect, names }: Scope,
  lookup = list,
): CFonctionMat | null {
  const found = dialect === realDialect && /^(deter|nbrow|nbcol)\(([^()*/+\s-]+)\)$/.exec(text)
  if (!found) return null
  const name = nameAt(found[2], 0, lookup, names, realNames)
  if (name?.kind !== 'value' || name.length < found[2].length || !name.object.estMatrice())
    return null
  return new CFonctionMat(list, found[1] as Function1, new CResultatValeur(list, name.object))
}

function isTooHigh(tree: CCb): boolean {
  let storey: readonly CCb[] = [tree]
  for (let height = 0; storey.length > 0; height++) {
    if (height > highestTree) return true
    storey = storey.flatMap(node => node.operandes())
  }
  return false
}

/** The tree of a formula, whatever the text; one too large to work with has no value at all. */
export function parse(text: string, list: CListeObjets, scope: Scope, lookup = list): CCb {
  if (text.length > longestFormula) return new CCbNull(list, text)
  const whole = wholeMatrixFunction(text, list, scope, lookup)
  if (whole !== null) return whole
  const tree = new Reader(text, list, lookup, scope).whole()
  return text.length > highestTree && isTooHigh(tree) ? new CCbNull(list, text) : tree
}
