/*
 * Checks two properties on a list of many kinds of objects: a copy filled by setClone draws
 * exactly like its original, and a drawing depends on where the points are now, not on where they
 * have been. Both compare the recordings made by drawn.
 */
import { beforeAll, expect, test } from 'vitest'
import { peutGenererLieuObjet } from '../../editing/roles'
import { RgbaColor } from '../../kernel/base/colors'
import { ObjectNatures } from '../../kernel/base/kinds'
import { setBaseTexts } from '../../kernel/base/texts'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import fr from '../../texts/base/fr'
import { everything, points } from '../everything'

beforeAll(() => setBaseTexts(fr))

/** All that an object says of its drawing. */
function drawn(object: CElementGraphique): readonly unknown[] {
  const told: unknown[] = [object.className]
  // Whatever method is asked of the proxy, it gets a function that records the name and arguments,
  // then returns the proxy so that chained calls go on.
  const get =
    (_: object, name: string) =>
    (...given: unknown[]) => {
      told.push([name, ...given])
      return drawing
    }
  const drawing = new Proxy({}, { get }) as Drawing
  // The SVG element is null, so an object that touched it while drawing would fail here.
  object.dessine(drawing, null as never, RgbaColor.blue)
  return told
}

test('what a locus repeats is drawn at each place as the object is there', () => {
  const { listePr: list, dimf } = everything()
  const objects = list.col.filter(
    (object): object is CElementGraphique =>
      object.estDeNature(ObjectNatures.NTtObjPourLieu) || peutGenererLieuObjet(object),
  )
  // Copied before the points move, so a field that setClone forgets still holds its old value and
  // shows up in the comparison.
  const copies = objects.map(object => object.creeClone())
  points(list).forEach((point, k) => {
    // Gives (50, 70), (150, 120), (250, 270) and so on: points of a parabola, no three of them
    // aligned.
    point.placeEn(50 + 100 * k, 70 + 50 * k * k)
  })
  list.positionneFull(false, dimf)
  const there = objects.flatMap((object, k) => (object.existe ? [{ object, copy: copies[k] }] : []))
  for (const { object, copy } of there) copy.setClone(object)
  expect(there.map(({ copy }) => drawn(copy))).toEqual(there.map(({ object }) => drawn(object)))
  // Keeps the comparison from passing on a nearly empty list.
  expect(there.length).toBeGreaterThan(50)
})

test('what comes back to where it was looks as it did, wherever it has been', () => {
  const { listePr: list, dimf } = everything()
  const objects = list.col.filter(object => object instanceof CElementGraphique)
  // Undrawn objects count by class name alone, as what they keep from earlier places is not seen.
  const seen = () => objects.map(object => (object.hasg(false) ? drawn(object) : object.className))
  list.positionneFull(false, dimf)
  const home = seen()
  const corners = points(list)
  for (const point of corners) {
    const { x, y } = point
    const others = corners.filter(other => other !== point)
    // Far away, on another one, and where it makes a right angle with both
    for (const [left, top] of [
      [-90_000, -900],
      [others[0].x, others[0].y],
      [others[0].x, others[1].y],
    ]) {
      point.placeEn(left, top)
      list.positionne(false, dimf)
      point.placeEn(x, y)
      list.positionne(false, dimf)
      expect(seen()).toEqual(home)
    }
  }
})
