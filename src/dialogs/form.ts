import { CalcParser } from '../calculation/language/CalcParser'
import { CValeur } from '../calculation/objects/CValeur'
import { createHtmlElement } from '../kernel/base/dom'
import { decimalsWithinLimit } from '../kernel/base/numbers'
import { getText, type TextKey } from '../kernel/base/texts'
import { ValueRef } from '../kernel/base/values'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { type DialogOwner, openDialog } from './Dialog'

/** A field on the screen. */
interface Control<T> {
  readonly element: HTMLElement
  /** What was entered, or the key of what is wrong with it. */
  read(): { readonly value: T } | { readonly error: TextKey; readonly at?: number }
}

/** One row of a form. */
export interface Field<T> {
  readonly label: TextKey
  build(list: CListeObjets): Control<T>
}

type Values<F> = { readonly [K in keyof F]: F[K] extends Field<infer T> ? T : never }

export interface Form<F extends Record<string, Field<unknown>>> {
  readonly title: TextKey
  readonly fields: F
  /** A last look at all values together: the key of what is wrong, and the field it is about. */
  verify?(values: Values<F>): readonly [error: TextKey, field: keyof F & string] | null
}

const input = (type: string, attributes: Record<string, string> = {}) =>
  createHtmlElement('input', { type, autocomplete: 'off', spellcheck: 'false', ...attributes })

/** A text; `check` gives the key of what is wrong with it. */
export function text(
  label: TextKey,
  { start = '', check }: { start?: string; check?: (text: string) => TextKey | null } = {},
): Field<string> {
  return {
    label,
    build() {
      const element = input('text', { value: start, dir: 'auto' })
      return {
        element,
        read() {
          const error = check?.(element.value) ?? null
          return error === null ? { value: element.value } : { error }
        },
      }
    },
  }
}

/** A formula whose value the new object takes, naming what stands before it in the figure. */
export function formula(
  label: TextKey,
  { start = '', check }: { start?: string; check?: (x: number) => TextKey | null } = {},
): Field<CValeur> {
  return {
    label,
    build(list) {
      const element = input('text', { value: start, dir: 'ltr', inputmode: 'text' })
      return {
        element,
        read() {
          const { decimalDot } = list
          const typed = element.value.trim()
          const written =
            !decimalDot && /^[+-]?\d*,\d*$/.test(typed) ? typed.replace(',', '.') : typed
          const at = new ValueRef(0)
          if (!CalcParser.verifieSyntaxe(list, written, at))
            return { error: 'ErrSyntaxe', at: at.getValue() ?? 0 }
          if (!decimalsWithinLimit(written)) return { error: 'NbDecMax' }
          const value = new CValeur(list, CalcParser.parse(written, list))
          value.positionne(false)
          const error = value.existe ? (check?.(value.rendValeur()) ?? null) : 'ErrCalculNonExist'
          return error === null ? { value } : { error, at: written.length }
        },
      }
    },
  }
}

export function checkbox(label: TextKey, start = false): Field<boolean> {
  return {
    label,
    build() {
      const element = input('checkbox')
      element.checked = start
      return { element, read: () => ({ value: element.checked }) }
    },
  }
}

/** One of some choices, each given by its text. */
export function choice<T extends string>(
  label: TextKey,
  options: readonly (readonly [value: T, text: string])[],
  start: NoInfer<T> = options[0][0],
): Field<T> {
  return {
    label,
    build() {
      const element = createHtmlElement('select')
      for (const [value, shown] of options) {
        const option = createHtmlElement('option', { value })
        option.textContent = shown
        element.append(option)
      }
      element.value = start
      return { element, read: () => ({ value: element.value as T }) }
    },
  }
}

/**
 * Asks for values in a dialog. All of them are checked, in the order of the screen, before any is
 * given; null when the user thinks better of it.
 */
export async function ask<F extends Record<string, Field<unknown>>>(
  owner: DialogOwner,
  list: CListeObjets,
  { title, fields, verify }: Form<F>,
): Promise<Values<F> | null> {
  let result: Values<F> | null = null
  const rows = Object.entries(fields).map(([name, field]) => {
    const control = field.build(list)
    const row = createHtmlElement('label', { class: 'field' })
    const caption = createHtmlElement('span')
    caption.textContent = getText(field.label)
    const problem = createHtmlElement('span', { class: 'problem', role: 'alert' })
    row.append(caption, control.element, problem)
    const tell = (error: TextKey | null, at?: number) => {
      problem.textContent = error === null ? '' : getText(error)
      control.element.classList.toggle('wrong', error !== null)
      if (error === null) return
      control.element.focus()
      if (at !== undefined && control.element instanceof HTMLInputElement)
        control.element.setSelectionRange(at, at)
    }
    control.element.addEventListener('input', () => tell(null))
    return { name, row, control, tell }
  })
  const accept = () => {
    const values: Record<string, unknown> = {}
    for (const { name, control, tell } of rows) {
      const entered = control.read()
      if ('error' in entered) {
        tell(entered.error, entered.at)
        return false
      }
      values[name] = entered.value
    }
    const wrong = verify?.(values as Values<F>) ?? null
    if (wrong !== null) {
      rows.find(row => row.name === wrong[1])?.tell(wrong[0])
      return false
    }
    result = values as Values<F>
    return true
  }
  await openDialog(
    owner,
    getText(title),
    rows.map(({ row }) => row),
    [
      { label: getText('OK'), primary: true, act: accept },
      { label: getText('Cancel'), act: () => true },
    ],
  )
  return result
}
