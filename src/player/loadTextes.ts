import { addTexts, getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import { loadFonts } from './fonts'
import { baseTables, editorTables } from './parts'

let wanted: Language | null = null

/** A page with an editor keeps the editor's texts, whatever is loaded beside it. */
let withEditor = false

/** Makes a language that of the page's texts. Of several calls the last one counts. */
export async function loadTextes(
  language: Language = getUiLanguage(),
  forEditor = false,
): Promise<void> {
  wanted = language
  withEditor ||= forEditor
  const [base, editor] = await Promise.all([
    baseTables[language](),
    withEditor ? editorTables[language]() : null,
    loadFonts(language),
  ])
  if (wanted !== language) return
  setBaseTexts(base.default)
  if (editor !== null) addTexts(editor.default)
}
