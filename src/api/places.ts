import type { Position } from '../kernel/base/values'
import type { CRepere } from '../objects/geometry/frame'
import type { Amount } from './amounts'
import { checkNumber } from './options'

interface Coordinates {
  readonly x: Amount
  readonly y: Amount
  readonly rep?: CRepere
}

/** Where plain coordinates lie in the figure; a frame counts them, if there is one. */
export function placeOf({ x, y, rep }: Coordinates): Position {
  const at = { x: checkNumber(x.given, 'x'), y: checkNumber(y.given, 'y') }
  return rep ? rep.getAbsCoord(at.x, at.y) : at
}
