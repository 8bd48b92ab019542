import {
  type CAbscisseOrigineRep,
  CAbsMaxRep,
  COrdMaxRep,
} from '../../calculation/objects/frameValues'
import { type Builder, centred } from '../../objects/Builder'
import type { CRepere } from '../../objects/geometry/frame'
import { CVecteur } from '../../objects/geometry/segments'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { construction } from './construction'
import { type Axis, along, scale } from './pieces'
import { aFrame } from './sources'

/** Gives places on an axis, so many pixels before it leaves the window. */
function beforeEnd(b: Builder, rep: CRepere, axis: Axis) {
  scale(b, rep)
  const most = axis === 'x' ? CAbsMaxRep : COrdMaxRep
  b.add<CAbscisseOrigineRep>(most, { rep, nomCalcul: 'most' })
  const [across, length] = axis === 'x' ? ['y0', 'lx'] : ['x0', 'ly']
  return (distance: number) => along(b, rep, axis, `most-${distance}/${length}`, across)
}

type Places = ReturnType<typeof beforeEnd>

const arrow = (b: Builder, at: Places) => b.add(CVecteur, { point1: at(20), point2: at(1) })

/** The letter of an axis; callers put another text in its place. */
const label = (b: Builder, at: Places, axis: Axis) =>
  b.add(CCommentaire, {
    ...centred,
    chaineCommentaire: `$${axis}$`,
    pointLie: at(12),
    ...(axis === 'x' ? { decY: -14 } : { decX: 14 }),
  })

/** What can stand at the end of an axis, which moves with the window. */
function axisEnd(axis: Axis) {
  const name = axis === 'x' ? 'Abs' : 'Ord'
  return {
    arrow: construction(`AjoutFlecheAxe${name}`, [aFrame], (b, rep) => ({
      arrow: arrow(b, beforeEnd(b, rep, axis)),
    })),
    label: construction(`AjoutEtiqAxe${name}`, [aFrame], (b, rep) => ({
      label: label(b, beforeEnd(b, rep, axis), axis),
    })),
    both: construction(`AjoutFlecheAxe${name}AvecEtiq`, [aFrame], (b, rep) => {
      const at = beforeEnd(b, rep, axis)
      return { arrow: arrow(b, at), label: label(b, at, axis) }
    }),
  }
}

export const axisEnds = { x: axisEnd('x'), y: axisEnd('y') }
