import type { Position } from '../kernel/base/values'
import { figurePosition, reachOf } from '../player/figureView'
import { holdPage, holdPointer, isBeside } from '../player/pointerHold'
import type { PointerMode } from '../tools/PointerMode'
import { DoubleClick } from './DoubleClick'
import type { KvxApp } from './KvxApp'

/** Mouse, pen and finger on the figure, handed to whatever the active tool waits for. */
export class PointerInput {
  /** Where the pointer pressed or moved last. */
  last: Position = { x: 0, y: 0 }
  private readonly app: KvxApp
  private from = this.last
  private mode: PointerMode | null = null
  /** What pressed last. */
  private pressed: Pick<PointerEvent, 'pointerId' | 'pointerType'> = {
    pointerId: 0,
    pointerType: '',
  }
  private readonly doubleClick: DoubleClick
  /** The last press was one for the figure. */
  private isTaken = false
  /** A finger has gone down, and what it means is known when it is lifted. */
  private isTouched = false

  constructor(app: KvxApp) {
    this.app = app
    const { svg } = app
    this.doubleClick = new DoubleClick(app.root)
    svg.addEventListener('pointerdown', event => this.press(event))
    // The field or dialog that a press has opened keeps the keyboard: keys can be waiting for it.
    svg.addEventListener('mousedown', event => {
      const isNaming = this.isTaken && app.nameEditor.hasKeyboard
      if (isNaming || app.dlg.length > 0) event.preventDefault()
    })
    svg.addEventListener('pointermove', event => this.pass('move', event))
    svg.addEventListener('pointerup', event => this.lift(event))
    for (const end of ['pointercancel', 'pointerleave'])
      svg.addEventListener(end, event => {
        if (!isBeside(svg, event as PointerEvent)) this.leave()
      })
    // The press has been taken by now: what a browser adds for a mouse would press what it has opened.
    svg.addEventListener('touchend', event => {
      if (app.dlg.length > 0) event.preventDefault()
    })
    holdPage(svg, () => this.mode?.drags || app.isWorking)
  }

  setMode(mode: PointerMode | null): void {
    this.leave()
    this.mode = mode
  }

  private leave(): void {
    this.isTouched = false
    this.mode?.leave?.()
  }

  /** Fields in the figure have their own use for the pointer, dialogs for everything. */
  private concerns(event: PointerEvent): boolean {
    const { dlg, doc, svg } = this.app
    const inField = (event.target as Element).closest('foreignObject') !== null
    if (isBeside(svg, event) && event.pointerType !== 'pen') return false
    return dlg.length === 0 && doc.isActive && event.isPrimary && !inField
  }

  private press(event: PointerEvent): void {
    // Two fingers mean the page, but beside a pen they are a palm.
    if (!event.isPrimary && this.pressed.pointerType !== 'pen') this.leave()
    this.isTaken = event.button <= 0 && this.concerns(event)
    if (!this.isTaken) return
    const { doubleClick, mode } = this
    this.from = figurePosition(event, this.app.doc)
    this.pressed = event
    // The field for the name of what the first press has made keeps the keyboard.
    if (doubleClick.isSecond) event.preventDefault()
    else this.app.nameEditor.hide()
    if (mode?.secondPress && !doubleClick.counts(mode.secondPress)) return
    holdPointer(this.app.svg, event)
    this.isTouched = event.pointerType !== 'mouse'
    this.pass('down', event)
    if (event.pointerType === 'mouse') this.pass('press', event)
  }

  private lift(event: PointerEvent): void {
    if (event.pointerId !== this.pressed.pointerId) return
    const { doc } = this.app
    const { x, y } = figurePosition(event, doc)
    // As a button, the figure is not pressed by a finger that has left it.
    if (this.isTouched && doc.dimf.dansFenetre(x, y)) this.pass('press', event)
    this.isTouched = false
    this.pass('up', event)
  }

  private pass(name: 'down' | 'press' | 'move' | 'up', event: PointerEvent): void {
    if (!this.concerns(event)) return
    const { doc } = this.app
    const at = figurePosition(event, doc)
    this.last = at
    const device = event.pointerType === 'mouse' ? 'mouse' : 'touch'
    if (device === 'mouse') doc.hasMouse = true
    this.mode?.[name]?.({
      at,
      from: this.from,
      event,
      device,
      // Asks the browser how large the figure is shown: what is dragged has no use for it.
      get reach() {
        return reachOf(doc, event.pointerType === 'touch' ? 'touch' : 'mouse')
      },
    })
  }
}
