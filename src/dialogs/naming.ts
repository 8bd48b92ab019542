import { select } from '../editing/queries'
import { ObjectNatures } from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { existePointOuDroiteMemeNom, nameChanged } from '../kernel/model/listNames'
import { nomVoisin } from '../objects/constructions'
import { checkbox, constant, type Field, input, straightened } from './fields'
import { form } from './form'

const { NRepere, NTtPoint } = ObjectNatures

/**
 * The unit point that bears a name which nobody sees. It leaves that to others, unless something besides
 * frames is called by it.
 */
function unseenUnitPoint(list: CListeObjets, name: string): CElementGraphique | undefined {
  const names = (object: CElementBase, point: CElementBase) =>
    !object.estDeNature(NRepere) && object.nomIndispensable(point)
  return select(list, { kind: NRepere })
    .flatMap(({ i, j }) => [i, j])
    .find(
      point =>
        point.nom === name &&
        (point.nomMasque || point.masque) &&
        !list.col.some(object => names(object, point)),
    )
}

/** Has such a point take another name before an object gets its own. */
export function freeName(list: CListeObjets, object: CElementGraphique, name: string): void {
  const point = name === '' ? undefined : unseenUnitPoint(list, name)
  if (point === undefined || point === object) return
  point.donneNom(nomVoisin(list, name))
  nameChanged(point)
}

/** What is wrong with a name for a point or line, null for nothing. */
export function nameError(
  list: CListeObjets,
  object: CElementGraphique,
  name: string,
  isOwn: (object: CElementBase) => boolean = () => true,
): TextKey | null {
  if (name === '')
    return list.col.some(other => other.nomIndispensable(object)) ? 'ErrNomInd' : null
  const valid = object.estDeNature(NTtPoint)
    ? TextTools.validationNomPoint(name)
    : TextTools.validationNomDroite(name)
  if (!valid) return 'NomInvalide'
  if (!existePointOuDroiteMemeNom(list, object, name)) return null
  const point = unseenUnitPoint(list, name)
  return point !== undefined && isOwn(point) ? null : 'ExisteMemeNom'
}

const objectName: Field<string> = {
  label: 'Nom',
  build({ list, object, isOwn }, now = '') {
    const element = input('text', { value: now, dir: 'auto' })
    return {
      element,
      read() {
        const name = straightened(element.value)
        const error = nameError(list, object as CElementGraphique, name, isOwn)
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
