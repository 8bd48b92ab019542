import { figureFileExtension } from '../kernel/base/constants'
import {
  adoptStyles,
  appendNewElement,
  copyToClipboard,
  download,
  leaveAsTyped,
} from '../kernel/base/dom'
import { getText, type TextKey, uiDirection } from '../kernel/base/texts'
import { figures } from '../player/figures/figures'
import type { LoadOptions, StartFigure } from '../player/options'
import type { ScriptedPlayer } from '../player/scripting'
import css from './consoles.css?inline'

/** The elements of a console, and what it can do with its figure. */
export interface ConsoleParts {
  readonly divEditorRmq: HTMLElement
  readonly divEditor: HTMLElement
  readonly divEditorActions: HTMLElement
  readonly divEditorOutput: HTMLElement
  readonly divFigRmq: HTMLElement
  readonly divFig: HTMLElement
  readonly divFigActions: HTMLElement
  hideFig(how?: { delay?: number; message?: string }): Promise<void>
  resetFig(): Promise<unknown>
  showFig(): void
}

type Named = readonly [name: string, fig: string]

/** The figures that a console can begin with again; what is wrong with one is told to the page's author. */
function startFigures(given: readonly StartFigure[] | undefined): Named[] {
  const { figRepOrthonorm, figVideUnite, figVide } = figures
  if (!Array.isArray(given))
    return [
      [getText('apiRepOrt'), figRepOrthonorm],
      [getText('apiFigUnity'), figVideUnite],
      [getText('apiFigVide'), figVide],
    ]
  const skip = (reason: string) => {
    console.error(new Error(reason))
    return []
  }
  return (given as readonly StartFigure[]).flatMap(({ name, fig, figRef }): Named[] => {
    if (!name)
      return skip('Il faut fournir un nom pour les figures listées dans l’option commandsFigs')
    if (fig) return [[name, fig]]
    if (!figRef) return skip(`Il faut fournir fig ou figRef, name seul ne suffit pas (${name})`)
    if (figRef in figures) return [[name, figures[figRef]]]
    return skip(`${figRef} n’est pas un code de figure connu, ignoré (${name})`)
  })
}

export function addButton(parent: Node, key: TextKey, press: () => unknown): HTMLButtonElement {
  const button = appendNewElement(parent, 'button', { type: 'button' }, getText(key))
  button.addEventListener('click', press)
  return button
}

/** The figure of a player; a console that has none yet begins with its first one. */
async function figureOf(app: ScriptedPlayer, container: HTMLElement, first: string) {
  if (app.docs.length === 0) {
    const place = appendNewElement(container, 'div', { dir: 'ltr' })
    await app.setFig({ fig: first, container: place, width: 800, height: 600 })
  }
  const [{ svg }] = app.docs
  if (!svg?.parentElement) throw new Error('La figure n’est pas insérée comme attendu dans le DOM')
  return { id: svg.id, frame: svg.parentElement }
}

/** Buttons for one or two figures, a list for more; gives what shows there the present one. */
function addChoices(
  place: HTMLElement,
  list: readonly Named[],
  choose: (fig: string) => void,
): (fig: string) => void {
  if (list.length === 0) return () => {}
  const label = appendNewElement(place, 'label', {}, `${getText('apiCodeResetWith')} `)
  if (list.length < 3) {
    for (const [name, fig] of list) {
      const button = appendNewElement(place, 'button', { type: 'button' }, name)
      button.addEventListener('click', () => choose(fig))
    }
    return () => {}
  }
  const select = appendNewElement(label, 'select')
  for (const [i, [name]] of list.entries()) appendNewElement(select, 'option', { value: i }, name)
  select.addEventListener('change', () => choose(list[select.selectedIndex][1]))
  return now => {
    select.selectedIndex = list.findIndex(([, fig]) => fig === now)
  }
}

/** Figure codes come in and go out through a panel over the figure. */
function addExchange(
  app: ScriptedPlayer,
  place: HTMLElement,
  reset: (fig: string) => Promise<boolean>,
): void {
  const panel = appendNewElement(place, 'div', { class: 'kvxFigExchangeCt' })
  panel.hidden = true
  const remark = appendNewElement(panel, 'p', { role: 'status' })
  const area = appendNewElement(panel, 'textarea', { spellcheck: 'false', dir: 'ltr' })
  let imports = false
  let refused = ''
  const close = addButton(panel, 'apiClose', async () => {
    panel.hidden = true
    const code = area.value.trim()
    if (!imports || code === '' || code === refused || (await reset(code))) return
    // It can be mended, or given up with the same button.
    refused = code
    remark.textContent = getText('invalidEntry')
    panel.hidden = false
    area.select()
  })
  panel.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape') panel.hidden = true
  })
  const open = (isImport: boolean, text: string) => {
    imports = isImport
    refused = ''
    area.value = text
    area.readOnly = !isImport
    area.setAttribute('aria-label', getText(isImport ? 'apiCodeInfoPaste' : 'apiCodeInfoCopy'))
    close.textContent = getText(isImport ? 'apiImport' : 'apiClose')
    remark.textContent = getText(isImport ? 'apiCodeInfoPaste' : 'apiCodeInfoCopy')
    panel.hidden = false
    area.focus()
    area.select()
  }
  const row = appendNewElement(place, 'div', { class: 'kvxActions' })
  addButton(row, 'apiCodeImport', () => open(true, ''))
  addButton(row, 'apiCodeCopy', async () => {
    const copied = await copyToClipboard(app.getBase64Code())
    if (copied) panel.hidden = true
    alert(getText(copied ? 'apiCodeClipboardOk' : 'apiCodeClipboardKo'))
  })
  addButton(row, 'apiCodeDisplay', () => open(false, app.getBase64Code()))
  addButton(row, 'apiCodeDownload', () =>
    download(`figure.${figureFileExtension}`, new Blob([app.docs[0].getBytes()])),
  )
}

/**
 * How much the page has above a console in its window. To one that is further down the reader scrolls, and
 * it has the whole window.
 */
function heightAbove(commands: HTMLElement): number {
  let height = 0
  for (let e: Element | null = commands; e instanceof HTMLElement; e = e.offsetParent)
    height += e.offsetTop
  return height > innerHeight / 2 ? 0 : height
}

/**
 * Builds what consoles of both languages have around their program: the commands, and the figure. Tells
 * when the user puts another figure in its place.
 */
export async function buildCommandConsole(
  app: ScriptedPlayer,
  options: LoadOptions,
  replaced: () => void,
): Promise<ConsoleParts> {
  const { kvxContainer: container, commandsContainer: commands } = options
  if (!container || !(commands instanceof HTMLElement))
    throw new Error('commandsContainer n’a pas été construit')
  adoptStyles(css, container, true)
  adoptStyles(css, commands, true)
  for (const place of [commands, container]) place.dir = uiDirection()
  commands.replaceChildren()
  const divEditorRmq = appendNewElement(commands, 'div', { class: 'kvxRmq' })
  const editorPlace = appendNewElement(commands, 'div', { class: 'kvxUiCommandsEditor' })
  const divEditor = appendNewElement(editorPlace, 'div', { dir: 'ltr' })
  const divEditorActions = appendNewElement(commands, 'div', { class: 'kvxActions' })
  const divEditorOutput = appendNewElement(commands, 'div')
  for (const place of [editorPlace, divEditorOutput]) leaveAsTyped(place)

  container.classList.add('kvxFigCommandedContainer')
  const list = startFigures(options.commandsFigs)
  const given = app.docs.length > 0
  let resetFigure = given ? app.getBase64Code() : (list[0]?.[1] ?? figures.figRepOrthonorm)
  if (given) list.unshift([getText('apiFigInit'), resetFigure])
  const { id, frame: divFig } = await figureOf(app, container, resetFigure)

  /** Some figures ask for a size of their own, and pages can have changed since the last run. */
  const tellSizes = () => {
    container.style.setProperty('--kvxFigureWidth', `${app.docs[0].dimf.x}px`)
    commands.style.setProperty('--kvxAbove', `${heightAbove(commands)}px`)
  }
  const reset = async (fig: string) => {
    // A new figure is first as large as it was made: what stands beside it must not follow.
    divFig.style.height = `${divFig.offsetHeight}px`
    try {
      await app.setFig({ id, fig })
      tellSizes()
      resetFigure = fig
      showChoice(fig)
      return true
    } catch (error) {
      console.error(error)
      return false
    } finally {
      divFig.style.height = ''
    }
  }
  const replace = (fig: string) => {
    replaced()
    return reset(fig)
  }
  const divFigRmq = appendNewElement(container, 'p', { class: 'kvxRmq' }, getText('apiStartFig'))
  divFig.classList.add('kvxFigCommanded')
  container.append(divFig)
  tellSizes()
  const divFigActions = appendNewElement(container, 'div', { class: 'kvxActions' })
  const showChoice = addChoices(divFigActions, list, replace)
  showChoice(resetFigure)
  addExchange(app, container, replace)

  let message: HTMLElement | null = null
  const showFig = () => {
    message?.remove()
    message = null
    divFig.classList.remove('kvxHidden')
  }
  const hideFig = async ({ delay = 0, message: text = '' } = {}) => {
    showFig()
    if (text !== '') message = appendNewElement(container, 'p', { role: 'status' }, text)
    divFig.classList.add('kvxHidden')
    if (delay === 0) return
    await new Promise(resolve => setTimeout(resolve, delay))
    showFig()
  }
  return {
    divEditorRmq,
    divEditor,
    divEditorActions,
    divEditorOutput,
    divFigRmq,
    divFig,
    divFigActions,
    hideFig,
    showFig,
    resetFig: () => reset(resetFigure),
  }
}
