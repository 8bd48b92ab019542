/*
 * Nearly everything here is passed on to one referenced object: whether it exists, what its
 * drawing costs, how it is drawn and how far a point is from it. Setting or replacing the
 * reference marks that object as having a duplicate.
 */
import type { RgbaColor } from '../../kernel/base/colors'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique, type Description } from '../../kernel/model/CElementGraphique'
import { type Drawing, KeptDrawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { copyWork, spendWork } from '../../kernel/model/work'

/** A second drawing of an object, above those made since: the object itself may be hidden. */
export class CObjetDuplique extends CElementGraphique {
  static override readonly className = 'CObjetDuplique'
  static override readonly record = fields<CObjetDuplique>(f => [
    f.ref('elementDuplique', 'CElementGraphique'),
  ])

  elementDuplique!: CElementGraphique

  override filled(): void {
    super.filled()
    this.elementDuplique.hasDuplicate = true
  }

  override remplacePoint(old: CElementBase, replacement: CElementBase): void {
    super.remplacePoint(old, replacement)
    // After the replacement the reference may lead to another object, which needs the mark as
    // well.
    this.elementDuplique.hasDuplicate = true
  }

  override getNature(): NatureMask {
    return ObjectNatures.NObjetDuplique
  }

  override travailCopie(opaque: boolean): number {
    return this.elementDuplique.travailCopie(opaque)
  }

  override nombreObjetsPourLieuObjet(): number {
    return this.elementDuplique.nombreObjetsPourLieuObjet()
  }

  override positionne(): void {
    // Takes over the state as it is now, so the doubled object has to be positioned before this
    // one.
    this.existe = this.elementDuplique.existe
    // A locus is drawn as a whole again.
    if (this.existe)
      spendWork(this.nombreObjetsPourLieuObjet() * copyWork + this.travailCopie(true))
  }

  /**
   * The doubled object is asked with force set, whatever this call was given, since it may itself
   * be hidden.
   */
  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && this.elementDuplique.hasg(hideMasked, true)
  }

  override dessine(d: Drawing, svg: SVGElement, couleurFond: RgbaColor): void {
    d.open('g')
    this.elementDuplique.dessine(d, svg, couleurFond)
    this.dessineSonNom(d)
    d.close()
  }

  private dessineSonNom(d: Drawing): void {
    const { elementDuplique: object } = this
    if (object.hasName() && object.nom !== '' && !object.nomMasque) object.dessineNom(d)
  }

  /** What it doubles can still wait for the typesetter. */
  override description(svg: SVGElement, couleurFond: RgbaColor): Description {
    const drawn = this.elementDuplique.description(svg, couleurFond)
    const name = new KeptDrawing()
    // The name is recorded now and replayed when the returned function runs, after the object and
    // in the same group.
    this.dessineSonNom(name)
    return d => {
      d.open('g')
      drawn(d)
      name.give(d)
      d.close()
    }
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean, tolerance: number): number {
    if (!this.hasg(excludeMasked)) return -1
    // Masking was checked for the duplicate itself, so a masked original can still be found
    // through it.
    return this.elementDuplique.distancePoint(x, y, false, tolerance)
  }
}
