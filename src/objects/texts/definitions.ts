import { addQueue } from '../../kernel/base/queue'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { update } from '../../kernel/model/listDisplay'
import type { CAffLiePt } from './CAffLiePt'
import { parametres } from './latexCodes'

const command = String.raw`\\(?:[A-Za-z]+|.)`
const options = String.raw`(?:\s*\[[^\]]*\])*\s*`

/** The beginnings of LaTeX definitions, and how many brace groups end each. */
const forms: readonly (readonly [string, number])[] = [
  [String.raw`\\g?def\s*${command}[^{]*`, 1],
  [
    String.raw`\\(?:(?:re)?newcommand|DeclareMathOperator)\*?\s*(?:\{\s*${command}\s*\}|${command})${options}`,
    1,
  ],
  [String.raw`\\(?:re)?newenvironment\s*\{[^}]*\}${options}`, 2],
  [String.raw`\\definecolor\s*`, 3],
  [String.raw`\\require\s*`, 1],
  [String.raw`\\let\s*${command}\s*=?\s*(?:${command}|.)`, 0],
]
const beginnings = new RegExp(forms.map(([form]) => `(${form})`).join('|'), 'g')

/** What a LaTeX text defines, without the rest of it. */
export function definitionsIn(latex: string): string {
  let found = ''
  for (;;) {
    const match = beginnings.exec(latex)
    if (match === null) return found
    const [, groups] = forms[match.slice(1).findIndex(part => part !== undefined)]
    const end = parametres(groups, latex, beginnings.lastIndex)?.end
    if (end === undefined) {
      // A group that is not closed reaches to the end; the next search begins at the start.
      beginnings.lastIndex = 0
      return found
    }
    found += latex.slice(match.index, end)
    beginnings.lastIndex = end
  }
}

/** What some definitions define; "" stands for what no name tells, as a package. */
const namesIn = (definitions: string) =>
  [...definitions.matchAll(beginnings)].map(
    ([beginning]) => /^\\[a-z]+(?![a-z])\*?[\s{]*(\\[a-z]+|\\.|[^}]+)/i.exec(beginning)?.[1] ?? '',
  )

interface Defined {
  readonly definitions: string
  readonly names: readonly string[]
}

/** The texts of each figure that define something: few or none. */
const defining = new WeakMap<CListeObjets, Map<CElementBase, Defined>>()

/** Figures whose texts are to follow a change. */
const changed = new WeakSet<CListeObjets>()

/** Keeps in mind what a text of a figure defines; other texts follow a change of it. */
export function noteDefinitions(text: CElementBase, latex: string): void {
  const list = text.listeProprietaire
  const definitions = definitionsIn(latex)
  const known = defining.get(list) ?? new Map<CElementBase, Defined>()
  // A text that is not in the figure, such as a preview, defines nothing for others.
  if (definitions === (known.get(text)?.definitions ?? '') || !list.contains(text)) return
  if (definitions === '') known.delete(text)
  else defining.set(list, known.set(text, { definitions, names: namesIn(definitions) }))
  if (!list.documentProprietaire?.svg || changed.has(list)) return
  changed.add(list)
  const follow = () => {
    changed.delete(list)
    update(list)
  }
  // Display work can be given up.
  addQueue(follow, list.id).then(() => changed.delete(list))
}

/**
 * What the texts before one have defined, as far as it uses that; one that is part of another object comes
 * after all.
 */
export function definitionsBefore(text: CAffLiePt): string {
  const list = text.listeProprietaire
  const known = defining.get(list)
  if (!known?.size) return ''
  const own = list.indexOf(text.original ?? text)
  const end = own === -1 ? list.longueur() : own
  const before = [...known]
    .map(([other, defined]) => ({ at: list.indexOf(other), defined }))
    .filter(({ at }) => at !== -1 && at < end)
    .sort((a, b) => b.at - a.at)
  let found = ''
  for (const { defined } of before) {
    const { definitions, names } = defined
    const isUsed = names.some(name => found.includes(name) || text.chaineLatex.includes(name))
    // Without the blank, a letter that follows would belong to the last command.
    if (isUsed) found = `${definitions} ${found}`
  }
  return found
}
