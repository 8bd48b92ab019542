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
  /**
   * Says which browser has it. One can outlive a program that was killed, and would open the window of
   * the next program itself.
   */
  usedBy(browser: number): void
  release(): void
}

/**
 * Notes who has a folder, unless somebody has it. Of programs that start at once, as for several
 * figures, only one looks: two would both find it free.
 */
function take(path: string, taken: string): boolean {
  const door = `${path}.lock`
  try {
    mkdirSync(door)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw error
  }
  try {
    if (isRunning(taken)) return false
    writeFileSync(taken, `${process.pid}`)
    return true
  } catch (error) {
    rmSync(taken, { force: true })
    throw error
  } finally {
    rmSync(door, { recursive: true, force: true })
  }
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
    if (!take(path, taken)) continue
    emptyFor(browser, path)
    return {
      path,
      usedBy(pid) {
        try {
          writeFileSync(taken, `${pid}`)
        } catch (error) {
          console.error(error)
        }
      },
      release: () => rmSync(taken, { force: true }),
    }
  }
}

/** Where the user's own folder is full, the browser gets one for this time: figures can go elsewhere. */
export function takeProfile(folder: string, browser: string): Profile {
  try {
    return takeKept(folder, browser)
  } catch (error) {
    console.error(error)
    const path = mkdtempSync(join(tmpdir(), 'korvantix-'))
    return {
      path,
      usedBy() {},
      release: () => rmSync(path, { recursive: true, force: true, maxRetries: 10 }),
    }
  }
}
