/*
 * Loads figures made for a page, centres them in windows of several sizes and checks how far their
 * points went. A window 400 wider puts the free points 200 further right: 100 instead of -100.
 */
import { expect, test } from 'vitest'
import { base64Decode } from '../kernel/base/figureCode'
import { BinaryInputStream } from '../kernel/base/stream'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPointBase } from '../objects/geometry/points'
import { figures } from '../player/figures/figures'
import { centrePage } from './centre'

/** How far the free points of a figure went, and the pinned ones. */
test.each([
  ['fig5', [800, 700], { free: [100, 150] }],
  ['fig5', [400, 300], { free: [-100, -50] }],
  ['couren', [800, 700], { free: [100, 150], pinned: [0, 0] }],
  ['loiBinen', [800, 700], { pinned: [100, 150] }],
  // It has scroll bars there.
  ['loiBinen', [400, 300], { pinned: [0, 0] }],
])('%s comes to the middle of a window of %j', (name, [width, height], expected) => {
  const doc = new CKorvantixDoc('')
  doc.read(new BinaryInputStream(base64Decode(figures[name])))
  const points = doc.listePr.col.filter(object => object instanceof CPointBase)
  // Copied as numbers first, since centrePage shifts the points themselves.
  const before = points.map(({ x, y }) => [x, y])
  centrePage(doc, new WindowSize(width, height))
  const moves = points.map(({ x, y, fixed }, k) => [
    fixed ? 'pinned' : 'free',
    [x - before[k][0], y - before[k][1]],
  ])
  // A set of strings drops repeats, so points of a kind that moved alike leave one entry, and one
  // that strayed adds another.
  expect(new Set(moves.map(move => JSON.stringify(move)))).toEqual(
    new Set(Object.entries(expected).map(move => JSON.stringify(move))),
  )
})
