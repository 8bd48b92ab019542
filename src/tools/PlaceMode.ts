import type { Position } from '../kernel/base/values'
import type { Pointer, PointerMode } from './PointerMode'

/** Takes the place of the next press, whatever lies there. */
export class PlaceMode implements PointerMode {
  private readonly done: (at: Position) => void

  constructor(done: (at: Position) => void) {
    this.done = done
  }

  down({ at }: Pointer): void {
    this.done(at)
  }

  move(): void {}
}
