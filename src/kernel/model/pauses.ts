import { addQueue } from '../base/queue'
import type { CElementBase } from './CElementBase'
import type { CElementGraphique, Look } from './CElementGraphique'
import { type CListeObjets, type Pause, Step } from './CListeObjets'
import { isShown, redessine, updateDrawings } from './listDisplay'

/** So many looks may wait to be shown, of 1.5 kB each; a pause without any counts for ten. */
const mostWaiting = 200_000
const pauseWeight = 10

/** What the figure still has to draw, as it looks now. */
function endStep(list: CListeObjets): ReadonlyMap<CElementGraphique, Look> {
  const { documentProprietaire: doc, step } = list
  const { waiting, looks } = step
  list.step = new Step()
  list.redraw = null
  if (!doc?.svg) return looks
  for (const object of new Set([...waiting].flatMap(sets => [...sets].flat())))
    if (isShown(object) && list.contains(object) && !object.hasComponent())
      looks.set(object, object.look(doc.svg, doc.couleurFond, !doc.masquesVisibles))
  return looks
}

/**
 * Shows the figure as it is now for some seconds, when its turn has come. Programs go on at once: what
 * they change from then on is seen after the pause, though all is long done by then.
 */
export function pause(list: CListeObjets, seconds: number): Promise<unknown> {
  if (list.pauses > mostWaiting)
    throw new Error(
      'Too many steps wait to be shown, since a program goes on while the figure pauses: ' +
        'addTimerButton repeats what has no end',
    )
  const looks = endStep(list)
  const weight = pauseWeight + looks.size
  list.pauses += weight
  let isOver = false
  const coming: Pause = {
    looks,
    end() {
      isOver = true
    },
  }
  list.coming.add(coming)
  const show = async () => {
    const svg = list.documentProprietaire?.svg
    if (svg) for (const [object, look] of looks) object.showLook(svg, look)
    coming.looks = new Map()
    if (isOver) return
    await new Promise<void>(resolve => {
      coming.end = resolve
      setTimeout(resolve, seconds * 1000)
    })
  }
  return addQueue(show, list.id).finally(() => {
    list.pauses -= weight
    list.coming.delete(coming)
  })
}

/**
 * Redraws what the user has changed: that is seen at once, also while a program pauses. Steps that would
 * still show it as it was are over with that.
 */
export function answer(list: CListeObjets, objects: readonly CElementBase[]): void {
  const coming = [...list.coming]
  if (coming.some(({ looks }) => looks.size > 0 && objects.some(object => looks.has(object))))
    for (const pause of coming) pause.end()
  else if (coming.length > 0) updateDrawings(list, objects, new Map())
  redessine(list, objects)
}

/** Recomputes and redraws what the user moves. */
export function follow(list: CListeObjets, objects: readonly CElementBase[] = list.col): void {
  list.recalcule(objects, false)
  answer(list, objects)
}
