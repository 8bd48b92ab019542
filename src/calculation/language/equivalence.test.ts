/*
 * Checks normal forms, and the comparisons made on them, mainly by values. Operators, functions
 * and operands are crossed into many formulas, parsed against one shared list of named objects
 * that is filled before the tests. Each is normalised under several settings and must keep its
 * values at three places, and formulas that pass for equivalent must agree in value. Further tests
 * do this for complex numbers, compare formulas written in another order, and look for factors in
 * products. The test with z adds its object to the shared list and takes it out again.
 */
import { beforeAll, expect, test } from 'vitest'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CCalcul, CCalculComplexe, CFonc, CFoncNVar } from '../objects/CCalcul'
import type { CCalculAncetre } from '../objects/CValDyn'
import { CValeur } from '../objects/CValeur'
import { CDerivee, CDeriveePartielle } from '../objects/derivatives'
import { CMatrice } from '../objects/matrices'
import { CSuiteRec } from '../objects/sequences'
import type { CCb } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { chaineOperateur, Operators } from '../tree/codes'
import { functionTables, withFunctionKeys } from '../tree/functionTable'
import { CalcParser, ComplexCalcParser } from './CalcParser'
import { estEquivalentA, estFactorisePar } from './equivalence'
import { calculNormalise } from './normalForm'

let list: CListeObjets

/** Values a and b, functions alike (f, h) and others, matrices M and N, sequences u and v. */
beforeAll(() => {
  setBaseTexts(fr)
  list = new CListeObjets('equivalence')
  // Each object is positioned as soon as it is added, so it must come after those it refers to.
  const add = (object: CCalculAncetre) => {
    list.add(object)
    object.positionne(false, new WindowSize(0, 0))
    return object
  }
  const f = (nomCalcul: string, chaineCalcul: string) =>
    add(create(CFonc, list, { nomCalcul, chaineCalcul })) as CFonc
  const number = (x: number) => new CValeur(list, x)
  const matrix = (nomCalcul: string, ...row: number[]) =>
    add(create(CMatrice, list, { nomCalcul, tabVal: [row.map(number)] }))
  // Reads twice, which is declared further down, so it can be called only after that line has run.
  const sequence = (nomCalcul: string, first: number) =>
    add(
      create(CSuiteRec, list, {
        nomCalcul,
        fonctionAssociee: twice,
        premierTerme: number(first),
        nombreTermes: number(9),
      }),
    )
  add(create(CCalcul, list, { nomCalcul: 'a', chaineCalcul: '-2.5' }))
  add(create(CCalcul, list, { nomCalcul: 'b', chaineCalcul: '2/3' }))
  const twice = f('f', '2*x')
  f('h', 'x*2')
  f('p', '3*x')
  const g = add(create(CFoncNVar, list, { nomCalcul: 'g', chaineCalcul: 'x-2*y^2' }))
  add(create(CFoncNVar, list, { nomCalcul: 'q', chaineCalcul: 'y-2*x^2' }))
  add(create(CDerivee, list, { nomCalcul: 'd', fonctionAssociee: f('c', 'x^3') }))
  // Variables are counted from 0, so e is the derivative of x-2*y^2 by y, that is -4*y.
  const byY = { fonctionAssociee: g as CFoncNVar, indiceVariableDerivation: 1 }
  add(create(CDeriveePartielle, list, { nomCalcul: 'e', ...byY }))
  // M and N hold the same numbers in opposite order: M(1,2) and N(1,1) are both 7, yet they are
  // terms of different matrices.
  matrix('M', 5, 7)
  matrix('N', 7, 5)
  sequence('u', 1)
  sequence('v', 2)
})

const names = ['x', 'y']
const parsed = (text: string) => withFunctionKeys(() => CalcParser.parse(text, list, names))

const realValue = (tree: CCb, at: readonly number[]) => tree.resultatFonction(false, at)

/**
 * The evaluator is a parameter so that complex formulas can be valued at the same three places.
 */
const valuesOf = (tree: CCb, value = realValue) =>
  [
    [7, 3],
    [2.5, 0.3],
    [-0.4, 2],
  ].map(at => {
    list.initialiseNombreIterations()
    try {
      // Nine digits hide the rounding that a changed order of operations brings. Adding 0 turns -0
      // into 0, which toEqual would tell apart.
      return Number(value(tree, at).toPrecision(9)) + 0
    } catch {
      // No value is written as null, so it can be told from a number and replaced with ?? in the
      // tests.
      return null
    }
  })

/** Whatever formulas are made of, with operands that differ by one thing. */
function manyFormulas(): string[] {
  // The tables are ordered by number of arguments, from one to five.
  const [one, two, three, four, five] = functionTables.map(({ real }) => real as readonly string[])
  const operators = [...Object.values(Operators).map(chaineOperateur), '^']
  // Values of rand can't be compared from one evaluation to the next.
  const alone = one.filter(name => name !== 'rand')
  return [
    ...'x y 2 0.5 a b -(-x) 0.5*x x/4*3 (x-y)-2 x-(y-2) x/y/2 x/(y/2) x*y/2 -(x/y)'.split(' '),
    ...'-(0*x) (-1)/x (1*x)/y (x*1)/y'.split(' '),
    ...'M(1,1) M(1,2) N(1,1) u(1) u(2) v(1) 1/x 1/(-x)'.split(' '),
    ...[...alone, ...'fhpd'].flatMap(name =>
      ['x', 'y', '-x', 'x-y', 'y-x'].map(argument => `${name}(${argument})`),
    ),
    ...'x,y y,x x,2 x,3 2,x x,-y -x,y -x,-y x,a x,b x+y,2 0,x x,0 x,1'.split(' ').flatMap(pair => {
      // The brackets keep each operand whole: -x,y with ^ gives (-x)^(y), not -(x^y).
      const [a, b] = pair.split(',').map(operand => `(${operand})`)
      return [
        ...operators.map(operator => a + operator + b),
        ...[...two, 'g', 'q', 'e'].map(name => `${name}(${a},${b})`),
        ...three.flatMap(name => [`${name}(x>y,${a},${b})`, `${name}(x<2,${a},${b})`]),
      ]
    }),
    ...'t*x,t,1,2 t*y,t,1,2 t*x,t,0,2 t*x,t,1,3'
      .split(' ')
      .flatMap(args => [
        ...four.map(name => `${name}(${args})`),
        ...five.flatMap(name => [`${name}(${args},1)`, `${name}(${args},2)`]),
      ]),
  ]
}

/** How tests of formulas compare them, and how texts show them simplified. */
const compared = [
  { replace: false, split: true, fractions: true },
  { replace: true, split: true, fractions: false },
]
/**
 * These settings don't split, so their forms are checked for values but not compared with each
 * other.
 */
const shown = [
  { replace: true, split: false, fractions: false },
  { replace: true, split: false, fractions: true },
]

/**
 * Names give way to numbers before normalising, so the normal form is made from the numbers and
 * not from the names.
 */
const normal = (tree: CCb, options: (typeof compared)[number]) =>
  calculNormalise(
    options.replace ? tree.calculAvecValeursRemplacees(options.fractions) : tree,
    options,
  )

/** 0+x, 1*x, x/1 and the like. */
const needless = /(?<![\w.])(0[-+*]|1\*)|([-+*]0|[*/^]1)(?![\w.])|-\(-/

test('what passes for the same formula, or for a simpler one, has the same values', () => {
  // The values of the tree as parsed are the reference for every setting.
  const formulas = manyFormulas().map(text => {
    const tree = parsed(text)
    return { text, tree, values: valuesOf(tree) }
  })
  for (const options of [...compared, ...shown]) {
    const forms = formulas.flatMap(({ text, tree, values }) => {
      // A member that is none, or a choice that can't be made yet.
      if (values.every(value => value === null)) return []
      const form = normal(tree, options)
      const written = form.chaineCalculSansPar(names)
      const now = valuesOf(form)
      // Where the formula had no value, whatever the form gives is accepted. A form may thus gain
      // a value, as when a division cancels out, but may not lose or change one.
      const wanted = values.map((value, k) => value ?? now[k])
      expect(now, `${text} as ${written}`).toEqual(wanted)
      // With names replaced, nothing like 0+x or 1*x may be left. The pattern looks at the
      // neighbouring characters, so 10+x and x/10 pass.
      if (options.replace) expect(written, text).not.toMatch(needless)
      return { text, values, form }
    })
    if (!options.split) continue
    // Goes through all pairs in both orders, each form with itself too. Only one direction is
    // claimed: equivalent forms have equal values, while equal values at three places prove no
    // equivalence.
    for (const one of forms)
      for (const other of forms)
        if (estEquivalentA(one.form, other.form))
          expect(one.values, `${one.text} for ${other.text}`).toEqual(other.values)
  }
})

test('complex formulas give the same for real numbers', () => {
  // One object receives all results, so each must be read before the next evaluation.
  const out = new ComplexNumber()
  const complexValues = (tree: CCb) =>
    valuesOf(tree, (_, at) => {
      tree.resultatFonctionComplexe(
        false,
        at.map(x => new ComplexNumber(x)),
        out,
      )
      // An imaginary part other than 0 becomes NaN, which can't equal the number wanted from the
      // real formula.
      return out.y === 0 ? out.x : Number.NaN
    })
  for (const text of manyFormulas()) {
    const isComplex = withFunctionKeys(() =>
      ComplexCalcParser.verifieSyntaxe(list, text, undefined, undefined, names),
    )
    // Not all of these texts are valid in a complex formula.
    if (!isComplex) continue
    const tree = withFunctionKeys(() => ComplexCalcParser.parse(text, list, names))
    const found = complexValues(tree)
    // The real formula may have no value where the complex one has, as for the root of a negative
    // number. The complex result is then taken as it is.
    const wanted = valuesOf(parsed(text)).map((value, k) => value ?? found[k])
    expect(found, text).toEqual(wanted)
  }
})

test('a complex formula keeps its value where numbers take the place of names', () => {
  const out = new ComplexNumber()
  for (const chaineCalcul of ['1.5-2*i', '-2/3+i/7', '-i', '2.5*i', '-4']) {
    const z = create(CCalculComplexe, list, { nomCalcul: 'z', chaineCalcul })
    list.add(z)
    z.positionne(false)
    for (const text of ['z', '3-z', 'z*(2+i)', '(1-i)/z', '-z^2', 'conj(z)+i*z']) {
      const tree = ComplexCalcParser.parse(text, list)
      tree.resultatComplexe(false, out)
      // Copies the two numbers, because the evaluations below write into the same object.
      const { x, y } = out
      for (const options of [...compared, ...shown]) {
        normal(tree, options).resultatComplexe(false, out)
        // Close is enough, since a value such as -2/3+i/7 has no exact decimal form.
        expect([out.x, out.y], `${text} for z = ${chaineCalcul}`).toEqual([
          expect.closeTo(x, 9),
          expect.closeTo(y, 9),
        ])
      }
    }
    // The next round adds another object named z, so this one must be gone by then.
    list.remove(z.index)
  }
})

test('a formula passes for itself in whatever order it is written', () => {
  const orders = [
    ['x+3*y+a', 'a+(y*3+x)'],
    ['x*(y+2)*a', 'a*((2+y)*x)'],
    ['(x=2)&(y<3)&a', '(a&(3>y))&(2=x)'],
    ['(x<=2)|(y>3)', '(3<y)|(2>=x)'],
    ['x-y-2', '-2+x-y'],
    ['x*3/y', '1/y*3*x'],
    ['-x*y/2', 'x*(-0.5)*y'],
    ['u(x+1)', 'u(1+x)'],
    ['M(1,x+1)', 'M(1,1+x)'],
    ['f(x)', 'h(x)'],
    ['sqrt(x)', 'rac(x)'],
  ]
  // The same in whatever stands around it
  const inAll = manyFormulas().map(text =>
    [1, 2].map(k => text.replace(/\bx\b/g, k === 1 ? '(x*(x+1))' : '(x*(1+x))')),
  )
  // Each formula of the crossing is written twice, x-y as (x*(x+1))-y and as (x*(1+x))-y. The word
  // limits in the pattern leave the x in names like exp alone.
  for (const [one, other] of [...orders, ...inAll]) {
    const [a, b] = [one, other].map(text => normal(parsed(text), compared[0]))
    expect(estEquivalentA(a, b), `${one} as ${other}`).toBe(true)
  }
  const complex = ['2+3*i', 'i*3+2', '2+3*b', 'conj(i-x)', 'conj(-x+i)', 'abs(i-x)']
  const forms = complex.map(text => normal(ComplexCalcParser.parse(text, list, names), compared[0]))
  // Lists for each form the texts of all forms it passes for, itself included, so false matches
  // show up as well as missed ones: b is not i, and abs is not conj.
  const alike = forms.map(one => complex.filter((_, k) => estEquivalentA(one, forms[k])).join(' '))
  const [number, conjugate] = ['2+3*i i*3+2', 'conj(i-x) conj(-x+i)']
  expect(alike).toEqual([number, number, '2+3*b', conjugate, conjugate, 'abs(i-x)'])
})

test('a product is written with its factors, a sum is not', () => {
  // An equation or inequation counts only when one side is 0: x+1 is a factor in (x+1)*(x-y)=0,
  // but not with 1 in place of 0. Factors are used up one by one, so (x+1)*(x+1) is not found
  // where x+1 stands once. A difference such as (x+1)*x-(x+1)*y is not factorised first.
  const cases: [string, string, boolean][] = [
    ['(x+1)*(x-y)*2', 'x-y', true],
    ['(x+1)*(x-y)*2', '2*(1+x)', true],
    ['-(x+1)*(x-y)', 'x+1', true],
    ['(x+1)*(x-y)=0', 'x+1', true],
    ['0<(x+1)*(x-y)', 'x+1', true],
    ['x+1', 'x+1', true],
    ['(x+1)*(x-y)', 'x+y', false],
    ['(x+1)*(x-y)', '(x+1)^2', false],
    ['(x+1)*(x-y)', '(x+1)*(x+1)', false],
    ['(x+1)*(x-y)=1', 'x+1', false],
    ['1=(x+1)*(x-y)', 'x+1', false],
    ['x*x-1=0', 'x-1', false],
    ['0=x*x-1', 'x-1', false],
    ['(x+1)*x-(x+1)*y', 'x+1', false],
    ['(x+1)/(x-y)', 'x-y', false],
  ]
  for (const [product, factor, answer] of cases) {
    const [a, b] = [product, factor].map(text => normal(parsed(text), compared[0]))
    expect(estFactorisePar(a, b), `${product} by ${factor}`).toBe(answer)
  }
})
