import type { Fields, Form, Values } from '../dialogs/form'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { CPt } from '../objects/geometry/points'
import { aPoint, type Kind } from './kinds'
import type { Looks } from './looks'
import type { StyleKind, Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** What objects are built with, by a tool for a user as by a script. */
export interface Workshop {
  readonly list: CListeObjets
  readonly styles: Looks
}

/** One designation, and what the user is asked for. */
export type Step = readonly [kind: Kind<CElementGraphique>, hint: TextKey]

type Picked<P extends readonly Step[]> = {
  -readonly [I in keyof P]: P[I] extends readonly [Kind<infer T>, TextKey] ? T : never
}

/** What `make` is given: what was designated, then what was entered. */
export type Given<P extends readonly Step[], F extends Fields | undefined> = F extends Fields
  ? [...Picked<P>, Values<F>]
  : Picked<P>

export interface SequenceRow<
  P extends readonly Step[],
  F extends Fields | undefined,
  T extends CElementBase,
> extends Omit<Tool, 'run'> {
  /** What is designated, in this order. */
  readonly pick: P
  readonly styles: readonly StyleKind[]
  /** What is asked for in the end. */
  readonly form?: F extends Fields ? Form<F> : undefined
  /** Builds the object. */
  make(workshop: Workshop, ...given: Given<P, F>): T
  /** The first or second choice may be made again as the last one. */
  readonly again?: boolean
  /** Outside the window nobody sees what was made: the user is asked. */
  readonly asksOutside?: boolean
  /** What is shown before the last choice, if more than the object itself. */
  preview?(workshop: Workshop, ...picked: Picked<P>): readonly CElementBase[]
  /** What goes with the object where figures are completed automatically. */
  complete?(run: ToolRun, object: T, ...given: Given<P, F>): void
  /** Says what the user should know of the object. */
  tell?(run: ToolRun, object: T): void
}

/** A tool that builds one object from others, designated one after another. */
export function sequence<
  const P extends readonly Step[],
  T extends CElementBase,
  F extends Fields | undefined = undefined,
>(row: SequenceRow<P, F, T>): SequenceRow<P, F, T> & Tool {
  const { pick, form, make, again = false, asksOutside = false, preview, complete, tell } = row
  return {
    ...row,
    async run(run) {
      const picked: CElementGraphique[] = []
      const pickedAnd = (last: CElementGraphique) => [...picked, last] as Picked<P>
      const show = (mousePoint: CPt): readonly CElementBase[] => {
        if (preview) return preview(run, ...pickedAnd(mousePoint))
        return form ? [] : [make(run, ...(pickedAnd(mousePoint) as Given<P, F>))]
      }
      for (const [step, [kind, hint]] of pick.entries()) {
        const last = step === pick.length - 1
        // The point that follows the pointer can only stand for a point.
        const standsIn = last && kind.mask.equals(aPoint.mask)
        picked.push(
          await run.pick(kind, {
            hint,
            preview: standsIn ? show : undefined,
            // A finger slides from the last choice but one to the last.
            slides: step === pick.length - 2,
            again: last && again ? picked : undefined,
          }),
        )
      }
      const entered = form ? [await run.ask(form as Form<Fields>)] : []
      const given = [...picked, ...entered] as unknown as Given<P, F>
      const made = make(run, ...given)
      // Numbers are told apart by their names: two may well be the same.
      const isNumber = pick.length === 0 && 'nomCalcul' in made
      const object = isNumber ? run.add(made) : await run.addNew(made, { asksOutside })
      if (isNumber) run.tellAbsent(object)
      // One that was hidden has had what goes with it.
      if (object === made && run.app.options.autoComplete) complete?.(run, object, ...given)
      run.commit()
      tell?.(run, object)
    },
  }
}
