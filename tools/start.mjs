import { installPackages, root } from './install.mjs'

installPackages()
const { createServer } = await import('vite')

const asked = process.argv.join(' ').match(/--port[ =](\d+)/)
const port = asked ? Number(asked[1]) : 5173
const { platform, env } = process
const hasScreen =
  platform === 'darwin' || platform === 'win32' || env.DISPLAY || env.WAYLAND_DISPLAY

// A busy port moves on to the next one.
const server = await createServer({
  root,
  server: { port, strictPort: false, open: Boolean(hasScreen) },
})
await server.listen()
console.log(`\n  Korvantix: ${server.resolvedUrls.local[0]}\n`)
