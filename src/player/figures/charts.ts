import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CMatrice } from '../../calculation/objects/matrices'
import { CMesureY } from '../../calculation/objects/measures'
import { RgbaColor } from '../../kernel/base/colors'
import { centred, colours, handle, hidden } from '../../objects/Builder'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { CRepere } from '../../objects/geometry/frame'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { Chart } from './Chart'
import { spoken } from './families'
import type { TextLook } from './Page'

const { first, second } = colours

// Monthly charts: the columns are drawn by dragging their tops.

interface Series {
  /** Where its columns lie about the middle of a month, in fifths of a month. */
  readonly from: number
  readonly to: number
  readonly couleur: RgbaColor
  /** It is one of several on top of each other: on the ground, or on the series of a name. */
  readonly on?: string
}

const ground = ''

/** Columns that fill their place, or share it. */
const whole = { from: -2, to: 2 }
const leftHalf = { from: -2, to: 0 }
const rightHalf = { from: 0, to: 2 }

/** A column is not cut down to the height of the chart: it would keep that when the chart grows again. */
const highest = '999999'

/** What can be read on a column. */
const onFill = (couleur: RgbaColor) => (couleur === second ? colours.ink : RgbaColor.white)

/**
 * How wide a number is in pixels, nearly, and whether one at a height would lie on that of the left column
 * of a month: those of the right columns then stand higher.
 */
function keepApart(c: Chart, from: string): void {
  const decimals = '(abs(x-intgr(x+0.5))>0.00001)*1.5+(abs(10*x-intgr(10*x+0.5))>0.0001)'
  c.fonction('wide', `7*(1+intgr(ln(max(1,abs(x)))/ln(10)+0.00001)+(x<0)+${decimals})`, 'x')
  const beside = (column: string, distance: number) => {
    const isNear = `abs(x-${from}(1,${column}))<13*py`
    return `(${isNear})*(wide(y)+wide(${from}(1,${column}))>${2 * distance}/px-4)`
  }
  const next = 'min(12,i+1)'
  c.fonction('hits', `${beside('i', 0.4)}+(i<12)*${beside(next, 0.6)}`, 'x', 'y', 'i')
}

/**
 * The columns of series with their values, as many as a formula says. The matrix of each name holds the
 * heights of its tops.
 */
function columns(
  c: Chart,
  series: Readonly<Record<string, Series>>,
  count = '12',
): CVariableBornee {
  const k = c.running('k', 1, 12)
  const names = Object.keys(series)
  c.pixels()
  for (const [name, { from, to, couleur, on }] of Object.entries(series)) {
    const [left, right, middle] = [from, to, (from + to) / 2].map(x => `k/(k<=${count})+(${x / 5})`)
    const [low, high] = [on ? `${on}(1,k)` : '0', `${name}(1,k)`]
    c.repeat(k, c.bar(left, right, high, couleur, low))
    const number = (suffix: string, formula: string, height: string, look: TextLook = {}) =>
      c.values(k, c.calculation(name + suffix, formula), c.at(c.rep, middle, height), {
        taillePolice: 12,
        ...look,
      })
    // A part that is too low has no room for its number.
    const isHigh = `(${high}-${low}>=20*py)`
    if (on !== undefined)
      number('k', `${high}-${low}`, `(${low}+${high})/2/${isHigh}`, { couleur: onFill(couleur) })
    if (on === ground) continue
    let above = '14*py'
    if (on === undefined && name !== names[0]) {
      keepApart(c, names[0])
      const isFree = (lines: number) => `hits(${high}+${13 * lines}*py,${high},k)=0`
      above = `(14+13*si(${isFree(0)},0,si(${isFree(1)},1,2)))*py`
    }
    // Level lines end at it, but neighbours are not cut.
    number('s', high, `${high}+si(${high}<0,-14*py,${above})`, {
      effacementFond: from === whole.from && to === whole.to,
    })
  }
  return k
}

interface Drawn extends Series {
  readonly values: readonly number[]
}

function monthly(
  months: readonly string[],
  max: string,
  series: Readonly<Record<string, Drawn>>,
): Chart {
  const c = new Chart()
  c.calculation('max', max)
  c.field('max', 'max = ', 5, 64, 14)
  c.scale({ xmin: '0.4', xmax: '12.6', ymax: 'si(max>0,max,1)' }, { top: 64 })
  const [o, i, j] = [
    ['0', '0'],
    ['0.2', '0'],
    ['0', '1'],
  ].map(([x, y]) => c.at(c.rep, x, y))
  const steps = c.add(CRepere, { o, i, j, ...hidden })
  for (const [name, { values, from, to, on }] of Object.entries(series)) {
    const terms = values.map((ord, month) => {
      const abs = 5 * (month + 1) + (from + to) / 2
      const place = c.value(String(abs))
      const least = c.value(on ? `${on}${month + 1}` : '0')
      const pointMesure = c.add(CPointBaseEnt, {
        rep: steps,
        abs,
        ord,
        absLibres: false,
        ordLibres: false,
        nomMasque: true,
        absMin: place,
        absMax: place,
        ordMin: least,
        ordMax: c.value(highest),
        ...handle,
      })
      const nomCalcul = `${name}${month + 1}`
      c.add(CMesureY, { repereAssocie: steps, pointMesure, nomCalcul })
      return c.value(`intgr(${nomCalcul}+0.5)`)
    })
    c.add(CMatrice, { nomCalcul: name, tabVal: [terms] })
  }
  const k = columns(c, series)
  // The points again, on top of the columns.
  for (const [name, { from, to }] of Object.entries(series)) {
    const pointATracer = c.at(c.rep, `k+(${(from + to) / 10})`, `${name}(1,k)`)
    const { couleur, motif } = handle
    c.add(CLieuDiscretParVariable, {
      pointATracer,
      variableGeneratrice: k,
      nombreDePoints: 12,
      couleur,
      motif,
    })
  }
  c.base(false)
  months.forEach((month, n) => {
    c.text(c.at(c.rep, String(n + 1), '0'), month, { ...centred, decY: 14, taillePolice: 13 })
  })
  return c
}

// Charts of typed numbers.

/** Classes with bounds of their own: the areas of the columns carry the counts, not their heights. */
function histogram(): Chart {
  const c = new Chart()
  c.slider('n', [1, 11, 1], 6, [24, 20])
  c.cells('x', [0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55], 'n+1', [40, 40])
  c.cells('e', [3, 4, 7, 8, 6, 2, 1, 1, 1, 1, 1], 'n', [62, 65])
  c.fonction('w', 'x(1,i+1)-x(1,i)', 'i')
  c.fonction('h', 'si(w(i)>0,max(0,e(1,i))/w(i),0)', 'i')
  c.sorted('tops', 'h(j)', 'n')
  const xmax = 'si(x(1,n+1)>x(1,1),x(1,n+1),x(1,1)+1)'
  const ymax = 'si(tops(1,n)>0,1.12*tops(1,n),1)'
  c.scale({ xmin: 'x(1,1)', xmax, ymax }, { top: 100, levels: false })
  c.pixels()
  const k = c.running('k', 1, 12)
  const bar = c.bar('x(1,k)', 'x(1,k+1)/(k<=n&w(k)>0)', 'h(k)')
  c.repeat(k, bar)
  bar.bord.donneCouleur(RgbaColor.white)
  c.repeat(k, bar.bord)
  // A narrow column has room for its number only where it is a summit.
  const hasRoom = '(w(k)>=14*px|(h(k)>=h(max(1,k-1))&h(k)>=h(min(n,k+1))))'
  const middle = c.at(c.rep, `(x(1,k)+x(1,k+1))/2/(k<=n&w(k)>0&${hasRoom})`, 'h(k)')
  c.values(k, c.calculation('ek', 'e(1,k)'), middle, { decY: -10 })
  // Numbers of narrow classes stand on two lines, those of the narrowest are left out.
  const isNarrow = (from: string, to: string) =>
    `(x(1,${to})>x(1,${from})&x(1,${to})-x(1,${from})<26*px)`
  const isLower = `(mod(k,2)=0&(${isNarrow('max(1,k-1)', 'k')}|${isNarrow('k', 'min(12,k+1)')}))`
  const isShown = `(k<=n+1&(k<3|k=n+1|x(1,k)-x(1,max(1,k-2))>=26*px))`
  c.values(k, c.calculation('xk', 'x(1,k)'), c.at(c.rep, `xk/${isShown}`, `-13*py*${isLower}`), {
    decY: 14,
  })
  c.base(false)
  // What an area means.
  c.calculation('unit', c.nice('unit', '840*px*py'))
  const key = c.plane(340, 27, 1)
  const corners = c.rectangle(key, ['0', 'unit/(14*px*py)'], ['0', '14'])
  c.filled(corners, first)
  const vertically = { alignementVertical: centred.alignementVertical }
  c.text(c.at(key, 'unit/(14*px*py)+8', '7'), '= #Val(unit)', vertically)
  return c
}

/** Two series of typed numbers, side by side or on top of each other. */
function twoSeries(stacked: boolean): Chart {
  const c = new Chart()
  c.slider('n', [1, 12, 1], 6, [24, 20])
  const rows = {
    a: [12, 15, 9, 14, 18, 11, 8, 10, 13, 9, 7, 12],
    b: [8, 11, 13, 10, 9, 15, 12, 7, 9, 14, 10, 6],
  }
  Object.entries(rows).forEach(([name, values], row) => {
    c.swatch(26, 48 + 25 * row, [first, second][row])
    c.cells(name, values, 'n', [40, 40 + 25 * row])
  })
  // Parts of a sum are not negative.
  if (stacked) {
    c.row('p', 'max(0,a(1,j))', '12')
    c.row('s', 'p(1,j)+max(0,b(1,j))', '12')
  }
  c.sorted('tops', stacked ? 's(1,j)' : 'max(0,max(a(1,j),b(1,j)))', 'n')
  c.sorted('lows', stacked ? '0' : 'min(0,min(a(1,j),b(1,j)))', 'n')
  const [least, most] = ['lows(1,1)', 'tops(1,n)']
  const room = `0.12*(${most}-${least})`
  const ymin = `${least}-(${least}<0)*${room}`
  const ymax = `si(${most}>${least},${most}+${room},1)`
  c.scale({ xmin: '0.4', xmax: 'n+0.6', ymin, ymax }, { top: 100 })
  const k = stacked
    ? columns(
        c,
        { p: { ...whole, couleur: first, on: ground }, s: { ...whole, couleur: second, on: 'p' } },
        'n',
      )
    : columns(c, { a: { ...leftHalf, couleur: first }, b: { ...rightHalf, couleur: second } }, 'n')
  c.base(false)
  c.values(k, k, c.at(c.rep, 'k/(k<=n)', 'ymin'), { decY: 14 })
  return c
}

const months = {
  fr: 'janv. févr. mars avr. mai juin juil. août sept. oct. nov. déc.'.split(' '),
  en: Array.from({ length: 12 }, (_, k) => String(k + 1)),
}

/** Millimetres of rain in two towns. */
const [here, there] = [
  [52, 41, 48, 53, 65, 54, 63, 43, 54, 62, 52, 58],
  [30, 35, 42, 48, 40, 22, 10, 16, 45, 70, 66, 45],
]
const sums = here.map((height, month) => height + there[month])

/** A monthly chart for each language. */
const drawn = (max: string, series: Readonly<Record<string, Drawn>>) =>
  spoken((names: readonly string[]) => monthly(names, max, series), months)

export const charts = {
  histogParam: histogram,
  histogDoubleParam: () => twoSeries(false),
  histogEmpileParam: () => twoSeries(true),
  histogSimpleMensuel: drawn('100', { a: { ...whole, values: here, couleur: first } }),
  histogDoubleMensuel: drawn('100', {
    a: { ...leftHalf, values: here, couleur: first },
    b: { ...rightHalf, values: there, couleur: second },
  }),
  histogDoubleMensuelEmpile: drawn('160', {
    a: { ...whole, values: here, couleur: first, on: ground },
    b: { ...whole, values: sums, couleur: second, on: 'a' },
  }),
}
