import type { KvxApp } from '../editor/KvxApp'
import { appendNewElement, notify } from '../kernel/base/dom'
import { base64Decode, figureCodeStart } from '../kernel/base/figureCode'
import { letPageAnswer, type UserFriendlyError, userError } from '../kernel/base/queue'
import { type Language, languageFor } from '../kernel/base/texts'
import { loadTypesetterOnce, setTypesetterBase } from '../kernel/base/typesetter'
import { WindowSize } from '../kernel/base/values'
import { findContainer, prepareSvg, type SvgOptions, sizeIn } from './container'
import { editors } from './editors'
import { starts } from './figures/starts'
import { loadFonts } from './fonts'
import { KvxAppLecteur } from './KvxAppLecteur'
import { loadTextes, wanted } from './loadTextes'
import {
  type Application,
  copyOf,
  type FigureData,
  type LoadOptions,
  settleEdition,
  settleFigure,
  settleScripts,
} from './options'
import { showLoadingOverlay } from './overlay'
import { parts } from './parts'
import { makeRoom } from './room'
import { addScripts, placeConsole } from './scripting'

export type { FigureData, KvxApp, KvxAppLecteur, LoadOptions, SvgOptions }

interface PlayerLoadOptions extends LoadOptions {
  isEditable: false
}

export type LoadCallback = (error: unknown, app?: Application) => void

/** One player serves all figures of a language, but for those that scripts drive. */
const players = new Map<Language, KvxAppLecteur>()
/** The latest load of each container: it makes those before give up. */
const latest = new WeakMap<Element, object>()

/** Editors and consoles on their way. They speak the language of the page, which figures leave to them. */
let coming = 0

const hasConsole = ({ loadPython, loadJavascript }: LoadOptions) =>
  Boolean(loadPython || loadJavascript)

const hasEditor = () => editors().some(({ svg }) => svg.isConnected)

function newPlayer(language: Language, ...options: readonly boolean[]): KvxAppLecteur {
  const player = new KvxAppLecteur(...options)
  player.language = language
  return player
}

async function loadPlayer(language: Language, withConsole = false): Promise<KvxAppLecteur> {
  const isFree = !hasEditor() && (withConsole || coming === 0)
  await Promise.all([isFree && loadTextes(language), loadFonts(language)])
  const player = players.get(language) ?? newPlayer(language)
  players.set(language, player)
  return player
}

const bytesOf = (fig: string) =>
  fig.trimStart().startsWith(figureCodeStart)
    ? base64Decode(fig)
    : Uint8Array.from(fig, c => c.charCodeAt(0))

/** Ends what has a container for itself: an editor, or a player that scripts drive. */
const ends = new WeakMap<Element, () => void>()

/** Empties a container; the editor and the figures that were in it end. */
function clear(container: Element): void {
  ends.get(container)?.()
  ends.delete(container)
  for (const player of players.values()) {
    player.removeDocsIn(container)
    player.removeLostDocs()
  }
  container.replaceChildren()
}

/** A figure that comes with the program. */
async function libraryFigure(name: string): Promise<string> {
  if (name in starts) return starts[name]
  const { figures } = await parts.figures()
  if (name in figures) return figures[name]
  console.error(Error(`La figure ${name} est inconue => figure vide`))
  return starts.figVide
}

/** The code of the figure to be shown, "" for none. */
async function figureOf({ fig, figRef }: LoadOptions, language: Language): Promise<string> {
  const code = fig || (figRef ? await libraryFigure(figRef) : '')
  if (code === '') return ''
  const content = new TextDecoder('latin1').decode(bytesOf(code))
  // The typesetter is large: where it will be needed it comes with everything else.
  if (content.includes('CLatex')) loadTypesetterOnce().catch(() => {})
  await loadFonts(language, content)
  return code
}

/** Completes when the page has an element again: never, if it has thrown that away. */
const isBack = (element: Element) =>
  new Promise<void>(resolve => {
    const observer = new ResizeObserver(() => {
      if (!element.isConnected) return
      observer.disconnect()
      resolve()
    })
    // An element can have no size as yet, but the sign that it is loading has one.
    for (const each of [element, ...element.querySelectorAll('svg')]) observer.observe(each)
  })

/**
 * An editor whose size the page left open follows the window, as a phone that is turned. Its height alone
 * tells nothing: a frame that is as high as what it holds would grow with the editor for ever. When such a
 * frame gets wider or narrower, the editor must not take its height either: in a frame none grows higher than
 * it was at first.
 */
function followWindow(app: KvxApp, options: SvgOptions, firstHeight: number): void {
  const highest = window.parent === window ? Number.POSITIVE_INFINITY : firstHeight
  const { style } = app.root
  const sizeNow = () => `${style.width} ${style.height}`
  let given = sizeNow()
  let { innerWidth } = window
  app.listenOutside(window, 'resize', () => {
    const isAsWide = window.innerWidth === innerWidth
    innerWidth = window.innerWidth
    // The page has said it since.
    if (isAsWide || sizeNow() !== given) return
    const { width, height } = sizeIn(options)
    app.resize(width, Math.min(height, highest))
    given = sizeNow()
  })
}

async function loadEditor(
  container: Element,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
  goOn: () => Promise<void>,
): Promise<KvxApp> {
  const { fig, figRef } = options
  const figData = options.figData ?? { type: fig === '' ? 'orthonormal' : 'simple' }
  // The axes of a frame are named by formulas.
  if (!fig && !figRef && /^ortho/.test(figData.type)) loadTypesetterOnce().catch(() => {})
  const [{ KvxApp, firstFigure }, given] = await Promise.all([
    parts.editor(),
    figureOf(options, language),
    loadTextes(language, true),
  ])
  // A slow machine takes its time over each of what follows: in between the page answers its user.
  await letPageAnswer()
  await goOn()
  if (!(container instanceof HTMLElement)) throw new TypeError('Il faut fournir un conteneur')
  const { svg, width, height, isGiven } = prepareSvg(container, svgOptions)
  const start = (data: FigureData) =>
    firstFigure(data, new WindowSize(width, height)).doc.getBytes()
  const first = given === '' ? start(figData) : null
  await letPageAnswer()
  await goOn()
  const app = new KvxApp(container, svg, { width, height }, options)
  const said = { width: isGiven.width ? width : 0, height: isGiven.height ? height : 0 }
  if (!said.width || !said.height) followWindow(app, said, height)
  ends.set(container, () => app.remove())
  const { brandom: random, displayOnLoad: displayed } = app.options
  if (first !== null) app.ouvre(first, { centred: true, displayed })
  else
    try {
      app.ouvre(bytesOf(given), { given: true, random, displayed })
    } catch (error) {
      app.ouvre(start({ type: 'orthonormal' }), { centred: true, displayed })
      app.tellUnread(error)
    }
  await app.ready()
  await goOn()
  return app
}

async function loadFigure(
  container: Element,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
  goOn: () => Promise<void>,
): Promise<KvxAppLecteur> {
  const {
    isInteractive = true,
    displayOnLoad = true,
    zoomOnWheel = false,
    decimalDot = true,
    translatable = false,
    useLens = false,
  } = options
  // Everything is asked for at once; only its use has an order.
  const [shared, fig] = await Promise.all([
    loadPlayer(language, hasConsole(options)),
    figureOf(options, language),
  ])
  await goOn()
  const player = options.loadApi
    ? newPlayer(language, zoomOnWheel, decimalDot, translatable, useLens)
    : shared
  if (options.loadApi)
    ends.set(container, () => {
      player.removeAllDoc()
      const { commandsContainer } = options
      if (commandsContainer instanceof HTMLElement) commandsContainer.replaceChildren()
    })
  if (fig === '') return player
  const place = options.kvxContainer ? appendNewElement(options.kvxContainer, 'div') : container
  const prepared = prepareSvg(place, svgOptions)
  const { svg } = prepared
  const given = {
    zoomOnWheel,
    decimalDot,
    translatable,
    useLens,
    place: place as HTMLElement | SVGElement,
  }
  const doc = player.readFigure(svg.id, fig, false, isInteractive !== false, given)
  const random = options.randomOnInit === true
  const isComputed = await makeRoom(prepared, doc, random)
  await goOn()
  player.addFigure(svg, doc, given)
  // What has been drawn by chance stays, or it would need other room.
  player.calculateFirstTime(svg.id, random && !isComputed)
  if (displayOnLoad !== false) await player.display(svg.id)
  await goOn()
  return player
}

/** An editor is ready when its figure has been drawn: one that waits for that tells nobody. */
function tellReady(app: Application, options: LoadOptions): void {
  const { callBackAfterReady: tell, displayOnLoad = true, isEditable } = options
  if (typeof tell !== 'function' || (isEditable !== false && !displayOnLoad)) return
  const ready: Promise<unknown> = app.ready()
  ready.then(() => tell(app)).catch(console.error)
}

async function load(
  container: Element | null,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
): Promise<Application | undefined> {
  if (container === null) {
    const shared = await loadPlayer(language)
    const player = options.loadApi ? newPlayer(language) : shared
    if (options.loadCoreWithTypesetter) await loadTypesetterOnce()
    if (options.loadApi) await addScripts(player, options)
    tellReady(player, options)
    return player
  }
  const token = {}
  if (latest.has(container))
    console.warn(
      'Nouvelle demande de chargement dans ce conteneur, on abandonne la précédente avant de poursuivre',
      container,
    )
  latest.set(container, token)
  const isLatest = () => latest.get(container) === token
  const { isConnected: wasThere } = container
  const isOut = () => wasThere && !container.isConnected
  clear(container)
  const speaks = options.isEditable !== false || hasConsole(options)
  // A page with tabs can take the container out before its figure has come.
  const goOn = async () => {
    if (isOut()) {
      if (speaks) coming--
      await isBack(container)
      if (speaks) coming++
    }
    if (!isLatest()) throw userError('Abandon du chargement ou de l’affichage')
  }
  let uncover = showLoadingOverlay(container, language)
  if (speaks) coming++
  try {
    placeConsole(container, options)
    const loadApp = options.isEditable === false ? loadFigure : loadEditor
    const app = await loadApp(container, svgOptions, options, language, goOn)
    if (options.loadPython || options.loadJavascript) {
      uncover()
      const what = options.loadPython ? 'loadingPython' : 'loadingJavascript'
      uncover = showLoadingOverlay(container, language, what)
    }
    if (options.loadApi) await addScripts(app, options)
    await goOn()
    tellReady(app, options)
    return app
  } catch (error) {
    // A load that was given up fails wherever it is; the container belongs to the next one, or to nobody.
    if (!isLatest() || isOut()) return undefined
    clear(container)
    if (!(error as UserFriendlyError).userFriendly) throw error
    console.error(error)
    appendNewElement(container, 'p', { class: 'error' }, (error as Error).message)
    return undefined
  } finally {
    if (speaks) coming--
    uncover()
    if (isLatest()) latest.delete(container)
  }
}

/**
 * Shows a figure in an element of the page, given itself or by its id. The result, or the callback,
 * is given the application. A failure that the page's reader can understand is shown in the
 * container, and the result is then empty; any other is an error of the promise or the callback.
 */
export function kvxLoad(
  container: Element | string | null,
  svgOptions: SvgOptions | undefined,
  options: PlayerLoadOptions,
): Promise<KvxAppLecteur | undefined>
export function kvxLoad(
  container: Element | string | null,
  svgOptions?: SvgOptions,
  options?: LoadOptions,
): Promise<KvxApp | undefined>
export function kvxLoad(
  container: Element | string | null,
  svgOptions: SvgOptions | undefined,
  options: LoadOptions | undefined,
  callback: LoadCallback,
): void
export function kvxLoad(
  container: Element | string | null,
  svgOptions?: SvgOptions,
  givenOptions?: LoadOptions,
  callback?: LoadCallback,
): Promise<Application | undefined> | undefined {
  if (callback && typeof callback !== 'function')
    throw new Error('Si un 4e argument est passé à kvxLoad ça doit être une fonction')
  const start = async () => {
    const options: LoadOptions = copyOf(givenOptions)
    settleScripts(options)
    settleEdition(options)
    settleFigure(options)
    setTypesetterBase(options.typesetterBase)
    const core = options.loadCoreOnly || options.loadCoreWithTypesetter
    const isOneOfSeveral = options.isEditable !== false && (coming > 0 || hasEditor())
    const language = languageFor(options.language || (isOneOfSeveral && wanted) || '')
    const found = core ? null : findContainer(container)
    return await load(found, copyOf(svgOptions), options, language)
  }
  const done = start().catch(error => {
    notify(error)
    throw error
  })
  if (!callback) return done
  done
    .then(
      app => {
        if (app) callback(null, app)
      },
      error => callback(error),
    )
    .catch(console.error)
  return undefined
}

// For pages whose scripts are no modules. Whoever adds the program to a page that has it gets that one.
const page = globalThis as { kvxLoad?: unknown }
if (typeof page.kvxLoad !== 'function') page.kvxLoad = kvxLoad
