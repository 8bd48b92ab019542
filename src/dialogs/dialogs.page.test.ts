import { afterEach, expect, test, vi } from 'vitest'
import type { KvxApp } from '../editor/KvxApp'
import { type Place, userOf } from '../editor/toolUses'
import { type AngleUnit, uniteDegre, uniteRadian } from '../kernel/base/constants'
import type { CImage } from '../objects/texts/CImage'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { ask } from './ask'
import { similarityForm } from './geometryForms'
import { RowList } from './RowList'

let container: HTMLElement
let app: KvxApp

async function open(): Promise<void> {
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'dialogs' }
  const fig = frameFigures.withUnit('degree').code()
  app = (await kvxLoad(container, size, { language: 'en', fig })) as KvxApp
}

afterEach(() => {
  vi.restoreAllMocks()
  container.remove()
})

const { settled, click, choose, dialog, answer } = userOf(() => app)

const type = (field: HTMLInputElement | HTMLTextAreaElement, text: string) => {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
const inputs = () => [...(dialog()?.querySelectorAll<HTMLInputElement>('.field input') ?? [])]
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
  vi.spyOn(heading, 'setPointerCapture').mockReturnValue()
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
  list.show(Array.from({ length: 20 }, (_, i) => (i === 2 || i === 12 ? `Text ${i}` : `Row ${i}`)))
  list.select(3)
  list.element.dispatchEvent(new KeyboardEvent('keydown', { key }))
  expect(list.selected).toEqual([row])
})

test.each<[AngleUnit, string, string]>([
  [uniteDegre, '60', '-60'],
  [uniteRadian, 'pi/3', '-pi/3'],
])('names and usual angles go to where the caret was', async (unit, first, second) => {
  await open()
  app.listePr.uniteAngle = unit
  void ask(app, similarityForm)
  await settled()
  const [angle, ratio] = inputs()
  ratio.focus()
  type(ratio, '2*')
  ratio.setSelectionRange(2, 2)
  button('Values')?.click()
  button('pi')?.click()
  angle.focus()
  button('Common angles')?.click()
  // Each is all of the angle.
  for (const words of [first, second]) button(words)?.click()
  expect([angle.value, ratio.value]).toEqual([second, '2*pi'])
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
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (
    this: HTMLInputElement,
  ) {
    this.files = chosen.files
    this.dispatchEvent(new Event('change'))
  })
  button('Browse')?.click()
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
  expect(terms().map(({ value }) => value)).toEqual(['0', '5', '0', '0', '0', '0'])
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
  await expect.poll(() => (place()?.bottom ?? 0) <= bottom && (place()?.top ?? 0) > top).toBe(true)
})

test('in a text Enter begins a line; with Ctrl it ends the dialog', async () => {
  await open()
  await choose('Commentaire')
  await click(nowhere)
  const area = dialog()?.querySelector('textarea') as HTMLTextAreaElement
  type(area, 'x')
  for (const ctrlKey of [false, true]) {
    expect(dialog()).not.toBe(null)
    area.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ctrlKey, bubbles: true }))
    await settled()
  }
  expect(dialog()).toBe(null)
})
