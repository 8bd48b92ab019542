import { CalcNatures } from '../kernel/base/kinds'
import type { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CRepere } from '../objects/geometry/frame'

/** Brings the frame of a figure, if it has one, to the middle of a window. */
export function centre(doc: CKorvantixDoc, dimf: WindowSize): CKorvantixDoc {
  const { listePr: list } = doc
  list.positionneFull(false, dimf)
  const frame = list.col.find(object => object.estDeNatureCalcul(CalcNatures.NRepere))
  if (frame?.existe) {
    const { origine } = frame as CRepere
    list.translateDe(Math.round(dimf.x / 2 - origine.x), Math.round(dimf.y / 2 - origine.y))
  }
  return doc
}
