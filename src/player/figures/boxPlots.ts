import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { RgbaColor } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { centred, colours } from '../../objects/Builder'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { Chart } from './Chart'

/** Marks out of 20, in the order in which they were given. */
const marks = [
  ...[12, 7, 15, 9, 11, 18, 10, 13, 5, 14, 11, 8, 16, 12, 3, 10, 13, 9, 11, 17, 6, 12, 14, 10],
  ...[8, 15, 11, 12, 19, 7, 13, 10, 9, 14, 12, 11],
]
const others = [
  ...[14, 9, 12, 16, 11, 13, 15, 10, 12, 17, 13, 8, 14, 12, 18, 11, 13, 15, 12, 10, 16, 14, 13, 9],
]
const mostNumbers = marks.length

interface Row {
  readonly n: string
  readonly data: string
  readonly values: readonly number[]
  readonly couleur: RgbaColor
  /** How many of them there are at first. */
  readonly shown: number
}

/** The numbers of a series: those of its box, and the outer ones, from a sorted list. */
function summarise(c: Chart, { n, data }: Row, deciles: boolean): void {
  const sorted = `${data}s`
  c.sorted(sorted, `${data}(1,j)`, n)
  const rank = (part: string) => `${sorted}(1,-intgr(-${part}))`
  const named = (name: string, formula: string) => c.calculation(data + name, formula)
  c.calculation(`${data}k`, `${sorted}(1,k)`)
  named('min', `${sorted}(1,1)`)
  named('max', `${sorted}(1,${n})`)
  named('q1', rank(`${n}/4`))
  named('q2', `(${sorted}(1,intgr((${n}+1)/2))+${sorted}(1,intgr(${n}/2)+1))/2`)
  named('q3', rank(`3*${n}/4`))
  named('d1', deciles ? rank(`${n}/10`) : `${data}min`)
  named('d9', deciles ? rank(`9*${n}/10`) : `${data}max`)
}

/** A point for each number of a series, in order: `ak` is the one for a running `k`. */
function dots(c: Chart, k: CVariableBornee, x: string, y: string, couleur: RgbaColor): void {
  c.add(CLieuDiscretParVariable, {
    pointATracer: c.at(c.rep, x, y),
    variableGeneratrice: k,
    nombreDePoints: mostNumbers,
    motif: PointMotifs.rond,
    couleur,
  })
}

/** A box about a height of the frame, with its whiskers and what lies beyond them. */
function box(c: Chart, k: CVariableBornee, { data, couleur }: Row, y: number, half: number): void {
  const at = (name: string, dy = 0) => c.at(c.rep, data + name, String(y + dy))
  const upright = (name: string, size: number, width: number) =>
    c.line(at(name, -size), at(name, size), couleur, 0, width)
  const ends = [`${y - half}`, `${y + half}`] as const
  const corners = c.rectangle(c.rep, [`${data}q1`, `${data}q3`], ends)
  c.filled(corners, RgbaColor.colorWithOpacity(couleur, 0.25), couleur)
  c.line(at('d1'), at('q1'), couleur)
  c.line(at('q3'), at('d9'), couleur)
  for (const name of ['d1', 'd9']) upright(name, half / 2, 1)
  upright('q2', half, 3)
  dots(c, k, `${data}k/(${data}k<${data}d1|${data}k>${data}d9)`, String(y), couleur)
}

/** How the numbers of a box are called. */
const headings = {
  min: 'min',
  d1: 'D#L(1)',
  q1: 'Q#L(1)',
  q2: 'Q#L(2)',
  q3: 'Q#L(3)',
  d9: 'D#L(9)',
  max: 'max',
}

/** Where the boxes lie in the chart, one of them or two. */
const layouts = [
  { boxes: [0.74], half: 0.18 },
  { boxes: [0.74, 0.27], half: 0.16 },
]

const rowHeight = 25

function boxPlot(series: readonly Row[], deciles: boolean): Chart {
  const c = new Chart()
  const k = c.running('k', 1, mostNumbers)
  const page = c.plane(0, 0, 1)
  const at = (x: number, y: string) => c.at(page, String(x), `-(${y})`)
  /** A square in the colour of a row, in the middle of it. */
  const mark = (y: string, couleur: RgbaColor) =>
    c.filled(c.rectangle(page, ['21', '31'], [`-(${y})-5`, `-(${y})+5`]), couleur)

  // What is typed takes as many rows as it needs; the rest of the page follows.
  let rows = '0'
  series.forEach((row, place) => {
    const { n, data, values, couleur, shown } = row
    c.slider(n, [1, values.length, 1], shown, [24 + 270 * place, 20])
    c.cells(data, values, n, [40, 42, rows])
    mark(`50+${rowHeight}*(${rows})`, couleur)
    summarise(c, row, deciles)
    rows = `${rows}+1+intgr((${n}-1)/12)`
  })
  c.calculation('below', `60+${rowHeight}*(${rows})`)
  const shown = Object.entries(headings).filter(([name]) => deciles || !name.startsWith('d'))
  shown.forEach(([name, heading], column) => {
    const x = 56 + ((column + 0.5) * 520) / shown.length
    c.text(at(x, 'below'), heading, { ...centred, taillePolice: 13, couleur: colours.soft })
    series.forEach(({ data }, place) => {
      const look = { ...centred, taillePolice: 14 }
      c.text(at(x, `below+${20 * (place + 1)}`), `#Val(${data}${name},2)`, look)
    })
  })
  if (series.length > 1)
    series.forEach(({ couleur }, place) => {
      mark(`below+${20 * (place + 1)}`, couleur)
    })

  const [one, other = one] = series.map(({ data }) => data)
  c.calculation('least', `min(${one}min,${other}min)`)
  c.calculation('most', `max(${one}max,${other}max)`)
  c.calculation('d', c.nice('d', 'si(most>least,most-least,max(abs(most),1))/10'))
  const scale = { xmin: 'd*intgr(least/d-0.3)', xmax: '-d*intgr(-most/d-0.3)', ymax: '1' }
  c.scale(scale, { top: `below+${20 * series.length + 16}`, levels: false })
  const { boxes, half } = layouts[series.length - 1]
  series.forEach((row, place) => {
    box(c, k, row, boxes[place], half)
  })
  // Each number by itself, equal ones on top of each other.
  if (series.length === 1) {
    c.sorted('equal', 'somme(as(1,i)=as(1,j),i,1,n,1)', 'n')
    const height = 'min(0.06,0.48/equal(1,n))'
    dots(c, k, 'ak', `${height}*somme(as(1,i)=ak,i,1,k,1)`, colours.soft)
  }
  c.base()
  return c
}

const single = { n: 'n', data: 'a', values: marks, couleur: colours.first, shown: 24 }
const pair = [
  { ...single, values: marks.slice(0, 24), shown: 12 },
  { n: 'm', data: 'b', values: others, couleur: colours.second, shown: 12 },
]

export const boxPlots = {
  boiteMoustaches: () => boxPlot([single], false),
  boiteMoustachesAvecDec: () => boxPlot([single], true),
  boiteMoustachesDouble: () => boxPlot(pair, false),
  boiteMoustachesDoubleAvecDec: () => boxPlot(pair, true),
}
