import { isMacPlatform } from '../kernel/base/dom'
import { getTitle } from '../kernel/base/texts'
import type { ToolName } from '../tools/Tool'
import { newFigure, openFigure, saveFigure } from './files'
import type { KvxApp } from './KvxApp'

type Action = (app: KvxApp) => void

/**
 * By key: the text key of what it does, and that where it is not the tool of that name. "cmd" is the
 * command key of the platform: Ctrl, or Cmd where there is one.
 */
const table: Readonly<Record<string, readonly [desc: ToolName | 'PreviousTool', act?: Action]>> = {
  f2: ['PreviousTool', app => app.activeOutilPrec()],
  f10: ['LastInd', app => app.hints.again()],
  'cmd+o': ['Open', openFigure],
  'cmd+s': ['Save', saveFigure],
  'cmd+z': ['Annuler', app => app.annule()],
  'cmd+shift+z': ['Refaire', app => app.refait()],
  f4: ['Nommer'],
  f6: ['Gomme'],
  f7: ['Rideau'],
  'cmd+delete': ['Sup'],
  'cmd+p': ['PtLib'],
  'cmd+shift+p': ['PtLie'],
  'cmd+b': ['CerOA'],
  'cmd+shift+b': ['CerOR'],
  'cmd+d': ['DtAB'],
  'cmd+shift+d': ['Seg'],
  'cmd+alt+d': ['DemiDt'],
  'cmd+k': ['Polygone'],
  'cmd+alt+n': ['New', newFigure],
}

/** All shortcuts with what they do, in the user's language. */
export function listShortcuts(): readonly {
  readonly key: string
  readonly modifiers: readonly string[]
  readonly desc: string
}[] {
  const command = isMacPlatform ? 'cmd' : 'ctrl'
  return Object.entries(table).map(([keys, [desc]]) => {
    const modifiers = keys.replace('cmd', command).split('+')
    return { key: modifiers.pop() ?? '', modifiers, desc: getTitle(desc) }
  })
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
  return [...held.filter(Boolean), `${event.key}`.toLowerCase()].join('+')
}

const typing = 'input:not([type=radio], [type=range], [type=color]), textarea, select'

let current: AbortController | null = null

/** Gives the keys of the page to an editor; the one that was made last has them. */
export function installShortcuts(app: KvxApp): void {
  current?.abort()
  current = new AbortController()
  const act = (event: KeyboardEvent) => {
    const found = table[combination(event)]
    if (!found || event.repeat || app.dlg.length > 0 || !app.svg.isConnected) return
    // What is typed in the page has its own use for keys, but the small field for names is the editor's.
    const field = (event.target as Element).matches(typing)
    if (field && !app.nameEditor.passes(event)) return
    event.preventDefault()
    const [name, action = () => app.selectTool(name)] = found
    action(app)
  }
  document.addEventListener('keydown', act, { signal: current.signal })
}
