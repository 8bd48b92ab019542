import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import { reserve } from '../kernel/model/reserved'
import { CMacro } from '../objects/macros/CMacro'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { antecedentsOf } from './antecedents'

const { NAffLieAPoint, NMacro } = ObjectNatures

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

/** The places of all numbers that the given texts, panels and formula fields tell. */
export function toldNumbers(given: readonly CElementBase[]): ReadonlySet<number> {
  const seen = given.filter(
    object => object.estDeNature(NAffLieAPoint) && !object.estDeNature(NMacro) && !object.masque,
  )
  const formulas = seen.flatMap(text => (text instanceof CEditeurFormule ? text.calculAssocie : []))
  const turned = given.filter(one => one instanceof CVariableBornee && one.dialogueAssocie)
  const told = [...turned, ...[...seen, ...formulas].flatMap(antecedentsOf)]
  return new Set(told.map(({ index }) => index))
}

/** Reserves the numbers among the given objects but for constants and those that a comment names in braces. */
export function reserveNumbers(
  given: readonly CElementBase[],
  comment: string,
  told: ReadonlySet<number>,
): void {
  for (const object of given) {
    const isNumber =
      object.estDeNatureCalcul(CalcNatures.NTtObjNumSaufConst) &&
      !object.estDeNature(ObjectNatures.NTtObj)
    if (isNumber && !isOpen(object, comment)) reserve(object, told.has(object.index))
  }
}
