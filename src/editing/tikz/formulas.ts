import { commands, displays, environments, otherNames, textCommands } from './commands'
import { withoutMacros } from './macros'

const signs: Readonly<Record<string, string>> = {
  '\\': '\\textbackslash{}',
  '^': '\\textasciicircum{}',
  '~': '\\textasciitilde{}',
  '−': '\\textminus{}',
  '<': '\\textless{}',
  '>': '\\textgreater{}',
  '|': '\\textbar{}',
  // In German and Spanish documents it begins a command: "A is Ä there.
  '"': '\\char34{}',
  '\r': ' ',
  '\n': ' ',
}

/** Characters that mean something in LaTeX, as themselves. */
export const literal = (text: string) =>
  text.replace(/[\\^~−<>|"\r\n]|[&%$#_{}]/g, sign => signs[sign] ?? `\\${sign}`)

/** Letters and punctuation that LaTeX has in texts without more packages, as a range of signs. */
export const ofTexts = '¡-«®-°´¶¸º-ÖØ-öø-ſȘ-ț‐-―‘-‚“-„†‡…‰‹›⁄€℃№™'

/**
 * What makes sense in pages alone: how and where an element shows goes, what is in it stays; a sign given
 * by its number is there itself, and LaTeX has colours by their numbers too.
 */
const forPaper = (latex: string) =>
  latex
    .replace(
      /\\(?:class|cssId|data|enclose|label|require|style|tag)\s*\{[^{}]*\}|\\bbox\s*(?:\[[^\]]*\])?/g,
      '',
    )
    .replace(/\\unicode\s*\{(x?[\da-f]{1,5})\}/gi, (_, code) =>
      String.fromCodePoint(Number(code.replace(/^x/i, '0x')) || 0x25a1),
    )
    .replace(
      /(\\(?:text)?color(?:box)?)\s*\{#([\da-f]{6})\}/gi,
      (_, command, code) => `${command}[HTML]{${code.toUpperCase()}}`,
    )
    // Raised already: the command for degrees would raise it again.
    .replace(/\^\s*({\s*)?°/g, '^$1\\circ ')

const part = new RegExp(
  [
    /\\(?<edge>begin|end)\s*\{(?<environment>[A-Za-z]+\*?)\}/,
    /\\(?<old>p?matrix|cases|displaylines)\s*\{/,
    /\\(?<box>text(?:rm|up|normal|it|bf|sf|tt)?|[fhm]box|f?colorbox(?:\[HTML\])?(?:\s*\{\w+\})+)\s*\{/,
    /\\verb\*?(?<mark>[^A-Za-z\s*])(?<verbatim>.*?)\k<mark>/,
    /\\(?<command>[A-Za-z]+)/,
    /\\\\\s*\[\s*-?[\d.]+\s*[a-z]{2}\s*\]/,
    // A line can begin with a bracket that gives no distance.
    /(?<row>\\\\)(?=\s*\[)/,
    /\\(?:.|$)|[{}$#%`]|(?<!\\char\s*)"/,
    new RegExp(`(?<sign>[${ofTexts}]+)`),
  ]
    .map(({ source }) => source)
    .join('|'),
  'gs',
)

/** Signs that become commands with braces, where a fraction or an accent takes them as they stand: \frac1π. */
const bare = /(?<=[\^_]\s*|\\[A-Za-z]+\s*|\\[cdt]?frac\s*\S)[°¼-¾\u0370-\u03ff\u2100-\u214f⅐-⅞]/g

const words = (code: string) => `\\text{${literal(code)}}`

/** What is open in a formula: in a text, "$" and "\(" begin or end a formula; elsewhere they are signs. */
interface Group {
  readonly end: string
  /** What ends it for LaTeX, where that is something else. */
  readonly written?: string
  readonly isText: boolean
  hasFormula: boolean
}

/**
 * A formula as it stands in a LaTeX document. Figures come from strangers, and LaTeX reads files and
 * runs programs where the page's typesetter shows the name of a command that it does not have: so it
 * does here. `before` is what others have defined: in the document, each formula is by itself.
 */
export function mathematics(latex: string, before = ''): string {
  // A comment would hide the rest of its line, and an empty line would end the formula.
  const text = withoutMacros(
    // Some signs are others, which must be seen for what they are.
    forPaper((before + latex).normalize('NFC'))
      .replace(/(?<!\\)((?:\\\\)*)%.*/g, '$1')
      .replace(/[\r\n]\s*/g, '\n'),
  )
  if (text === null) return literal(latex)
  const groups: Group[] = [{ end: '', isText: false, hasFormula: false }]
  // What closes more than it opened would go on outside of the formula; the page shows no such formula.
  let isWhole = true
  // LaTeX has several lines in environments alone.
  let hasLines = false
  const open = (end: string, isText = false, written = end) => {
    groups.push({ end, isText, written, hasFormula: false })
  }
  const close = (end: string) => {
    const group = groups[groups.length - 1]
    isWhole &&= group.end === end && !group.hasFormula
    if (groups.length > 1) groups.pop()
    return group.written ?? end
  }
  const written = text.replace(bare, '{$&}').replace(part, (code, ...found) => {
    const { edge, environment, old, box, mark, verbatim, command, row, sign } = found.at(-1)
    const group = groups[groups.length - 1]
    if (edge) {
      const bare = environment.replace('*', '')
      const name = displays.get(bare) ?? (environments.has(environment) ? environment : null)
      if (name === null) return words(code)
      if (edge === 'end') return close(`\\end{${name}}`)
      open(`\\end{${name}}`)
      return `\\begin{${name}}`
    }
    if (old) {
      const name = old === 'displaylines' ? 'gathered' : old
      open('}', false, `\\end{${name}}`)
      return `\\begin{${name}}`
    }
    if (groups.length === 1 && /^\\(?:\\|newline$)/.test(code)) {
      hasLines = true
      return code.endsWith(']') ? `${code}&` : '\\\\{}&'
    }
    if (row) return `${row}{}`
    if (mark) return `\\texttt{${literal(verbatim)}}`
    if (command) {
      if (!commands.has(command)) return words(code)
      isWhole &&= !group.isText || group.hasFormula || textCommands.has(command)
      return otherNames.get(command) ?? `\\${command}`
    }
    if (box || code === '{') {
      open('}', box !== undefined || (group.isText && !group.hasFormula))
      return code
    }
    if (code === '}') return close(code)
    if (/^(?:\$|\\[()[\]])$/.test(code)) {
      if (!group.isText) return code === '$' ? '\\$' : code[1]
      group.hasFormula = !group.hasFormula
      return '$'
    }
    if (/^[#%"]$/.test(code)) return literal(code)
    // Before a brace it would make a number of it.
    if (code === '`') return '\\text{\\textquoteleft}'
    if (sign && (!group.isText || group.hasFormula)) return `\\text{${code}}`
    return code === '\\' ? '\\ ' : code
  })
  if (!isWhole || groups.length > 1) return literal(latex)
  // LaTeX makes a sign of what follows two of them: of "^^5c", the one that begins commands.
  const safe = written.replace(/\^(?=\^)/g, '^ ')
  return hasLines ? `$\\begin{aligned}&${safe}\\end{aligned}$` : `$${safe}$`
}
