/*
 * Shows a picture whose bytes are stored in the figure. Positioning turns the requested width into
 * a drawn size with the natural proportions, and the box and the drawing read that size, so they
 * rely on positioning having run or on a clone having taken the size over. The bytes become a data
 * URL when the picture is first drawn, and that URL is then looked up by the byte array itself.
 */
import { CValeur } from '../../calculation/objects/CValeur'
import { base64Encode } from '../../kernel/base/figureCode'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { Rect, type WindowSize } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import { CAffLiePt } from './CAffLiePt'

/**
 * Indexed by natImage, which is saved with the figure, so a new order would mislabel saved
 * pictures. A number beyond the list counts as PNG.
 */
const fileTypes = ['png', 'gif', 'jpeg']

/** Pictures as the page reads them, under their bytes, which all copies of a figure share. */
const sources = new WeakMap<Uint8Array, string>()

/** A picture in the figure, placed like a text. */
export class CImage extends CAffLiePt {
  static override readonly className = 'CImage'
  static override readonly record = fields<CImage>(f => [
    f.byte('natImage'),
    f.int('width'),
    f.int('height'),
    f.custom({
      name: 'image',
      read(picture, stream) {
        picture.image = stream.readBufferedImage()
      },
      write: ({ image }, stream) => stream.writeBufferedImage(image),
    }),
    f.value('largeur', CValeur, { classVersion: 3 }),
    f.alsoDependsOn(({ listeProprietaire: list, largeur }) =>
      largeur.rendValeur() > 0 ? list.pointeurLongueurUnite : null,
    ),
  ])

  /** Kind of file: 0 PNG, 1 GIF, 2 JPEG. */
  natImage = 0
  image: Uint8Array = new Uint8Array(0)
  /** Natural size. */
  width = 1
  height = 1
  /** 0 for the natural width, negative in pixels, positive in unit lengths. */
  largeur = new CValeur(this.listeProprietaire, 0)
  /**
   * Drawn size, worked out by positionne; zero until then.
   */
  actualWidth = 0
  actualHeight = 0

  override getNature(): NatureMask {
    return ObjectNatures.NImage
  }

  /**
   * The lookup goes by the identity of the array: other bytes need a new array, since a change in
   * place would still give the old URL. An entry lasts no longer than its array.
   */
  private source(): string {
    const { image, natImage } = this
    let source = sources.get(image)
    if (source === undefined) {
      source = `data:image/${fileTypes[natImage] ?? fileTypes[0]};base64,${base64Encode(image, true)}`
      sources.set(image, source)
    }
    return source
  }

  override rendChaineAffichage(): string {
    return ''
  }

  override setReady4Typesetting(): void {}

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.positionnePourIm(infoRandom, dimf)
    const { largeur, width, height, listeProprietaire: list } = this
    largeur.positionne(infoRandom)
    // Sizes above zero also protect the division by width below.
    this.existe = this.existe && largeur.existe && width > 0 && height > 0
    if (!this.existe) return
    // For a natural size of 200 by 100, -50 gives 50 by 25, and 3 with a unit of 40 gives 120 by
    // 60. Without a unit length, a positive width leaves the natural one.
    const asked = largeur.rendValeur()
    const unit = list.pointeurLongueurUnite
    this.actualWidth = width
    if (asked < 0) this.actualWidth = -asked
    else if (asked > 0 && unit !== null) {
      // The unit has to come before the picture in the list; an index of -1 skips that comparison.
      this.existe = unit.existe && (this.index === -1 || list.indexOf(unit) < this.index)
      this.actualWidth = asked * unit.rendLongueur()
    }
    this.actualHeight = (this.actualWidth * height) / width
    spendWork(this.travailCopie())
  }

  /**
   * The box and the drawing read these two, so a clone needs them without being positioned itself.
   */
  override setClone(other: CImage): void {
    super.setClone(other)
    this.actualWidth = other.actualWidth
    this.actualHeight = other.actualHeight
  }

  /**
   * Relative to the anchor point: a factor of 0 starts the box there, 1 centres it and 2 ends it
   * there. A width of 80 with factor 1 gives x = -40.
   */
  protected override boite(): Rect {
    const { actualWidth: width, actualHeight: height } = this
    const [x, y] = [this.alignementHorizontal, this.alignementVertical]
    return new Rect((-width * x) / 2, (-height * y) / 2, width, height)
  }

  override dessine(d: Drawing): void {
    const box = this.boite()
    d.open('g').set('transform', this.transformation())
    // Drawn before the picture, so that it lies beneath it.
    this.dessineCadre(d, box)
    d.open('image')
      .set('href', this.source())
      .set('x', box.x)
      .set('y', box.y)
      .set('width', box.width)
      .set('height', box.height)
      .set('style', `opacity:${this.couleur.opacity}`)
      .close()
      .close()
  }
}
