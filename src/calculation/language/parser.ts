import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CCalculAncetre } from '../objects/CValDyn'
import {
  CIntegraleDansFormule,
  CPrimitive,
  CProduitDansFormule,
  CProduitMatDansForm,
  CSommeDansFormule,
  CSommeMatDansForm,
} from '../tree/bound'
import type { CCb } from '../tree/CCb'
import {
  CAppelFonction,
  CAppelFonctionComplexe,
  CAppelFonctionComplexeNVar,
  CAppelFonctionNVar,
} from '../tree/calls'
import { Operators } from '../tree/codes'
import { CFonction } from '../tree/functions1'
import { CFonction2Var, CFonction3Var } from '../tree/functions23'
import { type BuiltIn, Functions1Var, firstComplexCode } from '../tree/functionTable'
import { CCbNull, CConstante, CConstantei, CVariableFormelle } from '../tree/leaves'
import { CFonctionMat, CTermMat } from '../tree/matrixNodes'
import { COperation } from '../tree/operators'
import { CMoinsUnaire, CPuissance } from '../tree/power'
import { CResultatValeur, CResultatValeurComplexe } from '../tree/references'
import { complexNames, type NameRules, nameAt, realNames } from './names'

/** What differs between the kinds of formulas. */
export interface Dialect {
  readonly names: NameRules
  readonly reference: typeof CResultatValeur
  readonly call: typeof CAppelFonction
  readonly callNVar: typeof CAppelFonctionNVar
  readonly sum: typeof CSommeDansFormule
  readonly product: typeof CProduitDansFormule
  /** A matrix may stand for itself, not only for one of its terms. */
  readonly matrices: boolean
}

export const realDialect: Dialect = {
  names: realNames,
  reference: CResultatValeur,
  call: CAppelFonction,
  callNVar: CAppelFonctionNVar,
  sum: CSommeDansFormule,
  product: CProduitDansFormule,
  matrices: false,
}

export const complexDialect: Dialect = {
  ...realDialect,
  names: complexNames,
  reference: CResultatValeurComplexe,
  call: CAppelFonctionComplexe,
  callNVar: CAppelFonctionComplexeNVar,
}

export const matrixDialect: Dialect = {
  ...realDialect,
  sum: CSommeMatDansForm,
  product: CProduitMatDansForm,
  matrices: true,
}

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

/** Stops reading a text that is no formula; the checker refuses such texts before. */
class Unreadable extends Error {}

/** Reads one formula, from the left, for the lists in which its names and its nodes live. */
class Reader {
  private at = 0
  private nesting = 0
  private dialect: Dialect
  private names: readonly string[] | null
  private readonly text: string
  private readonly list: CListeObjets
  private readonly lookup: CListeObjets

  constructor(
    text: string,
    list: CListeObjets,
    lookup: CListeObjets,
    names: readonly string[] | null,
    dialect: Dialect,
  ) {
    this.text = text
    this.list = list
    this.lookup = lookup
    this.names = names
    this.dialect = dialect
  }

  whole(): CCb {
    const tree = this.level(0)
    this.blanks()
    if (this.at < this.text.length) throw new Unreadable()
    return tree
  }

  private blanks(): void {
    while (this.text[this.at] === ' ') this.at++
  }

  private take(pattern: RegExp): string | null {
    this.blanks()
    pattern.lastIndex = this.at
    const found = pattern.exec(this.text)?.[0] ?? null
    if (found !== null) this.at += found.length
    return found
  }

  private expect(character: string): void {
    this.blanks()
    if (this.text[this.at++] !== character) throw new Unreadable()
  }

  private level(depth: number): CCb {
    if (depth === levels.length) return this.power()
    const { list } = this
    let left: CCb
    const sign = depth === sums ? this.take(/[+-]/y) : null
    if (sign === null) left = this.level(depth + 1)
    else {
      const first = this.level(depth + 1)
      left = sign === '-' ? new CMoinsUnaire(list, first) : first
    }
    for (;;) {
      const operator = this.take(levels[depth])
      if (operator === null) return left
      left = new COperation(list, operators[operator], left, this.level(depth + 1))
    }
  }

  private power(): CCb {
    const { list } = this
    let base = this.atom()
    for (;;) {
      const operator = this.take(/[\^²]/y)
      if (operator === null) return base
      base = new CPuissance(list, base, operator === '²' ? new CConstante(list, 2) : this.atom())
    }
  }

  private atom(): CCb {
    const number = this.take(/\d+\.?\d*|\.\d+/y)
    if (number !== null) return new CConstante(this.list, Number(number))
    if (this.text[this.at] === '(') return this.args(1)[0]
    return this.name()
  }

  /** The formulas between a pair of parentheses, separated by commas. */
  private args(count: number): CCb[] {
    if (++this.nesting > 100) throw new Unreadable()
    this.expect('(')
    const parts: CCb[] = []
    for (let i = 0; i < count; i++) {
      if (i > 0) this.expect(',')
      parts.push(this.level(0))
    }
    this.expect(')')
    this.nesting--
    return parts
  }

  private name(): CCb {
    const { list, dialect } = this
    const name = nameAt(this.text, this.at, this.lookup, this.names, dialect.names)
    if (name === null) throw new Unreadable()
    this.at += name.length
    switch (name.kind) {
      case 'variable':
        return new CVariableFormelle(list, name.index)
      case 'unit':
        return new CConstantei(list)
      case 'builtIn':
        return this.builtIn(name.builtIn)
      case 'function':
        return this.userCall(name.object)
      case 'value':
        if (name.object.estMatrice() && this.text[this.at] === '(') {
          const [row, column] = this.within(indexDialect(dialect), () => this.args(2))
          return new CTermMat(list, row, column, name.object)
        }
        return new dialect.reference(list, name.object)
    }
  }

  private userCall(f: CCalculAncetre): CCb {
    const { list, dialect } = this
    const operandes = this.args(f.nombreVariables())
    return operandes.length === 1
      ? new dialect.call(list, f, operandes[0])
      : new dialect.callNVar(list, f, operandes)
  }

  private builtIn({ code, arity }: BuiltIn): CCb {
    const { list } = this
    if (arity > 3) return this.bound(code, arity)
    const [a, b, c] = this.args(arity)
    if (arity === 1) return new CFonction(list, code, a)
    return arity === 2
      ? new CFonction2Var(list, code, a, b)
      : new CFonction3Var(list, code, a, b, c)
  }

  /** Reads with other rules or names, then goes on as before. */
  private within<T>(dialect: Dialect, read: () => T, names = this.names): T {
    const { dialect: outerDialect, names: outerNames } = this
    this.dialect = dialect
    this.names = names
    const result = read()
    this.dialect = outerDialect
    this.names = outerNames
    return result
  }

  /** Integrals, sums and products: the first argument may use the variable named second. */
  private bound(code: number, arity: number): CCb {
    const { list, dialect, names } = this
    const integral = arity === 4
    const second = code % firstComplexCode === 1
    // The integrand of a complex formula is a real one in its own variable alone.
    const aloneReal = integral && dialect.names.complex
    const variable = boundVariable(this.text, this.at)
    const inner = aloneReal ? [variable] : [...(names ?? []), variable]
    this.expect('(')
    const body = this.within(aloneReal ? realDialect : dialect, () => this.level(0), inner)
    this.expect(',')
    this.at = this.text.indexOf(',', this.at)
    if (this.at === -1) throw new Unreadable()
    const range: CCb[] = []
    for (let i = 2; i < arity; i++) {
      this.expect(',')
      range.push(this.within(dialect, () => this.level(0), aloneReal ? null : names))
    }
    this.expect(')')
    const [a, b, step] = range
    if (integral) {
      const type = second ? CPrimitive : CIntegraleDansFormule
      return new type(list, body, a, b, variable)
    }
    const type = second ? dialect.product : dialect.sum
    return new type(list, body, a, b, step, variable)
  }
}

/** The rows and columns of a matrix are real numbers even in complex formulas. */
function indexDialect(dialect: Dialect): Dialect {
  return dialect.names.complex ? realDialect : dialect
}

/** Position of the comma that ends the argument beginning after an opening parenthesis. */
export function endOfArgument(text: string, from: number): number {
  let depth = 0
  for (let at = from; at < text.length; at++) {
    if (text[at] === '(') depth++
    else if (text[at] === ')' && depth-- === 0) return at
    else if (text[at] === ',' && depth === 0) return at
  }
  return text.length
}

/** Name of the variable of an integral or a sum, given the place of its parenthesis. */
export function boundVariable(text: string, open: number): string {
  const first = endOfArgument(text, open + 1)
  return text.slice(first + 1, endOfArgument(text, first + 1)).trim()
}

/** `deter(A)` and its like as a whole real formula, where a matrix is otherwise not allowed. */
export function wholeMatrixFunction(text: string, list: CListeObjets): CCb | null {
  const found = /^(deter|nbrow|nbcol)\(([^()*/+\s-]+)\)$/.exec(text)
  if (found === null) return null
  const name = nameAt(found[2], 0, list, null, realNames)
  if (name?.kind !== 'value' || name.length < found[2].length || !name.object.estMatrice())
    return null
  const codes = {
    deter: Functions1Var.Deter,
    nbrow: Functions1Var.Nbrow,
    nbcol: Functions1Var.Nbcol,
  }
  const code = codes[found[1] as keyof typeof codes]
  return new CFonctionMat(list, code, new CResultatValeur(list, name.object))
}

/**
 * The tree of a formula. It never fails: a text that the checker would refuse gives a node without
 * value.
 */
export function parse(
  text: string,
  list: CListeObjets,
  names: readonly string[] | null,
  dialect: Dialect,
  lookup = list,
): CCb {
  if (dialect === realDialect) {
    const whole = wholeMatrixFunction(text, lookup)
    if (whole !== null) return whole
  }
  try {
    return new Reader(text, list, lookup, names, dialect).whole()
  } catch (error) {
    if (error instanceof Unreadable) return new CCbNull(list, text)
    throw error
  }
}
