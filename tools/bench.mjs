import { readdirSync } from 'node:fs'
import { installPackages, root } from './install.mjs'

installPackages()
const { createServer } = await import('vite')

// The page server only turns the sources into what Node runs.
const server = await createServer({ root, logLevel: 'error', server: { middlewareMode: true } })
for (const file of readdirSync(`${root}/bench`).sort())
  if (/^\d.*\.ts$/.test(file)) await server.ssrLoadModule(`/bench/${file}`)
await server.close()
process.exit()
