import { CalcNatures, type NatureMask, ObjectNatures } from './kinds'
import { getText, type TextKey } from './texts'

const O = ObjectNatures
const C = CalcNatures

/** Text keys of the kinds that a construction asks for; the first that fits names an object. */
const drawn: readonly (readonly [NatureMask, TextKey])[] = [
  [O.NDroite, 'Dte'],
  [O.NDemiDroite, 'Ddte'],
  [O.NCercle, 'Cerc'],
  [O.NSegment, 'Seg'],
  [O.NVecteur, 'Vect'],
  [O.NArc, 'Arc'],
  [O.NPointLie, 'PointLie'],
  [O.NTtPoint, 'Point'],
  [O.NPolygone, 'Polygone'],
  [O.NLigneBrisee, 'LigneBrisee'],
  [O.NLieu, 'LieuPt'],
  [O.NSurface, 'Surf'],
  [O.NDemiPlan, 'DemiPlan'],
]

const computed: readonly (readonly [NatureMask, TextKey])[] = [
  [C.NVariable, 'Variable'],
  [C.NTteValR, 'ValR'],
  [C.NTteValC, 'ValC'],
  [C.NRepere, 'Repere'],
  [C.NFonction, 'Fonc'],
  [C.NFonction2Var, 'Fonc2Var'],
  [C.NFoncPlusieursVar, 'Fonc3Var'],
  [C.NFonctionComplexe, 'FoncComp'],
  [C.NFonctionComplexe2Var, 'FoncComp2Var'],
  [C.NFoncCPlusieursVar, 'FoncComp3Var'],
  [C.NSuiteRecurrenteReelle, 'SuiteRec'],
  [C.NSuiteRecurrenteComplexe, 'SuiteRecComplexe'],
  [C.NSuiteRecurrenteReelle2, 'SuiteRec2'],
  [C.NSuiteRecurrenteReelle3, 'SuiteRec3'],
  [C.NSuiteRecurrenteComplexe2, 'SuiteRecComplexe2'],
  [C.NSuiteRecurrenteComplexe3, 'SuiteRecComplexe3'],
  [C.NTteMatrice, 'Matrice'],
]

function nameAmong(names: typeof drawn, mask: NatureMask): string {
  const row = names.find(([kind]) => mask.isOfNature(kind))
  return row === undefined ? '' : getText(row[1])
}

/** Name of a graphic kind in the user's language; empty for one that no construction asks for. */
export const objectKindText = (mask: NatureMask): string => nameAmong(drawn, mask)

/** The same for a calculation kind. */
export const calcKindText = (mask: NatureMask): string => nameAmong(computed, mask)
