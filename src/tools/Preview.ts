import { createSvgElement } from '../kernel/base/dom'
import type { Position } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { CPointBase, type CPt } from '../objects/geometry/points'

/**
 * Shows what a tool would make if the user designated the place of the pointer. The objects stand in
 * no list; the last thing they are built on is a point that follows the pointer.
 */
export class Preview {
  private readonly doc: CKorvantixDoc
  private readonly layer = createSvgElement('g', { class: 'kvxPreview', 'pointer-events': 'none' })
  private readonly mousePoint: CPointBase
  private readonly objects: readonly CElementGraphique[]

  constructor(doc: CKorvantixDoc, make: (mousePoint: CPt) => readonly CElementGraphique[]) {
    this.doc = doc
    this.mousePoint = create(CPointBase, doc.listePr, { x: -1000, y: -1000 })
    this.objects = make(this.mousePoint)
    doc.svg?.append(this.layer)
  }

  moveTo({ x, y }: Position): void {
    const { doc, layer, objects, mousePoint } = this
    mousePoint.placeEn(x, y)
    mousePoint.positionne(false, doc.dimf)
    for (const object of objects) {
      object.positionne(false, doc.dimf)
      const shown = object.hasg(true)
      if (shown && object.g === null) object.trace(layer, doc.couleurFond)
      else if (shown) object.update(layer, doc.couleurFond)
      object.g?.setAttribute('visibility', shown ? 'visible' : 'hidden')
    }
  }

  remove(): void {
    this.layer.remove()
  }
}
