/*
 * Evaluates an indexed sum or product by writing each whole number of a range into the index
 * variable, recomputing what lies between that variable and the term, and folding the term's
 * values together. The index and those objects are shared with the rest of the figure, so they are
 * borrowed for the loop and put back afterwards. The product reuses the whole procedure and
 * changes just the folding step and its starting value.
 */
import { epoch } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { asOneRecomputation, canDisturb, spendStep } from '../../kernel/model/work'
import { inState } from '../tree/randomDraws'
import { CCalculAncetre, type CValDyn } from './CValDyn'
import { CValeur } from './CValeur'
import type { CVariableBornee } from './CVariableBornee'

/** Most indices of a sum: each recomputes everything between the index and the term. */
const mostIndices = 5000

/** The sum of a value of the figure while a variable runs through whole numbers. */
export class CSomme extends CCalculAncetre {
  static override readonly className: string = 'CSomme'
  static override readonly leastVersion = 2
  static override readonly record = fields<CSomme>(f => [
    f.ref('indice', 'CVariableBornee'),
    f.ref('terme', 'CValDyn'),
    f.value('indiceMin', CValeur),
    f.value('indiceMax', CValeur),
    f.derivedRefs(sum => sum.chaine()),
  ])

  indice!: CVariableBornee
  terme!: CValDyn
  indiceMin = new CValeur(this.listeProprietaire, 0)
  indiceMax = new CValeur(this.listeProprietaire, 10)
  private chain: { readonly epoch: number; readonly objects: readonly CElementBase[] } | null = null

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSommeIndicee
  }

  /** What must be recomputed for each index, the term last. */
  private chaine(): readonly CElementBase[] {
    // The list stays valid until the imported epoch moves on, so repeated evaluations skip the
    // search through the antecedents.
    if (this.chain?.epoch === epoch) return this.chain.objects
    const { indice, terme, listeProprietaire: list } = this
    const needed = terme.antecedentsDepuis(indice)
    // List order is kept because an object may use results of earlier ones. With the index at
    // place 2 and the term at 5, places 3 to 5 are candidates, and those not depending on the
    // index drop out.
    const objects = list.col
      .slice(list.indexOf(indice) + 1, list.indexOf(terme) + 1)
      .filter(object => needed.has(object) && object.depDe(indice))
    this.chain = { epoch, objects }
    return objects
  }

  protected joint(result: number, term: number): number {
    return result + term
  }

  protected neutre(): number {
    return 0
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { indice, terme, indiceMin, indiceMax, listeProprietaire: list } = this
    indiceMin.positionne(infoRandom)
    indiceMax.positionne(infoRandom)
    const first = Math.round(indiceMin.rendValeur())
    const last = Math.round(indiceMax.rendValeur())
    // Bounds are rounded first, so 0.6 to 3.4 runs from 1 to 3. Reversed bounds give no value
    // rather than the neutral one, and 1 to 5000 passes while 0 to 5000 does not.
    this.existe =
      indiceMin.existe && indiceMax.existe && first <= last && last - first < mostIndices
    if (!this.existe) return
    const chain = this.chaine()
    this.existe = canDisturb(chain)
    if (!this.existe) return
    const kept = indice.valeur
    let result = this.neutre()
    try {
      const through = () => {
        for (let k = first; k <= last && this.existe && spendStep(chain); k++) {
          indice.valeur = k
          inState(k - first, () => list.recalcule(chain, false, true, dimf))
          this.existe = terme.existe
          result = this.joint(result, terme.rendValeur())
        }
      }
      asOneRecomputation(through)
    } finally {
      // The index gets its value back before the chain is updated, and this happens even when a
      // recomputation throws.
      indice.valeur = kept
      for (const object of chain) object.metAJour()
      list.retablit(chain, dimf)
    }
    // A result that overflowed or is NaN counts as nonexistent, and the previous value is then
    // left in place.
    this.existe &&= Number.isFinite(result)
    if (this.existe) this.valeur = result
  }
}

export class CProduit extends CSomme {
  static override readonly className = 'CProduit'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NProduitIndice
  }

  protected override joint(result: number, term: number): number {
    return result * term
  }

  protected override neutre(): number {
    return 1
  }
}
