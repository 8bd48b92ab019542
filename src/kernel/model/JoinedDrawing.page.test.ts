import { expect, test } from 'vitest'
import { Drawing } from './Drawing'
import { JoinedDrawing } from './JoinedDrawing'

const red = 'stroke:red;'
const disc = (d: Drawing, cx: number) =>
  d.open('circle').set('cx', cx).set('cy', 5).set('r', 2).set('style', red).close()
const line = (d: Drawing, x2: number) =>
  d.open('line').set('x1', 0).set('y1', 0).set('x2', x2).set('y2', 9).set('style', red).close()

function drawn(describe: (d: Drawing) => void, isOpaque = true): string {
  const d = new Drawing()
  d.open('g')
  const joined = new JoinedDrawing(d, isOpaque)
  describe(joined)
  joined.finish()
  d.close()
  return [...(d.root as SVGElement).children].map(child => child.outerHTML).join('\n')
}

const paths = (html: string) => html.match(/<path/g)?.length ?? 0

test('shapes of one look become one path, and all else stays as it is, in its place', () => {
  const html = drawn(d => {
    for (const x of [10, 20]) {
      d.open('g')
      line(d, x)
      line(d, -x)
      d.close()
    }
    d.open('g').set('transform', 'scale(2)').open('text').set('x', 1).text('a').close().close()
    disc(d, 10)
    disc(d, 20)
    // Turned the other way round, a filled one would cut a hole into the next.
    d.open('polygon').set('points', '0,0 1,1 1,0').set('style', 'fill:red').close()
    disc(d, 30)
    d.open('polygon').set('points', '0,0 9,0 1,1 0,9').set('style', 'fill:red').close()
  })
  expect(html.replaceAll(' xmlns="http://www.w3.org/2000/svg"', '').split('\n')).toEqual([
    '<path d="M0 0L10 9M0 0L-10 9M0 0L20 9M0 0L-20 9" style="stroke: red; fill: none;"></path>',
    '<g transform="scale(2)"><text x="1">a</text></g>',
    '<path d="M12 5a2 2 0 1 1 -4 0a2 2 0 1 1 4 0zM22 5a2 2 0 1 1 -4 0a2 2 0 1 1 4 0zM32 5a2 2 0 1 1 -4 0a2 2 0 1 1 4 0z" style="stroke: red;"></path>',
    '<path d="M1 0 1 1 0 0z" style="fill: red;"></path>',
    '<polygon points="0,0 9,0 1,1 0,9" style="fill: red;"></polygon>',
  ])
})

test('thousands of shapes are a few paths', () => {
  const html = drawn(d => {
    for (let x = 0; x < 5000; x++) disc(d, x)
  })
  expect(paths(html)).toBe(50)
})

test('columns that can be seen through are one path as far as none lies over another', () => {
  const html = drawn(d => {
    for (const x of [0, 2, 4, 3]) {
      const points = `${x},0 ${x + 2},0 ${x + 2},9 ${x},9 `
      d.open('polyline').set('points', points).set('style', 'stroke:none;fill:red').close()
    }
    disc(d, 1)
    disc(d, 2)
  }, false)
  expect(html.match(/ d="[^"]*"|<circle/g)).toEqual([
    ' d="M0 0 2 0 2 9 0 9M2 0 4 0 4 9 2 9M4 0 6 0 6 9 4 9"',
    ' d="M3 0 5 0 5 9 3 9"',
    '<circle',
    '<circle',
  ])
})
