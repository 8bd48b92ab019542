import { randomUUID } from 'node:crypto'
import { access, constants, open, realpath, rename, rm, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'

/**
 * Writes a file whole or not at all: what stood there before stays until the new content is on the
 * disk. A link keeps leading to its file, and a file keeps its rights.
 */
export async function writeFile(path: string, content: string | Uint8Array): Promise<void> {
  const target = await realpath(path).catch(() => path)
  const old = await stat(target).catch(() => null)
  // A file can be replaced without being written to, but one that is protected should not be.
  if (old) await access(target, constants.W_OK)
  const beside = join(dirname(target), `.${randomUUID()}.part`)
  const file = await open(beside, 'wx')
  try {
    // Some disks know no rights.
    if (old) await file.chmod(old.mode & 0o777).catch(() => {})
    await file.writeFile(content)
    await file.sync()
    await file.close()
    await rename(beside, target)
  } catch (error) {
    await file.close().catch(() => {})
    await rm(beside, { force: true })
    throw error
  }
}
