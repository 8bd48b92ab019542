/*
 * Builds the commands of the editor as plain records: a name, a number, a level, a place, what a
 * press does, and for some a question to the app, such as whether they are on or can be used now.
 * commandsOf puts the ones that depend on the app's options before two fixed lists. Commands that
 * change the figure do so on app.listePr first and then tell app.gestionnaire, so that undo has a
 * step for it. The exports and the options dialog are loaded by import() when they are asked for.
 */
import { showToast } from '../dialogs/toast'
import { changeTailles } from '../editing/sizes'
import { UiConstants } from '../kernel/base/constants'
import { CalcNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { deleteTraces, redessine } from '../kernel/model/listDisplay'
import { zoomFigure } from '../player/zoom'
import { values } from '../tools/needs'
import type { Command, LevelOfUse, ToolName } from '../tools/Tool'
import { openFigure, saveFigure } from './files'
import { helpPages, openHelp } from './help'
import type { KvxApp } from './KvxApp'
import { extraBar } from './levels'
import { newFigure } from './newFigure'
import { listNumbers, renameNumbers } from './numbers'

/** Lists of the figure's numbers; a figure or a level of use can forbid them. */
const numberCommands: readonly Command[] = [
  { name: 'ModifObjNum', id: 32023, level: 0, at: ['top', 12], act: listNumbers },
  {
    name: 'RenommerCalcul',
    id: 33158,
    level: 1,
    at: ['AddCalcul', 1],
    act: renameNumbers,
    available: values(CalcNatures.NTtCalcNommeSaufConst),
  },
]

/** The ways out of the editor, which come when the first is taken. */
export const loadExports = () => import('./exports/exports')

/**
 * The change is a function of a list because it is used twice: run here on the list in view, and
 * handed to recordBeside, so that a zoom made while a tool is half done outlives what that tool
 * had begun.
 */
const zoom = (ratio: number) => (app: KvxApp) => {
  const change = (list: CListeObjets) => zoomFigure(list, ratio)
  change(app.listePr)
  app.gestionnaire.recordBeside('Zoom', 'Zoom', change)
}

/** Makes names and texts larger or smaller by one, as far as they can be read. */
const resize = (name: 'TaillePlus' | 'TailleMoins') => (app: KvxApp) => {
  const change = (list: CListeObjets) => changeTailles(list, name === 'TaillePlus' ? 1 : -1)
  // changeTailles answers whether it changed something. If not, no step is recorded, and undo does
  // not stop at a press without effect.
  if (change(app.listePr)) app.gestionnaire.recordBeside(name, '', change)
}

type Switch = 'pointsAuto' | 'autoComplete' | 'useLens'

/** What the user switches for every figure. */
const mode = (
  name: ToolName,
  id: number,
  level: LevelOfUse,
  order: number,
  option: Switch,
): Command => ({
  name,
  id,
  level,
  at: ['top', order],
  isOn: ({ options }) => options[option],
  act: app => app.set(option, !app.options[option]),
})

/** The commands that a figure or a level of use can forbid. */
const viewCommands: readonly Command[] = [
  { name: 'ZoomPlus', id: 32905, level: 0, at: ['top', 9], act: zoom(UiConstants.rapportZoomPlus) },
  {
    name: 'ZoomMoins',
    id: 32906,
    level: 0,
    at: ['top', 10],
    act: zoom(UiConstants.rapportZoomMoins),
  },
  {
    name: 'ModeTrace',
    id: 32019,
    level: 0,
    at: ['top', 17],
    isOn: ({ doc }) => doc.modeTraceActive,
    act(app) {
      // Unlike the switches made by mode, this one is kept in the document, hence the recorded
      // step. Traces go whichever way it is switched.
      app.doc.modeTraceActive = !app.doc.modeTraceActive
      deleteTraces(app.listePr)
      app.gestionnaire.recordBeside('ModeTrace')
    },
  },
  mode('ModePointsAuto', 33011, 1, 18, 'pointsAuto'),
  {
    name: 'Recalculer',
    id: 32018,
    level: 0,
    at: ['top', 19],
    act(app) {
      const { listePr: list, dimf } = app
      deleteTraces(list)
      // Positions come before the drawing, since redessine shows what the objects hold by then.
      // Random numbers are drawn anew by this command.
      list.positionneFull(true, dimf)
      redessine(list, list.col)
      app.gestionnaire.recordBeside('Recalculer')
    },
  },
  mode('UseLens', 33012, 1, 20, 'useLens'),
  mode('ModeAutoComplete', 34011, 0, 23, 'autoComplete'),
  {
    name: 'DepunaiserTout',
    id: 32961,
    level: 1,
    at: ['Divers', 8],
    act(app) {
      // Collected before the flags are cleared, because the same list then decides the message and
      // the step. With two pinned objects both are freed, AvertTtDep is shown and one step is
      // recorded; with none, AvertNoDep is shown and there is nothing to undo.
      const pinned = (app.listePr.col as CElementGraphique[]).filter(
        object => object.fixed && app.isOwn(object),
      )
      for (const object of pinned) object.fixed = false
      showToast(app, { title: pinned.length > 0 ? 'AvertTtDep' : 'AvertNoDep' })
      if (pinned.length > 0) app.gestionnaire.recordBeside('DepunaiserTout')
    },
  },
  {
    name: 'ModeSelectRect',
    id: 34016,
    level: 2,
    at: ['top', 25],
    always: true,
    isOn: ({ frame }) => frame.visible,
    act(app) {
      app.frame.montre(!app.frame.visible)
      // montre has switched the frame already, so visible is the new state here: showing it
      // activates Capt, hiding it leaves the current tool.
      if (app.frame.visible) app.activeOutilCapt()
      app.refreshTools()
    },
  },
  {
    name: 'ToggleToolsAdd',
    ...extraBar,
    isOn: ({ extraTools }) => !extraTools.hidden,
    act(app) {
      app.extraTools.hidden = !app.extraTools.hidden
      app.activeOutilCapt()
    },
  },
  {
    name: 'Export',
    id: -1,
    level: 0,
    at: ['top', 26],
    act: async app => (await loadExports()).chooseExport(app),
  },
  { name: 'TaillePlus', id: -1, level: 0, at: ['Divers', 20], act: resize('TaillePlus') },
  { name: 'TailleMoins', id: -1, level: 0, at: ['Divers', 21], act: resize('TailleMoins') },
]

/** The commands above the figure that no figure and no level of use can forbid. */
export function commandsOf({ options }: KvxApp): readonly Command[] {
  const { open, save } = options
  const always = { id: -1, level: 0 } as const
  const commands: readonly (Command | false)[] = [
    { ...always, name: 'LastInd', at: ['top', 1], act: app => app.hints.again() },
    {
      ...always,
      name: 'New',
      at: ['top', 2],
      wanted: app => app.lets('newFig'),
      act: newFigure,
    },
    open && { ...always, name: 'Open', at: ['top', 3], act: openFigure },
    save && { ...always, name: 'Save', at: ['top', 4], act: saveFigure },
    {
      ...always,
      name: 'Annuler',
      at: ['top', 5],
      // Undo goes through the app, since annule first takes back what an unfinished tool has
      // begun, and that is not a recorded step yet.
      available: app => app.annulationPossible(),
      act: app => app.annule(),
    },
    {
      ...always,
      name: 'Refaire',
      at: ['top', 6],
      available: app => app.gestionnaire.refairePossible(),
      act: app => app.refait(),
    },
    {
      ...always,
      name: 'OptionsFig',
      at: ['top', 28],
      wanted: app => app.lets('options'),
      act: async app => (await import('./optionsDialog')).chooseOptions(app),
    },
    helpPages !== '' && { name: 'Help', id: 33007, level: 0, at: ['top', 29], act: openHelp },
  ]
  // An option that is off has left false in the list, which the filter takes out. Names, places
  // and numbers other than -1 must differ from those of the other commands and of the tools.
  return [...commands.filter(command => !!command), ...viewCommands, ...numberCommands]
}
