import { throwsAnew } from '../calculation/tree/randomCalls'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { eraseDrawings, redessine, refresh } from '../kernel/model/listDisplay'
import { creePaneVariables } from '../kernel/model/listFields'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { noteDefinitions } from '../objects/texts/definitions'
import { antecedentDirect, antecedentsOf, imagesPar } from './antecedents'

/**
 * All that goes with an object, itself included, in the order of the list: what is built on it, whole
 * constructions that were applied to such things, and steps that no result needs any longer. The same
 * for several, of which the first in the list comes first.
 */
export function emportes(
  list: CListeObjets,
  ...objects: readonly CElementBase[]
): readonly CElementBase[] {
  const gone = new Set(objects)
  for (const other of list.col.slice(list.indexOf(objects[0] ?? null) + 1)) {
    const { impProto } = other
    if (impProto !== null && gone.has(impProto)) gone.add(other)
    else if (antecedentsOf(other).some(one => gone.has(one))) gone.add(other)
  }
  const touched = new Set([...gone].map(({ impProto }) => impProto))
  for (const header of touched) {
    if (header === null || gone.has(header)) continue
    const left = list.col.filter(other => other.impProto === header && !gone.has(other))
    const end = left.findLastIndex(({ estElementFinal }) => estElementFinal) + 1
    for (const step of left.slice(end)) gone.add(step)
    if (end === 0) gone.add(header)
  }
  return list.col.filter(other => gone.has(other))
}

/** The same as users know it: of an applied construction they see the results, not its steps and its header. */
export const lostWith = (list: CListeObjets, object: CElementBase): readonly CElementBase[] =>
  emportes(list, object).filter(
    other => !other.estElementIntermediaire() && !(other instanceof CImplementationProto),
  )

/** Headers of applied constructions tell how many objects follow them. */
function compteMembres(list: CListeObjets): void {
  for (const object of list.col) {
    const { impProto, estElementFinal } = object
    if (object instanceof CImplementationProto) {
      object.nbFinaux = 0
      object.nbIntermediaires = 0
    } else if (impProto !== null) impProto[estElementFinal ? 'nbFinaux' : 'nbIntermediaires']++
  }
}

/** Takes objects out of a figure on which nothing else is built. */
export function retire(list: CListeObjets, objects: readonly CElementBase[]): void {
  const gone = objects.filter(object => list.contains(object))
  eraseDrawings(list, gone)
  // Other texts can have been typeset with what one of them defines.
  for (const object of gone) if (object instanceof CAffLiePt) noteDefinitions(object, '')
  for (const object of gone.sort((a, b) => b.index - a.index)) list.remove(list.indexOf(object))
  list.updateIndexes()
  compteMembres(list)
  if (throwsAnew(list)) refresh(list)
  // Grids fill the room that they left for an axis.
  else redessine(list, [])
  // The panels of the other variables close up.
  if (objects.some(object => object.estDeNatureCalcul(CalcNatures.NVariable)))
    creePaneVariables(list)
}

/** Takes objects out of a figure, and all that goes with them; the first in the list comes first. */
export function detruitDependants(list: CListeObjets, ...objects: readonly CElementBase[]): void {
  retire(list, emportes(list, ...objects))
}

/** The same for an object and all that stand behind it. */
export function detruitDepuis(list: CListeObjets, object: CElementBase): void {
  detruitDependants(list, ...list.col.slice(list.indexOf(object)))
}

/** What is to be deleted where the user points at an object: with its last image, a transformation. */
export function eltASupprimer(object: CElementBase): CElementBase {
  const direct = antecedentDirect(object)
  const isTransformation = direct.estDeNature(ObjectNatures.NTransformation)
  const others = imagesPar(direct).filter(image => !image.depDe(object))
  return isTransformation && others.length > 0 ? object : direct
}
