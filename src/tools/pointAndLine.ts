import { ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { aLine, anyPoint, either } from './kinds'
import type { Workshop } from './sequence'
import type { StyleKind, Tool } from './Tool'

export interface PointAndLineRow<T extends CElementGraphique> extends Omit<Tool, 'run'> {
  readonly styles: readonly StyleKind[]
  /** What the user is asked for: either of them, then the line or the point. */
  readonly hints: readonly [either: TextKey, line: TextKey, point: TextKey]
  make(workshop: Workshop, point: CPt, line: CDroiteAncetre): T
  /** What is shown with the object on its way, or stays where figures are completed. */
  with?(workshop: Workshop, object: T): CElementGraphique
  /** What shows on its way how the object comes about. */
  guide?(workshop: Workshop, object: T): readonly CElementBase[]
}

/** A tool that builds one object from a point and a line, in either order. */
export function pointAndLine<T extends CElementGraphique>(
  row: PointAndLineRow<T>,
): PointAndLineRow<T> & Tool {
  const { make, with: added, guide, hints } = row
  return {
    ...row,
    async run(run) {
      const preview = (line: CDroiteAncetre) => (mousePoint: CPt) => {
        const object = make(run, mousePoint, line)
        return [object, ...(added ? [added(run, object)] : []), ...(guide?.(run, object) ?? [])]
      }
      const first = await run.pick(either(anyPoint, aLine), { hint: hints[0], slides: true })
      let object: T
      if (first.estDeNature(ObjectNatures.NTtPoint)) {
        const line = await run.pick(aLine, { hint: hints[1] })
        object = make(run, first, line)
      } else {
        const line = first as CDroiteAncetre
        const options = { hint: hints[2], preview: preview(line) }
        object = make(run, await run.pick(anyPoint, options), line)
      }
      const isNew = (await run.addNew(object)) === object
      if (added && isNew && run.app.options.autoComplete) run.add(added(run, object))
      run.commit()
    },
  }
}
