import { NatureMask } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { isReserved } from '../kernel/model/reserved'

/** How many objects there are of each kind, and of several kinds together. */
class Count {
  private readonly byKind = new Map<number, number>()

  add(kind: NatureMask): void {
    const n = kind.indice()
    this.byKind.set(n, (this.byKind.get(n) ?? 0) + 1)
  }

  of(kinds: NatureMask): number {
    let total = 0
    for (const [n, count] of this.byKind)
      if (n !== -1 && NatureMask.ofIndice(n).isOfNature(kinds)) total += count
    return total
  }
}

/** What a figure holds at a moment, counted once for all tools that need to know. */
export class Holdings {
  private readonly drawn = new Count()
  private readonly computed = new Count()

  constructor(objects: readonly CElementBase[]) {
    for (const object of objects) {
      if (object.estElementIntermediaire() || isReserved(object)) continue
      this.computed.add(object.getNatureCalcul())
      if (object.existe && !(object as CElementGraphique).masque) this.drawn.add(object.getNature())
    }
  }

  /** Objects of some drawn kinds that can be seen. */
  shown(kinds: NatureMask): number {
    return this.drawn.of(kinds)
  }

  /** Objects of some calculation kinds. */
  values(kinds: NatureMask): number {
    return this.computed.of(kinds)
  }
}
