/*
 * Checks that words put at the end of an axis stay inside the window and clear of the axis, for
 * frames of various sizes, slants and directions. Each case applies the label construction to a
 * frame, replaces the letter with longer words, and measures the box they take.
 */
import { expect, test, vi } from 'vitest'
import { WindowSize } from '../../kernel/base/values'
import { implemente } from '../../objects/constructions'
import { CRepere } from '../../objects/geometry/frame'
import { Recipe } from '../../player/figures/Recipe'
import { axisEnds, named } from './axes'

// The typesetter works in pages only.
vi.mock('../../kernel/base/typesetter')

test.each([
  ['a frame', 600, [300, 200], [340, 200], [300, 160]],
  ['a phone', 310, [155, 200], [170, 200], [155, 180]],
  ['a phone with slanted axes', 310, [155, 200], [170, 200], [162, 187]],
  ['an axis that falls', 600, [200, 150], [300, 200], [180, 80]],
  ['a frame turned round', 600, [300, 200], [260, 200], [300, 240]],
  ['a frame in a corner', 600, [560, 40], [580, 40], [560, 20]],
])('in %s the words of the axes are whole, and no axis crosses them', (_, width, ...places) => {
  const r = new Recipe()
  r.doc.dimf = new WindowSize(width, 400)
  const [o, i, j] = places.map(([x, y]) => r.point(x, y))
  const rep = r.add(CRepere, { o, i, j })
  r.list.positionneFull(false, r.doc.dimf)
  for (const [axis, words] of [
    ['x', 'time (s)'],
    ['y', 'distance (m)'],
  ] as const) {
    const construction = axisEnds[axis].label
    const { label } = construction.resultsOf(
      implemente(r.list, construction.prototype(r.list), [rep], 16),
    )
    // Replaces both the words and the side of the axis on which they stand.
    Object.assign(label, named(label, rep, axis, words))
    // The box has to be computed anew, as it was measured for the single letter.
    r.list.positionneFull(false, r.doc.dimf)
    const { x, y, width: wide, height } = label.emprise
    const corners = [r.doc.dimf.dansFenetre(x, y), r.doc.dimf.dansFenetre(x + wide, y + height)]
    expect(corners).toEqual([true, true])
    // From -50 to 49.95 in steps of 0.05 units: with a unit of 40 pixels, a point every 2 pixels.
    const steps = Array.from({ length: 2000 }, (_, k) => k / 20 - 50)
    const onAxis = steps.map(step =>
      axis === 'x' ? rep.getAbsCoord(step, 0) : rep.getAbsCoord(0, step),
    )
    expect(onAxis.filter(at => label.emprise.contains(at.x, at.y))).toEqual([])
  }
})
