import { createHtmlElement, windowSize } from '../kernel/base/dom'
import { TextTools } from '../kernel/base/symbols'
import { getText } from '../kernel/base/texts'
import type { Field } from './fields'
import { insert, type TextField } from './insertion'

const { grec, grecLatex, math, mathLatex, arrows, arrowsLatex } = TextTools
const kinds = [
  ['grec', grec, grecLatex],
  ['math', math, mathLatex],
  ['arrows', arrows, arrowsLatex],
] as const

/**
 * Has all of the palette seen: where it lies over the dialog, it moves into the window, and above the
 * button when there is no room below.
 */
function bringInSight(palette: HTMLElement, button: HTMLElement): void {
  if (getComputedStyle(palette).position !== 'fixed') {
    palette.scrollIntoView({ block: 'nearest' })
    return
  }
  palette.style.translate = 'none'
  const { left, right, bottom, height } = palette.getBoundingClientRect()
  const whole = windowSize()
  const x = Math.max(6 - left, Math.min(0, whole.width - 6 - right))
  const y = bottom > whole.height ? -height - button.offsetHeight : 0
  palette.style.translate = `${x}px ${y}px`
}

/** Letters and signs that keyboards lack, folded away; as LaTeX commands where the text is LaTeX. */
export function characters(field: TextField, isLatex: () => boolean): HTMLElement {
  const element = createHtmlElement('details', { class: 'characters', dir: 'ltr' })
  const summary = createHtmlElement('summary', {
    title: kinds.map(([key]) => getText(key)).join(', '),
  })
  summary.textContent = 'α ≤ →'
  const palette = createHtmlElement('div', { class: 'palette' })
  element.append(summary, palette)
  // The caret stays where the character is wanted.
  element.addEventListener('pointerdown', event => event.preventDefault())
  element.addEventListener('toggle', () => {
    if (element.open) bringInSight(palette, summary)
  })
  field.addEventListener('blur', () => element.removeAttribute('open'))
  for (const [key, signs, commands] of kinds) {
    const group = createHtmlElement('div', { role: 'group', 'aria-label': getText(key) })
    signs.forEach((sign, i) => {
      const button = createHtmlElement('button', { type: 'button' })
      button.textContent = sign
      button.addEventListener('click', () => insert(field, isLatex() ? commands[i] : sign))
      group.append(button)
    })
    palette.append(group)
  }
  return element
}

/** A short text with these characters beside it. */
export const withCharacters = (field: Field<string>): Field<string> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    const element = createHtmlElement('div', { class: 'typed' })
    const input = control.element as HTMLInputElement
    input.setAttribute('aria-label', getText(field.label))
    element.append(
      input,
      characters(input, () => input.value.startsWith('$')),
    )
    return { ...control, element }
  },
})
