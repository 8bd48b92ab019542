import { ObjectNatures } from '../kernel/base/kinds'
import { getText, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'

/** The texts of the page's language, to be put into sentences: `T.Milieu`. */
export const T = new Proxy({} as Readonly<Record<TextKey, string>>, {
  get: (_, key) => getText(key as TextKey),
})

/** A value that knows its formula. */
interface Formula {
  chaineInfo(): string
}

/** How others call the object: "?" where it has no name yet. */
export function getName(object: CElementBase): string {
  const drawn = object.estDeNature(ObjectNatures.NTtObj)
  return drawn ? (object as CElementGraphique).nom || '?' : object.getNom()
}

function inWords(part: CElementBase | Formula | string | number): string {
  if (typeof part === 'string') return part
  if (typeof part === 'number') return String(part)
  return 'chaineInfo' in part ? part.chaineInfo() : getName(part)
}

/**
 * A sentence about objects: they are put in by their names, values by their formulas.
 *
 *     say`${o.nom} : ${T.Milieu} ${T.of} [${o.point1}${o.point2}]`
 *
 * Some texts end with a blank of their own: two never meet.
 */
export function say(
  words: TemplateStringsArray,
  ...parts: readonly (CElementBase | Formula | string | number)[]
): string {
  return words.reduce((before, word, i) => {
    const part = inWords(parts[i - 1])
    const joined = before.endsWith(' ') ? part.replace(/^ /, '') : part
    const sentence = before + joined
    return sentence + (sentence.endsWith(' ') ? word.replace(/^ /, '') : word)
  })
}
