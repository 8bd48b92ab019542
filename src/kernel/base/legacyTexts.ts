/** Accented letters as LaTeX commands, the way old figures hold them inside texts. */
const accents: readonly [string, string][] = [
  ['\\acute{e}', 'é'],
  ['\\grave{e}', 'è'],
  ['\\grave{a}', 'à'],
  ['\\grave{u}', 'ù'],
  ['\\hat{a}', 'â'],
  ['\\hat{e}', 'ê'],
  ['\\hat{o}', 'ô'],
  ['\\hat{i}', 'î'],
]

function replaceWhilePresent(text: string, pattern: RegExp, replacement: string): string {
  let now = text
  for (;;) {
    const next = now.replace(pattern, replacement)
    if (next === now) return now
    now = next
  }
}

/**
 * Texts of old figures have their accented letters outside the text groups of LaTeX, as commands;
 * this joins groups and letters again: \text{caf}\acute{e} becomes \text{café}.
 */
export function mergeLatexAccents(text: string): string {
  if (!text.includes('\\text{')) return text
  let merged = text
  for (const [command, letter] of accents) {
    if (!merged.includes(command)) continue
    const escaped = command.replace(/[\\{}]/g, '\\$&')
    merged = replaceWhilePresent(
      merged,
      new RegExp(`\\\\text\\{([^{}]*)\\}${escaped} *\\\\text\\{`, 'g'),
      `\\text{$1${letter}`,
    )
    merged = replaceWhilePresent(
      merged,
      new RegExp(`\\\\text\\{([^{}]*)\\}${escaped}`, 'g'),
      `\\text{$1${letter}}`,
    )
  }
  merged = merged.replaceAll('\\text{}', '')
  return replaceWhilePresent(merged, /\\text\{([^{}]+)\}\\text\{/g, '\\text{$1')
}
