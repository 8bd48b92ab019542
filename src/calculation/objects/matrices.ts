/*
 * Holds the matrices that formulas can use: given term by term, drawn at random, made of prime
 * factors, following one formula, or resulting from a matrix calculation. All but the last keep
 * their terms in a shared field, `mat`, which `positionne` fills once the inputs have been
 * positioned and found valid; the last keeps a result that can also be one number. When a matrix
 * cannot be made `existe` turns false, and `mat` may still hold former terms. The LaTeX output
 * goes through common helpers, with decimals or with fractions.
 */
import { Matrix } from 'ml-matrix'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import {
  approxFraction,
  asWhole,
  formatNumber,
  numberToLatex,
  primeFactors,
} from '../../kernel/base/numbers'
import { inputStreamError } from '../../kernel/base/stream'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { type FormulaLanguage, MatrixCalcParser } from '../language/CalcParser'
import type { CCb, MatrixValue } from '../tree/CCb'
import { countTerms, mostTerms } from '../tree/matrixArithmetic'
import { termByTerm } from '../tree/randomDraws'
import { CCalcul } from './CCalcul'
import { CCalculAncetre, type CValDyn } from './CValDyn'
import { CValeur } from './CValeur'

const isCount = (x: number) => Number.isInteger(x) && x >= 1

/** Writing a term takes as long as reckoning with so many. */
const writtenTerm = 300

function latex(value: MatrixValue, cell: (x: number) => string): string {
  if (typeof value === 'number') return cell(value)
  countTerms(value, writtenTerm)
  const rows = value.to2DArray().map(row => row.map(cell).join(' & '))
  return `\\begin{matrix}${rows.join('\\\\')}\\end{matrix}`
}

/** Terms with a decimal comma where the figure has one. */
const decimal =
  ({ decimalDot }: CListeObjets, decimals: number) =>
  (x: number): string =>
    numberToLatex(formatNumber(x, decimals, decimalDot))

function exactly(x: number): string {
  if (Number.isInteger(x)) return String(x)
  // Comes after the whole numbers and before the fractions, so that what rounding leaves of 0,
  // such as 1e-15, is written as 0.
  if (Math.abs(x) < 1e-12) return '0'
  const [p, q] = approxFraction(x)
  return q === 1 ? String(p) : `\\frac{${p}}{${q}}`
}

/** Base of the matrices that hold their terms. */
abstract class MatriceBase extends CCalculAncetre {
  /**
   * Has 0 rows until there is a first value. Replace it as a whole and do not write to it
   * afterwards, because clones share it.
   */
  mat: Matrix = new Matrix(0, 0)

  get n(): number {
    return this.mat.rows
  }

  get p(): number {
    return this.mat.columns
  }

  override nombreVariables(): number {
    return 2
  }

  override estMatrice(): boolean {
    return true
  }

  override rendValeurMat(): MatrixValue {
    return this.mat
  }

  latexMat(decimals: number): string {
    return latex(this.mat, decimal(this.listeProprietaire, decimals))
  }

  latexMatFrac(): string {
    return latex(this.mat, exactly)
  }

  override setClone(other: MatriceBase): void {
    super.setClone(other)
    this.mat = other.mat
  }
}

/** A matrix given term by term. */
export class CMatrice extends MatriceBase {
  static override readonly className = 'CMatrice'
  static override readonly record = fields<CMatrice>(f => [
    f.custom({
      name: 'tabVal',
      read(matrix, stream, list) {
        const [rows, columns] = [stream.readInt(), stream.readInt()]
        // Checked before a term is built: counts beyond what the stream still holds are refused
        // instead of filling memory.
        if (!isCount(rows) || !isCount(columns) || rows * columns > stream.remaining())
          throw new Error(inputStreamError)
        matrix.tabVal = Array.from({ length: rows }, () =>
          Array.from({ length: columns }, () => {
            const term = new CValeur(list)
            term.read(stream, list)
            return term
          }),
        )
      },
      write(matrix, stream, list) {
        stream.writeInt(matrix.tabVal.length)
        stream.writeInt(matrix.tabVal[0].length)
        for (const term of matrix.tabVal.flat()) term.write(stream, list)
      },
      copy(from, to, source, target) {
        to.tabVal = from.tabVal.map(row => row.map(term => term.getClone(source, target)))
      },
      antecedents: matrix => matrix.tabVal.flat(),
    }),
  ])

  tabVal: readonly (readonly CValeur[])[] = []

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMatrice
  }

  override positionne(infoRandom: boolean): void {
    const terms = this.tabVal.flat()
    for (const term of terms) term.positionne(infoRandom)
    // One missing term is enough to make the matrix missing; `mat` then keeps its former terms.
    this.existe = terms.every(term => term.existe)
    if (this.existe)
      this.mat = new Matrix(this.tabVal.map(row => row.map(term => term.rendValeur())))
  }

  override positionneFull(infoRandom: boolean): void {
    // A constant term that has been evaluated once is skipped by its own `positionne`; clearing
    // the flag forces it to be reckoned again.
    for (const term of this.tabVal.flat()) term.dejaPositionne = false
    this.positionne(infoRandom)
  }

  override latexMat(): string {
    return super.latexMat(12)
  }
}

/** Keeps negative whole numbers in the unsigned integers of the stream. */
const randomOffset = 32767
/** Stored in the place of each value while nothing has been drawn. */
const notDrawn = -1

/** Random whole numbers, none twice before each of them has come once. */
export class CMatriceAleat extends MatriceBase {
  static override readonly className = 'CMatriceAleat'
  static override readonly leastVersion = 3
  static override readonly record = fields<CMatriceAleat>(f => [
    f.int('lignes'),
    f.int('colonnes'),
    f.value('min', CValeur),
    f.value('max', CValeur),
    f.custom({
      name: 'mat',
      read(matrix, stream) {
        const { lignes, colonnes } = matrix
        if (!isCount(lignes) || !isCount(colonnes) || lignes * colonnes > mostTerms)
          throw new Error(inputStreamError)
        // Such data hold no drawn values; `mat` stays empty and the next valid `positionne` draws
        // them.
        if (matrix.nVersion < 2) return
        // Version 2 holds the values as they are, version 3 shifts them: -5 is stored as 32762 and
        // comes back as -5.
        const offset = matrix.nVersion < 3 ? 0 : randomOffset
        const rows = Array.from({ length: lignes }, () =>
          Array.from({ length: colonnes }, () => stream.readInt() - offset),
        )
        // With the shift the mark -1 reads as -1 - 32767 = -32768, which no drawn value can be.
        // This test must precede the range check, which would refuse it as an error.
        if (rows[0][0] === notDrawn - randomOffset) return
        if (rows.flat().some(value => Math.abs(value) > randomOffset))
          throw new Error(inputStreamError)
        matrix.mat = new Matrix(rows)
      },
      write(matrix, stream) {
        const { mat, lignes, colonnes } = matrix
        // An empty `mat` still writes one mark for each place, because `read` expects as many
        // integers as there are terms.
        for (let i = 0; i < lignes; i++)
          for (let j = 0; j < colonnes; j++)
            stream.writeInt(mat.rows === 0 ? notDrawn : mat.get(i, j) + randomOffset)
      },
      copy(from, to) {
        to.mat = from.mat
      },
    }),
  ])

  lignes = 1
  colonnes = 1
  min = new CValeur(this.listeProprietaire, 0)
  max = new CValeur(this.listeProprietaire, 1)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMatriceAleat
  }

  override positionne(infoRandom: boolean): void {
    this.min.positionne(infoRandom)
    this.max.positionne(infoRandom)
    const [low, high] = [this.min, this.max].map(value => asWhole(value.rendValeur()))
    // A width of at most 1000 keeps the pool of `tire` to 1001 numbers, and the last condition
    // keeps both bounds between -32767 and 32767, the range that `read` accepts.
    this.existe =
      this.min.existe &&
      this.max.existe &&
      Number.isInteger(low) &&
      Number.isInteger(high) &&
      low < high &&
      high - low <= 1000 &&
      Math.max(-low, high) <= randomOffset
    // Draws just once: later calls keep the numbers, even with other bounds, until `nouveauTirage`
    // empties `mat`.
    if (this.existe && this.mat.rows === 0) this.tire(low, high)
  }

  override nouveauTirage(): void {
    super.nouveauTirage()
    this.mat = new Matrix(0, 0)
  }

  /**
   * Takes numbers out of a pool and refills it when it is empty. With bounds 1 and 3 a matrix of 2
   * by 2 gets 1, 2 and 3 in some order, then a fourth number from a new pool.
   */
  private tire(low: number, high: number): void {
    let pool: number[] = []
    const draw = () => {
      if (pool.length === 0) pool = Array.from({ length: high - low + 1 }, (_, k) => low + k)
      return pool.splice(Math.floor(Math.random() * pool.length), 1)[0]
    }
    this.mat = new Matrix(
      Array.from({ length: this.lignes }, () => Array.from({ length: this.colonnes }, draw)),
    )
  }
}

/** The prime factors of a number in the first column, their exponents in the second. */
export class CMatriceDecomp extends MatriceBase {
  static override readonly className = 'CMatriceDecomp'
  static override readonly record = fields<CMatriceDecomp>(f => [f.ref('nb', 'CValDyn')])

  nb!: CValDyn

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMatriceDecomp
  }

  override positionne(): void {
    const whole = asWhole(this.nb.rendValeur())
    // Starts at 2, as 1 has no prime factor and would leave no row; the upper bound limits the
    // work of factoring.
    this.existe = this.nb.existe && Number.isInteger(whole) && whole >= 2 && whole <= 1e7
    if (!this.existe) return
    const [primes, exponents] = primeFactors(whole)
    // 12 gives the primes 2 and 3 with the exponents 2 and 1, thus the rows (2, 2) and (3, 1).
    this.mat = new Matrix(primes.map((prime, k) => [prime, exponents[k]]))
  }
}

/** A matrix whose terms follow one formula of their row and column. */
export class CMatriceParForm extends MatriceBase {
  static override readonly className = 'CMatriceParForm'
  static override readonly leastVersion = 2
  static override readonly record = fields<CMatriceParForm>(f => [
    f.custom({
      name: 'nbrow',
      read(matrix, stream, list) {
        // Before version 2 the sizes are plain integers, which become constants here; from then on
        // they are formulas.
        if (matrix.nVersion < 2) {
          matrix.nbrow = new CValeur(list, stream.readInt())
          matrix.nbcol = new CValeur(list, stream.readInt())
          return
        }
        for (const name of ['nbrow', 'nbcol'] as const) {
          matrix[name] = new CValeur(list)
          matrix[name].read(stream, list)
        }
      },
      write(matrix, stream, list) {
        matrix.nbrow.write(stream, list)
        matrix.nbcol.write(stream, list)
      },
      copy(from, to, source, target) {
        to.nbrow = from.nbrow.getClone(source, target)
        to.nbcol = from.nbcol.getClone(source, target)
      },
      antecedents: matrix => [matrix.nbrow, matrix.nbcol],
    }),
    f.framed('calcul'),
  ])

  nbrow = new CValeur(this.listeProprietaire, 1)
  nbcol = new CValeur(this.listeProprietaire, 1)

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NMatriceParForm
  }

  override variableFormelle(): readonly string[] {
    // The order must match the arguments given to the formula in `positionne`, row first.
    return ['i', 'j']
  }

  override positionne(infoRandom: boolean): void {
    const { nbrow, nbcol, calcul } = this
    nbrow.positionne(infoRandom)
    nbcol.positionne(infoRandom)
    const [rows, columns] = [nbrow, nbcol].map(value => asWhole(value.rendValeur()))
    this.existe =
      nbrow.existe &&
      nbcol.existe &&
      isCount(rows) &&
      isCount(columns) &&
      rows * columns <= mostTerms &&
      (calcul?.existePourFonc() ?? false)
    if (!this.existe || calcul === null) return
    // Filled apart from `mat`, so that a failure half-way or an infinite term leaves the former
    // matrix whole.
    const result = Matrix.zeros(rows, columns)
    const list = this.listeProprietaire
    list.initialiseNombreIterations()
    try {
      termByTerm([0, rows * columns - 1, 1], k => {
        // The count of iterations starts afresh for each term, so that those of earlier terms do
        // not add up in a large matrix.
        list.nombreIterations = 0
        // k runs through the terms row by row: with 3 columns k = 4 gives i = 1 and j = 1, and the
        // formula gets 2 and 2, as it counts from 1.
        const [i, j] = [Math.floor(k / columns), k % columns]
        result.set(i, j, calcul.resultatFonction(infoRandom, [i + 1, j + 1]))
      })
    } catch {
      this.existe = false
      return
    }
    this.existe = result.to1DArray().every(Number.isFinite)
    if (this.existe) this.mat = result
  }
}

/** The result of a matrix formula, a matrix or one number. */
export class CCalcMat extends CCalcul {
  static override readonly className = 'CCalcMat'

  resultat: MatrixValue = 0

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NCalculMat
  }

  protected override langue(): FormulaLanguage {
    return MatrixCalcParser
  }

  override estMatrice(): boolean {
    return true
  }

  override rendValeurMat(): MatrixValue {
    return this.resultat
  }

  override rendValeur(): number {
    // A matrix has no single number to give; 0 takes its place and does not mean that the result
    // is 0.
    return typeof this.resultat === 'number' ? this.resultat : 0
  }

  protected override evalue(calcul: CCb, infoRandom: boolean): boolean {
    const result = calcul.resultatMat(infoRandom)
    const terms = typeof result === 'number' ? [result] : result.to1DArray()
    const finite = terms.every(Number.isFinite)
    this.resultat = finite ? result : 0
    return finite
  }

  protected override oublie(): void {
    this.resultat = 0
  }

  override setClone(other: CCalcMat): void {
    super.setClone(other)
    this.resultat = other.resultat
  }

  latexMat(decimals: number): string {
    return latex(this.resultat, decimal(this.listeProprietaire, decimals))
  }

  latexMatFrac(): string {
    return latex(this.resultat, exactly)
  }
}
