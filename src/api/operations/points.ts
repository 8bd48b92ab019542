/*
 * Operations that add points: free, given by coordinates, sliding on a carrier, or at the meets of
 * lines and circles; two more find a point and tell its position. Option readers deliver checked
 * objects, `placeOf` turns the given coordinates into a place of the figure, and the builders
 * return points for `op` to finish. A sliding point is created on its carrier first and then moved
 * by `slide`. Meets with a circle come as a pair, and `meets` decides whether one of them is
 * already there.
 */
import { pointAtMeet } from '../../editing/incidence'
import { ObjectNatures } from '../../kernel/base/kinds'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { getPointByName } from '../../kernel/model/listNames'
import { create } from '../../kernel/model/record'
import { CPointDansRepere, CPointParAffixe } from '../../objects/geometry/derivedPoints'
import { CPointLieBipoint } from '../../objects/geometry/intersections'
import { CPointLieCercle, CPointLieDroite } from '../../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../../objects/geometry/points'
import { CPointLieLieuParPtLie } from '../../objects/geometry/pointsOnLoci'
import { otherMeet, pairOfMeets, straightMeet } from '../../tools/meetTools'
import { milieu } from '../../tools/pointTools'
import { does, type Operation, op, plain, point, type Site } from '../operation'
import { placeOf } from '../places'

/**
 * The look options of a point, plus the frame in which its coordinates count.
 */
const inFrame = `${point} rep`
/**
 * With 'orFigure', a figure without a frame is accepted and its own coordinates count; 'needed' is
 * for points that keep a frame as part of their definition.
 */
const orFigure = { frame: 'orFigure' } as const
const needed = { frame: 'needed' } as const

/** Lets a point slide on its carrier to the place nearest to a given one. */
function slide<T extends CPt>(
  { scene }: Site,
  point: T,
  at: { x: number; y: number },
  told: string,
): T {
  // `deplaceVers` tells whether the carrier has a place to offer. On failure the error is thrown
  // before the new point is returned, so the caller gets no point without a place.
  if (!point.deplaceVers(scene.doc.dimf, at.x, at.y)) throw new Error(told)
  return point
}

interface Names {
  readonly name2?: string
  readonly tag2?: string
  readonly smartIntersect?: boolean
}

/** The two meets of objects of which one is a circle; one that the figure has is found again. */
function meets(
  site: Site,
  a: CElementGraphique,
  b: CElementGraphique,
  { name2 = '', tag2 = '', smartIntersect = true }: Names,
): readonly CPt[] {
  // Both meets are computed as one pair object, and the two points only refer to it by index 1 or
  // 2.
  const { list, styles } = site
  const ptBipoint = pairOfMeets(site, a, b)
  if (smartIntersect) {
    // A meet without a place is null and is left out: it can neither be found again nor count as
    // missing.
    const places = [ptBipoint.point1, ptBipoint.point2].filter(place => place !== null)
    const there = places
      .map(place => pointAtMeet(list, place, a, b))
      .filter(found => found !== null)
    // Every meet that has a place has its point already, so there is nothing to add. The test for
    // `places.length > 0` matters: with no meet at present, 0 equals 0, and the call would be
    // refused.
    if (places.length > 0 && there.length === places.length)
      throw new TypeError('This intersection already exists')
    // Two places, one of them taken: only the missing point is made, and it comes first in the
    // result, before the one found. Here `ptBipoint` is not added by this function but handed to
    // `otherMeet`.
    if (there.length === 1) return [otherMeet(site, ptBipoint, there[0]), there[0]]
  }
  // The pair goes in before the points built on it. This path serves two new meets, none at
  // present, or `smartIntersect` set to false, where no search takes place.
  site.add(ptBipoint)
  const look = styles.point()
  return [
    create(CPointLieBipoint, list, { ...look, ptBipoint, indiceDansBipoint: 1 }),
    create(CPointLieBipoint, list, {
      ...look,
      ptBipoint,
      indiceDansBipoint: 2,
      nom: name2,
      tag: tag2,
    }),
  ]
}

export const pointOperations = {
  addFreePoint: op(
    'x y',
    inFrame,
    ({ list, styles }, options) => {
      // A free point does not follow a formula, so strings are refused here, though the reader of
      // `x` and `y` accepts them; `addPointXY` is the one that takes them.
      if (typeof options.x.given === 'string' || typeof options.y.given === 'string')
        throw new Error('Options x and y of addFreePoint must be numbers, not strings')
      return create(CPointBase, list, { ...styles.point(), ...placeOf(options) })
    },
    orFigure,
  ),
  addPointXY: op(
    'x y',
    inFrame,
    ({ list, styles }, { x, y, rep }) => {
      if (!rep) throw new Error('The figure has no frame')
      // Uses `value` and not `given`: these coordinates may be formulas, and the point is defined
      // by them within the frame.
      const [abs, ord] = [x.value, y.value]
      return create(CPointDansRepere, list, { ...styles.point(), rep, abs, ord })
    },
    needed,
  ),
  addPointZ: op(
    'z',
    point,
    ({ list, styles }, { z, rep }) => {
      if (!rep) throw new Error('The figure has no frame')
      // The reader of `z` reads it as a complex amount, hence `complex` here instead of `value`.
      return create(CPointParAffixe, list, { ...styles.point(), rep, affixe: z.complex })
    },
    needed,
  ),
  addMidpoint: op('a b', point, (site, { a, b }) => milieu.make(site, a, b)),
  addLinkedPointCircle: op(
    'c x y',
    inFrame,
    (site, { c: cercleLie, ...options }) => {
      const at = placeOf(options)
      // From the center all points of the circle are equally far away, so no nearest place exists.
      if (at.x === cercleLie.centreX && at.y === cercleLie.centreY)
        throw new Error('A point linked to a circle cannot start at its center')
      const found = create(CPointLieCercle, site.list, { ...site.styles.point(), cercleLie })
      return slide(site, found, at, 'A point linked to a circle cannot start here')
    },
    orFigure,
  ),
  addLinkedPointLine: op(
    'd x y',
    inFrame,
    (site, { d: droiteLiee, ...options }) => {
      const found = create(CPointLieDroite, site.list, { ...site.styles.point(), droiteLiee })
      const told = 'A point linked to a line cannot start here'
      return slide(site, found, placeOf(options), told)
    },
    orFigure,
  ),
  addLinkedPointLocus: op(
    'elt x y',
    inFrame,
    (site, { elt: lieuAssocie, ...options }) => {
      // Any drawn object passes the reader of `elt`; the restriction to loci is made here, before
      // the point is created.
      if (!lieuAssocie.estDeNature(ObjectNatures.NLieu))
        throw new Error(
          'Error in addLinkedPointLocus: the object given as elt is not a point locus',
        )
      const definition = { ...site.styles.point(), lieuAssocie }
      const found = create(CPointLieLieuParPtLie, site.list, definition as object)
      const told = 'A point linked to a locus cannot start here'
      return slide(site, found, placeOf(options), told)
    },
    orFigure,
  ),
  getPointByName: plain(({ list }, name) => {
    // Anything but a string counts as not found, so it ends in the same error as an unknown name.
    const found = typeof name === 'string' ? getPointByName(list, name) : null
    if (found !== null) return found
    throw new Error('The argument of getPointByName must be the name or tag of an existing point')
  }, 'value'),
  getPointPosition: does(
    'a',
    'rep',
    (_, { a, rep }) => {
      // A point without a place, such as the meet of parallel lines, gives NaN for both
      // coordinates instead of an error.
      if (!a.aUnePlace()) return { x: Number.NaN, y: Number.NaN }
      // `rep` is absent if the figure has no frame or the call sets `absCoord`; the position is
      // then told in the figure's own coordinates.
      return rep ? a.coordonneesDans(rep) : { x: a.x, y: a.y }
    },
    { ...orFigure, gives: 'value' },
  ),
  addIntLineLine: op('d d2', point, (site, { d, d2 }) => {
    const meet = straightMeet(site, d, d2)
    // The name of the new point starts without an offset.
    return Object.assign(meet, { decX: 0, decY: 0 })
  }),
  addIntLineCircle: op('d c', 'name name2 color pointStyle', (site, { d, c, ...names }) =>
    meets(site, d, c, names),
  ),
  addIntCircleCircle: op('c c2', 'name name2 color pointStyle', (site, { c, c2, ...names }) =>
    meets(site, c, c2, names),
  ),
} satisfies Record<string, Operation>
