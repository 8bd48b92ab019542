import { UiConstants } from '../kernel/base/constants'
import { ObjectNatures } from '../kernel/base/kinds'
import { getText } from '../kernel/base/texts'
import type { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { CBipoint } from '../objects/geometry/intersections'
import { compHist, info, infoHist } from './descriptions'
import { genereNoms } from './names'
import { embedded, T } from './sentence'

const isNameable = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NObjNommable)

/** The pair of points where two objects meet has no entry: the points on it have. */
const estVisibleDansHist = (object: CElementBase): boolean => !(object instanceof CBipoint)

/** Objects with a line for each, and whether its name is hidden, null for what shows none. */
export interface ProtocolEntries {
  readonly pointeurs: readonly CElementBase[]
  readonly noms: readonly string[]
  readonly namemaskstate: readonly (boolean | null)[]
}

/** What the protocol lists between two positions. */
export function listePourHist(
  list: CListeObjets,
  first: number,
  withIntermediates: boolean,
  last: number,
): ProtocolEntries {
  const pointeurs = list.col
    .slice(first, last + 1)
    .filter(object => estVisibleDansHist(object))
    .filter(object => withIntermediates || !object.estElementIntermediaire())
  return {
    pointeurs,
    noms: pointeurs.map(object => info(object).replaceAll('\n', ' ')),
    namemaskstate: pointeurs.map(object => (isNameable(object) ? object.nomMasque : null)),
  }
}

/** The figure as it is now, random numbers included, in objects of its own. */
export function copyOf(list: CListeObjets, dimf: WindowSize): CListeObjets {
  const copy = new CListeObjets()
  list.sansPassagers(() => list.setCopy(copy))
  copy.setClone(list)
  copy.positionne(false, dimf)
  return copy
}

/** How the figure was made, object by object; names are given in a copy, and go with it. */
export function getProtocol(list: CListeObjets, dimf: WindowSize): string {
  const { nbObjMaxProto } = UiConstants
  const last = Math.min(list.longueur(), nbObjMaxProto) - 1
  const copy = copyOf(list, dimf)
  const named = new Set(genereNoms(copy, copy.col.slice(0, last + 1)))
  const { pointeurs, noms } = listePourHist(copy, 0, false, last)
  const entries = pointeurs.map((object, k) => {
    const line = noms[k]
    const all = infoHist(object)
    const tag = (object as CElementGraphique).tag ?? ''
    const further = [tag && `Tag: ${tag}`, all === line ? '' : embedded(all), compHist(object)]
    const unnamed = isNameable(object) && named.has(object) ? T.nomInitVid : ''
    return [
      getText('numObjet', { n: k + 1 }) + embedded(line + unnamed),
      ...further.filter(Boolean),
    ]
      .join('\n')
      .replaceAll('\n', '\n  ')
  })
  const title = list.longueur() > nbObjMaxProto ? T.ProtoNbMax : T.ProtoFig
  return [title, ...entries, ''].join('\n')
}
