import { setTimeout as delay } from 'node:timers/promises'
import type { PageFunctions } from '../../src/editor/messages'
import type { EditorWindow, FileDialog, Size, WindowListener, WindowOptions } from '../Runtime'
import { bridge, resized } from './bridge'
import type { DevTools } from './DevTools'
import { chooseFile } from './fileDialogs'
import { openOutside } from './openOutside'
import { answer, origin, Pages, type PausedRequest } from './pages'

const post = 'kvxPost'

/** On a scaled screen a window is some pixels larger than asked for: it would grow with each start. */
const mostRounding = 5

/** Pixels for a title bar, which some systems don't count as the window's. */
const titleBar = 40

interface Bounds extends Size {
  readonly windowState: 'normal' | 'maximized' | 'minimized' | 'fullscreen'
}

interface Target {
  readonly sessionId: string
  readonly targetInfo: { readonly type: string; readonly targetId: string; readonly url: string }
}

interface Context {
  readonly id: number
  readonly origin: string
  readonly auxData: { readonly isDefault: boolean; readonly frameId: string }
}

interface Call {
  readonly payload: string
  readonly executionContextId: number
}

interface Result {
  readonly result: { readonly value?: unknown; readonly objectId?: string }
  readonly exceptionDetails?: {
    readonly text: string
    readonly exception?: { readonly description?: string }
  }
}

/** The editor's window: one of a browser that shows nothing else. */
export class ChromiumWindow implements EditorWindow {
  readonly closed: Promise<void>
  private readonly devTools: DevTools
  private readonly pages: Pages
  private readonly least: Size
  /** The editor's page. Others are help pages, and have no say. */
  private session = ''
  private frame = ''
  /** Where that page's own scripts run. */
  private context = 0
  private listener: WindowListener | null = null
  /** The page has begun to speak. */
  private isLoaded = false
  private state: 'open' | 'asking' | 'closing' = 'open'
  private fileDialog = new AbortController()
  private resizing: NodeJS.Timeout | undefined
  /** As the user last had it, neither maximized nor in any other such state. */
  private size: Size

  private constructor(
    devTools: DevTools,
    closed: Promise<void>,
    folder: string,
    least: Size,
    size: Size,
  ) {
    this.devTools = devTools
    this.closed = closed
    this.pages = new Pages(folder)
    this.least = least
    this.size = size
    devTools.on<PausedRequest>('Fetch.requestPaused', (paused, session) =>
      this.answer(paused, session),
    )
    devTools.on<{ context: Context }>('Runtime.executionContextCreated', ({ context }) => {
      const { isDefault, frameId } = context.auxData
      if (isDefault && frameId === this.frame && context.origin === origin)
        this.context = context.id
    })
    devTools.on<Call>('Runtime.bindingCalled', call => this.receive(call))
    devTools.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.leave()
    })
    // Keys and buttons of the mouse that lead back would leave the editor for the page before it.
    devTools.on('Page.domContentEventFired', (_, session) =>
      devTools.tell('Page.resetNavigationHistory', {}, session),
    )
    devTools.on<Target>('Target.detachedFromTarget', ({ sessionId }) => {
      // Help windows go with the editor.
      if (sessionId === this.session) devTools.tell('Browser.close')
    })
  }

  /** Takes over the window that a browser has begun with. */
  static async open(
    devTools: DevTools,
    closed: Promise<void>,
    folder: string,
    { least, size, isMaximized }: WindowOptions,
  ): Promise<ChromiumWindow> {
    const window = new ChromiumWindow(devTools, closed, folder, least, size)
    await new Promise<void>((resolve, reject) => {
      closed.then(() => reject(new Error('The browser has ended')))
      devTools.on<Target>('Target.attachedToTarget', async target => {
        // Pages can be gone again by now.
        await window.attach(target).catch(() => {})
        if (target.sessionId === window.session) resolve()
      })
      const options = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }
      devTools.send('Target.setAutoAttach', options).catch(reject)
    })
    await window.place(isMaximized)
    return window
  }

  /** Every page is served by the program; the first is the editor's. */
  private async attach({ sessionId, targetInfo: { type, targetId, url } }: Target): Promise<void> {
    const { devTools } = this
    const commands: [string, object?][] = []
    // The browser's own tools are pages, too.
    const isOurs = type === 'page' && !url.startsWith('devtools:')
    if (isOurs) commands.push(['Fetch.enable', { patterns: [{ urlPattern: '*' }] }])
    if (isOurs && this.session === '') {
      this.session = sessionId
      this.frame = targetId
      const source = `(${bridge})(${JSON.stringify(post)}, ${JSON.stringify(resized)})`
      commands.push(
        ['Page.enable'],
        ['Runtime.enable'],
        ['Runtime.addBinding', { name: post }],
        ['Page.addScriptToEvaluateOnNewDocument', { source }],
      )
    }
    commands.push(['Runtime.runIfWaitingForDebugger'])
    await Promise.all(commands.map(([method, params]) => devTools.send(method, params, sessionId)))
  }

  /** In the middle of the screen, or over all of it, unless the user has been quicker. */
  private async place(isMaximized: boolean): Promise<void> {
    const [width, height] = await this.findScreen()
    const { windowId, bounds } = await this.find()
    if (bounds.windowState !== 'normal') return
    const own = { width: Math.min(bounds.width, width), height: Math.min(bounds.height, height) }
    const left = Math.round((width - own.width) / 2)
    const below = height - own.height
    const top = Math.max(Math.round(below / 2), Math.min(below, titleBar))
    const place = { left, top, ...own }
    this.devTools.tell('Browser.setWindowBounds', { windowId, bounds: place })
    if (isMaximized)
      this.devTools.tell('Browser.setWindowBounds', {
        windowId,
        bounds: { windowState: 'maximized' },
      })
  }

  private async findScreen(): Promise<[number, number]> {
    const expression = '[screen.availWidth, screen.availHeight]'
    for (let left = 100; ; left--)
      try {
        const { result } = await this.devTools.send<Result>(
          'Runtime.evaluate',
          { expression, returnByValue: true },
          this.session,
        )
        return result.value as [number, number]
      } catch (error) {
        // Between its first two documents a page runs no scripts.
        if (left === 0) throw error
        await delay(20)
      }
  }

  load(listener: WindowListener): void {
    this.listener = listener
    this.devTools.tell('Page.navigate', { url: `${origin}/index.html` }, this.session)
  }

  private async answer(paused: PausedRequest, session: string): Promise<void> {
    const { devTools, pages } = this
    if (await answer(devTools, pages, paused, session)) return
    const { request, resourceType } = paused
    if (resourceType !== 'Document' || request.url.startsWith(`${origin}/`)) return
    openOutside(request.url)
    if (session !== this.session) devTools.tell('Page.close', {}, session)
  }

  private receive({ payload, executionContextId }: Call): void {
    if (executionContextId !== this.context) return
    const [channel, ...values] = JSON.parse(payload)
    if (channel === resized) this.keepSize()
    else {
      // The button that loads a crashed page again would keep the keyboard.
      if (this.isLoaded && channel === 'jsLoaded')
        this.devTools.tell('Page.bringToFront', {}, this.session)
      this.isLoaded = true
      this.listener?.onMessage(channel, values)
    }
  }

  /** The page is about to go: the browser's own question, never seen, gives way to the program's. */
  private async leave(): Promise<void> {
    const { devTools, session } = this
    const accept = this.state === 'closing'
    devTools.tell('Page.handleJavaScriptDialog', { accept }, session)
    if (this.state !== 'open') return
    this.state = 'asking'
    this.fileDialog.abort()
    try {
      if ((await this.listener?.mayClose()) === false) {
        this.state = 'open'
        return
      }
    } catch (error) {
      // A page that cannot even ask must not keep its window open.
      console.error(error)
    }
    this.state = 'closing'
    devTools.tell('Browser.close')
  }

  private async find() {
    const found = await this.devTools.send<{ windowId: number; bounds: Bounds }>(
      'Browser.getWindowForTarget',
      { targetId: this.frame },
    )
    const { width, height, windowState } = found.bounds
    const { size } = this
    const change = Math.max(Math.abs(width - size.width), Math.abs(height - size.height))
    if (windowState === 'normal' && change > mostRounding) this.size = { width, height }
    return found
  }

  /** A browser's window has no least size: it grows back when the user lets go. */
  private keepSize(): void {
    clearTimeout(this.resizing)
    // The window can be gone by then.
    this.resizing = setTimeout(() => this.growBack().catch(() => {}), 300)
  }

  private async growBack(): Promise<void> {
    const [mostWidth, mostHeight] = await this.findScreen()
    const { windowId, bounds } = await this.find()
    const width = Math.max(bounds.width, Math.min(this.least.width, mostWidth))
    const height = Math.max(bounds.height, Math.min(this.least.height, mostHeight - titleBar))
    if (bounds.windowState !== 'normal') return
    if (width > bounds.width || height > bounds.height)
      this.devTools.tell('Browser.setWindowBounds', { windowId, bounds: { width, height } })
  }

  async bounds() {
    const { windowState } = (await this.find()).bounds
    return { ...this.size, isMaximized: windowState === 'maximized' }
  }

  /**
   * Runs a function in the page, as if the user had asked for it: a page that nobody has touched would
   * be closed without a question.
   */
  private async run(code: string, values: readonly unknown[], returnByValue = true) {
    const { result, exceptionDetails: failure } = await this.devTools.send<Result>(
      'Runtime.callFunctionOn',
      {
        functionDeclaration: code,
        arguments: values.map(value => ({ value })),
        executionContextId: this.context,
        userGesture: true,
        awaitPromise: true,
        returnByValue,
      },
      this.session,
    )
    if (failure) throw new Error(failure.exception?.description ?? failure.text)
    return result
  }

  call<K extends keyof PageFunctions>(name: K, ...values: Parameters<PageFunctions[K]>) {
    const code = '(name, ...values) => globalThis[name](...values)'
    const result = this.run(code, [name, ...values]).then(({ value }) => value)
    return result as ReturnType<PageFunctions[K]>
  }

  setTitle(title: string): void {
    this.run('title => { document.title = title }', [title]).catch(console.error)
  }

  async chooseFile(dialog: FileDialog): Promise<string | null> {
    const asked = new AbortController()
    this.fileDialog = asked
    // To the system its dialog is not one of this window, which can come to lie over it.
    const waited = this.call('wait', dialog.title).finally(() => asked.abort())
    try {
      return await chooseFile(dialog, asked.signal)
    } finally {
      await Promise.all([this.call('goOn'), waited])
    }
  }

  async droppedFile(): Promise<string | null> {
    const { objectId } = await this.run('() => globalThis.kvxDropped', [], false)
    if (objectId === undefined) return null
    const file = await this.devTools.send<{ path: string }>(
      'DOM.getFileInfo',
      { objectId },
      this.session,
    )
    return file.path || null
  }

  close(): void {
    // A page that is still on its way forgets that it was to close, and has nothing to lose.
    if (this.isLoaded) this.devTools.tell('Page.close', {}, this.session)
    else this.devTools.tell('Browser.close')
  }
}
