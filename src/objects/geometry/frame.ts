import { CValeur } from '../../calculation/objects/CValeur'
import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { PlaneVector, type Position, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CDroiteAncetre, CElementLigne } from './lines'
import { pointsCollinear } from './planeGeometry'
import type { CPt } from './points'

/** A grid with more lines, or more dots along an axis, would be a grey surface: it is left out. */
const mostLines = 200
const mostDots = 100

/** Pixels between an axis and the lines that cross it: its unit point is as large. */
const roomOfAxis = 2

const canBeSeen = (object: CElementGraphique) =>
  object.existe && !object.masque && !object.estElementIntermediaire()

const isAt = (object: CPt | CDroiteAncetre, { x, y }: Position) =>
  object instanceof CDroiteAncetre
    ? object.appartientA(x, y) && object.distancePointPourSurface(x, y) < 1
    : Math.hypot(x - object.x, y - object.y) < 1

type Ends = readonly [x1: number, y1: number, x2: number, y2: number]

/** First and last multiple of a step. */
type Range = readonly [number, number]

/** A coordinate frame on three points, with the numbers that its origin and its steps stand for. */
export class CRepere extends CElementLigne {
  static override readonly className = 'CRepere'
  static override readonly record = fields<CRepere>(f => [
    f.ref('o', 'CPt'),
    f.ref('i', 'CPt'),
    f.ref('j', 'CPt'),
    f.bool('quadrillageVertical'),
    f.bool('quadrillageHorizontal'),
    f.bool('pointilles'),
    f.value('abscisseOrigine', CValeur),
    f.value('ordonneeOrigine', CValeur),
    f.value('uniteX', CValeur, { classVersion: 2 }),
    f.value('uniteY', CValeur, { classVersion: 2 }),
  ])

  o!: CPt
  i!: CPt
  j!: CPt
  /** Lines parallel to the second axis, and to the first. */
  quadrillageHorizontal = false
  quadrillageVertical = false
  pointilles = false
  abscisseOrigine = new CValeur(this.listeProprietaire, 0)
  ordonneeOrigine = new CValeur(this.listeProprietaire, 0)
  uniteX = new CValeur(this.listeProprietaire, 1)
  uniteY = new CValeur(this.listeProprietaire, 1)

  // Computed
  unitex = 1
  unitey = 1
  valAbscisseOrigine = 0
  valOrdonneeOrigine = 0
  readonly u = new PlaneVector()
  readonly v = new PlaneVector()
  /** Where the coordinates are zero, in pixels. */
  readonly origine: Position = { x: 0, y: 0 }
  private dimf: WindowSize | null = null

  override getNature(): NatureMask {
    return ObjectNatures.NRepere
  }

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NRepere
  }

  override setClone(other: CRepere): void {
    super.setClone(other)
    other.u.setCopy(this.u)
    other.v.setCopy(this.v)
    Object.assign(this.origine, other.origine)
    this.dimf = other.dimf
    this.unitex = other.unitex
    this.unitey = other.unitey
    this.valAbscisseOrigine = other.valAbscisseOrigine
    this.valOrdonneeOrigine = other.valOrdonneeOrigine
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { o, i, j, uniteX, uniteY, abscisseOrigine, ordonneeOrigine } = this
    this.listeProprietaire.hasFrames = true
    const values = [uniteX, uniteY, abscisseOrigine, ordonneeOrigine]
    for (const value of values) value.positionne(infoRandom)
    this.unitex = uniteX.rendValeur()
    this.unitey = uniteY.rendValeur()
    this.existe =
      o.existe &&
      i.existe &&
      j.existe &&
      values.every(value => value.existe) &&
      this.unitex > 0 &&
      this.unitey > 0 &&
      !pointsCollinear(o.x, o.y, i.x, i.y, j.x, j.y)
    if (!this.existe) return
    this.dimf = dimf
    this.valAbscisseOrigine = abscisseOrigine.rendValeur()
    this.valOrdonneeOrigine = ordonneeOrigine.rendValeur()
    this.u.setVecteur(o, i)
    this.v.setVecteur(o, j)
    const a = this.valAbscisseOrigine / this.unitex
    const b = this.valOrdonneeOrigine / this.unitey
    this.origine.x = o.x - this.u.x * a - this.v.x * b
    this.origine.y = o.y - this.u.y * a - this.v.y * b
  }

  /** Position in pixels of a point given by its coordinates. */
  getAbsCoord(x: number, y: number): Position {
    const { origine, u, v } = this
    const a = x / this.unitex
    const b = y / this.unitey
    return { x: origine.x + a * u.x + b * v.x, y: origine.y + a * u.y + b * v.y }
  }

  /** Steps along both axes from the first point of the frame to a position in pixels. */
  getCoord(px: number, py: number): Position {
    const { o, u, v } = this
    const determinant = u.x * v.y - u.y * v.x
    const dx = px - o.x
    const dy = py - o.y
    return { x: (dx * v.y - dy * v.x) / determinant, y: (u.x * dy - u.y * dx) / determinant }
  }

  /** Coordinates of a position in pixels. */
  coordonnees(px: number, py: number): Position {
    const steps = this.getCoord(px, py)
    return {
      x: steps.x * this.unitex + this.valAbscisseOrigine,
      y: steps.y * this.unitey + this.valOrdonneeOrigine,
    }
  }

  /** Least and greatest coordinate of what a window shows of the first axis, or of the second. */
  abscissesVisibles(dimf: WindowSize): Range | null {
    return this.visible(this.u, dimf, point => this.coordonnees(point.x, point.y).x)
  }

  ordonneesVisibles(dimf: WindowSize): Range | null {
    return this.visible(this.v, dimf, point => this.coordonnees(point.x, point.y).y)
  }

  private visible(
    axis: PlaneVector,
    dimf: WindowSize,
    measure: (point: Position) => number,
  ): Range | null {
    const line = this.clipped(this.o.x, this.o.y, axis, dimf)
    if (line === null) return null
    const ends = [
      measure({ x: line.xext1, y: line.yext1 }),
      measure({ x: line.xext2, y: line.yext2 }),
    ]
    return [Math.min(...ends), Math.max(...ends)]
  }

  private scratchLine: CDroiteAncetre | null = null

  /** The part of a line that a window shows. */
  private clipped(
    x: number,
    y: number,
    direction: PlaneVector,
    dimf: WindowSize,
  ): CDroiteAncetre | null {
    this.scratchLine ??= new CDroiteAncetre(this.listeProprietaire)
    const line = this.scratchLine
    line.point_x = x
    line.point_y = y
    direction.setCopy(line.vect)
    line.positionne(false, dimf)
    return line.horsFenetre ? null : line
  }

  /** The whole steps along an axis that can meet the window. */
  private steps({ x: w, y: h }: WindowSize, along: 'x' | 'y'): Range {
    const corners = [
      this.getCoord(0, 0),
      this.getCoord(0, h),
      this.getCoord(w, 0),
      this.getCoord(w, h),
    ]
    const values = corners.map(corner => corner[along])
    return [Math.floor(Math.min(...values) + 1), Math.floor(Math.max(...values))]
  }

  private gridLines([first, last]: Range, step: PlaneVector, direction: PlaneVector): Ends[] {
    if (last - first > mostLines || this.dimf === null) return []
    const found: Ends[] = []
    for (let k = first; k <= last; k++) {
      if (k === 0) continue
      const { x, y } = this.o
      const line = this.clipped(x + k * step.x, y + k * step.y, direction, this.dimf)
      if (line !== null) found.push([line.xext1, line.yext1, line.xext2, line.yext2])
    }
    return found
  }

  /** The lines along its axes, but for hidden ones. */
  axes(among: readonly CElementBase[] = this.listeProprietaire.col): readonly CDroiteAncetre[] {
    const { o, i, j } = this
    return among.filter((object): object is CDroiteAncetre => {
      if (!(object instanceof CDroiteAncetre) || !canBeSeen(object)) return false
      const holds = ({ x, y }: CPt) => object.distancePointPourSurface(x, y) < 0.01
      return holds(o) && (holds(i) || holds(j))
    })
  }

  /** Its points and axes where they are older: the grid lies over them, and leaves room for them. */
  private beneath(): readonly (CPt | CDroiteAncetre)[] {
    const { o, i, j, index, listeProprietaire: list } = this
    return [...[o, i, j].filter(canBeSeen), ...this.axes(list.col.slice(0, index))]
  }

  private get hasGrid(): boolean {
    return this.pointilles || this.quadrillageHorizontal || this.quadrillageVertical
  }

  private lastBeneath: string | null = null

  /** Whether the grid has other room to leave than when this was asked last. */
  isOutdated(): boolean {
    if (!this.hasGrid) return false
    const last = this.lastBeneath
    this.lastBeneath = this.beneath()
      .map(object =>
        object instanceof CDroiteAncetre
          ? [object.index, object.xext1, object.yext1, object.xext2, object.yext2]
          : object.index,
      )
      .join()
    return this.lastBeneath !== last
  }

  /** What the window shows of the grid: the ends of all that is drawn of its lines, and its dots. */
  grille(): { readonly lignes: readonly Ends[]; readonly points: readonly Position[] } {
    if (this.dimf === null || !this.hasGrid) return { lignes: [], points: [] }
    const { o, u, v, quadrillageVertical, quadrillageHorizontal } = this
    const beneath = this.beneath()
    const [[firstU, lastU], [firstV, lastV]] = [
      this.steps(this.dimf, 'x'),
      this.steps(this.dimf, 'y'),
    ]
    const lignes = [
      ...(quadrillageVertical ? this.gridLines([firstV, lastV], v, u) : []),
      ...(quadrillageHorizontal ? this.gridLines([firstU, lastU], u, v) : []),
    ]
    const points: Position[] = []
    const tooMany = lastU - firstU > mostDots || lastV - firstV > mostDots
    if (this.pointilles && !tooMany)
      for (let k = firstU; k <= lastU; k++)
        for (let l = firstV; l <= lastV; l++) {
          const place = { x: o.x + k * u.x + l * v.x, y: o.y + k * u.y + l * v.y }
          const isOnAxis = k === 0 || l === 0
          if (!isOnAxis || !beneath.some(object => isAt(object, place))) points.push(place)
        }
    return { lignes: lignes.flatMap(line => this.pieces(line, beneath)), points }
  }

  /** A line of the grid, which leaves room for the axis that it crosses. */
  private pieces(line: Ends, beneath: readonly (CPt | CDroiteAncetre)[]): readonly Ends[] {
    const [x1, y1, x2, y2] = line
    const { o, u, v } = this
    const [dx, dy] = [x2 - x1, y2 - y1]
    const room = roomOfAxis / Math.hypot(dx, dy)
    const at = [u, v]
      .map(({ x, y }) => ((o.x - x1) * y - (o.y - y1) * x) / (dx * y - dy * x))
      .filter(place => place > room && place < 1 - room)
      .find(t => beneath.some(object => isAt(object, { x: x1 + t * dx, y: y1 + t * dy })))
    if (at === undefined) return [line]
    const [before, after] = [at - room, at + room]
    return [
      [x1, y1, x1 + before * dx, y1 + before * dy],
      [x1 + after * dx, y1 + after * dy, x2, y2],
    ]
  }

  override dessine(d: Drawing): void {
    const { lignes, points } = this.grille()
    const { stroke, strokeWidth } = this.style
    d.open('g')
    if (lignes.length > 0) {
      const dash = stroke === '' ? '' : `stroke-dasharray:${stroke};`
      const width = strokeWidth === 1 ? 1.25 : strokeWidth
      d.open('path')
        .set('d', lignes.map(([x1, y1, x2, y2]) => `M${x1} ${y1}L${x2} ${y2}`).join(''))
        .set('style', `${dash}stroke-width:${width};stroke:${this.color};fill:none`)
        .close()
    }
    // Strokes without length, which their round ends make dots.
    if (points.length > 0)
      d.open('path')
        .set('d', points.map(({ x, y }) => `M${x} ${y}h0`).join(''))
        .set('style', `stroke-width:2;stroke-linecap:round;stroke:${this.color};fill:none`)
        .close()
    d.close()
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CRepere && this.o === other.o && this.i === other.i && this.j === other.j
    )
  }

  override nomIndispensable(element: CElementBase): boolean {
    return element === this.o || element === this.i || element === this.j
  }
}
