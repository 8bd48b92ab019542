import { settleDialogs } from '../dialogs/Dialog'
import { addQueue } from '../kernel/base/queue'
import { getUiLanguage } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { redessine } from '../kernel/model/listDisplay'
import { creePaneVariables } from '../kernel/model/listFields'
import { attachSvg } from '../player/figureView'
import { enlargeTexts } from '../player/legible'
import { installWheelZoom, removeWheelZoom } from '../player/wheelZoom'
import { zoomFigure } from '../player/zoom'
import { centre } from './centre'
import type { KvxApp } from './KvxApp'
import { isWhole, partInSight, windowOf } from './sight'

/** The place of the figure in the editor, and what is shown of the figure there. */
export class View {
  private readonly app: KvxApp
  private readonly figure: HTMLElement
  /** The window in which the figure was made, whatever more or less another place shows of it. */
  private made: WindowSize
  /** What is shown of the figure, where that begins elsewhere or is smaller than it was made. */
  private part: WindowSize | null = null
  /** It is an exercise that has opened in too small a place: at a desk, too, all of it is shown. */
  private isFitted = false
  /** How high the editor was when that was chosen. */
  private height = 0
  /** The size of the figure's place when the page last showed it, until then that of the editor. */
  private room: WindowSize
  /**
   * The figure has opened where the page does not show it yet. Then a new one is to come to the middle,
   * and of any other is to be found what can be seen.
   */
  private awaited: 'centre' | 'sight' | null = null
  private readonly sizes = new ResizeObserver(() => this.follow())

  constructor(app: KvxApp, figure: HTMLElement, size: WindowSize) {
    this.app = app
    this.figure = figure
    this.room = size
    this.made = size
    this.observe()
  }

  /** Looks at the place as a whole: scroll bars that come and go with the figure don't change it. */
  private observe(): void {
    this.sizes.observe(this.figure, { box: 'border-box' })
  }

  leave(): void {
    this.sizes.disconnect()
  }

  /** The page has shown the place of the figure, hidden it or given it another size. */
  private follow(): void {
    const { app } = this
    settleDialogs(app)
    // The page had taken it out, and has brought it back.
    if (this.isShown && app.root.lang !== getUiLanguage()) app.speakAnew()
    this.fillPlace()
  }

  /** The page shows it: it is not in a closed tab, or taken out. */
  get isShown(): boolean {
    return this.figure.clientWidth > 0
  }

  /** The room for the figure, and for scroll bars where it is larger. */
  get place(): WindowSize {
    const { offsetWidth, offsetHeight } = this.figure
    return new WindowSize(offsetWidth, offsetHeight)
  }

  /** Begins with a figure that has just opened; a new one can be brought to the middle. */
  open(centred = false): void {
    const { doc } = this.app
    this.part = null
    this.attach()
    if (centred) centre(doc, doc.dimf)
    this.made = doc.dimf
    this.awaited = null
    if (this.isShown) return
    this.awaited = centred ? 'centre' : 'sight'
    // Shown at its old size before the browser has looked, it would seem never to have been hidden.
    this.sizes.unobserve(this.figure)
    this.observe()
  }

  /**
   * What to show of the figure, so that all is in sight that could be seen in a window. Whoever has a
   * phone can't make a larger one; at a desk the figure stays as it was saved. But pupils don't know what
   * else there is of an exercise that opens.
   */
  private partOf(window: WindowSize): WindowSize | null {
    const { listePr, svg, root, doc } = this.app
    this.height = root.clientHeight
    const isAtDesk = !matchMedia('(pointer: coarse), (width < 600px)').matches
    if (isAtDesk && !(this.isFitted && !isWhole(listePr, this.place, doc.dimMinFig))) return null
    const { bottom } = svg.getBoundingClientRect()
    const panels = [...svg.querySelectorAll('.kvxVariable')]
    const covered = panels.map(panel => bottom - panel.getBoundingClientRect().top)
    // Under the figure of a narrow editor the looks of the next tool take room.
    const looks = root.clientWidth < 600 ? 70 : 0
    return partInSight(listePr, window, this.place, Math.max(0, ...covered) + looks)
  }

  /** Brings in sight what is known by now of a figure that opens. */
  lookAround(): void {
    this.made = windowOf(this.app.listePr)
    this.isFitted = this.app.exercise !== null
    const part = this.place.x === 0 ? null : this.partOf(this.made)
    this.isFitted &&= part !== null
    if (JSON.stringify(part) === JSON.stringify(this.part)) return
    this.part = part
    this.attach()
    this.redraw()
  }

  private redraw(): void {
    const { doc, id } = this.app
    const { listePr: list, dimf } = doc
    list.positionneFull(false, dimf)
    redessine(list, list.col)
    addQueue(() => enlargeTexts(this.app.doc), id)
    creePaneVariables(list)
  }

  /** Gives the figure its drawing on the page. */
  attach(): void {
    const { figure, part } = this
    const { doc, svg, frame } = this.app
    if (this.isShown) this.room = this.place
    attachSvg(doc, svg, this.room, part)
    const isScrolled = part === null && doc.dimf !== this.room
    // The one before may have been larger.
    if (!isScrolled) figure.style.overflow = ''
    else if (this.isShown) {
      // Scroll bars take room too, and a part of a pixel too much would call for another one.
      const { clientWidth, clientHeight } = figure
      attachSvg(doc, svg, new WindowSize(clientWidth - 1, clientHeight - 1))
    }
    frame.place()
    this.followWheel()
  }

  /** Lets the wheel zoom where it may. */
  followWheel(): void {
    const { doc, options, gestionnaire } = this.app
    removeWheelZoom(doc)
    if (options.zoomOnWheel && doc.isActive)
      installWheelZoom(doc, ratio =>
        gestionnaire.recordBeside('Zoom', 'Zoom', list => zoomFigure(list, ratio)),
      )
  }

  /** Gives the figure the size of its place, which the page may only have shown now. */
  fillPlace(): void {
    const { app, place, part, room, awaited } = this
    const { dimf } = app.doc
    const isFilled = place.x === room.x && place.y === room.y
    if (place.x === 0 || (isFilled && awaited === null)) return
    // Pages can tell the new height of a turned phone later than its width. When the phone's own bars go,
    // it grows by less.
    const isHigher = part !== null && app.root.clientHeight > 1.2 * this.height
    if (place.x !== room.x || isHigher) {
      const isUnseen = awaited === 'sight'
      this.part = isUnseen ? null : this.partOf(windowOf(app.listePr, this.made, dimf))
      app.bars.fold()
    } else if (part !== null) {
      const { x, left, top } = part
      this.part = new WindowSize(x, top + (place.y * (x - left)) / place.x, left, top)
    }
    this.attach()
    this.awaited = null
    if (awaited === 'centre') {
      this.made = app.dimf
      centre(app.doc, app.dimf)
      // Neither this nor what scripts have drawn by then is a step of the user's.
      app.gestionnaire.initialise()
    }
    this.redraw()
    if (awaited === 'sight') {
      this.lookAround()
      addQueue(() => this.lookAround(), app.id)
    }
    // The keyboard that comes up for the name makes the page smaller.
    app.nameEditor.place()
  }
}
