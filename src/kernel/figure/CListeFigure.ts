import { giveFormula2 } from '../../calculation/language/CalcParser'
import type { CElementGraphique } from '../model/CElementGraphique'
import { CListeObjets } from '../model/CListeObjets'
import { getPointByName } from '../model/listNames'
import * as values from './listValues'

/**
 * The objects of a figure, as host pages get them from the player, also for figures that are only
 * computed. What host pages ask of a list has to be its own; the program calls the functions.
 */
export class CListeFigure extends CListeObjets {
  override valueOf(name = '', ignoreCase = false): number {
    return values.valeurDe(this, name, ignoreCase)
  }

  containsCalc(name: string, ignoreCase = false): boolean {
    return values.containsCalc(this, name, ignoreCase)
  }

  getFormula(name: string, ignoreCase = false): string | null {
    return values.getFormula(this, name, ignoreCase)
  }

  giveFormula2(name: string, formula: string | number): boolean {
    return giveFormula2(this, name, formula)
  }

  getLatexFormula(name: string): string {
    return values.getLatexFormula(this, name)
  }

  getSimplifiedLatexFormula(name: string): string {
    return values.getSimplifiedLatexFormula(this, name)
  }

  getForSimp(name: string): string {
    return values.getSimplifiedLatexFormula(this, name)
  }

  getLatexCode(key: string | number): string {
    return values.getLatexCode(this, key)
  }

  getPointByName(name: string): CElementGraphique | null {
    return getPointByName(this, name)
  }
}
