import type { Bridge } from './messages'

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
  desktop: Bridge | null
  newFig: boolean
  open: boolean
  save: boolean
  displayOnLoad: boolean
  /** The first figure begins with new random values. */
  brandom: boolean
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
  readonly level: number | undefined
  readonly dys: boolean
  /** How many objects the figure began with. */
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
  newFig: true,
  open: true,
  save: true,
  displayOnLoad: true,
  brandom: false,
  displayMeasures: true,
  functionOnSave: null,
  avertOnSave: true,
}

const kept = ['pointsAuto', 'autoComplete', 'useLens'] as const

/** What the user switches in the editor, and finds again next time. */
export type KeptOptions = Pick<EditorOptions, (typeof kept)[number]>

export function keepOption(name: keyof KeptOptions, value: boolean): void {
  try {
    localStorage.setItem(name, String(value))
  } catch (error) {
    // Some browsers keep nothing for pages that they don't trust.
    console.error(error)
  }
}

export function keptOptions(): Partial<KeptOptions> {
  try {
    const found = kept.map(name => [name, localStorage.getItem(name)] as const)
    const chosen = found.filter(([, value]) => value !== null)
    return Object.fromEntries(chosen.map(([name, value]) => [name, value === 'true']))
  } catch {
    return {}
  }
}
