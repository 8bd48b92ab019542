/*
 * Defines the dialog of a slider and the rules that its numbers have to keep. Answers are visible
 * to the fields below them: the checkbox for steps decides whether a step or a number of decimals
 * is asked for, and the ends suggest how many decimals are usual. Once the fields are read,
 * `verify` looks at the ends first, then at the step and the marks, and reports the first fault
 * with the field it belongs to.
 */
import type { CValeur } from '../calculation/objects/CValeur'
import { isWhole } from '../kernel/base/numbers'
import { withCharacters } from './characters'
import {
  calculationName,
  checkbox,
  constant,
  type Entered,
  formula,
  must,
  text,
  when,
} from './fields'
import { form } from './form'
import { divides, following } from './frameForms'

const whole = must('0, ±1, ±2…', isWhole)

const hasStep = ({ stepped }: { readonly stepped?: unknown }) => stepped === true

/** At least two, and so many that a value between near bounds still has some fifty places to go to. */
function usualDecimals(above: Entered): number {
  const { least, most } = above as Partial<Record<'least' | 'most', CValeur>>
  // Two decimals are kept where an end is missing or both are equal. A range of 1 has 100 places
  // with two decimals; a range of 0.1 has only 10, so it gets three.
  const range = least && most ? Math.abs(most.rendValeur() - least.rendValeur()) : 0
  let decimals = 2
  // The limit is a little below 50 for the sake of rounding: 0.15 - 0.1 comes out just under 0.05,
  // and three decimals still do. It stops at 16, the most that the field takes.
  while (range > 0 && range * 10 ** decimals < 49.9 && decimals < 16) decimals++
  return decimals
}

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
      following(
        constant('Decimales', { min: 0, max: 16, start: 2 }),
        usualDecimals,
        // The browser shows it until the user has typed something there.
        (field, usual) => {
          field.defaultValue = String(usual)
        },
      ),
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
    // Only a slider with steps has to run upwards.
    if (from === to || (stepped && from > to)) return ['ErrMinMax', 'least']
    const [error, more] = (stepped && (whole(from) ?? whole(to))) || []
    // The error came from whichever end failed first, so asking again about `from` tells which
    // field to blame.
    if (error) return [error, whole(from) ? 'least' : 'most', more]
    if (stepped && step.rendValeur() < 0) return ['vardlg2', 'step']
    if (stepped && !divides(to - from, step.rendValeur())) return ['ErrPas', 'step']
    // The distance keeps its sign, which is negative for a slider without steps that runs
    // backwards.
    if (graduated && !divides(to - from, graduation.rendValeur())) return ['ErrPas', 'graduation']
    return null
  },
})
