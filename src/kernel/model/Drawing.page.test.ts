import { expect, test } from 'vitest'
import { everything } from '../../objects/everything'
import { CPointBase } from '../../objects/geometry/points'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import base from '../../texts/base/en'
import { RgbaColor } from '../base/colors'
import { createSvgElement } from '../base/dom'
import { setBaseTexts } from '../base/texts'
import { WindowSize } from '../base/values'
import type { CElementGraphique, Description } from './CElementGraphique'
import { Drawing } from './Drawing'
import { isInPicture } from './listDisplay'
import { create } from './record'

test('what is drawn anew has nothing left of before, whatever either is', () => {
  setBaseTexts(base)
  const { listePr: list } = everything()
  for (const chaineCommentaire of ['a', 'a\nb\nc', 'a\n\nc', 'a#H(b)', '#G(a)', ''])
    list.add(create(CCommentaire, list, { chaineCommentaire }))
  list.positionneFull(false, new WindowSize(600, 400))
  const objects = list.col.filter(isInPicture) as CElementGraphique[]
  const svg = createSvgElement('svg')
  const named = ['A', 'A12', '(d12)'].map(nom => create(CPointBase, list, { nom }))
  const formulas = ['path', 'circle'].map(tag => createSvgElement(tag, { opacity: 0.5 }))
  const descriptions: readonly Description[] = [
    ...objects.map(object => object.description(svg, RgbaColor.white)),
    ...formulas.map(formula => (d: Drawing) => d.open('g').put(formula).close()),
    d => d.open('g').set('class', 'a').set('transform', 'scale(2)').close(),
    ...named.map(point => (d: Drawing) => point.dessineNom(d)),
  ]
  const drawn = (drawing: Drawing, describe: Description) => {
    describe(drawing)
    // So Chromium leaves an element that had a style.
    return drawing.root?.outerHTML.replaceAll(' style=""', '')
  }
  // What refers to a part of its own drawing does so by this number.
  const fresh = descriptions.map(describe => drawn(new Drawing(0), describe))
  expect(new Set(fresh).size).toBeGreaterThan(50)
  const reused = new Drawing(0)
  for (const [i, before] of descriptions.entries())
    for (const [k, describe] of descriptions.entries()) {
      before(reused)
      const found = drawn(reused, describe)
      if (found !== fresh[k])
        expect(found, `${objects[k] ?? k} after ${objects[i] ?? i}`).toBe(fresh[k])
    }
})
