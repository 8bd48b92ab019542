import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** The Chromium that page tests run in: the one named in KORVANTIX_BROWSER, else one on PATH. */
export function findBrowser() {
  const { KORVANTIX_BROWSER, PATH = '' } = process.env
  if (KORVANTIX_BROWSER) return KORVANTIX_BROWSER
  for (const name of names) {
    for (const folder of PATH.split(delimiter)) {
      const file = join(folder, name)
      try {
        accessSync(file, constants.X_OK)
        return file
      } catch {
        // Not there: try the next folder.
      }
    }
  }
  return null
}

/** How to start it. */
export function launchOptions() {
  return {
    executablePath: findBrowser() ?? undefined,
    // Chromium can't protect itself when root starts it.
    chromiumSandbox: process.getuid?.() !== 0,
    // It must not look for its maker's hosts: a closed network refuses them, slowly.
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-quic',
      '--no-first-run',
    ],
  }
}
