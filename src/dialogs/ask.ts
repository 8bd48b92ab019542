import { directed, spelt } from '../editing/sentence'
import { uniteDegre } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle, getTitleAlone, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { type DialogOwner, openDialog } from './Dialog'
import type { About, Answer, Field } from './fields'
import type { Fields, Form, Values } from './form'
import { pickers } from './pickers'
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

/** What the keyboard goes to in a field: the field itself, or the first of a group. */
const firstIn = (element: HTMLElement): HTMLElement =>
  element.querySelector<HTMLElement>('input, select, textarea') ?? element

interface FormOwner extends DialogOwner {
  readonly listePr: CListeObjets
  readonly exercise?: unknown
  readonly options?: { readonly pointsAuto: boolean }
  isOwn?(object: CElementBase): boolean
}

const held = (object: CElementBase | null, property: string) =>
  (object as Record<string, unknown> | null)?.[property]

/** A row on the screen: its control, and what is said about it. */
function buildRow(name: string, field: Field<unknown>, form: About) {
  const { of } = field
  const object = of === undefined ? form.object : (held(form.object, of) as CElementBase)
  const about = { ...form, object }
  const control = field.build(about, held(object, name))
  const { element } = control
  // A press on the caption of a group would press its first button.
  const isGroup = firstIn(element) !== element
  const row = createHtmlElement(isGroup ? 'div' : 'label', { class: 'field' })
  row.hidden = element.hidden
  const caption = createHtmlElement('span')
  caption.textContent = field.caption ?? getTitle(field.label)
  if (control.isAngle) caption.append(about.list.uniteAngle === uniteDegre ? ' (deg)' : ' (rad)')
  if (isGroup) {
    element.setAttribute('role', 'group')
    element.setAttribute('aria-label', getTitle(field.label))
  }
  const problem = createHtmlElement('span', { class: 'problem', role: 'alert' })
  row.append(caption, element, problem)
  if (field.help) {
    const help = createHtmlElement('span', { class: 'help' })
    help.textContent = field.help.map(key => getText(key)).join(' ')
    row.append(help)
  }
  let wrong = firstIn(element)
  const tell = (answer: Answer<unknown> | null) => {
    const error = answer !== null && 'error' in answer ? answer : null
    wrong.classList.remove('wrong')
    problem.replaceChildren()
    if (error === null) return
    wrong = error.part ?? firstIn(element)
    wrong.classList.add('wrong')
    problem.append(getText(error.error), error.more ?? '')
    if (error.at !== undefined && wrong instanceof HTMLInputElement && wrong.value !== '')
      problem.append(' ', marked(wrong.value, error.at))
  }
  /** The user cannot go on before this is mended. */
  const refuse = (answer: Answer<unknown>) => {
    const { activeElement: from } = element.getRootNode() as Document | ShadowRoot
    // A choice of one thing is hidden, but that can be what is wrong.
    row.hidden = element.hidden = false
    tell(answer)
    // From one field Enter leads on to the next that is still to be filled in.
    const isNext = from instanceof HTMLInputElement && from !== wrong
    if (isNext && (wrong as HTMLInputElement).value === '') tell(null)
    wrong.focus()
    if (!(wrong instanceof HTMLInputElement) || wrong.selectionEnd === null) return
    const { at = wrong.value.length } = answer as { readonly at?: number }
    wrong.setSelectionRange(at, at)
  }
  return { name, of, row, control, tell, refuse, begins: field.begins }
}

/** The rows, those of each part of the form under its title. */
function inParts(rows: readonly ReturnType<typeof buildRow>[]): readonly HTMLElement[] {
  const content: HTMLElement[] = []
  let part: HTMLElement | null = null
  for (const { row, begins } of rows) {
    if (begins !== undefined) {
      part = createHtmlElement('section')
      const title = createHtmlElement('h3')
      title.textContent = getTitle(begins)
      part.append(title)
      content.push(part)
    }
    if (part) part.append(row)
    else content.push(row)
  }
  return content
}

interface Problem {
  readonly row: ReturnType<typeof buildRow>
  readonly answer: Answer<never>
}

/**
 * Asks for values in a dialog; those of `object` are there to begin with. All are checked, in the
 * order of the screen, before any is given; null when the user thinks better of it.
 */
export async function ask<F extends Fields>(
  owner: FormOwner,
  { title, words, fields, verify, preview }: Form<F>,
  object: CElementBase | null = null,
): Promise<Values<F> | null> {
  const about: About = {
    list: owner.listePr,
    object,
    inExercise: Boolean(owner.exercise),
    makesPoints: owner.options?.pointsAuto,
    isOwn: object => owner.isOwn?.(object) !== false,
    ask: form => ask(owner, form, object),
  }
  const rows = Object.entries(fields).map(([name, field]) => buildRow(name, field, about))
  const shown = preview?.(about)
  const names = pickers(
    about,
    rows.map(({ control }) => control),
  )

  /** What is entered so far, and the first thing that is wrong with it. */
  const read = () => {
    const all: Record<string, unknown> = {}
    const doubts = new Set<TextKey>()
    let problem: Problem | null = null
    for (const row of rows) {
      const { applies, read, element } = row.control
      if (row.of !== undefined) all[row.of] ??= {}
      const entered = (row.of === undefined ? all : all[row.of]) as Record<string, unknown>
      // An object that a pupil's one refers to can have been given.
      const isGiven = row.of !== undefined && about.inExercise
      row.row.hidden = isGiven || applies?.(entered) === false
      if (row.row.hidden) continue
      const answer = read(entered)
      row.row.hidden = element.hidden
      if ('error' in answer) {
        problem ??= { row, answer }
        continue
      }
      if (answer.doubt) doubts.add(answer.doubt)
      Object.assign(entered, { [row.name]: answer.value }, answer.also)
    }
    const wrong = problem ? null : (verify?.(all as Values<F>, about) ?? null)
    const row = rows.find(({ name }) => name === wrong?.[1])
    if (wrong && row) problem = { row, answer: { error: wrong[0], more: wrong[2] } }
    return { entered: all as Values<F>, problem, doubts }
  }
  const show = () => {
    const found = read()
    shown?.show(found.entered)
    if (names) names.hidden = rows.every(({ row, control }) => row.hidden || !control.language)
    return found
  }
  let waiting = 0
  for (const { control, tell } of rows)
    control.element.addEventListener('input', () => {
      clearTimeout(waiting)
      const { problem } = show()
      tell(null)
      // What was wrong with another field can be right now.
      for (const row of rows) if (row !== problem?.row) row.tell(null)
      waiting = window.setTimeout(() => {
        if (problem?.row.control !== control) return
        // What is still to be filled in is no mistake.
        const { part = firstIn(control.element) } = problem.answer as { part?: HTMLElement }
        if ((part as HTMLInputElement).value !== '') tell(problem.answer)
      }, pause)
    })
  show()

  let result: Values<F> | null = null
  const accept = async () => {
    await Promise.all(rows.map(({ control }) => control.ready?.()))
    const { entered, problem, doubts } = read()
    if (problem) {
      problem.row.refuse(problem.answer)
      return false
    }
    for (const title of doubts) showToast(owner, { title, type: 'warning' })
    result = entered
    return true
  }
  const content: Node[] = [...inParts(rows)]
  if (shown) content.push(shown.element)
  if (names) content.push(names)
  const choices = [
    { label: getText('OK'), primary: true, act: accept },
    { label: getText('Cancel'), act: () => true },
  ]
  const name = getTitleAlone(title)
  const heading = words === undefined ? name : directed(spelt(`${name} ${words}`))
  await openDialog(owner, heading, content, choices, { beside: true })
  clearTimeout(waiting)
  return result
}
