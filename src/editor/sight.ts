import { CAbsMaxRep, CAbsMinRep, COrdMaxRep, COrdMinRep } from '../calculation/objects/frameValues'
import { getEnonce } from '../editing/solution'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CSegment } from '../objects/geometry/segments'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { parseMarkup } from '../objects/texts/markup'
import { figurePosition, legibleAt } from '../player/figureView'
import { type Box, boxAsMade, leastRoom } from '../player/legible'

const { NTtPoint, NPointMobile, NAffLieAPoint, NSegment, NVecteur } = ObjectNatures
const { NTtCercle, NLigneOuPoly, NMarqueAngle, NMarqueSegment } = ObjectNatures

/** What a window at a desk shows of a figure, and the largest there are. */
const usual = new WindowSize(1080, 720)
const largest = new WindowSize(2560, 1440)

/** Room around what is seen, in pixels of the screen. */
const margin = 12

const withPlace = NatureMask.or(NTtPoint, NAffLieAPoint)
/** What has an end. Lines and curves run on in every window. */
const bounded = NatureMask.or(
  ...[withPlace, NSegment, NVecteur, NTtCercle, NLigneOuPoly, NMarqueAngle, NMarqueSegment],
)

/** What can be seen and stays where it is in another window, as the ends of axes do not. */
function seen(list: CListeObjets): readonly CElementGraphique[] {
  const ends = [CAbsMinRep, CAbsMaxRep, COrdMinRep, COrdMaxRep]
  const moving = list.col.filter(object => ends.some(type => object instanceof type))
  const moved = new Set(moving.flatMap(object => list.dependantsDe(object)))
  return list.col.filter(
    (object): object is CElementGraphique =>
      object.estDeNature(bounded) &&
      object.existe &&
      !object.masque &&
      !object.estElementIntermediaire() &&
      !moved.has(object),
  )
}

/**
 * The room that an object takes with its name, where points and names are so many times as large as they
 * were made. What is not drawn yet has a place at most.
 */
function boxesOf(object: CElementGraphique, coefMult: number): readonly Box[] {
  if (object instanceof CAffLiePt) return [boxAsMade(object)]
  const { g, gname, xNom: x, yNom: y, listeProprietaire: list } = object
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
  // Drawn is only what lies in the present window.
  if (object instanceof CSegment) {
    const { x1, y1, x2, y2 } = object
    boxes.push({ left: x1, top: y1, right: x1, bottom: y1 })
    boxes.push({ left: x2, top: y2, right: x2, bottom: y2 })
  }
  if (boxes.length > 0 || !object.estDeNature(withPlace)) return boxes
  return [{ left: x, top: y, right: x, bottom: y }]
}

/**
 * The window in which a figure can have been made: what somebody has put somewhere was in it. The least
 * and the most that it can have been are given where they are known.
 */
export function windowOf(list: CListeObjets, least = usual, most = largest): WindowSize {
  const movable = NatureMask.or(NPointMobile, NAffLieAPoint)
  const boxes = seen(list)
    .filter(object => object.estDeNature(movable))
    .flatMap(object => boxesOf(object, 1))
    .filter(({ left, top }) => left < most.x && top < most.y)
  return new WindowSize(
    Math.max(least.x, ...boxes.map(({ right }) => right)),
    Math.max(least.y, ...boxes.map(({ bottom }) => bottom)),
  )
}

/**
 * The part of a figure that is to be shown in a place, so that all that can be seen of it in a window
 * is there, above what covers the lower edge: from the corner where that is enough, and smaller only
 * where nothing else helps. Null when the place itself does.
 */
export function partInSight(
  list: CListeObjets,
  window: WindowSize,
  place: WindowSize,
  covered: number,
  coefMult = 1,
): WindowSize | null {
  const isInside = ({ left, top, right, bottom }: Box) =>
    left <= window.x && top <= window.y && right >= window.left && bottom >= window.top
  const objects = seen(list)
  const made = objects.flatMap(object => boxesOf(object, coefMult)).filter(isInside)
  const free = place.y - covered
  if (made.every(({ right, bottom }) => right <= place.x && bottom <= free)) return null
  // Long texts can go on in another line, where the figure is shown smaller.
  const boxes = objects
    .flatMap(object =>
      object instanceof CAffLiePt ? [leastRoom(object)] : boxesOf(object, coefMult),
    )
    .filter(isInside)
  const left = Math.max(window.left, Math.min(...boxes.map(box => box.left)))
  const top = Math.max(window.top, Math.min(...boxes.map(box => box.top)))
  const right = Math.min(window.x, Math.max(...boxes.map(box => box.right)))
  const bottom = Math.min(window.y, Math.max(...boxes.map(box => box.bottom)))
  const isBroken = made.some(box => box.right > right)
  const ratio = Math.max(
    isBroken ? 1.4 : 1,
    (right - left) / (place.x - 2 * margin),
    (bottom - top) / (free - 2 * margin),
  )
  // The smaller it is shown, the larger are its names.
  const grown = legibleAt(ratio)
  if (grown > 1.02 * coefMult) return partInSight(list, window, place, covered, grown)
  const begin = (low: number, high: number, room: number) =>
    high + margin * ratio <= room ? 0 : Math.max(0, Math.round((low + high - room) / 2))
  const [x, y] = [begin(left, right, ratio * place.x), begin(top, bottom, ratio * free)]
  return new WindowSize(x + ratio * place.x, y + ratio * place.y, x, y)
}

/** Smallest letters that can be read, in pixels of the screen. */
const readable = 9

/** What an exercise whose first objects were given asks for, if that is shown too small to be read. */
export function smallTask({ listePr: list, svg }: CKorvantixDoc, given: number): string {
  const statement = getEnonce(list, given)
  // Where the solution doesn't say which text it is, it is the longest.
  const [task] = (statement ? [statement] : list.col.slice(0, given))
    .filter(object => object instanceof CCommentaire && !object.isLatex && object.hasg(true))
    .map(object => object as CCommentaire)
    .sort((a, b) => b.chaineAAfficher.length - a.chaineAAfficher.length)
  if (!task || !svg) return ''
  const shown = svg.width.baseVal.value / svg.viewBox.baseVal.width
  if (shown * task.taillePolice * (task.fit?.scale ?? 1) >= readable) return ''
  const lines = task.chaineAAfficher.split('\n').map(line => parseMarkup(line).spans)
  return lines.map(spans => spans.map(({ text }) => text).join('')).join('\n')
}
