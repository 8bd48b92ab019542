import type { Position } from '../kernel/base/values'

/** A pointer over the figure. */
export interface Pointer {
  /** In figure coordinates. */
  readonly at: Position
  /** Where it went down last. */
  readonly from: Position
  readonly event: PointerEvent
  readonly device: 'mouse' | 'touch'
  /** How far from it an object is still meant: a finger covers what it points at. */
  readonly reach: number
}

/**
 * What a quick second press at the same place is. Many double-click whatever they press: then it is none.
 * Who is swift can mean it: the next object begins where the last one has ended (`goesOn` of a story), or
 * one thing is taken twice (`again` of a pick). `DoubleClick` tells them apart by their pace.
 */
export type SecondPress = 'none' | 'canBeMeant'

/** What the pointer does to the figure at present. */
export interface PointerMode {
  /** Something goes with the pointer: a finger does not scroll the page meanwhile. */
  readonly drags?: boolean
  /** Without it each press counts. */
  readonly secondPress?: SecondPress
  /** A mouse goes down, or a finger is lifted that has neither scrolled nor pinched the page. */
  press?(pointer: Pointer): void
  down?(pointer: Pointer): void
  move(pointer: Pointer): void
  up?(pointer: Pointer): void
  /** The pointer has left the figure, the system has taken it away, or the mode ends. */
  leave?(): void
}
