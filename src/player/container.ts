import { createSvgElement, pageDocument, rootOf } from '../kernel/base/dom'

export interface SvgOptions {
  width?: number | string
  height?: number | string
  idSvg?: string
}

export interface FigureSize {
  readonly width: number
  readonly height: number
  /** The page has said how wide it is, or how high. */
  readonly isGiven: { readonly width: boolean; readonly height: boolean }
  /** The window is a frame that will be as high as what it holds, and next to nothing until then. */
  readonly isLowFrame: boolean
}

export interface PreparedSvg extends FigureSize {
  readonly svg: SVGSVGElement
}

export function findContainer(container: unknown): Element {
  const found = typeof container === 'string' ? pageDocument.getElementById(container) : container
  if (found instanceof HTMLElement || found instanceof SVGElement) return found
  if (typeof container === 'string') console.warn(`Aucun élément #${container} dans le dom`)
  throw new TypeError('Il faut fournir un conteneur')
}

/** The elements that figures were given: the document does not see those in shadow trees. */
const figures = new Map<string, WeakRef<SVGSVGElement>>()

const isTaken = (id: string) =>
  pageDocument.getElementById(id) !== null || figures.get(id)?.deref()?.isConnected === true

function freeId(): string {
  let n = 0
  while (isTaken(`svgKvx${n}`)) n++
  return `svgKvx${n}`
}

/** A size in pixels, as a number or a text; 0 when it is left to the page. */
function sizeOf(options: SvgOptions, name: 'width' | 'height'): number {
  const given = options[name]
  const size = Number(`${given ?? ''}`.replace(/px$/, ''))
  if (size >= 0) return size
  console.error(Error(`L’option ${name} n’est pas un nombre de pixels (${given}) => ignorée`))
  return 0
}

/** How large a figure is to be: what the page leaves open follows from its window. */
export function sizeIn(options: SvgOptions): FigureSize {
  const page = pageDocument.documentElement
  const [givenWidth, givenHeight] = [sizeOf(options, 'width'), sizeOf(options, 'height')]
  const heightOfWindow = page.clientHeight || window.innerHeight || 675
  const isLowFrame = window.parent !== window && heightOfWindow < 250
  return {
    // A frame of the page that is hidden as yet has no width.
    width: givenWidth || Math.max(0, (page.clientWidth || window.innerWidth) - 30) || 1200,
    height: givenHeight || (isLowFrame ? 500 : heightOfWindow),
    isGiven: { width: givenWidth > 0, height: givenHeight > 0 },
    isLowFrame,
  }
}

/** The element in which a figure of a container is drawn, and its size. */
export function prepareSvg(container: Element, options: SvgOptions): PreparedSvg {
  if (!container.isConnected) throw new Error('Le conteneur n’est pas dans la page')
  const size = sizeIn(options)
  let id = options.idSvg || freeId()
  let known = rootOf(container).getElementById(id)
  if (known === null ? isTaken(id) : !(known instanceof SVGSVGElement)) {
    const reason = known === null ? 'est ailleurs dans la page' : 'n’est pas un élément <svg>'
    console.error(Error(`L’élément #${id} ${reason} => ignoré`))
    id = freeId()
    known = null
  }
  const svg = (known as SVGSVGElement | null) ?? createSvgElement('svg', { id })
  if (known === null) container.append(svg)
  else if (svg.parentNode !== container)
    console.warn(
      'Attention, appel de kvxLoad avec un svg dont le parent n’est pas le conteneur fourni, ' +
        'c’est déconseillé et peut occasionner des problèmes d’affichage du LaTeX',
    )
  figures.set(id, new WeakRef(svg))
  svg.setAttribute('width', String(size.width))
  svg.setAttribute('height', String(size.height))
  return { svg, ...size }
}
