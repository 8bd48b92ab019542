import { chooseAnswer, openWaiting, warn } from '../dialogs/Dialog'
import { dataUrl } from '../kernel/base/dom'
import { base64Decode } from '../kernel/base/figureCode'
import { type RecentFigure, withRecent } from '../kernel/base/recentFigures'
import type { Host } from './exports/host'
import { openFile } from './files'
import type { KvxApp } from './KvxApp'
import type { Bridge, Messages, PageFunctions, Program } from './messages'
import type { Settings } from './options'

/** What the program writes for the editor, by the suffix of the name. */
const channels = {
  png: 'savepng',
  jpg: 'savejpg',
  svg: 'savesvg',
  odg: 'saveodg',
  html: 'savehtml',
  kvc: 'saveproto',
} as const

/** Settings that the program calls otherwise. */
const settingChannels = { language: 'setlang', dys: 'dysmode', displayMeasures: 'displaymeasures' }

const base64Of = async (content: Blob) => (await dataUrl(content)).replace(/^.*?,/, '')

/** A figure that has not changed for so many milliseconds is put away with the program. */
const quietAfter = 1000

/** The desktop program, as the editor sees it: it keeps figures in files, and settings between runs. */
export class Desktop implements Host {
  readonly asksName = true
  readonly send: Bridge['send']
  /** Figures that were replaced unsaved, however large. */
  recentFigures: readonly RecentFigure[]

  constructor(app: KvxApp, program: Program) {
    this.send = program.send
    this.recentFigures = program.recentFigures
    let written: Uint8Array | null = null
    let waiting = new AbortController()
    const functions: Omit<PageFunctions, 'start'> = {
      async openFig(fig, isUnsaved) {
        const isRead = await openFile(app, new File([base64Decode(fig)], ''))
        if (isRead && isUnsaved) app.doc.setDirty(true, true)
        return isRead
      },
      save() {
        written = app.gestionnaire.etat
        return base64Of(app.doc.getBlob(app.gestionnaire.etat))
      },
      async saved() {
        // A dropped figure had the name of its own file, which can be another now.
        app.fileName = ''
        // The user may have gone on in the meantime.
        if (written === app.gestionnaire.etat) app.doc.setDirty(true, false)
      },
      ask: (question, answers, usual) =>
        chooseAnswer(app, question, answers, { usual, escapes: true }),
      warn: message => warn(app, message),
      wait(title) {
        waiting = new AbortController()
        return openWaiting(app, title, 'FileAsked', waiting.signal)
      },
      goOn: () => waiting.abort(),
    }
    let pause = 0
    const setDocumentDirty = (isDirty: boolean) => {
      this.send('setdocumentdirty', isDirty)
      clearTimeout(pause)
      if (isDirty)
        pause = window.setTimeout(() => this.send('unsaved', app.getBase64Code()), quietAfter)
    }
    Object.assign(globalThis, functions, { setDocumentDirty })
  }

  /** Has the program give a setting again at its next start. */
  keep<K extends keyof Settings>(name: K, value: Settings[K]): void {
    const channel = (settingChannels as Partial<Record<keyof Settings, string>>)[name] ?? name
    this.send(channel as keyof Messages, ...([value] as never))
  }

  /** Keeps a figure that is being replaced. */
  putAway(code: string): void {
    this.recentFigures = withRecent(code, this.recentFigures)
    this.send('recentFigure', code)
  }

  async save(name: string, content: Blob): Promise<void> {
    const [, own, suffix] = /^(.*)\.(\w+)$/.exec(name) ?? []
    this.send(channels[suffix as keyof typeof channels], await base64Of(content), own)
  }
}
