import type { CValeur } from '../calculation/objects/CValeur'
import { CUnitexRep } from '../calculation/objects/frameValues'
import { CLongueur } from '../calculation/objects/measures'
import { RgbaColor } from '../kernel/base/colors'
import { ArrowStyles, PointMotifs } from '../kernel/base/styles'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CListeObjets, UnitLength } from '../kernel/model/CListeObjets'
import { getDimf } from '../kernel/model/listDisplay'
import type { Builder } from '../objects/Builder'
import { implemente } from '../objects/constructions'
import { CPointImage } from '../objects/display/images'
import { CHomothetie } from '../objects/display/transformations'
import { CCercleOA } from '../objects/geometry/circles'
import { CDroiteDirectionFixe, CDroitePerpendiculaire } from '../objects/geometry/derivedLines'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteCercle, CPointLieBipoint } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CVecteur } from '../objects/geometry/segments'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CLatex } from '../objects/texts/CLatex'
import { choisitLongueurUnite } from './order'

/** What can be chosen for a new frame. */
export interface FrameOptions {
  readonly quadrillageHorizontal?: boolean
  readonly quadrillageVertical?: boolean
  readonly pointilles?: boolean
  /** Names of the origin and of the unit points. */
  readonly points?: readonly [string, string, string]
  /** Names of the unit vectors, which are drawn only if they have one. */
  readonly vecteurs?: readonly [string, string]
  readonly abscisseOrigine?: CValeur
  readonly ordonneeOrigine?: CValeur
  readonly uniteX?: CValeur
  readonly uniteY?: CValeur
  /** Graduations will stand at the unit points instead of their names. */
  readonly gradue?: boolean
}

const motif = PointMotifs.petitRond

/**
 * What all frames begin with: the origin in the middle, a level line through it, the first unit point
 * and the first axis. The offsets are those of the two names.
 */
function commence(
  r: Builder,
  { points: [nomO, nomI] = ['O', 'I', 'J'], gradue: nomMasque = false }: FrameOptions,
  [offsetO, offsetI]: readonly [number, number],
  abscisse: number,
  tag = '',
) {
  const { x, y } = getDimf(r.list)
  const o = r.add(CPointBase, { x: x / 2, y: y / 2, nom: nomO, decX: offsetO, motif })
  const level = { a: o, droiteHorizontale: true, longueurVecteur: 1, masque: true }
  const droiteLiee = r.add(CDroiteDirectionFixe, level)
  const i = r.add(CPointLieDroite, {
    droiteLiee,
    abscisse,
    nom: nomI,
    nomMasque,
    decX: offsetI,
    motif,
  })
  return { o, i, level: droiteLiee, axis: r.add(CDroiteAB, { a: o, b: i, tag }) }
}

/** How the second unit point shows. */
function second({ points, gradue }: FrameOptions, decX: number, decY = 0) {
  return { nom: points?.[2] ?? 'J', nomMasque: gradue ?? false, decX, decY, motif }
}

/** A unit vector with its name. */
function vecteur(r: Builder, o: CPt, end: CPt, name: string, decX: number, decY: number): void {
  if (name === '') return
  r.add(CVecteur, { point1: o, point2: end, motifFleche: ArrowStyles.FlecheCourtePleine })
  r.add(CLatex, {
    chaineCommentaire: `\\vec{${name}}`,
    pointLie: end,
    decX,
    decY,
    alignementHorizontal: CAffLiePt.alignHorRight,
    alignementVertical: CAffLiePt.alignVerTop,
  })
}

/** Dots of a grid are darker than its lines: there is less of them. */
export const gridColors = {
  dots: new RgbaColor(164, 164, 164),
  lines: new RgbaColor(230, 230, 230),
}

/** The frame on its three points, whose first unit becomes the unit length of the figure. */
function finitRep(r: Builder, o: CPt, i: CPt, j: CPt, options: FrameOptions): CRepere {
  const { quadrillageHorizontal = false, quadrillageVertical = false, pointilles = false } = options
  const grid = quadrillageHorizontal || quadrillageVertical
  const rep = r.add(CRepere, {
    o,
    i,
    j,
    quadrillageHorizontal,
    quadrillageVertical,
    pointilles,
    tag: 'rep',
    abscisseOrigine: options.abscisseOrigine ?? r.value('0'),
    ordonneeOrigine: options.ordonneeOrigine ?? r.value('0'),
    uniteX: options.uniteX ?? r.value('1'),
    uniteY: options.uniteY ?? r.value('1'),
    couleur: pointilles && !grid ? gridColors.dots : gridColors.lines,
  })
  r.add(CUnitexRep, { rep, nomCalcul: 'unit' })
  const transformation = r.add(CHomothetie, { centre: o, rapport: r.value('1/unit') })
  const one = r.add(CPointImage, {
    antecedent: i,
    transformation,
    nom: 'W"',
    masque: true,
    motif: PointMotifs.rond,
  })
  const length = r.add(CLongueur, { point1: o, point2: one })
  choisitLongueurUnite(r.list, length)
  const [u, v] = options.vecteurs ?? ['', '']
  vecteur(r, o, i, u, -10, 2)
  vecteur(r, o, j, v, -8, 5)
  return rep
}

// Callers find the unit points by their rank among the points of the figure.

/** Unit points at the same distance on perpendicular axes. */
export function ajouteRepereOrthonormal(r: Builder, options: FrameOptions = {}): CRepere {
  const { o, i, axis } = commence(r, options, [-12, -6], getDimf(r.list).y / 20)
  const d = r.add(CDroitePerpendiculaire, { a: o, d: axis })
  const c = r.add(CCercleOA, { o, a: i, masque: true })
  const ptBipoint = r.add(CIntDroiteCercle, { d, c })
  r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint: 1, masque: true, motif })
  const j = r.add(CPointLieBipoint, {
    ptBipoint,
    indiceDansBipoint: 2,
    ...second(options, -12, -4),
  })
  return finitRep(r, o, i, j, options)
}

/** Perpendicular axes, each with a unit of its own. */
export function ajouteRepereOrthogonal(r: Builder, options: FrameOptions = {}): CRepere {
  const { x, y } = getDimf(r.list)
  const { o, i, level } = commence(r, options, [-12, -6], x / 20)
  const droiteLiee = r.add(CDroitePerpendiculaire, { a: o, d: level, masque: true })
  const j = r.add(CPointLieDroite, { droiteLiee, abscisse: -y / 15, ...second(options, -11) })
  r.add(CDroiteAB, { a: o, b: j })
  return finitRep(r, o, i, j, options)
}

/** The second unit point is free. */
export function ajouteRepereOblique(r: Builder, options: FrameOptions = {}): CRepere {
  const { x, y } = getDimf(r.list)
  const { o, i } = commence(r, options, [-17, -10], x / 20)
  const at = { x: x / 2 + x / 80, y: y / 2 - y / 30 }
  const j = r.add(CPointBase, { ...at, ...second(options, -11, -4) })
  r.add(CDroiteAB, { a: o, b: j })
  return finitRep(r, o, i, j, options)
}

/** Unit points at the same distance, at any angle. */
export function ajouteRepereObliqueNorme(r: Builder, options: FrameOptions = {}): CRepere {
  const { o, i } = commence(r, options, [-17, -10], getDimf(r.list).x / 20, 'xaxis')
  const cercleLie = r.add(CCercleOA, { o, a: i, masque: true })
  const j = r.add(CPointLieCercle, { cercleLie, abscisse: Math.PI / 3, ...second(options, -12) })
  r.add(CDroiteAB, { a: o, b: j, tag: 'yaxis' })
  return finitRep(r, o, i, j, options)
}

/** Applies the construction of a unit length: two points and what joins them, the length last. */
export function ajouteLongueurUnite(list: CListeObjets, construction: CPrototype): void {
  const { header, objects } = implemente(list, construction, [], 16)
  for (const point of [objects[0], objects[2]] as CPt[]) point.tailleNom = 14
  header.nomProto = 'LongUnite'
  choisitLongueurUnite(list, objects.at(-1) as UnitLength)
}
