import { getNom } from '../editing/describe/composedNames'
import { info } from '../editing/descriptions'
import { isNumeric } from '../editing/userConstructions'
import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { dragBy } from './moving'
import { withAt, without } from './OrderedList'

/** What a construction is made from, and what it gives. */
export type Part = 'sources' | 'results'

type Objects = readonly CElementBase[]

interface Shown {
  /** The list that is being chosen. */
  readonly part: Part
  readonly list: Objects
  /** Numbers that it can have too: they are not to be found in the figure. */
  readonly values: Objects
  become(list: Objects): void
  /** The user wants to choose the other list. */
  turn(part: Part): void
}

const titles: Readonly<Record<Part, TextKey>> = {
  sources: 'ObjetsSources',
  results: 'ObjetsFinaux',
}

/** Shows both lists of a new construction all the time, beside the figure. */
export class ConstructionPanel {
  readonly element = createHtmlElement('aside', { class: 'kvxPanel' })
  private readonly lists: Record<Part, Objects> = { sources: [], results: [] }

  show(shown: Shown): void {
    this.lists[shown.part] = shown.list
    const heading = createHtmlElement('h2', { class: 'title' })
    heading.textContent = getTitle('CreationConst')
    dragBy(heading, this.element)
    this.element.replaceChildren(heading, this.part('sources', shown), this.part('results', shown))
  }

  private part(part: Part, shown: Shown): HTMLElement {
    const open = part === shown.part
    const section = createHtmlElement('section', { class: `part ${part}` })
    const title = createHtmlElement('button', {
      type: 'button',
      class: 'turn',
      'aria-pressed': String(open),
    })
    title.textContent = getTitle(titles[part])
    title.disabled = part === 'results' && this.lists.sources.length === 0
    title.addEventListener('click', () => {
      if (!open) shown.turn(part)
    })
    const rows = createHtmlElement('ol', { class: 'rows' })
    rows.append(...this.lists[part].map((_, i) => this.row(this.lists[part], i, open, shown)))
    section.append(title, rows)
    if (open && shown.values.length > 0) section.append(this.values(shown))
    return section
  }

  private row(list: Objects, i: number, open: boolean, { part, become }: Shown): HTMLElement {
    const row = createHtmlElement('li')
    const name = createHtmlElement('span')
    name.textContent = info(list[i])
    row.append(name)
    if (!open) return row
    const button = (sign: string, key: TextKey, next: Objects) => {
      const label = getText(key)
      const made = createHtmlElement('button', {
        type: 'button',
        class: 'sign',
        title: label,
        'aria-label': label,
      })
      made.textContent = sign
      made.addEventListener('click', () => become(next))
      return made
    }
    const acts = createHtmlElement('div', { class: 'acts' })
    const others = without(list, i)
    // Numbers stay before all else, and results in the order of the figure.
    if (part === 'sources' && i > 0 && isNumeric(list[i]) === isNumeric(list[i - 1]))
      acts.append(button('↑', 'Monter', withAt(others, i - 1, list[i])))
    acts.append(button('×', 'Ret', others))
    row.append(acts)
    return row
  }

  private values({ list, values, become }: Shown): HTMLElement {
    const select = createHtmlElement('select', {
      class: 'values',
      'aria-label': getText('AjouterValeur'),
    })
    const first = createHtmlElement('option')
    first.textContent = getText('AjouterValeur')
    const options = values.map(value => {
      const option = createHtmlElement('option')
      option.textContent = getNom(value)
      return option
    })
    select.append(first, ...options)
    select.addEventListener('change', () => {
      const value = values[select.selectedIndex - 1]
      if (value !== undefined) become([...list, value])
    })
    return select
  }
}
