import { genereNomPourCalcul } from '../calculation/language/names'
import { CCalcul, type CFonc } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { COrdonneeOrigineRep } from '../calculation/objects/frameValues'
import { CMesureX } from '../calculation/objects/measures'
import { CAppelFonction } from '../calculation/tree/calls'
import { CResultatValeur } from '../calculation/tree/references'
import type { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { ClassOf } from '../kernel/model/COb'
import type { Builder, Definition } from '../objects/Builder'
import { CPointImage } from '../objects/display/images'
import { CLieuDePoints } from '../objects/display/loci'
import { CTranslation } from '../objects/display/transformations'
import { CPointDansRepere } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB, type CDroiteAncetre, samePair } from '../objects/geometry/lines'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { existePtAbs, select } from './queries'

/** What can be chosen for the curve of a function. */
export interface CurveOptions {
  /** Ends of the interval; where there is none the curve goes on as far as the axis. */
  readonly a?: CValeur
  readonly b?: CValeur
  /** Names of the point that runs along the axis, of its abscissa and of the function's value there. */
  readonly noms: readonly [string, string, string]
  readonly nombreDePoints: number
  readonly pointLieMasque: boolean
  readonly pointATracerMasque: boolean
  readonly gestionDiscontinuite: boolean
  readonly couleur: RgbaColor
  readonly style: StrokeStyle
  readonly tailleNom: number
}

const motif = PointMotifs.petitRond

/** Adds an object, and computes it for what comes next. */
function add<T extends CElementBase>(r: Builder, type: ClassOf<T>, definition: Definition<T>): T {
  const object = r.add(type, definition)
  r.list.recalcule([object], false)
  return object
}

/** The line through origin and first unit point, which is added where the figure has none. */
function axe(r: Builder, { o, i }: CRepere, { tailleNom, style }: CurveOptions): CDroiteAB {
  const isAxis = (line: CElementBase): line is CDroiteAB =>
    line instanceof CDroiteAB && samePair(line.a, line.b, o, i)
  const found = select(r.list, { kind: ObjectNatures.NDroite }).find(isAxis)
  return found ?? add(r, CDroiteAB, { a: o, b: i, tailleNom, style })
}

/** The ordinate of the axis: where it is not 0, a value that follows when the frame gets another origin. */
function hauteurAxe(r: Builder, rep: CRepere, { noms }: CurveOptions): CValeur {
  const { list } = r
  const zero = new CValeur(list, 0)
  if (rep.ordonneeOrigine.confonduAvec(zero)) return zero
  const isIt = (value: CElementBase) => value instanceof COrdonneeOrigineRep && value.rep === rep
  const found = select(list, { calculation: CalcNatures.NValRep }).find(isIt)
  const nomCalcul = genereNomPourCalcul(list, 'y0', false, noms)
  const height = found ?? add(r, COrdonneeOrigineRep, { rep, nomCalcul })
  return new CValeur(list, new CResultatValeur(list, height))
}

/** The point on the axis at an abscissa, likewise. */
function pointSurAxe(r: Builder, rep: CRepere, abs: CValeur, options: CurveOptions): CPt {
  const ord = hauteurAxe(r, rep, options)
  const { tailleNom } = options
  const found = existePtAbs(rep, abs, ord)
  return found ?? add(r, CPointDansRepere, { rep, abs, ord, tailleNom, decX: 3, motif })
}

/** The ray along the axis from an abscissa on, in the direction from one point to another. */
function demiAxe(
  r: Builder,
  rep: CRepere,
  start: CValeur,
  [or, ex]: readonly [CPt, CPt],
  options: CurveOptions,
): CDemiDroiteOA {
  const antecedent = pointSurAxe(r, rep, start, options)
  const transformation = add(r, CTranslation, { or, ex })
  const { tailleNom } = options
  const a = add(r, CPointImage, { antecedent, transformation, tailleNom, decX: 3, motif })
  return add(r, CDemiDroiteOA, { o: antecedent, a })
}

function porteur(r: Builder, rep: CRepere, options: CurveOptions): CDroiteAncetre {
  const { a, b, style } = options
  if (a && b) {
    const [point1, point2] = [a, b].map(end => pointSurAxe(r, rep, end, options))
    return add(r, CSegment, { point1, point2, style })
  }
  if (a) return demiAxe(r, rep, a, [rep.o, rep.i], options)
  if (b) return demiAxe(r, rep, b, [rep.i, rep.o], options)
  return axe(r, rep, options)
}

/**
 * Adds the curve of a function, with the point that draws it. Whoever calls asks the user about one
 * that cannot be seen (`dansFen`), and takes back all that was added after a no.
 */
export function ajouteCourbe(
  r: Builder,
  rep: CRepere,
  fonction: CFonc,
  options: CurveOptions,
): CLieuDePoints {
  const { list } = r
  const { noms, nombreDePoints, gestionDiscontinuite, couleur, style, tailleNom } = options
  const [nom, nomAbscisse, nomCalcul] = noms
  const droiteLiee = porteur(r, rep, options)
  const [least, most] = [droiteLiee.abscisseMinimale(), droiteLiee.abscisseMaximale()]
  const pointLieGenerateur = add(r, CPointLieDroite, {
    droiteLiee,
    nom,
    tailleNom,
    decY: 3,
    motif,
    masque: options.pointLieMasque,
    // Away from the ends, to be found and dragged
    abscisse: least + (most - least) * (0.1 + 0.8 * Math.random()),
  })
  const measure = { repereAssocie: rep, pointMesure: pointLieGenerateur, nomCalcul: nomAbscisse }
  const x = new CResultatValeur(list, add(r, CMesureX, measure))
  const calcul = new CAppelFonction(list, fonction, x)
  const y = new CResultatValeur(list, add(r, CCalcul, { nomCalcul, calcul }))
  const pointATracer = add(r, CPointDansRepere, {
    rep,
    abs: new CValeur(list, x),
    ord: new CValeur(list, y),
    tailleNom,
    decY: 3,
    motif,
    masque: options.pointATracerMasque,
  })
  return add(r, CLieuDePoints, {
    pointATracer,
    pointLieGenerateur,
    nombreDePoints,
    gestionDiscontinuite,
    couleur,
    style,
  })
}
