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

/** The inverse; null where there is none. */
function inverseOrNull(a: Matrix): Matrix | null {
  if (a.rows !== a.columns) echec()
  countTerms(a, 3 * a.rows)
  const lu = new matrices.LuDecomposition(a)
  if (lu.isSingular()) return null
  const result = lu.solve(matrices.Matrix.eye(a.rows))
  // By how many times the determinant changes more than the terms.
  let sensitivity = 0
  for (let i = 0; i < a.rows; i++)
    for (let j = 0; j < a.rows; j++) sensitivity += Math.abs(a.get(i, j) * result.get(j, i))
  return sensitivity < mostSensitive ? result : null
}

export function determinant(a: Matrix): number {
  return inverseOrNull(a) === null ? 0 : matrices.determinant(a)
}

export function inverse(a: Matrix): Matrix {
  return inverseOrNull(a) ?? echec()
}
