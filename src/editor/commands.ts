import type { Command } from '../tools/Tool'
import { newFigure, openFigure, saveFigure } from './files'
import type { KvxApp } from './KvxApp'

/** The commands above the figure that no figure and no level of use can forbid. */
export function commandsOf({ options }: KvxApp): readonly Command[] {
  const { newFig, open, save } = options
  const always = { id: -1 }
  const commands: readonly (Command | false)[] = [
    { ...always, name: 'LastInd', at: ['top', 1], act: app => app.hints.again() },
    newFig && { ...always, name: 'New', at: ['top', 2], act: newFigure },
    open && { ...always, name: 'Open', at: ['top', 3], act: openFigure },
    save && { ...always, name: 'Save', at: ['top', 4], act: saveFigure },
    {
      ...{ ...always, name: 'Annuler', at: ['top', 5] },
      available: app => app.annulationPossible(),
      act: app => app.annule(),
    },
    {
      ...{ ...always, name: 'Refaire', at: ['top', 6] },
      available: app => app.gestionnaire.refairePossible(),
      act: app => app.refait(),
    },
  ]
  return commands.filter(command => command !== false)
}
