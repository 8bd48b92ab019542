import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CLongueur } from '../calculation/objects/measures'
import { CalcNatures, NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create, referencedObjects } from '../kernel/model/record'
import { CLieuDeBase } from '../objects/display/loci'
import { CPointLieBipoint } from '../objects/geometry/intersections'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import type { CMacroApparition } from '../objects/macros/showMacros'
import { antecedentsOf } from './antecedents'
import { type Beginning, putBackToStart } from './beginning'
import { coincideAvec, coincidence, type Gaps, isIsomTo } from './coincidence'
import { closeGaps } from './fitting'
import { beside, isMobile, type Place, placeAt, placeOf, putAt } from './freedom'
import { appartientParDefinition } from './incidence'
import { isOpen } from './reserved'
import { getMacroPourConst, isIso, pointsNommants, requiredName } from './solution'

const { NTtPoint, NTteDroite, NTtObj, NAffLieAPoint, NMacro, NPointMobile, NPointBaseEnt } =
  ObjectNatures

/** In pixels: a right answer still fits after the figure has moved, but for rounding. */
const exact = 1e-7
/** Where a function is greatest is found to half the digits that other numbers have. */
const approximate = 1e-4
const searches = NatureMask.or(
  CalcNatures.NSolutionEquation,
  CalcNatures.NMaximumFonction,
  CalcNatures.NMinimumFonction,
  CalcNatures.NIntegrale,
)
/**
 * Large moves let a wrong answer be found out, but can turn a flat triangle over: then small ones tell.
 * They are parts of the figure's size, however it is zoomed.
 */
const moves = 5
const sizes = [1 / 60, 1 / 600]
/** How many other moves are tried where one makes something vanish, such as a meet of circles. */
const mostMoves = 10
/** How many ways are tried to find what was wanted among what the pupil has built. */
const mostTries = 50_000
const otherStarts = 10

const spread = (numbers: readonly number[]) => Math.max(...numbers) - Math.min(...numbers)

/** What is constructed counts outside the window too. */
const everywhere = Object.assign(new WindowSize(0, 0), { dansFenetre: () => true })

/** Whether an object bears the name that is asked for, if one is. */
function hasName(object: CElementBase, target: CElementBase): boolean {
  const name = requiredName(target)
  return name === '' || requiredName(object) === name
}

/** Points that are put somewhere by eye. What lies on a grid has whole coordinates, as if they were typed. */
export const isByEye = (object: CElementBase): object is CPt =>
  object.estDeNature(NPointMobile) && !object.estDeNature(NPointBaseEnt)

/**
 * Those that can be dragged. Steps of constructions stay where these put them: those of the sign at a curve's
 * end can be millions of pixels away.
 */
const isHandle = (object: CElementBase): object is CPt =>
  !object.estElementIntermediaire() && isByEye(object)

/** A second meet that nobody has named or used: out of sight, it was not hidden with the first. */
function isLeftOver(point: CElementBase, hidden: ReadonlySet<number>): boolean {
  if (!(point instanceof CPointLieBipoint) || point.nom !== '') return false
  const { col } = point.listeProprietaire
  const isHiddenTwin = (one: CElementBase) =>
    one instanceof CPointLieBipoint && one.ptBipoint === point.ptBipoint && hidden.has(one.index)
  return col.some(isHiddenTwin) && !col.some(one => one !== point && one.depDe(point))
}

/** Some objects with all that they are built on as drawings, and not by a number of the figure that it sets. */
function foundationsOf(objects: readonly CElementBase[]): ReadonlySet<CElementBase> {
  const found = new Set(objects)
  const isValue = (one: CElementBase) =>
    !one.estDeNature(NTtObj) && !one.estElementIntermediaire() && one.getNom() !== ''
  // What is added on the way is looked at too.
  for (const object of found)
    for (const one of antecedentsOf(object)) if (!isValue(one)) found.add(one)
  return found
}

const shuffled = (count: number): readonly number[] => {
  const random = Array.from({ length: count }, Math.random)
  return random.map(one => random.filter(other => other < one).length)
}

/** What the pupil has built for something wanted, and in which way it can be that. */
interface Match {
  readonly target: CElementBase
  readonly answer: CElementBase
  readonly way: number
}

/**
 * The answer to an exercise: a figure of its own, which is moved to see whether it holds. What the
 * teacher has chosen freely goes where the pupil has chosen it.
 */
class Answer {
  private readonly list: CListeObjets
  private readonly dimf: WindowSize
  /** Where the pupil's objects begin. */
  private readonly first: number
  /** What the pupil was given and sees. */
  private readonly shown: readonly CElementGraphique[]
  private readonly targets: readonly CElementBase[]
  private readonly iso: boolean
  /** What differs by less is the same, in pixels. */
  private readonly tolerance: number
  /** Points on which what is wanted is built, and nothing that the pupil is given: any place is right. */
  private readonly chosen: readonly CPt[]
  /** What is computed anew when they move. */
  private readonly followers: readonly CElementBase[]
  /** What can be somewhere else without a change of what is asked. */
  private readonly draggable: readonly CElementBase[]
  /** What moves to see whether the answer holds. */
  private readonly moving: readonly CElementBase[]
  /** Those of them that set a number which pupils can use: it goes through all its values. */
  private readonly dials: readonly CElementBase[]
  private matches: readonly Match[] = []
  private tries = 0

  constructor(
    list: CListeObjets,
    dimf: WindowSize,
    { count, hidden }: Beginning,
    macro: CMacroApparition,
  ) {
    this.list = list
    this.dimf = dimf
    this.first = count
    const targets = [...macro.listeAssociee].sort((a, b) => a.index - b.index)
    this.targets = targets
    this.iso = isIso(macro)
    this.tolerance = list.col.some(one => one.estDeNatureCalcul(searches)) ? approximate : exact
    const given = list.col.slice(0, count) as CElementGraphique[]
    const shown = given.filter(
      one => one.estDeNature(NTtObj) && !hidden.has(one.index) && !one.estDeNature(NMacro),
    )
    this.shown = shown
    const shapes = shown.filter(one => !one.estDeNature(NAffLieAPoint))
    const meant = shapes.filter(one => !(this.iso && isLeftOver(one, hidden)))
    const numbers = given.filter(one => isOpen(one, macro.commentaireMacro))
    const { pointeurLongueurUnite: unit } = list
    const told = [...shown, ...numbers, ...(unit ? [unit as CLongueur] : [])]
    const leadsTo = (object: CElementBase, others: readonly CElementBase[]) =>
      others.some(other => other.depDe(object))
    const isTurned = (variable: CVariableBornee) =>
      variable.dialogueAssocie ||
      given.some(
        one =>
          one.estDeNature(NMacro) && one !== macro && referencedObjects(one).includes(variable),
      )
    const foundations = foundationsOf(targets)
    // The cursor of a slider is as good as the number that it sets.
    const isNumber = (one: CElementBase) =>
      one instanceof CVariableBornee || (one.estElementFinal && !foundations.has(one))
    // Lengths and numbers that only the statement tells stay as they are.
    const isTold = (object: CElementGraphique) => {
      if (object instanceof CVariableBornee && !isTurned(object)) return false
      const others = [...shapes.filter(one => one !== object), ...numbers]
      return leadsTo(object, isNumber(object) ? others : meant)
    }
    this.chosen = this.iso
      ? []
      : given
          .filter(isByEye)
          .filter(one => !isNumber(one) && leadsTo(one, targets) && !leadsTo(one, told))
    this.followers = given.filter(one => this.chosen.some(point => one.depDe(point)))
    const own = list.col.slice(count).filter(isHandle)
    const others = given.filter(isMobile).filter(isTold)
    this.draggable = [...others, ...own]
    this.moving = [...others.filter(one => leadsTo(one, targets)), ...own]
    this.dials = this.moving.filter(
      one =>
        one instanceof CVariableBornee || (!(one instanceof CPointBase) && leadsTo(one, numbers)),
    )
  }

  /** What the pupil has made; steps of constructions that were applied on the way are nothing to see. */
  private get built(): readonly CElementBase[] {
    const own = this.list.col.slice(this.first)
    return own.filter(object => object.existe && !object.estElementIntermediaire())
  }

  isRight(): boolean {
    const { targets, built, followers } = this
    this.tries = 0
    if (!targets.every(one => followers.includes(one) || this.has(one))) return false
    const isMeasured = (one: CElementBase) =>
      built.some(other => coincidence(other, one).some(gaps => gaps.length > 0))
    const open = targets.filter(one => followers.includes(one) && isMeasured(one))
    const answers = (target: CElementBase) =>
      built.filter(one => hasName(one, target) && coincidence(one, target).length > 0).length
    // A triangle tells its corners at once; any point could be one of them.
    return this.isMatched([...open].sort((a, b) => answers(a) - answers(b)))
  }

  /** Whether the answer is right with some match of targets that are still open. */
  private isMatched([target, ...others]: readonly CElementBase[]): boolean {
    if (target === undefined) return this.hasOthers && this.holds()
    const { chosen, matches, built } = this
    const places = chosen.map(placeOf)
    const taken = new Set(matches.filter(one => isByEye(one.target)).map(({ answer }) => answer))
    for (const answer of built) {
      if (!hasName(answer, target) || (isByEye(target) && taken.has(answer))) continue
      for (let way = 0; way < coincidence(answer, target).length; way++) {
        if (++this.tries > mostTries) return false
        this.matches = [...matches, { target, answer, way }]
        if (this.isAdaptable() && this.isCalled(target) && this.isMatched(others)) return true
        this.matches = matches
        this.putBack(chosen, places)
      }
    }
    return false
  }

  /** Whether the points by which something chosen freely is called have their names in the answer too. */
  private isCalled(target: CElementBase): boolean {
    const { followers, shown, built } = this
    const named = pointsNommants(target).filter(({ nom }) => nom !== '')
    const isThere = (point: CPt) =>
      [...shown, ...built].some(
        one => requiredName(one) === point.nom && coincideAvec(one, point, this.tolerance),
      )
    return named.every(point => !followers.includes(point) || isThere(point))
  }

  private putBack(objects: readonly CElementBase[], places: readonly Place[]): void {
    objects.forEach((object, k) => {
      putAt(object, places[k])
    })
    this.follow()
  }

  private follow(): void {
    this.list.recalcule(this.followers, false, false, this.dimf)
  }

  /** Puts what was chosen freely where all matches hold; false where there is no such place. */
  private adapts(): boolean {
    const { matches, chosen, dimf } = this
    if (matches.length === 0) return true
    const isPlaced = (point: CPt) => point instanceof CPointBase && this.answerOf(point) !== null
    for (const point of chosen) {
      const answer = this.answerOf(point)
      if (answer === null) continue
      point.deplaceVers(everywhere, answer.x, answer.y)
      this.follow()
      if (Math.hypot(point.x - answer.x, point.y - answer.y) > dimf.x / 20) return false
    }
    const measure = () => {
      this.follow()
      const gaps = matches.map(({ target, answer, way }) =>
        answer.existe && target.existe ? coincidence(answer, target)[way] : undefined,
      )
      return gaps.includes(undefined) ? null : (gaps.flat() as Gaps)
    }
    const open = chosen.filter(point => !isPlaced(point))
    return closeGaps(open, dimf.x, this.tolerance / 10, measure)
  }

  /** What the pupil has built for a wanted point that can be chosen. */
  private answerOf(point: CPt): CPt | null {
    return (this.matches.find(({ target }) => target === point)?.answer as CPt) ?? null
  }

  /** The same from other places too, where a choice is not told by a point of its own: they can lead elsewhere. */
  private isAdaptable(): boolean {
    const { chosen, dimf } = this
    const places = chosen.map(placeOf)
    const more = chosen.every(point => this.answerOf(point) !== null) ? 0 : otherStarts
    const fromElsewhere = () => {
      this.putBack(
        chosen,
        chosen.map((point, k) => beside(point, places[k], 1, dimf.x / 2)),
      )
      return this.adapts()
    }
    return this.adapts() || Array.from({ length: more }).some(fromElsewhere)
  }

  /** Whether something that the pupil has built is what was wanted, as the figure is now. */
  private has(target: CElementBase): boolean {
    if (this.iso) return this.hasAlike(target)
    return this.built.some(
      object => coincideAvec(object, target, this.tolerance) && hasName(object, target),
    )
  }

  private hasAlike(target: CElementBase): boolean {
    if (this.built.some(object => isIsomTo(object, target, this.tolerance))) return true
    const polygon = target instanceof CPolygone ? this.drawnBySides(target) : null
    return polygon !== null && isIsomTo(polygon, target, this.tolerance)
  }

  /** The polygon of the same names, where lines join each of its points to the next. */
  private drawnBySides(target: CPolygone): CPolygone | null {
    const { list, shown } = this
    const seen = [...shown, ...list.col.slice(this.first)] as CElementGraphique[]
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
    this.list.positionne(false, this.dimf)
  }

  /**
   * Whether the answer is right once something is back that has vanished. All is dragged about for it, no
   * further than that takes.
   */
  isRightElsewhere(): boolean {
    const { draggable, first, targets, dimf, list } = this
    const places = draggable.map(placeOf)
    // Where what draws a curve stands tells nothing.
    const drawing = new Set(
      list.col.flatMap(one => (one instanceof CLieuDeBase ? one.elementsAncetres() : [])),
    )
    const all = [...targets, ...list.col.slice(first).filter(one => !drawing.has(one))]
    const count = () => all.filter(({ existe }) => existe).length
    let most = count()
    for (let part = 1 / 50; part < 1 && most < all.length; part *= 1.1) {
      this.putBack(
        draggable,
        draggable.map((object, k) => beside(object, places[k], part, dimf.x)),
      )
      this.compute()
      if (count() <= most) continue
      most = count()
      if (this.isRight()) return true
    }
    return false
  }

  /** Whether all is there that no match answers for, as the figure is now. */
  private get hasOthers(): boolean {
    const matched = this.matches.map(({ target }) => target)
    return this.targets.every(target => matched.includes(target) || this.has(target))
  }

  /** Whether the answer fits as well after the figure has moved. */
  private holds(): boolean {
    const { built, dimf, moving, dials, targets, chosen } = this
    const places = moving.map(placeOf)
    const choices = chosen.map(placeOf)
    const points = this.list.col.filter(isHandle)
    const size = Math.max(spread(points.map(({ x }) => x)), spread(points.map(({ y }) => y)))
    const exist = (objects: readonly CElementBase[]) => objects.every(({ existe }) => existe)
    // Together they go through all that they can be.
    const count = dials.length > 0 ? 2 * moves : moves
    const orders = moving.map(() => shuffled(count))
    let isTried = false
    const fitsElsewhere = (part: number, k: number, more = mostMoves): boolean => {
      this.putBack(chosen, choices)
      moving.forEach((object, i) => {
        const turn = more === mostMoves ? (orders[i][k] + Math.random()) / count : Math.random()
        putAt(
          object,
          dials.includes(object)
            ? placeAt(object, turn)
            : beside(object, places[i], part, size > 1 ? size : dimf.x),
        )
      })
      this.compute()
      const isWanted = exist(targets)
      isTried ||= isWanted
      if (isWanted && this.adapts() && this.hasOthers) return true
      return more > 0 && !(isWanted && exist(built)) && fitsElsewhere(part, k, more - 1)
    }
    const fits = sizes.some(part => shuffled(count).every(k => fitsElsewhere(part, k)))
    this.putBack(moving, places)
    this.putBack(chosen, choices)
    this.compute()
    // What is wanted only as the figure stands cannot be tried elsewhere.
    return fits || !isTried
  }
}

/**
 * Whether the pupil has constructed all that was wanted. It must fit as the figure is and after moves, so
 * that what was placed by eye does not count. The list is a copy that nobody sees.
 */
export function validateAnswer(
  list: CListeObjets,
  dimf: WindowSize,
  beginning: Beginning,
): boolean {
  const macro = getMacroPourConst(list)
  if (macro === null) return false
  const answer = new Answer(list, dimf, beginning, macro)
  answer.compute()
  if (answer.isRight()) return true
  // Dragged about, a figure can have lost what was wanted, or what it was constructed with.
  const isElsewhere = putBackToStart(list, beginning)
  answer.compute()
  return (isElsewhere && answer.isRight()) || answer.isRightElsewhere()
}
