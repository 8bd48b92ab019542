import { lens } from '../kernel/base/constants'
import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import type { Position } from '../kernel/base/values'
import { placeInElement } from './figureView'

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
    this.hole = createSvgElement('circle')
    const clip = createSvgElement('clipPath', { id })
    clip.append(this.hole)
    this.copy = createSvgElement('use', {
      href: `#${svg.id}`,
      'clip-path': `url(#${id})`,
      style: `opacity:${copyOpacity}`,
    })
    this.disc = createSvgElement('circle', {
      style: `fill:#fff000;fill-opacity:${discOpacity};stroke:none`,
    })
    const [width, height] = [svg.width.baseVal.value, svg.height.baseVal.value]
    const layer = createSvgElement('svg', {
      viewBox: `0 0 ${width} ${height}`,
      // A page that frames its charts, or gives them a background, would cover the figure.
      style:
        'all:initial;display:block;width:100%;height:100%;overflow:visible;pointer-events:none',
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

  /** The glass keeps its size, however small the page shows the figure. */
  moveTo(at: Position): void {
    this.cover()
    const { svg } = this
    const { x, y } = placeInElement(at, svg)
    const reduced = svg.width.baseVal.value / svg.getBoundingClientRect().width
    // Near the top it goes below the finger.
    const above = y + (magnification * offsetY - radius / 2) * reduced >= 0
    const [dx, dy] = [offsetX * reduced, (above ? offsetY : -offsetY) * reduced]
    this.copy.setAttribute(
      'transform',
      `translate(${x},${y}) scale(${magnification}) translate(${-x},${-y}) translate(${dx},${dy})`,
    )
    for (const [circle, cx, cy, r] of [
      [this.hole, x, y, radius / magnification],
      [this.disc, x + magnification * dx, y + magnification * dy, radius],
    ] as const) {
      circle.setAttribute('cx', String(cx))
      circle.setAttribute('cy', String(cy))
      circle.setAttribute('r', String(r * reduced))
    }
  }

  remove(): void {
    this.holder.remove()
  }
}
