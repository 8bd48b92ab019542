import { expect, test } from 'vitest'
import { typeset } from './typesetter'

test('formulas are typeset offline, as pictures without links', async () => {
  const fraction = await typeset('\\dfrac{a}{b}\\in\\mathbb{R}', 16)
  expect(fraction.width).toBeGreaterThan(3)
  expect(fraction.height).toBeGreaterThan(20)
  expect(fraction.svg.querySelectorAll('path').length).toBeGreaterThan(3)

  const link = await typeset('\\href{javascript:alert(1)}{x}', 16)
  expect(link.svg.outerHTML).not.toMatch(/javascript|<a/)

  const elsewhere = performance
    .getEntriesByType('resource')
    .filter(({ name }) => new URL(name).origin !== location.origin)
  expect(elsewhere).toEqual([])
})
