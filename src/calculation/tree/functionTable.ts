import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { BaseTexts } from '../../texts/base/fr'
import { baseTables } from '../../texts/baseTables'
import type { EditorTexts } from '../../texts/editor/fr'

type Key = keyof BaseTexts
type Texts = CListeObjets['texts']

type Words<S extends string> = S extends `${infer First} ${infer Rest}` ? First | Words<Rest> : S

/** Names whose help is there, as "infosin" or "infoLeft". */
type Explained<H = keyof EditorTexts> = H extends `info${infer Name}` ? Uncapitalize<Name> : never
type Complete<S extends string, Lacking = Exclude<Words<S>, Key & Explained>> = [Lacking] extends [
  never,
]
  ? unknown
  : { withoutNameOrHelp: Lacking }

/**
 * Built-in functions of so many arguments. Each is the key of its name, which is a text of the
 * figure's language; one without a name or a help text does not compile. Figures store its place,
 * so that new ones go to the end: places in complex formulas count from 64. What keeps all digits of
 * long whole numbers also has its case in `allDigits.ts`; where it has two arguments and goes by the last
 * digits, as `gcd` does, it stands in `byDigits`, too.
 * A figure's own function of the same name stays what it is.
 */
const functions = <R extends string, C extends string>(
  real: readonly R[] & Complete<R>,
  complex: readonly C[] & Complete<C>,
) => ({
  real: real.join(' ').split(' ') as unknown as readonly Words<R>[],
  complex: complex.join(' ').split(' ') as unknown as readonly Words<C>[],
})

export const functions1 = functions(
  [
    'abs sqrt intgr sin cos tan ln exp arctan arccos arcsin ch sh th argch argsh argth rand rac',
    'fact left right transp deter inv frac nbcol nbrow core',
  ],
  [
    'abs sin cos tan ln exp ch sh th rand conj arg re im sqrt rac intgr arccos arcsin arctan',
    'argch argsh argth fact left right core',
  ],
)
export const functions2 = functions(
  ['maxi mini gcd lcm ncr npr mod dotmult divmaxp sortbyrow sortbycol'],
  ['maxi mini gcd lcm ncr npr mod divmaxp'],
)
export const functions3 = functions(['si'], ['si'])
const functions4 = functions(['integrale primitive'], ['integrale primitive'])
const functions5 = functions(['somme produit'], ['somme produit'])

/** By number of arguments, from one to five. */
export const functionTables = [functions1, functions2, functions3, functions4, functions5] as const

type Named<T extends (typeof functionTables)[number]> = T['real' | 'complex'][number]
export type RealFunction1 = (typeof functions1.real)[number]
export type ComplexFunction1 = (typeof functions1.complex)[number]
export type Function1 = Named<typeof functions1>
export type Function2 = Named<typeof functions2>
export type FunctionName = Named<(typeof functionTables)[number]>

/** The square root has two names. */
export const sameFunction = (a: FunctionName, b: FunctionName): boolean =>
  a === b || [a, b].every(name => name === 'sqrt' || name === 'rac')

/** What a name in a formula calls, and whether as the function of complex formulas. */
export type BuiltIn = { readonly complex: boolean } & (
  | { readonly arity: 1; readonly name: Function1 }
  | { readonly arity: 2; readonly name: Function2 }
  | { readonly arity: 3; readonly name: Named<typeof functions3> }
  | { readonly arity: 4; readonly name: Named<typeof functions4> }
  | { readonly arity: 5; readonly name: Named<typeof functions5> }
)

/** Names that formulas accept beside those of the language: typed without accents. */
const alsoAccepted: Partial<Record<FunctionName, string>> = { maxi: 'max', mini: 'min' }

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
    for (const key of complex ? table.complex : table.real) {
      const builtIn = { complex, arity: i + 1, name: key } as BuiltIn
      for (const name of [nameOf(key), alsoAccepted[key]]) {
        const folded = name?.toLowerCase()
        if (folded && !found.has(folded)) found.set(folded, builtIn)
      }
    }
  })
  return found
}

let allNames: ReadonlySet<string> | null = null

/** Whether a built-in function has the name in any language: a figure is read in all of them. */
export function isFunctionName(name: string): boolean {
  allNames ??= new Set(
    functionTables
      .flatMap(({ real, complex }) => [...real, ...complex])
      .flatMap(key => Object.values(baseTables).map(texts => texts[key])),
  )
  return allNames.has(name)
}
