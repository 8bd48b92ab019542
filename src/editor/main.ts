import { windowSize } from '../kernel/base/dom'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { readAddress } from './address'
import type { Bridge, PageFunctions } from './messages'
import { keepSetting, keptSettings, startFigures } from './options'

async function load(options: LoadOptions) {
  // A slow machine has just taken its time over the program: first the page answers its user.
  await new Promise(resolve => setTimeout(resolve))
  const coming = kvxLoad('main', windowSize(), {
    pointsAuto: true,
    zoomOnWheel: true,
    ...options,
    translatable: true,
  })
  // The window can also be maximised before the editor is there.
  window.addEventListener('resize', async () => {
    const app = await coming
    const { width, height } = windowSize()
    app?.resize(width, height)
  })
  const app = await coming
  document.documentElement.lang = app?.getCurrentOptions().language ?? ''
  return app
}

/** The desktop program says when to begin, and with what. */
function waitFor(desktop: Bridge): void {
  const start: PageFunctions['start'] = async ({ fig, recentFigures, ...kept }) => {
    const { startFig, dysmode: dys, ...settings } = kept
    const figure = fig === '' ? { figData: startFigures[startFig] } : { fig }
    // Each of several windows has a browser's memory of its own, which can be older.
    keepSetting('startFig', startFig)
    keepSetting('dys', dys)
    const app = await load({ ...settings, ...figure, dys, desktop: { ...desktop, recentFigures } })
    return app?.hasUnread === false
  }
  Object.assign(globalThis, { start })
  desktop.send('jsLoaded')
}

const { ipc } = globalThis as { ipc?: Bridge }
if (ipc) waitFor(ipc)
else {
  const { startFig = 'frameGrid', ...kept } = keptSettings()
  const { fig, ...asked } = readAddress(location.hash)
  const figure = fig === '' ? { figData: startFigures[startFig] } : { fig }
  // Another figure's address, typed in the place of this one, would change nothing by itself.
  window.addEventListener('hashchange', () => location.reload())
  // A teacher tries an exercise by its address.
  await load({ pwa: true, preview: true, ...kept, ...asked, ...figure })
}
