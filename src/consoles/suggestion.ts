/** How many letters have to be changed, added or left out to make one word of another. */
function distance(a: string, b: string): number {
  let row = Array.from({ length: b.length + 1 }, (_, i) => i)
  for (const [i, letter] of [...a].entries()) {
    const next = [i + 1]
    for (let j = 0; j < b.length; j++)
      next.push(Math.min(next[j] + 1, row[j + 1] + 1, row[j] + (letter === b[j] ? 0 : 1)))
    row = next
  }
  return row[b.length]
}

/** What was probably meant where an error tells of an unknown function; "" for any other. */
export function suggestion(error: Error, names: Iterable<string>): string {
  const [, wrong] = /([\w$]+) is not a function/.exec(error.message) ?? []
  if (wrong === undefined) return ''
  const far = (name: string) => distance(wrong.toLowerCase(), name.toLowerCase())
  const [best] = [...names].map(name => ({ name, far: far(name) })).sort((a, b) => a.far - b.far)
  return best && best.far <= Math.max(1, wrong.length / 4) && best.name !== wrong
    ? `. Did you mean: '${best.name}'?`
    : ''
}
