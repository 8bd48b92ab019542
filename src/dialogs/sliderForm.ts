import { isWhole } from '../kernel/base/numbers'
import { withCharacters } from './characters'
import { calculationName, checkbox, constant, formula, must, text, when } from './fields'
import { form } from './form'
import { divides } from './frameForms'

const whole = must('0, ±1, ±2…', isWhole)

const hasStep = ({ stepped }: { readonly stepped?: unknown }) => stepped === true

export const sliderForm = form({
  title: 'Curseur',
  fields: {
    nomCalcul: calculationName('CurNom'),
    least: formula('ValMin'),
    most: formula('ValMax'),
    stepped: checkbox('CurEnt'),
    step: when(hasStep, formula('PasCur')),
    nombreDecimales: when(
      above => !hasStep(above),
      constant('Decimales', { min: 0, max: 16, start: 2 }),
    ),
    graduated: checkbox('AvecGrad'),
    graduation: when(above => above.graduated === true, formula('PasGrad')),
    vertical: checkbox('CurVer'),
    large: checkbox('CurBig'),
    enTete: withCharacters(text('EnTete')),
    postChaine: withCharacters(text('SuiviDe')),
    pinned: checkbox('CurPun', true),
  },
  verify({ least, most, stepped, step, graduated, graduation }) {
    const [from, to] = [least.rendValeur(), most.rendValeur()]
    if (from === to || (stepped && from > to)) return ['ErrMinMax', 'least']
    const [error, more] = (stepped && (whole(from) ?? whole(to))) || []
    if (error) return [error, whole(from) ? 'least' : 'most', more]
    if (stepped && step.rendValeur() < 0) return ['vardlg2', 'step']
    if (stepped && !divides(to - from, step.rendValeur())) return ['ErrPas', 'step']
    if (graduated && !divides(to - from, graduation.rendValeur())) return ['ErrPas', 'graduation']
    return null
  },
})
