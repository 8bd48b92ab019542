import { readFile } from 'node:fs/promises'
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

/** Answers a request with a file of the program; false when it has none: nothing comes from elsewhere. */
export async function answer(
  devTools: DevTools,
  folder: string,
  { requestId, request }: PausedRequest,
  sessionId: string,
): Promise<boolean> {
  try {
    const { origin: asked, pathname } = new URL(request.url)
    if (asked !== origin) throw new Error(`${request.url} is no page of the program`)
    // As it stands: a decoded one could lead out of the folder.
    const body = await readFile(join(folder, pathname), 'base64')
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
