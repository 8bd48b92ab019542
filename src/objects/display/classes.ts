import {
  CMarqueAngleAncetre,
  CMarqueAngleDroit,
  CMarqueAngleGeometrique,
  CMarqueAngleOriente,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
} from './angleMarks'
import { CObjetDuplique } from './CObjetDuplique'
import { CLieuDiscretParPointLie, CLieuDiscretParVariable } from './discreteLoci'
import {
  CArcDeCercleImage,
  CCercleImage,
  CDemiDroiteImage,
  CDroiteImage,
  CPointImage,
} from './images'
import { CLieuDePoints, CLieuParVariable } from './loci'
import {
  CSurfaceDeuxLieux,
  CSurfaceLieu,
  CSurfaceLieuDeuxPoints,
  CSurfaceLieuDroite,
} from './locusSurfaces'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from './sequenceGraphs'
import {
  CDemiPlan,
  CSurfaceArc,
  CSurfaceDisque,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from './surfaces'
import {
  CHomothetie,
  CInversion,
  CRotation,
  CSimilitude,
  CSymetrieAxiale,
  CSymetrieCentrale,
  CTranslation,
  CTranslationParCoord,
  CTransParVect,
} from './transformations'

/** What figures can hold of this folder. */
export const displayClasses = [
  CObjetDuplique,
  CMarqueAngleAncetre,
  CMarqueAngleDroit,
  CMarqueAngleGeometrique,
  CMarqueAngleOriente,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
  CLieuDiscretParPointLie,
  CLieuDiscretParVariable,
  CPointImage,
  CDroiteImage,
  CDemiDroiteImage,
  CCercleImage,
  CArcDeCercleImage,
  CLieuDePoints,
  CLieuParVariable,
  CSurfaceLieu,
  CSurfaceDeuxLieux,
  CSurfaceLieuDeuxPoints,
  CSurfaceLieuDroite,
  CGrapheSuiteRec,
  CGrapheSuiteRecComplexe,
  CDemiPlan,
  CSurfacePolygone,
  CSurfaceDisque,
  CSurfaceSecteurCirculaire,
  CSurfaceArc,
  CRotation,
  CSimilitude,
  CHomothetie,
  CInversion,
  CSymetrieCentrale,
  CSymetrieAxiale,
  CTranslation,
  CTranslationParCoord,
  CTransParVect,
]
