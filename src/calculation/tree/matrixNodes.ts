/*
 * Reads matrices from within formulas: one node picks a term by its place, the other gives a
 * determinant or a dimension. Real and matrix formulas share the same steps for a term: the two
 * indices are worked out first, then checked against the size that the matrix has at that moment.
 * Both nodes also accept a plain number where a matrix is expected.
 */
import { asWhole } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CValDyn } from '../objects/CValDyn'
import {
  CCb,
  type ComplexValues,
  type Evaluator,
  type MatrixValue,
  type Names,
  type Values,
} from './CCb'
import type { ComplexNumber } from './ComplexNumber'
import { NodeCodes } from './codes'
import { echec } from './failure'
import { CFonction } from './functions1'
import { determinant } from './matrixArithmetic'

/**
 * With a count of 2, the places are 1 and 2; 0, 3 and 1.5 are none.
 */
const isPlace = (k: number, count: number) => Number.isInteger(k) && k >= 1 && k <= count

/** A term of a matrix, by row and column from 1. */
export class CTermMat extends CCb {
  static override readonly className = 'CTermMat'
  static override readonly record = fields<CTermMat>(f => [
    f.ref('mat', 'CValDyn'),
    f.framed('operande1'),
    f.framed('operande2'),
  ])

  mat: CValDyn
  operande1: CCb
  operande2: CCb

  constructor(list: CListeObjets, operande1?: CCb, operande2?: CCb, mat?: CValDyn) {
    super(list)
    this.mat = mat as CValDyn
    this.operande1 = operande1 as CCb
    this.operande2 = operande2 as CCb
  }

  override nature(): number {
    return NodeCodes.natTermMat
  }

  /**
   * The matrix is an object referred to, not an operand, so it is reported here and avecOperandes
   * passes the same one on.
   */
  protected override objetsReferes(): readonly CValDyn[] {
    return [this.mat]
  }

  override operandes(): readonly CCb[] {
    return [this.operande1, this.operande2]
  }

  override avecOperandes([row, column]: readonly CCb[]): CCb {
    return new CTermMat(this.listeProprietaire, row, column, this.mat)
  }

  private terme(row: MatrixValue, column: MatrixValue): number {
    // An index that is itself a matrix fails, as in A(B,1).
    if (typeof row !== 'number' || typeof column !== 'number') return echec()
    // Asked for at each evaluation, so the term follows the matrix when its value changes.
    const matrix = this.mat.rendValeurMat()
    if (typeof matrix === 'number') return matrix
    const i = asWhole(row)
    const j = asWhole(column)
    if (!isPlace(i, matrix.rows) || !isPlace(j, matrix.columns)) echec()
    // The library counts from 0, formulas from 1: A(2,3) reads row 1 and column 2.
    return matrix.get(i - 1, j - 1)
  }

  protected override compile(): Evaluator {
    const row = this.operande1.evaluateur
    const column = this.operande2.evaluateur
    return (draw, values) => this.terme(row(draw, values), column(draw, values))
  }

  override resultatFonctionComplexe(
    random: boolean,
    values: ComplexValues,
    out: ComplexNumber,
  ): void {
    // A term is a real number, so the imaginary part is 0.
    out.set(
      this.valeurReelle(random, values, () => this.resultat(random)),
      0,
    )
  }

  override resultatMatFonction(random: boolean, values: Values): MatrixValue {
    const row = this.operande1.resultatMatFonction(random, values)
    return this.terme(row, this.operande2.resultatMatFonction(random, values))
  }

  override estConstant(): boolean {
    // Even with fixed indices the term can change along with the matrix.
    return false
  }

  override getCore(): CCb {
    return this
  }

  override chaineCalcul(names: Names = null): string {
    const [row, column] = this.operandes().map(operande => operande.chaineCalculSansPar(names))
    return `${this.mat.getNom()}(${row},${column})`
  }

  override chaineLatex(names: Names = null, small = false): string {
    const [row, column] = this.operandes().map(o => o.chaineLatexSansPar(names, small))
    return `${this.mat.getNom()}(${row},${column})`
  }
}

/** Determinant, number of rows or of columns of a named matrix, as the whole of a real formula. */
export class CFonctionMat extends CFonction {
  static override readonly className = 'CFonctionMat'

  protected override compile(): Evaluator {
    // The values of variables are left aside, since the operand is a named matrix.
    return draw => {
      const matrix = this.operande.resultatMat(draw)
      // A number is its own determinant and has one row and one column.
      if (typeof matrix === 'number') return this.opef === 'deter' ? matrix : 1
      if (this.opef === 'nbrow') return matrix.rows
      if (this.opef === 'nbcol') return matrix.columns
      // Reached only for the determinant, which fails unless the matrix is square. The dimensions
      // have been returned before, so they work for a matrix of 2 by 3.
      return determinant(matrix)
    }
  }

  /**
   * Keeps the copy in this class, and with it the evaluation of the operand as a matrix.
   */
  override avecOperandes([operande]: readonly CCb[]): CCb {
    return new CFonctionMat(this.listeProprietaire, this.opef, operande)
  }
}
