import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { type DialogOwner, openDialog } from './Dialog'
import type { About, Answer, Entered, Field } from './fields'
import type { Fields, Form, Values } from './form'
import { showToast } from './toast'

/** How long a user pauses before being told what is wrong so far, in milliseconds. */
const pause = 700

/** A text with the place of a mistake marked. */
function marked(text: string, at: number): HTMLElement {
  const shown = createHtmlElement('code', { dir: 'ltr' })
  const mark = createHtmlElement('mark')
  mark.textContent = text[at] ?? '\u2423'
  shown.append(text.slice(0, at), mark, text.slice(at + 1))
  return shown
}

interface FormOwner extends DialogOwner {
  readonly listePr: CListeObjets
}

/** A row on the screen: its control, and what is said about it. */
function buildRow(name: string, field: Field<unknown>, about: About) {
  const now = (about.object as Record<string, unknown> | null)?.[name]
  const control = field.build(about, now)
  const { element } = control
  const row = createHtmlElement('label', { class: 'field' })
  row.hidden = element.hidden
  const caption = createHtmlElement('span')
  caption.textContent = getTitle(field.label)
  const problem = createHtmlElement('span', { class: 'problem', role: 'alert' })
  row.append(caption, element, problem)
  const tell = (answer: Answer<unknown> | null) => {
    const error = answer !== null && 'error' in answer ? answer : null
    element.classList.toggle('wrong', error !== null)
    problem.replaceChildren()
    if (error === null) return
    problem.append(getText(error.error))
    if (error.at !== undefined && element instanceof HTMLInputElement && element.value !== '')
      problem.append(' ', marked(element.value, error.at))
  }
  /** The user cannot go on before this is mended. */
  const refuse = (answer: Answer<unknown>) => {
    tell(answer)
    element.focus()
    if ('at' in answer && answer.at !== undefined && element instanceof HTMLInputElement)
      element.setSelectionRange(answer.at, answer.at)
  }
  return { name, row, control, tell, refuse }
}

/** What all rows give together, or the first that gives nothing. */
type Reading<F extends Fields> =
  | { readonly values: Values<F>; readonly doubts: ReadonlySet<TextKey> }
  | { readonly row: ReturnType<typeof buildRow>; readonly answer: Answer<never> }

/**
 * Asks for values in a dialog; those of `object` are there to begin with. All are checked, in the
 * order of the screen, before any is given; null when the user thinks better of it.
 */
export async function ask<F extends Fields>(
  owner: FormOwner,
  { title, fields, verify, preview }: Form<F>,
  object: CElementBase | null = null,
): Promise<Values<F> | null> {
  const about: About = { list: owner.listePr, object }
  const rows = Object.entries(fields).map(([name, field]) => buildRow(name, field, about))

  /** The values, or the first row that has none. */
  const read = (): Reading<F> => {
    const values: Record<string, unknown> = {}
    const doubts = new Set<TextKey>()
    for (const row of rows) {
      const { applies, read } = row.control
      if (applies?.(values) === false) continue
      const answer = read(values as Entered)
      if ('error' in answer) return { row, answer }
      if (answer.doubt) doubts.add(answer.doubt)
      Object.assign(values, { [row.name]: answer.value }, answer.also)
    }
    const wrong = verify?.(values as Values<F>, about) ?? null
    const row = rows.find(each => each.name === wrong?.[1])
    if (wrong && row) return { row, answer: { error: wrong[0] } }
    return { values: values as Values<F>, doubts }
  }
  /** Rows that are no question hide; what is entered so far is shown. */
  const show = () => {
    const above: Record<string, unknown> = {}
    for (const { name, row, control } of rows) {
      if (control.applies) row.hidden = !control.applies(above)
      const answer = control.read(above)
      if ('value' in answer) above[name] = answer.value
    }
    const found = read()
    if ('values' in found) preview?.show(found.values)
    return found
  }
  let waiting = 0
  for (const { control, tell } of rows)
    control.element.addEventListener('input', () => {
      tell(null)
      clearTimeout(waiting)
      const found = show()
      waiting = window.setTimeout(() => {
        if ('values' in found || found.row.control !== control) return
        // What is still to be filled in is no mistake.
        if ((control.element as HTMLInputElement).value !== '') tell(found.answer)
      }, pause)
    })
  show()

  let result: Values<F> | null = null
  const accept = () => {
    const found = read()
    if ('row' in found) {
      found.row.refuse(found.answer)
      return false
    }
    for (const title of found.doubts) showToast(owner, { title, type: 'warning' })
    result = found.values
    return true
  }
  const content: Node[] = rows.map(({ row }) => row)
  if (preview) content.push(preview.element)
  const choices = [
    { label: getText('OK'), primary: true, act: accept },
    { label: getText('Cancel'), act: () => true },
  ]
  await openDialog(owner, getTitle(title), content, choices, { beside: true })
  clearTimeout(waiting)
  return result
}
