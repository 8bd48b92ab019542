import { ObjectNatures } from '../kernel/base/kinds'
import { getText, getUiLanguage, type TextKey, uiDirection } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'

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
  return drawn ? object.nom || '?' : object.getNom()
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

/** What holds no Arabic letter, without the blanks, colons and halves of brackets around it. */
const leftToRight =
  /^[^\u0600-\u06FF\n]+$|(?<![\u0600-\u06FF]\d*)(?![[(][\u0600-\u06FF])[^\u0600-\u06FF\s:)\]](?:[^\u0600-\u06FF\n]*[^\u0600-\u06FF\s:(])?/gm

/**
 * Has names, numbers and formulas run from left to right in a language that does not. A single word
 * needs no help, and lists can be searched by its first letter.
 */
export const directed = (text: string): string =>
  uiDirection() === 'ltr' || /^\w+$/.test(text) ? text : text.replace(leftToRight, '\u2066$&\u2069')

/** Whether a line runs from right to left, as its first letter does. */
export const isRightToLeft = (line: string): boolean => /^\P{L}*[\u0600-\u06ff]/u.test(line)

/** Sentences for a text that runs from left to right whatever the language is. */
export const embedded = (sentences: string): string =>
  uiDirection() === 'ltr'
    ? sentences
    : sentences.replace(/^.*[\u0600-\u06FF].*$/gm, '\u2067$&\u2069')

/** How languages write what others put together from the same parts. */
const spelling: Readonly<Record<string, readonly (readonly [RegExp, string])[]>> = {
  en: [
    [/[ \u00a0]:(?= |$)/gm, ':'],
    [/\bmatrix( given by a formula)? (\d+x\d+)$/gm, '$2 matrix$1'],
    // Coordinates, weights and the points of a frame; a semicolon is for decimal commas.
    [/(?<=\b(?:coordinates|frame|angle|of|translation T) ?\([^"\n]*)[;,](?=\S)/g, ', '],
    [/(?<=barycenter of \(.*\)) (?=\()/g, ', '],
    [/\bsegment mark (?=\S)/g, 'mark on segment '],
    [/\.(?=vector\()/g, ' · '],
    [/\bvector\((\S+?)\)/g, 'vector $1'],
    [/(?<=: )- (?=\d)/g, '-'],
  ],
  fr: [
    // Only before kinds of objects: "le" can also be a pronoun.
    [/\bde le (?=(?:cercle|segment|vecteur|lieu|polygone)\b)/g, 'du '],
    [/ à le (?=(?:cercle|segment|vecteur|lieu|polygone)\b)/g, ' au '],
  ],
  es: [
    [/\b(a|de) el /g, '$1l '],
    [/ y (?=[Ii])/g, ' e '],
    [/[ \u00a0]:(?= |$)/gm, ':'],
  ],
  de: [
    [/[ \u00a0]:(?= |$)/gm, ':'],
    // The point of a product would make an ordinal of the number before it: "2." is "second".
    [/\.(?=Vektor\()/g, ' · '],
  ],
  ar: [
    // "Midpoint of" and its like stand right before a name.
    [/(منتصف|واسط|منصف زاوية|طول|مساحة|محيط|تكامل) لـ /g, '$1 '],
    [/(معيار|عمدة) للعدد/g, '$1 العدد'],
    // The shortest words are written in one with the next, unless that is a name with a number.
    [/(?<![\u0600-\u06FF])لـ? ال(?=[ء-ي]+(?![ء-ي\d]))/g, 'لل'],
    [/(?<![\u0600-\u06FF])([بلو])ـ? (?=[ء-ي]+(?![ء-ي\d]))/g, '$1'],
    [/(?<=[ء-ي])[ \u00a0]:/g, ':'],
    [/, /g, '، '],
  ],
}

/** A sentence that was put together, in the spelling of its language. */
export const spelt = (sentence: string): string =>
  (spelling[getUiLanguage()] ?? []).reduce(
    (text, [built, written]) => text.replace(built, written),
    sentence,
  )
