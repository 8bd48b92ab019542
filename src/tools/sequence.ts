import type { Styles } from '../editor/Styles'
import { type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { CPt } from '../objects/geometry/points'
import type { StyleKind, Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** What `make` builds with. */
export interface Workshop {
  readonly list: CListeObjets
  readonly styles: Styles
}

type Kinds = readonly [NatureMask, ...NatureMask[]]

interface SequenceTool<T extends readonly CElementGraphique[]> extends Omit<Tool, 'run'> {
  /** What is designated, in this order. */
  readonly pick: Kinds
  readonly hints: readonly TextKey[]
  readonly styles: readonly StyleKind[]
  /** Builds the object from what was designated. */
  make(workshop: Workshop, ...picked: T): CElementGraphique
  /** The first or second choice may be made again as the last one. */
  readonly again?: boolean
  /** New points at empty places are no answer. */
  readonly onlyExisting?: boolean
  /** What is shown before the last choice, if more than the object itself. */
  preview?(workshop: Workshop, ...picked: T): readonly CElementGraphique[]
  /** What goes with the object where figures are completed automatically. */
  complete?(run: ToolRun, object: CElementGraphique, ...picked: T): void
}

/** A tool that builds one object from others, designated one after another. */
export function sequence<T extends readonly CElementGraphique[]>(row: SequenceTool<T>): Tool {
  const { pick, hints, make, again = false, onlyExisting = false, preview, complete } = row
  return {
    ...row,
    async run(run) {
      const { styles } = run.app
      const workshop = { list: run.list, styles }
      const picked: CElementGraphique[] = []
      const all = (last: CElementGraphique) => [...picked, last] as unknown as T
      for (const [step, kinds] of pick.entries()) {
        const last = step === pick.length - 1
        if (last && again) for (const object of picked) run.release(object)
        const show = (mousePoint: CPt) =>
          preview?.(workshop, ...all(mousePoint)) ?? [make(workshop, ...all(mousePoint))]
        const object = await run.pick(kinds, {
          hint: hints[step],
          orNewPoint: !onlyExisting,
          // The point that follows the pointer can only stand for a point.
          preview: last && kinds === ObjectNatures.NTtPoint ? show : undefined,
          slides: last && step > 0,
        })
        picked.push(object)
      }
      const chosen = picked as unknown as T
      const object = await run.addNew(make(workshop, ...chosen))
      if (run.app.options.autoComplete) complete?.(run, object, ...chosen)
      run.commit()
    },
  }
}
