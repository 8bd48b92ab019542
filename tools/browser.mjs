import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = [
  ...['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'],
  ...['microsoft-edge', 'microsoft-edge-stable'],
]

/** Where browsers are that no PATH leads to. */
function usualPlaces() {
  const {
    LOCALAPPDATA = '',
    ProgramFiles = '',
    'ProgramFiles(x86)': ProgramFiles86 = '',
  } = process.env
  if (process.platform === 'darwin')
    return ['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
      name => `/Applications/${name}.app/Contents/MacOS/${name}`,
    )
  if (process.platform !== 'win32') return []
  const files = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']
  return files.flatMap(file =>
    [ProgramFiles, ProgramFiles86, LOCALAPPDATA].map(folder => join(folder, file)),
  )
}

function canRun(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** An installed browser of the Chromium family: the one named in KORVANTIX_BROWSER before any other. */
export function findBrowser() {
  const { KORVANTIX_BROWSER, PATH = '' } = process.env
  if (KORVANTIX_BROWSER) return KORVANTIX_BROWSER
  // An empty entry would mean wherever the user is.
  const folders = PATH.split(delimiter).filter(Boolean)
  const onPath = names.flatMap(name => folders.map(folder => join(folder, name)))
  return [...onPath, ...usualPlaces()].find(canRun) ?? null
}

/** How to start it. */
export function launchOptions() {
  return {
    executablePath: findBrowser() ?? undefined,
    // Chromium can't protect itself when root starts it.
    chromiumSandbox: process.getuid?.() !== 0,
    // Scroll bars take their room, as with users.
    ignoreDefaultArgs: ['--hide-scrollbars'],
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
