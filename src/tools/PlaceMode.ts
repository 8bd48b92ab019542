import type { Position } from '../kernel/base/values'
import type { Pointer, PointerMode } from './PointerMode'
import type { Preview } from './Preview'

/**
 * Takes the place of the next press, whatever lies there. A finger sees what it would get while it
 * slides, and gives the place where it is lifted.
 */
export class PlaceMode implements PointerMode {
  private readonly preview: Preview | null
  private readonly done: (at: Position) => void
  drags = false

  constructor(preview: Preview | null, done: (at: Position) => void) {
    this.preview = preview
    this.done = done
  }

  down({ at, device }: Pointer): void {
    this.preview?.moveTo(at)
    this.drags = device === 'touch' && this.preview !== null
    if (!this.drags) this.done(at)
  }

  move({ at }: Pointer): void {
    this.preview?.moveTo(at)
  }

  up({ at }: Pointer): void {
    if (this.drags) this.done(at)
  }

  leave(): void {
    this.drags = false
  }
}
