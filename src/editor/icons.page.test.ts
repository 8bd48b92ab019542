import { expect, test } from 'vitest'
import { type IconName, icon } from './icons'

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
    document.body.append(svg)
    const outside = [...svg.querySelectorAll<SVGGraphicsElement>('path, circle')].some(shape => {
      const { x, y, width, height } = shape.getBBox()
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
