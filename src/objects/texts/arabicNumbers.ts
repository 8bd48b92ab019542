/**
 * In an Arabic line the sign of a number would stand behind it: for texts the two are held together. Not all
 * browsers know isolates there, but embeddings, behind which a mark leads back.
 */
export const held = (number: string): string =>
  /^[-+]/.test(number) ? `\u202A${number}\u202C\u200F` : number

/** The codes of looks are no letters. */
const lettersOf = (text: string): readonly string[] =>
  text.replace(/#./g, '').match(/\p{L}/gu) ?? []

/** Whether a line runs from right to left at a place, as its last letter before does, or else its first. */
function isArabic(line: string, at: number): boolean {
  const letter = lettersOf(line.slice(0, at)).at(-1) ?? lettersOf(line)[0] ?? ''
  return /[\u0600-\u06ff]/.test(letter)
}

/**
 * A text whose numbers are held together only where they have to be: behind other letters they run on
 * as these do.
 */
export function released(text: string): string {
  const kept = text.replace(/^.*\u202A.*$/gm, line =>
    line.replace(/\u202A(.*?)\u202C\u200F/g, (whole, number, at) =>
      isArabic(line, at) ? whole : number,
    ),
  )
  // Nor does the line lead back where a number goes on, as in -7x = 2 or -7/2.
  return kept.replace(/\u202C\u200F(?=(#.)*[/.,:]?[\p{L}\p{N}])/gu, '\u202C')
}
