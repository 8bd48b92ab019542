/*
 * Checks built derivatives against slopes measured from values alone. A table of formulas crosses
 * the operators and the real functions of the function tables with operands in x and y. Each
 * formula is parsed, derived by x and by y, and each derivative is derived once more, with the
 * results compared at four places, in radians and in degrees. Names whose derivative gives no
 * number where a slope exists are gathered and compared with a fixed list. A second test makes the
 * comparison for a few formulas at a complex point.
 */
import { beforeAll, expect, test } from 'vitest'
import { type AngleUnit, uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CFonc, CFoncNVar } from '../objects/CCalcul'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { chaineOperateur, Operators } from '../tree/codes'
import { realFunctionAt } from '../tree/complexContext'
import { functionTables, withFunctionKeys } from '../tree/functionTable'
import { CalcParser } from './CalcParser'
import { creeDerivee } from './derivative'

beforeAll(() => setBaseTexts(fr))

/** f(x) = x³-x, g(x, y) = x²/y */
function figure(unit: AngleUnit): CListeObjets {
  const list = new CListeObjets('derivatives')
  list.uniteAngle = unit
  list.add(create(CFonc, list, { nomCalcul: 'f', chaineCalcul: 'x^3-x' }))
  list.add(create(CFoncNVar, list, { nomCalcul: 'g', chaineCalcul: 'x^2/y' }))
  for (const f of list.col as CFonc[]) f.positionne()
  return list
}

const names = ['x', 'y']
/** Where x*y is negative, below 1, above it, and an angle in degrees. */
const places = [
  [-0.6, 1.1],
  [0.3, 1.4],
  [1.7, 1.2],
  [8.3, 4.9],
]

const inOperators = [
  ...Object.values(Operators).map(code => `(x*y)${chaineOperateur(code)}(x-2*y)`),
  ...['x*y+3', '3-x*y', 'x*3-y', 'x/3', '3/x', '-(x*y)', '(x*y)²', '(x+y)^3', 'x^(-2)', 'x^y'],
  ...['f(x*y)', 'g(x*y,x+3*y)', 'f(g(y,f(x)))', 'x*integrale(t,t,0,2)', 'x*produit(k,k,1,3,1)'],
  'si(x<1,fact(3),gcd(4,6))',
]

/** Every function of the table, with the variables in each of its arguments and in all. */
const inFunctions = functionTables.flatMap(({ real }, i) =>
  real.flatMap(name => {
    // Table i holds functions of i+1 arguments. From the fourth on they bind t, so i = 3 gives
    // name(t*x*y+x,t,1,2) and i = 4 adds a last 1.
    if (i > 2) return `${name}(${['t*x*y+x', 't', '1', '2', '1'].slice(0, i + 1)})`
    const all = ['x*y', 'x+2*y', 'x^2-y'].slice(0, i + 1)
    // Puts 2 in every place but k, as rules may differ for a constant argument: name(x*y,2), then
    // name(2,x+2*y).
    const one = (k: number) => all.map((argument, j) => (j === k ? argument : '2'))
    return [all, ...(i > 0 ? all.map((_, k) => one(k)) : [])].map(given => `${name}(${given})`)
  }),
)

const valueAt = (tree: CCb, at: readonly number[]) => {
  tree.listeProprietaire.initialiseNombreIterations()
  try {
    return tree.resultatFonction(false, at)
  } catch {
    // A failed evaluation becomes NaN, which the arithmetic in slope carries on, so one failing
    // neighbour leaves no slope.
    return Number.NaN
  }
}

const step = 1e-4

/** How fast a formula grows, worked out from its values alone; no number where it has none. */
function slope(tree: CCb, by: number, at: readonly number[]): number {
  const beside = (h: number) => valueAt(tree, at.with(by, at[by] + h))
  // Near a pole the next two values alone would be too rough.
  const [near, far] = [step, 2 * step].map(h => beside(h) - beside(-h))
  // The weights cancel the cubic error. For x³, near is 6x²h+2h³ and far is 12x²h+16h³, so
  // 8*near-far is 36x²h, and dividing by 12h gives exactly 3x².
  return (8 * near - far) / (12 * step)
}

test.each([
  ['radians', uniteRadian],
  ['degrees', uniteDegre],
] as const)('derivatives say how fast formulas grow, by each variable and twice: %s', (_, unit) => {
  const list = figure(unit)
  // A Set keeps the order of first insertion, so the joined text at the end follows the order of
  // the formulas and of the tables.
  const without = new Set<string>()
  for (const text of [...inOperators, ...inFunctions]) {
    const tree = withFunctionKeys(() => CalcParser.parse(text, list, names))
    // Returns the derivatives it has compared, so that they can go through the same check as
    // formulas in their own right.
    const check = (formula: CCb, order: string) =>
      names.map((name, by) => {
        const derivative = creeDerivee(formula, by)
        for (const at of places) {
          const [wanted, found] = [slope(formula, by, at), valueAt(derivative, at)]
          if (Number.isNaN(wanted)) continue
          // A formula that says it can't be derived must not give a number, even a right one.
          expect(formula.deriveePossible(by) || Number.isNaN(found), text).toBe(true)
          // The second part covers rounding where the slope is near 0: a value of 1000 with slope
          // 0 may be off by 1e-7.
          const tolerance = 1e-5 * Math.abs(wanted) + 1e-10 * Math.abs(valueAt(formula, at))
          if (Number.isNaN(found)) without.add(text.split('(')[0])
          else
            expect(
              Math.abs(found - wanted),
              `${text} ${order} by ${name} at ${at}: ${found}, not ${wanted}`,
            ).toBeLessThanOrEqual(tolerance)
        }
        return derivative
      })
    // The second round measures slopes of the first derivatives, which covers xx, xy, yx and yy.
    for (const derivative of check(tree, 'once')) check(derivative, 'again')
  }
  // A new function that has none here stands in this list.
  expect([...without].join(' ')).toBe('rand nbcol nbrow integrale primitive produit')
})

test('derivatives do so for complex numbers too', () => {
  const list = figure(uniteRadian)
  const value = (tree: CCb, x: ComplexNumber) => {
    const z = new ComplexNumber()
    realFunctionAt(tree, false, [x, new ComplexNumber(0.7, -0.4)], z)
    return z
  }
  for (const text of ['(x*y)^3-x/y', 'x^(-2)*(y-x)', '-f(x*y)', 'g(x*y,x+3*y)', 'f(g(y,f(x)))']) {
    const tree = CalcParser.parse(text, list, names)
    const { x, y } = value(creeDerivee(tree, 0), new ComplexNumber(1.3, 0.8))
    // Moving x along the real axis is enough: the slope of a complex differentiable function is
    // the same in every direction. The second variable stays at 0.7-0.4i.
    const beside = [step, -step].map(h => value(tree, new ComplexNumber(1.3 + h, 0.8)))
    const wanted = (part: 'x' | 'y') => (beside[0][part] - beside[1][part]) / (2 * step)
    expect([x, y], text).toEqual([expect.closeTo(wanted('x'), 4), expect.closeTo(wanted('y'), 4)])
  }
})
