import { openMenu } from '../dialogs/menu'
import type { KvxApp } from '../editor/KvxApp'
import { objectKindKeys } from '../kernel/base/constants'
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
export function chooseObject(
  app: KvxApp,
  objects: readonly CElementGraphique[],
  { clientX: x, clientY: y }: PointerEvent,
): Promise<CElementGraphique | null> {
  const items = objects.map(object => ({
    label: describe(object),
    value: object,
    light: (on: boolean) => object.g?.classList.toggle('kvxHovered', on),
  }))
  return openMenu(app, getText('ChoixOb'), { x, y }, items)
}
