/*
 * Table of the operations that add lines, segments, vectors and rays. Each entry hands `op` the
 * names of its mandatory options, the look options that apply and a function that builds the
 * object from options already read. Nearly all of them delegate to a tool's `make`; only the line
 * given by a point and a number is created here directly.
 */
import { create } from '../../kernel/model/record'
import { CDroiteOm } from '../../objects/geometry/derivedLines'
import {
  demiDt,
  dtAB,
  dtBis,
  dtHor,
  dtMed,
  dtPar,
  dtPer,
  dtVer,
  seg,
  vect,
} from '../../tools/lineTools'
import { line, type Operation, op, stroke } from '../operation'

/**
 * With this flag, the error for a name that is not a string speaks of a line instead of a point.
 */
const named = { nameForLine: true }

export const lineOperations = {
  addLineAB: op('a b', line, (w, { a, b }) => dtAB.make(w, a, b), named),
  addLineHor: op('a', line, (w, { a }) => dtHor.make(w, a), named),
  addLineVer: op('a', line, (w, { a }) => dtVer.make(w, a), named),
  addLinePar: op('a d', line, (w, { a, d }) => dtPar.make(w, a, d), named),
  addLinePerp: op('a d', line, (w, { a, d }) => dtPer.make(w, a, d), named),
  addLineAx: op(
    'a x',
    line,
    ({ list, styles }, { a, x, rep }) => {
      // The flag `frame: 'needed'` fills in the usual frame, but a figure without one leaves `rep`
      // undefined, so that case ends here.
      if (!rep) throw new Error('The figure has no frame')
      return create(CDroiteOm, list, { ...styles.line(), o: a, rep, m: x.value })
    },
    { ...named, frame: 'needed' },
  ),
  addLineMedAB: op('a b', line, (w, { a, b }) => dtMed.make(w, a, b), named),
  addLineBisAOB: op(
    'a o b',
    line,
    (w, { a, o, b }) => Object.assign(dtBis.make(w, a, o, b), { abscisseNom: 0 }),
    named,
  ),
  addSegment: op('a b', stroke, (w, { a, b }) => seg.make(w, a, b)),
  addVector: op('a b', stroke, (w, { a, b }) => vect.make(w, a, b)),
  addRay: op('o a', stroke, (w, { o, a }) => demiDt.make(w, o, a)),
} satisfies Record<string, Operation>
