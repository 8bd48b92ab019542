import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import { fields, readPart, readReference } from '../../kernel/model/record'
import { improve } from '../../kernel/model/work'
import { integrale } from '../tree/bound'
import type { CCb } from '../tree/CCb'
import { CAppelFonction } from '../tree/calls'
import { Operators } from '../tree/codes'
import { echec } from '../tree/failure'
import { CConstante, CVariableFormelle } from '../tree/leaves'
import { COperation } from '../tree/operators'
import { areClose, hasPole } from '../tree/refinedIntegral'
import type { CFonc } from './CCalcul'
import { CCalculAncetre } from './CValDyn'
import { CValeur } from './CValeur'

/** A search that needs more steps than this is given up. */
const mostSteps = 1000

/** Base of the objects that evaluate a function many times to find one number. */
abstract class Recherche extends CCalculAncetre {
  protected abstract valeurs(): readonly CValeur[]

  /** What is searched; failures and non-finite results count as none. */
  protected abstract cherche(f: (x: number) => number): number | null

  protected abstract fonction(): ((x: number) => number) | null

  override positionne(infoRandom: boolean): void {
    for (const value of this.valeurs()) value.positionne(infoRandom)
    const f = this.fonction()
    this.existe = f !== null && this.valeurs().every(value => value.existe)
    if (!this.existe || f === null) return
    const list = this.listeProprietaire
    list.initialiseNombreIterations()
    const at = (x: number) => {
      // Each evaluation has all the steps of a formula: the searches bound themselves.
      list.nombreIterations = 0
      const y = f(x)
      return Number.isFinite(y) ? y : echec()
    }
    try {
      const found = this.cherche(at)
      this.existe = found !== null && Number.isFinite(found)
      if (this.existe) this.valeur = found as number
    } catch {
      this.existe = false
    }
  }
}

/** Steps after which an interval shrinking by a ratio is shorter than asked; null for too many. */
function stepsFor(length: number, precision: number, ratio: number): number | null {
  if (!(precision > 0)) return null
  const steps = Math.floor(Math.log(length / precision) / Math.log(ratio)) + 1
  return steps > mostSteps ? null : Math.max(steps, 0)
}

/** With fewer steps by thirds chance would choose the last decimal that is shown. */
const leastThirds = 40

/**
 * Where a function is greatest between two bounds, by thirds. The values that are compared come closer at a
 * hump and part at a pole; `gap` lies between the last ones that differed.
 */
function greatest(f: (x: number) => number, low: number, high: number, steps: number) {
  let [place, gap, apart, before] = [(low + high) / 2, 0, 0, 0]
  for (let k = 0; k < steps; k++) {
    const third = (high - low) / 3
    const [x1, x2] = [low + third, high - third]
    place = (x1 + x2) / 2
    const [y1, y2] = [f(x1), f(x2)]
    if (y1 > y2) high = x2
    else low = x1
    if (y1 !== y2) gap = Math.abs(y1 - y2)
    apart = Math.max(gap, apart / 4)
    if (k < steps - leastThirds / 2) before = Math.max(before, apart)
  }
  return { place, gap, isPole: before > 0 && apart > 10 * before }
}

/** Where a function is greatest between two bounds, by thirds. */
export class CMaxFonc extends Recherche {
  static override readonly className: string = 'CMaxFonc'
  static override readonly record = fields<CMaxFonc>(f => [
    f.ref('fonctionAssociee', 'CFonc'),
    f.value('a', CValeur),
    f.value('b', CValeur),
    f.value('incertitude', CValeur),
  ])

  fonctionAssociee!: CFonc
  a = new CValeur(this.listeProprietaire, 0)
  b = new CValeur(this.listeProprietaire, 1)
  incertitude = new CValeur(this.listeProprietaire, 1e-9)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMaximumFonction
  }

  protected override valeurs(): readonly CValeur[] {
    return [this.a, this.b, this.incertitude]
  }

  protected override fonction() {
    const f = this.fonctionAssociee
    return f.existe ? (x: number) => f.rendValeurFonction(false, x) : null
  }

  protected signe(): number {
    return 1
  }

  protected override cherche(f: (x: number) => number): number | null {
    const [a, b] = [this.a.rendValeur(), this.b.rendValeur()]
    const [low, high] = a <= b ? [a, b] : [b, a]
    const steps = stepsFor(high - low, this.incertitude.rendValeur(), 1.5)
    if (steps === null) return null
    const sign = this.signe()
    const enough = low < high ? Math.max(steps, leastThirds) : 0
    const { place, isPole } = greatest(x => sign * f(x), low, high, enough)
    return isPole ? null : place
  }

  override estConstant(): boolean {
    return this.valeurs().every(v => v.estConstant()) && this.fonctionAssociee.estConstant()
  }
}

export class CMinFonc extends CMaxFonc {
  static override readonly className = 'CMinFonc'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMinimumFonction
  }

  protected override signe(): number {
    return -1
  }
}

/** Most sub-intervals of an integral. */
const mostIntervals = 200

/** The integral of a function of the figure, by Simpson's rule. */
export class CIntegrale extends Recherche {
  static override readonly className = 'CIntegrale'
  static override readonly record = fields<CIntegrale>(f => [
    f.ref('fonctionAssociee', 'CFonc'),
    f.value('a', CValeur),
    f.value('b', CValeur),
    f.value('n', CValeur),
  ])

  fonctionAssociee!: CFonc
  a = new CValeur(this.listeProprietaire, 0)
  b = new CValeur(this.listeProprietaire, 1)
  n = new CValeur(this.listeProprietaire, 100)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NIntegrale
  }

  protected override valeurs(): readonly CValeur[] {
    return [this.a, this.b, this.n]
  }

  protected override fonction() {
    const f = this.fonctionAssociee
    return f.existe ? (x: number) => f.rendValeurFonction(false, x) : null
  }

  protected override cherche(f: (x: number) => number): number | null {
    const [a, b] = [this.a.rendValeur(), this.b.rendValeur()]
    if (a === b) return 0
    const count = Math.round(this.n.rendValeur())
    if (count < 1 || count > mostIntervals) return null
    const whole = { a, b, values: [] }
    const sum = integrale((_draw, [x]) => f(x), [0], a, b, count, whole.values)
    return !areClose(whole.values) && hasPole(f, whole, whole) ? null : sum
  }
}

/** The left side of an equation less its right side. */
function difference(equation: CCb): CCb {
  const list = equation.listeProprietaire
  const zero = new CConstante(list, 0)
  const [left, right] = [equation.membreGauche() ?? zero, equation.membreDroit() ?? zero]
  return new COperation(list, Operators.Moin, left, right)
}

/** Halvings after which the values at both sides tell a pole from a root. */
const halvingsToTell = 20
/** A pole multiplies them by 500 and more in the second half of these, a root makes them smaller. */
const growthAtPole = 100

const isNearer = (y: number, other: number) => Math.abs(y) < Math.abs(other)

/** Whether a function comes to 0 at a place: a hundredth of the way to the farther bound it is far from it. */
function isNearZero(f: (x: number) => number, x: number, low: number, high: number, share: number) {
  const farther = x - low > high - x ? low : high
  return isNearer(f(x), share * f(x + (farther - x) / 100))
}

/** Where a function that is below 0 at both bounds, by `least` or more, comes up to 0 and no further. */
function touchesZero(f: (x: number) => number, low: number, high: number, least: number) {
  // Most have no such place, which a rough look tells.
  if (!isNearZero(f, greatest(f, low, high, 16).place, low, high, 0.5)) return null
  let nearest = [low, least]
  const at = (x: number) => {
    const y = f(x)
    if (isNearer(y, nearest[1])) nearest = [x, y]
    return y
  }
  const { gap } = greatest(at, low, high, 100)
  const [place, y] = nearest
  // Next to a hump below 0 the values are all the same, but what rounding leaves of 0 is not.
  const isZero = Math.abs(y) <= 1000 * gap && isNearZero(f, place, low, high, 1e-10)
  return place > low && isZero ? place : null
}

/** Where a function begins that has no value at a bound, and a bit further. */
function beginning(valueAt: (x: number) => number, bound: number, other: number) {
  let [before, behind] = [bound, other]
  for (let k = 0; k < 20; k++) {
    const x = (before + behind) / 2
    if (Number.isNaN(valueAt(x))) before = x
    else behind = x
  }
  // Right there the square root takes a little less than 0 for 0.
  return behind + 1e-6 * (other - behind)
}

/** A root of an equation between two bounds, by halves. */
export class CSolutionEquation extends Recherche {
  static override readonly className = 'CSolutionEquation'
  static override readonly leastVersion = 2
  static override readonly record = fields<CSolutionEquation>(f => [
    f.custom({
      name: 'equation',
      read(root, stream, list) {
        if (root.nVersion < 2) {
          const f = readReference(stream, list, 'CFonc') as CFonc | null
          if (f === null) throw new Error('an equation without function')
          const call = new CAppelFonction(list, f, new CVariableFormelle(list, 0))
          root.inconnue = f.variableFormelle()?.[0] ?? root.inconnue
          root.equation = new COperation(list, Operators.Egalite, call, new CConstante(list, 0))
          return
        }
        root.inconnue = stream.readUTF()
        root.equation = readPart<CCb>(stream, list, 'CCb')
        // The difference of its sides follows from the equation.
        stream.readObject(list)
      },
      write(root, stream) {
        stream.writeUTF(root.inconnue)
        stream.writeObject(root.equation)
        stream.writeObject(difference(root.equation))
      },
      copy(from, to, source, target) {
        to.inconnue = from.inconnue
        to.equation = from.equation.getClone(source, target)
      },
      antecedents: root => root.equation,
    }),
    f.value('a', CValeur),
    f.value('b', CValeur),
    f.value('incertitude', CValeur),
  ])

  inconnue = 'x'
  equation!: CCb
  a = new CValeur(this.listeProprietaire, 0)
  b = new CValeur(this.listeProprietaire, 1)
  incertitude = new CValeur(this.listeProprietaire, 1e-9)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSolutionEquation
  }

  override variableFormelle(): readonly string[] {
    return [this.inconnue]
  }

  protected override valeurs(): readonly CValeur[] {
    return [this.a, this.b, this.incertitude]
  }

  protected override fonction() {
    if (!this.equation.existePourFonc()) return null
    const sides = difference(this.equation)
    const values = [0]
    return (x: number) => {
      values[0] = x
      return sides.resultatFonction(false, values)
    }
  }

  /**
   * Signs are compared, not products, which would vanish for tiny values. They change at a pole as
   * well, where the function grows at both sides instead of coming near zero.
   */
  protected override cherche(f: (x: number) => number): number | null {
    const [a, b] = [this.a.rendValeur(), this.b.rendValeur()]
    const [first, last] = a <= b ? [a, b] : [b, a]
    const valueAt = (x: number) => {
      try {
        return f(x)
      } catch {
        return Number.NaN
      }
    }
    // A function can begin at a bound, as the logarithm at 0. What is 0 next to that is so by rounding.
    const end = (bound: number, inwards: number, other: number) => {
      const y = valueAt(bound)
      if (!Number.isNaN(y)) return [bound, y]
      let x = bound + inwards
      if (Number.isNaN(valueAt(x))) x = improve(() => beginning(valueAt, bound, other))
      return [x, f(x) || echec()]
    }
    const inwards = 1e-9 * (last - first)
    let [low, atLow] = end(first, inwards, last)
    let [high, atHigh] = end(last, -inwards, low)
    const isWhole = low === first && high === last
    const [start, stop] = [low, high]
    const sign = Math.sign(atLow)
    const steps = stepsFor(high - low, this.incertitude.rendValeur(), 2)
    if (steps === null) return null
    if (sign * Math.sign(atHigh) > 0) {
      // Where rounding has just taken a root past its bound, the sign changes next to it, and not by a leap.
      const [bound, least] = isNearer(atLow, atHigh) ? [low, atLow] : [high, atHigh]
      const step = 1e-13 * Math.max(Math.abs(low), Math.abs(high))
      const [before, behind] = [valueAt(bound - step), valueAt(bound + step)]
      const isRoot = isNearer(2 * least, before) && isNearer(2 * least, behind)
      if (isRoot && Math.sign(before) !== Math.sign(behind)) return bound
      return improve(() => touchesZero(x => -sign * f(x), low, high, least))
    }
    const distance = () => Math.min(Math.abs(atLow), Math.abs(atHigh))
    let before = distance()
    let x = (low + high) / 2
    for (let k = 0; k < Math.max(steps, halvingsToTell); k++) {
      x = (low + high) / 2
      const y = f(x)
      if (Math.sign(y) * sign > 0) [low, atLow] = [x, y]
      else [high, atHigh] = [x, y]
      if (k < halvingsToTell / 2) before = Math.max(before, distance())
    }
    // Rounding can also leap next to such a bound.
    const isRoot = isWhole
      ? distance() <= growthAtPole * before
      : isNearZero(f, x, start, stop, 0.1)
    return isRoot ? x : null
  }

  override estConstant(): boolean {
    return this.valeurs().every(v => v.estConstant()) && this.equation.estConstant()
  }
}
