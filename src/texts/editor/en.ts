/*
 * Merges seven English tables into one object that must satisfy the French type; a key found twice
 * keeps its last text.
 */
import descriptions from './en/descriptions'
import dialogs from './en/dialogs'
import figures from './en/figures'
import functions from './en/functions'
import messages from './en/messages'
import options from './en/options'
import tools from './en/tools'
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
