import { getEnonce } from '../editing/solution'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CPt } from '../objects/geometry/points'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { parseMarkup } from '../objects/texts/markup'
import { legibleAt } from '../player/figureView'
import { leastRoom } from '../player/legible'
import type { Box } from '../player/obstacles'
import { boxAsMade } from '../player/TextRoom'
import { boxesOf, roomFor, seen } from './seen'

const { NPointBase, NPointMobile, NAffLieAPoint, NTtPoint, NSegment, NLigneOuPoly } = ObjectNatures

const movable = NatureMask.or(NPointMobile, NAffLieAPoint)
const withCorners = NatureMask.or(NTtPoint, NSegment, NLigneOuPoly)

/** What a window at a desk shows of a figure, and the largest there are. */
const usual = new WindowSize(1080, 720)
const largest = new WindowSize(2560, 1440)

/** Room around what is seen, in pixels of the screen. */
const margin = 12

/**
 * The window in which a figure can have been made: what somebody has put somewhere was in it, hidden or
 * not, and what is asked for. The least and the most that it can have been are given where they are known.
 */
export function windowOf(list: CListeObjets, least = usual, most = largest): WindowSize {
  const objects = seen(list)
  const hidden = (list.col as CElementGraphique[]).filter(
    object => object.masque && object.existe && object.estDeNature(NPointBase),
  )
  const put = [...objects.filter(object => object.estDeNature(movable)), ...hidden]
  const asked = objects.filter(object => object.masque && object.estDeNature(withCorners))
  const boxes = [
    ...put
      .flatMap(object => boxesOf(object, 1))
      .filter(({ left, top }) => left < most.x && top < most.y),
    ...asked
      .flatMap(object => boxesOf(object, 1))
      .filter(({ right, bottom }) => right < most.x && bottom < most.y),
  ]
  return new WindowSize(
    Math.max(least.x, ...boxes.map(({ right }) => right)),
    Math.max(least.y, ...boxes.map(({ bottom }) => bottom)),
  )
}

/** Whether a place shows all points and texts of a figure as it was made, or scrolls to them. */
export function isWhole(list: CListeObjets, place: WindowSize, least: WindowSize): boolean {
  const [width, height] = [Math.max(place.x, least.x), Math.max(place.y, least.y)]
  // What lies to the left or above can't be brought in sight.
  const isIn = (x: number, y: number) => x <= width && y <= height
  return seen(list).every(object => {
    if (object instanceof CPt) return isIn(object.x, object.y)
    if (!(object instanceof CAffLiePt)) return true
    const { right, bottom } = boxAsMade(object)
    return isIn(right, bottom)
  })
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
  const all = roomFor(objects, made, window)
  if (all.right <= place.x && all.bottom <= free) return null
  // Long texts can go on in another line, but only where the figure is shown so much smaller.
  const width = Math.min(window.x, all.right) - Math.max(window.left, all.left)
  const isBroken = width > 1.4 * (place.x - 2 * margin)
  const texts = objects.filter(object => object instanceof CAffLiePt)
  const words = texts.map(isBroken ? leastRoom : boxAsMade).filter(isInside)
  const others = objects.filter(object => !(object instanceof CAffLiePt))
  const boxes = [...words, ...others.flatMap(object => boxesOf(object, coefMult)).filter(isInside)]
  const room = roomFor(objects, boxes, window)
  const left = Math.max(window.left, room.left)
  const top = Math.max(window.top, room.top)
  const right = Math.min(window.x, room.right)
  // With more lines, a text at the lower edge ends below it.
  const bottom = Math.max(Math.min(window.y, room.bottom), ...words.map(box => box.bottom))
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
