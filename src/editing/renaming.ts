import type { CCalculAncetre, CValDyn } from '../calculation/objects/CValDyn'
import { ObjectNatures } from '../kernel/base/kinds'
import {
  determineDependancesCommentaires,
  reconstruitChainesCalcul,
  type TextWithValues,
} from '../kernel/model/listNames'

/** A value with a name of its own. */
type Named = CValDyn & Pick<CCalculAncetre, 'donneNom'>

/**
 * Gives a value another name: in the formulas that use it, in the texts that show it, over the fields
 * in which it is typed. It has to be drawn again then.
 */
export function renomme(value: Named, name: string): void {
  const { listeProprietaire: list } = value
  const old = value.getNom()
  for (const object of list.dependantsDe(value)) {
    if (object.estDeNature(ObjectNatures.NComouLatex))
      (object as TextWithValues).remplaceNomValeurDynamique(old, name)
    // A field is built with the name of its calculation.
    if (object.estDeNature(ObjectNatures.NEditeurFormule)) object.deleteComponent()
  }
  value.donneNom(name)
  reconstruitChainesCalcul(list)
  determineDependancesCommentaires(list)
}
