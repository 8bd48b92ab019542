import { addTexts, getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import ar from '../texts/base/ar'
import de from '../texts/base/de'
import en from '../texts/base/en'
import es from '../texts/base/es'
import fr from '../texts/base/fr'
import { loadFonts } from './fonts'
import { editorTables } from './parts'

/** Small, and every figure needs one: they come with the program. */
export const baseTables = { fr, en, es, de, ar }

/** Each call has a number; the texts of the page are those of the highest one that has got its own. */
let calls = 0
let inUse = { call: 0, table: {} }

/** A page with an editor keeps the editor's texts, whatever is loaded beside it. */
let withEditor = false

/** Makes a language that of the page's texts. An older call that is slower changes nothing. */
export async function loadTextes(
  language: Language = getUiLanguage(),
  forEditor = false,
): Promise<void> {
  const call = ++calls
  withEditor ||= forEditor
  const base = baseTables[language]
  const [editor] = await Promise.all([
    withEditor ? editorTables[language]() : null,
    loadFonts(language),
  ])
  if (call < inUse.call) return
  const table = editor?.default ?? base
  const known = table === inUse.table
  inUse = { call, table }
  if (known) return
  setBaseTexts(base)
  if (editor !== null) addTexts(editor.default)
}
