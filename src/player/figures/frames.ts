import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { flatAngle, rightAngle } from '../../objects/Builder'
import { CPointImage } from '../../objects/display/images'
import { CRotation } from '../../objects/display/transformations'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CRepere } from '../../objects/geometry/frame'
import { CDroiteAB } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { CVecteur } from '../../objects/geometry/segments'
import { Recipe } from './Recipe'

/** The points of a frame: names beside the tips of arrows, or else between the lines of a grid. */
const points = ({ vectors }: FrameLook) => {
  const motif = vectors ? PointMotifs.petitRond : PointMotifs.croix
  return {
    origin: { nom: 'O', motif, decX: -17, decY: 3 },
    first: { nom: 'I', motif, decX: vectors ? -3 : -10, decY: vectors ? 6 : 3 },
    second: { nom: 'J', motif, decX: vectors ? -19 : -15, decY: vectors ? -10 : 3 },
  }
}

const lineColor = new RgbaColor(206, 215, 224)
const dotColor = new RgbaColor(150, 163, 176)

type Angles = 'degree' | 'radian'

interface FrameLook {
  readonly vectors?: boolean
  readonly grid?: 'lines' | 'dots'
}

/** The grid, the axes, and the unit vectors where they are wanted. */
function drawFrame(r: Recipe, o: CPt, i: CPt, j: CPt, { vectors, grid }: FrameLook): void {
  const lines = grid === 'lines'
  const frame = r.add(CRepere, {
    o,
    i,
    j,
    quadrillageHorizontal: lines,
    quadrillageVertical: lines,
    pointilles: grid === 'dots',
    style: r.style(StrokeStyle.styleTraitContinu),
    tag: 'rep',
  })
  frame.donneCouleur(lines ? lineColor : dotColor)
  for (const end of [i, j]) r.add(CDroiteAB, { a: o, b: end, nomMasque: true })
  if (!vectors) return
  for (const end of [i, j])
    r.add(CVecteur, {
      point1: o,
      point2: end,
      nomMasque: true,
      style: r.style(StrokeStyle.styleTraitContinu, 2),
    })
}

export const frameFigures = {
  empty: (angles: Angles = 'degree') => new Recipe(angles),

  /** A segment to drag, which all lengths are compared to. */
  withUnit(angles: Angles = 'degree') {
    const r = new Recipe(angles)
    const o = r.point(40, 30, { nom: 'O', decX: -4, decY: 4 })
    const axis = r.add(CDroiteDirectionFixe, {
      a: o,
      droiteHorizontale: true,
      longueurVecteur: 40,
      masque: true,
      nomMasque: true,
    })
    const i = r.onLine(axis, 1, { nom: 'I', decX: -2, decY: 4 })
    r.segment(o, i)
    r.unit(o, i)
    return r
  },

  /** Origin and first unit point can be dragged, the first axis stays level. */
  orthonormal(angles: Angles, look: FrameLook) {
    const r = new Recipe(angles)
    const { origin, first, second } = points(look)
    const o = r.point(300, 250, origin)
    const axis = r.add(CDroiteDirectionFixe, {
      a: o,
      droiteHorizontale: true,
      longueurVecteur: 40,
      masque: true,
      nomMasque: true,
    })
    const i = r.onLine(axis, 1, first)
    const j = r.turned(i, o, rightAngle, second)
    r.unit(o, i)
    drawFrame(r, o, i, j, look)
    return r
  },

  /** All three points can be dragged; turns are written with the flat angle of the figure. */
  free(angles: Angles, look: FrameLook) {
    const r = new Recipe(angles)
    r.calculation('plat', flatAngle)
    r.calculation('angvar', 'plat/3')
    const { origin, first, second } = points(look)
    const o = r.point(300, 250, origin)
    const i = r.point(340, 250, first)
    const transformation = r.add(CRotation, { centre: o, angle: r.angle('plat/2') })
    const corner = r.add(CPointImage, {
      antecedent: i,
      transformation,
      masque: true,
      nomMasque: true,
    })
    const axis = r.add(CDroiteAB, { a: o, b: corner, masque: true, nomMasque: true })
    const j = r.onLine(axis, 1, second)
    r.unit(o, i)
    drawFrame(r, o, i, j, look)
    return r
  },
}
