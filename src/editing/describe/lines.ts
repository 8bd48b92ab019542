/*
 * Describes lines, rays, segments, vectors, polygons and frames. Objects with a name of their own
 * are put straight into the sentence, while those called by their points go through `getNom`.
 * `designe` serves where a sentence goes on with another object, since it words the kind of a
 * vector, broken line or polygon to suit.
 */
import { CDemiDroiteImage, CDroiteImage } from '../../objects/display/images'
import { CDemiDroiteClone, CDroiteClone, CSegmentClone } from '../../objects/geometry/clones'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteOm,
  CDroiteParallele,
  CDroiteParEq,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../../objects/geometry/derivedLines'
import { CRepere } from '../../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB } from '../../objects/geometry/lines'
import { CLigneBrisee, CPolygone } from '../../objects/geometry/polygons'
import { CSegment, CVecteur } from '../../objects/geometry/segments'
import { say, T } from '../sentence'
import { designe, getNom } from './composedNames'
import { ifExists, info, infoHist, lines } from './infoHist'
import { complementInfo } from './transformations'

infoHist.for(CDroiteAB, o => say`${getNom(o)} : ${T.Dte} ${T.chinfo196} ${o.a} ${T.et} ${o.b}`)
infoHist.for(CDroiteParallele, o => say`${o} : ${T.chinfo5} ${designe(o.d)} ${T.chinfo196} ${o.a}`)
infoHist.for(
  CDroitePerpendiculaire,
  o => say`${o} : ${T.chinfo6} ${designe(o.d)} ${T.chinfo196} ${o.a}`,
)
// One class covers both directions, and the flag alone picks the words.
infoHist.for(
  CDroiteDirectionFixe,
  o => say`${o} : ${o.droiteHorizontale ? T.chinfo50 : T.chinfo51} ${T.chinfo196} ${o.a}`,
)
infoHist.for(
  CDroiteOm,
  o => say`${o} : ${T.chinfo152} ${o.m} ${T.chinfo196} ${o.o} ${T.chinfo32} ${getNom(o.rep)}`,
)
// The equation is always written in x and y. The long form reuses this line and adds the frame
// that the equation refers to.
info.for(
  CDroiteParEq,
  o => say`${getNom(o)} : ${T.chinfo175} ${o.equation.chaineTapee(['x', 'y'])}`,
)
infoHist.for(CDroiteParEq, o => lines(info(o), say`${T.chinfo32} ${getNom(o.rep)}`))
infoHist.for(CDroiteClone, o => say`${o} : ${T.DteClone} ${T.of} ${getNom(o.droite)}`)
infoHist.for(
  CDroiteImage,
  o =>
    say`${o} : ${T.chinfo34} ${designe(o.antecedent)} ${T.parTrans} ${complementInfo(o.transformation)}`,
)
infoHist.for(CMediatrice, o => say`${o} : ${T.DtMed} ${T.of} [${o.point1}${o.point2}]`)
// The point `a` goes in the middle as the vertex of the angle: with A as `a`, B as `b` and C as
// `c` the text reads BAC.
infoHist.for(CBissectrice, o => say`${o} : ${T.DtBis} ${T.of} ${o.b}${o.a}${o.c}`)
// The square bracket marks the end that belongs to the ray and the round one the open side, as in
// [OA).
infoHist.for(CDemiDroiteOA, o => say`${o} : ${T.Ddte} [${o.o}${o.a})`)
infoHist.for(CDemiDroiteClone, o => say`${o} : ${T.DdteClone} ${T.of} ${o.demidroite}`)
infoHist.for(
  CDemiDroiteImage,
  o => say`${o} : ${T.chinfo36} ${o.antecedent} ${T.parTrans} ${complementInfo(o.transformation)}`,
)
infoHist.for(CSegment, o => say`${T.Seg} ${getNom(o)}`)
infoHist.for(CSegmentClone, o => say`${o} : ${T.SegClone} ${T.of} ${designe(o.segment)}`)
// `getNom` already puts the kind before the points of these three, so a word for it here would
// appear twice.
infoHist.for([CVecteur, CLigneBrisee, CPolygone], o => getNom(o))
info.for(CRepere, o => say`${T.Repere} ${getNom(o)}`)
// A frame has no single value, so the last line uses `ifExists` alone: nothing for a frame that
// exists, the reason for one that does not.
infoHist.for(CRepere, o =>
  lines(
    info(o),
    say`${T.OrAbs} ${o.abscisseOrigine}`,
    say`${T.OrOrd} ${o.ordonneeOrigine}`,
    say`${T.Unitex} ${o.uniteX}`,
    say`${T.Unitey} ${o.uniteY}`,
    ifExists(o),
  ),
)
