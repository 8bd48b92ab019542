/*
 * Checks recursive sequences over real and complex numbers: which terms they get, where they stop,
 * how formulas read them and what becomes of random terms. Every object goes through add(), which
 * puts it into a new figure and computes it at once, so an object must be added before those whose
 * formulas name it. Most cases stand in tables that give the formula, the count, the first terms
 * and the terms expected.
 */
import { beforeEach, expect, test } from 'vitest'
import { BinaryInputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import '../../objects/registerAll'
import fr from '../../texts/base/fr'
import { CalcParser, ComplexCalcParser } from '../language/CalcParser'
import {
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from './CCalcul'
import { CValeur, CValeurComp } from './CValeur'
import { CVariableBornee } from './CVariableBornee'
import {
  CSuiteRec,
  CSuiteRec2,
  CSuiteRec3,
  CSuiteRecComplexe,
  CSuiteRecComplexe2,
  CSuiteRecComplexe3,
} from './sequences'

let doc: CKorvantixDoc

beforeEach(() => {
  setBaseTexts(fr)
  doc = new CKorvantixDoc('fig')
})

/** A new object of the figure, computed. */
function add<T extends CElementBase>(type: ClassOf<T>, definition: object): T {
  const object = create(type, doc.listePr, definition as never)
  doc.listePr.add(object)
  object.positionne(true, doc.dimf)
  return object
}

/**
 * The text is parsed against the figure as it is now, so value('n') needs an object n in the list
 * already, while value('10') needs nothing.
 */
const value = (text: string) => new CValeur(doc.listePr, CalcParser.parse(text, doc.listePr))
const affix = (text: string) =>
  new CValeurComp(doc.listePr, ComplexCalcParser.parse(text, doc.listePr))

test('random terms stay until drawn anew, and two walks by one function are not the same', () => {
  const fonctionAssociee = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x+rand(0)' })
  const walk = (nomCalcul: string) =>
    add(CSuiteRec, {
      nomCalcul,
      fonctionAssociee,
      nombreTermes: value('n'),
      premierTerme: value('0'),
    })
  const n = add(CVariableBornee, { nomCalcul: 'n', valeur: 20 })
  const walks = [walk('u'), walk('v')]
  // Leaves out term 0, which is given and not random, and takes the next 19 of each walk. The end
  // at 20 keeps the same terms in view when n grows to 30.
  const terms = () => walks.flatMap(({ valeurs }) => valeurs.slice(1, 20))
  // Turns the terms back into steps: 19 for each walk, the first counted from 0, where both walks
  // begin. All 2 * 19 = 38 must differ, so no step is repeated within a walk or shared between the
  // two.
  const steps = new Set(terms().map((term, k, all) => term - (k % 19 === 0 ? 0 : all[k - 1])))
  expect(steps.size).toBe(38)
  const before = terms()
  // Lengthening the walks and computing with false must add terms behind the old ones without
  // changing these.
  n.donneValeur(30)
  doc.listePr.positionne(false, doc.dimf)
  expect(terms()).toEqual(before)
  doc.listePr.positionne(true, doc.dimf)
  expect(terms().filter(term => before.includes(term))).toEqual([])
})

test('terms follow from those before, as far as they can be computed', () => {
  // Columns: type, formula, count, given terms and terms expected, null when the sequence does not
  // exist. A count of 2.4 is taken as 2. From 5, sqrt(n-1) gives 2, 1, 0 and then fails, so four
  // terms stay out of nine. With n^200 the term after 2^200 overflows and is left out.
  const cases: [ClassOf<CSuiteRec>, string, string, string[], number[] | null][] = [
    [CSuiteRec, '2*n', '4', ['1'], [1, 2, 4, 8]],
    [CSuiteRec, 'n', '2.4', ['5'], [5, 5]],
    [CSuiteRec, 'sqrt(n-1)', '9', ['5'], [5, 2, 1, 0]],
    [CSuiteRec, 'n^200', '9', ['2'], [2, 2 ** 200]],
    [CSuiteRec, 'n', '0', ['1'], null],
    [CSuiteRec, 'n', '100001', ['1'], null],
    [CSuiteRec, 'n', '3', ['1/0'], null],
    [CSuiteRec2, 'n+u', '5', ['0'], [0, 0, 1, 3, 6]],
    [CSuiteRec3, 'u+v+0*n', '6', ['1', '1'], [1, 1, 2, 3, 5, 8]],
    [CSuiteRec3, 'n+u-v', '4', ['1', '5'], [1, 5, 4, 0]],
    [CSuiteRec3, 'u', '2', ['1', '7'], [1, 7]],
    [CSuiteRec3, 'u', '1', ['1', '7'], null],
  ]
  for (const [type, formula, count, [first, second = '0'], terms] of cases) {
    // The names follow the order in which a sequence passes its arguments: the index first, then
    // the last term, then the one before. With n+u-v from 1 and 5, the next terms are 0+5-1 = 4
    // and 1+4-5 = 0.
    const names = { CSuiteRec: 'n', CSuiteRec2: ['n', 'u'], CSuiteRec3: ['n', 'u', 'v'] }
    const u = add(type, {
      nomCalcul: 'u',
      fonctionAssociee: add<CCalcul>(type === CSuiteRec ? CFonc : CFoncNVar, {
        nomCalcul: 'f',
        chaineCalcul: formula,
        nomsVariables: names[type.className as keyof typeof names],
      }),
      nombreTermes: value(count),
      premierTerme: value(first),
      ...(type === CSuiteRec3 && { deuxiemeTerme: value(second) }),
    })
    const label = `${type.className} ${formula} ${count}`
    expect(u.existe ? u.valeurs : null, label).toEqual(terms)
  }
})

test('formulas read the terms that there are, also after the figure has been saved', () => {
  const f = add(CFonc, { nomCalcul: 'f', chaineCalcul: '2*x' })
  const premierTerme = value('1')
  add(CSuiteRec, { nomCalcul: 'u', fonctionAssociee: f, nombreTermes: value('10'), premierTerme })
  // Ten terms have the ranks 0 to 9, so u(9) = 2^9 = 512 is the last one. The others fail: one
  // past the end, one below 0 and one that is not whole.
  const texts = ['u(9)', 'u(10)', 'u(-1)', 'u(2.5)']
  for (const text of texts) add(CCalcul, { nomCalcul: 'c', chaineCalcul: text })
  // The function and the sequence stand at 0 and 1, so the object at 2 is the calculation of u(9).
  expect((doc.listePr.col[2] as CCalcul).chaineLatex()).toBe('u_{9}')
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  again.listePr.positionne(false, again.dimf)
  for (const { listePr } of [doc, again]) {
    const shown = (listePr.col.slice(2) as CCalcul[]).map(c => (c.existe ? c.valeur : null))
    expect(shown).toEqual([512, null, null, null])
  }
})

test('complex sequences', () => {
  // Each sequence asks for four terms. 1/(u-i) from i divides by 0 at once, and (i*u)^200 from 100
  // overflows, so only the given term stays. In the last case the terms are i+i*1+0 = 2i and then
  // 2i+i*i+1 = 2i again.
  const cases: [ClassOf<CSuiteRecComplexe>, string, string[] | string, string[], string[]][] = [
    [CSuiteRecComplexe, 'i*u', 'u', ['1'], ['1', '0+1i', '-1', '0-1i']],
    [CSuiteRecComplexe, '1/(u-i)', 'u', ['i'], ['0+1i']],
    [CSuiteRecComplexe, '(i*u)^200', 'u', ['100'], ['100']],
    [CSuiteRecComplexe2, 'u+n*i', ['n', 'u'], ['1'], ['1', '1', '1+1i', '1+3i']],
    [CSuiteRecComplexe3, 'u+i*v+n', ['n', 'u', 'v'], ['1', 'i'], ['1', '0+1i', '0+2i', '0+2i']],
  ]
  for (const [type, chaineCalcul, nomsVariables, [first, second], terms] of cases) {
    const functions = typeof nomsVariables === 'string' ? CFoncComplexe : CFoncComplexeNVar
    const u = add(type, {
      nomCalcul: 'u',
      fonctionAssociee: add<CCalcul>(functions, { nomCalcul: 'f', chaineCalcul, nomsVariables }),
      nombreTermes: value('4'),
      premierTerme: affix(first),
      ...(second && { deuxiemeTerme: affix(second) }),
    })
    expect(u.valeurs.map(String), `${type.className} ${chaineCalcul}`).toEqual(terms)
  }
  const read = (chaineCalcul: string) => {
    const { existe, resultatComplexe: z } = add(CCalculComplexe, { nomCalcul: 'c', chaineCalcul })
    return existe ? `${z}` : null
  }
  // All five sequences are named u; -1 is term 2 of the first, which goes 1, i, -1, -i. An index
  // with an imaginary part and one past the last term give no value.
  expect(['u(2)', 'u(1+i)', 'u(4)'].map(read)).toEqual(['-1', null, null])
})
