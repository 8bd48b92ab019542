/*
 * Builds small figures in code and checks what their calculation objects give: numbers, functions,
 * sequences, matrices, sums, searches and tests of formulas. A fresh figure is made before each
 * test, and small helpers put objects into its list, where later formulas find them by name and
 * the tests also by position. An object is computed once when it is added; after a change to
 * something added earlier, a test has to recompute before it reads results. Where no value is
 * expected, the tests look at existe or at the null that stands for it. The state in which a test
 * leaves the figure matters too, since it is saved and read back afterwards.
 */
import type { Matrix } from 'ml-matrix'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { ClassOf, COb } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import '../../objects/registerAll'
import en from '../../texts/base/en'
import fr from '../../texts/base/fr'
import { CalcParser, ComplexCalcParser, giveFormula2Calc } from '../language/CalcParser'
import { CAppelFonction } from '../tree/calls'
import { CFonction } from '../tree/functions1'
import { ajouteConstantePi, CCalcul, CCalculComplexe, CFonc, CFoncNVar } from './CCalcul'
import type { CValDyn } from './CValDyn'
import { CValeur } from './CValeur'
import { CVariableBornee } from './CVariableBornee'
import {
  CArgument,
  CDerivee,
  CDeriveePartielle,
  CModule,
  CPartieImaginaire,
  CPartieReelle,
} from './derivatives'
import { CCalcMat, CMatrice, CMatriceAleat, CMatriceDecomp, CMatriceParForm } from './matrices'
import { CIntegrale, CMaxFonc, CMinFonc, CSolutionEquation } from './searches'
import { CSuiteRec } from './sequences'
import { CProduit, CSomme } from './sums'
import {
  CTestDependanceVariable,
  CTestEqNatOp,
  CTestEquivalence,
  CTestExistence,
  CTestFact,
} from './tests'

/**
 * Shared by the helpers and replaced before each test, so no object may be kept from one test to
 * the next.
 */
let doc: CKorvantixDoc

// The French texts are set again each time because one test switches to English, and the formulas
// below use names such as rac and gauche. The constant pi takes index 0 of the list, so the first
// object that a test adds has index 1; the numeric indexes in the tests count on this.
beforeEach(() => {
  setBaseTexts(fr)
  doc = new CKorvantixDoc('fig')
  ajouteConstantePi(doc.listePr)
  compute()
})

/** Whatever a test has built is the same after it has been saved. */
afterEach(() => {
  // Comparing bytes catches anything that is written but not read back the same. The decimal
  // setting is handed to the second figure because one test changes it. Objects that have no value
  // go through this as well, so they too must be storable.
  const { listePr: list } = doc
  const bytes = doc.getBytes()
  const again = new CKorvantixDoc('fig', true, true, list.decimalDot)
  again.read(new BinaryInputStream(bytes))
  expect(again.getBytes()).toEqual(bytes)
})

/** A new object of the figure, computed. */
function add<T extends CElementBase>(
  type: ClassOf<T>,
  definition: Parameters<typeof create<T>>[2],
): T {
  // What the definition refers to must be in the list and computed already, for only the new
  // object is computed here. The false keeps random numbers that have been drawn.
  const object = create(type, doc.listePr, definition)
  doc.listePr.add(object)
  object.positionne(false, doc.dimf)
  return object
}

/**
 * The names are those of the formula's own variables, such as i and j for the terms of a matrix.
 * Other names are looked up in the list, so their objects have to be added first.
 */
const formula = (text: string, names: string[] | null = null) =>
  CalcParser.parse(text, doc.listePr, names)
/**
 * The result is not put into the list, so compute() reaches it only through an object that holds
 * it.
 */
const value = (text: string) => new CValeur(doc.listePr, formula(text))
const calcul = (nomCalcul: string, chaineCalcul: string) =>
  add(CCalcul, { nomCalcul, chaineCalcul })
const variable = (nomCalcul: string, valeur = 1) => add(CVariableBornee, { nomCalcul, valeur })
/**
 * With true new random numbers are drawn; with false the values are computed again from those
 * already drawn.
 */
const compute = (random = false) => doc.listePr.positionne(random, doc.dimf)

/** The figure as it opens after it has been saved, computed. */
function reopened() {
  // Each call saves and reads anew, so two calls give different objects. Positions are those of
  // the original list, with pi at 0.
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  again.listePr.positionne(false, again.dimf)
  return again.listePr.col as CValDyn[]
}

/** The value, or null where there is none. */
const shown = (object: CValDyn) => (object.existe ? object.rendValeur() : null)

test('a calculation without a finite value does not exist until it has one again', () => {
  // At 0 the four formulas fail in different ways: a division by zero, the root of -1, exp(1000),
  // which overflows, and the logarithm of 0. At 1 they give 1, 0, 1 and 0.
  const x = variable('x', 0)
  const cases = ['1/x', 'rac(x-1)', 'exp(1000*(1-x))', 'ln(x)'].map((text, k) =>
    calcul(`c${k}`, text),
  )
  // Depends on the first of the cases, so it shows that the lack of a value is passed on, and that
  // it ends when c0 is 1 again.
  const next = calcul('next', 'c0+1')
  expect([...cases, next].map(shown)).toEqual([null, null, null, null, null])
  // Without a value the getter gives -1 and not NaN, and the text follows it. The number alone
  // therefore does not tell that there is none; existe has to be asked.
  expect([cases[0].rendValeur(), cases[0].rendChaineValeur(2)]).toEqual([-1, '- 1'])
  x.donneValeur(1)
  compute()
  expect([...cases, next].map(shown)).toEqual([1, 0, 1, 0, 2])
})

test('where a whole number is asked for, one that rounding has missed will do', () => {
  // Grows by 0.1 in the loop and is divided by h = 0.1, so b/h is only nearly whole: after three
  // steps b is 0.30000000000000004 and b/h is 3.0000000000000004.
  const b = variable('b', 0)
  variable('h', 0.1)
  add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x+1' })
  // Starting from 0 and adding 1 each time, the sequence has u(n) = n. Its 30 terms are enough for
  // the largest index used, 20.
  add(CSuiteRec, {
    nomCalcul: 'u',
    fonctionAssociee: doc.listePr.col.at(-1) as CFonc,
    nombreTermes: value('30'),
    premierTerme: value('0'),
  })
  // Has b/h+1 rows and one column, with i*j as terms. The last term, in row n+1, is therefore n+1,
  // and the formula below takes 1 off to get n.
  const table = { calcul: formula('i*j', ['i', 'j']), nbrow: value('b/h+1'), nbcol: value('1') }
  const M = add(CMatriceParForm, { nomCalcul: 'M', ...table })
  const whole = 'u(b/h) somme(1,k,1,b/h,1) pgcd(b/h,0) M(b/h+1,1)-1 mod(b/h,7) fact(b/h) (-1)^(b/h)'
  const results = whole.split(' ').map((text, k) => calcul(`c${k}`, text))
  let factorial = 1
  for (let n = 1; n <= 20; n++) {
    b.donneValeur(b.valeur + 0.1)
    compute()
    // The comparison is exact, also for 20!, which is beyond 2^53: it is a multiple of 2^18 and so
    // still has an exact double.
    factorial *= n
    expect([M.n, ...results.map(shown)]).toEqual([
      ...[n + 1, n, n, n, n, n % 7, factorial, n % 2 === 0 ? 1 : -1],
    ])
  }
})

test('functions that call each other ever more often have no value', () => {
  // Gives the names fa, fb and so on up to fz, for n from 0 to 25.
  const f = (n: number) => `f${String.fromCharCode(97 + n)}`
  add(CFonc, { nomCalcul: f(0), chaineCalcul: 'x' })
  // Each function calls the one before it twice, so the work doubles at every step. The value of
  // number n at 1 is 2^n: 1024 for 10, while 25 would take over 33 million calls and has to end
  // without a value.
  for (let n = 1; n < 26; n++)
    add(CFonc, { nomCalcul: f(n), chaineCalcul: `${f(n - 1)}(x)+${f(n - 1)}(x)` })
  expect([10, 25].map(n => shown(calcul(`c${n}`, `${f(n)}(1)`)))).toEqual([1024, null])
})

test('values follow a function that gets another formula', () => {
  const f = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x+1' })
  const g = add(CFonc, { nomCalcul: 'g', chaineCalcul: 'f(x)*2' })
  const matrix = add(CMatrice, { nomCalcul: 'A', tabVal: [[value('f(2)'), value('g(2)')]] })
  const sequence = add(CSuiteRec, {
    nomCalcul: 'u',
    fonctionAssociee: g,
    premierTerme: value('f(0)'),
    nombreTermes: value('2'),
  })
  // The derivative is an object of its own, which the calculation after it calls by the name g'.
  add(CDerivee, { nomCalcul: "g'", fonctionAssociee: g })
  const slope = calcul('s', "g'(2)")
  const indice = variable('k')
  calcul('cube', 'k^3')
  const terme = calcul('t', 'k')
  const range = { indiceMin: value('1'), indiceMax: value('3') }
  const sum = add(CSomme, { nomCalcul: 'sum', indice, terme, ...range })
  // With f(x) = x+1 the matrix holds f(2) = 3 and g(2) = 6, the sequence starts at f(0) = 1 and
  // goes on with g(1) = 4, the slope of 2x+2 is 2, and k summed from 1 to 3 is 6.
  const values = () => [matrix.mat.to1DArray(), sequence.valeurs, [slope.valeur, sum.valeur]]
  expect(values()).toEqual([
    [3, 6],
    [1, 4],
    [2, 6],
  ])
  // Only f and the term are given new formulas; g, the matrix, the sequence, the derivative and
  // the sum must notice by themselves. With x^2+2 the slope of g at 2 is 4*2 = 8, and the cubes of
  // 1 to 3 add up to 36.
  giveFormula2Calc(doc.listePr, f, 'x^2+2')
  giveFormula2Calc(doc.listePr, terme, 'cube')
  compute()
  expect(values()).toEqual([
    [6, 12],
    [2, 12],
    [8, 36],
  ])
})

test('a number of a point or circle follows all that its formula names, whatever calls it', () => {
  // Every object below depends on this variable, directly or through others, and so does each
  // number built from them.
  const a = variable('a')
  calcul('c', 'a')
  const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*x' })
  add(CFoncNVar, { nomCalcul: 'g', chaineCalcul: 'a*x+y' })
  add(CDerivee, { nomCalcul: 'd', fonctionAssociee })
  add(CMatrice, { nomCalcul: 'M', tabVal: [[value('a')]] })
  add(CSuiteRec, {
    nomCalcul: 'u',
    fonctionAssociee,
    premierTerme: value('1'),
    nombreTermes: value('9'),
  })
  // Puts each way of reaching the variable into four settings: alone, inside a function, inside a
  // function of two arguments with a power, and inside an integral. A dependency that is lost in
  // one of these leaves a number at its old value.
  const formulas = 'a c f(1) g(1,2) d(1) M(1,1) u(1)'.split(' ').flatMap(part => {
    return [part, `-abs(${part})`, `max(${part},0)^2`, `integrale(t*${part},t,0,1)`]
  })
  const numbers = [...formulas, 'deter(M)'].map(value)
  // These numbers are not in the list, so compute() does not touch them and they have to be
  // computed one by one.
  const worth = () =>
    numbers.map(number => {
      number.positionne(false)
      return number.valeur
    })
  const before = worth()
  a.donneValeur(2)
  compute()
  const after = worth()
  // Lists the formulas whose value has stayed the same, so that a failure names them.
  expect(numbers.filter((_, k) => after[k] === before[k]).map(one => one.chaineInfo())).toEqual([])
})

test('a text that is no formula has no value and stays with its figure', () => {
  const wrong = calcul('wrong', '1+')
  const again = reopened()[1] as CCalcul
  expect([shown(wrong), shown(again), again.chaineCalcul]).toEqual([null, null, '1+'])
})

test('values are written with the decimal sign of the figure', () => {
  // Affects what is written, not what is typed: the formulas below still have a dot.
  doc.listePr.decimalDot = false
  const z = add(CCalculComplexe, { nomCalcul: 'z', chaineCalcul: '1.5+2.5*i' })
  expect([calcul('a', '2.5').rendChaineValeur(3), z.rendChaineValeurPourCommentaire(1)]).toEqual([
    '2,5',
    '1,5 + 2,5 i',
  ])
})

test('formulas are shown in the language of who opens the figure', () => {
  calcul('a', 'rac(2)+pi')
  // Set before the figure is read again. The root typed as rac then comes back as sqrt, while pi
  // stays the name of the object at index 0.
  setBaseTexts(en)
  const [pi, a] = reopened() as CCalcul[]
  expect([pi.chaineCalcul, a.chaineCalcul]).toEqual(['3.14159265358979323846', 'sqrt(2)+pi'])
})

test('derivatives follow their function, also after the figure has been saved', () => {
  const f = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^3' })
  const d = add(CDerivee, { nomCalcul: "f'", fonctionAssociee: f })
  // A derivative serves here as the function of another derivative. The types do not allow for it,
  // hence the cast, but the object is called like a function.
  const second = { nomCalcul: "f''", fonctionAssociee: d as CValDyn as CFonc }
  add(CDerivee, second)
  const g = add(CFoncNVar, { nomCalcul: 'g', chaineCalcul: 'x*y^2' })
  // The index counts variables from 0, so 1 means y. The derivative of x*y^2 is 2*x*y, which is 12
  // at (3,2); with f'(2) = 12 the calculation below gives 12+1200 = 1212.
  add(CDeriveePartielle, { nomCalcul: 'gy', fonctionAssociee: g, indiceVariableDerivation: 1 })
  calcul('a', `f'(2)+100*gy(3,2)`)
  // The formula 1 only serves to create the object; it is replaced at once by a parsed f(2), so
  // values must also follow a formula that is set directly.
  calcul('b', '1')
  ;(doc.listePr.col.at(-1) as CCalcul).calcul = formula('f(2)')
  const [a, b] = doc.listePr.col.slice(-2) as CCalcul[]
  compute()
  expect([
    a.valeur,
    b.valeur,
    (doc.listePr.col[3] as CDerivee).rendValeurFonction(false, 2),
  ]).toEqual([1212, 8, 12])
  // The derivatives have to find their functions again after reading. Index 3 is the second one,
  // 6*x, which is 12 at 2.
  const again = reopened()
  expect(again.slice(-2).map(shown)).toEqual([1212, 8])
  expect((again[3] as CDerivee).rendValeurFonction(false, 2)).toBe(12)
  // Now f'(2) is 4, so the first calculation gives 4+1200, and f(2) is 4. Nothing tells the
  // derivatives of the change before compute().
  f.calcul = formula('x^2', ['x'])
  compute()
  expect([a.valeur, b.valeur]).toEqual([1204, 4])
})

test('what has no derivative has none of a higher order either', () => {
  // Takes three derivatives, each of the one before, and gives their values at 2. The call is
  // built from the function object and not from a text, so it does not matter that all of them
  // have the same name.
  const orders = (text: string) => {
    let f: CFonc = add(CFonc, { nomCalcul: 'f', chaineCalcul: text })
    return [1, 2, 3].map(() => {
      f = add(CDerivee, { nomCalcul: 'd', fonctionAssociee: f }) as CValDyn as CFonc
      return shown(
        add(CCalcul, { nomCalcul: 'c', calcul: new CAppelFonction(doc.listePr, f, formula('2')) }),
      )
    })
  }
  // Hides fact behind a call, so the last formula of the loop lacks a derivative only through g.
  add(CFonc, { nomCalcul: 'g', chaineCalcul: 'fact(x)' })
  for (const text of ['x^2+fact(x)', 'integrale(t*x,t,0,1)', 'x+g(2*x)'])
    expect(orders(text), text).toEqual([null, null, null])
  // Only the branch that applies at 2 counts, though the other has no derivative: x^3 gives 3*2^2
  // = 12, then 6*2 = 12, then 6.
  expect(orders('si(x>0,x^3,fact(x))')).toEqual([12, 12, 6])
})

test('the derivative of a function of a function is shown whole', () => {
  add(CFonc, { nomCalcul: 'g', chaineCalcul: 'x^3' })
  // The leading 1 is the derivative of the inner function. The last number is the slope at 1:
  // 3*(1+1)^2 = 12 for g(x+1), and 3 for g(x).
  const cases: [string, string, number][] = [
    ['g(x+1)', '1\\left(3\\times 1\\left(x+1\\right)^{2}\\right)', 12],
    ['g(x)', '1\\left(3\\times 1x^{2}\\right)', 3],
  ]
  for (const [chaineCalcul, latex, slope] of cases) {
    const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul })
    const { calcul } = add(CDerivee, { nomCalcul: 'd', fonctionAssociee })
    expect(calcul?.chaineLatexSansPar(['x'])).toBe(latex)
    // Parsing the text again and evaluating it shows that its parentheses keep the whole product
    // together, which comparing texts alone would not.
    const text = calcul?.chaineCalcul(['x']) as string
    expect(formula(text, ['x']).resultatFonction(false, 1)).toBe(slope)
  }
})

test('parts of complex numbers', () => {
  const parts = [CPartieReelle, CPartieImaginaire, CModule, CArgument]
  // Gives the real part, the imaginary part, the modulus and the argument, in this order. Zero has
  // the first three but no argument, hence the null.
  const of = (chaineCalcul: string) => {
    const complexeAssocie = add(CCalculComplexe, { nomCalcul: 'z', chaineCalcul })
    return parts.map(type => shown(add(type, { nomCalcul: 'p', complexeAssocie })))
  }
  expect(of('3+4*i')).toEqual([3, 4, 5, Math.atan2(4, 3)])
  expect(of('0-2*i')).toEqual([0, -2, 2, -Math.PI / 2])
  expect(of('0-1')).toEqual([-1, 0, 1, Math.PI])
  expect(of('0*i')).toEqual([0, 0, 0, null])
  // From here on angles are in degrees, so the argument of -1 is 180 in place of pi.
  doc.listePr.uniteAngle = 1
  expect(of('0-1')).toEqual([-1, 0, 1, 180])
})

const { NaN: none } = Number

test('tests of formulas', () => {
  variable('x', 2)
  variable('a')
  // In floating point b is 0.30000000000000004 and d, further down, about -2.8e-17 instead of 0. A
  // comparison has to overlook such errors, so that b*a+d matches 0.3*a, and yet not take h, which
  // is tiny but meant, for zero.
  calcul('b', '0.1+0.2')
  calcul('c', '2/3')
  calcul('d', '0.3-0.1-0.2')
  calcul('h', '6.626*10^(-34)')
  type Flags = Parameters<typeof create<CTestEquivalence>>[2]
  // Replaces the values that are named in both formulas by numbers. Done on one side only, 2*2+3
  // is compared with 3+x*2, and the test fails.
  const both = { remplacementValeurs1: true, remplacementValeurs2: true }
  // The answer is 1 or 0. Order and grouping of terms and factors do not count, but the written
  // form does: x+x is not 2*x, and x^2-1 has no factor x-1 until it is written as a product. The
  // two eliminMultUn flags act on one side each, so the same flag matters for 1*x on its own side
  // only.
  const cases: [ClassOf<CTestEquivalence>, string, string, Flags, number][] = [
    [CTestEquivalence, '2*x+3', '3+x*2', {}, 1],
    [CTestEquivalence, '2*x+3', '3+x*2', both, 1],
    [CTestEquivalence, '2*x+3', '3+x*2', { remplacementValeurs1: true }, 0],
    [CTestEquivalence, '2*x+3', '3+x*2', { test: value('0') }, 0],
    [CTestEquivalence, '2*x+3', '1/0', {}, 0],
    [CTestEquivalence, 'x+x', '2*x', {}, 0],
    [CTestEquivalence, '0.5*a', 'a/2', { ...both, equivalenceDecimalFracIrr: true }, 1],
    [CTestEquivalence, '0.5*a', 'a/2', both, 0],
    [CTestEquivalence, 'b*a+d', '0.3*a', both, 1],
    [CTestEquivalence, 'h*a', '2*h*a', both, 0],
    [CTestEquivalence, 'a-c', 'a-2/3', { ...both, equivalenceDecimalFracIrr: true }, 1],
    [CTestEquivalence, 'x', '1*x', both, 1],
    [CTestEquivalence, 'x', '1*x', { ...both, eliminMultUn2: false }, 0],
    [CTestEquivalence, '1*x', 'x', { ...both, eliminMultUn2: false }, 1],
    [CTestEquivalence, '1*x', 'x', { ...both, eliminMultUn1: false }, 0],
    [CTestEquivalence, '(-1/2)*x*(-3/4)*a', 'a*(x*(-3/4)*(-1/2))', {}, 1],
    [CTestFact, '(x+1)*(x-1)', 'x-1', {}, 1],
    [CTestFact, 'x^2-1', 'x-1', {}, 0],
    [CTestFact, '3*(x+2)', '3', {}, 1],
  ]
  for (const [type, first, second, flags, answer] of cases) {
    const [calcul1, calcul2] = [calcul('p', first), calcul('q', second)]
    const label = `${type.className} ${first} ${second} ${Object.keys(flags)}`
    expect(add(type, { calcul1, calcul2, ...flags }).valeur, label).toBe(answer)
  }
  // Only the outermost operation is compared, not the operands. A strict comparison matches its
  // mirror image, a<x with x>2, but not x<=2. The words gauche, droit and core are resolved first:
  // the left part of a*x+a is a product like 2*x, the right part is just a.
  const kinds: [string, string, number][] = [
    ['a+x', 'x+2', 1],
    ['a<x', 'x>2', 1],
    ['a<x', 'x<=2', 0],
    ['a<=x', 'x>=2', 1],
    ['-2*x', '3*a', 1],
    ['sin(x)', 'cos(x)', 1],
    ['gauche(a+x)', 'x', 1],
    ['core(a+x)', 'x+2', 1],
    ['gauche(a*x+a)', '2*x', 1],
    ['droit(a*x+a)', '2*x', 0],
    ['a/x', '-x/3', 1],
    ['a/x', 'a*x', 0],
    ['a+x', 'a*x', 0],
  ]
  for (const [first, second, answer] of kinds) {
    const test = { calcul1: calcul('p', first), calcul2: calcul('q', second) }
    expect(add(CTestEqNatOp, test).valeur, `${first} ${second}`).toBe(answer)
  }
})

test('a test of formulas follows the functions that they call and the values that they name', () => {
  const a = variable('a', 2)
  const of = (chaineCalcul: string) => add(CFonc, { nomCalcul: 'f', chaineCalcul })
  const f = of('x+1')
  // With core the call is replaced by the formula of f, x+1, which matches 1+x until f becomes
  // x+2.
  const called = add(CTestEquivalence, { calcul1: of('core(f(x))'), calcul2: of('1+x') })
  const [named, plain] = [calcul('p', 'a*5'), calcul('q', '2*5')]
  // The same pair both ways round, with the values replaced on the side that names a. It holds
  // only while a is 2.
  const valued = [
    { calcul1: named, calcul2: plain, remplacementValeurs1: true },
    { calcul1: plain, calcul2: named, remplacementValeurs2: true },
  ].map(both => add(CTestEquivalence, both))
  // While a is below 3 the left part of this is a+1; from 3 on the other branch applies and the
  // left part is a. The first formula below changes its branch at the same value.
  calcul('e', 'si(a<3,a+1=2,a=2)')
  const chosen = ['si(a<3,a+1,2)', 'gauche(e)'].map(text =>
    add(CTestEquivalence, { calcul1: calcul('r', text), calcul2: calcul('s', 'a+1') }),
  )
  const verdicts = () => [called, ...valued, ...chosen].map(({ valeur }) => valeur)
  expect(verdicts()).toEqual([1, 1, 1, 1, 1])
  giveFormula2Calc(doc.listePr, f, 'x+2')
  compute()
  expect(verdicts()).toEqual([0, 1, 1, 1, 1])
  a.donneValeur(3)
  compute()
  expect(verdicts()).toEqual([0, 0, 0, 0, 0])
})

test('each term of a sum has a random number of its own, until new ones are drawn', () => {
  // With the source of random numbers fixed, a mean near 0.5 can only come about if the terms
  // still differ from one another. A term that repeated one number would give that number as the
  // mean.
  const draws = vi.spyOn(Math, 'random').mockReturnValue(0.99)
  const mean = calcul('m', 'somme(somme(rand(0),j,1,10,1),k,1,10,1)/100')
  const indice = variable('k')
  // The part 0*k makes the term depend on the index without changing its value.
  const terme = calcul('r', 'rand(0)+0*k')
  const range = { indiceMin: value('1'), indiceMax: value('100') }
  add(CSomme, { nomCalcul: 's', indice, terme, ...range })
  const total = calcul('t', 's/100')
  const before = [mean.valeur, total.valeur]
  for (const value of before) expect(Math.abs(value - 0.5)).toBeLessThan(0.1)
  compute()
  expect([mean.valeur, total.valeur]).toEqual(before)
  // The positions are those of m and t, after pi at 0.
  expect([1, 5].map(k => shown(reopened()[k]))).toEqual(before)
  // Another number from the source, and true for a new draw, must change both means.
  draws.mockReturnValue(0.01)
  compute(true)
  expect(before).not.toContain(mean.valeur)
  expect(before).not.toContain(total.valeur)
  draws.mockRestore()
})

test('tests of existence and of the use of a variable', () => {
  const x = variable('x', 0)
  // The test has a value even when its subject has none: 0 at x = 0, where 1/x fails, and 1
  // afterwards.
  const exists = add(CTestExistence, { valeurAssociee: calcul('c', '1/x') })
  expect(exists.rendValeur()).toBe(0)
  x.donneValeur(2)
  compute()
  expect(exists.rendValeur()).toBe(1)
  // Named f and g. The second calls the first with its variables swapped, so it is y^2+1: it uses
  // y alone, although x is written in it.
  const functions = ['x^2+1', 'f(y,x)'].map((chaineCalcul, k) =>
    add(CFoncNVar, { nomCalcul: 'fg'[k], chaineCalcul }),
  )
  const uses = (fonctionAssociee: CFoncNVar) =>
    [0, 1].map(
      indiceVariable => add(CTestDependanceVariable, { fonctionAssociee, indiceVariable }).valeur,
    )
  expect(functions.map(uses)).toEqual([
    [1, 0],
    [0, 1],
  ])
})

test('a random matrix draws each value once before any again, and keeps what it drew', () => {
  const high = variable('high', 6)
  const max = value('high')
  const bounds = { min: value('1'), max }
  const m = add(CMatriceAleat, { nomCalcul: 'm', lignes: 3, colonnes: 3, ...bounds })
  const terms = (matrix: CValDyn) => (matrix.rendValeurMat() as Matrix).to1DArray()
  const drawn = terms(m)
  // Nine terms are drawn from the six values 1 to 6. The first six must be all of them, in any
  // order, and the last three must again differ from one another.
  expect(new Set(drawn.slice(0, 6))).toEqual(new Set([1, 2, 3, 4, 5, 6]))
  expect(new Set(drawn.slice(6)).size).toBe(3)
  compute()
  expect(terms(m)).toEqual(drawn)
  expect(terms(reopened()[2])).toEqual(drawn)
  // At 0.99 each draw takes the last of the values that are left, so they come in falling order
  // and start again at 6 after the 1.
  const last = vi.spyOn(Math, 'random').mockReturnValue(0.99)
  compute(true)
  last.mockRestore()
  expect(terms(m)).toEqual([6, 5, 4, 3, 2, 1, 6, 5, 4])

  // Saved before there was anything to draw
  high.donneValeur(8)
  const late = { nomCalcul: 'l', colonnes: 2, min: value('high'), max: value('8') }
  const l = add(CMatriceAleat, late)
  // The upper bound is 8, so these give a lower bound equal to the upper one, one that is not
  // whole, and one that leaves 1002 whole numbers to choose from. None yields a matrix, neither
  // here nor after reopening.
  for (const invalid of [8, 7.5, -993]) {
    high.donneValeur(invalid)
    compute()
    expect([l.existe, terms(reopened()[3])], String(invalid)).toEqual([false, []])
  }
  high.donneValeur(7)
  // Nothing was drawn as long as the bounds were invalid, so the first valid pair makes the matrix
  // draw even though no new numbers are asked for.
  compute()
  expect(new Set(terms(l))).toEqual(new Set([7, 8]))
  // Files hold none that is larger.
  const large = ['32767', '32768'].map(max =>
    add(CMatriceAleat, { nomCalcul: 'x', min: value(`${max}-1`), max: value(max) }),
  )
  expect(large.map(({ existe }) => existe)).toEqual([true, false])
  expect(terms(reopened()[4])).toEqual(terms(large[0]))
})

test('a number that is random stays as drawn, and is drawn when first asked for', () => {
  add(CFonc, { nomCalcul: 'f', chaineCalcul: 'rand(0)' })
  // Saved before f was ever called, so there was no number to store; it must be drawn on the first
  // call after reading.
  const late = reopened()[1] as CFonc
  expect(late.rendValeurFonction(false, 0)).toBeGreaterThan(0)
  // This call makes f draw, and the reopened figure has to give the very same number.
  const drawn = calcul('a', 'f(0)').valeur
  expect(reopened()[2].rendValeur()).toBe(drawn)
})

test('matrices of terms, of factors and by formulas', () => {
  const rows = variable('rows', 2)
  const byFormula = add(CMatriceParForm, {
    nomCalcul: 'M',
    nbrow: value('rows'),
    nbcol: value('3'),
    calcul: formula('10*i+j', ['i', 'j']),
  })
  const terms = (matrix: CValDyn) =>
    matrix.existe ? (matrix.rendValeurMat() as Matrix).to2DArray() : null
  expect(terms(byFormula)).toEqual([
    [11, 12, 13],
    [21, 22, 23],
  ])
  // Rounding leaves errors such as 0.10000000000000009 for 1.3-1.2. Neither form may show them:
  // the decimals give 0.1 and the fractions 1/10.
  const tenths = add(CCalcMat, { nomCalcul: 'T', chaineCalcul: 'M/10-1.2' })
  expect([tenths.latexMat(1), tenths.latexMatFrac()]).toEqual([
    '\\begin{matrix}- 0.1 & 0 & 0.1\\\\0.9 & 1 & 1.1\\end{matrix}',
    '\\begin{matrix}\\frac{-1}{10} & 0 & \\frac{1}{10}\\\\\\frac{9}{10} & 1 & \\frac{11}{10}\\end{matrix}',
  ])
  // A number of rows that is not whole, is zero or is huge gives no matrix at all, hence no last
  // row.
  for (const [count, last] of [
    [3, [31, 32, 33]],
    [2.5, undefined],
    [0, undefined],
    [1e9, undefined],
  ] as const) {
    rows.donneValeur(count)
    byFormula.positionne(false)
    expect(terms(byFormula)?.at(-1)).toEqual(last)
  }
  // One term that overflows, here exp(1000), leaves the whole matrix without a value.
  const endless = add(CMatriceParForm, { calcul: formula('exp(1000*i)', ['i', 'j']) })
  expect(terms(endless)).toBeNull()
  // Fifty different terms show that each has a random number of its own. Computing again without a
  // new draw, or saving, must keep them all.
  const dice = add(CMatriceParForm, {
    nbcol: value('50'),
    calcul: formula('rand(0)', ['i', 'j']),
  })
  const drawn = terms(dice)
  compute()
  expect(new Set(drawn?.flat()).size).toBe(50)
  expect([terms(dice), terms(reopened().at(-1) as CValDyn)]).toEqual([drawn, drawn])

  // Each row is a prime and its exponent, so 360 = 2^3*3^2*5 has three. A number that is whole but
  // for rounding is accepted; 1, 2.5 and 20000000 give no matrix.
  const factors: [string, number[][] | null][] = [
    [
      '360',
      [
        [2, 3],
        [3, 2],
        [5, 1],
      ],
    ],
    ['97', [[97, 1]]],
    [
      '12.0000000001',
      [
        [2, 2],
        [3, 1],
      ],
    ],
    ['1', null],
    ['2.5', null],
    ['20000000', null],
  ]
  for (const [number, matrix] of factors)
    expect(terms(add(CMatriceDecomp, { nb: calcul('n', number) })), number).toEqual(matrix)

  const a = add(CMatrice, { nomCalcul: 'A', tabVal: [[value('1'), value('rows')]] })
  rows.donneValeur(0)
  compute()
  expect([terms(a), a.latexMat()]).toEqual([[[1, 0]], '\\begin{matrix}1 & 0\\end{matrix}'])
  // The second term is about 5.6e-17 and has to be shown as 0 in both forms.
  const exact = add(CMatrice, { nomCalcul: 'E', tabVal: [[value('0.0625'), value('0.1+0.2-0.3')]] })
  expect([exact.latexMat(), exact.latexMatFrac()]).toEqual([
    '\\begin{matrix}0.0625 & 0\\end{matrix}',
    '\\begin{matrix}\\frac{1}{16} & 0\\end{matrix}',
  ])
  // A is the row (1 0), so the product is the single number 1. The inverse needs a square matrix;
  // A is not one, so it does not exist and its number is 0.
  const product = add(CCalcMat, { nomCalcul: 'P', chaineCalcul: 'A*transp(A)' })
  const inverse = add(CCalcMat, { nomCalcul: 'I', chaineCalcul: 'inv(A)' })
  expect([product.resultat, inverse.existe, inverse.resultat]).toEqual([1, false, 0])
  expect(product.rendChaineValeurPourCommentaire(2)).toBe('1')
  // A matrix of one number is that number.
  expect([product.latexMat(2), product.latexMatFrac()]).toEqual(['1', '1'])
  const texts = ['P(1,1)+P', 'deter(P)', 'nbrow(P)']
  expect(texts.map(text => shown(calcul('p', text)))).toEqual([2, 1, 1])
})

test('extrema, integrals and roots', () => {
  // Has the value x but adds up 150000 terms for it, which makes each evaluation costly.
  add(CFonc, { nomCalcul: 'long', chaineCalcul: 'x+0*somme(k,k,1,150000,1)' })
  const search = (
    type: ClassOf<CMaxFonc>,
    text: string,
    a: string,
    b: string,
    precision: string,
  ) => {
    const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul: text })
    const incertitude = value(precision)
    return add(type, { fonctionAssociee, a: value(a), b: value(b), incertitude })
  }
  // The last number is the place of the extremum, not its height: x*(4-x) is highest at 2, where
  // it is 4. Bounds may come in either order, and a constant gives the upper bound. In the leap
  // the comparison counts as 1, so the function falls from 1 to about -4 just after 1.
  const extrema: [ClassOf<CMaxFonc>, string, string, string, string, number][] = [
    [CMaxFonc, 'x*(4-x)', '0', '4', '0.001', 2],
    [CMaxFonc, 'x*(4-x)', '4', '0', '0.001', 2],
    [CMinFonc, 'x^2-4*x', '0', '4', '0.001', 2],
    [CMaxFonc, 'x*(30-2*x)*(20-2*x)', '0', '10', '0.01', 3.9237478],
    [CMaxFonc, '1', '0', '4', '0.001', 4],
    [CMaxFonc, 'x', '3', '3', '0.001', 3],
    // Between bounds that are nearer than the precision, as in metres
    [CMaxFonc, 'x*(4-x)', '1', '3.5', '5', 2],
    [CMaxFonc, '(x^2+1)/(x-1)', '0.5', '3', '0.001', none],
    [CMinFonc, '1/x', '-2', '1', '0.001', none],
    // A peak however narrow, and a leap
    [CMaxFonc, '1/((x-1)^2+10^(-8))', '0', '4', '0.001', 1],
    [CMaxFonc, 'x-5*(x>1)', '0', '2', '10^(-7)', 1],
    [CMaxFonc, 'x', '0', '10', '0', none],
    [CMaxFonc, 'x', '0', '10', '10^(-300)', none],
    [CMaxFonc, 'ln(x)', '-1', '1', '0.1', none],
    // Each sample has the whole budget of formulas
    [CMaxFonc, 'long(x)', '0', '1', '0.9', 1],
  ]
  for (const [type, text, a, b, precision, at] of extrema) {
    const { existe, valeur } = search(type, text, a, b, precision)
    const label = `${type.className} ${text} ${a} ${b} ${precision}`
    // The place has to be right to 1e-6 even where the precision asked for is much coarser, such
    // as 0.001 or 5.
    if (Number.isNaN(at)) expect(existe, label).toBe(false)
    else expect([existe, Math.abs(valeur - at) < 1e-6], label).toEqual([true, true])
  }

  // The fourth text is the number of steps. It is rounded first, so 200.4 passes as 200, while 201
  // is too many and 0.4 becomes 0. Swapped bounds change the sign, and equal bounds give 0 even at
  // a pole.
  const integrals: [string, string, string, string, number | null][] = [
    ['x^2', '0', '3', '1', 9],
    ['x^2', '3', '0', '1', -9],
    ['x^2', '0', '3', '200.4', 9],
    ['x^2', '0', '3', '201', null],
    ['x^2', '0', '3', '0.4', null],
    ['1/x', '0', '0', '10', 0],
    // A corner is no pole
    ['abs(x-1)', '0', '2', '2', 1],
    ['1/x', '0', '1', '10', null],
    ['1/x', '-1', '2', '100', null],
  ]
  for (const [text, a, b, n, result] of integrals) {
    const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul: text })
    const integral = add(CIntegrale, { fonctionAssociee, a: value(a), b: value(b), n: value(n) })
    const found = integral.existe ? Math.round(integral.valeur * 1e9) / 1e9 : null
    expect(found, `${text} ${a} ${b} ${n}`).toBe(result)
  }

  // A change of sign is not enough for a root: 2*x+x*(x>=3) leaps from 6 to 9 at 3 and never is 8,
  // and 1/(x-1)-x changes sign at its pole. In the last row there are two roots, 1 and 3, with the
  // same sign at both bounds, and none is given.
  const roots: [string, string, string, number][] = [
    ['x^2=2', '0', '2', Math.SQRT2],
    ['x^2=2', '2', '3', none],
    ['x^3=0', '0', '1', 0],
    // Rounding has just taken the root out of the interval
    ['0.1*x=0.3', '3', '5', 3],
    ['cos(x)=0', '0', 'pi/2', Math.PI / 2],
    ['x^2-0.3*x+0.02=0', '0.1', '0.2', 0.1],
    ['exp(-x)=0', '0', '40', none],
    ['2*x+x*(x>=3)=8', '3', '10', none],
    // Products of such values would vanish
    ['(x^2+1)/10^200=0', '0', '1', none],
    ['exp(2000*x)=2', '0', '1', Math.LN2 / 2000],
    // The sign changes at a pole
    ['1/(x-1)=x', '0', '1.5', none],
    ['tan(x)=x', '0.1', '3', none],
    // Where the bounds are almost roots themselves
    ['sin(x)=0', '10^(-12)', '2*pi-10^(-12)', Math.PI],
    // Bounds where a side has no value
    ['ln(x)=3-x', '0', '5', 2.207940032],
    ['1/(x*(x-0.7)*(2-x))=0', '0', '2', none],
    // Next to such a bound rounding makes 0 of 1-cos(x)
    ['(1-cos(x))/x^2=0.2', '0', '3', none],
    // A side begins or ends between the bounds
    ['sqrt(x-2)=x-2', '0', '4', 3],
    ['sqrt(1-x^2)=x', '4', '-3', Math.SQRT1_2],
    ['sqrt(x-2)/(x-3)=0', '0', '5', none],
    // The sides touch
    ['abs(x-2)=0', '0', '5', 2],
    ['x^2-0.2*x+0.01=0', '0', '1', 0.1],
    ['(sqrt(x)-1)^2=0', '0', '9', 1],
    ['x^2+10^(-6)=0', '-1', '1', none],
    ['x^2+1=0', '-10^9', '10^9', none],
    ['x^2-4*x+3=0', '0', '5', none],
  ]
  for (const [text, a, b, at] of roots) {
    const equation = formula(text, ['x'])
    const root = add(CSolutionEquation, { equation, a: value(a), b: value(b) })
    expect(root.existe, text).toBe(!Number.isNaN(at))
    if (root.existe) expect(root.valeur, text).toBeCloseTo(at, 8)
  }
})

// Each row has a formula and its pole. Those with si are 0 on one side, so the pole is there from
// the other side only.
test.each([
  ['1/x', '0'],
  ['1/x^2', '0'],
  ['1/(x-0.3)', '0.3'],
  ['1/(x^2-2*x+1)', '1'],
  ['si(x<0.3,0,1/(x-0.3))', '0.3'],
  ['si(x>0.3,0,1/(0.3-x))', '0.3'],
  ['si(x<1,0,1/(x^2-2*x+1))', '1'],
  ['si(x>1,0,1/(x^2-2*x+1))', '1'],
  ['tan(x)', 'pi/2'],
  ['tan(x)', '-pi/2'],
])('no integral of %s reaches or crosses the pole at %s, from whichever side', (f, pole) => {
  const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul: f })
  // Makes intervals that start at the pole, end at it, or contain it. The last kind reaches 0.7 to
  // the left and further to the right, so the pole is not in the middle, where the two sides of
  // 1/x would cancel.
  const bounds = ['0.9', 'pi/2'].flatMap(far => [
    [pole, `${pole}+${far}`],
    [`${pole}-${far}`, pole],
    [`${pole}-0.7`, `${pole}+${far}`],
  ])
  // Runs through the intervals in both directions, with the integral as an object and as a
  // function in a formula. Only intervals where either gives a value are collected, so the list
  // has to be empty and otherwise shows what was found.
  const found = [...bounds, ...bounds.map(([a, b]) => [b, a])].flatMap(([a, b]) => {
    const between = { fonctionAssociee, a: value(a), b: value(b), n: value('100') }
    const worth = [add(CIntegrale, between), calcul('c', `integrale(f(t),t,${a},${b})`)].map(shown)
    return worth.some(one => one !== null) ? [[a, b, ...worth]] : []
  })
  expect(found).toEqual([])
})

test('sums and products leave the figure as it was', () => {
  // Serves as the index of the sums below while the objects that follow also depend on it, so a
  // sum that failed to put back the 7 would be noticed in them.
  const k = variable('k', 7)
  const square = calcul('s', 'k^2')
  const random = calcul('r', 'k+rand(0)')
  const twice = calcul('t', '2*r')
  const inverse = calcul('i', '1/(k-3)')
  const over = (type: ClassOf<CSomme>, terme: CValDyn, first: string, last: string) =>
    add(type, { indice: k, terme, indiceMin: value(first), indiceMax: value(last) })
  // The bounds are rounded, halves upwards: 0.5 to 2.5 means 1+2+3, and -2.5 to 0 means -2-1+0. At
  // most 5000 terms are allowed, counted as terms and not by the size of the index. A single term
  // without a value, here at k = 3, leaves the sum without one.
  const cases: [ClassOf<CSomme>, CValDyn, string, string, number | null][] = [
    [CSomme, square, '1', '10', 385],
    [CProduit, k, '1', '5', 120],
    [CSomme, k, '0.5', '2.5', 6],
    [CSomme, k, '-2.5', '0', -3],
    [CSomme, k, '4', '3', null],
    [CSomme, k, '0', '4999', 12497500],
    [CSomme, k, '0', '5000', null],
    [CSomme, k, '4000', '4002', 12003],
    [CSomme, doc.listePr.col[0] as CValDyn, '1', '2', 2 * Math.PI],
    [CSomme, inverse, '1', '5', null],
  ]
  for (const [type, terme, first, last, result] of cases)
    expect(shown(over(type, terme, first, last)), `${type.className} ${first} ${last}`).toBe(result)
  // The term is random, so the sum also changes its drawn number while it runs. Afterwards r and
  // its double must still belong to the same draw.
  over(CSomme, random, '1', '3')
  compute(true)
  expect([k.valeur, square.valeur, inverse.valeur, twice.valeur]).toEqual([
    7,
    49,
    0.25,
    2 * random.valeur,
  ])
})

test('what older versions of the program stored means the same', () => {
  const { listePr: list } = doc
  const read = <T extends COb>(
    type: ClassOf<T>,
    nVersion: number,
    write: (file: BinaryOutputStream) => void,
  ) => {
    const file = new BinaryOutputStream()
    write(file)
    // The version has to be set before reading, since it decides which layout read expects.
    const object = Object.assign(new type(list), { nVersion })
    object.read(new BinaryInputStream(file.ba), list)
    return object
  }
  const f = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x^2-2' })
  const stored = <T extends CElementBase>(
    type: ClassOf<T>,
    nVersion: number,
    numbers: readonly number[],
    ...parts: readonly (string | number)[]
  ): T => {
    // Writes the fields in the order in which the old layout has them: a common beginning with the
    // name, then whole numbers, then formulas or further whole numbers. The order of the arguments
    // is therefore the order in the file.
    const object = read(type, nVersion, file => {
      file.writeBoolean(false)
      file.writeInt(-1)
      file.writeUTF('old')
      for (const number of numbers) file.writeInt(number)
      for (const part of parts)
        if (typeof part === 'number') file.writeInt(part)
        else file.writeObject(formula(part, ['i', 'j']))
    })
    list.add(object)
    object.positionne(false, doc.dimf)
    return object
  }
  // Here the terms already drawn follow the bounds 1 and 9, and must be kept as they are. The next
  // one has none stored, so it draws 4 and 5 itself, in an order that is not known; its terms are
  // sorted before they are compared.
  const drawn = stored(CMatriceAleat, 2, [1, 3], '1', '9', 7, 2, 5)
  const notYet = stored(CMatriceAleat, 1, [1, 2], '4', '5')
  const byFormula = stored(CMatriceParForm, 1, [1, 2], '10*i+j')
  const terms = [drawn, notYet, byFormula].map(({ mat }) => mat.to1DArray())
  expect([terms[0], terms[1].sort(), terms[2]]).toEqual([
    [7, 2, 5],
    [4, 5],
    [11, 12],
  ])
  // This layout refers to a function by its index instead of holding an equation; the root of
  // x^2-2 between 0 and 2 must be found all the same.
  const root = stored(CSolutionEquation, 1, [f.index], '0', '2', '10^(-9)')
  expect(root.valeur).toBeCloseTo(Math.SQRT2)
  const conjugate = read(CFonction, 1, file => {
    file.writeByte(29)
    file.writeObject(ComplexCalcParser.parse('2+i', list))
  })
  expect(conjugate.chaineCalcul()).toBe('conj(2+i)')
})

test('a variable steps up to its bounds', () => {
  // The last two numbers are the values after one step up and one step down; null means that the
  // step is not possible. From 0.9 a step of 0.3 would pass the bound 1, so there is none.
  const cases: [number, number, number, number, number | null, number | null][] = [
    [0, 1, 0.3, 0.9, null, 0.6],
    [0, 10, 1, 10, null, 9],
    // 0.2 + 0.1 is more than 0.3 by rounding alone
    [0, 0.3, 0.1, 0.2, 0.3, 0.1],
  ]
  for (const [valeurMini, valeurMaxi, valeurPas, valeur, up, down] of cases) {
    const v = add(CVariableBornee, { valeurMini, valeurMaxi, valeurPas, valeur })
    expect([v.peutAvancer(1), v.peutAvancer(-1)]).toEqual([up !== null, down !== null])
    // Where no step is possible the call must leave the value alone. The comparison is exact, so
    // the step from 0.2 has to end on the bound 0.3 itself and not on 0.30000000000000004.
    v.incremente()
    expect(v.valeur).toBe(up ?? valeur)
    // Goes back to the start, so that the step down is not taken from the value after the step up.
    v.donneValeur(valeur)
    v.decremente()
    expect(v.valeur).toBe(down ?? valeur)
  }
})
