import type { CCb } from '../tree/CCb'
import { CConstante } from '../tree/leaves'
import { CResultatValeur } from '../tree/references'
import { CCalcul } from './CCalcul'
import type { CValDyn } from './CValDyn'
import { CValeur } from './CValeur'

/** More than rounding ever does to a number, and less than anybody means. */
const slight = 1e-13

/**
 * Whether a calculation is worth what rounding leaves of 0: it is quite another number as soon as the last
 * digits of its numbers are others, and those of the values that it uses.
 */
export function isLeftByRounding(calculation: CCalcul): boolean {
  const { listeProprietaire: list } = calculation
  const worths = new Map<CValDyn, number>()
  let count = 0
  const shaken = (x: number) => x * (1 + slight * Math.sqrt(++count))
  const worth = ({ calcul }: CCalcul): number => {
    const value = new CValeur(list, changed(calcul as CCb))
    value.positionne(false)
    return value.existe ? value.rendValeur() : Number.NaN
  }
  const worthOf = (value: CValDyn): number => {
    const known = worths.get(value)
    if (known !== undefined) return known
    const found = value instanceof CCalcul ? worth(value) : shaken(value.rendValeur())
    worths.set(value, found)
    return found
  }
  const changed = (node: CCb): CCb => {
    if (node instanceof CConstante) return new CConstante(list, shaken(node.valeur))
    if (node instanceof CResultatValeur && !node.valeurAssociee.estMatrice())
      return new CConstante(list, worthOf(node.valeurAssociee))
    return node.avecOperandes(node.operandes().map(changed))
  }
  const now = calculation.rendValeur()
  return !(Math.abs(worth(calculation) - now) < Math.abs(now) / 1000)
}
