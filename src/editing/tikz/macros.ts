/** What a command or environment of the user stands for; "#1" and so on are what follows it. */
interface Macro {
  readonly body: string
  /** What stands before, between and behind what follows; mostly nothing. */
  readonly marks: readonly string[]
  /** The first of what follows, where it is left out. */
  readonly usual?: string
}

const command = String.raw`\{?\s*(\\(?:[A-Za-z]+|.))\s*\}?\s*`
const places = String.raw`(?:\[(\d)\])?\s*(?:\[([^\]]*)\])?\s*`

const definition = new RegExp(
  [
    String.raw`\\g?def\s*${command}([^{]*)(?=\{)`,
    String.raw`\\(?:re)?newcommand\*?\s*${command}${places}`,
    String.raw`\\(?:re)?newenvironment\s*\{([^}]*)\}\s*${places}`,
    String.raw`\\(DeclareMathOperator\*?)\s*${command}`,
    String.raw`\\let\s*${command}=?\s*(\\[A-Za-z]+|\\?[^\\{}])`,
  ]
    .map(form => `^(?:${form})`)
    .join('|'),
  's',
)

const token = /^(?:\\(?:begin|end)\s*\{[^{}]*\}|\\[A-Za-z]+|\\.|.)/s

/** Commands whose first or second argument is still to come: what stands there is one whole. */
const argument = String.raw`(?:\{(?:[^{}]|\{[^{}]*\})*\}|[^\\{}])`
const isAwaited = new RegExp(
  String.raw`(?:[\^_]|\\(?:sqrt|vec|bar|hat|tilde|d*dot|(?:over|under|wide|math|bold|text)[a-z]+` +
    String.raw`|(?:[dtc]?frac|[dt]?binom|overset|underset|stackrel)(?:\s*${argument})?))\s*$`,
)

const unmarked = (count: string | undefined) => Array<string>(Number(count ?? 0) + 1).fill('')

/** A command ends where no letter follows. */
const beside = (before: string, after: string) =>
  /(?<!\\)(?:\\\\)*\\[A-Za-z]+$/.test(before) && /^[A-Za-z]/.test(after)
    ? `${before} ${after}`
    : before + after

/** What a command is followed by, a group or a sign, and the rest. */
function next(text: string): readonly [string, string] {
  const from = text.trimStart()
  if (from[0] !== '{') {
    const [first] = token.exec(from) ?? ['']
    return [first, from.slice(first.length)]
  }
  let depth = 0
  for (const { 0: sign, index } of from.matchAll(/\\.|[{}]/gs)) {
    if (sign === '{') depth++
    else if (sign === '}' && --depth === 0) return [from.slice(1, index), from.slice(index + 1)]
  }
  return [from.slice(1), '']
}

/** What the commands of a formula stand for: that of LaTeX is itself, whatever its name means later. */
type Macros = Map<string, Macro | string>

/** Keeps what the beginning of a text defines, and gives the rest; null where it defines nothing. */
function define(text: string, macros: Macros): string | null {
  const found = definition.exec(text)
  if (found === null) return null
  const [all, def, signs, name, count, usual, environment, places, first, kind, operator, ...same] =
    found
  const rest = text.slice(all.length)
  if (same[0] !== undefined) {
    const [alias, original] = same
    macros.set(alias, macros.get(original) ?? original)
    return rest
  }
  const [body, after] = next(rest)
  if (def) macros.set(def, { body, marks: signs.trimEnd().split(/#\d/) })
  else if (name) macros.set(name, { body, marks: unmarked(count), usual })
  else if (operator)
    macros.set(operator, {
      body: `\\${kind.replace('DeclareMathOperator', 'operatorname')}{${body}}`,
      marks: [''],
    })
  else {
    const [end, behind] = next(after)
    macros.set(`\\begin{${environment}}`, { body, marks: unmarked(places), usual: first })
    macros.set(`\\end{${environment}}`, { body: end, marks: [''] })
    return behind
  }
  return after
}

/** More than this, and a command goes on for ever. */
const mostReplaced = 2000
const longest = 100_000

/**
 * A formula with what its own commands stand for in their place; null for one that has no end. LaTeX lets a
 * command take others apart, and what comes of that cannot be seen before.
 */
export function withoutMacros(latex: string): string | null {
  if (!/\\(?:g?def|let|(?:re)?new|Declare)/.test(latex)) return latex
  const macros: Macros = new Map()
  let done = ''
  let last = ''
  let text = latex
  let replaced = 0
  while (text !== '') {
    const rest = define(text, macros)
    if (rest !== null) {
      text = rest
      continue
    }
    const [sign] = token.exec(text) as RegExpExecArray
    text = text.slice(sign.length)
    const macro = macros.get(sign.replace(/\s+/, '')) ?? sign
    if (typeof macro === 'string') {
      done += beside(last, macro).slice(last.length)
      last = macro
      continue
    }
    if (++replaced > mostReplaced || text.length > longest) return null
    const { body, marks, usual } = macro
    const [before, ...ends] = marks
    if (text.startsWith(before)) text = text.slice(before.length)
    const given: string[] = []
    if (usual !== undefined) {
      const [all, option] = /^\s*\[([^\]]*)\]/.exec(text) ?? ['', usual]
      given.push(option)
      text = text.slice(all.length)
    }
    for (const end of ends.slice(given.length)) {
      const at = end === '' ? -1 : text.indexOf(end)
      const [one, after] = at === -1 ? next(text) : [text.slice(0, at), text.slice(at + end.length)]
      given.push(one)
      text = after
    }
    const whole = body
      .split(/#(\d)/)
      .reduce((before, part, i) => beside(before, i % 2 ? (given[Number(part) - 1] ?? '') : part))
    text = beside(isAwaited.test(done) ? `{${whole}}` : whole, text)
  }
  return done
}
