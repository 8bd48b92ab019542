import type { CRepere } from '../../objects/geometry/frame'
import type { CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { CPointInterieurPolygone } from '../../objects/geometry/regionPoints'
import { CSegment } from '../../objects/geometry/segments'
import { colours, handle, hidden } from './Page'
import { draw, type Place, Space } from './Space'

/** Places of the sliders, from the top. */
const row = (n: number) => [24, 30 + 28 * n, 100] as const

type Base = readonly (readonly [string, string])[]

const rectangle = (a: string, b: string): Base => [
  [`-${a}/2`, `-${b}/2`],
  [`${a}/2`, `-${b}/2`],
  [`${a}/2`, `${b}/2`],
  [`-${a}/2`, `${b}/2`],
]

/** Vertices at a height above those of a base, from a letter on. */
const level = (base: Base, z: string, first = 0): Record<string, Place> =>
  Object.fromEntries(base.map(([x, y], k) => ['ABCDEFGH'[first + k], [x, y, z]]))

const prism = (base: Base, height: string) => ({
  ...level(base, `-${height}/2`),
  ...level(base, `${height}/2`, base.length),
})

/** The faces of a prism on four vertices; opposite ones are alike. */
const boxFaces = ['DCBA', 'ABFE', 'BCGF', 'EFGH', 'CDHG', 'DAEH']

/** A base whose vertices are dragged, and the way round in which they stand. */
const triangle: Base = ['A', 'B', 'C'].map(name => [`x${name}`, `y${name}`] as const)
const triangleSense = '(xB-xA)*(yC-yA)-(yB-yA)*(xC-xA)'

/** The ground seen from above, on which points of the base are dragged. */
class Plan {
  private readonly s: Space
  private readonly rep: CRepere
  private readonly square: CPolygone

  constructor(s: Space) {
    this.s = s
    this.rep = s.plane(74, 332, 16)
    const corners = [
      [20, 386],
      [128, 386],
      [128, 278],
      [20, 278],
    ].map(([x, y]) => s.pin(x, y))
    this.square = s.add(CPolygone, {
      ...{ colPoints: [...corners, corners[0]], couleur: colours.faint },
    })
  }

  /** A point to be dragged; formulas call its coordinates by its name, as in `xA` and `yA`. */
  free(name: string, x: number, y: number): CPt {
    const { s, rep, square: polygoneAssocie } = this
    const point = s.add(CPointInterieurPolygone, { polygoneAssocie, nomMasque: true, ...handle })
    point.placeEn(74 + 16 * x, 332 - 16 * y)
    s.coordinates(rep, point, `x${name}`, `y${name}`)
    s.text(point, name, { taillePolice: 12, decX: 5, decY: -14 })
    return point
  }

  at(x: string, y: string): CPt {
    return this.s.at(this.rep, x, y)
  }

  outline(...points: CPt[]): void {
    const colPoints = [...points, points[0]]
    this.s.add(CPolygone, { colPoints, couleur: colours.soft })
  }
}

const pyramidFaces = ['DCBA', 'ABS', 'BCS', 'CDS', 'DAS']

/** A pyramid on a rectangle, whose apex stands over a point that is dragged on the plan. */
function pyramid(sides: readonly [string, string]) {
  const s = new Space()
  const names = [...new Set(sides)]
  names.forEach((name, k) => {
    s.slider(name, [1, 5, 0.1], 4 - k, row(k))
  })
  s.slider('h', [0.5, 5, 0.1], 4, row(names.length))
  const [a, b] = sides
  const plan = new Plan(s)
  const base = rectangle(a, b)
  plan.outline(...base.map(([x, y]) => plan.at(x, y)))
  plan.free('H', 0, 0)
  const { S, H } = draw(s, {
    vertices: { ...level(base, '-h/2'), S: ['xH', 'yH', 'h/2'] },
    faces: pyramidFaces,
    inner: { H: ['xH', 'yH', '-h/2'] },
  })
  s.dashed(S, H, colours.first)
  return s
}

export const solids = {
  cube() {
    const s = new Space()
    s.slider('a', [1, 5, 0.1], 4, row(0))
    const { A, B } = draw(s, { vertices: prism(rectangle('a', 'a'), 'a'), faces: boxFaces })
    const edge = s.add(CSegment, { point1: A, point2: B, ...hidden })
    s.onLine(edge, 0.4, { nom: 'M', decX: -4, decY: 4, ...handle })
    return s
  },

  boite() {
    const s = new Space()
    s.slider('a', [0.5, 5, 0.1], 3, row(0))
    s.slider('b', [0.5, 5, 0.1], 5, row(1))
    s.slider('c', [0.5, 5, 0.1], 3, row(2))
    s.calculation('V', 'a*b*c')
    s.text(s.pin(24, 108), '#IV#N = #Iabc#N = #Val(V,3)')
    draw(s, { vertices: prism(rectangle('a', 'b'), 'c'), faces: boxFaces })
    return s
  },

  tetra() {
    const s = new Space(-78)
    s.slider('h', [0.5, 5, 0.1], 4, row(0))
    const plan = new Plan(s)
    plan.outline(plan.free('A', -2.4, -1.6), plan.free('B', 2.6, -1.2), plan.free('C', -0.4, 2.4))
    plan.free('D', 0.2, 0)
    draw(s, {
      vertices: { ...level(triangle, '-h/2'), D: ['xD', 'yD', 'h/2'] },
      faces: ['CBA', 'ABD', 'BCD', 'CAD'],
      sense: triangleSense,
    })
    return s
  },

  tetrareg() {
    const s = new Space(-78)
    s.slider('a', [1, 5, 0.1], 5, row(0))
    s.calculation('r', 'a/sqrt(3)')
    s.calculation('h', 'a*sqrt(2/3)')
    s.text(s.pin(24, 52), '#Ih#N = #Val(h,2)')
    const { D, H } = draw(s, {
      vertices: {
        A: ['-a/2', '-r/2', '-h/3'],
        B: ['a/2', '-r/2', '-h/3'],
        C: ['0', 'r', '-h/3'],
        D: ['0', '0', '2*h/3'],
      },
      faces: ['CBA', 'ABD', 'BCD', 'CAD'],
      inner: { H: ['0', '0', '-h/3'] },
    })
    s.dashed(D, H, colours.first)
    return s
  },

  pyrcarre: () => pyramid(['a', 'a']),

  pyrregbasecar() {
    const s = new Space()
    s.slider('a', [1, 5, 0.1], 4, row(0))
    s.slider('h', [0.5, 5, 0.1], 4.5, row(1))
    const { S, O } = draw(s, {
      vertices: { ...level(rectangle('a', 'a'), '-h/2'), S: ['0', '0', 'h/2'] },
      faces: pyramidFaces,
      inner: { O: ['0', '0', '-h/2'] },
    })
    s.dashed(S, O, colours.first)
    return s
  },

  pyrrect: () => pyramid(['a', 'b']),

  prismtriang() {
    const s = new Space(-78)
    s.slider('h', [0.5, 5, 0.1], 4, row(0))
    const plan = new Plan(s)
    plan.outline(plan.free('A', -2, -1.6), plan.free('B', 2.4, -1.2), plan.free('C', 0, 2))
    draw(s, {
      vertices: prism(triangle, 'h'),
      faces: ['CBA', 'ABED', 'BCFE', 'DEF', 'CADF'],
      sense: triangleSense,
    })
    return s
  },

  prismtrap() {
    const s = new Space(-78)
    s.slider('a', [1, 5, 0.1], 5, row(0))
    s.slider('b', [0.5, 4, 0.1], 2.5, row(1))
    s.slider('h', [0.5, 5, 0.1], 3, row(2))
    const plan = new Plan(s)
    // The sides a and b stay parallel wherever D goes.
    const D = plan.free('D', -1.5, 1.5)
    const base: Base = [
      ['-a/2', '-2'],
      ['a/2', '-2'],
      ['xD+b', 'yD'],
      ['xD', 'yD'],
    ]
    plan.outline(...base.slice(0, 3).map(([x, y]) => plan.at(x, y)), D)
    draw(s, {
      vertices: prism(base, 'h'),
      faces: boxFaces,
      sense: 'yD+2',
    })
    return s
  },
}
