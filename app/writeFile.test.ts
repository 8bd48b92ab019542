/*
 * Tests how writeFile falls back to writing over a file when it can't be replaced, and how it
 * restores the old content when space runs out. The mock changes only node:fs/promises, so the
 * synchronous calls here see the real disk.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { FileHandle } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { writeFile } from './writeFile'

/** A full disk in a folder that people share: files can be written to, but neither replaced nor grow. */
vi.mock(import('node:fs/promises'), async original => {
  const disk = await original()
  const refusal = (code: string) => Promise.reject(Object.assign(new Error(code), { code }))
  return {
    ...disk,
    // EACCES is among the codes that make replace return false, which leads on to overwrite.
    rename: () => refusal('EACCES'),
    async open(...given: Parameters<typeof disk.open>) {
      const file = await disk.open(...given)
      const { size } = await file.stat()
      // Bound before write is exchanged below, so that put reaches the real method and not itself.
      const write = file.write.bind(file) as (
        ...given: unknown[]
      ) => ReturnType<FileHandle['write']>
      // At most 3 bytes go out at a time, so a caller that ignores bytesWritten would fail.
      // Nothing is written beyond the size at opening.
      const put = (bytes: Uint8Array, from: number, length: number, at: number) =>
        at < size ? write(bytes, from, Math.min(length, size - at, 3), at) : refusal('ENOSPC')
      // Only overwrite opens with "r+"; the new file beside the target can grow.
      return given[1] === 'r+' ? Object.assign(file, { write: put }) : file
    },
  }
})

test('a file that can only be written over has the new content whole, or else the old one', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
  const path = join(folder, 'figure')
  writeFileSync(path, 'what was there')
  // 7 bytes go into a file of 14 as 3, 3 and 1; the rest is then cut off.
  await writeFile(path, 'shorter')
  expect(readFileSync(path, 'utf8')).toBe('shorter')
  // Of 16 bytes, 7 fit before the refusal; the old 7 are then put back.
  await expect(writeFile(path, 'longer than that')).rejects.toThrow('ENOSPC')
  expect(readFileSync(path, 'utf8')).toBe('shorter')
  expect(readdirSync(folder)).toEqual(['figure'])
  rmSync(folder, { recursive: true })
})
