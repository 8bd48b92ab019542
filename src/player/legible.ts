import { ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { Rect } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isShown, redessine } from '../kernel/model/listDisplay'
import type { CPt } from '../objects/geometry/points'
import { CMacro } from '../objects/macros/CMacro'
import { asMade, CAffLiePt, type Fit } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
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

/** What is empty covers nothing and can be covered. */
const overlap = (a: Box, b: Box) =>
  b.left < b.right &&
  b.top < b.bottom &&
  a.left < b.right &&
  b.left < a.right &&
  a.top < b.bottom &&
  b.top < a.bottom

/** The part of the figure that a text takes when it is shown in some way. */
function boxWith(text: CAffLiePt, fit: Fit): Box {
  const { fit: own } = text
  text.fit = fit
  const box = boxOf(text.emprise)
  text.fit = own
  return box
}

export const boxAsMade = (text: CAffLiePt): Box => boxWith(text, asMade)

/** A point and a name, which stay in sight. */
function marksOf(object: CElementGraphique): readonly Box[] {
  const { x, y, empriseNom: name, listeProprietaire: list } = object as CPt
  const names = name === null ? [] : [boxOf(name)]
  if (!object.estDeNature(ObjectNatures.NTtPoint)) return names
  const half = 4 * list.coefMult
  return [{ left: x - half, top: y - half, right: x + half, bottom: y + half }, ...names]
}

/** Lines of a column and cells of a row, which are read as one. */
function areAlike(a: CAffLiePt, b: CAffLiePt): boolean {
  const { taillePolice: size } = a
  const across = Math.abs(a.xNom + a.decX - b.xNom - b.decX)
  const down = Math.abs(a.yNom + a.decY - b.yNom - b.decY)
  if (size !== b.taillePolice) return false
  return (across < 2 && down < 2 * size) || (down < size / 2 && across < 8 * size)
}

/** All that can be seen, or will be when a button is pressed. */
function seenIn(list: CListeObjets): readonly CElementGraphique[] {
  const buttons = list.col.filter(object => object instanceof CMacro)
  const toAppear = new Set(buttons.flatMap(({ listeAssociee }) => listeAssociee))
  return list.col.filter(
    (object): object is CElementGraphique =>
      isShown(object) && (object.hasg(true) || object.hasgElement || toAppear.has(object)),
  )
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
  if (coefMult === 1) return
  const seen = seenIn(list)
  const texts = seen.filter(
    (object): object is CAffLiePt => object instanceof CAffLiePt && !(object instanceof CImage),
  )
  const marks = seen.flatMap(marksOf)
  const asked = new Set(objects)
  const own = texts.map(boxAsMade)
  const taken = texts.map((text, i) => (asked.has(text) ? own[i] : boxOf(text.emprise)))
  /** The largest letters for a text, no larger than `most`. */
  const fitOf = (text: CAffLiePt, i: number, most: number): Fit => {
    const free = [...taken.toSpliced(i, 1), ...marks].filter(other => !overlap(own[i], other))
    const [right, bottom] = [Math.max(own[i].right, dimf.x), Math.max(own[i].bottom, dimf.y)]
    const isFree = (fit: Fit) => {
      const box = boxWith(text, fit)
      const isInside = box.right <= right + 1 && box.bottom <= bottom + 1
      return isInside && !free.some(other => overlap(box, other))
    }
    for (let scale = most; scale > 1; scale *= step) {
      const fits = [{ ...asMade, scale }]
      // What has no room at the right edge goes to the left, or on in another line.
      const width = (right - own[i].left) / scale
      if (text instanceof CCommentaire && width < own[i].right - own[i].left)
        fits.push({ scale, width })
      const found = fits.find(isFree)
      if (found) return found
    }
    return asMade
  }
  const before = texts.map(({ fit }) => JSON.stringify(fit))
  const give = (text: CAffLiePt, i: number, most: number) => {
    text.fit = fitOf(text, i, most)
    taken[i] = boxOf(text.emprise)
  }
  const scaleOf = ({ fit }: CAffLiePt) => fit?.scale ?? 1
  const order = texts.flatMap((text, i) => (asked.has(text) ? [[text, i] as const] : []))
  for (const [text, i] of order) give(text, i, coefMult)
  for (const [text, i] of [...order, ...order.toReversed()]) {
    const least = Math.min(...texts.filter(other => areAlike(text, other)).map(scaleOf))
    if (least < scaleOf(text)) give(text, i, least)
  }
  const changed = texts.filter(({ fit }, i) => JSON.stringify(fit) !== before[i])
  if (changed.length > 0) redessine(list, changed)
}

installHooks({
  textAppears(text) {
    const { listeProprietaire: list } = text
    addQueue(() => {
      const doc = list.documentProprietaire
      if (text.fit !== null || !doc) return
      // Others have appeared with it.
      const isNew = (object: CElementBase) => object instanceof CAffLiePt && object.fit === null
      enlargeTexts(doc, list.col.filter(isNew))
      text.fit ??= asMade
    }, list.id)
  },
})
