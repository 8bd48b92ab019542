import { openMenu } from '../dialogs/menu'
import { info } from '../editing/descriptions'
import type { KvxApp } from '../editor/KvxApp'
import { getText } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'

/** Has the user say which of several near objects is meant; null for none of them. */
export function chooseObject(
  app: KvxApp,
  objects: readonly CElementGraphique[],
  { clientX: x, clientY: y }: PointerEvent,
): Promise<CElementGraphique | null> {
  const items = objects.map(object => ({
    label: info(object),
    value: object,
    light: (on: boolean) => object.g?.classList.toggle('kvxHovered', on),
  }))
  return openMenu(app, getText('ChoixOb'), { x, y }, items)
}
