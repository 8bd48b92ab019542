import descriptions from './ar/descriptions'
import dialogs from './ar/dialogs'
import figures from './ar/figures'
import functions from './ar/functions'
import messages from './ar/messages'
import options from './ar/options'
import tools from './ar/tools'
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
