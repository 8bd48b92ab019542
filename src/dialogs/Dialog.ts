import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement, isComposing, rootOf } from '../kernel/base/dom'
import { getText, getTitle, type TextKey, textOr } from '../kernel/base/texts'
import { dragBy, moveTo } from './moving'

/** What a dialog needs of the editor that opens it. */
export interface DialogOwner {
  /** The element that dialogs stand in: it has the editor's look and direction. */
  readonly dialogs: HTMLElement
  /** Open dialogs, innermost last; the figure rests meanwhile. */
  readonly dlg: string[]
}

export interface Choice {
  readonly label: string
  /** What the dialog then gives; false keeps it open. */
  act(): boolean | Promise<boolean>
  readonly primary?: boolean
}

interface Placing {
  /** At the edge of the editor, so that the figure stays in sight; otherwise in the middle. */
  readonly beside?: boolean
  /** Closes it before the user does. */
  readonly until?: AbortSignal
  /** Escape gives the last choice, as it does in the boxes of the system. */
  readonly escapes?: boolean
}

let count = 0

/** The whole page waits for a modal dialog: while it shows nothing of the editor, there must be none. */
export function settleDialogs({ dialogs }: DialogOwner): void {
  const isShown = (dialogs.parentElement?.clientWidth ?? 0) > 0
  for (const dialog of dialogs.querySelectorAll('dialog')) {
    if (isShown && !dialog.open) dialog.showModal()
    else if (!isShown && dialog.open) dialog.close()
  }
}

/**
 * Opens a modal dialog. It ends through its own buttons only: what was typed must not be lost to a
 * stray key. Completes when it is closed.
 */
export function openDialog(
  owner: DialogOwner,
  title: string,
  content: readonly Node[],
  choices: readonly Choice[],
  { beside = false, escapes = false, until }: Placing = {},
): Promise<void> {
  const id = `kvxDialog${++count}`
  const dialog = createHtmlElement('dialog', {
    id,
    class: beside ? 'kvxDialog beside' : 'kvxDialog',
    'aria-labelledby': `${id}t`,
    // A press beside its buttons must not take the keyboard away from it.
    tabindex: -1,
  })
  const heading = createHtmlElement('h2', { id: `${id}t` })
  heading.textContent = title
  dragBy(heading, dialog)
  const body = createHtmlElement('div', { class: 'body' })
  body.append(...content)
  const buttons = createHtmlElement('div', { class: 'buttons' })
  const { activeElement } = rootOf(owner.dialogs)
  return new Promise(resolve => {
    let closed = false
    const close = () => {
      if (closed) return
      closed = true
      owner.dlg.splice(owner.dlg.indexOf(id), 1)
      dialog.remove()
      // Whoever was typing in the figure goes on there.
      if (activeElement?.matches('foreignObject :read-write'))
        (activeElement as HTMLElement).focus({ preventScroll: true })
      resolve()
    }
    until?.addEventListener('abort', close)
    let busy = false
    const choose = async ({ act }: Choice) => {
      if (busy) return
      busy = true
      try {
        if (await act()) close()
      } finally {
        busy = false
      }
    }
    for (const choice of choices) {
      const button = createHtmlElement('button', {
        type: 'button',
        class: choice.primary ? 'primary' : '',
      })
      button.textContent = choice.label
      button.addEventListener('click', () => choose(choice))
      buttons.append(button)
    }
    // Browsers let nobody prevent that the user closes a dialog by another way again and again.
    dialog.addEventListener('close', () => settleDialogs(owner))
    dialog.addEventListener('keydown', event => {
      event.stopPropagation()
      if (event.key === 'Escape') {
        event.preventDefault()
        if (escapes && !isComposing(event)) choose(choices[choices.length - 1])
      }
      const field = event.target
      // In a text Enter begins a line.
      const enters =
        field === dialog ||
        field instanceof HTMLInputElement ||
        field instanceof HTMLSelectElement ||
        (field instanceof HTMLTextAreaElement && (event.ctrlKey || event.metaKey))
      if (event.key !== 'Enter' || !enters || isComposing(event)) return
      event.preventDefault()
      const primary = choices.find(choice => choice.primary)
      if (primary) choose(primary)
    })
    // The second press of the double click that opened it is not meant for what came to lie there.
    const opened = performance.now()
    const take = (event: MouseEvent) => {
      if (event.detail < 2 || event.timeStamp - opened > UiConstants.dblClickDelay) return
      event.preventDefault()
      event.stopPropagation()
    }
    for (const type of ['mousedown', 'click'] as const) dialog.addEventListener(type, take, true)
    owner.dlg.push(id)
    owner.dialogs.append(dialog)
    // Browsers give the focus to the first field that there is by now.
    settleDialogs(owner)
    dialog.append(heading, body, buttons)
    if (beside) {
      const { left, right, top } = (owner.dialogs.parentElement as Element).getBoundingClientRect()
      const rightToLeft = getComputedStyle(dialog).direction === 'rtl'
      moveTo(dialog, rightToLeft ? left + 12 : right - dialog.offsetWidth - 12, top + 56)
      // One that grows does so towards the figure.
      const gap = innerWidth - dialog.getBoundingClientRect().right
      const edge = `clamp(12px, ${gap}px, 100% - var(--own-width))`
      if (!rightToLeft) Object.assign(dialog.style, { left: 'auto', right: edge })
    }
    const fields = [
      ...body.querySelectorAll<HTMLElement>('[autofocus]'),
      ...body.querySelectorAll<HTMLElement>(':is(input, select, textarea):enabled'),
    ]
    const first = fields.find(field => field.offsetParent !== null)
    const usual = buttons.querySelector<HTMLElement>('.primary') ?? buttons.querySelector('button')
    // The keyboard on a screen hides half of the form: it comes up when a field is pressed.
    const target = matchMedia('(pointer: coarse)').matches ? dialog : (first ?? usual)
    const begin = () => {
      target?.focus()
      // The focus alone is content with the edge of a large field.
      target?.scrollIntoView({ block: 'nearest' })
      if (target instanceof HTMLInputElement && target.type === 'text') target.select()
    }
    begin()
    // A press beside the figure that opened the dialog has yet to take the focus away from everything.
    setTimeout(() => {
      if (!dialog.matches(':focus-within')) begin()
    })
  })
}

const paragraph = (text: string) => {
  const element = createHtmlElement('p')
  element.textContent = text
  return element
}

/** A message, by its text key or as it is; completes when it has been read. */
export function warn(owner: DialogOwner, message: string, title: TextKey = 'Avert'): Promise<void> {
  const read = { label: getText('Fermer'), primary: true, act: () => true }
  return openDialog(owner, getText(title), [paragraph(textOr(message))], [read])
}

/** Says what the user is asked elsewhere; completes when that is over, or cancelled here. */
export function openWaiting(
  owner: DialogOwner,
  title: string,
  message: TextKey,
  until: AbortSignal,
): Promise<void> {
  const cancel = { label: getText('Cancel'), act: () => true }
  return openDialog(owner, title, [paragraph(getText(message))], [cancel], { until })
}

interface Asking extends Pick<Placing, 'escapes'> {
  readonly title?: TextKey
  /** The answer that a hasty Enter gives, if not the first. */
  readonly usual?: number
}

/** Has the user decide among some answers, and gives the number of theirs; the last one says no. */
export async function chooseAnswer(
  owner: DialogOwner,
  question: string,
  answers: readonly string[],
  { title = 'Avert', usual = 0, escapes }: Asking = {},
): Promise<number> {
  let answer = answers.length - 1
  const choices = answers.map((label, i) => ({
    label,
    primary: i === usual,
    act: () => {
      answer = i
      return true
    },
  }))
  await openDialog(owner, getTitle(title), [paragraph(question)], choices, { escapes })
  return answer
}

export const decide = (
  owner: DialogOwner,
  question: TextKey,
  answers: readonly TextKey[],
  asking?: Asking,
) =>
  chooseAnswer(
    owner,
    getText(question),
    answers.map(key => getText(key)),
    asking,
  )

export const confirm = async (owner: DialogOwner, question: TextKey): Promise<boolean> =>
  (await decide(owner, question, ['Oui', 'Non'])) === 0
