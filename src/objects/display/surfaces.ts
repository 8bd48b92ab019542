import { RgbaColor } from '../../kernel/base/colors'
import { defaultFillOpacity } from '../../kernel/base/constants'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { pointOnLine } from '../../kernel/base/numbers'
import { FillStyles } from '../../kernel/base/styles'
import type { Position, WindowSize } from '../../kernel/base/values'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import type { CArcDeCercleAncetre } from '../geometry/arcs'
import type { CCercle } from '../geometry/circles'
import type { CDroiteAncetre } from '../geometry/lines'
import { lineText } from '../geometry/lineText'
import { distanceToPath } from '../geometry/planeGeometry'
import type { CPt } from '../geometry/points'
import type { CPolygone } from '../geometry/polygons'

/** Strokes of a hatching on a tile of 6 by 6, with the corners that the next tiles continue. */
const hatchings: Partial<Record<number, string>> = {
  [FillStyles.horizontal]: 'M0 3L6 3',
  [FillStyles.vertical]: 'M3 0L3 6',
  [FillStyles.bas45]: 'M0 0l6 6M-1 5l2 2M5 -1l2 2',
  [FillStyles.haut45]: 'M0 6l6 -6M-1 1l2 -2M5 7l2 -2',
}

let surfaceCount = 0

/** Base of the filled regions. */
export abstract class CSurfaceAncetre extends CElementGraphique {
  static override readonly className: string = 'CSurfaceAncetre'
  static override readonly record = fields<CSurfaceAncetre>(f => [
    f.custom({
      name: 'styleRemplissage',
      read(surface, stream, list) {
        surface.styleRemplissage = stream.readWhole()
        if (list.numeroVersion >= 20) return
        const hatched = surface.styleRemplissage in hatchings
        const opacity = list.documentProprietaire?.opacity ?? defaultFillOpacity
        surface.donneCouleur(RgbaColor.colorWithOpacity(surface.couleur, hatched ? 1 : opacity))
      },
      write: (surface, stream) => stream.writeInt(surface.styleRemplissage),
      same: (a, b) => a.styleRemplissage === b.styleRemplissage,
    }),
  ])

  styleRemplissage: number = FillStyles.transp
  /** Apart from the other surfaces of one drawing, as a locus makes it. */
  private readonly number = ++surfaceCount

  override getNature(): NatureMask {
    return ObjectNatures.NSurface
  }

  override travailCopie(): number {
    return this.styleRemplissage in hatchings ? 500 : 300
  }

  donneStyleRemplissage(style: number): void {
    this.styleRemplissage = style
  }

  /** The shape of the region, left open for its fill. */
  protected abstract forme(d: Drawing): void

  /** Whether the region covers a place. */
  abstract contient(x: number, y: number): boolean

  /** The hatching goes with the shape, so that copies and exports take it along. */
  override dessine(d: Drawing): void {
    const hatching = hatchings[this.styleRemplissage]
    const color = this.couleur.rgbWithoutOpacity()
    const opacity = this.styleRemplissage === FillStyles.plein ? 1 : this.couleur.opacity
    d.open('g')
    if (hatching === undefined) {
      this.forme(d)
      d.set('style', `stroke:none;fill-opacity:${opacity};fill:${color};`)
    } else {
      // Host pages can give ids that no address takes.
      const figure = this.listeProprietaire.id.replace(/[^\w-]/g, sign => `_${sign.charCodeAt(0)}`)
      const id = `${figure}hatch${d.number}-${this.number}`
      d.open('defs')
        .open('pattern')
        .set('id', id)
        .set('patternUnits', 'userSpaceOnUse')
        .set('width', 6)
        .set('height', 6)
        .open('path')
        .set('d', hatching)
        .set('style', `fill:none;stroke:${color};stroke-width:0.5;`)
        .close()
        .close()
        .close()
      this.forme(d)
      // Office programs leave out strokes within a hatching that are transparent themselves.
      d.set('style', `stroke:none;fill-opacity:${opacity};fill:url(#${id});`)
    }
    d.close().close()
  }
}

/** Base of the regions that a border encloses, alone or with other objects. */
export abstract class CSurface extends CSurfaceAncetre {
  static override readonly className: string = 'CSurface'
  static override readonly record = fields<CSurface>(f => [f.ref('bord', 'CElementGraphique')])

  bord!: CElementGraphique
  /** The outline, x and y in turn: a new one each time. */
  contour: number[] = []

  override positionne(_infoRandom: boolean, _dimf: WindowSize): void {
    this.existe = this.bord.existe
  }

  override setClone(other: CSurface): void {
    super.setClone(other)
    this.contour = other.contour
    // A copy in a locus has a border of its own, which stays where that was at its moment.
    if (this.index !== -1) return
    if (this.bord.index !== -1) this.bord = other.bord.creeClone()
    this.bord.setClone(other.bord)
  }

  /** The outline as its abscissae and its ordinates. */
  protected parAxe(): [xs: number[], ys: number[]] {
    const { contour } = this
    const [xs, ys]: number[][] = [[], []]
    for (let k = 0; k < contour.length; k += 2) {
      xs.push(contour[k])
      ys.push(contour[k + 1])
    }
    return [xs, ys]
  }

  /** Surfaces are found by their border alone, so that what lies on them can be reached. */
  override distancePoint(x: number, y: number, excludeMasked: boolean, tolerance: number): number {
    return this.hasg(excludeMasked) ? this.distanceBord(x, y, tolerance) : -1
  }

  /** To the border, with what closes it. */
  protected distanceBord(x: number, y: number, tolerance: number): number {
    return this.bord.distancePointPourSurface(x, y, false, tolerance)
  }

  protected override forme(d: Drawing): void {
    d.open('polyline').set('points', lineText(...this.parAxe()))
  }

  /** By the crossings of the outline on the way out. */
  override contient(x: number, y: number): boolean {
    const { contour } = this
    let inside = false
    let [x1, y1] = contour.slice(-2)
    for (let k = 0; k < contour.length; k += 2) {
      const [x2, y2] = [contour[k], contour[k + 1]]
      if (y1 > y !== y2 > y && x < x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside
      x1 = x2
      y1 = y2
    }
    return inside
  }
}

/** The side of a line that a point lies on. */
export class CDemiPlan extends CSurface {
  static override readonly className = 'CDemiPlan'
  static override readonly record = fields<CDemiPlan>(f => [f.ref('pointDemiPlan', 'CPt')])

  declare bord: CDroiteAncetre
  pointDemiPlan!: CPt

  override getNature(): NatureMask {
    return ObjectNatures.NDemiPlan
  }

  /** Twice the area between the line and a place, positive on the side of the point. */
  private cote(x: number, y: number): number {
    const { point_x, point_y, vect } = this.bord
    const { pointDemiPlan: point } = this
    const side = (px: number, py: number) => vect.x * (py - point_y) - vect.y * (px - point_x)
    return side(x, y) * Math.sign(side(point.x, point.y))
  }

  /** Rounding alone would choose the side. */
  private surBord(): boolean {
    const { point_x, point_y, vect } = this.bord
    const { x, y } = this.pointDemiPlan
    return pointOnLine(x, y, point_x, point_y, vect)
  }

  dansDemiPlan(x: number, y: number): boolean {
    return this.cote(x, y) >= 0
  }

  override contient(x: number, y: number): boolean {
    return this.dansDemiPlan(x, y)
  }

  /** What of the window lies on the side of the point. */
  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    const { bord, pointDemiPlan: point } = this
    this.existe = bord.existe && point.existe && !this.surBord()
    if (!this.existe) return
    const corners: Position[] = [
      { x: 0, y: 0 },
      { x: dimf.x, y: 0 },
      { x: dimf.x, y: dimf.y },
      { x: 0, y: dimf.y },
    ]
    this.contour = []
    corners.forEach((corner, k) => {
      const next = corners[(k + 1) % 4]
      const here = this.cote(corner.x, corner.y)
      const there = this.cote(next.x, next.y)
      if (here >= 0) this.contour.push(corner.x, corner.y)
      if (here >= 0 === there >= 0) return
      const t = here / (here - there)
      this.contour.push(corner.x + t * (next.x - corner.x), corner.y + t * (next.y - corner.y))
    })
    this.existe = this.contour.length > 0
  }
}

export class CSurfacePolygone extends CSurface {
  static override readonly className = 'CSurfacePolygone'

  declare bord: CPolygone

  override positionne(): void {
    const { existe, absPoints, ordPoints, nombrePoints } = this.bord
    this.existe = existe
    if (!existe) return
    this.contour = []
    for (let k = 0; k < nombrePoints - 1; k++) this.contour.push(absPoints[k], ordPoints[k])
  }
}

export class CSurfaceDisque extends CSurface {
  static override readonly className = 'CSurfaceDisque'

  declare bord: CCercle
  private centre: Position = { x: 0, y: 0 }
  private rayon = 0

  override positionne(): void {
    const { existe, centreX, centreY, rayon } = this.bord
    this.existe = existe
    this.centre = { x: centreX, y: centreY }
    this.rayon = rayon
  }

  override setClone(other: CSurfaceDisque): void {
    super.setClone(other)
    this.centre = other.centre
    this.rayon = other.rayon
  }

  protected override forme(d: Drawing): void {
    const { centre, rayon } = this
    d.open('circle').set('cx', centre.x).set('cy', centre.y).set('r', rayon)
  }

  override contient(x: number, y: number): boolean {
    return Math.hypot(x - this.centre.x, y - this.centre.y) <= this.rayon
  }
}

/** Base of the regions along an arc. */
abstract class SurfaceDArc extends CSurface {
  declare bord: CArcDeCercleAncetre
  private chemin = ''

  protected abstract fermeture(): string

  override positionne(): void {
    this.existe = this.bord.existe
    if (this.existe) this.chemin = `${this.bord.path()}${this.fermeture()}`
  }

  override setClone(other: SurfaceDArc): void {
    super.setClone(other)
    this.chemin = other.chemin
  }

  protected override forme(d: Drawing): void {
    d.open('path').set('d', this.chemin)
  }

  override contient(x: number, y: number): boolean {
    const { centreX, centreY, rayon } = this.bord
    return Math.hypot(x - centreX, y - centreY) <= rayon
  }
}

/** What the radius covers on its way along an arc. */
export class CSurfaceSecteurCirculaire extends SurfaceDArc {
  static override readonly className = 'CSurfaceSecteurCirculaire'

  protected override fermeture(): string {
    return `L${this.bord.centreX},${this.bord.centreY}Z`
  }

  override contient(x: number, y: number): boolean {
    return super.contient(x, y) && this.bord.surArc(x, y)
  }
}

/** The region between an arc and its chord. */
export class CSurfaceArc extends SurfaceDArc {
  static override readonly className = 'CSurfaceArc'

  protected override fermeture(): string {
    return 'Z'
  }

  protected override distanceBord(x: number, y: number, tolerance: number): number {
    const [start, , end] = this.bord.reperes()
    const arc = super.distanceBord(x, y, tolerance)
    const chord = distanceToPath(x, y, [start.x, end.x], [start.y, end.y])
    return arc === -1 ? chord : Math.min(arc, chord)
  }

  override contient(x: number, y: number): boolean {
    if (!super.contient(x, y)) return false
    const [start, middle, end] = this.bord.reperes()
    const side = (p: Position) =>
      (end.x - start.x) * (p.y - start.y) - (end.y - start.y) * (p.x - start.x)
    return side({ x, y }) * side(middle) >= 0
  }
}
