import { getNom } from '../editing/describe/composedNames'
import { infoHist } from '../editing/descriptions'
import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { type DialogOwner, openDialog } from './Dialog'

const deeds = ['Modifier', 'Supprimer', 'ReclassDebObjGra', 'ReclassFinObjGra'] as const
export type Deed = (typeof deeds)[number]

/** One of the numbers that are listed, and what is to be done with it. */
export interface Order {
  readonly number: CElementBase
  readonly deed: Deed
}

/**
 * Has the user choose a number, and what is to be done with it; null when nothing more is. `at` is the
 * place of the one that is chosen to begin with.
 */
export async function chooseNumber(
  owner: DialogOwner,
  numbers: readonly CElementBase[],
  at: number,
  allows: (order: Order) => boolean,
): Promise<Order | null> {
  let order: Order | null = null
  const rows = createHtmlElement('select', { size: 10, class: 'rows', dir: 'auto' })
  for (const number of numbers) {
    const row = createHtmlElement('option')
    row.textContent = getNom(number)
    rows.append(row)
  }
  rows.selectedIndex = Math.max(0, Math.min(at, numbers.length - 1))
  const words = createHtmlElement('p', { class: 'kvxWords', dir: 'auto' })
  const buttons = createHtmlElement('div', { class: 'kvxDeeds' })
  const about = (deed: Deed): Order => ({ number: numbers[rows.selectedIndex], deed })
  const give = (deed: Deed) => {
    if (!allows(about(deed))) return
    order = about(deed)
    rows.closest('dialog')?.close()
  }
  const offered = deeds.map(deed => {
    const button = createHtmlElement('button', { type: 'button' })
    button.textContent = getTitle(deed)
    button.addEventListener('click', () => give(deed))
    buttons.append(button)
    return [deed, button] as const
  })
  const show = () => {
    words.textContent = infoHist(numbers[rows.selectedIndex])
    for (const [deed, button] of offered) button.disabled = !allows(about(deed))
  }
  rows.addEventListener('change', show)
  rows.addEventListener('dblclick', () => give('Modifier'))
  show()
  const beside = createHtmlElement('div', { class: 'kvxNumbers' })
  beside.append(rows, buttons)
  const close = { label: getText('Fermer'), act: () => true }
  await openDialog(owner, getTitle('ObjNum'), [beside, words], [close], { beside: true })
  return order
}
