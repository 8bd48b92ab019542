import { expect, test } from 'vitest'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CMacroModificationVariable } from '../objects/macros/valueMacros'
import { gridForm } from './frameForms'
import { boundsForm } from './macroForms'
import { variableForm } from './numberForms'
import { sliderForm } from './sliderForm'

const list = new CListeObjets()
const value = (x: number) => new CValeur(list, x)
const entered = (values: object) => values as never

test('a step can be as long as the range, wherever that begins', () => {
  const variableAssociee = create(CVariableBornee, list, { existe: true })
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
      const button = create(CMacroModificationVariable, list, { variableAssociee, ...formulas })
      button.positionne(false, entered({}))
      expect(button.executionPossible()).toBe(true)
      const marks = { graduated: true, graduation: value(step) }
      const slider = { least: value(min), most: value(max), ...marks }
      expect(sliderForm.verify?.(entered(slider), entered({}))).toBe(null)
      // The lines of a grid fill its other range too.
      for (const [axis, other] of ['xy', 'yx']) {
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

test.each([
  [0, 3, 0.1, null],
  [1, 10, 3, null],
  [0, 2.9999999999999996, 1, null],
  [0, 3, -1, 'step'],
  [0, 3, 2, 'step'],
  [0, 3, 0, 'step'],
  [0, 2.5, 0.5, 'most'],
])('a slider from %d to %d by %d', (from, to, by, wrong) => {
  const [least, most, step] = [from, to, by].map(value)
  const answer = sliderForm.verify?.(entered({ least, most, stepped: true, step }), entered({}))
  expect(answer?.[1] ?? null).toBe(wrong)
})
