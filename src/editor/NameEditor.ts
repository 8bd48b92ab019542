import { straightened } from '../dialogs/fields'
import { freeName, nameError } from '../dialogs/naming'
import { premierPointNommeProcheDe } from '../editing/coincidence'
import { select } from '../editing/queries'
import { createHtmlElement, isComposing, rootOf, takesEscape } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { distanceBetween } from '../kernel/base/numbers'
import { hasOnlyFingers } from '../kernel/base/pointer'
import { mostLetters } from '../kernel/base/stream'
import { getText, type TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { figurePosition, placeInElement } from '../player/figureView'
import type { KvxApp } from './KvxApp'

const { NObjNommable, NRepere, NTtPoint } = ObjectNatures

const canBeNamed = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(NObjNommable) &&
  object.existe &&
  !object.masque &&
  object.nom === '' &&
  object.dansFen()

/** A small field beside a new point or line, to name it at once. */
export class NameEditor {
  private readonly app: KvxApp
  private readonly input = createHtmlElement('input', {
    type: 'text',
    class: 'kvxNameInput',
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
    maxlength: mostLetters,
    // Where a field can't be as wide as what is typed.
    size: 4,
    hidden: '',
  })
  private object: CElementGraphique | null = null
  /** New objects that can be named after this one. */
  private next: readonly CElementGraphique[] = []

  constructor(app: KvxApp, container: HTMLElement) {
    this.app = app
    const { input } = this
    container.append(input)
    input.addEventListener('pointerdown', event => event.stopPropagation())
    // A mouse that means what is beside the field finds the figure, which shows what a press would do.
    const letThrough = (event: PointerEvent) => {
      if (this.object === null || event.buttons > 0) return
      input.style.pointerEvents = this.isOverTarget(event) ? 'none' : ''
    }
    container.addEventListener('pointermove', letThrough, true)
    input.addEventListener('input', () => {
      this.tell(null)
      this.place()
    })
    // The keyboard goes elsewhere: a button of the page can ask for the figure next. Whoever only looks
    // into another window goes on typing.
    input.addEventListener('blur', () => {
      const { object } = this
      // What has no name yet waits for it.
      if (object === null || (input.value === '' && object.nom === '')) return
      if (rootOf(input).activeElement !== input) this.hide()
      else this.give(object, straightened(input.value))
    })
    input.addEventListener('keydown', event => {
      if (takesEscape(event)) {
        input.value = ''
        this.hide()
      }
      if (event.key !== 'Enter' || isComposing(event)) return
      event.preventDefault()
      this.accept()
    })
  }

  /** Offers a name to the first of some new objects that can have one, points before lines. */
  propose(objects: readonly CElementBase[]): void {
    this.ask(objects.filter(canBeNamed))
  }

  /**
   * Who types means what waits for its name, as on a tablet with keys; or else what the last press has
   * made, while the tool waits for the next one.
   */
  begin(): void {
    const { lastAdded } = this.app
    if (this.object === null && lastAdded && canBeNamed(lastAdded)) this.ask([lastAdded])
    if (this.object !== null) this.input.focus({ preventScroll: true })
  }

  private ask(named: readonly CElementGraphique[]): void {
    this.hide()
    const points = named.filter(object => object.estDeNature(NTtPoint))
    // Where a point shows its name already, a second one would hide it.
    const alone = points.filter(point => premierPointNommeProcheDe(point) === null)
    const [object, ...next] = points.length > 0 ? alone : named
    if (object === undefined) return
    this.object = object
    this.next = next
    const { input } = this
    input.setAttribute('aria-label', getText('EntreeNom'))
    input.placeholder = getText('Nom')
    input.hidden = false
    this.place()
    if (!hasOnlyFingers()) input.focus({ preventScroll: true })
  }

  /** Puts the field beside its object. */
  place(): void {
    const { object, input, app } = this
    if (object === null) return
    const isPoint = object.estDeNature(NTtPoint)
    const { x, y } = placeInElement(isPoint ? object : { x: object.xNom, y: object.yNom }, app.svg)
    const room = this.roomBelow()
    // As high as there is room for, within the limits of its style: fingers need that.
    input.style.height = `${room / 2}px`
    const { offsetHeight: height } = input
    // With the ring that shows the focus; letters are seldom a whole number of pixels wide.
    const width = input.offsetWidth + 2
    // A large figure is scrolled: the field stands where it can be seen.
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = input.parentElement as HTMLElement
    const lowest = Math.min(app.svg.height.baseVal.value, scrollTop + clientHeight) - height
    const farthest = Math.min(app.svg.width.baseVal.value, scrollLeft + clientWidth) - width
    const left = Math.min(Math.max(x - width / 2, scrollLeft + 1), farthest)
    const points = select(app.listePr, { kind: NTtPoint, shown: true, existing: true })
    const isFree = (top: number) =>
      points.every(point => {
        const at = placeInElement(point, app.svg)
        return at.x < left || at.x > left + width || at.y < top || at.y > top + height
      })
    // Points stay in sight: where there is no room below this one, the field stands above.
    const gap = Math.min(Math.max((room - height) / 2, 6), 14)
    const [below, above] = isPoint ? [y + gap, y - gap - height] : [y, y]
    const top =
      below > lowest || (!isFree(below) && above > scrollTop && isFree(above)) ? above : below
    input.style.left = `${left}px`
    input.style.top = `${Math.min(Math.max(top, scrollTop), lowest)}px`
  }

  /** How far it is on a grid to the point below, in pixels, or as far as matters here. */
  private roomBelow(): number {
    const { listePr, svg } = this.app
    const steps = select(listePr, { kind: NRepere, shown: true, existing: true }).map(frame => {
      const [o, j] = [frame.o, frame.j].map(point => placeInElement(point, svg))
      return distanceBetween(o.x, o.y, j.x, j.y)
    })
    // The field does not fit between closer lines.
    return Math.min(70, ...steps.filter(step => step > 18))
  }

  /** Whether a point, or a place where lines of a grid cross, is nearer than the middle of the field. */
  private isOverTarget({ clientX, clientY }: PointerEvent): boolean {
    const { left, right, top, bottom } = this.input.getBoundingClientRect()
    // Browsers round the edges of what is pressed: a pixel more can be the field's.
    if (clientX < left - 1 || clientX > right + 1 || clientY < top - 1 || clientY > bottom + 1)
      return false
    const { doc, listePr } = this.app
    const { x, y } = figurePosition({ clientX, clientY }, doc)
    const middle = figurePosition({ clientX, clientY: (top + bottom) / 2 }, doc)
    const toMiddle = distanceBetween(x, y, middle.x, middle.y)
    const isNearer = (at: Position) => distanceBetween(x, y, at.x, at.y) < toMiddle
    const shown = { shown: true, existing: true }
    const crossings = select(listePr, { kind: NRepere, ...shown }).map(frame => {
      const { o, u, v } = frame
      const steps = frame.getCoord(x, y)
      const [a, b] = [Math.round(steps.x), Math.round(steps.y)]
      return { x: o.x + a * u.x + b * v.x, y: o.y + a * u.y + b * v.y }
    })
    return [...select(listePr, { kind: NTtPoint, ...shown }), ...crossings].some(isNearer)
  }

  /** What is typed now is a name. */
  get hasKeyboard(): boolean {
    return this.object !== null && this.input.matches(':focus')
  }

  private errorOf(object: CElementGraphique, name: string): TextKey | null {
    const { app } = this
    return nameError(app.listePr, object, name, other => app.isOwn(other))
  }

  private tell(error: TextKey | null): void {
    this.input.classList.toggle('wrong', error !== null)
    if (error !== null) this.app.indication(error)
  }

  private accept(): void {
    const { object, input } = this
    if (object === null) return
    const name = straightened(input.value)
    const error = this.errorOf(object, name)
    if (error !== null) {
      this.tell(error)
      // What is typed now takes its place.
      input.select()
      return
    }
    const { next } = this
    // The keyboard of a phone may cover them by now, but stays for them.
    this.ask(next)
    if (this.object !== null) input.focus()
  }

  /** Whether a key typed in the field is for the editor: all but those that edit a name. */
  passes(target: EventTarget, key: string): boolean {
    const { input } = this
    return target === input && (input.value === '' || !/^(z|delete)$/i.test(key))
  }

  /** A valid name that was typed counts, whatever the user does next. */
  hide(): void {
    const { object, input } = this
    // Changing a field makes the browser lay out the page.
    if (object === null) return
    this.object = null
    const name = straightened(input.value)
    input.value = ''
    input.hidden = true
    this.tell(null)
    this.give(object, name)
  }

  /** Gives an object the name that was typed, if that is one. */
  private give(object: CElementGraphique, name: string): void {
    const { app } = this
    if (name === '' || name === object.nom || !app.listePr.contains(object)) return
    if (this.errorOf(object, name) !== null) return
    freeName(app.listePr, object, name)
    app.nomme(object, name)
    // It can have been given while it was typed.
    app.gestionnaire.recordBeside('Nommer', `Nommer ${object.index}`)
  }
}
