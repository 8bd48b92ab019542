import { genereNomPourCalcul } from '../calculation/language/names'
import type { TextKey } from '../kernel/base/texts'
import { calculationName } from './fields'
import { form } from './form'
import { frame } from './geometryForms'

const nomCalcul = (stem: string) =>
  calculationName('NomMesure', { start: ({ list }) => genereNomPourCalcul(list, stem) })

/** The name of a measure, proposed from a stem. */
export const measureForm = (title: TextKey, stem: string, words?: string) =>
  form({ title, words, fields: { nomCalcul: nomCalcul(stem) } })

/** The same with the frame that it is measured in. */
export const coordinateForm = (title: TextKey, stem: string) =>
  form({ title, fields: { nomCalcul: nomCalcul(stem), repereAssocie: frame } })

export const slopeMeasureForm = form({
  title: 'MesCoefDir',
  fields: { nomCalcul: nomCalcul('m'), rep: frame },
})
