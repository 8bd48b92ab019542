import { assetUrl } from './assets'
import { textFont } from './constants'
import { createHtmlElement, loadScript, typesetterIgnore } from './dom'
import { userError } from './queue'

/** What this program uses of the typesetter's page object. */
interface Typesetter {
  startup: { promise: Promise<void> }
  tex2svgPromise(latex: string, options: object): Promise<HTMLElement>
}

const page = globalThis as { MathJax?: object; typesetterBase?: string }

let givenBase: string | undefined

/** Tells where the typesetter's files are, if not beside the program; it counts until it starts. */
export function setTypesetterBase(address: string | undefined): void {
  if (address) givenBase = address
}

function typesetterBaseUrl(): string {
  return givenBase ?? page.typesetterBase ?? assetUrl('typesetter')
}

/** Milliseconds that all files of the typesetter may take together. */
const mostWait = 40_000

let loading: Promise<void> | undefined

/** Starts the typesetter, once for the page. */
export function loadTypesetterOnce(): Promise<void> {
  loading ??= load(typesetterBaseUrl().replace(/\/$/, ''))
  return loading
}

/** Each of these is asked for by one before it; together they are there much sooner. */
const files = [
  'core.js',
  'fonts/mathjax-newcm-font/svg.js',
  'input/tex.js',
  'output/svg.js',
  'ui/safe.js',
  'input/tex/extensions/color.js',
  'input/tex/extensions/colortbl.js',
]

function fetchAhead(base: string): void {
  for (const file of files) {
    const link = createHtmlElement('link', { rel: 'preload', as: 'script' })
    link.href = `${base}/${file}`
    document.head.append(link)
  }
}

async function load(base: string): Promise<void> {
  fetchAhead(base)
  const load = ['input/tex', 'output/svg', '[tex]/color', '[tex]/colortbl', 'ui/safe']
  let fail: (error: Error) => void = () => {}
  const failure = new Promise<never>((_, reject) => {
    fail = reject
  })
  page.MathJax = {
    // Without `failed`, a missing file would leave the start pending for ever.
    loader: { load, paths: { mathjax: base, fonts: `${base}/fonts` }, failed: fail },
    tex: {
      packages: { '[+]': ['color', 'colortbl'] },
      // For the host page: its own formulas are this typesetter's from now on.
      inlineMath: [
        ['$', '$'],
        ['\\(', '\\)'],
      ],
    },
    // Each formula holds its own glyphs, so that copies and exports stand alone.
    svg: { fontCache: 'none', linebreaks: { inline: false }, mtextFont: textFont },
    options: {
      ignoreHtmlClass: typesetterIgnore,
      processHtmlClass: 'tex2jax_process',
      // Figures come from strangers: their formulas are pictures and nothing else.
      safeOptions: { allow: { URLs: 'none', classes: 'none', cssIDs: 'none', styles: 'none' } },
    },
    startup: { typeset: false },
  }
  const late = setTimeout(() => fail(new Error(`No answer from ${base}`)), mostWait)
  try {
    const started = loadScript(`${base}/startup.js`, { timeout: mostWait }).then(
      () => (page.MathJax as Typesetter).startup.promise,
    )
    await Promise.race([started, failure])
  } catch (error) {
    console.error(error)
    throw userError('Impossible de charger le moteur de composition des formules')
  } finally {
    clearTimeout(late)
  }
}

/** A typeset formula: its drawing, and its size in pixels. */
export interface Typeset {
  readonly svg: SVGSVGElement
  readonly width: number
  readonly height: number
}

const done = new Map<string, Promise<Typeset>>()
const mostKept = 300

/**
 * Typesets a formula in the text colour of where it will stand. The same formula at the same size
 * is typeset once; whoever shows the drawing takes a copy of it.
 */
export function typeset(latex: string, size: number): Promise<Typeset> {
  const key = `${size}/${latex}`
  const known = done.get(key)
  if (known !== undefined) return known
  if (done.size >= mostKept) done.delete(done.keys().next().value as string)
  const result = compose(latex, size)
  done.set(key, result)
  result.catch(() => done.delete(key))
  return result
}

async function compose(latex: string, size: number): Promise<Typeset> {
  await loadTypesetterOnce()
  const ex = 0.45 * size
  const options = { em: size, ex, display: false }
  const holder = await (page.MathJax as Typesetter).tex2svgPromise(latex, options)
  const svg = holder.querySelector('svg')
  if (svg === null) throw new Error(`No drawing for ${latex}`)
  // The message of a faulty formula stands on a box that only a style sheet would keep from hiding it.
  for (const error of svg.querySelectorAll('[data-mml-node="merror"]')) {
    error.setAttribute('fill', '#c00')
    error.querySelector('rect')?.remove()
  }
  // The drawing carries its source along, which nothing here reads.
  for (const element of svg.querySelectorAll('*'))
    for (const name of element.getAttributeNames())
      if (name.startsWith('data-')) element.removeAttribute(name)
  const pixels = (name: 'width' | 'height') => {
    const length = ex * Number.parseFloat(svg.getAttribute(name) ?? '0')
    svg.setAttribute(name, `${length}`)
    return length
  }
  svg.style.removeProperty('vertical-align')
  return { svg, width: pixels('width'), height: pixels('height') }
}
