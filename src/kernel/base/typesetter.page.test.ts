import { expect, test } from 'vitest'
import { TextTools } from './symbols'
import { typeset } from './typesetter'

test('formulas are typeset offline, as pictures without links', async () => {
  const fraction = await typeset('\\dfrac{a}{b}\\in\\mathbb{R}', 16)
  expect(fraction.width).toBeGreaterThan(3)
  expect(fraction.height).toBeGreaterThan(20)
  const large = await typeset('\\dfrac{a}{b}\\in\\mathbb{R}', 32)
  expect(large.width / fraction.width).toBeCloseTo(2)
  document.body.append(fraction.svg)
  const drawn = [...fraction.svg.querySelectorAll('path')].map(path => path.getBoundingClientRect())
  const { top, bottom, left, right } = fraction.svg.getBoundingClientRect()
  expect(drawn).toHaveLength(1)
  expect([drawn[0].top, drawn[0].bottom].map(y => (y - top) / (bottom - top))).toEqual([
    expect.closeTo(0, 1),
    expect.closeTo(1, 1),
  ])
  expect(drawn[0].left >= left && drawn[0].right <= right).toBe(true)

  const others = [
    '\\href{javascript:alert(1)}{x}',
    '\\color{url(//other.test#a)}{x}',
    '\\color{\\75rl(//other.test#a)}{x}',
    '\\color{var(--a,url(//other.test#a))}{x}',
    '\\fcolorbox{url(//other.test#a)}{url(//other.test#a)}{x}',
    '\\begin{array}{c}\\rowcolor{url(//other.test#a)}x\\end{array}',
    '\\bbox[background:url(//other.test)]{x}\\style{fill:url(//other.test#a)}{x}',
    '\\mathtip{x}{\\color{url(//other.test#a)}{x}}',
  ]
  for (const latex of others) {
    const { svg } = await typeset(latex, 16)
    document.body.append(svg)
    expect(svg.outerHTML).not.toMatch(/javascript|<a|other/)
  }

  const chemistry = await typeset('\\ce{2H2O <=> H3O+ + OH-}\\mathds{1}', 16)
  expect(chemistry.svg.textContent).toBe('')

  const elsewhere = performance
    .getEntriesByType('resource')
    .filter(({ name }) => new URL(name).origin !== location.origin)
  expect(elsewhere).toEqual([])
})

test('frames and rules are lines, backgrounds have their colour or none', async () => {
  const shapes = async (latex: string) => {
    const { svg } = await typeset(latex, 16)
    return [...svg.querySelectorAll('rect, line, polygon')].map(
      shape =>
        `${shape.localName} ${shape.getAttribute('fill')} ${shape.getAttribute('stroke-width')}`,
    )
  }
  const table = await shapes(
    '\\begin{array}{|c|c|}\\hline a&b\\\\\\hline c&d\\\\\\hline\\end{array}',
  )
  expect(table).toEqual(['line none 70', 'line none 70', 'rect none 70'])
  const frame = await shapes('\\fcolorbox{red}{yellow}{x}')
  expect(frame).toEqual(['rect yellow null', ...Array(4).fill('polygon red null')])
  expect(await shapes('\\colorbox{no colour}{x}')).toEqual([])
})

test('rules of a host page for drawings change no formula', async () => {
  const looks = async () => {
    const { svg } = await typeset('\\dfrac{a}{\\text{Ж}}\\color{red}{x}', 16)
    document.body.append(svg)
    return [...svg.querySelectorAll('path, text')].map(shape => {
      const { fill, stroke, strokeWidth, fontSize } = getComputedStyle(shape)
      return [fill, stroke, strokeWidth, shape.localName === 'text' ? fontSize : ''].join()
    })
  }
  const own = await looks()
  const { width } = await typeset('\\text{Ж}', 16)
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('path, text { fill: none; stroke: blue; stroke-width: 4px; font-size: 9px }')
  document.adoptedStyleSheets.push(sheet)
  try {
    expect(await looks()).toEqual(own)
    // Another formula, since the same one is not measured again.
    expect((await typeset('{\\text{Ж}}', 16)).width).toBe(width)
  } finally {
    document.adoptedStyleSheets.pop()
  }
})

test('what one formula defines or loads means nothing to another', async () => {
  const shown = async (latex: string) => (await typeset(latex, 16)).svg.textContent
  expect(
    await shown('\\def\\new{\\text{a}}\\new\\let\\text\\mathrm\\definecolor{red}{rgb}{0,0,1}'),
  ).toBe('a')
  expect(await shown('\\new\\text{b}')).toBe('\\newb')
  expect((await typeset('\\color{red}x', 16)).svg.outerHTML).toContain('"red"')
  const both = await Promise.all(['\\text{c}\\ket{x}', '\\text{d}\\ket{x}'].map(shown))
  expect(both).toEqual(['c', 'd'])
})

test('no formula holds the page with more columns than can be seen, however it asks for them', async () => {
  const refused = [
    '\\begin{alignat}{9999999}x\\end{alignat}',
    '\\begin{array}{*{99999999}{c}}x\\end{array}',
    '\\require{physics}\\imat{99999}',
    '\\require{physics}\\def\\n#1{\\zmat{2}{#1}}\\n{999999}',
  ]
  const drawn = await Promise.all(refused.map(latex => typeset(latex, 16)))
  expect(new Set(drawn.map(({ svg }) => svg.textContent))).toEqual(
    new Set(['More than 50 columns']),
  )
  const { svg, width } = await typeset(
    '\\require{physics}\\begin{pmatrix}\\xmat{100}{2}{3}\\end{pmatrix}\\begin{array}{*{50}{c}}x\\end{array}',
    16,
  )
  expect([svg.textContent, width > 80]).toEqual(['', true])
})

test('the palettes have for each sign the command that shows it', async () => {
  const { grec, grecLatex, math, mathLatex, arrows, arrowsLatex } = TextTools
  const commands = [...grecLatex, ...mathLatex, ...arrowsLatex]
  const outline = async (latex: string) => {
    const { svg } = await typeset(latex, 16)
    return svg.querySelector('path')?.getAttribute('d')
  }
  const others: string[] = []
  for (const [k, sign] of [...grec, ...math, ...arrows].entries()) {
    const shown = await outline(commands[k])
    // A typed sign can stand upright where the command does not, or the other way round.
    const typed = [sign, `\\mathrm{${sign}}`, `\\mathit{${sign}}`].map(outline)
    if (!shown || !(await Promise.all(typed)).includes(shown)) others.push(sign + commands[k])
  }
  // The palette shows small ones.
  expect(others).toEqual(['∊\\in ', '∍\\ni '])
})
