import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures } from '../kernel/base/kinds'
import { textOr } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { isTooHeavy } from '../kernel/model/work'
import type { DialogOwner } from './Dialog'
import { keepInSight } from './inSight'

const types = ['info', 'success', 'notice', 'warning', 'error'] as const

interface Toast {
  /** A text key, or words as they are. */
  readonly title: string
  readonly message?: string
  readonly type?: (typeof types)[number]
}

/** How long a toast stays, in milliseconds; what went wrong or needs thought can be read at leisure. */
const life = { info: 3000, success: 3000, notice: 12000, warning: 6000, error: 20000 }
const most = 5

/** Says something in passing; it goes by itself, and nobody has to answer. */
export function showToast(
  { dialogs }: Pick<DialogOwner, 'dialogs'>,
  { title, message = '', type = 'success' }: Toast,
): void {
  const known = dialogs.querySelector<HTMLElement>('.kvxToasts')
  const shelf = known ?? createHtmlElement('div', { class: 'kvxToasts', role: 'status' })
  if (known === null) dialogs.append(shelf)
  const toast = createHtmlElement('div', { class: `kvxToast ${type}` })
  const heading = createHtmlElement('strong')
  heading.textContent = textOr(title)
  toast.append(heading)
  if (message !== '') {
    const more = createHtmlElement('span')
    more.textContent = textOr(message)
    toast.append(more)
  }
  // The same thing is not said twice.
  if (shelf.lastElementChild?.textContent === toast.textContent) shelf.lastElementChild.remove()
  shelf.append(toast)
  while (shelf.childElementCount > most) shelf.firstElementChild?.remove()
  keepInSight(shelf, dialogs.parentElement as HTMLElement)
  setTimeout(() => toast.remove(), life[type])
}

/**
 * Says so when something that was made or changed has no place in the figure as things stand. The editor
 * itself tells what takes too long.
 */
export function tellAbsent(
  owner: Pick<DialogOwner, 'dialogs'>,
  ...objects: readonly CElementBase[]
): void {
  if (objects.every(object => object.existe || isTooHeavy(object))) return
  const { NSolutionEquation } = CalcNatures
  const isSolution = objects.some(object => object.estDeNatureCalcul(NSolutionEquation))
  const message = isSolution ? 'DeuxSolutions' : ''
  showToast(owner, { title: 'ErrCalculNonExist', message, type: 'warning' })
}
