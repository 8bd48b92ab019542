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

export function determinant(a: Matrix): number {
  if (a.rows !== a.columns) echec()
  countTerms(a, a.rows)
  return matrices.determinant(a)
}

export function inverse(a: Matrix): Matrix {
  if (determinant(a) === 0) echec()
  countTerms(a, 2 * a.rows)
  return matrices.inverse(a)
}
