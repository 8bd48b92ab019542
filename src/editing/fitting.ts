import { Matrix, pseudoInverse } from 'ml-matrix'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { Gaps } from './coincidence'
import { placeOf, putAt, spansOf } from './freedom'

const mostSteps = 30
const mostHalvings = 6

const sizeOf = (gaps: Gaps) => Math.hypot(...gaps)

/**
 * Moves some objects until nothing is left of gaps that depend on them, by Newton's method; false where
 * that leads nowhere. `measure` gives the gaps as the objects stand, and null where there is nothing to measure.
 */
export function closeGaps(
  objects: readonly CElementBase[],
  size: number,
  tolerance: number,
  measure: () => Gaps | null,
): boolean {
  const spans = objects.flatMap(object => spansOf(object, size))
  const read = () => objects.flatMap(placeOf)
  const gapsAt = (numbers: readonly number[]) => {
    let k = 0
    for (const object of objects) {
      const count = placeOf(object).length
      putAt(object, numbers.slice(k, k + count))
      k += count
    }
    return measure()
  }
  let gaps = measure()
  if (objects.length === 0) return gaps?.every(gap => Math.abs(gap) < tolerance) === true
  for (let n = 0; gaps !== null && n < mostSteps; n++) {
    if (gaps.every(gap => Math.abs(gap) < tolerance)) return true
    const [here, now]: [readonly number[], Gaps] = [read(), gaps]
    const slopes = spans.map((span, k) => {
      const there = gapsAt(here.map((number, i) => (i === k ? number + 1e-6 * span : number)))
      return now.map((gap, i) => (there === null ? 0 : (there[i] - gap) * 1e6))
    })
    const moves = pseudoInverse(new Matrix(slopes).transpose(), 1e-6).mmul(
      Matrix.columnVector([...now]),
    )
    gaps = null
    for (let part = 1; gaps === null && part > 2 ** -mostHalvings; part /= 2) {
      const there = gapsAt(here.map((number, k) => number - part * moves.get(k, 0) * spans[k]))
      if (there !== null && sizeOf(there) < 0.9 * sizeOf(now)) gaps = there
    }
  }
  return false
}
