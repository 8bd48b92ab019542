/*
 * Turns what a script passes as a quantity into a calculation tree. readAmount tries a finite
 * number, then a calculation of the figure, then a formula, and throws for anything else. The
 * Amount it returns wraps that tree as a real, angle or complex value, whichever the caller asks
 * for.
 */
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
} from '../calculation/language/CalcParser'
import { CValeur, CValeurAngle, CValeurComp } from '../calculation/objects/CValeur'
import type { CCb } from '../calculation/tree/CCb'
import { CConstante } from '../calculation/tree/leaves'
import { CResultatValeur } from '../calculation/tree/references'
import { CalcNatures } from '../kernel/base/kinds'
import { asWritten } from '../kernel/base/numbers'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'

/** A number, a formula or a calculation, which the object that takes it will follow. */
export class Amount {
  /** What the script gave. */
  readonly given: unknown
  private readonly list: CListeObjets
  private readonly tree: CCb

  constructor(list: CListeObjets, tree: CCb, given: unknown) {
    this.list = list
    this.tree = tree
    this.given = given
  }

  /**
   * Each read makes a new wrapper, while the tree inside stays the same one.
   */
  get value(): CValeur {
    return new CValeur(this.list, this.tree)
  }

  get angle(): CValeurAngle {
    return new CValeurAngle(this.list, this.tree)
  }

  get complex(): CValeurComp {
    return new CValeurComp(this.list, this.tree)
  }
}

/** Reads a formula of either kind. */
export function readAmount(
  list: CListeObjets,
  name: string,
  given: unknown,
  complex = false,
): Amount {
  const told = `Option ${name} invalid`
  const kinds = complex ? CalcNatures.NTteValC : CalcNatures.NTteValR
  const language: FormulaLanguage = complex ? ComplexCalcParser : CalcParser
  if (typeof given === 'number') {
    if (!Number.isFinite(given))
      throw new Error(`${told}: ${given} (${typeof given}) is not a finite number`)
    return new Amount(list, new CConstante(list, asWritten(given)), given)
  }
  // A calculation of another figure fails this test; as it is no string either, it ends in the
  // error that tells its typeof.
  if (given instanceof CElementBase && given.estDeNatureCalcul(kinds) && list.contains(given)) {
    // The tree refers to the calculation instead of copying its present value, so later changes
    // reach whatever uses the amount.
    const reference = create(CResultatValeur, list, { valeurAssociee: given as never })
    return new Amount(list, reference, given)
  }
  if (typeof given !== 'string')
    throw new Error(`${told}, neither a number nor a string nor a calculation (${typeof given})`)
  if (given === '') throw new Error(`${told}, neither a number nor a formula (empty string)`)
  // read gives null for text that cannot be parsed, such as 1+.
  const tree = language.read(list, given)
  if (tree === null) throw new Error(`Syntax error in formula: ${given}`)
  return new Amount(list, tree, given)
}
