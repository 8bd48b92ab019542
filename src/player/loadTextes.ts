import { addTexts, getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import { baseTables } from '../texts/baseTables'
import { loadFonts } from './fonts'
import { editorTables } from './parts'

/** Each call has a number; the texts of the page are those of the highest one that has got its own. */
let calls = 0
let inUse = { call: 0, language: null as Language | null, table: {} }

/** A page with an editor keeps the editor's texts, whatever is loaded beside it. */
let withEditor = false

/** Makes a language that of the page's texts. An older call that is slower changes nothing. */
export async function loadTextes(
  language: Language = getUiLanguage(),
  forEditor = false,
): Promise<void> {
  // A figure beside an editor asks for nothing new: another language may be on its way there.
  if (withEditor && !forEditor && language === inUse.language) return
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
  inUse = { call, language, table }
  if (known) return
  setBaseTexts(base)
  if (editor !== null) addTexts(editor.default)
}
