import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { Desktop } from '../src/editor/Desktop'
import type { KvxApp } from '../src/editor/KvxApp'
import type { Program, StartSettings } from '../src/editor/messages'
import type { Settings } from '../src/editor/options'
import { start } from './program'
import type { EditorWindow, FileDialog, WindowListener } from './Runtime'
import { getStr } from './text/texts'

const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
afterAll(() => rmSync(folder, { recursive: true, maxRetries: 10 }))

/** Editor and program, with a window that shows nothing, and takes the names that are proposed. */
async function open() {
  let listener!: WindowListener
  const questions: string[] = []
  let begin: (settings: StartSettings) => void
  const begun = new Promise<StartSettings>(resolve => {
    begin = resolve
  })
  const window = {
    closed: new Promise<void>(() => {}),
    load(given: WindowListener) {
      listener = given
    },
    async call(name: string, ...values: unknown[]) {
      if (name === 'start') begin(values[0] as StartSettings)
      if (name === 'ask') questions.push(`${values[0]}`)
      return { start: true, openFig: true, ask: 0, save: btoa('changed') }[name]
    },
    setTitle() {},
    bounds: async () => ({ width: 900, height: 650, isMaximized: false }),
    chooseFile: async ({ path, saves }: FileDialog) =>
      join(folder, saves ? basename(path) : 'lesson.kvf'),
  }
  const openWindow = async () => window as unknown as EditorWindow
  await start({ locale: 'en', data: folder, openWindow, say: async () => {} }, [])
  const send = (channel: string, ...values: unknown[]) => listener.onMessage(channel, values)
  const editor = new Desktop({} as KvxApp, { send, recentFigures: [] } as unknown as Program)
  send('jsLoaded')
  return { editor, questions, settings: await begun, close: () => listener.mayClose() }
}

test('what the user chooses for every figure, and nothing else, is there at the next start', async () => {
  const chosen: Settings = {
    autoComplete: true,
    decimalDot: false,
    displayMeasures: false,
    dys: true,
    language: 'de',
    level: '1',
    pointsAuto: false,
    startFig: 'unity',
    useLens: true,
    zoomOnWheel: false,
  }
  const { settings: usual } = await open()
  for (const [name, value] of Object.entries(chosen)) {
    const { editor, close } = await open()
    editor.keep(name as keyof Settings, value)
    await close()
    const { settings } = await open()
    expect(settings).toEqual({ ...usual, [name === 'dys' ? 'dysmode' : name]: value })
    rmSync(join(folder, 'user-preferences.json'))
  }
})

test('what the editor exports is written as what it is', async () => {
  vi.stubGlobal(
    'FileReader',
    class {
      result = ''
      async readAsDataURL(file: Blob) {
        this.result = `data:;base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`
        this.onload()
      }
      onload() {}
    },
  )
  const { editor, close } = await open()
  for (const kind of ['png', 'jpg', 'svg', 'odg', 'html', 'kvc'])
    await editor.save(`figure.${kind}`, new Blob([kind]))
  await close()
  const files = readdirSync(folder).filter(name => name.startsWith('figure'))
  const written = files.map(name => [name, readFileSync(join(folder, name), 'utf8')])
  expect(Object.fromEntries(written)).toEqual({
    'figure.html': 'html',
    'figure.jpeg': 'jpg',
    'figure.kvc': 'kvc',
    'figure.odg': 'odg',
    'figure.png': 'png',
    'figure.svg': 'svg',
  })
})

test('a figure that was opened from a file is saved there, and the user asked no more than where', async () => {
  const lesson = join(folder, 'lesson.kvf')
  writeFileSync(lesson, 'given')
  const { editor, questions, close } = await open()
  editor.send('open')
  editor.send('saveForIcon')
  await close()
  expect([readFileSync(lesson, 'utf8'), questions]).toEqual(['changed', [getStr('en', 'Choice')]])
})
