import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement, takesEscape, windowSize } from '../kernel/base/dom'
import type { Position } from '../kernel/base/values'
import type { DialogOwner } from './Dialog'

export interface MenuItem<T> {
  readonly label: string
  readonly value: T
  /** Called while the item is looked at, and when it no longer is. */
  light?(on: boolean): void
}

let count = 0

/**
 * Offers some things beside a place in the window, everything else staying in sight. Gives null when
 * the user goes on elsewhere or presses Escape.
 */
export function openMenu<T>(
  owner: DialogOwner,
  title: string,
  { x, y }: Position,
  items: readonly MenuItem<T>[],
): Promise<T | null> {
  const id = `kvxMenu${++count}`
  const menu = createHtmlElement('div', { id, class: 'kvxMenu', role: 'menu', 'aria-label': title })
  const leaving = new AbortController()
  const { signal } = leaving
  return new Promise(resolve => {
    const close = (value: T | null) => {
      if (signal.aborted) return
      leaving.abort()
      for (const item of items) item.light?.(false)
      owner.dlg.splice(owner.dlg.indexOf(id), 1)
      menu.remove()
      resolve(value)
    }
    const buttons = items.map(({ label, value, light }) => {
      const button = createHtmlElement('button', { type: 'button', role: 'menuitem' })
      button.textContent = label
      button.addEventListener('click', () => close(value))
      button.addEventListener('pointerenter', () => button.focus())
      button.addEventListener('focus', () => light?.(true))
      button.addEventListener('blur', () => light?.(false))
      return button
    })
    menu.append(...buttons)
    menu.addEventListener('keydown', event => {
      event.stopPropagation()
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
      if (takesEscape(event)) close(null)
      if (step === undefined) return
      event.preventDefault()
      const at = buttons.indexOf(event.target as HTMLButtonElement)
      buttons[(at + step + buttons.length) % buttons.length].focus()
    })
    owner.dlg.push(id)
    owner.dialogs.append(menu)
    // The editor hides what goes beyond its edges, and can itself go beyond those of the window.
    const area = (owner.dialogs.parentElement as Element).getBoundingClientRect()
    const { width, height } = windowSize()
    const farthest = Math.min(area.right, width) - menu.offsetWidth
    menu.style.left = `${Math.max(area.left, 0, Math.min(x + 12, farthest)) - area.left}px`
    const lowest = Math.min(area.bottom, height) - menu.offsetHeight
    menu.style.top = `${Math.max(area.top, 0, Math.min(y - 12, lowest)) - area.top}px`
    // The press that opened the menu has yet to end, and can be the first of a double click.
    const opened = performance.now()
    setTimeout(() => {
      if (signal.aborted) return
      buttons[0]?.focus({ preventScroll: true })
      const press = (event: Event) => {
        const isSecond = event.isTrusted && event.timeStamp - opened < UiConstants.dblClickDelay
        if (!isSecond && !event.composedPath().includes(menu)) close(null)
      }
      document.addEventListener('pointerdown', press, { signal, capture: true })
      // On a phone that is turned its place means nothing.
      window.addEventListener('resize', () => close(null), { signal })
    })
  })
}
