/*
 * Draws each icon in the page and measures it, to find icons that look the same or pass the edge
 * of the grid, then measures how `write` spaces and centres letters.
 */
import { expect, test } from 'vitest'
import { createSvgElement } from '../kernel/base/dom'
import { type IconName, icon } from './icons'
import { write } from './icons/letters'

/**
 * The folder also exports functions such as `write`; only objects are families of icons.
 */
const families = Object.values(import.meta.glob<object>('./icons/*.ts', { eager: true }))
  .flatMap(file => Object.values(file))
  .filter(family => typeof family === 'object')
const names = families.flatMap(family => Object.keys(family) as IconName[])

const halfStroke = 1.75 / 2

test('each icon has a name and a picture of its own, whole within its grid', () => {
  const alike = new Map<string, string[]>()
  const cut = names.filter(name => {
    const svg = icon(name)
    alike.set(svg.innerHTML, [...(alike.get(svg.innerHTML) ?? []), name])
    // `getBBox` needs the element in the document.
    document.body.append(svg)
    const outside = [...svg.querySelectorAll<SVGGraphicsElement>('path, circle')].some(shape => {
      const { x, y, width, height } = shape.getBBox()
      // The box leaves out the stroke, so stroked paths must keep 0.875 from the edges, within
      // 0.875 to 23.125. Tints and circles may use 0 to 24.
      const edge = shape.matches('path:not(.tint)') ? halfStroke : 0
      return Math.min(x, y) < edge || Math.max(x + width, y + height) > 24 - edge
    })
    svg.remove()
    return outside
  })
  expect(cut, 'cut off at an edge').toEqual([])
  expect([...alike.values()].filter(same => same.length > 1)).toEqual([
    ['Punaiser', 'PunaiserAff', 'PunaiserMarqueAng'],
    ['Depunaiser', 'DepunaiserAff', 'DepunaiserMarqueAng'],
  ])
})

test('the letters of an icon do not touch, and have their place in the middle', () => {
  const svg = document.body.appendChild(createSvgElement('svg'))
  const [one, two] = ['m', 'mm'].map(word => {
    const path = svg.appendChild(createSvgElement('path', { d: write(word, 12, 20, 8) }))
    const { x, width } = path.getBBox()
    expect(x + width / 2).toBeCloseTo(12, 1)
    return width
  })
  svg.remove()
  // What exceeds two single widths is the gap, which must be wider than one stroke.
  expect(two - 2 * one).toBeGreaterThan(2 * halfStroke)
})
