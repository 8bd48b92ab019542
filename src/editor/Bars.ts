import { createHtmlElement } from '../kernel/base/dom'
import { getText, type TextKey, textOr } from '../kernel/base/texts'
import type { Command, Tool, ToolName } from '../tools/Tool'
import { bars, topTools } from '../tools/tools'
import { icon } from './icons'
import type { KvxApp } from './KvxApp'

interface ToolButton {
  readonly button: HTMLButtonElement
  readonly name: ToolName
  enabled(): boolean
}

/** The buttons of the editor: commands and general tools above, groups of tools at the side. */
export class Bars {
  private readonly app: KvxApp
  private readonly buttons: ToolButton[] = []
  private readonly flyouts: HTMLElement[] = []
  /** Each has a group show no more than the figure and the level of use allow. */
  private readonly groups: (() => void)[] = []
  /** What each group shows: the tool used last. */
  private readonly shown = new Map<string, (tool: Tool) => void>()

  constructor(
    app: KvxApp,
    top: HTMLElement,
    side: HTMLElement,
    commands: readonly (readonly Command[])[],
  ) {
    this.app = app
    for (const group of commands) {
      for (const command of group) top.append(this.commandButton(command))
      top.append(createHtmlElement('span', { class: 'gap' }))
    }
    for (const tool of topTools) top.append(this.toolButton(tool))
    for (const bar of bars) side.append(this.bar(bar.name, bar.tools))
    const press = (event: Event) => {
      if (!(event.target as Element).closest?.('.kvxBar')) this.fold()
    }
    document.addEventListener('pointerdown', press, app.untilRemoved)
  }

  private button(name: ToolName, act: () => void, enabled: () => boolean): HTMLButtonElement {
    const label = getText(name)
    const button = createHtmlElement('button', {
      type: 'button',
      class: 'kvxTool',
      title: label,
      'aria-label': label,
    })
    button.append(icon(name))
    button.addEventListener('click', act)
    this.buttons.push({ button, name, enabled })
    return button
  }

  private commandButton(command: Command): HTMLElement {
    const enabled = () => command.available?.(this.app) ?? true
    return this.button(command.name, () => command.act(this.app), enabled)
  }

  private toolButton(tool: Tool): HTMLElement {
    const enabled = () => this.app.toolAvailable(tool)
    const button = this.button(tool.name, () => this.app.selectTool(tool.name), enabled)
    this.groups.push(() => {
      button.hidden = !this.app.offers(tool)
    })
    return button
  }

  private bar(name: TextKey, tools: readonly Tool[]): HTMLElement {
    const { app } = this
    const bar = createHtmlElement('div', { class: 'kvxBar' })
    let current = tools[0]
    const select = () => app.selectTool(current.name)
    const main = this.button(current.name, select, () => app.toolAvailable(current))
    const record = this.buttons[this.buttons.length - 1] as { name: ToolName }
    const flyout = createHtmlElement('div', { class: 'kvxFlyout', role: 'menu', hidden: '' })
    const label = getText(name)
    const more = createHtmlElement('button', {
      type: 'button',
      class: 'more',
      title: label,
      'aria-label': label,
      'aria-haspopup': 'menu',
      'aria-expanded': 'false',
    })
    const rows = tools.map(tool => {
      const row = createHtmlElement('button', { type: 'button', role: 'menuitem' })
      row.append(icon(tool.name), getText(tool.name))
      row.addEventListener('click', () => {
        this.fold()
        app.selectTool(tool.name)
      })
      flyout.append(row)
      return { tool, row }
    })
    more.addEventListener('click', () => {
      const open = flyout.hidden
      this.fold()
      for (const { tool, row } of rows) {
        row.hidden = !app.offers(tool)
        row.disabled = !app.toolAvailable(tool)
      }
      flyout.hidden = !open
      more.setAttribute('aria-expanded', String(open))
      if (open) rows.find(({ row }) => !row.hidden && !row.disabled)?.row.focus()
    })
    flyout.addEventListener('keydown', event => {
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
      if (event.key === 'Escape') {
        this.fold()
        more.focus()
      } else if (step !== undefined) {
        event.preventDefault()
        const enabled = rows.map(({ row }) => row).filter(row => !row.hidden && !row.disabled)
        const at = enabled.indexOf(document.activeElement as HTMLButtonElement)
        enabled[(at + step + enabled.length) % enabled.length]?.focus()
      }
    })
    bar.addEventListener('focusout', ({ relatedTarget }) => {
      if (relatedTarget instanceof Node && !bar.contains(relatedTarget)) this.fold()
    })
    this.flyouts.push(flyout)
    for (const tool of tools)
      this.shown.set(tool.name, () => {
        current = tool
        record.name = tool.name
        main.replaceChildren(icon(tool.name))
        main.title = getText(tool.name)
        main.setAttribute('aria-label', main.title)
      })
    bar.append(main, more, flyout)
    this.groups.push(() => {
      const offered = tools.filter(tool => app.offers(tool))
      bar.hidden = offered.length === 0
      more.hidden = offered.length < 2
      if (!offered.includes(current)) this.shown.get(offered[0]?.name)?.(offered[0])
    })
    return bar
  }

  fold(): void {
    for (const flyout of this.flyouts) {
      flyout.hidden = true
      flyout.previousElementSibling?.setAttribute('aria-expanded', 'false')
    }
  }

  /** Shows which tool is active and what can be used now. */
  refresh(active: Tool | null): void {
    if (active !== null) this.shown.get(active.name)?.(active)
    for (const update of this.groups) update()
    for (const { button, name, enabled } of this.buttons) {
      button.disabled = !enabled()
      button.setAttribute('aria-pressed', String(name === active?.name))
    }
    const { undo, redo } = this.app.gestionnaire.labels
    this.title('Annuler', undo)
    this.title('Refaire', redo)
  }

  /** Undo and redo say what they would go over. */
  private title(name: ToolName, step: string): void {
    const known = this.buttons.find(each => each.name === name)
    if (known) known.button.title = `${getText(name)} ${textOr(step)}`.trim()
  }
}
