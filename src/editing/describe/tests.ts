/*
 * Describes the tests that a figure can compute, each ending with its value. Equivalence and
 * factorisation tests share `comparaison`, which lists the settings under which two formulas are
 * compared.
 */
import type { CCalcul } from '../../calculation/objects/CCalcul'
import {
  CTestDependanceVariable,
  CTestEqNatOp,
  CTestEquivalence,
  CTestExistence,
  CTestFact,
} from '../../calculation/objects/tests'
import { say, T } from '../sentence'
import { infoHist, lines, valueLine } from './infoHist'

infoHist.for(CTestExistence, o =>
  lines(say`${o} : ${T.TestExistence}`, say`${T.chinfo92} ${o.valeurAssociee}`, valueLine(o)),
)
// The name of the variable is looked up by its index in the function; where there is none, the
// text stays empty instead of showing "undefined".
infoHist.for(CTestDependanceVariable, o =>
  lines(
    say`${o} : ${T.ch192} ${o.fonctionAssociee}`,
    say`${T.ch191} ${o.fonctionAssociee.variableFormelle()?.[o.indiceVariable] ?? ''}`,
    valueLine(o),
  ),
)
infoHist.for(CTestEqNatOp, o =>
  lines(say`${o} : ${T.ch196} ${T.of} ${o.calcul1} ${T.chinfo194} ${o.calcul2}`, valueLine(o)),
)

/** How the formulas of an equivalence test are compared, and when. */
function comparaison(o: CTestEquivalence): string {
  // A setting is told whether on or off, so each formula has two such lines in any case.
  const setting = (calcul: CCalcul, on: boolean, what: string) =>
    say`${calcul} : ${on ? T.ch187 : T.ch188} ${what}`
  // The label of the check box breaks where a sentence goes on.
  const ones = T.SupMul1.replace('\n', ' ')
  // Both settings of the first formula come before those of the second; the line on decimals is
  // empty unless that option is set.
  return lines(
    setting(o.calcul1, o.remplacementValeurs1, T.ch189),
    setting(o.calcul1, o.eliminMultUn1, ones),
    setting(o.calcul2, o.remplacementValeurs2, T.ch189),
    setting(o.calcul2, o.eliminMultUn2, ones),
    say`${T.testEquivalenceDlg4} ${o.test}`,
    o.equivalenceDecimalFracIrr ? T.EqDecFr : '',
    valueLine(o),
  )
}

infoHist.for(CTestEquivalence, o =>
  lines(say`${o} : ${T.ch186}`, say`${o.calcul1} ${T.et} ${o.calcul2}`, comparaison(o)),
)
infoHist.for(CTestFact, o =>
  lines(say`${o} : ${T.ch200}`, say`${o.calcul1} ${T.par} ${o.calcul2}`, comparaison(o)),
)
