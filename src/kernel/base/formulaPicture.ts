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
}
