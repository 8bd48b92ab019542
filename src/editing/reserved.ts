import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CMacro } from '../objects/macros/CMacro'

/**
 * Numbers of an exercise that its texts and objects use, and its pupils don't: no list offers them and no
 * new formula can name them.
 */
const reserved = new WeakSet<CElementBase>()

export const isReserved = (object: CElementBase): boolean => reserved.has(object)

/**
 * The figure as new formulas see it: what is reserved has no name there. A length that the teacher has
 * measured is called like that of a pupil who measures it too.
 */
export function withoutReserved(list: CListeObjets): CListeObjets {
  if (!list.col.some(isReserved)) return list
  const nameless = new CElementBase(list)
  const col = list.col.map(object => (isReserved(object) ? nameless : object))
  return Object.assign(Object.create(list) as CListeObjets, { col })
}

/** Whether the comment of a solution names a number in braces, for pupils to use it. */
export const isOpen = (number: CElementBase, comment: string): boolean =>
  number.getNom() !== '' && comment.includes(`{${number.getNom()}}`)

/** Pupils may go on using a number that has got another name. */
export function keepOpen(number: CElementBase, before: string): void {
  if (before === '') return
  for (const object of number.listeProprietaire.col)
    if (object instanceof CMacro)
      object.commentaireMacro = object.commentaireMacro
        .split(`{${before}}`)
        .join(`{${number.getNom()}}`)
}

/** Reserves the numbers among the given objects but for constants and those that a comment names in braces. */
export function reserveNumbers(given: readonly CElementBase[], comment: string): void {
  for (const object of given) {
    const isNumber =
      object.estDeNatureCalcul(CalcNatures.NTtObjNumSaufConst) &&
      !object.estDeNature(ObjectNatures.NTtObj)
    if (isNumber && !isOpen(object, comment)) reserved.add(object)
  }
}
