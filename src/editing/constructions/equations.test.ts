/*
 * Builds the equation and coordinate constructions in small figures and checks the numbers and
 * texts they give. The first two tests call build directly, so the calculations can be looked up
 * by name in the figure; the others go through a prototype and implemente and read the text
 * result. Values and texts follow a change only once the list is positioned again, so that comes
 * before each reading.
 */
import { expect, test } from 'vitest'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CValeur } from '../../calculation/objects/CValeur'
import { WindowSize } from '../../kernel/base/values'
import { implemente } from '../../objects/constructions'
import { CCercleOA } from '../../objects/geometry/circles'
import type { CRepere } from '../../objects/geometry/frame'
import { CDroiteAB } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { frameFigures } from '../../player/figures/frames'
import { coord, eqCerc, eqDte } from './equations'

/** A frame whose axes are neither level nor equally long, and two points. */
function slanting() {
  const r = frameFigures.free('degree', {})
  const rep = r.list.col.find(({ className }) => className === 'CRepere') as CRepere
  rep.i.placeEn(375, 310)
  const [A, B] = [r.point(100, 120), r.point(330, 215)]
  const digits = r.calculation('d', '9')
  // Positioning comes before the look-up, so the numbers follow the last move of a point; without
  // names, that is all it does. The first object with a name wins, so nothing made earlier may
  // bear a name that is asked for.
  const values = (...names: string[]) => {
    r.list.positionneFull(false, new WindowSize(800, 600))
    return names.map(name => (r.list.col.find(o => o.getNom() === name) as CValDyn).rendValeur())
  }
  return { r, rep, A, B, digits, values }
}

test('the equation of a line holds for its points', () => {
  const { r, rep, A, B, digits, values } = slanting()
  const { text } = eqDte.build(r, rep, digits, r.add(CDroiteAB, { a: A, b: B }))
  const [a, b] = values('a', 'b')
  // The points lie in pixels, while a and b hold in the slanted frame, so the points are converted
  // first.
  for (const { x, y } of [A, B].map(({ x, y }) => rep.coordonnees(x, y)))
    expect(a * x + b).toBeCloseTo(y)
  expect(text.chaineLatex).toMatch(/^y=.*x/)
  // Along the second axis it has another form.
  B.placeEn(A.x + rep.j.x - rep.o.x, A.y + rep.j.y - rep.o.y)
  values()
  expect(text.chaineLatex).toMatch(/^x=/)
})

test('the equation of a circle holds for its points', () => {
  const { r, rep, A, B, digits, values } = slanting()
  eqCerc.build(r, rep, digits, r.add(CCercleOA, { o: A, a: B }))
  const [a, b, p, q, square] = values('a', 'b', 'p', 'q', 'r')
  const radius = Math.hypot(B.x - A.x, B.y - A.y)
  for (const turn of [0.3, 1, 2.5, 4]) {
    const at = [A.x + radius * Math.cos(turn), A.y + radius * Math.sin(turn)] as const
    const { x, y } = rep.coordonnees(...at)
    // The calculations a and b are the negated centre, hence the plus signs, and r is the whole
    // right side, not a radius. In pixels the curve is a true circle; in this frame it needs q and
    // the mixed term p too.
    expect((x + a) ** 2 + q * (y + b) ** 2 + p * (x + a) * (y + b)).toBeCloseTo(square, 5)
  }
})

test('equations are written as in a book', () => {
  const r = frameFigures.orthonormal('degree', {})
  const rep = r.list.getByTag('rep') as CRepere
  const digits = r.calculation('decimals', '2')
  const at = ([x, y]: readonly number[]) => r.at(rep, `(${x})`, `(${y})`)
  const line = (a: CPt, b: CPt) => r.add(CDroiteAB, { a, b })
  const circle = (o: CPt, a: CPt) => r.add(CCercleOA, { o, a })
  // A steep line can be an ordinary one where the axes have other units.
  const strain = [0.001, 1e8]
  type Row = [typeof line | typeof circle, number[], number[], string, units?: number[]]
  const rows: Row[] = [
    [line, [0, 1], [3, 2], 'y=0.33x+1'],
    [line, [0, 0], [2, -2], 'y=-x'],
    [line, [1, -2], [4, -2], 'y=-2'],
    [line, [1.5, 0], [1.5, 7], 'x=1.5'],
    [line, [0, 0], [0.001, 2.1e8], 'y=210000000000x', strain],
    [line, [0, 0], [0, 2.1e8], 'x=0', strain],
    [circle, [0, 0], [3, 4], 'x^2+y^2=25'],
    [circle, [1, -2.5], [1, 0], '(x-1)^2+(y+2.5)^2=6.25'],
  ]
  for (const [make, one, other, equation, units = [1, 1]] of rows) {
    const [uniteX, uniteY] = units.map(unit => new CValeur(r.list, unit))
    // The rows share one frame, so both units are set for each, or strain would reach the circles.
    // In the first strained row the slope is 2.1e8 / 0.001 = 2.1e11, but 2.1e11 * 0.001 / 1e8 =
    // 2.1 stays below 10^9, so the line isn't taken as vertical.
    Object.assign(rep, { uniteX, uniteY })
    const object = make(at(one), at(other))
    r.list.positionneFull(false, new WindowSize(600, 400))
    const construction = make === line ? eqDte : eqCerc
    const sources = [rep, digits, object]
    const application = implemente(r.list, construction.prototype(r.list), sources, 16)
    const { text } = construction.resultsOf(application)
    expect(text.chaineLatex.replaceAll(' ', '')).toBe(equation)
  }
})

test('coordinates can be told apart once numbers have a decimal comma; what a user has typed stays', () => {
  const r = frameFigures.orthonormal('degree', {})
  const rep = r.list.getByTag('rep') as CRepere
  r.calculation('v', '2.5')
  const typed = r.add(CCommentaire, { chaineCommentaire: '(#Val(v), #Val(v))' })
  const { text } = coord.resultsOf(
    implemente(r.list, coord.prototype(r.list), [rep, r.at(rep, '1.5', '2.25')], 16),
  )
  const shown = (decimalDot: boolean) => {
    r.list.decimalDot = decimalDot
    r.list.metAJourEtPositionne(false, new WindowSize(600, 400))
    return [text, typed].map(each => each.chaineAAfficher)
  }
  expect(shown(true)).toEqual(['(1.5, 2.25)', '(2.5, 2.5)'])
  // Both texts were written with a plain comma; only the constructed one changes its separator.
  expect(shown(false)).toEqual(['(1,5 ; 2,25)', '(2,5, 2,5)'])
})
