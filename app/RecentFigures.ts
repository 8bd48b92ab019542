import { readFileSync } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import { type RecentFigure, withRecent } from '../src/kernel/base/recentFigures'
import { writeFile } from './writeFile'

/**
 * One program after another: when the computer is shut down, all its windows write at once. What a
 * program that was killed has left holds the others up for a moment only.
 */
async function inTurn(path: string, act: () => Promise<void>): Promise<void> {
  const lock = `${path}.lock`
  for (let left = 100; left > 0; left--)
    try {
      await mkdir(lock)
      break
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
      await delay(30)
    }
  await act().finally(() => rm(lock, { recursive: true, force: true }))
}

/** Figures that were replaced unsaved, in whichever window. */
export class RecentFigures {
  private readonly path: string
  /** Settles when nothing is left to be written. */
  idle: Promise<void> = Promise.resolve()

  constructor(path: string) {
    this.path = path
  }

  read(): RecentFigure[] {
    try {
      const found: RecentFigure[] = JSON.parse(readFileSync(this.path, 'utf8'))
      return found.filter(({ code, time }) => typeof code === 'string' && typeof time === 'number')
    } catch {
      // None was replaced so far.
      return []
    }
  }

  private change(update: (before: RecentFigure[]) => readonly RecentFigure[]): Promise<void> {
    const write = () => writeFile(this.path, JSON.stringify(update(this.read())))
    this.idle = this.idle.then(() => inTurn(this.path, write)).catch(console.error)
    return this.idle
  }

  add(code: string): void {
    this.change(before => withRecent(code, before))
  }

  /** Keeps a figure while something happens to its file: a power cut then leaves it here. */
  async hold(code: string, act: () => Promise<void>): Promise<void> {
    const held = { code, time: Date.now() }
    await this.change(before => [held, ...before])
    try {
      await act()
    } finally {
      await this.change(before =>
        before.filter(figure => figure.code !== code || figure.time !== held.time),
      )
    }
  }
}
