/*
 * Plays one long session in an editor: drawing with the mouse, naming by keyboard, dragging,
 * undoing, and opening files both damaged and sound. The stages build on one another and cannot be
 * reordered, since later presses aim at the points A, B and C made by the first. Objects are
 * compared mostly by the order of their class names, looked up afresh because undoing and opening
 * may replace them.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CPt } from '../objects/geometry/points'
import { kvxLoad } from '../player/kvxLoad'
import { openFile } from './files'

test('a figure is built, dragged, undone, saved and opened again', async () => {
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 960, height: 640, idSvg: 'story' }
  const app = await kvxLoad(container, size, {
    language: 'en',
    figRef: 'figVide',
    pointsAuto: true,
  })
  // Loading can give nothing back; stopping here also lets the code below use `app` without
  // checks.
  if (!app) throw new Error('no editor')
  const figure = page.elementLocator(app.svg)
  const press = (x: number, y: number) => figure.click({ position: { x, y } })
  const choose = async (group: string, tool: string) => {
    await page.getByRole('button', { name: group, exact: true }).click()
    await page.getByRole('menuitem', { name: tool, exact: true }).click()
  }
  const objects = () => app.listePr.col.filter(o => 'nom' in o) as CElementGraphique[]
  const point = (name: string) => objects().find(object => object.nom === name) as CPt
  const kinds = () => objects().map(object => object.className)

  // A triangle on an empty figure: its corners are made on the way and named one after the other.
  await choose('Polygons and polylines', 'Polygon')
  await press(200, 400)
  await press(500, 420)
  await press(300, 150)
  // The fourth press meets the first corner and closes the polygon, which is why three points are
  // expected and not four.
  await press(200, 400)
  // The names follow the order of the presses, so B is the corner at (500, 420).
  for (const name of ['A', 'B', 'C']) await userEvent.keyboard(`${name}{Enter}`)
  expect(kinds()).toEqual(['CPointBase', 'CPointBase', 'CPointBase', 'CPolygone'])
  expect(point('B').x).toBe(500)

  // Half a segment goes when the tool is left.
  await choose('Segments, rays and vectors', 'Segment')
  await press(600, 100)
  // The three corners and the polygon make four; the segment's first end is the fifth, and
  // choosing another tool takes it away again.
  expect(objects()).toHaveLength(5)
  await choose('Circles and arcs', 'Circle by center and point')
  expect(objects()).toHaveLength(4)
  await press(200, 400)
  await press(500, 420)
  expect(kinds().at(-1)).toBe('CCercleOA')

  // A line and a point, designated in either order.
  await choose('Lines', 'Line through two points')
  await press(200, 400)
  await press(500, 420)
  await choose('Lines', 'Parallel line')
  // A is at (200, 400) and B at (500, 420), so their line passes through (350, 410), halfway. No
  // point lies there, and the line itself is what lights up.
  await figure.hover({ position: { x: 350, y: 410 } })
  expect(getComputedStyle(objects().at(-1)?.g as Element).filter).toContain('drop-shadow')
  await press(350, 410)
  await press(300, 150)
  expect(kinds().slice(-2)).toEqual(['CDroiteAB', 'CDroiteParallele'])
  await page.getByRole('button', { name: 'Drag', exact: true }).click()
  const before = kinds()

  const drag = async (from: [number, number], to: [number, number]) => {
    const send = (type: string, [x, y]: [number, number]) => {
      // Pointer events count from the corner of the window, while the test counts from that of the
      // drawing.
      const { left, top } = app.svg.getBoundingClientRect()
      const at = { clientX: left + x, clientY: top + y, isPrimary: true, pointerType: 'mouse' }
      app.svg.dispatchEvent(new PointerEvent(type, { ...at, bubbles: true }))
    }
    send('pointerdown', from)
    send('pointermove', to)
    send('pointerup', to)
    await app.ready()
  }
  await drag([500, 420], [560, 300])
  expect(point('B')).toMatchObject({ x: 560, y: 300 })
  // Circles of radius 2.5 are passed over. The circle goes from A through B, so the drag lengthens
  // its radius from about 301 to about 374.
  const circle = () => app.svg.querySelector('circle[r]:not([r="2.5"])')?.getAttribute('r')
  const dragged = circle()

  await userEvent.keyboard('{Control>}z{/Control}')
  await app.ready()
  expect(point('B')).toMatchObject({ x: 500, y: 420 })
  expect(circle()).not.toBe(dragged)
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}')
  await app.ready()
  expect(point('B')).toMatchObject({ x: 560, y: 300 })
  expect(circle()).toBe(dragged)

  const saved = new File([app.doc.getBytes()], '3.1 triangle.kvf')
  const damaged = new File([(await saved.arrayBuffer()).slice(0, 200)], 'damaged.kvf')
  // Not awaited yet: opening ends after the message about the damaged file is closed, which is
  // done by the next line.
  const opening = openFile(app, damaged)
  await page.getByRole('button', { name: 'Close' }).click()
  await opening
  expect(kinds()).toEqual(before)

  await page.getByRole('button', { name: 'Delete an object' }).click()
  await press(300, 150)
  await page.getByRole('button', { name: 'Yes' }).click()
  // C carries the polygon and the parallel line, so deleting it changes the list that the saved
  // file must bring back.
  await expect.poll(kinds).not.toEqual(before)
  await openFile(app, saved)
  await app.ready()
  expect(kinds()).toEqual(before)
  // The ending goes, but the dot inside the name stays.
  expect(app.fileName).toBe('3.1 triangle')
  expect(point('C').g?.isConnected).toBe(true)
  container.remove()
})
