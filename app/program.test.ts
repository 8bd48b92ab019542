/*
 * Drives the built program in a real headless browser, from start to closed window. The program
 * controls that browser as usual, while Playwright connects to the same one through a debugging
 * port and acts as the user. `runtime` is wrapped so that the tests can choose the answers of the
 * system's dialogs in advance and see what the page reports as unsaved. The tests share the build,
 * the data folder and the browser profile, so a window has to be closed before the next test
 * relies on that profile.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Locator, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { base64Decode } from '../src/kernel/base/figureCode'
import { BinaryInputStream } from '../src/kernel/base/stream'
import { CKorvantixDoc } from '../src/kernel/figure/CKorvantixDoc'
import type { CPointBase } from '../src/objects/geometry/points'
import { Recipe } from '../src/player/figures/Recipe'
import { buildInto } from '../tools/site'
import { takeProfile } from './chromium/profile'
import { chromiumRuntime } from './chromium/runtime'
import { start } from './program'
import { RecentFigures } from './RecentFigures'
import type { EditorWindow, FileDialog, Runtime, WindowListener } from './Runtime'

const folder = mkdtempSync(join(tmpdir(), 'korvantix-'))
const [pages, data] = [join(folder, 'dist'), join(folder, 'data')]
/**
 * The name that `takeProfile` gives to the first folder it tries. It holds for a browser as long
 * as no other has taken number 0.
 */
const profile = join(data, `profile-${hostname()}-0`)
const file = join(folder, 'fig.kvf')

beforeAll(async () => {
  await buildInto(pages)
  // Stand for the system's dialog, and answer at once.
  for (const name of ['zenity', 'osascript'])
    writeFileSync(join(folder, name), '#!/bin/sh\necho "$KVX_CHOSEN"', { mode: 0o755 })
  // The folder comes first, so that these scripts are found before installed programs of the same
  // name.
  process.env.PATH = `${folder}:${process.env.PATH}`
})
afterAll(() => rmSync(folder, { recursive: true, maxRetries: 10 }))

/** What the user chooses in the system's dialogs, and where those that are over began. */
const chosen: string[] = []
const begun: string[] = []

/** What the program's pages have asked for in vain. */
const refused: string[] = []

/**
 * Port 0 lets the browser pick a free one, which it writes into its profile for `attached` to
 * read. The fixed locale keeps the labels that the tests search for in English.
 */
const runtime: Runtime = {
  ...chromiumRuntime(pages, { data, more: ['--headless=new', '--remote-debugging-port=0'] }),
  locale: 'en-GB',
}
/** The code of the last figure that a page has told the program of, since it is in no file. */
let unsaved = ''

/**
 * Taken out before the property is replaced, or the new function would call itself.
 */
const { openWindow } = runtime
runtime.openWindow = async options => {
  const window = await openWindow(options)
  // `Object.assign` below overwrites these methods on the same object; the bound copies keep the
  // real ones within reach.
  const load = window.load.bind(window)
  const chooseFile = window.chooseFile.bind(window)
  return Object.assign(window, {
    async chooseFile(dialog: FileDialog) {
      // With nothing queued the path is empty, which the program takes for a cancelled dialog.
      const path = chosen.shift() ?? ''
      // Has to be set before the dialog starts, because the child process gets a copy of the
      // environment at that moment.
      process.env.KVX_CHOSEN = path
      const answer = process.platform === 'win32' ? path || null : await chooseFile(dialog)
      // From now on the editor takes keys again.
      begun.push(dialog.path)
      return answer
    },
    load({ onMessage, mayClose }: WindowListener) {
      const listen: WindowListener['onMessage'] = (channel, values) => {
        onMessage(channel, values)
        // Noted after the real listener has had the message, so a test that sees the new value
        // knows that the program has it too.
        if (channel === 'unsaved') unsaved = `${values[0]}`
      }
      load({ onMessage: listen, mayClose })
    },
  })
}

interface Running {
  readonly window: EditorWindow
  readonly browser: Browser
  readonly page: Page
}

function attached(): Promise<Browser> {
  // The first line of this file is the port that the browser has chosen.
  const [port] = readFileSync(join(profile, 'DevToolsActivePort'), 'utf8').split('\n')
  return chromium.connectOverCDP(`http://127.0.0.1:${port}`)
}

/** Starts the program, and takes hold of its page as a user would. */
async function run(...args: readonly string[]): Promise<Running> {
  const { window } = await start(runtime, args)
  const browser = await attached()
  const [page] = browser.contexts()[0].pages()
  // Dialogs are left to the program.
  page.on('dialog', () => {})
  // The browser reports a breach of the content policy on the console and nowhere in the page, so
  // these messages are collected for a later check.
  page.on('console', message => {
    if (message.text().includes('Content Security Policy')) refused.push(message.text())
  })
  // A drawn circle or text shows that the editor is up and has its figure; input sent earlier
  // could be lost.
  await page.locator('.kvxEditor .figure svg :is(circle, text)').first().waitFor()
  return { window, browser, page }
}

type Place = readonly [x: number, y: number]

async function drag(page: Page, from: Place, to: Place) {
  // Places are given relative to the drawing, whereas the mouse counts from the corner of the
  // page.
  const { x = 0, y = 0 } = (await page.locator('.figure > svg').boundingBox()) ?? {}
  await page.mouse.move(x + from[0], y + from[1])
  await page.mouse.down()
  // Several small moves, as a hand makes them, rather than one jump.
  await page.mouse.move(x + to[0], y + to[1], { steps: 5 })
  await page.mouse.up()
}

/** Lets the window go with what is not saved, as it must ask. */
async function agree(question: Locator): Promise<void> {
  const yes = question.getByRole('button', { name: 'Yes' })
  await yes.waitFor()
  // The page goes while it is being clicked.
  await yes.click().catch(() => {})
}

/** Where the point is in a figure. */
function placeOf(figure: Uint8Array): readonly number[] {
  // Reads the figure with the program's own document class, without a page. Only the point tagged
  // `P` matters; if it is missing, the place comes out as `[0, 0]`. Rounding removes fractions
  // that a drag can leave.
  const doc = new CKorvantixDoc('')
  doc.read(new BinaryInputStream(figure))
  const points = doc.listePr.col as CPointBase[]
  const { x = 0, y = 0 } = points.find(({ tag }) => tag === 'P') ?? {}
  return [Math.round(x), Math.round(y)]
}

const placeIn = (path: string) => placeOf(readFileSync(path))

/** Drags the point, and waits until the program knows. */
async function dragUnsaved(page: Page, from: Place, to: Place): Promise<void> {
  // Emptied first, since the poll below could otherwise be satisfied by a message from an earlier
  // drag.
  unsaved = ''
  await drag(page, from, to)
  // While no message has come, the empty string is compared and fails, so the poll goes on.
  await expect.poll(() => unsaved && placeOf(base64Decode(unsaved))).toEqual(to)
}

test('a figure is opened, changed, saved, closed and opened again, and nothing is lost', async () => {
  const recipe = new Recipe()
  recipe.point(100, 300, { tag: 'P' })
  writeFileSync(file, recipe.doc.getBytes())

  const first = await run(file)
  const press = ({ page }: Running, name: string) =>
    page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  const lens = ({ page }: Running) =>
    page.getByRole('button', { name: 'Magnifying glass while dragging' })
  // Switches the magnifying glass on, which the second window must still know.
  await lens(first).click()
  await drag(first.page, [100, 300], [150, 240])
  await first.page.keyboard.press('Control+S')
  await press(first, 'Save')
  // While it is being written.
  first.window.close()
  await first.window.closed
  // The window was told to close during the save, so the new place in the file shows that the
  // write was completed first.
  expect(placeIn(file)).toEqual([150, 240])

  const second = await run(file)
  const { page, window } = second
  await expect.poll(() => page.title()).toBe('Korvantix-fig.kvf')
  // A mouse has a button that leads back: it must not lead out of the editor.
  expect(await page.evaluate(() => history.length)).toBe(1)
  // Ctrl+T on an Arabic keyboard would open a page of the browser's own.
  const isLeft = await page.evaluate(() => {
    const pressed = { key: 'ف', code: 'KeyT', keyCode: 84, ctrlKey: true, cancelable: true }
    // `dispatchEvent` returns false when a handler has called `preventDefault`, which needs
    // `cancelable: true`. That is the proof that the editor keeps the key from the browser.
    return document.dispatchEvent(new KeyboardEvent('keydown', pressed))
  })
  expect(isLeft).toBe(false)
  expect(await lens(second).getAttribute('aria-pressed')).toBe('true')
  await drag(page, [150, 240], [200, 200])
  window.close()
  // The refusal keeps the window open, and the steps below go on in it.
  await press(second, 'No')

  // The disk refuses, and the figure counts as unsaved.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  // A path below a regular file can't be created, so the write fails on any system.
  chosen.push(join(file, 'nowhere'))
  await page.keyboard.press('Control+S')
  await press(second, 'Save as')
  await page.getByText('An error occurred while saving the file').waitFor()
  await press(second, 'Close')
  // The question must come up again, which shows that the failed save didn't mark the figure as
  // saved.
  window.close()
  await press(second, 'No')

  // The system was asked about "copy", but the file is another.
  const copy = join(folder, 'copy.kvf')
  writeFileSync(copy, 'precious')
  // The check at the top of the second round shows that `No` left the file alone; `Yes` then
  // replaces it.
  for (const answer of ['No', 'Yes']) {
    expect(readFileSync(copy, 'utf8')).toBe('precious')
    chosen.push(join(folder, 'copy'))
    await page.keyboard.press('Control+S')
    await press(second, 'Save as')
    await press(second, answer)
  }
  await expect.poll(() => page.title()).toBe('Korvantix-copy.kvf')
  // The copy has the place of the latest drag, and the first file still has the one from before
  // the restart.
  expect([placeIn(copy), placeIn(file)]).toEqual([
    [200, 200],
    [150, 240],
  ])

  // A new build has given the parts of the program other names.
  for (const part of readdirSync(join(pages, 'parts')).filter(name => name.endsWith('.js')))
    renameSync(join(pages, 'parts', part), join(pages, 'parts', `new-${part}`))
  // The export goes on working under the old names because `Pages` has read the parts into memory
  // at the start.
  chosen.push(join(folder, 'picture'))
  await page.getByRole('button', { name: 'Export the figure' }).click()
  await page.getByRole('menuitem', { name: 'Export to PNG', exact: true }).click()
  await expect.poll(() => existsSync(join(folder, 'picture.png'))).toBe(true)
  // Nothing on the way here, neither the editor nor the export, may have run into the content
  // policy.
  expect(refused).toEqual([])
  // The later tests start from the same build, so the names are put back by cutting the four
  // characters of `new-`.
  for (const part of readdirSync(join(pages, 'parts')).filter(name => name.startsWith('new-')))
    renameSync(join(pages, 'parts', part), join(pages, 'parts', part.slice(4)))

  // Another window has saved there in the meantime.
  writeFileSync(copy, readFileSync(file))
  await drag(page, [200, 200], [250, 250])
  await page.keyboard.press('Control+S')
  await press(second, 'Save')
  // Refuses to replace the work of the other window, so the figure remains unsaved and closing has
  // to ask.
  await press(second, 'No')
  window.close()
  await agree(page.getByRole('dialog'))
  await window.closed
  // The place that the other window wrote, and not `[250, 250]` from the last drag.
  expect(placeIn(copy)).toEqual([150, 240])
})

test('the next window offers what one has put away, and begins its dialogs where the user was', async () => {
  const recipe = new Recipe()
  recipe.point(100, 300, { tag: 'P' })
  mkdirSync(join(folder, 'lessons'))
  const lesson = join(folder, 'lessons/B.KVF')
  writeFileSync(lesson, recipe.doc.getBytes())

  const { page, window } = await run(lesson)
  await expect.poll(() => page.title()).toBe('Korvantix-B.KVF')
  await drag(page, [100, 300], [150, 240])
  const press = (name: string) => page.getByRole('dialog').getByRole('button', { name }).click()
  await page.keyboard.press('Control+Alt+N')
  // Agrees to leave the changed figure for a new one; this is the moment at which it is put away.
  await press('Yes')
  await page
    .getByRole('dialog')
    .getByLabel('Figure')
    .selectOption({ label: 'Figure without a frame or a unit length' })
  await press('OK')
  // Without a file behind it, the new figure shows no file name in the title.
  await expect.poll(() => page.title()).toBe('Korvantix')
  window.close()
  await window.closed

  // Two programs that run at once have browsers of their own.
  rmSync(profile, { recursive: true, maxRetries: 10 })
  // Started without a profile to draw on, this window can know the figure and the folder just from
  // what the program itself has kept.
  const next = await run()
  await next.page.keyboard.press('Control+O')
  // No path was queued, so the dialog counts as cancelled, but where it began is noted all the
  // same.
  await expect.poll(() => begun.at(-1)).toBe(join(folder, 'lessons'))
  await next.page.keyboard.press('Control+Alt+N')
  const dialog = next.page.getByRole('dialog')
  // Matches the entry by its time of day, as in `14:05`, since the rest of the text depends on the
  // date.
  const option = dialog.locator('option', { hasText: /^Figure from .*\d:\d/ })
  // An option in a closed list isn't visible, so waiting for visibility would run out of time.
  await option.waitFor({ state: 'attached' })
  await dialog.getByLabel('Figure').selectOption(await option.innerText())
  await dialog.getByRole('button', { name: 'OK' }).click()
  await dialog.waitFor({ state: 'detached' })
  // It is in no file still.
  next.window.close()
  await agree(dialog)
  await next.window.closed
})

test('a figure that falls on the window belongs to its own file', async () => {
  const { page, window } = await run()
  const dropped = join(folder, 'dropped.kvf')
  writeFileSync(dropped, new Recipe().doc.getBytes())
  const session = await page.context().newCDPSession(page)
  // The mask 1 stands for a copy, as when a file is dragged in from a file manager.
  const data = { items: [], files: [dropped], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await session.send('Input.dispatchDragEvent', { type, x: 450, y: 300, data })
  await expect.poll(() => page.title()).toBe('Korvantix-dropped.kvf')
  // No question is answered here: a dropped figure that hasn't been changed must let the window go
  // at once.
  window.close()
  await window.closed
})

test('a window that fills the screen has a size of its own', async () => {
  const { page, window } = await run()
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  const size = { width: 1000, height: 700 }
  await session.send('Browser.setWindowBounds', { windowId, bounds: size })
  await expect.poll(() => window.bounds()).toEqual({ ...size, isMaximized: false })
  // As much as a scaled screen adds.
  const rounded = { width: 1002, height: 703 }
  await session.send('Browser.setWindowBounds', { windowId, bounds: rounded })
  expect(await window.bounds()).toEqual({ ...size, isMaximized: false })
  const bounds = { windowState: 'maximized' } as const
  await session.send('Browser.setWindowBounds', { windowId, bounds })
  // While maximized, the size reported is the one that the window will return to, so the next
  // start can restore both.
  await expect.poll(() => window.bounds()).toEqual({ ...size, isMaximized: true })
  window.close()
  await window.closed
})

test('what nobody could save is offered by the next window', async () => {
  const recent = join(data, 'recent-figures.json')
  // With the old list gone, the file's existence later proves that it was written for this crash,
  // and its first entry is this figure.
  rmSync(recent, { force: true })
  const recipe = new Recipe()
  recipe.point(100, 300, { tag: 'P' })
  writeFileSync(file, recipe.doc.getBytes())
  const { browser, page, window } = await run(file)
  await dragUnsaved(page, [100, 300], [300, 200])
  const session = await browser.newBrowserCDPSession()
  // The browser dies before it can reply, so the command itself is bound to fail.
  session.send('Browser.crash').catch(() => {})
  await window.closed
  // The list is written after the window has gone, hence the wait.
  await expect.poll(() => existsSync(recent)).toBe(true)
  const [{ code }] = JSON.parse(readFileSync(recent, 'utf8'))
  // Put into a file simply so that `placeIn` can read it.
  writeFileSync(file, base64Decode(code))
  expect(placeIn(file)).toEqual([300, 200])
})

test('a page that has crashed goes on with its figure when it is loaded again', async () => {
  const recipe = new Recipe()
  recipe.point(100, 300, { tag: 'P' })
  writeFileSync(file, recipe.doc.getBytes())
  const { browser, page, window } = await run(file)
  await dragUnsaved(page, [100, 300], [300, 200])
  const session = await browser.newBrowserCDPSession()
  // The page needs a session of its own, opened through the browser, because the reload has to
  // reach it after Playwright has given it up as crashed.
  const { targetInfos } = await session.send('Target.getTargets')
  const { targetId = '' } = targetInfos.find(({ type }) => type === 'page') ?? {}
  const { sessionId } = await session.send('Target.attachToTarget', { targetId })
  const tell = (method: string) =>
    session.send('Target.sendMessageToTarget', {
      sessionId,
      message: JSON.stringify({ id: 1, method }),
    })
  // The wait begins before the crash is caused, or the event could pass unheard.
  const crashed = page.waitForEvent('crash')
  await tell('Page.crash')
  await crashed
  await tell('Page.reload')
  // A new connection gives a fresh handle on the page; the old one stays marked as crashed.
  const [again] = (await attached()).contexts()[0].pages()
  await expect.poll(() => again.title()).toBe('Korvantix-fig.kvf')
  // The file on the disk still has the point at `[100, 300]`, so the dragged place can come only
  // from what the program remembered.
  writeFileSync(file, base64Decode(await window.call('save')))
  expect(placeIn(file)).toEqual([300, 200])
  window.close()
  // It is in no file still.
  await agree(again.getByRole('dialog'))
  await window.closed
})

test('windows that end together each put their figure away', async () => {
  const path = join(folder, 'together.json')
  // Three lists over one path stand for three programs. They write at the same time, and none may
  // lose the entry of another.
  const windows = ['a', 'b', 'c'].map(code => {
    const recent = new RecentFigures(path)
    recent.add(code)
    return recent
  })
  await Promise.all(windows.map(({ idle }) => idle))
  const codes = windows[0].read().map(({ code }) => code)
  // Sorted, because which of them writes first is left open.
  expect(codes.sort()).toEqual(['a', 'b', 'c'])
})

test('a figure that can only be written over its old file is kept until it is there', async () => {
  const recent = new RecentFigures(join(folder, 'held.json'))
  const codes = () => recent.read().map(({ code }) => code)
  recent.add('before')
  // The new code is in the list while the callback runs, and is taken out once that has finished.
  await recent.hold('new', async () => expect(codes()).toEqual(['new', 'before']))
  const broken = recent.hold('newer', () => Promise.reject(new Error('disk full')))
  await expect(broken).rejects.toThrow('disk full')
  // The entry is withdrawn after a failed write as well, and the error still reaches the caller.
  expect(codes()).toEqual(['before'])
})

test('a program that is ended while its page is on its way closes its window', async () => {
  const { window, end } = await start(runtime, [])
  // A short pause, so that the end comes while the browser is likely to be loading the page still.
  await new Promise(resolve => setTimeout(resolve, 60))
  end()
  // Nobody is there to answer a question, so the test passes only if the window closes by itself.
  await window.closed
})

test('a browser keeps its folder until it has ended, whatever becomes of its program', async () => {
  const own = join(folder, 'profiles')
  // A Node process that merely idles plays the browser, since all that counts is whether its
  // number belongs to a running process.
  const browser = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'])
  const first = takeProfile(own, 'chromium')
  // Replaces the number of this test process in the lock, so that the folder depends on the other
  // process from here on.
  first.usedBy(browser.pid as number)
  expect(takeProfile(own, 'chromium').path).not.toBe(first.path)
  browser.kill()
  // Until the exit is reported the number may still count as running, and the folder as taken.
  await once(browser, 'exit')
  // Nobody has called `release`: the lock file is still there, but its process is gone, so number
  // 0 is free again.
  expect(takeProfile(own, 'chromium').path).toBe(first.path)
})

test('a settings folder that takes nothing keeps no browser from starting', () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  // The path of the Node program is a file, so no folder can be made below it and a temporary one
  // is used.
  const { path, release } = takeProfile(process.execPath, 'chromium')
  expect(existsSync(path)).toBe(true)
  release()
  // Unlike a kept profile, where `release` removes just the lock, the temporary folder goes as a
  // whole.
  expect(existsSync(path)).toBe(false)
})
