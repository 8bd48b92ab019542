/*
 * Builds plane figures in which a special property comes from how the points are constructed, so
 * that it still holds after a point is dragged. Each entry of `basicFigures` starts a new `Sketch`
 * through `base` or `regular`, so no state is shared between two figures. `base` gives A, B and
 * the side AB; the entry then adds the remaining points, joins them and marks equal sides or right
 * angles. Order counts, as an object can only be built on points and lines that already exist.
 */
import { StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs, SegmentMarkKinds } from '../../kernel/base/styles'
import { colours, flatAngle, hidden, type Look, rightAngle } from '../../objects/Builder'
import { CMarqueAngleGeometrique } from '../../objects/display/angleMarks'
import { CCercleOA } from '../../objects/geometry/circles'
import {
  CDroiteParallele,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../../objects/geometry/derivedLines'
import type { CDroite } from '../../objects/geometry/lines'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { CMarqueSegment } from '../../objects/geometry/segmentMark'
import { CSegment } from '../../objects/geometry/segments'
import { Recipe } from './Recipe'

const { first, second } = colours

/** The name of a point, outside the figure in a direction in degrees. */
function name(nom: string, degrees: number): Look {
  // Page ordinates grow downwards, hence the minus sign before the sine: 90 degrees gives `decX`
  // -5 and `decY` -27, which is above the point.
  const angle = (degrees * Math.PI) / 180
  return { nom, couleur: first, decX: 17 * Math.cos(angle) - 5, decY: -17 * Math.sin(angle) - 10 }
}

/** A point to be dragged is larger than one that only follows. */
const free = (nom: string, at: number): Look => ({ ...name(nom, at), motif: PointMotifs.grandRond })
const led = (nom: string, at: number): Look => ({ ...name(nom, at), motif: PointMotifs.petitRond })

/** A plane figure with the marks of a school book. Its sides are segments, ready to be built on. */
class Sketch extends Recipe {
  side(point1: CPt, point2: CPt, width = 2): CSegment {
    const style = this.style(StrokeStyle.styleTraitContinu, width)
    return this.add(CSegment, { point1, point2, couleur: first, style, nomMasque: true })
  }

  /** The sides from each point to the next. */
  sides(...points: CPt[]): CSegment[] {
    // `slice(1)` shifts the indices by one, so `points[k]` is the point before `point`. The
    // outline is not closed by itself: n points give n - 1 sides, and a caller repeats the first
    // point to come back to it.
    return points.slice(1).map((point, k) => this.side(points[k], point))
  }

  /** Abscissae on it grow downwards where the line goes to the right. */
  perpendicular(a: CPt, d: CDroite): CDroite {
    return this.add(CDroitePerpendiculaire, { a, d, ...hidden })
  }

  /**
   * The vertex of the angle is the middle point of each triple.
   */
  rightAngles(...corners: [CPt, CPt, CPt][]): void {
    const style = this.style(StrokeStyle.styleTraitContinu, 2)
    for (const [a, o, b] of corners)
      this.add(CMarqueAngleGeometrique, { a, o, b, rayon: 13, couleur: second, style })
  }

  /**
   * Sides given in one call get the same mark; a second group of another length needs another
   * `motif`.
   */
  equal(sides: readonly CSegment[], motif: number = SegmentMarkKinds.marqueSimple): void {
    const style = this.style(StrokeStyle.styleTraitContinu, 2)
    for (const segmentAssocie of sides)
      this.add(CMarqueSegment, { segmentAssocie, motif, couleur: second, style })
  }
}

/** How wide the parallel sides of a trapezium are, which tells them from the others. */
const parallels = 4

/** A figure on its side [AB], which begins at a place of the page. */
function base(x: number, y: number, length: number, width?: number) {
  // Without a `width`, `undefined` reaches `side` and its default of 2 applies.
  const s = new Sketch()
  const a = s.point(x, y, free('A', 215))
  const b = s.point(x + length, y, free('B', -35))
  return { s, a, b, ab: s.side(a, b, width) }
}

/** Regular polygon about a free centre, its first vertex in a direction that gives it a level side. */
function regular(names: string, start: number): Recipe {
  const s = new Sketch()
  const centre = s.point(300, 205, free('O', -90))
  const angle = (start * Math.PI) / 180
  const [x, y] = [300 + 125 * Math.cos(angle), 205 - 125 * Math.sin(angle)]
  const vertices: CPt[] = [s.point(x, y, free(names[0], start))]
  // A formula, not a number: for five names it is two flat angles divided by 5.
  const turn = `2*${flatAngle}/${names.length}`
  // Each vertex is the one before it turned about the centre, so only the centre and the first
  // vertex are free. The directions of the names are worked out once, here: B of the pentagon has
  // 90 + 72 = 162 degrees.
  for (let n = 1; n < names.length; n++)
    vertices.push(
      s.turned(vertices[n - 1], centre, turn, led(names[n], start + (n * 360) / names.length)),
    )
  s.equal(s.sides(...vertices, vertices[0]))
  return s
}

export const basicFigures = {
  triangle() {
    const { s, a, b } = base(170, 290, 260)
    // AB is already there from `base`, so the path runs from B over C to A and adds just the two
    // missing sides.
    s.sides(b, s.point(250, 110, free('C', 90)), a)
    return s
  },

  rightTriangle() {
    const { s, a, b, ab } = base(170, 290, 260)
    // C can only slide on the perpendicular through A, which keeps the angle right; the negative
    // abscissa puts it above AB.
    const c = s.onLine(s.perpendicular(a, ab), -0.7, free('C', 90))
    s.sides(b, c, a)
    s.rightAngles([b, a, c])
    return s
  },

  isoscelesTriangle() {
    const { s, a, b } = base(190, 300, 220)
    // Any point of the perpendicular bisector is as far from A as from B, so BC and CA stay equal
    // wherever C is dragged.
    const axis = s.add(CMediatrice, { point1: a, point2: b, ...hidden })
    s.equal(s.sides(b, s.onLine(axis, -0.9, free('C', 90)), a))
    return s
  },

  rightIsoscelesTriangle() {
    const { s, a, b, ab } = base(195, 300, 210)
    const c = s.turned(b, a, rightAngle, led('C', 90))
    // The first side, BC, is the hypotenuse and is left out of the equal ones.
    const [, ca] = s.sides(b, c, a)
    s.rightAngles([b, a, c])
    s.equal([ab, ca])
    return s
  },

  equilateralTriangle() {
    const { s, a, b, ab } = base(175, 305, 250)
    s.equal([ab, ...s.sides(b, s.turned(b, a, `${flatAngle}/3`, led('C', 90)), a)])
    return s
  },

  square() {
    const { s, a, b, ab } = base(195, 305, 210)
    const d = s.turned(b, a, rightAngle, led('D', 145))
    // A turns about B the opposite way to B about A, so that C and D lie on the same side of AB.
    const c = s.turned(a, b, `-${rightAngle}`, led('C', 35))
    s.equal([ab, ...s.sides(b, c, d, a)])
    s.rightAngles([d, a, b], [a, b, c], [b, c, d], [c, d, a])
    return s
  },

  rectangle() {
    const { s, a, b, ab } = base(160, 285, 280)
    const d = s.onLine(s.perpendicular(a, ab), -0.6, free('D', 145))
    // C is B moved by the vector from A to D, so one right angle at A is enough to make the other
    // three.
    const c = s.moved(b, a, d, led('C', 35))
    s.sides(b, c, d, a)
    s.rightAngles([d, a, b], [a, b, c], [b, c, d], [c, d, a])
    return s
  },

  parallelogram() {
    const { s, a, b, ab } = base(145, 280, 230)
    const d = s.point(225, 120, free('D', 125))
    // With A at (145, 280), B at (375, 280) and D at (225, 120), C begins at (455, 120).
    const [bc, cd, da] = s.sides(b, s.moved(b, a, d, led('C', 35)), d, a)
    s.equal([ab, cd])
    s.equal([bc, da], SegmentMarkKinds.marqueDouble)
    return s
  },

  rhombus() {
    const { s, a, b, ab } = base(150, 280, 200)
    // D stays on the circle about A through B, so AD equals AB; moving B along AD then gives the
    // other two sides the same length.
    const cercleLie = s.add(CCercleOA, { o: a, a: b, masque: true })
    const d = s.add(CPointLieCercle, { cercleLie, abscisse: 1.05, ...free('D', 125) })
    s.equal([ab, ...s.sides(b, s.moved(b, a, d, led('C', 35)), d, a)])
    return s
  },

  trapezium() {
    const { s, a, b, ab } = base(150, 280, 300, parallels)
    const d = s.point(220, 120, free('D', 115))
    const parallel = s.add(CDroiteParallele, { a: d, d: ab, ...hidden })
    const c = s.onLine(parallel, 0.47, free('C', 65))
    // These sides are drawn one by one because CD alone takes the width of AB.
    s.side(b, c)
    s.side(c, d, parallels)
    s.side(d, a)
    return s
  },

  rightTrapezium() {
    const { s, a, b, ab } = base(160, 280, 280, parallels)
    const d = s.onLine(s.perpendicular(a, ab), -0.57, free('D', 145))
    const parallel = s.add(CDroiteParallele, { a: d, d: ab, ...hidden })
    const c = s.onLine(parallel, 0.6, free('C', 55))
    s.side(b, c)
    s.side(c, d, parallels)
    s.side(d, a)
    // CD is parallel to AB, so the perpendicular AD makes a right angle at D as well as at A.
    s.rightAngles([b, a, d], [a, d, c])
    return s
  },

  isoscelesTrapezium() {
    const { s, a, b } = base(150, 280, 300, parallels)
    const d = s.point(220, 120, free('D', 115))
    const axis = s.add(CMediatrice, { point1: a, point2: b, ...hidden })
    // The reflection swaps A with B and D with C, which makes BC equal to AD and keeps CD parallel
    // to AB. With the axis at 300, D at 220 puts C at 380.
    const c = s.reflected(d, axis, led('C', 65))
    const bc = s.side(b, c)
    s.side(c, d, parallels)
    s.equal([bc, s.side(d, a)])
    return s
  },

  // Vertices at 60 and 120 degrees give a level side at the top.
  hexagon: () => regular('ABCDEF', 0),
  // Vertices at 234 and 306 degrees give a level side at the bottom.
  pentagon: () => regular('ABCDE', 90),
}
