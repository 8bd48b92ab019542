import { CMesureX } from '../../calculation/objects/measures'
import type { RgbaColor } from '../../kernel/base/colors'
import { colours, handle, hidden } from '../../objects/Builder'
import { CSurfaceLieuDeuxPoints } from '../../objects/display/locusSurfaces'
import { CRepere } from '../../objects/geometry/frame'
import type { CPt } from '../../objects/geometry/points'
import { CSegment } from '../../objects/geometry/segments'
import { Framed } from './Framed'

/** Where the frame of a chart lies on the page, but for its top. */
const box = { left: 56, right: 576, bottom: 352 }

/** The ends of both axes, as formulas. */
interface Scale {
  readonly xmin: string
  readonly xmax: string
  readonly ymin?: string
  readonly ymax: string
}

interface ScaleOptions {
  /** Its height on the page; a formula if it depends on something. */
  readonly top?: number | string
  /** The second axis has numbers and lines. */
  readonly levels?: boolean
}

/** A page with a frame that fills its place whatever the numbers: its scale follows them. */
export class Chart extends Framed {
  rep!: CRepere
  private top: number | string = 112

  /** Its curves are smooth, and no longer than the frame. */
  constructor() {
    super(200)
  }

  /** Adds the frame, once what its ends depend on is there. */
  scale({ xmin, xmax, ymin = '0', ymax }: Scale, options: ScaleOptions = {}): void {
    const { top = this.top, levels = true } = options
    this.top = top
    this.calculation('xmin', xmin)
    this.calculation('xmax', xmax)
    this.calculation('ymin', ymin)
    this.calculation('ymax', ymax)
    const { left, right, bottom } = box
    const [o, i] = [this.pin(left, bottom), this.pin(right, bottom)]
    const j =
      typeof top === 'number'
        ? this.pin(left, top)
        : this.at(this.plane(left, 0, 1), '0', `-(${top})`)
    // By its names it is the frame of new things; without the strokes nobody could call a point O.
    o.donneNom("O'")
    i.donneNom("I'")
    j.donneNom("J'")
    const [uniteX, uniteY] = [this.value('xmax-xmin'), this.value('ymax-ymin')]
    const [abscisseOrigine, ordonneeOrigine] = [this.value('xmin'), this.value('ymin')]
    const origin = { abscisseOrigine, ordonneeOrigine }
    this.rep = this.add(CRepere, { o, i, j, uniteX, uniteY, ...origin, ...hidden })
    this.prepare({ x: 14, y: 6 })
    this.span('xs', 'xmin', 'xmax')
    this.calculation('ds', this.nice('ds', '(xmax-xmin)/400'))
    if (levels) this.levels()
  }

  /** Names the numbers that a pixel stands for along the axes: `px` and `py`. */
  pixels(): void {
    this.calculation('px', `(xmax-xmin)/${box.right - box.left}`)
    this.calculation('py', `(ymax-ymin)/(${box.bottom}-(${this.top}))`)
  }

  /** Level lines with their numbers. */
  private levels(): void {
    const start = this.numbers('y', 'ymark<=ymax', 'xmin')
    this.repeat(this.mark, this.line(start, this.along('y', 'ymark', 'xmax'), colours.faint))
  }

  /** The first axis, with its numbers or without. */
  base(numbered = true): void {
    this.line(this.along('x', 'xmin'), this.along('x', 'xmax'))
    if (numbered) this.numbers('x', 'xmark<=xmax')
  }

  /** A filled rectangle between two abscissae and two heights. */
  bar(from: string, to: string, high: string, couleur = colours.first, low = '0') {
    return this.filled(this.rectangle(this.rep, [from, to], [low, high]), couleur)
  }

  /** What lies between the curve of a function, the first axis and two abscissae. */
  area(name: string, from: string, to: string, couleur: RgbaColor): void {
    const x = `${from}+(${to}-(${from}))*sample/${this.samples}`
    const bord = this.run(x, `${name}(${x})`)
    bord.cache()
    const [point1, point2] = [from, to].map(end => this.along('x', end))
    this.add(CSurfaceLieuDeuxPoints, { bord, point1, point2, couleur })
  }

  /** The rail under the numbers, on which bounds are dragged. */
  private rail(...ends: readonly string[]): CPt[] {
    const [start, end, ...others] = ends.map(x => this.along('x', x, '-0.12*ymax'))
    this.line(start, end, colours.faint)
    return [start, end, ...others]
  }

  /** Bounds to be dragged; their names become their abscissae, rounded to what can be told apart. */
  slide(places: Readonly<Record<string, number>>): void {
    const [point1, point2] = this.rail('xmin', 'xmax')
    const rail = this.add(CSegment, { point1, point2, ...hidden })
    for (const [name, fraction] of Object.entries(places)) {
      const pointMesure = this.onLine(rail, fraction, handle)
      this.add(CMesureX, { repereAssocie: this.rep, pointMesure, nomCalcul: `${name}'` })
      this.calculation(name, `ds*intgr(${name}'/ds+0.5)`)
    }
  }

  /** The same in whole numbers from 0 to a formula. */
  step(places: Readonly<Record<string, number>>, most: string): void {
    const [o, , i] = this.rail('0', most, '1')
    const rep = this.add(CRepere, { o, i, j: this.along('y', 'ymax'), ...hidden })
    for (const [name, now] of Object.entries(places))
      this.calculation(name, this.stepping(name, rep, now, ['0', most]))
  }
}
