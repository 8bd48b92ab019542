import { createSvgElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import type { Position } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { CPointBase, type CPt } from '../objects/geometry/points'

const isDrawn = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj)

/**
 * Shows what a tool would make if the user designated the place of the pointer. The objects stand in
 * no list; the last thing they are built on is a point that follows the pointer. Those that are not
 * drawn, such as a rotation, only serve the others.
 */
export class Preview {
  private readonly doc: CKorvantixDoc
  private readonly layer = createSvgElement('g', { class: 'kvxPreview', 'pointer-events': 'none' })
  private readonly mousePoint: CPointBase
  private readonly objects: readonly CElementBase[]
  /** Several moves can come before the page is painted: one drawing serves them all. */
  private frame = 0

  /** What does not follow the pointer is shown at once. */
  constructor(doc: CKorvantixDoc, make: (mousePoint: CPt) => readonly CElementBase[]) {
    this.doc = doc
    this.mousePoint = create(CPointBase, doc.listePr, {})
    this.objects = make(this.mousePoint)
    doc.svg?.append(this.layer)
    this.moveTo(null)
  }

  /** Without a place, what follows the pointer is hidden. */
  moveTo(place: Position | null): void {
    const { mousePoint, doc } = this
    if (place === null) mousePoint.existe = false
    else {
      mousePoint.placeEn(place.x, place.y)
      mousePoint.positionne(false, doc.dimf)
    }
    if (this.frame === 0) this.frame = requestAnimationFrame(() => this.draw())
  }

  private draw(): void {
    this.frame = 0
    const { doc, layer, objects } = this
    for (const object of objects) {
      object.positionne(false, doc.dimf)
      if (!isDrawn(object)) continue
      const shown = object.hasg(true)
      if (shown && object.g === null) object.trace(layer, doc.couleurFond)
      else if (shown) object.update(layer, doc.couleurFond)
      object.g?.setAttribute('visibility', shown ? 'visible' : 'hidden')
    }
  }

  remove(): void {
    cancelAnimationFrame(this.frame)
    this.layer.remove()
  }
}
