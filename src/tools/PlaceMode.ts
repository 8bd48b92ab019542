import type { Position } from '../kernel/base/values'
import type { Pointer, PointerMode } from './PointerMode'
import type { Preview } from './Preview'

/** Takes the place of the next press, whatever lies there. */
export class PlaceMode implements PointerMode {
  private readonly preview: Preview | null
  private readonly done: (at: Position) => void

  constructor(preview: Preview | null, done: (at: Position) => void) {
    this.preview = preview
    this.done = done
  }

  down({ at }: Pointer): void {
    this.done(at)
  }

  move({ at }: Pointer): void {
    this.preview?.moveTo(at)
  }
}
