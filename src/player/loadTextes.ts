import {
  addTexts,
  getUiLanguage,
  type Language,
  setBaseTexts,
  setUiLanguage,
} from '../kernel/base/texts'
import { baseTables } from '../texts/baseTables'
import { editors } from './editors'
import { loadFonts } from './fonts'
import { editorTables } from './parts'

/** Each call has a number; the texts of the page are those of the highest one that has got its own. */
let calls = 0
let inUse = { call: 0, table: {} }

/** The language asked for last, whose texts may still be on their way. */
export let wanted: Language | undefined

/** A page with an editor keeps the editor's texts, whatever is loaded beside it. */
let withEditor = false

/** Who fills in a dialog goes on in its language, and formulas in the words of that. */
const isAsking = () => editors().some(({ dlg, view }) => dlg.length > 0 && view.isShown)

/**
 * Makes a language the page's, which all its editors speak. An older call that is slower changes nothing.
 * Completes when there are texts to go on with: while a dialog is open these are still the present ones.
 */
export async function loadTextes(
  language: Language = getUiLanguage(),
  forEditor = false,
): Promise<void> {
  const call = ++calls
  wanted = language
  withEditor ||= forEditor
  const base = baseTables[language]
  const [editor] = await Promise.all([
    withEditor ? editorTables[language]() : null,
    loadFonts(language),
  ])
  const speak = () => {
    if (call < inUse.call) return
    const table = editor?.default ?? base
    const known = table === inUse.table
    inUse = { call, table }
    if (known) return
    setUiLanguage(language)
    setBaseTexts(base)
    if (editor !== null) addTexts(editor.default)
    // Others would disturb the display of one that has come in their place, with the same id.
    for (const app of editors()) if (app.svg.isConnected) app.speakAnew()
  }
  const speakLater = () => (isAsking() ? setTimeout(speakLater, 50) : speak())
  speakLater()
}
