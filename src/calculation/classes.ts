/*
 * Gathers in one array the node classes of formula trees and the classes of the calculations and
 * functions that hold such trees. The module has no logic of its own; importing it loads the
 * modules of the classes it names.
 */
import {
  CCalcConst,
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from './objects/CCalcul'
import { CCalculAncetre, CValDyn } from './objects/CValDyn'
import {
  CIntegraleDansFormule,
  CPrimitive,
  CProduitDansFormule,
  CProduitMatDansForm,
  CSommeDansFormule,
  CSommeMatDansForm,
} from './tree/bound'
import {
  CAppelFonction,
  CAppelFonctionComplexe,
  CAppelFonctionComplexeNVar,
  CAppelFonctionNVar,
} from './tree/calls'
import { CFonction } from './tree/functions1'
import { CFonction2Var, CFonction3Var } from './tree/functions23'
import { CConstante, CConstantei, CVariableFormelle } from './tree/leaves'
import { CFonctionMat, CTermMat } from './tree/matrixNodes'
import { COperation } from './tree/operators'
import { CMoinsUnaire, CPuissance } from './tree/power'
import { CResultatValeur, CResultatValeurComplexe } from './tree/references'

/**
 * The entries are the classes themselves, not instances, so nothing is constructed here. Code that
 * walks the array meets a new class only once it is both imported above and added here.
 */
export const calculationClasses = [
  CConstante,
  CConstantei,
  CVariableFormelle,
  CResultatValeur,
  CResultatValeurComplexe,
  COperation,
  CMoinsUnaire,
  CPuissance,
  CFonction,
  CFonction2Var,
  CFonction3Var,
  CAppelFonction,
  CAppelFonctionComplexe,
  CAppelFonctionNVar,
  CAppelFonctionComplexeNVar,
  CIntegraleDansFormule,
  CPrimitive,
  CSommeDansFormule,
  CProduitDansFormule,
  CSommeMatDansForm,
  CProduitMatDansForm,
  CTermMat,
  CFonctionMat,
  CValDyn,
  CCalculAncetre,
  CCalcul,
  CCalcConst,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncNVar,
  CFoncComplexeNVar,
]
