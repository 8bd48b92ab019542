import * as matrices from 'ml-matrix'
import { spendWork } from '../../kernel/model/work'
import { echec } from './failure'

type Matrix = matrices.Matrix

/** Most terms of a matrix: more would hold up the page. */
export const mostTerms = 100_000

/** To be called before so many terms are worked out, each from some numbers. */
export function countTerms({ rows, columns }: Matrix, numbers = 1): void {
  // Inside a matrix, numbers are multiplied and added ten times faster than in a formula.
  if (!spendWork(rows * columns * (1 + numbers / 10))) echec()
}

/** A column by a row can give far more terms than both have. */
export function multiply(a: Matrix, b: Matrix): Matrix {
  if (a.columns !== b.rows || a.rows * b.columns > mostTerms) echec()
  countTerms(a, b.columns)
  return a.mmul(b)
}

/**
 * From here on a determinant is 0 but for the rounding of the terms: that of [[0.5, 1.1], [3, 6.6]] is
 * not. Singular matrices with decimals reach 3e15, and the most delicate that have an inverse 1e14.
 */
const mostSensitive = 1e15

/** Rows up to which delicate matrices of whole numbers are computed without rounding. */
const mostExactRows = 20

interface Inversion {
  readonly determinant: number
  readonly inverse: Matrix
}

/** Null where there is no inverse: then the determinant is 0. */
function inversion(a: Matrix): Inversion | null {
  if (a.rows !== a.columns) echec()
  countTerms(a, 3 * a.rows)
  const isWhole = a.to1DArray().every(Number.isSafeInteger)
  const lu = new matrices.LuDecomposition(a)
  if (!lu.isSingular()) {
    const inverse = lu.solve(matrices.Matrix.eye(a.rows))
    // By how many times the determinant changes more than the terms.
    let sensitivity = 0
    for (let i = 0; i < a.rows; i++)
      for (let j = 0; j < a.rows; j++) sensitivity += Math.abs(a.get(i, j) * inverse.get(j, i))
    if (sensitivity < mostSensitive) {
      const determinant = matrices.determinant(a)
      // Rounding is far below a half then.
      const isCertain = isWhole && sensitivity * Math.abs(determinant) < 1e14
      return { determinant: isCertain ? Math.round(determinant) : determinant, inverse }
    }
  }
  return isWhole && a.rows <= mostExactRows ? exactInversion(a) : null
}

/** By Bareiss’s elimination, in which every division comes out even. */
function exactInversion(a: Matrix): Inversion | null {
  countTerms(a, 10 * a.rows ** 2)
  const rows = a
    .to2DArray()
    .map((row, i) => [...row, ...row.map((_, j) => (i === j ? 1 : 0))].map(BigInt))
  let divisor = 1n
  let sign = 1
  for (let k = 0; k < rows.length; k++) {
    const found = rows.findIndex((row, i) => i >= k && row[k] !== 0n)
    if (found === -1) return null
    if (found !== k) sign = -sign
    const [pivot, other] = [rows[found], rows[k]]
    rows[found] = other
    rows[k] = pivot
    for (const [i, row] of rows.entries())
      if (i !== k) rows[i] = row.map((x, j) => (x * pivot[k] - row[k] * pivot[j]) / divisor)
    divisor = pivot[k]
  }
  const inverse = rows.map(row => row.slice(rows.length).map(x => Number(x) / Number(divisor)))
  return { determinant: sign * Number(divisor), inverse: new matrices.Matrix(inverse) }
}

export function determinant(a: Matrix): number {
  return inversion(a)?.determinant ?? 0
}

export function inverse(a: Matrix): Matrix {
  return inversion(a)?.inverse ?? echec()
}
