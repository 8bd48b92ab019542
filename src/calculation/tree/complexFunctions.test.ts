/*
 * Checks complex evaluation in two ways, each with angles in radians and in degrees. Algebraic
 * laws compare two formulas at four points, and functions that exist for both kinds of formula are
 * compared with their real versions on and just beside the real axis. Both parse text by function
 * keys and evaluate the resulting tree.
 */
import { beforeAll, expect, test } from 'vitest'
import { type AngleUnit, uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import fr from '../../texts/base/fr'
import { CalcParser, ComplexCalcParser } from '../language/CalcParser'
import { ComplexNumber } from './ComplexNumber'
import { functions1, withFunctionKeys } from './functionTable'

beforeAll(() => setBaseTexts(fr))

const units = [
  ['radians', uniteRadian],
  ['degrees', uniteDegre],
] as const

/** In each quarter of the plane, z's product with w in two others. */
const numbers = [
  [1.2, 0.7],
  [-0.6, 1.3],
  [-1.1, -0.4],
  [0.5, -0.9],
].map(([x, y]) => new ComplexNumber(x, y))
const w = new ComplexNumber(0.8, 0.3)

/** A formula in z and w; null where it has no value. */
function formula(text: string, unit: AngleUnit) {
  // Each formula gets a list of its own, whose angle unit is set before parsing.
  const list = new CListeObjets('complex')
  list.uniteAngle = unit
  const tree = withFunctionKeys(() => ComplexCalcParser.parse(text, list, ['z', 'w']))
  return (z: ComplexNumber) => {
    const out = new ComplexNumber()
    try {
      // The values stand in the order of the names given to the parser, z before w.
      tree.resultatFonctionComplexe(false, [z, w], out)
      return [out.x, out.y]
    } catch {
      return null
    }
  }
}

/**
 * A missing value becomes an empty list, which differs from null: a law whose two sides both fail
 * does not pass.
 */
const near = (value: readonly number[] | null, digits = 9) =>
  (value ?? []).map(x => expect.closeTo(x, digits))

test.each(units)('complex numbers keep the laws of numbers, with angles in %s', (_, unit) => {
  // Some right sides come from counting: (z=w)+(z<>w)+(z=z) is 0+1+1 = 2, and the product of z^k
  // for k from 1 to 3 is z^(1+2+3) = z^6.
  const laws: [string, string][] = [
    ['z+(-z)', '0'],
    ['z-w', '-(w-z)'],
    ['z/w*w', 'z'],
    ['(z+w)*(z-w)', 'z^2-w^2'],
    ['re(z)+im(z)*i', 'z'],
    ['z*conj(z)', 'abs(z)^2'],
    ['conj(z*w)', 'conj(z)*conj(w)'],
    ['z^3*z^(-2)', 'z'],
    ['(z^0.5)^2', 'z'],
    ['z^w*z^(1-w)', 'z'],
    ['exp(ln(z))', 'z'],
    ['exp(z+w)', 'exp(z)*exp(w)'],
    ['abs(z)*exp(i*arg(z))', 'z'],
    ['ln(z)', 'ln(abs(z))+i*arg(z)'],
    ['sin(z+w)', 'sin(z)*cos(w)+cos(z)*sin(w)'],
    ['cos(z+w)', 'cos(z)*cos(w)-sin(z)*sin(w)'],
    ['tan(z)', 'sin(z)/cos(z)'],
    ['ch(z)+sh(z)', 'exp(z)'],
    ['ch(z)-sh(z)', 'exp(-z)'],
    ['th(z)', 'sh(z)/ch(z)'],
    ['cos(i*z)', 'ch(z)'],
    ['somme(z^k,k,0,3,1)', '(1-z^4)/(1-z)'],
    ['produit(z^k,k,1,3,1)', 'z^6'],
    ['(z=w)+(z<>w)+(z=z)', '2'],
    ['2*(z<>conj(z))+(z=conj(z))', '2'],
  ]
  for (const [one, other] of laws)
    for (const z of numbers)
      expect(formula(one, unit)(z), `${one} = ${other} for ${z}`).toEqual(
        near(formula(other, unit)(z)),
      )
})

test.each(units)('next to a real number complex functions are the real ones: %s', (_, unit) => {
  const list = new CListeObjets('real')
  list.uniteAngle = unit
  const realAlone = new Set<string>()
  for (const name of functions1.complex) {
    if (name === 'rand' || !(functions1.real as readonly string[]).includes(name)) continue
    const real = withFunctionKeys(() => CalcParser.parse(`${name}(x)`, list, ['x']))
    const complex = formula(`${name}(z)`, unit)
    // The samples fit the domains: fact gets a whole number, and argch a number above 1.
    for (const x of name === 'fact' ? [3] : name === 'argch' ? [1.7] : [0.4, 0.9]) {
      const value = near([real.resultatFonction(false, x), 0], 6)
      expect(complex(new ComplexNumber(x)), `${name}(${x})`).toEqual(value)
      // The tiny imaginary part vanishes at six digits, so a function either agrees with the real
      // value or has none and is noted.
      const beside = complex(new ComplexNumber(x, 1e-12))
      if (beside === null) realAlone.add(name)
      else expect(beside, `${name}(${x}+i/10^12)`).toEqual(value)
    }
  }
  // The order is that of functions1.complex, since a set keeps the order of insertion.
  const names = 'sqrt rac intgr arccos arcsin arctan argch argsh argth fact'
  expect([...realAlone].join(' ')).toBe(names)
})
