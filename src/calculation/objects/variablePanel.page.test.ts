/*
 * Checks the panels of bounded variables in a real browser, since their places and widths depend
 * on layout. Each test starts from a fresh figure whose page carries hostile styles, then measures
 * the panels or works their buttons. Clicks go through the panel to the variable and on to the
 * dependent calculation, and the tests read all three: the value, the text of the field and the
 * double. Some tests change the window or the state of the figure and create the panels again,
 * because these are read at creation.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createSvgElement } from '../../kernel/base/dom'
import { addTexts, setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { creePaneVariables } from '../../kernel/model/listFields'
import { create } from '../../kernel/model/record'
import en from '../../texts/base/en'
import { CCalcul } from './CCalcul'
import { CVariableBornee } from './CVariableBornee'

let doc: CKorvantixDoc
const variables = () => doc.listePr.col.slice(0, 3) as CVariableBornee[]
/**
 * Relies on the calculation being added right after the three variables, hence index 3.
 */
const double = () => (doc.listePr.col[3] as CCalcul).valeur

/** Variables a, b and c from 0 to 10 with panels in a figure of 500 × 300, and the value 2c. */
beforeEach(() => {
  setBaseTexts(en)
  // A host page with strong opinions
  document.body.innerHTML =
    '<style>input { width: 100% !important; margin: 9px; font-size: 30px } ' +
    'body [type] { height: 9px } div { padding: 9px } svg { background: #eef }</style>'
  doc = new CKorvantixDoc('fig')
  const svg = createSvgElement('svg', { id: 'fig', width: 500, height: 300 })
  document.body.append(svg)
  doc.svg = svg
  doc.dimf = new WindowSize(500, 300)
  const { listePr: list } = doc
  for (const nomCalcul of ['a', 'b', 'c'])
    list.add(create(CVariableBornee, list, { nomCalcul, valeur: 9, dialogueAssocie: true }))
  list.add(create(CCalcul, list, { nomCalcul: 'd', chaineCalcul: '2*c' }))
  // Values are computed before the panels exist, so the double starts at 18.
  list.positionne(false, doc.dimf)
  creePaneVariables(list)
})

afterEach(() => vi.restoreAllMocks())

test('panels are stacked in the corner, the last variable lowest', () => {
  const figure = (doc.svg as SVGSVGElement).getBoundingClientRect()
  const [a, b, c] = [...'abc'].map(name => {
    const panel = document.querySelector(`.kvxVariable:has([aria-label=${name}])`)
    return (panel as Element).getBoundingClientRect()
  })
  const places = (...numbers: readonly number[]) => numbers.map(Math.round)
  // These are the margins kept to the right and below, in pixels of the screen.
  expect(places(figure.right - c.right, figure.bottom - c.bottom)).toEqual([24, 15])
  // Each panel's bottom edge meets the top of the one created after it, and the left edges line
  // up.
  expect(places(b.bottom, a.bottom, a.left)).toEqual(places(c.top, b.top, c.left))
  expect(c.width).toBeLessThan(250)
})

test('so they are where a phone shows a part of a larger figure', () => {
  const svg = doc.svg as SVGSVGElement
  doc.dimWork = doc.dimf
  // The visible part runs from 100 to 1350 and from 200 to 950, which is the 1250 × 750 of the
  // view box. Shown 500 pixels wide, it is reduced 2.5 times: the holder is (500 - 24) × 2.5 =
  // 1190 units wide, which leaves 60 units, or 24 pixels, to the right.
  doc.dimf = new WindowSize(1350, 950, 100, 200)
  svg.setAttribute('viewBox', '100 200 1250 750')
  // The letter size is multiplied by this, so that 12 × 2.5 = 30 units come out as 12 pixels
  // again.
  svg.style.setProperty('--kvxReduced', '2.5')
  creePaneVariables(doc.listePr)
  const figure = svg.getBoundingClientRect()
  const panel = document.querySelector('.kvxVariable:has([aria-label=c])') as Element
  const { right, bottom } = panel.getBoundingClientRect()
  expect([figure.right - right, figure.bottom - bottom].map(Math.round)).toEqual([24, 15])
})

test('in a figure that a phone shows smaller, a word as a name leaves its value in sight', () => {
  const svg = doc.svg as SVGSVGElement
  svg.setAttribute('viewBox', '0 0 1250 750')
  svg.style.setProperty('--kvxReduced', '2.5')
  doc.dimf = new WindowSize(500, 300)
  const { listePr: list } = doc
  list.add(
    create(CVariableBornee, list, { nomCalcul: 'length', valeur: 9.25, dialogueAssocie: true }),
  )
  list.positionne(false, doc.dimf)
  creePaneVariables(list)
  const field = document.querySelector('[aria-label=length]') as HTMLInputElement
  expect(field.value).toBe('length = 9.25')
  // A scroll width beyond the client width would mean that the end of the text, the value, is cut
  // off.
  expect(field.scrollWidth).toBeLessThanOrEqual(field.clientWidth)
})

test('the buttons step the variable and what depends on it, and leave the figure alone', async () => {
  const pressed = vi.fn()
  doc.svg?.addEventListener('pointerdown', pressed)
  const c = variables()[2]
  const press = (sign: string) => userEvent.click(page.getByRole('button', { name: `c ${sign}` }))
  await press('+')
  expect([c.valeur, c.editeur?.value, double()]).toEqual([10, 'c = 10', 20])
  await press('+')
  // The variable is already at its upper bound of 10, so a further step changes nothing.
  expect(c.valeur).toBe(10)
  await press('-')
  expect([c.valeur, double()]).toEqual([9, 18])
  // What were typed beside them would be lost.
  await userEvent.click(c.editeur as HTMLInputElement)
  await userEvent.keyboard('5')
  expect(c.editeur?.value).toBe('c = 9')
  expect(pressed).not.toHaveBeenCalled()
  // Buttons take their disabled state when they are made, so the panels must be created again
  // after this.
  doc.isActive = false
  creePaneVariables(doc.listePr)
  expect(document.querySelectorAll('.kvxVariable [type="button"]:enabled')).toHaveLength(0)
})

test('"=" takes a number between the bounds', async () => {
  // As in the editor, whose table has some of the same keys.
  addTexts({ et: 'and' })
  const c = variables()[2]
  const ask = vi.spyOn(window, 'prompt')
  const refuse = vi.spyOn(window, 'alert').mockReturnValue()
  // Each row holds the answer, the value expected afterwards and the refusals so far, which add up
  // because the spy is not reset. Cancelling is no refusal, whereas an empty answer parses to NaN,
  // fails both comparisons with the bounds and is refused.
  const answers: [string | null, number, number][] = [
    ['2.5abc', 2.5, 0],
    ['3,0625', 3.0625, 0],
    [null, 3.0625, 0],
    ['11', 3.0625, 1],
    ['', 3.0625, 2],
  ]
  for (const [answer, value, refusals] of answers) {
    ask.mockReturnValue(answer)
    await userEvent.click(page.getByRole('button', { name: 'c =' }))
    const shown = [c.editeur?.value, double(), refuse.mock.calls.length]
    expect(shown, String(answer)).toEqual([`c = ${value}`, 2 * value, refusals])
  }
  doc.listePr.decimalDot = false
  // Changing the separator does not touch the field by itself.
  c.updateDisplay()
  expect(c.editeur?.value).toBe('c = 3,0625')
  // The prompt offers the current value, 9 at the first click. The spaces around "and" show that
  // the word added above did not replace the one in the question.
  expect(ask).toHaveBeenCalledWith('New value for variable c\nEnter a value between 0 and 10', '9')
  expect(refuse).toHaveBeenCalledWith('Invalid entry')
})
