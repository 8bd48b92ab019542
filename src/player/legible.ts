import { addQueue } from '../kernel/base/queue'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isShown, redessine } from '../kernel/model/listDisplay'
import { CMacro } from '../objects/macros/CMacro'
import { asMade, CAffLiePt, type Fit } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { type Box, marksOf, overlap } from './obstacles'
import { boxAsMade, boxWith, least, narrow, TextRoom } from './TextRoom'

/** From one size of letters to the next one that is tried. */
const step = 1.06

const scaleOf = ({ fit }: CAffLiePt) => fit?.scale ?? 1

/** Where texts stand as long as nothing is dragged there. */
const homes = new WeakMap<CAffLiePt, Fit | null>()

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

/** The room that a text needs at least, with its lines broken where this covers nothing else. */
export function leastRoom(text: CAffLiePt): Box {
  const made = boxAsMade(text)
  if (!(text instanceof CCommentaire) || made.right - made.left < narrow) return made
  const seen = seenIn(text.listeProprietaire).filter(object => object !== text)
  const texts = seen.filter(object => object instanceof CAffLiePt)
  const taken = [...texts.map(boxAsMade), ...seen.flatMap(object => marksOf(object))]
  const free = taken.filter(other => !overlap(made, other))
  let least = made
  for (let width = made.right - made.left; width > narrow; width *= 0.9) {
    const box = boxWith(text, { ...asMade, width })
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
 * keep theirs. While it is read, a text that goes with no point stays as it is, as long as it covers no other
 * text and no point: lines may run through it, as at a desk.
 */
export function enlargeTexts(
  { listePr: list, dimf }: CKorvantixDoc,
  objects: readonly CElementBase[] = list.col,
  isRead = false,
): void {
  const { coefMult } = list
  if (coefMult === 1) {
    const fitted = list.col.filter(object => object instanceof CAffLiePt && object.fit !== null)
    for (const text of fitted as CAffLiePt[]) text.fit = null
    if (fitted.length > 0) redessine(list, fitted)
    return
  }
  const room = new TextRoom(seenIn(list), dimf)
  const { texts } = room
  const asked = new Set(objects)
  const before = texts.map(({ fit }) => JSON.stringify(fit))
  const all = groupsOf(texts.filter(text => asked.has(text)))
  // Small letters may have got more room.
  const canStay = (text: CAffLiePt) => text.pointLie === null && scaleOf(text) >= least * coefMult
  const moving = all.filter(group => !isRead || !group.every(canStay))
  for (const text of moving.flat()) room.give(text, asMade)
  /** Whether a group can stay; what has been pushed aside comes back when it can. */
  const stays = (group: readonly CAffLiePt[]) => {
    const now = group.map(({ fit }) => fit)
    const home = group.map(text => homes.get(text) ?? null)
    return [home, now].some(fits => {
      for (const [i, text] of group.entries()) room.give(text, fits[i])
      return group.every(text => room.isStill(text))
    })
  }
  const groups = all.filter(group => moving.includes(group) || !stays(group))
  for (const text of groups.flat()) room.give(text, asMade)
  /** Has all texts of a group do the same, or none. */
  const together = (group: readonly CAffLiePt[], does: (text: CAffLiePt) => boolean): boolean => {
    const fits = group.map(({ fit }) => fit ?? asMade)
    const done = group.every(does)
    if (!done) for (const [i, text] of group.entries()) room.give(text, fits[i])
    return done
  }
  // All grow at the same pace, so that none takes the room of another.
  let growing = groups
  for (let scale = 1; scale < coefMult && growing.length > 0; ) {
    scale = Math.min(step * scale, coefMult)
    growing = growing.filter(group => {
      const keepsSmall = (other: CAffLiePt) =>
        !asked.has(other) && scaleOf(other) < scale && group.some(text => areAlike(text, other))
      return !texts.some(keepsSmall) && together(group, text => room.grows(text, scale))
    })
  }
  for (const group of groups) {
    const stand = (scale: number, mayHideLines: boolean) =>
      together(group, text => room.stands(text, scale, mayHideLines))
    let scale = scaleOf(group[0])
    const readable = Math.min(scale, least * coefMult)
    /** Rather all of a row or column have smaller letters than one is far from it. */
    const isScattered = () => {
      const [first, ...others] = group.map(({ fit }) => fit as Fit)
      const farthest = 2 * scale * group[0].taillePolice
      return others.some(({ dx, dy }) => Math.hypot(dx - first.dx, dy - first.dy) > farthest)
    }
    while (scale > readable && (!stand(scale, false) || isScattered()))
      scale = Math.max(readable, scale / step)
    if (scale > readable || stand(scale, false)) continue
    while (!stand(scale, true) && scale > 1) scale = Math.max(1, scale / step)
  }
  for (const text of (objects === list.col ? moving : groups).flat()) homes.set(text, text.fit)
  const changed = texts.filter(({ fit }, i) => JSON.stringify(fit) !== before[i])
  if (changed.length === 0) return
  // After a look at all texts, drawing them is no reason for another.
  if (objects === list.col) placed.add(changed)
  redessine(list, changed)
}

/** Texts that have found their places. */
const placed = new WeakSet<object>()

/** When texts will look for room anew, since the figure has come to rest. */
const timers = new WeakMap<CListeObjets, ReturnType<typeof setTimeout>>()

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
  figureChanges(list, objects) {
    if (placed.has(objects)) return
    clearTimeout(timers.get(list))
    const look = () => {
      const doc = list.documentProprietaire
      if (doc?.svg) enlargeTexts(doc, list.col, true)
    }
    timers.set(
      list,
      setTimeout(() => addQueue(look, list.id), 250),
    )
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
        true,
      )
    }, list.id)
  },
})
