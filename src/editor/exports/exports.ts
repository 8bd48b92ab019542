import { ask } from '../../dialogs/ask'
import { chooseAnswer, openDialog, warn } from '../../dialogs/Dialog'
import { checkbox, choice, constant, fileName, when } from '../../dialogs/fields'
import { form, type Values } from '../../dialogs/form'
import { openMenu } from '../../dialogs/menu'
import { showToast } from '../../dialogs/toast'
import { getProtocol } from '../../editing/protocol'
import { directed, spelt } from '../../editing/sentence'
import { getTikz } from '../../editing/tikz/document'
import { copyToClipboard, createHtmlElement } from '../../kernel/base/dom'
import { getText, getTitle, getTitleAlone, type TextKey } from '../../kernel/base/texts'
import { hasAddress } from '../address'
import type { KvxApp } from '../KvxApp'
import { getOdg } from './odg'
import { getPage, pageForm, wordsOf } from './page'
import { pictureSvg, raster } from './picture'

/** Pixels for a centimetre, as pages and printers count them. */
const perCentimetre = 96 / 2.54

/** Where something fails, the user learns it. */
async function deliver(app: KvxApp, act: () => Promise<unknown>): Promise<void> {
  try {
    await act()
  } catch (error) {
    console.error(error)
    const message = (error as Error).message
    showToast(app, { title: 'ImageConversionError', message, type: 'error' })
  }
}

async function saveFile(app: KvxApp, title: TextKey, suffix: string, make: () => Promise<Blob>) {
  const { host } = app
  const named = host.asksName
    ? { name: app.fileName }
    : await ask(app, { title, fields: { name: fileName() } })
  if (named === null) return
  await deliver(app, async () => host.save(`${named.name}.${suffix}`, await make()))
}

const svgOf = (app: KvxApp, scale = app.frame.scale) => pictureSvg(app.doc, app.frame.size, scale)
const png = async (app: KvxApp, scale = app.frame.scale) =>
  raster(await svgOf(app, scale), 'image/png')

/** Browsers give it to pages that come over a safe connection. */
const hasClipboard = () => navigator.clipboard !== undefined

/** Shows a text to be read and copied. */
async function showCode(app: KvxApp, title: TextKey, code: string): Promise<void> {
  const area = createHtmlElement('textarea', { class: 'kvxCode', readonly: '', dir: 'ltr' })
  area.textContent = code
  const copy = async () => {
    await copyCode(app, code)
    return false
  }
  const close = { label: getText('Fermer'), primary: true, act: () => true }
  const choices = hasClipboard() ? [{ label: getText('CopyCode'), act: copy }, close] : [close]
  await openDialog(app, getTitle(title), [area], choices)
}

async function copyCode(app: KvxApp, code: string): Promise<void> {
  if (await copyToClipboard(code)) showToast(app, { title: 'CopyCodeOk' })
  else await warn(app, 'CopyCodeKo')
}

/** Gives a text to the clipboard. Where that takes none, the user can copy it from a dialog. */
async function handOver(
  app: KvxApp,
  text: string,
  title: TextKey,
  [done, refused]: readonly [TextKey, TextKey],
): Promise<void> {
  if (await copyToClipboard(text)) {
    showToast(app, { title: done })
    return
  }
  if (hasClipboard()) await warn(app, refused)
  await showCode(app, title, text)
}

/** The press was too long ago for the browser: what copies had to be fetched first. */
const wantsPress = (error: Error) => /not allowed|user activation/i.test(error.message)

/** The clipboard is asked within the press; the picture can come later. */
async function copyPicture(app: KvxApp, picture: Promise<Blob>): Promise<void> {
  // A clipboard that refuses has no use for what becomes of it.
  let message = ''
  picture.catch(error => {
    message = error.message
  })
  let isWanted = true
  const write = () => navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })])
  try {
    await write().catch(async error => {
      if (!wantsPress(error)) throw error
      const answers = [getText('Oui'), getText('Non')]
      isWanted = (await chooseAnswer(app, getTitleAlone('Copy'), answers)) === 0
      if (isWanted) await write()
    })
    showToast(app, isWanted ? { title: 'CopyOk' } : { title: 'CopyCanceled', type: 'info' })
  } catch {
    showToast(app, { title: 'CopyKo', message, type: 'error' })
  }
}

/** How large the unit length is to be on paper, and what size the picture then has. */
const scaleForm = (app: KvxApp, title: TextKey) =>
  form({
    title,
    fields: { centimetres: constant('Unit', { min: 0.01, max: 100, whole: false, start: 1 }) },
    preview() {
      const element = createHtmlElement('p')
      return {
        element,
        show({ centimetres }) {
          const { x, y } = app.frame.size
          const size = (pixels: number) =>
            (Math.round((pixels / unitOf(app)) * (centimetres ?? 0) * 100) / 100).toString()
          element.textContent = centimetres
            ? directed(spelt(`${getText('DimFig')} : ${size(x)} cm × ${size(y)} cm`))
            : ''
        },
      }
    },
  })

const hasUnit = ({ listePr }: KvxApp) => listePr.pointeurLongueurUnite !== null

const unitOf = ({ listePr }: KvxApp) => listePr.pointeurLongueurUnite?.rendLongueur() ?? 1

async function atScale(app: KvxApp, title: TextKey): Promise<number | null> {
  const values = await ask(app, scaleForm(app, title))
  return values && (perCentimetre / unitOf(app)) * values.centimetres
}

const usualWidth = 12
/** What a page takes, in centimetres. */
const paper = { x: 16, y: 20 }
const unitBounds = { min: 0.1, max: 10 }

/** The widest that a picture can be on a page, and how wide it reads well: large windows need all of that. */
function tikzWidths({ frame }: KvxApp) {
  const { x, y } = frame.bounds
  const most = Math.min(paper.x, (paper.y * x) / y)
  return { most, usual: Math.min(most, Math.max(usualWidth, x / 64)) }
}

/**
 * Centimetres for the unit length: one, where the picture then fits on a page and can be read; null where
 * none that can be given does that.
 */
function tikzUnit(app: KvxApp): number | null {
  if (!hasUnit(app)) return null
  const { most, usual } = tikzWidths(app)
  const width = app.frame.bounds.x / unitOf(app)
  if (width >= Math.min(10, most) && width <= most) return 1
  const unit = Math.floor((100 * usual) / width) / 100
  return unit >= unitBounds.min && unit <= unitBounds.max ? unit : null
}

/** Centimetres for the width of a picture, where that says more. */
const tikzWidth = (app: KvxApp) => Math.max(1, Math.floor(tikzWidths(app).usual))

const tikzForm = (app: KvxApp) =>
  form({
    title: 'CodeTikz',
    fields: {
      useFigUnity: choice(
        'DimFig',
        [...(hasUnit(app) ? [true] : []), false].map(
          unit => [unit, getText(unit ? 'TikzDlg1' : 'TikzDlg2')] as const,
        ),
        () => tikzUnit(app) !== null,
      ),
      unit: when(
        ({ useFigUnity }) => useFigUnity === true,
        constant('TikzDlg3', { ...unitBounds, whole: false, start: tikzUnit(app) ?? 1 }),
      ),
      width: when(
        ({ useFigUnity }) => useFigUnity !== true,
        constant('TikzDlg4', { min: 1, max: 40, whole: false, start: tikzWidth(app) }),
      ),
      withComments: checkbox('TikzDlg5'),
    },
  })

async function tikz(app: KvxApp): Promise<void> {
  const values = await ask(app, tikzForm(app))
  if (values === null) return
  const { useFigUnity, unit, width, withComments } = values
  const options = { useFigUnity, infoLength: useFigUnity ? unit : width, withComments }
  // The frame counts here whether it is shown or not.
  await showCode(app, 'Tikz', getTikz(app.doc, options, app.frame.bounds))
}

async function page(app: KvxApp, typed?: Values<ReturnType<typeof pageForm>['fields']>) {
  const values = await ask(app, pageForm(typed))
  if (values === null) return
  try {
    const { listePr: list, frame } = app
    // What is hidden here can be shown there, with all that its formulas need.
    for (const object of list.col) object.setReady4Typesetting(true)
    await app.ready()
    const { x, y } = frame.size
    const size = { width: x, height: y, useLatex: list.useLatex }
    const content = await getPage(app.getBase64Code(), { ...values, ...size })
    const words = wordsOf(values.title)
    const name = words.replace(/[^\p{L}\p{M}\p{N}]+/gu, '_').replace(/^_|_$/g, '') || 'figure'
    await app.host.save(`${name}.html`, new Blob([content], { type: 'text/html' }))
  } catch (error) {
    console.error(error)
    showToast(app, { title: 'NotDone', type: 'error' })
    await page(app, values)
  }
}

interface Export {
  readonly name: TextKey
  available?(app: KvxApp): boolean
  act(app: KvxApp): Promise<void>
}

/** All ways out of the editor, in the order in which they are offered. */
const exports: readonly Export[] = [
  { name: 'Copy', available: hasClipboard, act: app => copyPicture(app, png(app, 1)) },
  {
    name: 'CopyWithUnity',
    available: app => hasClipboard() && hasUnit(app),
    async act(app) {
      const scale = await atScale(app, 'CopyWithUnity')
      if (scale !== null) await copyPicture(app, png(app, scale))
    },
  },
  { name: 'SavePNG', act: app => saveFile(app, 'SavePNG', 'png', () => png(app)) },
  {
    name: 'SaveJPG',
    act: app => saveFile(app, 'SaveJPG', 'jpg', async () => raster(await svgOf(app), 'image/jpeg')),
  },
  {
    name: 'SaveSVG',
    act: app =>
      saveFile(app, 'SaveSVG', 'svg', async () => {
        return new Blob([await svgOf(app)], { type: 'image/svg+xml' })
      }),
  },
  {
    name: 'SaveODG',
    act: app =>
      saveFile(app, 'SaveODG', 'odg', async () => {
        const { x, y } = app.frame.size
        return getOdg(await pictureSvg(app.doc, { x, y }, 1, { withFonts: false }), x, y)
      }),
  },
  {
    name: 'SavePNGWithUnity',
    available: hasUnit,
    async act(app) {
      const scale = await atScale(app, 'SavePNGWithUnity')
      if (scale !== null) await saveFile(app, 'SavePNGWithUnity', 'png', () => png(app, scale))
    },
  },
  { name: 'CodeTikz', act: tikz },
  {
    name: 'CodeBase64',
    act: app => handOver(app, app.getBase64Code(), 'Base64', ['CopyCodeOk', 'CopyCodeKo']),
  },
  {
    name: 'GetProtocol',
    act: app => showCode(app, 'ProtoFig', getProtocol(app.listePr, app.dimf)),
  },
  { name: 'ExportHTML', act: page },
  {
    name: 'PermanentUrl',
    available: app => hasAddress(app.desktop !== null),
    act: app =>
      handOver(app, app.getPermanentUrl(), 'PermanentUrl', [
        'PermanentUrlCopyOk',
        'PermanentUrlCopyKo',
      ]),
  },
]

const offered = (app: KvxApp) => exports.filter(({ available }) => available?.(app) ?? true)

/** Copies the figure in one of these ways, at the press of a key. */
export async function exportAs(app: KvxApp, wanted: Export['name']): Promise<void> {
  const found = offered(app).find(({ name }) => name === wanted)
  if (found) await found.act(app)
  else showToast(app, { title: 'CopyKo', type: 'error' })
}

export { hostPicture } from './hostPicture'

/** Offers all ways out below the button that was pressed. */
export async function chooseExport(app: KvxApp): Promise<void> {
  const items = offered(app).map(value => ({ label: getTitle(value.name), value }))
  const { left, bottom } = (document.activeElement ?? app.svg).getBoundingClientRect()
  const chosen = await openMenu(app, getTitle('Export'), { x: left - 12, y: bottom + 16 }, items)
  await chosen?.act(app)
}
