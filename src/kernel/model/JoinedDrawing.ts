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

/** Shapes in a path: with very many, a browser takes longer to paint them where they cross. */
const mostShapes = 100

/**
 * Passes a description on to another drawing, with successive shapes of one look as one path: a page
 * shows them ten times as fast. They must be opaque, or they would look different where they
 * overlap. Groups must have their attributes before their children.
 */
export class JoinedDrawing extends Drawing {
  private readonly target: Drawing
  /** The open element as long as it can become part of a path. */
  private tag = ''
  private shape: Attributes = {}
  /** How many open elements have been passed on as they are. */
  private depth = 0
  private data = ''
  private style = ''
  private joined = 0

  constructor(target: Drawing) {
    super(target.number)
    this.target = target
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
    if (this.joined === 0) return
    this.target.open('path').set('d', this.data).set('style', this.style).close()
    this.data = ''
    this.joined = 0
  }

  /** Adds the open element to the path; false where it must remain an element of its own. */
  private join(): boolean {
    const { tag, shape } = this
    const [attributes, outline] = outlines[tag] ?? []
    if (outline === undefined || Object.keys(shape).length !== attributes) return false
    const style = tag === 'line' ? `${shape.style}fill:none` : String(shape.style)
    if (!fillable.has(tag) && !style.endsWith('fill:none')) return false
    if (style !== this.style || this.joined === mostShapes) this.finish()
    this.style = style
    this.data += outline(shape)
    this.joined++
    return true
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
