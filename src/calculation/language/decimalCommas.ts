import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { type Name, type NameRules, nameAt, validationNomVariableOuCalcul } from './names'

/** What stands between two parentheses, or all of a formula. */
interface Level {
  /** How many arguments it has. */
  readonly size: number
  /** The second argument names the variable of an integral or a sum. */
  readonly binds: boolean
  /** Places of its commas and semicolons. */
  readonly marks: number[]
}

function argumentsOf(name: Name | null): number {
  if (name?.kind === 'builtIn') return name.builtIn.arity
  if (name?.kind === 'function') return name.object.nombreVariables()
  return name?.kind === 'value' && name.object.estMatrice() ? 2 : 1
}

/** Which commas of a level can only be decimal; where it can't be told, none. */
function decimals(text: string, { size, binds, marks }: Level): readonly number[] {
  const commas = marks.filter(at => text[at] === ',')
  if (size === 1) return commas.filter(at => /\d/.test(text.slice(Math.max(at - 1, 0), at + 2)))
  if (binds) {
    const variable = marks.findIndex((at, i) =>
      validationNomVariableOuCalcul(text.slice(at + 1, marks[i + 1]).trim()),
    )
    const parts = [
      { size: 1, binds: false, marks: marks.slice(0, variable) },
      { size: size - 2, binds: false, marks: marks.slice(variable + 2) },
    ]
    return variable === -1 ? [] : parts.flatMap(part => decimals(text, part))
  }
  const between = commas.filter(at => /^\d,\d/.test(text.slice(at - 1)))
  const others = marks.length - between.length
  return marks.length >= size && others === size - 1 ? between : []
}

/**
 * What was typed with decimal commas, as formulas are written: 0,5*max(1,5;x) becomes
 * 0.5*max(1.5,x). Each letter keeps its place.
 */
export function withoutDecimalCommas(text: string, list: CListeObjets, rules: NameRules): string {
  const whole: Level = { size: 1, binds: false, marks: [] }
  const levels = [whole]
  const open = [whole]
  for (const { 0: found, index: at } of text.matchAll(/(\p{L}+['"]?\d*)?\(|[),;]/gu)) {
    if (found === ')') {
      if (open.length > 1) open.pop()
    } else if (found === ',' || found === ';') open[open.length - 1].marks.push(at)
    else {
      const name = nameAt(text, at, list, null, rules)
      const size = argumentsOf(name)
      const level = { size, binds: name?.kind === 'builtIn' && size > 3, marks: [] }
      levels.push(level)
      open.push(level)
    }
  }
  const written = text.replaceAll(';', ',').split('')
  for (const level of levels) for (const at of decimals(text, level)) written[at] = '.'
  return written.join('')
}
