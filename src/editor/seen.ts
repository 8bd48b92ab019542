import { getSvgAux } from '../kernel/base/dom'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { CLieuDePoints } from '../objects/display/loci'
import type { CSurfaceDeuxLieux } from '../objects/display/locusSurfaces'
import type { CSurface } from '../objects/display/surfaces'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAncetre } from '../objects/geometry/lines'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CSegment } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { figurePosition } from '../player/figureView'
import type { Box } from '../player/obstacles'
import { movedByWindow } from '../player/room'
import { boxAsMade } from '../player/TextRoom'

const { NTtPoint, NAffLieAPoint, NSegment, NVecteur, NDroite, NDemiDroite } = ObjectNatures
const { NTtCercle, NLigneOuPoly, NMarqueAngle, NMarqueSegment, NRepere } = ObjectNatures
const { NLieu, NLieuDiscret, NGrapheSuiteRec, NGrapheSuiteRecComplexe, NSurface } = ObjectNatures

/** What runs on in every window. */
const endless = NatureMask.or(NDroite, NDemiDroite)
const withPlace = NatureMask.or(NTtPoint, NAffLieAPoint)
const counted = NatureMask.or(
  ...[withPlace, NSegment, NVecteur, NTtCercle, NLigneOuPoly, NMarqueAngle, NMarqueSegment],
  ...[NLieu, NLieuDiscret, NGrapheSuiteRec, NGrapheSuiteRecComplexe, NSurface, NRepere, endless],
)

/** Who draws in a frame looks at all sides of its origin, so far in pixels. */
const aroundOrigin = 200
/** So much of a line has to be in sight, in pixels. */
const enough = 60
/** Between the places at which a line is looked at, and how many of them are brought in sight. */
const [apart, together] = [10, 20]

/** A curve that a point draws while it runs along a line ends with the window, as does what it encloses. */
function endsWithWindow(object: CElementBase): boolean {
  if (object.estDeNature(NSurface)) {
    const { bord, deuxiemeLieu } = object as CSurface & Partial<CSurfaceDeuxLieux>
    return [bord, deuxiemeLieu].some(border => border && endsWithWindow(border))
  }
  const { pointLieGenerateur: point } = object as unknown as Partial<CLieuDePoints>
  return point instanceof CPointLieDroite && point.droiteLiee.estDeNature(endless)
}

/**
 * What can be seen, or will be when a button is pressed or an exercise solved, and stays where it is in
 * another window, as the ends of axes do not.
 */
export function seen(list: CListeObjets): readonly CElementGraphique[] {
  const moved = movedByWindow(list)
  const buttons = list.col.filter(object => object instanceof CMacroApparition)
  const toAppear = new Set(buttons.flatMap(({ listeAssociee }) => listeAssociee))
  const found = list.col.filter(
    (object): object is CElementGraphique =>
      object.estDeNature(counted) &&
      object.existe &&
      (toAppear.has(object) || !(object.masque || object.estElementIntermediaire())) &&
      !moved.has(object) &&
      !endsWithWindow(object),
  )
  // An empty frame is as good in any part.
  const isEmpty = !found.some(object => object.estDeNature(NAffLieAPoint))
  return isEmpty ? found.filter(object => !object.estDeNature(NRepere)) : found
}

/** Drawn for a moment, and apart from the figure, which would be laid out anew for each. */
function boxOfHidden(object: CElementGraphique, { svg, couleurFond }: CKorvantixDoc): Box[] {
  if (svg === null) return []
  const drawn = getSvgAux().appendChild(object.createg(svg, couleurFond)) as SVGGraphicsElement
  const { x, y, width, height } = drawn.getBBox()
  drawn.remove()
  return width + height === 0 ? [] : [{ left: x, top: y, right: x + width, bottom: y + height }]
}

/**
 * The room that an object takes with its name, where points and names are so many times as large as they
 * were made. What is not drawn yet has a place at most.
 */
export function boxesOf(object: CElementGraphique, coefMult: number): readonly Box[] {
  if (object instanceof CAffLiePt) return [boxAsMade(object)]
  if (object.estDeNature(endless)) return []
  if (object instanceof CRepere) {
    const { x, y } = object.origine
    const [left, top] = [x - aroundOrigin, y - aroundOrigin]
    return [{ left, top, right: x + aroundOrigin, bottom: y + aroundOrigin }]
  }
  const { g, gname, masque, xNom: x, yNom: y, listeProprietaire: list } = object
  const doc = list.documentProprietaire as CKorvantixDoc
  const boxes = [g, gname].flatMap(part => {
    const box = part?.getBoundingClientRect()
    if (!box || box.width + box.height === 0) return []
    const start = figurePosition({ clientX: box.left, clientY: box.top }, doc)
    const end = figurePosition({ clientX: box.right, clientY: box.bottom }, doc)
    const grows = part === gname || object.estDeNature(NTtPoint)
    const k = grows ? coefMult / list.coefMult : 1
    const [left, right] = [start.x, end.x].map(side => x + k * (side - x))
    const [top, bottom] = [start.y, end.y].map(side => y + k * (side - y))
    return { left, top, right, bottom }
  })
  // Of points there can be many, and their places are enough.
  if (masque && !object.estDeNature(NTtPoint)) boxes.push(...boxOfHidden(object, doc))
  // Drawn is only what lies in the present window.
  if (object instanceof CSegment) {
    const { x1, y1, x2, y2 } = object
    boxes.push({ left: x1, top: y1, right: x1, bottom: y1 })
    boxes.push({ left: x2, top: y2, right: x2, bottom: y2 })
  }
  if (boxes.length > 0 || !object.estDeNature(withPlace)) return boxes
  return [{ left: x, top: y, right: x, bottom: y }]
}

/** The room that some boxes take together. */
const around = (boxes: readonly Box[]): Box => ({
  left: Math.min(...boxes.map(({ left }) => left)),
  top: Math.min(...boxes.map(({ top }) => top)),
  right: Math.max(...boxes.map(({ right }) => right)),
  bottom: Math.max(...boxes.map(({ bottom }) => bottom)),
})

const isIn = (place: Box, { left, top, right, bottom }: Box) =>
  place.left >= left && place.right <= right && place.top >= top && place.bottom <= bottom

/** What a window shows of a line, place by place. */
function placesOn(line: CDroiteAncetre, { left, top, x: right, y: bottom }: WindowSize): Box[] {
  const { point_x, point_y, vect } = line
  const length = vect.norme()
  const [dx, dy] = [vect.x / length, vect.y / length]
  const middle = dx * ((left + right) / 2 - point_x) + dy * ((top + bottom) / 2 - point_y)
  const half = Math.ceil(Math.hypot(right - left, bottom - top) / 2 / apart)
  return Array.from({ length: 2 * half + 1 }, (_, k) => {
    const way = middle + (k - half) * apart
    const [x, y] = [point_x + way * dx, point_y + way * dy]
    return { left: x, top: y, right: x, bottom: y }
  }).filter(at => isIn(at, { left, top, right, bottom }) && line.appartientA(at.left, at.top))
}

/**
 * The room for all that a window shows. Lines run on in every window, but not through every one: each
 * counts where it crosses another, or else where it comes nearest to the rest.
 */
export function roomFor(
  objects: readonly CElementGraphique[],
  boxes: readonly Box[],
  window: WindowSize,
): Box {
  const lines = objects.filter(
    (object): object is CDroiteAncetre =>
      object instanceof CDroiteAncetre && object.estDeNature(endless),
  )
  const sizeOf = ({ left, top, right, bottom }: Box) => right - left + bottom - top
  let room = around(boxes)
  for (const line of lines) {
    const places = placesOn(line, window)
    const inRoom = places.filter(place => isIn(place, room))
    if (places.length === 0 || inRoom.length * apart >= enough) continue
    const isCrossed = ({ left, top }: Box) =>
      lines.some(
        other =>
          other !== line &&
          other.appartientA(left, top) &&
          other.distancePointPourSurface(left, top) < apart / 2,
      )
    const crossings = places.filter(isCrossed)
    const rooms = (crossings.length > 0 ? crossings : places).map(place => {
      const first = Math.min(places.indexOf(place) - together / 2, places.length - together)
      return around([room, ...places.slice(Math.max(0, first)).slice(0, together)])
    })
    room = rooms.reduce((least, one) => (sizeOf(one) < sizeOf(least) ? one : least))
  }
  return room
}
