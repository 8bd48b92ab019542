/*
 * Describes the circle and arc tools as rows for sequence: the points picked, and for some the
 * answers of a form, become the arguments of make, which creates one object in the chosen line
 * style. Points arrive in the order in which they are asked, with the form's values last, so pick
 * and make have to be changed together. The arc tools come from two functions that take the class
 * of arc as a parameter and differ in how the end is given, by a third point or by an angle.
 */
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
import type { Tool, ToolRow } from './Tool'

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
    // Picks A, B, A give the circle with centre A through B. Points are compared by identity, so
    // another point in the same place makes a CCercleOAB.
    if (o === a || o === b)
      return create(CCercleOA, list, { ...styles.line(), o, a: o === a ? b : a })
    return create(CCercleOAB, list, { ...styles.line(), o, a, b })
  },
  // Two vectors run opposite ways between the radius points, so the dotted segment has a head at
  // both ends. The cases of make are not split here: a CCercleOAB is shown whatever o is.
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
  // The form's values are spread last, as fields, so their keys must be names that CCercleOR
  // knows.
  make: ({ list, styles }, o, values) =>
    create(CCercleOR, list, { ...styles.line(), o, ...values }),
})

function arc(row: ToolRow, type: ClassOf<CArcDeCercle>): Tool {
  return sequence({
    ...row,
    styles: ['line'],
    pick: [
      [anyPoint, 'indCentre'],
      [anyPoint, 'debArc'],
      [anyPoint, 'finArc'],
    ],
    make: ({ list, styles }, o, a, pointFinArc) =>
      create(type, list, { ...styles.line(), o, a, pointFinArc }),
  })
}

/**
 * Works as arc does, but a form replaces the third pick, and its values go into the object in
 * place of pointFinArc.
 */
function arcByAngle(row: ToolRow, type: ClassOf<CArcDeCercle>): Tool {
  return sequence({
    ...row,
    styles: ['line'],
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
  arcByAngle({ name: 'ArcPetitParAng', id: 32798, level: 2, at: ['Cercles', 10] }, CArcDeCercle),
  arcByAngle(
    { name: 'ArcGrandParAng', id: 32796, level: 2, at: ['Cercles', 11] },
    CGrandArcDeCercle,
  ),
  arcByAngle(
    { name: 'ArcDirectParAng', id: 32795, level: 2, at: ['Cercles', 12] },
    CArcDeCercleDirect,
  ),
  arcByAngle(
    { name: 'ArcIndirectParAng', id: 32793, level: 2, at: ['Cercles', 13] },
    CArcDeCercleIndirect,
  ),
]

/**
 * The same four classes as in arcsByAngle. Within Cercles the circles take places 1 to 3 and the
 * arcs by angle 10 to 13, so 4, 5, 8 and 9 do not clash.
 */
export const arcs: readonly Tool[] = [
  arc({ name: 'ArcPetit', id: 33104, level: 0, at: ['Cercles', 4] }, CArcDeCercle),
  arc({ name: 'ArcGrand', id: 33105, level: 0, at: ['Cercles', 5] }, CGrandArcDeCercle),
  arc({ name: 'ArcDirect', id: 33106, level: 2, at: ['Cercles', 8] }, CArcDeCercleDirect),
  arc({ name: 'ArcIndirect', id: 33107, level: 2, at: ['Cercles', 9] }, CArcDeCercleIndirect),
]
