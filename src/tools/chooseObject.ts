import { openMenu } from '../dialogs/menu'
import { antecedentsOf } from '../editing/antecedents'
import { info } from '../editing/descriptions'
import { nommePourUnTemps } from '../editing/names'
import type { KvxApp } from '../editor/KvxApp'
import { getText } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'

/** Objects with all that their descriptions name: a parallel to [AB] speaks of A and B. */
function mentioned(objects: readonly CElementBase[]): ReadonlySet<CElementBase> {
  const parts = objects.flatMap(antecedentsOf)
  return new Set([...objects, ...parts, ...parts.flatMap(antecedentsOf)])
}

/** Has the user say which of several near objects is meant; null for none of them. */
export async function chooseObject(
  app: KvxApp,
  objects: readonly CElementGraphique[],
  { clientX: x, clientY: y }: PointerEvent,
): Promise<CElementGraphique | null> {
  const { listePr: list } = app
  const told = mentioned(objects)
  const forgetNames = nommePourUnTemps(
    list,
    list.col.filter(object => told.has(object)),
  )
  const items = objects.map(object => ({
    label: info(object),
    value: object,
    light: (on: boolean) => object.g?.classList.toggle('kvxHovered', on),
  }))
  const chosen = await openMenu(app, getText('ChoixOb'), { x, y }, items)
  forgetNames()
  return chosen
}
