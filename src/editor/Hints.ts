import { keepInSight } from '../dialogs/inSight'
import { chaineDesignation } from '../editing/designation'
import { createHtmlElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { getText, type TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { placeInElement } from '../player/figureView'

/** How long an indication can be read, in milliseconds, and how long each letter of a long one takes. */
const life = 6000
const lifeOfLetter = 80
/** How long a finger rests on a button that it only asks about. */
const hold = 500

/** Text key for some near objects. */
function designationOf(objects: readonly CElementGraphique[]): TextKey {
  const [first] = objects
  if (first.estDeNature(ObjectNatures.NTtPoint)) return 'desPoint'
  const ofOneKind = objects.every(object => object.estDeNature(first.getNature()))
  return ofOneKind ? chaineDesignation(first) : 'desAPreciser'
}

/** What the editor says beside the figure: what to do next, and what lies under the pointer. */
export class Hints {
  private readonly box = createHtmlElement('div', { class: 'kvxHint gone', role: 'status' })
  private readonly designation = createHtmlElement('div', { class: 'kvxDesignation', hidden: '' })
  private timer = 0
  private last = ''

  private readonly container: HTMLElement
  private readonly svg: SVGSVGElement

  constructor(container: HTMLElement, svg: SVGSVGElement) {
    this.container = container
    this.svg = svg
    container.append(this.designation)
    // A figure larger than its place is scrolled, but not what is said over it.
    container.after(this.box)
  }

  show(text: string): void {
    this.last = text
    this.say(text)
  }

  private say(text: string): void {
    clearTimeout(this.timer)
    // Emptied, it would be seen as a spot while it fades.
    if (text !== '') this.box.textContent = text
    this.box.classList.toggle('gone', text === '')
    if (text !== '') keepInSight(this.box, this.container)
    const end = Math.max(life, lifeOfLetter * text.length)
    this.timer = window.setTimeout(() => this.box.classList.add('gone'), end)
  }

  again(): void {
    this.show(this.last)
  }

  /**
   * Says what a button of the editor is for while a finger rests on it, which is then no press. Who
   * has a mouse is told by the browser.
   */
  nameHeldButtons(editor: HTMLElement): void {
    let timer = 0
    let told = false
    editor.addEventListener('pointerdown', ({ target, pointerType }) => {
      const { title = '' } = (target as Element).closest('button') ?? {}
      clearTimeout(timer)
      told = false
      if (pointerType === 'mouse' || title === '') return
      timer = window.setTimeout(() => {
        told = true
        this.say(title)
      }, hold)
    })
    for (const end of ['pointerup', 'pointercancel'])
      editor.addEventListener(end, () => clearTimeout(timer))
    const swallow = (event: MouseEvent) => {
      // A press by the keyboard has no detail.
      if (!told || (event.type === 'click' && event.detail === 0)) return
      event.preventDefault()
      event.stopPropagation()
    }
    editor.addEventListener('contextmenu', swallow)
    editor.addEventListener('click', swallow, { capture: true })
  }

  /** Says what lies under the pointer. */
  designate(
    at: Position | null,
    objects: readonly CElementGraphique[] = [],
    words?: TextKey,
  ): void {
    const { designation } = this
    designation.hidden = at === null || objects.length === 0
    if (at === null || designation.hidden) return
    designation.textContent = getText(words ?? designationOf(objects))
    const { x, y } = placeInElement(at, this.svg)
    const { offsetWidth, offsetHeight, parentElement } = designation
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = parentElement as HTMLElement
    const farthest = scrollLeft + clientWidth - offsetWidth - 2
    const hasRoomBelow = y + 16 + offsetHeight < scrollTop + clientHeight
    designation.style.left = `${Math.min(x + 14, farthest)}px`
    designation.style.top = `${hasRoomBelow ? y + 16 : y - 8 - offsetHeight}px`
  }
}
