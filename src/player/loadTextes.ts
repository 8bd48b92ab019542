import { addTexts, getUiLanguage, type Language, setBaseTexts } from '../kernel/base/texts'
import { loadFonts } from './fonts'
import { baseTables, editorTables } from './parts'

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
  const [base, editor] = await Promise.all([
    baseTables[language](),
    withEditor ? editorTables[language]() : null,
    loadFonts(language),
  ])
  if (call < inUse.call) return
  const { default: table } = editor ?? base
  const known = table === inUse.table
  inUse = { call, table }
  if (known) return
  setBaseTexts(base.default)
  if (editor !== null) addTexts(editor.default)
}
