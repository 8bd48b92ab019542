import { openMenu } from '../dialogs/menu'
import { getTitle } from '../kernel/base/texts'
import type { Command, Tool } from '../tools/Tool'
import { toolByName, tools } from '../tools/tools'
import type { KvxApp } from './KvxApp'

/** Offers what can be done with the constructions of the figure, below the button that was pressed. */
async function manageConstructions(app: KvxApp): Promise<void> {
  const items = tools
    .filter(tool => tool.at[0] === 'GestionConst' && app.isAvailable(tool))
    .sort((a, b) => a.at[1] - b.at[1])
    .map(({ name }) => ({ label: getTitle(name), value: name }))
  const { left, bottom } = (document.activeElement ?? app.svg).getBoundingClientRect()
  const at = { x: left - 12, y: bottom + 16 }
  const chosen = await openMenu(app, getTitle('GestionConst'), at, items)
  if (chosen !== null) app.selectTool(chosen)
}

const manage: Command = {
  name: 'GestionConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 0],
  act: manageConstructions,
}

const names = [
  'CreationConst',
  'GestionConst',
  'TaillePlus',
  'TailleMoins',
  'ReclassDebObjGra',
  'ReclassFinObjGra',
]

/** What the floating bar has: tools that are otherwise found in their groups. */
export const extraOffers = (commands: readonly Command[]): readonly (Tool | Command)[] =>
  names.flatMap(name => {
    const found = toolByName.get(name) ?? [manage, ...commands].find(each => each.name === name)
    return found ?? []
  })
