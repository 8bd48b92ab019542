import { createHtmlElement } from '../kernel/base/dom'

/** How far keys go. */
const steps: Readonly<Record<string, number>> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -10,
  PageDown: 10,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

interface Answers {
  /** Other rows have been selected. */
  changed(): void
  /** A row was pressed twice, or the Enter key. */
  entered(): void
}

/**
 * A list of which one row is selected, or two. The second one is added by its tick, with a finger, or
 * as anywhere else with the Shift, Ctrl or Cmd key.
 */
export class RowList {
  readonly element = createHtmlElement('ul', {
    class: 'rows',
    role: 'listbox',
    tabindex: '0',
    'aria-multiselectable': 'true',
  })
  private readonly id: string
  private readonly answers: Answers
  private rows: readonly HTMLElement[] = []
  /** The row selected last, and the one before it, where there are two. */
  private last = -1
  private other = -1

  /** The id is that of nothing else in the page. */
  constructor(id: string, answers: Answers) {
    this.id = id
    this.answers = answers
    this.element.addEventListener('click', event => this.press(event))
    this.element.addEventListener('dblclick', ({ target }) => {
      if (!(target as Element).matches('.tick')) answers.entered()
    })
    this.element.addEventListener('keydown', event => this.key(event))
  }

  /** Positions of the selected rows, from top to bottom. */
  get selected(): readonly number[] {
    return [this.last, this.other].filter(row => row !== -1).sort((a, b) => a - b)
  }

  show(texts: readonly string[]): void {
    this.rows = texts.map((text, k) => {
      const row = createHtmlElement('li', { role: 'option', id: `${this.id}-${k}` })
      row.append(createHtmlElement('span', { class: 'tick' }), text)
      return row
    })
    this.element.replaceChildren(...this.rows)
  }

  /** Selects the nearest row that there is, and maybe one besides. */
  select(row: number, other = -1): void {
    this.last = Math.min(Math.max(row, 0), this.rows.length - 1)
    this.other = other === this.last ? -1 : other
    const { element, last, rows, selected } = this
    for (const old of element.querySelectorAll('[aria-selected]'))
      old.removeAttribute('aria-selected')
    for (const k of selected) rows[k].setAttribute('aria-selected', 'true')
    element.setAttribute('aria-activedescendant', `${this.id}-${last}`)
    // Only the list scrolls, not the page around it.
    const { offsetTop: top = 0, offsetHeight: height = 0 } = rows[last] ?? {}
    const lowest = top + height - element.clientHeight
    element.scrollTop = Math.min(top, Math.max(lowest, element.scrollTop))
    this.answers.changed()
  }

  /** Adds a row or takes it out. Of three only the first one stays. */
  private toggle(row: number): void {
    const { last, other } = this
    if (row === other) this.select(last)
    else if (other === -1) this.select(row, last)
    else if (row === last) this.select(other)
    else this.select(Math.min(row, last, other))
  }

  private press({ target, shiftKey, ctrlKey, metaKey }: MouseEvent): void {
    const row = this.rows.findIndex(each => each.contains(target as Element))
    if (row === -1) return
    if (shiftKey || ctrlKey || metaKey || (target as Element).matches('.tick')) this.toggle(row)
    else this.select(row)
  }

  private key(event: KeyboardEvent): void {
    const { key, shiftKey, ctrlKey, metaKey, altKey } = event
    const { last, other, rows } = this
    if (ctrlKey || metaKey || altKey) return
    if (key in steps) this.select(last + steps[key], shiftKey ? (other === -1 ? last : other) : -1)
    else if (key === 'Enter') this.answers.entered()
    else if (key.length === 1 && key !== ' ') {
      const begins = (row: HTMLElement) =>
        row.textContent.toLowerCase().startsWith(key.toLowerCase())
      const next = rows.findIndex((row, k) => k > last && begins(row))
      const found = next === -1 ? rows.findIndex(begins) : next
      if (found !== -1) this.select(found)
    } else return
    event.preventDefault()
  }
}
