/*
 * Checks that isLeftByRounding tells a result that should be 0 from one that is truly small. Both
 * tests build a figure with Recipe, list formulas of the two kinds, compute the whole figure once
 * and compare the answers in the order of the list. The first goes through calculations alone, the
 * second through functions, sequences, matrices, measures and a variable.
 */
import { expect, test } from 'vitest'
import { WindowSize } from '../../kernel/base/values'
import { CRepere } from '../../objects/geometry/frame'
import { Recipe } from '../../player/figures/Recipe'
import { CFonc } from './CCalcul'
import { CVariableBornee } from './CVariableBornee'
import { CMatrice } from './matrices'
import { CLongueur, CMesureX } from './measures'
import { isLeftByRounding } from './roundings'
import { CSuiteRec } from './sequences'

test('what rounding leaves of 0 is told from a small quantity, also through other values', () => {
  const r = new Recipe('degree')
  r.calculation('power', '230*16*cos(90)')
  r.calculation('photon', '6.626*10^(-34)*3*10^8/(121.6*10^(-9))')
  r.calculation('v0', '10^(-20)')
  // A chain of 1999 products, each using the one before: v1999 is about 7.4*10^(-20), smaller than
  // many rounding errors, yet a true quantity, as no step takes nearly equal numbers from each
  // other.
  for (let k = 1; k < 2000; k++) r.calculation(`v${k}`, `v${k - 1}*1.001`)
  const rests = ['230*16*cos(90)', '3600*power', '(0.1+0.2-0.3)*1.19', '19.99*1.2-23.988']
  // 1-0.99999999 is a difference too, but its 10^(-8) stands far above the shifts of about
  // 10^(-13) given to its two numbers, so it changes by much less than a thousandth.
  const small = ['photon/2', '1.2*10^(-15)*56^(1/3)', '1-0.99999999', 'v1999']
  const values = [...rests, ...small].map((formula, i) => r.calculation(`value${i}`, formula))
  r.list.positionneFull(false, new WindowSize(900, 700))
  expect(values.map(isLeftByRounding)).toEqual([
    ...rests.map(() => true),
    ...small.map(() => false),
  ])
})

test('so it is where the numbers are those of functions, sequences, matrices and measures', () => {
  const r = new Recipe()
  const f = (nomCalcul: string, formula: string) =>
    r.add(CFonc, { nomCalcul, calcul: r.formula(formula, ['x']) })
  const sequence = (nomCalcul: string, fonctionAssociee: CFonc, first: string) =>
    r.add(CSuiteRec, {
      nomCalcul,
      fonctionAssociee,
      premierTerme: r.value(first),
      nombreTermes: r.value('70'),
    })
  const matrix = (nomCalcul: string, ...row: string[]) =>
    r.add(CMatrice, { nomCalcul, tabVal: [row.map(term => r.value(term))] })
  f('tank', '0.1+0.2-0.3+x')
  f('energy', '6.626*10^(-34)*3*10^8/x')
  // The terms 0.3, 0.2, 0.1 lead to u(3), which would be 0 in exact arithmetic and is only what
  // three subtractions leave. In contrast w(60) is 2^(-60), got by halving alone.
  sequence('u', f('less', 'x-0.1'), '0.3')
  sequence('w', f('half', 'x/2'), '1')
  sequence('walk', f('onwards', 'x+rand(0)'), '0')
  matrix('A', '0.1', '0.3')
  matrix('B', '1', '9.1*10^(-31)')
  const points = [0, 40, 40 + 1e-14].map((x, i) => r.point(x, 0, { nom: 'OIP'[i] }))
  r.list.pointeurLongueurUnite = r.add(CLongueur, { point1: points[0], point2: points[1] })
  r.add(CLongueur, { point1: points[1], point2: points[2] })
  r.add(CVariableBornee, { nomCalcul: 'mass', valeur: 1.7e-27 })
  const [o, i] = points
  const frame = { o, i, j: r.point(0, 40) }
  // The same kind of measure in two frames: place is near 0 because its point almost falls on the
  // origin, while radius is small because the unit of its frame is.
  for (const [nomCalcul, unit, pointMesure] of [
    ['place', '1', r.point(1e-14, 0)],
    ['radius', '5.3*10^(-11)', i],
  ] as const) {
    const repereAssocie = r.add(CRepere, { ...frame, uniteX: r.value(unit), uniteY: r.value(unit) })
    r.add(CMesureX, { nomCalcul, repereAssocie, pointMesure })
  }
  const rests = ['tank(0)', 'u(3)', '3*A(1,1)-A(1,2)', 'IP/2', 'place/2']
  const small = [
    'energy(5*10^(-7))',
    'w(60)',
    'walk(60)*10^(-9)',
    'B(1,2)',
    'OI*10^(-12)',
    'mass/2',
    'radius/9',
  ]
  const values = [...rests, ...small].map((formula, i) => r.calculation(`value${i}`, formula))
  r.list.positionneFull(false, new WindowSize(900, 700))
  expect(values.map(value => value.existe && isLeftByRounding(value))).toEqual([
    ...rests.map(() => true),
    ...small.map(() => false),
  ])
})
