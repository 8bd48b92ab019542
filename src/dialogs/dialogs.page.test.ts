/*
 * Drives dialogs in a real browser page and checks what they show, refuse and leave in the figure.
 * Tests of whole dialogs first load a fresh figure with `open`, then choose a tool, type into
 * fields and press buttons through shared helpers; those of a list or a highlighted text build
 * just that part. The helpers look up the current dialog at each call, so they keep working when
 * one dialog replaces another. After each test, mocks and the container are taken away.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { CalcParser, ComplexCalcParser } from '../calculation/language/CalcParser'
import { CCalculComplexe } from '../calculation/objects/CCalcul'
import type { KvxApp } from '../editor/KvxApp'
import { type Place, userOf } from '../editor/toolUses'
import { type AngleUnit, uniteDegre, uniteRadian } from '../kernel/base/constants'
import { create } from '../kernel/model/record'
import type { CImage } from '../objects/texts/CImage'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { ask } from './ask'
import { chooseAnswer } from './Dialog'
import { parsed } from './fields'
import { similarityForm } from './geometryForms'
import { highlighted } from './latexArea'
import { RowList } from './RowList'

let container: HTMLElement
let app: KvxApp

/**
 * Must run before the helpers from `userOf` are used, since it sets `app`. The figure measures
 * angles in degrees until a test changes that.
 */
async function open(): Promise<void> {
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'dialogs' }
  const fig = frameFigures.withUnit('degree').code()
  app = (await kvxLoad(container, size, { language: 'en', fig })) as KvxApp
}

// Some spies sit on `window`, `performance` or an element prototype and would reach into the next
// test if they stayed.
afterEach(() => {
  vi.restoreAllMocks()
  container.remove()
})

/**
 * Takes a function rather than `app` itself, which has no value yet here and is replaced by each
 * `open`.
 */
const { settled, click, choose, dialog, answer } = userOf(() => app)

/**
 * Setting a value from a script fires no event, so the form would not notice it without this one.
 */
const type = (field: HTMLInputElement | HTMLTextAreaElement, text: string) => {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
const inputs = () => [...(dialog()?.querySelectorAll<HTMLInputElement>('.field input') ?? [])]
/**
 * The words must match exactly. A button that is not found gives undefined, and the `?.click()`
 * after it then does nothing, so the test fails only at its later expectations.
 */
const button = (words: string) =>
  [...(dialog()?.querySelectorAll<HTMLElement>('button') ?? [])].find(
    ({ textContent }) => textContent === words,
  )
const nowhere: Place = [200, 400]

test('a dialog goes with the pointer that drags its heading', async () => {
  await open()
  await choose('Variable')
  const place = () => (dialog() as Element).getBoundingClientRect()
  const { left, top } = place()
  const heading = dialog()?.querySelector('h2') as HTMLElement
  // The browser knows no active pointer for an event made by a script, and capturing one would
  // throw.
  vi.spyOn(heading, 'setPointerCapture').mockReturnValue()
  // From 20 to -130 across is -150, and from 10 to 50 down is 40: the dialog must move by the same
  // amounts.
  for (const [kind, clientX, clientY] of [
    ['down', left + 20, top + 10],
    ['move', left - 130, top + 50],
  ] as const)
    heading.dispatchEvent(new PointerEvent(`pointer${kind}`, { clientX, clientY }))
  const now = place()
  expect([now.left - left, now.top - top].map(Math.round)).toEqual([-150, 40])
})

test.each([
  ['ArrowDown', 4],
  ['ArrowUp', 2],
  ['PageDown', 13],
  ['PageUp', 0],
  ['Home', 0],
  ['End', 19],
  ['t', 12],
])('the key %s leads from the fourth row of a list to row %i', async (key, row) => {
  container = document.createElement('div')
  const list = new RowList('rows', { changed() {}, entered() {} })
  container.append(list.element)
  // Rows 2 and 12 alone begin with T. From row 3 the letter must lead forward to 12, not back to
  // 2; a page is ten rows, so 3 leads to 13, and upwards it stops at 0.
  list.show(Array.from({ length: 20 }, (_, i) => (i === 2 || i === 12 ? `Text ${i}` : `Row ${i}`)))
  list.select(3)
  list.element.dispatchEvent(new KeyboardEvent('keydown', { key }))
  expect(list.selected).toEqual([row])
})

test('two rows of a list are chosen by Ctrl, Shift or the tick, and one of them is left out again', () => {
  container = document.createElement('div')
  let entered = 0
  const list = new RowList('rows', { changed() {}, entered: () => entered++ })
  container.append(list.element)
  list.show([...'abcdefgh'])
  const row = (k: number) => list.element.querySelectorAll('[role=option]')[k]
  const press = (k: number, keys: MouseEventInit = {}, target = row(k)) =>
    target.dispatchEvent(new MouseEvent('click', { bubbles: true, ...keys }))
  const key = (name: string, shiftKey = false) =>
    list.element.dispatchEvent(new KeyboardEvent('keydown', { key: name, shiftKey }))
  // Each act starts from the selection that the one before left, so their order matters. A plain
  // press replaces the selection, while Ctrl, Meta, Shift or the tick adds or removes a row. Shift
  // with an arrow keeps row 1 and moves the other end from 2 to 3, from where the plain ArrowUp
  // goes to 2.
  const acts: readonly (readonly [() => unknown, readonly number[]])[] = [
    [() => press(4), [4]],
    [() => press(2, { ctrlKey: true }), [2, 4]],
    [() => press(2, { metaKey: true }), [4]],
    [() => press(6, { shiftKey: true }), [4, 6]],
    [() => press(4, { shiftKey: true }), [6]],
    [() => press(1, {}, row(1).querySelector('.tick') as Element), [1, 6]],
    // Of three only the first one stays.
    [() => press(3, { ctrlKey: true }), [1]],
    [() => key('ArrowDown', true), [1, 2]],
    [() => key('ArrowDown', true), [1, 3]],
    [() => key('ArrowUp'), [2]],
    [() => key('Enter'), [2]],
  ]
  for (const [act, rows] of acts) {
    act()
    expect(list.selected).toEqual(rows)
  }
  expect(entered).toBe(1)
})

test.each<[AngleUnit, string, string]>([
  [uniteDegre, '60', '-60'],
  [uniteRadian, 'pi/3', '-pi/3'],
])('names and usual angles go to where the caret was', async (unit, first, second) => {
  await open()
  // Set before the form opens, because the usual angles offered are written in this unit: 60 or
  // pi/3.
  app.listePr.uniteAngle = unit
  // Not awaited: the promise waits for an answer to the form, which this test never gives.
  void ask(app, similarityForm)
  await settled()
  const [angle, ratio] = inputs()
  ratio.focus()
  type(ratio, '2*')
  // The caret is put after `2*`, so `pi` must land there and give `2*pi`, although buttons are
  // pressed in between.
  ratio.setSelectionRange(2, 2)
  button('Values')?.click()
  button('pi')?.click()
  angle.focus()
  button('Common angles')?.click()
  // Each is all of the angle.
  for (const words of [first, second]) button(words)?.click()
  expect([angle.value, ratio.value]).toEqual([second, '2*pi'])
})

test('a complex formula is offered what real ones have no use for, and takes each function', async () => {
  await open()
  const { listePr: list } = app
  app.ajouteElement(create(CCalculComplexe, list, { nomCalcul: 'z0', chaineCalcul: '1+i' }))
  const offered: string[][] = []
  for (const [tool, language] of [
    ['Calcul', CalcParser],
    ['CalculComp', ComplexCalcParser],
  ] as const) {
    await choose(tool)
    const [, formula] = inputs()
    const names = (sort: string) => {
      button(sort)?.click()
      return [...(dialog()?.querySelectorAll<HTMLElement>('.names button') ?? [])]
    }
    offered.push(names('Values').map(({ textContent }) => `${textContent}`))
    // Each function is put alone into an emptied formula and parsed; those that give an error are
    // collected.
    const refused = names('Functions').filter(name => {
      type(formula, '')
      name.click()
      // Puts a 1 after each bracket and comma to fill the empty arguments: `f(,)` becomes
      // `f(1,1)`.
      const filled = formula.value.replaceAll(/[(,]/g, '$&1')
      const about = { list, object: null, ask: async () => null }
      return 'error' in parsed(filled, about, language, null)
    })
    offered.push(refused.map(({ textContent }) => `${textContent}`))
    await answer('last')
  }
  // These four want a letter among their numbers.
  const others = ['integral', 'primitive', 'sum', 'prod']
  expect(offered).toEqual([['pi', 'OI'], others, ['pi', 'OI', 'z0'], others])
})

test('a picture is chosen by a button, and has the width that is typed', async () => {
  await open()
  const canvas = new OffscreenCanvas(800, 400)
  canvas.getContext('2d')?.fillRect(0, 0, 400, 400)
  const chosen = new DataTransfer()
  chosen.items.add(new File([await canvas.convertToBlob()], 'half.png'))
  await choose('ImageLibre')
  await click(nowhere)
  const width = inputs()[0]
  const proposed = width.value
  // A real click on a file input would open the system's file chooser, which a script cannot
  // operate. The first such click instead hands over the file and reports the change.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (
    this: HTMLInputElement,
  ) {
    this.files = chosen.files
    this.dispatchEvent(new Event('change'))
  })
  button('Browse')?.click()
  // The picture is read asynchronously and then proposes its own width. Typing before that could
  // be overwritten by the proposal.
  await expect.poll(() => width.value).not.toBe(proposed)
  type(width, '2')
  await answer('first')
  await expect.poll(dialog).toBe(null)
  const picture = app.listePr.col.at(-1) as CImage
  expect(picture.largeur.rendValeur()).toBe(2)
})

test('a function has as many variables as are chosen', async () => {
  await open()
  await choose('Fonc2Var')
  const count = dialog()?.querySelector('select') as HTMLSelectElement
  // Counts only the inputs beside the select, so other fields of the form do not matter.
  const names = () => count.parentElement?.querySelectorAll('input').length
  const told = [...count.options].map(({ text }, i) => {
    count.selectedIndex = i
    count.dispatchEvent(new Event('input', { bubbles: true }))
    return [text, `${names()}`]
  })
  expect(told.map(([text]) => text)).toEqual(told.map(([, found]) => found))
})

test('the terms of a matrix stay when it gets another size', async () => {
  await open()
  await choose('Matrice')
  const terms = () => [...(dialog()?.querySelectorAll<HTMLInputElement>('.kvxGrid input') ?? [])]
  type(terms()[1], '5')
  const [, , columns] = inputs()
  type(columns, '3')
  // With three columns the six terms make two rows. The 5 keeps its place in the first row, and
  // new terms begin as 0.
  expect(terms().map(({ value }) => value)).toEqual(['0', '5', '0', '0', '0', '0'])
  const before = app.listePr.longueur()
  // Each mistake is tried alone: the former value is put back before the next one, so the last
  // answer finds a valid form.
  for (const [wrong, text, told] of [
    [columns, '101', '200'],
    [terms()[4], '1+', 'Syntax error'],
  ] as const) {
    const { value } = wrong
    type(wrong, text)
    await answer('first')
    expect(dialog()?.textContent).toContain(told)
    type(wrong, value)
  }
  expect(app.listePr.longueur()).toBe(before)
  await answer('first')
  expect(app.listePr.longueur()).toBe(before + 1)
})

test('the colours of a long LaTeX text scroll with its letters', async () => {
  await open()
  await choose('Latex')
  await click(nowhere)
  const area = dialog()?.querySelector('textarea') as HTMLTextAreaElement
  type(area, Array.from({ length: 80 }, (_, i) => `\\text{${i}}`).join('\n'))
  area.scrollTop = area.scrollHeight
  const { top, bottom } = area.getBoundingClientRect()
  const place = () =>
    dialog()?.querySelector('.kvxLatex code > :last-child')?.getBoundingClientRect()
  // The last line must lie within the visible height of the text area, which it can only do if the
  // coloured copy has scrolled too. Scroll events come later than the assignment, hence the
  // polling.
  await expect.poll(() => (place()?.bottom ?? 0) <= bottom && (place()?.top ?? 0) > top).toBe(true)
})

test('a form can be filled in before its name, which is then asked for without a complaint', async () => {
  await open()
  await choose('Calcul')
  // What is wrong is told at once here, not after a pause.
  vi.spyOn(window, 'setTimeout').mockImplementation(tell => {
    if (typeof tell === 'function') tell()
    return 0 as never
  })
  const [name, formula] = inputs()
  const told = () => [
    dialog()?.querySelector('.worth')?.textContent,
    ...[...(dialog()?.querySelectorAll('.problem') ?? [])].map(({ textContent }) => textContent),
  ]
  type(formula, '2+3')
  expect(told()).toEqual(['= 5', '', ''])
  type(name, '2')
  expect(told()).toEqual(['= 5', 'The name is not valid', ''])
  // Emptying the field takes the complaint back without putting "Fill this in" in its place; that
  // comes only with Enter in the empty name.
  type(name, '')
  expect(told()).toEqual(['= 5', '', ''])
  vi.restoreAllMocks()
  const enter = async (field: HTMLElement) => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await settled()
  }
  formula.focus()
  await enter(formula)
  expect([document.activeElement, ...told()]).toEqual([name, '= 5', '', ''])
  await enter(name)
  expect(told()).toEqual(['= 5', 'Fill this in', ''])
  type(name, 'n')
  await enter(name)
  expect(app.listePr.col.at(-1)).toMatchObject({ nomCalcul: 'n', valeur: 5 })
})

// In the second case the caret stands after the closing `$`, yet the LaTeX command is expected
// rather than the plain sign.
test.each([
  ['Commentaire', '', '≤'],
  ['Commentaire', '$x$', '\\le'],
  ['Latex', '', '\\le'],
])('in %s, after "%s", the sign for "at most" is %s', async (tool, before, sign) => {
  await open()
  await choose(tool)
  await click(nowhere)
  const area = dialog()?.querySelector('textarea') as HTMLTextAreaElement
  type(area, before)
  area.setSelectionRange(before.length, before.length)
  button('≤')?.click()
  // Trimmed because white space may follow the inserted command.
  expect(area.value.trim()).toBe(before + sign)
})

test('the coloured copy of a LaTeX text says what is typed, wherever that is changed', () => {
  const area = document.createElement('textarea')
  const shown = highlighted(area)
  const lines = () => [...shown.querySelectorAll('code > div')].map(line => line.textContent)
  // One copy is kept through all the texts, so each step tests a change from the text before:
  // lines inserted, removed, repeated, and a single line growing again.
  for (const text of [
    'a\nb\nc',
    'a\nx\nb\nc',
    'a\nx\ny\nc',
    'a\nc',
    'a\na\nc',
    'a\nc\nc\nc',
    '\\frac{1}{2}\nc',
    'c',
    'b\nc',
    'b',
  ]) {
    type(area, text)
    expect(lines()).toEqual(text.split('\n'))
  }
})

// `|` is the caret, `<>` encloses a matched bracket and `!!` one without partner. Between two
// brackets, as in the second case, the one before the caret counts. An unclosed bracket is marked
// only when the caret touches it, and `[0;1)` gets no mark at all.
test.each([
  ['\\frac|{\\sqrt{2}}{3}', '\\frac<{>\\sqrt{2}<}>{3}'],
  ['x\n\\frac{\\sqrt{2}|}{3}', 'x\n\\frac{\\sqrt<{>2<}>}{3}'],
  ['{\n(a|)}', '{\n<(>a<)>}'],
  ['a\n\\text{b|', 'a\n\\text{b'],
  ['a\n\\text{|b', 'a\n\\text!{!b'],
  ['[0;1|)', '[0;1)'],
])('with the caret in %j the brackets marked are %j', (typed, marked) => {
  const area = document.createElement('textarea')
  const shown = highlighted(area)
  type(area, typed.replace('|', ''))
  const caret = typed.indexOf('|')
  area.setSelectionRange(caret, caret)
  // Moving the selection from a script presses no key, so the event that makes the marks follow
  // the caret is sent by hand.
  area.dispatchEvent(new KeyboardEvent('keyup'))
  for (const piece of shown.querySelectorAll('.match')) piece.textContent = `<${piece.textContent}>`
  for (const piece of shown.querySelectorAll('.error')) piece.textContent = `!${piece.textContent}!`
  const lines = [...shown.querySelectorAll('code > div')].map(line => line.textContent)
  expect(lines.join('\n')).toBe(marked)
})

test('the second press of the double click that opens a dialog presses nothing in it', async () => {
  await open()
  // Fixes the moment of opening at 1000. The press at 1100 then counts as the rest of the double
  // click and is ignored, while the one at 9000 closes the dialog.
  vi.spyOn(performance, 'now').mockReturnValue(1000)
  await choose('Variable')
  vi.restoreAllMocks()
  const press = async (timeStamp: number, detail: number) => {
    const event = new MouseEvent('click', { bubbles: true, detail })
    // `timeStamp` is read-only, so the event gets a property of its own that hides the inherited
    // one.
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    dialog()?.querySelector('.buttons button:last-child')?.dispatchEvent(event)
    await settled()
    return dialog() !== null
  }
  expect([await press(1100, 2), await press(9000, 2)]).toEqual([true, false])
})

test('Escape says no to a question, and nothing to a form', async () => {
  await open()
  const pressEscape = () => {
    dialog()?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
    return settled()
  }
  const answer = chooseAnswer(app, 'Save?', ['Yes', 'No', 'Cancel'], { escapes: true })
  await pressEscape()
  // 2 is the place of "Cancel" in the list, counted from 0.
  expect(await answer).toBe(2)
  await choose('Variable')
  await pressEscape()
  expect(dialog()).not.toBe(null)
})

test('in a text Enter begins a line; with Ctrl it ends the dialog', async () => {
  await open()
  await choose('Commentaire')
  await click(nowhere)
  const area = dialog()?.querySelector('textarea') as HTMLTextAreaElement
  type(area, 'x')
  // The dialog must still be open before each press, so the plain Enter has not closed it. An
  // event made by a script inserts no line itself, so the text is not compared.
  for (const ctrlKey of [false, true]) {
    expect(dialog()).not.toBe(null)
    area.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ctrlKey, bubbles: true }))
    await settled()
  }
  expect(dialog()).toBe(null)
})
