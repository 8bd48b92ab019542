import type { Construction } from '../editing/constructions/construction'
import { StrokeStyle } from '../kernel/base/colors'
import type { CElementBase } from '../kernel/model/CElementBase'
import { create } from '../kernel/model/record'
import { CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CSegment } from '../objects/geometry/segments'
import { anyPoint } from './kinds'
import type { Workshop } from './sequence'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

export interface BuiltPolygonRow<R extends Readonly<Record<string, CElementBase>>>
  extends Omit<Tool, 'run' | 'styles'> {
  /** Finds the other corners from two of them. */
  readonly construction: Construction<[CPt, CPt], R>
  /** All corners in order. */
  corners(a: CPt, b: CPt, found: R): readonly CPt[]
}

/** The sides between corners, the last one back to the first. */
export const sidesOf = ({ list }: Workshop, corners: readonly CPt[], look: object) =>
  corners.map((point1, i) =>
    create(CSegment, list, { ...look, point1, point2: corners[(i + 1) % corners.length] }),
  )

/** What shows the shape on its way: its sides, dotted. */
export const outline = (w: Workshop, corners: readonly CPt[]) =>
  sidesOf(w, corners, {
    style: new StrokeStyle(w.list, StrokeStyle.styleTraitPointille, 1),
    nomMasque: true,
  })

/** Adds the sides and the polygon between corners, as far as they are missing. */
export function join(run: ToolRun, corners: readonly CPt[]): void {
  const look = run.styles.line()
  for (const side of sidesOf(run, corners, look)) run.addMissing(side)
  run.addMissing(create(CPolygone, run.list, { ...look, colPoints: [...corners, corners[0]] }))
}

/** A tool that builds a polygon of some shape on two of its corners. */
export function builtPolygon<R extends Readonly<Record<string, CElementBase>>>(
  row: BuiltPolygonRow<R>,
): BuiltPolygonRow<R> & Tool {
  const { construction, corners } = row
  return {
    ...row,
    styles: ['point', 'line'],
    async run(run) {
      const { list, styles } = run
      const a = await run.pick(anyPoint, { hint: 'ind2Pt1', slides: true })
      const preview = (mousePoint: CPt) => {
        const { objects, results } = construction.preview(list, a, mousePoint)
        return [...objects, ...outline(run, corners(a, mousePoint, results))]
      }
      const b = await run.pick(anyPoint, { hint: 'ind2Pt2', preview })
      const found = run.apply(construction, a, b)
      for (const corner of Object.values(found))
        if (corner instanceof CPt) run.change(corner, styles.point())
      join(run, corners(a, b, found))
      run.commit()
    },
  }
}
