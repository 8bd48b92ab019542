import { lens } from '../kernel/base/constants'
import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import type { Position } from '../kernel/base/values'

const { radius, magnification, offsetX, offsetY, discOpacity, copyOpacity } = lens
let count = 0

/**
 * A magnifying glass above the finger: it shows the figure around a dragged point. It lies above the
 * whole page, since the figure's surroundings may cut off what sticks out of them.
 */
export class Lens {
  private readonly svg: SVGSVGElement
  private readonly holder = createHtmlElement('div', {
    popover: 'manual',
    style:
      'position:fixed;inset:0 auto auto 0;margin:0;padding:0;border:none;background:none;' +
      'overflow:visible;pointer-events:none;direction:ltr;z-index:2147483647',
  })
  private readonly copy: SVGUseElement
  private readonly hole: SVGCircleElement
  private readonly disc: SVGCircleElement

  constructor(svg: SVGSVGElement) {
    this.svg = svg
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
    const [width, height] = [svg.width.baseVal.value, svg.height.baseVal.value]
    const layer = createSvgElement('svg', {
      viewBox: `0 0 ${width} ${height}`,
      style: 'display:block;width:100%;height:100%;overflow:visible',
    })
    layer.append(clip, this.copy, this.disc)
    this.holder.append(layer)
    // Beside the figure: from elsewhere, its id leads nowhere.
    const root = svg.getRootNode()
    const page = root instanceof ShadowRoot ? root : document.documentElement
    page.append(this.holder)
    this.holder.showPopover?.()
  }

  /** Lays the glass's own figure over the real one, wherever the page has that now. */
  private cover(): void {
    const { left, top, width, height } = this.svg.getBoundingClientRect()
    const { style, currentCSSZoom: zoom = 1 } = this.holder
    style.transform = `translate(${left / zoom}px,${top / zoom}px)`
    style.width = `${width / zoom}px`
    style.height = `${height / zoom}px`
  }

  moveTo({ x, y }: Position): void {
    this.cover()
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
    this.holder.remove()
  }
}
