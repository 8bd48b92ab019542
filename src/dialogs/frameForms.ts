/*
 * Describes the forms for frames, their graduation and grids, with fields that react to the
 * answers above them. The fields of a form are read from top to bottom, and each gets the answers
 * found so far. A control made by following() uses this: it compares an answer with that of the
 * previous reading and adapts before it is read. So the order of the fields matters: the dots come
 * before the lines, and both before the colour.
 */
import { gridColors } from '../editing/frames'
import { RgbaColor } from '../kernel/base/colors'
import { asWhole } from '../kernel/base/numbers'
import type { TextKey } from '../kernel/base/texts'
import { colour, lineStyle } from './anchorFields'
import { checkbox, type Entered, type Field, formula, text, when } from './fields'
import { form } from './form'
import { frame } from './geometryForms'

/** Has a control follow whenever the answer to a question about what is entered above it changes. */
export const following = <T, A>(
  field: Field<T>,
  question: (above: Entered) => A,
  follow: (element: HTMLInputElement, answer: A) => void,
): Field<T> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    // Undefined until the first reading, which only notes the answer: a form that opens must show
    // the values it was given, not adapted ones.
    let before: A | undefined
    const read = (above: Entered) => {
      const answer = question(above)
      // Answers are compared by identity, so a question should give simple values or the same
      // objects again. The control follows before it is read, so this same reading already gives
      // the adapted value.
      if (before !== undefined && before !== answer)
        follow(control.element as HTMLInputElement, answer)
      before = answer
      return control.read(above)
    }
    return { ...control, read }
  },
})

/** Lines of a grid go when dots are chosen in their place, and come back; but a frame can have both. */
const gridLines = (label: TextKey, start: boolean) =>
  following(
    checkbox(label, start),
    ({ pointilles }) => pointilles === true,
    (box, dotted) => {
      // The default state of the box serves as its memory. A checked box is remembered as true and
      // cleared when dots are chosen; without dots, it is checked again. If lines are checked by
      // hand next to the dots, they stay.
      if (dotted) [box.defaultChecked, box.checked] = [box.checked, false]
      else box.checked ||= box.defaultChecked
    },
  )

/** The grid of a frame. Its flags are named after the axis along which its lines follow one another. */
export const gridFields = (start = false) => ({
  pointilles: checkbox('NewRepDlg7'),
  quadrillageHorizontal: gridLines('NewRepDlg5', start),
  quadrillageVertical: gridLines('NewRepDlg6', start),
})

const { dots, lines } = gridColors
const gridColor = following(
  colour('ChoixCouleur'),
  ({ quadrillageHorizontal, quadrillageVertical, pointilles }) => {
    // Lines decide over dots when a frame has both. With neither there is no usual colour, and
    // null leaves the field as it is.
    if (quadrillageHorizontal || quadrillageVertical) return lines
    return pointilles ? dots : null
  },
  (field, usual) => {
    // Only a colour that is still one of the two usual ones is replaced; one that the user picked
    // stays.
    const isUsual = field.value === dots.hex() || field.value === lines.hex()
    if (usual !== null && isUsual) field.value = usual.hex()
  },
)

export const frameForm = form({
  title: 'Repere',
  fields: {
    ...gridFields(),
    style: lineStyle,
    couleur: gridColor,
    abscisseOrigine: formula('OrAbs'),
    ordonneeOrigine: formula('OrOrd'),
    uniteX: formula('Unitex'),
    uniteY: formula('Unitey'),
  },
})

/**
 * Strictly true, so that the rows for axes stay hidden also when there is no answer yet.
 */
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
  // Rounding matters here: 0.3 / 0.1 gives 2.9999999999999996, which has to count as 3. A step of
  // zero gives an infinite or undefined quotient, which is no integer.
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
      // The formulas are compared by their present values.
      const [start, end, step] = values.map(value => value.rendValeur())
      // Written as a negation so that a bound that is not a number is refused too. A negative step
      // passes this line.
      if (!(start < end) || step === 0) return ['DonneesInvalides', field]
      // From -5 to 5, a step of 1 fits ten times; a step of 3 gives 3.33 and is refused. The error
      // goes to the lower bound of the direction.
      if (!divides(end - start, step)) return ['AvertQuad', field]
    }
    return null
  },
})
