import type { Recipes } from './codes'
import type { Recipe } from './Recipe'

const languages = ['fr', 'en', 'es'] as const

type Versions = Readonly<Record<(typeof languages)[number], () => Recipe>>

/** Figures by name: one for all languages, or one for each where there are words in it. */
export type Families = Readonly<Record<string, (() => Recipe) | Versions>>

/** The versions of a figure with words; Spanish shares those that say the same in English. */
export function spoken<Words>(
  draw: (words: Words) => Recipe,
  { fr, en, es }: { readonly fr: Words; readonly en: Words; readonly es?: Words },
): Versions {
  const english = () => draw(en)
  return { fr: () => draw(fr), en: english, es: es === undefined ? english : () => draw(es) }
}

/** Every version by its name: that of the family, then the language. */
export function versionsOf(families: Families): Recipes {
  const versions = Object.entries(families).flatMap(([name, family]) =>
    languages.map(language => [
      name + language,
      typeof family === 'function' ? family : family[language],
    ]),
  )
  return Object.fromEntries(versions)
}
