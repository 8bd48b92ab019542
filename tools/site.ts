import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.woff2': 'font/woff2',
}

/** Builds the program into a folder, as `npm run build` does. */
export function buildInto(folder: string): void {
  const script = fileURLToPath(new URL('build.mjs', import.meta.url))
  const env = { ...process.env, NODE_ENV: 'production' }
  execFileSync(process.execPath, [script, folder], { env, stdio: 'pipe' })
}

/** Serves a folder as an ordinary web server does, its texts compressed. */
export async function serve(folder: string) {
  const packed = new Map<string, Buffer>()
  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url ?? '', 'http://localhost')
    const file = join(folder, normalize(decodeURIComponent(pathname)))
    if (!existsSync(file) || !statSync(file).isFile()) {
      response.writeHead(404).end()
      return
    }
    const type = types[extname(file)] ?? 'application/octet-stream'
    const isText = type.startsWith('text/')
    const content = packed.get(file) ?? (isText ? gzipSync(readFileSync(file)) : readFileSync(file))
    // Tests write one page after another under the same name.
    if (extname(file) !== '.html') packed.set(file, content)
    response.setHeader('Content-Type', type)
    response.setHeader('Content-Length', content.length)
    if (isText) response.setHeader('Content-Encoding', 'gzip')
    response.end(content)
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return {
    address: `http://127.0.0.1:${port}`,
    close: () => {
      server.closeAllConnections()
      server.close()
    },
  }
}
