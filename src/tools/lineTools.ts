import { CalcParser } from '../calculation/language/CalcParser'
import { formula, text } from '../dialogs/form'
import type { KvxApp } from '../editor/KvxApp'
import { StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { MarkStyles, SegmentMarkKinds } from '../kernel/base/styles'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { CMarqueAngleDroit, CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteOm,
  CDroiteParallele,
  CDroiteParEq,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../objects/geometry/derivedLines'
import { CMilieu, CPointProjete } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import {
  CDemiDroiteOA,
  type CDroite,
  CDroiteAB,
  type CDroiteAncetre,
} from '../objects/geometry/lines'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { sequence, type Workshop } from './sequence'
import type { Tool, ToolName } from './Tool'

const { NTtPoint, NTteDroite } = ObjectNatures
const twoPoints = { pick: [NTtPoint, NTtPoint], hints: ['ind2Pt1', 'ind2Pt2'] } as const
const hidden = { masque: true, nomMasque: true }

/** Lines that only lead to the result are dotted, unless they become part of the figure. */
const guide = ({ list }: Workshop) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1),
  nomMasque: true,
})

const stroke = ({ list }: Workshop, width: number) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitContinu, width),
  styleMarque: MarkStyles.marqueSimple,
})

export const dtAB = sequence<[CPt, CPt]>({
  ...twoPoints,
  name: 'DtAB',
  id: 32783,
  styles: ['line'],
  make: ({ list, styles }, a, b) => create(CDroiteAB, list, { ...styles.line(), a, b }),
})

export const seg = sequence<[CPt, CPt]>({
  ...twoPoints,
  name: 'Seg',
  id: 32784,
  styles: ['line'],
  make: ({ list, styles }, point1, point2) =>
    create(CSegment, list, { ...styles.line(), point1, point2 }),
})

export const vect = sequence<[CPt, CPt]>({
  ...twoPoints,
  name: 'Vect',
  id: 32788,
  styles: ['line', 'arrow'],
  make: ({ list, styles }, point1, point2) =>
    create(CVecteur, list, { ...styles.line(), point1, point2, motifFleche: styles.styleFleche }),
})

export const demiDt = sequence<[CPt, CPt]>({
  ...twoPoints,
  name: 'DemiDt',
  id: 32840,
  styles: ['line'],
  make: ({ list, styles }, o, a) => create(CDemiDroiteOA, list, { ...styles.line(), o, a }),
})

export const dtMed = sequence<[CPt, CPt]>({
  ...twoPoints,
  name: 'DtMed',
  id: 32790,
  styles: ['line'],
  completeStyles: ['segmentMark', 'angleMark'],
  make: ({ list, styles }, point1, point2) =>
    create(CMediatrice, list, { ...styles.line(), point1, point2 }),
  preview(w, point1, point2) {
    const { list, styles } = w
    const middle = create(CMilieu, list, { point1, point2, masque: true })
    const halves = [point1, point2].map(end =>
      create(CSegment, list, { ...guide(w), point1: end, point2: middle }),
    )
    const marks = halves.map(segmentAssocie =>
      create(CMarqueSegment, list, {
        ...{ style: stroke(w, 2).style, segmentAssocie },
        motif: SegmentMarkKinds.marqueSimple,
      }),
    )
    const line = { ...styles.line(), a: middle, d: halves[0], nomMasque: true }
    const perp = create(CDroitePerpendiculaire, list, line)
    const corner = create(CMarqueAngleDroit, list, { ...stroke(w, 1), perp, rayon: 13 })
    return [middle, ...halves, ...marks, perp, corner]
  },
  complete(run, line, point1, point2) {
    const { list, app } = run
    const { styles } = app
    const centre = create(CMilieu, list, { ...styles.point(), point1, point2 })
    const middle = run.addMissing(centre)
    const droiteLiee = line as CDroite
    const point = run.add(create(CPointLieDroite, list, { droiteLiee, abscisse: 0.25, ...hidden }))
    const angle = { ...styles.angleMark(1), a: point, o: middle, b: point1, rayon: 14 }
    run.add(create(CMarqueAngleGeometrique, list, angle))
    // A midpoint that was there has shown before that its halves are equal.
    if (middle === centre)
      for (const end of [point1, point2]) {
        const half = { ...styles.line(), point1: end, point2: middle, ...hidden }
        const segmentAssocie = run.add(create(CSegment, list, half))
        const motif = styles.styleMarqueSegment
        run.add(create(CMarqueSegment, list, { ...styles.mark(2), segmentAssocie, motif }))
      }
    run.addMissing(create(CSegment, list, { ...styles.line(), point1, point2 }))
  },
})

export const dtBis = sequence<[CPt, CPt, CPt]>({
  name: 'DtBis',
  id: 32791,
  styles: ['line'],
  completeStyles: ['angleMark'],
  pick: [NTtPoint, NTtPoint, NTtPoint],
  hints: ['ind2Pt1', 'ind2Pt2', 'ind3Pt3'],
  make: ({ list, styles }, b, a, c) => create(CBissectrice, list, { ...styles.line(), b, a, c }),
  preview(w, b, a, c) {
    const { list, styles } = w
    const sides = [b, c].map(end => create(CSegment, list, { ...guide(w), point1: a, point2: end }))
    const line = create(CBissectrice, list, { ...styles.line(), b, a, c })
    const foot = create(CPointProjete, list, { a: b, d: line, ...hidden })
    const marks = [b, c].map((end, i) =>
      create(CMarqueAngleGeometrique, list, {
        ...{ ...stroke(w, 2), a: end, o: a, b: foot, rayon: 13 + 3 * i },
      }),
    )
    return [...sides, line, foot, ...marks]
  },
  complete(run, line, b, a, c) {
    const { list, app } = run
    const { styles } = app
    for (const point1 of [b, c])
      run.addMissing(create(CSegment, list, { ...styles.line(), point1, point2: a }))
    const droiteLiee = line as CDroite
    const on = run.add(create(CPointLieDroite, list, { droiteLiee, abscisse: 0.25, ...hidden }))
    for (const [end, rayon] of [
      [b, 18],
      [c, 22],
    ] as const) {
      const mark = { ...styles.angleMark(2), a: end, o: a, b: on, rayon }
      run.add(create(CMarqueAngleGeometrique, list, mark))
    }
  },
})

function level(name: ToolName, id: number, droiteHorizontale: boolean): Tool {
  return sequence<[CPt]>({
    ...{ name, id, styles: ['line'], pick: [NTtPoint], hints: ['indPt'] },
    make: ({ list, styles }, a) =>
      create(CDroiteDirectionFixe, list, {
        ...styles.line(),
        ...{ a, droiteHorizontale, longueurVecteur: 1 },
      }),
  })
}

export const dtHor = level('DtHor', 32862, true)
export const dtVer = level('DtVer', 32863, false)

interface PointAndLine extends Omit<Tool, 'run'> {
  make(workshop: Workshop, a: CPt, d: CDroiteAncetre): CDroite
  /** What is shown with the line on its way, or stays where figures are completed. */
  with?(workshop: Workshop, line: CDroite): CElementGraphique
}

/** A point and a line, in either order. */
function byPointAndLine({ make, with: added, ...tool }: PointAndLine): Tool {
  return {
    ...tool,
    styles: ['line'],
    async run(run) {
      const { list, app } = run
      const workshop = { list, styles: app.styles }
      const preview = (d: CDroiteAncetre) => (mousePoint: CPt) => {
        const line = make(workshop, mousePoint, d)
        return added ? [line, added(workshop, line)] : [line]
      }
      const first = await run.pick(NatureMask.or(NTtPoint, NTteDroite), {
        hint: 'indParDtePt1',
        orNewPoint: true,
      })
      const isPoint = first.estDeNature(NTtPoint)
      const second = isPoint
        ? await run.pick(NTteDroite, { hint: 'indDte', slides: true })
        : await run.pick(NTtPoint, {
            hint: 'indPt',
            orNewPoint: true,
            slides: true,
            preview: preview(first as CDroiteAncetre),
          })
      const [a, d] = isPoint ? [first, second] : [second, first]
      const line = await run.addNew(make(workshop, a as CPt, d as CDroiteAncetre))
      if (added && app.options.autoComplete) run.add(added(workshop, line))
      run.commit()
    },
  }
}

export const dtPar = byPointAndLine({
  name: 'DtPar',
  id: 32787,
  make: ({ list, styles }, a, d) => create(CDroiteParallele, list, { ...styles.line(), a, d }),
})

export const dtPer = byPointAndLine({
  name: 'DtPer',
  id: 32786,
  completeStyles: ['angleMark'],
  make: ({ list, styles }, a, d) =>
    create(CDroitePerpendiculaire, list, { ...styles.line(), a, d }),
  with: ({ list, styles }, line) => {
    const perp = line as CDroitePerpendiculaire
    return create(CMarqueAngleDroit, list, { ...styles.angleMark(1), perp, rayon: 13 })
  },
})

const frames = (app: KvxApp) =>
  app.listePr.col.filter(object => object.estDeNatureCalcul(CalcNatures.NRepere)) as CRepere[]

/** The frame that new objects refer to: one that can be seen, if there is one. */
const firstFrame = (app: KvxApp): CRepere =>
  frames(app).find(frame => !frame.masque && frame.existe) ?? frames(app)[0]

const hasFrame = (app: KvxApp) => frames(app).length > 0

export const dtParCoef: Tool = {
  name: 'DtParCoef',
  id: 32869,
  styles: ['line'],
  available: hasFrame,
  async run(run) {
    const { app, list } = run
    const o = (await run.pick(NTtPoint, { hint: 'indPt', orNewPoint: true })) as CPt
    const { m } = await run.ask({ title: 'DtParCoef', fields: { m: formula('CoefDir') } })
    const rep = firstFrame(app)
    await run.addNew(create(CDroiteOm, list, { ...app.styles.line(), rep, o, m }))
    run.commit()
  },
}

/** The one "=" that parts an equation: not that of a comparison inside a call. */
function equalSign(text: string): number {
  let depth = 0
  const found = [...text].flatMap((c, i) => {
    if (c === '(') depth++
    else if (c === ')') depth--
    return c === '=' && depth === 0 ? [i] : []
  })
  return found.length === 1 ? found[0] : -1
}

export const dtParEq: Tool = {
  name: 'DtParEq',
  id: 32016,
  styles: ['line'],
  once: true,
  available: hasFrame,
  async run(run) {
    const { app, list } = run
    const variables = ['x', 'y']
    const line = (typed: string) => {
      const sign = equalSign(typed)
      const difference = `${typed.slice(0, sign)}-(${typed.slice(sign + 1)})`
      return create(CDroiteParEq, list, {
        ...app.styles.line(),
        rep: firstFrame(app),
        equation: CalcParser.parse(typed, list, variables),
        fonction: CalcParser.parse(difference, list, variables),
      })
    }
    const check = (typed: string) => {
      const valid =
        equalSign(typed) !== -1 &&
        CalcParser.verifieSyntaxe(list, typed, undefined, undefined, variables) &&
        line(typed).equationValide()
      return valid ? null : 'ErrSyntaxe'
    }
    const fields = { equation: text('EqDroite', { start: 'y=x', check }) }
    const { equation } = await run.ask({ title: 'DtParEq', fields })
    await run.addNew(line(equation))
    run.commit()
  },
}
