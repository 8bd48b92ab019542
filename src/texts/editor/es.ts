/*
 * Merges seven Spanish tables into one object checked against the French type; tables spread later
 * override earlier ones on a shared key.
 */
import descriptions from './es/descriptions'
import dialogs from './es/dialogs'
import figures from './es/figures'
import functions from './es/functions'
import messages from './es/messages'
import options from './es/options'
import tools from './es/tools'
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
