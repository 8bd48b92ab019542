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
  const changed = (node: CCb): CCb => {
    if (node instanceof CConstante) return new CConstante(list, shaken(node.valeur))
    if (!(node instanceof CResultatValeur) || node.valeurAssociee.estMatrice())
      return node.avecOperandes(node.operandes().map(changed))
    const { valeurAssociee: value } = node
    return new CConstante(list, worths.get(value) ?? shaken(value.rendValeur()))
  }
  const worth = ({ calcul }: CCalcul): number => {
    const value = new CValeur(list, changed(calcul as CCb))
    value.positionne(false)
    return value.existe ? value.rendValeur() : Number.NaN
  }
  const used = new Set(calculation.calcul?.objetsUtilises())
  // Each value stands behind those that it uses.
  for (const object of [...list.col].reverse())
    if (object instanceof CCalcul && used.has(object))
      for (const other of object.calcul?.objetsUtilises() ?? []) used.add(other)
  for (const object of list.col)
    if (object instanceof CCalcul && used.has(object)) worths.set(object, worth(object))
  const now = calculation.rendValeur()
  return !(Math.abs(worth(calculation) - now) < Math.abs(now) / 1000)
}
