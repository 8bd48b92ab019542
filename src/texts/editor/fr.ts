import descriptions from './fr/descriptions'
import dialogs from './fr/dialogs'
import figures from './fr/figures'
import functions from './fr/functions'
import messages from './fr/messages'
import options from './fr/options'
import tools from './fr/tools'

/** Texts of the editor; each language has the same files with the same keys. */
const texts = {
  ...messages,
  ...descriptions,
  ...tools,
  ...dialogs,
  ...figures,
  ...options,
  ...functions,
}

export type EditorTexts = Record<keyof typeof texts, string>
export default texts
