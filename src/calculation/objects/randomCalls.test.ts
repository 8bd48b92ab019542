/*
 * Checks how random functions behave when several objects call them: which calls share one throw,
 * which throw for themselves, and what stays the same when the figure is edited or saved. Each
 * test fills a new figure through add(), which computes every object as it comes, then draws anew
 * with compute(true) or computes again with the old draws by compute(). Results are compared by
 * object name through shown(), and reopened() takes the figure through its bytes to show that the
 * draws are kept there.
 */
import { beforeEach, expect, test } from 'vitest'
import { detruitDependants } from '../../editing/remove'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import { CDroiteParEq } from '../../objects/geometry/derivedLines'
import { CPointDansRepere } from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CPointBase } from '../../objects/geometry/points'
import fr from '../../texts/base/fr'
import { CalcParser, giveFormula2Calc } from '../language/CalcParser'
import { CCalcul, CFonc, CFoncNVar } from './CCalcul'
import { CValeur } from './CValeur'
import { CDerivee } from './derivatives'
import { CSuiteRec } from './sequences'
import '../../objects/registerAll'

let doc: CKorvantixDoc

beforeEach(() => {
  setBaseTexts(fr)
  doc = new CKorvantixDoc('fig')
})

/**
 * The order counts: the object joins the list before it is computed, and formulas parsed later
 * find it there by its name. It is computed with false, so adding an object asks for no new draws.
 */
function add<T extends CElementBase>(type: ClassOf<T>, properties: object): T {
  const object = create(type, doc.listePr, properties as never)
  doc.listePr.add(object)
  object.positionne(false, doc.dimf)
  return object
}

const f = (nomCalcul: string, chaineCalcul: string) => add(CFonc, { nomCalcul, chaineCalcul })
const calcul = (nomCalcul: string, chaineCalcul: string) =>
  add(CCalcul, { nomCalcul, chaineCalcul })
const compute = (random = false) => doc.listePr.positionne(random, doc.dimf)

/** What the figure shows, by names. */
const shown = ({ listePr } = doc) =>
  Object.fromEntries(
    (listePr.col as CSuiteRec[]).map(one => [one.getNom(), one.valeurs ?? one.valeur]),
  )

/**
 * The three points come from k = 0, 1, 2: k % 2 gives x = 0, 1, 0 and k >> 1 gives y = 0, 0, 1, so
 * o, i and j are (0,0), (1,0) and (0,1) and never lie on one line.
 */
function addFrame(): CRepere {
  const [o, i, j] = [0, 1, 2].map(k => add(CPointBase, { x: k % 2, y: k >> 1 }))
  return add(CRepere, { o, i, j })
}

/**
 * The copy is computed with false: its random values must come from what the bytes hold, or the
 * comparisons with the first figure would fail.
 */
function reopened(): CKorvantixDoc {
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  again.listePr.positionne(false, again.dimf)
  return again
}

/**
 * The number is written as a double by itself, then its bytes are searched, as text, in those of
 * the whole figure. This finds it wherever it stands, without knowing how the file is laid out.
 */
function isInFile(value: number): boolean {
  const stream = new BinaryOutputStream()
  stream.writeDouble(value)
  return String(doc.getBytes()).includes(String(stream.ba))
}

test('dice that fall one by one, and functions that are one curve for all who ask', () => {
  add(CFoncNVar, {
    nomCalcul: 'number',
    chaineCalcul: 'a+int((b-a+1)*rand(0))',
    nomsVariables: ['a', 'b'],
  })
  // A curve is a function whose calls at the same x agree within one draw. 'rand(0)*x' is one, as
  // its random slope is the same for everyone; 'int(6*rand(0))+1' is a die, and two calls of it
  // may show 2 and 5.
  const cases: [formula: string, isCurve: boolean][] = [
    ['int(6*rand(0))+1', false],
    ['1+int(x*rand(0))', false],
    ['si(rand(0)<x/10,1,0)', false],
    ['number(1,x)', false],
    ['number(0,1)+number(0,1)', false],
    ['int((2*x+1)*rand(0))-x', false],
    ['number(-x,x)', false],
    ['5*rand(x)', false],
    ['rand(0)*x', true],
    ['si(x<int(9*rand(0)),1,2)', true],
    ['si(x<number(1,9),1,2)', true],
    ['x+int(6*rand(0))', true],
    ['x-int(x+rand(0))', true],
    ['int(9*rand(0)-x)+2*x', true],
    ['int(x)*rand(0)', true],
    ['x-2*int((x+9*rand(0))/2)', true],
    ['int(5*rand(x))*x+1', true],
    ['gauche(rand(0)*x+1=3)', true],
    ['number(1,5)*x+number(0,7)', true],
  ]
  for (const [formula, isCurve] of cases) {
    f('f', formula)
    const calls = ['a', 'b'].map(name => calcul(name, 'f(5)'))
    // Two calls within one formula are tested too, not only calls from two objects: for a curve
    // the difference is exactly 0 in every draw.
    const both = calcul('c', 'f(5)-f(5)')
    // Sixty draws make a chance agreement negligible. In 'si(rand(0)<x/10,1,0)' at x = 5 both
    // results are equally likely, so a and b agree in one draw half of the time, but in all sixty
    // only about once in 2^60.
    const differs = Array.from({ length: 60 }, () => {
      compute(true)
      return calls[0].valeur !== calls[1].valeur || both.valeur !== 0
    })
    expect(differs.includes(true), formula).toBe(!isCurve)
    // Goes from the end, so that callers leave before the function they call and the indexes of
    // those still to be removed stay right. slice(1) keeps 'number', the first object, for the
    // formulas to come.
    for (const object of [...doc.listePr.col.slice(1)].reverse()) doc.listePr.remove(object.index)
  }
})

test('two dice fall in all ways, alike one time in six', () => {
  const die = f('die', 'x')
  const dice = ['a', 'b'].map(name => calcul(name, 'die(0)'))
  // The calls were parsed while die was still plain x. Whether they throw separately must follow
  // from the formula that the function has now, not from the one it had when the calls were made.
  giveFormula2Calc(doc.listePr, die, 'int(6*rand(0))+1')
  const counts = new Map<string, number>()
  for (let k = 0; k < 3600; k++) {
    compute(true)
    const both = dice.map(({ valeur }) => valeur).join()
    counts.set(both, (counts.get(both) ?? 0) + 1)
  }
  expect(counts.size).toBe(36)
  // Each of the 36 ordered pairs is expected 3600 / 36 = 100 times, with a spread of about 10, so
  // 170 is out of reach for fair dice. If both calls shared a throw, there would be 6 pairs of
  // about 600 each.
  expect(Math.max(...counts.values())).toBeLessThan(170)
})

test('who calls a random function beside others has nothing to do with what these see', () => {
  f('u', 'rand(0)')
  const line = f('line', 'rand(0)*x+u(0)')
  add(CDerivee, { nomCalcul: "line'", fonctionAssociee: line })
  const walk = f('w', 'x+u(0)')
  const a = calcul('a', 'u(0)')
  calcul('b', 'u(0)+u(0)')
  calcul('c', 'somme(u(0),k,1,5,1)')
  const [start, end, slope] = ['line(0)', 'line(1)', "line'(3)"].map((text, k) =>
    calcul(`line${k}`, text),
  )
  for (const nomCalcul of ['v', 'w1'])
    add(CSuiteRec, {
      nomCalcul,
      fonctionAssociee: walk,
      nombreTermes: new CValeur(doc.listePr, 9),
    })
  compute(true)
  // For one curve r*x + u the difference line(1) - line(0) is the slope r, whatever u is. The
  // derivative at 3 must give the same r, so both calls and the derivative have to see the same
  // throws.
  expect(end.valeur - start.valeur).toBeCloseTo(slope.valeur)
  // Older versions of the program read it, and wrote what all calls saw.
  expect(isInFile(a.valeur)).toBe(true)
  // Each act works on the figure that the earlier ones left, so their order matters: once 'new'
  // stands at the end, behind v and w1, the first walk is the third from the end. The names listed
  // are those that the act itself adds, renames or removes.
  const acts: [string, readonly string[], () => void][] = [
    ['nothing', [], () => {}],
    ['another call', ['new'], () => calcul('new', 'u(0)')],
    [
      'the first has another name',
      ['a', 'z'],
      () => {
        a.donneNom('z')
        doc.listePr.initialiseDependances()
      },
    ],
    ['the first is gone', ['z'], () => doc.listePr.remove(doc.listePr.indexOf(a))],
    ['the first walk is gone', ['v'], () => doc.listePr.remove(doc.listePr.col.length - 3)],
  ]
  for (const [label, own, act] of acts) {
    const before = shown()
    act()
    doc.listePr.updateIndexes()
    compute()
    const now = shown()
    // Taken from both sides, since such a name is missing either before or after the act. All
    // other values must be equal to the last digit.
    for (const name of own) {
      delete before[name]
      delete now[name]
    }
    expect(now, label).toEqual(before)
    expect(shown(reopened()), label).toEqual(shown())
  }
})

test('a random coordinate has nothing to do with what else is called', () => {
  const rep = addFrame()
  const half = f('h', 'x/2')
  for (const name of ['u', 'v']) f(name, 'rand(0)')
  const formula = (text: string) => CalcParser.parse(text, doc.listePr, null)
  const at = (...coordinates: [abs: string, ord: string]) => {
    const [abs, ord] = coordinates.map(text => new CValeur(doc.listePr, formula(text)))
    return add(CPointDansRepere, { rep, abs, ord })
  }
  // These stand before the two points under test and call random functions as well, so that
  // removing them would show if draws were dealt out by position or by count.
  const others = [at('2', 'h(2)'), at('v(0)', '1')]
  const [first, second] = [at('u(0)', 'u(0)'), at('u(0)', 'u(0)')]
  compute(true)
  // The abscissa of the first point is left out because the last act types it as 1; its ordinate,
  // which has a draw of its own, must still not move.
  const places = () => [first.y, second.x, second.y]
  const drawn = places()
  expect(new Set(drawn).size).toBe(3)
  const acts: [string, () => void][] = [
    ['a function is a die now', () => Object.assign(half, { calcul: formula('int(9*rand(0))') })],
    ['the other points are gone', () => detruitDependants(doc.listePr, ...others)],
    ['the first one is typed', () => Object.assign(first, { abs: new CValeur(doc.listePr, 1) })],
  ]
  for (const [label, act] of acts) {
    act()
    doc.listePr.initialiseDependances()
    compute()
    expect(places(), label).toEqual(drawn)
  }
  // The second takes the place of the first: it goes there at once, not when the figure is opened again.
  detruitDependants(doc.listePr, first)
  const { x, y } = second
  compute()
  expect([second.x, second.y]).toEqual([x, y])
})

test('a tangent has the coefficients of its curve, a line those of its equation when read again', () => {
  const nomsVariables = ['a', 'x']
  add(CFoncNVar, { nomCalcul: 'g', chaineCalcul: 'a*x^2+int(99*rand(0))*x', nomsVariables })
  add(CDerivee, { nomCalcul: "h'", fonctionAssociee: f('h', 'g(3,x)') })
  // With c for the random coefficient, h(x) = 3x^2 + c*x, so h'(5) = 30 + c, and (h(6) - h(4)) / 2
  // = (108 + 6c - 48 - 4c) / 2 = 30 + c. The result is 0 only if the derivative and both calls see
  // the same c.
  const slope = calcul('s', "h'(5)-h(6)/2+h(4)/2")
  const rep = addFrame()
  f('u', '1+rand(0)')
  // Both coefficients lie between 1 and 2, so the equation is that of a line for every draw. The
  // direction depends on their ratio and would change if either were drawn again on reading.
  const equation = CalcParser.parse('u(0)*x+u(0)*y=1', doc.listePr, ['x', 'y'])
  const { index, vect } = add(CDroiteParEq, { rep, equation })
  compute(true)
  expect(slope.valeur).toBeCloseTo(0)
  expect((reopened().listePr.col[index] as CDroiteParEq).vect).toEqual(vect)
})
