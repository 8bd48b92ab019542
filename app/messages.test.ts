/*
 * Runs the program's `start` against the editor's `Desktop` in one process, with a stub in place
 * of the browser window. What the editor sends goes straight to the listener that the program gave
 * to the window, and what the program calls on the page is answered from the options of `open`.
 * The tests share one temporary folder, which holds both the settings and the figures, so what one
 * test leaves there is visible to the next.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { Desktop } from '../src/editor/Desktop'
import type { KvxApp } from '../src/editor/KvxApp'
import type { PageFunctions, Program, StartSettings } from '../src/editor/messages'
import type { Settings } from '../src/editor/options'
import { Recipe } from '../src/player/figures/Recipe'
import { start } from './program'
import type { EditorWindow, FileDialog, Size, WindowListener, WindowOptions } from './Runtime'

const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
afterAll(() => rmSync(folder, { recursive: true, maxRetries: 10 }))

// The editor reads what it exports.
vi.stubGlobal(
  'FileReader',
  class {
    result = ''
    /**
     * The result must be set before `onload` runs, since that is where a reader of the file picks
     * it up.
     */
    async readAsDataURL(file: Blob) {
      this.result = `data:;base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`
      this.onload()
    }
    onload() {}
  },
)

interface User {
  /** Of the system. */
  readonly locale?: string
  /** What the window comes to be. */
  readonly bounds?: Size & { readonly isMaximized: boolean }
  /** What is typed in the system's dialog; without it the proposed name is taken. */
  readonly typed?: string
  /** To every question: the number of the answer. */
  readonly answer?: number
  /** The file that falls on the page. */
  readonly dropped?: string
  /** The program is called with these. */
  readonly args?: readonly string[]
  /** Whether the editor can read the files that it is given. */
  readonly isRead?: boolean
}

const usualBounds = { width: 900, height: 650, isMaximized: false }

/** Editor and program, with a window that shows nothing, and the user of both. */
async function open({
  locale = 'en',
  bounds = usualBounds,
  typed,
  answer = 0,
  dropped,
  args = [],
  isRead = true,
}: User = {}) {
  // Both are assigned while `start` runs, through `load` and `openWindow`; `send` relies on that.
  let listener!: WindowListener
  let opened!: WindowOptions
  /** Each with the answer that Enter gives. */
  const questions: string[] = []
  let begin: (settings: StartSettings) => void
  // Settles when the program calls `start` on the page, with the settings that it passes.
  const begun = new Promise<StartSettings>(resolve => {
    begin = resolve
  })
  // `closed` stays pending for good: a test ends its window by calling `mayClose` through `close`.
  const window = {
    closed: new Promise<void>(() => {}),
    load(given: WindowListener) {
      listener = given
    },
    async call(name: string, ...values: unknown[]) {
      if (name === 'start') begin(values[0] as StartSettings)
      if (name === 'ask') {
        const [question, answers, usual] = values as Parameters<PageFunctions['ask']>
        // A question is noted together with the text of its default answer, as in `Save the figure
        // in the same file? Save`.
        questions.push(`${question} ${answers[usual]}`)
      }
      // Figures travel as base64, so a saved file ends up with the plain text `changed`. Names
      // that aren't listed give undefined.
      return { start: isRead, openFig: isRead, ask: answer, save: btoa('changed') }[name]
    },
    setTitle() {},
    bounds: async () => bounds,
    chooseFile: async ({ path, saves }: FileDialog) =>
      join(folder, saves ? (typed ?? basename(path)) : 'lesson.kvf'),
    droppedFile: async () => dropped ?? null,
  }
  const openWindow = async (options: WindowOptions) => {
    opened = options
    return window as unknown as EditorWindow
  }
  await start({ locale, data: folder, openWindow, say: async () => {} }, args)
  const send = (channel: string, ...values: unknown[]) => listener.onMessage(channel, values)
  // The editor gets just as much of its surroundings as these tests touch; the application itself
  // is an empty object.
  const editor = new Desktop({} as KvxApp, { send, recentFigures: [] } as unknown as Program)
  send('jsLoaded')
  return { editor, opened, questions, settings: await begun, close: () => listener.mayClose() }
}

test('what the user chooses for every figure, and nothing else, is there at the next start', async () => {
  // The mapped type ties the values to the type of their setting, so a wrong one fails to compile.
  const chosen: { readonly [K in keyof Settings]: readonly Settings[K][] } = {
    autoComplete: [true],
    decimalDot: [false],
    displayMeasures: [false],
    dys: [true],
    language: ['fr', 'es', 'de', 'ar'],
    // The last one is the figure of somebody who has made a level.
    level: ['0', '1', '2', new Recipe().code()],
    pointsAuto: [false],
    startFig: ['frameDotted', 'unity'],
    useLens: [true],
    zoomOnWheel: [false],
  }
  // Taken before anything has been kept, these are the values of a first start. The test depends
  // on finding no preferences in the folder.
  const { settings: usual } = await open()
  for (const [name, values] of Object.entries(chosen))
    for (const value of values) {
      // The start settings call this one by another name than the editor's options do.
      const now = { [name === 'dys' ? 'dysmode' : name]: value }
      // Each is another than that of a first start.
      expect(usual).not.toMatchObject(now)
      const { editor, close } = await open()
      editor.keep(name as keyof Settings, value)
      await close()
      const { settings } = await open()
      expect(settings).toEqual({ ...usual, ...now })
      // The next value has to begin from a first start again.
      rmSync(join(folder, 'user-preferences.json'))
    }
  // Of two windows neither takes back what was chosen in the other.
  const [one, other] = [await open(), await open()]
  one.editor.keep('useLens', true)
  other.editor.keep('decimalDot', false)
  for (const { close } of [one, other]) await close()
  expect((await open()).settings).toEqual({ ...usual, useLens: true, decimalDot: false })
})

test('the program speaks the language of the system, and its window is as it was left', async () => {
  const locales = ['fr-FR', 'de-AT', 'es', 'ar-EG', 'pt-BR']
  const languages = []
  // The region is dropped, `de-AT` giving `de`, and a language without a translation, here
  // `pt-BR`, falls back to `en`.
  for (const locale of locales) languages.push((await open({ locale })).settings.language)
  expect(languages).toEqual(['fr', 'de', 'es', 'ar', 'en'])
  const size = { width: 1200, height: 700 }
  // The size has to survive in both states, so a maximized window still hands on its own width and
  // height.
  for (const isMaximized of [true, false]) {
    await (await open({ bounds: { ...size, isMaximized } })).close()
    expect((await open()).opened).toMatchObject({ size, isMaximized })
  }
})

test('what the editor exports is written as what it is', async () => {
  const { editor, close } = await open()
  for (const kind of ['png', 'jpg', 'svg', 'odg', 'html', 'kvc'])
    await editor.save(`circle.${kind}`, new Blob([kind]))
  await close()
  // The folder also holds files of other tests. `circle.jpg` is expected back as `circle.jpeg`,
  // the name that the program proposes for this kind.
  const files = readdirSync(folder).filter(name => name.startsWith('circle'))
  const written = files.map(name => [name, readFileSync(join(folder, name), 'utf8')])
  expect(Object.fromEntries(written)).toEqual({
    'circle.html': 'html',
    'circle.jpeg': 'jpg',
    'circle.kvc': 'kvc',
    'circle.odg': 'odg',
    'circle.png': 'png',
    'circle.svg': 'svg',
  })
})

test('an export is proposed by the name of its figure, and gets what a typed name lacks', async () => {
  // Without a typed name the figure `lesson.kvf` gives `lesson.jpeg`. `photo` gets the missing
  // ending, while `photo.jpg` and `RIVER.JPEG` have a fitting one and stay as typed.
  const names = [undefined, 'photo', 'photo.jpg', 'RIVER.JPEG']
  for (const typed of names) {
    writeFileSync(join(folder, 'lesson.kvf'), 'given')
    const { editor, close } = await open({ typed })
    editor.send('open')
    await editor.save('.jpg', new Blob(['photo']))
    await close()
  }
  // `lesson.*jp` leaves out the figure itself, `lesson.kvf`.
  const written = readdirSync(folder).filter(name => /^lesson.*jp|photo|river/i.test(name))
  expect(written.sort()).toEqual(['RIVER.JPEG', 'lesson.jpeg', 'photo.jpeg', 'photo.jpg'])
})

test('a figure from a file is saved there or not, and the user asked no more than that', async () => {
  const lesson = join(folder, 'lesson.kvf')
  // The question, followed by the answer that Enter would give.
  const choice = 'Save the figure in the same file? Save'
  // In the same file, where the dialog proposes, and not at all.
  for (const [answer, content] of ['changed', 'changed', 'given'].entries()) {
    writeFileSync(lesson, 'given')
    const { editor, questions, close } = await open({ answer })
    editor.send('open')
    editor.send('saveForIcon')
    editor.send('saveForIcon')
    await close()
    // Two saves bring two questions. With answer 1 the dialog leads to an existing file, and still
    // no further question about replacing it may appear.
    expect([readFileSync(lesson, 'utf8'), questions]).toEqual([content, [choice, choice]])
  }
})

test('a figure that was dropped on the page is saved in its own file, not in that of the one before', async () => {
  const [lesson, dropped] = ['lesson.kvf', 'dropped.kvf'].map(name => join(folder, name))
  for (const file of [lesson, dropped]) writeFileSync(file, 'given')
  const { editor, questions, close } = await open({ dropped })
  editor.send('open')
  // Makes the program ask the window for the dropped file, which then takes the place of
  // `lesson.kvf` as the target.
  editor.send('setnewpath')
  editor.send('saveForIcon')
  await close()
  expect([lesson, dropped].map(file => readFileSync(file, 'utf8'))).toEqual(['given', 'changed'])
  // Nobody else has changed it.
  expect(questions).toHaveLength(1)
})

test('a file that the editor cannot read is not written over by the figure in its place', async () => {
  const lesson = join(folder, 'lesson.kvf')
  writeFileSync(lesson, 'from a later version')
  // The file reaches the program in two ways, as an argument and through the dialog. Both times
  // the page reports that it couldn't read it, and a save has to go to `other.kvf`.
  for (const args of [[lesson], []]) {
    const { editor, close } = await open({ args, isRead: false, typed: 'other.kvf' })
    if (args.length === 0) editor.send('open')
    editor.send('saveForIcon')
    await close()
    expect(readFileSync(lesson, 'utf8')).toBe('from a later version')
  }
})

test('who presses Enter in haste loses nothing', async () => {
  const photo = join(folder, 'photo.jpeg')
  writeFileSync(photo, 'given')
  // Answer 1 is the refusal in both questions. `photo` becomes `photo.jpeg`, which exists, so the
  // program has to ask before it replaces it.
  const { editor, questions, close } = await open({ typed: 'photo', answer: 1 })
  editor.send('setdocumentdirty', true)
  await editor.save('.jpg', new Blob(['photo']))
  expect(await close()).toBe(false)
  // The last word of a noted question is its default answer, so Enter alone neither overwrites the
  // photo nor discards the figure.
  expect(questions.map(each => each.split(' ').at(-1))).toEqual(['No', 'No'])
  expect(readFileSync(photo, 'utf8')).toBe('given')
})
