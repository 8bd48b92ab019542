/** How the abscissa of a point runs along a circular object, see `positionSurArc`. */
export const ArcKinds = {
  ArcCercle: 0,
  PetitArc: 1,
  GrandArc: 2,
  ArcDirect: 3,
  ArcIndirect: 4,
} as const
