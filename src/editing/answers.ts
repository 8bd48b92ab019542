import { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { classRegistry } from '../objects/registerAll'
import type { Operation } from './operation'

/**
 * For tests: every class of a figure's objects after the class that answers for it, "default" where
 * none does. A snapshot of it shows a new class that answers as its base by accident.
 */
export function answers<A extends readonly unknown[], R>(
  operation: Operation<A, R>,
  concerns: (object: CElementBase) => boolean = () => true,
): Record<string, string[]> {
  const list = new CListeObjets()
  const found: Record<string, string[]> = {}
  for (const [name, type] of classRegistry) {
    const object = new type(list)
    if (name !== type.className || !(object instanceof CElementBase) || !concerns(object)) continue
    const by = operation.answering(type as unknown as Parameters<typeof operation.answering>[0])
    const group = by || 'default'
    found[group] = [...(found[group] ?? []), name]
  }
  return found
}
