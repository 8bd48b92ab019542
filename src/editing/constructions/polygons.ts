import { rightAngle } from '../../objects/Builder'
import { CPointImage } from '../../objects/display/images'
import { CSymetrieCentrale } from '../../objects/display/transformations'
import { CDroitePerpendiculaire, CMediatrice } from '../../objects/geometry/derivedLines'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CDroiteAB } from '../../objects/geometry/lines'
import { construction } from './construction'
import { aPoint } from './sources'

/** The rectangle A B C D; C can be dragged. */
export const rectangle = construction('Rectangle', [aPoint, aPoint], (b, A, B) => {
  const d = b.add(CDroiteAB, { a: A, b: B })
  const side = b.add(CDroitePerpendiculaire, { a: B, d })
  const C = b.onLine(side, -0.6)
  const D = b.moved(C, B, A)
  return { C, D }
})

/** The rhombus A C B D on a diagonal; D can be dragged. */
export const losange = construction('Losange', [aPoint, aPoint], (b, A, B) => {
  const ends = { point1: A, point2: B }
  const middle = b.add(CMilieu, ends)
  const D = b.onLine(b.add(CMediatrice, ends), 0.3)
  const transformation = b.add(CSymetrieCentrale, { centre: middle })
  const C = b.add(CPointImage, { antecedent: D, transformation })
  return { D, C }
})

/** The equilateral triangle A B C, counterclockwise. */
export const triangleEq = construction('TriangleEq', [aPoint, aPoint], (b, A, B) => ({
  C: b.turned(B, A, 'arccos(0.5)'),
}))

/** The square A B C D, counterclockwise. */
export const carreDirect = construction('CarreDirect', [aPoint, aPoint], (b, A, B) => {
  const D = b.turned(B, A, rightAngle)
  const C = b.turned(A, B, `-${rightAngle}`)
  return { C, D }
})
