/*
 * Describes functions, derivatives, integrals, searches for extrema and solutions, and recursive
 * sequences. The short form of a function is its definition, which the long form repeats under a
 * heading. Things with a numeric result end in `valueLine`, which gives the reason instead when
 * the object does not exist.
 */
import {
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../../calculation/objects/CCalcul'
import { CDerivee, CDeriveePartielle } from '../../calculation/objects/derivatives'
import {
  CIntegrale,
  CMaxFonc,
  CMinFonc,
  CSolutionEquation,
} from '../../calculation/objects/searches'
import {
  CSuiteRec,
  CSuiteRec2,
  CSuiteRec3,
  CSuiteRecComplexe,
  CSuiteRecComplexe2,
  CSuiteRecComplexe3,
} from '../../calculation/objects/sequences'
import { say, T } from '../sentence'
import { formule } from './calculations'
import { ifExists, info, infoHist, lines, valueLine } from './infoHist'

/**
 * `nomsVariables` is a single name or a list, and flattening makes both a list: "x" stays "x",
 * while "x" and "y" become "x,y", so that a definition starts like "f(x,y) = ".
 */
const variables = ({ nomsVariables }: CFonc | CFoncNVar) => [nomsVariables].flat().join(',')
const definition = (o: CFonc | CFoncNVar) => say`${o}(${variables(o)}) = ${formule(o)}`

info.for([CFonc, CFoncNVar], definition)
info.for([CFoncComplexe, CFoncComplexeNVar], o => say`${definition(o)} (${T.FoncComp})`)
// `ifExists` is empty for a function that exists, and `lines` then drops it; otherwise the reason
// for its absence becomes the third line.
infoHist.for([CFonc, CFoncNVar], o =>
  lines(say`${o} : ${T.Fonction} ${T.ch87}`, info(o), ifExists(o)),
)
infoHist.for([CFoncComplexe, CFoncComplexeNVar], o =>
  lines(say`${o} : ${T.FoncComp} ${T.ch87}`, info(o), ifExists(o)),
)

// Keeps the short form equal to the long one even where a wording registered for a base class
// would otherwise be used.
info.for(CDerivee, o => infoHist(o))
infoHist.for(CDerivee, o => say`${o} : ${T.ch112} ${o.fonctionAssociee}`)
info.for(
  CDeriveePartielle,
  ({ nomCalcul, fonctionAssociee: f }) => say`${nomCalcul}(${variables(f)}) : ${T.ch190} ${f}`,
)
// The index counts from 0: with variables x and y, 1 names y.
infoHist.for(CDeriveePartielle, o => {
  const { fonctionAssociee: f, indiceVariableDerivation } = o
  return lines(
    say`${o} : ${T.ch190} ${f}`,
    say`${T.ch191} ${f.nomsVariables[indiceVariableDerivation]}`,
  )
})

infoHist.for(CIntegrale, o =>
  lines(
    say`${o} : ${T.chinfo93} ${T.of} ${o.fonctionAssociee}`,
    say`${T.chinfo95} ${o.a}`,
    say`${T.chinfo96} ${o.b}`,
    valueLine(o),
  ),
)

/** Where something is searched, and how exactly. */
const recherche = (o: CMaxFonc | CSolutionEquation) =>
  lines(
    say`${T.chinfo100} ${o.a} ${T.et} ${o.b}`,
    say`${T.chinfo102} ${o.incertitude}`,
    valueLine(o),
  )
const extrema = [
  [CMaxFonc, 'chinfo176'],
  [CMinFonc, 'chinfo177'],
] as const
for (const [type, key] of extrema)
  infoHist.for(type, o =>
    lines(say`${o} : ${T[key]} ${T.chinfo94} ${o.fonctionAssociee}`, recherche(o)),
  )
// The equation is written with the name of its unknown, passed as a list of one.
infoHist.for(CSolutionEquation, o =>
  lines(
    say`${o} : ${T.chinfo98} ${T.chinfo99} ${o.equation.chaineTapee([o.inconnue])}`,
    recherche(o),
  ),
)

const sequences = [
  [CSuiteRec, 'SuiteRec'],
  [CSuiteRec2, 'SuiteRec2'],
  [CSuiteRec3, 'SuiteRec3'],
  [CSuiteRecComplexe, 'SuiteRecComplexe'],
  [CSuiteRecComplexe2, 'SuiteRecComplexe2'],
  [CSuiteRecComplexe3, 'SuiteRecComplexe3'],
] as const
// `in` asks whether the property is there, inherited or not, and also narrows the type for the
// compiler. Sequences without a second term yield an empty string, which `lines` leaves out.
for (const [type, key] of sequences)
  infoHist.for(type, o =>
    lines(
      say`${o} : ${T[key]}`,
      say`${T.chinfo84} ${o.fonctionAssociee}`,
      say`${T.PremTerm} ${o.premierTerme}`,
      'deuxiemeTerme' in o ? say`${T.chinfo186} ${o.deuxiemeTerme}` : '',
      say`${T.chinfo86} ${o.nombreTermes}`,
    ),
  )
