import { textFont } from './constants'

type Attributes = Readonly<Record<string, string | number>>

/**
 * The document with what browsers give it. An image that a stranger has named "fonts" or "body" would
 * answer in the place of the page's own.
 */
export const pageDocument = new Proxy({} as Document, {
  getPrototypeOf: () => Document.prototype,
  get(_, name) {
    const value: unknown = Reflect.get(Document.prototype, name, document)
    return typeof value === 'function' ? value.bind(document) : value
  },
})

/** The size of the window. Some browsers count only what they show of the page while fingers magnify it. */
export function windowSize(): { width: number; height: number } {
  const { clientWidth = 0, clientHeight = 0 } = pageDocument.scrollingElement ?? {}
  return { width: Math.max(innerWidth, clientWidth), height: Math.max(innerHeight, clientHeight) }
}

/** Sets an attribute; styles go through the style object, since host pages may forbid the others. */
function writeAttribute(
  element: SVGElement | HTMLElement,
  name: string,
  value: string | number,
): void {
  if (name === 'style') element.style.cssText = value as string
  else element.setAttribute(name, value as string)
}

function withAttributes<T extends SVGElement | HTMLElement>(
  element: T,
  attributes?: Attributes,
): T {
  if (attributes)
    for (const [name, value] of Object.entries(attributes)) writeAttribute(element, name, value)
  return element
}

const svgNamespace = 'http://www.w3.org/2000/svg'

export function createSvgElement<K extends keyof SVGElementTagNameMap>(
  tag: K,
  attributes?: Attributes,
): SVGElementTagNameMap[K]
export function createSvgElement(tag: string, attributes?: Attributes): SVGElement
export function createSvgElement(tag: string, attributes?: Attributes): SVGElement {
  return withAttributes(pageDocument.createElementNS(svgNamespace, tag) as SVGElement, attributes)
}

export function createHtmlElement<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  attributes?: Attributes,
): HTMLElementTagNameMap[K] {
  return withAttributes(pageDocument.createElement(tag), attributes)
}

/** Creates an element with a text at the end of a parent. */
export function appendNewElement<K extends keyof HTMLElementTagNameMap>(
  parent: Node,
  tag: K,
  attributes: Attributes = {},
  text = '',
): HTMLElementTagNameMap[K] {
  const element = createHtmlElement(tag, attributes)
  if (text !== '') element.textContent = text
  parent.appendChild(element)
  return element
}

const sheets = new Map<string, CSSStyleSheet>()

/** Makes rules prevail over those that begin with an id of the page; all selectors begin with a class. */
function giveWeight(rules: CSSRuleList): void {
  for (const rule of rules) {
    // Not at the commas within parentheses.
    if (rule instanceof CSSStyleRule)
      rule.selectorText = rule.selectorText.replace(/(^|, *)(?![^(]*\))/g, '$1:not(#kvx#kvx)')
    else if (rule instanceof CSSGroupingRule) giveWeight(rule.cssRules)
  }
}

/** The shadow tree that an element is in, else the page. */
export function rootOf(element: Element): ShadowRoot | Document {
  const root = element.getRootNode()
  return root instanceof ShadowRoot ? root : pageDocument
}

/**
 * Gives the page of an element some style rules, once. Pages may forbid style elements, but not this;
 * an element can also live in a shadow tree, which the page's rules don't reach.
 */
export function adoptStyles(rules: string, element: Element, prevail = false): void {
  const root = rootOf(element)
  const sheet = sheets.get(rules) ?? new CSSStyleSheet()
  if (!sheets.has(rules)) {
    sheet.replaceSync(rules)
    if (prevail) giveWeight(sheet.cssRules)
  }
  sheets.set(rules, sheet)
  if (!root.adoptedStyleSheets.includes(sheet)) root.adoptedStyleSheets.push(sheet)
}

/** The first of prefix1, prefix2, … that no element of the page has as its id. */
export function newElementId(prefix = 'kvx'): string {
  let n = 1
  while (pageDocument.getElementById(prefix + n) !== null) n++
  return prefix + n
}

/** The HTML element around an element of a figure, where messages about the figure go. */
export function nearestHtmlAncestor(element: Element | null): HTMLElement | null {
  let ancestor: Element | null = element?.parentElement ?? null
  while (ancestor !== null && !(ancestor instanceof HTMLElement)) ancestor = ancestor.parentElement
  return ancestor
}

/** By these the usual typesetters of host pages know what they are to leave alone. */
export const asTyped = ['tex2jax_ignore', 'mathjax_ignore']

/** Keeps the typesetter of a host page away from what is in an element. */
export function leaveAsTyped(element: Element): void {
  element.classList.add(...asTyped)
}

/** Elements that are positioned only for what lies over them, and how much that is. */
const covered = new WeakMap<HTMLElement, number>()

/** Lays something over an element of the page; the result takes it away. */
export function layOver(element: Element, layer: HTMLElement): () => void {
  element.append(layer)
  if (!(element instanceof HTMLElement)) return () => layer.remove()
  const count = covered.get(element)
  if (count === undefined && getComputedStyle(element).position !== 'static')
    return () => layer.remove()
  covered.set(element, (count ?? 0) + 1)
  element.style.position = 'relative'
  return () => {
    layer.remove()
    const left = (covered.get(element) ?? 0) - 1
    covered.set(element, left)
    if (left > 0) return
    covered.delete(element)
    if (element.style.position === 'relative') element.style.position = ''
  }
}

/**
 * Listens to what outlives an object. The page can throw that away without a word, and must be rid of it
 * then.
 */
export function listenFor<T extends object>(
  owner: T,
  target: EventTarget,
  name: string,
  act: (owner: T, event: Event) => void,
  signal: AbortSignal,
): void {
  const weak = new WeakRef(owner)
  const listener = (event: Event) => {
    const known = weak.deref()
    if (known !== undefined) act(known, event)
  }
  target.addEventListener(name, listener, { signal })
}

/**
 * What drawings leave open stays so, whatever a page says of the shapes and texts of its charts, until a
 * class of ours marks one; and they move at once, even where all else in the page takes its time.
 */
const figureStyles = `
  :where(.kvxFigure) :is(circle, ellipse, line, path, polygon, polyline, rect, text) {
    stroke: none;
    stroke-dasharray: none;
    stroke-linecap: butt;
    stroke-linejoin: miter;
    fill-opacity: 1;
    stroke-opacity: 1;
    filter: none;
    color: inherit;
    transition: none;
  }
  .kvxFigure text {
    dominant-baseline: auto;
    text-anchor: start;
  }
  .kvxFigure text[text-anchor="middle"] {
    text-anchor: middle;
  }
  .kvxFigure text[text-anchor="end"] {
    text-anchor: end;
  }
  .kvxFigure tspan {
    fill: inherit;
    font-size: inherit;
    dominant-baseline: inherit;
    text-anchor: inherit;
  }
  .kvxFigure :is(foreignObject, g, image, svg, text, tspan) {
    color: inherit;
    transition: none;
    font-family: inherit;
    font-weight: inherit;
    font-style: inherit;
    letter-spacing: inherit;
    word-spacing: inherit;
    text-transform: inherit;
  }
  @media print {
    .kvxFigure {
      height: max-content !important;
      max-height: 100vh !important;
      max-width: 100% !important;
    }
  }`

interface FigureSize {
  width: number
  height: number
  svg: SVGSVGElement
}

/** Keeps away what the page's styles say of texts and pictures. */
function drawAsOurs(svg: SVGSVGElement): void {
  svg.classList.add('kvxFigure')
  adoptStyles(figureStyles, svg, true)
  Object.assign(svg.style, {
    font: `16px ${textFont}`,
    letterSpacing: 'normal',
    wordSpacing: 'normal',
    textTransform: 'none',
    textShadow: 'none',
    direction: 'ltr',
  })
}

/** Gives a figure its size in pixels, and the looks that it has in every page. */
export function setupFigureSvg({ width, height, svg }: FigureSize): void {
  leaveAsTyped(svg)
  drawAsOurs(svg)
  svg.parentElement?.classList.add('kvxFigContainer')
  if (getComputedStyle(svg).position === 'static') svg.style.position = 'relative'
  Object.assign(svg.style, {
    margin: '0',
    padding: '0',
    border: 'none',
    width: `${width}px`,
    height: `${height}px`,
    aspectRatio: `${width} / ${height}`,
    maxWidth: 'none',
    maxHeight: 'none',
    transition: 'none',
    // Some pages have pictures for their buttons alone.
    pointerEvents: 'inherit',
    // A drag across texts would select them, and the next one would carry the selection away.
    userSelect: 'none',
    webkitUserSelect: 'none',
  })
  // In some browsers one that leaves the figure selects the texts around it all the same.
  svg.onselectstart = event => {
    if (!(event.target as Element).closest?.('foreignObject')) event.preventDefault()
  }
  const attributes = { width, height, viewBox: `0 0 ${width} ${height}` }
  for (const [name, value] of Object.entries(attributes)) writeAttribute(svg, name, value)
  svg.setAttribute('preserveAspectRatio', 'xMinYMin')
  svg.setAttribute('shape-rendering', 'geometricPrecision')
}

/** Keeps keys that are pressed in an element from slide programs, which go on at arrows, blanks and letters. */
export function keepKeys(element: HTMLElement): void {
  element.addEventListener('keydown', event => {
    const isCommand = event.ctrlKey || event.metaKey || event.altKey
    if (!isCommand && !/^(Tab|Escape|F\d+)$/.test(event.key)) event.stopPropagation()
  })
}

/**
 * Whether a key is for the word that an input method composes. The events have a mark of their own for that,
 * but tablets compose every word, and set it also for the Enter that ends the entry.
 */
export const isComposing = (event: KeyboardEvent): boolean => event.keyCode === 229

/** Whether it is Escape, which then closes no window that the page has around the figure. */
export function takesEscape(event: KeyboardEvent): boolean {
  if (event.key !== 'Escape') return false
  event.preventDefault()
  event.stopPropagation()
  return !isComposing(event)
}

const auxiliarySvgId = 'kvxSvgAux'

/** The hidden SVG in which texts are measured, at least as large as asked. */
export function getSvgAux({ width = 0, height = 0 } = {}): SVGSVGElement {
  const known = pageDocument.getElementById(auxiliarySvgId)
  if (known instanceof SVGSVGElement) {
    for (const [name, least] of Object.entries({ width, height }))
      if (least > Number(known.getAttribute(name))) writeAttribute(known, name, least)
    return known
  }
  const holder = appendNewElement(pageDocument.body, 'div', {
    style:
      'position:absolute;left:0;top:0;width:100px;height:100px;overflow:hidden;z-index:-1;' +
      'visibility:hidden;pointer-events:none;direction:ltr',
  })
  const svg = createSvgElement('svg', { id: auxiliarySvgId, width, height, visibility: 'hidden' })
  holder.append(svg)
  drawAsOurs(svg)
  return svg
}

/** Loads a script of the page; fails when it cannot be had or takes longer than `timeout`. */
export function loadScript(
  address: string,
  { type, timeout = 30_000 }: { type?: string; timeout?: number } = {},
): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = pageDocument.createElement('script')
    if (type) script.type = type
    const seconds = Math.round(timeout / 1000)
    const late = setTimeout(() => {
      reject(new Error(`Timeout : impossible de charger ${address} (après ${seconds}s d’attente)`))
    }, timeout)
    script.addEventListener('load', () => {
      clearTimeout(late)
      resolve()
    })
    script.addEventListener('error', () => {
      clearTimeout(late)
      reject(new Error(`Impossible de charger ${address}`))
    })
    pageDocument.body.append(script)
    script.src = address
  })
}

/** Offers a file to the browser's downloads. */
export function download(name: string, content: Blob): void {
  const address = URL.createObjectURL(content)
  const link = pageDocument.createElement('a')
  link.href = address
  link.download = name
  link.click()
  // The browser needs the address until it has started the download.
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}

/** A file as an address that holds it. */
export function dataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

/** Has the user choose a file of some kind; null for none. */
export function chooseFile(extension: string): Promise<File | null> {
  const input = createHtmlElement('input', { type: 'file', accept: `.${extension}` })
  return new Promise(resolve => {
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null))
    input.addEventListener('cancel', () => resolve(null))
    input.click()
  })
}

export async function copyToClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // Browsers and users can refuse.
    return false
  }
}

const reported = new Set<string>()

/** Reports an error of the program to the console and to the host page's crash-report client. */
export function notify(cause: unknown, { onlyOnce = false } = {}): void {
  let error = cause as Error
  if (typeof cause === 'string') error = new Error(cause)
  else if (!(cause instanceof Error)) {
    error = new Error('Appel de notify sans erreur')
    console.error(error, cause)
  }
  if (onlyOnce && reported.has(error.message)) return
  reported.add(error.message)
  console.error(error)
  const host = globalThis as { crashReportClient?: { notify?(error: Error): void } }
  host.crashReportClient?.notify?.(error)
}

const agent = globalThis.navigator as
  | (Navigator & { userAgentData?: { platform?: string } })
  | undefined
const system = agent?.userAgentData?.platform || agent?.platform || agent?.userAgent || ''

/** Shortcuts use the command key there. */
export const isMacPlatform = /mac|ipod|iphone|ipad|ios|darwin/i.test(system)
