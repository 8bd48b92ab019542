import { ObjectNatures } from '../base/kinds'
import { textOr } from '../base/texts'
import { CElementBase } from '../model/CElementBase'
import { fields } from '../model/record'

/**
 * Heads the objects that one application of a construction has added to a figure. They depend on
 * it, and it on the sources, so that they go together when it goes.
 */
export class CImplementationProto extends CElementBase {
  static override readonly className = 'CImplementationProto'
  static override readonly record = fields<CImplementationProto>(f => [
    f.utf('nomProto'),
    f.int('nbIntermediaires'),
    f.int('nbFinaux'),
    f.refs('listeSources', 'CElementBase'),
  ])

  /** The construction's name; the key of a text for one that a tool of the program applies. */
  nomProto = ''
  nbIntermediaires = 0
  nbFinaux = 0
  listeSources: readonly (CElementBase | null)[] = []

  /** What readers know the construction by, in their language. */
  get titre(): string {
    const isUsers = this.listeProprietaire.constructions.some(({ nom }) => nom === this.nomProto)
    return isUsers ? this.nomProto : textOr(this.nomProto)
  }

  override getNature() {
    return ObjectNatures.NImpProto
  }
}
