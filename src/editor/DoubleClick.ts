import { pointerTolerance, singlePress, UiConstants } from '../kernel/base/constants'
import type { SecondPress } from '../tools/PointerMode'

/**
 * Tells a double click, which means no more than a click, from a second press that means something of
 * its own. It sees all presses in the editor: the second can fall on what the first has uncovered.
 */
export class DoubleClick {
  private last: Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY'> = {
    timeStamp: Number.NEGATIVE_INFINITY,
    clientX: 0,
    clientY: 0,
  }
  /** The present press follows one at the same place. */
  isSecond = false
  private isHasty = false
  /** The second press was for nothing: here, and at the place before. */
  private isIdle = false
  private wasIdle = false

  constructor(editor: Element) {
    editor.addEventListener('pointerdown', event => this.see(event as PointerEvent), true)
  }

  private see(event: PointerEvent): void {
    if (!event.isPrimary || event.button > 0) return
    const { clientX: x, clientY: y, timeStamp, pointerType, isTrusted } = event
    const { last } = this
    const time = timeStamp - last.timeStamp
    const reach = pointerTolerance[pointerType === 'touch' ? 'touch' : 'mouse']
    const isNear = Math.hypot(x - last.clientX, y - last.clientY) < reach
    // A script means each of its presses.
    this.isSecond = isTrusted && isNear && time < UiConstants.dblClickDelay
    this.isHasty = time < singlePress
    if (!this.isSecond) this.wasIdle = this.isIdle
    this.isIdle = this.isSecond
    this.last = event
  }

  /** Whether to take the present press as one of its own. */
  counts(secondPress: SecondPress): boolean {
    const canBeMeant = secondPress === 'canBeMeant'
    // Who double-clicks by habit has done so at the place before as well.
    if (this.isSecond && canBeMeant && !this.isHasty && !this.wasIdle) this.isIdle = false
    return !this.isIdle
  }
}
