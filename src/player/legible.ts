import { addQueue } from '../kernel/base/queue'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { installHooks } from '../kernel/hooks'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isShown, redessine } from '../kernel/model/listDisplay'
import { CMacro } from '../objects/macros/CMacro'
import { asMade, CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { type Box, marksOf, overlap } from './obstacles'
import { areAlike, groupsOf, step, TextGroup } from './TextGroup'
import { boxAsMade, boxWith, narrow, TextRoom } from './TextRoom'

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
  const { texts } = new TextRoom(seenIn(list), dimf)
  const before = texts.map(({ text }) => JSON.stringify(text.fit))
  const asked = new Set(objects)
  const own = texts.filter(({ text }) => asked.has(text))
  const others = texts.filter(({ text }) => !asked.has(text))
  const all = groupsOf(own, (a, b) => areAlike(a.text, b.text)).map(
    group => new TextGroup(group, others),
  )
  const moving = all.filter(group => !isRead || !group.isAtRest())
  for (const group of moving) group.startsAnew()
  // The others go only where they would be in the way.
  const groups = all.filter(group => moving.includes(group) || !group.stays())
  for (const group of groups) group.startsAnew()
  // All grow at the same pace, so that none takes the room of another.
  let growing = groups
  for (let scale = 1; scale < coefMult && growing.length > 0; ) {
    scale = Math.min(step * scale, coefMult)
    growing = growing.filter(group => group.grows(scale))
  }
  for (const group of groups) group.findsPlace()
  for (const group of objects === list.col ? moving : groups) group.settles()
  const changed = texts
    .map(({ text }) => text)
    .filter(({ fit }, i) => JSON.stringify(fit) !== before[i])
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
        groupsOf(texts, areAlike).find(group => group.includes(text)),
        true,
      )
    }, list.id)
  },
})
