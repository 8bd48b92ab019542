import type { Program } from './messages'

export interface EditorOptions {
  /** Tools put a free point where there is nothing to designate. */
  pointsAuto: boolean
  /** Larger letters, points and lines, for those who read with difficulty. */
  dys: boolean
  /** Points are crosses until the user chooses otherwise. */
  stylePointCroix: boolean
  /** Tools add what usually goes with what they make. */
  autoComplete: boolean
  /** A magnifying glass goes with a dragged point. */
  useLens: boolean
  decimalDot: boolean
  /** The capture tool moves the whole figure by its background. */
  translatable: boolean
  zoomOnWheel: boolean
  noShortcuts: boolean
  /** Which tools there are: 0 to 3, or the code of a figure that lists them. */
  level: number | string
  /** The page is the editor's own: it keeps what the user chooses. */
  pwa: boolean
  /** Leads to the desktop program, where the page is shown by it. */
  desktop: Program | null
  /** The figure can be left for a new one; in an exercise only where this says so. */
  newFig?: boolean
  open: boolean
  save: boolean
  /** The protocol is there, whatever tools the figure allows. */
  forceProtocol: boolean
  /** The editor also has a `player`, for figures that the host page shows elsewhere. */
  bplayer: boolean
  /** The user can change the options of figure and editor; in an exercise only where this says so. */
  options?: boolean
  displayOnLoad: boolean
  /** The first figure begins with new random values. */
  brandom: boolean
  /** A figure with a solution is opened to be changed, not to be solved. */
  editionConstruction: boolean
  /** Transformations take points alone. */
  onlyPoints: boolean
  /** Whoever saves an exercise is first told what it still lacks. */
  preview: boolean
  /** The figure is a stored answer to an exercise: how many objects had been given. */
  resultatContenu: { readonly nbObjInit?: number } | null
  /** Tools that measure also show what they measure. */
  displayMeasures: boolean
  /** Takes the figure when it is saved, in the place of a file; a promise ends when it has. */
  functionOnSave: ((result: EditorResult) => unknown) | null
  /** The user is told when that function has been given a figure. */
  avertOnSave: boolean
}

/** What a host page gets of the editor's work. */
export interface EditorResult {
  readonly fig: string
  /** For an exercise: 1 when it is solved, else 0. */
  readonly score?: 0 | 1
  readonly level: number | undefined
  readonly dys: boolean
  /** How many objects were given; what follows them is an answer. */
  readonly nbObjInit: number
}

export const defaultOptions: Omit<EditorOptions, 'translatable'> = {
  pointsAuto: false,
  dys: false,
  stylePointCroix: false,
  autoComplete: false,
  useLens: false,
  decimalDot: true,
  zoomOnWheel: false,
  noShortcuts: false,
  level: 3,
  pwa: false,
  desktop: null,
  open: true,
  save: true,
  forceProtocol: false,
  bplayer: false,
  displayOnLoad: true,
  brandom: false,
  editionConstruction: false,
  onlyPoints: false,
  preview: false,
  resultatContenu: null,
  displayMeasures: true,
  functionOnSave: null,
  avertOnSave: true,
}

/** What a host page gives: some write 1 and 0 for yes and no. */
export const asMeant = (given: Partial<EditorOptions>): Partial<EditorOptions> =>
  Object.fromEntries(
    Object.entries(given).map(([name, value]) => [
      name,
      typeof value === 'number' && name !== 'level' ? value !== 0 : value,
    ]),
  )

/** What a new window can begin with. */
export const startFigures = {
  frameGrid: { type: 'orthonormal', datarep: { quadhor: true, quadver: true } },
  frameDotted: { type: 'orthonormal', datarep: { grid: true } },
  unity: { type: 'unity' },
} as const

export type StartFigure = keyof typeof startFigures

/** What a user chooses for every figure. */
export interface Settings
  extends Pick<
    EditorOptions,
    | 'autoComplete'
    | 'decimalDot'
    | 'displayMeasures'
    | 'dys'
    | 'level'
    | 'pointsAuto'
    | 'useLens'
    | 'zoomOnWheel'
  > {
  language: string
  startFig: StartFigure
}

/** Under which keys the browser keeps them. */
const keys: Readonly<Record<keyof Settings, string>> = {
  autoComplete: 'autoComplete',
  decimalDot: 'decimalDot',
  displayMeasures: 'displaymeasures',
  dys: 'dysmode',
  language: 'language',
  level: 'level',
  pointsAuto: 'pointsAuto',
  startFig: 'startFig',
  useLens: 'useLens',
  zoomOnWheel: 'zoomOnWheel',
}

/** A setting as addresses and the browser write it; what it cannot be says nothing. */
function readAs(name: keyof Settings, written: string | null): string | boolean | null {
  if (name === 'language' || name === 'level') return written
  if (name === 'startFig') return written !== null && written in startFigures ? written : null
  return written === 'true' || written === 'false' ? written === 'true' : null
}

/** The settings of those names that something written has. */
export function readSettings<K extends keyof Settings>(
  names: readonly K[],
  written: (name: K) => string | null,
): Partial<Pick<Settings, K>> {
  const found = names.map(name => [name, readAs(name, written(name))] as const)
  return Object.fromEntries(found.filter(([, value]) => value !== null)) as Partial<
    Pick<Settings, K>
  >
}

/** Has the user find a setting again next time. */
export function keepSetting<K extends keyof Settings>(name: K, value: Settings[K]): void {
  try {
    localStorage.setItem(keys[name], String(value))
  } catch (error) {
    // Some browsers keep nothing for pages that they don't trust.
    console.error(error)
  }
}

export function keptSettings(): Partial<Settings> {
  try {
    return readSettings(Object.keys(keys) as (keyof Settings)[], name =>
      localStorage.getItem(keys[name]),
    )
  } catch {
    return {}
  }
}
