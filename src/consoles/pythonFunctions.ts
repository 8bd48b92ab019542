import type { Operation } from '../api/operation'
import { operations } from '../api/operations'
import type { ScriptedPlayer } from '../player/scripting'
import { apiMethodNames } from './names'

/** The operation that a Python program is in, for messages that arise there. */
export let running = ''

/**
 * The operations as Python programs call them: their arguments are passed on as one list, and only
 * those that have an answer give one.
 */
export function pythonFunctions(
  app: ScriptedPlayer,
): Record<string, (...given: unknown[]) => unknown> {
  return Object.fromEntries(
    apiMethodNames.map(name => {
      const operation = (operations as Record<string, Operation>)[name]
      const isPlain = operation === undefined || operation.plain
      const run = (...given: unknown[]) => {
        running = name
        try {
          const result = isPlain ? app[name](...given) : app[name](given)
          return operation === undefined || operation.gives === 'nothing' ? undefined : result
        } finally {
          running = ''
        }
      }
      return [name, run]
    }),
  )
}
