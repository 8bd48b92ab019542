/*
 * Checks formulas on their way from text to value: syntax check, parsing, evaluation and printing,
 * with numerical integrals tested hardest. A typical test builds a fresh figure, parses a text
 * against it and compares the result with a value known in closed form; another pins the caret
 * position of syntax errors. The last test prints random trees in five languages and reads them
 * back. The base texts are state shared by the tests, so one that switches the language has to put
 * French back.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { setBaseTexts } from '../kernel/base/texts'
import { ValueRef } from '../kernel/base/values'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import ar from '../texts/base/ar'
import de from '../texts/base/de'
import en from '../texts/base/en'
import es from '../texts/base/es'
import fr from '../texts/base/fr'
import { CalcParser, ComplexCalcParser } from './language/CalcParser'
import { ajouteConstantePi, CCalcul, CFonc, CFoncNVar } from './objects/CCalcul'
import { integrale } from './tree/bound'
import type { CCb } from './tree/CCb'
import { ComplexNumber } from './tree/ComplexNumber'
import { refinedIntegral } from './tree/refinedIntegral'

beforeAll(() => setBaseTexts(fr))

/** A figure with pi, a value a = 3, functions f(x) = x²+1 and g(x, y) = x-2y. */
function figure(): CListeObjets {
  // Expected values rely on radians: sin(pi/2) is 1, and sin(x) integrated from 0 to 500 is
  // 1-cos(500).
  const list = new CListeObjets('radian')
  ajouteConstantePi(list)
  const add = (object: CCalcul) => {
    list.add(object)
    object.positionne(false)
  }
  add(create(CCalcul, list, { nomCalcul: 'a', chaineCalcul: '3' }))
  add(create(CFonc, list, { nomCalcul: 'f', chaineCalcul: 'x^2+1' }))
  add(create(CFoncNVar, list, { nomCalcul: 'g', chaineCalcul: 'x-2*y' }))
  return list
}

describe('real formulas', () => {
  // Powers group from the left, (2^3)^2 = 64, and & binds tighter than |. With a = 3 the row using
  // f and g is 9+5*3 = 24, the nested sum is 1!+2!+3!+4! = 33, and mod(-7,3) is 2 in 7+2+6+10 =
  // 25.
  const values: [string, number][] = [
    ['2^3^2', 64],
    ['-2^2', -4],
    ['2-3-4', -5],
    ['8/4/2', 1],
    ['1|0&0', 1],
    ['(1|0)&0', 0],
    ['a²+f(2)*g(1,-1)', 24],
    ['9^0.5', 3],
    ['si(a>2,1,1/0)', 1],
    ['integrale(x^2,x,0,3)', 9],
    ['somme(k^2,k,1,3,1)', 14],
    ['somme(produit(j,j,1,k,1),k,1,4,1)', 33],
    ['max(a,7)+mod(-7,3)+pgcd(12,18)+nCr(5,2)', 25],
    ['sin(pi/2)', 1],
    ['gauche(a+1)', 3],
  ]
  test.each(values)('%s = %d', (text, value) => {
    const list = figure()
    expect(CalcParser.verifieSyntaxe(list, text)).toBe(true)
    expect(CalcParser.parse(text, list).resultat(false)).toBeCloseTo(value, 10)
  })

  // The first rows hide a narrow peak in a wide range, which evenly spaced samples can miss.
  // Reversed bounds change the sign: 1/x^2 from 1000 to 1 gives -0.999. A comparison counts as 1
  // or 0, so the double integral is the area of the unit disc.
  test.each([
    ['exp(-2*(x-500)^2)*sqrt(2/pi),x,0,501', 0.9772498680518],
    ['exp(-2*(x-500)^2)*sqrt(2/pi),x,-10^99,501', 0.9772498680518],
    ['exp(-x^2/2)/sqrt(2*pi),x,-10^6,10', 1],
    ['(x+1)*exp(-x^2/2)/sqrt(2*pi),x,-2000,2000', 1],
    ['1/x^2,x,1000,1', -0.999],
    ['int(x),x,0,100', 4950],
    ['int(x),x,0,120', 7140],
    ['sqrt(1-x^2),x,-1,1', Math.PI / 2],
    ['integrale(x^2+y^2<1,x,-1,1),y,-1,1', Math.PI],
    ['sin(x),x,0,500', 1 - Math.cos(500)],
  ])('the integral of %s has seven right digits', (text, value) => {
    const tree = CalcParser.parse(`integrale(${text})`, figure())
    // The error is relative, so an expected value must not be 0.
    expect(tree.resultat(false) / value - 1).toBeCloseTo(0, 7)
  })

  test.each(['exp(x)', 'sin(x)^2'])('the integral of %s stays that of equal parts', text => {
    const list = figure()
    const f = CalcParser.parse(text, list, ['x']).evaluateur
    const tree = CalcParser.parse(`integrale(${text},x,0,a)`, list)
    // toBe asks for the identical number, not a close one: for these smooth functions, refining
    // must not alter even the last digit. The upper bound a is the 3 passed here.
    expect(tree.resultat(false)).toBe(integrale(f, [0], 0, 3))
  })

  // null stands for an integral that must throw. An infinite integrand alone is no reason to:
  // 1/sqrt(abs(x-0.3)) still has a finite integral, while 1/x over -1 to 2 must not pass as ln 2
  // by cancelling around 0.
  test.each([
    ['1/x,x,-1,2', null],
    ['1/(x-0.3)^2,x,3,0', null],
    ['x+3+0.01/(x-0.7123),x,0,2', null],
    ['si(x<0.3,0,1/(x-0.3)),x,0,1', null],
    ['1/(x^2-4*x+4),x,0,3', null],
    ['1/(exp(x)-1),x,-0.4,0.1', null],
    ['1/x,x,10^(-12),1', 12 * Math.LN10],
    ['tan(x),x,0,1.57', -Math.log(Math.cos(1.57))],
    ['1/sqrt(abs(x-0.3)),x,0,1', 2 * (Math.sqrt(0.3) + Math.sqrt(0.7))],
    ['si(x<0.3,0,1),x,-0.7,1.3', 1],
    ['1/(x^2+10^(-8)),x,-1,1', 20_000 * Math.atan(10_000)],
    ['integrale(1/sqrt(x^2+y^2),x,-1,1),y,-1,1', 8 * Math.asinh(1)],
  ])('the integral of %s has a value unless there is a pole', (text, value) => {
    const tree = CalcParser.parse(`integrale(${text})`, figure())
    if (value === null) expect(() => tree.resultat(false)).toThrow()
    else expect(tree.resultat(false) / value).toBeCloseTo(1, 7)
  })

  test('a pole is found at once, so that dragging a curve of integrals stays fluent', () => {
    const f = vi.fn((x: number) => 3 / x)
    // These are f at 401 evenly spaced points from -1.234 to 2.766, computed without calling f, so
    // the mock counts only the calls made by the refinement. The pole lies between k = 123 and k =
    // 124.
    const values = Array.from({ length: 401 }, (_, k) => 3 / (k / 100 - 1.234))
    expect(() => refinedIntegral(f, -1.234, 2.766, values)).toThrow()
    expect(f.mock.calls.length).toBeLessThan(100)
  })

  test('the innermost variable of a name is meant', () => {
    const list = figure()
    const h = create(CFonc, list, { nomCalcul: 'h', chaineCalcul: 'integrale(x^2,x,0,1)+x' })
    // The x of the integral hides the parameter of h, so the integral stays 1/3 and only the last
    // x is 3.
    expect(h.rendValeurFonction(false, 3)).toBeCloseTo(3 + 1 / 3)
  })
})

test('the first error of a formula is found at its place', () => {
  const list = figure()
  // Each number is a caret position: in a+1.2.3 the number starts at 2 and its second point is at
  // 5, which gives 4. The last row is also unbalanced, but the length limit is tested first and
  // gives 10,000.
  const errors: [string, number][] = [
    ['', 0],
    ['.', 0],
    ['   ', 3],
    ['(1+2', 4],
    ['1+2)', 4],
    ['1.2.3', 2],
    ['a+1.2.3', 4],
    ['2*-3', 2],
    ['1+', 2],
    ['1,2', 1],
    ['a*(1,2)', 4],
    ['2a', 1],
    ['max(1)', 5],
    ['max(1,2,3)', 7],
    ['sin(1,2)', 6],
    ['f+1', 0],
    ['f(1,2)', 3],
    ['a+g(1)', 5],
    ['g(1,2,3)', 5],
    ['somme(,k,1,2,1)', 6],
    ['somme(k,sin,1,2,1)', 11],
    [`${'('.repeat(64)}1${')'.repeat(64)}`, 63],
    ['1+'.repeat(50_000), 10_000],
    ['('.repeat(100_000), 10_000],
  ]
  for (const [text, at] of errors) {
    const position = new ValueRef<number>()
    expect(CalcParser.verifieSyntaxe(list, text, position), text.slice(0, 30)).toBe(false)
    expect(position.getValue(), text.slice(0, 30)).toBe(at)
  }
})

test('complex formulas know i, unless a variable is called so', () => {
  const list = figure()
  const z = new ComplexNumber()
  const value = (text: string) => {
    expect(ComplexCalcParser.verifieSyntaxe(list, text), text).toBe(true)
    ComplexCalcParser.parse(text, list).resultatComplexe(false, z)
    // Adding 0 turns -0 into 0, which toEqual would tell apart.
    return [Math.round(z.x * 1e9) / 1e9, Math.round(z.y * 1e9) / 1e9 + 0]
  }
  expect(value('(1+i)^2')).toEqual([0, 2])
  // The modulus is 5 and the powers 1+i-1-i cancel out.
  expect(value('abs(3+4*i)+somme(i^k,k,0,3,1)')).toEqual([5, 0])
  expect(value('f(i)')).toEqual([0, 0])
  expect(ComplexCalcParser.verifieSyntaxe(list, 'transp(i)')).toBe(false)
})

/** Random trees, the same ones at each run. */
function generator(list: CListeObjets, seed: number) {
  let state = seed
  // Yields an integer from 0 to n-1 and advances the state, so each extra call shifts all later
  // trees.
  const next = (n: number) => {
    state = (state * 1103515245 + 12345) % 2 ** 31
    return Math.floor((state / 2 ** 31) * n)
  }
  const leaf = () => ['2', '3.5', 'a', 'pi', 'x'][next(5)]
  const formula = (depth: number): string => {
    if (depth === 0) return leaf()
    const [a, b] = [formula(depth - 1), formula(next(depth))]
    // All the templates are built before one is picked, so next(4) is drawn even when the power is
    // not chosen. The parentheses keep the intended tree independent of operator priorities.
    return [
      `(${a})+(${b})`,
      `(${a})-(${b})`,
      `(${a})*(${b})`,
      `(${a})/(${b})`,
      `(-(${a}))`,
      `(${a})^(${next(4)})`,
      `max(${a},${b})`,
      `sin(${a})`,
      `si((${a})<(${b}),${a},${b})`,
      `f(${a})`,
      `g(${a},${b})`,
      `somme((${a})*k,k,0,2,1)`,
      `((${a})<(${b}))&((${b})=(${a}))`,
    ][next(13)]
  }
  return () => CalcParser.parse(formula(4), list, ['x'])
}

const valueAt = (tree: CCb, x: number) => {
  try {
    return tree.resultatFonction(false, x)
  } catch (error) {
    // A failure becomes a comparable result: the printed formula must fail with the same message
    // as the original tree.
    return (error as Error).message
  }
}

test.each([
  ['fr', fr],
  ['en', en],
  ['es', es],
  ['de', de],
  ['ar', ar],
])('what is printed is accepted again with the same value: %s', (_language, texts) => {
  setBaseTexts(texts)
  const list = figure()
  // The generator writes si and somme, so French must be set whenever a tree is drawn, here and at
  // the end of each round.
  setBaseTexts(fr)
  const next = generator(list, 42)
  for (let i = 0; i < 300; i++) {
    const tree = next()
    setBaseTexts(texts)
    const text = tree.chaineCalculSansPar(['x'])
    const position = new ValueRef<number>()
    const valid = CalcParser.verifieSyntaxe(list, text, position, undefined, ['x'])
    expect(valid, `${text} at ${position.getValue()}`).toBe(true)
    const again = CalcParser.parse(text, list, ['x'])
    const [was, is] = [valueAt(tree, 1.25), valueAt(again, 1.25)]
    if (typeof was === 'number' && Number.isFinite(was)) expect(is, text).toBeCloseTo(was, 6)
    else expect(is, text).toEqual(was)
    // Printing must be stable too: the reread tree gives exactly the same text.
    expect(again.chaineCalculSansPar(['x'])).toBe(text)
    setBaseTexts(fr)
  }
})
