/*
 * Defines the tools that fill areas: inside a border, between a locus and something else, between
 * two borders, or on one side of a line. Those with a fixed order of choices are rows for
 * `sequence` or `pointAndLine`, which run them and call `make` with what was picked. The ring has
 * a course of its own, since its two borders may come in either order and their kinds decide which
 * construction is used.
 */
import type { Construction } from '../editing/constructions/construction'
import {
  couronne,
  couronneCercleLieu,
  couronneCerclePoly,
  couronnePolyLieu,
  couronnePolys,
} from '../editing/constructions/rings'
import { type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { FillStyles } from '../kernel/base/styles'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { CLieuDeBase } from '../objects/display/loci'
import {
  CSurfaceDeuxLieux,
  CSurfaceLieu,
  CSurfaceLieuDeuxPoints,
  CSurfaceLieuDroite,
} from '../objects/display/locusSurfaces'
import {
  CDemiPlan,
  type CSurface,
  CSurfaceArc,
  CSurfaceDisque,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from '../objects/display/surfaces'
import { aCircle, aFullLine, aLocus, anArc, aPoint, aPolygon, either, type Kind } from './kinds'
import { pointAndLine } from './pointAndLine'
import { sequence } from './sequence'
import type { Tool } from './Tool'

const { NPolygone, NCercle, NArc, NLieu } = ObjectNatures
/**
 * The tools that spread `surface` start with this filling, by way of `starts`.
 */
const { transp: styleRemplissage } = FillStyles

/**
 * A construction fits into the table of rings if it takes two borders and yields its surface under
 * the name `ring`, which is what gets its looks afterwards.
 */
type Ring = Construction<
  readonly [CElementGraphique, CElementGraphique],
  { readonly ring: CSurfaceDeuxLieux }
>

/** What all tools for surfaces share. */
const surface = { styles: ['surface'], starts: { styleRemplissage } } as const

/** By the kind of its border: the class of what lies inside. */
const insides: readonly (readonly [NatureMask, ClassOf<CSurface>])[] = [
  [NPolygone, CSurfacePolygone],
  [NCercle, CSurfaceDisque],
  [NArc, CSurfaceSecteurCirculaire],
  [NLieu, CSurfaceLieu],
]

export const inside = sequence({
  ...surface,
  name: 'Surface',
  id: 32866,
  level: 0,
  at: ['Surfaces', 1],
  pick: [[either(aPolygon, aCircle, anArc, aLocus), 'indSurface']],
  // One tool serves four kinds of border; the class is found only here, when the border is known.
  make({ list, styles }, bord: CElementGraphique) {
    // The first row whose kind fits wins. `find` may yield undefined by its type, so the polygon
    // row stands in as a fallback.
    const [, type] = insides.find(([kind]) => bord.estDeNature(kind)) ?? insides[0]
    return create(type, list, { ...styles.surface(), bord })
  },
})

export const surfaceArc = sequence({
  ...surface,
  name: 'SurfaceArc',
  id: 32901,
  level: 2,
  at: ['Surfaces', 2],
  pick: [[anArc, 'indSurfArc']],
  // An arc given to the tool `inside` yields a sector, whereas here the same kind of border yields
  // a `CSurfaceArc`.
  make: ({ list, styles }, bord) => create(CSurfaceArc, list, { ...styles.surface(), bord }),
})

export const surfaceLieuDroite = sequence({
  ...surface,
  name: 'SurfaceLieuDroite',
  id: 32867,
  level: 1,
  at: ['Surfaces', 3],
  pick: [
    [aLocus, 'indSurfLieuDte1'],
    [aFullLine, 'indSurfLieuDte2'],
  ],
  make: ({ list, styles }, bord, droiteAssociee) =>
    create(CSurfaceLieuDroite, list, { ...styles.surface(), bord, droiteAssociee }),
})

export const surface2Lieux = sequence({
  ...surface,
  name: 'Surface2Lieux',
  id: 32871,
  level: 1,
  at: ['Surfaces', 4],
  pick: [
    [aLocus, 'indSurf2Lieux1'],
    [aLocus, 'indSurf2Lieux2'],
  ],
  // The locus picked first becomes `bord`, the other `deuxiemeLieu`.
  make: ({ list, styles }, bord, deuxiemeLieu) =>
    create(CSurfaceDeuxLieux, list, { ...styles.surface(), bord, deuxiemeLieu }),
})

export const surfaceLieu2Pts = sequence({
  ...surface,
  name: 'SurfaceLieu2Pts',
  id: 32872,
  level: 1,
  at: ['Surfaces', 5],
  pick: [
    [aLocus, 'indSurfLieuDte1'],
    [aPoint, 'indSurfLieu2pts2'],
    [aPoint, 'indSurfLieu2pts3'],
  ],
  // The two points are handed on in the order in which they were picked.
  make: ({ list, styles }, bord, point1, point2) =>
    create(CSurfaceLieuDeuxPoints, list, { ...styles.surface(), bord, point1, point2 }),
})

/** By the kinds of two borders, in this order: what draws the ring between them. */
const rings: readonly (readonly [Kind<CElementGraphique>, Kind<CElementGraphique>, Ring])[] = [
  [aCircle, aCircle, couronne],
  [aCircle, aPolygon, couronneCerclePoly],
  [aPolygon, aPolygon, couronnePolys],
  [aCircle, aLocus, couronneCercleLieu],
  [aPolygon, aLocus, couronnePolyLieu],
]

export const ring: Tool = {
  ...surface,
  name: 'Couronne',
  id: 32873,
  level: 0,
  at: ['Surfaces', 6],
  async run(run) {
    const { list, styles } = run
    const border = either(aCircle, aPolygon, aLocus)
    // A locus that is not closed encloses nothing, so it is refused as either border; circles and
    // polygons pass without this check.
    const accepts = (object: CElementGraphique) =>
      !(object instanceof CLieuDeBase) || object.fermeOuNon
    const bord = await run.pick(border, { hint: 'indCour', accepts })
    const deuxiemeLieu = await run.pick(border, { hint: 'indCour2', accepts })
    // The table has each mixed pair in one order only. If a polygon is picked before a circle, the
    // row for circle and polygon fits the swapped order, and the construction still gets the
    // circle first.
    const orders = [
      [bord, deuxiemeLieu],
      [deuxiemeLieu, bord],
    ]
    for (const [first, second, construction] of rings)
      for (const [one, other] of orders)
        if (one.estDeNature(first.mask) && other.estDeNature(second.mask)) {
          const made = run.apply(construction, one, other)
          // The looks are given after the construction has been applied, as it knows nothing of
          // the panel; the return keeps the code below for pairs without a row.
          run.change(made.ring, styles.lightSurface())
          return run.commit([])
        }
    // Two loci match no row of the table and come here. They need no construction: one surface
    // takes both directly, which is why the casts hold.
    const borders = { bord: bord as CLieuDeBase, deuxiemeLieu: deuxiemeLieu as CLieuDeBase }
    await run.addNew(create(CSurfaceDeuxLieux, list, { ...styles.surface(), ...borders }))
    run.commit([])
  },
}

export const demiPlan = pointAndLine({
  name: 'DemiPlan',
  id: 32969,
  level: 2,
  at: ['Surfaces', 7],
  styles: ['surface'],
  hints: ['indDemiPl1', 'indDemiPl1', 'indDemiPl2'],
  // The point comes before the line here, whichever place they have in the record that is created.
  make: ({ list, styles }, pointDemiPlan, bord) =>
    create(CDemiPlan, list, { ...styles.lightSurface(), bord, pointDemiPlan }),
})
