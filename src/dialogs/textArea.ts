/*
 * Builds the field in which the text of a figure is written, either in its own markup or in LaTeX.
 * Around one textarea stand buttons for templates, for codes of values and for characters, which
 * all write into that same textarea, so its value is the only state. Reading passes the text
 * through `texteLu`, then refuses it if it is empty, names something secret during an exercise, or
 * is too long to be stored.
 */
import { createHtmlElement, isComposing } from '../kernel/base/dom'
import { mostTextBytes, Utf8Codec } from '../kernel/base/stream'
import { getText, type TextKey, uiDirection } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { isReserved } from '../kernel/model/reserved'
import { estLatex } from '../objects/texts/CAffLiePt'
import { CCommentaire, texteLu } from '../objects/texts/CCommentaire'
import { CLatex } from '../objects/texts/CLatex'
import { characters } from './characters'
import type { About, Field } from './fields'
import { insert } from './insertion'
import { highlighted } from './latexArea'
import { latexButtons, styleButtons } from './templates'
import { valueCodes } from './valueCodes'

/** Tab goes from gap to gap, so that Escape leads out of the text; the dialog ends with Ctrl and Enter. */
function handleKeys(area: HTMLTextAreaElement): void {
  area.addEventListener('keydown', event => {
    const { key } = event
    // Keys pressed while an input method composes a character belong to that method.
    if (isComposing(event)) return
    if (key === 'Escape') area.closest('dialog')?.querySelector<HTMLElement>('.primary')?.focus()
    if (key !== 'Tab') return
    // Tab is held back even when no brace follows, so it never leaves the text.
    event.preventDefault()
    // An opening brace wins over a closing one, even if that is nearer. In `\dfrac{}{}` Tab goes
    // from the first gap into the second, and once no opening brace is left, past the closing one.
    const brace = ['{', '}'].map(each => area.value.indexOf(each, area.selectionStart))
    const next = brace.find(place => place !== -1)
    if (next !== undefined) area.setSelectionRange(next + 1, next + 1)
  })
}

/** Buttons that put codes of values and formulas into the text. */
const codeButtons = (about: About, area: HTMLTextAreaElement, latex: boolean) =>
  valueCodes(latex).map(({ button: key, available, form, codeOf }) => {
    const button = createHtmlElement('button', { type: 'button', tabindex: -1 })
    button.textContent = getText(key)
    button.disabled = !available(about)
    button.addEventListener('click', async () => {
      // The answer is null when nothing is to be inserted; the caret then simply returns to the
      // text.
      const values = await about.ask(form)
      if (values === null) area.focus()
      else insert(area, codeOf(values))
    })
    return button
  })

/** Whether codes of a text would show what an exercise keeps from its pupils. */
function namesSecrets(chaineCommentaire: string, latex: boolean, list: CListeObjets): boolean {
  // A text object is made from the string just to learn which values its codes refer to.
  const { listValDynUsed: named } = create(latex ? CLatex : CCommentaire, list, {
    chaineCommentaire,
  })
  return named.some(object => isReserved(object) || (object as CElementGraphique).secret)
}

/** What a text of the figure says, in its own markup or in LaTeX. */
export const textArea = (label: TextKey, latex: boolean): Field<string> => ({
  label,
  build(about, now = '') {
    const element = createHtmlElement('div', { class: 'kvxText' })
    const area = createHtmlElement('textarea', {
      wrap: 'off',
      spellcheck: 'false',
      autofocus: '',
    })
    area.value = now
    // The letters of a code say nothing of the words around it.
    const words = uiDirection() === 'rtl' ? 'rtl' : 'auto'
    // The direction is set anew at each input, because typing or deleting a leading `$` switches
    // the text to or from LaTeX.
    const direct = () => {
      area.dir = latex || area.value.startsWith('$') ? 'ltr' : words
    }
    direct()
    area.addEventListener('input', direct)
    handleKeys(area)
    const part = (name: string, content: readonly HTMLElement[]) => {
      const group = createHtmlElement('div', { class: name })
      group.append(...content)
      return group
    }
    element.append(
      part('templates', latex ? latexButtons(area) : styleButtons(area)),
      latex ? highlighted(area) : area,
      part('codes', [
        ...codeButtons(about, area, latex),
        characters(area, () => latex || estLatex(area.value)),
      ]),
    )
    return {
      element,
      read() {
        // The checks below apply to the text as `texteLu` returns it, which is also what the field
        // answers with.
        const value = texteLu(area.value)
        if (value === '') return { error: 'Vide' }
        // The limit is one of bytes and not of characters: an é takes two in UTF-8. Exactly
        // `mostTextBytes` still fits.
        const fits = Utf8Codec.encode(value).length <= mostTextBytes
        // This comes before the answer about length, so a text that is both too long and secret
        // gets this error.
        if (about.inExercise && namesSecrets(value, latex, about.list))
          return { error: 'ErrSyntaxe' }
        return fits ? { value } : { error: 'TexteLong' }
      },
    }
  },
})
