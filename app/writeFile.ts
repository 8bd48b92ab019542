import { randomUUID } from 'node:crypto'
import type { Stats } from 'node:fs'
import {
  access,
  constants,
  open,
  readdir,
  readFile,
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

/** What keeps a file from being replaced, though it may be written to. */
const closed = new Set(['EACCES', 'EPERM', 'EROFS'])

/** Writes over a file. On a full disk the old content has its place still, and comes back. */
async function overwrite(path: string, content: string | Uint8Array): Promise<void> {
  const old = await readFile(path)
  const file = await open(path, 'r+')
  const put = async (bytes: Uint8Array) => {
    for (let at = 0; at < bytes.length; )
      at += (await file.write(bytes, at, bytes.length - at, at)).bytesWritten
    await file.truncate(bytes.length)
    await file.sync()
  }
  try {
    await put(Buffer.from(content))
  } catch (error) {
    await put(old)
    throw error
  } finally {
    await file.close()
  }
}

/**
 * Puts a new file in the place of an old one, with its rights and for the same people; false where that
 * is not allowed.
 */
async function replace(
  target: string,
  beside: string,
  content: string | Uint8Array,
  old: Stats | null,
): Promise<boolean> {
  try {
    const file = await open(beside, 'wx')
    try {
      if (old) {
        const own = await file.stat()
        if (own.uid !== old.uid || own.gid !== old.gid) await file.chown(old.uid, old.gid)
        // Some disks know no rights.
        await file.chmod(old.mode & 0o777).catch(() => {})
      }
      await file.writeFile(content)
      await file.sync()
    } finally {
      await file.close()
    }
    await rename(beside, target)
    return true
  } catch (error) {
    await rm(beside, { force: true }).catch(() => {})
    if (old && closed.has(`${(error as NodeJS.ErrnoException).code}`)) return false
    throw error
  }
}

/**
 * Writes a file whole or not at all: what stood there before stays until the new content is on the
 * disk. A link keeps leading to its file, and a file keeps its rights. Only where it may not be
 * replaced, as in many folders that people share, it is written over; `meanwhile` can keep the new
 * content safe for as long as that takes.
 */
export async function writeFile(
  path: string,
  content: string | Uint8Array,
  meanwhile: (write: () => Promise<void>) => Promise<void> = write => write(),
): Promise<void> {
  const target = await realpath(path).catch(() => path)
  const folder = dirname(target)
  const beside = join(folder, `.korvantix-${randomUUID()}.part`)
  try {
    const old = await stat(target).catch(() => null)
    // A file can be replaced without being written to, but one that is protected should not be.
    if (old) await access(target, constants.W_OK)
    if (!(await replace(target, beside, content, old)))
      await meanwhile(() => overwrite(target, content))
  } catch (error) {
    // Of the file beside it the user knows nothing.
    throw Object.assign(error as Error, { path })
  }
  // The content is safe, whatever becomes of the rest.
  await sweep(folder).catch(() => {})
}
