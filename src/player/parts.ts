import type { Language } from '../kernel/base/texts'
import type { EditorTexts } from '../texts/editor/fr'

/** The parts of the program that a page gets when it needs them; a figure alone needs none. */
export const parts = {
  editor: () => import('../editor/KvxApp'),
  figures: () => import('./figures/figures'),
  /** The operations by which scripts drive a figure. */
  scripts: () => import('../api/install'),
  /** What runs the programs of a page, and consoles for those of its reader. */
  javascript: () => import('../consoles/javascript'),
  javascriptConsole: () => import('../consoles/javascriptConsole'),
  python: () => import('../consoles/python'),
  pythonConsole: () => import('../consoles/pythonConsole'),
}

export const editorTables: Record<Language, () => Promise<{ readonly default: EditorTexts }>> = {
  fr: () => import('../texts/editor/fr'),
  en: () => import('../texts/editor/en'),
  es: () => import('../texts/editor/es'),
  de: () => import('../texts/editor/de'),
  ar: () => import('../texts/editor/ar'),
}
