import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CMatrice } from '../../calculation/objects/matrices'
import { CMesureY } from '../../calculation/objects/measures'
import { RgbaColor } from '../../kernel/base/colors'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { CRepere } from '../../objects/geometry/frame'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { centred } from './Builder'
import { Chart } from './Chart'
import { spoken } from './families'
import { colours, handle, hidden, type TextLook } from './Page'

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
  for (const [name, { from, to, couleur, on }] of Object.entries(series)) {
    const [left, right, middle] = [from, to, (from + to) / 2].map(x => `k/(k<=${count})+(${x / 5})`)
    const [low, high] = [on ? `${on}(1,k)` : '0', `${name}(1,k)`]
    c.repeat(k, c.bar(left, right, high, couleur, low))
    const number = (suffix: string, formula: string, height: string, look: TextLook) =>
      c.values(k, c.calculation(name + suffix, formula), c.at(c.rep, middle, height), {
        ...{ taillePolice: 12, ...look },
      })
    if (on !== undefined)
      number('k', `${high}-${low}`, `(${low}+${high})/2`, { couleur: RgbaColor.white })
    if (on !== ground) number('s', high, high, { decY: -14 })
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
  c.scale({ xmin: '0.4', xmax: '12.6', ymax: 'max' }, { top: 60 })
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
        ...{ rep: steps, abs, ord, absLibres: false, ordLibres: false, nomMasque: true },
        ...{ absMin: place, absMax: place, ordMin: least, ordMax: c.value('max'), ...handle },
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
      ...{ pointATracer, variableGeneratrice: k, nombreDePoints: 12, couleur, motif },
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
  c.cells('x', [0, 5, 8, 10, 12, 15, 20, 25, 30, 35, 40, 45], 'n+1', [40, 40])
  c.cells('e', [3, 4, 7, 8, 6, 2, 1, 1, 1, 1, 1], 'n', [62, 65])
  c.fonction('w', 'x(1,i+1)-x(1,i)', 'i')
  c.fonction('h', '(w(i)>0)*e(1,i)/max(w(i),0.000001)', 'i')
  c.sorted('tops', 'h(j)', 'n')
  const ends = { xmin: 'x(1,1)', xmax: 'max(x(1,n+1),x(1,1)+1)', ymax: '1.12*max(tops(1,n),0.001)' }
  c.scale(ends, { top: 100, levels: false })
  const k = c.running('k', 1, 12)
  const bar = c.bar('x(1,k)', 'x(1,k+1)/(k<=n&w(k)>0)', 'h(k)')
  c.repeat(k, bar)
  bar.bord.donneCouleur(RgbaColor.white)
  c.repeat(k, bar.bord)
  const middle = c.at(c.rep, '(x(1,k)+x(1,k+1))/2/(k<=n&w(k)>0)', 'h(k)')
  c.values(k, c.calculation('ek', 'e(1,k)'), middle, { decY: -10 })
  c.values(k, c.calculation('xk', 'x(1,k)'), c.at(c.rep, 'xk/(k<=n+1)', '0'), { decY: 14 })
  c.base(false)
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
  if (stacked) c.row('s', 'a(1,j)+b(1,j)', '12')
  c.sorted('tops', stacked ? 's(1,j)' : 'max(a(1,j),b(1,j))', 'n')
  const ends = { xmin: '0.4', xmax: 'n+0.6', ymax: '1.12*max(tops(1,n),0.001)' }
  c.scale(ends, { top: 100 })
  const k = stacked
    ? columns(
        c,
        { a: { ...whole, couleur: first, on: ground }, s: { ...whole, couleur: second, on: 'a' } },
        'n',
      )
    : columns(c, { a: { ...leftHalf, couleur: first }, b: { ...rightHalf, couleur: second } }, 'n')
  c.base(false)
  c.values(k, k, c.at(c.rep, 'k/(k<=n)', '0'), { decY: 14 })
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
