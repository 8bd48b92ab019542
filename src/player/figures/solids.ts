/*
 * Builds solids with flat faces as pages with sliders for their lengths and, for some, a plan on
 * which points are dragged. Each recipe first creates what carries a name: sliders, calculations,
 * dragged points. It then hands `draw` vertices whose coordinates are formulas in those names, so
 * the solid follows every change. Faces are strings of vertex letters, and their order decides
 * which sides are seen.
 */
import { centred, colours, handle } from '../../objects/Builder'
import type { CRepere } from '../../objects/geometry/frame'
import type { CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import type { TextLook } from './Page'
import { draw } from './polyhedra'
import { type Place, Space } from './Space'

/** Places of the sliders, from the top. */
const row = (n: number) => [24, 30 + 28 * n, 100] as const

/**
 * Corners of a base as formulas for x and y, counterclockwise seen from above: the faces list the
 * floor backwards, as it is seen from underneath.
 */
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

/**
 * Letters run on from the floor to the top: four corners give A to D below and E to H above, three
 * give A to C and D to F. With eight letters, a base has at most four corners.
 */
const prism = (base: Base, height: string) => ({
  ...level(base, `-${height}/2`),
  ...level(base, `${height}/2`, base.length),
})

/** The faces of a prism on four vertices; opposite ones are alike. */
const boxFaces = ['DCBA', 'ABFE', 'BCGF', 'EFGH', 'CDHG', 'DAEH']

/** A base whose vertices are dragged, and the way round in which they stand. */
const triangle: Base = ['A', 'B', 'C'].map(name => [`x${name}`, `y${name}`] as const)
/**
 * Twice the signed area of ABC, negative once a corner is dragged across the line of the other
 * two. `draw` multiplies the area of each face by it, so the right faces stay visible. At 0 no
 * face counts as seen, and all edges are dashed.
 */
const triangleSense = '(xB-xA)*(yC-yA)-(yB-yA)*(xC-xA)'

/** Where a point of the plan can go, as formulas in tenths. */
interface Limits {
  readonly right?: string
  readonly bottom?: string
}

/** The ground seen from above, on which points of the base are dragged. */
class Plan {
  private readonly s: Space
  private readonly rep: CRepere
  /**
   * Same origin as `rep`, with a unit a tenth as long: a start of -2.4 goes in here as -24, and
   * `rep` reads it as -2.4 again.
   */
  private readonly tenths: CRepere

  constructor(s: Space) {
    this.s = s
    this.rep = s.plane(84, 328, 20)
    this.tenths = s.plane(84, 328, 2)
    // Points go to 25 tenths at most and names stand 6 further out, so a square up to 32 holds
    // both.
    const colPoints = s.rectangle(this.tenths, ['-32', '32'], ['-32', '32'])
    s.add(CPolygone, { colPoints: [...colPoints, colPoints[0]], couleur: colours.faint })
  }

  /** A point to be dragged; formulas call its coordinates by its name, as in `xA` and `yA`. */
  free(name: string, x: number, y: number, { right = '25', bottom = '-25' }: Limits = {}): CPt {
    const { s, rep, tenths } = this
    const point = s.add(CPointBaseEnt, {
      rep: tenths,
      abs: 10 * x,
      ord: 10 * y,
      absLibres: false,
      ordLibres: false,
      absMin: s.value('-25'),
      absMax: s.value(right),
      ordMin: s.value(bottom),
      ordMax: s.value('25'),
      nomMasque: true,
      ...handle,
    })
    s.coordinates(rep, point, `x${name}`, `y${name}`)
    return point
  }

  name(name: string, place: CPt, look: TextLook = { decX: 5, decY: -14 }): void {
    this.s.text(place, name, { taillePolice: 12, ...look })
  }

  /** A triangle whose corners are dragged, their names around it. */
  triangle(corners: Readonly<Record<string, readonly [number, number]>>): void {
    const names = Object.keys(corners)
    this.outline(...names.map(name => this.free(name, ...corners[name])))
    // Moves a name 0.6 from its corner, straight away from the centre of gravity; the 0.001 keeps
    // the division defined if the corner lies there. At the start of `tetra`, the name of A stands
    // at about (-2.91, -1.91).
    const away = (name: string) => {
      const [x, y] = ['x', 'y'].map(
        axis => `${axis}${name}-(${names.map(one => axis + one).join('+')})/3`,
      )
      const distance = `(sqrt((${x})^2+(${y})^2)+0.001)`
      return [`x${name}+0.6*(${x})/${distance}`, `y${name}+0.6*(${y})/${distance}`] as const
    }
    for (const name of names) this.name(name, this.at(...away(name)), centred)
  }

  at(x: string, y: string): CPt {
    return this.s.at(this.rep, x, y)
  }

  outline(...points: CPt[]): void {
    const colPoints = [...points, points[0]]
    this.s.add(CPolygone, { colPoints, couleur: colours.soft })
  }
}

/**
 * Each edge occurs once in each direction, as AB in ABS and BA in DCBA: by that `edgesOf` finds
 * the two faces of an edge.
 */
const pyramidFaces = ['DCBA', 'ABS', 'BCS', 'CDS', 'DAS']

/** A pyramid on a rectangle, whose apex stands over a point that is dragged on the plan. */
function pyramid(sides: readonly [string, string]) {
  const s = new Space()
  const names = [...new Set(sides)]
  names.forEach((name, k) => {
    s.slider(name, [2, 5, 0.1], 4 - k, row(k))
  })
  s.slider('h', [1, 5, 0.1], 4, row(names.length))
  const [a, b] = sides
  const plan = new Plan(s)
  const base = rectangle(a, b)
  plan.outline(...base.map(([x, y]) => plan.at(x, y)))
  // Must come before `draw`, where xH and yH place both the apex and the foot of the height. H can
  // leave the base; the solid still has no dents.
  plan.name('H', plan.free('H', 0, 0))
  draw(s, {
    vertices: { ...level(base, '-h/2'), S: ['xH', 'yH', 'h/2'] },
    faces: pyramidFaces,
    height: { nom: 'H', at: ['xH', 'yH', '-h/2'], from: 'S' },
  })
  return s
}

export const solids = {
  cube() {
    const s = new Space()
    s.slider('a', [2, 5, 0.1], 4, row(0))
    draw(s, {
      vertices: prism(rectangle('a', 'a'), 'a'),
      faces: boxFaces,
      sliding: { nom: 'M', edge: 'AB' },
    })
    return s
  },

  boite() {
    const s = new Space()
    s.slider('a', [1, 5, 0.1], 3, row(0))
    s.slider('b', [1, 5, 0.1], 5, row(1))
    s.slider('c', [1, 5, 0.1], 3, row(2))
    s.calculation('V', 'a*b*c')
    s.text(s.pin(24, 108), '#IV#N = #Iabc#N = #Val(V,3)')
    draw(s, { vertices: prism(rectangle('a', 'b'), 'c'), faces: boxFaces })
    return s
  },

  tetra() {
    const s = new Space(-78)
    s.slider('h', [1, 5, 0.1], 4, row(0))
    const plan = new Plan(s)
    plan.triangle({ A: [-2.4, -1.6], B: [2.3, -1.2], C: [-0.4, 2.1] })
    plan.name('D', plan.free('D', 0.2, 0))
    draw(s, {
      vertices: { ...level(triangle, '-h/2'), D: ['xD', 'yD', 'h/2'] },
      faces: ['CBA', 'ABD', 'BCD', 'CAD'],
      sense: triangleSense,
    })
    return s
  },

  tetrareg() {
    const s = new Space(-78)
    s.slider('a', [2, 5, 0.1], 5, row(0))
    // The distance from the centre of the base to its corners; with h below, it makes all six
    // edges a long. For a = 5, r is 2.887 and h 4.082, so AD is sqrt(r^2+h^2) = 5.
    s.calculation('r', 'a/sqrt(3)')
    s.calculation('h', 'a*sqrt(2/3)')
    s.text(s.pin(24, 52), '#Ih#N = #Val(h,2)')
    draw(s, {
      vertices: {
        A: ['-a/2', '-r/2', '-h/3'],
        B: ['a/2', '-r/2', '-h/3'],
        C: ['0', 'r', '-h/3'],
        D: ['0', '0', '2*h/3'],
      },
      faces: ['CBA', 'ABD', 'BCD', 'CAD'],
      height: { nom: 'H', at: ['0', '0', '-h/3'], from: 'D' },
    })
    return s
  },

  pyrcarre: () => pyramid(['a', 'a']),

  pyrregbasecar() {
    const s = new Space()
    s.slider('a', [2, 5, 0.1], 4, row(0))
    s.slider('h', [1, 5, 0.1], 4.5, row(1))
    draw(s, {
      vertices: { ...level(rectangle('a', 'a'), '-h/2'), S: ['0', '0', 'h/2'] },
      faces: pyramidFaces,
      height: { nom: 'O', at: ['0', '0', '-h/2'], from: 'S' },
    })
    return s
  },

  pyrrect: () => pyramid(['a', 'b']),

  prismtriang() {
    const s = new Space(-78)
    s.slider('h', [1, 5, 0.1], 4, row(0))
    const plan = new Plan(s)
    plan.triangle({ A: [-2.2, -1.6], B: [2.2, -1.2], C: [0, 2] })
    draw(s, {
      vertices: prism(triangle, 'h'),
      faces: ['CBA', 'ABED', 'BCFE', 'DEF', 'CADF'],
      sense: triangleSense,
    })
    return s
  },

  prismtrap() {
    const s = new Space(-78)
    s.slider('a', [2, 5, 0.1], 5, row(0))
    s.slider('b', [1, 4, 0.1], 2.5, row(1))
    s.slider('h', [1, 5, 0.1], 3, row(2))
    const plan = new Plan(s)
    // The sides a and b stay parallel wherever D goes.
    const D = plan.free('D', -1.5, 1.5, { right: '25-10*b', bottom: '-15' })
    // C is b to the right of D, hence the limit 25-10*b: with b = 2.5, D stops at 0 and C at 2.5.
    // As yD stays at -1.5 or more, above the side at -2, the corners keep their turn and `draw`
    // needs no `sense`.
    const base: Base = [
      ['-a/2', '-2'],
      ['a/2', '-2'],
      ['xD+b', 'yD'],
      ['xD', 'yD'],
    ]
    plan.name('D', D)
    plan.outline(...base.slice(0, 3).map(([x, y]) => plan.at(x, y)), D)
    draw(s, { vertices: prism(base, 'h'), faces: boxFaces })
    return s
  },
}
