import { CalcParser } from '../calculation/language/CalcParser'
import { CValeur, CValeurAngle } from '../calculation/objects/CValeur'
import type { CCb } from '../calculation/tree/CCb'
import { CConstante } from '../calculation/tree/leaves'
import { CResultatValeur } from '../calculation/tree/references'
import { colorFromString, type RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { getPointByName } from '../kernel/model/listNames'
import { create } from '../kernel/model/record'
import type { CCercle } from '../objects/geometry/circles'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'

const { NTtPoint, NTteDroite, NTtCercle, NObjNommable } = ObjectNatures

/** What is asked of options beyond their own rows. */
export interface Flags {
  /** Names are names of a line. */
  readonly nameForLine?: boolean
}

/** How an option is read and checked: what it is worth, or an error before anything is changed. */
type Reader<T> = (given: unknown, name: string, list: CListeObjets, flags: Flags) => T

/** A number, a formula or a calculation, which the object that takes it will follow. */
export class Amount {
  private readonly list: CListeObjets
  private readonly tree: CCb

  constructor(list: CListeObjets, tree: CCb) {
    this.list = list
    this.tree = tree
  }

  get value(): CValeur {
    return new CValeur(this.list, this.tree)
  }

  get angle(): CValeurAngle {
    return new CValeurAngle(this.list, this.tree)
  }
}

const amount: Reader<Amount> = (given, name, list) => {
  const told = `Option ${name} invalid`
  if (typeof given === 'number') {
    if (!Number.isFinite(given))
      throw new Error(`${told}: (${typeof given} : ${given})  is not a finite number`)
    return new Amount(list, new CConstante(list, given))
  }
  if (given instanceof CElementBase && given.estDeNatureCalcul(CalcNatures.NTteValR))
    return new Amount(list, create(CResultatValeur, list, { valeurAssociee: given as never }))
  if (typeof given !== 'string')
    throw new Error(`${told}, not a number neither a string nor a calculation (${typeof given})`)
  if (given === '') throw new Error(`${told}, neither a number nor a formula (empty string)`)
  if (!CalcParser.verifieSyntaxe(list, given)) throw new Error(`Syntax error in formula : ${given}`)
  return new Amount(list, CalcParser.parse(given, list))
}

interface Bounds {
  readonly min?: number
  readonly max?: number
  readonly whole?: boolean
}

const number =
  ({ min, max, whole = false }: Bounds = {}): Reader<number> =>
  (given, name) => {
    const value = given as number
    const told = `Option ${name} invalid, `
    if (!Number.isFinite(value))
      throw new Error(`${told}not a finite number (${typeof given} : ${given})`)
    if (whole && !Number.isInteger(value)) throw new Error(`${told}not an integer (${value})`)
    if (min !== undefined && value < min) throw new TypeError(`${told}${value} < ${min}`)
    if (max !== undefined && value > max) throw new TypeError(`${told}${value} > ${max}`)
    return value
  }

const flag: Reader<boolean> = given => Boolean(given)

const text: Reader<string> = (given, name) => {
  if (typeof given !== 'string') throw new Error(`Option ${name} invalid, not a string`)
  return given
}

/**
 * An object of the figure: itself, or by its tag, or a point by its name. What the figure no longer
 * holds is none: whatever was built on it could not be saved.
 */
function object<T extends CElementGraphique>(
  kinds: NatureMask,
  byName: 'first' | 'last' | 'never',
  told: string,
): Reader<T | null> {
  return (given, _name, list) => {
    if (given instanceof CElementBase) {
      if (!given.estDeNature(kinds)) throw new Error(told)
      return list.contains(given) ? (given as unknown as T) : null
    }
    const key = String(given)
    const named = byName === 'never' ? null : getPointByName(list, key)
    const tagged = list.getByTag(key)
    const found = byName === 'first' ? (named ?? tagged) : (tagged ?? named)
    return found?.estDeNature(kinds) ? (found as T) : null
  }
}

const point = object<CPt>(NTtPoint, 'first', 'Incorrect object instead of point')
const line = object<CDroiteAncetre>(NTteDroite, 'never', 'Incorrect object for line parameter')
const circle = object<CCercle>(NTtCercle, 'never', 'Incorrect object for circle parameter')
const element = object<CElementGraphique>(
  ObjectNatures.NTtObj,
  'last',
  'Incorrect object as parameter (not a graphical element neither a name or tag)',
)

/** A name for something new, which nothing bears yet. */
const freeName: Reader<string> = (given, name, list, { nameForLine }) => {
  const kind = nameForLine ? 'line' : 'point'
  if (typeof given !== 'string')
    throw new Error(`Parameter ${name} has an incorrect type (name for a ${kind} must be a string)`)
  const isTaken = (other: CElementBase) =>
    other.estDeNature(NObjNommable) && (other as CElementGraphique).nom === given
  if (given !== '' && list.col.some(isTaken))
    throw new Error(`Parameter ${name} is incorrect : the name ${given} is already used`)
  return given
}

const freeTag: Reader<string> = (given, name, list) => {
  const tag = text(given, name, list, {})
  if (list.getByTag(tag) !== null) throw new Error(`tag ${tag} is already associated to an object`)
  return tag
}

/** A style by its names; an unknown one is told, and the usual one taken. */
function style(
  names: Readonly<Record<string, number>>,
  usual: number,
  told: (name: string) => string | null,
): Reader<number> {
  return (given, name, list) => {
    const asked = text(given, name, list, {})
    if (Object.hasOwn(names, asked)) return names[asked]
    const warning = told(asked)
    if (warning !== null) console.warn(new Error(warning))
    return usual
  }
}

const S = StrokeStyle
const lineStyles = {
  ...{ line: S.styleTraitContinu, '-': S.styleTraitContinu },
  ...{ dot: S.styleTraitPointille, '.': S.styleTraitPointille },
  ...{ dashdash: S.styleTraitTrait, '--': S.styleTraitTrait },
  ...{ dashdotdot: S.styleTraitPointPoint, '-..': S.styleTraitPointPoint },
  ...{ dashdotdotdot: S.styleTraitPointPointPoint, '-...': S.styleTraitPointPointPoint },
  ...{ dashdashdash: S.styleTraitTraitLongTrait, '---': S.styleTraitTraitLongTrait },
}

const M = PointMotifs
const pointStyles = {
  ...{ square: M.pave, '[]': M.pave, round: M.rond, O: M.rond, cross: M.croix, '+': M.croix },
  ...{ mult: M.multi, x: M.multi, littleround: M.petitRond, o: M.petitRond },
  ...{ diamond: M.losange, '<>': M.losange, pixel: M.pixel, '.': M.pixel },
  ...{ biground: M.grandRond, OO: M.grandRond, bigmult: M.grandMult, X: M.grandMult },
}

const color: Reader<(opacity: number) => RgbaColor> = (given, name, list) => {
  const asked = text(given, name, list, {})
  return opacity => colorFromString(asked, opacity)
}

/** Every option that a call can be given. */
const readers = {
  ...{ a: point, b: point, o: point },
  ...{ d: line, d2: line, c: circle, c2: circle, elt: element, elt2: element },
  ...{ x: amount, y: amount, r: amount },
  ...{ name: freeName, name2: freeName, tag: freeTag, tag2: freeTag },
  ...{ hidden: flag, hiddenName: flag },
  color,
  opacity: number({ min: 0, max: 1 }),
  thickness: number({ min: 1, max: 12, whole: true }),
  fontSize: number({ min: 10, max: 80, whole: true }),
  ...{ offsetX: number(), offsetY: number() },
  lineStyle: style(
    lineStyles,
    S.styleTraitContinu,
    asked => `style "${asked}" not accounted for a line => default "-" will be used`,
  ),
  pointStyle: style(pointStyles, M.rond, () => null),
} satisfies Record<string, Reader<unknown>>

export type OptionName = keyof typeof readers
type Worth<N extends OptionName> = NonNullable<ReturnType<(typeof readers)[N]>>

/** What a call was given: the mandatory options are there. */
export type Options<M extends OptionName> = { readonly [N in M]: Worth<N> } & {
  readonly [N in OptionName]?: Worth<N>
}

const isPlain = (given: unknown): given is Record<string, unknown> =>
  typeof given === 'object' &&
  given !== null &&
  !Array.isArray(given) &&
  !(given instanceof CElementBase)

/**
 * The arguments of a call as options: an object with their names, or values in their order; either can
 * also come as one list, which is how other languages pass them on.
 */
function named(given: readonly unknown[], names: readonly string[]): Record<string, unknown> {
  const [first] = given
  const list = Array.isArray(first) ? first : given
  if (isPlain(list[0]) && (list !== given || list.length === 1)) return list[0]
  return Object.fromEntries(names.map((name, i) => [name, list[i]]))
}

/** Reads and checks all options of a call, before it changes anything. */
export function readOptions<M extends OptionName>(
  list: CListeObjets,
  given: readonly unknown[],
  mandatory: readonly M[],
  optional: readonly OptionName[],
  flags: Flags,
): Options<M> {
  const asked = named(given, [...mandatory, ...optional])
  const options: Record<string, unknown> = {}
  for (const [name, read] of Object.entries<Reader<unknown>>(readers))
    if (asked[name] !== undefined && asked[name] !== null)
      options[name] = read(asked[name], name, list, flags) ?? undefined
  for (const name of mandatory) {
    if (options[name] !== undefined) continue
    const told = `Option ${name} is mandatory`
    throw new TypeError(
      asked[name] === undefined
        ? told
        : `${told}, ${asked[name]} was provided but does not match an object of the figure`,
    )
  }
  return options as Options<M>
}
