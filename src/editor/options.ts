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
  newFig: true,
  open: true,
  save: true,
  displayOnLoad: true,
  brandom: false,
  displayMeasures: true,
  functionOnSave: null,
  avertOnSave: true,
}
