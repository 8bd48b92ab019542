/*
 * Makes lines, rays, segments and vectors from picked points, from a point and a line, or from
 * values entered in a form. Most tools are rows for sequence or pointAndLine: the picks reach make
 * as arguments in their order, followed by the form's values where there is a form. A preview only
 * creates objects and returns them, while complete puts its marks and helpers into the figure
 * through the run. The segment of given length drives the run itself, because its construction
 * yields several objects that each need their looks.
 */
import { lengthForm, lineEquationForm, slopeForm } from '../dialogs/geometryForms'
import { segmentParLongueur } from '../editing/constructions/measures'
import { StrokeStyle } from '../kernel/base/colors'
import { MarkStyles, SegmentMarkKinds } from '../kernel/base/styles'
import { getText } from '../kernel/base/texts'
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
import { CDemiDroiteOA, CDroiteAB } from '../objects/geometry/lines'
import { CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { asSource } from './constructionSources'
import { anyPoint, aPlace } from './kinds'
import { unusedAngleMark, unusedSegmentMark } from './markTools'
import { aFrame, aUnitLength } from './needs'
import { pointAndLine } from './pointAndLine'
import { sequence, type Workshop } from './sequence'
import type { Tool, ToolRow } from './Tool'

const twoPoints = [
  [anyPoint, 'ind2Pt1'],
  [anyPoint, 'ind2Pt2'],
] as const
const hidden = { masque: true, nomMasque: true }

/** Lines that only lead to the result are dotted, unless they become part of the figure. */
const guide = ({ list }: Workshop) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1),
  nomMasque: true,
})

/**
 * The mark style is meant for angle marks; segment marks take only the style from here and have a
 * motif of their own.
 */
const stroke = ({ list }: Workshop, width: number) => ({
  style: new StrokeStyle(list, StrokeStyle.styleTraitContinu, width),
  styleMarque: MarkStyles.marqueSimple,
})

export const dtAB = sequence({
  name: 'DtAB',
  id: 32783,
  level: 0,
  at: ['Droites', 1],
  styles: ['line'],
  pick: twoPoints,
  make: ({ list, styles }, a, b) => create(CDroiteAB, list, { ...styles.line(), a, b }),
})

export const seg = sequence({
  name: 'Seg',
  id: 32784,
  level: 0,
  at: ['Segments', 1],
  styles: ['line'],
  pick: twoPoints,
  make: ({ list, styles }, point1, point2) =>
    create(CSegment, list, { ...styles.line(), point1, point2 }),
})

export const vect = sequence({
  name: 'Vect',
  id: 32788,
  level: 2,
  at: ['Segments', 3],
  styles: ['line', 'arrow'],
  pick: twoPoints,
  make: ({ list, styles }, point1, point2) =>
    create(CVecteur, list, { ...styles.line(), point1, point2, motifFleche: styles.styleFleche }),
})

export const demiDt = sequence({
  name: 'DemiDt',
  id: 32840,
  level: 0,
  at: ['Segments', 2],
  styles: ['line'],
  pick: twoPoints,
  // The first point picked is the origin of the ray, the second only gives its direction.
  make: ({ list, styles }, o, a) => create(CDemiDroiteOA, list, { ...styles.line(), o, a }),
})

export const segmentByLength: Tool = {
  name: 'SegmentParLong',
  id: 32040,
  level: 0,
  at: ['Segments', 4],
  styles: ['point', 'line'],
  once: true,
  available: aUnitLength,
  async run(run) {
    const { styles } = run
    const point = await run.pick(aPlace, { hint: 'indCurseur1' })
    const { length } = await run.ask(lengthForm)
    const source = asSource(run, length, getText('long'))
    const { B, segment, display } = run.apply(segmentParLongueur, source, point)
    const [couleur, style] = [styles.getCouleur(), styles.getStyleTrait()]
    // The construction knows nothing of the chosen styles, so each result is dressed afterwards:
    // the new end as a point, the segment with colour and stroke, the displayed length with the
    // colour alone and a fixed size.
    run.change(B, styles.point())
    run.change(segment, { couleur, style })
    run.change(display, { couleur, taillePolice: 16 })
    run.commit([point, B])
  },
}

export const dtMed = sequence({
  name: 'DtMed',
  id: 32790,
  level: 0,
  at: ['Droites', 5],
  styles: ['line'],
  completeStyles: ['segmentMark', 'angleMark'],
  pick: twoPoints,
  make: ({ list, styles }, point1, point2) =>
    create(CMediatrice, list, { ...styles.line(), point1, point2 }),
  preview(w, point1, point2) {
    const { list, styles } = w
    // The middle stays hidden and only carries the rest of the preview: both halves end on it and
    // the line goes through it.
    const middle = create(CMilieu, list, { point1, point2, masque: true })
    const halves = [point1, point2].map(end =>
      create(CSegment, list, { ...guide(w), point1: end, point2: middle }),
    )
    const marks = halves.map(segmentAssocie =>
      create(CMarqueSegment, list, {
        style: stroke(w, 2).style,
        segmentAssocie,
        motif: SegmentMarkKinds.marqueSimple,
      }),
    )
    // The right angle mark needs a perpendicular to sit on, so the preview draws the bisector as
    // the perpendicular to one half through the middle, not as the CMediatrice that make creates.
    // Which half is taken makes no difference, since both lie on the same line.
    const line = { ...styles.line(), a: middle, d: halves[0], nomMasque: true }
    const perp = create(CDroitePerpendiculaire, list, line)
    const corner = create(CMarqueAngleDroit, list, { ...stroke(w, 1), perp, rayon: 13 })
    // Each object stands after those it is built on: the middle before the halves, the halves
    // before their marks, the perpendicular before its corner.
    return [middle, ...halves, ...marks, perp, corner]
  },
  complete(run, line, point1, point2) {
    const { list, styles } = run
    const centre = create(CMilieu, list, { ...styles.point(), point1, point2 })
    // A midpoint that the figure has comes back in place of centre; comparing the two further down
    // tells whether it is new. It must be in the figure before the angle and the halves refer to
    // it.
    const middle = run.addMissing(centre)
    // The final line is no CDroitePerpendiculaire, so its angle is marked by three points; this
    // hidden point on the line gives the first side.
    const point = run.add(
      create(CPointLieDroite, list, { droiteLiee: line, abscisse: 0.25, ...hidden }),
    )
    const angle = { ...styles.angleMark(1), a: point, o: middle, b: point1, rayon: 14 }
    run.add(create(CMarqueAngleGeometrique, list, angle))
    // Once every segment mark is in use this is undefined, and the halves are then left unmarked.
    const motif = unusedSegmentMark(run)
    // A midpoint that was there has shown before that its halves are equal.
    if (middle === centre && motif !== undefined)
      for (const end of [point1, point2]) {
        // A segment mark needs a segment to sit on, so each half is added for it. The hidden
        // fields come last in the spread and so prevail over the line's looks; only the marks are
        // seen.
        const half = { ...styles.line(), point1: end, point2: middle, ...hidden }
        const segmentAssocie = run.add(create(CSegment, list, half))
        run.add(create(CMarqueSegment, list, { ...styles.mark(2), segmentAssocie, motif }))
      }
    // The whole segment is added visibly, unless the figure has it already.
    run.addMissing(create(CSegment, list, { ...styles.line(), point1, point2 }))
  },
})

export const dtBis = sequence({
  name: 'DtBis',
  id: 32791,
  level: 0,
  at: ['Droites', 4],
  styles: ['line'],
  completeStyles: ['angleMark'],
  pick: [
    [anyPoint, 'ind2Pt1'],
    [anyPoint, 'indSommet'],
    [anyPoint, 'ind3Pt3'],
  ],
  // The vertex is picked second, so the arguments run b, a, c: a is the corner, b and c lie on the
  // two sides.
  make: ({ list, styles }, b, a, c) => create(CBissectrice, list, { ...styles.line(), b, a, c }),
  preview(w, b, a, c) {
    const { list, styles } = w
    const sides = [b, c].map(end => create(CSegment, list, { ...guide(w), point1: a, point2: end }))
    const line = create(CBissectrice, list, { ...styles.line(), b, a, c })
    // The projection of b on the bisector gives a point of that line, on which the marks of both
    // halves can end.
    const foot = create(CPointProjete, list, { a: b, d: line, ...hidden })
    // Both marks look the same, to show equal angles, but have radii of 13 and 16 so that they can
    // be told apart.
    const marks = [b, c].map((end, i) =>
      create(CMarqueAngleGeometrique, list, {
        ...stroke(w, 2),
        a: end,
        o: a,
        b: foot,
        rayon: 13 + 3 * i,
      }),
    )
    return [...sides, line, foot, ...marks]
  },
  complete(run, line, b, a, c) {
    const { list, styles } = run
    // Sides that the figure has already are not drawn a second time.
    for (const point1 of [b, c])
      run.addMissing(create(CSegment, list, { ...styles.line(), point1, point2: a }))
    const styleMarque = unusedAngleMark(run)
    // With no unused mark left, the sides stay and the tool stops here, before a hidden point is
    // added that nothing would use.
    if (styleMarque === undefined) return
    const on = run.add(
      create(CPointLieDroite, list, { droiteLiee: line, abscisse: 0.25, ...hidden }),
    )
    // One style for both marks says that the halves are equal, and radii of 18 and 22 keep the
    // arcs apart.
    for (const [end, rayon] of [
      [b, 18],
      [c, 22],
    ] as const) {
      // The unused style is written after the spread and so replaces the mark style that the
      // user's settings bring.
      const mark = { ...styles.angleMark(2), styleMarque, a: end, o: a, b: on, rayon }
      run.add(create(CMarqueAngleGeometrique, list, mark))
    }
  },
})

/**
 * Both tools pick one point and differ only in their row and in the flag: true gives the
 * horizontal line, false the vertical one.
 */
function inDirection(row: ToolRow, droiteHorizontale: boolean) {
  return sequence({
    ...row,
    styles: ['line'],
    pick: [[anyPoint, 'indPt']],
    make: ({ list, styles }, a) =>
      create(CDroiteDirectionFixe, list, {
        ...styles.line(),
        a,
        droiteHorizontale,
        longueurVecteur: 1,
      }),
  })
}

export const dtHor = inDirection({ name: 'DtHor', id: 32862, level: 0, at: ['Droites', 6] }, true)
export const dtVer = inDirection({ name: 'DtVer', id: 32863, level: 0, at: ['Droites', 7] }, false)

const pointThenLine = ['indParDtePt1', 'indDte', 'indPt'] as const

export const dtPar = pointAndLine({
  name: 'DtPar',
  id: 32787,
  level: 0,
  at: ['Droites', 2],
  styles: ['line'],
  hints: pointThenLine,
  make: ({ list, styles }, a, d) => create(CDroiteParallele, list, { ...styles.line(), a, d }),
})

export const dtPer = pointAndLine({
  name: 'DtPer',
  id: 32786,
  level: 0,
  at: ['Droites', 3],
  styles: ['line'],
  completeStyles: ['angleMark'],
  hints: pointThenLine,
  make: ({ list, styles }, a, d) =>
    create(CDroitePerpendiculaire, list, { ...styles.line(), a, d }),
  // The mark is built on the perpendicular just made, from which it takes its corner, so no
  // further points are needed.
  with: ({ list, styles }, perp) =>
    create(CMarqueAngleDroit, list, { ...styles.angleMark(1), perp, rayon: 13 }),
})

export const dtParCoef = sequence({
  name: 'DtParCoef',
  id: 32869,
  level: 2,
  at: ['Droites', 8],
  styles: ['line'],
  available: aFrame,
  pick: [[anyPoint, 'indPt']],
  form: slopeForm,
  // The answers are spread straight into the new line, so the fields of the form must bear the
  // names of its properties.
  make: ({ list, styles }, o, values) =>
    create(CDroiteOm, list, { ...styles.line(), o, ...values }),
})

export const dtParEq = sequence({
  name: 'DtParEq',
  id: 32016,
  level: 2,
  at: ['Droites', 9],
  styles: ['line'],
  once: true,
  available: aFrame,
  pick: [],
  form: lineEquationForm,
  // Nothing is picked here, so the form's values are the only argument after the workshop.
  make: ({ list, styles }, values) => create(CDroiteParEq, list, { ...styles.line(), ...values }),
})
