import type { Readable, Writable } from 'node:stream'

interface Message {
  readonly id?: number
  readonly method?: string
  readonly params?: unknown
  readonly sessionId?: string
  readonly result?: unknown
  readonly error?: { readonly message: string }
}

interface Waiting {
  resolve(result: unknown): void
  reject(error: Error): void
}

type Listener = (params: never, sessionId: string) => void

/** Commands and events of a browser, over the pipe that it was started with. */
export class DevTools {
  private readonly output: Writable
  private readonly waiting = new Map<number, Waiting>()
  private readonly listeners = new Map<string, Listener>()
  private last = 0
  private hasEnded = false

  constructor(output: Writable, input: Readable) {
    this.output = output
    // A browser that is gone is told by the end of its answers.
    output.on('error', () => {})
    let parts: Buffer[] = []
    input.on('data', (chunk: Buffer) => {
      let rest = chunk
      for (let end = rest.indexOf(0); end !== -1; end = rest.indexOf(0)) {
        const text = Buffer.concat([...parts, rest.subarray(0, end)]).toString()
        parts = []
        rest = rest.subarray(end + 1)
        this.receive(JSON.parse(text))
      }
      if (rest.length > 0) parts.push(rest)
    })
    input.on('close', () => {
      this.hasEnded = true
      for (const { reject } of this.waiting.values()) reject(new Error('The browser has ended'))
      this.waiting.clear()
    })
  }

  private receive({ id, method = '', params, sessionId = '', result, error }: Message): void {
    if (id === undefined) {
      this.listeners.get(method)?.(params as never, sessionId)
      return
    }
    const waiting = this.waiting.get(id)
    this.waiting.delete(id)
    if (error) waiting?.reject(new Error(error.message))
    else waiting?.resolve(result)
  }

  on<T>(event: string, act: (params: T, sessionId: string) => void): void {
    this.listeners.set(event, act)
  }

  /** Sends a command, to one page or to the browser as a whole. */
  send<T>(method: string, params: object = {}, sessionId?: string): Promise<T> {
    return new Promise<unknown>((resolve, reject) => {
      if (this.hasEnded) throw new Error('The browser has ended')
      const id = ++this.last
      this.waiting.set(id, { resolve, reject })
      this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    }) as Promise<T>
  }

  /** The same where nothing depends on the answer: pages come and go. */
  tell(method: string, params: object = {}, sessionId?: string): void {
    this.send(method, params, sessionId).catch(() => {})
  }
}
