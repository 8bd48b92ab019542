import { CValeur } from '../../calculation/objects/CValeur'
import { base64Encode } from '../../kernel/base/figureCode'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { inputStreamError } from '../../kernel/base/stream'
import { Rect, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import { CAffLiePt } from './CAffLiePt'

const fileTypes = ['png', 'gif', 'jpeg']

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
        const count = stream.readInt()
        if (count < 0 || count > stream.remaining()) throw new Error(inputStreamError)
        picture.image = Uint8Array.from({ length: count }, () => stream.readByte())
      },
      write({ image }, stream) {
        stream.writeInt(image.length)
        for (const byte of image) stream.writeByte(byte)
      },
    }),
    f.value('largeur', CValeur, { classVersion: 3 }),
    f.alsoDependsOn(({ listeProprietaire: list, largeur }) =>
      largeur.rendValeur() > 0 ? list.pointeurLongueurUnite : null,
    ),
  ])

  /** Kind of file: 0 PNG, 1 GIF, 2 JPEG. */
  natImage = 0
  image = new Uint8Array(0)
  /** Natural size. */
  width = 1
  height = 1
  /** 0 for the natural width, negative in pixels, positive in unit lengths. */
  largeur = new CValeur(this.listeProprietaire, 0)
  actualWidth = 0
  actualHeight = 0
  private source = ''

  override numeroVersion(): number {
    return 3
  }

  override getNature(): NatureMask {
    return ObjectNatures.NImage
  }

  override filled(): void {
    super.filled()
    const type = fileTypes[this.natImage] ?? fileTypes[0]
    this.source = `data:image/${type};base64,${base64Encode(this.image, true)}`
  }

  override rendChaineAffichage(): string {
    return ''
  }

  override setReady4Typesetting(): void {}

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.positionnePourIm(infoRandom, dimf)
    const { largeur, width, height, listeProprietaire: list } = this
    largeur.positionne(infoRandom)
    this.existe = this.existe && largeur.existe
    if (!this.existe) return
    const asked = largeur.rendValeur()
    const unit = list.pointeurLongueurUnite
    this.actualWidth = width
    if (asked < 0) this.actualWidth = -asked
    else if (asked > 0 && unit !== null) {
      this.existe = unit.existe && (this.index === -1 || list.indexOf(unit) < this.index)
      this.actualWidth = asked * unit.rendLongueur()
    }
    this.actualHeight = (this.actualWidth * height) / width
  }

  override setClone(other: CImage): void {
    super.setClone(other)
    this.actualWidth = other.actualWidth
    this.actualHeight = other.actualHeight
  }

  protected override boite(): Rect {
    const { actualWidth: width, actualHeight: height } = this
    const [x, y] = [this.alignementHorizontal, this.alignementVertical]
    return new Rect((-width * x) / 2, (-height * y) / 2, width, height)
  }

  override dessine(d: Drawing): void {
    const box = this.boite()
    d.open('g').set('transform', this.transformation())
    this.dessineCadre(d, box)
    d.open('image')
      .set('href', this.source)
      .set('x', box.x)
      .set('y', box.y)
      .set('width', box.width)
      .set('height', box.height)
      .set('style', `opacity:${this.couleur.opacity}`)
      .close()
      .close()
  }

  override confonduAvec(other: CElementBase): boolean {
    return this === other
  }

  chaineDesignation(): string {
    return 'desImage'
  }
}
