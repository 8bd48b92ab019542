/** The part of a circle that an arc shows, between the same two directions. */
export const ArcKinds = {
  ArcCercle: 0,
  PetitArc: 1,
  GrandArc: 2,
  ArcDirect: 3,
  ArcIndirect: 4,
} as const

const turn = 2 * Math.PI

/**
 * The signed angle through which an arc runs from its start, counterclockwise on the screen; `v` is
 * the angle at its centre in [-π, π], or a whole turn in the direction of the arc.
 */
export function balayage(kind: number, v: number): number {
  switch (kind) {
    case ArcKinds.GrandArc:
      return v < 0 ? v + turn : v - turn
    case ArcKinds.ArcDirect:
      return v < 0 ? v + turn : v
    case ArcKinds.ArcIndirect:
      return v > 0 ? v - turn : v
    default:
      return v
  }
}
