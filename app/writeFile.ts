import { randomUUID } from 'node:crypto'
import {
  access,
  constants,
  open,
  writeFile as overwrite,
  readdir,
  realpath,
  rename,
  rm,
  stat,
} from 'node:fs/promises'
import { dirname, join } from 'node:path'

/** A file that is being written; one that has not changed for an hour was left by a program that ended. */
const partial = /^\.korvantix-[\da-f-]{36}\.part$/
const abandoned = 3_600_000

async function sweep(folder: string): Promise<void> {
  for (const name of await readdir(folder)) {
    if (!partial.test(name)) continue
    const path = join(folder, name)
    if (Date.now() - (await stat(path)).mtimeMs > abandoned) await rm(path)
  }
}

/** What keeps new files out of a folder, though those that are there may be written. */
const closed = new Set(['EACCES', 'EPERM', 'EROFS'])

/**
 * Writes a file whole or not at all: what stood there before stays until the new content is on the
 * disk. A link keeps leading to its file, and a file keeps its rights. Only in a folder that takes no
 * new files the old one is written over.
 */
export async function writeFile(path: string, content: string | Uint8Array): Promise<void> {
  const target = await realpath(path).catch(() => path)
  const folder = dirname(target)
  const beside = join(folder, `.korvantix-${randomUUID()}.part`)
  try {
    const old = await stat(target).catch(() => null)
    // A file can be replaced without being written to, but one that is protected should not be.
    if (old) await access(target, constants.W_OK)
    const file = await open(beside, 'wx').catch(error => {
      if (old && closed.has(error.code)) return null
      throw error
    })
    if (file === null) return await overwrite(target, content)
    try {
      // Some disks know no rights.
      if (old) await file.chmod(old.mode & 0o777).catch(() => {})
      await file.writeFile(content)
      await file.sync()
    } finally {
      await file.close()
    }
    await rename(beside, target)
  } catch (error) {
    await rm(beside, { force: true }).catch(() => {})
    // Of the file beside it the user knows nothing.
    throw Object.assign(error as Error, { path })
  }
  // The content is safe, whatever becomes of the rest.
  await sweep(folder).catch(() => {})
}
