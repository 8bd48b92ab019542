/*
 * Builds the derivative of a formula tree by one variable, with a rule for each kind of node.
 * Control enters at creeDerivee, goes through derive to the rule, and comes back to creeDerivee
 * for the operands, so the size limit and the choice of angle unit apply at each level. The rules
 * put operands of the source tree as they are into the new nodes. Where no rule holds, a
 * SansDerivee node takes the place of the derivative, while parts that don't depend on the
 * variable mostly give a plain 0.
 */
import {
  convDegreEnRadian,
  convRadianEnDegre,
  uniteDegre,
  uniteRadian,
} from '../../kernel/base/constants'
import { CalcNatures } from '../../kernel/base/kinds'
import { CSommeDansFormule } from '../tree/bound'
import type { CCb } from '../tree/CCb'
import {
  CAppelFonction,
  CAppelFonctionInterne,
  CAppelFonctionInterneNVar,
  CAppelFonctionNVar,
} from '../tree/calls'
import { Operators } from '../tree/codes'
import { CFonction } from '../tree/functions1'
import { CFonction2Var, CFonction3Var } from '../tree/functions23'
import type { Function1, RealFunction1 } from '../tree/functionTable'
import { CConstante, CVariableFormelle } from '../tree/leaves'
import { COperation } from '../tree/operators'
import { CMoinsUnaire, CPuissance } from '../tree/power'
import { remembered } from '../tree/remembered'
import { SansDerivee } from '../tree/SansDerivee'

const { Plus, Moin, Mult, Divi, Inf, Sup, InfOuEgal, Egalite, Diff } = Operators

/** Builds the nodes of a derivative in the list of the node that is derived. */
function builder(node: CCb) {
  const list = node.listeProprietaire
  const operation = (ope: number) => (a: CCb, b: CCb) => new COperation(list, ope, a, b)
  return {
    number: (value: number) => new CConstante(list, value),
    plus: operation(Plus),
    minus: operation(Moin),
    times: operation(Mult),
    over: operation(Divi),
    less: operation(Inf),
    greater: operation(Sup),
    atMost: operation(InfOuEgal),
    equal: operation(Egalite),
    differs: operation(Diff),
    power: (a: CCb, n: CCb) => new CPuissance(list, a, n),
    opposite: (a: CCb) => new CMoinsUnaire(list, a),
    call: (name: Function1, a: CCb) => new CFonction(list, name, a),
  }
}

/** Has no value: what cannot be derived must not pass for a number. */
const failing = (node: CCb): CCb => new SansDerivee(node.listeProprietaire)

/**
 * Terms that would be 0 because an operand is free of t are mostly left out: x*3 by x gives 1*3,
 * not 1*3+0*x.
 */
function deriveOperation(node: COperation, t: number): CCb {
  const b = builder(node)
  const { ope, operande1: u, operande2: v } = node
  const [byU, byV] = [u.dependDeVariable(t), v.dependDeVariable(t)]
  // Comparisons and logical operators are flat between their jumps. The default branch below
  // relies on this exit, since it takes whatever code remains for a quotient.
  if (ope > Divi || (!byU && !byV)) return b.number(0)
  // These are functions so that an operand is derived only in the branches that use it.
  const du = () => creeDerivee(u, t)
  const dv = () => creeDerivee(v, t)
  switch (ope) {
    case Plus:
      if (!byV) return du()
      return byU ? b.plus(du(), dv()) : dv()
    case Moin:
      if (!byV) return du()
      return byU ? b.minus(du(), dv()) : b.opposite(dv())
    case Mult:
      if (!byV) return b.times(du(), v)
      return byU ? b.plus(b.times(du(), v), b.times(dv(), u)) : b.times(u, dv())
    default:
      if (!byV) return b.over(du(), v)
      // Only v is known to depend on t here, so a constant u leaves a zero term: 3/x gives
      // (0*x-1*3)/x^2.
      return b.over(b.minus(b.times(du(), v), b.times(dv(), u)), b.power(v, b.number(2)))
  }
}

function derivePower(node: CPuissance, t: number): CCb {
  const b = builder(node)
  const { operande: u, exposant: v } = node
  // With t in the exponent the rule is (v'*ln(u) + u'/u*v) * u^v. For real numbers the logarithm
  // needs a positive base, even where u^v itself has a value.
  if (v.dependDeVariable(t)) {
    const logarithm = b.times(creeDerivee(v, t), b.call('ln', u))
    const base = b.times(b.over(creeDerivee(u, t), u), v)
    return b.times(b.plus(logarithm, base), b.power(u, v))
  }
  if (!u.dependDeVariable(t)) return b.number(0)
  const du = creeDerivee(u, t)
  if (v instanceof CConstante) {
    // The general rule would give a factor u^(-1), which has no value at u = 0, though the
    // derivative is 0.
    if (v.valeur === 0) return b.number(0)
    if (v.valeur === 1) return du
    // The new exponent is worked out at once: x^3 gives (3*1)*x^2.
    return b.times(b.times(v, du), b.power(u, b.number(v.valeur - 1)))
  }
  // An exponent that is free of t but no constant node stays a formula: x^y by x gives
  // (y*1)*x^(y-1).
  return b.times(b.times(v, du), b.power(u, b.minus(v, b.number(1))))
}

function deriveFunction(node: CFonction, t: number): CCb {
  const b = builder(node)
  const { opef, operande: u } = node
  // Asked before the operand is looked at. With undefined the rules below go on, null means no
  // derivative, and a tree is derived in place of the node.
  const replacement = node.remplacant()
  if (replacement !== undefined)
    return replacement === null ? failing(node) : creeDerivee(replacement, t)
  if (!u.dependDeVariable(t)) return b.number(0)
  const du = creeDerivee(u, t)
  const degrees = node.listeProprietaire.uniteAngle === uniteDegre
  // For functions that take an angle: in degrees sin(x) is the sine of x*π/180, so its slope at 60
  // is 0.5*π/180, about 0.0087.
  const byAngle = (tree: CCb) => (degrees ? b.times(b.number(convDegreEnRadian), tree) : tree)
  // For functions that give an angle the factor is the inverse one: the slope of arctan at 0 is
  // about 57.3 in degrees.
  const toAngle = (tree: CCb) => (degrees ? b.times(b.number(convRadianEnDegre), tree) : tree)
  const one = () => b.number(1)
  const square = () => b.power(u, b.number(2))
  const root = (tree: CCb) => b.call('sqrt', tree)
  // Functions of complex numbers have none here.
  if (node.complexe) return failing(node)
  switch (opef as RealFunction1) {
    case 'abs': {
      // Comparisons count as 1 or 0, so this is 1, -1 or 0. For u = -3 it is 0-1 = -1. Dividing by
      // it rather than multiplying keeps the corner at u = 0 from passing for slope 0.
      const sign = b.minus(b.greater(u, b.number(0)), b.less(u, b.number(0)))
      return b.times(b.over(one(), sign), du)
    }
    case 'intgr':
      // Gives 0/1 where u differs from intgr(u) and 0/0 where they are equal, as the function
      // jumps there.
      return b.over(b.number(0), b.differs(u, b.call('intgr', u)))
    case 'sqrt':
    case 'rac':
      return b.over(du, b.times(b.number(2), root(u)))
    case 'sin':
      return byAngle(b.times(du, b.call('cos', u)))
    case 'cos':
      return byAngle(b.times(b.times(du, b.call('sin', u)), b.number(-1)))
    case 'tan':
      return byAngle(b.over(du, b.power(b.call('cos', u), b.number(2))))
    case 'ln':
      // The comparison is 1 for positive u and changes nothing. Otherwise it makes the divisor 0:
      // without it u = -2 would give a slope of -0.5 where the real ln has no value.
      return b.over(du, b.times(u, b.greater(u, b.number(0))))
    case 'exp':
      return b.times(du, b.call('exp', u))
    case 'arctan':
      return toAngle(b.over(du, b.plus(one(), square())))
    case 'arccos':
      return b.times(
        b.over(du, root(b.minus(one(), square()))),
        b.number(degrees ? -convRadianEnDegre : -1),
      )
    case 'arcsin':
      return toAngle(b.over(du, root(b.minus(one(), square()))))
    case 'ch':
      return b.times(du, b.call('sh', u))
    case 'sh':
      return b.times(du, b.call('ch', u))
    case 'th':
      return b.over(du, b.power(b.call('ch', u), b.number(2)))
    case 'argch':
      return b.over(du, root(b.minus(square(), one())))
    case 'argsh':
      return b.over(du, root(b.plus(square(), one())))
    case 'argth':
      return b.times(b.less(b.call('abs', u), one()), b.over(du, b.minus(one(), square())))
    // A single number is its own transpose and its own determinant, and its inverse is 1/u, hence
    // the rule for inv below.
    case 'transp':
    case 'deter':
      return du
    case 'inv':
      return b.opposite(b.over(du, square()))
    // Only operands that depend on t get this far. The switch has no default, so under strict null
    // checks a name added to RealFunction1 must be given a case.
    case 'rand':
    case 'fact':
    case 'frac':
    case 'nbcol':
    case 'nbrow':
    case 'left':
    case 'right':
    case 'core':
      return failing(node)
  }
}

/** Greatest and least follow the branch that holds; mod is its first argument but for a constant. */
function deriveFunction2(node: CFonction2Var, t: number): CCb {
  const b = builder(node)
  const { opef, operande1: u, operande2: v } = node
  // Comes before the choice by function, so gcd(4,6) gives 0 although gcd has no rule.
  if (!node.dependDeVariable(t)) return b.number(0)
  // The condition is kept as it is and only the two results are derived: maxi(x,3) by x becomes 1
  // if x>3, else 0. Where both are equal the second one counts.
  const choose = (condition: CCb) =>
    new CFonction3Var(node.listeProprietaire, condition, creeDerivee(u, t), creeDerivee(v, t))
  switch (opef) {
    case 'maxi':
      return choose(b.greater(u, v))
    case 'mini':
      return choose(b.less(u, v))
    case 'mod':
      return v.dependDeVariable(t) ? failing(node) : creeDerivee(u, t)
    default:
      return failing(node)
  }
}

/** The chain rule for a call, or for what has been derived from one: a body in variables 0, 1, … */
function deriveCall(
  node: CAppelFonction | CAppelFonctionNVar | CAppelFonctionInterne,
  body: CCb,
  t: number,
): CCb {
  const b = builder(node)
  const operandes = node.operandes()
  // A call that has already been derived hands on the call it came from, so derivatives of higher
  // order still carry the first one.
  const appel = node instanceof CAppelFonctionInterne ? node.appel : node
  const type = operandes.length === 1 ? CAppelFonctionInterne : CAppelFonctionInterneNVar
  return operandes
    .map((u, k) => {
      // The zero keeps a place for this operand in the sum, and reduce, which has no starting
      // value, needs at least one entry.
      if (!u.dependDeVariable(t)) return b.number(0)
      const byU = creeDerivee(body, k)
      const applied =
        byU instanceof SansDerivee ? byU : new type(node.listeProprietaire, byU, operandes, appel)
      // One product for each operand: g(x*y,x+3*y) by x gives (1*y) times the derivative of g by
      // its variable 0, plus 1 times that by its variable 1, both taken at the operands of the
      // call.
      return b.times(creeDerivee(u, t), applied)
    })
    .reduce(b.plus)
}

function derive(node: CCb, t: number): CCb {
  const b = builder(node)
  if (node instanceof SansDerivee) return node
  if (node instanceof COperation) return deriveOperation(node, t)
  if (node instanceof CVariableFormelle) return b.number(node.indvar === t ? 1 : 0)
  if (node instanceof CMoinsUnaire) return b.opposite(creeDerivee(node.operande, t))
  if (node instanceof CPuissance) return derivePower(node, t)
  if (node instanceof CFonction) return deriveFunction(node, t)
  if (node instanceof CFonction2Var) return deriveFunction2(node, t)
  if (node instanceof CFonction3Var) {
    const { operande1, operande2, operande3 } = node
    // The condition only selects a branch, so it stays underived.
    return node.avecOperandes([operande1, creeDerivee(operande2, t), creeDerivee(operande3, t)])
  }
  // A sum is derived term by term over an unchanged range. When deriveePossible refuses, control
  // falls to the last line, which fails if the node depends on t.
  if (node instanceof CSommeDansFormule && node.deriveePossible(t)) {
    const [term, ...range] = node.operandes()
    return node.avecOperandes([creeDerivee(term, t), ...range])
  }
  if (node instanceof CAppelFonction || node instanceof CAppelFonctionNVar) {
    const { fonctionAssociee: f } = node
    const isSequence = f.estDeNatureCalcul(CalcNatures.NTteSuiteRec)
    // Tested before the failure below, so a sequence or a function without a formula still gives 0
    // when its arguments are free of t.
    if (!node.dependDeVariable(t)) return b.number(0)
    return isSequence || f.calcul === null ? failing(node) : deriveCall(node, f.calcul, t)
  }
  if (node instanceof CAppelFonctionInterne) return deriveCall(node, node.fonctionInterne, t)
  // Covers nodes without a rule of their own, such as names of values, which are constant for t.
  return node.dependDeVariable(t) ? failing(node) : b.number(0)
}

/** The derivatives of trigonometric functions depend on the angle unit. */
const derivatives = { [uniteRadian]: remembered(derive), [uniteDegre]: remembered(derive) }

/** Nodes of the longest formula that is derived: (x^2+1)/(x^3-2) passes it with its sixth derivative. */
const longestDerived = 100_000

/**
 * The derivative of a formula by one of its variables. Nothing is simplified but what is left out
 * while building. What has no derivative gives a tree that fails, never a wrong number.
 */
export function creeDerivee(node: CCb, t: number): CCb {
  // Since the rules call back here for operands, a long part fails on its own as well. The test
  // comes before any node of the derivative is built.
  if (node.taille > longestDerived) return failing(node)
  return derivatives[node.listeProprietaire.uniteAngle](node, t)
}
