import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { BaseTexts } from '../../texts/base/fr'
import { baseTables } from '../../texts/baseTables'

/**
 * The built-in functions. Trees and figures hold their codes, never their names, which are texts of
 * the figure's language. Real codes count from 0, complex ones from 64; a function's name key and
 * help key stand at the place of its code.
 */
export const firstComplexCode = 64

type Key = keyof BaseTexts
type Texts = CListeObjets['texts']

export interface FunctionNames {
  readonly real: readonly Key[]
  readonly complex: readonly Key[]
  readonly helpReal: readonly string[]
  readonly helpComplex: readonly string[]
}

/** Name of a built-in function in the language of a figure, "" for a code that none has. */
export function functionName(table: FunctionNames, code: number, { texts }: CListeObjets): string {
  const key = code < firstComplexCode ? table.real[code] : table.complex[code - firstComplexCode]
  return key === undefined ? '' : (texts[key] ?? '')
}

/** Help keys follow the name keys, but for the case of some. */
function names(real: string, complex: string, capitals = ''): FunctionNames {
  const capital = new Set(capitals.split(' '))
  const keys = (list: string) => list.split(' ') as Key[]
  const help = (key: string) =>
    `info${capital.has(key) ? key.charAt(0).toUpperCase() + key.slice(1) : key}`
  return {
    real: keys(real),
    complex: keys(complex),
    helpReal: keys(real).map(help),
    helpComplex: keys(complex).map(help),
  }
}

export const Functions1Var = {
  Abso: 0,
  Raci: 1,
  Enti: 2,
  Sinu: 3,
  Cosi: 4,
  Tang: 5,
  Logn: 6,
  Expo: 7,
  ATan: 8,
  ACos: 9,
  ASin: 10,
  Cosh: 11,
  Sinh: 12,
  Tanh: 13,
  ArgCh: 14,
  ArgSh: 15,
  ArgTh: 16,
  Rand: 17,
  Raci2: 18,
  fact: 19,
  Left: 20,
  Right: 21,
  Transp: 22,
  Deter: 23,
  Inv: 24,
  Frac: 25,
  Nbcol: 26,
  Nbrow: 27,
  Core: 28,
  Abs: 64,
  Sin: 65,
  Cos: 66,
  Tan: 67,
  Log: 68,
  Exp: 69,
  Ch: 70,
  Sh: 71,
  Th: 72,
  Rnd: 73,
  Conj: 74,
  Arg: 75,
  Re: 76,
  Im: 77,
  Rac: 78,
  Rac2: 79,
  EntiC: 80,
  ACosC: 81,
  ASinC: 82,
  ATanC: 83,
  ArgChC: 84,
  ArgShC: 85,
  ArgThC: 86,
  factC: 87,
  LeftC: 88,
  RightC: 89,
  CoreC: 90,
  ...names(
    'abs sqrt intgr sin cos tan ln exp arctan arccos arcsin ch sh th argch argsh argth rand rac ' +
      'fact left right transp deter inv frac nbcol nbrow core',
    'abs sin cos tan ln exp ch sh th rand conj arg re im sqrt rac intgr arccos arcsin arctan argch ' +
      'argsh argth fact left right core',
    'left right transp deter inv nbcol nbrow core',
  ),
} as const

/** Whether two codes mean the same function: the square root has two names. */
export function sameFunction(a: number, b: number): boolean {
  const root = (code: number) => {
    if (code === Functions1Var.Raci2) return Functions1Var.Raci
    return code === Functions1Var.Rac2 ? Functions1Var.Rac : code
  }
  return root(a) === root(b)
}

export const Functions2Var = {
  maxi: 0,
  mini: 1,
  gcd: 2,
  lcm: 3,
  ncr: 4,
  npr: 5,
  mod: 6,
  dotmult: 7,
  divmaxp: 8,
  sortbyrow: 9,
  sortbycol: 10,
  maxiC: 64,
  miniC: 65,
  gcdC: 66,
  lcmC: 67,
  ncrC: 68,
  nprC: 69,
  modC: 70,
  divmaxpC: 71,
  ...names(
    'maxi mini gcd lcm ncr npr mod dotmult divmaxp sortbyrow sortbycol',
    'maxi mini gcd lcm ncr npr mod divmaxp',
    'divmaxp sortbyrow sortbycol',
  ),
} as const

export const Functions3Var = { si: 0, siC: 64, ...names('si', 'si') } as const

export const Functions4Var = {
  integrale: 0,
  primitive: 1,
  integraleC: 64,
  primitiveC: 65,
  ...names('integrale primitive', 'integrale primitive'),
} as const

export const Functions5Var = {
  somme: 0,
  produit: 1,
  sommeC: 64,
  produitC: 65,
  ...names('somme produit', 'somme produit'),
} as const

/** The tables by number of arguments, from one to five. */
export const functionTables: readonly FunctionNames[] = [
  Functions1Var,
  Functions2Var,
  Functions3Var,
  Functions4Var,
  Functions5Var,
]

export interface BuiltIn {
  readonly code: number
  readonly arity: number
}

/** Names that formulas accept beside those of the language: typed without accents. */
const alsoAccepted: Partial<Record<Key, string>> = { maxi: 'max', mini: 'min' }

interface Known {
  readonly real: ReadonlyMap<string, BuiltIn>
  readonly complex: ReadonlyMap<string, BuiltIn>
}

const known = new WeakMap<Texts, Known>()
/** The names that are the same in every language, while they are in force. */
let common: Known | null = null

/**
 * Has formulas that come with the program name functions by the keys of their texts: they are parsed
 * whatever the language of the page, and even before its texts are there.
 */
export function withFunctionKeys<T>(parse: () => T): T {
  const before = common
  const byKey = (key: Key) => key
  common ??= { real: collect(false, byKey), complex: collect(true, byKey) }
  try {
    return parse()
  } finally {
    common = before
  }
}

/** The built-in functions by their names in small letters, for real or for complex formulas. */
export function builtInNames(complex: boolean, texts: Texts): ReadonlyMap<string, BuiltIn> {
  let found = common ?? known.get(texts)
  if (found === undefined) {
    found = { real: collect(false, key => texts[key]), complex: collect(true, key => texts[key]) }
    known.set(texts, found)
  }
  return complex ? found.complex : found.real
}

function collect(complex: boolean, nameOf: (key: Key) => string | undefined): Map<string, BuiltIn> {
  const found = new Map<string, BuiltIn>()
  functionTables.forEach((table, i) => {
    const keys = complex ? table.complex : table.real
    keys.forEach((key, index) => {
      const builtIn = { code: complex ? firstComplexCode + index : index, arity: i + 1 }
      for (const name of [nameOf(key), alsoAccepted[key]]) {
        const folded = name?.toLowerCase()
        if (folded && !found.has(folded)) found.set(folded, builtIn)
      }
    })
  })
  return found
}

/** What built-in functions are called in any language: a figure is read in all of them. */
export const allFunctionNames: ReadonlySet<string> = new Set(
  functionTables
    .flatMap(({ real, complex }) => [...real, ...complex])
    .flatMap(key => Object.values(baseTables).map(texts => texts[key])),
)
