/*
 * Adds the points where two picked lines, circles or arcs meet, and exports the builders of such
 * points. Two straight lines have one meet; as soon as a circle takes part, a pair object works
 * out both places and points refer to it by index 1 or 2. Provisional meets are positioned first,
 * to learn whether the objects cross and which meets the figure already has. Then missing points
 * are added and hidden ones revealed.
 */
import { pointAtMeet } from '../editing/incidence'
import { ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import type { CCercle } from '../objects/geometry/circles'
import {
  CAutrePointIntersectionCercles,
  CAutrePointIntersectionDroiteCercle,
  type CBipoint,
  CIntCercleCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from '../objects/geometry/intersections'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { aCircle, anArc, aStraight, either } from './kinds'
import type { Workshop } from './sequence'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

const isStraight = (object: CElementGraphique): object is CDroiteAncetre =>
  object.estDeNature(ObjectNatures.NTteDroite)

export const straightMeet = (
  { list, styles }: Workshop,
  droite1: CDroiteAncetre,
  droite2: CDroiteAncetre,
) => create(CIntDroiteDroite, list, { ...styles.point(), droite1, droite2 })

/** The two meets of a line and a circle, or of two circles. */
export function pairOfMeets(
  { list }: Workshop,
  a: CElementGraphique,
  b: CElementGraphique,
): CBipoint {
  // The order of picking does not matter with a line and a circle: the line is sought on either
  // side. Two straight lines must not come here, as the second would be taken for a circle.
  const line = isStraight(a) ? a : isStraight(b) ? b : null
  const pair =
    line === null
      ? create(CIntCercleCercle, list, { c1: a as CCercle, c2: b as CCercle })
      : create(CIntDroiteCercle, list, { d: line, c: (line === a ? b : a) as CCercle })
  // Positioned at once, because callers read `existe`, `point1` and `point2` straight away.
  pair.positionne()
  return pair
}

/** The meet of a pair that is not the one that the figure has. */
export function otherMeet({ list, styles }: Workshop, pair: CBipoint, pointExclu: CPt): CPt {
  const look = { ...styles.point(), pointExclu }
  return pair instanceof CIntDroiteCercle
    ? create(CAutrePointIntersectionDroiteCercle, list, { ...look, c: pair.c, d: pair.d })
    : create(CAutrePointIntersectionCercles, list, {
        ...look,
        c1: (pair as CIntCercleCercle).c1,
        c2: (pair as CIntCercleCercle).c2,
      })
}

/** Whether two objects meet where both are drawn. */
function cross(w: Workshop, a: CElementGraphique, b: CElementGraphique): boolean {
  if (!isStraight(a) || !isStraight(b)) return pairOfMeets(w, a, b).existe
  const meet = straightMeet(w, a, b)
  // The meet must be positioned before `existe` can be read; it is not added to the figure.
  meet.positionne(false, w.list.documentProprietaire?.dimf as never)
  return meet.existe
}

/** Adds the meets of two objects that the figure does not have. */
async function addMeets(
  run: ToolRun,
  a: CElementGraphique,
  b: CElementGraphique,
  press: Position,
): Promise<void> {
  const { list, styles, app } = run
  if (!cross(run, a, b)) {
    await run.warn('ch109')
    return
  }
  if (isStraight(a) && isStraight(b)) {
    const meet = straightMeet(run, a, b)
    meet.positionne(false, app.dimf)
    // Three outcomes: no point there yet, so the meet is added; a hidden one, which is revealed;
    // or a visible one, which leaves nothing to do but warn.
    const found = pointAtMeet(list, meet, a, b)
    if (found === null) run.add(meet)
    else if (found.masque) run.reveal(found, styles.point())
    else {
      await run.warn('ch6')
      return
    }
    run.commit()
    return
  }
  let ptBipoint = pairOfMeets(run, a, b)
  // A place can be null when the pair has just one meet, so one existing point may already be all
  // there is.
  const places = [ptBipoint.point1, ptBipoint.point2].filter(place => place !== null)
  const there = places.map(place => pointAtMeet(list, place, a, b)).filter(point => point !== null)
  const hidden = there.filter(({ masque }) => masque)
  if (there.length === places.length && hidden.length === 0) {
    await run.warn('ch6')
    return
  }
  // Hidden points are revealed even if another meet is still missing and gets added below.
  for (const point of hidden) run.reveal(point, styles.point())
  if (there.length === places.length) {
    run.commit()
    return
  }
  // One of two meets exists, so the new point is defined as the one that is not it.
  if (there.length === 1) {
    run.add(otherMeet(run, ptBipoint, there[0]))
    run.commit()
    return
  }
  const distance = (place: Position | null) =>
    place === null ? Number.POSITIVE_INFINITY : Math.hypot(place.x - press.x, place.y - press.y)
  // A missing place is infinitely far, so it loses to a real one; at equal distances the second is
  // taken.
  let nearer = distance(ptBipoint.point1) < distance(ptBipoint.point2) ? 1 : 2
  // Circles that come to touch keep only their first meet: that is the one that was pressed.
  if (nearer === 2 && !isStraight(a) && !isStraight(b)) {
    // Exchanging the circles exchanges the two meets, so the pressed one becomes number 1.
    ptBipoint = pairOfMeets(run, b, a)
    nearer = 1
  }
  // The pair goes in before the two points that refer to it.
  run.add(ptBipoint)
  // The nearer one comes last, and is named first.
  const points = [3 - nearer, nearer].map(indiceDansBipoint =>
    run.add(create(CPointLieBipoint, list, { ...styles.point(), indiceDansBipoint, ptBipoint })),
  )
  run.commit(points.reverse())
}

/** By one press where two objects cross, or on one after the other. */
export const int: Tool = {
  name: 'Int',
  id: 32805,
  level: 0,
  at: ['Points', 2],
  styles: ['point'],
  async run(run) {
    const lines = either(aStraight, aCircle, anArc)
    const together = (a: CElementGraphique, b: CElementGraphique) => cross(run, a, b)
    const picked = [...(await run.pickTogether(lines, { hint: 'indInt', together }))]
    if (picked.length < 2) picked.push(await run.pick(lines, { hint: 'indInt2' }))
    // The pointer is read after the last pick, so with two presses the second one decides which
    // meet is nearer.
    await addMeets(run, picked[0], picked[1], run.app.lastPointer)
  },
}
