/*
 * Draws curves of functions and curves through picked points, and also a tangent and a curved
 * segment between two points. Forms and picks supply the input; the curve then comes either from
 * drawCurve or from a construction applied to the run, whose results get their looks before the
 * commit. Both tools through points gather them with pickPoints, and where a polynomial is wanted
 * they turn the points into a coordinate matrix, apply a construction to it and hand the resulting
 * function to drawCurve.
 */
import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalcul } from '../calculation/objects/CCalcul'
import type { CValeur } from '../calculation/objects/CValeur'
import { CMesureX } from '../calculation/objects/measures'
import {
  endedCurveForm,
  functionCurveForm,
  polynomialCurveForm,
  slopesForm,
  smoothCurveForm,
  tangentForm,
} from '../dialogs/functionForms'
import { segmentCurviligne, tangente } from '../editing/constructions/curves'
import { polyParCoord, polyParPtTan } from '../editing/constructions/polynomials'
import { courbeAvecTgte } from '../editing/constructions/smoothCurves'
import { StrokeStyle } from '../kernel/base/colors'
import { CalcNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import { getText } from '../kernel/base/texts'
import { create } from '../kernel/model/record'
import { CArcDeCercle } from '../objects/geometry/arcs'
import type { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { coordinates, drawCurve, matrixOf, stroke } from './builtCurves'
import { asSource } from './constructionSources'
import { anyPoint, aPoint } from './kinds'
import { aFrame, shown, values } from './needs'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

const aFunction = values(CalcNatures.NFoncR1Var)
const available: Tool['available'] = app => aFrame(app) && aFunction(app)

export const tangent: Tool = {
  name: 'Tangente',
  id: 33003,
  level: 2,
  at: ['Droites', 10],
  styles: ['line'],
  once: true,
  available,
  async run(run) {
    const { fonction, abscissa, frame, nomCalcul } = await run.ask(tangentForm)
    const { slope, line } = run.apply(tangente, fonction, asSource(run, abscissa, 'abs'), frame)
    slope.donneNom(nomCalcul)
    run.change(line, stroke(run))
    run.tellAbsent(line)
    run.commit([])
  },
}

export const curvedSegment: Tool = {
  name: 'SegCur',
  id: 33038,
  level: 1,
  at: ['Lieux', 5],
  styles: ['line'],
  async run(run) {
    const { list, styles } = run
    const point1 = await run.pick(anyPoint, { hint: 'ind2Pt1', slides: true })
    const style = new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1)
    // While the second point is sought, a dotted straight segment stands in for the curve; it is
    // only shown, and the curve is built once both points are known.
    const preview = (point2: CPt) => [create(CSegment, list, { point1, point2, style })]
    const point2 = await run.pick(anyPoint, { hint: 'ind2Pt2', preview })
    const { C, curve } = run.apply(segmentCurviligne, point1, point2)
    run.change(C, { couleur: styles.getCouleur() })
    run.change(curve, stroke(run))
    run.commit([])
  },
}

export const functionCurve: Tool = {
  name: 'CourbeFonc',
  id: 32984,
  level: 1,
  at: ['Lieux', 6],
  styles: ['line'],
  once: true,
  available,
  async run(run) {
    const { fonction, frame, interval, a, b, ...chosen } = await run.ask(functionCurveForm)
    // With 'upTo' the single bound entered is the upper one, though the form gives it as a: an
    // entry of 3 there is passed on as b = 3, with no a at all.
    const ends = interval === 'upTo' ? { b: a } : { a, b }
    await drawCurve(run, frame, fonction, { ...chosen, ...ends })
    run.commit([])
  },
}

export const endedCurve: Tool = {
  name: 'CourbeFoncCr',
  id: 32985,
  level: 2,
  at: ['Lieux', 7],
  styles: ['line'],
  once: true,
  available,
  async run(run) {
    const { list, styles } = run
    const entered = await run.ask(endedCurveForm)
    const { drawn, frame, fonction, nombreDePoints } = entered
    const a = asSource(run, entered.a, 'a')
    // Being a function, this makes the source for the radius only when the arguments are
    // evaluated, so in the bounded case the source for b is made before it.
    const radius = () => asSource(run, entered.radius, 'rpix')
    // The chosen entry brings its own construction, and bounded tells whether it takes a second
    // end. All that it returns besides the curve is gathered in ends.
    const { curve, ...ends } = drawn.bounded
      ? run.apply(drawn.construction, frame, fonction, a, asSource(run, entered.b, 'b'), radius())
      : run.apply(drawn.construction, frame, fonction, a, radius())
    run.change(curve, { ...stroke(run), nombreDePoints })
    run.tellAbsent(curve)
    const couleur = styles.getCouleur()
    const style = new StrokeStyle(list, StrokeStyle.styleTraitContinu, styles.thickness)
    // An end is drawn either as an arc, which gets a continuous stroke whatever the dashes of the
    // curve, or as a round point. Anything that is no arc is treated as a point, so a construction
    // used here must return nothing else beside its curve.
    for (const end of Object.values(ends))
      if (end instanceof CArcDeCercle) run.change(end, { couleur, style })
      else run.change(end as CPt, { couleur, motif: PointMotifs.rond })
    run.commit([])
  },
}

// Through points of the figure

async function pickPoints(run: ToolRun, count: number): Promise<readonly CPt[]> {
  const points: CPt[] = []
  // The callback only picks, and collect fills the array, whose length gives the next number. With
  // a count of 3 the prompts begin with 1, 2 and 3; then null ends the collecting.
  await run.collect(points, async () => {
    const words = `${points.length + 1}${getText('indCourTan2')}`
    return points.length < count ? run.pick(aPoint, { hint: 'indCourTan1', words }) : null
  })
  return points
}

/** Points from left to right, as a frame sees them. */
function sorted({ list }: ToolRun, points: readonly CPt[], repereAssocie: CRepere): readonly CPt[] {
  // The measure serves for one reading and is not added to the figure, so it has to be
  // recalculated here before its value is read.
  const abscissa = (pointMesure: CPt) => {
    const measure = create(CMesureX, list, { repereAssocie, pointMesure })
    list.recalcule([measure], false)
    return measure.rendValeur()
  }
  // Abscissas are measured once per point, before sorting: points at 2, -1 and 0.5 come out as -1,
  // 0.5, 2. Equal abscissas keep the order of picking, and the array passed in is left as it was.
  return points
    .map(point => [abscissa(point), point] as const)
    .sort(([a], [b]) => a - b)
    .map(([, point]) => point)
}

const smooth = { pointLieMasque: true, pointATracerMasque: true, gestionDiscontinuite: false }

export const curveWithSlopes: Tool = {
  name: 'CourbeAvecTan',
  id: 32986,
  level: 2,
  at: ['Lieux', 8],
  styles: ['line'],
  once: true,
  available: app => aFrame(app) && shown(aPoint, 3)(app),
  async run(run) {
    const { list } = run
    const { frame, count, isPolynomial, nombreDePoints } = await run.ask(smoothCurveForm)
    // Sorting comes before the slopes are made, because from here on slopes[i] belongs to
    // points[i] in the matrices, the construction and the form.
    const points = sorted(run, await pickPoints(run, count), frame)
    for (const point of points) run.name(point)
    // Each slope starts as the calculation 0, so the curve can be drawn with level tangents before
    // any slope is entered. The next name is asked for only after the previous calculation is
    // built.
    const slopes = points.map(() =>
      run.build(b => b.calculation(genereNomPourCalcul(list, 'mt', true), '0')),
    )
    if (isPolynomial) {
      // One column with a row per point: three slopes give three rows of one entry, in the order
      // of the rows of coordinates.
      const slopeMatrix = matrixOf(
        run,
        genereNomPourCalcul(list, 'matCoef'),
        slopes.map(slope => [slope]),
      )
      const where = coordinates(run, frame, points, genereNomPourCalcul(run.list, 'matCoord'))
      const { polynomial } = run.apply(polyParPtTan, where, slopeMatrix)
      await drawCurve(run, frame, polynomial, { ...smooth, nombreDePoints })
    } else {
      // The construction depends on the number of points and takes all slopes before all points;
      // for 3 that is the frame, three slopes, then three points.
      const { curve } = run.apply(courbeAvecTgte(count), frame, ...slopes, ...points)
      run.change(curve, { ...stroke(run), nombreDePoints })
    }
    // Fields without a value are passed over, as are those whose text equals the present formula,
    // so only slopes that really differ are changed.
    const change = (entered: readonly (CValeur | undefined)[]) =>
      entered.forEach((value, i) => {
        const { calcul } = value ?? {}
        if (calcul && value?.chaineInfo() !== slopes[i].chaineCalcul)
          run.change<CCalcul>(slopes[i], { calcul })
      })
    // The form opens when the curve is already built, and what change writes goes to the
    // calculations on which that curve depends.
    await run.ask(slopesForm(points, change), slopes[0])
    run.commit([])
  },
}

export const polynomialCurve: Tool = {
  name: 'CourbePoly',
  id: 32987,
  level: 2,
  at: ['Lieux', 9],
  styles: ['line'],
  once: true,
  available: aFrame,
  async run(run) {
    const { frame, count, nombreDePoints } = await run.ask(polynomialCurveForm)
    // There are no slopes to be matched here, so the points stay as picked; the polynomial through
    // given points is the same in any order.
    const points = await pickPoints(run, count)
    const { polynomial } = run.apply(
      polyParCoord,
      coordinates(run, frame, points, genereNomPourCalcul(run.list, 'matCoord')),
    )
    await drawCurve(run, frame, polynomial, { ...smooth, nombreDePoints })
    run.commit([])
  },
}
