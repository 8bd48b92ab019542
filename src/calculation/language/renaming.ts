import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CValDyn } from '../objects/CValDyn'
import { CIntegraleDansFormule, CSommeDansFormule } from '../tree/bound'
import type { CCb, Names } from '../tree/CCb'
import { formulasOf } from '../tree/formulasOf'
import { isFunctionName } from '../tree/functionTable'
import { validationNomCalculSansMessage } from './names'

/** Whether an integral or a sum within a formula has a variable of that name. */
const binds = (node: CCb, name: string): boolean =>
  ((node instanceof CIntegraleDansFormule || node instanceof CSommeDansFormule) &&
    node.nomVariable === name) ||
  node.operandes().some(operande => binds(operande, name))

/**
 * Whether a value may take a new name: every formula must still mean the same when what is shown of
 * it is typed again. With f(x) = x+c, c cannot be called x.
 */
export function canTakeName(list: CListeObjets, value: CValDyn, name: string): boolean {
  const keepsMeaning = (owner: CElementBase & { variableFormelle?(): Names }) => {
    const isVariable = owner.variableFormelle?.()?.includes(name)
    return [...formulasOf(owner)].every(
      formula => !binds(formula, name) && !(isVariable && formula.objetsUtilises().includes(value)),
    )
  }
  return (
    validationNomCalculSansMessage(list, name) &&
    !((value.estFonctionOuSuite() || value.estMatrice()) && isFunctionName(name)) &&
    list.col
      .slice(list.indexOf(value) + 1)
      .every(owner => owner.estElementIntermediaire() || keepsMeaning(owner))
  )
}
