import { expect, test, vi } from 'vitest'
import { ObjectNatures } from '../kernel/base/kinds'
import { addTexts, setBaseTexts, supportedLanguages } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CTransformation } from '../objects/display/transformations'
import { everything } from '../objects/everything'
import { editorTables } from '../player/parts'
import fr from '../texts/base/fr'
import { answers } from './answers'
import { getNom, getTypeName } from './describe/composedNames'
import { complementInfo } from './describe/transformations'
import { compHist, info, infoHist } from './descriptions'

test('no class answers as its base by accident', () => {
  const isDrawn = (object: CElementBase) => object.estDeNature(ObjectNatures.NTtObj)
  expect(answers(infoHist)).toMatchSnapshot('infoHist')
  expect(answers(info)).toMatchSnapshot('info')
  expect(answers(compHist)).toMatchSnapshot('compHist')
  expect(answers(getNom, isDrawn)).toMatchSnapshot('getNom')
  expect(answers(getTypeName, isDrawn)).toMatchSnapshot('getTypeName')
  expect(answers(complementInfo, o => o instanceof CTransformation)).toMatchSnapshot(
    'complementInfo',
  )
})

test('no description lacks a word in any language', async () => {
  const missing = vi.spyOn(console, 'warn')
  setBaseTexts(fr)
  const objects = everything().listePr.col
  for (const object of objects) Object.assign(object, { nom: 'A', nomCalcul: 'a' })
  for (const language of supportedLanguages) {
    addTexts((await editorTables[language]()).default)
    const told = [info, infoHist, compHist].flatMap(tell => objects.map(object => tell(object)))
    expect(told.filter(text => /undefined|null|\p{L} {2}|\n\n/u.test(text))).toEqual([])
  }
  expect(missing).not.toHaveBeenCalled()
})
