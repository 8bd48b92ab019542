import { ObjectNatures } from '../kernel/base/kinds'
import type { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { Builder } from '../objects/Builder'
import { CCercle, CCercleOA } from '../objects/geometry/circles'
import { CDemiDroite, CDemiDroiteOA, CDroiteAB, CDroiteAncetre } from '../objects/geometry/lines'
import { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { beginningOf } from './beginning'
import { isByEye, validateAnswer } from './judging'
import { operation } from './operation'
import { getMacroPourConst, isIso, pointsNommants, requiredName } from './solution'

/** So many answers that were drawn without a thought are all right by chance in no exercise. */
const trials = 3

/** Draws what an exercise asks for as if nothing had been asked but its kind and its names. */
class Scribbler extends Builder {
  private readonly dimf: WindowSize
  private readonly points = new Map<CPt, CPt>()

  constructor(list: CListeObjets, dimf: WindowSize) {
    super(list)
    this.dimf = dimf
  }

  /** A point anywhere, also beside the window: most regions end there. */
  anywhere(nom = ''): CPt {
    const [x, y] = [this.dimf.x, this.dimf.y].map(size => (2 * Math.random() - 0.5) * size)
    return this.point(x, y, { nom })
  }

  like(wanted: CPt): CPt {
    const point = this.points.get(wanted) ?? this.anywhere(wanted.nom)
    this.points.set(wanted, point)
    return point
  }
}

/** Draws something of the same kind; false where nothing is drawn by points alone. */
const scribble = operation<[pen: Scribbler], unknown>(() => false)

scribble.for(CPt, (point, pen) => pen.like(point))
scribble.for(CDroiteAncetre, (line, pen) =>
  pen.add(CDroiteAB, { a: pen.anywhere(), b: pen.anywhere(), nom: requiredName(line) }),
)
scribble.for(CDemiDroite, (_, pen) =>
  pen.add(CDemiDroiteOA, { o: pen.anywhere(), a: pen.anywhere() }),
)
scribble.for(CSegment, (segment, pen) => {
  const [point1, point2] = pointsNommants(segment).map(point => pen.like(point))
  return pen.add(segment.estDeNature(ObjectNatures.NVecteur) ? CVecteur : CSegment, {
    point1,
    point2,
  })
})
scribble.for(CCercle, (circle, pen) => {
  const [centre = pen.anywhere()] = pointsNommants(circle).map(point => pen.like(point))
  return (
    circle.estDeNature(ObjectNatures.NCercle) &&
    pen.add(CCercleOA, { o: centre, a: pen.anywhere() })
  )
})
scribble.for(CPolygone, (polygon, pen) =>
  pen.polygon(...pointsNommants(polygon).map(point => pen.like(point))),
)
scribble.for(CLigneBrisee, ({ colPoints }, pen) =>
  pen.add(CLigneBrisee, { colPoints: colPoints.map(point => pen.like(point)) }),
)

/**
 * What an exercise asks for and what is hidden, "" for no exercise: as long as these are the same, so is
 * whether anything solves it.
 */
export function askedIn(list: CListeObjets): string {
  const solution = getMacroPourConst(list)
  if (solution === null) return ''
  const hidden = (list.col as CElementGraphique[]).filter(({ masque }) => masque)
  return JSON.stringify([solution.listeAssociee, hidden].map(all => all.map(one => one.index)))
}

/**
 * Whether an exercise is solved by whatever has the kinds and the names that it asks for, as where too much
 * of the figure is hidden. Each copy is a new one that nobody sees.
 */
export function isSolvedByAny(copy: () => CListeObjets, dimf: WindowSize): boolean {
  const isRight = () => {
    const list = copy()
    const solution = getMacroPourConst(list)
    if (solution === null || isIso(solution)) return false
    const { listeAssociee: targets } = solution
    const leadsThere = (object: CElementBase) => targets.some(one => one.depDe(object))
    // Nothing else can be anywhere.
    if (!list.col.some(object => isByEye(object) && object.masque && leadsThere(object)))
      return false
    const beginning = beginningOf(list, list.longueur())
    const pen = new Scribbler(list, dimf)
    return targets.every(one => scribble(one, pen)) && validateAnswer(list, dimf, beginning)
  }
  return Array.from({ length: trials }).every(isRight)
}
