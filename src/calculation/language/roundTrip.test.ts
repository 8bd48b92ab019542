/*
 * Checks that a formula keeps its meaning when it is printed and read back, in the real, complex
 * and matrix parsers. Seeded random formulas over a small figure are parsed, printed and parsed
 * again, and the two trees are compared by the value or error they give, not by their shape. LaTeX
 * goes the same way once it has been turned back into typed text. Function names depend on the
 * texts last given to setBaseTexts, so each test calls it before it builds its figure.
 */
import { expect, test } from 'vitest'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import ar from '../../texts/base/ar'
import de from '../../texts/base/de'
import en from '../../texts/base/en'
import es from '../../texts/base/es'
import fr from '../../texts/base/fr'
import {
  ajouteConstantePi,
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncNVar,
} from '../objects/CCalcul'
import { CValeur } from '../objects/CValeur'
import { CMatrice } from '../objects/matrices'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { complexNames } from '../tree/complexContext'
import { functionTables } from '../tree/functionTable'
import { CalcParser, ComplexCalcParser, MatrixCalcParser } from './CalcParser'
import { addImplicitMult } from './implicitProducts'

/** Whole numbers below n, the same ones at each run. */
function random(seed: number) {
  let state = seed
  return (n: number) => {
    // Wraps the sum to 32 bits; the state would otherwise grow past the integers that a number
    // holds exactly.
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), 1 | state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    // The unsigned 32-bit value divided by 2^32 lies in [0, 1), so the result is at most n - 1 and
    // can serve as an index.
    return Math.floor((((t ^ (t >>> 14)) >>> 0) / 2 ** 32) * n)
  }
}

function figure(): CListeObjets {
  const list = new CListeObjets('roundTrip')
  ajouteConstantePi(list)
  const term = (x: number) => new CValeur(list, x)
  const tabVal = [
    [term(2), term(1)],
    [term(4), term(3)],
  ]
  for (const object of [
    create(CCalcul, list, { nomCalcul: 'a', chaineCalcul: '3' }),
    create(CFonc, list, { nomCalcul: 'f', chaineCalcul: 'x^2+1' }),
    create(CFoncNVar, list, { nomCalcul: 'g', chaineCalcul: 'x-2*y' }),
    create(CMatrice, list, { nomCalcul: 'A', tabVal }),
  ]) {
    list.add(object)
    // Until this runs, a still has its initial value 0 instead of 3.
    object.positionne(false)
  }
  return list
}

type Kind = 'real' | 'complex' | 'matrix'
/**
 * A bare matrix name is a leaf in matrix formulas only; the other kinds reach A through A(1,2).
 */
const ownLeaves = { real: [], complex: ['i'], matrix: ['A'] }
const operators = ['+', '-', '*', '/', '^', '<', '>', '<=', '>=', '=', '<>', '&', '|']

/** Formulas in x with every operator and function, in the names of a language. */
function formulas(
  kind: Kind,
  texts: typeof fr,
  next: (n: number) => number,
  depth = 4,
): () => string {
  const pick = <T>(from: readonly T[]) => from[next(from.length)]
  const leaves = ['2', '0.5', 'a', 'pi', 'x', 'A(1,2)', ...ownLeaves[kind]]
  const call = (arity: number, args: string) => {
    const table = functionTables[arity - 1]
    const keys = kind === 'complex' ? table.complex : table.real
    // rand is left out because the tests compare the values of two trees, which separate draws
    // would make differ.
    return `${texts[pick(keys.filter(key => key !== 'rand'))]}(${args})`
  }
  const formula = (depth: number): string => {
    if (depth === 0) return pick(leaves)
    // next(depth) is below depth, so each branch gets shorter and the recursion ends. Only the
    // first operand goes down one level at a time, which keeps the texts small.
    const [a, b, c] = [formula(depth - 1), formula(next(depth)), formula(next(depth))]
    // The integrand of a complex formula is a real one in its own variable alone.
    const integral = kind === 'complex' ? 't^2,t,1,2' : `(${a})*t,t,${b},2`
    // All eleven candidates are built before one is picked; three of them are binary operations.
    // Operands are typed in parentheses, so it is up to the printer to decide which ones can go.
    return pick([
      ...[1, 2, 3].map(() => `(${a})${pick(operators)}(${b})`),
      `(-(${a}))`,
      `(${a})²`,
      `f(${a})+g(${a},${b})`,
      call(1, a),
      call(2, `${a},${b}`),
      call(3, `${a},${b},${c}`),
      call(4, integral),
      call(5, `(${a})*k,k,1,2,1`),
    ])
  }
  return () => formula(depth)
}

const value = {
  real: (tree: CCb) => tree.resultatFonction(false, 1.25),
  complex: (tree: CCb) => {
    const z = new ComplexNumber()
    tree.resultatFonctionComplexe(false, [new ComplexNumber(1.25, 0.5)], z)
    return z
  },
  matrix: (tree: CCb) => tree.resultatMatFonction(false, [1.25]),
}

/**
 * A failure counts as an outcome too: a formula that throws must throw the same message after the
 * round trip. The iteration count belongs to the list and is restarted so that both trees begin
 * alike.
 */
function outcome(evaluate: (tree: CCb) => unknown, tree: CCb): string {
  tree.listeProprietaire.initialiseNombreIterations()
  try {
    // Nine digits hide rounding differences. Turning numbers into text also keeps NaN and Infinity
    // apart, which JSON would both write as null.
    return JSON.stringify(evaluate(tree), (_key, x) =>
      typeof x === 'number' ? x.toPrecision(9) : x,
    )
  } catch (error) {
    return (error as Error).message
  }
}

const parsers = { real: CalcParser, complex: ComplexCalcParser, matrix: MatrixCalcParser }

test.each([
  ['fr', fr],
  ['en', en],
  ['es', es],
  ['de', de],
  ['ar', ar],
])('what a formula prints is accepted again and means the same: %s', (_language, texts) => {
  setBaseTexts(texts)
  const list = figure()
  for (const kind of ['real', 'complex', 'matrix'] as const) {
    const parser = parsers[kind]
    const accepts = (text: string) => parser.verifieSyntaxe(list, text, undefined, undefined, ['x'])
    const next = formulas(kind, texts, random(1))
    const names = kind === 'complex' ? complexNames(['x']) : ['x']
    for (let i = 0; i < 200; i++) {
      const typed = next()
      // The typed text is checked first, so that a formula the parser refuses is not blamed on the
      // printer.
      expect(accepts(typed), typed).toBe(true)
      const tree = parser.parse(typed, list, ['x'])
      const text = tree.chaineCalculSansPar(names)
      expect(accepts(text), text).toBe(true)
      const again = parser.parse(text, list, ['x'])
      expect(outcome(value[kind], again), `${typed} as ${text}`).toBe(outcome(value[kind], tree))
      // Equal values could hide a different tree, so the second printing must also give the very
      // same text.
      expect(again.chaineCalculSansPar(names)).toBe(text)
    }
  }
})

/** What a page shows, as its readers would type it. They take 2¾ for a mixed number. */
function typedFromLatex(latex: string): string {
  // The first rule reads 3\frac{1}{4} as 3+\frac{1}{4}, that is 3.25, so a product shown that way
  // changes value and fails the test. Spaces go last, since earlier patterns rely on them.
  let text = latex
    .replace(/(\d)(\\d?frac)/g, '$1+$2')
    .replaceAll('\\left| {', '\\abs{')
    .replaceAll('} \\right|', '}')
    .replace(/\\times|\\le |\\ge |\\ne /g, sign => signs[sign])
    .replace(/\\(left|right|,)| /g, '')
  // From the inside outwards
  for (let before = ''; before !== text; ) {
    // The patterns match only groups without braces inside. In e^{x^{2}} the first pass gives
    // e^{x^(2)} and the second exp(x^(2)). The rule for e^ must come before the general one for ^.
    before = text
    text = text
      .replace(/\\d?frac{([^{}]*)}{([^{}]*)}/g, '(($1)/($2))')
      .replace(/e\^{([^{}]*)}/g, 'exp($1)')
      .replace(/(\\sqrt|\\abs|\^){([^{}]*)}/g, '$1($2)')
      .replace(/\\overline{([^{}]*)}/g, 'conj($1)')
  }
  // Backslashes go only now, because the rules above find their commands by them.
  return text.replaceAll('\\', '')
}
/**
 * The matched text is the key here, so the pattern in typedFromLatex must list the same commands.
 * The space after \le keeps it apart from \left.
 */
const signs: Record<string, string> = {
  '\\times': '*',
  '\\le ': '<=',
  '\\ge ': '>=',
  '\\ne ': '<>',
}

test('what texts and LaTeX show is what the formula means', () => {
  setBaseTexts(fr)
  const list = figure()
  // Two operators in either order, with numbers that tell which comes first
  const pairs = operators.flatMap(one =>
    operators.flatMap(other =>
      ['3 a x', '1 0 0', '0 0 1'].flatMap(numbers => {
        // With - and *, 3 a x gives (3-3)*1.25 = 0 against 3-(3*1.25) = -0.75. With | and &, 1 0 0
        // makes (1|0)&0 false and 1|(0&0) true.
        const [a, b, c] = numbers.split(' ')
        return [`(${a}${one}${b})${other}${c}`, `${a}${one}(${b}${other}${c})`]
      }),
    ),
  )
  const some = (kind: Kind) => Array.from({ length: 200 }, formulas(kind, fr, random(5), 2))
  const parts = ['gauche(a+x=3)', 'droit(3=a+x)', 'core(a+x)', 'si(1,a+x,2)']
  // If a+x were shown without parentheses after x, it would read as x*a+x, which is 5 for a = 3
  // and x = 1.25, and not 5.3125.
  const factors = parts.map(part => `x*${part}`)
  const all = {
    real: [...pairs, ...factors, ...some('real')],
    complex: some('complex'),
    matrix: some('matrix'),
  }
  for (const kind of ['real', 'complex', 'matrix'] as const)
    for (const text of all[kind]) {
      const tree = parsers[kind].parse(text, list, ['x'])
      const latex = tree.chaineLatexSansPar(['x'])
      // A value is written as JSON and begins with a quote, brace or bracket, so a text beginning
      // with E can only be an error message; the LaTeX step skips those.
      const wanted = outcome(value[kind], tree)
      const shown = tree.chaineCalculSansPar(kind === 'complex' ? complexNames(['x']) : ['x'])
      const same = parsers[kind].parse(shown, list, ['x'])
      expect(outcome(value[kind], same), `${text} as ${shown}`).toBe(wanted)
      // How far a sum extends is a matter of taste.
      if (wanted.startsWith('E') || /sum|prod|int|\\left\[|!/.test(latex)) continue
      // The parser gives no value to two operands side by side, so products shown without a sign
      // need one first.
      const typed = addImplicitMult(list, typedFromLatex(latex))
      const again = parsers[kind].parse(typed, list, ['x'])
      expect(outcome(value[kind], again), `${text}: ${latex}, read as ${typed}`).toBe(wanted)
    }
})

test('an integral keeps its own variable in complex formulas and in what they call', () => {
  setBaseTexts(fr)
  const list = figure()
  const add = <T extends CCalcul>(type: ClassOf<T>, nomCalcul: string, chaineCalcul: string) => {
    const object = create(type, list, { nomCalcul, chaineCalcul } as never)
    list.add(object)
    object.positionne(false)
    return object
  }
  // Were t put in the place of x, mean(3) would be 1/3 instead of 9.
  add(CFonc, 'mean', 'integrale(x^2,t,0,1)')
  const z = new ComplexNumber()
  // The first integral of each text gives 9 and 2: the results are 9+9i, and 2*(1+2+3) = 12.
  for (const [text, value] of [
    ['mean(3)+integrale(t^2,t,0,3)*i', [9, 9]],
    ['somme(integrale(t,t,0,2)*k,k,1,3,1)', [12, 0]],
  ] as const) {
    const calculation = add(CCalculComplexe, 'c', text)
    calculation.rendValeurComplexe(z)
    expect([z.x, z.y].map(x => Math.round(x * 1e9) / 1e9)).toEqual(value)
    expect(calculation.chaineCalcul).toBe(text)
  }
  const square = add(CFoncComplexe, 'g2', 'x*integrale(t^2,t,0,3)')
  expect(square.chaineCalcul).toBe('x*integrale(t^2,t,0,3)')
})
