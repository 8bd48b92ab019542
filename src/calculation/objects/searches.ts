/*
 * Finds one number by evaluating a function many times: where it is greatest or least, its
 * integral, or a root of an equation. The base class runs the common course: it computes the
 * bounds and settings, asks for the function, then hands a guarded form of it to the search of the
 * subclass. What comes back becomes the value, and no result or a failure means that the object
 * does not exist. The searching itself is done by humpBetween, rootBetween and integrale.
 */
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import { fields, readPart, readReference } from '../../kernel/model/record'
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
import { humpBetween, rootBetween } from './humpsAndRoots'

/** Base of the objects that evaluate a function many times to find one number. */
abstract class Recherche extends CCalculAncetre {
  /**
   * The bounds and the setting of the search, in the order in which the subclasses take them apart
   * again. All must exist before a search begins.
   */
  protected abstract valeurs(): readonly CValeur[]

  /** What is searched; failures and non-finite results count as none. */
  protected abstract cherche(f: (x: number) => number): number | null

  /**
   * Asked for once in each computation, after the values have been computed; null when there is
   * nothing to evaluate, and then the object does not exist.
   */
  protected abstract fonction(): ((x: number) => number) | null

  /**
   * When nothing is found, valeur keeps its former number, so existe has to be looked at before it
   * is used.
   */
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
      // An infinite or NaN result is not handed on as a value of the function; echec() takes its
      // place.
      return Number.isFinite(y) ? y : echec()
    }
    try {
      const found = this.cherche(at)
      this.existe = found !== null && Number.isFinite(found)
      if (this.existe) this.valeur = found as number
    } catch {
      // A failure that reaches this point ends this search only. It is not passed on, so the rest
      // of the figure can still be computed.
      this.existe = false
    }
  }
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

  /**
   * The function is evaluated with false, so no new draws are asked for between one x and the
   * next: a search needs the same curve from start to end.
   */
  protected override fonction() {
    const f = this.fonctionAssociee
    return f.existe ? (x: number) => f.rendValeurFonction(false, x) : null
  }

  /**
   * Factor put before the function, so that one search serves for the greatest and the least
   * value.
   */
  protected signe(): number {
    return 1
  }

  protected override cherche(f: (x: number) => number): number | null {
    const [a, b, precision] = this.valeurs().map(value => value.rendValeur())
    const sign = this.signe()
    // The result is the place and not the height: for f(x) = 3-(x-2)^2 between 0 and 5 it is near
    // 2, not 3.
    return humpBetween(x => sign * f(x), a, b, precision)
  }

  override estConstant(): boolean {
    // The precision counts as well as the bounds, since the place found depends on it.
    return this.valeurs().every(v => v.estConstant()) && this.fonctionAssociee.estConstant()
  }
}

export class CMinFonc extends CMaxFonc {
  static override readonly className = 'CMinFonc'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMinimumFonction
  }

  /**
   * The least value of f is the greatest of -f: (x-2)^2 between 0 and 5 is least at 2, where
   * -(x-2)^2 is greatest. Bounds, precision and function are handled as in the parent class.
   */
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
    // Equal bounds give 0 before n is looked at and without evaluating the function, so this holds
    // even where the function has no value or n is out of range.
    if (a === b) return 0
    // n is rounded first: 0.4 becomes 0 and is refused, 200.4 becomes 200 and is still accepted.
    // The upper limit bounds the work of one computation.
    const count = Math.round(this.n.rendValeur())
    if (count < 1 || count > mostIntervals) return null
    const whole = { a, b, values: [] }
    // The array whole.values goes along with the sum and is examined below, so this has to come
    // before the test for a pole. The formal variable arrives as the first element of an array,
    // hence [x].
    const sum = integrale((_draw, [x]) => f(x), [0], a, b, count, whole.values)
    // A pole can lie between the points used and leave a finite sum that means nothing, so the
    // integral then does not exist. hasPole takes the function itself and is asked only when the
    // values are not close to each other.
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

/** A root of an equation between two bounds, by halves. */
export class CSolutionEquation extends Recherche {
  static override readonly className = 'CSolutionEquation'
  static override readonly leastVersion = 2
  static override readonly record = fields<CSolutionEquation>(f => [
    f.custom({
      name: 'equation',
      // Before version 2 the file held a reference to a function f instead of an equation. It is
      // turned into f(x)=0, and the unknown takes the name of the first variable of f, or stays
      // 'x' if there is none.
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
      // Must keep the order in which read takes things: the unknown, the equation, the difference.
      // The difference is dropped on reading but has to be written, or reading would go on at the
      // wrong place for the bounds that follow.
      write(root, stream) {
        stream.writeUTF(root.inconnue)
        stream.writeObject(root.equation)
        stream.writeObject(difference(root.equation))
      },
      // The equation is cloned from the source list to the target list, so the copy gets a tree of
      // its own.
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

  /**
   * The difference is built once for each search, and one array serves for all evaluations: only
   * its element 0, the value of the unknown, changes.
   */
  protected override fonction() {
    if (!this.equation.existePourFonc()) return null
    const sides = difference(this.equation)
    const values = [0]
    return (x: number) => {
      values[0] = x
      return sides.resultatFonction(false, values)
    }
  }

  protected override cherche(f: (x: number) => number): number | null {
    const [a, b, precision] = this.valeurs().map(value => value.rendValeur())
    // For x^2=2 between 0 and 5 the function is x^2-2, below 0 at one end and above at the other,
    // and the root is near 1.414.
    return rootBetween(f, a, b, precision)
  }

  override estConstant(): boolean {
    return this.valeurs().every(v => v.estConstant()) && this.equation.estConstant()
  }
}
