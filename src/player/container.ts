import { createSvgElement } from '../kernel/base/dom'

export interface SvgOptions {
  width?: number | string
  height?: number | string
  idSvg?: string
}

export interface PreparedSvg {
  readonly svg: SVGSVGElement
  readonly width: number
  readonly height: number
}

export function findContainer(container: unknown): Element {
  const found = typeof container === 'string' ? document.getElementById(container) : container
  if (found instanceof HTMLElement || found instanceof SVGElement) return found
  throw new TypeError('Il faut fournir un conteneur')
}

function freeId(prefix: string): string {
  let n = 0
  while (document.getElementById(prefix + n) !== null) n++
  return prefix + n
}

/** The element in which a figure of a container is drawn, and its size. */
export function prepareSvg(container: Element, options: SvgOptions): PreparedSvg {
  const { clientWidth, clientHeight } = document.documentElement
  const width = Number(options.width) || clientWidth - 30 || window.innerWidth - 30 || 1200
  const height = Number(options.height) || clientHeight || window.innerHeight || 675
  let id = options.idSvg || freeId('svgKvx')
  const known = document.getElementById(id)
  if (known !== null && !(known instanceof SVGSVGElement)) {
    console.error(Error(`L’élément #${id} n’est pas un élément <svg> => ignoré`))
    id = freeId('svgKvx')
  }
  let svg = document.getElementById(id) as SVGSVGElement | null
  if (svg === null) {
    svg = createSvgElement('svg', { id })
    container.append(svg)
  } else if (svg.parentNode !== container)
    console.warn(
      'Attention, appel de kvxLoad avec un svg dont le parent n’est pas le conteneur fourni, ' +
        'c’est déconseillé et peut occasionner des problèmes d’affichage du LaTeX',
    )
  svg.setAttribute('width', String(width))
  svg.setAttribute('height', String(height))
  return { svg, width, height }
}
