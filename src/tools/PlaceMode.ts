import type { Pointer, PointerMode } from './PointerMode'
import type { Preview } from './Preview'

/**
 * Takes the place of the next press, whatever lies there. A finger sees what it would get while it
 * slides.
 */
export class PlaceMode implements PointerMode {
  readonly secondPress = 'none'
  private readonly preview: Preview | null
  private readonly done: (pointer: Pointer) => void
  drags = false

  constructor(preview: Preview | null, done: (pointer: Pointer) => void) {
    this.preview = preview
    this.done = done
  }

  down(pointer: Pointer): void {
    this.move(pointer)
    this.drags = pointer.device === 'touch' && this.preview !== null
  }

  move({ at }: Pointer): void {
    this.preview?.moveTo(at)
  }

  press(pointer: Pointer): void {
    this.done(pointer)
  }

  leave(): void {
    this.drags = false
  }
}
