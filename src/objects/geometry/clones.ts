/*
 * Gives points, lines, segments, circles and arcs a double that takes its place from another
 * object. The point clone hands the original's position to the usual placing of points, while the
 * others copy state through follow. In both cases the original has to be positioned before its
 * clone, because its current values are read as they stand.
 */
import { ObjectNatures } from '../../kernel/base/kinds'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { fields } from '../../kernel/model/record'
import { CArcDeCercleAncetre } from './arcs'
import { CCercle } from './circles'
import { CDemiDroite, CDroite } from './lines'
import { CPt } from './points'
import { CSegment } from './segments'

/** A clone stands where its original does, with a look of its own. */
function follow(clone: CElementGraphique, original: CElementGraphique): void {
  clone.existe = original.existe
  // With an absent original only existe changes; the clone keeps its former geometry.
  if (!original.existe) return
  // Kept aside and put back after setClone, so that hiding the original does not hide the clone,
  // nor the reverse.
  const { masque } = clone
  clone.setClone(original)
  clone.masque = masque
}

export class CPointClone extends CPt {
  static override readonly className = 'CPointClone'
  static override readonly record = fields<CPointClone>(f => [f.ref('point', 'CPt')])

  point!: CPt

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.placeOuAbsent(this.point.existe ? this.point : null, infoRandom, dimf)
  }
}

export class CDroiteClone extends CDroite {
  static override readonly className = 'CDroiteClone'
  static override readonly record = fields<CDroiteClone>(f => [f.ref('droite', 'CDroite')])

  droite!: CDroite

  /**
   * Calls no inherited positionne: the original has already worked out the values that setClone
   * brings over.
   */
  override positionne(): void {
    follow(this, this.droite)
  }
}

export class CDemiDroiteClone extends CDemiDroite {
  static override readonly className = 'CDemiDroiteClone'
  static override readonly record = fields<CDemiDroiteClone>(f => [
    f.ref('demidroite', 'CDemiDroite'),
  ])

  demidroite!: CDemiDroite

  override positionne(): void {
    follow(this, this.demidroite)
  }
}

export class CSegmentClone extends CSegment {
  static override readonly className = 'CSegmentClone'
  static override readonly record = fields<CSegmentClone>(f => [f.ref('segment', 'CSegment')])

  segment!: CSegment

  override positionne(): void {
    follow(this, this.segment)
  }

  /**
   * Identity only: two clones of the same segment are not held to be the same object.
   */
  override confonduAvec(other: CElementBase): boolean {
    return this === other
  }
}

export class CCercleClone extends CCercle {
  static override readonly className = 'CCercleClone'
  static override readonly record = fields<CCercleClone>(f => [f.ref('cercle', 'CCercle')])

  cercle!: CCercle

  override positionne(): void {
    follow(this, this.cercle)
  }
}

export class CArcClone extends CArcDeCercleAncetre {
  static override readonly className = 'CArcClone'
  static override readonly record = fields<CArcClone>(f => [f.ref('arc', 'CArcDeCercleAncetre')])

  arc!: CArcDeCercleAncetre

  override getNature() {
    return ObjectNatures.NArc
  }

  override natureArc(): number {
    return this.arc.natureArc()
  }

  override positionne(): void {
    follow(this, this.arc)
  }

  /**
   * Asks the original rather than the inherited formula, so abscissae keep the meaning they have
   * on the original's own kind of arc.
   */
  override positionDe(abscissa: number, out: Position): void {
    this.arc.positionDe(abscissa, out)
  }
}
