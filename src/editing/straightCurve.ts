import { type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import type { Position } from '../kernel/base/values'
import { getDimf } from '../kernel/model/listDisplay'
import { create } from '../kernel/model/record'
import type { CLieuDeBase } from '../objects/display/loci'
import { CDemiDroiteOA, CDroiteAB, type CDroiteAncetre } from '../objects/geometry/lines'
import { CPointBase } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { Course, exact } from './sameCurve'

/** How far from the window's middle a line is followed to both sides, in pixels: curves can end beside it. */
const reaches = [100, 1000, 10_000]
const steps = Array.from({ length: 21 }, (_, k) => k / 10 - 1)
/** So near to where a curve ends it is asked whether the line does, in pixels. */
const aside = 0.1

function drawnPlaces({ absPoints, ordPoints, infoLignes }: CLieuDeBase): readonly Position[] {
  const { indicePremierPoint, nombrePoints } = infoLignes[infoLignes.length - 1]
  const length = indicePremierPoint + nombrePoints
  return Array.from({ length }, (_, k) => ({ x: absPoints[k], y: ordPoints[k] }))
}

/** Whether a curve is a line, a ray or a segment: the graph of 2x - 1 can be drawn with a ruler. */
export function isThatLine(curve: CLieuDeBase, line: CDroiteAncetre): boolean {
  const { point_x, point_y, vect } = line
  const length = vect.norme()
  const [x, y] = [vect.x / length, vect.y / length]
  const at = (along: number): Position => ({ x: point_x + along * x, y: point_y + along * y })
  const along = (place: Position) => (place.x - point_x) * x + (place.y - point_y) * y
  const least = line.estDeNature(ObjectNatures.NDroite) ? Number.NEGATIVE_INFINITY : 0
  const greatest = line instanceof CSegment ? length : Number.POSITIVE_INFINITY
  const isOn = (place: Position) => {
    const nearest = at(Math.min(Math.max(along(place), least), greatest))
    return distanceBetween(place.x, place.y, nearest.x, nearest.y) < exact
  }
  // Most curves bend, and most lines lie elsewhere. The first and the last place can lie beyond a leap.
  if (!curve.existe || !drawnPlaces(curve).slice(1, -1).every(isOn)) return false
  const course = new Course(curve)
  const window = getDimf(curve.listeProprietaire)
  const middle = along({ x: window.x / 2, y: window.y / 2 })
  const beside = reaches.flatMap(reach => steps.map(step => middle + step * reach))
  const ends = [least, greatest, ...course.ends.map(along)].filter(Number.isFinite)
  const besideEnds = ends.flatMap(end => [end - aside, end + aside])
  return (
    course.places.every(isOn) &&
    [...besideEnds, ...beside].map(at).every(place => course.leadsThrough(place) === isOn(place))
  )
}

/** The first and the last place that are drawn of a curve, as points of no figure. */
function endsOf(curve: CLieuDeBase): readonly CPointBase[] {
  const places = drawnPlaces(curve)
  return [places[0], places[places.length - 1]].map(({ x, y }) =>
    create(CPointBase, curve.listeProprietaire, { x, y, existe: true }),
  )
}

const placed = <T extends CDroiteAncetre>(line: T): T => {
  line.positionne(false, getDimf(line.listeProprietaire))
  return line
}

interface Finding {
  readonly places: readonly Position[]
  readonly line: CDroiteAB | null
}

/** What curves were found to be, with what was drawn of them: it is asked again while other objects move. */
const findings = new WeakMap<CLieuDeBase, Finding>()

/** The line that a curve is, null where it bends or ends. */
export function lineOf(curve: CLieuDeBase): CDroiteAB | null {
  if (!curve.existe) return null
  const places = drawnPlaces(curve)
  const isSame = (other: readonly Position[]) =>
    other.length === places.length &&
    places.every(({ x, y }, k) => x === other[k].x && y === other[k].y)
  const last = findings.get(curve)
  if (last && isSame(last.places)) return last.line
  const [a, b] = endsOf(curve)
  const through = placed(create(CDroiteAB, curve.listeProprietaire, { a, b }))
  const line = isThatLine(curve, through) ? through : null
  findings.set(curve, { places, line })
  return line
}

/** The kind of line that can be drawn for a curve, null where it bends. */
export function straightKind(curve: CLieuDeBase): NatureMask | null {
  if (!curve.existe) return null
  const { listeProprietaire: list } = curve
  const [a, b] = endsOf(curve)
  const parts = [
    create(CSegment, list, { point1: a, point2: b }),
    create(CDemiDroiteOA, list, { o: a, a: b }),
    create(CDemiDroiteOA, list, { o: b, a }),
  ]
  const found = lineOf(curve) ?? parts.map(placed).find(part => isThatLine(curve, part))
  return found?.getNature() ?? null
}
