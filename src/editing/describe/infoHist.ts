import type { CValDyn } from '../../calculation/objects/CValDyn'
import { formatNumber } from '../../kernel/base/numbers'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { isTooHeavy } from '../../kernel/model/work'
import { operation } from '../operation'
import { say, T } from '../sentence'

/** All that a description says: what the object is, what defines it, and the value that it has. */
export const infoHist = operation<[], string>(() => '')

/** The same in short, for lists of objects. */
export const info = operation<[], string>(object => infoHist(object))

/** Joins the lines of a description; what says nothing takes none. */
export const lines = (...all: readonly string[]): string => all.filter(Boolean).join('\n')

/** A number as descriptions write it: with a decimal point, whatever the figure has. */
export const decimal = (x: number): string => formatNumber(x, 12)

/** Why an object is missing. */
export const absence = (object: CElementBase): string => (isTooHeavy(object) ? T.TropLong : T.ch18)

export const ifExists = (object: CElementBase, text = ''): string =>
  object.existe ? text : absence(object)

/** The last line of a description of something that has a value. */
export const valueLine = (object: CValDyn, value = decimal(object.rendValeur())): string =>
  ifExists(object, say`${T.chinfo97} ${value}`)
