/*
 * Describes filled surfaces by what bounds them, in long form only. The words are shared, and the
 * rows differ in how they name the border and in what else closes the surface.
 */
import {
  CSurfaceDeuxLieux,
  CSurfaceLieuDeuxPoints,
  CSurfaceLieuDroite,
} from '../../objects/display/locusSurfaces'
import {
  CDemiPlan,
  CSurface,
  CSurfaceArc,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from '../../objects/display/surfaces'
import { say, T } from '../sentence'
import { designe, getNom, getTypeName } from './composedNames'
import { infoHist } from './infoHist'

// The general form gives the kind of the border before its name; the rows below word particular
// surfaces otherwise.
infoHist.for(CSurface, o => say`${o} : ${T.chinfo60} ${getTypeName(o.bord)} ${o.bord}`)
infoHist.for(CSurfaceArc, o => say`${o} : ${T.SurfaceArc} : ${getNom(o.bord)}`)
infoHist.for(CSurfaceDeuxLieux, o => say`${o} : ${T.chinfo60} ${o.bord} ${T.et} ${o.deuxiemeLieu}`)
infoHist.for(
  CSurfaceLieuDeuxPoints,
  o => say`${T.chinfo60} ${o.bord}, ${o.point1} ${T.et} ${o.point2}`,
)
infoHist.for(
  CSurfaceLieuDroite,
  o => say`${getNom(o)} : ${T.chinfo60} ${o.bord} ${T.et} ${designe(o.droiteAssociee)}`,
)
infoHist.for(CSurfacePolygone, o => say`${o} : ${T.chinfo60} ${designe(o.bord)}`)
infoHist.for(CSurfaceSecteurCirculaire, o => say`${o} : ${T.chinfo60} ${o.bord}`)
// The edge alone would fit both sides, so a point of the half-plane is named too.
infoHist.for(
  CDemiPlan,
  o => say`${o} : ${T.DemiPlan} ${T.bord} ${getNom(o.bord)} ${T.chinfo196} ${o.pointDemiPlan}`,
)
