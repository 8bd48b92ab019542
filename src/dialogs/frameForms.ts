import { RgbaColor } from '../kernel/base/colors'
import { asWhole } from '../kernel/base/numbers'
import { colour, lineStyle } from './anchorFields'
import { checkbox, type Entered, formula, text, when } from './fields'
import { form } from './form'
import { frame } from './geometryForms'

export const frameForm = form({
  title: 'Repere',
  fields: {
    quadrillageHorizontal: checkbox('NewRepDlg5'),
    quadrillageVertical: checkbox('NewRepDlg6'),
    pointilles: checkbox('NewRepDlg7'),
    style: lineStyle,
    couleur: colour('ChoixCouleur'),
    abscisseOrigine: formula('OrAbs'),
    ordonneeOrigine: formula('OrOrd'),
    uniteX: formula('Unitex'),
    uniteY: formula('Unitey'),
  },
})

const withAxes = ({ axes }: Entered) => axes === true

/** A new frame can get its axes with it. */
export const newFrameForm = form({
  title: 'Repere',
  fields: {
    ...frameForm.fields,
    axes: checkbox('NewRepDlg8', true),
    arrowX: when(withAxes, checkbox('AddFlechex', true)),
    arrowY: when(withAxes, checkbox('AddFlechey', true)),
    labelX: when(withAxes, text('EtiqAxex')),
    labelY: when(withAxes, text('EtiqAxey')),
  },
})

const [one, twenty] = [{ start: '1' }, { start: '20' }]

export const graduationForm = form({
  title: 'GraduationAxes',
  fields: {
    inPi: checkbox('NewRepDlg14'),
    unitX: when(above => above.inPi !== true, formula('Unitex', one)),
    countX: formula('NbGradx', twenty),
    unitY: formula('Unitey', one),
    countY: formula('NbGrady', twenty),
    frame,
  },
})

/** Whether steps fill a range to its end, but for rounding. */
export function divides(range: number, step: number): boolean {
  const count = asWhole(range / step)
  return Number.isInteger(count) && count !== 0
}

export const gridForm = form({
  title: 'Quadrillage',
  fields: {
    quadxmin: formula('quadxmin', { start: '-5' }),
    quadxmax: formula('quadxmax', { start: '5' }),
    quadxstep: formula('quadxstep', one),
    quadymin: formula('quadymin', { start: '-5' }),
    quadymax: formula('quadymax', { start: '5' }),
    quadystep: formula('quadystep', one),
    graduated: checkbox('AvecGrad'),
    frame,
    style: lineStyle,
    couleur: colour('ChoixCouleur', new RgbaColor(191, 191, 191)),
  },
  verify({ quadxmin, quadxmax, quadxstep, quadymin, quadymax, quadystep }) {
    const directions = [
      ['quadxmin', quadxmin, quadxmax, quadxstep],
      ['quadymin', quadymin, quadymax, quadystep],
    ] as const
    for (const [field, ...values] of directions) {
      const [start, end, step] = values.map(value => value.rendValeur())
      if (!(start < end) || step === 0) return ['DonneesInvalides', field]
      if (!divides(end - start, step)) return ['AvertQuad', field]
    }
    return null
  },
})
