import { confirm } from '../dialogs/Dialog'
import { checkbox, formula } from '../dialogs/form'
import { StrokeStyle } from '../kernel/base/colors'
import { ObjectNatures } from '../kernel/base/kinds'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../objects/geometry/arcs'
import { CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import type { CPt } from '../objects/geometry/points'
import { CVecteur } from '../objects/geometry/segments'
import { sequence } from './sequence'
import type { Tool, ToolName } from './Tool'

const { NTtPoint } = ObjectNatures

export const cerOA = sequence<[CPt, CPt]>({
  name: 'CerOA',
  id: 32794,
  styles: ['line'],
  pick: [NTtPoint, NTtPoint],
  hints: ['indCentre', 'indPtCer'],
  make: ({ list, styles }, o, a) => create(CCercleOA, list, { ...styles.line(), o, a }),
})

/** A pair of compasses: two points for the radius, which may also be the centre. */
export const cerOAB = sequence<[CPt, CPt, CPt]>({
  name: 'CerOAB',
  id: 33001,
  styles: ['line'],
  pick: [NTtPoint, NTtPoint, NTtPoint],
  hints: ['indRay1', 'indRay2', 'indCentre'],
  again: true,
  make({ list, styles }, a, b, o) {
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

export const cerOR: Tool = {
  name: 'CerOR',
  id: 32797,
  styles: ['line'],
  available: app => app.listePr.pointeurLongueurUnite !== null,
  async run(run) {
    const { app, list } = run
    const o = (await run.pick(NTtPoint, { hint: 'indCentre', orNewPoint: true })) as CPt
    const check = (x: number) => (x > 0 ? null : 'avRay')
    const { r, inPixels } = await run.ask({
      title: 'CerOR',
      fields: { r: formula('Rayon', { start: '3', check }), inPixels: checkbox('RayPix') },
    })
    const circle = create(CCercleOR, list, { ...app.styles.line(), o, r, inPixels })
    circle.positionne(false, app.dimf)
    if (!circle.dansFen() && !(await confirm(app, 'HorsFen'))) return
    await run.addNew(circle)
    run.commit()
  },
}

function arc(name: ToolName, id: number, type: ClassOf<CArcDeCercle>): Tool {
  return sequence<[CPt, CPt, CPt]>({
    ...{ name, id, styles: ['line'] },
    pick: [NTtPoint, NTtPoint, NTtPoint],
    hints: ['indCentre', 'debArc', 'finArc'],
    make: ({ list, styles }, o, a, pointFinArc) =>
      create(type, list, { ...styles.line(), o, a, pointFinArc }),
  })
}

export const arcs: readonly Tool[] = [
  arc('ArcPetit', 33104, CArcDeCercle),
  arc('ArcGrand', 33105, CGrandArcDeCercle),
  arc('ArcDirect', 33106, CArcDeCercleDirect),
  arc('ArcIndirect', 33107, CArcDeCercleIndirect),
]
