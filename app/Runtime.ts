import type { PageFunctions } from '../src/editor/messages'
import type { ShellText } from './text/texts'

/** What the program needs of the platform around it. `chromium` gives it with an installed browser. */
export interface Runtime {
  /** The system's language, as in "de-AT". */
  readonly locale: string
  /** The user's folder for what the program keeps. */
  readonly data: string
  /** Opens a window of the program's own. */
  openWindow(options: WindowOptions): Promise<EditorWindow>
  /** Says something while there is no such window. */
  say(message: string): Promise<void>
}

export interface Size {
  readonly width: number
  readonly height: number
}

export interface WindowOptions {
  readonly size: Size
  readonly least: Size
  readonly isMaximized: boolean
  /** For what the user is told when none can be opened. */
  getStr(key: ShellText): string
}

/** What the window tells the program. */
export interface WindowListener {
  /** The page has sent a message. */
  onMessage(channel: string, values: readonly unknown[]): void
  /** The user wants to close the window; false keeps it open. */
  mayClose(): Promise<boolean>
}

export interface FileDialog {
  readonly title: string
  /** The last one takes every file. */
  readonly filters: readonly { readonly name: string; readonly patterns: readonly string[] }[]
  /** Where it begins: the folder, and for a file to be written its name too. */
  readonly path: string
  readonly saves: boolean
}

export interface EditorWindow {
  /** Has it show the editor's page. */
  load(listener: WindowListener): void
  /** Settles when the window has closed. */
  readonly closed: Promise<void>
  /** Runs a function of the page. */
  call<K extends keyof PageFunctions>(
    name: K,
    ...values: Parameters<PageFunctions[K]>
  ): ReturnType<PageFunctions[K]>
  setTitle(title: string): void
  /** Its own size, also while it fills the screen. */
  bounds(): Promise<Size & { readonly isMaximized: boolean }>
  /** The system's own dialog; null when the user thinks better of it. */
  chooseFile(dialog: FileDialog): Promise<string | null>
  /** Where the file is that was last dropped on the page. */
  droppedFile(): Promise<string | null>
  /** As if the user had closed it. */
  close(): void
}
