import type { Operation } from '../api/operation'
import { operations } from '../api/operations'
import type { ScriptedPlayer } from '../player/scripting'
import { apiMethodNames } from './names'
import { textOf } from './textOf'

/** The operation that a Python program is in, for messages that arise there. */
export let running = ''

/** Python prints a record of the page as an object and no more, unless it has a text of its own. */
function printable(result: unknown): unknown {
  const isRecord = Object.getPrototypeOf(Object(result)) === Object.prototype
  return isRecord
    ? Object.assign(Object.create({ toString: () => textOf(result) }), result)
    : result
}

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
          return operation === undefined || operation.gives === 'nothing'
            ? undefined
            : printable(result)
        } finally {
          running = ''
        }
      }
      return [name, run]
    }),
  )
}
