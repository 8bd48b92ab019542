import { MatrixCalcParser } from '../../calculation/language/CalcParser'
import { CFonc } from '../../calculation/objects/CCalcul'
import { CCalcMat, CMatriceParForm } from '../../calculation/objects/matrices'
import type { Builder } from '../../objects/Builder'
import { construction } from './construction'
import { aMatrix } from './sources'

/** Most conditions that a polynomial can meet. */
const most = 20

/** A matrix as large as the largest system; beyond `used` its terms are those of the identity. */
function terms(b: Builder, nomCalcul: string, columns: number, formula: string): void {
  const [nbrow, nbcol] = [b.value(String(most)), b.value(String(columns))]
  const calcul = b.formula(formula, ['i', 'j'])
  b.add(CMatriceParForm, { nomCalcul, nbrow, nbcol, calcul })
}

/**
 * The polynomial function of least degree that meets as many conditions as `used` is worth, each a row
 * of a linear system. Powers of (x-centre)/spread instead of x keep its solution exact.
 */
function polynomial(b: Builder, used: string, row: string, result: string): CFonc {
  b.calculation('n', 'nbrow(M)')
  b.calculation('centre', 'somme(M(k,1),k,1,n,1)/n')
  b.calculation('spread', 'sqrt(3*somme((M(k,1)-centre)^2,k,1,n,1)/n)')
  b.calculation('used', used)
  terms(b, 'V', most, `si(i>used,i=j,si(j>used,0,${row}))`)
  terms(b, 'Y', 1, `si(i>used,0,${result})`)
  const calcul = b.formula('V^(-1)*Y', null, MatrixCalcParser)
  b.add(CCalcMat, { nomCalcul: 'C', calcul })
  let formula = `C(${most},1)`
  for (let k = most - 1; k >= 1; k--) formula = `C(${k},1)+(x-centre)/spread*(${formula})`
  return b.add(CFonc, { nomCalcul: 'P', calcul: b.formula(formula, ['x']) })
}

/** Through the points whose coordinates are the rows of M. */
export const polyParCoord = construction('PolyParCoord', [aMatrix('M')], b => ({
  polynomial: polynomial(b, 'n', '((M(i,1)-centre)/spread)^(j-1)', 'M(i,2)'),
}))

/** The same with a slope at each point, given in T. */
export const polyParPtTan = construction('PolyParPtTan', [aMatrix('M'), aMatrix('T')], b => {
  const value = '((M(i,1)-centre)/spread)^(j-1)'
  const slope = 'si(j=1,0,(j-1)*((M(i-n,1)-centre)/spread)^(j-2))'
  return {
    polynomial: polynomial(
      b,
      '2*n',
      `si(i<=n,${value},${slope})`,
      'si(i<=n,M(i,2),spread*T(i-n,1))',
    ),
  }
})
