import { lens } from '../kernel/base/constants'
import { createSvgElement } from '../kernel/base/dom'
import type { Position } from '../kernel/base/values'

const { radius, magnification, offsetX, offsetY, discOpacity, copyOpacity } = lens
let count = 0

/** A magnifying glass above the finger: it shows the figure around a dragged point. */
export class Lens {
  private readonly layer: SVGSVGElement
  private readonly copy: SVGUseElement
  private readonly hole: SVGCircleElement
  private readonly disc: SVGCircleElement

  constructor(svg: SVGSVGElement) {
    const id = `kvxLens${++count}`
    this.hole = createSvgElement('circle', { r: radius / magnification })
    const clip = createSvgElement('clipPath', { id })
    clip.append(this.hole)
    this.copy = createSvgElement('use', {
      href: `#${svg.id}`,
      'clip-path': `url(#${id})`,
      opacity: copyOpacity,
    })
    this.disc = createSvgElement('circle', {
      r: radius,
      fill: '#fff000',
      'fill-opacity': discOpacity,
    })
    const { width, height, left, top } = svg.getBoundingClientRect()
    this.layer = createSvgElement('svg', {
      width,
      height,
      style:
        `position:fixed;left:${left}px;top:${top}px;overflow:visible;pointer-events:none;` +
        'z-index:2147483647',
    })
    this.layer.append(clip, this.copy, this.disc)
    ;(svg.closest('dialog') ?? document.body).append(this.layer)
  }

  moveTo({ x, y }: Position): void {
    // Near the top it goes below the finger.
    const above = y + magnification * offsetY - radius / 2 >= 0
    const dy = above ? offsetY : -offsetY
    this.copy.setAttribute(
      'transform',
      `translate(${x},${y}) scale(${magnification}) translate(${-x},${-y}) ` +
        `translate(${offsetX},${dy})`,
    )
    for (const [circle, cx, cy] of [
      [this.hole, x, y],
      [this.disc, x + magnification * offsetX, y + magnification * dy],
    ] as const) {
      circle.setAttribute('cx', String(cx))
      circle.setAttribute('cy', String(cy))
    }
  }

  remove(): void {
    this.layer.remove()
  }
}
