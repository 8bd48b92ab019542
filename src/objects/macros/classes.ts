import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from './animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from './autoTraces'
import { CMacroConstructionIterative, CMacroConstructionRecursive } from './constructionMacros'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from './loops'
import { CMacroJouantSon, CMacroPause, CMacroSuiteMacros } from './sequence'
import {
  CMacroAffichantTout,
  CMacroApparition,
  CMacroClignotement,
  CMacroDisparition,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
} from './showMacros'
import {
  CMacroAffectationPointLie,
  CMacroAffectationValeurVariable,
  CMacroDecrementationVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from './valueMacros'

/** What figures can hold of this folder. */
export const macroClasses = [
  CMacroAnimationPointLie,
  CMacroAnimationParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimAvecTraceParVar,
  CMacroTraceAuto,
  CMacroTraceAutoParVariable,
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
  CMacroBoucleAvecAnimation,
  CMacroBoucleAvecTrace,
  CMacroSuiteMacros,
  CMacroPause,
  CMacroJouantSon,
  CMacroApparition,
  CMacroDisparition,
  CMacroClignotement,
  CMacroAffichantTout,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
  CMacroAffectationValeurVariable,
  CMacroAffectationPointLie,
  CMacroIncrementationVariable,
  CMacroDecrementationVariable,
  CMacroModificationVariable,
]
