/*
 * Evaluates formulas written as text and compares their values, their existence or their LaTeX
 * with expected results, in the real, complex and matrix languages. Before each test a fresh list
 * of named objects is built, and the formulas refer to those objects by name. Most rows go through
 * `outcome`, which checks the syntax, parses, evaluates and turns a failure into null, so that one
 * table can hold both values and failures. The real and complex tables stand outside their tests
 * because another test searches their text for the name of each built-in function.
 */
import { readFileSync } from 'node:fs'
import { Matrix } from 'ml-matrix'
import { beforeEach, expect, test } from 'vitest'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
} from '../language/CalcParser'
import { CCalcul, CCalculComplexe, CFonc, CFoncNVar } from '../objects/CCalcul'
import { CValeur } from '../objects/CValeur'
import { CMatrice } from '../objects/matrices'
import type { CCb } from './CCb'
import { ComplexNumber } from './ComplexNumber'
import { functionTables } from './functionTable'

/**
 * Replaced before each test, so an angle unit or a decimal sign set on it by one test does not
 * reach the next.
 */
let list: CListeObjets

beforeEach(() => {
  setBaseTexts(fr)
  list = new CListeObjets('functions')
  // Each object is positioned as soon as it is in the list, so the formulas below name only
  // objects added before them: `eq` needs `a`, and `h` needs `none`.
  const add = (object: CCalcul | CMatrice) => {
    list.add(object)
    object.positionne(false)
  }
  const named = (type: ClassOf<CCalcul>, nomCalcul: string, chaineCalcul: string) =>
    add(create(type, list, { nomCalcul, chaineCalcul }))
  const matrix = (nomCalcul: string, rows: number[][]) =>
    add(
      create(CMatrice, list, {
        nomCalcul,
        tabVal: rows.map(row => row.map(x => new CValeur(list, x))),
      }),
    )
  named(CCalcul, 'a', '3')
  named(CCalcul, 'eq', 'a+1=7')
  // Division by zero leaves this one without a value. A formula that names it shows whether a
  // branch that was not chosen is still needed.
  named(CCalcul, 'none', '1/0')
  named(CCalculComplexe, 'z', '3+4*i')
  named(CFonc, 'f', 'x^2+1')
  named(CFonc, 'h', 'x+none')
  named(CFoncNVar, 'g', 'x-2*y')
  // 7^20 is 79792266297612001, beyond 2^53, so an ordinary number cannot hold its last digits.
  // Remainders of it come out right only if they are worked out from the formula.
  named(CCalcul, 'b', '7^20')
  named(CFonc, 'u', 'mod(7^x,10)')
  named(CFonc, 'v', '3^(2*x+1)+2^(x+2)')
  named(CFonc, 'w', 'mod(x,10)')
  matrix('R', [[0.75, 0.2]])
  matrix('M', [
    [3, 1, 2],
    [30, 10, 20],
  ])
  matrix('B', [
    [1, 2],
    [0, 4],
  ])
  matrix('C', [
    [2, 5],
    [1, 7],
  ])
})

/** The value of a formula, or null where it has none. */
function outcome(language: FormulaLanguage, text: string, evaluate: (tree: CCb) => unknown) {
  // This stands outside the `try`: a text that the syntax check refuses fails the test, and does
  // not pass for a formula without a value.
  expect(language.verifieSyntaxe(list, text), text).toBe(true)
  try {
    const value = evaluate(language.parse(text, list))
    if (value instanceof Matrix) return value.to2DArray()
    // Twelve significant digits hide the rounding of the last places, and -0 becomes 0, which
    // `toBe` would tell apart. Complex results arrive as strings and pass unchanged.
    return typeof value === 'number' ? Number(value.toPrecision(12)) : value
  } catch {
    return null
  }
}

/**
 * A number counts as a matrix of one row and one column, so the row with `transp` gives 2+3+1+1 =
 * 7. Null stands for a formula that must fail.
 */
const realCases: [string, number | null][] = [
  ['3*.5', 1.5],
  ['sin(90)', 1],
  ['arctan(1)', 45],
  ['int(-2.5)', -3],
  ['th(1000)', 1],
  ['fact(32)/fact(31)', 32],
  ['fact(33)/fact(32)', 33],
  ['1/fact(171)', 0],
  ['fact(35)=10333147966386144929666651337523200000000', 1],
  ...['fact(-1)', 'fact(2.5)', 'sqrt(-1)', 'ln(0)', 'argch(0.5)', 'argth(1)', 'inv(0)'].map(
    (text): [string, null] => [text, null],
  ),
  ['transp(2)+deter(3)+nbcol(9)+nbrow(9)', 7],
  ['frac(0.5)', null],
  ['dotmult(2,3)', null],
  ['pgcd(0,5)', 5],
  ['pgcd(0,0)', null],
  ['pgcd(-4,6)', null],
  ['ppcm(4,6)+ppcm(0,7)', 12],
  ['nCr(5,3)+nPr(5,2)', 30],
  ['nCr(2,3)', null],
  // Counted at once, not factor by factor
  ['1/nCr(10^15,10^14)+1/nPr(10^15,10^15)', 0],
  ['mod(-7,3)+mod(-6,3)+mod(7.5,2)', 3.5],
  ['mod(7,2.5)', null],
  ['divmaxp(72,2)', 6],
  ['divmaxp(-81,3)', 3],
  ['divmaxp(0,2)', null],
  ['divmaxp(8,256)', null],
  ['divmaxp(-2000000,2)', null],
  ['si(2,1/0,5)', 5],
]

test('real functions fail outside their domains', () => {
  // With this unit angles are in degrees: sin(90) is 1 and arctan(1) is 45.
  list.uniteAngle = 1
  for (const [text, value] of realCases)
    expect(
      outcome(CalcParser, text, tree => tree.resultat(false)),
      text,
    ).toBe(value)
})

test('rounding alone takes nothing from whole numbers, and nothing out of a domain', () => {
  // The rows come in two kinds, errors that must be forgiven and real differences that must stay.
  // (2.55-2)*60 falls just short of 33 and still gives 33, while 2.9999999999 misses 3 by 1e-10,
  // more than the 6e-11 allowed, and gives 2.
  const cases: [string, number | null][] = [
    ['int((2.55-2)*60)', 33],
    ['int(4.35*100)', 435],
    ['int(86400000.35*100)', 8640000035],
    ['int(ln(1000)/ln(10))', 3],
    ['int(9261^(1/3))', 21],
    ['int(-2.1/0.7)', -3],
    ['int(2.9999999999)', 2],
    ['int(9007199254740994)-9007199254740992', 2],
    ['int(8999999999999999/10)-899999999999990', 9],
    ['sqrt(1.4^2-4*0.49)+(90.6^2-4*2052.09)^0.5', 0],
    ['sqrt(-10^(-13))', null],
    ['(-10^(-13))^0.5', null],
    ['arccos(3/(sqrt(3)*sqrt(3)))', 0],
    ['arcsin(-3/(sqrt(3)*sqrt(3)))', -90],
    ['argch(0.1*3/0.3-2^(-52)-2^(-53))', 0],
    ['sin(-10^(-12))/sin(10^(-12))', -1],
  ]
  list.uniteAngle = 1
  for (const [text, value] of cases)
    expect(
      outcome(CalcParser, text, tree => tree.resultat(false)),
      text,
    ).toBe(value)
})

test('an angle has whole degrees, minutes and seconds', () => {
  const int = CalcParser.parse('int(x)', list, ['x'])
  // The range is 180 degrees in seconds. As 67 has no common factor with 3600, the steps reach
  // every pair of minutes and seconds.
  for (let seconds = 0; seconds < 648_000; seconds += 67) {
    let left = seconds / 3600
    const parts = ['°', "'", '"'].map(sign => {
      const whole = int.resultatFonction(false, left)
      // Where `int` has rounded up, what is left is slightly below 0, and the next `int` must
      // still give 0 rather than -1.
      left = (left - whole) * 60
      return whole + sign
    })
    const [degrees, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60]
    expect(parts.join('')).toBe(`${degrees}°${minutes}'${seconds % 60}"`)
  }
})

/**
 * In the row with `f` and `g`, f(3+4i) is -6+24i and g(3+4i,i) is 3+2i, which add up to -3+26i.
 */
const complexCases: [string, string | null][] = [
  ['abs(z)+conj(z)', '8-4i'],
  ['re(z)+im(z)*i', '3+4i'],
  ['sqrt(4)', '2'],
  ['sqrt(-4)', null],
  ['fact(i)', null],
  ['arg(0)', null],
  ['max(2,3)', '3'],
  ['max(1+i,2)', null],
  ['f(z)+g(z,i)', '-3+26i'],
  ['si(z,1,2)', null],
  // Nothing imaginary comes of real numbers
  ['si(sin(1)^2<1,ch(0),0)+max(tan(1)/exp(th(sh(cos(1)))),0)*0', '1'],
  ['si((-3)^301<0,9^0.5,0)', '3'],
]

test('complex functions, some for real arguments alone', () => {
  const z = new ComplexNumber()
  const value = (tree: CCb) => {
    tree.resultatComplexe(false, z)
    // The text is taken at once because the next evaluation overwrites the same `z`.
    return `${z}`
  }
  for (const [text, result] of complexCases)
    expect(outcome(ComplexCalcParser, text, value), text).toBe(result)
})

test('of every function there is a value that was worked out without it', () => {
  const stored = readFileSync(`${import.meta.dirname}/../../objects/storedFigure.txt`, 'utf8')
  const told = [stored, ...realCases, ...complexCases].join('\n')
  const names = functionTables.flatMap(({ real, complex }) => [...real, ...complex])
  // The word boundary keeps `arccos(` from counting as a use of `cos(`.
  const unknown = names.filter(name => !new RegExp(`\\b${fr[name]}\\(`).test(told))
  expect(unknown, 'these need a row in realCases or complexCases').toEqual([])
})

test('remainders and divisors go by all digits of long numbers', () => {
  // Factors of 10 and 100 keep several results apart in one number. In the second row 3*b+1 ends
  // in 4, 7^2023 ends in 3, and v(50)+2 leaves 2 on division by 7: 4+30+200 = 234.
  const cases: [string, number | null][] = [
    ['mod(7^20,10)+10*mod(-7^20,10)', 91],
    ['mod(3*b+1,10)+10*u(2023)+100*mod(v(50)+2,7)', 234],
    ['mod(2790^2753,3233)', 65],
    ['mod(fact(22)+1,23)+mod(nCr(60,25),100)', 92],
    ['mod(produit(k,k,1,22,1),23)+100*mod(nPr(25,20),29)', 2322],
    ['mod(abs(-7^20),10)+10*mod(2^(-3)*2^60,10)', 21],
    ['mod((1-3^41)/(1-3),100)+mod(somme(3^k,k,0,40,1),100)', 2],
    ['somme(mod(int(2^100/10^k),10),k,0,30,1)', 115],
    ['pgcd(3^40,9)+pgcd(12,b-1)', 21],
    ['ppcm(2^40,6^20)/2^40', 3 ** 20],
    ['mod(100000000000000000000,7)+mod(2^60,8)+mod(7.5,10^20)', 9.5],
    // Digits that nothing tells
    ['mod(300020055000001578410254,97)', null],
    ['mod(10^17*sqrt(2),7)', null],
    ['w(7^20)', null],
    ['mod(7^(10^9),10)', null],
  ]
  for (const [text, value] of cases)
    for (const language of [CalcParser, MatrixCalcParser])
      expect(
        outcome(language, text, tree => tree.resultatMat(false)),
        text,
      ).toBe(value)
})

test('functions of matrices, and of their elements', () => {
  // `inv` works element by element, so inv(B) fails on the 0 in `B` although its determinant is 4.
  // `frac` puts numerators and denominators below each other for a row and side by side for a
  // column, and refuses `B`, which is neither.
  const cases: [string, string][] = [
    ['frac(0.75)', '[[3,4]]'],
    ['frac(R)', '[[3,1],[4,5]]'],
    ['frac(transp(R))', '[[3,4],[1,5]]'],
    ['frac(B)', 'null'],
    ['inv(R*10/3)', '[[0.4,1.5]]'],
    ['inv(B)', 'null'],
    ['R*B', '[[0.75,2.3]]'],
    ['B*transp(R)', '[[1.15],[0.8]]'],
    ['f(B)', '[[2,5],[1,17]]'],
    ['dotmult(B,C)', '[[2,10],[0,28]]'],
    ['dotmult(B,M)', 'null'],
    ['sortbyrow(M,1)', '[[1,2,3],[10,20,30]]'],
    ['sortbycol(C,1)', '[[1,7],[2,5]]'],
    ['sortbyrow(M,3)', 'null'],
    ['max(B,1)', 'null'],
    ['(rand(0)<1)*B', '[[1,2],[0,4]]'],
    ['core(B)', 'null'],
    ['nbrow(M)+10*nbcol(M)', '32'],
    // Functions of several variables take numbers, also those worked out from matrices
    ['g(deter(B+C),1)', '24'],
    ['g(B,1)', 'null'],
    ['si(1,R,inv(B))', '[[0.75,0.2]]'],
  ]
  for (const [text, value] of cases) {
    const result = outcome(MatrixCalcParser, text, tree => tree.resultatMat(false))
    // As JSON text, matrices, numbers and null can all be compared in the same way.
    expect(JSON.stringify(result), text).toBe(value)
  }
})

test('members and cores of formulas', () => {
  // The members of `eq` are a+1 = 4 and 7, hence 4+70 = 74. The left member of -(a*5) keeps the
  // sign and gives -3.
  const cases: [string, number | null][] = [
    ['gauche(eq)+10*droit(eq)', 74],
    ['gauche(gauche(eq))', 3],
    ['droit(gauche(eq))', 1],
    ['gauche(-(a*5))', -3],
    ['droit(si(a>2,a=5,a=6))', 5],
    ['gauche(M(1,1))', 3],
    ['core(max(f(3),1))', 10],
    ['core(f(3))', null],
    ['core(M(f(0),1))', 3],
  ]
  for (const [text, value] of cases)
    expect(
      outcome(CalcParser, text, tree => tree.resultat(false)),
      text,
    ).toBe(value)

  const names = ['t']
  const choice = CalcParser.parse('droit(si(t>0,t=2*t,t=5))', list, names)
  // One tree serves both values, so the member must be looked up at each evaluation: t=1 chooses
  // t=2*t and gives 2, t=-1 chooses t=5 and gives 5.
  expect([1, -1].map(t => choice.resultatFonction(false, t))).toEqual([2, 5])
  expect(choice.chaineLatexSansPar(names)).toBe('si\\left(t> 0,2t,5\\right)')
})

test('a condition decides what a formula needs and shows', () => {
  // Each row expects whether the formula exists, then its LaTeX. With a = 3 a fixed condition
  // leaves only the chosen branch, but one on the loop variable `k` keeps both, and `none` is
  // needed at some step. A condition without a value, such as ln(-a), also leaves the whole
  // formula on show.
  const cases: [FormulaLanguage, string, boolean, string][] = [
    [CalcParser, 'si(a>2,a,none)', true, 'a'],
    [CalcParser, 'si(a<2,a,none)', false, 'none'],
    [
      CalcParser,
      'somme(si(k>1,none,a),k,1,3,1)',
      false,
      '\\sum\\limits_{k=1}^{3}{si\\left(k> 1,none,a\\right)}',
    ],
    [
      CalcParser,
      'somme(si(k>1,a,none),k,1,3,1)',
      false,
      '\\sum\\limits_{k=1}^{3}{si\\left(k> 1,a,none\\right)}',
    ],
    [CalcParser, 'h(si(a>2,1,0))', false, 'h\\left(1\\right)'],
    [CalcParser, 'si(ln(-a),a,2)', true, 'si\\left(\\ln\\left(-a\\right),a,2\\right)'],
    [ComplexCalcParser, 'si(abs(z)>4,z,none)', true, 'z'],
    [ComplexCalcParser, 'si(z=0,none,2)', true, '2'],
    [MatrixCalcParser, 'si(deter(B+C)>1,B,none)', true, 'B'],
  ]
  for (const [language, text, exists, latex] of cases) {
    const tree = language.parse(text, list)
    expect([tree.existe(), tree.chaineLatexSansPar()], text).toEqual([exists, latex])
  }
})

test('LaTeX of functions and calls', () => {
  // `core(a+1)` is written as the formula it stands for, in parentheses as a factor. The core of
  // f(a) is written in the variable of `f`, which the caller lacks, so the call itself is shown.
  const cases: [FormulaLanguage, string, string][] = [
    [CalcParser, 'abs(a)+sqrt(a)', '\\left| {a} \\right|+\\sqrt{a}'],
    [CalcParser, 'fact(a)+fact(a+1)', 'a!+\\left(a+1\\right)!'],
    [CalcParser, 'exp(2)*f(3)', 'e^{2}f\\left(3\\right)'],
    [CalcParser, 'g(2,3)', 'g(2;3)'],
    [CalcParser, '2*core(a+1)', '2\\left(a+1\\right)'],
    [CalcParser, '2*core(f(a))', '2core\\left(f\\left(a\\right)\\right)'],
    [ComplexCalcParser, 'conj(z/2)', '\\,\\overline {\\left(\\dfrac{z}{2}\\right)}'],
    [ComplexCalcParser, '2*conj(z+1)', '2\\,\\left(\\overline {z+1}\\right)'],
  ]
  // With a decimal comma the arguments of `g` are separated by a semicolon.
  list.decimalDot = false
  for (const [language, text, latex] of cases)
    expect(language.parse(text, list).chaineLatexSansPar(), text).toBe(latex)
})
