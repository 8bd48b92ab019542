import { StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { CLieuParVariable } from '../../objects/display/loci'
import { CVecteur } from '../../objects/geometry/segments'
import { centred } from './Builder'
import { colours } from './Page'
import { type Place, Space } from './Space'

const axes = ['x', 'y', 'z'] as const

/** An arrow from the origin along an axis, with a text beyond its end. */
function arrow(s: Space, axis: number, length: string, text: string, couleur = colours.ink): void {
  const place = (distance: string) => axes.map((_, k) => (k === axis ? distance : '0'))
  const [point1, point2, label] = ['0', length, `${length}+0.3`].map(distance =>
    s.project(place(distance)),
  )
  const style = s.style(StrokeStyle.styleTraitContinu, couleur === colours.ink ? 1 : 2)
  s.add(CVecteur, { point1, point2, couleur, style, nomMasque: true })
  s.text(label, text, { ...centred, couleur })
}

/** A frame of space, with a point and the box of its coordinates; gives the length of each unit. */
function frame(s: Space, units: readonly [string, string, string]): Space {
  axes.forEach((name, k) => {
    s.slider(name, [-3, 3, 0.5], [2, 3, 2.5][k], [24, 30 + 28 * k, 100])
  })
  axes.forEach((name, k) => {
    arrow(s, k, '3.8', `#I${name}`)
  })
  const corner = (bits: number): Place =>
    axes.map((name, k) => (bits & (1 << k) ? `${name}*${units[k]}` : '0')) as [
      string,
      string,
      string,
    ]
  const corners = Array.from({ length: 8 }, (_, bits) => s.project(corner(bits)))
  corners.forEach((from, bits) => {
    for (const bit of [1, 2, 4])
      if (!(bits & bit)) s.dashed(from, corners[bits | bit], colours.soft)
  })
  units.forEach((length, k) => {
    arrow(s, k, length, 'IJK'[k], colours.first)
  })
  const look = { nom: 'M', couleur: colours.second, motif: PointMotifs.grandRond }
  const M = s.project(corner(7), look)
  const text = `M(${axes.map(name => `#Val(${name},1)`).join(' ; ')})`
  s.text(M, text, { couleur: colours.second, effacementFond: true, decX: 10, decY: 4 })
  return s
}

export const spaceGraphs = {
  reporthog() {
    const s = new Space(25)
    const units = ['OI', 'OJ', 'OK'] as const
    units.forEach((name, k) => {
      s.slider(name, [0.5, 1.5, 0.1], [1.3, 1, 0.7][k], [24, 290 + 28 * k, 100])
    })
    return frame(s, units)
  },

  reporthon: () => frame(new Space(25), ['1', '1', '1']),

  surf() {
    const s = new Space(-60, 'radian')
    s.fonction('f', 'cos(x)*cos(y)', 'x', 'y')
    s.field('f', '#Iz#N = #If#N(#Ix#N, #Iy#N) = ', 24, 110, 16)
    s.slider('a', [1, 6, 0.5], 3, [24, 60, 100])
    s.slider('n', [4, 24, 1], 16, [24, 88, 100])
    // Lines k = 0 to n from side to side of the square, and what runs along each.
    const [k, t] = [s.running('k', 0, 24), s.running('t', 0, 40)]
    s.calculation('p', 'a*(2*k/n-1)/(k<=n)')
    s.calculation('q', 'a*(t/20-1)')
    const line = (x: string, y: string) => {
      const place = [x, y, `f(${x},${y})`].map(length => `2.6*${length}/a`)
      const pointATracer = s.project(place)
      const locus = {
        pointATracer,
        variableGeneratrice: t,
        nombreDePoints: 41,
        couleur: colours.first,
      }
      s.repeat(k, s.add(CLieuParVariable, locus))
    }
    line('p', 'q')
    line('q', 'p')
    axes.forEach((name, axis) => {
      arrow(s, axis, '3.4', `#I${name}`)
    })
    return s
  },
}
