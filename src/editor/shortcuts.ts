import { isMacPlatform } from '../kernel/base/dom'
import { newFigure, openFigure, saveFigure } from './files'
import type { KvxApp } from './KvxApp'

type Action = (app: KvxApp) => void

const tool =
  (name: string): Action =>
  app =>
    app.selectTool(name)

/** "cmd" is the command key of the platform: Ctrl, or Cmd where there is one. */
const table: Record<string, Action> = {
  'cmd+o': openFigure,
  'cmd+s': saveFigure,
  'cmd+z': app => app.annule(),
  'cmd+shift+z': app => app.refait(),
  'cmd+alt+n': newFigure,
  f2: app => app.activeOutilPrec(),
  f4: tool('Nommer'),
  f6: tool('Gomme'),
  f7: tool('Rideau'),
  f10: app => app.hints.again(),
  'cmd+delete': tool('Sup'),
  'cmd+p': tool('PtLib'),
  'cmd+shift+p': tool('PtLie'),
  'cmd+b': tool('CerOA'),
  'cmd+shift+b': tool('CerOR'),
  'cmd+d': tool('DtAB'),
  'cmd+shift+d': tool('Seg'),
  'cmd+alt+d': tool('DemiDt'),
  'cmd+k': tool('Polygone'),
}

function combination(event: KeyboardEvent): string {
  const [command, other] = isMacPlatform
    ? [event.metaKey, event.ctrlKey]
    : [event.ctrlKey, event.metaKey]
  const held = [
    other && 'other',
    command && 'cmd',
    event.shiftKey && 'shift',
    event.altKey && 'alt',
  ]
  return [...held.filter(Boolean), event.key.toLowerCase()].join('+')
}

const typing = 'input:not([type=radio], [type=range], [type=color]), textarea, select'

let current: AbortController | null = null

/** Gives the keys of the page to an editor; the one that was made last has them. */
export function installShortcuts(app: KvxApp): void {
  current?.abort()
  current = new AbortController()
  const act = (event: KeyboardEvent) => {
    const action = table[combination(event)]
    if (!action || event.repeat || app.dlg.length > 0 || !app.svg.isConnected) return
    // What is typed in the page has its own use for keys, but the small field for names is the editor's.
    const field = (event.target as Element).matches(typing)
    if (field && !app.nameEditor.passes(event)) return
    event.preventDefault()
    action(app)
  }
  document.addEventListener('keydown', act, { signal: current.signal })
}
