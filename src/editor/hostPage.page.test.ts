import { afterEach, expect, test, vi } from 'vitest'
import type { ScriptedApp } from '../api/install'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { tools } from '../tools/tools'
import { commandsOf } from './commands'
import type { KvxApp } from './KvxApp'

afterEach(() => {
  document.body.replaceChildren()
})

/** An editor in a place of its own, with a step that can be undone. */
async function open(options: LoadOptions = {}, page: Node = document.body) {
  const place = document.createElement('div')
  page.appendChild(place)
  const given = { language: 'en', fig: frameFigures.empty('degree').code(), ...options }
  const app = (await kvxLoad(place, { width: 700, height: 400 }, given)) as KvxApp & ScriptedApp
  app.doc.texteFigure = 'changed'
  app.gestionnaire.enregistreFigureEnCours('TextFig')
  return app
}

const undo = { key: 'z', ctrlKey: true, bubbles: true, composed: true, cancelable: true }
const pressUndo = (target: EventTarget) => target.dispatchEvent(new KeyboardEvent('keydown', undo))

test('keys go to the editor that was pressed last, and to none from what is typed in the page', async () => {
  const host = document.createElement('div')
  host.innerHTML = '<p contenteditable>rich <b>text</b></p>'
  document.body.append(host)
  const inShadow = document.createElement('div')
  document.body.append(inShadow)
  const first = await open()
  const second = await open({}, inShadow.attachShadow({ mode: 'open' }))
  const hasStep = () => [first, second].map(app => app.gestionnaire.annulationPossible())

  pressUndo(host.querySelector('b') as Element)
  expect(hasStep()).toEqual([true, true])
  first.dialogs.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  pressUndo(document.body)
  expect(hasStep()).toEqual([false, true])
  // One that the page does not show now, or has no more, leaves them to another.
  ;(first.dialogs.parentElement as HTMLElement).style.display = 'none'
  pressUndo(document.body)
  expect(hasStep()).toEqual([false, false])

  // In a shadow tree the page does not see where a press is.
  const [more] = second.dialogs.parentElement?.querySelectorAll<HTMLElement>('.more') ?? []
  more.click()
  const [tool] = more.parentElement?.querySelectorAll('[role=menuitem]') ?? []
  tool.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, composed: true }))
  expect(more.getAttribute('aria-expanded')).toBe('true')
})

test('a figure that the page has locked stays as it is until the page unlocks it', async () => {
  const app = await open({ loadApi: true, zoomOnWheel: true })
  const moved = vi.fn()
  app.addSvgListener({ eventName: 'mousemove', callBack: moved })
  const { left, top } = app.svg.getBoundingClientRect()
  const move = () =>
    app.svg.dispatchEvent(new MouseEvent('mousemove', { clientX: left + 50, clientY: top + 60 }))
  app.annule()
  app.refait()
  move()
  expect(moved.mock.calls[0].slice(1).map(Math.round)).toEqual([50, 60])

  const state = () => [app.getBase64Code(), app.gestionnaire.annulationPossible()]
  const before = state()
  app.setActive(false)
  pressUndo(document.body)
  app.selectTool('PtLib')
  app.press('New')
  app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: 100, cancelable: true }))
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'a.svg'))
  app.svg.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
  move()
  await app.ready()
  expect([state(), app.dlg, moved.mock.calls.length]).toEqual([before, [], 1])
  expect(tools.filter(tool => app.isAvailable(tool)).map(({ name }) => name)).toEqual([
    'Capt',
    'Protocole',
  ])

  app.setActive(true)
  move()
  await app.setFig()
  move()
  expect(moved).toHaveBeenCalledTimes(2)
})

test('options that a component passes on without a value count as not given', async () => {
  const figData = null as never
  const app = await open({
    fig: undefined,
    figData,
    open: undefined,
    save: undefined,
    dys: undefined,
  })
  const names = commandsOf(app).map(({ name }) => name)
  expect(names).toEqual(expect.arrayContaining(['New', 'Open', 'Save']))
})
