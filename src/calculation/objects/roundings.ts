import { ObjectNatures } from '../../kernel/base/kinds'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { getDimf } from '../../kernel/model/listDisplay'
import { referencedObjects } from '../../kernel/model/record'
import type { CCb } from '../tree/CCb'
import { formulasOf } from '../tree/formulasOf'
import { CConstante } from '../tree/leaves'
import { CCalcConst, CCalcul } from './CCalcul'
import { CValDyn } from './CValDyn'

/** More than rounding ever does to a number, and less than anybody means. */
const slight = 1e-13

/** Calculations, functions, sequences and matrices; all others have a number of their own. */
const isByFormulas = (value: CValDyn): boolean =>
  (value instanceof CCalcul && !(value instanceof CCalcConst)) ||
  value.estFonctionOuSuite() ||
  value.estMatrice()

/** What places in the figure are measured in; 0 for other numbers, which are as exact as they are small. */
function unitOf(value: CValDyn): number {
  const objects = referencedObjects(value)
  const frame = objects.find(object => object.estDeNature(ObjectNatures.NRepere))
  if (frame) return Math.min(frame.unitex, frame.unitey)
  return objects.every(object => object instanceof CValDyn) ? 0 : 1
}

/** What an object with formulas is computed from. */
const usedBy = (value: CValDyn): readonly unknown[] => [
  ...referencedObjects(value),
  ...[...formulasOf(value)].flatMap(formula => formula.objetsUtilises()),
]

/**
 * Whether a calculation is worth what rounding leaves of 0: it is quite another number as soon as the last
 * digits of its numbers are others, and those of all that it uses.
 */
export function isLeftByRounding(calculation: CCalcul): boolean {
  const { listeProprietaire: list } = calculation
  const copies: CListeObjets = Object.assign(Object.create(list), { col: [...list.col] })
  const computed: CValDyn[] = []
  let count = 0
  const shift = () => slight * Math.sqrt(++count)
  const shake = (formula: CCb) => {
    if (formula instanceof CConstante) formula.valeur *= 1 + shift()
    formula.operandes().forEach(shake)
  }
  const shaken = (value: CValDyn): CValDyn => {
    if (!isByFormulas(value)) {
      const now = value.rendValeur()
      const valeur = now + shift() * Math.max(Math.abs(now), unitOf(value))
      return Object.assign(Object.create(value), { valeur })
    }
    const copy = value.getClone(list, copies)
    for (const formula of formulasOf(copy)) shake(formula)
    computed.push(copy)
    return copy
  }
  const used = new Set(usedBy(calculation))
  // Each value stands behind those that it uses.
  for (const object of [...list.col].reverse())
    if (used.has(object) && object instanceof CValDyn && isByFormulas(object))
      for (const other of usedBy(object)) used.add(other)
  for (const [i, object] of list.col.entries())
    if (used.has(object) && object instanceof CValDyn) copies.col[i] = shaken(object)
  const copy = shaken(calculation)
  // Once all copies are in their places: a call of a random function has its own throw by who calls it.
  for (const value of computed) value.positionneFull(false, getDimf(list))
  const now = calculation.rendValeur()
  return !(Math.abs(copy.rendValeur() - now) < Math.abs(now) / 1000)
}
