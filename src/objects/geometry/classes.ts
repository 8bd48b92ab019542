import { CCercle, CCercleOA, CCercleOAB, CCercleOR } from './circles'
import { CDemiDroite, CDemiDroiteOA, CDroite, CDroiteAB, CDroiteAncetre } from './lines'
import { CPointBase, CPt } from './points'
import { CSegment, CVecteur } from './segments'

export const geometryClasses = [
  CPt,
  CPointBase,
  CDroiteAncetre,
  CDroite,
  CDroiteAB,
  CDemiDroite,
  CDemiDroiteOA,
  CSegment,
  CVecteur,
  CCercle,
  CCercleOA,
  CCercleOAB,
  CCercleOR,
]
