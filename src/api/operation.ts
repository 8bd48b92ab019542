import { RgbaColor } from '../kernel/base/colors'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { Looks } from '../tools/looks'
import type { Workshop } from '../tools/sequence'
import { type Flags, type OptionName, type Options, readOptions } from './options'

/** The looks that a call asks for, under which the code of the tools builds. */
class CallLooks extends Looks {
  protected override readonly list: CListeObjets
  private readonly own: object

  constructor(list: CListeObjets, options: Options<never>) {
    super()
    this.list = list
    this.abscisseNom = 0.9
    this.couleurActive = options.color?.(options.opacity ?? 1) ?? RgbaColor.black
    this.opacity = this.couleurActive.opacity
    this.lineStyle = options.lineStyle ?? this.lineStyle
    this.thickness = options.thickness ?? this.thickness
    this.stylePoint = options.pointStyle ?? this.stylePoint
    this.tailleNom = options.fontSize ?? this.tailleNom
    const { name = '', hiddenName = false, hidden = false, tag = '' } = options
    this.own = { nom: name, nomMasque: hiddenName, masque: hidden, tag }
  }

  override line() {
    return { ...super.line(), ...this.own }
  }

  override point() {
    return { ...super.point(), ...this.own }
  }
}

/** An operation of scripts: its arguments, in their order, and what it does. */
export interface Operation {
  readonly mandatory: readonly OptionName[]
  readonly optional: readonly OptionName[]
  /** Builds an object, which the caller adds to the figure. */
  make(list: CListeObjets, given: readonly unknown[]): CElementBase
}

type Names<T extends string> = T extends `${infer First} ${infer Rest}` ? First | Names<Rest> : T

const split = <T extends string>(names: T) => names.split(' ') as Names<T>[]

/** The optional arguments of what makes a point, and of what makes a line. */
export const point = 'name color pointStyle'
export const line = 'name color lineStyle thickness'

/**
 * An operation that makes an object, mostly with the code of a tool:
 *
 *     addMidpoint: op('a b', point, (w, { a, b }) => milieu.make(w, a, b)),
 */
export function op<const T extends string>(
  mandatory: Names<T> extends OptionName ? T : never,
  optional: string,
  make: (workshop: Workshop, options: Options<Names<T> & OptionName>) => CElementBase,
  flags: Flags = {},
): Operation {
  const names = split<T>(mandatory) as (Names<T> & OptionName)[]
  const more = split(optional) as OptionName[]
  return {
    mandatory: names,
    optional: more,
    make(list, given) {
      const options = readOptions(list, given, names, more, flags)
      return make({ list, styles: new CallLooks(list, options) }, options)
    },
  }
}
