/*
 * Merges seven German tables into one object typed by the French texts; where two share a key, the
 * later spread wins.
 */
import descriptions from './de/descriptions'
import dialogs from './de/dialogs'
import figures from './de/figures'
import functions from './de/functions'
import messages from './de/messages'
import options from './de/options'
import tools from './de/tools'
import type { EditorTexts } from './fr'

const texts: EditorTexts = {
  ...messages,
  ...descriptions,
  ...tools,
  ...dialogs,
  ...figures,
  ...options,
  ...functions,
}

export default texts
