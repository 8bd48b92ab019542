import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from '../calculation/objects/frameValues'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { lookChanged } from '../kernel/model/listDisplay'
import { genereNomPourPoint, genereNomPourPointOuDroite } from '../kernel/model/listNames'
import { isCalculation } from '../objects/constructions'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CLieuDiscretDeBase } from '../objects/display/discreteLoci'
import { CLieuDeBase } from '../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
import { CDemiPlan, CSurface } from '../objects/display/surfaces'
import { CArcDeCercleAncetre } from '../objects/geometry/arcs'
import { CCercle } from '../objects/geometry/circles'
import { CDemiDroite, CDroite, CDroiteAncetre } from '../objects/geometry/lines'
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { CPt } from '../objects/geometry/points'
import { CLignePolygonaleAncetre } from '../objects/geometry/polygons'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment } from '../objects/geometry/segments'
import { CMacro } from '../objects/macros/CMacro'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CImage } from '../objects/texts/CImage'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { getNom } from './describe/composedNames'
import { type ModelClass, operation } from './operation'
import { T } from './sentence'

/** How descriptions call an object that has no name; a number follows. */
export const debutNomAutomatique = operation<[], string>(() => '')

const beginnings: readonly (readonly [ModelClass<CElementBase>, () => string])[] = [
  [CPt, () => T.rpt],
  [CDroiteAncetre, () => T.rdt],
  [CDemiDroite, () => T.rdd],
  [CSegment, () => 'seg'],
  [CCercle, () => T.rcerc],
  [CArcDeCercleAncetre, () => T.rarc],
  [CMarqueAngleAncetre, () => T.rma],
  [CMarqueSegment, () => T.rmseg],
  [CSurface, () => T.Surf],
  [CDemiPlan, () => T.rdplan],
  [CLieuDeBase, () => T.rlieu],
  [CLieuDiscretDeBase, () => T.rlieud],
  [CLieuObjetAncetre, () => T.rlieuOb],
  [CGrapheSuiteRec, () => T.rgsr],
  [CGrapheSuiteRecComplexe, () => T.rgsc],
  [CCommentaire, () => T.rcom],
  [CLatex, () => T.rlat],
  [CImage, () => T.rim],
  [CEditeurFormule, () => T.redit],
  [CValeurAffichee, () => T.raffval],
  [CMacro, () => T.rmac],
  [CAbscisseOrigineRep, () => 'absor'],
  [COrdonneeOrigineRep, () => 'ordor'],
  [CUnitexRep, () => 'uxrep'],
  [CUniteyRep, () => 'uyrep'],
  [CAbsMaxRep, () => 'absMax'],
  [CAbsMinRep, () => 'absMin'],
  [COrdMaxRep, () => 'ordMax'],
  [COrdMinRep, () => 'ordMin'],
]
for (const [type, beginning] of beginnings) debutNomAutomatique.for(type, beginning)

const { NTtObj, NObjNommable, NTtPoint, NDroite } = ObjectNatures

/** Up to these sizes a figure gets the names that a user would choose; searching them takes time. */
const mostUnnamed = 100
const mostObjects = 500

/** Font size of these names in the figure. */
const tailleNom = 13

/**
 * Names those of some objects of a list that have no name, so that descriptions can refer to them,
 * and returns those. The same figure always gets the same names.
 */
export function genereNoms(
  list: CListeObjets,
  objects: readonly CElementBase[] = list.col,
): CElementBase[] {
  const unnamed = objects.filter(object => getNom(object) === '')
  const small = unnamed.length <= mostUnnamed && list.longueur() <= mostObjects
  const counts = new Map<string, number>()
  const numbered = (beginning: string) => {
    const n = (counts.get(beginning) ?? 0) + 1
    counts.set(beginning, n)
    return beginning + n
  }
  const nameFor = (object: CElementBase) => {
    if (small && object.estDeNature(NTtPoint)) return genereNomPourPoint(list, true)
    if (small && object.estDeNature(NDroite))
      return genereNomPourPointOuDroite(list, 'd', true, true)
    const beginning = debutNomAutomatique(object)
    return beginning === '' ? '' : numbered(beginning)
  }
  for (const object of unnamed) {
    if (object.estDeNature(NTtObj)) {
      object.donneNom(nameFor(object))
      Object.assign(object, { nomMasque: false, tailleNom })
    } else if (isCalculation(object)) object.donneNom(nameFor(object))
  }
  return unnamed
}

const fields = ['nom', 'nomCalcul', 'nomMasque', 'tailleNom'] as const
type Label = Partial<Record<(typeof fields)[number], unknown>>

const labelOf = (object: Label): Label =>
  Object.fromEntries(fields.filter(field => field in object).map(field => [field, object[field]]))

/** Gives objects other labels, but for what has changed since they had the first ones. */
function relabel(objects: readonly Label[], from: readonly Label[], to: readonly Label[]): void {
  objects.forEach((object, i) => {
    for (const field of fields)
      if (from[i][field] !== to[i][field] && object[field] === from[i][field])
        object[field] = to[i][field]
  })
}

/**
 * Gives and shows names for as long as objects are listed; the result takes them back. Files and
 * steps that are recorded meanwhile do not hold them, and what the user changes stays.
 */
export function nommePourUnTemps(
  list: CListeObjets,
  named: readonly CElementBase[] = list.col,
): () => void {
  const objects = [...named] as (CElementBase & Label)[]
  const nameable = objects.filter(object => object.estDeNature(NObjNommable))
  const before = objects.map(labelOf)
  genereNoms(list, objects)
  for (const object of nameable) object.nomMasque = false
  const after = objects.map(labelOf)
  const show = () => {
    const svg = list.documentProprietaire?.svg
    if (!svg) return
    for (const object of nameable) {
      if (object.hasgElement) object.updateName(svg, true)
      if (object.hasDuplicate) lookChanged(object)
    }
  }
  show()
  const names = {
    suspend() {
      relabel(objects, after, before)
      return () => relabel(objects, before, after)
    },
  }
  list.passagers.add(names)
  return () => {
    list.passagers.delete(names)
    relabel(objects, after, before)
    show()
  }
}

/** The points and lines whose names an object is called by. */
export const nommesPour = operation<[], readonly CElementGraphique[]>(() => [])
nommesPour.for([CPt, CDroite], object => [object])
nommesPour.for(CSegment, ({ point1, point2 }) => [point1, point2])
nommesPour.for(CLignePolygonaleAncetre, line => [...new Set(line.colPoints)])

/** A free name such as users give. */
export const genereNomPour = (object: CElementGraphique): string =>
  object.estDeNature(NTtPoint)
    ? genereNomPourPoint(object.listeProprietaire)
    : genereNomPourPointOuDroite(object.listeProprietaire, 'D')
