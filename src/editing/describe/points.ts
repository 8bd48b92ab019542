/*
 * Describes points by how they are built: free, linked to a line or circle, derived from other
 * points, given by coordinates, or found where two objects meet. Helpers of `composedNames` choose
 * between a bare name, a name after its kind and a list of vertices. An image point leaves the
 * wording of its transformation to `complementInfo`.
 */
import type { CValeur } from '../../calculation/objects/CValeur'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CPointImage } from '../../objects/display/images'
import { CPointClone } from '../../objects/geometry/clones'
import {
  CBarycentre,
  CCentreCercle,
  CCentreGravite,
  CMilieu,
  CPointDansRepere,
  CPointParAbscisse,
  CPointParAffixe,
  CPointParMultVect,
  CPointParSommeVect,
  CPointProjete,
} from '../../objects/geometry/derivedPoints'
import {
  CAutrePointIntersectionCercles,
  CAutrePointIntersectionDroiteCercle,
  CIntCercleCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from '../../objects/geometry/intersections'
import {
  CPointLieCercle,
  CPointLieDroite,
  CPointLieLigne,
  CPointLiePoint,
} from '../../objects/geometry/linkedPoints'
import { CPointBase } from '../../objects/geometry/points'
import { CPointLieLieuAncetre } from '../../objects/geometry/pointsOnLoci'
import {
  CPointBaseEnt,
  CPointInterieurCercle,
  CPointInterieurPolygone,
} from '../../objects/geometry/regionPoints'
import { say, T } from '../sentence'
import {
  avecType,
  designe,
  extremites,
  getNom,
  getTypeName,
  nomSommetsPolygone,
} from './composedNames'
import { decimal, info, infoHist, lines } from './infoHist'
import { complementInfo } from './transformations'

/** An object after its kind: "circle c1". */
const cercle = (object: CElementGraphique) => say`${getTypeName(object)} ${object}`

infoHist.for(CPointBase, o => say`${o} : ${T.PointLibre}`)
infoHist.for(CPointBaseEnt, o => {
  // The point stores its coordinates in units of the frame, counted from its origin; the reader
  // gets them on the scale of the axes. With `abs` 3, `unitex` 2 and an origin at 1, x is 3 * 2 +
  // 1 = 7.
  const { rep, abs, ord } = o
  const [x, y] = [
    abs * rep.unitex + rep.valAbscisseOrigine,
    ord * rep.unitey + rep.valOrdonneeOrigine,
  ]
  return say`${o} : ${T.chinfo139} (${decimal(x)};${decimal(y)}) ${T.chinfo32} ${getNom(rep)}`
})
infoHist.for(CPointLieCercle, o => say`${o} : ${T.chinfo2} ${cercle(o.cercleLie)}`)
infoHist.for(CPointLieDroite, o => say`${o} : ${T.chinfo2} ${avecType(o.droiteLiee)}`)
infoHist.for(CPointLieLigne, o => say`${o} : ${T.chinfo2} ${avecType(o.ligneLiee)}`)
infoHist.for(CPointLieLieuAncetre, o => say`${o} : ${T.chinfo2} ${cercle(o.lieuAssocie)}`)
infoHist.for(CPointLiePoint, o => say`${o} : ${T.chinfo2} ${o.pointAssocie}`)
infoHist.for(CPointInterieurCercle, o => say`${o} : ${T.chinfo169} ${o.cercleAssocie}`)
// A polygon is named by its vertices, where the circle above goes by its own name.
infoHist.for(
  CPointInterieurPolygone,
  o => say`${o} : ${T.chinfo169} ${nomSommetsPolygone(o.polygoneAssocie)}`,
)
infoHist.for(CPointClone, o => say`${o} : ${T.PtClone} ${T.of} ${o.point}`)
// Ends with the words of the transformation, as in "rotation of center O, angle 90", so a new kind
// of transformation needs a row for `complementInfo`, not one here.
infoHist.for(
  CPointImage,
  o => say`${o} : ${T.chinfo18} ${o.antecedent} ${T.parTrans} ${complementInfo(o.transformation)}`,
)
infoHist.for(
  CPointParAbscisse,
  o => say`${o} : ${T.chinfo16} ${o.abscisse} ${T.repDeDroite} (${o.origine},${o.extremite})`,
)
infoHist.for(
  CPointParAffixe,
  o => say`${o} : ${T.chinfo164} ${o.affixe} ${T.chinfo32} ${getNom(o.rep)}`,
)

/** A formula before a vector: one of several terms stands in parentheses. */
const facteur = (value: CValeur) =>
  value.calcul.operandes().length > 1 ? say`(${value})` : say`${value}`

// `facteur` counts the operands at the top of the formula: a+1 has two and becomes (a+1), since
// otherwise the dot would seem to multiply the 1 alone. A single number stays bare.
infoHist.for(
  CPointParMultVect,
  o =>
    say`${o} : ${T.chinfo217} ${T.chinfo218}(${getNom(o.antecedent)}${getNom(o)}) = ${facteur(o.coef)}.${T.chinfo218}(${extremites(o.vect)})`,
)
infoHist.for(
  CPointParSommeVect,
  o =>
    say`${o} : ${T.chinfo217} ${T.chinfo218}(${o.antecedent}${o}) = ${T.chinfo218}(${extremites(o.vecteur1)}) + ${T.chinfo218}(${extremites(o.vecteur2)})`,
)
infoHist.for(CPointProjete, o => say`${o} : ${T.proj} ${T.of} ${o.a} ${T.sur} ${designe(o.d)}`)
info.for(CPointDansRepere, o => say`${o} : ${T.chinfo140} (${o.abs};${o.ord})`)
// The short form has the coordinates alone, and the frame they refer to comes on a second line.
infoHist.for(CPointDansRepere, o => lines(info(o), say`${T.chinfo32} ${getNom(o.rep)}`))
infoHist.for(CMilieu, o => say`${getNom(o)} : ${T.Milieu} ${T.of} [${o.point1}${o.point2}]`)
infoHist.for(CCentreCercle, o => say`${o} : ${T.chinfo150} ${o.cercleAssocie}`)
infoHist.for(
  CCentreGravite,
  o => say`${o} : ${T.CentreGrav} ${T.of} ${o.point1}${o.point2}${o.point3}`,
)
// Gives each point with its weight, as in "(A;1) (B;2)". The separators are plain here; `spelt`
// turns them into those of the language later.
infoHist.for(
  CBarycentre,
  o =>
    say`${o} : ${T.Barycentre} ${T.of} ${o.col.map(({ pointAssocie, poids }) => say`(${pointAssocie};${poids})`).join(' ')}`,
)
infoHist.for(
  CIntDroiteDroite,
  o => say`${o} : ${T.chinfo193} ${avecType(o.droite1)} ${T.chinfo194} ${avecType(o.droite2)}`,
)
// Says what meets without a name in front, unlike two lines above, as does the pair of circles
// below.
infoHist.for(
  CIntDroiteCercle,
  o => say`${T.chinfo193} ${avecType(o.d)} ${T.chinfo194} ${cercle(o.c)}`,
)
infoHist.for(
  CIntCercleCercle,
  o => say`${T.chinfo193} ${cercle(o.c1)} ${T.chinfo194} ${cercle(o.c2)}`,
)
// The point puts its own name before the short text of the pair it is taken from.
infoHist.for(CPointLieBipoint, o => say`${o} : ${info(o.ptBipoint)}`)
// Names the point that is left out, which is what tells this intersection from the other one.
infoHist.for(
  CAutrePointIntersectionCercles,
  o => say`${o} : ${T.chinfo193} ${o.c1} ${T.chinfo194} ${o.c2}, ${T.chinfo227} ${o.pointExclu}`,
)
infoHist.for(
  CAutrePointIntersectionDroiteCercle,
  o =>
    say`${getNom(o)} : ${T.chinfo193} ${designe(o.d)} ${T.chinfo194} ${getNom(o.c)}, ${T.chinfo227} ${getNom(o.pointExclu)}`,
)
