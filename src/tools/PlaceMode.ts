import type { Pointer, PointerMode } from './PointerMode'
import type { Preview } from './Preview'

/** The longest time between the presses of a double click, in milliseconds. */
const doubleClick = 400

/**
 * Takes the place of the next press, whatever lies there. A finger sees what it would get while it
 * slides.
 */
export class PlaceMode implements PointerMode {
  private readonly preview: Preview | null
  /** The press that gave a place before, if any. */
  private readonly before: Pointer | null
  private readonly done: (pointer: Pointer) => void
  drags = false

  constructor(preview: Preview | null, before: Pointer | null, done: (pointer: Pointer) => void) {
    this.preview = preview
    this.before = before
    this.done = done
  }

  /** The second press of a double click means no more than the first. */
  private isSecond({ at, event, reach }: Pointer): boolean {
    const { before } = this
    if (before === null || event.timeStamp - before.event.timeStamp > doubleClick) return false
    return Math.hypot(at.x - before.at.x, at.y - before.at.y) < reach
  }

  down(pointer: Pointer): void {
    this.move(pointer)
    this.drags = pointer.device === 'touch' && this.preview !== null
  }

  move({ at }: Pointer): void {
    this.preview?.moveTo(at)
  }

  press(pointer: Pointer): void {
    if (!this.isSecond(pointer)) this.done(pointer)
  }

  leave(): void {
    this.drags = false
  }
}
