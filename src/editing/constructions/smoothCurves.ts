/*
 * Builds a curve of cubic pieces from a frame, n slopes and n points, for n from 2 to 10. Each
 * point gives a row of the matrix M: abscissa, ordinate, slope. The variable u picks the piece k
 * and the place t in it, and the traced point follows from these.
 */
import { CMatrice } from '../../calculation/objects/matrices'
import { CLieuParVariable } from '../../objects/display/loci'
import type { CPt } from '../../objects/geometry/points'
import { construction } from './construction'
import { running } from './pieces'
import { aFrame, aNumber, aPoint } from './sources'

/**
 * A smooth curve through n points with a slope at each. Nothing divides: it holds when points stand
 * above one another or change places.
 */
export function courbeAvecTgte(n: number) {
  const slopes = Array.from({ length: n }, (_, k) => `m${k + 1}`)
  const sources = [...slopes.map(aNumber), ...slopes.map(() => aPoint)]
  return construction(`CourbeAvecTgte${n}`, [aFrame, ...sources], (b, rep, ...given) => {
    const points = given.slice(n) as CPt[]
    const tabVal = points.map((point, k) => {
      b.coordinates(rep, point, `x${k}`, `y${k}`)
      return [`x${k}`, `y${k}`, slopes[k]].map(name => b.value(name))
    })
    b.add(CMatrice, { nomCalcul: 'M', tabVal })
    const variableGeneratrice = running(b, 'u', n - 1)
    // The minimum keeps the end of the curve in the last piece. With n = 3 and u = 2, k is 2 and t
    // is 1, which is the third point; k = 3 would read a fourth row.
    b.calculation('k', `min(intgr(u),${n - 2})+1`)
    b.calculation('t', 'u+1-k')
    b.calculation('h', 'M(k+1,1)-M(k,1)')
    const from = '(1-t)^2*(1+2*t)*M(k,2)+t^2*(3-2*t)*M(k+1,2)'
    // Zero at t = 0 and t = 1, so the points stay on the curve. The factor h turns slopes in x
    // into slopes in t.
    const bent = 't*(1-t)*h*((1-t)*M(k,3)-t*M(k+1,3))'
    const pointATracer = b.at(rep, 'M(k,1)+t*h', `${from}+${bent}`)
    const curve = b.add(CLieuParVariable, {
      pointATracer,
      variableGeneratrice,
      nombreDePoints: 1000,
      gestionDiscontinuite: false,
    })
    return { curve }
  })
}

export const courbesAvecTgte = Array.from({ length: 9 }, (_, k) => courbeAvecTgte(k + 2))
