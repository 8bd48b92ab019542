import { arcAngleForm, radiusForm } from '../dialogs/geometryForms'
import { StrokeStyle } from '../kernel/base/colors'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../objects/geometry/arcs'
import { type CCercle, CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import { CVecteur } from '../objects/geometry/segments'
import { anyPoint } from './kinds'
import { aUnitLength } from './needs'
import { sequence } from './sequence'
import type { LevelOfUse, Tool, ToolName } from './Tool'

export const cerOA = sequence({
  name: 'CerOA',
  id: 32794,
  level: 0,
  at: ['Cercles', 1],
  styles: ['line'],
  pick: [
    [anyPoint, 'indCentre'],
    [anyPoint, 'indPtCer'],
  ],
  make: ({ list, styles }, o, a) => create(CCercleOA, list, { ...styles.line(), o, a }),
})

/** A pair of compasses: two points for the radius, which may also be the centre. */
export const cerOAB = sequence({
  name: 'CerOAB',
  id: 33001,
  level: 0,
  at: ['Cercles', 3],
  styles: ['line'],
  pick: [
    [anyPoint, 'indRay1'],
    [anyPoint, 'indRay2'],
    [anyPoint, 'indCentre'],
  ],
  again: true,
  make({ list, styles }, a, b, o): CCercle {
    if (o === a || o === b)
      return create(CCercleOA, list, { ...styles.line(), o, a: o === a ? b : a })
    return create(CCercleOAB, list, { ...styles.line(), o, a, b })
  },
  preview({ list, styles }, a, b, o) {
    const style = new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1)
    return [
      create(CVecteur, list, { style, point1: a, point2: b, nomMasque: true }),
      create(CVecteur, list, { style, point1: b, point2: a, nomMasque: true }),
      create(CCercleOAB, list, { ...styles.line(), o, a, b }),
    ]
  },
})

export const cerOR = sequence({
  name: 'CerOR',
  id: 32797,
  level: 0,
  at: ['Cercles', 2],
  styles: ['line'],
  available: aUnitLength,
  pick: [[anyPoint, 'indCentre']],
  form: radiusForm,
  asksOutside: true,
  make: ({ list, styles }, o, values) =>
    create(CCercleOR, list, { ...styles.line(), o, ...values }),
})

function arc(
  name: ToolName,
  id: number,
  level: LevelOfUse,
  order: number,
  type: ClassOf<CArcDeCercle>,
): Tool {
  return sequence({
    ...{ name, id, level, at: ['Cercles', order], styles: ['line'] },
    pick: [
      [anyPoint, 'indCentre'],
      [anyPoint, 'debArc'],
      [anyPoint, 'finArc'],
    ],
    make: ({ list, styles }, o, a, pointFinArc) =>
      create(type, list, { ...styles.line(), o, a, pointFinArc }),
  })
}

function arcByAngle(
  name: ToolName,
  id: number,
  level: LevelOfUse,
  order: number,
  type: ClassOf<CArcDeCercle>,
): Tool {
  return sequence({
    ...{ name, id, level, at: ['Cercles', order], styles: ['line'] },
    pick: [
      [anyPoint, 'indCentre'],
      [anyPoint, 'debArc'],
    ],
    form: arcAngleForm,
    make: ({ list, styles }, o, a, values) =>
      create(type, list, { ...styles.line(), o, a, ...values }),
  })
}

export const arcsByAngle: readonly Tool[] = [
  arcByAngle('ArcPetitParAng', 32798, 2, 10, CArcDeCercle),
  arcByAngle('ArcGrandParAng', 32796, 2, 11, CGrandArcDeCercle),
  arcByAngle('ArcDirectParAng', 32795, 2, 12, CArcDeCercleDirect),
  arcByAngle('ArcIndirectParAng', 32793, 2, 13, CArcDeCercleIndirect),
]

export const arcs: readonly Tool[] = [
  arc('ArcPetit', 33104, 0, 4, CArcDeCercle),
  arc('ArcGrand', 33105, 0, 5, CGrandArcDeCercle),
  arc('ArcDirect', 33106, 2, 8, CArcDeCercleDirect),
  arc('ArcIndirect', 33107, 2, 9, CArcDeCercleIndirect),
]
