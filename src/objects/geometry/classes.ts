/*
 * Gathers the classes of circles, the frame, lines, points, polygons and segments into one
 * exported array, bases such as CElementLigne included. The entries are the classes themselves,
 * not instances, grouped by module.
 */
import { CCercle, CCercleOA, CCercleOAB, CCercleOR } from './circles'
import { CRepere } from './frame'
import {
  CDemiDroite,
  CDemiDroiteOA,
  CDroite,
  CDroiteAB,
  CDroiteAncetre,
  CElementLigne,
} from './lines'
import { CPointAncetrePointsMobiles, CPointBase, CPt } from './points'
import { CLigneBrisee, CLignePolygonaleAncetre, CPolygone } from './polygons'
import { CSegment, CVecteur } from './segments'

export const geometryClasses = [
  CCercle,
  CCercleOA,
  CCercleOAB,
  CCercleOR,
  CRepere,
  CElementLigne,
  CDroiteAncetre,
  CDroite,
  CDroiteAB,
  CDemiDroite,
  CDemiDroiteOA,
  CPt,
  CPointAncetrePointsMobiles,
  CPointBase,
  CLignePolygonaleAncetre,
  CLigneBrisee,
  CPolygone,
  CSegment,
  CVecteur,
]
