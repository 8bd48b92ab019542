import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  realpathSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'

const lock = 'in-use'
const owner = 'browser'

function isRunning(path: string): boolean {
  try {
    process.kill(Number(readFileSync(path, 'utf8')), 0)
    return true
  } catch {
    return false
  }
}

/** An installed browser, which another one can have replaced since. */
function installed(browser: string): string {
  try {
    const path = realpathSync(browser)
    return `${path} ${statSync(path).mtimeMs}`
  } catch {
    // Only the system knows where a program is that has been named without its folder.
    return browser
  }
}

/** A browser complains of what a newer one has left. Nothing there is worth keeping. */
function emptyFor(browser: string, path: string): void {
  const [file, name] = [join(path, owner), installed(browser)]
  try {
    if (readFileSync(file, 'utf8') === name) return
  } catch {
    // Nobody has used it so far.
  }
  for (const each of readdirSync(path))
    if (each !== lock) rmSync(join(path, each), { recursive: true, force: true })
  writeFileSync(file, name)
}

interface Profile {
  readonly path: string
  release(): void
}

/**
 * A folder for the browser that no other running program uses: a second browser on the same one would
 * only open a window in the first. Where users find their settings on every computer, each computer has
 * folders of its own.
 */
function takeKept(folder: string, browser: string): Profile {
  for (let n = 0; ; n++) {
    const path = join(folder, `profile-${hostname()}-${n}`)
    const taken = join(path, lock)
    mkdirSync(path, { recursive: true })
    if (isRunning(taken)) continue
    rmSync(taken, { force: true })
    try {
      writeFileSync(taken, `${process.pid}`, { flag: 'wx' })
    } catch (error) {
      // Another program that starts at this moment was faster.
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') continue
      rmSync(taken, { force: true })
      throw error
    }
    emptyFor(browser, path)
    return { path, release: () => rmSync(taken, { force: true }) }
  }
}

/** Where the user's own folder is full, the browser gets one for this time: figures can go elsewhere. */
export function takeProfile(folder: string, browser: string): Profile {
  try {
    return takeKept(folder, browser)
  } catch (error) {
    console.error(error)
    const path = mkdtempSync(join(tmpdir(), 'korvantix-'))
    return { path, release: () => rmSync(path, { recursive: true, force: true, maxRetries: 10 }) }
  }
}
