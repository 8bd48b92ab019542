import type { KvxApp } from '../editor/KvxApp'
import type { EditorOptions } from '../editor/options'
import { appendNewElement, notify } from '../kernel/base/dom'
import { base64Decode, figureCodeStart } from '../kernel/base/figureCode'
import { type UserFriendlyError, userError } from '../kernel/base/queue'
import { type Language, setUiLanguage } from '../kernel/base/texts'
import { loadTypesetterOnce } from '../kernel/base/typesetter'
import { findContainer, prepareSvg, type SvgOptions } from './container'
import type { KvxAppLecteur } from './KvxAppLecteur'
import { loadTextes } from './loadTextes'
import { showLoadingOverlay } from './overlay'
import { parts } from './parts'

export type { KvxApp, KvxAppLecteur, SvgOptions }

type Application = KvxApp | KvxAppLecteur

export interface FigureData {
  type: 'simple' | 'unity' | 'orthonormal' | 'orthogonal'
  datarep?: { quadhor?: boolean; quadver?: boolean; grid?: boolean }
}

export interface LoadOptions extends Partial<EditorOptions> {
  /** A figure code; the editor also takes a figure file as text, one character a byte. */
  fig?: string
  /** Name of a figure that comes with the program. */
  figRef?: string
  /** What a new figure of the editor begins with. */
  figData?: FigureData
  language?: string
  /** False for a figure to be looked at only. */
  isInteractive?: boolean
  displayOnLoad?: boolean
  /** Random values are drawn anew. */
  randomOnInit?: boolean
  /** Only the program, for figures that are read but not shown. */
  loadCoreOnly?: boolean
  loadCoreWithTypesetter?: boolean
  /** Where the typesetter's files are, if not beside the program. */
  typesetterBase?: string
  callBackAfterReady?: (app: Application) => void
  /** False for a figure alone, without the editor around it. */
  isEditable?: boolean
}

interface PlayerLoadOptions extends LoadOptions {
  isEditable: false
}

export type LoadCallback = (error: unknown, app?: Application) => void

/** One player serves all figures of a language. */
const players = new Map<Language, Promise<KvxAppLecteur>>()
/** The latest load of each container: it makes those before give up. */
const latest = new WeakMap<Element, object>()

async function loadPlayer(language: Language): Promise<KvxAppLecteur> {
  const texts = loadTextes(language)
  const known = players.get(language) ?? parts.player().then(part => new part.KvxAppLecteur())
  players.set(language, known)
  // A part that could not be had is asked for again the next time.
  known.catch(() => players.delete(language))
  const [player] = await Promise.all([known, texts])
  return player
}

/** The code of the figure to be shown, "" for none. */
async function figureOf({ fig, figRef }: LoadOptions): Promise<string> {
  if (fig !== undefined && typeof fig !== 'string')
    console.error(Error('Option fig invalide, elle sera ignorée'))
  else if (fig) {
    if (figRef) console.error(Error('L’option figRef est ignorée si fig est fournie'))
    return fig
  }
  if (!figRef) return ''
  const { figures } = await parts.figures()
  if (figRef in figures) return figures[figRef]
  console.error(Error(`La figure ${figRef} est inconue => figure vide`))
  return figures.figVide
}

/** The figure that an editor begins with, and one for when that cannot be read. */
async function startOfEditor(options: LoadOptions): Promise<readonly string[]> {
  const { fig, figData } = options
  const { figures } = await parts.figures()
  const { figRepOrthonorm, figVide, figVideUnite, repQuad } = figures
  const given = await figureOf(options)
  if (given !== '') return [given, figRepOrthonorm]
  if (fig === '') return [figRepOrthonorm]
  if (figData === undefined || figData.type === 'simple') return [figVide]
  if (figData.type === 'unity') return [figVideUnite]
  return [figData.datarep?.grid ? figRepOrthonorm : repQuad]
}

const bytesOf = (fig: string) =>
  fig.startsWith(figureCodeStart) ? base64Decode(fig) : Uint8Array.from(fig, c => c.charCodeAt(0))

async function loadEditor(
  container: Element,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
  current: () => boolean,
): Promise<KvxApp> {
  const [{ KvxApp }, [start, instead]] = await Promise.all([
    parts.editor(),
    startOfEditor(options),
    loadTextes(language, true),
  ])
  if (!current()) throw userError(abandoned)
  if (!(container instanceof HTMLElement)) throw new TypeError('Il faut fournir un conteneur')
  const { svg, width, height } = prepareSvg(container, svgOptions)
  const app = new KvxApp(container, svg, { width, height }, options)
  try {
    app.ouvre(bytesOf(start))
  } catch (error) {
    if (instead === undefined) throw error
    console.error(error)
    app.ouvre(bytesOf(instead))
  }
  await app.ready()
  return app
}

const abandoned = 'Abandon du chargement ou de l’affichage'

async function loadFigure(
  container: Element,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
  current: () => boolean,
): Promise<KvxAppLecteur> {
  // Everything is asked for at once; only its use has an order.
  const [player, fig] = await Promise.all([loadPlayer(language), figureOf(options)])
  if (!current()) throw userError(abandoned)
  if (fig === '') return player
  const { svg } = prepareSvg(container, svgOptions)
  const {
    isInteractive = true,
    displayOnLoad = true,
    zoomOnWheel = false,
    decimalDot = true,
    translatable = false,
    useLens = false,
  } = options
  player.addDoc(svg.id, fig, false, isInteractive !== false, {
    zoomOnWheel,
    decimalDot,
    translatable,
    useLens,
  })
  player.calculateFirstTime(svg.id, options.randomOnInit === true)
  if (displayOnLoad !== false) await player.display(svg.id)
  return player
}

async function load(
  container: Element | null,
  svgOptions: SvgOptions,
  options: LoadOptions,
  language: Language,
): Promise<Application | undefined> {
  if (container === null) {
    const player = await loadPlayer(language)
    if (options.loadCoreWithTypesetter) await loadTypesetterOnce(options.typesetterBase)
    options.callBackAfterReady?.(player)
    return player
  }
  const token = {}
  if (latest.has(container))
    console.warn(
      'Nouvelle demande de chargement dans ce conteneur, on abandonne la précédente avant de poursuivre',
      container,
    )
  latest.set(container, token)
  const current = () => latest.get(container) === token
  container.replaceChildren()
  const uncover = showLoadingOverlay(container, language)
  try {
    const loadApp = options.isEditable === false ? loadFigure : loadEditor
    const app = await loadApp(container, svgOptions, options, language, current)
    if (options.callBackAfterReady) app.ready(() => options.callBackAfterReady?.(app))
    return app
  } catch (error) {
    if (!(error as UserFriendlyError).userFriendly) throw error
    console.error(error)
    // The container of a load that was given up belongs to the next one.
    if (current()) {
      container.replaceChildren()
      appendNewElement(container, 'p', { class: 'error' }, (error as Error).message)
    }
    return undefined
  } finally {
    uncover()
    if (current()) latest.delete(container)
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
  const asObject = <T extends object>(value: T | undefined): Partial<T> =>
    typeof value === 'object' && value !== null ? { ...value } : {}
  const start = async () => {
    const options = asObject(givenOptions) as LoadOptions
    const language = setUiLanguage(options.language ?? '')
    const core = options.loadCoreOnly || options.loadCoreWithTypesetter
    const found = core ? null : findContainer(container)
    return await load(found, asObject(svgOptions), options, language)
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
