import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { procheDePourCapture } from '../kernel/model/hitTest'
import { redessine } from '../kernel/model/listDisplay'
import { ProximityInfo } from '../kernel/model/ProximityInfo'
import type { CPt } from '../objects/geometry/points'
import type { CMacro } from '../objects/macros/CMacro'
import { pressAilleurs, pressAttendu, pressSurMacro } from '../objects/macros/press'
import { PointDrag } from './drag'
import { figurePosition } from './figureView'
import { Lens } from './lens'

const { NPointMobile, NMacro, indiceMacro } = ObjectNatures
const pressable = NatureMask.or(NPointMobile, NMacro)

export interface PointerOptions {
  /** Dragging the background moves the figure. */
  readonly translatable: boolean
  /** A magnifying glass goes with a dragged point. */
  readonly useLens: boolean
}

/** What the pointer does to a figure in the player: drags points, presses macros, moves the whole. */
export class FigurePointer {
  private readonly doc: CKorvantixDoc
  private readonly options: PointerOptions
  private readonly near = new ProximityInfo()
  private readonly listening = new AbortController()
  private drag: PointDrag | null = null
  private lens: Lens | null = null
  /** Where the figure was last moved to. */
  private grip: Position | null = null

  constructor(doc: CKorvantixDoc, options: PointerOptions) {
    this.doc = doc
    this.options = options
    const { svg } = doc
    if (svg === null) return
    const { signal } = this.listening
    svg.addEventListener('pointerdown', event => this.down(event), { signal })
    svg.addEventListener('pointermove', event => this.move(event), { signal })
    svg.addEventListener('pointerup', () => this.up(), { signal })
    svg.addEventListener('pointercancel', () => this.up(), { signal })
    // A finger that drags something does not scroll the page; any other may.
    const hold = (event: Event) => {
      if (this.drag !== null || this.grip !== null) event.preventDefault()
    }
    svg.addEventListener('touchstart', hold, { signal, passive: false })
    svg.addEventListener('touchmove', hold, { signal, passive: false })
  }

  remove(): void {
    this.up()
    this.listening.abort()
    this.doc.svg?.style.removeProperty('cursor')
  }

  private down(event: PointerEvent): void {
    const { doc, near } = this
    const { listePr: list, svg } = doc
    if (!doc.isActive || svg === null || !event.isPrimary || event.button > 0) return
    // Formula fields and panels are page elements with a life of their own.
    if ((event.target as Element).closest('foreignObject') !== null) return
    doc.type = event.pointerType === 'mouse' ? 'mouse' : 'touch'
    this.up()
    if (pressAttendu(list)) return
    const at = figurePosition(event, doc)
    procheDePourCapture(list, pressable, at, near, { pointsFirst: true, device: 'touch' })
    const macro = near.parType(indiceMacro)[0] as CMacro | undefined
    const point = near.dernierPointVoisin as CPt | null
    if (macro !== undefined) pressSurMacro(macro)
    else if (point !== null) {
      this.drag = new PointDrag(point)
      doc.pointCapture = point
      if (this.options.useLens) this.lens = new Lens(svg)
      this.lens?.moveTo(at)
    } else {
      if (list.macroEnCours === null && this.options.translatable) this.grip = at
      pressAilleurs(list)
    }
    // Until it is released, wherever that is, the pointer belongs to this figure.
    if (this.drag !== null || this.grip !== null) capture(svg, event.pointerId)
  }

  private move(event: PointerEvent): void {
    const { doc, drag, grip } = this
    if (event.pointerType === 'mouse') doc.hasMouse = true
    if (!doc.isActive || doc.svg === null || !event.isPrimary) return
    const at = figurePosition(event, doc)
    if (drag !== null) {
      drag.moveTo(at)
      this.lens?.moveTo(at)
    } else if (grip !== null) {
      const { listePr: list } = doc
      const [dx, dy] = [at.x - grip.x, at.y - grip.y]
      if ((dx === 0 && dy === 0) || !list.translateDe(dx, dy)) return
      this.grip = at
      list.recalcule(list.col, false)
      redessine(list, list.col)
    } else if (event.pointerType === 'mouse') {
      procheDePourCapture(doc.listePr, pressable, at, this.near)
      const over = this.near.nombreObjetsProches > 0
      doc.svg.style.cursor = over ? 'pointer' : doc.defaultCursor
    }
  }

  private up(): void {
    this.drag = null
    this.grip = null
    this.doc.pointCapture = null
    this.lens?.remove()
    this.lens = null
  }
}

/** Events made by scripts have no pointer to capture. */
function capture(svg: SVGSVGElement, pointerId: number): void {
  try {
    svg.setPointerCapture(pointerId)
  } catch {}
}
