/*
 * Rewrites the tree of a formula from the leaves up: the operands are brought to normal form
 * first, then the rules of their operator are applied. A rule that creates a new combination
 * usually sends it through the whole process again, so each rule must lead to a form that no other
 * rule turns back. The options travel unchanged through all these calls. Nothing is assigned to
 * the nodes that come in; the result is one of them or is built anew.
 */
import { approxFraction, gcdOf, isNearZero13 } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CCb } from '../tree/CCb'
import { CAppelFonctionInterne } from '../tree/calls'
import { NodeCodes, Operators } from '../tree/codes'
import { echec } from '../tree/failure'
import { CFonction } from '../tree/functions1'
import { CFonction3Var } from '../tree/functions23'
import { CConstante } from '../tree/leaves'
import { COperation } from '../tree/operators'
import { CMoinsUnaire, CPuissance } from '../tree/power'
import type { CResultatValeur } from '../tree/references'
import { ajouteOperateursParNat } from './equivalence'

const { Plus, Moin, Mult, Divi } = Operators

export interface NormalOptions {
  /** Values take the place of names, and neutral elements and signs are simplified. */
  replace: boolean
  /** Differences become sums, quotients products. */
  split: boolean
  /** Decimals become fractions. */
  fractions: boolean
  /** A factor 1 disappears. */
  dropOnes?: boolean
}

const isConstant = (node: CCb, value: number) => node instanceof CConstante && node.valeur === value

/** What the minus sign stands in front of, where there is one. */
const opposed = (node: CCb): CCb | null => (node instanceof CMoinsUnaire ? node.operande : null)

/**
 * The formula rewritten so that ways of writing the same thing become one: the equivalence tests
 * compare these forms, and texts show them as simplified formulas.
 */
export function calculNormalise(node: CCb, options: NormalOptions): CCb {
  const { replace, fractions } = options
  const list = node.listeProprietaire
  const normal = (tree: CCb) => calculNormalise(tree, options)

  if (node instanceof CConstante) return fractions ? asFraction(node, options) : node
  const reference = NodeCodes.natResultatValeur | NodeCodes.natResultatValeurComplexe
  if (node.nature() & reference) {
    // A matrix has no single number to put in its place, so its name stays.
    if (!replace || (node as CResultatValeur).valeurAssociee.estMatrice()) return node
    return node.calculAvecValeursRemplacees(false)
  }
  if (node instanceof COperation) {
    const [a, b] = [normal(node.operande1), normal(node.operande2)]
    return operation(list, node.ope, a, b, options)
  }
  if (node instanceof CMoinsUnaire) {
    const operande = normal(node.operande)
    // The operand is already normal, so a second minus sign shows at its top: with replace, -(-x)
    // becomes x.
    const twice = opposed(operande)
    if (replace && twice !== null) return normal(twice)
    return replace && operande.estConstante0() ? operande : new CMoinsUnaire(list, operande)
  }
  if (node instanceof CPuissance) {
    const exponent = normal(node.exposant)
    const base = normal(node.operande)
    return isConstant(exponent, 1) ? base : new CPuissance(list, base, exponent)
  }
  if (node instanceof CFonction) {
    const replacement = node.remplacant()
    // Undefined means that there is no replacement, and the function is treated like other nodes
    // below; null ends in echec().
    if (replacement !== undefined) return normal(replacement ?? echec())
  }
  if (node instanceof CFonction3Var) {
    const branch = node.brancheActuelle()
    // The branch that applies takes the place of the whole function; without one, its operands are
    // brought to normal form below.
    if (branch !== null) return normal(branch)
  }
  const bound = NodeCodes.natSommeDansFormule | NodeCodes.natProduitDansFormule
  // Sums, products over a variable and these calls stay as they are, their operands included.
  const kept = node.nature() & bound || node instanceof CAppelFonctionInterne
  const operandes = node.operandes()
  return kept || operandes.length === 0 ? node : node.avecOperandes(operandes.map(normal))
}

function asFraction(node: CConstante, { split }: NormalOptions): CCb {
  const { listeProprietaire: list, valeur } = node
  if (Number.isInteger(valeur)) return node
  // Nine decimals are tried first: 0.75 gives 750000000 over 1e9, and the common divisor 250000000
  // leaves 3/4. The divisor is made positive, so a minus sign stays in the numerator.
  const scale = 1e9
  const scaled = Math.round(valeur * scale)
  const divisor = Math.abs(gcdOf(scaled, scale))
  let [p, q] = [scaled / divisor, scale / divisor]
  if (!isNearZero13(valeur - scaled / scale)) {
    // No short decimal, but perhaps the value of a quotient such as 2/3
    ;[p, q] = approxFraction(valeur)
    // A whole number or too rough a quotient is no help, and the decimal is kept. The tolerance is
    // 1e-13 and grows with numerators above 100.
    if (q === 1 || Math.abs(valeur * q - p) > Math.max(1e-13, 1e-15 * Math.abs(p))) return node
  }
  const numerator = new CConstante(list, p)
  const denominator = new CConstante(list, q)
  // With split, 2/3 becomes 2*(1/3), the form that other quotients get as well; 1/3 has no factor
  // to put before it.
  if (!split) return new COperation(list, Divi, numerator, denominator)
  const unit = new COperation(list, Divi, new CConstante(list, 1), denominator)
  return numerator.valeur === 1 ? unit : new COperation(list, Mult, numerator, unit)
}

/**
 * Whether a product has a fraction among its factors: the sign of such a one stands before the whole
 * product, wherever the fraction was written.
 */
const holdsFraction = (node: CCb): boolean =>
  node instanceof CMoinsUnaire
    ? holdsFraction(node.operande)
    : ajouteOperateursParNat(node, Mult).some(
        factor =>
          factor instanceof COperation &&
          factor.ope === Divi &&
          isConstant(factor.operande1, 1) &&
          factor.operande2 instanceof CConstante,
      )

/** The rules of the operators, for operands that are in normal form. */
function operation(list: CListeObjets, ope: number, a: CCb, b: CCb, options: NormalOptions): CCb {
  const { replace, split, dropOnes = true } = options
  const normal = (tree: CCb) => calculNormalise(tree, options)
  const make = (code: number, x: CCb, y: CCb) => new COperation(list, code, x, y)
  const minus = (x: CCb) => new CMoinsUnaire(list, x)
  const inverse = (x: CCb) => make(Divi, new CConstante(list, 1), x)
  // What follows the minus sign of either operand, or null where there is none.
  const [u, w] = [opposed(a), opposed(b)]

  switch (ope) {
    case Moin:
      if (replace) {
        if (b.estConstante0()) return a
        // Asked before the rule for two minus signs, so that 0-(-x) gives x at once and not 0+x.
        if (a.estConstante0()) return w ?? minus(b)
        if (w !== null) return normal(make(Plus, a, w))
      }
      return split ? make(Plus, a, minus(b)) : make(Moin, a, b)

    case Plus:
      if (replace) {
        if (a.estConstante0()) return b
        if (b.estConstante0()) return a
      }
      // Only without split, for there a difference is turned into a sum, and the two rules would
      // undo each other.
      return !split && w !== null ? normal(make(Moin, a, w)) : make(Plus, a, b)

    case Divi: {
      const quotient = (x: CCb, y: CCb) => (split ? make(Mult, x, inverse(y)) : make(Divi, x, y))
      if (replace) {
        if (isConstant(b, 1)) return a
        if (isConstant(a, 1)) return w === null ? inverse(b) : minus(normal(inverse(w)))
        // 0/0 is not 0 and stays a quotient.
        if (a.estConstante0() && !b.estConstante0()) return a
        if (u !== null && w !== null) return normal(quotient(u, w))
        if (u !== null) return normal(minus(quotient(u, b)))
        if (w !== null) return normal(minus(quotient(a, w)))
      }
      if (u !== null) return isConstant(u, 1) ? minus(inverse(b)) : normal(minus(quotient(u, b)))
      // This is the form in which split leaves a divisor. Going on to quotient would make it
      // 1*(1/b), with the same reciprocal inside.
      if (isConstant(a, 1)) return make(Divi, a, b)
      if (a instanceof COperation && a.ope === Mult) {
        // A factor 1 can still be here when replace is off or dropOnes is false: (1*x)/b becomes
        // x/b.
        if (isConstant(a.operande1, 1)) return normal(make(Divi, a.operande2, b))
        if (isConstant(a.operande2, 1)) return normal(make(Divi, a.operande1, b))
      }
      return quotient(a, b)
    }

    case Mult:
      if (replace) {
        // Signs go before zeros and ones: (-x)*0 becomes -(x*0), then -0, and the rule for the
        // minus sign makes that 0.
        if (u !== null && w !== null) return normal(make(Mult, u, w))
        if (u !== null) return normal(minus(make(Mult, u, b)))
        if (w !== null) return normal(minus(make(Mult, a, w)))
        if (a.estConstante0() || b.estConstante0()) return new CConstante(list, 0)
        if (dropOnes && isConstant(a, 1)) return b
        if (dropOnes && isConstant(b, 1)) return a
      } else {
        // Without replace a sign stays at its factor unless that factor holds a fraction:
        // (-(1/2))*x becomes -((1/2)*x). Both operands are normal already, so the rules for
        // products are applied directly.
        if (u !== null && holdsFraction(u)) return minus(operation(list, Mult, u, b, options))
        if (w !== null && holdsFraction(w)) return minus(operation(list, Mult, a, w, options))
      }
      return make(Mult, a, b)

    default:
      return make(ope, a, b)
  }
}
