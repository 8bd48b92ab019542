/*
 * Computes sequences defined by first terms and a function that gives each later term from those
 * before, over real or complex numbers. The base class checks the count, takes the given terms and
 * calls the function term by term until the count is reached or a term fails. The subclasses say
 * which terms are given and what the function receives for term k. Formulas then read the stored
 * terms by rank and evaluate nothing again.
 */
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import { asWhole } from '../../kernel/base/numbers'
import { fields } from '../../kernel/model/record'
import { type CCb, complexWork } from '../tree/CCb'
import { ComplexNumber } from '../tree/ComplexNumber'
import { calculationFailure } from '../tree/failure'
import { byChance } from '../tree/randomCalls'
import { inState } from '../tree/randomDraws'
import type { CFonc } from './CCalcul'
import { CCalculAncetre } from './CValDyn'
import { CValeur, CValeurComp } from './CValeur'

/** Most terms of a sequence. */
const mostTerms = 100_000

/**
 * Base of the sequences: the first terms, and a function that gives each from those before. A
 * sequence exists as far as its terms could be computed.
 */
abstract class Suite<Term> extends CCalculAncetre {
  abstract readonly fonctionAssociee: CFonc
  abstract readonly nombreTermes: CValeur
  /** The terms given by formulas of their own. */
  protected abstract donnes(): readonly (CValeur | CValeurComp)[]
  /**
   * Called only when all given terms exist; k runs over the places in donnes().
   */
  protected abstract initial(k: number): Term
  /** The next term; null when it is no finite number. */
  protected abstract suivant(calcul: CCb, k: number, terms: readonly Term[]): Term | null

  /**
   * Valid only while existe is true: a computation that finds the sequence undefined returns
   * without emptying the array.
   */
  valeurs: Term[] = []

  /**
   * May be lower than the count asked for, when a term could not be computed.
   */
  get indiceDernierTermeExistant(): number {
    return this.valeurs.length - 1
  }

  override nombreVariables(): number {
    return 1
  }

  override estFonctionOuSuite(): boolean {
    return true
  }

  override positionne(infoRandom: boolean): void {
    const { nombreTermes, fonctionAssociee } = this
    const given = this.donnes()
    for (const value of [nombreTermes, ...given]) value.positionne(infoRandom)
    // The count is rounded, so 2.4 asks for two terms, and it includes the given ones: a sequence
    // with two given terms does not exist for a count of 1.
    const count = Math.round(nombreTermes.rendValeur())
    this.existe =
      fonctionAssociee.existe &&
      nombreTermes.existe &&
      given.every(value => value.existe) &&
      count >= given.length &&
      count <= mostTerms
    const { calcul } = fonctionAssociee
    if (!this.existe || calcul === null) return
    const terms = given.map((_, k) => this.initial(k))
    // Stored before the other terms are computed: continue() adds to this same array, so what was
    // reached before a failure is kept.
    this.valeurs = terms
    const compute = () => inState(0, () => this.continue(calcul, terms, count))
    // Two random walks by one function are not the same one, even if that has a curve.
    byChance(this, fonctionAssociee, compute, true)
  }

  /** Adds the terms that follow from those given. */
  private continue(calcul: CCb, terms: Term[], count: number): void {
    const list = this.listeProprietaire
    list.initialiseNombreIterations()
    try {
      for (let k = terms.length; k < count; k++) {
        // Set back for every term, so the limit on steps holds for one evaluation and not for the
        // sum over a long sequence.
        list.nombreIterations = 0
        // The draws for a term are made in state k, its own rank. So a random walk keeps its first
        // 20 terms when its count goes from 20 to 30, while the steps within it still differ.
        const term = inState(k, () => this.suivant(calcul, k, terms))
        if (term === null) return
        terms.push(term)
      }
    } catch {
      // The terms before the failing one stay.
    }
  }

  /**
   * Both objects share the array until one is computed anew. That is harmless to the other,
   * because positionne puts a new array in place and does not change the old one.
   */
  override setClone(other: Suite<Term>): void {
    super.setClone(other)
    this.valeurs = other.valeurs
  }

  /**
   * Ranks begin at 0: with ten terms, 9 is the last and 10 fails. A rank that is not whole after
   * asWhole, such as 2.5, fails too; nothing is interpolated.
   */
  protected terme(rank: number): Term {
    const n = asWhole(rank)
    if (!this.existe || !Number.isInteger(n) || n < 0 || n >= this.valeurs.length)
      throw calculationFailure
    return this.valeurs[n]
  }
}

/** u(n+1) = f(u(n)). */
export class CSuiteRec extends Suite<number> {
  static override readonly className: string = 'CSuiteRec'
  static override readonly record = fields<CSuiteRec>(f => [
    f.value('nombreTermes', CValeur),
    f.value('premierTerme', CValeur),
    f.ref('fonctionAssociee', 'CCalcul'),
  ])

  nombreTermes = new CValeur(this.listeProprietaire, 1)
  premierTerme = new CValeur(this.listeProprietaire, 0)
  fonctionAssociee!: CFonc

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteReelle
  }

  protected override donnes(): readonly CValeur[] {
    return [this.premierTerme]
  }

  protected override initial(k: number): number {
    // Goes through donnes(), so a subclass with more given terms need not override this.
    return this.donnes()[k].rendValeur()
  }

  /** What the function takes to give term k. */
  protected precedents(k: number, terms: readonly number[]): readonly number[] {
    return [terms[k - 1]]
  }

  protected override suivant(calcul: CCb, k: number, terms: readonly number[]): number | null {
    // Asked with false, so the function does not draw anew here; whether draws are new was settled
    // when the sequence was computed. NaN and infinite results become null, which ends the
    // sequence.
    const term = calcul.resultatFonction(false, this.precedents(k, terms))
    return Number.isFinite(term) ? term : null
  }

  /**
   * The random flag has no effect, since the term is already stored: reading u(3) twice gives the
   * same number even for a random walk.
   */
  override rendValeurFonction(_random: boolean, n: number): number {
    return this.terme(n)
  }

  override rendValeurFonctionComplexe(
    _random: boolean,
    z: ComplexNumber,
    out: ComplexNumber,
  ): void {
    // A rank has to be real, so u(1+i) fails. It is not cut down to its real part.
    if (z.y !== 0) throw calculationFailure
    out.set(this.terme(z.x), 0)
  }
}

/** u(n+1) = f(n, u(n)). */
export class CSuiteRec2 extends CSuiteRec {
  static override readonly className = 'CSuiteRec2'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteReelle2
  }

  protected override precedents(k: number, terms: readonly number[]): readonly number[] {
    // The function gets the rank of the term it starts from, not of the one it gives: for term 1
    // that is n = 0.
    return [k - 1, terms[k - 1]]
  }
}

/** u(n+2) = f(n, u(n+1), u(n)). */
export class CSuiteRec3 extends CSuiteRec {
  static override readonly className = 'CSuiteRec3'
  static override readonly record = fields<CSuiteRec3>(f => [f.value('deuxiemeTerme', CValeur)])

  deuxiemeTerme = new CValeur(this.listeProprietaire, 0)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteReelle3
  }

  protected override donnes(): readonly CValeur[] {
    // Two given terms, so the base class asks for a count of at least 2 and starts the function at
    // term 2.
    return [this.premierTerme, this.deuxiemeTerme]
  }

  protected override precedents(k: number, terms: readonly number[]): readonly number[] {
    // The later term comes before the earlier one. For n+u-v with the given terms 1 and 5, term 2
    // gets (0, 5, 1) and is 4.
    return [k - 2, terms[k - 1], terms[k - 2]]
  }
}

// The same over complex numbers

export class CSuiteRecComplexe extends Suite<ComplexNumber> {
  static override readonly className: string = 'CSuiteRecComplexe'
  static override readonly record = fields<CSuiteRecComplexe>(f => [
    f.value('nombreTermes', CValeur),
    f.value('premierTerme', CValeurComp),
    f.ref('fonctionAssociee', 'CCalcul'),
  ])

  nombreTermes = new CValeur(this.listeProprietaire, 1)
  premierTerme = new CValeurComp(this.listeProprietaire, 0)
  fonctionAssociee!: CFonc

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteComplexe
  }

  protected override donnes(): readonly CValeurComp[] {
    return [this.premierTerme]
  }

  protected override initial(k: number): ComplexNumber {
    // A new object for each term: the value is written into it and it is then kept in the list, so
    // one object used again would make all terms alike.
    const term = new ComplexNumber()
    this.donnes()[k].rendValeurComplexe(term)
    return term
  }

  protected precedents(k: number, terms: readonly ComplexNumber[]): readonly ComplexNumber[] {
    return [terms[k - 1]]
  }

  protected override suivant(
    calcul: CCb,
    k: number,
    terms: readonly ComplexNumber[],
  ): ComplexNumber | null {
    const term = new ComplexNumber()
    calcul.compte(complexWork)
    calcul.resultatFonctionComplexe(false, this.precedents(k, terms), term)
    // The function fills term, which nothing else holds yet, so a result that is not finite can
    // simply be dropped.
    return term.isNanOrInfinite() ? null : term
  }

  override rendValeurFonctionComplexe(
    _random: boolean,
    z: ComplexNumber,
    out: ComplexNumber,
  ): void {
    if (z.y !== 0) throw calculationFailure
    const { x, y } = this.terme(z.x)
    // Copies the two parts into out, so a caller that goes on calculating with out does not change
    // the stored term.
    out.set(x, y)
  }
}

export class CSuiteRecComplexe2 extends CSuiteRecComplexe {
  static override readonly className = 'CSuiteRecComplexe2'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteComplexe2
  }

  protected override precedents(k: number, terms: readonly ComplexNumber[]) {
    // The rank is wrapped as a complex number because the function takes all its arguments in that
    // form; as in the real case, it is 0 for term 1.
    return [new ComplexNumber(k - 1), terms[k - 1]]
  }
}

export class CSuiteRecComplexe3 extends CSuiteRecComplexe {
  static override readonly className = 'CSuiteRecComplexe3'
  static override readonly record = fields<CSuiteRecComplexe3>(f => [
    f.value('deuxiemeTerme', CValeurComp),
  ])

  deuxiemeTerme = new CValeurComp(this.listeProprietaire, 0)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NSuiteRecurrenteComplexe3
  }

  protected override donnes(): readonly CValeurComp[] {
    return [this.premierTerme, this.deuxiemeTerme]
  }

  protected override precedents(k: number, terms: readonly ComplexNumber[]) {
    // Same order as over the real numbers: rank, later term, earlier term. Term 2 gets rank 0, the
    // second given term and then the first.
    return [new ComplexNumber(k - 2), terms[k - 1], terms[k - 2]]
  }
}
