import type { Language } from '../../src/kernel/base/texts'
import ar from './ar'
import de from './de'
import en from './en'
import es from './es'
import fr from './fr'

export type ShellText = keyof typeof en

const tables: Record<Language, typeof en> = { fr, en, es, de, ar }

/** What the program itself says, in the language that it has at the moment. */
export const getStr = (language: Language, key: ShellText): string => tables[language][key]
