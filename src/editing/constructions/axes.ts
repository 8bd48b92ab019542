import {
  type CAbscisseOrigineRep,
  CAbsMaxRep,
  COrdMaxRep,
} from '../../calculation/objects/frameValues'
import { type Position, Rect } from '../../kernel/base/values'
import { getDimf } from '../../kernel/model/listDisplay'
import type { Builder } from '../../objects/Builder'
import type { CRepere } from '../../objects/geometry/frame'
import type { CPt } from '../../objects/geometry/points'
import { CVecteur } from '../../objects/geometry/segments'
import { CAffLiePt, widthOfWords } from '../../objects/texts/CAffLiePt'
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

const { alignHorLeft, alignHorRight, alignVerTop, alignVerLow } = CAffLiePt

/** Words beside the end of an axis, and which way they grow from there. */
const growing = (rightwards: boolean, downwards: boolean, decX: number, decY: number) => ({
  alignementHorizontal: rightwards ? alignHorLeft : alignHorRight,
  alignementVertical: downwards ? alignVerTop : alignVerLow,
  decX,
  decY,
})

type Side = ReturnType<typeof growing>

/** The usual one of each axis first. Its numbers stand below it, or to its left. */
const sides = {
  x: [
    growing(false, false, 4.5, -7),
    growing(true, false, -4.5, -7),
    growing(false, true, 4.5, 22),
    growing(true, true, -4.5, 22),
  ],
  y: [
    growing(true, true, 10, -8.5),
    growing(true, false, 10, 8.5),
    growing(false, true, -28, -8.5),
    growing(false, false, -28, 8.5),
  ],
}

/** The letter of an axis; `named` puts other words in its place. */
const label = (b: Builder, at: Places, axis: Axis) =>
  b.add(CCommentaire, { ...sides[axis][0], chaineCommentaire: `$${axis}$`, pointLie: at(12) })

/** The room that words take beside a place. */
function boxOf(words: string, { x, y }: Position, side: Side): Rect {
  const [width, height] = [widthOfWords(words, 16), 18]
  const left = x + side.decX - (side.alignementHorizontal === alignHorRight ? width : 0)
  const top = y + side.decY - (side.alignementVertical === alignVerLow ? height : 0)
  return new Rect(left, top, width, height)
}

/** Other words for an axis, on the first side where they are whole and it does not cross them. */
export function named(text: CCommentaire, rep: CRepere, axis: Axis, words: string) {
  const end = text.pointLie as CPt
  const dimf = getDimf(text.listeProprietaire)
  const way = axis === 'x' ? rep.u : rep.v
  const step = 4 / way.norme()
  const onAxis = Array.from({ length: 50 }, (_, k) => ({
    x: end.x - k * step * way.x,
    y: end.y - k * step * way.y,
  }))
  const isFree = (side: Side) => {
    const box = boxOf(words, end, side)
    const isWhole =
      dimf.dansFenetre(box.x, box.y) && dimf.dansFenetre(box.x + box.width, box.y + box.height)
    return isWhole && !onAxis.some(({ x, y }) => box.contains(x, y))
  }
  const all = [...sides[axis], ...sides.x, ...sides.y]
  return { chaineCommentaire: words, ...(all.find(isFree) ?? all[0]) }
}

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
