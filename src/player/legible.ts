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

const scaleOf = ({ fit }: CAffLiePt) => fit?.scale ?? 1

/** Lines of a column and cells of a row, which are read as one. */
function areAlike(a: CAffLiePt, b: CAffLiePt): boolean {
  const { taillePolice: size } = a
  const across = Math.abs(a.xNom + a.decX - b.xNom - b.decX)
  const down = Math.abs(a.yNom + a.decY - b.yNom - b.decY)
  if (size !== b.taillePolice) return false
  return (across < 2 && down < 2.5 * size) || (down < size / 2 && across < 10 * size)
}

/** Texts with all that are like them, and like those. */
function groupsOf(texts: readonly CAffLiePt[]): readonly (readonly CAffLiePt[])[] {
  const left = new Set(texts)
  const groups: CAffLiePt[][] = []
  for (const text of texts) {
    if (!left.delete(text)) continue
    const group = [text]
    for (const member of group)
      for (const other of left)
        if (areAlike(member, other)) {
          left.delete(other)
          group.push(other)
        }
    groups.push(group)
  }
  return groups
}

/** A text of this width stays in one line. */
const narrow = 200

/** The room that a text needs at least, with its lines broken where this covers nothing else. */
export function leastRoom(text: CAffLiePt): Box {
  const made = boxAsMade(text)
  if (!(text instanceof CCommentaire) || made.right - made.left < narrow) return made
  const seen = seenIn(text.listeProprietaire).filter(object => object !== text)
  const texts = seen.filter(object => object instanceof CAffLiePt)
  const taken = [...texts.map(boxAsMade), ...seen.flatMap(marksOf)]
  const free = taken.filter(other => !overlap(made, other))
  let least = made
  for (let width = made.right - made.left; width > narrow; width *= 0.9) {
    const box = boxWith(text, { scale: 1, width })
    if (free.some(other => overlap(box, other))) break
    least = box
  }
  return least
}

/** What buttons show, and hidden texts that a page can name: with these it answers its reader. */
export function appearing({ col }: CListeObjets): ReadonlySet<CElementBase> {
  const buttons = col.filter(object => object instanceof CMacro)
  const said = col.filter(object => object instanceof CAffLiePt && object.tag !== '')
  return new Set([...said, ...buttons.flatMap(({ listeAssociee }) => listeAssociee)])
}

/** All that can be seen, or will be. */
function seenIn(list: CListeObjets): readonly CElementGraphique[] {
  const toAppear = appearing(list)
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
  if (coefMult === 1) {
    const fitted = list.col.filter(object => object instanceof CAffLiePt && object.fit !== null)
    for (const text of fitted as CAffLiePt[]) text.fit = null
    if (fitted.length > 0) redessine(list, fitted)
    return
  }
  const seen = seenIn(list)
  const texts = seen.filter(
    (object): object is CAffLiePt => object instanceof CAffLiePt && !(object instanceof CImage),
  )
  const marks = seen.flatMap(marksOf)
  const asked = new Set(objects)
  const made = new Map(texts.map(text => [text, boxAsMade(text)]))
  const taken = new Map(texts.map(text => [text, boxOf(text.emprise)]))
  const before = texts.map(({ fit }) => JSON.stringify(fit))
  const give = (text: CAffLiePt, fit: Fit) => {
    text.fit = fit
    taken.set(text, boxOf(text.emprise))
  }
  /** Gives a text letters so many times as large, if there is room. */
  const grows = (text: CAffLiePt, scale: number): boolean => {
    const own = made.get(text) as Box
    const others = texts.filter(other => other !== text).map(other => taken.get(other) as Box)
    const free = [...others, ...marks].filter(other => !overlap(own, other))
    // In a part of the figure a text can be wider than the window.
    const right = text instanceof CCommentaire ? dimf.x : Math.max(own.right, dimf.x)
    const bottom = Math.max(own.bottom, dimf.y)
    const fits = [{ ...asMade, scale }]
    // What has no room at the right edge goes to the left, or on in another line.
    const width = (right - own.left) / scale
    if (text instanceof CCommentaire && width < own.right - own.left) fits.push({ scale, width })
    const found = fits.find(fit => {
      const box = boxWith(text, fit)
      const isInside = box.right <= right + 1 && box.bottom <= bottom + 1
      return isInside && !free.some(other => overlap(box, other))
    })
    if (found) give(text, found)
    return found !== undefined
  }
  let growing = groupsOf(texts.filter(text => asked.has(text)))
  for (const text of growing.flat()) give(text, asMade)
  for (const text of growing.flat()) grows(text, 1)
  // All grow at the same pace, so that none takes the room of another.
  for (let scale = 1; scale < coefMult && growing.length > 0; ) {
    scale = Math.min(1.06 * scale, coefMult)
    growing = growing.filter(group => {
      const keepsSmall = (other: CAffLiePt) =>
        !asked.has(other) && scaleOf(other) < scale && group.some(text => areAlike(text, other))
      if (texts.some(keepsSmall)) return false
      const fits = group.map(({ fit }) => fit ?? asMade)
      const grow = group.every(text => grows(text, scale))
      if (!grow) for (const [i, text] of group.entries()) give(text, fits[i])
      return grow
    })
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
  textGrows(text) {
    const { listeProprietaire: list } = text
    addQueue(() => {
      const doc = list.documentProprietaire
      if (!doc || !list.contains(text)) return
      const texts = list.col.filter(object => object instanceof CAffLiePt)
      enlargeTexts(
        doc,
        groupsOf(texts).find(group => group.includes(text)),
      )
    }, list.id)
  },
})
