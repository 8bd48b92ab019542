import { chmod, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Messages } from '../src/editor/messages'
import { supportedLanguages } from '../src/kernel/base/texts'
import { FigureFiles, isDelivery } from './FigureFiles'
import { RecentFigures } from './RecentFigures'
import type { EditorWindow, Runtime } from './Runtime'
import { type SettingName, Store } from './settings'
import { getStr, type ShellText } from './text/texts'

/** What the page says that the user has chosen, with the setting that keeps it. */
const choices = new Map<string, SettingName>(
  Object.entries({
    level: 'level',
    dysmode: 'dysmode',
    decimalDot: 'decimalDot',
    autoComplete: 'autoComplete',
    displaymeasures: 'displayMeasures',
    pointsAuto: 'pointsAuto',
    zoomOnWheel: 'zoomOnWheel',
    useLens: 'useLens',
    startFig: 'startFig',
    setlang: 'language',
  } satisfies Partial<Record<keyof Messages, SettingName>>),
)

/** Others on the computer have no business in what is kept here: figures are among it. */
async function makePrivate(folder: string): Promise<void> {
  try {
    await mkdir(folder, { recursive: true })
    await chmod(folder, 0o700)
  } catch (error) {
    console.error(error)
  }
}

/**
 * Opens the editor in its window, with the first figure file that the arguments name. When the computer
 * is shut down, `end` is to be called.
 */
export async function start(
  runtime: Runtime,
  args: readonly string[],
): Promise<{ readonly window: EditorWindow; end(): void }> {
  await makePrivate(runtime.data)
  const store = new Store(join(runtime.data, 'user-preferences.json'))
  const { data } = store
  const ofSystem = supportedLanguages.find(each => runtime.locale.startsWith(each)) ?? 'en'
  const language = () => data.language || ofSystem
  const say = (key: ShellText) => getStr(language(), key)
  const window = await runtime.openWindow({
    size: data.windowSize,
    least: { width: 800, height: 520 },
    isMaximized: data.isMaximized,
    getStr: say,
  })
  const recent = new RecentFigures(join(runtime.data, 'recent-figures.json'))
  const files = new FigureFiles(window, recent, say, data.folder)
  let asked = args.find(argument => /kvf$/i.test(argument)) ?? null
  /** Nothing would be lost. */
  let bmayClose = true
  /** The code of the present figure while it is in no file as it is. */
  let unsaved = ''

  /** The next window offers it. */
  function putAway(): void {
    if (unsaved !== '') recent.add(unsaved)
    unsaved = ''
  }

  function onMessage(channel: string, values: readonly unknown[]): void {
    const choice = choices.get(channel)
    if (choice) {
      store.set(choice, values[0])
      if (channel === 'startFig') store.write()
    } else if (isDelivery(channel)) files.deliver(channel, `${values[0]}`, `${values[1]}`)
    else if (channel === 'saveForIcon') files.save()
    else if (channel === 'open') files.open()
    else if (channel === 'setnewpath') files.attachDropped()
    else if (channel === 'resetdoc') files.detach()
    else if (channel === 'recentFigure') recent.add(`${values[0]}`)
    else if (channel === 'unsaved') unsaved = `${values[0]}`
    else if (channel === 'setdocumentdirty') {
      bmayClose = values[0] !== true
      if (bmayClose) unsaved = ''
    } else if (channel === 'jsLoaded') {
      const [path, lost] = [asked, unsaved]
      asked = null
      // The page can have crashed over that very figure.
      putAway()
      recent.idle.then(() => {
        const settings = { ...data, language: language(), recentFigures: recent.read() }
        files.start(path, settings, lost)
      })
    }
  }

  async function mayClose(): Promise<boolean> {
    await Promise.all([files.idle, recent.idle])
    const { isMaximized, ...size } = await window.bounds()
    store.set('windowSize', size)
    store.set('isMaximized', isMaximized)
    store.set('folder', files.folder)
    await store.write()
    const agreed = bmayClose || (await files.agrees('AvertDirty'))
    if (agreed) unsaved = ''
    return agreed
  }

  window.load({ onMessage, mayClose })
  // The browser can be ended by others.
  window.closed.then(putAway)
  return {
    window,
    end() {
      putAway()
      window.close()
    },
  }
}
