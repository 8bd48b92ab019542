import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { RgbaColor } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { Chart } from './Chart'
import { colours } from './Page'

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
    ...{ pointATracer: c.at(c.rep, x, y), variableGeneratrice: k, nombreDePoints: mostNumbers },
    ...{ motif: PointMotifs.rond, couleur },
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

/** How the numbers of a box are written. */
const labels = {
  min: 'min',
  d1: 'D#L(1)',
  q1: 'Q#L(1)',
  q2: 'Q#L(2)',
  q3: 'Q#L(3)',
  d9: 'D#L(9)',
  max: 'max',
}

/** Where the parts of a page with one box lie, and with two. */
const layouts = [
  { shown: 24, texts: 120, top: 146, boxes: [0.74], half: 0.18 },
  { shown: 12, texts: 148, top: 190, boxes: [0.75, 0.25], half: 0.15 },
]

function boxPlot(series: readonly Row[], deciles: boolean): Chart {
  const c = new Chart()
  const { shown, texts, top, boxes, half } = layouts[series.length - 1]
  const k = c.running('k', 1, mostNumbers)
  series.forEach((row, place) => {
    const { n, data, values, couleur } = row
    c.slider(n, [1, values.length, 1], shown, [24 + 250 * place, 20])
    c.cells(data, values, n, [40, 38 + 54 * place])
    c.swatch(26, 46 + 54 * place, couleur)
    summarise(c, row, deciles)
    const text = Object.entries(labels)
      .filter(([name]) => deciles || !name.startsWith('d'))
      .map(([name, label]) => `${label} = #Val(${data}${name},2)`)
    const look = { couleur, taillePolice: 14 }
    c.text(c.pin(24, texts + 20 * place), text.join('     '), look)
  })
  const [one, other = one] = series.map(({ data }) => data)
  c.calculation('least', `min(${one}min,${other}min)`)
  c.calculation('most', `max(${one}max,${other}max)`)
  c.calculation('d', 'nice(max(most-least,0.001)/10)')
  const scale = { xmin: 'd*(intgr(least/d)-1)', xmax: 'd*(intgr(most/d)+2)', ymax: '1' }
  c.scale(scale, { top, levels: false })
  series.forEach((row, place) => {
    box(c, k, row, boxes[place], half)
  })
  // Each number by itself, equal ones on top of each other.
  if (series.length === 1) dots(c, k, 'ak', '0.06*somme(as(1,i)=ak,i,1,k,1)', colours.soft)
  c.base()
  return c
}

const single = { n: 'n', data: 'a', values: marks, couleur: colours.first }
const pair = [
  { ...single, values: marks.slice(0, 24) },
  { n: 'm', data: 'b', values: others, couleur: colours.second },
]

export const boxPlots = {
  boiteMoustaches: () => boxPlot([single], false),
  boiteMoustachesAvecDec: () => boxPlot([single], true),
  boiteMoustachesDouble: () => boxPlot(pair, false),
  boiteMoustachesDoubleAvecDec: () => boxPlot(pair, true),
}
