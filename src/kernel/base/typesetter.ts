import { assetUrl, heldFile } from './assets'
import { textFont } from './constants'
import { createHtmlElement, getSvgAux, loadScript, pageDocument } from './dom'
import { makePicture } from './formulaPicture'
import { letPageAnswer, longestHold, Queue, userError } from './queue'
import { getUiLanguage, type Language } from './texts'

interface Composer {
  convertPromise(latex: string, options: object): Promise<HTMLElement>
}

/** What this program uses of the typesetter's page object, whose name leaves the usual one to the page. */
interface Typesetter {
  config: { options: object }
  startup: {
    promise: Promise<void>
    output: {
      /** The room that a text takes, in letters. */
      measureTextNode(text: SVGTextElement): { w: number; h: number; d: number }
    }
    getInputJax(): object[]
    mathjax: { document(page: Document, options: object): Composer }
  }
  _: {
    input: {
      tex: {
        ColumnParser: { ColumnParser: { prototype: { getBraces(columns: object): string } } }
        TexError: { default: new (id: string, message: string) => Error }
        TexParser: { default: { prototype: TexParser } }
      }
    }
  }
}

/** Reads a formula; `i` is how far. */
interface TexParser {
  i: number
  GetArgument(command: string, ...options: unknown[]): string
}

const page = globalThis as { kvxTypesetter?: object; typesetterBase?: unknown }

let givenBase: string | undefined

/** Tells where the typesetter's files are, if not beside the program; it counts until it starts. */
export function setTypesetterBase(address: string | undefined): void {
  if (address) givenBase = address
}

function typesetterBaseUrl(): string {
  // An element of the page can bear that name.
  const ofPage = typeof page.typesetterBase === 'string' ? page.typesetterBase : undefined
  return (givenBase ?? ofPage ?? assetUrl('typesetter')).replace(/\/$/, '')
}

/** Milliseconds that all files of the typesetter may take together. */
const mostWait = 40_000

/** What is told on a figure whose formulas show as they were typed. */
const failures: Record<Language, string> = {
  fr: 'Les formules s’affichent telles quelles : le moteur de composition n’a pas pu être chargé.',
  en: 'Formulas are shown as typed: the typesetter could not be loaded.',
  de: 'Formeln erscheinen wie eingegeben: Der Formelsatz konnte nicht geladen werden.',
  es: 'Las fórmulas se muestran tal como se escribieron: no se pudo cargar el compositor.',
  ar: 'تظهر الصيغ كما كُتبت: تعذّر تحميل برنامج تنضيدها.',
}

let loading: Promise<void> | undefined
let returning: Promise<void> | undefined

/** Milliseconds from a failure to the next try; each later one waits twice as long. */
const firstPause = 10_000

/** Grows when a typesetter that had failed is there after all: what it was asked for can be again. */
export let typesetterEpoch = 0

/** Starts the typesetter, once for the page. After a failure it is tried again by itself. */
export function loadTypesetterOnce(): Promise<void> {
  if (loading !== undefined) return loading
  loading = load()
  loading.catch(() => {
    returning = tryAgain(firstPause)
  })
  return loading
}

async function tryAgain(pause: number): Promise<void> {
  await new Promise(resolve => setTimeout(resolve, pause))
  const again = load()
  try {
    await again
  } catch {
    return tryAgain(2 * pause)
  }
  // Until now all were told at once of the failure, so that no figure waits for each try.
  loading = again
  typesetterEpoch++
}

/** Completes when a typesetter that could not be loaded is there after all. */
export function typesetterReturns(): Promise<void> {
  return returning ?? Promise.resolve()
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

const folder = 'typesetter'

let tries = 0

/**
 * A file by the address that it is asked for at, or as the page holds it. What has failed once is asked
 * for at another address: browsers would answer with the failure.
 */
const addressOf = (base: string, address: string) =>
  heldFile(`${folder}${address.slice(base.length)}`) ??
  (tries > 1 ? `${address}?${tries}` : address)

/** The files that formulas have needed so far, with their addresses; each came as a script. */
export async function typesetterFiles(): Promise<(readonly [path: string, address: string])[]> {
  await loadTypesetterOnce()
  const base = typesetterBaseUrl()
  return [...pageDocument.scripts]
    .filter(({ src }) => src.startsWith(`${base}/`))
    .map(({ src }) => [`${folder}${src.slice(base.length).replace(/\?.*/, '')}`, src])
}

function fetchAhead(base: string): void {
  if (heldFile(`${folder}/startup.js`)) return
  for (const file of files) {
    const link = createHtmlElement('link', { rel: 'preload', as: 'script' })
    link.href = addressOf(base, `${base}/${file}`)
    pageDocument.head.append(link)
  }
}

async function load(): Promise<void> {
  const base = typesetterBaseUrl()
  tries++
  fetchAhead(base)
  const load = ['input/tex', 'output/svg', '[tex]/color', '[tex]/colortbl', 'ui/safe']
  let fail: (error: Error) => void = () => {}
  const failure = new Promise<never>((_, reject) => {
    fail = reject
  })
  page.kvxTypesetter = {
    // Without `failed`, a missing file would leave the start pending for ever.
    loader: {
      load,
      paths: { mathjax: base, fonts: `${base}/fonts` },
      failed: fail,
      pathFilters: [
        [
          (data: { name: string }) => {
            data.name = addressOf(base, data.name)
            return true
          },
          40,
        ],
      ],
    },
    tex: {
      packages: { '[+]': ['color', 'colortbl'] },
      macros: {
        // Other names for sets of numbers, whose packages would bring fonts of their own.
        mathds: ['\\mathbb{#1}', 1],
        mathbbm: ['\\mathbb{#1}', 1],
        // The palette has it, the typesetter has none.
        Chi: '\\mathrm{X}',
      },
    },
    // Each formula holds its own glyphs, so that copies and exports stand alone.
    svg: { fontCache: 'none', linebreaks: { inline: false }, mtextFont: textFont },
    options: {
      // Figures come from strangers: their formulas are pictures and nothing else. Frames are styles.
      safeOptions: { allow: { URLs: 'none', classes: 'none', cssIDs: 'none', styles: 'safe' } },
    },
    startup: { typeset: false },
  }
  const late = setTimeout(() => fail(new Error(`No answer from ${base}`)), mostWait)
  try {
    const started = loadScript(addressOf(base, `${base}/startup.js`), { timeout: mostWait }).then(
      () => (page.kvxTypesetter as Typesetter).startup.promise,
    )
    await Promise.race([started, failure])
    limitColumns(page.kvxTypesetter as Typesetter)
    measureAsShown(page.kvxTypesetter as Typesetter)
  } catch (error) {
    console.error(error)
    throw userError(failures[getUiLanguage()])
  } finally {
    clearTimeout(late)
  }
}

const mostColumns = 50

/**
 * Some commands are told how many columns to make, and make them before any limit of the typesetter
 * counts: a stranger's formula could hold the page for good.
 */
function limitColumns({ _: { input } }: Typesetter): void {
  const { ColumnParser, TexError, TexParser } = input.tex
  const checked = (count: string) => {
    if (!/^\s*\d+\s*$/.test(count) || Number(count) <= mostColumns) return count
    throw new TexError.default('MaxColumns', `More than ${mostColumns} columns`)
  }
  const { prototype: columns } = ColumnParser.ColumnParser
  const { getBraces } = columns
  columns.getBraces = function (given) {
    return checked(getBraces.call(this, given))
  }
  const { prototype: parser } = TexParser.default
  const { GetArgument } = parser
  let last = { command: '', end: -1 }
  parser.GetArgument = function (command, ...options) {
    const isFirst = command !== last.command || this.i !== last.end
    const argument = GetArgument.call(this, command, ...options)
    last = { command, end: this.i }
    // The first argument of these is what stands in each place.
    const isEntry = isFirst && /^\\xmat/.test(command)
    return /align(ed)?at\b|^\\(i|identity|x)mat/.test(command) && !isEntry
      ? checked(argument)
      : argument
  }
}

/** Texts within formulas are else measured by the rules that a page has for its charts. */
function measureAsShown({ startup: { output } }: Typesetter): void {
  output.measureTextNode = text => {
    const copy = text.cloneNode(true) as SVGTextElement
    copy.removeAttribute('transform')
    copy.style.fontSize = copy.getAttribute('font-size') ?? ''
    getSvgAux().append(copy)
    const { width } = copy.getBBox()
    copy.remove()
    return { w: width / 1000, h: 0.75, d: 0.2 }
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

/** One formula after another, see `newComposer`. */
const composing = new Queue()

/** Typesets one formula: what that defines or loads for itself means nothing to the next one. */
function newComposer(): Composer {
  const { config, startup } = page.kvxTypesetter as Typesetter
  const options = { InputJax: startup.getInputJax(), OutputJax: startup.output }
  return startup.mathjax.document(pageDocument, { ...config.options, ...options })
}

/** Milliseconds of typesetting since the page was last let in; the typesetter's start is one long piece. */
let held = Number.POSITIVE_INFINITY

async function compose(latex: string, size: number): Promise<Typeset> {
  await loadTypesetterOnce()
  if (held > longestHold) {
    held = 0
    await letPageAnswer()
  }
  const begun = performance.now()
  try {
    return await picture(latex, size)
  } finally {
    held += performance.now() - begun
  }
}

async function picture(latex: string, size: number): Promise<Typeset> {
  const ex = 0.45 * size
  const options = { format: 'TeX', em: size, ex, display: false }
  const convert = () => newComposer().convertPromise(latex, options)
  const holder = (await composing.add(convert, { doNotCatch: true })) as HTMLElement
  const svg = holder.querySelector('svg')
  if (svg === null) throw new Error(`No drawing for ${latex}`)
  makePicture(svg)
  const pixels = (name: 'width' | 'height') => {
    const length = ex * Number.parseFloat(svg.getAttribute(name) ?? '0')
    svg.setAttribute(name, `${length}`)
    return length
  }
  return { svg, width: pixels('width'), height: pixels('height') }
}
