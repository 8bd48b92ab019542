import { CalcNatures } from '../../kernel/base/kinds'
import { CIntegraleDansFormule, CSommeDansFormule } from '../tree/bound'
import { CAppelPredefini } from '../tree/CAppelPredefini'
import type { CCb } from '../tree/CCb'
import { CAppelFonction, CAppelFonctionNVar } from '../tree/calls'
import { estTest, Operators } from '../tree/codes'
import { sameFunction } from '../tree/functionTable'
import { CConstante, CConstantei, CVariableFormelle } from '../tree/leaves'
import { CTermMat } from '../tree/matrixNodes'
import { COperation } from '../tree/operators'
import { CMoinsUnaire, CPuissance } from '../tree/power'
import { CResultatValeur } from '../tree/references'

const { Plus, Mult, Inf, Sup, InfOuEgal, SupOuEgal, Egalite, And, Or } = Operators

/** The operands of a chain of one operator: a, b and c of (a + b) + c. */
export function ajouteOperateursParNat(node: CCb, operator: number, chain: CCb[] = []): CCb[] {
  if (node instanceof COperation && node.ope === operator) {
    ajouteOperateursParNat(node.operande1, operator, chain)
    ajouteOperateursParNat(node.operande2, operator, chain)
  } else chain.push(node)
  return chain
}

/** Whether each of the first finds an equivalent of its own among the second. */
function matched(wanted: readonly CCb[], among: readonly CCb[]): boolean {
  const left = [...among]
  return wanted.every(one => {
    const at = left.findIndex(other => estEquivalentA(one, other))
    if (at !== -1) left.splice(at, 1)
    return at !== -1
  })
}

const mirrored = new Map([
  [Inf, Sup],
  [Sup, Inf],
  [InfOuEgal, SupOuEgal],
  [SupOuEgal, InfOuEgal],
] as [number, number][])

function sameOperation(a: COperation, b: COperation): boolean {
  const crossed = () =>
    estEquivalentA(a.operande1, b.operande2) && estEquivalentA(a.operande2, b.operande1)
  if (a.ope !== b.ope) return mirrored.get(a.ope) === b.ope && crossed()
  if (a.ope === Plus || a.ope === Mult || a.ope === And || a.ope === Or) {
    const [left, right] = [ajouteOperateursParNat(a, a.ope), ajouteOperateursParNat(b, a.ope)]
    return left.length === right.length && matched(left, right)
  }
  return sameOperands(a, b) || (a.ope === Egalite && crossed())
}

function sameOperands(a: CCb, b: CCb): boolean {
  const others = b.operandes()
  return (
    a.operandes().length === others.length &&
    a.operandes().every((operande, i) => estEquivalentA(operande, others[i]))
  )
}

/**
 * Whether two formulas are the same but for the order of terms and factors, their grouping, and
 * which side of an equation or inequation comes first. Numbers must be equal exactly.
 */
export function estEquivalentA(a: CCb, b: CCb): boolean {
  if (a.nature() !== b.nature()) return false
  if (a instanceof COperation) return b instanceof COperation && sameOperation(a, b)
  if (a instanceof CConstante) return b instanceof CConstante && a.valeur === b.valeur
  if (a instanceof CConstantei) return true
  if (a instanceof CVariableFormelle) return (b as CVariableFormelle).indvar === a.indvar
  if (a instanceof CResultatValeur)
    return b instanceof CResultatValeur && a.valeurAssociee === b.valeurAssociee
  if (a instanceof CAppelPredefini)
    return (
      b instanceof CAppelPredefini &&
      sameFunction(a.opef, b.opef) &&
      a.complexe === b.complexe &&
      sameOperands(a, b)
    )
  if (a instanceof CAppelFonction)
    return b instanceof CAppelFonction && sameCalled(a, b) && sameOperands(a, b)
  if (a instanceof CAppelFonctionNVar)
    return a.fonctionAssociee === (b as CAppelFonctionNVar).fonctionAssociee && sameOperands(a, b)
  if (a instanceof CTermMat) return a.mat === (b as CTermMat).mat && sameOperands(a, b)
  // An integral is no bracket of an antiderivative, though both have one node code.
  const structural = [CMoinsUnaire, CPuissance, CIntegraleDansFormule, CSommeDansFormule]
  return (
    a.constructor === b.constructor &&
    structural.some(type => a instanceof type) &&
    sameOperands(a, b)
  )
}

/** The same function, or two with equivalent formulas. */
function sameCalled(
  { fonctionAssociee: f }: CAppelFonction,
  { fonctionAssociee: g }: CAppelFonction,
) {
  if (f === g) return true
  const { NTteSuiteRec } = CalcNatures
  if (f.estDeNatureCalcul(NTteSuiteRec) || g.estDeNatureCalcul(NTteSuiteRec)) return false
  return f.calcul !== null && g.calcul !== null && estEquivalentA(f.calcul, g.calcul)
}

/** Whether a formula is written as a product that has the factors of another. */
export function estFactorisePar(node: CCb, factor: CCb): boolean {
  if (node instanceof CMoinsUnaire) return estFactorisePar(node.operande, factor)
  if (node instanceof COperation) {
    const { ope, operande1: a, operande2: b } = node
    if (estTest(ope) && ope < And)
      return (
        (b.estConstante0() && estFactorisePar(a, factor)) ||
        (a.estConstante0() && estFactorisePar(b, factor))
      )
    if (ope === Mult)
      return matched(ajouteOperateursParNat(factor, Mult), ajouteOperateursParNat(node, Mult))
  }
  return estEquivalentA(node, factor)
}
