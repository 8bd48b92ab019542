import { ObjectNatures } from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { existePointOuDroiteMemeNom } from '../kernel/model/listNames'
import { checkbox, constant, type Field, input, straightened } from './fields'
import { form } from './form'

/** What is wrong with a name for a point or line, null for nothing. */
export function nameError(
  list: CListeObjets,
  object: CElementGraphique,
  name: string,
): TextKey | null {
  if (name === '')
    return list.col.some(other => other.nomIndispensable(object)) ? 'ErrNomInd' : null
  const valid = object.estDeNature(ObjectNatures.NTtPoint)
    ? TextTools.validationNomPoint(name)
    : TextTools.validationNomDroite(name)
  if (!valid) return 'NomInvalide'
  return existePointOuDroiteMemeNom(list, object, name) ? 'ExisteMemeNom' : null
}

const objectName: Field<string> = {
  label: 'Nom',
  build({ list, object }, now = '') {
    const element = input('text', { value: now, dir: 'auto' })
    return {
      element,
      read() {
        const name = straightened(element.value)
        const error = nameError(list, object as CElementGraphique, name)
        return error === null ? { value: name } : { error }
      },
    }
  },
}

/** The name of a point or line, and how it is shown. */
export const namingForm = form({
  title: 'EntreeNom',
  fields: {
    nom: objectName,
    nomMasque: checkbox('NomMasque'),
    tailleNom: constant('TailleNom', { min: 10, max: 80 }),
  },
})
