import { StrokeStyle } from '../../kernel/base/colors'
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
import type { Look } from './Builder'
import { Recipe } from './Recipe'

const hidden = { masque: true, nomMasque: true }

/** Where a name lies beside its point. */
const below = (nom: string): Look => ({ nom, decX: -4, decY: 4 })
const above = (nom: string): Look => ({ nom, decX: -4, decY: -24 })

/** A recipe with two free points from which the rest of the figure follows. */
function base(): { r: Recipe; a: CPt; b: CPt } {
  const r = new Recipe()
  return { r, a: r.point(160, 330, below('A')), b: r.point(380, 330, below('B')) }
}

/** A side by itself, for what is built on it; the polygon shows it. */
function side(r: Recipe, point1: CPt, point2: CPt): CSegment {
  return r.add(CSegment, { point1, point2, ...hidden })
}

/** Abscissae on it grow downwards where the side goes to the right. */
function perpendicular(r: Recipe, a: CPt, d: CDroite): CDroitePerpendiculaire {
  return r.add(CDroitePerpendiculaire, { a, d, ...hidden })
}

function rightAngle(r: Recipe, a: CPt, o: CPt, b: CPt): void {
  r.add(CMarqueAngleGeometrique, { a, o, b, rayon: 12 })
}

function equalSides(r: Recipe, ...sides: [CPt, CPt][]): void {
  for (const [a, b] of sides) {
    const segmentAssocie = side(r, a, b)
    r.add(CMarqueSegment, { segmentAssocie, style: r.style(StrokeStyle.styleTraitContinu) })
  }
}

/** Regular polygon about a free centre. */
function regular(names: string): Recipe {
  const r = new Recipe()
  const centre = r.point(300, 240, below('O'))
  const vertices: CPt[] = []
  for (const [n, nom] of [...names].entries()) {
    // Names lie outside, in line with the centre.
    const angle = (2 * Math.PI * n) / names.length
    const look = { nom, decX: 16 * Math.cos(angle) - 5, decY: -16 * Math.sin(angle) - 10 }
    const last = vertices.at(-1)
    vertices.push(
      last === undefined
        ? r.point(430, 240, look)
        : r.turned(last, centre, `360/${names.length}`, look),
    )
  }
  r.polygon(...vertices)
  return r
}

export const basicFigures = {
  triangle() {
    const { r, a, b } = base()
    r.polygon(a, b, r.point(230, 140, above('C')))
    return r
  },

  rightTriangle() {
    const { r, a, b } = base()
    const c = r.onLine(perpendicular(r, a, side(r, a, b)), -0.75, above('C'))
    r.polygon(a, b, c)
    rightAngle(r, b, a, c)
    return r
  },

  isoscelesTriangle() {
    const { r, a, b } = base()
    const axis = r.add(CMediatrice, { point1: a, point2: b, ...hidden })
    const c = r.onLine(axis, -0.8, above('C'))
    r.polygon(a, b, c)
    equalSides(r, [a, c], [b, c])
    return r
  },

  rightIsoscelesTriangle() {
    const { r, a, b } = base()
    const c = r.turned(b, a, '90', above('C'))
    r.polygon(a, b, c)
    rightAngle(r, b, a, c)
    equalSides(r, [a, b], [a, c])
    return r
  },

  equilateralTriangle() {
    const { r, a, b } = base()
    const c = r.turned(b, a, '60', above('C'))
    r.polygon(a, b, c)
    equalSides(r, [a, b], [b, c], [c, a])
    return r
  },

  square() {
    const { r, a, b } = base()
    const d = r.turned(b, a, '90', above('D'))
    const c = r.turned(a, b, '-90', above('C'))
    r.polygon(a, b, c, d)
    return r
  },

  rectangle() {
    const { r, a, b } = base()
    const d = r.onLine(perpendicular(r, a, side(r, a, b)), -0.6, above('D'))
    r.polygon(a, b, r.moved(b, a, d, above('C')), d)
    return r
  },

  parallelogram() {
    const { r, a, b } = base()
    const d = r.point(230, 190, above('D'))
    r.polygon(a, b, r.moved(b, a, d, above('C')), d)
    return r
  },

  rhombus() {
    const { r, a, b } = base()
    const cercleLie = r.add(CCercleOA, { o: a, a: b, masque: true })
    const d = r.add(CPointLieCercle, { cercleLie, abscisse: 1.1, ...above('D') })
    r.polygon(a, b, r.moved(b, a, d, above('C')), d)
    return r
  },

  trapezium() {
    const { r, a, b } = base()
    const d = r.point(220, 190, above('D'))
    const parallel = r.add(CDroiteParallele, { a: d, d: side(r, a, b), ...hidden })
    r.polygon(a, b, r.onLine(parallel, 0.5, above('C')), d)
    return r
  },

  rightTrapezium() {
    const { r, a, b } = base()
    const ab = side(r, a, b)
    const d = r.onLine(perpendicular(r, a, ab), -0.6, above('D'))
    const parallel = r.add(CDroiteParallele, { a: d, d: ab, ...hidden })
    r.polygon(a, b, r.onLine(parallel, 0.6, above('C')), d)
    rightAngle(r, b, a, d)
    return r
  },

  isoscelesTrapezium() {
    const { r, a, b } = base()
    const d = r.point(210, 190, above('D'))
    const axis = r.add(CMediatrice, { point1: a, point2: b, ...hidden })
    r.polygon(a, b, r.reflected(d, axis, above('C')), d)
    return r
  },

  hexagon: () => regular('ABCDEF'),
  pentagon: () => regular('ABCDE'),
}
