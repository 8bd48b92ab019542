import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

function isRunning(lock: string): boolean {
  try {
    process.kill(Number(readFileSync(lock, 'utf8')), 0)
    return true
  } catch {
    return false
  }
}

/**
 * A folder for the browser that no other running program uses: a second browser on the same one would
 * only open a window in the first.
 */
export function takeProfile(folder: string): { readonly path: string; release(): void } {
  for (let n = 0; ; n++) {
    const path = join(folder, `profile-${n}`)
    const lock = join(path, 'in-use')
    mkdirSync(path, { recursive: true })
    if (isRunning(lock)) continue
    rmSync(lock, { force: true })
    try {
      writeFileSync(lock, `${process.pid}`, { flag: 'wx' })
    } catch (error) {
      // Another program that starts at this moment was faster.
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') continue
      throw error
    }
    return { path, release: () => rmSync(lock, { force: true }) }
  }
}
