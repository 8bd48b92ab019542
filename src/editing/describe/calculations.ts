/*
 * Teaches `info` and `infoHist` how to word calculations, bounded variables, sums and products.
 * Importing the module is what registers the wordings. Those for calculations take their
 * right-hand side from `formule`, which gives an empty string where `calcul` is missing.
 */
import { CCalcul, CCalculComplexe } from '../../calculation/objects/CCalcul'
import { CCalculAncetre } from '../../calculation/objects/CValDyn'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CProduit, CSomme } from '../../calculation/objects/sums'
import { say, T } from '../sentence'
import { getNom } from './composedNames'
import { decimal, info, infoHist, lines, valueLine } from './infoHist'

/** A formula as it can be typed, in the variables of its owner. */
export const formule = (o: CCalculAncetre) => o.calcul?.chaineTapee(o.variableFormelle()) ?? ''

info.for(CCalculAncetre, o => getNom(o))
info.for(CCalcul, o => say`${o} = ${formule(o)}`)
info.for(CCalculComplexe, o => say`${o} = ${formule(o)} (${T.CalculComp})`)
infoHist.for(CCalcul, o => lines(say`${o} : ${T.Calcul}`, say`${o} = ${formule(o)}`, valueLine(o)))
// The value is handed over as text, since the default of `valueLine` would format the single
// number of `rendValeur`.
infoHist.for(CCalculComplexe, o =>
  lines(
    say`${o} : ${T.CalculComp}`,
    say`${o} = ${formule(o)}`,
    valueLine(o, o.rendChaineValeurComplexe(12)),
  ),
)

info.for(CVariableBornee, o => say`${o} : ${T.Variable}`)
infoHist.for(CVariableBornee, o =>
  lines(
    info(o),
    say`${T.chinfo77} ${decimal(o.valeurMini)}`,
    say`${T.chinfo78} ${decimal(o.valeurMaxi)}`,
    say`${T.chinfo79} ${decimal(o.valeurPas)}`,
    say`${T.chinfo80} ${decimal(o.valeur)}`,
  ),
)

const sums = [
  [CSomme, 'SomInd'],
  [CProduit, 'chinfo160'],
] as const
// The pairs in `sums` are `as const`, so `key` stays one of two literals and does not widen to
// `string` in `T[key]`.
for (const [type, key] of sums)
  infoHist.for(type, o =>
    lines(
      say`${o} : ${T[key]} ${T.chinfo115} ${o.terme}`,
      say`${T.chinfo116} ${o.indice}`,
      say`${T.chinfo117} ${o.indiceMin}`,
      say`${T.chinfo118} ${o.indiceMax}`,
      valueLine(o),
    ),
  )
