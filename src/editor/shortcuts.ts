import { showToast } from '../dialogs/toast'
import { isMacPlatform, pageDocument } from '../kernel/base/dom'
import { getText, getTitleAlone, type TextKey } from '../kernel/base/texts'
import { editors } from '../player/editors'
import type { ToolName } from '../tools/Tool'
import { toolByName } from '../tools/tools'
import { commandsOf, loadExports } from './commands'
import { helpPages } from './help'
import type { KvxApp } from './KvxApp'

type Row = readonly [desc: ToolName | 'PreviousTool', act?: (app: KvxApp) => unknown]

/** What a button above the figure does, where there is one. */
const command = (name: ToolName): Row => [name, app => app.press(name)]

/** An exercise stays in the editor: its figure holds the solution. */
const way = (name: ToolName): Row => [
  name,
  async app => app.exercise === null && (await loadExports()).exportAs(app, name),
]

/**
 * By key: the text key of what it does, and that where it is not the tool of that name. "cmd" is the
 * command key of the platform: Ctrl, or Cmd where there is one.
 */
const table: Readonly<Record<string, Row>> = {
  'cmd+shift+c': way('Copy'),
  'cmd+shift+alt+c': way('CopyWithUnity'),
  'cmd+alt+c': way('PermanentUrl'),
  ...(helpPages === '' ? {} : { f1: command('Help') }),
  f2: ['PreviousTool', app => app.activeOutilPrec()],
  f10: command('LastInd'),
  'cmd+o': command('Open'),
  'cmd+s': command('Save'),
  'cmd+z': command('Annuler'),
  'cmd+shift+z': command('Refaire'),
  f3: ['ModifObjNum'],
  f4: ['Nommer'],
  f6: ['Gomme'],
  f7: ['Rideau'],
  f8: ['ExecutionMacro'],
  f9: ['Protocole'],
  'cmd+delete': ['Sup'],
  'cmd+p': ['PtLib'],
  'cmd+shift+p': ['PtLie'],
  'cmd+alt+p': ['PtParCoord'],
  'cmd+b': ['CerOA'],
  'cmd+shift+b': ['CerOR'],
  'cmd+d': ['DtAB'],
  'cmd+shift+d': ['Seg'],
  'cmd+alt+d': ['DemiDt'],
  'cmd+e': ['Calcul'],
  'cmd+shift+e': ['CalculComp'],
  'cmd+f': ['Fonc'],
  'cmd+shift+f': ['FoncComp'],
  'cmd+g': ['Trans'],
  'cmd+j': ['Curseur'],
  'cmd+k': ['Polygone'],
  'cmd+shift+k': ['Surface'],
  'cmd+l': ['MesLong'],
  'cmd+shift+l': ['MesAngNor'],
  'cmd+m': ['MarqueSeg'],
  'cmd+shift+m': ['MarqueAng'],
  'cmd+alt+n': command('New'),
  'cmd+h': ['Commentaire'],
  'cmd+shift+h': ['Latex'],
  'cmd+u': ['AffichageValeur'],
  'cmd+shift+u': ['AffichageValeurLiePt'],
}

/** What is written on keys, where languages differ. */
const written: Readonly<Record<string, TextKey>> = {
  ctrl: 'ToucheCtrl',
  shift: 'ToucheMaj',
  delete: 'ToucheSuppr',
}

/** All shortcuts with what they do, in the user's language. */
export function listShortcuts(): readonly {
  readonly key: string
  readonly modifiers: readonly string[]
  readonly desc: string
}[] {
  const command = isMacPlatform ? 'cmd' : 'ctrl'
  return Object.entries(table).map(([keys, [desc]]) => {
    const modifiers = keys
      .replace('cmd', command)
      .split('+')
      .map(key => (key in written ? getText(written[key]) : key))
    return { key: modifiers.pop() ?? '', modifiers, desc: getTitleAlone(desc) }
  })
}

/**
 * Other scripts give other letters, and the Option key of a Mac other signs, or none yet: there the place
 * of the key counts.
 */
function keyOf({ key, code, altKey, metaKey }: KeyboardEvent): string {
  const letter = /^Key([A-Z])$/.exec(code)?.[1]
  const isOther = altKey && metaKey ? !/^[a-z]$/i.test(key) : /[^\x20-\x7e]/.test(key)
  return (letter && isOther ? letter : `${key}`).toLowerCase()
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
  return [...held.filter(Boolean), keyOf(event)].join('+')
}

/** What can begin a name. */
const isLetter = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  /^\p{L}$/u.test(key) && !ctrlKey && !metaKey

/** A button that has nothing to work on is grey; a key says it. */
function choose(app: KvxApp, name: string): void {
  const offer = toolByName.get(name) ?? commandsOf(app).find(command => command.name === name)
  if (offer && app.offers(offer) && !app.isAvailable(offer))
    showToast(app, { title: offer.name, message: 'NotNow', type: 'warning' })
  else app.selectToolIfAvailable(name)
}

/** What is typed in the page has its own use for keys. */
const isTyping = (target: EventTarget) =>
  target instanceof Element && target.matches(':read-write, select')

/** A window that the page has opened over the editor has the keys to itself. */
function isOver(target: EventTarget, { dialogs }: KvxApp): boolean {
  const window = target instanceof Element && target.closest(':modal, [aria-modal="true"]')
  return window ? !window.contains(dialogs) : false
}

/** A list or a game in the page has its own use for letters while it has the keyboard. */
const isAround = (target: EventTarget, { root }: KvxApp) =>
  target === pageDocument.body || (target instanceof Element && target.contains(root))

/** A field of the figure, where only saving is a command of the editor. */
const isField = (target: EventTarget, { svg }: KvxApp): target is HTMLElement =>
  isTyping(target) && svg.contains(target as Node)

/** The keys of the page go to the editor that was made or pressed last, of those that it shows. */
export function installShortcuts(app: KvxApp): void {
  // The figure takes over what was typed in a field when that is left. So whoever saves has it, also a page
  // with such a key of its own.
  app.root.addEventListener('keydown', event => {
    const [field] = event.composedPath()
    if (event.repeat || combination(event) !== 'cmd+s' || !isField(field, app)) return
    field.blur()
    field.focus({ preventScroll: true })
  })
  app.listenOutside(pageDocument, 'keydown', given => {
    const event = given as KeyboardEvent
    const found = table[combination(event)]
    // The desktop program has taken each key from its browser before.
    const isTaken = event.defaultPrevented && app.desktop === null
    if (!(found || isLetter(event)) || isTaken || app.dlg.length > 0) return
    if (editors().find(({ options, view }) => view.isShown && !options.noShortcuts) !== app) return
    const [target] = event.composedPath()
    const isSaving = found?.[0] === 'Save' && isField(target, app)
    // The small field for names is the editor's.
    if (isTyping(target) && !isSaving && !app.nameEditor.passes(target, event.key)) return
    if (isOver(target, app)) return
    if (!found) {
      // It goes on to the field that this opens.
      if (isAround(target, app)) app.nameEditor.begin()
      return
    }
    event.preventDefault()
    // A key that is held acts once, and the browser does nothing of its own.
    if (event.repeat) return
    const [name, action = () => choose(app, name)] = found
    app.attempt(() => action(app))
  })
}
