import { carreDirect } from '../editing/constructions/polygons'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { builtPolygon } from './builtPolygons'
import { anyPoint } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

interface Collecting {
  readonly hint: TextKey
  /** The first vertex again ends the collection. */
  readonly closes: boolean
  /** What the user is told who comes back to the first vertex at once. */
  readonly tooFew: TextKey
}

/**
 * Collects vertices until the stop button or, where this closes the figure, the first one again. A
 * point can be passed several times, but not twice in a row. Null when there are too few.
 */
async function vertices(run: ToolRun, collecting: Collecting): Promise<readonly CPt[] | null> {
  const { hint, closes, tooFew } = collecting
  const found: CPt[] = []
  const path = (end: CPt): readonly CElementGraphique[] => {
    if (found.length === 0) return []
    const colPoints = [...found, end, ...(closes ? [found[0]] : [])]
    return [create(CLigneBrisee, run.list, { ...run.styles.line(), colPoints })]
  }
  for (;;) {
    const latest = found.at(-1)
    for (const point of found) if (point !== latest) run.release(point)
    const next = await run.pickOrStop(anyPoint, { hint, preview: path }, found.length > 2)
    if (next === null) return found
    if (next === found[0]) {
      if (found.length < 3) {
        await run.warn(tooFew)
        return null
      }
      if (closes) return found
    }
    found.push(next)
  }
}

export const polygone: Tool = {
  name: 'Polygone',
  id: 32864,
  at: ['Polys', 1],
  styles: ['line'],
  async run(run) {
    const points = await vertices(run, { hint: 'indCrPoly', closes: true, tooFew: 'ch41' })
    if (points === null) return
    const colPoints = [...points, points[0]]
    await run.addNew(create(CPolygone, run.list, { ...run.styles.line(), colPoints }))
    run.commit()
  },
}

export const carre = builtPolygon({
  name: 'Carre',
  id: 32990,
  at: ['Polys', 3],
  construction: carreDirect,
  corners: (a, b, { C, D }) => [a, b, C, D],
})

export const ligneBrisee: Tool = {
  name: 'LigneBrisee',
  id: 33056,
  at: ['Polys', 2],
  styles: ['line'],
  async run(run) {
    const colPoints = await vertices(run, { hint: 'indCrLigne', closes: false, tooFew: 'ch42' })
    if (colPoints === null) return
    await run.addNew(create(CLigneBrisee, run.list, { ...run.styles.line(), colPoints }))
    run.commit()
  },
}
