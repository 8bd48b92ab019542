import { calculNormalise } from '../../calculation/language/normalForm'
import type { CCalcul } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CMatrice } from '../../calculation/objects/matrices'
import type { CCb } from '../../calculation/tree/CCb'
import { ComplexNumber } from '../../calculation/tree/ComplexNumber'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import {
  approxFraction,
  asWhole,
  formatNumber,
  fractionToLatex,
  gcdOf,
  isNearZero13,
  isRoundingOfZero,
  numberToLatex,
  primeFactors,
} from '../../kernel/base/numbers'
import type { CElementBase } from '../../kernel/model/CElementBase'

const {
  NTteValRPourComDyn,
  NTteValPourComDynSaufFoncSaufComp,
  NTteValPourComDynSaufFonc,
  NTteValPourComDyn,
  NCalculComplexe,
} = CalcNatures

/** Gives the object that a code names, or null. */
type Lookup = <T extends CElementBase>(name: string, kinds: NatureMask<T>) => T | null

export interface LatexCode {
  readonly name: string
  /** How many brace groups follow it. */
  readonly groups: number
  /** What its first argument may name. */
  readonly kinds: NatureMask
  /** The LaTeX in its place; null for the error text. */
  replace(groups: readonly string[], find: Lookup): string | null
}

interface MatrixObject extends CValDyn {
  latexMat(decimals: number): string
  latexMatFrac(): string
}

const args = (group: string) => group.split(',').map(part => part.trim())

/** Positive values get a sign too, so that terms can follow one another. */
function signed(text: string): string {
  return text.startsWith('-') ? ` -${text.slice(1)}` : ` +${text}`
}

/**
 * What an option makes of a factor that is not written: "0" leaves out the value 0, "1" the digit
 * of 1 and -1, so that "1x" reads "x".
 */
function omitted(given: number, option: string): string | null {
  const value = asWhole(given)
  const plus = option.startsWith('+')
  if (option.endsWith('0') || option === '') return value === 0 ? ' ' : null
  if (!option.endsWith('1')) return null
  if (value === 1) return plus ? '+' : ' '
  return value === -1 ? '-' : null
}

function val([group]: readonly string[], find: Lookup): string | null {
  const [name, second, option] = args(group)
  const value = find(name, NTteValPourComDynSaufFonc)
  if (value === null || !value.existe) return ''
  const plus = second === '+'
  const decimals =
    second === undefined || plus ? 2 : Math.min(Number.parseInt(second, 10) || 0, 100)
  if (value.estMatrice()) return (value as MatrixObject).latexMat(decimals)
  const text = numberToLatex(value.rendChaineValeurPourCommentaire(decimals))
  if (plus) return signed(text)
  if (option === undefined) return text
  const z = new ComplexNumber()
  value.rendValeurComplexe(z)
  return (
    omitted(z.y === 0 ? z.x : Number.NaN, option) ??
    (option.startsWith('+') && !text.startsWith('-') ? `+${text}` : text)
  )
}

function valFrac([group]: readonly string[], find: Lookup): string | null {
  const [name, option] = args(group)
  const value = find(name, NTteValPourComDynSaufFoncSaufComp)
  if (value === null) return null
  if (!value.existe) return ''
  if (value.estMatrice()) return (value as MatrixObject).latexMatFrac()
  const given = value.rendValeur()
  const x = isRoundingOfZero(given) ? 0 : given
  const shown = (y: number) =>
    Number.isInteger(y) ? numberToLatex(formatNumber(y, 0)) : fractionToLatex(approxFraction(y))
  if (option === undefined) return shown(x)
  // The sign joins the terms of a sum: it stands before the whole fraction.
  const joined = () => ` ${x < 0 ? '-' : '+'}${shown(Math.abs(x))}`
  return omitted(x, option) ?? (option.startsWith('+') ? joined() : shown(x))
}

/** A whole number as a product of primes. */
function decomposition(full: boolean) {
  return ([group]: readonly string[], find: Lookup): string | null => {
    const value = find(group.trim(), NTteValRPourComDyn)
    if (value === null) return null
    if (!value.existe) return ''
    const x = value.rendValeur()
    const n = asWhole(x)
    if (!Number.isInteger(n) || Math.abs(x) > 1e7) return numberToLatex(value.rendChaineValeur(12))
    if (Math.abs(n) < 2) return String(n)
    const [primes, exponents] = primeFactors(Math.abs(n))
    const product = full
      ? primes.flatMap((p, i) => Array<number>(exponents[i]).fill(p)).join('\\times')
      : primes.map((p, i) => `${p}^{${exponents[i]}}`).join('\\times ')
    return n < 0 ? `-${product}` : product
  }
}

function fracRed([group]: readonly string[], find: Lookup): string | null {
  const [first, second, option = ''] = args(group)
  const numerator = find(first, NTteValRPourComDyn)
  if (numerator === null) return null
  if (!numerator.existe || second === undefined) return ' '
  const denominator = find(second, NTteValRPourComDyn)
  if (denominator === null) return null
  if (!denominator.existe) return ' '
  const [a, b] = [numerator, denominator].map(value => asWhole(value.rendValeur()))
  const tooFar = (x: number) => !Number.isInteger(x) || Math.abs(x) > 2 ** 31 - 1
  if (b === 0 || tooFar(a) || tooFar(b)) return null
  if (a === 0 && option.endsWith('0')) return ' '
  const divisor = gcdOf(Math.abs(a), Math.abs(b))
  const [m, d] = [Math.abs(a) / divisor, Math.abs(b) / divisor]
  const plus = option.startsWith('+')
  const sign = a * b < 0 ? ' -' : plus ? ' +' : ''
  if (!isNearZero13(d - 1)) return `${sign} \\dfrac{${m}}{${d}} `
  return m === 1 && option.endsWith('1') ? `${sign} ` : sign + m
}

const isOne = (value: CValDyn): boolean => {
  if (!value.existe) return false
  if (!value.getNatureCalcul().isOfNature(NCalculComplexe))
    return value.estDeNatureCalcul(NTteValRPourComDyn) && value.rendValeur() === 1
  const z = new ComplexNumber()
  value.rendValeurComplexe(z)
  return z.x === 1 && z.y === 0
}

function choice([name, one, other]: readonly string[], find: Lookup): string | null {
  const value = find(name.trim(), NTteValPourComDynSaufFonc)
  return value === null ? null : isOne(value) ? one : other
}

/** What it takes to write a node, against evaluating it. */
const writingWork = 50

const withValues = (node: CCb) => node.calculAvecValeursRemplacees(false)
const simplified = (node: CCb) =>
  calculNormalise(withValues(node), { replace: true, split: false, fractions: false })
const simplifiedFractions = (node: CCb) =>
  calculNormalise(node.calculAvecValeursRemplacees(true), {
    replace: true,
    split: false,
    fractions: true,
  })

/** A formula that is about to be written, which derivatives of derivatives make very long. */
function written(formula: CCb): CCb {
  formula.compteNoeuds(writingWork)
  return formula
}

/** The formula of a value as LaTeX, rewritten; of a matrix, that of each term. */
function formula(rewrite: (node: CCb) => CCb) {
  return ([group]: readonly string[], find: Lookup): string | null => {
    const value = find(group.trim(), NTteValPourComDyn)
    if (value instanceof CMatrice) {
      const rows = value.tabVal.map(row =>
        row.map(term => written(rewrite(term.calcul)).chaineLatexSansPar()).join(' & '),
      )
      return `\\begin{matrix}${rows.join('\\\\')}\\end{matrix}`
    }
    const { calcul, names } = formulaOf(value)
    return calcul === null ? null : written(rewrite(calcul)).chaineLatexSansPar(names)
  }
}

/** The formula of a value as it is typed. */
function typedFormula(
  rewrite: (node: CCb) => CCb,
  show: (text: string) => string,
): LatexCode['replace'] {
  return ([group], find) => {
    const { calcul, names } = formulaOf(find(group.trim(), NTteValPourComDyn))
    return calcul === null ? null : show(written(rewrite(calcul)).chaineCalculSansPar(names))
  }
}

function formulaOf(value: CValDyn | null) {
  const { calcul = null } = (value ?? {}) as Partial<CCalcul>
  return { calcul, names: calcul === null ? null : (value as CCalcul).variableFormelle() }
}

const same = (node: CCb) => node

/**
 * The codes that LaTeX texts show values with, in the order in which they are replaced: the text
 * that \If chooses may hold others.
 */
export const latexCodes: readonly LatexCode[] = [
  { name: 'If', groups: 3, kinds: NTteValPourComDynSaufFonc, replace: choice },
  { name: 'ValFrac', groups: 1, kinds: NTteValPourComDynSaufFoncSaufComp, replace: valFrac },
  { name: 'Val', groups: 1, kinds: NTteValPourComDynSaufFonc, replace: val },
  { name: 'DecompFull', groups: 1, kinds: NTteValRPourComDyn, replace: decomposition(true) },
  { name: 'Decomp', groups: 1, kinds: NTteValRPourComDyn, replace: decomposition(false) },
  { name: 'FracRed', groups: 1, kinds: NTteValRPourComDyn, replace: fracRed },
  {
    name: 'ForSimpFrac',
    groups: 1,
    kinds: NTteValPourComDyn,
    replace: formula(simplifiedFractions),
  },
  { name: 'ForSimp', groups: 1, kinds: NTteValPourComDyn, replace: formula(simplified) },
  { name: 'ForRep', groups: 1, kinds: NTteValPourComDyn, replace: formula(withValues) },
  { name: 'For', groups: 1, kinds: NTteValPourComDyn, replace: formula(same) },
  {
    name: 'CalcSimp',
    groups: 1,
    kinds: NTteValPourComDyn,
    replace: typedFormula(simplified, text => `\\text{${text.replaceAll('^', '\\;\\^{}\\;')}}`),
  },
  {
    name: 'Calc',
    groups: 1,
    kinds: NTteValPourComDyn,
    replace: typedFormula(same, text => text.replaceAll('^', ' \\;\\widehat{\\;\\;}\\; ')),
  },
]

/** What stands in the place of a code that cannot be replaced. */
const latexErrorText = (code: string) => `\\textcolor{red}{\\text{${code} error}}`

/**
 * The brace groups that follow a position, as `count` are expected, and where they end; null when
 * one is missing or not closed. \left\{ and \right\} are no groups.
 */
export function parametres(
  count: number,
  text: string,
  start: number,
): { groups: string[]; end: number } | null {
  const groups: string[] = []
  let i = start
  while (groups.length < count) {
    while (text[i] === ' ') i++
    if (text[i] !== '{') return null
    const first = ++i
    for (let depth = 1; depth > 0; i++) {
      if (i >= text.length) return null
      const delimiter = ['\\left\\{', '\\right\\}'].find(one => text.startsWith(one, i))
      if (delimiter !== undefined) i += delimiter.length - 1
      else if (text[i] === '{') depth++
      else if (text[i] === '}') depth--
    }
    groups.push(text.slice(first, i - 1))
  }
  return { groups, end: i }
}

/** Replaces every code of one name in a text. */
export function remplaceCode(
  text: string,
  { name, groups }: Pick<LatexCode, 'name' | 'groups'>,
  replacement: (groups: readonly string[]) => string | null,
): string {
  const opening = new RegExp(`\\\\${name}(?![A-Za-z])`)
  let result = ''
  let rest = text
  for (;;) {
    const at = opening.exec(rest)
    if (at === null) return result + rest
    result += rest.slice(0, at.index)
    const found = parametres(groups, rest, at.index + name.length + 1)
    if (found === null) return result + latexErrorText(name)
    const shown = replacement(found.groups) ?? latexErrorText(name)
    // What \If has chosen may hold another one.
    rest = name === 'If' ? shown + rest.slice(found.end) : rest.slice(found.end)
    if (name !== 'If') result += shown
  }
}
