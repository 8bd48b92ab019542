import { ObjectNatures } from '../kernel/base/kinds'
import type { Position, WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { CPointLie } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { recordedIn } from './antecedents'
import { coincideAvec, isIsomTo } from './coincidence'
import { appartientParDefinition } from './incidence'
import { getMacroPourConst, isIso, pointsNommants, requiredName } from './solution'

const { NTtPoint, NTteDroite } = ObjectNatures

/**
 * A right answer still fits after the figure has moved, but for rounding. Moves of whole pixels let a
 * wrong one be found out, and stay small enough for the figure to keep its shape.
 */
const tolerance = 1e-6
const moves = 3
const farthest = 5

/** Where a point that can be dragged is, on its object if it is held on one. */
export type Place = Position | number

type Mobile = CPointBase | CPointLie

export const isMobile = (object: CElementBase): object is Mobile =>
  object instanceof CPointBase || object instanceof CPointLie

export const placeOf = (point: Mobile): Place =>
  point instanceof CPointLie ? point.abscisse : { x: point.x, y: point.y }

function putAt(point: CElementBase, place: Place | undefined): void {
  if (place === undefined) return
  if (typeof place === 'number') (point as CPointLie).donneAbscisse(place)
  else (point as CPointBase).placeEn(place.x, place.y)
}

/** From a fifth of a distance to all of it, to one side or the other. */
const someOf = (distance: number) =>
  distance * (0.2 + 0.8 * Math.random()) * (Math.random() < 0.5 ? -1 : 1)

/** Whether a pupil's object is what was wanted; a point to be chosen freely is right anywhere. */
function answers(object: CElementBase, target: CElementBase): boolean {
  if (target instanceof CPointBase) return object.existe && object.estDeNature(NTtPoint)
  if (!(target instanceof CPointLie)) return coincideAvec(object, target, tolerance)
  const [[wanted], [holder]] = [recordedIn(target), recordedIn(object)]
  const isHeld = object.existe && object instanceof CPointLie
  return isHeld && (holder === wanted || coincideAvec(holder, wanted, tolerance))
}

/** The answer to an exercise: a figure of its own, which is moved to see whether it holds. */
class Answer {
  private readonly list: CListeObjets
  private readonly dimf: WindowSize
  /** Where the pupil's objects begin. */
  private readonly first: number
  /** What the pupil has taken for each wanted point that can be chosen. */
  private readonly choices = new Map<Mobile, CElementBase>()

  constructor(list: CListeObjets, dimf: WindowSize, first: number) {
    this.list = list
    this.dimf = dimf
    this.first = first
  }

  /** The pupil's objects that fit what is wanted, and its name. */
  private answersTo(target: CElementBase): readonly CElementBase[] {
    const name = requiredName(target)
    return this.list.col
      .slice(this.first)
      .filter(object => answers(object, target) && (name === '' || requiredName(object) === name))
  }

  has(target: CElementBase): boolean {
    const found = this.answersTo(target)
    return isMobile(target)
      ? found.includes(this.choices.get(target) as CElementBase)
      : found.length > 0
  }

  /** Puts wanted points where the pupil has chosen them, for the sake of what is built on them. */
  adopt(targets: readonly CElementBase[]): void {
    for (const target of targets.filter(isMobile).sort((a, b) => a.index - b.index)) {
      const taken = new Set(this.choices.values())
      const left = this.answersTo(target).filter(object => !taken.has(object))
      const choice = left.find(isMobile) ?? left[0]
      if (choice === undefined) continue
      this.choices.set(target, choice)
      this.compute()
    }
  }

  isChoice(point: Mobile): boolean {
    return [...this.choices.values()].includes(point)
  }

  hasAlike(target: CElementBase): boolean {
    if (this.list.col.slice(this.first).some(object => isIsomTo(object, target, tolerance)))
      return true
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
      const { x, y } = choice as CPt
      this.put(target, x, y)
      list.positionne(false, dimf)
    }
  }

  private put(point: Mobile, x: number, y: number): void {
    if (point instanceof CPointLie) point.deplaceVers(this.dimf, x, y)
    else point.placeEn(x, y)
  }

  /** Moves points a little; less, where something that is wanted would not exist. */
  move(points: readonly Mobile[], targets: readonly CElementBase[]): void {
    const places = points.map(placeOf)
    for (let most = farthest; most > 0.01; most /= 2) {
      for (const point of points) this.put(point, point.x + someOf(most), point.y + someOf(most))
      this.compute()
      if (targets.every(({ existe }) => existe)) return
      points.forEach((point, k) => {
        putAt(point, places[k])
      })
    }
    this.compute()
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
  const targets = macro.listeAssociee
  const answer = new Answer(list, dimf, first)
  const isRight = () =>
    targets.every(target => (isIso(macro) ? answer.hasAlike(target) : answer.has(target)))
  if (targets.some(({ existe }) => !existe)) {
    // Dragged so far that nothing is wanted any longer, the figure tells nothing about the answer.
    for (const [index, place] of start) putAt(list.col[index], place)
    answer.compute()
  }
  answer.adopt(targets)
  if (!isRight()) return false
  const isGiven = (point: Mobile) => point.index < first && targets.some(one => one.depDe(point))
  const points = list.col
    .filter(isMobile)
    .filter(point => isIso(macro) || isGiven(point) || answer.isChoice(point))
  for (let k = 0; k < moves; k++) {
    answer.move(points, targets)
    if (!isRight()) return false
  }
  return true
}
