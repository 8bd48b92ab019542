import { fileURLToPath } from 'node:url'
import { chromiumRuntime } from './chromium/runtime'
import { start } from './program'

// The browser ends with this process, and unsaved work with it: no stray error may end it.
process.on('unhandledRejection', console.error)
process.on('uncaughtException', console.error)

const [, , ...args] = process.argv
const more = args.includes('--inspect') ? ['--auto-open-devtools-for-tabs'] : []
const pages = fileURLToPath(new URL('..', import.meta.url))
const runtime = chromiumRuntime(pages, { more })
try {
  const { end } = await start(runtime, args)
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, end)
} catch (error) {
  const { message } = error as Error
  console.error(message)
  process.exitCode = 1
  // Who has started the program from a menu sees no terminal.
  if (!process.stderr.isTTY) await runtime.say(message)
}
