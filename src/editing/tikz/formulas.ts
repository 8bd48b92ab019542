import { commands, displays, environments, otherNames } from './commands'

const signs: Readonly<Record<string, string>> = {
  '\\': '\\textbackslash{}',
  '^': '\\textasciicircum{}',
  '~': '\\textasciitilde{}',
  '−': '\\textminus{}',
  '<': '\\textless{}',
  '>': '\\textgreater{}',
  '|': '\\textbar{}',
  '\r': ' ',
  '\n': ' ',
}

/** Characters that mean something in LaTeX, as themselves. */
export const literal = (text: string) =>
  text.replace(/[\\^~−<>|\r\n]|[&%$#_{}]/g, sign => signs[sign] ?? `\\${sign}`)

/**
 * What makes sense in pages alone: how and where an element shows goes, what is in it stays; a sign given
 * by its number is there itself, and LaTeX has colours by their numbers too.
 */
const forPaper = (latex: string) =>
  latex
    .replace(
      /\\(?:class|cssId|data|enclose|require|style)\s*\{[^{}]*\}|\\bbox\s*(?:\[[^\]]*\])?/g,
      '',
    )
    .replace(/\\unicode\s*\{(x?[\da-f]{1,5})\}/gi, (_, code) =>
      String.fromCodePoint(Number(code.replace(/^x/i, '0x')) || 0x25a1),
    )
    .replace(
      /(\\(?:text)?color(?:box)?)\s*\{#([\da-f]{6})\}/gi,
      (_, command, code) => `${command}[HTML]{${code.toUpperCase()}}`,
    )

const definition =
  /\\(?:def|let|\w*newcommand|\w*newenvironment|DeclareMathOperator|Newextarrow|definecolor)\*?\s*\{?\\?([A-Za-z]+)/g

const namesIn = (text: string) => [...text.matchAll(definition)].map(([, name]) => name)

const part = new RegExp(
  [
    /\\((?:re)?newenvironment|begin|end)\s*\{([A-Za-z]+\*?)\}/,
    /\\(text(?:rm|up|normal|it|bf|sf|tt)?|[fhm]box)\s*\{/,
    /\\([A-Za-z]+)/,
    /\\(?:.|$)|[{}$]/,
    /[À-ÖØ-öø-ſ€]+/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gs',
)

/**
 * A formula as it stands in a LaTeX document. Figures come from strangers, and LaTeX reads files and
 * runs programs where the page's typesetter shows the name of a command that it does not have: so it
 * does here. What a formula defines itself gets a name that means nothing outside. What others have
 * defined before goes with it where it is used: in the document, each formula is by itself.
 */
export function mathematics(latex: string, before = ''): string {
  const isUsed = namesIn(before).some(name =>
    new RegExp(`\\\\${name}(?![A-Za-z])|\\{${name}\\}`).test(latex),
  )
  // A comment would hide the rest of its line, and an empty line would end the formula.
  const text = forPaper(`${isUsed ? before : ''}${latex}`)
    .replace(/(?<!\\)((?:\\\\)*)%.*/g, '$1')
    .replace(/[\r\n]\s*/g, '\n')
    // A sign, unless a definition counts with it.
    .replace(/(?<!\\)#(?!\d)/g, '\\#')
    // LaTeX makes a sign of what follows two of them: of "^^5c", the one that begins commands.
    .replace(/\^(?=\^)/g, '^ ')
  const own = new Set(namesIn(text))
  const nameOf = (name: string, known: ReadonlySet<string>) => {
    if (known.has(name)) return name
    return own.has(name) ? (name.length === 1 ? name : `kvx${name}`) : null
  }
  const words = (code: string) => `\\text{${literal(code)}}`

  /** The open groups: in a text, "$" and "\(" begin or end a formula; elsewhere they are signs. */
  const groups = [{ isText: false, hasFormula: false }]
  let isWhole = true
  const written = text.replace(part, (code, onEnvironment, environment, box, command) => {
    const group = groups[groups.length - 1]
    if (onEnvironment) {
      const inside = displays.get(environment.replace('*', ''))
      const name = inside ?? nameOf(environment, environments)
      return name === null ? words(code) : `\\${onEnvironment}{${name}}`
    }
    if (command) {
      const name = nameOf(command, commands)
      return name === null ? words(code) : (otherNames.get(name) ?? `\\${name}`)
    }
    if (box || code === '{') {
      const isText = box ? !own.has(box) : group.isText && !group.hasFormula
      groups.push({ isText, hasFormula: false })
    } else if (code === '}') {
      isWhole &&= groups.length > 1 && !group.hasFormula
      if (groups.length > 1) groups.pop()
    } else if (/^(?:\$|\\[()[\]])$/.test(code)) {
      if (!group.isText) return code === '$' ? '\\$' : code[1]
      group.hasFormula = !group.hasFormula
      return '$'
    }
    // Formulas have these letters in their texts alone.
    if (/[À-ſ€]/.test(code) && (!group.isText || group.hasFormula)) return `\\text{${code}}`
    return code === '\\' ? '\\ ' : code
  })
  return isWhole && groups.length === 1 ? `$${written}$` : literal(text)
}
