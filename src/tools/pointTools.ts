/*
 * Makes the tools for a free point, a middle, the centres of a triangle and a circle, and a point
 * on a line. The ones that start from picked objects and need no pointer position are rows for
 * sequence: make gives the result, preview shows it with helper lines on the way, and complete
 * adds what may go with it. The two that use the place of a press write out run themselves.
 */
import { StrokeStyle } from '../kernel/base/colors'
import { create } from '../kernel/model/record'
import { CCentreCercle, CCentreGravite, CMilieu } from '../objects/geometry/derivedPoints'
import type { CPt } from '../objects/geometry/points'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment } from '../objects/geometry/segments'
import { aCircle, aPoint } from './kinds'
import { aCarrier, pointOn } from './linkedPoint'
import { unusedSegmentMark } from './markTools'
import { sequence, type Workshop } from './sequence'
import type { Tool } from './Tool'

export const ptLib: Tool = {
  name: 'PtLib',
  id: 32779,
  level: 0,
  at: ['Points', 1],
  styles: ['point'],
  async run(run) {
    // The point is created after the press has been awaited, from the coordinates it gave.
    run.add(run.styles.newPoint(await run.place('indPtLib')))
    run.commit()
  },
}

/** A dotted black line, for what only leads to the result. */
export const thin = ({ list }: Workshop) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1),
})

const segment = (w: Workshop, point1: CPt, point2: CPt) =>
  create(CSegment, w.list, { ...thin(w), point1, point2, nomMasque: true })

/**
 * A hidden middle, for the feet of the medians. The middle tool makes its own, since there the
 * point itself is the result and must show.
 */
const middle = ({ list }: Workshop, point1: CPt, point2: CPt) =>
  create(CMilieu, list, { point1, point2, masque: true })

export const milieu = sequence({
  name: 'Milieu',
  id: 32781,
  level: 0,
  at: ['Points', 4],
  styles: ['point'],
  completeStyles: ['line', 'segmentMark'],
  pick: [
    [aPoint, 'ind2Pt1'],
    [aPoint, 'ind2Pt2'],
  ],
  make: ({ list, styles }, point1, point2) =>
    create(CMilieu, list, { ...styles.point(), point1, point2 }),
  // The two halves are drawn separately, both ending at the centre, which therefore has to come
  // first in the list.
  preview(w, a, b) {
    const centre = create(CMilieu, w.list, { ...w.styles.point(), point1: a, point2: b })
    return [centre, segment(w, a, centre), segment(w, centre, b)]
  },
  complete(run, centre, a, b) {
    const { list, styles } = run
    const motif = unusedSegmentMark(run)
    // The halves exist to carry the equal marks and stay hidden. When no mark is left unused, the
    // list is empty and neither halves nor marks are made.
    const halves = (motif === undefined ? [] : [a, b]).map(point1 =>
      run.add(create(CSegment, list, { ...styles.line(), point1, point2: centre, masque: true })),
    )
    for (const segmentAssocie of halves)
      run.add(create(CMarqueSegment, list, { ...styles.mark(2), segmentAssocie, motif }))
    // The whole segment does not depend on the marks: it is requested even if motif is undefined.
    // It is the visible line over the two hidden halves.
    run.addMissing(create(CSegment, list, { ...styles.line(), point1: a, point2: b }))
  },
})

export const centreGrav = sequence({
  name: 'CentreGrav',
  id: 33063,
  level: 2,
  at: ['Points', 9],
  styles: ['point'],
  pick: [
    [aPoint, 'ind2Pt1'],
    [aPoint, 'ind2Pt2'],
    [aPoint, 'ind3Pt3'],
  ],
  make: ({ list, styles }, point1, point2, point3) =>
    create(CCentreGravite, list, { ...styles.point(), point1, point2, point3 }),
  preview(w, a, b, c) {
    // Each row holds the two ends of a side and then the vertex facing it, so the medians come
    // from going round the triangle once.
    const sides: readonly (readonly [CPt, CPt, CPt])[] = [
      [a, b, c],
      [b, c, a],
      [c, a, b],
    ]
    // A side gives three objects: its middle, the side and the median to that middle. That makes
    // nine, with the centre of gravity added last.
    const medians = sides.flatMap(([p, q, opposite]) => {
      const centre = middle(w, p, q)
      return [centre, segment(w, p, q), segment(w, opposite, centre)]
    })
    const definition = { ...w.styles.point(), point1: a, point2: b, point3: c }
    return [...medians, create(CCentreGravite, w.list, definition)]
  },
})

export const centreCercle = sequence({
  name: 'CentreCercle',
  id: 33155,
  level: 2,
  at: ['Points', 22],
  styles: ['point'],
  once: true,
  pick: [[aCircle, 'indCer']],
  make({ list, styles }, cercleAssocie): CPt {
    // The type of the picked circle does not promise a centre, so o is read as optional.
    const { o } = cercleAssocie as { readonly o?: CPt }
    // A visible centre is returned itself instead of a second point on top of it. If o is missing
    // or hidden, the comparison fails and a new point is created.
    if (o?.masque === false) return o
    return create(CCentreCercle, list, { ...styles.point(), cercleAssocie })
  },
})

/** The point is put where its line was pressed. */
export const ptLie: Tool = {
  name: 'PtLie',
  id: 32800,
  level: 0,
  at: ['Points', 3],
  styles: ['point'],
  async run(run) {
    const object = await run.pick(aCarrier, { hint: 'indPtLie' })
    // lastPointer is read after the pick has ended, so it holds the place of that press and not an
    // earlier one.
    await run.addNew(pointOn(run, object, run.app.lastPointer, run.app.dimf))
    run.commit()
  },
}
