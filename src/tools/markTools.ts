/*
 * Makes the tools that put marks on segments and angles, and finds marks that are still free for
 * constructions that make lengths or angles equal. A tool is a row of data handed to `sequence`:
 * what is picked, in order, becomes the arguments of `make` after the workshop, and `make` creates
 * one mark in the styles chosen at that moment. The angle tools share one builder and differ in
 * their row, their class and whether an arrow style applies.
 */
import { select } from '../editing/queries'
import { StrokeStyle } from '../kernel/base/colors'
import { ObjectNatures } from '../kernel/base/kinds'
import { FillStyles, SegmentMarkKinds } from '../kernel/base/styles'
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
import { sequence, type Workshop } from './sequence'
import type { Tool, ToolRow } from './Tool'

const { NMarqueAngle, NMarqueSegment } = ObjectNatures
const { styleTraitContinu: lineStyle } = StrokeStyle

/** What is marked alike is equal: the chosen mark, or the next one that nothing bears, if any is left. */
const unused = (marks: readonly number[], chosen: number, used: readonly number[]) =>
  [...marks.slice(marks.indexOf(chosen)), ...marks].find(mark => !used.includes(mark))

/** The mark for lengths that a construction makes equal. */
export function unusedSegmentMark({ list, styles }: Workshop): number | undefined {
  const used = select(list, { kind: NMarqueSegment }).map(({ motif }) => motif)
  return unused(Object.values(SegmentMarkKinds), styles.styleMarqueSegment, used)
}

/** The same for angles. Squares only say that they are right. */
export function unusedAngleMark({ list, styles }: Workshop): number | undefined {
  // Marks drawn as squares drop out first, so the style that one of them carries does not count as
  // taken.
  const marks = select(list, { kind: NMarqueAngle }).filter(mark => !mark.enCarre())
  const used = marks.map(({ styleMarque }) => styleMarque)
  // Angle marks are single bits: 1, 2, 4 and so on up to 512. With 4 chosen and both 4 and 8 in
  // use, the search gives 16.
  const all = Array.from({ length: 10 }, (_, k) => 1 << k)
  // The search wraps round: with 512 chosen and in use it goes on from 1, and gives undefined once
  // all ten are borne.
  return unused(all, styles.styleMarqueAngle, used)
}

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
  row: ToolRow,
  type: ClassOf<CMarqueAngleGeometrique>,
  arrows: readonly 'arrow'[] = ['arrow'],
): Tool {
  return sequence({
    ...row,
    starts: { lineStyle, styleRemplissage: FillStyles.transp },
    styles: ['angleMark', ...arrows, 'line', 'surface'],
    pick: [
      [aPoint, 'ind2Pt1'],
      [aPoint, 'indSommet'],
      [aPoint, 'ind3Pt3'],
    ],
    // The arguments follow the order of `pick`, so the vertex `o` is the second point and not the
    // first.
    make({ list, styles }, a, o, b) {
      const { couleur, style } = styles.line()
      const { styleMarqueAngle: styleMarque, styleFleche: motifFleche } = styles
      const look = { couleur, style, styleMarque, motifFleche, rayon: 16 }
      return create(type, list, { ...look, a, o, b })
    },
  })
}

export const angleMarks: readonly Tool[] = [
  angleMark(
    { name: 'MarqueAng', id: 32841, level: 0, at: ['Marques', 2] },
    CMarqueAngleGeometrique,
    [],
  ),
  angleMark({ name: 'MarqueAngOr', id: 32842, level: 2, at: ['Marques', 3] }, CMarqueAngleOriente),
  angleMark(
    { name: 'MarqueAngOrSD', id: 33047, level: 2, at: ['Marques', 4] },
    CMarqueAngleOrienteDirecte,
  ),
  angleMark(
    { name: 'MarqueAngOrSI', id: 33048, level: 2, at: ['Marques', 5] },
    CMarqueAngleOrienteIndirecte,
  ),
]
