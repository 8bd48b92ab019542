import { demiDt, dtAB, dtBis, dtMed, dtPar, dtPer, seg, vect } from '../../tools/lineTools'
import { milieu } from '../../tools/pointTools'
import { line, type Operation, op, point } from '../operation'

const stroke = 'color lineStyle thickness'
const named = { nameForLine: true }

/** Points and lines from others. */
export const lineOperations = {
  addMidpoint: op('a b', point, (w, { a, b }) => milieu.make(w, a, b)),
  addLineAB: op('a b', line, (w, { a, b }) => dtAB.make(w, a, b), named),
  addLinePar: op('a d', line, (w, { a, d }) => dtPar.make(w, a, d), named),
  addLinePerp: op('a d', line, (w, { a, d }) => dtPer.make(w, a, d), named),
  addLineMedAB: op('a b', line, (w, { a, b }) => dtMed.make(w, a, b), named),
  addLineBisAOB: op('a o b', line, (w, { a, o, b }) => dtBis.make(w, a, o, b), named),
  addSegment: op('a b', stroke, (w, { a, b }) => seg.make(w, a, b)),
  addVector: op('a b', stroke, (w, { a, b }) => vect.make(w, a, b)),
  addRay: op('o a', stroke, (w, { o, a }) => demiDt.make(w, o, a)),
} satisfies Record<string, Operation>
