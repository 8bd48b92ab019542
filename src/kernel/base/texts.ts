import type { BaseTexts } from '../../texts/base/fr'
import type { EditorTexts } from '../../texts/editor/fr'

/** What has a text: a key that no table has does not compile. */
export type TextKey = keyof BaseTexts | keyof EditorTexts

export const supportedLanguages = ['fr', 'en', 'de', 'es', 'ar'] as const
export type Language = (typeof supportedLanguages)[number]

const aliases = new Map<string, Language>([
  ['fra', 'fr'],
  ['eng', 'en'],
  ['deu', 'de'],
  ['spa', 'es'],
  ['ara', 'ar'],
])

/** The texts of the current language, by key. */
export const TextDictionary: Record<string, string> = Object.create(null)

/**
 * The base table of the current language by itself: the names of the built-in functions come from
 * here, since the editor's table has some of the same keys with other texts.
 */
export let baseTexts: Readonly<Partial<BaseTexts>> = {}

export function addTexts(table: Readonly<Record<string, string>>): void {
  Object.assign(TextDictionary, table)
}

export function setBaseTexts(table: BaseTexts): void {
  baseTexts = table
  addTexts(table)
}

/** The text of a key; `values` take the places of the names that it holds between "#" signs. */
export function getText(
  key: TextKey,
  values: Readonly<Record<string, string | number>> = {},
): string {
  let text = TextDictionary[key] ?? ''
  if (text === '') console.warn(new Error(`Le texte ${key} n’existe pas`))
  for (const [name, value] of Object.entries(values))
    text = text.replaceAll(`#${name}#`, () => String(value))
  return text
}

/**
 * A text that stands by itself, in a tip, a menu or over a field: with a capital, since names of tools
 * are also words inside sentences, and without a colon. A letter that is a name, as in "x-coordinate",
 * stays small.
 */
export const asTitle = (text: string): string =>
  text.replace(/\s*:?\s*$/, '').replace(/^\p{Ll}(?=\p{L})/u, letter => letter.toUpperCase())

export const getTitle = (key: TextKey): string => asTitle(getText(key))

/** The same without the keys that some names end with, as in "Help (F1)". */
export const getTitleAlone = (key: TextKey): string =>
  getTitle(key).replace(/ \((?:\p{L}+\+.*|F\d+)\)$/u, '')

/** For what comes from elsewhere: the text of a key, or the words themselves when they are none. */
export function textOr(words: string): string {
  return TextDictionary[words] ?? words
}

function asLanguage(code: string | null | undefined): Language | undefined {
  return supportedLanguages.find(language => language === code) ?? aliases.get(code ?? '')
}

/** The language that the page's address asks for, else the first one the browser prefers. */
export function detectUiLanguage(): Language {
  try {
    if (typeof location !== 'undefined') {
      const query = new URLSearchParams(location.search)
      const asked = asLanguage(query.get('language') ?? query.get('lang'))
      if (asked) return asked
    }
    if (typeof document !== 'undefined') {
      for (const preferred of navigator.languages ?? []) {
        const match = supportedLanguages.find(
          language => preferred === language || preferred.startsWith(`${language}-`),
        )
        if (match) return match
      }
    }
  } catch (error) {
    console.error(error)
  }
  return 'fr'
}

let current: Language | undefined

export function getUiLanguage(): Language {
  current ??= detectUiLanguage()
  return current
}

/** The direction in which the user reads. */
export const uiDirection = (): 'ltr' | 'rtl' => (getUiLanguage() === 'ar' ? 'rtl' : 'ltr')

/** The language that a page asks for, else the user's. */
export const languageFor = (code: string): Language => asLanguage(code) ?? detectUiLanguage()

export function setUiLanguage(code: string): Language {
  current = languageFor(code)
  return current
}
