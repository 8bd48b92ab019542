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

/** A transformation as the descriptions of its images name it: "rotation of center O, angle 90". */
export const complementInfo = operation<[], string>(() => '')

infoHist.for(CTransformation, o => complementInfo(o))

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
  o => say`${T.Rot} ${T.chinfo202} ${o.centre}${T.chinfo205} ${o.angle}`,
)
complementInfo.for(
  CSimilitude,
  o => say`${T.Sim} ${T.chinfo202} ${o.centre}${T.chinfo205} ${o.angle}${T.chinfo28} ${o.rapport}`,
)
complementInfo.for(CSymetrieAxiale, o => say`${T.SymAxiale} ${T.chinfo225} ${getNom(o.axe)}`)
complementInfo.for(CSymetrieCentrale, o => say`${T.SymCentrale} ${T.chinfo202} ${o.centre}`)
complementInfo.for(CTranslation, o => say`${T.Trans} T(${o.or}${o.ex})`)
complementInfo.for(CTransParVect, o => say`${T.Trans} T(${extremites(o.vecteurTrans)})`)
complementInfo.for(
  CTranslationParCoord,
  o => say`${T.Trans} T(${o.x};${o.y}) ${T.chinfo32} ${getNom(o.rep)}`,
)
