import type { LanguageSupport } from '@codemirror/language'
import {
  appendNewElement,
  createHtmlElement,
  download,
  newElementId,
  pageDocument,
} from '../kernel/base/dom'
import { getText, type TextKey } from '../kernel/base/texts'
import { inTurn } from '../kernel/model/listDisplay'
import type { LoadOptions } from '../player/options'
import type { ScriptedPlayer } from '../player/scripting'
import { hear } from './capture'
import { type CodeEditor, createCodeEditor } from './codeEditor'
import { keptProgram } from './keptProgram'
import { addButton, buildCommandConsole, type ConsoleParts } from './layout'
import { addReference } from './reference'

interface Running {
  readonly end?: Promise<unknown>
}

/** What a console needs of the language of its programs. */
export interface Language {
  readonly name: 'javascript' | 'python'
  readonly title: string
  readonly support: LanguageSupport
  readonly extension: string
  /** Name of a saved program that was not opened from a file. */
  readonly fileName: string
  /** What an empty program says, and an example that can follow it. */
  readonly start: string
  readonly example: string
  /** Fetches what programs need to run. */
  prepare?(): Promise<unknown>
  readonly preparing?: string
  /** Runs a program; one that waits ends later. */
  run(app: ScriptedPlayer, code: string, output: HTMLElement): Running | Promise<Running>
  /** Shows what the page's console is told while a program runs. */
  tell(output: HTMLElement, ...values: unknown[]): void
}

/** The player whose programs write to an output. */
const players = new WeakMap<HTMLElement, ScriptedPlayer>()

/**
 * Adds to an output. What is printed between pauses is seen when the figure has come so far; what is
 * wrong is told at once.
 */
export function write(output: HTMLElement, part: HTMLElement, atOnce = false): void {
  output.append(part)
  const list = players.get(output)?.listApi
  if (list && !atOnce) {
    part.hidden = true
    inTurn(list, () => {
      part.hidden = false
      showEnd(output)
    })
  } else showEnd(output)
}

/** With the next frame: at each text it would cost a layout. */
function showEnd(output: HTMLElement): void {
  requestAnimationFrame(() => {
    output.scrollTop = output.scrollHeight
  })
}

export function addText(
  output: HTMLElement,
  tag: 'p' | 'span',
  text: string,
  atOnce?: boolean,
): void {
  const part = createHtmlElement(tag)
  part.textContent = text
  write(output, part, atOnce)
}

const never = () => new Promise<never>(() => {})

/**
 * An application for one run of a program. What would go on after the next run has begun waits for
 * good: operations do nothing any more, and their promises stay open.
 */
const forRun = (app: ScriptedPlayer, over: AbortSignal): ScriptedPlayer =>
  new Proxy(app, {
    get(_, name) {
      const value = Reflect.get(app, name)
      if (typeof value !== 'function') return value
      return (...given: unknown[]) => {
        if (over.aborted) return never()
        const result = value.apply(app, given)
        if (!(result instanceof Promise)) return result
        return result.then(found => (over.aborted ? never() : found))
      }
    },
  })

/** Lets the user open a program from a file and save it again. */
function addFiles(
  { divEditorRmq }: ConsoleParts,
  { name, extension, fileName }: Language,
  editor: () => CodeEditor,
): void {
  const row = appendNewElement(divEditorRmq, 'div', { class: 'kvxActions' })
  divEditorRmq.before(row)
  const id = pageDocument.getElementById('fileinput') ? newElementId('fileinput') : 'fileinput'
  const accept = `${extension},text/*`
  const input = appendNewElement(row, 'input', {
    id,
    type: 'file',
    accept,
    class: 'kvxUiFileInput',
  })
  appendNewElement(row, 'label', { for: id, class: 'kvxUiFileLabel' }, getText('apiOpenCode'))
  let opened = ''
  const save = addButton(row, 'apiSaveCode', () => {
    const own = opened.replace(/\s+\(\d+\)/g, '').trim()
    const type = 'text/plain;charset=utf-8'
    download(own || fileName, new Blob([editor().getValue()], { type }))
    label.textContent = ''
  })
  save.classList.add('kvxUiFileLabel')
  const label = appendNewElement(row, 'span', { 'data-language': name })
  input.addEventListener('change', async () => {
    const [file] = input.files ?? []
    // The same file can be chosen again.
    input.value = ''
    if (!file || !confirm(getText('apiCodeReplaceConfirm'))) return
    opened = file.name
    label.textContent = ` ${opened}`
    editor().setValue(await file.text())
  })
}

/** Opens a console, in which the reader of the page writes programs that draw the figure. */
export async function openConsole(
  app: ScriptedPlayer,
  options: LoadOptions,
  given: string | null,
  language: Language,
): Promise<void> {
  let latest = new AbortController()
  /** Ends the run before it, if that still goes on. */
  const begin = () => {
    latest.abort()
    latest = new AbortController()
    return latest.signal
  }
  const parts = await buildCommandConsole(app, options, begin)
  const { divEditor, divEditorActions, divEditorOutput, divEditorRmq } = parts
  addReference(divEditorRmq, getText('apiCodeInfo1'))
  appendNewElement(divEditorOutput, 'span', {}, getText('apiCodeOutput'))
  const output = appendNewElement(divEditorOutput, 'div', {
    class: 'kvxUiCommandsOutput',
    role: 'log',
  })
  players.set(output, app)
  const { start, example } = language
  // What is typed at the end must not go on with its comment.
  const empty = `${start}\n`
  const kept = keptProgram(language.name, given, options.commandsContainer as Element)
  const found = kept.read()
  let editor: CodeEditor
  if (given === null) addFiles(parts, language, () => editor)

  const run = async () => {
    const over = begin()
    const ended = new Promise(resolve => over.addEventListener('abort', resolve))
    const stop = hear((...values) => language.tell(output, ...values))
    try {
      const { end } = await language.run(forRun(app, over), editor.getValue(), output)
      Promise.race([end, ended])
        .then(() => app.ready())
        .finally(stop)
    } catch (error) {
      stop()
      throw error
    }
  }
  const tryToRun = () =>
    run().catch(error => {
      console.error(error)
      addText(output, 'p', String(error), true)
    })
  const replaceBy = (text: string, question: TextKey) => () => {
    if (confirm(getText(question))) editor.setValue(text)
  }
  if (given === null) {
    addButton(
      divEditorActions,
      'apiCodeResetEx',
      replaceBy(start + example, 'apiCodeResetExConfirm'),
    )
    addButton(divEditorActions, 'apiErase', replaceBy(empty, 'apiCodeResetConfirm'))
  } else addButton(divEditorActions, 'apiCodeReset', replaceBy(given, 'apiCodeResetInitConfirm'))
  const execute = addButton(divEditorActions, 'apiCodeExec', async () => {
    const over = begin()
    output.ariaBusy = 'true'
    output.replaceChildren()
    await parts.hideFig({ delay: 500 })
    await parts.resetFig()
    // It can be pressed again at any time, also while a program pauses.
    if (over.aborted) return
    // Until then a timer of the last run can have written.
    output.replaceChildren()
    output.ariaBusy = 'false'
    await tryToRun()
  })
  execute.classList.add('kvxRun')

  editor = createCodeEditor(
    ...([divEditor, language.title, language.support] as const),
    found ?? given ?? empty,
    kept.write,
  )
  Object.assign(app, { editor, [language.name]: true })
  if (language.prepare) {
    await parts.hideFig({ message: language.preparing })
    try {
      await language.prepare()
    } catch (error) {
      // It is tried again when the user runs the program.
      console.error(error)
      addText(output, 'p', String(error), true)
      return
    } finally {
      parts.showFig()
    }
  }
  // A program that the user has changed may be one that never ends: it is shown, and not run.
  if (given === null || found !== null) return
  await app.ready()
  await tryToRun()
}
