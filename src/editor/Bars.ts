import { openMenu } from '../dialogs/menu'
import { createHtmlElement, pageDocument, takesEscape } from '../kernel/base/dom'
import { asTitle, getTitle, textOr } from '../kernel/base/texts'
import { barNames, type Command, type Place, type Tool } from '../tools/Tool'
import { tools } from '../tools/tools'
import { commandsOf } from './commands'
import { extraOffers } from './extraTools'
import { icon } from './icons'
import type { KvxApp } from './KvxApp'

type Offer = Tool | Command

const isTool = (offer: Offer): offer is Tool => 'run' in offer

type BarName = (typeof barNames)[number]

/** Height of a flyout's border and the least width of a column, in pixels. */
const border = 28
const column = 230
/** Width of a menu in two columns, likewise. */
const menuWidth = 660

/** A button for something that the editor offers. */
class OfferButton {
  readonly element = createHtmlElement('button', { type: 'button', class: 'kvxTool' })
  offer: Offer

  constructor(offer: Offer, press: (offer: Offer) => void) {
    this.offer = offer
    this.element.addEventListener('click', () => press(this.offer))
    this.show(offer)
  }

  show(offer: Offer): void {
    const { element } = this
    this.offer = offer
    element.replaceChildren(icon(offer.name))
    element.title = getTitle(offer.name)
    element.setAttribute('aria-label', element.title)
  }

  refresh(app: KvxApp, active: Tool | null): void {
    const { element, offer } = this
    element.disabled = !app.isAvailable(offer)
    const on = isTool(offer) ? offer.name === active?.name : offer.isOn?.(app)
    if (on !== undefined) element.setAttribute('aria-pressed', String(on))
  }
}

/** A group of tools: the one used last, and the others behind an arrow. */
class ToolGroup {
  readonly element = createHtmlElement('div', { class: 'kvxBar' })
  private readonly bars: Bars
  private readonly app: KvxApp
  private readonly name: BarName
  private readonly offers: readonly Offer[]
  private readonly main: OfferButton
  private readonly more = createHtmlElement('button', {
    type: 'button',
    class: 'more',
    'aria-haspopup': 'menu',
    'aria-expanded': 'false',
  })
  private readonly flyout = createHtmlElement('div', {
    class: 'kvxFlyout',
    role: 'menu',
    hidden: '',
  })

  constructor(bars: Bars, app: KvxApp, name: BarName, offers: readonly Offer[]) {
    this.bars = bars
    this.app = app
    this.offers = offers
    const { element, more, flyout } = this
    this.main = new OfferButton(offers[0], offer => bars.press(offer))
    this.name = name
    more.addEventListener('click', () => this.toggle())
    flyout.addEventListener('keydown', event => this.key(event))
    element.addEventListener('focusout', ({ relatedTarget }) => {
      if (relatedTarget instanceof Node && !element.contains(relatedTarget)) this.fold()
    })
    element.append(this.main.element, more, flyout)
    this.speak()
  }

  speak(): void {
    const { main, more } = this
    main.show(main.offer)
    more.title = getTitle(this.name)
    more.setAttribute('aria-label', more.title)
  }

  private toggle(): void {
    const opens = this.flyout.hidden
    this.bars.fold()
    if (!opens) return
    const { app, flyout, more, element, bars } = this
    const rows = this.offers.filter(offer => app.offers(offer)).map(offer => this.row(offer))
    flyout.replaceChildren(...rows)
    flyout.hidden = false
    more.setAttribute('aria-expanded', 'true')
    // As many columns as the editor is too low for and has room for; what is left is scrolled to.
    const area = (element.closest('.kvxEditor') as Element).getBoundingClientRect()
    const room = area.width - bars.sideWidth - 12
    // For fingers they are higher.
    const row = Math.min(...rows.map(({ offsetHeight }) => offsetHeight))
    const wanted = Math.ceil(rows.length / Math.max(1, Math.floor((area.height - border) / row)))
    const columns = Math.max(1, Math.min(wanted, Math.floor(room / column)))
    flyout.style.gridTemplateRows = `repeat(${Math.ceil(rows.length / columns)}, auto)`
    flyout.style.insetInlineStart = `${bars.sideWidth + 4}px`
    flyout.style.maxWidth = `${room}px`
    // Its height is known only now: in a narrow one the names take several lines.
    const { top } = element.getBoundingClientRect()
    const lowest = area.bottom - 8 - flyout.offsetHeight
    flyout.style.top = `${Math.max(area.top + 8, Math.min(top, lowest)) - area.top}px`
    rows.find(each => !each.disabled)?.focus()
  }

  private row(offer: Offer): HTMLButtonElement {
    const button = createHtmlElement('button', { type: 'button', role: 'menuitem' })
    button.append(icon(offer.name), getTitle(offer.name))
    button.disabled = !this.app.isAvailable(offer)
    button.addEventListener('click', () => this.bars.press(offer))
    return button
  }

  private key(event: KeyboardEvent): void {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (takesEscape(event)) {
      this.fold()
      this.more.focus()
    } else if (step !== undefined) {
      event.preventDefault()
      const rows = [...this.flyout.querySelectorAll<HTMLElement>('button:enabled')]
      const at = rows.indexOf(event.target as HTMLElement)
      rows[(at + step + rows.length) % rows.length]?.focus()
    }
  }

  fold(): void {
    this.flyout.hidden = true
    this.more.setAttribute('aria-expanded', 'false')
  }

  /** Shows no more than the figure and the level of use allow. */
  refresh(active: Tool | null): void {
    const { app, offers, main } = this
    const offered = offers.filter(offer => app.offers(offer))
    this.element.hidden = offered.length === 0
    this.more.hidden = offered.length < 2
    const shown =
      offered.find(({ name }) => name === active?.name) ??
      (offered.includes(main.offer) ? main.offer : offered[0])
    if (shown !== undefined && shown !== main.offer) main.show(shown)
    main.refresh(app, active)
  }
}

/**
 * The buttons of the editor: commands and general tools above, groups of tools at the side. Each tool
 * says in its own row where it stands.
 */
export class Bars {
  private readonly app: KvxApp
  private readonly buttons: readonly OfferButton[]
  private readonly groups: readonly ToolGroup[]
  private readonly side: HTMLElement

  constructor(app: KvxApp, top: HTMLElement, side: HTMLElement, extra: HTMLElement) {
    this.app = app
    this.side = side
    const commands = commandsOf(app)
    const offers: Offer[] = [...commands, ...tools]
    const at = (place: Place) =>
      offers.filter(offer => offer.at[0] === place).sort((a, b) => a.at[1] - b.at[1])
    offers.push(this.group(['Calculs', 14], at('AddCalcul')))
    const button = (offer: Offer) => new OfferButton(offer, pressed => this.press(pressed))
    const above = at('top').map(button)
    const beside = at('side').map(button)
    const over = extraOffers(commands).map(button)
    this.buttons = [...above, ...beside, ...over]
    this.groups = barNames
      .filter(name => at(name).length > 0)
      .map(name => new ToolGroup(this, app, name, at(name)))
    top.append(...above.map(({ element }) => element))
    extra.append(...over.map(({ element }) => element))
    side.append(...[...beside, ...this.groups].map(({ element }) => element))
    // In a shadow tree the page sees only what holds that.
    app.listenOutside(pageDocument, 'pointerdown', event => {
      const [target] = event.composedPath()
      if (!(target as Element).closest?.('.kvxBar')) this.fold()
    })
  }

  /** A button behind which the tools of a group stand, for which a bar has no room. */
  private group(at: Command['at'], members: readonly Offer[]): Command {
    const usable = () => members.filter(member => this.app.isAvailable(member))
    return {
      name: 'Add',
      id: -1,
      level: 0,
      at,
      always: true,
      wanted: app => members.some(member => app.offers(member)),
      available: () => usable().length > 0,
      act: async app => {
        const { left, right, top } = this.side.getBoundingClientRect()
        const x = getComputedStyle(this.side).direction === 'rtl' ? left - menuWidth : right
        const items = usable().map(value => ({ label: getTitle(value.name), value }))
        const chosen = await openMenu(app, getTitle('Add'), { x, y: top }, items)
        if (chosen) this.press(chosen)
      },
    }
  }

  /** Names everything in the language of the editor. */
  speak(): void {
    for (const button of this.buttons) button.show(button.offer)
    for (const group of this.groups) group.speak()
  }

  /** How much of the editor the groups take, in pixels. */
  get sideWidth(): number {
    return this.side.offsetWidth
  }

  press(offer: Offer): void {
    this.fold()
    if (isTool(offer)) this.app.selectTool(offer.name)
    else this.app.attempt(() => offer.act(this.app))
  }

  fold(): void {
    for (const group of this.groups) group.fold()
  }

  /** Shows which tool is active and what can be used now. */
  refresh(active: Tool | null): void {
    const { app } = this
    for (const button of this.buttons) {
      button.element.hidden = !app.offers(button.offer)
      button.refresh(app, active)
    }
    for (const group of this.groups) group.refresh(active)
    // Undo and redo say what they would go over.
    const { undo, redo } = app.gestionnaire.labels
    for (const { element, offer } of this.buttons) {
      const step = { Annuler: undo, Refaire: redo }[offer.name as string]
      // The text of some languages ends with a colon, which only a step can follow.
      if (step !== undefined)
        element.title = step
          ? `${textOr(offer.name)} ${asTitle(textOr(step))}`
          : getTitle(offer.name)
    }
  }
}
