import { mostOutlines } from '../base/constants'
import { Drawing } from './Drawing'

type Attributes = Record<string, string | number>

/** Shapes as data of a path, with the number of attributes that say all about each. */
const outlines: Partial<Record<string, readonly [number, (shape: Attributes) => string]>> = {
  line: [5, ({ x1, y1, x2, y2 }) => `M${x1} ${y1}L${x2} ${y2}`],
  circle: [
    4,
    ({ cx, cy, r }) =>
      `M${Number(cx) + Number(r)} ${cy}a${r} ${r} 0 1 1 ${-2 * Number(r)} 0a${r} ${r} 0 1 1 ${2 * Number(r)} 0z`,
  ],
  rect: [5, ({ x, y, width, height }) => `M${x} ${y}h${width}v${height}h${-width}z`],
  polyline: [2, ({ points }) => `M${points}`],
  polygon: [2, ({ points }) => `M${points}z`],
  path: [2, ({ d }) => String(d)],
}

/** These turn the same way round wherever they are: where they overlap, their fills leave no hole. */
const fillable = new Set(['circle', 'rect'])

/**
 * The corners of a polygon that turns one way all round, x and y in turn, so that it turns as those do; or
 * null.
 */
function clockwise(points: string): number[] | null {
  // To look at all corners of a curve takes longer than the page would.
  if (points.length > 500) return null
  const at = points.trimEnd().split(/[ ,]+/).map(Number)
  const count = at.length
  let way = 0
  for (let i = 0; i < count; i += 2) {
    const [x, y] = [at[(i + 2) % count], at[(i + 3) % count]]
    const turn =
      (x - at[i]) * (at[(i + 5) % count] - y) - (y - at[i + 1]) * (at[(i + 4) % count] - x)
    if (turn * way < 0) return null
    if (way === 0) way = Math.sign(turn)
  }
  if (way >= 0) return at
  // Backwards, the corners have their coordinates in the other order.
  for (let i = 0; i < count; i += 2) [at[i], at[i + 1]] = [at[i + 1], at[i]]
  return at.reverse()
}

/**
 * Passes a description on to another drawing, with shapes of one look as one path: a page shows them
 * ten times as fast. Those that are not opaque would look different where they overlap: of them, only
 * columns side by side are joined. Groups must have their attributes before their children.
 */
export class JoinedDrawing extends Drawing {
  private readonly target: Drawing
  /** The open element as long as it can become part of a path. */
  private tag = ''
  private shape: Attributes = {}
  /** How many open elements have been passed on as they are. */
  private depth = 0
  /** The open paths by their style. All have one colour: it can't be seen which lies above. */
  private readonly paths = new Map<string, { data: string; shapes: number }>()
  private colour = ''
  private readonly isOpaque: boolean
  /** From where to where the open paths go, as far as they can be seen through. */
  private span: readonly [number, number] = [0, 0]

  constructor(target: Drawing, isOpaque = true) {
    super(target.number)
    this.target = target
    this.isOpaque = isOpaque
  }

  override open(tag: string): this {
    // A group that says nothing is left out.
    if (this.tag !== '' && (this.tag !== 'g' || Object.keys(this.shape).length > 0)) this.passOn()
    if (this.depth > 0) {
      this.target.open(tag)
      this.depth++
    } else {
      this.tag = tag
      this.shape = {}
    }
    return this
  }

  override set(name: string, value: string | number): this {
    if (this.depth > 0) this.target.set(name, value)
    else this.shape[name] = value
    return this
  }

  override text(content: string): this {
    this.passOn()
    this.target.text(content)
    return this
  }

  override put(source: SVGElement): this {
    this.passOn()
    this.target.put(source)
    return this
  }

  override close(): this {
    if (this.tag !== '' && this.tag !== 'g' && !this.join()) this.passOn()
    this.tag = ''
    if (this.depth > 0) {
      this.target.close()
      this.depth--
    }
    return this
  }

  /** To be called after the last shape. */
  finish(): void {
    for (const style of this.paths.keys()) this.end(style)
  }

  /** Adds the open element to the path; false where it must remain an element of its own. */
  private join(): boolean {
    const { tag, shape } = this
    const [attributes, outline] = outlines[tag] ?? []
    if (outline === undefined || Object.keys(shape).length !== attributes) return false
    const style = tag === 'line' ? `${shape.style}fill:none` : String(shape.style)
    // Without a stroke, a line is as closed as a polygon.
    const isSurface = 'points' in shape && style.startsWith('stroke:none')
    if (!this.isOpaque && !isSurface) return false
    if (!fillable.has(tag) && !style.endsWith('fill:none')) {
      const corners = isSurface || tag === 'polygon' ? clockwise(String(shape.points)) : null
      if (corners === null) return false
      shape.points = corners.join(' ')
      if (!this.isOpaque) this.keepApart(corners)
    }
    const path = this.paths.get(style) ?? this.begin(style)
    if (path === null) return false
    path.data += outline(shape)
    if (++path.shapes === mostOutlines) this.end(style)
    return true
  }

  /** What can be seen through ends the paths that it would overlap. */
  private keepApart(corners: readonly number[]): void {
    const xs = corners.filter((_, k) => k % 2 === 0)
    const [left, right] = [Math.min(...xs), Math.max(...xs)]
    const [start, end] = this.span
    if (this.paths.size > 0 && (left >= end || right <= start))
      this.span = [Math.min(start, left), Math.max(end, right)]
    else {
      this.finish()
      this.span = [left, right]
    }
  }

  private begin(style: string): { data: string; shapes: number } | null {
    const [colour = this.colour, ...others] = new Set(style.match(/rgba?\([^)]*\)/g))
    if (others.length > 0) return null
    if (colour !== this.colour) this.finish()
    this.colour = colour
    const path = { data: '', shapes: 0 }
    this.paths.set(style, path)
    return path
  }

  private end(style: string): void {
    const { data } = this.paths.get(style) as { data: string }
    this.target.open('path').set('d', data).set('style', style).close()
    this.paths.delete(style)
  }

  private passOn(): void {
    this.finish()
    if (this.tag === '') return
    this.target.open(this.tag)
    for (const [name, value] of Object.entries(this.shape)) this.target.set(name, value)
    this.tag = ''
    this.depth++
  }
}
