/*
 * Words transformations for their own description and for that of their images. `complementInfo`
 * is the one source of these words, and `infoHist` just passes them on. Angles go through `inUnit`
 * first.
 */
import type { CValeurAngle } from '../../calculation/objects/CValeur'
import type { CCb } from '../../calculation/tree/CCb'
import { Operators } from '../../calculation/tree/codes'
import { CFonction } from '../../calculation/tree/functions1'
import { CCbNull, CConstante } from '../../calculation/tree/leaves'
import { COperation } from '../../calculation/tree/operators'
import { uniteDegre } from '../../kernel/base/constants'
import {
  CHomothetie,
  CInversion,
  CRotation,
  CSimilitude,
  CSymetrieAxiale,
  CSymetrieCentrale,
  CTransformation,
  CTranslation,
  CTranslationParCoord,
  CTransParVect,
} from '../../objects/display/transformations'
import { operation } from '../operation'
import { say, T } from '../sentence'
import { extremites, getNom } from './composedNames'
import { infoHist } from './infoHist'

/**
 * An angle in the words of the figure's unit: `arccos(-1)`, which formulas of our own write so that they
 * hold in any, is 180 there or pi.
 */
function inUnit(node: CCb): CCb {
  const { listeProprietaire: list } = node
  // Only a call of `arccos` counts; for other nodes `of` is empty and the next test sends them on.
  const isArccos = node instanceof CFonction && node.opef === 'arccos'
  const of = isArccos ? node.operande.chaineTapee() : ''
  // Rebuilds the node around its converted operands, so that an `arccos` deep inside is found too;
  // a node without operands ends the descent.
  if (of !== '-1' && of !== '0') return node.avecOperandes(node.operandes().map(inUnit))
  // In degrees arccos(0) becomes 90 and arccos(-1) 180; otherwise they become pi/2 and pi. So
  // 2*arccos(-1)/3 reads 2*180/3 or 2*pi/3.
  if (list.uniteAngle === uniteDegre) return new CConstante(list, of === '0' ? 90 : 180)
  const pi = new CCbNull(list, 'pi')
  return of === '0' ? new COperation(list, Operators.Divi, pi, new CConstante(list, 2)) : pi
}

/**
 * Works on the formula and not on its value, so names and operations in it are kept.
 */
const angle = (value: CValeurAngle): string => inUnit(value.calcul).chaineTapee()

/** A transformation as the descriptions of its images name it: "rotation of center O, angle 90". */
export const complementInfo = operation<[], string>(() => '')

infoHist.for(CTransformation, o => complementInfo(o))

// `chinfo28` follows the centre without a space, as `chinfo205` does below, so these labels must
// bring their own separator.
complementInfo.for(
  CHomothetie,
  o => say`${T.Hom} ${T.chinfo202} ${o.centre}${T.chinfo28} ${o.rapport}`,
)
complementInfo.for(
  CInversion,
  o => say`${T.Inv} ${T.chinfo202} ${o.centre}${T.chinfo28} ${o.rapport}`,
)
complementInfo.for(
  CRotation,
  o => say`${T.Rot} ${T.chinfo202} ${o.centre}${T.chinfo205} ${angle(o.angle)}`,
)
complementInfo.for(
  CSimilitude,
  o =>
    say`${T.Sim} ${T.chinfo202} ${o.centre}${T.chinfo205} ${angle(o.angle)}${T.chinfo28} ${o.rapport}`,
)
complementInfo.for(CSymetrieAxiale, o => say`${T.SymAxiale} ${T.chinfo225} ${getNom(o.axe)}`)
complementInfo.for(CSymetrieCentrale, o => say`${T.SymCentrale} ${T.chinfo202} ${o.centre}`)
complementInfo.for(CTranslation, o => say`${T.Trans} T(${o.or}${o.ex})`)
complementInfo.for(CTransParVect, o => say`${T.Trans} T(${extremites(o.vecteurTrans)})`)
complementInfo.for(
  CTranslationParCoord,
  o => say`${T.Trans} T(${o.x};${o.y}) ${T.chinfo32} ${getNom(o.rep)}`,
)
