import type { RgbaColor } from '../../kernel/base/colors'
import { formatNumber } from '../../kernel/base/numbers'
import type { Position, WindowSize } from '../../kernel/base/values'

/** Positions in turn, x and y. */
type Path = readonly number[]

/** The largest length that the drawing package can compute with, with room to spare, in centimetres. */
const mostCentimetres = 500

/** Below this width, in centimetres, lines get thinner; in no picture are they wider than in the figure. */
const fullWidth = 12
/** The width of lines in LaTeX, in points. */
const usualLine = 0.4
const pointsPerCentimetre = 72.27 / 2.54

/** What lies on one side of a straight border of a region; `cross` finds where an edge meets it. */
function cut(path: Path, inside: (x: number, y: number) => number): number[] {
  const kept: number[] = []
  const count = path.length / 2
  for (let k = 0; k < count; k++) {
    const [x1, y1] = [path[2 * ((k + count - 1) % count)], path[2 * ((k + count - 1) % count) + 1]]
    const [x2, y2] = [path[2 * k], path[2 * k + 1]]
    const [a, b] = [inside(x1, y1), inside(x2, y2)]
    if (a >= 0 !== b >= 0) {
      const t = a / (a - b)
      kept.push(x1 + t * (x2 - x1), y1 + t * (y2 - y1))
    }
    if (b >= 0) kept.push(x2, y2)
  }
  return kept
}

/** How figure pixels, colours and sizes are written in one picture. */
export class Paper {
  readonly window: WindowSize
  /** Centimetres for a pixel. */
  private readonly scale: number
  /** Points for the width of a thin line. */
  private readonly thin: number

  constructor(window: WindowSize, scale: number) {
    this.window = window
    this.scale = scale
    const narrow = Math.min(1, (window.x * scale) / fullWidth)
    this.thin = Math.min(usualLine * narrow, scale * pointsPerCentimetre)
  }

  number(x: number, decimals = 3): string {
    return formatNumber(x, decimals).replace(/^-\s*/, '- ')
  }

  length(pixels: number, decimals = 3): string {
    return this.number(pixels * this.scale, decimals)
  }

  /** The width of a line, in points, which TikZ takes for granted. */
  line(width: number, decimals: number): string {
    return this.number(this.thin * width, decimals)
  }

  x(x: number, decimals = 3): string {
    return this.length(x, decimals)
  }

  y(y: number, decimals = 3): string {
    return this.length(this.window.y - y, decimals)
  }

  at(x: number, y: number, decimals = 3): string {
    return `(${this.x(x, decimals)},${this.y(y, decimals)})`
  }

  degrees(radians: number): string {
    return this.number((radians * 180) / Math.PI)
  }

  /** A blank before the last command is set in front of the text. */
  font(size: number, before = ''): string {
    const pixels = size - 1
    const [height, line] = [this.length(pixels), this.length(1.25 * pixels)]
    return `\\fontsize {${height}cm} {${line}cm}${before}\\selectfont`
  }

  isTooLong(pixels: number): boolean {
    return Math.abs(pixels * this.scale) > mostCentimetres
  }

  /** A way from point to point. */
  path(way: Path): string {
    const points: string[] = []
    for (let k = 0; k < way.length; k += 2) points.push(this.at(way[k], way[k + 1]))
    return points.join('--')
  }

  /** The part of a closed region near the window, where it goes on too far to be written. */
  near(region: Path): Path {
    if (!region.some(coordinate => this.isTooLong(coordinate))) return region
    const { x: w, y: h } = this.window
    const sides: ((x: number, y: number) => number)[] = [
      x => x + w,
      x => 2 * w - x,
      (_, y) => y + h,
      (_, y) => 2 * h - y,
    ]
    return sides.reduce<Path>((path, side) => cut(path, side), region)
  }

  /** An open way in as many pieces as it takes to stay near the window. */
  pieces(way: Path): readonly Path[] {
    if (!way.some(coordinate => this.isTooLong(coordinate))) return [way]
    const { x: w, y: h } = this.window
    const isNear = (k: number) =>
      way[k] > -w && way[k] < 2 * w && way[k + 1] > -h && way[k + 1] < 2 * h
    const found: number[][] = []
    let open: number[] | null = null
    for (let k = 0; k < way.length; k += 2)
      if (!isNear(k)) open = null
      else {
        if (open === null) {
          open = []
          found.push(open)
        }
        open.push(way[k], way[k + 1])
      }
    return found.filter(piece => piece.length > 2)
  }

  /** A circle; of one too large to be written, the bow that the window can show. */
  circle({ x, y }: Position, radius: number): string {
    if (!this.isTooLong(radius) && !this.isTooLong(x) && !this.isTooLong(y))
      return `${this.at(x, y)} circle (${this.length(radius)})`
    const { x: w, y: h } = this.window
    const direction = Math.atan2(h / 2 - y, w / 2 - x)
    const size = Math.hypot(w, h)
    // A small one is there as a whole, however far from the corner it lies.
    const half = radius > size ? Math.asin(size / radius) : Math.PI
    const bow = Array.from({ length: 101 }, (_, k) => {
      const angle = direction + half * (k / 50 - 1)
      return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]
    })
    return this.path(bow.flat())
  }
}

/** Names can have no digits: these letters stand for them. */
const digits = 'hijklmnopq'

export const colorName = ({ red, green, blue }: RgbaColor): string =>
  [red, green, blue]
    .map(part => part.toString(16).padStart(2, '0'))
    .join('')
    .replace(/\d/g, digit => digits[Number(digit)])

const black = 'hhhhhh'

export const colorReference = (color: RgbaColor): string =>
  colorName(color) === black ? 'black' : colorName(color)
