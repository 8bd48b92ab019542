import { mostOutlines } from './constants'
import { createSvgElement } from './dom'

/** What the typesetter leaves to a style sheet, which copies and exports would lack. */
const looks: readonly (readonly [string, Readonly<Record<string, string>>])[] = [
  ['[data-line], [data-frame]', { fill: 'none', 'stroke-width': '70' }],
  ['.mjx-dashed', { 'stroke-dasharray': '140' }],
  ['.mjx-dotted', { 'stroke-dasharray': '0 140', 'stroke-linecap': 'round' }],
  ['[data-mml-node="merror"]', { fill: '#c00' }],
]

/** Tips to be shown at a click, and the box that would hide the message of a faulty formula. */
const superfluous = 'foreignObject, [data-mml-node="merror"] > rect'

/** What the values of attributes may call; all else, such as url(), could ask other machines. */
const harmlessCalls = /\b(?:translate|scale|rotate|matrix|rgba?|hsla?)\(/g
const mayFetch = (value: string) => value.replace(harmlessCalls, '').includes('(')

/** A background in what is no colour would be a black box. */
function hasNoColor(background: Element): boolean {
  const fill = background.getAttribute('fill') ?? ''
  return mayFetch(fill) || !CSS.supports('color', fill)
}

/** The outline of a glyph or a rule where it will stand; null for all that is drawn otherwise. */
function outlineOf(shape: Element, { a, b, c, d, e, f }: DOMMatrix): string | null {
  const place = (x: number, y: number) =>
    `${Math.round(10 * (a * x + c * y + e)) / 10} ${Math.round(10 * (b * x + d * y + f)) / 10}`
  const names = shape.getAttributeNames().filter(name => name !== 'transform')
  if (shape.localName === 'path' && names.join() === 'd') {
    const data = shape.getAttribute('d') ?? ''
    if (/[^MLCZ\d\s.-]/.test(data)) return null
    return data.replace(/(-?[\d.]+) ?(-?[\d.]+) ?/g, (_, x, y) => `${place(Number(x), Number(y))} `)
  }
  if (shape.localName !== 'rect' || names.sort().join() !== 'height,width,x,y') return null
  const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(name =>
    Number(shape.getAttribute(name)),
  )
  // The same way round as glyphs: where they touch there is no hole.
  const [right, top] = [x + width, y + height]
  return `M${place(x, y)}L${place(right, y)}L${place(right, top)}L${place(x, top)}Z`
}

/**
 * Moves what is in an element into another, with successive glyphs and rules as one path. A page
 * shows formulas several times as fast without a group and a transformation for each glyph.
 */
function joinGlyphs(from: Element, to: Element, start: DOMMatrix): void {
  let data = ''
  let joined = 0
  let side = 0
  const finish = () => {
    if (joined > 0) to.append(createSvgElement('path', { d: data }))
    data = ''
    joined = 0
  }
  const visit = (parent: Element, outer: DOMMatrix) => {
    for (const child of [...parent.children]) {
      const own = (child as SVGGraphicsElement).transform?.baseVal.consolidate()?.matrix
      const matrix = own ? outer.multiply(own) : outer
      const outline = outlineOf(child, matrix)
      if (outline !== null) {
        // A mirrored one is turned the other way round.
        const turned = Math.sign(matrix.a * matrix.d - matrix.b * matrix.c)
        if (turned !== side || joined === mostOutlines) finish()
        side = turned
        data += outline
        joined++
        continue
      }
      const isGroup = child.localName === 'g' && Number(child.getAttribute('stroke-width')) === 0
      if (isGroup && child.getAttributeNames().every(name => name === 'transform')) {
        visit(child, matrix)
        continue
      }
      finish()
      const holder = isGroup ? (child.cloneNode() as Element) : createSvgElement('g')
      holder.removeAttribute('transform')
      to.append(holder)
      if (isGroup) joinGlyphs(child, holder, matrix)
      else {
        const { a, b, c, d, e, f } = outer
        holder.setAttribute('transform', `matrix(${[a, b, c, d, e, f]})`)
        holder.append(child)
      }
    }
  }
  visit(from, start)
  finish()
}

/**
 * Makes a typeset formula a picture that stands alone: it looks the same without the typesetter's
 * style sheet, carries nothing that is not seen, and fetches nothing, whoever wrote the formula.
 */
export function makePicture(svg: SVGSVGElement): void {
  for (const [selector, attributes] of looks)
    for (const element of svg.querySelectorAll(selector))
      for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value)
  for (const element of svg.querySelectorAll(superfluous)) element.remove()
  for (const background of svg.querySelectorAll('[data-bgcolor]'))
    if (hasNoColor(background)) background.remove()
  for (const element of [svg, ...svg.querySelectorAll<SVGElement>('*')]) {
    const styles = element.getAttribute('style')
    if (styles !== null) {
      const { style } = element
      // Given anew, since host pages may forbid the attribute, but not the style object.
      style.cssText = styles
      for (const name of [...style]) if (!name.startsWith('font-')) style.removeProperty(name)
    }
    for (const { name, value } of [...element.attributes])
      if (/^(?:data-|class$)/.test(name) || mayFetch(value)) element.removeAttribute(name)
  }
  const shapes = createSvgElement('g')
  joinGlyphs(svg, shapes, new DOMMatrix())
  svg.replaceChildren(...shapes.children)
  // A host page's rules for such elements win against attributes and all that is inherited.
  const own = ['fill', 'stroke', 'stroke-width', 'stroke-dasharray', 'stroke-linecap', 'font-size']
  for (const element of svg.querySelectorAll<SVGElement>('*'))
    for (const name of own) element.style.setProperty(name, element.getAttribute(name) ?? 'inherit')
}
