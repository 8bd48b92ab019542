import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { centred } from '../objects/Builder'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from './figures/Recipe'
import { kvxLoad } from './kvxLoad'

afterEach(async () => {
  document.body.replaceChildren()
  await page.viewport(1000, 700)
})

/** The texts and names that a line runs through, or that another one covers. */
function struck(): readonly (string | null)[] {
  const places = [...document.querySelectorAll('line')].flatMap(line => {
    const matrix = line.getScreenCTM() as DOMMatrix
    const length = line.getTotalLength()
    return Array.from({ length: 300 }, (_, k) =>
      DOMPoint.fromPoint(line.getPointAtLength((k / 300) * length)).matrixTransform(matrix),
    )
  })
  const texts = [...document.querySelectorAll('text')]
  // Lines of text have room above and below their letters.
  const boxes = texts.map(text => {
    const { x, y, width, height } = text.getBoundingClientRect()
    return new DOMRect(x, y + height / 6, width, (2 * height) / 3)
  })
  const meets = (one: DOMRect) => (x: DOMRect) =>
    x !== one &&
    x.left < one.right &&
    one.left < x.right &&
    x.top < one.bottom &&
    one.top < x.bottom
  const holds = (one: DOMRect) => (at: DOMPoint) =>
    at.x > one.left && at.x < one.right && at.y > one.top && at.y < one.bottom
  const isStruck = (box: DOMRect) => boxes.some(meets(box)) || places.some(holds(box))
  return texts.filter((_, i) => isStruck(boxes[i])).map(({ textContent }) => textContent)
}

test('on a phone values stand beside sides and names, also after a point has moved', async () => {
  const r = new Recipe()
  const c = r.point(500, 160, { nom: 'C', tag: 'C', decX: 6, decY: -24 })
  const corners = [r.point(260, 560), r.point(900, 520), c]
  for (const [i, [x, y]] of [
    [0, -15],
    [24, -12],
    [-24, -12],
  ].entries()) {
    const [point1, point2] = [corners[i], corners[(i + 1) % 3]]
    r.segment(point1, point2)
    const pointLie = r.add(CMilieu, { point1, point2, masque: true })
    const ground = { ...centred, effacementFond: true, pointLie, decX: x, decY: y }
    r.add(CCommentaire, { ...ground, chaineCommentaire: `${i}2.34` })
  }
  r.add(CCommentaire, { chaineCommentaire: '(5 ; 4)', pointLie: c, decX: 22, decY: -20 })
  await page.viewport(390, 700)
  const place = document.createElement('div')
  document.body.append(place)
  const options = { isEditable: false, fig: r.code() } as const
  const player = await kvxLoad(place, { idSvg: 'figure' }, options)
  await player?.ready()
  expect(struck()).toEqual([])
  for (const text of place.querySelectorAll('text'))
    expect(text.getBoundingClientRect().height).toBeGreaterThan(10)
  await player?.setPointPosition('figure', '#C', 800, 200)
  await expect.poll(struck).toEqual([])
})
