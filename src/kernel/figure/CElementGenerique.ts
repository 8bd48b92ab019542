import { NatureMask, ObjectNatures } from '../base/kinds'
import type { BinaryInputStream, BinaryOutputStream } from '../base/stream'
import { CElementBase } from '../model/CElementBase'
import type { CListeObjets } from '../model/CListeObjets'

/**
 * Kind numbers of slots count designable kinds; a frame, which has none, is told by its calculation
 * kind.
 */
function graphicKind(stored: number, calculation: NatureMask): NatureMask {
  if (stored === -1) return ObjectNatures.NAucunObjet
  if (calculation.isNotZero()) return ObjectNatures.NRepere
  return ObjectNatures.conversionNumeroNature[stored] ?? ObjectNatures.NAucunObjet
}

/** A source of a construction: says what kind of object is to be chosen for it. */
export class CElementGenerique extends CElementBase {
  static override readonly className = 'CElementGenerique'

  /** The source's name when the construction was made, where the construction needs it. */
  nom = ''
  natureGraphique = ObjectNatures.NAucunObjet
  natCal = new NatureMask(0, 0)
  /** The classes as which the construction uses the source: not all of its kind are of them. */
  readonly roles = new Set<string>()
  /** The object chosen for the slot while the construction is applied. */
  elementAssocie: CElementBase | null = null

  override getNature(): NatureMask {
    return this.natureGraphique
  }

  override getNatureCalcul(): NatureMask {
    return this.natCal
  }

  override getNom(): string {
    return this.nom
  }

  // Unlike every other object, a slot stores nothing of its bases.

  override read(stream: BinaryInputStream, list: CListeObjets): void {
    this.listeProprietaire = list
    this.nom = stream.readUTF()
    const graphic = stream.readInt()
    this.natCal = NatureMask.ofIndice(stream.readInt())
    this.natureGraphique = graphicKind(graphic, this.natCal)
  }

  override write(stream: BinaryOutputStream): void {
    stream.writeUTF(this.nom)
    const { natureGraphique: kind } = this
    stream.writeInt(kind.isZero() ? -1 : ObjectNatures.indiceDeNature(kind))
    stream.writeInt(this.natCal.indice())
  }
}
