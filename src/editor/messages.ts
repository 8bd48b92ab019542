import type { RecentFigure } from '../kernel/base/recentFigures'
import type { StartFigure } from './options'

/** Between the editor's page and the desktop program around it. Files travel as base64. */

/** The name is proposed to the user, without its extension. */
type Delivery = [content: string, name: string]

/** What the page tells the program, by channel. */
export interface Messages {
  /** The page can be started. */
  jsLoaded: []
  saveForIcon: []
  open: []
  /** A figure was read from the file that was dropped last. */
  setnewpath: []
  /** There is a new figure, without a file. */
  resetdoc: []
  setdocumentdirty: [isDirty: boolean]
  /** The code of the present figure, a while after it has changed. */
  unsaved: [code: string]
  /** The code of a figure that the user has replaced unsaved. */
  recentFigure: [code: string]
  savepng: Delivery
  savejpg: Delivery
  savesvg: Delivery
  saveodg: Delivery
  savehtml: Delivery
  /** A construction. */
  saveproto: Delivery
  // What the user has chosen, for the next start.
  level: [number | string]
  dysmode: [boolean]
  decimalDot: [boolean]
  autoComplete: [boolean]
  displaymeasures: [boolean]
  pointsAuto: [boolean]
  zoomOnWheel: [boolean]
  useLens: [boolean]
  startFig: [StartFigure]
  setlang: [language: string]
}

export interface StartSettings {
  /** The figure file to begin with, or "". */
  readonly fig: string
  readonly startFig: StartFigure
  readonly language: string
  readonly level: string
  readonly displayMeasures: boolean
  readonly pointsAuto: boolean
  readonly dysmode: boolean
  readonly zoomOnWheel: boolean
  readonly useLens: boolean
  readonly decimalDot: boolean
  readonly autoComplete: boolean
  readonly recentFigures: readonly RecentFigure[]
}

/** What the program has the page do. */
export interface PageFunctions {
  /** Starts the editor. False when the figure could not be read, and another stands in its place. */
  start(settings: StartSettings): Promise<boolean>
  /** Shows the figure of a file, or one that is in none as it is; false when it cannot be read. */
  openFig(fig: string, isUnsaved: boolean): Promise<boolean>
  /** The figure as it is to be written. */
  save(): Promise<string>
  /** That figure is in its file now. */
  saved(): Promise<void>
  /** Gives the number of the user's answer; `usual` is the one that Enter gives. */
  ask(question: string, answers: readonly string[], usual: number): Promise<number>
  warn(message: string): Promise<void>
  /** The user chooses a file elsewhere. Completes after `goOn`, or when the user wants no file. */
  wait(title: string): Promise<void>
  goOn(): void
}

/** The window puts it into the editor's page, as `ipc`. */
export interface Bridge {
  send<K extends keyof Messages>(channel: K, ...values: Messages[K]): void
}

/** What the editor has of the program. */
export interface Program extends Bridge, Pick<StartSettings, 'recentFigures'> {}
