import { existsSync } from 'node:fs'
import { access, readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, join, resolve } from 'node:path'
import type { Messages, StartSettings } from '../src/editor/messages'
import type { RecentFigures } from './RecentFigures'
import type { EditorWindow, FileDialog } from './Runtime'
import type { ShellText } from './text/texts'
import { writeFile } from './writeFile'

interface Kind {
  readonly title: ShellText
  readonly files: ShellText
  /** The first is added to a name that has none of them. */
  readonly extensions: readonly [string, ...string[]]
}

const figures: Kind = { title: 'SaveFig', files: 'KvxFiles', extensions: ['kvf'] }

/** What else the page can have written, by its message. */
const deliveries = {
  saveproto: { title: 'SaveProto', files: 'KVCFiles', extensions: ['kvc'] },
  savepng: { title: 'expImPNG', files: 'PNGFiles', extensions: ['png'] },
  savejpg: { title: 'expImJPG', files: 'JPGFiles', extensions: ['jpeg', 'jpg'] },
  savesvg: { title: 'expImSVG', files: 'SVGFiles', extensions: ['svg'] },
  saveodg: { title: 'expImODG', files: 'ODGFiles', extensions: ['odg'] },
  savehtml: { title: 'ExpHTML', files: 'HTMLFiles', extensions: ['html', 'htm'] },
} as const satisfies Partial<Record<keyof Messages, Kind>>

export const isDelivery = (channel: string): channel is keyof typeof deliveries =>
  Object.hasOwn(deliveries, channel)

/** The system's words, with the file but without the call that failed. */
function reason(error: unknown): string {
  const { message, path } = error as NodeJS.ErrnoException
  const words = message.replace(/, \w+( '.*')?$/s, '')
  return path === undefined ? words : `${path}\n${words}`
}

/**
 * Reads and writes what the user names in a dialog. One thing after another: a question is answered,
 * and a file written, before the next is begun.
 */
export class FigureFiles {
  private readonly window: EditorWindow
  private readonly recent: RecentFigures
  private readonly getStr: (key: ShellText) => string
  /** The file of the present figure; "" when it has none. */
  private filePath = ''
  /** What stood there when it was last read or written. */
  private known = ''
  private work: Promise<void> = Promise.resolve()
  /** Where the user was last: the next dialog begins there. */
  folder: string

  constructor(
    window: EditorWindow,
    recent: RecentFigures,
    getStr: (key: ShellText) => string,
    folder: string,
  ) {
    this.window = window
    this.recent = recent
    this.getStr = getStr
    this.folder = folder
  }

  /** Settles when nothing is left to be written. */
  get idle(): Promise<void> {
    return this.work
  }

  private next(problem: 'ErrSave' | 'ErrOpen', act: () => Promise<void>): Promise<void> {
    this.work = this.work.then(act).catch(error => {
      console.error(error)
      // Nobody waits until it has been read: the window can be closed.
      this.window.call('warn', this.getStr(problem) + reason(error)).catch(() => {})
    })
    return this.work
  }

  /** The present figure belongs to that file, with that content, from now on. */
  private attach(path: string, content = ''): void {
    this.filePath = path
    this.known = content
    if (path !== '') this.folder = dirname(path)
    this.window.setTitle(path === '' ? 'Korvantix' : `Korvantix-${basename(path)}`)
  }

  /** In its turn: the figure before may still be on its way to its file. */
  detach(): Promise<void> {
    return this.next('ErrSave', async () => this.attach(''))
  }

  attachDropped(): Promise<void> {
    return this.next('ErrOpen', async () => {
      // The file of the figure before must not get this one, whatever happens.
      this.attach('')
      const path = await this.window.droppedFile()
      if (path !== null) this.attach(path, await readFile(path, 'base64'))
    })
  }

  private filters({ files, extensions }: Kind) {
    const patterns = extensions.flatMap(each => [`*.${each}`, `*.${each.toUpperCase()}`])
    return [
      { name: this.getStr(files), patterns },
      { name: this.getStr('AllFiles'), patterns: ['*'] },
    ]
  }

  private async choose(dialog: Omit<FileDialog, 'path'>, name = ''): Promise<string | null> {
    // Sticks are pulled out, and folders deleted.
    const folder = existsSync(this.folder) ? this.folder : homedir()
    const path = await this.window.chooseFile({ ...dialog, path: join(folder, name) })
    if (path !== null && this.filePath === '') this.folder = dirname(path)
    return path
  }

  /** Asks where something is to be written; no file is replaced without a question. */
  private async chooseTarget(kind: Kind, name: string, title: string): Promise<string | null> {
    const [extension] = kind.extensions
    const path = await this.choose({ title, filters: this.filters(kind), saves: true }, name)
    if (path === null || kind.extensions.some(each => path.toLowerCase().endsWith(`.${each}`)))
      return path
    // The system has asked about the name as it was typed.
    const complete = `${path}.${extension}`
    const isFree = await access(complete).then(
      () => false,
      () => true,
    )
    return isFree || (await this.agrees('Replace')) ? complete : null
  }

  private ask(question: ShellText, answers: readonly ShellText[], usual: number): Promise<number> {
    return this.window.call('ask', this.getStr(question), answers.map(this.getStr), usual)
  }

  /** For what cannot be taken back: a hasty Enter says no. */
  async agrees(question: ShellText): Promise<boolean> {
    return (await this.ask(question, ['Yes', 'No'], 1)) === 0
  }

  save(): Promise<void> {
    return this.next('ErrSave', async () => {
      const answers = ['Save', 'SaveAs', 'Discard'] as const
      const answer = this.filePath === '' ? 1 : await this.ask('Choice', answers, 0)
      if (answer === 0 && (await this.mayOverwrite())) await this.write(this.filePath)
      if (answer === 1) await this.saveAs()
    })
  }

  /** Another window, or another computer, may have saved there since. */
  private async mayOverwrite(): Promise<boolean> {
    const present = await readFile(this.filePath, 'base64').catch(() => this.known)
    return present === this.known || (await this.agrees('Changed'))
  }

  private async saveAs(): Promise<void> {
    const name = basename(this.filePath) || 'figure.kvf'
    const path = await this.chooseTarget(figures, name, this.getStr('SaveFig'))
    if (path !== null) await this.write(path)
  }

  private async write(path: string): Promise<void> {
    const content = await this.window.call('save')
    const bytes = Buffer.from(content, 'base64')
    await writeFile(path, bytes, write => this.recent.hold(content, write))
    this.attach(path, content)
    await this.window.call('saved')
  }

  /** Writes a picture, a page or a construction; the page has proposed a name. */
  deliver(channel: keyof typeof deliveries, content: string, proposed: string): Promise<void> {
    return this.next('ErrSave', async () => {
      const kind = deliveries[channel]
      const given = proposed.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
      const name = given || basename(this.filePath).replace(/\.kvf$/i, '') || 'figure'
      const title = this.getStr(kind.title) + (channel === 'saveproto' ? name : '')
      const path = await this.chooseTarget(kind, `${name}.${kind.extensions[0]}`, title)
      if (path !== null) await writeFile(path, Buffer.from(content, 'base64'))
    })
  }

  open(): Promise<void> {
    return this.next('ErrOpen', async () => {
      const title = this.getStr('OpenFig')
      const path = await this.choose({ title, filters: this.filters(figures), saves: false })
      if (path === null) return
      const content = await readFile(path, 'base64')
      if (await this.window.call('openFig', content, false)) this.attach(path, content)
    })
  }

  /**
   * Has the editor start, with the figure of a file where one is named. A page that is loaded again, as
   * after a crash, goes on with what it had: `unsaved`, or else the present file.
   */
  start(path: string | null, settings: Omit<StartSettings, 'fig'>, unsaved: string): Promise<void> {
    return this.next('ErrOpen', async () => {
      const before = { path: this.filePath, known: this.known }
      let fig = ''
      let failure: unknown = null
      if (path !== null)
        fig = await readFile(path, 'base64').catch(error => {
          failure = error
          return ''
        })
      const isRead = await this.window.call('start', { ...settings, fig })
      if (path !== null && fig !== '' && isRead) this.attach(resolve(path), fig)
      else this.attach('')
      // There is an editor to say it in now.
      if (failure !== null) throw failure
      if (path !== null || (unsaved === '' && before.path === '')) return
      const again = unsaved || (await readFile(before.path, 'base64'))
      if (await this.window.call('openFig', again, unsaved !== ''))
        this.attach(before.path, unsaved === '' ? again : before.known)
    })
  }
}
