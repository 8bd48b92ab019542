import { createHtmlElement } from '../kernel/base/dom'

/** Brackets with the place of their partner, null for one that has none; those after a backslash are none. */
export function brackets(latex: string): ReadonlyMap<number, number | null> {
  const found = new Map<number, number | null>()
  const open: Record<string, number[]> = { '}': [], ')': [] }
  for (const { 0: bracket, index } of latex.matchAll(/\\[\s\S]|[{}()]/g)) {
    if (bracket.length > 1) continue
    found.set(index, null)
    if (bracket === '{' || bracket === '(') {
      open[bracket === '{' ? '}' : ')'].push(index)
      continue
    }
    const partner = open[bracket].pop()
    if (partner === undefined) continue
    found.set(index, partner)
    found.set(partner, index)
  }
  return found
}

/** What is coloured in LaTeX, each kind by a class; none goes over the end of a line. */
const kinds = { comment: '%.*', equation: '\\$[^$]*\\$', command: '\\\\(?:[A-Za-z]+|.)' }
const tokens = new RegExp(
  `${Object.entries(kinds)
    .map(([kind, pattern]) => `(?<${kind}>${pattern})`)
    .join('|')}|(?<punctuation>[{}()[\\]&^_])`,
  'g',
)

/** A line in its colours; each bracket is a piece of its own. */
function colouredLine(text: string): HTMLElement {
  const line = createHtmlElement('div')
  let done = 0
  for (const { 0: token, index, groups = {} } of text.matchAll(tokens)) {
    line.append(text.slice(done, index))
    const kind = Object.keys(groups).find(name => groups[name] !== undefined) ?? ''
    for (const piece of token.split(/(?=[{}()])|(?<=[{}()])/)) {
      const span = createHtmlElement('span', { class: kind })
      span.textContent = piece
      line.append(span)
    }
    done = index + token.length
  }
  line.append(text.slice(done))
  return line
}

/** The piece of some lines that begins at a place of the whole text. */
function pieceAt(lines: HTMLCollection, place: number): Element | null {
  let left = place
  for (const line of lines) {
    const length = (line.textContent as string).length
    if (left <= length) {
      for (const piece of line.childNodes) {
        if (left === 0 && piece instanceof Element) return piece
        left -= (piece.textContent as string).length
      }
      return null
    }
    left -= length + 1
  }
  return null
}

/**
 * Colours the LaTeX of a text area by a copy behind it; the area's own letters are transparent. At the
 * caret a bracket is marked with its partner, a brace without one as a mistake.
 */
export function highlighted(area: HTMLTextAreaElement): HTMLElement {
  const holder = createHtmlElement('div', { class: 'kvxLatex', dir: 'ltr' })
  const behind = createHtmlElement('div', { 'aria-hidden': 'true' })
  const code = createHtmlElement('code')
  behind.append(code)
  holder.append(behind, area)
  let lines: readonly string[] = []
  let pairs = brackets('')
  let marked: readonly (Element | null)[] = []

  const mark = () => {
    for (const piece of marked) piece?.classList.remove('match', 'error')
    marked = []
    const { value, selectionStart: caret, selectionEnd } = area
    if (caret !== selectionEnd) return
    const at = [caret - 1, caret].find(place => pairs.has(place))
    if (at === undefined) return
    const partner = pairs.get(at) ?? null
    if (partner === null && !'{}'.includes(value[at])) return
    marked = [at, partner ?? at].map(place => pieceAt(code.children, place))
    for (const piece of marked) piece?.classList.add(partner === null ? 'error' : 'match')
  }
  /** Only the lines that have changed are built anew: a long text is typed as fluently as a short one. */
  const colour = () => {
    const now = area.value.split('\n')
    const shorter = Math.min(now.length, lines.length)
    let first = 0
    while (first < shorter && now[first] === lines[first]) first++
    let last = 0
    while (last < shorter - first && now.at(-1 - last) === lines.at(-1 - last)) last++
    for (const line of [...code.children].slice(first, lines.length - last)) line.remove()
    const before = code.children[first] ?? null
    for (const text of now.slice(first, now.length - last))
      code.insertBefore(colouredLine(text), before)
    lines = now
    pairs = brackets(area.value)
    mark()
  }
  area.addEventListener('input', colour)
  area.addEventListener('scroll', () => {
    code.style.transform = `translate(${-area.scrollLeft}px,${-area.scrollTop}px)`
  })
  for (const event of ['keyup', 'pointerup', 'focus']) area.addEventListener(event, mark)
  colour()
  return holder
}
