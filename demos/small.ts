/*
 * Builds a triangle and joins its vertices to the midpoints of the opposite sides with a Recipe.
 */
import { CMilieu } from '../src/objects/geometry/derivedPoints'
import { Recipe } from '../src/player/figures/Recipe'

/** A triangle with its medians, for a window of 400 × 250. */
export function small(): string {
  const r = new Recipe()
  const a = r.point(90, 195, { nom: 'A', decX: -16, decY: 0 })
  const b = r.point(320, 195, { nom: 'B', decX: 6, decY: 0 })
  const c = r.point(160, 50, { nom: 'C', decX: -5, decY: -22 })
  r.polygon(a, b, c)
  // Each row holds a vertex, then the two ends of the side opposite to it.
  for (const [from, point1, point2] of [
    [a, b, c],
    [b, c, a],
    [c, a, b],
  ])
    r.segment(from, r.add(CMilieu, { point1, point2, nomMasque: true }))
  return r.code()
}
