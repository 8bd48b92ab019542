import { ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/**
 * Collects vertices until the stop button or, where this closes the figure, the first one again. A
 * point can be passed several times, but not twice in a row.
 */
async function vertices(run: ToolRun, hint: TextKey, closes: boolean): Promise<readonly CPt[]> {
  const { list, app } = run
  const found: CPt[] = []
  const path = (end: CPt): readonly CElementGraphique[] => {
    if (found.length === 0) return []
    const colPoints = [...found, end, ...(closes ? [found[0]] : [])]
    return [create(CLigneBrisee, list, { ...app.styles.line(), colPoints })]
  }
  for (;;) {
    const latest = found.at(-1)
    if (!closes || found.length > 2)
      for (const point of found) if (point !== latest) run.release(point)
    const options = { hint, orNewPoint: true, preview: path }
    const next = await run.pickOrStop(ObjectNatures.NTtPoint, options, found.length > 2)
    if (next === null || (closes && next === found[0])) return found
    found.push(next as CPt)
  }
}

export const polygone: Tool = {
  name: 'Polygone',
  id: 32864,
  styles: ['line'],
  async run(run) {
    const points = await vertices(run, 'indCrPoly', true)
    if (points.length < 3) return
    const colPoints = [...points, points[0]]
    await run.addNew(create(CPolygone, run.list, { ...run.app.styles.line(), colPoints }))
    run.commit()
  },
}

export const ligneBrisee: Tool = {
  name: 'LigneBrisee',
  id: 33056,
  styles: ['line'],
  async run(run) {
    const colPoints = await vertices(run, 'indCrLigne', false)
    if (colPoints.length < 2) return
    await run.addNew(create(CLigneBrisee, run.list, { ...run.app.styles.line(), colPoints }))
    run.commit()
  },
}
