import { createSvgElement } from '../kernel/base/dom'
import { type Position, WindowSize } from '../kernel/base/values'
import type { Drag } from '../player/drag'
import type { KvxApp } from './KvxApp'

export const leastFrame = 10

/** The frame that bounds what leaves the editor; its right and bottom edges can be dragged. */
export class ExportFrame {
  private readonly app: KvxApp
  private readonly element = createSvgElement('rect', {
    class: 'kvxExportFrame',
    x: 2,
    y: 2,
    rx: 4,
    ry: 4,
    // Attributes would yield to what keeps a page's rules away from figures.
    style: 'fill:none;stroke:lightgrey;stroke-width:4px',
  })
  private chosen: WindowSize | null = null
  visible = false
  /** How many times as large as on the screen pictures are. */
  scale = 2

  constructor(app: KvxApp) {
    this.app = app
  }

  /** What is exported: the frame while it is shown, else the whole figure. */
  get size(): WindowSize {
    return this.visible ? this.bounds : this.app.dimf
  }

  /** The size of the frame, shown or not; it begins as that of the figure, and is never larger. */
  get bounds(): WindowSize {
    const { chosen } = this
    const { dimf } = this.app
    return chosen === null
      ? dimf
      : new WindowSize(Math.min(chosen.x, dimf.x), Math.min(chosen.y, dimf.y))
  }

  set bounds(size: WindowSize) {
    this.chosen = size
    this.place()
  }

  montre(visible: boolean): void {
    this.visible = visible
    this.place()
  }

  /** Puts the frame under the objects of the figure, which may be another one now. */
  place(): void {
    const { svg, gTraces } = this.app.doc
    if (!this.visible) this.element.remove()
    else if (svg !== null) {
      const { x, y } = this.size
      this.element.setAttribute('width', `${x - 4}`)
      this.element.setAttribute('height', `${y - 4}`)
      svg.insertBefore(this.element, gTraces)
    }
  }

  /** Takes hold of an edge near a place; null where there is none. */
  grip({ x, y }: Position, reach: number): Drag | null {
    if (!this.visible) return null
    const { x: width, y: height } = this.size
    const [right, bottom] = [Math.abs(x - width) < reach, Math.abs(y - height) < reach]
    if ((!right && !bottom) || x > width + reach || y > height + reach) return null
    return {
      moveTo: at => {
        const { dimf } = this.app
        const within = (value: number, most: number) =>
          Math.round(Math.max(leastFrame, Math.min(value, most)))
        this.bounds = new WindowSize(
          right ? within(at.x, dimf.x) : width,
          bottom ? within(at.y, dimf.y) : height,
        )
      },
    }
  }
}
