/*
 * Checks which ranges, steps and sizes the `verify` functions of several dialogs accept, and which
 * field they blame for a wrong one. The forms are never shown: each test hands `verify` a plain
 * object of answers, as numbers or as `CValeur`, just as that form expects them. An answer of null
 * means that all is well; otherwise its second item is the name of the field at fault, and the
 * tests compare mostly that. One `list` serves as the owner of the values, while the test of
 * repeated constructions builds a figure of its own.
 */
import { expect, test } from 'vitest'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { construit } from '../editing/userConstructions'
import type { CPrototype } from '../kernel/figure/CPrototype'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CMacroModificationVariable } from '../objects/macros/valueMacros'
import { Recipe } from '../player/figures/Recipe'
import { iterationForm, recursionForm } from './constructionMacroForms'
import { gridForm } from './frameForms'
import { boundsForm } from './macroForms'
import { randomMatrixForm } from './matrixForms'
import { variableForm, variableValueForm } from './numberForms'
import { sliderForm } from './sliderForm'

const list = new CListeObjets()
const value = (x: number) => new CValeur(list, x)
/**
 * The type `never` fits every parameter, so a test can give just the answers that a check reads
 * and leave out the rest of the form.
 */
const entered = (values: object) => values as never

test('a step can be as long as the range, wherever that begins', () => {
  const variableAssociee = create(CVariableBornee, list, { existe: true })
  // Ends are counted in whole tenths and divided afterwards, which gives each pair the rounding
  // errors of real input. From 0.1 to 0.3 the step is 0.2, yet 0.3 - 0.1 gives
  // 0.19999999999999998, so a check that compares exactly would refuse it.
  for (let least = -20; least < 20; least++)
    for (let most = least + 1; most <= 20; most++) {
      const [min, max, step] = [least, most, most - least].map(tenths => tenths / 10)
      const bounds = { valeurMini: min, valeurMaxi: max, valeurPas: step, valeur: min }
      expect(variableForm.verify?.(entered(bounds), entered({}))).toBe(null)
      const formulas = {
        valMin: value(min),
        valMax: value(max),
        valPas: value(step),
        valAct: value(min),
      }
      expect(boundsForm.verify?.(entered(formulas), entered({}))).toBe(null)
      // The button gets the same four values as the form, so that what the dialog accepts can also
      // be carried out.
      const button = create(CMacroModificationVariable, list, { variableAssociee, ...formulas })
      button.positionne(false, entered({}))
      expect(button.executionPossible()).toBe(true)
      // Without `stepped` the ends need not be whole, and only the marks have to fill the range.
      const marks = { graduated: true, graduation: value(step) }
      const slider = { least: value(min), most: value(max), ...marks }
      expect(sliderForm.verify?.(entered(slider), entered({}))).toBe(null)
      // The lines of a grid fill its other range too.
      for (const [axis, other] of ['xy', 'yx']) {
        // Three steps of 1.1 make 3.3, although 3.3 / 1.1 falls just short of 3 in floating point.
        const ends = { min: value(0), max: value(3.3), step: value(1.1) }
        const parts = { min: formulas.valMin, max: formulas.valMax, step: formulas.valPas }
        const grid = Object.entries(parts).flatMap(([part, number]) => [
          [`quad${axis}${part}`, number],
          [`quad${other}${part}`, ends[part as keyof typeof ends]],
        ])
        expect(gridForm.verify?.(entered(Object.fromEntries(grid)), entered({}))).toBe(null)
      }
    }
})

// The last column says which number is wrong, in words that the test translates into the field
// names of both forms. The rows cover an empty and a reversed range, a step that is zero, negative
// or longer than the range, and a value beyond either end.
test.each([
  [0, 0, 1, 0, 'most'],
  [3, 0, 1, 1, 'most'],
  [0, 3, 0, 1, 'step'],
  [0, 3, -1, 1, 'step'],
  [0, 3, 4, 1, 'step'],
  [0, 3, 1, 4, 'now'],
  [0, 3, 1, -1, 'now'],
])('a variable from %d to %d by %d at %d has a wrong %s', (min, max, by, now, wrong) => {
  const bounds = { valeurMini: min, valeurMaxi: max, valeurPas: by, valeur: now }
  const [valMin, valMax, valPas, valAct] = [min, max, by, now].map(value)
  // When a form finds no fault its answer is null, and the empty array turns that into an
  // undefined name, which fails the comparison below.
  const [, ofVariable] = variableForm.verify?.(entered(bounds), entered({})) ?? []
  const [, ofButton] =
    boundsForm.verify?.(entered({ valMin, valMax, valPas, valAct }), entered({})) ?? []
  const parts = { most: ['valeurMaxi', 'valMax'], step: ['valeurPas', 'valPas'] } as const
  expect([ofVariable, ofButton]).toEqual(
    wrong in parts ? parts[wrong as 'most'] : ['valeur', 'valAct'],
  )
  // Whoever may only give it a value meets its bounds, too.
  if (wrong === 'now') {
    // Here the bounds come from the object being edited, and the answers supply the value to be
    // tested against them.
    const object = create(CVariableBornee, list, bounds)
    expect(variableValueForm.verify?.(entered(bounds), entered({ object }))?.[1]).toBe('valeur')
  }
})

// Besides empty and reversed ranges and a step of zero, these are steps that do not fill the
// range: 3 is no multiple of 2, and 5 is longer than 3.
test.each([
  [0, 0, 1],
  [3, 0, 1],
  [0, 3, 0],
  [0, 3, 2],
  [0, 3, 5],
])('no grid has lines from %d to %d by %d', (...wrong) => {
  // Each part carries its bad number and a good one from the range 0 to 3 by 1.
  const parts = ['min', 'max', 'step'].map((part, i) => [
    part,
    value(wrong[i]),
    value([0, 3, 1][i]),
  ])
  // One axis is wrong at a time while the other stays good, so the answer has to name the right
  // axis. It is the `min` field that is blamed, even where only the step is wrong.
  for (const [axis, other] of ['xy', 'yx']) {
    const grid = parts.flatMap(([part, bad, good]) => [
      [`quad${axis}${part}`, bad],
      [`quad${other}${part}`, good],
    ])
    const answer = gridForm.verify?.(entered(Object.fromEntries(grid)), entered({}))
    expect(answer?.[1]).toBe(`quad${axis}min`)
  }
})

// Stepped sliders need whole ends and a step that fills the range, but 2.9999999999999996 still
// counts as 3. From 0 to 2.5 by 0.5 the step would fit five times, and it is the end that is
// refused.
test.each([
  [0, 3, 0.1, null],
  [1, 10, 3, null],
  [0, 2.9999999999999996, 1, null],
  [0, 3, -1, 'step'],
  [0, 3, 2, 'step'],
  [0, 3, 0, 'step'],
  [0, 2.5, 0.5, 'most'],
  [0.5, 3, 0.5, 'least'],
  [3, 3, 1, 'least'],
  [3, 0, 1, 'least'],
])('a slider from %d to %d by %d', (from, to, by, wrong) => {
  const [least, most, step] = [from, to, by].map(value)
  const answer = sliderForm.verify?.(entered({ least, most, stepped: true, step }), entered({}))
  // A null answer gives undefined here, which has to become null again to match the table.
  expect(answer?.[1] ?? null).toBe(wrong)
})

// Without steps the ends may be fractions or run backwards, and only equal ends are refused. Marks
// by 1 fit the distance of -3 from 3 to 0, whereas marks by 2 do not fit 3.
test.each([
  [0.5, 3, 0.5, null],
  [3, 0, 1, null],
  [3, 3, 1, 'least'],
  [0, 3, 2, 'graduation'],
])('a slider from %d to %d without steps, but with marks by %d', (from, to, by, wrong) => {
  const [least, most, graduation] = [from, to, by].map(value)
  const marked = { least, most, graduated: true, graduation }
  expect(sliderForm.verify?.(entered(marked), entered({}))?.[1] ?? null).toBe(wrong)
})

// Rows on both sides of each limit: 400 × 250 = 100,000 numbers pass and 401 × 250 = 100,250 do
// not, and a `max` of 1000 passes where 1001 does not.
test.each([
  [10, 10, -5, 5, null],
  [400, 250, 0, 1000, null],
  [401, 250, 0, 1, 'lignes'],
  [1, 1, 5, 4, 'max'],
  [1, 1, 0, 1001, 'max'],
])('%d × %d random numbers from %d to %d', (lignes, colonnes, min, max, wrong) => {
  const answers = { lignes, colonnes, min: value(min), max: value(max) }
  expect(randomMatrixForm.verify?.(entered(answers), entered({}))?.[1] ?? null).toBe(wrong)
})

test('a construction is repeated as long as its results can be sources again, and a figure has room', () => {
  const r = new Recipe()
  const [point1, point2, other] = [r.point(0, 0), r.point(9, 0), r.point(0, 9)]
  const middle = r.add(CMilieu, { point1, point2 })
  const quarter = r.add(CMilieu, { point1, point2: middle })
  const eighth = r.add(CMilieu, { point1, point2: quarter })
  // All have the same two sources except `ofThree`, which has three; `one`, `two` and `three` are
  // named after how many results they give.
  const one = construit(r.list, [point1, point2], [middle])
  const two = construit(r.list, [point1, point2], [middle, quarter])
  const three = construit(r.list, [point1, point2], [middle, quarter, eighth])
  const ofThree = construit(r.list, [point1, point2, other], [middle, r.segment(other, middle)])
  const about = entered({ list: r.list, object: null, makesPoints: true })
  const iterated = (proto: CPrototype, nbIter: number, nbSourcesPourIter: number) =>
    iterationForm.verify?.(entered({ proto, nbIter, nbSourcesPourIter }), about)?.[1] ?? null
  // Each time it adds two points, and says by itself that it was applied.
  expect([iterated(two, 83_333, 0), iterated(two, 83_334, 0)]).toEqual([null, 'nbIter'])
  // With two sources but a single result, `one` can be repeated only if one source stays in place
  // for the next round.
  expect([iterated(one, 9, 0), iterated(one, 9, 1)]).toEqual(['nbSourcesPourIter', null])
  const nested = (tableProto: readonly CPrototype[], nbImp: number) => {
    const answers = { tableProto, nbImp, pasRec: 1, nbSourcesPourIter: 1 }
    return recursionForm.verify?.(entered(answers), about)?.[1] ?? null
  }
  expect([nested([two, two, two], 2), nested([two, two], 3)]).toEqual([null, 'tableProto'])
  // In each list the first construction would do, but the second differs: `one` gives a single
  // result, and `ofThree` starts from three sources.
  expect([nested([two, one], 2), nested([three, ofThree], 2)]).toEqual([null, 'tableProto'])
})
