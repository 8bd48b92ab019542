import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { depDeProto } from './applicable'
import { listeIntermediaires, listObjFinDisp, objetsDefinis, sourcesEtendues } from './definition'
import { emportes } from './remove'

const { NObjGraphPourSourcesProto, NPointBase, NTtObj } = ObjectNatures
const { NObjCalcPourSourcesProto, NVariable } = CalcNatures

type Objects = readonly CElementBase[]

export const isNumeric = (object: CElementBase) =>
  object.estDeNatureCalcul(NObjCalcPourSourcesProto)

/** Whoever applies a construction is asked for numbers first. */
export const dansLOrdreDesSources = (sources: Objects): Objects => [
  ...sources.filter(isNumeric),
  ...sources.filter(source => !isNumeric(source)),
]

/** What can be a source and is nothing but itself: a construction can also make one of its own. */
const isFree = (object: CElementBase) =>
  object.estDeNature(NPointBase) || object.estDeNatureCalcul(NVariable)

/** Whether a construction can have one more source: none of them may follow from another. */
export function peutEtreSource(object: CElementBase, sources: Objects): boolean {
  if (object.estElementIntermediaire()) return false
  if (!isNumeric(object) && !object.estDeNature(NObjGraphPourSourcesProto)) return false
  return !sources.some(source => source.depDe(object) || object.depDe(source))
}

/** What a construction on some sources can have as its results. */
export function finauxPossibles(list: CListeObjets, sources: Objects): ReadonlySet<CElementBase> {
  if (sources.length === 0) return new Set()
  const defined = objetsDefinis(list, sourcesEtendues(list, sources))
  const drawn = list.col.filter(
    object =>
      object.estDeNature(NTtObj) &&
      !object.estElementIntermediaire() &&
      defined.has(object) &&
      (!sources.includes(object) || isFree(object)),
  )
  return new Set([...drawn, ...listObjFinDisp(list, sources)])
}

/** The sources on which no result is built. */
export const sourcesInutiles = (sources: Objects, results: Objects): Objects =>
  sources.filter(source => !results.some(result => result.depDe(source)))

/**
 * A construction of the user's own, from objects of the figure: a free point or a variable that is a
 * source and a result is made anew each time.
 */
export function construit(list: CListeObjets, sources: Objects, results: Objects): CPrototype {
  const finals = new CListeObjets()
  const wanted = new Set(results)
  for (const object of list.col) if (wanted.has(object)) finals.add(object)
  const shown = results.flatMap(text => (text instanceof CCommentaire ? text.listValDynUsed : []))
  const needed = new Set([...results, ...shown])
  const steps = new Set([...listeIntermediaires(list, new Set(sources), needed), ...shown])
  const given = sources.filter(source => !wanted.has(source))
  const objects = new CListeObjets()
  for (const object of dansLOrdreDesSources(given)) objects.add(object)
  for (const object of list.col)
    if (wanted.has(object) || (steps.has(object) && !given.includes(object))) objects.add(object)
  const { graph, mixtes, calc } = CPrototype
  const numbers = given.filter(isNumeric).length
  const nature = numbers === 0 ? graph : numbers === given.length ? calc : mixtes
  return CPrototype.fromFigure(list, nature, given.length, objects, finals)
}

/** Gives a construction another name, also where it has been applied. */
export function renomme(proto: CPrototype, name: string): void {
  const { listeProprietaire: list, nom: before } = proto
  proto.nom = name
  // Another construction can have the same name in an old figure.
  if (list.constructions.some(({ nom }) => nom === before)) return
  for (const object of list.col)
    if (object instanceof CImplementationProto && object.nomProto === before) object.nomProto = name
}

/** What cannot stay without a construction: others whose buttons apply it, and buttons of the figure. */
export function emportesAvec(proto: CPrototype): {
  readonly constructions: ReadonlySet<CPrototype>
  readonly objects: Objects
} {
  const { listeProprietaire: list } = proto
  const gone = new Set([proto])
  for (const one of gone)
    for (const other of list.constructions)
      if (other.col.some(object => depDeProto(object, one))) gone.add(other)
  const users = list.col.filter(object => [...gone].some(one => depDeProto(object, one)))
  return { constructions: gone, objects: [...new Set(users.flatMap(user => emportes(list, user)))] }
}
