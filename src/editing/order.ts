import { CalcNatures, NatureMask } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets, UnitLength } from '../kernel/model/CListeObjets'
import {
  addAndDisplayElts,
  displayElts,
  eraseDrawings,
  putOnTop,
  reclassForeignElts,
  refresh,
} from '../kernel/model/listDisplay'
import { creePaneVariables } from '../kernel/model/listFields'
import { determineDependancesCommentaires } from '../kernel/model/listNames'
import { antecedentsOf } from './antecedents'

/** What moves as one: an object, or an applied construction with its header. */
type Unit = readonly CElementBase[]

const headOf = (object: CElementBase): CElementBase => object.impProto ?? object

function unitsOf(objects: readonly CElementBase[]): Unit[] {
  const units: CElementBase[][] = []
  for (const object of objects) {
    const last = units.at(-1)
    if (last !== undefined && headOf(last[0]) === headOf(object)) last.push(object)
    else units.push([object])
  }
  return units
}

const itself = (unit: Unit): Unit => unit
const builtOn = (unit: Unit): Unit =>
  unit.flatMap(object => [headOf(object), ...antecedentsOf(object)])

/**
 * Follows references through units: those that `ask` for one of the objects reached so far are
 * reached too, and lead on to what they `give`.
 */
function reached(
  start: Unit,
  units: readonly Unit[],
  ask: (unit: Unit) => Unit,
  give: (unit: Unit) => Unit,
): ReadonlySet<Unit> {
  const objects = new Set(start)
  const found = new Set<Unit>()
  for (const unit of units) {
    if (!ask(unit).some(object => objects.has(object))) continue
    found.add(unit)
    for (const object of give(unit)) objects.add(object)
  }
  return found
}

/**
 * To be called when the list has changed other than at its end: texts look again for the values that
 * they show, and all lies in the page as when the figure is opened.
 */
export function suitOrdre(list: CListeObjets): void {
  list.updateIndexes()
  determineDependancesCommentaires(list)
  list.initialiseDependances()
  refresh(list)
  const order = [...list.col] as CElementGraphique[]
  addQueue(() => {
    if (!list.documentProprietaire?.svg) return
    const drawings = order.flatMap(({ g, gname }) => [g, gname])
    putOnTop(list, drawings)
    reclassForeignElts(list)
    creePaneVariables(list)
  }, list.id)
}

function range(list: CListeObjets, units: readonly Unit[]): void {
  list.col = units.flat()
  suitOrdre(list)
}

/** Constants and variables at the head of the list, before which nothing is moved. */
const leading = NatureMask.or(CalcNatures.NVariable, CalcNatures.NCalculReelConstant)
const isLeading = ([first]: Unit) => first.estDeNatureCalcul(leading)

/**
 * Moves an object past another one on its way to the start or the end of the list. Objects that it
 * is built on go before it, those that are built on it behind it; all others keep their places, and
 * no applied construction is taken apart. `past` chooses among what it can pass, the nearest first.
 */
function rearrange(
  list: CListeObjets,
  object: CElementBase,
  toStart: boolean,
  past: (others: readonly Unit[]) => Unit | undefined,
): boolean {
  const units = unitsOf(list.col)
  const place = units.findIndex(unit => unit.includes(object))
  const own = units[place]
  const first = units.findIndex(unit => !isLeading(unit))
  const beside = toStart
    ? units.slice(first, Math.max(first, place)).reverse()
    : units.slice(place + 1)
  const along = toStart
    ? reached(builtOn(own), beside, itself, builtOn)
    : reached(own, beside, builtOn, itself)
  const last = past(beside.filter(unit => !along.has(unit)))
  if (last === undefined) return false
  const stretch = beside.slice(0, beside.indexOf(last) + 1)
  const order = [
    ...stretch.filter(unit => !along.has(unit)),
    own,
    ...stretch.filter(unit => along.has(unit)),
  ]
  const start = toStart ? place - stretch.length : place
  range(list, [
    ...units.slice(0, start),
    ...(toStart ? order.reverse() : order),
    ...units.slice(start + order.length),
  ])
  return true
}

/** As near to the start of the list as it can be, with what it is built on. */
export function reclasseVersDebutAvecDependants(list: CListeObjets, object: CElementBase): boolean {
  return rearrange(list, object, true, others => others.at(-1))
}

/** As near to the end of the list as it can be, with what is built on it. */
export function reclasseVersFinAvecDependants(list: CListeObjets, object: CElementBase): boolean {
  return rearrange(list, object, false, others => others.at(-1))
}

/** Before the nearest object that it is not built on. */
export function reclassUpOneStep(list: CListeObjets, object: CElementBase): boolean {
  return rearrange(list, object, true, ([nearest]) => nearest)
}

/** Behind the nearest object that is not built on it. */
export function reclassDownOneStep(list: CListeObjets, object: CElementBase): boolean {
  return rearrange(list, object, false, ([nearest]) => nearest)
}

/** Just before an object that stands before it, but for the first that can be moved. */
export function reclasseVersDebutAvant(
  list: CListeObjets,
  object: CElementBase,
  target: CElementBase,
): boolean {
  const first = list.col.findIndex(other => !other.estDeNatureCalcul(leading))
  if (list.indexOf(target) === first) return false
  return rearrange(list, object, true, others => others.find(unit => unit.includes(target)))
}

/**
 * Just behind an object that stands behind it: also where it has been linked to that, or refers to it
 * in another way from now on.
 */
export function reclasseVersFinApres(
  list: CListeObjets,
  object: CElementBase,
  target: CElementBase,
): boolean {
  return rearrange(list, object, false, others => others.find(unit => unit.includes(target)))
}

/**
 * Makes a length the unit of the figure. What counts in units goes behind it, or it would lag one
 * step behind while the length is dragged. A length that itself follows from such an object cannot
 * be the unit: then the answer is false, and nothing has changed.
 */
export function choisitLongueurUnite(list: CListeObjets, length: UnitLength): boolean {
  const before = list.pointeurLongueurUnite
  list.pointeurLongueurUnite = length
  const units = unitsOf(list.col)
  const place = units.findIndex(unit => unit.includes(length))
  const own = units[place]
  const earlier = units.slice(0, place)
  const users = reached([length], earlier, builtOn, itself)
  if (reached([...users].flat(), [own], builtOn, itself).size > 0) {
    list.pointeurLongueurUnite = before
    return false
  }
  const others = earlier.filter(unit => !users.has(unit))
  range(list, [...others, own, ...users, ...units.slice(place + 1)])
  return true
}

/** Puts a new object at a position of the list and shows it; it goes behind a whole construction. */
export function insereElement(list: CListeObjets, object: CElementBase, position: number): void {
  addAndDisplayElts(list, [object])
  const units = unitsOf(list.col.slice(0, -1))
  let place = 0
  for (let passed = 0; passed < position && place < units.length; place++)
    passed += units[place].length
  range(list, [...units.slice(0, place), [object], ...units.slice(place)])
  if (list.pointeurLongueurUnite === null && object.estDeNatureCalcul(CalcNatures.NMesureLongueur))
    choisitLongueurUnite(list, object as UnitLength)
}

/**
 * Puts an object in the place of another one: whatever was built on that is built on it, and the page
 * knows it by the same id and tag. Where it is built on an object behind it, `reclasseVersFinApres`
 * has to follow.
 */
export function remplaceObjet(
  list: CListeObjets,
  old: CElementGraphique,
  replacement: CElementGraphique,
): void {
  const { id, tag, cbmap, pointerevents, impProto, estElementFinal } = old
  Object.assign(replacement, { id, tag, cbmap, pointerevents, impProto, estElementFinal })
  list.set(list.indexOf(old), replacement)
  list.remplacePoint(old, replacement)
  eraseDrawings(list, [old])
  displayElts(list, [replacement])
  suitOrdre(list)
}
