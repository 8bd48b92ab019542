import { type RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { colours, handle, hidden } from '../../objects/Builder'
import type { CPt } from '../../objects/geometry/points'
import { CSegment } from '../../objects/geometry/segments'
import { dot, glass, nameAll, type Place, type Space } from './Space'

/** A solid without dents: its vertices by name, and the names around each face, seen from outside. */
export interface Solid {
  readonly vertices: Readonly<Record<string, Place>>
  readonly faces: readonly string[]
  /** The foot of its height, with the name of the vertex above it. */
  readonly height?: { readonly nom: string; readonly at: Place; readonly from: string }
  /** A point that is dragged along an edge. */
  readonly sliding?: { readonly nom: string; readonly edge: string }
  /** A formula that is negative while dragging has turned the solid inside out. */
  readonly sense?: string
}

interface Edge {
  readonly ends: readonly [string, string]
  /** The numbers of the faces that meet there. */
  readonly faces: readonly [number, number]
}

/** The edges of a solid, each once: one face goes along it from here to there, another one back. */
function edgesOf(faces: readonly string[]): readonly Edge[] {
  const ways = faces.flatMap((face, k) =>
    [...face].map((from, n) => ({ way: from + face[(n + 1) % face.length], face: k + 1 })),
  )
  const faceAlong = new Map(ways.map(({ way, face }) => [way, face]))
  return ways
    .filter(({ way: [a, b] }) => a < b)
    .map(({ way: [a, b], face }) => ({
      ends: [a, b],
      faces: [face, faceAlong.get(b + a) as number],
    }))
}

/** For each face a fill that none of its neighbours has. */
function fills(faces: readonly string[], edges: readonly Edge[]): readonly RgbaColor[] {
  const chosen: RgbaColor[] = []
  faces.forEach((_, k) => {
    const beside = edges.flatMap(({ faces: both }) => (both.includes(k + 1) ? both : []))
    chosen.push(glass.find(fill => !beside.some(face => chosen[face - 1] === fill)) ?? glass[0])
  })
  return chosen
}

/**
 * A face is seen while its vertices go round counterclockwise on the page; an edge is dashed while none
 * of its two faces is seen.
 */
export function draw(s: Space, solid: Solid): void {
  const { vertices, faces, height, sliding, sense = '1' } = solid
  const points: Record<string, CPt> = {}
  const places = Object.entries(vertices)
  if (height) places.push([height.nom, height.at])
  for (const [nom, at] of places) points[nom] = s.corner(nom, at, { nom, ...dot })
  const edges = edgesOf(faces)
  const colourOf = fills(faces, edges)
  faces.forEach((face, k) => {
    const [a, b, c] = face
    const area = `(u${b}-u${a})*(v${c}-v${a})-(v${b}-v${a})*(u${c}-u${a})`
    s.calculation(`s${k + 1}`, `(${area})*(${sense})>0.000001`)
    const start = s.at(s.rep, `u${a}/s${k + 1}`, `v${a}`)
    s.filled([start, ...[...face].slice(1).map(nom => points[nom])], colourOf[k])
  })
  const drawEdges = (test: string, dash: number, width: number) => {
    for (const { ends, faces: both } of edges) {
      const [a, b] = ends
      const start = s.at(s.rep, `u${a}/(s${both.join('+s')}${test})`, `v${a}`)
      s.line(start, points[b], colours.ink, dash, width)
    }
  }
  drawEdges('=0', StrokeStyle.styleTraitPointille, 1)
  drawEdges('>0', StrokeStyle.styleTraitContinu, 2)

  const names = Object.fromEntries(places.map(([nom]) => [nom, colours.ink]))
  const lines = edges.map(({ ends }) => ends.join(''))
  if (height) {
    s.dashed(points[height.from], points[height.nom], colours.first)
    lines.push(height.from + height.nom)
  }
  if (sliding) {
    const { nom, edge } = sliding
    const [point1, point2] = [...edge].map(end => points[end])
    const rail = s.add(CSegment, { point1, point2, ...hidden })
    const point = s.onLine(rail, 0.4, { nom, nomMasque: true, ...handle })
    s.coordinates(s.rep, point, `u${nom}`, `v${nom}`)
    names[nom] = colours.handle
  }
  nameAll(s, names, lines)
}
