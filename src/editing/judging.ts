import { ObjectNatures } from '../kernel/base/kinds'
import { type Position, WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CLieuDeBase } from '../objects/display/loci'
import { CPointLie } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import type { CMacroApparition } from '../objects/macros/showMacros'
import { recordedIn } from './antecedents'
import { coincideAvec, isIsomTo } from './coincidence'
import { appartientParDefinition } from './incidence'
import { getMacroPourConst, isIso, pointsNommants, requiredName } from './solution'

const { NTtPoint, NTteDroite, NTtObj, NAffLieAPoint } = ObjectNatures

/**
 * A right answer still fits after the figure has moved, but for rounding. Large moves let a wrong one be
 * found out, but can turn a flat triangle over: then small ones tell. They are parts of the figure's
 * size, however it is zoomed.
 */
const tolerance = 1e-7
const moves = 5
const sizes = [1 / 60, 1 / 600]
/** How many other moves are tried where one makes something vanish, such as a meet of circles. */
const mostMoves = 10
/** How many ways are tried to match the points that the pupil may choose. */
const mostTries = 2000

/** Where a point that can be dragged is, on its object if it is held on one. */
export type Place = Position | number

type Mobile = CPointBase | CPointLie

export const isMobile = (object: CElementBase): object is Mobile =>
  object instanceof CPointBase || object instanceof CPointLie

export const placeOf = (point: Mobile): Place =>
  point instanceof CPointLie ? point.abscisse : { x: point.x, y: point.y }

function putAt(point: CElementBase, place: Place): void {
  if (typeof place === 'number') (point as CPointLie).donneAbscisse(place)
  else (point as CPointBase).placeEn(place.x, place.y)
}

/** From a fifth of a distance to all of it, to one side or the other. */
const someOf = (distance: number) =>
  distance * (0.2 + 0.8 * Math.random()) * (Math.random() < 0.5 ? -1 : 1)

/** A place near one where a point was; a point at the end of its object turns back. */
function besides(point: Mobile, from: Place, part: number, size: number): Place {
  if (typeof from !== 'number')
    return { x: from.x + someOf(part * size), y: from.y + someOf(part * size) }
  const ends = [point.abscisseMinimale(), point.abscisseMaximale()]
  const [least, most] = [Math.min(...ends), Math.max(...ends)]
  const step = someOf(part) * (most - least)
  return from + step >= least && from + step <= most ? from + step : from - step
}

const spread = (numbers: readonly number[]) => Math.max(...numbers) - Math.min(...numbers)

/** What is constructed counts outside the window too. */
const everywhere = Object.assign(new WindowSize(0, 0), { dansFenetre: () => true })

const holderOf = (point: CElementBase) => recordedIn(point)[0]

/** Puts a wanted point that can be chosen where the pupil has chosen it. */
function follow(target: Mobile, choice: CPt): void {
  const isOnSame = choice instanceof CPointLie && holderOf(choice) === holderOf(target)
  if (target instanceof CPointBase) target.placeEn(choice.x, choice.y)
  else if (isOnSame) target.donneAbscisse(choice.abscisse)
  else target.deplaceVers(everywhere, choice.x, choice.y)
}

/** Whether an object bears the name that is asked for, if one is. */
function hasName(object: CElementBase, target: CElementBase): boolean {
  const name = requiredName(target)
  return name === '' || requiredName(object) === name
}

/** Fine enough for the smallest move of a curve to be seen. */
const leastSamples = 500

/** Draws all curves as finely as the finest: equal ones then go through the same places. */
function refine(list: CListeObjets): void {
  const curves = list.col
    .filter(object => object instanceof CLieuDeBase)
    .filter(({ existe }) => existe)
  const finest = Math.max(leastSamples, ...curves.map(({ nombreDePoints }) => nombreDePoints))
  for (const curve of curves) curve.nombreDePoints = finest
}

/** The answer to an exercise: a figure of its own, which is moved to see whether it holds. */
class Answer {
  private readonly list: CListeObjets
  private readonly dimf: WindowSize
  /** Where the pupil's objects begin. */
  private readonly first: number
  private readonly targets: readonly CElementBase[]
  private readonly iso: boolean
  /** What the pupil has taken for each wanted point that can be chosen. */
  private readonly choices = new Map<Mobile, CPt>()
  private tries = 0

  constructor(list: CListeObjets, dimf: WindowSize, first: number, macro: CMacroApparition) {
    this.list = list
    this.dimf = dimf
    this.first = first
    this.targets = [...macro.listeAssociee].sort((a, b) => a.index - b.index)
    this.iso = isIso(macro)
  }

  /** What the pupil has made; steps of constructions that were applied on the way are nothing to see. */
  private get built(): readonly CElementBase[] {
    const own = this.list.col.slice(this.first)
    return own.filter(object => object.existe && !object.estElementIntermediaire())
  }

  /** Whether it is right with some choice of the wanted points, from the target at `k` on. */
  isRight(k = 0): boolean {
    const target = this.targets[k]
    if (target === undefined) return this.holds()
    if (this.iso || !isMobile(target)) return this.has(target) && this.isRight(k + 1)
    const taken = new Set<CElementBase>(this.choices.values())
    const points = this.built.filter(
      object => object.estDeNature(NTtPoint) && !taken.has(object) && hasName(object, target),
    ) as CPt[]
    for (const choice of points) {
      if (++this.tries > mostTries) break
      this.choices.set(target, choice)
      this.compute()
      if (this.has(target) && this.isRight(k + 1)) return true
    }
    this.choices.delete(target)
    return false
  }

  /** Whether something that the pupil has built is what was wanted, as the figure is now. */
  private has(target: CElementBase): boolean {
    if (this.iso) return this.hasAlike(target)
    const choice = this.choices.get(target as Mobile)
    if (choice === undefined)
      return this.built.some(
        object => coincideAvec(object, target, tolerance) && hasName(object, target),
      )
    if (!choice.existe || target instanceof CPointBase) return choice.existe
    // A point of the pupil's own copy of the object is right, and so is one constructed on it.
    const isHeld = choice instanceof CPointLie
    return (
      (isHeld && coincideAvec(holderOf(choice), holderOf(target), tolerance)) ||
      coincideAvec(choice, target, tolerance)
    )
  }

  private hasAlike(target: CElementBase): boolean {
    if (this.built.some(object => isIsomTo(object, target, tolerance))) return true
    const polygon = target instanceof CPolygone ? this.drawnBySides(target) : null
    return polygon !== null && isIsomTo(polygon, target, tolerance)
  }

  /** What the pupil, who sees no hidden object that was given, can mean. */
  private get seen(): readonly CElementGraphique[] {
    const { list, first } = this
    return (list.col as CElementGraphique[]).filter(({ masque }, i) => i >= first || !masque)
  }

  /** The polygon of the same names, where lines join each of its points to the next. */
  private drawnBySides(target: CPolygone): CPolygone | null {
    const { list, seen } = this
    const found = pointsNommants(target).map(({ nom }) =>
      seen.find(object => object.estDeNature(NTtPoint) && object.nom === nom),
    )
    if (found.includes(undefined)) return null
    const colPoints = [...found, found[0]] as CPt[]
    const lines = seen.filter(object => object.estDeNature(NTteDroite))
    const joined = colPoints
      .slice(1)
      .every((point, k) =>
        lines.some(line => [point, colPoints[k]].every(end => appartientParDefinition(end, line))),
      )
    if (!joined) return null
    const polygon = create(CPolygone, list, { colPoints })
    polygon.positionne()
    return polygon
  }

  compute(): void {
    const { list, dimf } = this
    list.positionne(false, dimf)
    for (const [target, choice] of this.choices) {
      follow(target, choice)
      list.positionne(false, dimf)
    }
  }

  /**
   * The points that move: the pupil's own, and the given ones that move what is wanted together with
   * something to be seen. Lengths that only the statement tells stay as they are.
   */
  private get moving(): readonly Mobile[] {
    const { first, list, seen, targets } = this
    const drawn = seen.filter(
      one => one.index < first && one.estDeNature(NTtObj) && !one.estDeNature(NAffLieAPoint),
    )
    const matters = (point: Mobile) =>
      [targets, drawn].every(objects => objects.some(object => object.depDe(point)))
    return list.col.filter(isMobile).filter(point => point.index >= first || matters(point))
  }

  /** Whether the answer fits as well after the figure has moved. */
  private holds(): boolean {
    const { built, dimf, moving, targets } = this
    const places = moving.map(point => [point, placeOf(point)] as const)
    const size = Math.max(spread(moving.map(({ x }) => x)), spread(moving.map(({ y }) => y)))
    const exist = (objects: readonly CElementBase[]) => objects.every(({ existe }) => existe)
    let isTried = false
    const fitsElsewhere = (part: number, more = mostMoves): boolean => {
      for (const [point, place] of places) putAt(point, besides(point, place, part, size || dimf.x))
      this.compute()
      const isWanted = exist(targets)
      isTried ||= isWanted
      if (isWanted && targets.every(target => this.has(target))) return true
      return more > 0 && !(isWanted && exist(built)) && fitsElsewhere(part, more - 1)
    }
    const fits = sizes.some(part => Array.from({ length: moves }).every(() => fitsElsewhere(part)))
    for (const [point, place] of places) putAt(point, place)
    this.compute()
    // What is wanted only as the figure stands cannot be tried elsewhere.
    return fits || !isTried
  }
}

/**
 * Whether the pupil, whose objects begin at `first`, has constructed all that was wanted. It must fit
 * as the figure is and after moves, so that what was placed by eye does not count. The list is a copy
 * that nobody sees; `start` tells where the given points stood at first.
 */
export function validateAnswer(
  list: CListeObjets,
  dimf: WindowSize,
  first: number,
  start: ReadonlyMap<number, Place>,
): boolean {
  const macro = getMacroPourConst(list)
  if (macro === null) return false
  const answer = new Answer(list, dimf, first, macro)
  refine(list)
  answer.compute()
  if (answer.isRight()) return true
  // Dragged about, a figure can have lost what was wanted, or what it was constructed with.
  for (const [index, place] of start) putAt(list.col[index], place)
  answer.compute()
  return answer.isRight()
}
