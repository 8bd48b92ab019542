/*
 * Checks how formulas are read, shown, corrected and named, from the typed text to the value of
 * the parsed tree. Nearly every test builds its own small figure, adds what it needs and asks the
 * parsers, or the functions that give an object a new formula or name. The order of the objects
 * matters, since a formula sees what stands before its own object and some tests fetch objects by
 * position. The base texts are shared by all tests: they start in French, and a test that changes
 * them sets French again at its end.
 */
import { beforeAll, expect, test } from 'vitest'
import { angleChoicesDegrees, angleChoicesRadians, uniteDegre } from '../../kernel/base/constants'
import { setBaseTexts } from '../../kernel/base/texts'
import { ValueRef } from '../../kernel/base/values'
import { CImplementationProto } from '../../kernel/figure/CImplementationProto'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import { CCercleOR } from '../../objects/geometry/circles'
import { CPointBase } from '../../objects/geometry/points'
import en from '../../texts/base/en'
import fr from '../../texts/base/fr'
import { baseTables } from '../../texts/baseTables'
import { ajouteConstantePi, CCalcul, CCalculComplexe, CFonc } from '../objects/CCalcul'
import { CValeur } from '../objects/CValeur'
import { CCalcMat } from '../objects/matrices'
import { CLongueur } from '../objects/measures'
import { CSolutionEquation } from '../objects/searches'
import {
  CalcParser,
  ComplexCalcParser,
  giveFormula2,
  giveFormula2Calc,
  MatrixCalcParser,
  syntaxValidation,
} from './CalcParser'
import { addImplicitMult } from './implicitProducts'
import { genereNomPourCalcul, validationNomVariableOuCalcul } from './names'
import { canTakeName } from './renaming'

beforeAll(() => setBaseTexts(fr))

/** pi, a = 3, f(x) = x+1, the length AB and the matrix M = a, in this order. */
function figure(): CListeObjets {
  const list = new CListeObjets('language')
  // This takes position 0, so that a is at 1, f at 2, the points at 3 and 4, AB at 5 and M at 6.
  // Tests below count on these places, and new objects belong after them.
  ajouteConstantePi(list)
  const [point1, point2] = ['A', 'B'].map(nom => create(CPointBase, list, { nom }))
  for (const object of [
    create(CCalcul, list, { nomCalcul: 'a', chaineCalcul: '3' }),
    create(CFonc, list, { nomCalcul: 'f', chaineCalcul: 'x+1' }),
    point1,
    point2,
    create(CLongueur, list, { point1, point2 }),
    create(CCalcMat, list, { nomCalcul: 'M', chaineCalcul: 'a' }),
  ])
    list.add(object)
  return list
}

test('a formula is shown while it is typed, what is none yet as its text', () => {
  const list = figure()
  const shown: [string, string][] = [
    ['1/2+', '\\dfrac{1}{2}+'],
    ['1/2+fo', '\\dfrac{1}{2}+fo'],
    ['a/(2+a', '\\dfrac{a}{2+a}'],
    ['sqrt(a)+max(1', '\\sqrt{a}+max(1'],
    ['a^2+2a', 'a^{2}+2a'],
    ['1+2)', '1+2)'],
    ['M(1', 'M(1'],
    ['somme(k,k,1,3,1', 'somme(k,k,1,3,1'],
    ['a*AB-2*AB', 'a\\times AB-2AB'],
    ['', ''],
  ]
  // The parser has to give a tree even for text that is no formula. What can be read is laid out,
  // such as the fraction in 1/2+fo, and the rest follows as it was typed.
  for (const [text, latex] of shown)
    expect(CalcParser.parse(text, list).chaineLatexSansPar(), text).toBe(latex)
})

// The number of arguments decides: f takes one, so the comma of f(1,5) is a decimal one, while
// max(1,5) already has its two. In max(0,5*a,2) there is one comma too many, and only the first
// stands between digits. With semicolons between the arguments there is no doubt, and they become
// commas.
test('decimals can be typed with a comma wherever it cannot part arguments', () => {
  const list = figure()
  const typed: [string, string][] = [
    ['0,5*a^2+,5', '0.5*a^2+.5'],
    ['sin(0,5)+f(1,5)-(2,5)', 'sin(0.5)+f(1.5)-(2.5)'],
    ['max(1,5)+M(1,2)', 'max(1,5)+M(1,2)'],
    ['max(0,5*a,2)+max(1, 2,5)', 'max(0.5*a,2)+max(1, 2.5)'],
    ['max(0,5;f(2,5))+max(0,5;1,5)', 'max(0.5,f(2.5))+max(0.5,1.5)'],
    ['integrale(0,5*x^2,x,0,1)+somme(k,k,1,9,1)', 'integrale(0.5*x^2,x,0,1)+somme(k,k,1,9,1)'],
    // Here nobody can tell.
    ['max(0,5,2)', 'max(0,5,2)'],
    ['1,5)+max(2,5', '1.5)+max(2,5'],
  ]
  // As long as the figure writes decimals with a dot, the same texts must come back unchanged.
  for (const [text] of typed) expect(CalcParser.written(list, text)).toBe(text)
  list.decimalDot = false
  for (const [text, written] of typed) expect(CalcParser.written(list, text)).toBe(written)
  // Curly primes and the no-break space, as text from elsewhere may have them, become plain
  // characters.
  expect(CalcParser.written(list, 'f’(1)\u00a0+ f”(1)')).toBe(`f'(1) + f"(1)`)
})

test('texts of any size are answered at once', () => {
  // Repeated, each piece gives a text that is no valid formula: nested calls that are never
  // closed, endless signs, or far too many digits or factors. A parser that went one call deeper
  // for each piece could run out of stack here.
  const list = figure()
  const pieces = [
    '(',
    'a',
    '9',
    '²',
    '-',
    '1+',
    '1<',
    'f(',
    'max(1,',
    'somme(',
    'somme(1,k,1,',
    '.',
    ' ',
  ]
  for (const piece of pieces)
    for (const parser of [CalcParser, ComplexCalcParser, MatrixCalcParser])
      for (const length of [9_000, 100_000]) {
        // The number of repeats is cut to a whole one: twelve characters go 8333 times into
        // 100000.
        const text = piece.repeat(length / piece.length)
        expect(parser.verifieSyntaxe(list, addImplicitMult(list, text)), piece).toBe(false)
        // Parsing gets the same text without a check before it, and must still return a tree that
        // can write itself out.
        const tree = parser.parse(text, list)
        expect(tree.existe()).toBe(true)
        expect(typeof tree.chaineCalcul()).toBe('string')
      }
})

test('a long formula is one as long as its tree stays low', () => {
  const list = figure()
  // Lagrange's polynomial through the points (i, i) for i from 0 to 19. It equals x, hence the
  // result 2.5 at 2.5. Its text has more than 4500 characters, yet the tree is low: 20 terms of 19
  // quotients each.
  const nodes = Array.from({ length: 20 }, (_, i) => i)
  const others = (i: number) => nodes.filter(j => j !== i)
  const interpolation = nodes
    .map(
      i =>
        `${i}${others(i)
          .map(j => `*(x-${j})/(${i}-${j})`)
          .join('')}`,
    )
    .join('+')
  expect(CalcParser.verifieSyntaxe(list, interpolation, undefined, undefined, ['x'])).toBe(true)
  expect(CalcParser.parse(interpolation, list, ['x']).resultatFonction(false, 2.5)).toBeCloseTo(2.5)
  // Each further term of such a sum puts the tree one level higher, so 1500 terms are refused
  // although their 2999 characters are fewer than those of the polynomial above. The error is
  // reported at the end of the text.
  const sum = (terms: number) => `1${'+1'.repeat(terms - 1)}`
  const error = new ValueRef<number>()
  expect(CalcParser.verifieSyntaxe(list, sum(1000))).toBe(true)
  expect(CalcParser.verifieSyntaxe(list, sum(1500), error)).toBe(false)
  expect(error.getValue()).toBe(sum(1500).length)
})

test('a formula uses what stands before its own object', () => {
  const list = figure()
  // The position just before M, as if the formula belonged to M itself: a, f and AB can be used, M
  // cannot.
  const last = list.longueur() - 2
  // Each text with the place of its error. In somme(k,a,1,2,1) it is 9, right after the a, because
  // the variable of a sum may not have the name of a value.
  const errors: [string, number | undefined][] = [
    ['deter(M)', 6],
    ['1+M(1,1)', 2],
    ['integrale(f(t),t,0,a)', undefined],
    ['somme(k,a,1,2,1)', 9],
    ['somme(?,k,1,2,1)', 6],
  ]
  for (const [text, at] of errors) {
    const error = new ValueRef<number>()
    expect(CalcParser.verifieSyntaxe(list, text, error, last), text).toBe(at === undefined)
    // An empty reference may hold null, which toBe would tell from undefined.
    expect(error.getValue() ?? undefined, text).toBe(at)
  }
  // Without a last position the whole figure counts. A term of M needs both its row and its
  // column, and M1 names nothing.
  const terms = ['deter(M)', 'deter(M1)', 'M(1,1)', 'M(1)', 'M(1,1,1)']
  expect(terms.filter(text => CalcParser.verifieSyntaxe(list, text))).toEqual([
    'deter(M)',
    'M(1,1)',
  ])
  // M is calculated from a and stands after it, so a cannot depend on M.
  expect(giveFormula2(list, 'a', 'deter(M)')).toBe(false)
})

test('a calculation takes numbers of any size, a constant none', () => {
  const list = figure()
  const a = list.col[1] as CCalcul
  // Numbers that JavaScript writes with an exponent are among them. The formula made from each
  // must give back exactly the same number, as toBe allows no tolerance.
  for (const value of [-2.5, 1.2246467991473532e-16, -1e-7, 1.5e300, -2e21]) {
    expect(giveFormula2(list, 'a', value)).toBe(true)
    a.positionne(false)
    expect(a.rendValeur()).toBe(value)
  }
  // A program has added up tenths.
  expect(giveFormula2(list, 'a', 0.1 + 0.2)).toBe(true)
  expect(a.chaineCalcul).toBe('0.3')
  expect(giveFormula2(list, 'a', Number.NaN)).toBe(false)
  expect(giveFormula2(list, 'pi', 3)).toBe(false)
})

test('a new formula is read as those of its kind', () => {
  const list = figure()
  // A real calculation b, a complex one z and a matrix N, in the order in which takers names those
  // that accept a formula. Accepted formulas replace the earlier ones, but none of the formulas
  // tried refers to b, z or N.
  const calculations = [CCalcul, CCalculComplexe, CCalcMat].map((type, k) =>
    create(type, list, { nomCalcul: 'bzN'[k], chaineCalcul: '1' }),
  )
  for (const calculation of calculations) list.add(calculation)
  const takers = (formula: string) =>
    calculations.filter(one => giveFormula2Calc(list, one, formula)).map(one => one.getNom())
  expect(['a+2', '2*i', 'inv(a)', 'transp(M)'].map(takers)).toEqual([
    ['b', 'z', 'N'],
    ['z'],
    ['b', 'N'],
    ['N'],
  ])
})

test('pages name functions in any language; what the figure knows comes first', () => {
  const list = figure()
  list.decimalDot = false
  list.add(create(CFonc, list, { nomCalcul: 'mcd', chaineCalcul: 'x+1' }))
  const impProto = new CImplementationProto(list)
  // Two calculations called c: the first belongs to a construction, the second is the one meant by
  // the name.
  const [step, c] = [{ impProto }, {}].map(of =>
    create(CCalcul, list, { nomCalcul: 'c', chaineCalcul: '0', ...of }),
  )
  for (const object of [step, c]) list.add(object)
  // That step is hidden, and has the name by chance.
  expect(CalcParser.parse('c', list).objetsUtilises()).toEqual([c])
  // The order counts, since a refused text leaves the formula of the line before: after mcd(4;6)
  // and asin(1), c still has mcd(1.5)+pgcd(4,6). The figure's own mcd has one argument, which
  // makes 1,5 a decimal there.
  const given: [string, string][] = [
    ['gcd(12,8)', 'pgcd(12,8)'],
    ['if(a>0;1,5;sum(k,k,1,9,1))', 'si(a>0,1.5,somme(k,k,1,9,1))'],
    ['mcd(1,5)+ggT(4,6)', 'mcd(1.5)+pgcd(4,6)'],
    // That function has one argument, and this can be a*sin(x).
    ['mcd(4;6)', 'mcd(1.5)+pgcd(4,6)'],
    ['asin(1)', 'mcd(1.5)+pgcd(4,6)'],
  ]
  for (const [text, shown] of given) {
    expect(giveFormula2(list, 'c', text)).toBe(syntaxValidation(list, 'c', text, false))
    expect(c.chaineCalcul).toBe(shown)
  }
  expect(syntaxValidation(list, 'c', '2gcd(4,6)')).toBe(false)
  // Nothing in the figure is called d.
  expect([giveFormula2(list, 'd', '1'), syntaxValidation(list, 'd', '1')]).toEqual([false, false])
  // The parser itself knows the names of the current language alone; those of other languages are
  // translated before it is asked.
  expect(CalcParser.verifieSyntaxe(list, 'gcd(12,8)')).toBe(false)
})

test('each language has the functions under the names that its schools know', () => {
  // Values, names and arguments belong together by their position, 25 of each, so a new function
  // needs an entry in all three. The thirteenth is the greatest common divisor of 12 and 18, which
  // is 6.
  const values = '1 0 1 90 60 45 1.18 1.54 0.76 0.88 1.32 0.55 6 36 3 2 10 24 8 4 24 7 2 5 3'
  const names = {
    fr: `sin cos tan arcsin arccos arctan sh ch th argsh argch argth
      pgcd ppcm max min somme produit integrale primitive fact si gauche droit rac`,
    en: `sin cos tan asin acos atan sinh cosh tanh asinh acosh atanh
      gcd lcm max min sum prod integral primitive fact if left right sqrt`,
    es: `sen cos tan arcsen arccos arctan senh cosh tanh argsenh argcosh argtanh
      mcd mcm máx mín suma producto integral primitiva fact si izquierda derecha rac`,
    de: `sin cos tan arcsin arccos arctan sh ch th argsh argch argth
      ggt kgv max min summe produkt integral stammfunktion fakt if links rechts wurzel`,
  }
  const given = `90 90 45 1 0.5 1 1 1 1 1 2 0.5
    12,18 12,18 2,3 2,3 k,k,1,4,1 k,k,1,4,1 x,x,0,4 x,x,0,4 4 1=1,7,8 2+5 2+5 9`
  for (const [language, all] of Object.entries(names)) {
    setBaseTexts(baseTables[language as keyof typeof names])
    const list = new CListeObjets(language)
    // In degrees the sine of 90 is 1 and the arc sine of 1 is 90.
    list.uniteAngle = uniteDegre
    const args = given.split(/\s+/)
    const found = all.split(/\s+/).map((name, k) => {
      const text = `${name}(${args[k]})`
      expect(CalcParser.verifieSyntaxe(list, text), `${language}: ${text}`).toBe(true)
      // Two decimals are enough to tell the functions apart: the hyperbolic sine of 1, about
      // 1.1752, appears as 1.18.
      return Math.round(CalcParser.parse(text, list).resultat(false) * 100) / 100
    })
    expect(found.join(' '), language).toBe(values)
  }
  setBaseTexts(fr)
})

test('the angles that are offered are the same ones in either unit', () => {
  const list = figure()
  // Each choice in radians is evaluated and converted, so that pi/2 would give 90, and must match
  // the choice in degrees at the same place.
  const degrees = angleChoicesRadians.map(text =>
    Math.round((CalcParser.parse(text, list).resultat(false) * 180) / Math.PI),
  )
  expect(degrees.map(String)).toEqual(angleChoicesDegrees)
})

test('before a parenthesis stands a function, whatever else has its name', () => {
  const list = figure()
  for (const nomCalcul of ['sum', 'x'])
    list.add(create(CCalcul, list, { nomCalcul, chaineCalcul: '5' }))
  setBaseTexts(en)
  const text = 'sum(k*sum,k,1,3,1)+f(2)'
  // First sum is the calculation with the value 5, then a variable that is given 5. Either way the
  // sum is 5+10+15 = 30 and f(2) is 3, even where f is also a variable or a calculation is called
  // x.
  for (const names of [[], ['f', 'sum']]) {
    expect(CalcParser.verifieSyntaxe(list, text, undefined, undefined, names)).toBe(true)
    const tree = CalcParser.parse(text, list, names)
    // The objects have to be calculated before the tree that reads them.
    for (const object of tree.objetsUtilises()) (object as CCalcul).positionne(false)
    const values = names.map(() => 5)
    expect(tree.resultatFonction(false, values)).toBe(33)
  }
  setBaseTexts(fr)
})

test('names have letters of any alphabet', () => {
  const list = figure()
  // At most one prime is allowed, and digits come last. The sign ² is neither a letter nor a digit
  // from 0 to 9.
  const names: [string, boolean][] = [
    ...['x', "x'2", 'ab12', 'α', 'Länge1', 'طويل1'].map((name): [string, boolean] => [name, true]),
    ...['', '2x', 'x2a', "x''", "x'a", 'a b', 'x²'].map((name): [string, boolean] => [name, false]),
  ]
  for (const [name, valid] of names) expect(validationNomVariableOuCalcul(name), name).toBe(valid)
  expect(addImplicitMult(list, '2äx(ä+1)')).toBe('2*ä*x*(ä+1)')
})

test('a value takes a new name only where no formula gets another meaning', () => {
  const list = figure()
  const a = list.col[1] as CCalcul
  // Becomes the radius of the circle below, so that a is also used by a formula that no
  // calculation holds. Renamed k, a would be taken for the variable of this sum.
  const radius = CalcParser.parse('2*somme(a*k,k,1,2,1)', list)
  list.add(create(CFonc, list, { nomCalcul: 'g', chaineCalcul: 't+a', nomsVariables: 't' }))
  list.add(
    create(CFonc, list, {
      nomCalcul: 'h',
      chaineCalcul: 'u+integrale(s,s,0,1)',
      nomsVariables: 'u',
    }),
  )
  const equation = CalcParser.parse('w=a', list, ['w'])
  list.add(create(CSolutionEquation, list, { nomCalcul: 'root', inconnue: 'w', equation }))
  list.add(create(CCercleOR, list, { o: list.col[3] as CPointBase, r: new CValeur(list, radius) }))
  // Nobody sees what the steps of a construction are called.
  const impProto = new CImplementationProto(list)
  list.add(create(CCalcul, list, { nomCalcul: 'v', chaineCalcul: 'somme(m,m,1,2,1)', impProto }))
  const names = ['b', 'u', 'm', 't', 'w', 'k', 's', 'f', 'BA', 'i', 'sin', '2', 'gcd']
  // The names t and w are refused because g and the equation use a beside a variable of that name,
  // and s because an integral binds it. The u of h is free, since h does not use a. BA is the
  // length AB written the other way round.
  expect(names.filter(name => canTakeName(list, a, name))).toEqual(['b', 'u', 'm', 'gcd'])
  // Nor does a value that the program names: with one called t there could be no function of t.
  const generated = ['b', 't', 'BA', 'gcd'].map(name => genereNomPourCalcul(list, name))
  expect(generated).toEqual(['b', 't1', 'BA1', 'gcd1'])
  // Who reads the figure in another language would call the function of that name.
  const [f, M] = [list.col[2] as CFonc, list.col[6] as CCalcMat]
  // A function or a matrix is written before a parenthesis, where gcd would be read as the
  // built-in function. The value a may have that name, as no parenthesis belongs to it.
  expect(['t', 'gcd', 'konj'].filter(name => canTakeName(list, f, name))).toEqual(['t'])
  expect(['c', 'gcd'].filter(name => canTakeName(list, M, name))).toEqual(['c'])
})

test('products are written out', () => {
  const list = figure()
  const written: [string, string][] = [
    ['2x(x+1)', '2*x*(x+1)'],
    ['(a+b)(a-b)2', '(a+b)*(a-b)2'],
    ["x²y+x'y+2pix", "x²*y+x'*y+2*pi*x"],
    ['x"y', 'x"*y'],
    ['xsin(x)+3f(x)+x²cos(x)', 'x*sin(x)+3*f(x)+x²*cos(x)'],
    ['2AB+xBA', '2*AB+x*BA'],
    ['2M(1,2)', '2*M(1,2)'],
  ]
  // The result depends on the figure: AB and BA stay whole because it has that length, and f( and
  // M( because it has that function and that matrix.
  for (const [typed, text] of written) expect(addImplicitMult(list, typed)).toBe(text)
})
