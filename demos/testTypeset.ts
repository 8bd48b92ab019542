import { createSvgElement } from '../src/kernel/base/dom'
import { typeset } from '../src/kernel/base/typesetter'
import { showError } from './result'

const field = document.getElementById('latex') as HTMLTextAreaElement

/** The formula at the size of a block's text: in a figure, and as the typesetter gives it. */
async function fill(block: HTMLElement): Promise<void> {
  const size = Number.parseFloat(getComputedStyle(block).fontSize)
  const { svg, width, height } = await typeset(field.value, size)
  const figure = createSvgElement('svg', { width: 800, height: 100 })
  figure.append(svg.cloneNode(true))
  const measures = `${size} px : ${width.toFixed(1)} × ${height.toFixed(1)} `
  block.replaceChildren(figure, measures, svg.cloneNode(true))
}

function show(): void {
  for (const block of document.querySelectorAll('section')) fill(block).catch(showError)
}

field.addEventListener('blur', show)
show()
