import type { KvxApp } from '../editor/KvxApp'
import type { EditorOptions } from '../editor/options'
import { figureCodeStart } from '../kernel/base/figureCode'
import type { KvxAppLecteur } from './KvxAppLecteur'

export type Application = KvxApp | KvxAppLecteur

export interface FigureData {
  type: 'simple' | 'unity' | 'orthonormal' | 'orthogonal'
  datarep?: { quadhor?: boolean; quadver?: boolean; grid?: boolean }
}

/** A figure that a console can begin with again. */
export interface StartFigure {
  name: string
  fig?: string
  figRef?: string
}

export interface LoadOptions extends Partial<EditorOptions> {
  /** What older pages call `editionConstruction`. */
  edition?: boolean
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
  /** Scripts can drive the figure; what they draw is returned at once, or when it can be seen. */
  loadApi?: boolean
  isPromiseMode?: boolean
  /**
   * A console in which the reader of the page writes programs. They are kept for its place in the page and the
   * program that it began with.
   */
  loadJavascript?: boolean
  loadPython?: boolean
  /** A program of the page, or the element that holds it. */
  javascriptCode?: string
  javascriptCodeId?: string
  pythonCode?: string
  pythonCodeId?: string
  /** The program of the page runs without a console. */
  hideCommands?: boolean
  /** Where the console stands, if not beside the figure. */
  commandsContainer?: HTMLElement | string | null
  commandsFigs?: readonly StartFigure[]
  /** The element that holds the figure of a console; written by the loader. */
  kvxContainer?: HTMLElement
}

/**
 * What a host page gave, in an object that can be changed. Components pass on all that they know of:
 * what is undefined was not given.
 */
export const copyOf = <T extends object>(value: T | undefined): Partial<T> =>
  Object.fromEntries(
    typeof value === 'object' ? Object.entries(value ?? {}).filter(([, v]) => v !== undefined) : [],
  ) as Partial<T>

/** Programs drive a player, in one language. */
export function settleScripts(options: LoadOptions): void {
  if (options.pythonCode || options.pythonCodeId) options.loadPython = true
  else if (options.javascriptCode || options.javascriptCodeId) {
    options.loadJavascript = true
    options.loadPython = false
  }
  if (options.loadPython) options.loadJavascript = false
  if (!options.loadPython && !options.loadJavascript) return
  options.loadApi = true
  options.isEditable = false
}

/** Takes over the name that older pages have for an option. */
export function settleEdition(options: LoadOptions): void {
  if (options.edition === true && typeof options.editionConstruction !== 'boolean')
    options.editionConstruction = true
  delete options.edition
}

/** Begins as a figure code does, or a figure file. */
const isFigure = (fig: string) =>
  [figureCodeStart, atob(figureCodeStart)].some(start => fig.trimStart().startsWith(start))

/** Leaves one way of saying which figure to show, and tells the page's author about the others. */
export function settleFigure(options: LoadOptions): void {
  const given: unknown = options.fig
  if (given && typeof given === 'object' && ('datarep' in given || 'type' in given)) {
    console.warn(
      'L’option fig doit être une string contenant la figure, pour passer les options ' +
        'd’initialisation sous forme d’objet il faut utiliser figData.',
    )
    options.figData = given as FigureData
    delete options.fig
  } else if (given && typeof given !== 'string') {
    console.error(Error('Option fig invalide, elle sera ignorée'))
    delete options.fig
  } else if (typeof given === 'string' && given !== '' && !isFigure(given))
    console.error(Error(`L’option fig n’est pas le code d’une figure : ${given.slice(0, 80)}`))

  const drop = (name: 'figRef' | 'figData', reason: string) => {
    if (options[name]) console.error(Error(`L’option ${name} est ignorée si ${reason} est fournie`))
    delete options[name]
  }
  if (options.fig) {
    drop('figRef', 'fig')
    drop('figData', 'fig')
  } else if (options.figRef) drop('figData', 'figRef')
  else if (options.figData && options.isEditable === false) {
    console.error(
      Error(
        'L’option figData est réservée à l’éditeur, pour charger une figure prédéfinie dans le ' +
          'player il faut utiliser l’option figRef',
      ),
    )
    options.figRef = 'figVide'
  }
}
