import type { Position } from '../kernel/base/values'

/** A pointer over the figure. */
export interface Pointer {
  /** In figure coordinates. */
  readonly at: Position
  readonly event: PointerEvent
  /** A finger covers what it points at: it gets more tolerance. */
  readonly device: 'mouse' | 'touch'
}

/** What the pointer does to the figure at present. */
export interface PointerMode {
  down(pointer: Pointer): void
  move(pointer: Pointer): void
  up?(pointer: Pointer): void
  /** The pointer has left the figure, or the mode ends. */
  leave?(): void
}
