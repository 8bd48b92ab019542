import { textFont } from '../../kernel/base/constants'
import { createHtmlElement } from '../../kernel/base/dom'
import { TextTools } from '../../kernel/base/symbols'
import { Rect } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'

/** A piece of a line in one style. */
export interface Span {
  readonly text: string
  /** Style flags of `TextTools`. */
  readonly flags: number
  /** 1 above the line, -1 below it. */
  readonly level: number
  readonly small: boolean
}

const styleCodes: Record<string, number> = {
  G: TextTools.Gras,
  I: TextTools.Italique,
  U: TextTools.Underline,
}

/**
 * Cuts a line at its "#" codes: #G bold, #I italic, #U underlined, #N plain again, #H(…) above and
 * #L(…) below the line, #H and #L alone small on it, ## the sign itself. The code of an unknown value
 * stays as it was typed. `flags` is the style that the line before has left.
 */
export function parseMarkup(line: string, flags = 0): { spans: Span[]; flags: number } {
  const spans: Span[] = []
  let style = flags
  const add = (text: string, level = 0, small = level !== 0) => {
    if (text !== '') spans.push({ text, flags: style, level, small })
  }
  const [start, ...pieces] = line.split('#')
  add(start)
  for (let i = 0; i < pieces.length; i++) {
    const piece = pieces[i]
    const code = piece[0]
    const raised = /^([HL])\(([^)]*)\)?(.*)$/s.exec(piece)
    if (piece === '') {
      if (i + 1 < pieces.length) add(`#${pieces[++i]}`)
    } else if (raised !== null) {
      add(raised[2], raised[1] === 'H' ? 1 : -1)
      add(raised[3])
    } else if (code === 'N') {
      style = TextTools.Normal
      add(piece.slice(1))
    } else if (code in styleCodes) {
      style |= styleCodes[code]
      add(piece.slice(1))
    } else if (/^(Val|For)\(/.test(piece)) add(`#${piece}`)
    else add(piece, 0, code === 'H' || code === 'L')
  }
  return { spans, flags: style }
}

const heightOf = ({ small }: Span, size: number) => (small ? Math.round((2 * size) / 3) : size)

let ruler: CanvasRenderingContext2D | null | undefined

/** Grows when texts have to be measured again, since fonts have come. */
export let fontEpoch = 0

export function fontsChanged(): void {
  fontEpoch++
}

/** Width in pixels of a line of a font size. */
export function widthOf(spans: readonly Span[], size: number): number {
  ruler ??= typeof document === 'undefined' ? null : createHtmlElement('canvas').getContext('2d')
  let width = 0
  for (const span of spans) {
    const { text, flags } = span
    const height = heightOf(span, size)
    if (ruler) {
      const italic = flags & TextTools.Italique ? 'italic ' : ''
      const bold = flags & TextTools.Gras ? 'bold ' : ''
      ruler.font = `${italic}${bold}${height}px ${textFont}`
      width += ruler.measureText(text).width
    } else width += 0.55 * height * text.length
  }
  return width
}

/** The lines of a text, and the box around them relative to the place of the text. */
export interface Layout {
  readonly lines: readonly { readonly spans: readonly Span[]; readonly baseline: number }[]
  readonly box: Rect
}

/** Breaks a line between its words where it would be wider than there is room. */
function broken(line: string, size: number, most: number): readonly string[] {
  const isTooWide = (text: string) => widthOf(parseMarkup(text).spans, size) > most
  if (most === Number.POSITIVE_INFINITY || !isTooWide(line)) return [line]
  const lines: string[] = []
  for (const word of line.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`
    if (lines.length === 0 || isTooWide(longer)) lines.push(word)
    else lines[lines.length - 1] = longer
  }
  return lines
}

/** Lays lines out below one another, none wider than `most`, in a box that is aligned so at its place. */
export function layOut(
  given: readonly string[],
  size: number,
  most: number,
  across: number,
  down: number,
): Layout {
  const texts = given.flatMap(line => broken(line, size, most))
  // Above and below the line takes room, in each line that has it.
  const extra = texts.map(text => (/#[HL]/.test(text) ? size / 3 : 0))
  const height = extra.reduce((sum, room) => sum + room, size + (texts.length - 1) * (size + 2))
  const top = Math.max(...extra) - [0, height / 2 + 1, height + 2][down]
  let baseline = top + size - 2
  let flags = 0
  let width = 0
  const lines = texts.map((text, i) => {
    const line = parseMarkup(text, flags)
    flags = line.flags
    width = Math.max(width, widthOf(line.spans, size))
    const at = { spans: line.spans, baseline }
    baseline += size + 2 + extra[i]
    return at
  })
  return { lines, box: new Rect((-width * across) / 2, top, width, height) }
}

/** Describes the pieces of a line inside an open text element. */
export function dessineSpans(d: Drawing, spans: readonly Span[], size: number): void {
  let current = 0
  for (const span of spans) {
    const { text, flags, level } = span
    d.open('tspan')
      .set('dy', ((current - level) * size) / 3)
      .set('style', `font-size:${heightOf(span, size)}px;${TextTools.styleEcriture(flags)}`)
      .text(text)
      .close()
    current = level
  }
}
