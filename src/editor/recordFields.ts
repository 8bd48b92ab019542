import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { KvxApp } from './KvxApp'

function recordVariable(app: KvxApp, { name, ariaLabel }: HTMLInputElement): void {
  const variableOf = (list: CListeObjets) =>
    list.col.find(
      (each): each is CVariableBornee =>
        each instanceof CVariableBornee && each.nomCalcul === ariaLabel,
    )
  const value = variableOf(app.listePr)?.valeur ?? 0
  app.gestionnaire.recordBeside('Variable', name, list => variableOf(list)?.donneValeur(value))
}

/** The panels of variables and the formula fields of the figure change it on their own. */
export function recordFields(app: KvxApp, figure: HTMLElement): void {
  const record = ({ target }: Event) => {
    if (!(target instanceof HTMLInputElement) || !target.closest('foreignObject')) return
    const variable = target.closest('.kvxVariable')?.querySelector('input')
    if (variable) recordVariable(app, variable)
    else app.gestionnaire.recordBeside('EditeurFormule')
  }
  // On the element around it: listening to focus makes the drawing itself a stop of the Tab key.
  figure.addEventListener('click', record)
  figure.addEventListener('focusout', record)
  // The field keeps the key to itself, and can be drawn anew before it comes up again.
  const enter = (event: KeyboardEvent) => event.key === 'Enter' && setTimeout(record, 0, event)
  figure.addEventListener('keydown', enter, true)
}
