/*
 * Checks formula trees from text to result: values, failures, LaTeX, the replacement of names by
 * present values, and values given by formulas. A new list of named objects is built before each
 * test, and the parsers look names up in it. For the tables of values, outcome takes a text
 * through the syntax check, the parser and the evaluation, and returns something that can be
 * compared with toBe, an error message included. The text of a formula often doubles as the
 * message of its assertion, to show which case failed.
 */
import { Matrix } from 'ml-matrix'
import { beforeEach, expect, test } from 'vitest'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
} from '../language/CalcParser'
import { ajouteConstantePi, CCalcul, CFonc } from '../objects/CCalcul'
import { CValeur, CValeurAngle, CValeurComp } from '../objects/CValeur'
import { CMatrice } from '../objects/matrices'
import type { CCb } from './CCb'
import { ComplexNumber } from './ComplexNumber'
import { Operators } from './codes'
import { functionTables } from './functionTable'
import { CConstante } from './leaves'
import { COperation } from './operators'
import { CMoinsUnaire, CPuissance } from './power'

/**
 * Replaced before each test, so objects or angle units set by one do not reach the next.
 */
let list: CListeObjets

/** a = b = -0.75, F(x) = ∫ tx dt, G(x) = A(x,1), and matrices: A of 2 × 3, B and Q of 2 × 2, S and W. */
beforeEach(() => {
  // The formulas and the expected error message below are in French.
  setBaseTexts(fr)
  list = new CListeObjets('radian')
  const matrix = (nomCalcul: string, rows: number[][]) =>
    create(CMatrice, list, {
      nomCalcul,
      tabVal: rows.map(row => row.map(x => new CValeur(list, x))),
    })
  // S and W have a 0 in their first place, so elimination must exchange rows. In S, the products
  // 267914296 × 102334155 and 165580141² differ by 1 while both are near 2.7e16, more than a
  // double holds to the last digit.
  const objects = () => [
    create(CCalcul, list, { nomCalcul: 'a', chaineCalcul: '-0.75' }),
    create(CCalcul, list, { nomCalcul: 'b', chaineCalcul: '-0.75' }),
    matrix('A', [
      [1, 2, 3],
      [4, 5, 6],
    ]),
    matrix('B', [
      [2, 1],
      [1, 3],
    ]),
    matrix('Q', [
      [1, 1],
      [1, 0],
    ]),
    matrix('S', [
      [0, 1, 0],
      [267914296, 0, 165580141],
      [165580141, 0, 102334155],
    ]),
    matrix('W', [
      [0, 0, 2, 1],
      [2, 2, 2, 3],
      [3, 1, 0, 0],
      [0, 1, 0, 0],
    ]),
  ]
  const add = (object: CCalcul | CMatrice) => {
    list.add(object)
    object.positionne(false)
  }
  objects().forEach(add)
  // F(x) comes to x/2, hence the 1 expected for F(2).
  add(create(CFonc, list, { nomCalcul: 'F', chaineCalcul: 'integrale(x*t,t,0,1)' }))
  // Added once A is in the list, since the formula names it. G(2) is the term A(2,1), which is 4.
  add(create(CFonc, list, { nomCalcul: 'G', chaineCalcul: 'A(x,1)' }))
})

const fails = 'Erreur de calcul'

/** The value of a formula, rounded, or the message of its failure. */
function outcome(language: FormulaLanguage, text: string, evaluate: (tree: CCb) => unknown) {
  // A formula has to pass the syntax check even where a failure is expected: what is tested then
  // is the calculation.
  expect(language.verifieSyntaxe(list, text), text).toBe(true)
  // Starts the count of iterations afresh, so that the long sums of one case are not charged to
  // the next.
  list.initialiseNombreIterations()
  // Keeps nine decimals. Adding 0 turns -0 into 0, which toBe would tell apart.
  const rounded = (x: number) => Math.round(x * 1e9) / 1e9 + 0
  try {
    const value = evaluate(language.parse(text, list))
    // Matrices are compared as text, since toBe on two separate objects would fail.
    if (value instanceof Matrix)
      return JSON.stringify(value.to2DArray().map(row => row.map(rounded)))
    return typeof value === 'number' ? rounded(value) : value
  } catch (error) {
    // The message is returned as an outcome, so that a table can list failures beside values.
    return (error as Error).message
  }
}

// The sum from 1 to 10 by steps of 2 adds 1, 3, 5, 7 and 9, hence 25. An end one step before the
// start gives an empty sum or product, 0 or 1; an end further back fails. An integral between
// equal bounds is 0 even where its integrand has no value. For the number of terms, 200001 is the
// last that passes.
test('real formulas', () => {
  const cases: [string, number | string][] = [
    ['0^0', 1],
    ['0^(-1)', fails],
    ['(-2)^(-1)', -0.5],
    ['(-8)^(1/3)', fails],
    ['(-2)^257+2^257', 0],
    ['(2&1)+(1|0.5)', 1],
    ['integrale(1/0,x,2,2)', 0],
    ['integrale(x,x,1,0)', -0.5],
    ['integrale(integrale(x*y,x,0,1),y,0,1)', 0.25],
    ['integrale(integrale(integrale(1,x,0,1),y,0,1),z,0,1)', fails],
    ['somme(k,k,1,10,2)', 25],
    ['somme(k,k,4,3,1)', 0],
    ['produit(somme(j,j,k,0,2),k,4,2,2)', 1],
    ['somme(k,k,4,2,1)', fails],
    ['somme(k,k,1.5,3,1)', fails],
    ['somme(k,k,1,3,0)', fails],
    ['somme(1,k,1,200001,1)', 200001],
    ['somme(1,k,1,200002,1)', fails],
    ['A(2,3)', 6],
    ['A(3,1)', fails],
    ['A(0,1)', fails],
    ['A(1.5,1)', fails],
    ['deter(B)', 5],
    ['deter(A)', fails],
    ['nbrow(A)', 2],
    ['nbcol(A)', 3],
  ]
  for (const [text, value] of cases)
    expect(
      outcome(CalcParser, text, tree => tree.resultat(false)),
      text,
    ).toBe(value)
})

// Here 0^0 fails, while real formulas give 1. As 2026 leaves 2 when divided by 4, i^2026 equals
// i^2. A bound may be written with i if its value is real: i*i is -1, and 2*x integrated from 0 to
// -1 gives 1.
test('complex formulas', () => {
  const cases: [string, string][] = [
    ['i^2', '- 1'],
    ['i^2026', '- 1'],
    ['(1+i)^(-2)', '- 0.5 i'],
    ['0^0', fails],
    ['0^i', fails],
    ['1/ln(0)', fails],
    ['(1+i)<2', fails],
    ['2<(1+i)', fails],
    ['somme(k,k,1+i,3,1)', fails],
    ['produit(i,k,4,3,1)', '1'],
    ['integrale(2*x,x,0,i*i)', '1'],
    ['integrale(x,x,0,i)', fails],
    ['G(2)*i', '4 i'],
    // Real functions take real numbers where their formulas need them
    ['F(i)', fails],
    ['F(2)', '1'],
  ]
  // One number serves all the cases, as its text is taken right after each evaluation.
  const z = new ComplexNumber()
  const value = (tree: CCb) => {
    tree.resultatComplexe(false, z)
    return z.chaineValeurComplexe(6)
  }
  for (const [text, result] of cases)
    expect(outcome(ComplexCalcParser, text, value), text).toBe(result)
})

// A number and a matrix are subtracted term by term, so 2-B starts with 2-2 and 2-1. The powers of
// Q hold Fibonacci numbers, and the determinant of Q^41 is (-1)^41. The nested sum is 3 times the
// identity plus 2*B plus B^2, whose first term is 3+4+5 = 12. An empty sum of matrices fails,
// while one of numbers is 0.
test('matrix formulas', () => {
  const cases: [string, number | string][] = [
    ['-B*2', '[[-4,-2],[-2,-6]]'],
    ['2-B', '[[0,1],[1,-1]]'],
    ['B*B^(-1)', '[[1,0],[0,1]]'],
    ['B/B=B^0', 0],
    ['A+B', fails],
    ['B+transp(A)', fails],
    ['A*A', fails],
    ['(B<>Q)-(B<>B)', 1],
    ['A^2', fails],
    ['B^(-2)', fails],
    // Singular but for the rounding of its terms
    ['(transp(A)*A*0.3)^(-1)', fails],
    ['deter(transp(A)*A*0.3)=0', 1],
    // Delicate, but of whole numbers
    ['deter(Q^41)', -1],
    ['deter(S)', 1],
    ['(Q^41)^(-1)', '[[-102334155,165580141],[165580141,-267914296]]'],
    ['deter(transp(A)*A)', 0],
    ['deter(W)=12', 1],
    ['(B/10^200)^(-1)/10^200*B', '[[1,0],[0,1]]'],
    ['B<B', fails],
    ['A(B,1)', fails],
    ['produit(B,k,1,3,1)-B^3', '[[0,0],[0,0]]'],
    ['somme(somme(B^j,j,0,k,1),k,0,2,1)', '[[12,7],[7,19]]'],
    ['somme(si(k=1,A,B),k,1,2,1)', fails],
    ['produit(A,k,1,1,1)', fails],
    ['somme(B,k,1,0,1)', fails],
  ]
  for (const [text, value] of cases)
    expect(
      outcome(MatrixCalcParser, text, tree => tree.resultatMat(false)),
      text,
    ).toBe(value)
})

test('LaTeX keeps the parentheses and the signs that a formula needs', () => {
  // Makes pi known as a name before the first case uses it.
  ajouteConstantePi(list)
  // The parser and the printer get the same list, as a variable node holds only its place in it.
  const names = ['x', 'y', 'z', 'theta']
  const cases: [string, string][] = [
    ['pi*theta', '\\pi  \\theta '],
    ['x*2', 'x\\times 2'],
    ['x*x', 'x\\times x'],
    ['2*(-x)', '2\\times \\left(-x\\right)'],
    ['x*(y/z)', 'x\\times \\dfrac{y}{z}'],
    ['x*(y+z)', 'x\\left(y+z\\right)'],
    ['x/y*z/2', '\\dfrac{x}{y}\\times\\dfrac{z} {2}'],
    ['x+(-y)', 'x-y'],
    ['-x-y', '-x-y'],
    ['x*y*z/2', '\\dfrac{xyz}{2}'],
    ['x-(y-z)', 'x-\\left(y-z\\right)'],
    ['(x|y)&z', '\\left(x\\,|y\\right)\\,\\&z'],
    ['-(x<y)', '-\\left(x< y\\right)'],
    ['sin(x)^(1/2)', '\\left(\\sin\\left(x\\right)\\right)^{\\frac{1}{2}}'],
    ['somme(k+x,k,0,3,2)', '\\sum\\limits_{k=0}^{3\\text{ pas }2}{\\left(k+x\\right)}'],
    ['integrale(t+x,t,0,1/2)', '\\int_{0}^{\\frac{1}{2}}\\left(t+x\\right)dt'],
    ['primitive(t^2,t,1,2)', '\\left[t^{2}\\right]_{1}^{2}'],
    // What follows would be read as part of the last term
    ['somme(k,k,1,3,1)^2', '\\left(\\sum\\limits_{k=1}^{3}{k}\\right)^{2}'],
    ['2*produit(k,k,1,3,1)*x', '\\left(2\\prod\\limits_{k=1}^{3}{k}\\right)x'],
    ['si(1,somme(k,k,1,3,1),0)*x', '\\left(\\sum\\limits_{k=1}^{3}{k}\\right)x'],
    ['integrale(t,t,0,1)*x', '\\left(\\int_{0}^{1}tdt\\right)x'],
    ['primitive(t,t,1,2)^2*x', '\\left(\\left[t\\right]_{1}^{2}\\right)^{2}x'],
    ['fact(2^x)+fact(fact(x))', '\\left(2^{x}\\right)!+\\left(x!\\right)!'],
    // Not two and three quarters
    ['2*(3/4*x)', '2\\times \\dfrac{3}{4}x'],
  ]
  for (const [text, latex] of cases)
    expect(CalcParser.parse(text, list, names).chaineLatexSansPar(names), text).toBe(latex)
})

// Each tree is built by hand and checked twice: its plain text must parse to the same value, and
// its LaTeX must match the one given.
test('negative constants, which derivatives hold, are printed as operands that read back', () => {
  const x = CalcParser.parse('x', list, ['x'])
  const minus2 = new CConstante(list, -2)
  const { Plus, Moin, Mult, Divi } = Operators
  const operation = (ope: number, a: CCb, b: CCb) => new COperation(list, ope, a, b)
  const trees: [CCb, string][] = [
    [operation(Plus, x, minus2), 'x- 2'],
    [operation(Moin, x, minus2), 'x-\\left(- 2\\right)'],
    [operation(Mult, x, minus2), 'x\\times \\left(- 2\\right)'],
    [operation(Divi, x, minus2), '\\dfrac{x}{- 2}'],
    [operation(Moin, x, operation(Mult, minus2, x)), 'x-\\left(- 2x\\right)'],
    [new CPuissance(list, minus2, x), '\\left(- 2\\right)^{x}'],
    [new CPuissance(list, x, minus2), 'x^{- 2}'],
    [new CMoinsUnaire(list, minus2), '-\\left(- 2\\right)'],
  ]
  for (const [tree, latex] of trees) {
    const text = tree.chaineCalculSansPar(['x'])
    expect(CalcParser.verifieSyntaxe(list, text, undefined, undefined, ['x']), text).toBe(true)
    const again = CalcParser.parse(text, list, ['x'])
    // Compared at x = 4, where a lost sign shows: x-(-2) is 6, but x-2 would be 2.
    expect(again.resultatFonction(false, 4), text).toBe(tree.resultatFonction(false, 4))
    expect(tree.chaineLatexSansPar(['x'])).toBe(latex)
  }
})

test('present values take the place of names, but not of matrices', () => {
  const shown = (text: string, fractions: boolean) =>
    MatrixCalcParser.parse(text, list).calculAvecValeursRemplacees(fractions).chaineCalculSansPar()
  // The number a is replaced, as a decimal or as the fraction -3/4, while the matrix keeps its
  // name.
  expect([shown('a*A', false), shown('a*A', true)]).toEqual(['(-0.75)*A', '(-3/4)*A'])
  // Of a choice only what holds
  expect(shown('2+si(a<0,b,1)', false)).toBe('2+(-0.75)')
})

test('all else of a formula stays where present values take the place of names', () => {
  const two = create(CCalcul, list, { nomCalcul: 'two', chaineCalcul: '2' })
  list.add(two)
  two.positionne(false)
  // The entry at index i holds i + 1 arguments, in step with the tables of functions.
  const operands = ['two', 'two,t', 'two<3,two,t', 'two*t,t,two,3', 'two*t,t,two,3,1']
  const names = ['t']
  // Gathers the differences instead of stopping at the first, so that one failing run names each
  // function concerned.
  const lost = functionTables.flatMap(({ real, complex }, i) =>
    [real, complex].flatMap((functions, isComplex) =>
      functions.flatMap(name => {
        // The second parameter is an index: 0 for the real functions, 1 for the complex ones.
        const language = isComplex ? ComplexCalcParser : CalcParser
        const text = `t+${fr[name]}(${operands[i]})`
        const written = (tree: CCb) => tree.chaineLatexSansPar(names)
        const shown = written(language.parse(text, list, names).calculAvecValeursRemplacees(false))
        // The same text with 2 written in place of the name tells what the replacement should look
        // like.
        const expected = written(language.parse(text.replaceAll('two', '2'), list, names))
        // An empty array vanishes in flatMap, so only the differences are left.
        return shown === expected ? [] : `${text}: ${shown}, not ${expected}`
      }),
    ),
  )
  expect(lost).toEqual([])
})

test('values given by formulas', () => {
  const value = (text: string) => new CValeur(list, CalcParser.parse(text, list))
  const state = (v: CValeur) => {
    // The value and its existence are read only after positioning, which works them out.
    v.positionne(false)
    return [v.existe, v.valeur]
  }
  // Both a division by zero and an overflow, as exp(1000) exceeds the largest double, leave a
  // value that does not exist and reads 0.
  expect(['1/0', 'exp(1000)', '2*a'].map(text => state(value(text)))).toEqual([
    [false, 0],
    [false, 0],
    [true, -1.5],
  ])

  // A constant is evaluated again only when the unit of its angles changes
  const sine = value('sin(90)')
  // A first evaluation in radians, so that the 1 expected further down can only come from a second
  // one in the new unit.
  state(sine)
  list.uniteAngle = 1
  expect(state(sine)).toEqual([true, 1])
  // The list counts in degrees by now. 270 comes back as -90 degrees and -180 as 180, so the half
  // turn is given as π and not as -π.
  const radians = [270, -180].map(degrees => {
    const angle = new CValeurAngle(list, degrees)
    angle.positionne(false)
    return angle.rendValeurRadian()
  })
  expect(radians).toEqual([-Math.PI / 2, Math.PI])

  // Being the same takes more than equal values: a and b are both -0.75 and still differ, as do a
  // and the number -0.75. Even 2*a compared with 2*a is answered with false.
  const same: [string, string, boolean][] = [
    ['2', '2.0', true],
    ['a', 'a', true],
    ['a', 'b', false],
    ['a', '-0.75', false],
    ['-0.75', 'a', false],
    ['2*a', '2*a', false],
  ]
  for (const [a, b, answer] of same) expect(value(a).confonduAvec(value(b)), a).toBe(answer)

  // The copy is not positioned here, so its value must come from the original.
  const copy = sine.getClone(list, list)
  expect([copy.existe, copy.valeur]).toEqual([true, 1])
  const affixes = ['(1+i)^2', '2*i', 'i', '1+2*i'].map(
    text => new CValeurComp(list, ComplexCalcParser.parse(text, list)),
  )
  // The square of 1+i is 2i, so the first affix matches the second, though their formulas differ,
  // and neither of the other two.
  const [affix, ...others] = affixes
  expect(others.map(other => affix.confonduAvec(other))).toEqual([true, false, false])
  expect(affix.getClone(list, list).valeurComplexe.toString()).toBe('0+2i')
})
