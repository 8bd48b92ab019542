import { beforeAll, expect, test } from 'vitest'
import { giveFormula2, syntaxValidation } from '../../calculation/language/CalcParser'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { CPointBase } from '../../objects/geometry/points'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import fr from '../../texts/base/fr'
import { createSvgElement } from '../base/dom'
import { setBaseTexts } from '../base/texts'
import { WindowSize } from '../base/values'
import { CKorvantixDoc } from '../figure/CKorvantixDoc'
import type { CElementBase } from './CElementBase'
import { afficheTout, update } from './listDisplay'
import * as fields from './listFields'
import { create } from './record'

beforeAll(() => setBaseTexts(fr))

test('host pages check, fill and visit the formula fields of a figure', async () => {
  const svg = createSvgElement('svg', { id: 'fig', width: 400, height: 300 })
  document.body.append(svg)
  const doc = new CKorvantixDoc('fig')
  Object.assign(doc, { svg, dimf: new WindowSize(400, 300) })
  const { listePr: list } = doc
  for (const nomCalcul of ['a', 'b', 'c']) {
    const calculAssocie = create(CCalcul, list, { nomCalcul, chaineCalcul: '1+1' })
    list.add(calculAssocie)
    list.add(
      create(CEditeurFormule, list, { calculAssocie, xNom: 50, yNom: 50, enTete: nomCalcul }),
    )
  }
  list.add(create(CPointBase, list, { x: 60, y: 60 }))
  list.positionneFull(false, doc.dimf)
  await afficheTout(list)
  // Nothing that the figure draws lies over a field.
  expect(svg.lastElementChild?.querySelector('input')?.id).toBe('figc')
  const focused = () => (document.activeElement as HTMLInputElement).id

  expect([fields.fieldsValidation(list), fields.getFieldValue(list, 'b')]).toEqual([true, '1+1'])
  expect([fields.getFieldValue(list, 'x'), fields.fieldValidation(list, 'x')]).toEqual([
    'error',
    false,
  ])
  fields.setEditorValue(list, 'b', '')
  fields.setEditorValue(list, 'c', '2+')
  expect(['a', 'b', 'c'].map(name => fields.fieldValidation(list, name))).toEqual([
    true,
    false,
    false,
  ])
  expect(fields.fieldsValidation(list)).toBe(false)
  const visited = [
    fields.activateFirstEmptyField,
    fields.activateFirstInvalidField,
    fields.activateFirstInvalidOrEmptyField,
  ].map(activate => {
    activate(list)
    return focused()
  })
  expect(visited).toEqual(['figb', 'figc', 'figb'])
  fields.setEditorValue(list, 'b', '3')
  fields.activateFirstInvalidOrEmptyField(list)
  expect(focused()).toBe('figc')
  fields.setEditorsEmpty(list)
  expect(fields.getFieldValue(list, 'c')).toBe('')
  // Nobody could type into a hidden one.
  const hidden = fields.getField(list, 'a') as CElementBase as CEditeurFormule
  hidden.cache()
  fields.activateFirstEmptyField(list)
  expect(focused()).toBe('figb')
  hidden.montre()
  // It comes and goes with the point that it hangs on.
  const isSeen = async (existe: boolean) => {
    hidden.existe = existe
    await update(list)
    return document.getElementById('figa')?.checkVisibility({ visibilityProperty: true })
  }
  expect([await isSeen(false), await isSeen(true)]).toEqual([false, true])
  expect((list.col[0] as CCalcul).chaineCalcul).toBe('1+1')
  fields.setEditorValue(list, 'a', '7')
  expect(fields.fieldsValidation(list)).toBe(true)
  expect((list.col[0] as CCalcul).rendValeur()).toBe(7)

  // A formula uses what stands before it, and neither itself nor what follows, whoever gives it.
  const accepted = [...'abc'].map(name => {
    const formula = `${name}+1`
    fields.setEditorValue(list, 'b', formula)
    return [
      fields.fieldValidation(list, 'b'),
      syntaxValidation(list, 'b', formula),
      giveFormula2(list, 'b', formula),
    ]
  })
  expect(accepted).toEqual([true, false, false].map(is => [is, is, is]))
})
