import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { CSurfacePolygone } from '../../objects/display/surfaces'
import { CArcDeCercleDirect } from '../../objects/geometry/arcs'
import type { CRepere } from '../../objects/geometry/frame'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { centred, type Look } from './Builder'
import { colours, handle, hidden, Page } from './Page'

/** Coordinates as formulas. */
export type Place = readonly string[]

const middle = [345, 190] as const
const dial = 172
const unit = 40

/** The dials around a solid: where each lies, in degrees, and how far its handle is at first. */
const dials = {
  θ: { from: -142, to: -38, at: 0.5 },
  φ: { from: -25, to: 25, at: 0.61 },
}

/** A point of a solid, no larger than its edges. */
export const dot = { couleur: colours.ink, motif: PointMotifs.petitRond }

/** Fills of neighbouring faces. */
export const glass = [0.06, 0.11, 0.17].map(tone => RgbaColor.colorWithOpacity(colours.first, tone))

/**
 * A page with a solid in parallel projection. Handles on two dials around it turn it and tilt it; the
 * functions `u` and `v` give the place on the page of any point of space.
 */
export class Space extends Page {
  readonly rep: CRepere

  /** It is seen at first from an angle to the first axis. */
  constructor(turn = -65, angles: 'degree' | 'radian' = 'degree') {
    super(angles)
    this.rep = this.plane(...middle, unit)
    this.dial('θ')
    const start = angles === 'degree' ? turn : (turn * Math.PI) / 180
    this.calculation('θ', `${start}-3.4*arctan(xθ/(-yθ))`)
    this.dial('φ')
    this.calculation('φ', '3.6*arctan(yφ/xφ)')
    this.fonction('u', 'y*cos(θ)-x*sin(θ)', 'x', 'y', 'z')
    this.fonction('v', 'z*cos(φ)-(x*cos(θ)+y*sin(θ))*sin(φ)', 'x', 'y', 'z')
  }

  private dial(name: keyof typeof dials): void {
    const { from, to, at: abscisse } = dials[name]
    const [a, pointFinArc] = [from, to].map(degrees => {
      const angle = (degrees * Math.PI) / 180
      return this.pin(middle[0] + dial * Math.cos(angle), middle[1] - dial * Math.sin(angle))
    })
    const cercleLie = this.add(CArcDeCercleDirect, {
      ...{ o: this.rep.o, a, pointFinArc, couleur: colours.faint },
      style: this.style(StrokeStyle.styleTraitContinu, 3),
    })
    const handled = this.add(CPointLieCercle, {
      ...{ cercleLie, abscisse, nomMasque: true, ...handle },
    })
    this.coordinates(this.rep, handled, `x${name}`, `y${name}`)
  }

  /** The picture of a point of space. */
  project([x, y, z]: Place, look: Look = hidden): CPt {
    return this.at(this.rep, `u(${x},${y},${z})`, `v(${x},${y},${z})`, look)
  }

  dashed(point1: CPt, point2: CPt, couleur = colours.ink): void {
    this.line(point1, point2, couleur, StrokeStyle.styleTraitPointille)
  }
}

/** A solid without dents: its vertices by name, and the names around each face, seen from outside. */
export interface Solid {
  readonly vertices: Readonly<Record<string, Place>>
  readonly faces: readonly string[]
  /** Other points of it. */
  readonly inner?: Readonly<Record<string, Place>>
  /** A formula that is negative while dragging has turned the solid inside out. */
  readonly sense?: string
}

/**
 * Every edge is drawn dashed; the faces that can be seen draw theirs over it. A face is seen while its
 * vertices go round counterclockwise on the page.
 */
export function draw(
  s: Space,
  { vertices, faces, inner = {}, sense = '1' }: Solid,
): Record<string, CPt> {
  const names = Object.keys(vertices)
  const points: Record<string, CPt> = {}
  const places = Object.entries({ ...vertices, ...inner })
  for (const [nom, at] of places) {
    const place = at.join()
    s.calculation(`u${nom}`, `u(${place})`)
    s.calculation(`v${nom}`, `v(${place})`)
    points[nom] = s.at(s.rep, `u${nom}`, `v${nom}`, { nom, ...dot })
  }
  const edges = faces.flatMap(face => [...face].map((a, k) => a + face[(k + 1) % face.length]))
  for (const [a, b] of edges) if (a < b) s.dashed(points[a], points[b])
  faces.forEach((face, k) => {
    const [a, b, c] = face
    const area = `(u${b}-u${a})*(v${c}-v${a})-(v${b}-v${a})*(u${c}-u${a})`
    s.calculation(`s${k + 1}`, `(${area})*(${sense})>0.000001`)
    const start = s.at(s.rep, `u${a}/s${k + 1}`, `v${a}`)
    const colPoints = [start, ...[...face].slice(1).map(nom => points[nom]), start]
    const style = s.style(StrokeStyle.styleTraitContinu, 2)
    const bord = s.add(CPolygone, { colPoints, couleur: colours.ink, style })
    s.add(CSurfacePolygone, { bord, couleur: glass[k % 3] })
  })
  const mean = (axis: string) =>
    s.calculation(`${axis}'`, `(${names.map(nom => axis + nom).join('+')})/${names.length}`)
  mean('u')
  mean('v')
  for (const [nom] of places) {
    const away = (axis: string) =>
      `${axis}${nom}+0.42*(${axis}${nom}-${axis}')/(sqrt((u${nom}-u')^2+(v${nom}-v')^2)+0.001)`
    s.text(s.at(s.rep, away('u'), away('v')), nom, centred)
  }
  return points
}
