/*
 * Samples a traced point while a generator runs through its range, and shows each sample as a
 * separate dot. A subclass supplies only the driver, made from a linked point or from a bounded
 * variable; the base finds the elements between driver and traced point, repositions them for each
 * sample and gathers the positions. Drawing, visibility and distance then work on that flat list
 * alone, so positionne has to run before them.
 */
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { inShortRange } from '../../kernel/base/numbers'
import { PointMotifs } from '../../kernel/base/styles'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { JoinedDrawing } from '../../kernel/model/JoinedDrawing'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import {
  Chain,
  type Driver,
  parcourtSepares,
  pointDriver,
  variableDriver,
} from '../geometry/generatorRun'
import type { CPointLie } from '../geometry/linkedPoints'
import { type CPt, dessinePoint } from '../geometry/points'
import { mostSamples } from './loci'

/** Base of the loci that show each sample as a point of its own. */
export abstract class CLieuDiscretDeBase extends CElementGraphique {
  static override readonly className: string = 'CLieuDiscretDeBase'
  static override readonly record = fields<CLieuDiscretDeBase>(f => [
    f.ref('pointATracer', 'CPt'),
    f.int('nombreDePoints'),
    f.byte('motif'),
  ])

  pointATracer!: CPt
  nombreDePoints = 100
  motif: number = PointMotifs.pixel
  /** Positions of the samples that exist, x and y in turn. */
  positions: readonly number[] = []
  protected readonly chain = new Chain()

  protected abstract generateur(): Driver

  override getNature(): NatureMask {
    return ObjectNatures.NLieuDiscret
  }

  /**
   * The elements that lead from the generator to the traced point, and so have to be positioned
   * again for each sample.
   */
  protected elementsAncetres(): readonly CElementBase[] {
    return this.chain.of(this.generateur(), this.pointATracer)
  }

  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    const driver = this.generateur()
    const { nombreDePoints: count, pointATracer: point } = this
    // The order matters: spendWork comes last, so work is charged only when the generator has a
    // range and the count is allowed. If it refuses, the locus doesn't exist.
    this.existe = driver.range() !== null && count >= 2 && count <= mostSamples && spendWork(count)
    if (!this.existe) return
    // A new list is filled and then put in place whole, since setClone shares the former one with
    // clones.
    const positions: number[] = []
    parcourtSepares(driver, this.elementsAncetres(), count, dimf, () => {
      // Samples that are missing or far out are left out without a gap marker, so the list can
      // hold fewer pairs than nombreDePoints.
      if (point.existe && inShortRange(point.x, point.y)) positions.push(point.x, point.y)
    })
    this.positions = positions
    // A locus without one usable sample counts as absent.
    this.existe = positions.length > 0
  }

  override setClone(other: CLieuDiscretDeBase): void {
    super.setClone(other)
    this.motif = other.motif
    this.positions = other.positions
  }

  override dansFen(dimf: WindowSize): boolean {
    const { positions } = this
    // Only even places start a pair; at an odd one x would be a y coordinate.
    return (
      this.existe && positions.some((x, k) => k % 2 === 0 && dimf.dansFenetre(x, positions[k + 1]))
    )
  }

  override dessine(d: Drawing): void {
    const { positions, motif, color, couleur, listeProprietaire } = this
    d.open('g')
    // At full opacity overlapping dots look the same whether joined or not. Translucent ones add
    // up where they overlap, so they are drawn one by one.
    const joined = couleur.opacity === 1 ? new JoinedDrawing(d) : null
    for (let k = 0; k < positions.length; k += 2) {
      const [x, y] = [positions[k], positions[k + 1]]
      dessinePoint(joined ?? d, x, y, motif, color, couleur.opacity, listeProprietaire.coefMult)
    }
    // Has to come before the group is closed, so that what was gathered still goes into it.
    joined?.finish()
    d.close()
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    // -1 stands for a locus that can't be pointed at, so callers have to tell it from a real
    // distance.
    if (!this.hasg(excludeMasked)) return -1
    const { positions } = this
    let nearest = Number.POSITIVE_INFINITY
    for (let k = 0; k < positions.length; k += 2)
      nearest = Math.min(nearest, Math.hypot(x - positions[k], y - positions[k + 1]))
    return nearest
  }
}

export class CLieuDiscretParPointLie extends CLieuDiscretDeBase {
  static override readonly className = 'CLieuDiscretParPointLie'
  static override readonly record = fields<CLieuDiscretParPointLie>(f => [
    f.ref('pointLieGenerateur', 'CPointLie'),
    f.derivedRefs(locus => locus.elementsAncetres(), { classVersion: 2 }),
  ])

  pointLieGenerateur!: CPointLie

  protected override generateur(): Driver {
    return pointDriver(this.pointLieGenerateur)
  }

  override dependDePourCapture(element: CElementBase): boolean {
    // The generating point is excepted, although the locus does depend on it.
    return element !== this.pointLieGenerateur && this.depDe(element)
  }
}

export class CLieuDiscretParVariable extends CLieuDiscretDeBase {
  static override readonly className = 'CLieuDiscretParVariable'
  static override readonly record = fields<CLieuDiscretParVariable>(f => [
    f.ref('variableGeneratrice', 'CVariableBornee'),
    f.derivedRefs(locus => locus.elementsAncetres(), { classVersion: 2 }),
  ])

  variableGeneratrice!: CVariableBornee

  protected override generateur(): Driver {
    return variableDriver(this.variableGeneratrice)
  }
}
