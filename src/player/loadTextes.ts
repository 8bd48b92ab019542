import { getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import { loadFonts } from './fonts'
import { baseTables } from './parts'

let wanted: Language | null = null

/** Makes a language that of the page's texts. Of several calls the last one counts. */
export async function loadTextes(language: Language = getUiLanguage()): Promise<void> {
  wanted = language
  const [table] = await Promise.all([baseTables[language](), loadFonts(language)])
  if (wanted === language) setBaseTexts(table.default)
}
