import { readFileSync } from 'node:fs'
import { type RecentFigure, withRecent } from '../src/kernel/base/recentFigures'
import { writeFile } from './writeFile'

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

  add(code: string): void {
    const write = () => writeFile(this.path, JSON.stringify(withRecent(code, this.read())))
    this.idle = this.idle.then(write).catch(console.error)
  }
}
