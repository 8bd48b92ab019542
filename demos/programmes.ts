/*
 * Runs a sample program, chosen by name and language from two lists, in the figure it begins with.
 * A change in either list fetches the code again and loads `main` anew.
 */
import { kvxLoad } from '../src/player/kvxLoad'
import { codeOf, type ProgramName, programs } from './programs'
import { showResult } from './result'

const languages = { js: 'JavaScript', py: 'Python' } as const
const place = document.getElementById('choix')

function list(choices: readonly (readonly [value: string, text: string])[]): HTMLSelectElement {
  const select = document.createElement('select')
  select.append(...choices.map(([value, text]) => new Option(text, value)))
  // `show` reads both lists, so its first call comes at the end, once both exist.
  select.addEventListener('change', show)
  place?.append(select, ' ')
  return select
}

const program = list(Object.entries(programs).map(([name, [title]]) => [name, title]))
const language = list(Object.entries(languages))

async function show(): Promise<void> {
  const name = program.value as ProgramName
  const extension = language.value as keyof typeof languages
  const code = await codeOf(name, extension)
  // The name of the option tells the player which language the code is in.
  const given = extension === 'js' ? { javascriptCode: code } : { pythonCode: code }
  const options = { ...given, figRef: programs[name][1], language: 'fr' }
  kvxLoad('main', { width: 800, height: 600 }, options, showResult)
}

show()
