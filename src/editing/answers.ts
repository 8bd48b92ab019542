import { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { classRegistry } from '../objects/registerAll'
import type { ModelClass, Operation } from './operation'

/** Every class of a figure's objects, in groups that `groupOf` names. */
function grouped(
  concerns: (object: CElementBase) => boolean,
  groupOf: (object: CElementBase, type: ModelClass<CElementBase>) => string,
): Record<string, string[]> {
  const list = new CListeObjets()
  const found: Record<string, string[]> = {}
  for (const [name, type] of classRegistry) {
    const object = new type(list)
    if (name !== type.className || !(object instanceof CElementBase) || !concerns(object)) continue
    const group = groupOf(object, type as unknown as ModelClass<CElementBase>)
    found[group] = [...(found[group] ?? []), name]
  }
  return found
}

/**
 * For tests: every class of a figure's objects after the class that answers for it, "default" where
 * none does. A snapshot of it shows a new class that answers as its base by accident.
 */
export const answers = <A extends readonly unknown[], R>(
  operation: Operation<A, R>,
  concerns: (object: CElementBase) => boolean = () => true,
): Record<string, string[]> =>
  grouped(concerns, (_, type) => operation.answering(type) || 'default')

/** For tests: the same classes after the words that are said of them, whatever object it is. */
export const calledBy = (
  words: (object: CElementBase) => string,
  concerns: (object: CElementBase) => boolean,
): Record<string, string[]> => grouped(concerns, words)
