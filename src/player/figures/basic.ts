import { StrokeStyle } from '../../kernel/base/colors'
import { CMarqueAngleDroit } from '../../objects/display/angleMarks'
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
import { type Look, Recipe } from './Recipe'

const hidden = { masque: true, nomMasque: true }

/** Where a name lies beside its point. */
const below = (nom: string): Look => ({ nom, decX: -4, decY: 4 })
const above = (nom: string): Look => ({ nom, decX: -4, decY: -24 })

/** A recipe with two free points from which the rest of the figure follows. */
function base(): { r: Recipe; a: CPt; b: CPt } {
  const r = new Recipe()
  return { r, a: r.point(160, 330, below('A')), b: r.point(380, 330, below('B')) }
}

function perpendicular(r: Recipe, a: CPt, d: CDroite): CDroitePerpendiculaire {
  return r.add(CDroitePerpendiculaire, { a, d, ...hidden })
}

function rightAngle(r: Recipe, perp: CDroitePerpendiculaire): void {
  r.add(CMarqueAngleDroit, { perp, rayon: 12 })
}

function equalSides(r: Recipe, ...sides: [CPt, CPt][]): void {
  for (const [a, b] of sides) {
    const segmentAssocie = r.segment(a, b)
    r.add(CMarqueSegment, { segmentAssocie, style: r.style(StrokeStyle.styleTraitContinu) })
  }
}

/** Regular polygon about a free centre. */
function regular(sides: number, names: string): Recipe {
  const r = new Recipe()
  const centre = r.point(300, 240, below('O'))
  const vertices: CPt[] = [r.point(430, 240, { nom: names[0], decX: 8, decY: -10 })]
  for (const nom of names.slice(1))
    vertices.push(r.turned(vertices[vertices.length - 1], centre, `360/${sides}`, { nom }))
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
    const perp = perpendicular(r, a, r.segment(a, b))
    r.polygon(a, b, r.onLine(perp, 0.75, above('C')))
    rightAngle(r, perp)
    return r
  },

  isoscelesTriangle() {
    const { r, a, b } = base()
    const axis = r.add(CMediatrice, { point1: a, point2: b, ...hidden })
    const c = r.onLine(axis, 0.8, above('C'))
    r.polygon(a, b, c)
    equalSides(r, [a, c], [b, c])
    return r
  },

  rightIsoscelesTriangle() {
    const { r, a, b } = base()
    const perp = perpendicular(r, a, r.segment(a, b))
    const c = r.turned(b, a, '90', above('C'))
    r.polygon(a, b, c)
    rightAngle(r, perp)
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
    const d = r.onLine(perpendicular(r, a, r.segment(a, b)), 0.6, above('D'))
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
    const parallel = r.add(CDroiteParallele, { a: d, d: r.segment(a, b), ...hidden })
    r.polygon(a, b, r.onLine(parallel, 0.5, above('C')), d)
    return r
  },

  rightTrapezium() {
    const { r, a, b } = base()
    const ab = r.segment(a, b)
    const perp = perpendicular(r, a, ab)
    const d = r.onLine(perp, 0.6, above('D'))
    const parallel = r.add(CDroiteParallele, { a: d, d: ab, ...hidden })
    r.polygon(a, b, r.onLine(parallel, 0.6, above('C')), d)
    rightAngle(r, perp)
    return r
  },

  isoscelesTrapezium() {
    const { r, a, b } = base()
    const d = r.point(210, 190, above('D'))
    const axis = r.add(CMediatrice, { point1: a, point2: b, ...hidden })
    r.polygon(a, b, r.reflected(d, axis, above('C')), d)
    return r
  },

  hexagon: () => regular(6, 'ABCDEF'),
  pentagon: () => regular(5, 'ABCDE'),
}
