import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { genereNomPourPoint, genereNomPourPointOuDroite } from '../kernel/model/listNames'
import { getNom } from './describe/composedNames'

const { NTtPoint, NDroite, NTtObj } = ObjectNatures

/** Names the unnamed objects between two positions, for a time, and returns them. */
export function genereNoms(list: CListeObjets, first: number, last: number): CElementBase[] {
  const named = list.col.slice(first, last + 1).filter(object => getNom(object) === '')
  named.forEach((object, i) => {
    if (!object.estDeNature(NTtObj)) return
    const drawn = object as CElementGraphique
    if (object.estDeNature(NTtPoint)) drawn.nom = genereNomPourPoint(list, true)
    else if (object.estDeNature(NDroite)) drawn.nom = genereNomPourPointOuDroite(list, 'd', true)
    else drawn.nom = `${object.className.slice(1, 5).toLowerCase()}${i}`
  })
  return named
}
