import type { RgbaColor } from '../kernel/base/colors'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { Workshop } from '../tools/sequence'
import { CallLooks } from './CallLooks'
import { type Flags, type OptionName, type Options, readOptions } from './options'
import type { Scene } from './Scene'

/** An operation of scripts: its arguments, in their order, and what it does. */
export interface Operation {
  readonly mandatory: readonly OptionName[]
  readonly optional: readonly OptionName[]
  /** It takes its one argument as it is. */
  readonly plain?: boolean
  /** What it gives: an object that is drawn, something else, or nothing. */
  readonly gives: 'drawn' | 'value' | 'nothing'
  run(scene: Scene, given: readonly unknown[]): unknown
  /** What the figure must have before any argument is looked at. */
  needs?(list: CListeObjets): void
}

type Names<T extends string> = T extends `${infer First} ${infer Rest}` ? First | Names<Rest> : T
type Known<T extends string> = Names<T> & OptionName
/** A list of arguments; an unknown one does not compile. */
type Given<T extends string, Unknown = Exclude<Names<T>, OptionName | ''>> = [Unknown] extends [
  never,
]
  ? T
  : T & { unknownArgument: Unknown }

const split = <T extends string>(names: T) => (names === '' ? [] : names.split(' ')) as Names<T>[]

/** The optional arguments of what makes a point, a line, and a curve without a name. */
export const point = 'name color pointStyle'
export const line = 'name color lineStyle thickness'
export const stroke = 'color lineStyle thickness'

interface BuildFlags extends Flags {
  /** The colour where the script gives none. */
  readonly usualColor?: RgbaColor
}

/** What operations build with: the looks are those of the call. */
export interface Site extends Workshop {
  readonly scene: Scene
  readonly styles: CallLooks
  /** Adds what the new object needs and nobody sees. */
  add<T extends CElementBase>(object: T): T
}

/**
 * An operation that makes an object which is drawn, mostly with the code of a tool:
 *
 *     addMidpoint: op('a b', point, (w, { a, b }) => milieu.make(w, a, b)),
 */
export function op<const T extends string, const More extends string>(
  mandatory: Given<T>,
  optional: Given<More>,
  make: (site: Site, options: Options<Known<T>>) => CElementBase | readonly CElementBase[],
  { usualColor, ...flags }: BuildFlags = {},
): Operation {
  const names = split<T>(mandatory) as Known<T>[]
  const more = split(optional) as OptionName[]
  return {
    mandatory: names,
    optional: more,
    gives: 'drawn',
    run(scene, given) {
      const options = readOptions(scene, given, names, more, flags)
      const { list } = scene
      const styles = new CallLooks(list, options, usualColor)
      return make({ list, scene, styles, add: object => scene.add(object) }, options)
    },
  }
}

/** An operation that does something else, and may give an answer. */
export function does<const T extends string, const More extends string>(
  mandatory: Given<T>,
  optional: Given<More>,
  act: (scene: Scene, options: Options<Known<T>>, given: readonly unknown[]) => unknown,
  { gives = 'nothing', ...flags }: Flags & { readonly gives?: Operation['gives'] } = {},
): Operation {
  const names = split<T>(mandatory) as Known<T>[]
  const more = split(optional) as OptionName[]
  return {
    mandatory: names,
    optional: more,
    gives,
    run: (scene, given) => act(scene, readOptions(scene, given, names, more, flags), given),
  }
}

/** An operation that takes its one argument as it is. */
export const plain = (
  act: (scene: Scene, given: unknown) => unknown,
  gives: Operation['gives'] = 'nothing',
): Operation => ({
  mandatory: [],
  optional: [],
  plain: true,
  gives,
  run: (scene, [given]) => act(scene, given),
})
