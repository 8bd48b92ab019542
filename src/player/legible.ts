import { ObjectNatures } from '../kernel/base/kinds'
import type { Rect } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { isInPicture, redessine } from '../kernel/model/listDisplay'
import type { CPt } from '../objects/geometry/points'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CImage } from '../objects/texts/CImage'

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** The next smaller size that is tried. */
const step = 0.94

const boxOf = ({ x, y, width, height }: Rect): Box => ({
  left: x,
  top: y,
  right: x + width,
  bottom: y + height,
})

/** The part of a figure that a text takes with letters as large as it has them. */
export function boxAsMade(text: CAffLiePt): Box {
  const { room } = text
  text.room = 1
  const box = boxOf(text.emprise)
  text.room = room
  return box
}

const overlap = (a: Box, b: Box) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom

/** A point and a name, which stay in sight. */
function marksOf(object: CElementGraphique): readonly Box[] {
  const { x, y, empriseNom: name, listeProprietaire: list } = object as CPt
  const names = name === null ? [] : [boxOf(name)]
  if (!object.estDeNature(ObjectNatures.NTtPoint)) return names
  const half = 4 * list.coefMult
  return [{ left: x - half, top: y - half, right: x + half, bottom: y + half }, ...names]
}

/**
 * Where a figure is shown smaller than it was made, as on a phone, its texts, buttons and fields get
 * larger letters, as far as these cover nothing that was free before. Given only some objects, the others
 * keep theirs.
 */
export function enlargeTexts(
  { listePr: list, dimf }: CKorvantixDoc,
  objects: readonly CElementBase[] = list.col,
): void {
  const { coefMult } = list
  const shown = list.col.filter(isInPicture)
  const texts = shown.filter(
    (object): object is CAffLiePt => object instanceof CAffLiePt && !(object instanceof CImage),
  )
  if (coefMult === 1 && texts.every(({ room }) => room === 1)) return
  const marks = coefMult === 1 ? [] : shown.flatMap(marksOf)
  const asked = new Set(objects)
  const taken = texts.map(text => (asked.has(text) ? boxAsMade(text) : boxOf(text.emprise)))
  const changed = texts.filter((text, i) => {
    if (!asked.has(text)) return false
    const own = taken[i]
    const free = [...taken, ...marks].filter(other => !overlap(own, other))
    const [x, y] = [text.xNom + text.decX, text.yNom + text.decY]
    // What would go over the right edge goes to the left.
    const asideAt = (room: number) =>
      Math.min(0, Math.max(own.right, dimf.x) - x - room * (own.right - x))
    const at = (room: number): Box => ({
      left: x + asideAt(room) + room * (own.left - x),
      top: y + room * (own.top - y),
      right: x + asideAt(room) + room * (own.right - x),
      bottom: y + room * (own.bottom - y),
    })
    const fits = (box: Box) =>
      box.left >= Math.min(own.left, dimf.left) &&
      box.top >= Math.min(own.top, dimf.top) &&
      box.bottom <= Math.max(own.bottom, dimf.y) &&
      !free.some(other => overlap(box, other))
    let room = coefMult
    while (room > 1 && !fits(at(room))) room *= step
    room = Math.max(1, room)
    const aside = asideAt(room)
    const changes = room !== text.room || aside !== text.aside
    Object.assign(text, { room, aside })
    taken[i] = at(room)
    return changes
  })
  if (changed.length > 0) redessine(list, changed)
}
