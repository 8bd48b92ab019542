import { CalcNatures, ObjectNatures } from '../base/kinds'
import { hooks } from '../hooks'
import type { CElementBase } from './CElementBase'
import type { CListeObjets } from './CListeObjets'

/** What host pages do with the formula fields of a figure. */
interface FormulaField extends CElementBase {
  readonly calculAssocie: { readonly nomCalcul: string }
  readonly editeur: HTMLInputElement | null
  readonly masque: boolean
  callBackOK: (() => void) | null
  /** Takes over what has been typed; false when it is no formula. */
  validation(redraw: boolean): boolean
  getValue(): string
  setEditorValue(text: string): void
}

function fieldsOf(list: CListeObjets): FormulaField[] {
  return list.col.filter(object =>
    object.estDeNature(ObjectNatures.NEditeurFormule),
  ) as FormulaField[]
}

const isEmpty = (field: FormulaField) => field.getValue() === ''
const isValid = (field: FormulaField) => field.validation(false)

/** The field in which the formula of a calculation is typed. */
export function getField(list: CListeObjets, name: string): FormulaField | undefined {
  return fieldsOf(list).find(field => field.calculAssocie.nomCalcul === name)
}

/** Up to the first one that is not valid. */
export function fieldsValidation(list: CListeObjets): boolean {
  return fieldsOf(list).every(isValid)
}

export function fieldValidation(list: CListeObjets, name: string): boolean {
  const field = getField(list, name)
  return field !== undefined && isValid(field) && !isEmpty(field)
}

export function getFieldValue(list: CListeObjets, name: string): string {
  return getField(list, name)?.getValue() ?? 'error'
}

export function activateField(list: CListeObjets, name: string): void {
  getField(list, name)?.editeur?.focus()
}

function activateFirst(list: CListeObjets, wanted: (field: FormulaField) => boolean): void {
  const shown = fieldsOf(list).filter(({ existe, masque }) => existe && !masque)
  shown.find(wanted)?.editeur?.focus()
}

export function activateFirstEmptyField(list: CListeObjets): void {
  activateFirst(list, isEmpty)
}

export function activateFirstInvalidField(list: CListeObjets): void {
  activateFirst(list, field => !isValid(field))
}

export function activateFirstInvalidOrEmptyField(list: CListeObjets): void {
  activateFirst(list, field => isEmpty(field) || !isValid(field))
}

export function setEditorsEmpty(list: CListeObjets): void {
  for (const field of fieldsOf(list)) field.setEditorValue('')
}

export function setEditorValue(list: CListeObjets, name: string, text: string): void {
  getField(list, name)?.setEditorValue(text)
}

export function setEditorCallBackOK(list: CListeObjets, name: string, done: () => void): void {
  const field = getField(list, name)
  if (field !== undefined) field.callBackOK = done
}

interface VariableWithPanel extends CElementBase {
  /** Builds the panel, `place` panels above the lowest. */
  creeDiv(place: number): void
}

/** The variables that the user changes in panels, the one with the lowest panel first. */
export function variablesWithPanel(list: CListeObjets): VariableWithPanel[] {
  const shown = (object: CElementBase) =>
    object.estDeNatureCalcul(CalcNatures.NVariable) &&
    !object.estElementIntermediaire() &&
    object.hasComponent()
  return list.col.filter(shown).reverse() as VariableWithPanel[]
}

export function creePaneVariables(list: CListeObjets): void {
  hooks.panelsChange(list)
  variablesWithPanel(list).forEach((variable, place) => {
    variable.deleteComponent()
    variable.creeDiv(place)
  })
}

export function removePaneVariables(list: CListeObjets): void {
  for (const variable of variablesWithPanel(list)) variable.deleteComponent()
}
