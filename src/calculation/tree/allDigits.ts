import { CalcNatures } from '../../kernel/base/kinds'
import { approxFraction, asWhole } from '../../kernel/base/numbers'
import { spendWork } from '../../kernel/model/work'
import type { CCalculAncetre } from '../objects/CValDyn'
import type { CAppelPredefini } from './CAppelPredefini'
import type { CCb, Values } from './CCb'
import { NodeCodes, Operators } from './codes'
import { echec } from './failure'
import type { FunctionName } from './functionTable'
import type { COperation } from './operators'
import { termByTerm } from './randomDraws'

/** A number with all its digits, as a quotient: 5/2*3^40-1/2 is whole, its parts are not. */
type Exact = readonly [bigint, bigint]

/** From here on rounding can reach the last digit, also that of a long quotient's whole part. */
export const longNumber = 1e12

const bitsOf = (...all: bigint[]) => all.reduce((bits, x) => bits + x.toString(2).length, 0)

/** Counts the work with so many bits; 7^(10^9) has too many for any. */
function allow(bits: number): void {
  if (!(bits < 2 ** 18 && spendWork(20 + bits ** 2 / 2e5))) echec()
}

const whole = ([p, q]: Exact): bigint => (p % q === 0n ? p / q : echec())
/** What division leaves of a number, with the sign of the divisor. */
const remainder = (a: bigint, b: bigint): bigint => ((a % b) + b) % b

function gcd(a: bigint, b: bigint): bigint {
  allow(bitsOf(a, b))
  let [x, y] = [a, b]
  while (y !== 0n) [x, y] = [y, x % y]
  return x
}

/** The product of the whole numbers after one up to another. */
function product(after: bigint, last: bigint): bigint {
  allow(Number(last - after) * bitsOf(last))
  let result = 1n
  for (let k = after + 1n; k <= last; k++) result *= k
  return result
}

function operation(ope: number, [a, b]: Exact, [c, d]: Exact): Exact {
  allow(bitsOf(a, b, c, d))
  switch (ope) {
    case Operators.Plus:
      return [a * d + c * b, b * d]
    case Operators.Moin:
      return [a * d - c * b, b * d]
    case Operators.Mult:
      return [a * c, b * d]
    default:
      return ope === Operators.Divi ? [a * d, b * c] : echec()
  }
}

function power([a, b]: Exact, n: bigint): Exact {
  if (n < 0n) return power([b, a], -n)
  allow(Number(n) * Math.max(bitsOf(a), bitsOf(b)))
  return [a ** n, b ** n]
}

function predefined(name: FunctionName, [x, y]: readonly Exact[]): Exact {
  if (name === 'intgr') return [(x[0] - remainder(...x)) / x[1], 1n]
  const a = whole(x)
  if (name === 'abs') return [a < 0n ? -a : a, 1n]
  if (name === 'fact') return [product(0n, a), 1n]
  const b = whole(y)
  if (name === 'mod' && b > 0n) return [remainder(a, b), 1n]
  if (a < 0n || b < 0n) echec()
  switch (name) {
    case 'gcd':
      return [gcd(a, b), 1n]
    case 'lcm':
      return [a * b, gcd(a, b)]
    case 'ncr':
      return [product(a - b, a), product(0n, b)]
    case 'npr':
      return [product(a - b, a), 1n]
    default:
      return echec()
  }
}

function numberAt(node: CCb, values: Values): number {
  node.compte()
  const value = node.resultatMatFonction(false, values)
  return typeof value === 'number' ? value : echec()
}

/** A long number that was typed; of one with more digits the last ones are not known any more. */
const typed = (value: number): Exact =>
  /^-?\d{1,12}0*$/.test(`${BigInt(value)}`) ? [BigInt(value), 1n] : echec()

/** What a formula gives, as far as it is made of whole numbers and quotients. */
function exact(node: CCb, values: Values): Exact {
  const operandes = node.operandes()
  const part = (operande: CCb) => exact(operande, values)
  const [a, b] = operandes
  const nature = node.nature()
  if (nature === NodeCodes.natMoinsUnaire) return operation(Operators.Moin, [0n, 1n], part(a))
  if (nature === NodeCodes.natOperation)
    return operation((node as COperation).ope, part(a), part(b))
  if (nature === NodeCodes.natPuissance) return power(part(a), whole(part(b)))

  const value = numberAt(node, values)
  // What stands for itself is as it is; what is worked out has its digits as far as rounding spares them.
  if (Math.abs(value) < (operandes.length === 0 ? Number.MAX_SAFE_INTEGER : longNumber)) {
    const [p, q] = approxFraction(value)
    return p / q === value ? [BigInt(p), BigInt(q)] : echec()
  }
  switch (nature) {
    case NodeCodes.natConstante:
      return typed(value)
    case NodeCodes.natFonction:
    case NodeCodes.natFonction2Var:
      return predefined((node as CAppelPredefini).opef, operandes.map(part))
    case NodeCodes.natSommeDansFormule:
    case NodeCodes.natProduitDansFormule: {
      const isSum = nature === NodeCodes.natSommeDansFormule
      const [start, end, step] = operandes.slice(1).map(bound => asWhole(numberAt(bound, values)))
      let result: Exact = [isSum ? 0n : 1n, 1n]
      termByTerm([start, end, step], k => {
        const term = exact(a, [...values, k])
        result = operation(isSum ? Operators.Plus : Operators.Mult, result, term)
      })
      return result
    }
    case NodeCodes.natResultatValeur:
    case NodeCodes.natAppelFonction:
    case NodeCodes.natAppelFonctionNVar: {
      const [source] = node.objetsUtilises()
      if (source.estDeNatureCalcul(CalcNatures.NVariable)) return typed(value)
      const given = operandes.map(operande => numberAt(operande, values))
      const { calcul } = source as CCalculAncetre
      // In a term of a sum it can have other random numbers, and so another value.
      if (calcul && numberAt(calcul, given) === value) return exact(calcul, given)
    }
  }
  return echec()
}

/** The value of a call that goes by the last digits of its numbers; null where these can't be told. */
export function fromAllDigits(call: CAppelPredefini, values: Values): number | null {
  try {
    const [p, q] = predefined(
      call.opef,
      call.operandes().map(operande => exact(operande, values)),
    )
    return Number(p / q)
  } catch {
    return null
  }
}
