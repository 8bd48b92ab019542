/*
 * Prepares a page for scripts and then starts them. placeConsole settles which elements hold the
 * figure and the console and writes both into options; addScripts gives the application its API,
 * then passes the player and its options to a Python or JavaScript runner, or to a console. The
 * code for each language is awaited from parts only when its branch is reached.
 */
import type { ScriptedApp } from '../api/install'
import { appendNewElement, pageDocument } from '../kernel/base/dom'
import type { KvxAppLecteur } from './KvxAppLecteur'
import type { Application, LoadOptions } from './options'
import { parts } from './parts'

/** A player that scripts drive. */
export type ScriptedPlayer = KvxAppLecteur & ScriptedApp

/** Makes room for a console: where the page says, or beside the figure. */
export function placeConsole(container: Element, options: LoadOptions): void {
  // Of a console that was there before.
  container.classList.remove('kvxUiCommandsContainer', 'kvxFigCommandedContainer')
  if (!options.loadPython && !options.loadJavascript) return
  if (!(container instanceof HTMLElement)) throw new TypeError('Il faut fournir un conteneur')
  const { commandsContainer: given } = options
  const found = typeof given === 'string' ? pageDocument.getElementById(given) : given
  // An unknown id is only logged: the code goes on as if no place were given and makes its own
  // unless commands are hidden.
  if (given && !found)
    console.error(
      new Error(`Aucun élément #${given} dans la page pour y mettre la console de commande`),
    )
  options.kvxContainer = container
  // An id given as a string is replaced here by its element, or by null.
  options.commandsContainer = found
  if (!options.hideCommands) found?.classList.add('kvxUiCommands')
  if (found) {
    if (found.isConnected) return
    console.warn(
      'l’option commandsContainer est fournie mais il n’est pas dans le dom, on le remet à la fin de body',
    )
    pageDocument.body.append(found)
  } else if (!options.hideCommands) {
    container.classList.add('kvxUiCommandsContainer')
    // Made before the figure's div, so that the console stands above it.
    options.commandsContainer = appendNewElement(container, 'div', { class: 'kvxUiCommands' })
    options.kvxContainer = appendNewElement(container, 'div')
  }
}

/** Lets scripts drive an application, and runs the page's program or opens a console. */
export async function addScripts(app: Application, options: LoadOptions): Promise<void> {
  const { addApi } = await parts.scripts()
  // Python programs can't wait for promises.
  const scripted = addApi(app, { isPromiseMode: options.isPromiseMode && !options.loadPython })
  // Only an explicit false goes on; when isEditable is left undefined, the API is added but no
  // program runs.
  if (options.isEditable !== false) return
  const player = scripted as ScriptedPlayer
  if (player.docs.length > 0) player.setApiDoc()
  // Python wins when both languages are asked for.
  if (options.loadPython) {
    if (options.hideCommands) await (await parts.python()).runPythonCode(player, options)
    else await (await parts.pythonConsole()).openPythonConsole(player, options)
  } else if (options.loadJavascript) {
    if (options.hideCommands) (await parts.javascript()).runJavascriptCode(player, options)
    else await (await parts.javascriptConsole()).openJavascriptConsole(player, options)
  }
}
