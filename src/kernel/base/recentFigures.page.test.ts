import { expect, test } from 'vitest'
import { recentFigures, storeRecentFigure } from './recentFigures'

test('the last six figures are kept, the latest first', () => {
  localStorage.clear()
  storeRecentFigure('a')
  for (const nothing of ['', null, 'null']) storeRecentFigure(nothing)
  expect(recentFigures().map(({ code }) => code)).toEqual(['a'])
  for (const code of 'bcdefg') storeRecentFigure(code)
  expect(recentFigures().map(({ code }) => code)).toEqual([...'gfedcb'])
  expect(Date.now() - recentFigures()[0].time).toBeLessThan(60_000)
})
