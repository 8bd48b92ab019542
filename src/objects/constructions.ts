import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import type { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets, UnitLength } from '../kernel/model/CListeObjets'
import {
  determineDependancesCommentaires,
  existeCalculMemeNom,
  existeMemeNomNonIntermediaire,
  genereDebutNomPourCalcul,
  genereDebutNomPourPoint,
  genereNomPourPointOuDroite,
  hasElementOfTag,
  reconstruitChainesCalcul,
  type TextWithValues,
} from '../kernel/model/listNames'
import { create } from '../kernel/model/record'

const { NObjNommable, NTtObj, NComouLatex } = ObjectNatures
const { NTtCalcNomme, NMesureLongueur, NTteValPourComDyn } = CalcNatures

type Sources = readonly CElementBase[]

const isNameable = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(NObjNommable)
const isCalculation = (object: CElementBase): object is CCalculAncetre =>
  object.estDeNatureCalcul(NTtCalcNomme)

/** The first objects of a construction: what it is to be given. */
export const slotsOf = (proto: CPrototype) =>
  proto.col.slice(0, proto.nbObjSources) as CElementGenerique[]

/** One application of a construction: its header, and the objects added behind it. */
export interface Application {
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
  slotsOf(proto).forEach((slot, i) => {
    slot.elementAssocie = sources[i]
  })
  const header = create(CImplementationProto, list, { nomProto: proto.nom, listeSources: sources })
  list.add(header)
  proto.listePourImplementation = list
  proto.indicePremierObjetPourImplementation = list.longueur()
  const objects: CElementBase[] = []
  let finals = 0
  try {
    for (const entry of proto.col.slice(proto.nbObjSources)) {
      const object = entry.getClone(proto, list)
      object.estElementFinal = entry.estElementFinal
      object.impProto = header
      list.add(object)
      if (object.estDeNature(NTtObj))
        (object as CElementGraphique).id = `${list.id}#${object.index}`
      objects.push(object)
      if (entry.estElementFinal && ++finals >= mostFinals) break
    }
  } finally {
    proto.listePourImplementation = null
    for (const slot of slotsOf(proto)) slot.elementAssocie = null
  }
  header.nbFinaux = finals
  header.nbIntermediaires = objects.length - finals
  list.initialiseDependances()
  return { header, objects }
}

/** Points and lines that the construction shows by name must have one. */
function nommeSources(
  proto: CPrototype,
  sources: Sources,
  name: (slotName: string) => string,
): void {
  slotsOf(proto).forEach((slot, i) => {
    const source = sources[i]
    if (slot.nom !== '' && isNameable(source) && source.nom === '') source.donneNom(name(slot.nom))
  })
}

const texts = (objects: readonly CElementBase[]) =>
  objects.filter(object => object.estDeNature(NComouLatex)) as TextWithValues[]

/**
 * Applies a construction to chosen objects: everything gets a name of its own in the figure, and
 * texts follow the new names. The caller displays the new objects.
 */
export function implemente(
  list: CListeObjets,
  proto: CPrototype,
  sources: Sources,
  tailleNom: number,
): Application {
  nommeSources(proto, sources, name => genereNomPourPointOuDroite(list, name[0]))
  const application = copie(list, proto, sources)
  const { objects } = application
  const renamed = new Map<CElementBase, string>()
  objects.forEach((object, i) => {
    const tag = (proto.col[proto.nbObjSources + i] as CElementGraphique).tag ?? ''
    if (tag !== '')
      (object as CElementGraphique).tag = hasElementOfTag(list, tag, object)
        ? `${tag}#${proto.nbObjSources + i}`
        : tag
    if (isNameable(object)) {
      if (object.estElementFinal) object.tailleNom = tailleNom
      if (object.nom === '' || !existeMemeNomNonIntermediaire(list, object, object.nom)) return
      renamed.set(object, object.nom)
      object.donneNom('')
    } else if (isCalculation(object)) {
      const name = object.getNom()
      if (name !== '' && existeCalculMemeNom(list, object, name)) {
        renamed.set(object, name)
        object.donneNom('')
      } else if (list.pointeurLongueurUnite === null && object.estDeNatureCalcul(NMesureLongueur))
        list.pointeurLongueurUnite = object as CElementBase as UnitLength
    }
  })
  const own = texts(objects)
  const rename = (old: string, name: string) => {
    for (const text of own) text.remplaceNomValeurDynamique(old, name)
  }
  const given: string[] = []
  for (const [object, old] of renamed) {
    if (isNameable(object)) object.donneNom(genereNomPourPointOuDroite(list, old[0]))
    else {
      const stem = TextTools.premiersCaracteresNonChiffres(old)
      const name = genereNomPourCalcul(list, stem, false, given)
      given.push(name)
      ;(object as CCalculAncetre).donneNom(name)
      rename(old, name)
    }
  }
  slotsOf(proto).forEach((slot, i) => {
    if (slot.nom !== '' && sources[i].estDeNatureCalcul(NTteValPourComDyn))
      rename(slot.nom, sources[i].getNom())
  })
  reconstruitChainesCalcul(list)
  for (const object of objects) object.metAJour()
  list.recalcule(objects, true)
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
  list.recalcule(application.objects, true)
  return application
}

/** The results of an application: drawn objects and calculations. */
export function finauxDe({ objects }: Application): CElementBase[] {
  return objects.filter(
    object =>
      object.estElementFinal &&
      (object.estDeNature(NTtObj) || object.getNatureCalcul() !== CalcNatures.NAucunCalcul),
  )
}

/**
 * Names the objects of successive applications: points and lines A1, A2, … over all of them, each
 * calculation of the construction after its own stem with the number of its application.
 */
export function nommeApplications(
  list: CListeObjets,
  proto: CPrototype,
  applications: readonly Application[],
): void {
  const last = applications[0].header.index - 1
  const sources = applications[0].header.listeSources as Sources
  nommeSources(proto, sources, () => genereDebutNomPourPoint(list, last))
  const stems = new Map<CElementBase, string>()
  const prefix = genereDebutNomPourPoint(list, last)
  let points = 0
  applications.forEach(({ objects }, n) => {
    objects.forEach((object, i) => {
      const entry = proto.col[proto.nbObjSources + i]
      if (isNameable(object) && (entry as CElementGraphique).nom !== '')
        object.donneNom(prefix + ++points)
      else if (isCalculation(object) && object.getNom() !== '') {
        const old = object.getNom()
        if (!stems.has(entry)) {
          const stem = TextTools.premiersCaracteresNonChiffresNonPrime(old)
          stems.set(entry, genereDebutNomPourCalcul(list, stem, last, [...stems.values()]))
        }
        object.donneNom(`${stems.get(entry)}${n + 1}`)
        for (const text of texts(objects.slice(i)))
          text.remplaceNomValeurDynamique(old, object.getNom())
      }
    })
  })
  reconstruitChainesCalcul(list)
  determineDependancesCommentaires(list)
  for (const { objects } of applications) for (const object of objects) object.metAJour()
}
