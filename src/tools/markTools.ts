import { StrokeStyle } from '../kernel/base/colors'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import {
  CMarqueAngleGeometrique,
  CMarqueAngleOriente,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
} from '../objects/display/angleMarks'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { aPoint, aSegment } from './kinds'
import { sequence } from './sequence'
import type { LevelOfUse, Tool, ToolName } from './Tool'

const { styleTraitContinu: lineStyle } = StrokeStyle

export const marqueSeg = sequence({
  name: 'MarqueSeg',
  id: 33091,
  level: 0,
  at: ['Marques', 1],
  styles: ['segmentMark', 'line'],
  starts: { lineStyle, thickness: 2 },
  pick: [[aSegment, 'indSeg']],
  make({ list, styles }, segmentAssocie) {
    const { couleur, style } = styles.line()
    const motif = styles.styleMarqueSegment
    return create(CMarqueSegment, list, { couleur, style, segmentAssocie, motif })
  },
})

function angleMark(
  name: ToolName,
  id: number,
  level: LevelOfUse,
  order: number,
  type: ClassOf<CMarqueAngleGeometrique>,
  arrows: readonly 'arrow'[] = ['arrow'],
): Tool {
  return sequence({
    ...{ name, id, level, at: ['Marques', order], starts: { lineStyle } },
    styles: ['angleMark', ...arrows, 'line', 'surface'],
    pick: [
      [aPoint, 'ind2Pt1'],
      [aPoint, 'indSommet'],
      [aPoint, 'ind3Pt3'],
    ],
    make({ list, styles }, a, o, b) {
      const { couleur, style } = styles.line()
      const { styleMarqueAngle: styleMarque, styleFleche: motifFleche } = styles
      const look = { couleur, style, styleMarque, motifFleche, rayon: 16 }
      return create(type, list, { ...look, a, o, b })
    },
  })
}

export const angleMarks: readonly Tool[] = [
  angleMark('MarqueAng', 32841, 0, 2, CMarqueAngleGeometrique, []),
  angleMark('MarqueAngOr', 32842, 2, 3, CMarqueAngleOriente),
  angleMark('MarqueAngOrSD', 33047, 2, 4, CMarqueAngleOrienteDirecte),
  angleMark('MarqueAngOrSI', 33048, 2, 5, CMarqueAngleOrienteIndirecte),
]
