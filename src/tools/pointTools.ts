import { StrokeStyle } from '../kernel/base/colors'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import type { CCercle } from '../objects/geometry/circles'
import { CCentreCercle, CCentreGravite, CMilieu } from '../objects/geometry/derivedPoints'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import {
  type CPointLie,
  CPointLieCercle,
  CPointLieDroite,
  CPointLieLigne,
} from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import type { CLignePolygonaleAncetre } from '../objects/geometry/polygons'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment } from '../objects/geometry/segments'
import { sequence, type Workshop } from './sequence'
import type { Tool } from './Tool'

const { NTtPoint, NTteDroite, NCercle, NTtCercle, NLigneBrisee, NPolygone } = ObjectNatures

export const ptLib: Tool = {
  name: 'PtLib',
  id: 32779,
  styles: ['point'],
  async run(run) {
    run.add(run.app.styles.newPoint(await run.place('indPtLib')))
    run.commit()
  },
}

/** A dotted black line, for what only leads to the result. */
export const thin = ({ list }: Workshop) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1),
})

const segment = (w: Workshop, point1: CPt, point2: CPt) =>
  create(CSegment, w.list, { ...thin(w), point1, point2, nomMasque: true })

const middle = ({ list }: Workshop, point1: CPt, point2: CPt) =>
  create(CMilieu, list, { point1, point2, masque: true })

export const milieu = sequence<[CPt, CPt]>({
  name: 'Milieu',
  id: 32781,
  styles: ['point'],
  completeStyles: ['line', 'segmentMark'],
  pick: [NTtPoint, NTtPoint],
  hints: ['ind2Pt1', 'ind2Pt2'],
  onlyExisting: true,
  make: ({ list, styles }, point1, point2) =>
    create(CMilieu, list, { ...styles.point(), point1, point2 }),
  preview(w, a, b) {
    const centre = create(CMilieu, w.list, { ...w.styles.point(), point1: a, point2: b })
    return [centre, segment(w, a, centre), segment(w, centre, b)]
  },
  complete(run, centre, a, b) {
    const { list, app } = run
    const halves = [a, b].map(point1 =>
      run.add(
        create(CSegment, list, {
          ...app.styles.line(),
          point1,
          point2: centre as CPt,
          masque: true,
        }),
      ),
    )
    for (const segmentAssocie of halves)
      run.add(
        create(CMarqueSegment, list, {
          ...app.styles.mark(2),
          segmentAssocie,
          motif: app.styles.styleMarqueSegment,
        }),
      )
    run.addMissing(create(CSegment, list, { ...app.styles.line(), point1: a, point2: b }))
  },
})

export const centreGrav = sequence<[CPt, CPt, CPt]>({
  name: 'CentreGrav',
  id: 33063,
  styles: ['point'],
  pick: [NTtPoint, NTtPoint, NTtPoint],
  hints: ['ind2Pt1', 'ind2Pt2', 'ind3Pt3'],
  onlyExisting: true,
  make: ({ list, styles }, point1, point2, point3) =>
    create(CCentreGravite, list, { ...styles.point(), point1, point2, point3 }),
  preview(w, a, b, c) {
    const sides: readonly (readonly [CPt, CPt, CPt])[] = [
      [a, b, c],
      [b, c, a],
      [c, a, b],
    ]
    const medians = sides.flatMap(([p, q, opposite]) => {
      const centre = middle(w, p, q)
      return [centre, segment(w, p, q), segment(w, opposite, centre)]
    })
    const definition = { ...w.styles.point(), point1: a, point2: b, point3: c }
    return [...medians, create(CCentreGravite, w.list, definition)]
  },
})

export const centreCercle = sequence<[CCercle]>({
  name: 'CentreCercle',
  id: 33155,
  styles: ['point'],
  once: true,
  pick: [NCercle],
  hints: ['indCer'],
  onlyExisting: true,
  make: ({ list, styles }, cercleAssocie) =>
    create(CCentreCercle, list, { ...styles.point(), cercleAssocie }),
})

function linkedTo(run: Workshop, object: CElementGraphique): CPointLie {
  const { list, styles } = run
  if (object.estDeNature(NTteDroite))
    return create(CPointLieDroite, list, {
      ...styles.point(),
      droiteLiee: object as CDroiteAncetre,
    })
  if (object.estDeNature(NTtCercle))
    return create(CPointLieCercle, list, { ...styles.point(), cercleLie: object as CCercle })
  const ligneLiee = object as CLignePolygonaleAncetre
  return create(CPointLieLigne, list, { ...styles.point(), ligneLiee })
}

/** The point is put where its line was pressed. */
export const ptLie: Tool = {
  name: 'PtLie',
  id: 32800,
  styles: ['point'],
  async run(run) {
    const { app } = run
    const carriers = NatureMask.or(NTteDroite, NTtCercle, NLigneBrisee, NPolygone)
    const object = await run.pick(carriers, { hint: 'indPtLie' })
    const point = linkedTo({ list: run.list, styles: app.styles }, object)
    const { x, y } = app.lastPointer
    point.deplaceVers(app.dimf, x, y)
    run.add(point)
    run.commit()
  },
}
