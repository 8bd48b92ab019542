/*
 * Times the drag of one point on which 333 middles, segments and circles depend, against direct
 * attribute writes on a copy of the same drawing. `figure` must have drawn before `byHand` starts,
 * since the copy is cloned from its SVG; `inTurns` keeps that order. Both sides follow `path`, and
 * `byHand` also counts on the order in which `figure` adds its objects.
 */
import { createSvgElement } from '../../src/kernel/base/dom'
import { WindowSize } from '../../src/kernel/base/values'
import { CKorvantixDoc } from '../../src/kernel/figure/CKorvantixDoc'
import { afficheTout, updateDependants } from '../../src/kernel/model/listDisplay'
import { create } from '../../src/kernel/model/record'
import { CCercleOA } from '../../src/objects/geometry/circles'
import { CMilieu } from '../../src/objects/geometry/derivedPoints'
import { CPointBase } from '../../src/objects/geometry/points'
import { CSegment } from '../../src/objects/geometry/segments'
import { inTurns } from './inTurns'

const groups = 333
/**
 * A grid of 20 columns: i = 45 is in column 5 of row 2, at (250, 110). The last one, i = 332, is
 * at (530, 530), still inside the 900 by 600 picture.
 */
const place = (i: number) => ({ x: 50 + (i % 20) * 40, y: 50 + Math.floor(i / 20) * 30 })
/**
 * The periods 97 and 61 have no common factor, so a position comes back only after 5,917 moves.
 */
const path = (move: number) => ({ x: 300 + (move % 97), y: 250 + (move % 61) })

/** A point, and for each of many others the middle, the segment to it and a circle around it. */
async function figure(): Promise<(move: number) => Promise<unknown>> {
  const doc = new CKorvantixDoc('fig')
  const { listePr: list } = doc
  const svg = createSvgElement('svg', { id: 'fig', width: 900, height: 600 })
  document.body.append(svg)
  Object.assign(doc, { svg, dimf: new WindowSize(900, 600) })
  const dragged = create(CPointBase, list, path(0))
  // Added before the others because `byHand` takes the first child of the SVG for the dragged
  // point.
  list.add(dragged)
  for (let i = 0; i < groups; i++) {
    const fixed = create(CPointBase, list, place(i))
    const middle = create(CMilieu, list, { point1: dragged, point2: fixed })
    // Fixed point, middle, segment, circle: `byHand` finds the elements of a group by this order,
    // four to a group.
    list.add(fixed)
    list.add(middle)
    list.add(create(CSegment, list, { point1: dragged, point2: middle }))
    list.add(create(CCercleOA, list, { o: middle, a: fixed }))
  }
  list.positionne(false, doc.dimf)
  await afficheTout(list)
  return move => {
    // The coordinates are set directly on the point, so its dependants must be positioned again
    // before they are displayed.
    Object.assign(dragged, path(move))
    list.positionneDependantsDe(false, doc.dimf, dragged)
    return updateDependants(list, dragged)
  }
}

/** A copy of the picture, its attributes written by the shortest code that does it. */
function byHand(): (move: number) => Promise<unknown> {
  // Looked up before the copy joins the page, as the copy carries the same id.
  const svg = document.getElementById('fig')?.cloneNode(true) as SVGSVGElement
  document.body.append(svg)
  const [dragged, ...others] = [...svg.children] as SVGElement[]
  const drawn = Array.from({ length: groups }, (_, i) => {
    // Group 2 takes elements 8 to 11; the first, its fixed point, is skipped because it never
    // moves.
    const [, middle, segment, circle] = others.slice(4 * i, 4 * i + 4)
    return { ...place(i), middle, segment, circle }
  })
  // `setAttribute` turns the number into text itself; the cast only satisfies the type checker.
  const write = (element: SVGElement, name: string, value: number) =>
    element.setAttribute(name, value as unknown as string)
  return async move => {
    const { x, y } = path(move)
    write(dragged, 'cx', x)
    write(dragged, 'cy', y)
    for (const { x: fx, y: fy, middle, segment, circle } of drawn) {
      const mx = (x + fx) / 2
      const my = (y + fy) / 2
      write(middle, 'cx', mx)
      write(middle, 'cy', my)
      write(segment, 'x1', x)
      write(segment, 'y1', y)
      write(segment, 'x2', mx)
      write(segment, 'y2', my)
      write(circle, 'cx', mx)
      write(circle, 'cy', my)
      // The circle has the middle as centre and passes through the fixed point, so its radius is
      // their distance.
      write(circle, 'r', Math.hypot(fx - mx, fy - my))
    }
  }
}

export default () => inTurns(figure, byHand)
