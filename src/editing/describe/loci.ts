/*
 * Describes loci and the graphs of sequences, each in one sentence registered with `infoHist`. A
 * locus is told by what is traced and by what generates it, a linked point or a variable, which is
 * why its classes come in pairs. A graph is told by its sequence and its frame.
 */
import {
  CLieuDiscretParPointLie,
  CLieuDiscretParVariable,
} from '../../objects/display/discreteLoci'
import { CLieuDePoints, CLieuParVariable } from '../../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../../objects/display/sequenceGraphs'
import { CLieuObjetParPtLie, CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import { say, T } from '../sentence'
import { designe, getNom } from './composedNames'
import { infoHist } from './infoHist'

infoHist.for(
  CLieuDePoints,
  o => say`${o} : ${T.LieuPt} ${T.of} ${o.pointATracer} ${T.chinfo207} ${o.pointLieGenerateur}`,
)
infoHist.for(
  CLieuParVariable,
  o => say`${o} : ${T.LieuPt} ${T.of} ${o.pointATracer} ${T.chinfo207} ${o.variableGeneratrice}`,
)
infoHist.for(
  CLieuDiscretParPointLie,
  o => say`${o} : ${T.LieuPtDis} ${T.of} ${o.pointATracer} ${T.chinfo207} ${o.pointLieGenerateur}`,
)
infoHist.for(
  CLieuDiscretParVariable,
  o => say`${o} : ${T.LieuPtDis} ${T.of} ${o.pointATracer} ${T.chinfo207} ${o.variableGeneratrice}`,
)
// The traced element goes through `designe`, so that a vector, broken line or polygon comes with
// its kind.
infoHist.for(
  CLieuObjetParPtLie,
  o =>
    say`${o} : ${T.LieuObj} ${T.of} ${designe(o.elementAssocie)} ${T.chinfo207} ${o.pointLieGenerateur}`,
)
infoHist.for(
  CLieuObjetParVariable,
  o =>
    say`${o} : ${T.LieuObj} ${T.of} ${designe(o.elementAssocie)} ${T.chinfo207} ${o.variableGeneratrice}`,
)
// `getNom` is needed for the frame, which is called by its origin and two further points, as in
// (O,I,J).
infoHist.for(
  CGrapheSuiteRec,
  o => say`${o} : ${T.chinfo88} ${o.suiteAssociee} ${T.chinfo32} ${getNom(o.repereAssocie)}`,
)
infoHist.for(
  CGrapheSuiteRecComplexe,
  o => say`${o} : ${T.chinfo90} ${o.suiteAssociee} ${T.chinfo32} ${getNom(o.repereAssocie)}`,
)
