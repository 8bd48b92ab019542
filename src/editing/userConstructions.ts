import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { convient, slotsOf } from '../objects/constructions'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { depDeProto, estIterable, premiereLongueur } from './applicable'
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

/** Some objects of a list, with what they are built on, and then the others, each part in the list's order. */
function enTete(objects: Objects, first: Objects): Objects {
  const ahead = objects.filter(each => first.some(one => one === each || one.depDe(each)))
  return [...new Set([...ahead, ...objects])]
}

/** How many sources must stay the same when a construction is applied to its own results. */
function fixesPourIterer(proto: CPrototype): number {
  const { nbObjSources: count } = proto
  const fixed = Array.from({ length: count }, (_, k) => k).find(k => estIterable(proto, k))
  return fixed ?? count
}

/**
 * A construction of the user's own, from objects of the figure: a free point or a variable that is a
 * source and a result is made anew each time. All stands in the order of the figure, unless its results
 * can only be sources again in another one: the triangle was drawn before the midpoints of its sides.
 */
export function construit(list: CListeObjets, sources: Objects, results: Objects): CPrototype {
  const wanted = new Set(results)
  const shown = results.flatMap(text => (text instanceof CCommentaire ? text.listValDynUsed : []))
  const needed = new Set([...results, ...shown])
  const steps = new Set([...listeIntermediaires(list, new Set(sources), needed), ...shown])
  const given = dansLOrdreDesSources(sources.filter(source => !wanted.has(source)))
  const made = list.col.filter(
    object => wanted.has(object) || (steps.has(object) && !given.includes(object)),
  )
  const { graph, mixtes, calc } = CPrototype
  const numbers = given.filter(isNumeric).length
  const nature = numbers === 0 ? graph : numbers === given.length ? calc : mixtes
  const inOrder = (order: Objects) => {
    const [objects, finals] = [new CListeObjets(), new CListeObjets()]
    for (const object of [...given, ...order]) objects.add(object)
    for (const object of order) if (wanted.has(object)) finals.add(object)
    return CPrototype.fromFigure(list, nature, given.length, objects, finals)
  }
  const proto = inOrder(made)
  // A length that becomes the unit of a figure stays before all that is measured in it.
  if (premiereLongueur(proto) !== null) return proto
  const again = made.filter(
    object => wanted.has(object) && slotsOf(proto).some(slot => convient(slot, object)),
  )
  const other = inOrder(enTete(made, again))
  return fixesPourIterer(other) < fixesPourIterer(proto) ? other : proto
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
