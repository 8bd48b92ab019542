/*
 * Checks which places `lineText` keeps: ends and corners of straight runs, and few of a circle
 * while its chords stay close to it.
 */
import { expect, test } from 'vitest'
import { lineText } from './lineText'

const curve = (count: number, at: (k: number) => readonly [number, number]) => {
  const places = Array.from({ length: count }, (_, k) => at(k))
  const text = lineText(
    places.map(([x]) => x),
    places.map(([, y]) => y),
  )
  // Each place is written with a space after it; without the trim the last item would be empty.
  return text.trim().split(' ')
}

test('a line is written with the places that shape it, and no others', () => {
  expect(curve(500, k => [2 * k, 5])).toEqual(['0.000,5.000', '998.000,5.000'])
  // There and back again, round a corner, and never away from the start.
  expect(curve(201, k => [100 - Math.abs(100 - k), 0]).slice(1)).toEqual([
    '100.000,0.000',
    '0.000,0.000',
  ])
  expect(curve(21, k => [Math.min(k, 10), Math.max(k - 10, 0)])[1]).toBe('10.000,0.000')
  expect(curve(9, () => [1, -2])).toEqual(['1.000,-2.000', '1.000,-2.000'])

  const round = curve(721, k => [100 * Math.cos(k / 114.6), 100 * Math.sin(k / 114.6)])
  expect(round.length).toBeLessThan(150)
  round.slice(1).forEach((place, k) => {
    const [[x1, y1], [x2, y2]] = [round[k], place].map(one => one.split(',').map(Number))
    // The middle of a chord is its nearest place to the centre, so no chord strays 0.1 from the
    // radius of 100.
    expect(Math.hypot(x1 + x2, y1 + y2) / 2).toBeGreaterThan(99.9)
  })
})
