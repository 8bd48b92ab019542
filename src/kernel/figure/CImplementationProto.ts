import { ObjectNatures } from '../base/kinds'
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

  nomProto = ''
  nbIntermediaires = 0
  nbFinaux = 0
  listeSources: readonly (CElementBase | null)[] = []

  override getNature() {
    return ObjectNatures.NImpProto
  }
}
