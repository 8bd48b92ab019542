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

interface BuiltPolygonRow<R extends Readonly<Record<string, CElementBase>>>
  extends Omit<Tool, 'run' | 'styles'> {
  /** Finds the other corners from two of them. */
  readonly construction: Construction<[CPt, CPt], R>
  /** All corners in order. */
  corners(a: CPt, b: CPt, found: R): readonly CPt[]
}

/** The sides between corners, the last one back to the first. */
const sidesOf = ({ list }: Workshop, corners: readonly CPt[], look: object) =>
  corners.map((point1, i) =>
    create(CSegment, list, { ...look, point1, point2: corners[(i + 1) % corners.length] }),
  )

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
      const a = await run.pick(anyPoint, { hint: 'ind2Pt1' })
      const preview = (mousePoint: CPt) => {
        const { objects, results } = construction.preview(list, a, mousePoint)
        const style = new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1)
        const sides = sidesOf(run, corners(a, mousePoint, results), { style, nomMasque: true })
        return [...objects, ...sides]
      }
      const b = await run.pick(anyPoint, { hint: 'ind2Pt2', slides: true, preview })
      const found = run.apply(construction, a, b)
      for (const corner of Object.values(found))
        if (corner instanceof CPt) run.change(corner, styles.point())
      const points = corners(a, b, found)
      for (const side of sidesOf(run, points, styles.line())) run.addMissing(side)
      const colPoints = [...points, points[0]]
      run.addMissing(create(CPolygone, list, { ...styles.line(), colPoints }))
      run.commit()
    },
  }
}
