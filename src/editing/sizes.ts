import { ObjectNatures } from '../kernel/base/kinds'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { refresh } from '../kernel/model/listDisplay'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'

const { NAffLieAPoint, NAffLieAPointSaufImEd, NObjNommable } = ObjectNatures

const [least, most] = [10, 80]

/**
 * Changes the sizes of all names and texts in a figure, within what can be read; pictures and formula
 * fields only grow. False where nothing has changed.
 */
export function changeTailles(list: CListeObjets, by: 1 | -1): boolean {
  const within = (size: number) => (by > 0 ? size < most : size > least)
  const texts = by > 0 ? NAffLieAPoint : NAffLieAPointSaufImEd
  let changed = false
  for (const object of list.col) {
    if (object.estDeNature(texts) && within(object.taillePolice)) {
      object.taillePolice += by
      if (object instanceof CEditeurFormule) object.setEditorSize(object.taillePolice)
      changed = true
    } else if (object.estDeNature(NObjNommable) && within(object.tailleNom)) {
      object.tailleNom += by
      changed = true
    }
  }
  if (changed) {
    // Loci copy what they repeat.
    list.metAJour()
    refresh(list)
  }
  return changed
}
