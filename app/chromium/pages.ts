import { readdir, readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { DevTools } from './DevTools'

/** The address of the program's pages. No server has it: the browser asks, and is answered here. */
export const origin = 'https://korvantix.localhost'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.htm': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.woff2': 'font/woff2',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
}

const policy =
  "default-src 'self'; style-src 'self' 'unsafe-inline' data:; img-src 'self' data: blob:; font-src 'self' data:"

export interface PausedRequest {
  readonly requestId: string
  readonly request: { readonly url: string }
  readonly resourceType: string
}

/** The files of the program. Its parts are held as they are at its start: the next build renames them. */
export class Pages {
  private readonly folder: string
  private readonly parts: Promise<ReadonlyMap<string, string>>

  constructor(folder: string) {
    this.folder = folder
    this.parts = this.readParts()
  }

  private async readParts(): Promise<ReadonlyMap<string, string>> {
    const names = await readdir(join(this.folder, 'parts'))
    const paths = names.filter(name => extname(name) === '.js').map(name => `/parts/${name}`)
    return new Map(
      await Promise.all(paths.map(async path => [path, await this.file(path)] as const)),
    )
  }

  private file(path: string): Promise<string> {
    return readFile(join(this.folder, path), 'base64')
  }

  async read(path: string): Promise<string> {
    return (await this.parts).get(path) ?? this.file(path)
  }
}

/** Answers a request with a file of the program; false when it has none: nothing comes from elsewhere. */
export async function answer(
  devTools: DevTools,
  pages: Pages,
  { requestId, request }: PausedRequest,
  sessionId: string,
): Promise<boolean> {
  try {
    const { origin: asked, pathname } = new URL(request.url)
    if (asked !== origin) throw new Error(`${request.url} is no page of the program`)
    // As it stands: a decoded one could lead out of the folder.
    const body = await pages.read(pathname)
    const type = types[extname(pathname).toLowerCase()] ?? 'application/octet-stream'
    const headers = { 'Content-Type': type, 'Content-Security-Policy': policy }
    const responseHeaders = Object.entries(headers).map(([name, value]) => ({ name, value }))
    const response = { requestId, responseCode: 200, responseHeaders, body }
    devTools.tell('Fetch.fulfillRequest', response, sessionId)
    return true
  } catch {
    devTools.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' }, sessionId)
    return false
  }
}
