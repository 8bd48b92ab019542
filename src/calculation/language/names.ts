import { CalcNatures, NatureMask } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { genereNomNumerote } from '../../kernel/model/listNames'
import type { CCalculAncetre, CValDyn } from '../objects/CValDyn'
import { type BuiltIn, builtInNames, isFunctionName } from '../tree/functionTable'

const {
  NTteValR,
  NTteMatrice,
  NTteValROuC,
  NTteFoncR,
  NTteFoncRouC,
  NTteSuiteRecR,
  NTteSuiteRecC,
  NTteSuiteRec,
} = CalcNatures

interface ValueName {
  readonly kind: 'value'
  readonly length: number
  readonly object: CValDyn
}

/** What the names of a formula can mean. */
export type Name =
  | ValueName
  | { readonly kind: 'variable'; readonly length: number; readonly index: number }
  | { readonly kind: 'builtIn'; readonly length: number; readonly builtIn: BuiltIn }
  | { readonly kind: 'function'; readonly length: number; readonly object: CCalculAncetre }
  | { readonly kind: 'unit'; readonly length: number }

export interface NameRules {
  readonly complex: boolean
  /** Kinds found by their names: values, and what is called with arguments. */
  readonly values: NatureMask
  readonly functions: NatureMask
}

export const realNames: NameRules = {
  complex: false,
  values: NatureMask.or(NTteValR, NTteMatrice),
  functions: NatureMask.or(NTteFoncR, NTteSuiteRecR),
}

export const complexNames: NameRules = {
  complex: true,
  values: NatureMask.or(NTteValROuC, NTteMatrice),
  functions: NatureMask.or(NTteFoncRouC, NTteSuiteRecC),
}

/** Letters of any alphabet: the program itself makes names in German and Arabic. */
export const isLetter = (text: string, at = 0) => at < text.length && /\p{L}/u.test(text[at])
const isDigit = (text: string, at: number) => text[at] >= '0' && text[at] <= '9'
const isPrime = (text: string, at: number) => text[at] === "'" || text[at] === '"'

/**
 * The word that begins at a place: letters, at most one prime, digits. A parenthesis right after it
 * makes it the name of a call.
 */
export function wordAt(text: string, from: number): { end: number; called: boolean } {
  let end = from
  while (isLetter(text, end)) end++
  if (end === from) return { end, called: false }
  if (isPrime(text, end)) end++
  while (isDigit(text, end)) end++
  return { end, called: text[end] === '(' }
}

export function builtInNamed(name: string, complex: boolean, list: CListeObjets): Name | null {
  const builtIn = builtInNames(complex, list.texts).get(name.toLowerCase())
  return builtIn === undefined ? null : { kind: 'builtIn', length: name.length, builtIn }
}

/** The objects of a list that a formula can name, up to a position. */
function* nameable<T extends CElementBase>(
  list: CListeObjets,
  mask: NatureMask<T>,
  last = list.longueur() - 1,
) {
  for (let i = 0; i <= last; i++) {
    const object = list.col[i]
    if (object.estDeNatureCalcul(mask) && !object.estElementIntermediaire()) yield object
  }
}

export function functionNamed(
  name: string,
  list: CListeObjets,
  mask: NatureMask<CCalculAncetre>,
): Name | null {
  for (const object of nameable(list, mask))
    if (object.nomCalcul === name) return { kind: 'function', length: name.length, object }
  return null
}

function valueAt(
  text: string,
  from: number,
  list: CListeObjets,
  mask: NatureMask,
): ValueName | null {
  let found: ValueName | null = null
  // Asked for every name of a formula, of every object: the cheapest questions come first.
  for (const element of list.col) {
    if (!element.estDeNatureCalcul(mask)) continue
    const object = element as CValDyn
    const length = object.longueurNomDans(text, from)
    if (length > (found?.length ?? 0) && !object.estElementIntermediaire())
      found = { kind: 'value', length, object }
  }
  return found
}

/**
 * The name that begins the rest of a formula. Before a parenthesis it is that of a function or, with
 * its row and column, of a matrix, whatever else is called so. Otherwise the longest one wins; of
 * equal length, a variable comes first, the innermost of its name.
 */
export function nameAt(
  text: string,
  from: number,
  list: CListeObjets,
  names: readonly string[] | null,
  rules: NameRules,
): Name | null {
  if (!isLetter(text, from)) return null
  const word = wordAt(text, from)
  const call = word.called ? text.slice(from, word.end) : null
  const defined = call === null ? null : functionNamed(call, list, rules.functions)
  if (defined !== null) return defined
  const value = valueAt(text, from, list, rules.values)
  const isTerm = value !== null && value.length === call?.length && value.object.estMatrice()
  const builtIn = call === null || isTerm ? null : builtInNamed(call, rules.complex, list)
  if (builtIn !== null) return builtIn

  let found: Name | null = null
  const consider = (candidate: Name | null) => {
    if (candidate !== null && candidate.length > (found?.length ?? 0)) found = candidate
  }
  for (let index = (names?.length ?? 0) - 1; index >= 0; index--) {
    const name = names?.[index] as string
    if (text.startsWith(name, from)) consider({ kind: 'variable', length: name.length, index })
  }
  if (rules.complex && text[from] === 'i') consider({ kind: 'unit', length: 1 })
  consider(value)
  return found
}

// Rules for new names

/** Letters, then at most one prime, then digits. */
export function validationNomVariableOuCalcul(name: string): boolean {
  return name !== '' && wordAt(name, 0).end === name.length
}

const named = NatureMask.or(NTteValROuC, NTteFoncRouC, NTteSuiteRec, NTteMatrice)

/** Whether an object up to a position has a name, in whichever way it can be written. */
function egalNomValeurOuFonctionOuMesure(list: CListeObjets, name: string, last: number): boolean {
  for (const object of nameable(list, named, last)) if (object.chaineEgaleANom(name)) return true
  return false
}

/** Whether a function of one variable has a variable of that name. */
function egalNomParametreFonction(list: CListeObjets, name: string): boolean {
  const folded = name.toLowerCase()
  const mask = NatureMask.or(CalcNatures.NFonction, CalcNatures.NFonctionComplexe)
  return list.col.some(
    object => object.estDeNatureCalcul(mask) && object.variableFormelle()?.[0] === folded,
  )
}

/** Whether a name is that of a built-in function, real or complex. */
function egalNomFonctionReelleOuComplexePredefinie({ texts }: CListeObjets, name: string): boolean {
  return [false, true].some(complex => builtInNames(complex, texts).has(name))
}

/** Whether a text may name a new value, or the variable of an integral or a sum. */
export function validationNomCalculSansMessage(
  list: CListeObjets,
  name: string,
  allowI = false,
  last = list.longueur() - 1,
): boolean {
  return (
    validationNomVariableOuCalcul(name) &&
    (allowI || name !== 'i') &&
    !egalNomFonctionReelleOuComplexePredefinie(list, name) &&
    !egalNomValeurOuFonctionOuMesure(list, name, last)
  )
}

/** The first of base, base1, base2, … that names nothing in the figure nor in the language. */
export function genereNomPourCalcul(
  list: CListeObjets,
  base: string,
  startAtOne = false,
  excluded: readonly string[] = [],
): string {
  // Gathered once: a figure can have thousands of values with the same beginning.
  const taken = new Set(excluded)
  for (const object of nameable(list, named)) for (const name of object.noms()) taken.add(name)
  return genereNomNumerote(
    base,
    startAtOne,
    name => taken.has(name) || isFunctionName(name) || egalNomParametreFonction(list, name),
  )
}
