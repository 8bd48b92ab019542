/*
 * Tools that tie a point or a displayed text of the figure to another object, or untie it again.
 * To link or free a point, a new point of another class is built, takes over the looks of the old
 * one and replaces it in the list; a text only has its pointLie changed. An object has to stand
 * behind what it refers to, so linking first refuses a carrier that is built on the object itself,
 * and a newly linked point is then moved behind its carrier. Nothing is changed before the checks
 * have passed, and a change ends with a commit.
 */
import { reclasseVersFinApres, remplaceObjet } from '../editing/order'
import { select } from '../editing/queries'
import { emportes } from '../editing/remove'
import type { KvxApp } from '../editor/KvxApp'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create, isOfClass, recordOf } from '../kernel/model/record'
import { CPointLiePoint } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { afterName } from './displayTools'
import { aDisplay, aPoint, either } from './kinds'
import { aCarrier, pointOn } from './linkedPoint'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

const { NPointBase, NPointLie, NPointLiePoint, NPointInterieurCercle, NPointInterieurPolygone } =
  ObjectNatures

/** What a point keeps when it becomes a point of another class. */
function looksOf(point: CPt) {
  // The field fixed is left out on purpose of the list: creationLiaison copies it by itself, and
  // only for some carriers.
  const { nom, nomMasque, decX, decY, tailleNom, couleur, motif, masque, marquePourTrace } = point
  return { nom, nomMasque, decX, decY, tailleNom, couleur, motif, masque, marquePourTrace }
}

/** A free point where another one is. */
export const freed = (point: CPt): CPointBase =>
  create(CPointBase, point.listeProprietaire, { ...looksOf(point), x: point.x, y: point.y })

/** A point that stays on another one. */
export const linkedToPoint = (point: CPt, pointAssocie: CPt): CPointLiePoint =>
  create(CPointLiePoint, point.listeProprietaire, { ...looksOf(point), pointAssocie })

/** Puts an object behind what it refers to now, with all that is built on it. */
function follow(list: CListeObjets, object: CElementGraphique, target: CElementGraphique): void {
  // A point at index 3 that now refers to a carrier at index 7 has to move; one at 7 whose carrier
  // is at 3 can stay.
  if (object.index < target.index) reclasseVersFinApres(list, object, target)
}

/** Nothing can be linked to what is built on it. */
async function refuses(run: ToolRun, object: CElementGraphique, carrier: CElementGraphique) {
  // True tells the caller to stop, after the user has been warned. Going on would make two objects
  // depend on each other.
  if (!emportes(run.list, object).includes(carrier)) return false
  await run.warn('OpImp')
  return true
}

export const creationLiaison: Tool = {
  name: 'CreationLiaison',
  id: 32877,
  level: 1,
  at: ['Points', 15],
  once: true,
  async run(run) {
    const { list, app } = run
    const free = select(list, { kind: NPointBase, shown: true }).filter(run.isOwn)
    const point = await run.pick(aPoint, { hint: 'indCrLiaison1', among: free })
    const carrier = await run.pick(either(aCarrier, aPoint), { hint: 'indCrLiaison2' })
    if (await refuses(run, point, carrier)) return
    // The last press chose the carrier, so its position is also where the new point is wanted.
    const linked = pointOn(run, carrier, app.lastPointer, app.dimf)
    // pointOn gave the point the style now chosen for new objects; the old looks overwrite it.
    Object.assign(linked, looksOf(point))
    if (!carrier.estDeNature(aPoint.mask)) linked.fixed = point.fixed
    // The replacement comes first because follow compares the index that the new point has in the
    // list.
    remplaceObjet(list, point, linked)
    follow(list, linked, carrier)
    run.commit([])
  },
}

/** Whether something needs just such a point: what a locus or an animation moves, for instance. */
export function isNeededAsItIs(list: CListeObjets, point: CPt, replacement: CPt): boolean {
  return list.col.some(object =>
    recordOf(object).all.some(({ name, refersTo }) => {
      // A field matters only if the replacement is not of the class it refers to; a field that
      // also takes the replacement is no obstacle, even if it holds the point.
      if (refersTo === undefined || isOfClass(replacement, refersTo)) return false
      // Wrapping and flattening treats a single reference and a list alike: p gives [p], and [p,
      // q] stays [p, q].
      return [(object as unknown as Record<string, unknown>)[name]].flat().includes(point)
    }),
  )
}

export const suppressionLiaison: Tool = {
  name: 'SuppressionLiaison',
  id: 32874,
  level: 1,
  at: ['Points', 16],
  once: true,
  async run(run) {
    const { list } = run
    const kinds = [NPointLie, NPointLiePoint, NPointInterieurCercle, NPointInterieurPolygone]
    const all = kinds.flatMap(kind => select(list, { kind, shown: true }))
    const linked = all.filter(run.isOwn)
    const point = await run.pick(aPoint, { hint: 'indSupLiaison', among: linked })
    // Made before the checks because isNeededAsItIs tests its class; it takes the place of the old
    // point only further down.
    const free = freed(point)
    if (point.estElementFinal) return run.warn('SupLiaisonImp1')
    if (isNeededAsItIs(list, point, free)) return run.warn('SupLiaisonImp2')
    remplaceObjet(list, point, free)
    run.commit([])
  },
}

/**
 * With linked true this gives the texts that have a point, with false those that have none.
 * Availability and choice share it, so both go by the same candidates.
 */
const texts = (app: KvxApp, linked: boolean) =>
  select(app.listePr, { kind: aDisplay.mask, shown: true }).filter(
    text => app.isOwn(text) && !text.estElementFinal && (text.pointLie !== null) === linked,
  )

export const creationLiaisonAff: Tool = {
  name: 'CreationLiaisonAff',
  id: 32878,
  level: 2,
  at: ['Disp', 14],
  once: true,
  available: app => texts(app, false).length > 0,
  async run(run) {
    const among = texts(run.app, false)
    const text = await run.pick(aDisplay, { hint: 'indCrLiaisonAff1', among })
    const pointLie = await run.pick(aPoint, { hint: 'indCrLiaisonAff2' })
    if (await refuses(run, text, pointLie)) return
    // pointLie is written last, so it holds whatever afterName returns.
    run.change(text, { ...afterName({ pointLie }), pointLie })
    run.commit([])
  },
}

export const suppressionLiaisonAff: Tool = {
  name: 'SuppressionLiaisonAff',
  id: 32875,
  level: 2,
  at: ['Disp', 15],
  once: true,
  available: app => texts(app, true).length > 0,
  async run(run) {
    const among = texts(run.app, true)
    run.change(await run.pick(aDisplay, { hint: 'indSupLiaisonAff', among }), { pointLie: null })
    run.commit([])
  },
}
