import { ObjectNatures } from '../../kernel/base/kinds'
import type { Position } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { isInPicture } from '../../kernel/model/listDisplay'
import { asOneRecomputation } from '../../kernel/model/work'
import type { CMacro } from './CMacro'
import { CMacroSuiteMacros } from './sequence'

const running = (list: CListeObjets) => list.macroEnCours as CMacro | null

/** Whether a running macro waits for a press, wherever that is. */
export const attendPress = (list: CListeObjets): boolean =>
  running(list)?.macroEnCours().attendClic() === true

/** A press that a running macro waits for, wherever it is; false when none does. */
export function pressAttendu(list: CListeObjets): boolean {
  const macro = running(list)?.macroEnCours()
  if (!macro?.attendClic()) return false
  macro.clic()
  return true
}

/** A press on a button: it starts, or ends what it does now. */
export function pressSurMacro(macro: CMacro): void {
  if (macro.executionEnCours) macro.macroEnCours().termineAction()
  else if (running(macro.listeProprietaire) === null && macro.executionPossible()) macro.lance()
}

/** A press beside everything. */
export function pressAilleurs(list: CListeObjets): void {
  const macro = running(list)?.macroEnCours()
  if (macro?.arretParClic()) macro.termineAction()
}

/** Buttons are lower than a finger is wide: the nearest is meant where nothing else is. */
export function macroSousDoigt(
  list: CListeObjets,
  { x, y }: Position,
  reach: number,
): CMacro | undefined {
  const gap = ({ emprise: box }: CMacro) =>
    Math.max(box.x - x, x - box.x - box.width, box.y - y, y - box.y - box.height)
  const buttons = list.col.filter(
    (object): object is CMacro => object.estDeNature(ObjectNatures.NMacro) && isInPicture(object),
  )
  return buttons.filter(macro => gap(macro) < reach / 2).sort((a, b) => gap(a) - gap(b))[0]
}

function pointeurMacro(list: CListeObjets, intitule: string): CMacro | null {
  const isIt = (object: CElementBase): object is CMacro =>
    object.estDeNature(ObjectNatures.NMacro) && object.intitule === intitule
  return list.col.find(isIt) ?? null
}

/** Starts the macro with a label; false when there is none, or it cannot run now. */
export function executeMacro(list: CListeObjets, intitule: string): boolean {
  const macro = pointeurMacro(list, intitule)
  if (!macro?.executionPossible()) return false
  macro.lance()
  return true
}

/** What a macro does, a sequence step by step. */
function etapes(macro: CMacro): readonly CMacro[] {
  return macro instanceof CMacroSuiteMacros ? macro.macros().flatMap(etapes) : [macro]
}

/** What the figure will do by itself when it is opened the next time. */
export function resteAFaire({ macroDemarrage }: CListeObjets): readonly CMacro[] {
  if (macroDemarrage === null) return []
  return etapes(macroDemarrage as CMacro).filter(macro => macro.resteAuDemarrage())
}

/** Does that, before the figure is first drawn. */
export function executeDemarrage(list: CListeObjets): void {
  asOneRecomputation(() => {
    for (const macro of resteAFaire(list)) macro.demarre(null, false)
  })
}
