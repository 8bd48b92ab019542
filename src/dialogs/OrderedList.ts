import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { Control } from './fields'

/** A value, and what is shown for it. */
type Row<T> = readonly [value: T, text: string]

/** A list on the screen, of which one row is selected. */
class Rows<T> {
  readonly element = createHtmlElement('select', { size: 7, class: 'rows' })
  rows: Row<T>[] = []

  get at(): number {
    return this.element.selectedIndex
  }

  show(rows: readonly Row<T>[], at: number): void {
    this.rows = [...rows]
    const options = rows.map(([, text]) => {
      const option = createHtmlElement('option')
      option.textContent = text
      return option
    })
    this.element.replaceChildren(...options)
    this.element.selectedIndex = Math.min(at, rows.length - 1)
  }
}

/** Texts over the values that there are, over those in their order, and for none of them. */
type Texts = readonly [available: TextKey, chosen: TextKey, ifEmpty: TextKey]

// Browsers from before 2023 have no `toSpliced`.
export const without = <T>(list: readonly T[], at: number): T[] => list.filter((_, i) => i !== at)
export const withAt = <T>(list: readonly T[], at: number, added: T): T[] => [
  ...list.slice(0, at),
  added,
  ...list.slice(at),
]

/** Has the user put values into an order, each as often as wanted; `now` are those to begin with. */
export function orderedList<T>(
  [availableTitle, chosenTitle, ifEmpty]: Texts,
  offered: readonly Row<T>[],
  now: readonly Row<T>[],
): Control<readonly T[]> {
  const [available, chosen] = [new Rows<T>(), new Rows<T>()]
  const element = createHtmlElement('div', { class: 'kvxOrdered' })

  const become = (rows: readonly Row<T>[], at: number) => {
    chosen.show(rows, at)
    element.dispatchEvent(new Event('input', { bubbles: true }))
  }
  const add = (place: () => number, follow: boolean) => () => {
    const row = available.rows[available.at]
    if (row === undefined) return
    const at = place()
    const { at: selected } = chosen
    become(withAt(chosen.rows, at, row), follow ? at : selected + 1)
  }
  const atEnd = add(() => chosen.rows.length, true)
  const move = (by: number) => () => {
    const { at, rows } = chosen
    const to = at + by
    if (at !== -1 && to in rows) become(withAt(without(rows, at), to, rows[at]), to)
  }
  const remove = () => {
    if (chosen.at !== -1) become(without(chosen.rows, chosen.at), chosen.at)
  }
  available.element.addEventListener('dblclick', atEnd)

  const button = (text: string, act: () => void, label = text) => {
    const made = createHtmlElement('button', {
      type: 'button',
      class: 'act',
      'aria-label': label,
      title: label,
    })
    made.textContent = text
    made.addEventListener('click', act)
    return made
  }
  const column = (key: TextKey, list: HTMLElement, ...buttons: HTMLElement[]) => {
    const caption = createHtmlElement('span')
    caption.textContent = getTitle(key)
    list.setAttribute('aria-label', caption.textContent)
    const row = createHtmlElement('div', { class: 'acts' })
    row.append(...buttons)
    const made = createHtmlElement('div', { class: 'column' })
    made.append(caption, list, row)
    return made
  }
  element.append(
    column(
      availableTitle,
      available.element,
      button(
        getText('Ins'),
        add(() => (chosen.at === -1 ? chosen.rows.length : chosen.at), false),
      ),
      button(
        getText('AddDeb'),
        add(() => 0, true),
      ),
      button(getText('AddFin'), atEnd),
    ),
    column(
      chosenTitle,
      chosen.element,
      button('↑', move(-1), getText('Monter')),
      button('↓', move(1), getText('Descendre')),
      button(getText('Ret'), remove),
      button(getText('RetAll'), () => become([], -1)),
    ),
  )
  chosen.show(now, 0)
  available.show(offered, 0)
  return {
    element,
    read() {
      const value = chosen.rows.map(([value]) => value)
      return value.length === 0 ? { error: ifEmpty } : { value }
    },
  }
}
