import { CalcNatures } from '../kernel/base/kinds'
import { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPointBase } from '../objects/geometry/points'
import { pageSize } from '../player/figures/Recipe'

/** Brings the frame of a figure, if it has one, to the middle of a window. */
export function centre(doc: CKorvantixDoc, dimf: WindowSize): CKorvantixDoc {
  const { listePr: list } = doc
  list.positionneFull(false, dimf)
  const frame = list.col.find(object => object.estDeNatureCalcul(CalcNatures.NRepere))
  if (frame?.existe) {
    const { origine } = frame
    list.translateDe(Math.round(dimf.x / 2 - origine.x), Math.round(dimf.y / 2 - origine.y))
  }
  return doc
}

/** Brings a figure that was made for a page to the middle of a window. */
export function centrePage(doc: CKorvantixDoc, dimf: WindowSize): CKorvantixDoc {
  const { dimMinFig, listePr: list } = doc
  const dx = Math.round((Math.max(dimf.x, dimMinFig.x) - pageSize.x) / 2)
  const dy = Math.round((Math.max(dimf.y, dimMinFig.y) - pageSize.y) / 2)
  const points = list.col.filter(object => object instanceof CPointBase)
  const free = points.filter(point => !point.fixed)
  // A graph moves under the formulas in its corner; where all is pinned, all of it moves.
  for (const point of free.length > 0 ? free : points) point.translateDe(dx, dy)
  // In a smaller place it can be reached by scrolling, as before.
  if (dimMinFig.x > 0) doc.dimMinFig = new WindowSize(dimMinFig.x + dx, dimMinFig.y + dy)
  return doc
}
