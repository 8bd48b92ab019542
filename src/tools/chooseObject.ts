import { openDialog } from '../dialogs/Dialog'
import type { KvxApp } from '../editor/KvxApp'
import { objectKindKeys } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { getText, textOr } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'

/** What an object is called in lists: its kind, and its name where it has one. */
function describe(object: CElementGraphique): string {
  const kind = textOr(objectKindKeys[ObjectNatures.indiceDeNature(object.getNature())])
  const name = object.nom || object.getNom()
  return name === '' ? kind : `${kind} ${name}`
}

/** Has the user say which of several near objects is meant; null for none of them. */
export async function chooseObject(
  app: KvxApp,
  objects: readonly CElementGraphique[],
): Promise<CElementGraphique | null> {
  let chosen: CElementGraphique | null = null
  const list = createHtmlElement('select', { size: Math.min(10, objects.length + 1) })
  const light = (object: CElementGraphique | undefined, on: boolean) =>
    object?.g?.classList.toggle('kvxHovered', on)
  objects.forEach((object, i) => {
    const option = createHtmlElement('option', { value: i })
    option.textContent = describe(object)
    list.append(option)
  })
  list.selectedIndex = 0
  let shown = 0
  light(objects[0], true)
  list.addEventListener('change', () => {
    light(objects[shown], false)
    shown = list.selectedIndex
    light(objects[shown], true)
  })
  const take = () => {
    chosen = objects[list.selectedIndex] ?? null
    return true
  }
  list.addEventListener('keydown', event => {
    if (event.key === 'Enter') list.closest('dialog')?.querySelector('button')?.click()
  })
  list.addEventListener('dblclick', () => list.closest('dialog')?.querySelector('button')?.click())
  await openDialog(
    app,
    getText('ChoixOb'),
    [list],
    [
      { label: getText('OK'), primary: true, act: take },
      { label: getText('Cancel'), act: () => true },
    ],
  )
  light(objects[shown], false)
  return chosen
}
