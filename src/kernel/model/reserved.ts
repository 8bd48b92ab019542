import { CElementBase } from './CElementBase'
import type { CListeObjets } from './CListeObjets'

/**
 * Numbers of an exercise that its texts and objects use, and its pupils don't: no list offers them and no
 * new formula can name them. Some are told all the same, by a text of the figure.
 */
const reserved = new WeakMap<CElementBase, { readonly isTold: boolean }>()

export const reserve = (number: CElementBase, isTold: boolean): unknown =>
  reserved.set(number, { isTold })

export const isReserved = (object: CElementBase): boolean => reserved.has(object)

function without(list: CListeObjets, isSecret: (object: CElementBase) => boolean): CListeObjets {
  if (!list.col.some(isSecret)) return list
  const nameless = new CElementBase(list)
  const col = list.col.map(object => (isSecret(object) ? nameless : object))
  return Object.assign(Object.create(list) as CListeObjets, { col })
}

/**
 * The figure as new formulas see it: what is reserved has no name there. A length that the teacher has
 * measured is called like that of a pupil who measures it too.
 */
export const withoutReserved = (list: CListeObjets): CListeObjets => without(list, isReserved)

/** The figure as its own formula fields see it: they take what it tells. */
export const withoutUntold = (list: CListeObjets): CListeObjets =>
  without(list, object => reserved.get(object)?.isTold === false)
