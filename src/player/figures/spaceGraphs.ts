/*
 * Draws a point with the box of its coordinates in a frame of space, and a surface z = f(x, y) as
 * a net of lines. Both go through `drawAxes` and end with `nameAll`, once the corners it is told
 * of are set. In the frames, unit lengths are put into formulas as text, so a number and the name
 * of a slider serve alike.
 */
import { StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { colours } from '../../objects/Builder'
import { CLieuParVariable } from '../../objects/display/loci'
import { CVecteur } from '../../objects/geometry/segments'
import { nameAll, type Place, Space } from './Space'

const { ink, soft, first, second } = colours

const axes = ['x', 'y', 'z'] as const

/** An arrow from the origin along an axis. */
function arrow(s: Space, axis: number, length: string, couleur = ink): void {
  const [point1, point2] = ['0', length].map(distance => s.project(along(axis, distance)))
  const style = s.style(StrokeStyle.styleTraitContinu, couleur === ink ? 1 : 2)
  s.add(CVecteur, { point1, point2, couleur, style, nomMasque: true })
}

/** A place on an axis. */
const along = (axis: number, distance: string): Place =>
  axes.map((_, k) => (k === axis ? distance : '0'))

/** The axes, and their ends to be named. */
function drawAxes(s: Space, length: string): void {
  s.corner('O', along(0, '0'))
  axes.forEach((name, k) => {
    arrow(s, k, length)
    s.corner(name, along(k, length))
  })
}

const axisNames = { x: ink, y: ink, z: ink }
const axisLines = ['Ox', 'Oy', 'Oz']

/** A frame of space, with a point and the box of its coordinates; gives the length of each unit. */
function frame(s: Space, units: readonly [string, string, string]): Space {
  axes.forEach((name, k) => {
    s.slider(name, [-3, 3, 0.5], [2, 3, 2.5][k], [24, 30 + 28 * k, 100])
  })
  s.text(s.pin(24, 108), `M(${axes.map(name => `#Val(${name},1)`).join(' ; ')})`, {
    couleur: second,
  })
  drawAxes(s, '4.4')
  // Each bit stands for an axis along which the coordinate is that of M and not 0: 5 has x and z
  // without y, 0 is the origin and 7 is M itself.
  const corner = (bits: number): Place =>
    axes.map((name, k) => (bits & (1 << k) ? `${name}*${units[k]}` : '0'))
  const corners = Array.from({ length: 8 }, (_, bits) => s.project(corner(bits)))
  // Each edge is drawn once, from the end that lacks the bit: twelve in all.
  corners.forEach((from, bits) => {
    for (const bit of [1, 2, 4]) if (!(bits & bit)) s.dashed(from, corners[bits | bit], soft)
  })
  units.forEach((length, k) => {
    arrow(s, k, length, first)
  })
  const places = {
    I: along(0, units[0]),
    J: along(1, units[1]),
    K: along(2, units[2]),
    M: corner(7),
    P: corner(6),
    Q: corner(5),
    R: corner(3),
    U: corner(1),
    V: corner(2),
    W: corner(4),
  }
  for (const [nom, at] of Object.entries(places)) s.corner(nom, at)
  s.project(corner(7), { nom: 'M', couleur: second, motif: PointMotifs.grandRond })
  const names = { ...axisNames, O: ink, I: first, J: first, K: first, M: second }
  // The other three edges of the box lie on the axes, which `axisLines` already holds.
  nameAll(s, names, [...axisLines, ...'MP MQ MR PV PW QU QW RU RV'.split(' ')])
  return s
}

export const spaceGraphs = {
  reporthog() {
    const s = new Space(25)
    const units = ['OI', 'OJ', 'OK'] as const
    units.forEach((name, k) => {
      s.slider(name, [0.5, 1.4, 0.1], [1.4, 1.1, 0.8][k], [24, 290 + 28 * k, 100])
    })
    return frame(s, units)
  },

  reporthon: () => frame(new Space(32), ['1.3', '1.3', '1.3']),

  surf() {
    const s = new Space(-60, 'radian')
    s.fonction('f', 'cos(x)*cos(y)', 'x', 'y')
    s.field('f', '#Iz#N = #If#N(#Ix#N, #Iy#N) = ', 24, 110, 16)
    s.slider('a', [1, 6, 0.5], 3, [24, 60, 100])
    s.slider('n', [4, 24, 1], 16, [24, 88, 100])
    // Lines k = 0 to n from side to side of the square, and what runs along each.
    const [k, t] = [s.running('k', 0, 24), s.running('t', 0, 40)]
    // For k beyond n the test is 0, and the division leaves p undefined, so those lines vanish.
    // With n = 16, k = 0, 8 and 16 give -2.9, 0 and 2.9.
    s.calculation('p', '2.9*(2*k/n-1)/(k<=n)')
    s.calculation('q', '2.9*(t/20-1)')
    // The square reaches 2.9 to each side of the origin whatever a is: s turns these lengths into
    // values of x and y, and `seen` turns z back. Its cut at 1.1*a thus always comes at 3.19.
    s.calculation('s', 'a/2.9')
    // What lies too high or too low for the page is left out.
    s.fonction('seen', 'x/s/(abs(x)<=1.1*a)', 'x')
    // The turn by θ and the tilt by φ are written out here. One coordinate is fixed by k while t
    // moves the other, so two calls with p and q exchanged make the net.
    const line = (x: string, y: string) => {
      const up = `seen(f(s*${x},s*${y}))*cφ-(${x}*cθ+${y}*sθ)*sφ`
      const pointATracer = s.at(s.rep, `${y}*cθ-${x}*sθ`, up)
      const locus = {
        pointATracer,
        variableGeneratrice: t,
        nombreDePoints: 41,
        couleur: first,
      }
      s.repeat(k, s.add(CLieuParVariable, locus))
    }
    line('p', 'q')
    line('q', 'p')
    drawAxes(s, '3.9')
    nameAll(s, axisNames, axisLines)
    return s
  },
}
