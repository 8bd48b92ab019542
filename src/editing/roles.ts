import { ObjectNatures } from '../kernel/base/kinds'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import {
  CSurfaceArc,
  CSurfaceDisque,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from '../objects/display/surfaces'
import { CMacroAnimAvecTraceParVar, CMacroAnimationAvecTrace } from '../objects/macros/animations'
import { type CMacro, CMacroAvecListe } from '../objects/macros/CMacro'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
} from '../objects/macros/constructionMacros'
import { CMacroBoucleAvecTrace } from '../objects/macros/loops'
import { CMacroSuiteMacros } from '../objects/macros/sequence'
import {
  CMacroAffectationValeurVariable,
  CMacroModificationVariable,
} from '../objects/macros/valueMacros'
import { operation } from './operation'
import { select } from './queries'

// What an object can be chosen for. A sequence of macros can be what all its macros can be.

const yes = () => true
const no = () => false

/** The macro before a loop, or at the end of each of its steps. */
export const peutEtreMacroFinBoucle = operation<[], boolean>(no)
peutEtreMacroFinBoucle.for([CMacroAffectationValeurVariable, CMacroModificationVariable], yes)
peutEtreMacroFinBoucle.for(CMacroSuiteMacros, suite =>
  suite.listeAssociee.every(macro => peutEtreMacroFinBoucle(macro)),
)

/** The macro that a figure starts with. */
export const utilisablePourDemarrage = operation<[], boolean>(no)
utilisablePourDemarrage.for([CMacroConstructionIterative, CMacroConstructionRecursive], yes)
utilisablePourDemarrage.for(CMacroSuiteMacros, suite =>
  suite.listeAssociee.every(macro => utilisablePourDemarrage(macro)),
)

/** A macro whose objects are chosen one by one, and can be more or fewer later. */
export const ajoutOuRetraitObjetsPossible = operation<[], boolean>(no)
ajoutOuRetraitObjetsPossible.for(
  [CMacroAvecListe, CMacroAnimationAvecTrace, CMacroAnimAvecTraceParVar, CMacroBoucleAvecTrace],
  yes,
)
// The sources of a construction are as many as it has slots.
ajoutOuRetraitObjetsPossible.for(
  [CMacroSuiteMacros, CMacroConstructionIterative, CMacroConstructionRecursive],
  no,
)

/** The macros of a figure that act on so many chosen objects at least. */
export const listeMacrosAvecListeModif = (list: CListeObjets, least: number): readonly CMacro[] =>
  select(list, { kind: ObjectNatures.NMacro }).filter(
    macro => ajoutOuRetraitObjetsPossible(macro) && macro.listeAssociee.length >= least,
  )

/** A surface that a locus of objects can repeat. */
export const peutGenererLieuObjet = operation<[], boolean>(no)
peutGenererLieuObjet.for(
  [CSurfaceArc, CSurfaceDisque, CSurfacePolygone, CSurfaceSecteurCirculaire],
  yes,
)
