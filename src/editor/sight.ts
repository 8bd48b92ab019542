import { CAbsMaxRep, CAbsMinRep, COrdMaxRep, COrdMinRep } from '../calculation/objects/frameValues'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { figurePosition } from '../player/figureView'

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

interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** The room that an object takes with its name. What is not drawn yet has a place at most. */
function boxesOf(object: CElementGraphique): readonly Box[] {
  const doc = object.listeProprietaire.documentProprietaire as CKorvantixDoc
  const drawn = [object.g, object.gname].flatMap(part => part?.getBoundingClientRect() ?? [])
  const boxes = drawn.filter(({ width, height }) => width + height > 0)
  if (boxes.length > 0)
    return boxes.map(box => {
      const { x: left, y: top } = figurePosition({ clientX: box.left, clientY: box.top }, doc)
      const end = figurePosition({ clientX: box.right, clientY: box.bottom }, doc)
      return { left, top, right: end.x, bottom: end.y }
    })
  const { xNom: x, yNom: y } = object
  return object.estDeNature(withPlace) ? [{ left: x, top: y, right: x, bottom: y }] : []
}

/** The window in which a figure can have been made: what somebody has put somewhere was in it. */
export function windowOf(list: CListeObjets): WindowSize {
  const movable = NatureMask.or(NPointMobile, NAffLieAPoint)
  const boxes = seen(list)
    .filter(object => object.estDeNature(movable))
    .flatMap(boxesOf)
    .filter(({ left, top }) => left < largest.x && top < largest.y)
  return new WindowSize(
    Math.max(usual.x, ...boxes.map(({ right }) => right)),
    Math.max(usual.y, ...boxes.map(({ bottom }) => bottom)),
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
): WindowSize | null {
  const boxes = seen(list)
    .flatMap(boxesOf)
    .filter(
      ({ left, top, right, bottom }) =>
        left <= window.x && top <= window.y && right >= window.left && bottom >= window.top,
    )
  const left = Math.max(window.left, Math.min(...boxes.map(box => box.left)))
  const top = Math.max(window.top, Math.min(...boxes.map(box => box.top)))
  const right = Math.min(window.x, Math.max(...boxes.map(box => box.right)))
  const bottom = Math.min(window.y, Math.max(...boxes.map(box => box.bottom)))
  const free = place.y - covered
  if (boxes.length === 0 || (right <= place.x && bottom <= free)) return null
  const ratio = Math.max(
    1,
    (right - left) / (place.x - 2 * margin),
    (bottom - top) / (free - 2 * margin),
  )
  const begin = (low: number, high: number, room: number) =>
    high + margin * ratio <= room ? 0 : Math.max(0, Math.round((low + high - room) / 2))
  const [x, y] = [begin(left, right, ratio * place.x), begin(top, bottom, ratio * free)]
  return new WindowSize(x + ratio * place.x, y + ratio * place.y, x, y)
}
