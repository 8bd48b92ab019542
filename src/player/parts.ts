import type { Language } from '../kernel/base/texts'
import type { BaseTexts } from '../texts/base/fr'
import type { EditorTexts } from '../texts/editor/fr'

/** The parts of the program that a page gets when it needs them. */
export const parts = {
  player: () => import('./KvxAppLecteur'),
  editor: () => import('../editor/KvxApp'),
  figures: () => import('./figures/figures'),
}

type Table<T> = Record<Language, () => Promise<{ readonly default: T }>>

export const baseTables: Table<BaseTexts> = {
  fr: () => import('../texts/base/fr'),
  en: () => import('../texts/base/en'),
  es: () => import('../texts/base/es'),
  de: () => import('../texts/base/de'),
  ar: () => import('../texts/base/ar'),
}

export const editorTables: Table<EditorTexts> = {
  fr: () => import('../texts/editor/fr'),
  en: () => import('../texts/editor/en'),
  es: () => import('../texts/editor/es'),
  de: () => import('../texts/editor/de'),
  ar: () => import('../texts/editor/ar'),
}
