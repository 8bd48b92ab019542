import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import {
  CalcNatures,
  generalizeCalcNature,
  generalizePointNature,
  ObjectNatures,
} from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import type { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets, UnitLength } from '../kernel/model/CListeObjets'
import { creePaneVariables } from '../kernel/model/listFields'
import {
  estCalculNomme,
  existeCalculMemeNom,
  existeMemeNomNonIntermediaire,
  existePointOuDroiteMemeNom,
  genereDebutNomPourCalcul,
  genereDebutNomPourPoint,
  genereNomNumerote,
  genereNomPourPointOuDroite,
  hasElementOfTag,
} from '../kernel/model/listNames'
import { create, isOfClass } from '../kernel/model/record'

const { NObjNommable, NTtObj } = ObjectNatures
const { NMesureLongueur, NVariable } = CalcNatures

type Sources = readonly CElementBase[]

export const isNameable = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(NObjNommable)
export const isCalculation = (object: CElementBase): object is CCalculAncetre =>
  estCalculNomme(object)

/** The first objects of a construction: what it is to be given. */
export const slotsOf = (proto: CPrototype) =>
  proto.col.slice(0, proto.nbObjSources) as CElementGenerique[]

/** One application of a construction: its header, and the objects added behind it. */
export interface Application {
  readonly proto: CPrototype
  readonly header: CImplementationProto
  readonly objects: readonly CElementBase[]
}

/**
 * Adds copies of a construction's objects to a figure, built on the chosen sources. After the last
 * of `mostFinals` results the rest of the construction is left out.
 */
function copie(
  list: CListeObjets,
  proto: CPrototype,
  sources: Sources,
  mostFinals = Number.POSITIVE_INFINITY,
): Application {
  if (sources.length !== proto.nbObjSources)
    throw new Error(`${proto.nom}: ${sources.length} sources`)
  // It could be drawn, but the figure could not be read again.
  const wrong = sources.find((source, i) => !peutServir(slotsOf(proto)[i], source))
  if (wrong) throw new Error(`${proto.nom}: ${wrong.className}`)
  slotsOf(proto).forEach((slot, i) => {
    slot.elementAssocie = sources[i]
  })
  const header = create(CImplementationProto, list, {
    nomProto: proto.nom,
    listeSources: [...sources],
  })
  list.add(header)
  proto.listePourImplementation = list
  list.enApplication = true
  proto.indicePremierObjetPourImplementation = list.longueur()
  const objects: CElementBase[] = []
  let finals = 0
  try {
    for (const entry of proto.col.slice(proto.nbObjSources)) {
      const object = entry.getClone(proto, list)
      object.estElementFinal = entry.estElementFinal
      object.impProto = header
      list.add(object)
      objects.push(object)
      if (entry.estElementFinal && ++finals >= mostFinals) break
    }
  } finally {
    proto.listePourImplementation = null
    list.enApplication = false
    for (const slot of slotsOf(proto)) slot.elementAssocie = null
  }
  header.nbFinaux = finals
  header.nbIntermediaires = objects.length - finals
  list.initialiseDependances()
  return { proto, header, objects }
}

/** Their random values are new, those of the functions that they call are the figure's. */
function calculePremiereFois(list: CListeObjets, objects: readonly CElementBase[]): void {
  for (const object of objects) object.nouveauTirage()
  list.recalcule(objects, false)
}

/** Points and lines that a construction shows by name, and that have none yet. */
function sourcesSansNom({ proto, header }: Application): [CElementGraphique, string][] {
  return slotsOf(proto).flatMap(({ nom }, i) => {
    const source = header.listeSources[i] as CElementBase
    return nom !== '' && isNameable(source) && source.nom === '' ? [[source, nom]] : []
  })
}

/** A free name that begins like another; a line can have its name in parentheses. */
export function nomVoisin(list: CListeObjets, name: string): string {
  if (!name.startsWith('(')) return genereNomPourPointOuDroite(list, name[0])
  const free = genereNomNumerote(name[1], false, inside =>
    existePointOuDroiteMemeNom(list, null, `(${inside})`),
  )
  return `(${free})`
}

/**
 * Applies a construction to chosen objects: everything gets a name of its own in the figure. The
 * caller displays the new objects.
 */
export function implemente(
  list: CListeObjets,
  proto: CPrototype,
  sources: Sources,
  tailleNom: number,
): Application {
  const application = copie(list, proto, sources)
  const { objects } = application
  for (const [source, name] of sourcesSansNom(application)) {
    source.donneNom(nomVoisin(list, name))
    const svg = list.documentProprietaire?.svg
    if (svg && source.g !== null && !source.nomMasque) source.updateName(svg, true)
  }
  const points: [CElementGraphique, string][] = []
  const values: [CCalculAncetre, string][] = []
  objects.forEach((object, i) => {
    const tag = (proto.col[proto.nbObjSources + i] as CElementGraphique).tag ?? ''
    if (tag !== '')
      (object as CElementGraphique).tag = hasElementOfTag(list, tag, object)
        ? `${tag}#${proto.nbObjSources + i}`
        : tag
    if (isNameable(object)) {
      if (object.estElementFinal) object.tailleNom = tailleNom
      if (object.nom === '' || !existeMemeNomNonIntermediaire(list, object, object.nom)) return
      points.push([object, object.nom])
      object.donneNom('')
    } else if (isCalculation(object)) {
      const name = object.getNom()
      if (name === '' || !existeCalculMemeNom(list, object, name)) return
      values.push([object, name])
      object.donneNom('')
    } else if (object.estDeNatureCalcul(NMesureLongueur))
      list.pointeurLongueurUnite ??= object as UnitLength
  })
  for (const [point, old] of points) point.donneNom(nomVoisin(list, old))
  // Steps keep names that the figure does not show as taken.
  const own = objects.filter(isCalculation).map(object => object.getNom())
  for (const [value, old] of values) {
    const stem = TextTools.premiersCaracteresNonChiffres(old)
    const name = genereNomPourCalcul(list, stem, false, own)
    value.donneNom(name)
    own.push(name)
  }
  list.initialiseDependances()
  for (const object of objects) object.metAJour()
  calculePremiereFois(list, objects)
  if (objects.some(object => object.estElementFinal && object.estDeNatureCalcul(NVariable)))
    creePaneVariables(list)
  return application
}

/** One application among many, named by `nommeApplications` when all are made. */
export function implementeUneFois(
  list: CListeObjets,
  proto: CPrototype,
  sources: Sources,
  mostFinals?: number,
): Application {
  const application = copie(list, proto, sources, mostFinals)
  calculePremiereFois(list, application.objects)
  return application
}

/** The results of an application, or of a construction: drawn objects and calculations. */
export function finauxDe({ objects }: Pick<Application, 'objects'>): CElementBase[] {
  return objects.filter(
    object =>
      object.estElementFinal &&
      (object.estDeNature(NTtObj) || object.getNatureCalcul() !== CalcNatures.NAucunCalcul),
  )
}

/** Whether an object can be all that the construction uses a source as. */
const peutServir = ({ roles }: CElementGenerique, object: CElementBase): boolean =>
  [...roles].every(role => isOfClass(object, role))

/** Whether an object is of the kind that a source stands for, and can be used like it. */
export const convient = (slot: CElementGenerique, object: CElementBase): boolean =>
  (slot.natCal.isZero()
    ? object.estDeNature(generalizePointNature(slot.natureGraphique))
    : object.estDeNatureCalcul(generalizeCalcNature(slot.natCal))) && peutServir(slot, object)

/**
 * Whether results of a construction, from one on, are of the kinds that another one takes from its
 * slot `fixed` on. Where there are too few results, nothing is asked of the last slots.
 */
export function enchainable(
  proto: CPrototype,
  first: number,
  next: CPrototype,
  fixed: number,
): boolean {
  const results = finauxDe({ objects: proto.col }).slice(first)
  return slotsOf(next)
    .slice(fixed)
    .every((slot, i) => results[i] === undefined || convient(slot, results[i]))
}

/**
 * Names the objects of successive applications: points and lines A1, A2, … over all of them, each
 * calculation of the construction after its own stem with the number of its application, or all
 * calculations a0, a1, … where applications branch out.
 */
export function nommeApplications(
  list: CListeObjets,
  applications: readonly Application[],
  branching: boolean,
): void {
  const last = applications[0].header.index - 1
  const unnamed = new Set<CElementBase>()
  for (const [source] of applications.flatMap(sourcesSansNom)) {
    if (source.index > last) unnamed.add(source)
    else if (source.nom === '') source.donneNom(genereDebutNomPourPoint(list, last))
  }
  const prefix = genereDebutNomPourPoint(list, last)
  const common = genereDebutNomPourCalcul(list, '', last, [])
  const stems = new Map<number, string>()
  const stemOf = (i: number, name: string) => {
    if (!stems.has(i)) {
      const start = TextTools.premiersCaracteresNonChiffresNonPrime(name)
      stems.set(i, genereDebutNomPourCalcul(list, start, last, [...stems.values()]))
    }
    return stems.get(i)
  }
  let points = 0
  let values = 0
  applications.forEach((application, n) => {
    application.objects.forEach((object, i) => {
      if (isNameable(object)) {
        // Nobody gave it a name: it has one only because the next application uses it by name.
        if (unnamed.has(object)) object.nomMasque = true
        if (object.nom !== '' || unnamed.has(object)) object.donneNom(prefix + ++points)
      } else if (isCalculation(object) && object.getNom() !== '') {
        object.donneNom(branching ? common + values++ : `${stemOf(i, object.getNom())}${n + 1}`)
      }
    })
  })
  list.initialiseDependances()
  for (const { objects } of applications) for (const object of objects) object.metAJour()
}
