/*
 * Lets the user refer to things by pointing at them, in two ways. Fold-out lists hold buttons that
 * insert values, functions or usual angles into a formula; they go by the input that last had the
 * focus, whose control tells the language and whether it is an angle. A list is filled anew each
 * time it unfolds. Apart from that, a field offers objects of some kinds and shows a description
 * of the one chosen.
 */
import { ComplexCalcParser, type FormulaLanguage } from '../calculation/language/CalcParser'
import { type FunctionName, functionTables } from '../calculation/tree/functionTable'
import { getNom } from '../editing/describe/composedNames'
import { infoHist } from '../editing/descriptions'
import { select } from '../editing/queries'
import { angleChoicesDegrees, angleChoicesRadians, uniteDegre } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { getText, getTitle, type TextKey, textOr } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { type About, type Control, choice, type Entered, type Field, lastBefore } from './fields'
import { insert } from './insertion'

/** Something to be put into a formula. */
interface Piece {
  /**
   * What is inserted. It is also the label of the button, unless a caret is given.
   */
  readonly text: string
  /** Where the caret then stands, if not behind it. */
  readonly caret?: number
  /** It is all of the formula. */
  readonly replaces?: boolean
  /**
   * Called when the button is pointed at or focused, so unfolding a long list does not work out
   * each description.
   */
  info?(): string
}

function values(about: About, language: FormulaLanguage): readonly Piece[] {
  // Only a complex formula is offered complex values; every other language, that of matrices
  // included, takes the real ones.
  const isComplex = language === ComplexCalcParser
  const calculation = isComplex ? CalcNatures.NTteValROuCOuFoncROuC : CalcNatures.NTteValOuFoncR
  const found = select(about.list, { calculation, upTo: lastBefore(about) })
  return found
    .map(value => ({ text: value.nomDansFormules(), info: () => infoHist(value) }))
    .filter(({ text }) => text !== '')
}

/** The keys of some help texts have a capital. */
function helpOf(name: FunctionName): string {
  // A text that is missing comes back as its own key, and that is how a miss is noticed. For 'sin'
  // the key 'infosin' is tried first, then 'infoSin'.
  const key = `info${name}`
  const text = textOr(key)
  return text === key ? textOr(`info${name.charAt(0).toUpperCase()}${name.slice(1)}`) : text
}

function functions({ list }: About, language: FormulaLanguage): readonly Piece[] {
  const isComplex = language === ComplexCalcParser
  // The place of a table is the number of separators its functions need, so the first table holds
  // those with one argument.
  const all = functionTables.flatMap(({ real, complex }, commas) =>
    (isComplex ? complex : real).map((key): Piece => {
      const name = list.texts[key] ?? ''
      // With a decimal comma the separator is a semicolon. A function called max with one
      // separator gives 'max(,)' or 'max(;)', and the caret at 4 stands right behind the bracket.
      const text = `${name}(${(list.decimalDot ? ',' : ';').repeat(commas)})`
      return { text, caret: name.length + 1, info: () => helpOf(key) }
    }),
  )
  // The square root has two names, which are one in some languages.
  return all.filter(({ text }, i) => all.findIndex(other => other.text === text) === i)
}

const usualAngles = ({ list }: About): readonly Piece[] =>
  (list.uniteAngle === uniteDegre ? angleChoicesDegrees : angleChoicesRadians).map(text => ({
    text,
    replaces: true,
  }))

/**
 * The order matters: pickers takes the third tab for that of the angles.
 */
const sorts = [
  ['Valeurs', values],
  ['Fonctions', functions],
  ['AngUs', usualAngles],
] as const

/**
 * Names of the figure and of the language to be put into the formulas of a dialog, where the caret was
 * last. They unfold within the dialog, so that nothing covers the formula; null where there is none.
 */
export function pickers(about: About, controls: readonly Control<unknown>[]): HTMLElement | null {
  const formulas = controls.filter(({ language }) => language !== undefined)
  if (formulas.length === 0) return null
  const element = createHtmlElement('div', { class: 'kvxPickers' })
  const names = createHtmlElement('div', { class: 'names', dir: 'ltr' })
  const info = createHtmlElement('p', { class: 'info', 'aria-live': 'polite' })
  let last: HTMLInputElement | null = null

  // An element that is not displayed has no offsetParent.
  const isThere = (field: HTMLElement) => field.offsetParent !== null
  // A control is either an input itself or a container with several, and both give a flat list.
  const inputs = () =>
    formulas.flatMap(({ element: own }) =>
      own instanceof HTMLInputElement ? [own] : [...own.querySelectorAll('input')],
    )
  // An input that has been hidden since it had the focus no longer counts; the first one in view
  // takes its place.
  const field = () => (last && isThere(last) ? last : inputs().find(isThere)) as HTMLInputElement
  const formula = () =>
    formulas.find(({ element: own }) => own.contains(field())) as Control<unknown>

  function button({ text, caret, replaces, info: describe }: Piece): HTMLButtonElement {
    const shown = createHtmlElement('button', { type: 'button', class: 'pick', tabindex: '-1' })
    // With a caret given, the bracket and separators are left off: 'max(,)' with the caret at 4 is
    // shown as 'max'.
    shown.textContent = caret === undefined ? text : text.slice(0, caret - 1)
    const tell = () => {
      info.textContent = describe?.() ?? ''
    }
    shown.addEventListener('pointerenter', tell)
    shown.addEventListener('focus', tell)
    shown.addEventListener('click', () => {
      const target = field()
      // With all of the old text selected, the insertion takes its place.
      if (replaces) target.select()
      insert(target, text, caret)
    })
    return shown
  }
  const tabs = sorts.map(([key, pieces]) => {
    const tab = createHtmlElement('button', {
      type: 'button',
      class: 'pick',
      'aria-expanded': 'false',
    })
    tab.textContent = getTitle(key)
    tab.addEventListener('click', () => {
      // Read before folding, which sets each tab to 'false'; afterwards an open tab would look
      // closed and unfold again.
      const opens = tab.getAttribute('aria-expanded') === 'false'
      fold()
      if (!opens) return
      tab.setAttribute('aria-expanded', 'true')
      const { language } = formula()
      names.append(...pieces(about, language as FormulaLanguage).map(button))
      // Only the first name is reached with the Tab key; the arrow keys lead on to the others.
      names.firstElementChild?.setAttribute('tabindex', '0')
      element.scrollIntoView({ block: 'nearest' })
    })
    return tab
  })
  const angles = tabs[2]
  function fold(): void {
    for (const tab of tabs) tab.setAttribute('aria-expanded', 'false')
    names.replaceChildren()
    info.textContent = ''
  }
  const follow = (target: HTMLInputElement) => {
    // The former formula is looked up before last changes, since formula() goes by it. An open
    // list folds when its contents would not suit the new formula.
    const before = last && formula()
    last = target
    const { isAngle = false, language } = formula()
    angles.hidden = !isAngle
    if (before && (before.language !== language || before.isAngle !== isAngle)) fold()
  }
  // Until something has the focus, the first formula decides.
  angles.hidden = !formulas[0].isAngle
  for (const { element: own } of formulas)
    own.addEventListener('focusin', ({ target }) => follow(target as HTMLInputElement))
  // A press leaves the caret where the name is wanted.
  element.addEventListener('pointerdown', event => {
    if (event.target instanceof HTMLButtonElement) event.preventDefault()
  })
  names.addEventListener('keydown', event => {
    const step = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key]
    if (step === undefined) return
    event.preventDefault()
    const all = [...names.children] as HTMLElement[]
    const at = all.indexOf(event.target as HTMLElement)
    // Adding the length keeps the place from going below zero: among five names, a step left from
    // the first gives (0 - 1 + 5) % 5 = 4, the last.
    all[(at + step + all.length) % all.length].focus()
  })
  const bar = createHtmlElement('div', { class: 'tabs' })
  bar.append(...tabs)
  element.append(bar, names, info)
  return element
}

/** A choice among objects, with what the chosen one is. */
export const described = <T extends CElementBase | null>(field: Field<T>): Field<T> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    const element = createHtmlElement('div', { class: 'kvxPicked' })
    const info = createHtmlElement('output', { 'aria-label': getText('ChoixValeurDlg3') })
    element.append(control.element, info)
    let shown: T | null = null
    return {
      element,
      read(above) {
        const answer = control.read(above)
        const chosen = 'value' in answer ? answer.value : null
        // The description is worked out only when the choice has changed, however often the field
        // is read. An error counts as no choice and clears it.
        if (chosen !== shown) info.textContent = chosen === null ? '' : infoHist(chosen)
        shown = chosen
        return answer
      },
    }
  },
})

/** One of the figure's objects of some kinds. */
export const pick = <T extends CElementBase>(
  label: TextKey,
  kind: NatureMask,
  among = (about: About, _above: Entered) =>
    select(about.list, { calculation: kind, upTo: lastBefore(about) }) as readonly CElementBase[],
): Field<T> => ({
  ...described(
    choice(label, (about, above) =>
      among(about, above).map(object => [object as T, getNom(object)] as const),
    ),
  ),
  needs: kind,
})
