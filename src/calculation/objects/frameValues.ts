/*
 * Turns numbers of a frame into calculation values. The base class does the positioning: it asks
 * `valeurDuRepere` for the number while the frame exists and translates null into a value that
 * does not exist. Subclasses replace that method, reading either a property of the frame or one
 * end of the interval that the window shows. The frame must be positioned before these values are.
 */
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CRepere } from '../../objects/geometry/frame'
import { CCalculAncetre } from './CValDyn'

/** A number of a frame, so that formulas can use it; this one is the abscissa of its origin. */
export class CAbscisseOrigineRep extends CCalculAncetre {
  static override readonly className: string = 'CAbscisseOrigineRep'
  static override readonly record = fields<CAbscisseOrigineRep>(f => [f.ref('rep', 'CRepere')])

  rep!: CRepere

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NValRep
  }

  /** The value while the frame exists; null where there is none. */
  protected valeurDuRepere(_dimf: WindowSize): number | null {
    // The window size plays no part here; it matters to the subclasses that give the bounds of the
    // visible axes.
    return this.rep.valAbscisseOrigine
  }

  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    const value = this.rep.existe ? this.valeurDuRepere(dimf) : null
    // Without a value `valeur` keeps its last number, and `existe` alone tells that it is out of
    // date.
    this.existe = value !== null
    if (value !== null) this.valeur = value
  }

  override ajouteAntecedents(list: CListeObjets): void {
    // The frame's three points are added, not the frame itself.
    for (const point of [this.rep.o, this.rep.i, this.rep.j]) list.add(point)
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}

export class COrdonneeOrigineRep extends CAbscisseOrigineRep {
  static override readonly className = 'COrdonneeOrigineRep'

  protected override valeurDuRepere(): number {
    return this.rep.valOrdonneeOrigine
  }
}

export class CUnitexRep extends CAbscisseOrigineRep {
  static override readonly className = 'CUnitexRep'

  protected override valeurDuRepere(): number {
    return this.rep.unitex
  }
}

export class CUniteyRep extends CAbscisseOrigineRep {
  static override readonly className = 'CUniteyRep'

  protected override valeurDuRepere(): number {
    return this.rep.unitey
  }
}

// Bounds of what the window shows of an axis

export class CAbsMinRep extends CAbscisseOrigineRep {
  static override readonly className = 'CAbsMinRep'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NAbsOrOrdMinMaxRep
  }

  protected override valeurDuRepere(dimf: WindowSize): number | null {
    // The pair holds the lower bound first; where the frame gives no pair, null makes the value
    // not exist.
    return this.rep.abscissesVisibles(dimf)?.[0] ?? null
  }
}

export class CAbsMaxRep extends CAbscisseOrigineRep {
  static override readonly className = 'CAbsMaxRep'

  protected override valeurDuRepere(dimf: WindowSize): number | null {
    // Second of the same pair, hence subject to the same null.
    return this.rep.abscissesVisibles(dimf)?.[1] ?? null
  }
}

export class COrdMinRep extends CAbscisseOrigineRep {
  static override readonly className = 'COrdMinRep'

  protected override valeurDuRepere(dimf: WindowSize): number | null {
    // As for the abscissas, the interval is asked for the current window size, so the value can
    // change when the window does.
    return this.rep.ordonneesVisibles(dimf)?.[0] ?? null
  }
}

export class COrdMaxRep extends CAbscisseOrigineRep {
  static override readonly className = 'COrdMaxRep'

  protected override valeurDuRepere(dimf: WindowSize): number | null {
    return this.rep.ordonneesVisibles(dimf)?.[1] ?? null
  }
}
