import { CPt } from '../../objects/geometry/points'
import { construction } from './construction'

// Angles as formulas: "90" would mean another one in a figure that counts in radians.
const right = 'arccos(0)'

/** The square A B C D, counterclockwise. */
export const carreDirect = construction('CarreDirect', [CPt, CPt], (b, A, B) => {
  const D = b.turned(B, A, right)
  const C = b.turned(A, B, `-${right}`)
  return { C, D }
})
