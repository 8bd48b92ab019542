import { fileURLToPath } from 'node:url'
import { chromiumRuntime } from './chromium/runtime'
import { start } from './program'

// The browser ends with this process, and unsaved work with it: no stray error may end it.
process.on('unhandledRejection', console.error)
process.on('uncaughtException', console.error)

const [, , ...args] = process.argv
const more = args.includes('--inspect') ? ['--auto-open-devtools-for-tabs'] : []
const pages = fileURLToPath(new URL('..', import.meta.url))
try {
  const window = await start(chromiumRuntime(pages, { more }), args)
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => window.close())
} catch (error) {
  console.error((error as Error).message)
  process.exitCode = 1
}
