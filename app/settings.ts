import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { supportedLanguages } from '../src/kernel/base/texts'
import { writeFile } from './writeFile'

/** What is kept as `true` may also have been written as "true". */
const truth = (otherwise: boolean) => (value: unknown) =>
  String(value) === 'true' || (String(value) !== 'false' && otherwise)

const oneOf =
  <T extends string>(known: readonly T[], otherwise: T) =>
  (value: unknown) =>
    known.find(each => each === value) ?? otherwise

const pixels = (value: unknown, otherwise: number) =>
  typeof value === 'number' && value >= 1 && value <= 100_000 ? Math.round(value) : otherwise

/** What is kept between runs: how each value is read, whatever the file or the page says. */
const readers = {
  /** Of the window, with its edges. */
  windowSize(value: unknown) {
    const { width, height } = Object(value) as Record<string, unknown>
    return { width: pixels(width, 900), height: pixels(height, 650) }
  },
  isMaximized: truth(false),
  /** Where figures were last opened or saved; "" for the user's own. */
  folder: (value: unknown) => (typeof value === 'string' ? value : ''),
  /** "" for the system's. */
  language: oneOf(['', ...supportedLanguages], ''),
  /** 0 to 3, or the figure code of a level that somebody has made. */
  level: (value: unknown) => (/^([0-3]|S29ydmFu.*)$/.test(String(value)) ? String(value) : '3'),
  /** What a new window begins with. */
  startFig: oneOf(['frameGrid', 'frameDotted', 'unity'], 'frameGrid'),
  displayMeasures: truth(true),
  pointsAuto: truth(true),
  dysmode: truth(false),
  zoomOnWheel: truth(true),
  useLens: truth(false),
  decimalDot: truth(true),
  autoComplete: truth(false),
}

export type SettingName = keyof typeof readers
export type Settings = { [K in SettingName]: ReturnType<(typeof readers)[K]> }

function readSettings(path: string): Settings {
  let found: Record<string, unknown> = {}
  try {
    found = Object(JSON.parse(readFileSync(path, 'utf8')))
  } catch {
    // There is none before the first run.
  }
  const read = Object.entries(readers).map(([name, reader]) => [name, reader(found[name])])
  return Object.fromEntries(read)
}

/** The settings, as they were in their file at the start and have been chosen since. */
export class Store {
  readonly path: string
  readonly data: Settings
  private readonly chosen: Partial<Settings> = {}
  private work: Promise<void> = Promise.resolve()

  constructor(path: string) {
    this.path = path
    this.data = readSettings(path)
  }

  set(name: SettingName, value: unknown): void {
    Object.assign(this.chosen, { [name]: readers[name](value) })
    Object.assign(this.data, this.chosen)
  }

  /** One after another: what was chosen last stays. */
  write(): Promise<void> {
    this.work = this.work.then(() => this.writeNow())
    return this.work
  }

  /**
   * What another window has written since stays, unless it was chosen here too. A failure costs the user
   * some choices, but no work.
   */
  private async writeNow(): Promise<void> {
    try {
      await mkdir(dirname(this.path), { recursive: true })
      await writeFile(this.path, JSON.stringify({ ...readSettings(this.path), ...this.chosen }))
    } catch (error) {
      console.error(error)
    }
  }
}
