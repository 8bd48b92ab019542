/*
 * Drives the editor's export menu in a real browser and checks what comes out, pixel by pixel or
 * as text. One figure of three squares is loaded once; a host put in its place writes saved blobs
 * into a map, from which the tests read them by file name. Because app is shared, the tests depend
 * on their order: the frame that the second one sets to 400 × 300 still counts for the LaTeX
 * sizes, and objects that were added stay. Whatever a test changes for a while, such as host,
 * clipboard, unit length or a name, it puts back at its end. The last test loads figures of its
 * own.
 */
import { unzipSync } from 'fflate'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { RgbaColor } from '../../kernel/base/colors'
import { createHtmlElement } from '../../kernel/base/dom'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { addAndDisplayElts, refresh } from '../../kernel/model/listDisplay'
import { create } from '../../kernel/model/record'
import { CSurfacePolygone } from '../../objects/display/surfaces'
import { everything } from '../../objects/everything'
import { CPointBase } from '../../objects/geometry/points'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CImage } from '../../objects/texts/CImage'
import { CLatex } from '../../objects/texts/CLatex'
import { figures } from '../../player/figures/figures'
import { frameFigures } from '../../player/figures/frames'
import { kvxLoad } from '../../player/kvxLoad'
import type { KvxApp } from '../KvxApp'
import { figureForTools } from '../toolUses'
import { raster } from './picture'

let container: HTMLElement
let app: KvxApp
/**
 * Blobs by whole file name, such as lesson.png. A second save under the same name replaces the
 * first, so a test that saves twice cannot tell from the name alone that the new one has come.
 */
const saved = new Map<string, Blob>()

beforeAll(async () => {
  container = document.createElement('div')
  document.body.append(container)
  const r = frameFigures.orthonormal('degree', { grid: 'lines' })
  // The corners are hidden points, 90 pixels apart from (x, y) to the right and down. Red thus
  // covers 60 to 150 both ways, and blue 100 to 190.
  const square = (x: number, y: number, couleur: RgbaColor, masque = false) => {
    const corner = (dx: number, dy: number) => r.point(x + dx, y + dy, { masque: true })
    const bord = r.polygon(corner(0, 0), corner(90, 0), corner(90, 90), corner(0, 90))
    r.add(CSurfacePolygone, { bord, couleur, masque })
  }
  // Order matters: blue is added after red, so it has to lie over the corner that they share, from
  // 100 to 150. The green one is hidden and must leave white where it would be.
  square(60, 60, RgbaColor.red)
  square(100, 100, RgbaColor.blue)
  square(60, 200, RgbaColor.green, true)
  const fig = r.code()
  // The language has to be English, as buttons and menu entries are found by their English names.
  app = (await kvxLoad(container, { width: 960, height: 640 }, { language: 'en', fig })) as KvxApp
  app.fileName = 'lesson'
  // With asksName true, saveFile takes app.fileName at once and opens no dialog, so a PNG arrives
  // as lesson.png.
  app.host = {
    asksName: true,
    async save(name, content) {
      saved.set(name, content)
    },
  }
})
// Otherwise saving could find a blob that an earlier test left under the same name.
beforeEach(() => saved.clear())
afterAll(() => container.remove())

/**
 * Comes back after the click, not after the export, so callers wait for the result themselves. The
 * entry is matched exactly because "Export to PNG" also begins "Export to PNG at a chosen scale".
 */
async function choose(way: string): Promise<void> {
  await page.getByRole('button', { name: 'Export the figure' }).click()
  await page.getByRole('menuitem', { name: way, exact: true }).click()
}

/**
 * Polls until the name is there, then gives the blob. If that name was saved before in the same
 * test, the older blob is returned at once.
 */
async function saving(name: string): Promise<Blob> {
  await expect.poll(() => [...saved.keys()]).toContain(name)
  return saved.get(name) as Blob
}

/**
 * Adds the object to the shared figure for good, and waits for app.ready so that an export right
 * after it finds the object prepared.
 */
async function show(object: CElementGraphique): Promise<void> {
  addAndDisplayElts(app.listePr, [object])
  await app.ready()
}

/** By these names office programs know what is in a drawing. */
const vocabularies: Record<string, string> = {
  manifest: 'urn:oasis:names:tc:opendocument:xmlns:manifest:1.0',
  office: 'urn:oasis:names:tc:opendocument:xmlns:office:1.0',
  style: 'urn:oasis:names:tc:opendocument:xmlns:style:1.0',
  draw: 'urn:oasis:names:tc:opendocument:xmlns:drawing:1.0',
  fo: 'urn:oasis:names:tc:opendocument:xmlns:xsl-fo-compatible:1.0',
  svg: 'urn:oasis:names:tc:opendocument:xmlns:svg-compatible:1.0',
  xlink: 'http://www.w3.org/1999/xlink',
}

/** An ODG as office programs read it: in pixels of the page, its sheet and the picture there; that itself. */
async function openOdg(file: Blob) {
  const files = unzipSync(new Uint8Array(await file.arrayBuffer()))
  const text = (name: string) => new TextDecoder().decode(files[name])
  // Parses one entry and gives back a function that evaluates an XPath in it as a string. A node
  // that isn't there gives an empty string and no error, so a wrong path shows only in the
  // comparisons below.
  const read = (name: string) => {
    const root = new DOMParser().parseFromString(text(name), 'text/xml')
    // Maps the prefixes used in the paths here to namespaces; the document may use other prefixes,
    // but not other namespaces.
    const space = (prefix: string | null) => vocabularies[prefix ?? '']
    return (path: string) =>
      root.evaluate(`string(${path})`, root, space, XPathResult.STRING_TYPE).stringValue
  }
  const [content, styles, listed] = ['content.xml', 'styles.xml', 'META-INF/manifest.xml'].map(read)
  const sheet = '/office:document-content/office:body/office:drawing/draw:page'
  // The link found here is used for the manifest and for the archive alike, so it has to be right
  // for both.
  const image = content(`${sheet}/draw:frame/draw:image/@xlink:href`)
  const types = ['/', 'content.xml', 'styles.xml', image].map(name =>
    listed(`//manifest:file-entry[@manifest:full-path="${name}"]/@manifest:media-type`),
  )
  // The entry for "/" must state the very type that the mimetype entry holds.
  expect(types).toEqual([text('mimetype'), 'text/xml', 'text/xml', 'image/svg+xml'])

  // The sheet has no size of its own: the page in content.xml names a master page, this one in
  // styles.xml names a page layout, and there the width and height stand.
  const master = `//style:master-page[@style:name="${content(`${sheet}/@draw:master-page-name`)}"]`
  const layout = `//style:page-layout[@style:name="${styles(`${master}/@style:page-layout-name`)}"]`
  // First the sheet, then the picture's frame on it. Centimetres become pixels at 96 to 2.54 cm:
  // 25.4cm gives 960. A length in another unit becomes NaN and a missing one 0, so neither passes
  // for a right size.
  const sizes = [
    ['width', 'height'].map(side =>
      styles(`${layout}/style:page-layout-properties/@fo:page-${side}`),
    ),
    ['width', 'height'].map(side => content(`${sheet}/draw:frame/@svg:${side}`)),
  ].map(sides =>
    sides.map(length => Math.round((96 * Number(length.replace(/cm$/, ''))) / 2.54)).join(' × '),
  )
  return { names: Object.keys(files), sizes, drawing: text(image) }
}

/** The parts of the colours in a piece of a picture. */
async function colorsIn(file: Blob, x: number, y: number, width: number, height: number) {
  // Cuts the piece out first, so the canvas needs only its size. The result is flat, with four
  // numbers from 0 to 255 for a pixel: red, green, blue, opacity.
  const piece = await createImageBitmap(file, x, y, width, height)
  const context = new OffscreenCanvas(width, height).getContext('2d')
  context?.drawImage(piece, 0, 0)
  return [...(context?.getImageData(0, 0, width, height).data ?? [])]
}

/** Of a picture of the figure: a square, another one over its corner, that alone, a hidden one, none. */
async function squaresIn(file: Blob): Promise<readonly string[]> {
  // Places are given in pixels of the figure. In a picture twice as wide, (80, 130) is read at
  // (160, 260). This holds only for pictures of the whole figure, not of a smaller frame.
  const scale = (await createImageBitmap(file)).width / app.dimf.x
  const places = [
    [80, 130],
    [130, 130],
    [170, 170],
    [80, 215],
    [205, 145],
  ].map(place => place.map(at => Math.round(at * scale)))
  // Keys are one digit each for red, green and blue, 1 where the part is above 128: 255, 0, 0
  // gives 100, red. Opacity is left out, so a transparent background counts as 000, has no name
  // and fails where white is expected.
  const names: Record<string, string> = { 100: 'red', '001': 'blue', 111: 'white' }
  const colours = await Promise.all(places.map(([x, y]) => colorsIn(file, x, y, 1, 1)))
  return colours.map(parts => {
    const [red, green, blue] = parts.map(part => (part > 128 ? 1 : 0))
    return names[`${red}${green}${blue}`]
  })
}
/**
 * In the order of the places in squaresIn: the second lies where both squares are, the fourth in
 * the hidden one.
 */
const squares = ['red', 'blue', 'blue', 'white', 'white']

test('every picture shows the figure as the page does', async () => {
  const drawing = async (name: string) => (await saving(name)).text()
  // From menu entry to how its picture is read. The functions run only after the entry was chosen;
  // the drawings are turned into PNG so that one check of pixels serves all four.
  const pictures = {
    'Export to PNG': () => saving('lesson.png'),
    'Export to JPEG': () => saving('lesson.jpg'),
    'Export to SVG': async () => raster(await drawing('lesson.svg'), 'image/png'),
    async 'Export to ODG (LibreOffice Draw)'() {
      const { sizes, drawing } = await openOdg(await saving('lesson.odg'))
      const { x, y } = app.dimf
      expect(sizes).toEqual([`${x} × ${y}`, `${x} × ${y}`])
      return raster(drawing, 'image/png')
    },
  }
  // One after another, as they share one menu. The name of the way stands in both lists so that a
  // failure tells which export it was.
  for (const [way, picture] of Object.entries(pictures)) {
    await choose(way)
    expect([way, ...(await squaresIn(await picture()))]).toEqual([way, ...squares])
  }
})

test('what the frame bounds becomes a picture', async () => {
  await page.getByRole('button', { name: 'Export area' }).click()
  const { x, y } = app.dimf
  const edge = app.frame.grip({ x, y }, 5)
  // Takes the frame by its lower right corner and drags that to (400, 300). Were no grip found
  // within 5 pixels, the frame would keep its size and the next expectation would fail.
  edge?.moveTo({ x: 400, y: 300 })
  await choose('Export to PNG')
  const { width, height } = await createImageBitmap(await saving('lesson.png'))
  // Twice as large as on the screen, unless the options say otherwise.
  expect([width, height]).toEqual([800, 600])
  // The paper of a smaller one reaches its corner.
  const small = await app.getBlobImage('jpeg', { coefMult: 0.5 })
  // At half the size the picture has 200 × 150 pixels, so (199, 149) is the last one. JPEG knows
  // no transparency: a corner left unpainted would turn black.
  expect(await colorsIn(small, 199, 149, 1, 1)).toEqual([255, 255, 255, 255])
  // Here coefMult enlarges sheet and picture alike: 400 × 2 = 800.
  const { sizes } = await openOdg(await app.getBlobImage('odg', { coefMult: 2 }))
  expect(sizes).toEqual(['800 × 600', '800 × 600'])

  // Two centimetres for the unit length of 40 pixels.
  await choose('Export to PNG at a chosen scale')
  await page.getByRole('textbox').fill('2')
  // Has to be read before OK closes the dialog. The preview says 400 / 40 × 2 = 20 cm by 300 / 40
  // × 2 = 15 cm.
  const told = page.getByRole('dialog').element().textContent
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // lesson.png is already there from the first export, 800 pixels wide, so the width is polled
  // until the new file has replaced it: 20 cm × 96 / 2.54 gives 756.
  const larger = async () => (await createImageBitmap(await saving('lesson.png'))).width
  await expect.poll(larger).toBe(Math.round((400 / 40) * 2 * (96 / 2.54)))
  expect(told).toMatch(/\b20 cm × 15 cm/)

  await choose('Export to PNG at a chosen scale')
  // deliver logs the error before it shows the message; this keeps the expected one out of the
  // output. 100 is the most that the form takes and asks for a picture of 1000 cm, about 37,795
  // pixels wide.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  await page.getByRole('textbox').fill('100')
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await expect.element(page.getByText('The picture would be too large.')).toBeVisible()
  // Hides the frame again, so later pictures show the whole figure. Its bounds remain and count
  // for TikZ.
  await page.getByRole('button', { name: 'Export area' }).click()
})

test('who gives a file a name that it cannot have is told what it can be made of', async () => {
  const { host } = app
  // Without asksName, saveFile has to ask for the name in a dialog, which is what this test needs
  // to see.
  Object.assign(app, { fileName: '', host: { ...host, asksName: false } })
  const ways = [
    [() => choose('Export to PNG'), '(A–Z a–z 0–9 _)'],
    [() => app.press('Save'), '(A–Z a–z 0–9 _ - ( ))'],
  ] as const
  for (const [save, allowed] of ways) {
    await save()
    // The accented letters are in neither of the two sets, so both dialogs have to object.
    await page.getByRole('dialog').getByRole('textbox').fill('théorème (1)')
    await expect.element(page.getByText(allowed)).toBeVisible()
    await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  }
  // Later tests wait for files called lesson and expect no question about the name.
  Object.assign(app, { fileName: 'lesson', host })
})

test('a picture that comes too late for the browser is copied at another press', async () => {
  const write = vi.fn(async (_: ClipboardItems) => {})
  // The message has to match wantsPress in exports.ts, which looks for "not allowed"; only then
  // does copyPicture offer another press.
  const late = () => write.mockRejectedValueOnce(new Error('The request is not allowed'))
  // An object with nothing but write is enough: hasClipboard asks only whether there is a
  // clipboard, and without one the entry would not be in the menu.
  const there = vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue({ write } as never)
  // The counts add up over both rounds. With Yes, one write is refused and a second one follows:
  // 2. With No, the third is refused and nothing follows: 3.
  const answers = [
    ['Yes', 'The figure has been copied to the clipboard', 2],
    ['No', 'Copy canceled', 3],
  ] as const
  for (const [answer, told, times] of answers) {
    late()
    await choose('Copy the figure to the clipboard (Ctrl+Shift+C)')
    await page.getByRole('button', { name: answer, exact: true }).click()
    await expect.element(page.getByText(told)).toBeVisible()
    expect(write).toHaveBeenCalledTimes(times)
  }
  // No press helps where it is refused.
  write.mockRejectedValueOnce(new Error('Document is not focused'))
  // This message does not match wantsPress, so copyPicture throws the error on to its outer catch,
  // and no question is asked.
  await choose('Copy the figure to the clipboard (Ctrl+Shift+C)')
  await expect.element(page.getByText('Copying the figure to the clipboard failed')).toBeVisible()
  there.mockRestore()
})

test('the clipboard gets what was chosen, as large as was chosen', async () => {
  const write = vi.fn(async (_: ClipboardItems) => {})
  const writeText = vi.fn(async (_: string) => {})
  const clipboard = { write, writeText }
  const there = vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(clipboard as never)
  const width = async () => {
    // The last call's first argument is the list of clipboard items. Its image is a promise, so
    // getType also waits until the picture is made.
    const [[item]] = write.mock.lastCall ?? [[]]
    return (await createImageBitmap((await item?.getType('image/png')) as Blob)).width
  }
  const { x } = app.frame.size
  const keys = { key: 'c', ctrlKey: true, shiftKey: true, bubbles: true }
  // Sent to the body and bubbling, so that listeners further up hear it too.
  document.body.dispatchEvent(new KeyboardEvent('keydown', keys))
  await expect.poll(() => write).toHaveBeenCalledTimes(1)
  // Copies are made at scale 1, one pixel for each of the figure, unlike saved pictures, which
  // take the scale of the frame.
  expect(await width()).toBe(x)
  await choose('Copy the figure at a chosen scale')
  await page.getByRole('textbox').fill('0.5')
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  await expect.poll(() => write).toHaveBeenCalledTimes(2)
  const unit = app.listePr.pointeurLongueurUnite?.rendLongueur() ?? 0
  // The width in units, times 0.5 cm, in pixels: for 960 pixels and a unit of 40 that is 24 units,
  // 12 cm and about 453.5. A picture has whole pixels, hence the tolerance.
  expect(Math.abs((await width()) - ((x / unit) * 0.5 * 96) / 2.54)).toBeLessThan(1)
  for (const [way, text] of [
    ['Base64 code of the figure', app.getBase64Code()],
    ['Copy a permanent link to the figure', app.getPermanentUrl()],
  ]) {
    await choose(way)
    await expect.poll(() => writeText.mock.lastCall).toEqual([text])
  }
  await choose('TikZ code for LaTeX')
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // Searches anew at each call, since the button exists only once the dialog with the code has
  // opened.
  const copy = () =>
    [...app.dialogs.querySelectorAll('button')].find(({ textContent }) => textContent === 'Copy')
  await expect.poll(copy).toBeDefined()
  copy()?.click()
  await expect.poll(() => writeText.mock.lastCall?.[0]).toContain('\\begin{tikzpicture}')
  // Whoever pasted now would get what was there before.
  writeText.mockRejectedValueOnce(new Error('refused'))
  copy()?.click()
  await expect.poll(() => app.dialogs.textContent).toContain('Copying the figure code to the cli')
  // Two dialogs are open: copying leaves the one with the code there, and the warning lies over
  // it. They are closed from the top, leaving one and then none.
  for (const left of [1, 0]) {
    const top = [...app.dialogs.querySelectorAll('dialog')].at(-1)
    top?.querySelector<HTMLElement>('.primary')?.click()
    await expect.poll(() => app.dlg).toHaveLength(left)
  }
  there.mockRestore()
})

test('where the clipboard takes nothing, texts about the figure can be read', async () => {
  // With no clipboard at all, handOver skips the warning and goes straight to the dialog with the
  // text. The protocol is shown that way in any case.
  const refused = vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(undefined as never)
  for (const [way, text] of [
    ['Base64 code of the figure', app.getBase64Code()],
    ['Protocol of the figure as text', 'O: free point'],
  ]) {
    await choose(way)
    const code = page.getByRole('dialog').getByRole('textbox')
    await expect.poll(() => (code.element() as HTMLTextAreaElement).value).toContain(text)
    await page.getByRole('button', { name: 'Close', exact: true }).click()
  }
  refused.mockRestore()
})

test('pictures need nothing from outside, and office programs know the drawing', async () => {
  // Puts an image into the figure, so that there is something which the SVG has to carry inside
  // it.
  await show(create(CImage, app.listePr, {}))
  await choose('Export to SVG')
  const svg = await (await saving('lesson.svg')).text()
  expect(svg).toContain('>O</')
  expect(svg).toContain('xlink:href="data:image/png')
  // Refuses url( with anything but data, links to anything but data or an id in the picture, and
  // the export frame itself, which belongs to the editor and not to the figure.
  expect(svg).not.toMatch(/url\((?!data:)|href="(?!data:|#)|kvxExportFrame/)

  // They have other letters, which take the same room.
  expect(svg).toMatch(/font-family="Arial.*<text [^>]*textLength/s)

  // They fill what doesn't say otherwise, even between lines.
  expect(svg).toMatch(/<path d="M[^"]*" style="[^"]*fill: ?none/)
  expect(svg).not.toMatch(/<path d="M[^"]*" style="(?![^"]*fill)/)

  await choose('Export to ODG (LibreOffice Draw)')
  const drawing = new Uint8Array(await (await saving('lesson.odg')).arrayBuffer())
  // Programs look for the type at this very place.
  const type = 'mimetypeapplication/vnd.oasis.opendocument.graphics'
  // A ZIP entry begins with a header of 30 bytes, then comes its name, then its content. Type and
  // name are found joined like this only if the entry is the first, is not compressed and has no
  // extra field.
  expect(new TextDecoder().decode(drawing.slice(30, 30 + type.length))).toBe(type)
  expect(Object.keys(unzipSync(drawing))).toEqual([
    ...['mimetype', 'content.xml', 'styles.xml'],
    ...['META-INF/manifest.xml', 'Pictures/figure.svg'],
  ])
})

test('a figure for LaTeX begins as large as a page takes, however far it is zoomed', async () => {
  const { listePr: list } = app
  const widths: number[] = []
  // Each zoom adds to those before: the figure stands at 1, 6, 0.1 and 0.025 times its size. The
  // frame is then 10, 1.67, 100 and 400 units wide. tikzUnit gives 1, then 7.2 and 0.12 for a
  // width of 12 cm; for the last, 0.03 is below the least unit allowed, so the form offers the
  // width instead, again 12.
  for (const ratio of [1, 6, 1 / 60, 1 / 4]) {
    list.zoom(0, 0, ratio)
    await refresh(list)
    await choose('TikZ code for LaTeX')
    await page.getByRole('button', { name: 'OK', exact: true }).click()
    const code = page.getByRole('dialog').getByRole('textbox')
    const { value } = code.element() as HTMLTextAreaElement
    // Width and height in centimetres, from the rectangle that the code clips to. Without a match
    // both become NaN and the expectations fail.
    const [, width, height] = /\\clip \((.+),0\) rectangle \(0,(.+)\)/.exec(value) ?? []
    widths.push(Number(width))
    // The frame of 400 × 300 counts, though it is hidden again.
    expect(Number(height) / Number(width)).toBeCloseTo(0.75, 2)
    await page.getByRole('button', { name: 'Close', exact: true }).click()
  }
  // Undoes the four zooms: 1 × 6 / 60 / 4 = 1 / 40.
  list.zoom(0, 0, 40)
  await refresh(list)
  // From 10 cm, where a unit of one centimetre is still kept, to the 16 cm that a page takes.
  for (const width of widths) expect(Math.abs(width - 13)).toBeLessThanOrEqual(3)
})

test('a figure for LaTeX is as large as its user says', async () => {
  // The frame is 400 pixels wide, and the unit length 40.
  const sizes = [
    ['By unit length', '0.5', 5],
    ['By figure width', '8', 8],
  ] as const
  // 400 / 40 units of 0.5 cm make 5 cm; a width of 8 is taken as it is.
  for (const [way, typed, width] of sizes) {
    await choose('TikZ code for LaTeX')
    const dialog = page.getByRole('dialog')
    // The choice comes first, because the field that can be filled depends on it.
    await dialog.getByRole('combobox').selectOptions(way)
    await dialog.getByRole('textbox').fill(typed)
    await page.getByRole('button', { name: 'OK', exact: true }).click()
    // The form has a textbox too. Only when the Close button is there does the dialog hold the
    // code.
    await expect.element(page.getByRole('button', { name: 'Close', exact: true })).toBeVisible()
    const { value } = dialog.getByRole('textbox').element() as HTMLTextAreaElement
    await page.getByRole('button', { name: 'Close', exact: true }).click()
    expect(Number(/\\clip \((.+),0\)/.exec(value)?.[1]), way).toBeCloseTo(width, 1)
  }
  // A figure can have no unit length.
  const { listePr: list } = app
  const unit = list.pointeurLongueurUnite
  // Without a unit, tikzForm leaves out the choice by unit length, and only the width remains.
  list.pointeurLongueurUnite = null
  await choose('TikZ code for LaTeX')
  const offered = page.getByRole('dialog').element().querySelector('select')
  expect([...(offered?.options ?? [])].map(({ text }) => text)).toEqual(['By figure width'])
  await page.getByRole('button', { name: 'Cancel', exact: true }).click()
  list.pointeurLongueurUnite = unit
})

test('texts in Arabic are in the first picture, and in their order for every program', async () => {
  // The escapes are invisible marks of direction: 202A begins a run from left to right, 202C ends
  // it, and 200F counts as a letter written from right to left.
  const chaineCommentaire = 'الطول #GAB#N = 3,5 سم \u202A- 7\u202C\u200F'
  await show(create(CCommentaire, app.listePr, { xNom: 100, yNom: 20, chaineCommentaire }))
  await choose('Export to PNG')
  // In a picture twice as large this is the area from (100, 20) to (200, 40) of the figure, above
  // the squares, which begin at 60. A part below 128 means that something dark was drawn there.
  const colors = await colorsIn(await saving('lesson.png'), 200, 40, 200, 40)
  expect(colors.some(part => part < 128)).toBe(true)

  await choose('Export to SVG')
  const svg = await (await saving('lesson.svg')).text()
  expect(svg).toMatch(/<text [^>]*text-anchor="middle"[^>]* direction="rtl"[^>]*><tspan/)
  // Behind the letters, the value runs on as they do.
  expect(svg).toContain('\u202A= 3,5\u202C')
  // Nor do programs get the marks that hold a number together.
  expect(svg).toContain('\u202A- 7\u202C')
  // On the other side of them; no program has to find that out.
  expect(svg).toContain('\u202Bسم\u202C')

  // Without the page's letters there is still room for the blanks.
  await choose('Export to ODG (LibreOffice Draw)')
  const { drawing } = await openOdg(await saving('lesson.odg'))
  // A scale in x alone stretches the letters to the room they had. The ODG is made with withFonts
  // false, so it has to do with the letters of the other program.
  expect(drawing).toMatch(/transform="scale\([\d.]+ 1\)"><tspan[^>]*>\u202Bسم/)
})

test('a page holds what its hidden formulas need', async () => {
  // The formula is hidden, so nothing on this page needs its letters yet. The export makes all
  // objects ready for typesetting and waits, and only then writes the page.
  await show(create(CLatex, app.listePr, { chaineCommentaire: '\\mathbb{R}', masque: true }))
  await choose('Export to an HTML page')
  await page.getByLabelText('Title of the page').fill('<b>Answers</b>')
  await page.getByLabelText('Author').fill('Ms. Lind')
  const [above, below] = page.getByRole('dialog').element().querySelectorAll('textarea')
  // A ">" within an attribute and a line break within a tag: neither may end the tag or become a
  // <br>.
  const image = '<img src=data:, alt="AB > 0"\n hidden>'
  above.value = `If 0<p<1 and a<b and c>d, drag <b>A</b>.\nWhat ${image}stays?`
  below.value = '<ul contenteditable>\n<li>the angle</li>\n</ul>'
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // The tags of the title do not get into the file name; other runs of signs that are neither
  // letters nor digits would become "_".
  const file = await saving('Answers.html')
  const content = await file.text()
  expect(content).toContain('svg/dynamic/double-struck.js')
  expect(content).toMatch(/<title>[^<]* Answers<\/title>/)
  // "<p<" and "<b and c>" look like tags but are comparisons, so their "<" is escaped, while the
  // real <b>A</b> stays as it is.
  const comparison = 'If 0&lt;p&lt;1 and a&lt;b and c>d'
  expect(content).toContain(`<p>${comparison}, drag <b>A</b>.<br>\nWhat ${image}stays?</p>`)
  expect(content).toContain(`<div id="kvx"></div>\n<p>${below.value}</p>`)
  expect(content).toContain('<small>Ms. Lind, ')

  // No server tells browsers what a file on a disk is written in.
  const { compatMode, head } = new DOMParser().parseFromString(content, 'text/html')
  const letters = head.querySelector('meta[charset]')?.getAttribute('charset')
  // CSS1Compat means that the page has a doctype which keeps browsers out of quirks mode.
  expect([compatMode, letters]).toEqual(['CSS1Compat', 'utf-8'])

  // Two of them can be put together into one.
  const both = createHtmlElement('iframe')
  // Two whole pages one after the other, which the parser merges into one document. Both places
  // have the id kvx, and each must get its own figure.
  both.srcdoc = content + content
  container.append(both)
  const shown = () => both.contentDocument?.querySelectorAll('#kvx > svg[id^=kvxsvg]').length
  await expect.poll(shown).toBe(2)
  const [figure] = both.contentDocument?.querySelectorAll('#kvx > svg') ?? []
  const { x, y } = app.dimf
  expect(['width', 'height'].map(side => figure.getAttribute(side))).toEqual([`${x}`, `${y}`])
  const picture = () => raster(new XMLSerializer().serializeToString(figure), 'image/png')
  // The svg element can be there before its content is drawn, so the picture is taken again until
  // the squares are right.
  await expect.poll(async () => squaresIn(await picture())).toEqual(squares)
  both.remove()

  // A page needs no title, and a program in it stays as it was typed.
  await choose('Export to an HTML page')
  // In a script, "<" must not be escaped nor line breaks become <br>, or the program would no
  // longer run.
  const program = '<script>\nif (1<2) document.title = 2\n</script>'
  const typed = page.getByRole('dialog').element().querySelector('textarea')
  Object.assign(typed as HTMLTextAreaElement, { value: program })
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // With an empty title no letters are left for the name, and the export falls back to figure.
  expect(await (await saving('figure.html')).text()).toContain(`<p>${program}</p>`)
})

test('pages can be exported at once', async () => {
  // From two tabs, neither of which waits for the other's.
  const ask = () => fetch('/korvantix.classic.js', { cache: 'no-store' })
  // Both requests start before either is awaited, and no-store keeps the second from being
  // answered out of the cache.
  const programs = await Promise.all([ask(), ask()])
  expect(programs.map(({ ok }) => ok)).toEqual([true, true])
})

test('a sign that XML cannot hold leaves pictures readable', async () => {
  const objects = app.listePr.col as CElementGraphique[]
  const origin = objects.find(({ nom }) => nom === 'O') as CElementGraphique
  // A control character and half of a surrogate pair: XML 1.0 allows neither, not even escaped.
  origin.nom = 'O\u0007\uD800'
  try {
    await choose('Export to SVG')
    const svg = await (await saving('lesson.svg')).text()
    const read = new DOMParser().parseFromString(svg, 'image/svg+xml')
    // DOMParser throws nothing for broken XML; it returns a document with a parsererror element.
    expect(read.querySelector('parsererror')).toBeNull()
    expect(svg).toContain('>O</')
  } finally {
    origin.nom = 'O'
  }
})

/** The colours of a picture in blocks of some pixels: letters can lie a little beside their place. */
async function blocksOf(file: Blob) {
  const picture = await createImageBitmap(file)
  // A block is 8 × 8 pixels: 960 × 640 become 120 × 80. Drawing the picture that small blends the
  // pixels of each block into one.
  const [width, height] = [picture.width, picture.height].map(side => Math.floor(side / 8))
  const context = new OffscreenCanvas(width, height).getContext('2d')
  if (context) context.imageSmoothingQuality = 'high'
  context?.drawImage(picture, 0, 0, width, height)
  return { width, colours: [...(context?.getImageData(0, 0, width, height).data ?? [])] }
}

test('a picture has all that the page shows, and nothing else', async () => {
  const place = document.createElement('div')
  document.body.prepend(place)
  const size = { width: 960, height: 640 }
  for (const fig of [figureForTools(), everything().getBase64Code(), figures.histogParamfr]) {
    const shown = (await kvxLoad(place, size, { language: 'en', fig })) as KvxApp
    const [a, b] = shown.listePr.col.filter(object => object instanceof CPointBase)
    shown.nomme(a, 'K', true)
    shown.nomme(b, 'L')
    // What has been seen for a while is hidden, too.
    const { listePr: list } = shown
    // The calculation goes into the list together with the field that shows it, and before it,
    // since the field refers to it.
    const calculAssocie = create(CCalcul, list, { nomCalcul: 'hidden', chaineCalcul: '1' })
    const field = create(CEditeurFormule, list, { calculAssocie, xNom: 300, yNom: 300 })
    await addAndDisplayElts(list, [calculAssocie, field])
    field.cache()
    refresh(list, [field])
    await shown.ready()
    // It lies over the figure.
    shown.root.querySelector('.kvxHint')?.remove()
    const data = await page.elementLocator(shown.svg).screenshot({ save: false })
    const seen = await blocksOf(await (await fetch(`data:image/png;base64,${data}`)).blob())
    const { width, colours } = await blocksOf(await shown.getBlobImage('png'))
    // Needed before the comparison by index: a missing part would make the difference NaN, which
    // is never above 40, and so pass unseen.
    expect(colours).toHaveLength(seen.colours.length)
    // Four parts make a block, and the block's place is given in pixels. With 120 blocks in a row,
    // part 1000 is in block 250, at 8 × 10 = 80 and 8 × 2 = 16. Differences up to 40 of 255 are
    // put down to letters a little off their place.
    const others = colours.flatMap((part, i) => {
      const block = Math.floor(i / 4)
      const isOther = Math.abs(part - seen.colours[i]) > 40
      return isOther ? `${8 * (block % width)}, ${8 * Math.floor(block / width)}` : []
    })
    // The set names a block once, though up to four of its parts can differ; a failure lists where
    // to look.
    expect([...new Set(others)]).toEqual([])
    // For other programs a colour has no opacity, and nothing is as the page has it.
    for (const object of shown.listePr.col as CElementGraphique[])
      if ('couleur' in object) object.donneCouleur(new RgbaColor(0, 90, 180, 0.5))
    const svg = await (await shown.getBlobImage('svg')).text()
    // Finds colours both as attributes and within styles, each up to the next quote or semicolon.
    const paints = [...svg.matchAll(/\b(?:fill|stroke|color)(?:="| ?: ?)([^";]*)/g)]
    const plain = /^(none|currentcolor|white|grey|rgb\(\d+, ?\d+, ?\d+\))$/i
    // Had the pattern found nothing, the list of bad colours would be empty as well and prove
    // nothing.
    expect(paints.length).toBeGreaterThan(50)
    expect(paints.map(([, paint]) => paint).filter(paint => !plain.test(paint))).toEqual([])
  }
  place.remove()
})
