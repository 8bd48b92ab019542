import { beforeEach, expect, test, vi } from 'vitest'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CDroiteAB } from '../../objects/geometry/lines'
import { CPointBase } from '../../objects/geometry/points'
import { CSegment } from '../../objects/geometry/segments'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { RgbaColor } from '../base/colors'
import { createSvgElement } from '../base/dom'
import { ObjectNatures } from '../base/kinds'
import { abortQueue } from '../base/queue'
import { type Rect, WindowSize } from '../base/values'
import { CKorvantixDoc } from '../figure/CKorvantixDoc'
import type { CListeObjets } from './CListeObjets'
import { procheDe } from './hitTest'
import {
  addTrace,
  addTraces,
  afficheTout,
  deleteTraces,
  initialiseTraces,
  redessine,
  update,
  updateDependants,
} from './listDisplay'
import { ProximityInfo } from './ProximityInfo'
import { create } from './record'

let doc: CKorvantixDoc
let list: CListeObjets
let svg: SVGSVGElement
let a: CPointBase
let b: CPointBase
let segment: CSegment

/** A named point, another point, and their segment above both. */
beforeEach(async () => {
  document.body.replaceChildren()
  svg = createSvgElement('svg', { id: 'fig', width: 300, height: 200 })
  document.body.append(svg)
  doc = new CKorvantixDoc('fig')
  Object.assign(doc, { svg, dimf: new WindowSize(300, 200) })
  list = doc.listePr
  a = create(CPointBase, list, { x: 10, y: 20, nom: 'A12', tag: 'start' })
  b = create(CPointBase, list, { x: 100, y: 20 })
  segment = create(CSegment, list, { point1: a, point2: b })
  for (const object of [a, b, segment]) list.add(object)
  list.positionne(false, doc.dimf)
  await afficheTout(list)
})

const ids = () => [...svg.children].map(child => child.id)

test('what disappears keeps its place in the drawing order', async () => {
  const shown = ids()
  expect(shown).toEqual(['fig#0', 'fig#0name', 'fig#1', 'fig#2'])
  expect(a.g?.getAttribute('data-kvx-tag')).toBe('start')
  const label = a.gname as SVGElement
  expect([label.textContent, label.querySelectorAll('tspan')[1].textContent]).toEqual(['A12', '12'])
  expect(a.empriseNom).toMatchObject({ x: expect.closeTo(12, -1), y: expect.closeTo(20, -1) })

  a.x = -50
  list.positionneDependantsDe(false, doc.dimf, a)
  await updateDependants(list, a)
  expect([a.g?.localName, svg.textContent]).toEqual(['g', ''])
  expect(a.distanceNom(a.xNom, a.yNom, 20)).toBe(-1)
  a.x = 30
  list.positionneDependantsDe(false, doc.dimf, a)
  await updateDependants(list, a)
  expect([a.g?.getAttribute('cx'), svg.textContent]).toEqual(['30', 'A12'])
  expect(ids()).toEqual(shown)
})

test('a drag writes what has changed, once, however many moves there were', async () => {
  const drawn = [...svg.querySelectorAll('*')]
  const written: string[] = []
  const observer = new MutationObserver(records => {
    for (const { target, attributeName: name } of records) {
      const element = target as SVGElement
      written.push(`${element.id} ${name}=${element.getAttribute(name ?? '')}`)
    }
  })
  observer.observe(svg, { attributes: true, childList: true, subtree: true })
  const redraws = new Set<unknown>()
  for (const x of [101, 102, 103]) {
    b.x = x
    list.positionneDependantsDe(false, doc.dimf, b)
    redraws.add(updateDependants(list, b))
  }
  expect(redraws.size).toBe(1)
  await [...redraws][0]
  await Promise.resolve()
  expect(written).toEqual(['fig#1 cx=103', 'fig#2 x2=103'])
  expect([...svg.querySelectorAll('*')]).toEqual(drawn)
})

test('hidden objects show where they are to be chosen from; removed ones never come back', async () => {
  segment.cache()
  await update(list)
  expect(segment.g?.localName).toBe('g')
  doc.masquesVisibles = true
  await update(list)
  expect(segment.g?.localName).toBe('line')
  // The solution of an exercise is not among them.
  const secret = create(CSegment, list, { point1: b, point2: a, masque: true })
  secret.secret = true
  list.add(secret)
  list.positionne(false, doc.dimf)
  await afficheTout(list, 3)
  expect(secret.g?.localName).toBe('g')
  const redraw = update(list)
  secret.removegElement(svg)
  list.remove(3)
  list.remove(2)
  segment.removegElement(svg)
  segment.existe = false
  await redraw
  expect(ids()).toEqual(['fig#0', 'fig#0name', 'fig#1'])
})

test('what shows an object once more is drawn anew with it', async () => {
  const double = create(CObjetDuplique, list, { elementDuplique: segment })
  list.add(double)
  list.positionne(false, doc.dimf)
  await afficheTout(list, 3)
  segment.donneCouleur(RgbaColor.red)
  await redessine(list, [segment])
  expect(double.g?.querySelector('line')?.style.stroke).toBe(segment.g?.style.stroke)
  expect(segment.g?.style.stroke).toContain('255, 0, 0')
})

test('a name goes as far from its point as it is dragged, its digits lower, until it is hidden', async () => {
  const { x, y, width, height } = a.empriseNom as Rect
  const reached = [-21, -19, 19, 21].map(away =>
    [
      [away, 0],
      [0, away],
    ].map(([dx, dy]) => a.distanceNom(x + width / 2 + dx, y + height / 2 + dy, 20)),
  )
  expect(reached).toEqual([
    [-1, -1],
    [0, 0],
    [0, 0],
    [-1, -1],
  ])
  a.decaleNom(30, -15)
  await update(list)
  expect(a.empriseNom).toMatchObject({ x: expect.closeTo(x + 30), y: expect.closeTo(y - 15) })
  const text = a.gname?.querySelector('text') as SVGTextElement
  expect(text.getStartPositionOfChar(1).y).toBeGreaterThan(text.getStartPositionOfChar(0).y)
  for (const [isHidden, shown] of [
    [true, ''],
    [false, 'A12'],
  ] as const) {
    a.nomMasque = isHidden
    await update(list)
    expect(svg.textContent).toBe(shown)
  }
})

test('of a name such as (d12) the digits alone are small and low', async () => {
  const line = create(CDroiteAB, list, { a, b, nom: '(d12)' })
  list.add(line)
  list.positionne(false, doc.dimf)
  await afficheTout(list, 3)
  const text = line.gname?.querySelector('text') as SVGTextElement
  const [open, letter, one, two, close] = [...'(d12)'].map((_, k) => {
    return [text.getStartPositionOfChar(k).y, Math.round(text.getExtentOfChar(k).height)]
  })
  expect([letter, close, two]).toEqual([open, open, one])
  expect([one[0] > open[0], one[1] < open[1]]).toEqual([true, true])
})

test('names are texts, not markup', async () => {
  a.donneNom('<img src=x onerror=alert(1)>')
  a.updateName(svg, true)
  const line = create(CDroiteAB, list, { a, b, nom: '(<b>1)' })
  list.add(line)
  list.positionne(false, doc.dimf)
  await afficheTout(list, 3)
  expect(svg.querySelectorAll('img, b')).toHaveLength(0)
  expect(svg.textContent).toBe('<img src=x onerror=alert(1)>(<b>1)')
})

test('listeners of host pages stay while an object is drawn anew', async () => {
  let clicks = 0
  a.cbmap = new Map([['click', () => clicks++]])
  a.resetEventListeners()
  a.cache()
  await update(list)
  a.montre()
  await update(list)
  a.g?.dispatchEvent(new MouseEvent('click'))
  expect([clicks, a.g?.getAttribute('pointer-events')]).toEqual([1, 'all'])
})

test('the oldest traces go; all go when the figure does not keep them', () => {
  const layer = createSvgElement('g')
  doc.gTraces = layer
  for (let i = 0; i <= 4000; i++) addTrace(list, createSvgElement('path', { id: `trace${i}` }))
  expect([layer.children.length, layer.firstElementChild?.id, list.nbTraces]).toEqual([
    4000,
    'trace1',
    4000,
  ])
  doc.modeTraceActive = true
  initialiseTraces(list)
  expect(list.nbTraces).toBe(4000)
  doc.modeTraceActive = false
  initialiseTraces(list)
  expect([layer.children.length, list.nbTraces]).toEqual([0, 0])
  for (let i = 0; i < 9; i++) {
    const large = createSvgElement('g')
    large.append(...Array.from({ length: 6000 }, () => createSvgElement('path')))
    addTrace(list, large)
  }
  expect(list.nbTraces).toBe(3)
})

test('a figure whose waiting work was given up can be redrawn', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  b.x = 150
  list.positionneDependantsDe(false, doc.dimf, b)
  const abandoned = updateDependants(list, b)
  abortQueue('fig')
  await abandoned
  quiet.mockRestore()
  expect(b.g?.getAttribute('cx')).toBe('100')
  await updateDependants(list, b)
  expect(b.g?.getAttribute('cx')).toBe('150')
})

test('what lies outside the window leaves no trace and answers no press', () => {
  doc.gTraces = createSvgElement('g')
  const text = create(CCommentaire, list, { chaineCommentaire: 'a text', pointLie: a })
  list.add(text)
  const met = (x: number) => {
    a.placeEn(x, 50)
    b.placeEn(x, 90)
    list.positionne(false, doc.dimf)
    deleteTraces(list)
    addTraces(list, [a, segment, text])
    const near = procheDe(list, ObjectNatures.NTtObj, { x: x + 5, y: 52 }, new ProximityInfo())
    return [list.nbTraces, near]
  }
  expect([met(4), met(-4)]).toEqual([
    [3, 3],
    [0, 0],
  ])
})

test('traces go when the figure is moved or zoomed, though it keeps them', () => {
  doc.gTraces = createSvgElement('g')
  doc.modeTraceActive = true
  for (const change of [() => list.translateDe(5, 0), () => list.zoom(0, 0, 2)]) {
    addTraces(list, [segment])
    change()
    expect(list.nbTraces).toBe(0)
  }
})
