import { createSvgElement, setupAppContainer } from '../kernel/base/dom'
import { addQueue } from '../kernel/base/queue'

const container = document.getElementById('main') as HTMLElement
const svg = createSvgElement('svg', { id: 'figure' })
container.append(svg)
setupAppContainer({ container, svg, width: 800, height: 500 })
addQueue(() => {
  svg.append(
    createSvgElement('rect', { width: '100%', height: '100%', style: 'fill:white;stroke:#bcbcbf' }),
  )
})
