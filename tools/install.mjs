// Runs before anything else, so it stands on Node alone.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from './browser.mjs'

export const root = dirname(dirname(fileURLToPath(import.meta.url)))
process.chdir(root)

const lock = readFileSync('package-lock.json', 'utf8')
const installed = join('node_modules', '.installed-lock.json')

/** What the path must not have where page tests are to run. */
export const unfitForTests = /[#%?]/

/**
 * Installs the packages when they are missing or the lock file has changed since. The page server takes some
 * signs in the path for parts of an address: pages would be blank, and tests would wait for ever.
 */
export function installPackages(unfit = /[#?]/) {
  const [sign] = root.match(unfit) ?? []
  if (sign) {
    console.error(`This command needs a folder without "${sign}" in its path: ${root}`)
    process.exit(1)
  }
  if (existsSync(installed) && readFileSync(installed, 'utf8') === lock) return
  installInto(root)
  writeFileSync(installed, lock)
}

/** Installs what the lock file of a folder names. */
export function installInto(cwd) {
  console.log('Installing packages …')
  const { status } = spawnSync('npm', ['ci', '--include=dev', '--no-audit', '--no-fund'], {
    cwd,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) process.exit(status ?? 1)
}

/** Pages are tried in a Chromium; as root on Debian its package is one command away. */
export function ensureBrowser() {
  if (findBrowser()) return
  const debian = existsSync('/etc/debian_version') && process.getuid?.() === 0
  if (debian) {
    console.log('Installing Chromium …')
    for (const command of ['update', 'install -y --no-install-recommends chromium'])
      spawnSync('apt-get', ['-qq', '-o', 'DPkg::Lock::Timeout=600', ...command.split(' ')], {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      })
    if (findBrowser()) return
  }
  console.error('This command needs Chromium: install it, or name it in KORVANTIX_BROWSER.')
  process.exit(1)
}
