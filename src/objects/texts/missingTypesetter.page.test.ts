import { expect, test, vi } from 'vitest'
import { createSvgElement } from '../../kernel/base/dom'
import { displayQueue } from '../../kernel/base/queue'
import { setUiLanguage } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { afficheTout, setReady4Typesetting, update } from '../../kernel/model/listDisplay'
import { create } from '../../kernel/model/record'
import { CPointBase } from '../geometry/points'
import { CCommentaire } from './CCommentaire'
import { CLatex } from './CLatex'

test('a figure without its typesetter says so, shows the rest, and its formulas once they can be', async () => {
  setUiLanguage('en')
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true })
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  Object.assign(globalThis, { typesetterBase: `${location.origin}/nowhere` })
  const svg = createSvgElement('svg', { id: 'fig', width: 300, height: 200 })
  const holder = document.createElement('div')
  holder.append(svg)
  document.body.append(holder)
  const doc = new CKorvantixDoc('fig')
  Object.assign(doc, { svg, dimf: new WindowSize(300, 200) })
  const { listePr: list } = doc
  const point = create(CPointBase, list, { x: 10, y: 10 })
  const formula = create(CLatex, list, { xNom: 50, yNom: 50, chaineCommentaire: '\\frac{a}{b}' })
  const comment = create(CCommentaire, list, { xNom: 50, yNom: 90, chaineCommentaire: '$x^2$' })
  for (const object of [formula, comment, point]) list.add(object)
  list.positionneFull(false, doc.dimf)
  setReady4Typesetting(list)
  await afficheTout(list)

  expect([formula, comment].map(({ g }) => g?.textContent)).toEqual(['\\frac{a}{b}', '$x^2$'])
  expect([...holder.querySelectorAll('p.error')].map(p => p.textContent)).toEqual([
    'Formulas are shown as typed: the typesetter could not be loaded.',
  ])
  point.x = 120
  await update(list)
  expect(point.g?.getAttribute('cx')).toBe('120')
  expect(doc.getBytes().length).toBeGreaterThan(200)

  Object.assign(globalThis, { typesetterBase: undefined })
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  await expect.poll(() => holder.querySelector('p.error')).toBe(null)
  // A browser would answer with the failure where the same address is asked for again.
  const asked = performance.getEntriesByType('resource').map(({ name }) => name)
  expect(asked.some(name => name.endsWith('/startup.js?2'))).toBe(true)
  await displayQueue('fig').idle()
  expect([formula, comment].map(({ g }) => g?.querySelectorAll('path').length)).toEqual([1, 1])
  quiet.mockRestore()
})
