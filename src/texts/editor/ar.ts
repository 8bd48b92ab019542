import descriptions from './ar/descriptions'
import dialogs from './ar/dialogs'
import figures from './ar/figures'
import functions from './ar/functions'
import messages from './ar/messages'
import options from './ar/options'
import tools from './ar/tools'
import type { EditorTexts } from './fr'

/**
 * Arabic school words differ by country. These are those of Morocco where they do: متجهة a vector,
 * واسط a perpendicular bisector, أفصول and أرتوب the coordinates, لحق an affix, إزاحة a translation,
 * تماثل a reflection, متتالية ترجعية a recurrent sequence.
 */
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
