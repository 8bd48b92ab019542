import { objectKindText } from '../kernel/base/kindNames'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CLieuDeBase } from '../objects/display/loci'
import { CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import type { CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CSegment } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { coincideAvec } from './coincidence'
import { operation } from './operation'
import { straightKind } from './straightCurve'

const { NObjNommable, NTtPoint, NDroite, NSegment, NDemiDroite, NCercle, NArc, NPolygone } =
  ObjectNatures
const { NLigneBrisee, NVecteur, NTtObjPourTransf, NComouLatex } = ObjectNatures

/**
 * The points whose names tell which object is meant, wherever and however large it is drawn. Whoever has a row
 * here needs one in `isometry`.
 */
export const pointsNommants = operation<[], readonly CPt[]>(() => [])
pointsNommants.for(CPolygone, ({ colPoints }) => colPoints.slice(0, -1))
pointsNommants.for(CSegment, ({ point1, point2 }) => [point1, point2])
pointsNommants.for([CCercleOA, CCercleOAB, CCercleOR], ({ o }) => [o])

/** Whether an answer is right wherever it lies, if it has the same names and lengths. */
export const isIso = ({ intitule }: Pick<CMacroApparition, 'intitule'>): boolean =>
  intitule === '#SolutionIso#'

/** Whether the names of its points tell an object from all others. */
function isNamed(object: CElementBase): boolean {
  const points = pointsNommants(object)
  return points.length > 0 && points.every(({ nom }) => nom !== '')
}

function isSolution(macro: CMacroApparition): boolean {
  const { intitule, listeAssociee: targets } = macro
  // Of nothing, everything would be found.
  if (targets.length === 0) return false
  return isIso(macro) ? targets.every(isNamed) : intitule === '#Solution#'
}

/** Why nobody could solve an exercise whose button, by its title, asks for an object; null where it can be done. */
export function whyUnsolvable(
  button: Pick<CMacroApparition, 'intitule'>,
  object: CElementBase,
): TextKey | null {
  if (isIso(button)) return isNamed(object) ? null : 'SolutionIsoImp'
  const isJudged = !object.existe || coincideAvec(object, object)
  return button.intitule === '#Solution#' && !isJudged ? 'SolutionImp' : null
}

/** The button that shows what is to be constructed: it makes an exercise of a figure. */
export function getMacroPourConst(list: CListeObjets): CMacroApparition | null {
  const found = list.col.find(object => object instanceof CMacroApparition && isSolution(object))
  return (found as CMacroApparition | undefined) ?? null
}

/** The kinds of object that transformations take besides points, as the solution's comment names them. */
const named = {
  droite: NDroite,
  segment: NSegment,
  demidroite: NDemiDroite,
  cercle: NCercle,
  arc: NArc,
  polygone: NPolygone,
  lignebrisee: NLigneBrisee,
}

/** What a figure lets transformations take: all that they can, where it holds no solution. */
export function natPourImages(list: CListeObjets, onlyPoints: boolean): NatureMask {
  const solution = getMacroPourConst(list)
  if (solution === null) return onlyPoints ? NTtPoint : NTtObjPourTransf
  const kinds = Object.entries(named).filter(([name]) =>
    solution.commentaireMacro.includes(`#${name}`),
  )
  return NatureMask.or(NTtPoint, ...kinds.map(([, kind]) => kind))
}

/** The text that says what is to be done: the last that was given, where the solution's comment says so. */
export function getEnonce(list: CListeObjets, first: number): CElementGraphique | null {
  if (!getMacroPourConst(list)?.commentaireMacro.includes('#Enonce')) return null
  return list.col.slice(0, first).findLast(object => object.estDeNature(NComouLatex)) ?? null
}

/** The name that a target must have, "" for any. */
export const requiredName = (target: CElementBase): string =>
  target.estDeNature(NObjNommable) ? target.nom : ''

/** The names that a pupil, whose objects begin at `first`, still has to give. */
export function getMissingNames(list: CListeObjets, first: number): readonly string[] {
  const targets = getMacroPourConst(list)?.listeAssociee ?? []
  const required = targets.flatMap(target => {
    const own = requiredName(target)
    if (own !== '') return [own]
    const hidden = pointsNommants(target).filter(({ masque, nom }) => masque && nom !== '')
    return hidden.map(({ nom }) => nom)
  })
  const given = new Set(
    list.col
      .slice(first)
      .filter(({ existe }) => existe)
      .map(requiredName),
  )
  return [...new Set(required)].filter(name => !given.has(name))
}

/** The kind of an object; a curve that is a line, a ray or a segment is of both kinds. */
function kindOf(object: CElementBase): NatureMask {
  const kind = object.getNature()
  const line = object instanceof CLieuDeBase ? straightKind(object) : null
  return line === null ? kind : NatureMask.or(kind, line)
}

/** What can be the answer where a kind is wanted: any point for a point, and an arrow for a segment. */
function answering(wanted: NatureMask): NatureMask {
  if (wanted.isOfNature(NTtPoint)) return NTtPoint
  return wanted.isOfNature(NSegment) ? NatureMask.or(wanted, NVecteur) : wanted
}

/** The kinds of object of which a pupil has not constructed any yet. */
export function getMissingTypes(list: CListeObjets, first: number): readonly string[] {
  const macro = getMacroPourConst(list)
  if (macro === null) return []
  const built = list.col.slice(first).filter(({ existe }) => existe)
  const missing = macro.listeAssociee.filter(target => {
    // Its sides are as good.
    if (isIso(macro) && target instanceof CPolygone) return false
    const wanted = answering(kindOf(target))
    // No curve can be given a name that is asked for.
    const hasName = requiredName(target) !== ''
    return !built.some(one => (hasName ? one.getNature() : kindOf(one)).isOfNature(wanted))
  })
  return [...new Set(missing.map(target => objectKindText(kindOf(target))))]
}
