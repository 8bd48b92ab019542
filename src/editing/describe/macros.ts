/*
 * Describes macros and the constructions placed in a figure. For a macro, `info` gives the name
 * and the title, while `infoHist` tells what it does and to which objects. Classes whose sentences
 * differ in one text share a table and a loop; the others are registered singly. Longer
 * descriptions are put together by `lines`, so a part that does not apply is returned as an empty
 * string and leaves no gap.
 */
import { CImplementationProto } from '../../kernel/figure/CImplementationProto'
import type { CPrototype } from '../../kernel/figure/CPrototype'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from '../../objects/macros/animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from '../../objects/macros/autoTraces'
import { CMacro } from '../../objects/macros/CMacro'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
} from '../../objects/macros/constructionMacros'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from '../../objects/macros/loops'
import { CMacroJouantSon, CMacroPause, CMacroSuiteMacros } from '../../objects/macros/sequence'
import {
  CMacroAffichantTout,
  CMacroApparition,
  CMacroClignotement,
  CMacroDisparition,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
} from '../../objects/macros/showMacros'
import {
  CMacroAffectationPointLie,
  CMacroAffectationValeurVariable,
  CMacroDecrementationVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from '../../objects/macros/valueMacros'
import { say, T } from '../sentence'
import { listeNoms } from './composedNames'
import { info, infoHist, lines } from './infoHist'

/**
 * Used for the macros that leave traces, as a line of its own below the one that tells what drives
 * them.
 */
const objets = (o: CMacro) => say`${T.objets} : ${listeNoms(o.listeAssociee)}`

// Without this, `info` would fall back to `infoHist` and lists would show the whole description,
// often several lines long.
info.for(CMacro, o => say`${o} : ${o.intitule}`)

const onObjects = [
  [CMacroApparition, 'chinfo119'],
  [CMacroDisparition, 'chinfo120'],
  [CMacroClignotement, 'chinfo132'],
  [CMacroSuiteMacros, 'chinfo135'],
] as const
// `listeNoms` joins the names with commas, so objects A and B end the sentence as "A, B"; an empty
// list leaves just the words before it.
for (const [type, key] of onObjects)
  infoHist.for(type, o => say`${o} : ${T[key]} ${listeNoms(o.listeAssociee)}`)

const onTheFigure = [
  [CMacroAffichantTout, 'chinfo129'],
  [CMacroModeTraceActivation, 'chinfo170'],
  [CMacroModeTraceDesactivation, 'chinfo171'],
] as const
for (const [type, key] of onTheFigure) infoHist.for(type, o => say`${o} : ${T[key]}`)

infoHist.for(CMacroJouantSon, o => say`${o} : ${T.chinfo123} ${o.wavePath}`)
// The "s" is fixed text and the number is written as stored, with no conversion.
infoHist.for(CMacroPause, o => say`${o} : ${T.chinfo134} ${o.dureePause} s`)

// Giving values

infoHist.for(
  CMacroAffectationPointLie,
  o => say`${o} : ${T.chinfo126} ${o.pointLieAPositionner} ${T.chinfo230} ${o.pointLieAssocie}`,
)
infoHist.for(
  CMacroAffectationValeurVariable,
  o => say`${o} : ${T.chinfo127} ${o.valeurAssociee} ${T.chinfo128} ${o.variableAssociee}`,
)
infoHist.for(
  CMacroIncrementationVariable,
  o => say`${o} : ${T.chinfo121} ${T.chinfo122Bis} ${o.variableAssociee}`,
)
infoHist.for(
  CMacroDecrementationVariable,
  o => say`${o} : ${T.chinfo122} ${T.chinfo122Bis} ${o.variableAssociee}`,
)
// The four settings go into the sentence as they are, without `decimal`, unlike the bounds of a
// bounded variable.
infoHist.for(CMacroModificationVariable, o =>
  lines(
    say`${o} : ${T.MacModifVar} ${o.variableAssociee}`,
    say`${T.ValMin} ${o.valMin}`,
    say`${T.ValMax} ${o.valMax}`,
    say`${T.ValPas} ${o.valPas}`,
    say`${T.ValAct} ${o.valAct}`,
  ),
)

// Animations and traces

infoHist.for(CMacroAnimationPointLie, o => say`${o} : ${T.chinfo124} ${o.pointLieAssocie}`)
infoHist.for(CMacroAnimationParVar, o => say`${o} : ${T.chinfo124} ${o.variableAssociee}`)
infoHist.for(CMacroAnimationAvecTrace, o =>
  lines(say`${o} : ${T.chinfo124} ${o.pointLieAssocie}, ${T.avecTraces}`, objets(o)),
)
infoHist.for(CMacroAnimAvecTraceParVar, o =>
  lines(say`${o} : ${T.chinfo124} ${o.variableAssociee}, ${T.avecTraces}`, objets(o)),
)
infoHist.for(CMacroTraceAuto, o =>
  lines(say`${o} : ${T.chinfo136} ${o.pointLieAssocie}`, objets(o)),
)
infoHist.for(CMacroTraceAutoParVariable, o =>
  lines(say`${o} : ${T.chinfo137} ${o.variableAssociee}`, objets(o)),
)

// Loops, which in old figures may have lost their variable

/** What a loop runs through, and with which macros; `details` follow on the line of the variable. */
function boucle(o: CMacroBoucleAvecAnimation | CMacroBoucleAvecTrace, details = ''): string {
  // A loop need not have a macro before it or at the end of each round. With null the label goes
  // too, so no line is left with nothing after it. The macro is called by its title here, not by
  // its name.
  const other = (label: string, macro: CMacro | null) =>
    macro === null ? '' : say`${label} ${macro.intitule}`
  // The null test comes first because the variable may be missing, and then its label must not
  // appear either.
  const variable = o.variableAssociee === null ? '' : say`${T.chinfo133} ${o.variableAssociee}`
  // Filtering before the join keeps a stray comma out: with both parts the second line reads
  // "variable, details", with one it holds that part alone, and with neither `lines` drops it.
  return lines(
    say`${o} : ${T.chinfo130}`,
    [variable, details].filter(Boolean).join(', '),
    other(T.MacAvBou, o.macroAvantBoucles),
    other(T.MacFinBou, o.macroFinBoucle),
  )
}

infoHist.for(CMacroBoucleAvecAnimation, o => boucle(o))
infoHist.for(CMacroBoucleAvecTrace, o => lines(boucle(o, T.avecTraces), objets(o)))

// Constructions

const sources = (o: CMacro, proto: CPrototype) =>
  proto.nbObjSources === 0
    ? ''
    : say`${T.ObjSrc} ${listeNoms(o.listeAssociee.slice(0, proto.nbObjSources))}`

// `sources` names just the first `nbObjSources` entries of `listeAssociee`: with 2 sources and a
// list of 5, the first two. The sources must therefore stay at the front of that list. A prototype
// without sources adds no line.
infoHist.for(CMacroConstructionIterative, o =>
  lines(say`${o} : ${T.MacConsItDlg1} ${T.of} ${o.proto.nom}`, sources(o, o.proto)),
)
// The first prototype of the table gives both the name and the number of sources, so the table
// must hold at least one; on an empty one, reading `nom` would throw.
infoHist.for(CMacroConstructionRecursive, o =>
  lines(
    say`${o} : ${T.MacConsRecDlg1} ${T.of} ${o.tableProto[0].nom}`,
    sources(o, o.tableProto[0]),
  ),
)
// A construction is told by its title in both forms: after a word on the same line here, and on a
// line of its own in the long form.
info.for(CImplementationProto, o => say`${T.Const} ${o.titre}`)
infoHist.for(CImplementationProto, o => lines(T.chinfo138, o.titre))
