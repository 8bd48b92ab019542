import { calculNormalise } from '../../calculation/language/normalForm'
import type { CCalculAncetre } from '../../calculation/objects/CValDyn'
import { CalcNatures, NatureMask, ObjectNatures } from '../base/kinds'
import type { CElementGraphique } from '../model/CElementGraphique'
import type { CListeObjets } from '../model/CListeObjets'
import { pointeurObjetCalcul, pointeurParNatureCalcul } from '../model/listNames'

const { NTtCalcRNommeSaufConst, NCalcouFoncParFormule, NTtCalcNommeSaufConst } = CalcNatures

/** The value of a named real calculation, -1 when there is none now. */
export function valeurDe(list: CListeObjets, name: string, ignoreCase = false): number {
  const found = pointeurObjetCalcul(list, name, NTtCalcRNommeSaufConst, ignoreCase)
  return found?.existe ? found.rendValeur() : -1
}

export function containsCalc(list: CListeObjets, name: string, ignoreCase = false): boolean {
  const kinds = NatureMask.or(NTtCalcNommeSaufConst, CalcNatures.NTteFoncRouC)
  return pointeurObjetCalcul(list, name, kinds, ignoreCase) !== null
}

function withFormula(list: CListeObjets, name: string, ignoreCase = false): CCalculAncetre | null {
  return pointeurObjetCalcul(list, name, NCalcouFoncParFormule, ignoreCase) as CCalculAncetre | null
}

/** The formula of a calculation or function, as it can be typed. */
export function getFormula(list: CListeObjets, name: string, ignoreCase = false): string | null {
  const found = withFormula(list, name, ignoreCase)
  return found?.calcul?.chaineTapee(found.variableFormelle(), true) ?? null
}

export function getLatexFormula(list: CListeObjets, name: string): string {
  const found = withFormula(list, name)
  return found?.calcul?.chaineLatexSansPar(found.variableFormelle()) ?? ''
}

/** The formula with the present values of what it refers to, simplified. */
export function getSimplifiedLatexFormula(list: CListeObjets, name: string): string {
  const found = withFormula(list, name)
  if (!found?.calcul) return ''
  list.initialiseNombreIterations()
  const tree = calculNormalise(found.calcul.calculAvecValeursRemplacees(false), {
    replace: true,
    split: false,
    fractions: false,
  })
  return tree.chaineLatexSansPar(found.variableFormelle())
}

/**
 * What a LaTeX text of the figure shows: by its id or tag, or by its number among them, -1 for the
 * last one.
 */
export function getLatexCode(list: CListeObjets, key: string | number): string {
  const isLatex = (object: { estDeNature(mask: NatureMask): boolean } | null | undefined) =>
    object?.estDeNature(ObjectNatures.NLatex)
  const found = typeof key === 'string' ? list.getById(key) : list.col.filter(isLatex).at(key)
  if (!isLatex(found)) return ''
  const { chaineLatex } = found as CElementGraphique & { chaineLatex: string }
  return chaineLatex.replaceAll('\\displaystyle', ' ').replaceAll('\\,', ' ')
}

/** Rewrites a complex formula in vectors so that its products are scalar products. */
export function setFormula4Prosca(
  list: CListeObjets,
  name: string,
  vectors: readonly string[],
): boolean {
  const kinds = NatureMask.or(CalcNatures.NCalculComplexe, CalcNatures.NTteFoncC)
  const found = pointeurParNatureCalcul(list, kinds, name) as CCalculAncetre | null
  if (!found?.calcul) return false
  found.calcul = found.calcul.getCalc4Prosca(vectors)
  list.initialiseDependances()
  return true
}
