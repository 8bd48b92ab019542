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

test('the formulas of the host page are typeset too, but none inside a figure', async () => {
  await typeset('x', 16)
  document.body.innerHTML = '<p>$a$</p><p class="tex2jax_ignore">$b$</p>'
  const { MathJax } = globalThis as unknown as { MathJax: { typesetPromise(): Promise<void> } }
  await MathJax.typesetPromise()
  expect([...document.querySelectorAll('p')].map(p => p.textContent)).toEqual(['', '$b$'])
})
