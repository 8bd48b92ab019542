/*
 * Builds small figures with a Recipe, opens each in a real browser page as narrow as a phone, and
 * checks where the enlarged texts end up. Some checks measure the SVG elements on screen; others
 * read the placement of the player's own objects, in figure units. Tests that move a point have to
 * poll afterwards, because the texts look for room again only when the figure has been at rest for
 * a moment. Between tests the page is emptied and widened again.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { RgbaColor } from '../kernel/base/colors'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { centred, hidden } from '../objects/Builder'
import { CCercleOA } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from './figures/Recipe'
import { type KvxAppLecteur, kvxLoad } from './kvxLoad'

// The struck function searches the whole document, so a figure left behind by one test would add
// its lines and texts to the next one's result.
afterEach(async () => {
  document.body.replaceChildren()
  await page.viewport(1000, 700)
})

/** The texts and names that a line runs through, or that another one covers. */
function struck(): readonly (string | null)[] {
  // Samples are taken in screen pixels, through each line's own matrix, since the text boxes they
  // are compared with come from getBoundingClientRect.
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
    // A text 24 pixels high that starts at y = 100 counts from 104 to 120, so a line that only
    // grazes the empty margin does not strike it.
    return new DOMRect(x, y + height / 6, width, (2 * height) / 3)
  })
  // The comparisons are strict, so boxes that merely touch do not meet. The identity test keeps a
  // box from meeting itself.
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

async function openOnPhone(r: Recipe) {
  // The viewport is a third of the figure's width of 1170, so the figure has to be shown reduced,
  // which is what makes its texts grow.
  await page.viewport(390, 700)
  const place = document.createElement('div')
  document.body.append(place)
  const options = { isEditable: false, fig: r.code() } as const
  const size = { idSvg: 'figure', width: 1170, height: 720 }
  const player = (await kvxLoad(place, size, options)) as KvxAppLecteur
  await player.ready()
  const { listePr: list } = player.getDoc('figure') as CKorvantixDoc
  // The player builds its own objects from the figure's code, so those of the recipe never receive
  // a fit. The index finds the counterpart, and the list is read at each call to give the present
  // state.
  return { player, place, shown: (text: CCommentaire) => list.col[text.index] as CCommentaire }
}

test('on a phone values stand beside sides and names, also after a point has moved', async () => {
  const r = new Recipe()
  const c = r.point(500, 160, { nom: 'C', tag: 'C', decX: 6, decY: -24 })
  const corners = [r.point(260, 560), r.point(900, 520), c]
  // Each offset pushes a value outwards from the middle of its side: up from the first, to the
  // right of the second, to the left of the third. The modulo leads the last side back to the
  // first corner.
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
  const { player, place } = await openOnPhone(r)
  expect(struck()).toEqual([])
  for (const text of place.querySelectorAll('text'))
    expect(text.getBoundingClientRect().height).toBeGreaterThan(10)
  await player.setPointPosition('figure', '#C', 800, 200)
  // Polling is needed because the look for room starts 250 ms after the last change; an immediate
  // check would see the old places.
  await expect.poll(struck).toEqual([])
})

test('on a phone the numbers above the branches of a tree stay above them', async () => {
  const r = new Recipe()
  const point1 = r.point(430, 200)
  for (const [y, chaineCommentaire] of [
    [120, '0.9'],
    [280, '0.1'],
  ] as const) {
    const point2 = r.point(760, y)
    r.segment(point1, point2)
    const pointLie = r.add(CMilieu, { point1, point2, masque: true })
    const look = { pointLie, decX: -12, decY: -26, taillePolice: 18 }
    r.add(CCommentaire, { ...look, chaineCommentaire })
  }
  const { place } = await openOnPhone(r)
  // Texts and lines are paired by their order in the document, which works because the loop adds
  // one of each per branch.
  const [texts, lines] = ['text', 'line'].map(name =>
    [...place.querySelectorAll(name)].map(part => part.getBoundingClientRect()),
  )
  for (const [i, { left, top, width, height }] of texts.entries()) {
    const { left: start, right, top: high, bottom: low } = lines[i]
    // A bounding box does not tell which way its line slopes, so the height under the text's
    // centre is interpolated. Halfway along the first branch, which rises from 200 to 120 in
    // figure units, part is 0.5 and the line is at 160. Smaller y is higher.
    const part = (left + width / 2 - start) / (right - start)
    const line = i === 0 ? low - part * (low - high) : high + part * (low - high)
    expect(top + height / 2).toBeLessThan(line)
  }
})

test('on a phone a long question hides no corner, and stays where it is read', async () => {
  const r = new Recipe()
  const corners = [
    r.point(520, 70, { nom: 'D', tag: 'D', decX: -6, decY: -26 }),
    r.point(900, 300),
    r.point(260, 500),
  ]
  for (const [i, point1] of corners.entries()) r.segment(point1, corners[(i + 1) % 3])
  const chaineCommentaire = 'What is special about the red quadrilateral?'
  const at = { xNom: 30, yNom: 60, effacementFond: true }
  const question = r.add(CCommentaire, { ...at, chaineCommentaire })
  const value = r.add(CCommentaire, {
    pointLie: corners[0],
    decX: 30,
    chaineCommentaire: '(2 ; 8)',
  })
  const { player, shown } = await openOnPhone(r)
  expect(struck()).toEqual([])
  // Both are taken before the point moves, as the state to compare with afterwards.
  const [{ emprise }, { fit }] = [shown(question), shown(value)]
  await player.setPointPosition('figure', '#D', 200, 30)
  // The value hangs on the moved corner, so a new fit object shows that the texts have looked for
  // room again. Without this wait, an unmoved question would prove nothing.
  await expect.poll(() => shown(value).fit).not.toBe(fit)
  // A side now runs through the question, which is allowed while it is read; only covering a point
  // or another text makes it move.
  expect(struck()).not.toEqual([])
  expect(shown(question).emprise).toEqual(emprise)
  await player.setPointPosition('figure', '#D', 430, 90)
  // At a desk the question ends before it.
  await expect.poll(() => shown(question).emprise.contains(430, 90)).toBe(false)
})

test('on a phone lines of text keep their order, and gaps in the colour of the ground no text away', async () => {
  const r = new Recipe()
  r.add(CCercleOA, { o: r.point(500, 340), a: r.point(760, 240) })
  const steps = [
    'Draw the angle bisector of the angle at O.',
    'Where does it meet the segment [AB]?',
    'Compare the two parts of [AB] and write it down.',
  ].map((chaineCommentaire, i) =>
    r.add(CCommentaire, { xNom: 24, yNom: 30 + 24 * i, chaineCommentaire }),
  )
  // This white line passes x = 528 at the height of the number centred on 500, near enough to push
  // it aside if it counted as an obstacle.
  r.segment(r.point(480, 400), r.point(560, 300)).donneCouleur(RgbaColor.white)
  const share = r.add(CCommentaire, {
    ...centred,
    xNom: 500,
    yNom: 340,
    chaineCommentaire: '7.9 %',
  })
  const { shown } = await openOnPhone(r)
  const tops = steps.map(text => shown(text).emprise.y)
  // The copy matters: sort works in place, and sorting tops itself would make the comparison pass
  // for any order.
  expect(tops).toEqual([...tops].sort((a, b) => a - b))
  expect(shown(share).fit).toMatchObject({ dx: 0, dy: 0 })
})

test('on a phone letters stay between the lines that end at them', async () => {
  const r = new Recipe()
  const middle = [400, 300] as const
  // Four lines leave a gap of 18 units on each side of the middle; the one for [0, 1] runs from
  // (400, 318) to (400, 380).
  for (const [x, y] of [
    [0, 1],
    [0, -1],
    [-1, 0],
    [1, 0],
  ])
    r.segment(
      r.point(middle[0] + 18 * x, middle[1] + 18 * y),
      r.point(middle[0] + 80 * x, middle[1] + 80 * y),
    )
  const atom = { ...centred, xNom: 400, yNom: 300, taillePolice: 26, chaineCommentaire: 'C' }
  r.segment(r.point(600, 500), r.point(800, 500))
  const bracket = { xNom: 797, yNom: 489, taillePolice: 22, chaineCommentaire: '[' }
  const texts = [atom, bracket].map(text => r.add(CCommentaire, text))
  const { shown } = await openOnPhone(r)
  for (const [i, [x, y]] of [middle, [800, 500]].entries()) {
    const { emprise, fit } = shown(texts[i])
    expect(fit?.scale).toBeGreaterThan(1.5)
    // The centre may drift by less than 3 units, though the letter must have grown by more than
    // half.
    expect(Math.abs(emprise.x + emprise.width / 2 - x)).toBeLessThan(3)
    expect(Math.abs(emprise.y + emprise.height / 2 - y)).toBeLessThan(3)
  }
})

test('on a phone words on the end of an axis leave a point free, and a bracket keeps its place', async () => {
  const r = new Recipe('radian')
  r.segment(r.point(300, 630, hidden), r.point(300, 90, hidden))
  r.point(300, 110)
  r.segment(r.point(600, 300, hidden), r.point(800, 300, hidden))
  r.point(612, 300)
  const [angle, bracket] = [
    { xNom: 300, yNom: 90, chaineCommentaire: 'π/2' },
    { xNom: 600, yNom: 300, chaineCommentaire: '[' },
  ].map(text => r.add(CCommentaire, { ...centred, ...text }))
  const { shown } = await openOnPhone(r)
  expect(shown(angle).fit?.scale).toBeGreaterThan(2)
  // The visible point lies only 20 units below the label's centre, so a label that grew evenly
  // about its place could cover it.
  expect(shown(angle).emprise.contains(300, 110)).toBe(false)
  const { x, width } = shown(bracket).emprise
  expect(Math.abs(x + width / 2 - 600)).toBeLessThan(1)
})

test('on a phone a number that a point has pushed aside comes back', async () => {
  const r = new Recipe()
  r.point(900, 100, { tag: 'P' })
  // Only the first number is followed; its two neighbours, 40 units apart, limit the room it has.
  const [number] = [360, 400, 440].map(xNom =>
    r.add(CCommentaire, { ...centred, xNom, yNom: 300, chaineCommentaire: '20' }),
  )
  const { player, shown } = await openOnPhone(r)
  const { emprise } = shown(number)
  await player.setPointPosition('figure', '#P', 360, 322)
  // The number must first be seen to give way, or the final comparison would hold without any
  // movement.
  await expect.poll(() => shown(number).emprise).not.toEqual(emprise)
  await player.setPointPosition('figure', '#P', 900, 100)
  await expect.poll(() => shown(number).emprise).toEqual(emprise)
})

test('on a phone a value between two points stays with its own', async () => {
  const r = new Recipe()
  const places = [400, 486].map(x => r.point(x, 300))
  const value = r.add(CCommentaire, { xNom: 418, yNom: 290, chaineCommentaire: '(2; 8)' })
  const { shown } = await openOnPhone(r)
  const { emprise, fit } = shown(value)
  expect(fit?.scale).toBeGreaterThan(2)
  const [own, other] = places.map(({ x, y }) => {
    // Distance from a point to the nearest edge of the box, 0 within its span. For a box from 410
    // to 470, the point at 400 gives 10 and the one at 486 gives 16.
    const beside = Math.max(emprise.x - x, 0, x - emprise.x - emprise.width)
    return Math.hypot(beside, Math.max(emprise.y - y, 0, y - emprise.y - emprise.height))
  })
  // The value may end up somewhat nearer the other point, but not on it: a distance of 0 there
  // makes this fail.
  expect(own).toBeLessThan(1.5 * other)
})
