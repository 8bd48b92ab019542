/*
 * Follows texts, formulas and pictures from their dialogs into the figure, in a browser. A test
 * usually opens an editor, presses a place with a tool, which brings up the dialog, fills that in,
 * closes it and looks at the newest object of the list. The helpers share the editor and its
 * container, and look for fields in the dialog opened last, so they also work when one dialog lies
 * on another. Beside the dialogs, the tests cover what a text keeps when it is changed, renamed
 * around, undone or read from saved bytes.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { CValeur } from '../calculation/objects/CValeur'
import { CMesureAngleGeometrique } from '../calculation/objects/measures'
import { ask } from '../dialogs/ask'
import type { Fields, Form } from '../dialogs/form'
import { modification } from '../dialogs/modification'
import { reclasseVersFinApres } from '../editing/order'
import { RgbaColor } from '../kernel/base/colors'
import { TextTools } from '../kernel/base/symbols'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CCommentaire } from '../objects/texts/CCommentaire'
import type { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import type { CImage } from '../objects/texts/CImage'
import type { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { parseMarkup } from '../objects/texts/markup'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'
import type { KvxApp } from './KvxApp'

let container: HTMLElement
let app: KvxApp

/**
 * The figure holds a calculation `k` worth 5/2, which the codes in the tests show. Options come
 * last, so a test can pass a figure of its own.
 */
async function open(options: LoadOptions = {}): Promise<void> {
  const r = frameFigures.withUnit()
  r.calculation('k', '5/2')
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 960, height: 640, idSvg: 'figure' }
  app = (await kvxLoad(container, size, { language: 'en', fig: r.code(), ...options })) as KvxApp
}

afterEach(() => container.remove())

const settled = async () => {
  // Lets handlers and timers that are already due run first; the editor may not know of any work
  // before that.
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

/**
 * The tool has to be ready before the press, and the dialog after it, hence two waits. The press
 * falls at a height of 300; `x` matters to tests that aim at a point or at the edge.
 */
async function place(tool: string, x = 100): Promise<void> {
  app.selectTool(tool)
  await settled()
  const { left, top } = app.svg.getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + 300, isPrimary: true, bubbles: true }
  for (const type of ['down', 'up']) app.svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
  await settled()
}

/**
 * The last dialog is the one on top: while a code is being chosen, `field` and `close` mean that
 * dialog and not the text's below it.
 */
const dialog = () => [...app.dialogs.querySelectorAll('dialog')].at(-1) as HTMLDialogElement
const field = <E extends Element = HTMLInputElement>(selector: string) =>
  dialog().querySelector(selector) as E

/**
 * Setting a value by script is silent, and the dialogs react to the event.
 */
function type(into: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  into.value = text
  into.dispatchEvent(new Event('input', { bubbles: true }))
}

async function close(): Promise<void> {
  // Held on to, because `dialog()` finds another one, or none, once this is gone. A form that
  // refuses its content stays connected and makes the poll fail.
  const open = dialog()
  field<HTMLElement>('.primary').click()
  await expect.poll(() => open.isConnected).toBe(false)
  await settled()
}

const last = <T extends CElementBase>() => app.listePr.col.at(-1) as T

/** A drawing, wherever it stands. */
const drawn = (element: Element | null | undefined) =>
  element?.innerHTML.replace(/ id="[^"]*"/g, '')

// A row gives a tool, a language, a text and how the preview must end. With k = 5/2, `#Val(k,3,+)
// #For(k)` ends in `+ 2.5 5/2`; without the decimal dot `#Val(k)` reads `2,5`. The formulas end in
// a letter that stands at the end of the code, so an earlier state cannot pass for the last.
test.each([
  ['Commentaire', 'en', 'a <b>&amp;#Gbold#N</b> x#H(2)\n#Val(k,3,+) #For(k)', '+ 2.5 5/2'],
  ['Commentaire', 'fr', '#Val(k)', '2,5'],
  ['Commentaire', 'ar', 'abc\nطول #Val(k)', 'طول 2,5'],
  ['Latex', 'fr', '\\begin{pmatrix}\\Val{k} & 1 \\\\ 2 & 0\\end{pmatrix}\\text{é}', 'é'],
  ['Latex', 'ar', '\\begin{array}{|r|}\\hline \\Val{k}\\\\\\hline\\end{array}\\text{é}', 'é'],
] as const)(
  'the dialog of %s shows in %s what the figure will',
  async (tool, language, text, end) => {
    await open({ language, decimalDot: language === 'en' })
    await place(tool)
    const area = field<HTMLTextAreaElement>('textarea')
    const preview = field('.preview svg')
    // Counts how often the preview's content is replaced. The loop below sends one event per
    // character, and fewer than five drawings are allowed for all of them.
    let drawings = 0
    new MutationObserver(() => drawings++).observe(preview, { childList: true })
    // Faster than anyone types: few are shown on the way, the last one always.
    for (let i = 1; i <= text.length; i++) type(area, text.slice(0, i))
    const shows = () => preview.textContent?.endsWith(end)
    // The typesetter comes with the first formula.
    await expect.poll(shows).toBe(true)
    // With words to be read from the right, whatever letters codes begin with.
    expect(area.matches(':dir(rtl)')).toBe(language === 'ar' && tool === 'Commentaire')
    expect(drawings).toBeLessThan(5)
    // Taken before closing, which removes the preview. The figure's element is compared without
    // ids, as these need not agree in two places of one page.
    const expected = drawn(preview.firstElementChild)
    await close()
    expect(drawn(last<CElementGraphique>().g)).toBe(expected)
  },
)

test('codes of values go into a text where the caret is', async () => {
  await open()
  await place('Latex')
  const area = field<HTMLTextAreaElement>('textarea')
  await userEvent.type(area, 'x+y')
  // Selects the `y`, which the first template then takes as its numerator.
  area.setSelectionRange(2, 3)
  field<HTMLElement>('.templates button').click()
  expect(area.value).toBe('x+\\dfrac{y}{}')
  // `x+\\dfrac{` is nine characters long, so the caret stands right before the `y`. Selecting 9 to
  // 10 marks that letter again, and the code will replace it.
  expect(area.selectionStart).toBe(9)
  area.setSelectionRange(9, 10)
  field<HTMLElement>('.codes button').click()
  // A second dialog has opened, so `field` now searches there, while `area` still refers to the
  // text below.
  await settled()
  const choices = field<HTMLSelectElement>('select')
  choices.selectedIndex = [...choices.options].findIndex(({ text }) => text === 'k')
  type(field('input[type=text]'), '3')
  expect(field('code').textContent).toBe('\\Val{k,3}')
  // Closes the dialog of codes alone; the text's stays open for the keys that follow.
  await close()
  expect(area.value).toBe('x+\\dfrac{\\Val{k,3}}{}')
  // Tab goes to the next gap, and Escape out of the text.
  await userEvent.keyboard('{Tab}7')
  expect(area.value).toBe('x+\\dfrac{\\Val{k,3}}{7}')
  // Takes back the 7 and nothing more: the inserted code has to survive.
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(area.value).toBe('x+\\dfrac{\\Val{k,3}}{}')
  await userEvent.keyboard('{Escape}')
  expect(document.activeElement?.textContent).toBe('OK')
  // However often it is pressed, nothing that was typed is lost.
  await userEvent.keyboard('{Escape}{Escape}{Escape}')
  expect(area.checkVisibility()).toBe(true)
})

test('each style button gives letters the style of its own', async () => {
  await open()
  await place('Commentaire')
  const area = field<HTMLTextAreaElement>('textarea')
  const buttons = [...dialog().querySelectorAll<HTMLElement>('.templates button')]
  const { Gras, Italique, Underline } = TextTools
  for (const button of buttons) {
    // Each button starts from a lone selected `x`, so the style of the one before cannot add to
    // it.
    type(area, 'x')
    area.select()
    button.click()
    // The sample on the button is the measure: what the browser shows there must be what the
    // marked-up text says after parsing.
    const { verticalAlign, fontWeight, fontStyle, textDecorationLine } = getComputedStyle(
      button.querySelector('span > *') as Element,
    )
    const [{ text, level, flags }] = parseMarkup(area.value).spans
    // The level is 1 for raised, -1 for lowered and 0 for other letters. The flags are bits joined
    // with `|`, so a plain style gives 0 and a mix would give the sum of its bits.
    expect([text, level, flags], button.title).toEqual([
      'x',
      { super: 1, sub: -1 }[verticalAlign] ?? 0,
      (Number(fontWeight) > 500 ? Gras : 0) |
        (fontStyle === 'italic' ? Italique : 0) |
        (textDecorationLine === 'underline' ? Underline : 0),
    ])
  }
})

test('signs for a short text open where all of them can be seen, and the text too', async () => {
  await open()
  await place('Curseur')
  const after = [...dialog().querySelectorAll('.typed')].at(-1) as HTMLElement
  after.querySelector('summary')?.click()
  // Gives false for a box that sticks out of the window and the box itself otherwise, so one
  // function serves both the waiting and the measuring.
  const seen = (selector: string) => {
    const box = (after.querySelector(selector) as HTMLElement).getBoundingClientRect()
    const { left, right, top, bottom } = box
    return left >= 0 && right <= innerWidth && top >= 0 && bottom <= innerHeight && box
  }
  await expect.poll(() => seen('.palette') && seen('input')).toBeTruthy()
  const [palette, input] = [seen('.palette'), seen('input')] as DOMRect[]
  // Being inside the window is not enough: the palette must lie wholly below the input or wholly
  // above it.
  expect(palette.top >= input.bottom || palette.bottom <= input.top).toBe(true)
})

test('a text is changed by the dialog that made it', async () => {
  await open()
  await place('Commentaire')
  type(field<HTMLTextAreaElement>('textarea'), 'k = #Val(k)')
  // It ends a word that an input method composes, not the dialog.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true })
  field('input').dispatchEvent(enter)
  await settled()
  // Presses the button of the dialog, which would fail if the Enter before had already closed it.
  await close()
  const text = last<CCommentaire>()
  // An offset as a drag might leave it. A change of the words must keep it; a new anchor must set
  // it to 0.
  text.decX = 30
  const change = async (act: () => unknown) => {
    // The answer is kept as a promise, for it comes when the dialog closes. Awaiting it here would
    // stop the test before it can act or close.
    const answer = ask(app, modification(text) as Form<Fields>, text)
    await settled()
    await act()
    await close()
    app.modifie(text, (await answer) as object)
    await settled()
  }
  text.donneCouleur(RgbaColor.blue)
  await change(async () => {
    const letters = () => [...field('.preview svg').querySelectorAll('text, tspan')]
    const colour = () => letters().map(each => getComputedStyle(each).fill)[0]
    // The preview must show the blue of the existing text and not a colour that is currently
    // chosen for new ones.
    await expect.poll(colour).toBe('rgb(0, 0, 255)')
    type(field<HTMLTextAreaElement>('textarea'), 'now #Val(k,0)')
  })
  // No decimals are asked for, so 2.5 is shown as 3.
  expect([text.g?.textContent, text.decX]).toEqual(['now 3', 30])
  // On another side of its place it begins there.
  await change(() => field('.anchor input').click())
  expect([text.alignementHorizontal, text.alignementVertical, text.decX]).toEqual([2, 2, 0])
  // Reads the saved bytes into a second document. The code must be stored there and not the 3 it
  // was showing, or the text would no longer follow `k`.
  const opened = app.lit(app.doc.getBytes())
  expect((opened.listePr.col.at(-1) as CCommentaire).chaineCommentaire).toBe('now #Val(k,0)')
})

test('lines of a text end or begin below one another, as it is chosen', async () => {
  await open()
  // Pairs the visible name of an alignment with the part of a line's box that must then agree
  // between the two lines.
  for (const [side, placeOf] of Object.entries({
    Left: ({ left }: DOMRect) => left,
    Centered: ({ left, right }: DOMRect) => (left + right) / 2,
    Right: ({ right }: DOMRect) => right,
  })) {
    await place('Commentaire')
    type(field<HTMLTextAreaElement>('textarea'), 'a long line\nb')
    const select = field<HTMLSelectElement>('select')
    select.selectedIndex = [...select.options].findIndex(({ text }) => text === side)
    await close()
    const lines = [...(last<CCommentaire>().g?.querySelectorAll('text') ?? [])]
    const [first, second] = lines.map(line => placeOf(line.getBoundingClientRect()))
    // The lines differ much in length, so a wrong alignment would be off by far more than two
    // pixels.
    expect(Math.abs(first - second), side).toBeLessThan(2)
  }
})

test('the label of a formula field begins in the window', async () => {
  await open()
  // Five pixels from the left edge, where a label placed before the field would begin outside.
  await place('EditeurFormule', 5)
  await close()
  expect(last<CEditeurFormule>().emprise.x).toBeGreaterThanOrEqual(0)
})

test('no text is turned by what the same construction gives: its angle could not be changed again', async () => {
  await open()
  await place('Curseur')
  // The first three inputs get the name `s` and the numbers 0 and 10.
  for (const [i, typed] of ['s', '0', '10'].entries())
    type(dialog().querySelectorAll('input')[i], typed)
  await close()
  const display = last<CValeurAffichee>()
  // The promise is dropped on purpose: the form is expected to refuse, so no answer comes within
  // the test.
  ask(app, modification(display) as Form<Fields>, display)
  await settled()
  // `s` was made together with this display. The formula `9*s` is valid in itself, so the refusal
  // concerns where its number comes from.
  type([...dialog().querySelectorAll('input')].at(-1) as HTMLInputElement, '9*s')
  field<HTMLElement>('.primary').click()
  await expect.poll(() => field('.problem:not(:empty)')?.textContent).toContain('angle')
})

test('a text goes on showing an angle whose points get other names', async () => {
  const r = frameFigures.free('degree', {})
  // From O one side runs to the right and the other straight up, so the angle is 90 degrees.
  const [a, o, b] = [
    r.point(200, 300, { nom: 'A' }),
    r.point(100, 300, { nom: 'O' }),
    r.point(100, 100, { nom: 'B' }),
  ]
  r.add(CMesureAngleGeometrique, { a, o, b })
  // Names the angle inside a formula, while the text names it in a code: the new name has to reach
  // both.
  r.calculation('half', 'AOB/2')
  r.add(CCommentaire, { chaineCommentaire: '#Val(AOB) #For(half)', xNom: 300, yNom: 50 })
  await open({ fig: r.code() })
  const shown = async () => {
    await settled()
    // Looked up at each call, since undo and redo may put another object in the place of the text.
    const text = last<CCommentaire>()
    return [text.chaineCommentaire, text.g?.textContent]
  }
  const before = await shown()
  // The default press falls at (100, 300), which is exactly where O stands.
  await place('Nommer')
  type(field('input'), 'P')
  await close()
  const after = ['#Val(APB) #For(half)', '90 APB/2']
  expect(await shown()).toEqual(after)
  // Saving and reading must give the renamed figure back; a name left behind somewhere would show
  // as a difference.
  expect(await changesWhenReopened(app.doc)).toEqual([])
  app.annule()
  expect(await shown()).toEqual(before)
  app.refait()
  expect(await shown()).toEqual(after)
})

test('a photograph is stored once, at a sensible size; what is no picture is refused', async () => {
  await open()
  const drop = async (name: string, content: Blob) => {
    // A drop made by script needs its own `DataTransfer`, filled with a file as if it came from
    // outside the page.
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File([content], name))
    field('.file').dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
    await settled()
  }
  await place('ImageLibre')
  // The name promises a picture and the content does not, so the name alone must not decide.
  await drop('text.png', new Blob(['no picture']))
  field<HTMLElement>('.primary').click()
  await expect.poll(() => field('.problem')?.textContent).toBe('No valid file chosen')

  const canvas = new OffscreenCanvas(4000, 2000)
  canvas.getContext('2d')?.fillRect(0, 0, 2000, 2000)
  await drop('photo.JPG', await canvas.convertToBlob({ type: 'image/jpeg' }))
  await close()
  const picture = last<CImage>()
  const { dimf } = app
  // The 4000 by 2000 photograph is stored at twice `dimf.x` and keeps its ratio of two to one.
  // With a `dimf.x` of 960 that is 1920 by 960 stored, and 480 wide on the figure.
  expect(picture).toMatchObject({ natImage: 2, width: 2 * dimf.x, height: dimf.x })
  expect(picture.actualWidth).toBe(Math.round(dimf.x / 2))

  // A width in units needs the unit length before it.
  const unit = app.listePr.pointeurLongueurUnite as CElementBase
  // Puts the unit length behind the picture first, so the change below has to restore an order in
  // which the width can be worked out.
  reclasseVersFinApres(app.listePr, unit, picture)
  app.modifie(picture, { largeur: new CValeur(app.listePr, 3) })
  expect(picture.index).toBeGreaterThan(unit.index)
  // Three units make 120 pixels, so a unit of this figure is 40 pixels long.
  expect(picture.actualWidth).toBeCloseTo(120)
})
