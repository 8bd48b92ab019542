import { spawn } from 'node:child_process'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { findBrowser } from '../../tools/browser.mjs'
import type { Runtime, WindowOptions } from '../Runtime'
import { ChromiumWindow } from './ChromiumWindow'
import { DevTools } from './DevTools'
import { say } from './fileDialogs'
import { takeProfile } from './profile'

function dataFolder(): string {
  const { APPDATA, XDG_CONFIG_HOME } = process.env
  if (process.platform === 'win32')
    return join(APPDATA ?? join(homedir(), 'AppData/Roaming'), 'Korvantix')
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support/Korvantix')
  return join(XDG_CONFIG_HOME || join(homedir(), '.config'), 'korvantix')
}

const switches = [
  // The editor's own address has no answer until the program gives one.
  '--app=data:text/html,<title>Korvantix</title>',
  '--remote-debugging-pipe',
  '--class=Korvantix',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  // It has no passwords to keep, and would ask for one that opens the user's.
  '--password-store=basic',
  '--use-mock-keychain',
  // Chromium can't protect itself when root starts it.
  ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
]

/** Whether the system says where windows go: others than Linux always have a place. */
function hasScreen(): boolean {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env
  return process.platform !== 'linux' || Boolean(DISPLAY || WAYLAND_DISPLAY)
}

/** The program's pages in a browser of the Chromium family that is installed anyway. */
export function chromiumRuntime(
  pages: string,
  { data = dataFolder(), more = [] }: { data?: string; more?: readonly string[] } = {},
): Runtime {
  async function openWindow(options: WindowOptions) {
    const browser = findBrowser()
    if (browser === null) throw new Error(options.getStr('NoBrowser'))
    const profile = takeProfile(data, browser)
    const { width, height } = options.size
    const child = spawn(
      browser,
      [`--user-data-dir=${profile.path}`, `--window-size=${width},${height}`, ...switches, ...more],
      // In a group of its own: Ctrl+C in a terminal is a wish to close, and must not end the browser.
      { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'], detached: true },
    )
    if (child.pid !== undefined) profile.usedBy(child.pid)
    const closed = new Promise<void>(resolve => {
      child.on('exit', () => resolve())
      child.on('error', () => resolve())
    }).finally(profile.release)
    const [, , , output, input] = child.stdio
    const devTools = new DevTools(output as Writable, input as Readable)
    try {
      return await ChromiumWindow.open(devTools, closed, pages, options)
    } catch (cause) {
      const told = hasScreen()
        ? `${options.getStr('NoWindow')}${browser}`
        : options.getStr('NoScreen')
      throw new Error(told, { cause })
    }
  }
  return { locale: Intl.DateTimeFormat().resolvedOptions().locale, data, openWindow, say }
}
