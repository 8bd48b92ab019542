import { createHtmlElement } from '../kernel/base/dom'
import { getTitle, getUiLanguage, type TextKey } from '../kernel/base/texts'
import { typeset } from '../kernel/base/typesetter'
import { insert, type TextField } from './insertion'

/** Where a template has room for something. */
const gap = '□'

/** Puts a template around what is selected, which fills its first gap; the others stay empty. */
function wrap(field: TextField, template: string): void {
  const { value, selectionStart, selectionEnd } = field
  const selected = value.slice(selectionStart ?? value.length, selectionEnd ?? value.length)
  const [before, ...after] = template.split(gap)
  insert(field, before + selected + after.join(''), before.length)
}

function templateButton(field: TextField, template: string, title: string): HTMLButtonElement {
  const button = createHtmlElement('button', { type: 'button', tabindex: -1, title })
  button.setAttribute('aria-label', title)
  // The caret stays where the template is wanted.
  button.addEventListener('pointerdown', event => event.preventDefault())
  button.addEventListener('click', () => wrap(field, template))
  return button
}

/** The styles of a text, each with the element that shows it. */
const styles: readonly (readonly [TextKey, string, 'sup' | 'sub' | 'span' | 'b' | 'i' | 'u'])[] = [
  ['Exposant', '#H(□)', 'sup'],
  ['Indice', '#L(□)', 'sub'],
  ['Normal', '#N□', 'span'],
  ['Gras', '#G□', 'b'],
  ['Italique', '#I□', 'i'],
  ['Souligne', '#U□', 'u'],
]

export const styleButtons = (field: TextField): readonly HTMLElement[] =>
  styles.map(([key, template, tag]) => {
    const button = templateButton(field, template, getTitle(key))
    const letter = createHtmlElement('span')
    const styled = createHtmlElement(tag)
    const isBeside = template.includes('(')
    styled.textContent = isBeside ? gap : 'A'
    letter.append(isBeside ? 'A' : '', styled)
    button.append(letter)
    return button
  })

const { raw } = String
const lines = (...all: string[]) => all.join('\n')
const matrix = (...rows: string[]) => lines(raw`\begin{matrix}`, ...rows, raw`\end{matrix}`)

/** In three rows of nine. */
function latexTemplates(): readonly string[] {
  const array = getUiLanguage() === 'ar' ? raw`\begin{array}{r}` : raw`\begin{array}{l}`
  const column = (...rows: string[]) => lines(array, ...rows, raw`\end{array}`)
  return [
    ...[raw`\dfrac{□}{□}`, raw`\sqrt{□}`, raw`\sqrt [□] {□}`, raw`\overrightarrow {□}`],
    ...[raw`\overline {□}`, raw`\underline {□}`, raw`\int_{□}^{□} `, raw`\sum_{□}^{□}`],
    ...[raw`\text{□}`, raw`\left( □ \right)`, raw`\left[ □ \right]`, raw`\left\{ □ \right.`],
    ...[raw`\left\{ □ \right\}`, raw`\left| □ \right|`, raw`\left\| □ \right\|`],
    ...[column('□ ', raw`\\ □`), matrix('□ & □'), matrix('□ & □', raw`\\ □ & □`)],
    ...[column('□ ', raw`\\ □`, raw`\\ □`), matrix('□ & □ & □'), raw`\widehat{□}`],
    ...[
      raw`\lim_{x \to {□}}`,
      raw`\sin □`,
      raw`\cos □`,
      raw`\tan □`,
      raw`\mathrm{e}^{□}`,
      raw`\ln □`,
    ],
  ]
}

/** The templates as they will look, one after the other: what is typed meanwhile need not wait. */
async function draw(buttons: readonly (readonly [HTMLElement, string])[]): Promise<void> {
  for (const [button, template] of buttons)
    try {
      // An empty text looks like any other gap.
      const { svg } = await typeset(template.replace('text{□}', 'text{Aa}'), 12)
      const picture = svg.cloneNode(true) as SVGElement
      // The lines of formulas are thinner than a pixel at this size.
      for (const part of picture.querySelectorAll<SVGElement>('[stroke-width="0"]'))
        part.style.strokeWidth = '22'
      button.append(picture)
    } catch {
      button.append(button.title)
    }
}

export function latexButtons(field: TextField): readonly HTMLElement[] {
  const buttons = latexTemplates().map(template => {
    const code = template.replaceAll(gap, '').replace(/\s+/g, ' ').trim()
    return [templateButton(field, template, code), template] as const
  })
  draw(buttons)
  return buttons.map(([button]) => button)
}
