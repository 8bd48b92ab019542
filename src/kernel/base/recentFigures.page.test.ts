/*
 * Stores figures and reads back their codes, latest first, through the real `localStorage` of a
 * page. What is stored outlasts a test, so both clear it before they start.
 */
import { expect, test, vi } from 'vitest'
import { recentFigures, storeRecentFigure } from './recentFigures'

test('the last six figures are kept once each, the latest first', () => {
  localStorage.clear()
  storeRecentFigure('a')
  for (const nothing of ['', null, 'null']) storeRecentFigure(nothing)
  expect(recentFigures().map(({ code }) => code)).toEqual(['a'])
  // Seven different codes push out 'a', and the second 'f' moves to the front instead of being
  // kept twice.
  for (const code of 'bcdefgf') storeRecentFigure(code)
  expect(recentFigures().map(({ code }) => code)).toEqual([...'fgedcb'])
  expect(Date.now() - recentFigures()[0].time).toBeLessThan(60_000)
})

test('where there is no room for all, the oldest go', () => {
  localStorage.clear()
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const large = (letter: string) => letter.repeat(1_500_000)
  for (const letter of 'abcde') storeRecentFigure(large(letter))
  expect(recentFigures().map(({ code }) => code[0])).toEqual([...'edc'])
  // Too large even alone, this one is not kept and must not cost the others their place.
  storeRecentFigure('f'.repeat(6_000_000))
  expect(recentFigures().map(({ code }) => code[0])).toEqual([...'edc'])
  storeRecentFigure('g'.repeat(4_000_000))
  storeRecentFigure('h')
  storeRecentFigure(large('i'))
  expect(recentFigures().map(({ code }) => code[0])).toEqual([...'ih'])
  expect(quiet).toHaveBeenCalled()
  localStorage.clear()
})
