import type { LoadOptions } from '../player/options'
import type { ScriptedPlayer } from '../player/scripting'
import { givenCode } from './givenCode'
import { keptNames, runUserCode } from './userCode'

type OutputConsole = Pick<Console, 'log' | 'debug' | 'error' | 'info' | 'warn'>

type Functions = Record<string, (...given: unknown[]) => unknown>

/** All functions that an application has of its own are plain functions of a program. */
function functionsOf(app: object): Functions {
  const own = Object.entries(Object.getOwnPropertyDescriptors(app))
  return Object.fromEntries(
    own.flatMap(([name, { value }]) =>
      typeof value === 'function'
        ? [[name, (...given: unknown[]) => (app as Functions)[name](...given)]]
        : [],
    ),
  )
}

/** What the language itself has; nothing of it leads to the page. */
const ofTheLanguage = {
  Array,
  BigInt,
  Boolean,
  Date,
  Intl,
  JSON,
  Map,
  Math,
  Number,
  Object,
  Promise,
  RegExp,
  Set,
  String,
  Symbol,
  Error,
  RangeError,
  TypeError,
  isFinite,
  isNaN,
  parseFloat,
  parseInt,
}

const namesFor = (app: object, console: OutputConsole) => ({
  ...functionsOf(app),
  ...ofTheLanguage,
  console,
  kvxApp: app,
})

/** The names that a program finds. */
export const knownNames = (app: object) => [...Object.keys(namesFor(app, console)), ...keptNames]

/**
 * Runs a program with the operations of an application; its errors go to the console given. Gives the
 * end of a program that waits.
 */
export function safeEval(
  app: object,
  code: string,
  console: OutputConsole,
  file?: string,
): Promise<unknown> | undefined {
  if (typeof code !== 'string') throw new TypeError(`type ${typeof code} invalide pour safeEval`)
  try {
    const end = runUserCode(namesFor(app, console), code, file)
    if (end instanceof Promise) return end.catch(console.error)
  } catch (error) {
    console.error(error)
  }
}

/** Runs the program of a page once, without a console. */
export function runJavascriptCode(app: ScriptedPlayer, options: LoadOptions): void {
  if (!options.kvxContainer) throw new Error('Il faut fournir un kvxContainer dans les options')
  const code = givenCode(options.javascriptCode, options.javascriptCodeId, 'javascriptCodeId')
  if (code === null)
    throw new Error(
      'Il faut fournir du code js dans les options (javascriptCode ou javascriptCodeId)',
    )
  safeEval(app, code, console)
}
