/*
 * Tests the judging of construction exercises from end to end: a figure is built in code, the
 * wanted result is hidden behind a solution button, and an answer drawn after it is compared with
 * it. exerciseOn fixes the order the rest relies on: what is given, the solution, the button, a
 * record of the beginning, then the answer. instruments wraps a Recipe as drawing tools that add
 * to one figure, so that tables of short functions can describe the exercises. Judging moves
 * things at random, so the two tables of constructions judge an answer twenty times and expect
 * twenty or zero. Later tests cover restoring the start, telling what is missing, picking the
 * solution and recognising exercises that anything would solve.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur, CMesureAngleGeometrique, CMesureX } from '../calculation/objects/measures'
import { CMaxFonc } from '../calculation/objects/searches'
import { addTexts, setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { implemente } from '../objects/constructions'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CPointImage } from '../objects/display/images'
import { CLieuDePoints } from '../objects/display/loci'
import { CSurfacePolygone } from '../objects/display/surfaces'
import { CHomothetie } from '../objects/display/transformations'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { type CCercle, CCercleOA, CCercleOAB, CCercleOR } from '../objects/geometry/circles'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteParallele,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../objects/geometry/derivedLines'
import { CCentreCercle, CMilieu } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import {
  type CBipoint,
  CIntCercleCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from '../objects/geometry/intersections'
import {
  CDemiDroiteOA,
  type CDroite,
  CDroiteAB,
  type CDroiteAncetre,
} from '../objects/geometry/lines'
import { type CPointLie, CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CPointLieLieuParPtLie } from '../objects/geometry/pointsOnLoci'
import { CLigneBrisee } from '../objects/geometry/polygons'
import {
  CPointBaseEnt,
  CPointInterieurCercle,
  CPointInterieurPolygone,
} from '../objects/geometry/regionPoints'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import editorTexts from '../texts/editor/fr'
import { beginningOf, putBackToStart } from './beginning'
import { courbeSuraInfCrocheta } from './constructions/curves'
import { curseur } from './constructions/sliders'
import { validateAnswer } from './judging'
import {
  getEnonce,
  getMacroPourConst,
  getMissingNames,
  getMissingTypes,
  natPourImages,
  whyUnsolvable,
} from './solution'
import { isSolvedByAny } from './solvedByAny'

beforeAll(() => {
  // Some expectations below are French words such as 'droite' and 'lieu géométrique', so the
  // French texts have to be set before a test runs.
  setBaseTexts(fr)
  addTexts(editorTexts)
})

const dimf = new WindowSize(800, 600)

type Corners = readonly [a: CPt, b: CPt, c: CPt]
/**
 * A build adds its objects to the recipe as it goes. What it returns counts only for a solution,
 * where it becomes the list behind the button; for an answer exerciseOn ignores the returned value
 * and takes whatever was added.
 */
type Build<G = Corners> = (r: Recipe, given: G) => CElementBase | readonly CElementBase[]

/** Its longest side is the diameter of its circle, as long as nobody moves it. */
const triangle = (r: Recipe): Corners => [
  r.point(200, 400, { nom: 'A' }),
  r.point(500, 400, { nom: 'B' }),
  r.point(200, 100, { nom: 'C' }),
]

/** What is given, with a hidden solution, and what a pupil answers. */
function exerciseOn<G>(
  given: (r: Recipe) => G,
  solution: Build<G>,
  answer: Build<G>,
  button = {},
  window = dimf,
) {
  // The order of the next steps carries meaning: positions in the list are what separates the
  // given objects, the solution and the answer, so nothing may be added out of turn.
  const r = new Recipe()
  r.doc.dimf = window
  const corners = given(r)
  // A given that has already set a unit, as frame does, keeps it. Otherwise one unit is 50 pixels,
  // so the side AB of the usual triangle, 300 pixels long, measures 6.
  if (r.list.pointeurLongueurUnite === null) r.unit(r.point(20, 580), r.point(70, 580))
  // From this index on stand the objects of the solution, helpers included. The loop below hides
  // that whole tail, not just what the solution returns, or its helper lines would be visible in
  // the figure.
  const before = r.list.longueur()
  const listeAssociee = [solution(r, corners)].flat()
  for (const object of r.list.col.slice(before)) Object.assign(object, { masque: true })
  // The spread comes last, so that a test can replace the title, for example by '#SolutionIso#',
  // or add a commentaireMacro with what the statement names.
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee, masque: true, ...button })
  // Taken after the button has been added: it is the index at which the answer begins, and
  // beginningOf has to see the figure before the answer changes it.
  const first = r.list.longueur()
  const beginning = beginningOf(r.list, first)
  answer(r, corners)
  r.list.positionne(false, window)
  // judge can be called repeatedly on the same figure and starts from the same recorded beginning,
  // which is what lets judged count twenty verdicts on one answer.
  return { list: r.list, first, corners, judge: () => validateAnswer(r.list, window, beginning) }
}

/**
 * The usual case: three free points that can be dragged, with only the title of the button left to
 * choose.
 */
const exercise = (solution: Build, answer: Build, intitule = '#Solution#') =>
  exerciseOn(triangle, solution, answer, { intitule })

/** What is drawn with on a sheet of paper, and by the tools. */
function instruments(r: Recipe) {
  // Two circles, or a line and a circle, give a pair of points in one object. This adds a point
  // that stands for number 1 or number 2 of the pair.
  const point = (ptBipoint: CBipoint, indiceDansBipoint: number) =>
    r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint })
  // Each call adds to the figure at once. With nested calls the arguments are evaluated first, so
  // helpers stand in the list before what depends on them.
  return {
    r,
    line: (a: CPt, b: CPt) => r.add(CDroiteAB, { a, b }),
    segment: (a: CPt, b: CPt) => r.segment(a, b),
    middle: (point1: CPt, point2: CPt) => r.add(CMilieu, { point1, point2 }),
    bisector: (point1: CPt, point2: CPt) => r.add(CMediatrice, { point1, point2 }),
    // The vertex is the middle argument, as in the name of the angle BAC, while the object itself
    // takes the vertex as a.
    halving: (b: CPt, a: CPt, c: CPt) => r.add(CBissectrice, { a, b, c }),
    perpendicular: (a: CPt, d: CDroiteAncetre) => r.add(CDroitePerpendiculaire, { a, d }),
    parallel: (a: CPt, d: CDroiteAncetre) => r.add(CDroiteParallele, { a, d }),
    // This line and upright keep a fixed direction on the screen. They agree with a parallel or a
    // perpendicular to AB only while AB is level, which several wrong answers below make use of.
    level: (a: CPt) => r.add(CDroiteDirectionFixe, { a, droiteHorizontale: true }),
    upright: (a: CPt) => r.add(CDroiteDirectionFixe, { a, droiteHorizontale: false }),
    circle: (o: CPt, a: CPt) => r.add(CCercleOA, { o, a }),
    /** Keeps the distance of two points. */
    compass: (o: CPt, a: CPt, b: CPt) => r.add(CCercleOAB, { o, a, b }),
    // The length is a formula counted in units, not pixels: with the usual unit '3' gives 150
    // pixels. It can also contain the name of a measure, and then the circle follows what is
    // measured.
    radius: (o: CPt, length: string) => r.add(CCercleOR, { o, r: r.value(length) }),
    meet: (droite1: CDroiteAncetre, droite2: CDroiteAncetre) =>
      r.add(CIntDroiteDroite, { droite1, droite2 }),
    /** The first point lies further along the line. */
    cut: (d: CDroiteAncetre, c: CCercle, which = 1) =>
      point(r.add(CIntDroiteCercle, { d, c }), which),
    /** The first point lies to the right when going from centre to centre. */
    cross: (c1: CCercle, c2: CCercle, which = 1) =>
      point(r.add(CIntCercleCercle, { c1, c2 }), which),
    turned: (point: CPt, centre: CPt, angle: string) => r.turned(point, centre, angle),
    moved: (point: CPt, from: CPt, to: CPt) => r.moved(point, from, to),
    reflected: (point: CPt, axis: CDroite) => r.reflected(point, axis),
    // The factor is a formula as well. A factor of 1/2 gives the midpoint of centre and point, and
    // -1 the point opposite; a name such as k ties the image to a variable.
    scaled: (antecedent: CPt, centre: CPt, by: string) =>
      r.add(CPointImage, {
        antecedent,
        transformation: r.add(CHomothetie, { centre, rapport: r.value(by) }),
      }),
    /** A point that is put somewhere. */
    free: (x: number, y: number) => r.point(x, y),
    onLine: (line: CDroite, abscissa: number) => r.onLine(line, abscissa),
    // Callers think in degrees, the object in radians: 180 becomes π. The point can still slide
    // along the circle, so the angle is only where it starts.
    onCircle: (cercleLie: CCercle, degrees: number) =>
      r.add(CPointLieCercle, { cercleLie, abscisse: (degrees * Math.PI) / 180 }),
    locus: (pointATracer: CPt, pointLieGenerateur: CPointLie, nombreDePoints = 100) =>
      r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints }),
    polygon: (...points: CPt[]) => r.polygon(...points),
    frame(x = 400, y = 300, unit = 40) {
      // The second point lies one unit to the right of the origin and the third is that point
      // turned by 90 degrees, so ordinates grow upwards. With the defaults (1; 1) is at pixel
      // (440, 260) and (1; 4) at (440, 140); wrong answers place free points exactly there.
      const [o, i] = [r.point(x, y), r.point(x + unit, y)]
      r.unit(o, i)
      return r.add(CRepere, { o, i, j: r.turned(i, o, '90') })
    },
    filled: (...points: CPt[]) => r.add(CSurfacePolygone, { bord: r.polygon(...points) }),
    named: (nom: string, point: CPt) => Object.assign(point, { nom }),
    /** A triangle with a right angle at its first point. */
    corner(o: string, a: string, b: string) {
      // The angle at the first point is right by construction, because the third point is the
      // second one turned about it. The names are passed separately, so that a test can put the
      // right angle at whichever letter it likes.
      const [at, one] = [r.point(120, 300, { nom: o }), r.point(300, 350, { nom: a })]
      return r.polygon(at, one, r.turned(one, at, '90', { nom: b }))
    },
    /** A number from 0 to 5 that the user slides, mostly from whole to whole. */
    slider(name: string, discret = true) {
      // The least value, the greatest value and, for a slider that goes in steps, the step.
      // Without the third number the slider is continuous.
      const values = discret ? ['0', '5', '1'] : ['0', '5']
      const numbers = values.map((value, i) => r.calculation(`n${i}`, value))
      // The numbers are worked out before the prototype is applied to them, and the finished
      // slider once more afterwards, so that its value is up to date when formulas use its name.
      r.list.positionneFull(false, dimf)
      const sliding = curseur({ discret })
      const sources = [...numbers, r.point(560, 560)]
      const applied = implemente(r.list, sliding.prototype(r.list), sources, 16)
      sliding.resultsOf(applied).value.donneNom(name)
      r.list.positionneFull(false, dimf)
    },
    /** A point that goes from crossing to crossing of a grid. */
    crossing: (rep: CRepere, abs: number, ord: number) => r.add(CPointBaseEnt, { rep, abs, ord }),
    /** The curve of a point whose coordinates have a variable, which runs along an axis. */
    curve(rep: CRepere, axis: CDroite, x: string, y: string) {
      // The first small letter in the formula for x becomes the name of the variable: '-8*u' gives
      // u, and so does 'u-3+abs(u-3)'. A formula that began with a function, such as 'abs(u)',
      // would yield a instead, and one without a small letter would throw here.
      const [name] = /[a-z]/.exec(x) as RegExpExecArray
      const pointMesure = r.onLine(axis, 2)
      // The variable is the measured abscissa of the running point. It has to exist under its name
      // before the next line reads the two formulas that contain it.
      r.add(CMesureX, { repereAssocie: rep, pointMesure, nomCalcul: name })
      const pointATracer = r.at(rep, x, y)
      return r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: pointMesure })
    },
    /** The graph of a function for x > 0, with the sign that it has no end there. */
    openGraph(rep: CRepere, y: string) {
      // The function, the start 0 and the size 6 are handed over in the order in which the
      // construction takes its sources. All results are returned, so the sign at the end is wanted
      // along with the curve.
      const f = r.add(CFonc, { nomCalcul: 'f', nomsVariables: 'x', calcul: r.formula(y, ['x']) })
      const [start, size] = ['0', '6'].map(value => r.calculation('', value))
      r.list.positionneFull(false, dimf)
      const proto = courbeSuraInfCrocheta.prototype(r.list)
      const applied = implemente(r.list, proto, [rep, f, start, size], 16)
      return Object.values(courbeSuraInfCrocheta.resultsOf(applied))
    },
    /** The formula of a distance. */
    length(point1: CPt, point2: CPt): string {
      // Returns the name of the measure rather than a number, so that a formula like half of it
      // still holds after the two points have been dragged.
      const length = r.add(CLongueur, { point1, point2 })
      return length.getNom()
    },
  }
}

type Instruments = ReturnType<typeof instruments>
type Draw = (t: Instruments, ...corners: Corners) => CElementBase | readonly CElementBase[]

/** The perpendicular bisector of two points by two circles through a third. */
const byCompass = (t: Instruments, a: CPt, b: CPt, reach = t.free(a.x + 158, a.y)) => {
  // The second circle takes its radius from the first by its defining points, so both stay equally
  // large when something is dragged.
  const [one, two] = [t.circle(a, reach), t.compass(b, a, reach)]
  return t.line(t.cross(one, two, 1), t.cross(one, two, 2))
}

/**
 * What a school year constructs, and what pupils answer. The triangle has a level side AB of 6 units,
 * a right angle at A and a side AC of the same length: much is right only there.
 */
const schoolYear: Record<string, { wanted: Draw; right: Draw[]; wrong: Draw[] }> = {
  'the midpoint of AB': {
    // The four wrong answers all start at (350, 400), the midpoint itself. They are a loose point,
    // a point that slides on AB, a typed radius of 3 units and an upright through the middle of
    // BC; none of these follows when the triangle is reshaped.
    wanted: (t, a, b) => t.middle(a, b),
    right: [
      (t, a, b) => t.meet(byCompass(t, a, b), t.line(a, b)),
      (t, a, b) => t.cut(t.segment(a, b), t.radius(a, `${t.length(a, b)}/2`)),
      (t, a, b, c) => t.meet(t.line(a, b), t.line(c, t.moved(a, c, b))),
    ],
    wrong: [
      t => t.free(350, 400),
      (t, a, b) => t.onLine(t.segment(a, b), 0.5),
      (t, a, b) => t.cut(t.segment(a, b), t.radius(a, '3')),
      (t, a, b, c) => t.meet(t.line(a, b), t.upright(t.middle(b, c))),
    ],
  },
  'the perpendicular bisector of AB': {
    // In the triangle as given the wrong lines coincide with the bisector, since AB is level and
    // AC upright. The last wrong answer goes through the right points, but is a segment where a
    // line is wanted.
    wanted: (t, a, b) => t.bisector(a, b),
    right: [
      (t, a, b) => byCompass(t, a, b),
      (t, a, b) => t.perpendicular(t.middle(a, b), t.line(a, b)),
      (t, a, b) => t.line(t.turned(b, a, '60'), t.turned(a, b, '60')),
    ],
    wrong: [
      (t, a, b) => t.line(t.middle(a, b), t.free(350, 90)),
      (t, a, b) => t.upright(t.middle(a, b)),
      (t, a, b, c) => t.parallel(t.middle(a, b), t.line(a, c)),
      (t, a, b) => t.segment(t.turned(b, a, '60'), t.turned(a, b, '60')),
    ],
  },
  'the height on BC': {
    // With equal sides at A the median and the bisector of the angle lie on the height as well, so
    // only a changed triangle exposes them.
    wanted: (t, a, b, c) => t.perpendicular(a, t.line(b, c)),
    right: [
      (t, a, b, c) => t.line(a, t.reflected(a, t.line(b, c))),
      (t, a, b, c) => {
        // Both circles pass through A, so they meet in A and in its mirror image in BC. The line
        // through the two crossings is perpendicular to BC wherever the points are.
        const [one, two] = [t.circle(b, a), t.circle(c, a)]
        return t.line(t.cross(one, two, 1), t.cross(one, two, 2))
      },
    ],
    wrong: [(t, a, b, c) => t.line(a, t.middle(b, c)), (t, a, b, c) => t.halving(b, a, c)],
  },
  'the bisector of the angle at A': {
    // A typed 45 is half of the angle only while it is right, whereas half of the measured angle
    // follows it. The last wrong answer bisects the outer angle and is off from the start.
    wanted: (t, a, b, c) => t.halving(b, a, c),
    right: [
      (t, a, b, c) => {
        // The loose point is about 63 pixels from A, so the circle cuts both sides, which are 300
        // long. The two cuts are equally far from A, so their perpendicular bisector halves the
        // angle.
        const round = t.circle(a, t.free(260, 420))
        const [p, q] = [t.cut(t.segment(a, b), round), t.cut(t.segment(a, c), round)]
        return byCompass(t, p, q)
      },
      (t, a, b, c) => {
        const angle = t.r.add(CMesureAngleGeometrique, { a: b, o: a, b: c })
        return t.line(a, t.turned(b, a, `${angle.getNom()}/2`))
      },
    ],
    wrong: [
      (t, a, b, c) => t.line(a, t.middle(b, c)),
      (t, a, b) => t.line(a, t.turned(b, a, '45')),
      (t, a, b, c) => t.halving(t.scaled(b, a, '-1'), a, c),
    ],
  },
  'the parallel to AB through C': {
    // The third right answer finds the fourth corner of a parallelogram: it is as far from C as B
    // is from A, and as far from B as C is from A. Crossing 2 is needed: at the start it lies at
    // (500, 100), while crossing 1 falls on A.
    wanted: (t, a, b, c) => t.parallel(c, t.line(a, b)),
    right: [
      (t, a, b, c) => t.line(c, t.moved(c, a, b)),
      (t, a, b, c) => t.perpendicular(c, t.perpendicular(c, t.line(a, b))),
      (t, a, b, c) => t.line(c, t.cross(t.compass(c, a, b), t.compass(b, a, c), 2)),
    ],
    wrong: [(t, _, __, c) => t.level(c), (t, a, _, c) => t.perpendicular(c, t.line(a, c))],
  },
  'the top of the equilateral triangle over AB': {
    // Going from A to B the first crossing lies to the right, which is below AB on the screen. The
    // wanted top is above, hence the 2, and leaving it out gives the wrong triangle. The other
    // wrong answer starts at the top but can slide along the circle.
    wanted: (t, a, b) => t.turned(b, a, '60'),
    right: [
      (t, a, b) => t.cross(t.circle(a, b), t.circle(b, a), 2),
      (t, a, b) => t.cut(t.bisector(a, b), t.circle(a, b), 2),
    ],
    wrong: [
      (t, a, b) => t.cross(t.circle(a, b), t.circle(b, a)),
      (t, a, b) => t.onCircle(t.circle(a, b), 60),
    ],
  },
  'the square on AB': {
    // The first wrong answer uses C, which makes a square only because AC is as long as AB and
    // perpendicular to it. The second is a true square, but on the other side of AB.
    wanted: (t, a, b) => t.polygon(a, b, t.turned(a, b, '-90'), t.turned(b, a, '90')),
    right: [
      (t, a, b) => {
        const d = t.cut(t.perpendicular(a, t.line(a, b)), t.circle(a, b), 2)
        return t.polygon(d, a, b, t.moved(d, a, b))
      },
    ],
    wrong: [
      (t, a, b, c) => t.polygon(a, b, t.moved(c, a, b), c),
      (t, a, b) => t.polygon(a, b, t.turned(a, b, '90'), t.turned(b, a, '-90')),
    ],
  },
  'the image of C under the reflection in AB': {
    // The point opposite to C about A is (200, 700), and with a right angle at A the mirror image
    // is there too. For other angles the two part, which is why both wrong answers fail.
    wanted: (t, a, b, c) => t.reflected(c, t.line(a, b)),
    right: [
      (t, a, b, c) => t.cross(t.circle(a, c), t.circle(b, c)),
      (t, a, b, c) => {
        const upright = t.perpendicular(c, t.line(a, b))
        return t.cut(upright, t.circle(t.meet(upright, t.line(a, b)), c))
      },
    ],
    wrong: [(t, a, _, c) => t.scaled(c, a, '-1'), (t, a, _, c) => t.turned(c, a, '180')],
  },
  'the circle through A, B and C': {
    // In a right-angled triangle the centre of this circle is the middle of the longest side, and
    // the radius is 3·√2 units, about 212 pixels. Both facts hold just for the starting shape.
    wanted: (t, a, b, c) => t.circle(t.meet(t.bisector(a, b), t.bisector(a, c)), a),
    right: [
      (t, a, b, c) => t.circle(t.meet(byCompass(t, b, c, t.free(280, 380)), t.bisector(a, b)), c),
    ],
    wrong: [
      (t, a, b, c) => t.circle(t.middle(b, c), a),
      (t, a, b, c) => t.radius(t.meet(t.bisector(a, b), t.bisector(a, c)), '3*sqrt(2)'),
    ],
  },
  'the circle that touches the sides': {
    // Two bisectors settle the centre, and the foot of a perpendicular settles the radius. The
    // right answer takes another pair of angles and another side; the wrong one takes an upright,
    // which meets AB in the foot only while AB is level.
    wanted(t, a, b, c) {
      const centre = t.meet(t.halving(b, a, c), t.halving(a, b, c))
      return t.circle(centre, t.meet(t.perpendicular(centre, t.line(a, b)), t.line(a, b)))
    },
    right: [
      (t, a, b, c) => {
        const centre = t.meet(t.halving(a, c, b), t.halving(a, b, c))
        return t.circle(centre, t.meet(t.perpendicular(centre, t.line(b, c)), t.line(b, c)))
      },
    ],
    wrong: [
      (t, a, b, c) => {
        const centre = t.meet(t.halving(b, a, c), t.halving(a, b, c))
        return t.circle(centre, t.meet(t.upright(centre), t.line(a, b)))
      },
    ],
  },
  'a tangent from A to the circle around B': {
    // The circle whose diameter is AB contains the points from which AB is seen at a right angle.
    // Where it crosses the circle around B, radius and line to A are perpendicular, so that line
    // touches.
    wanted(t, a, b, c) {
      const round = t.circle(b, t.middle(b, c))
      return t.line(a, t.cross(round, t.circle(t.middle(a, b), a)))
    },
    right: [
      (t, a, b, c) => {
        // The tangent at a point of a larger circle, turned back.
        const round = t.circle(b, t.middle(b, c))
        // This point is one radius from B towards A. The perpendicular there meets the larger
        // circle in far, and triangle B, far, touching equals the one wanted, so far and A swap
        // roles: the segment to far cuts the small circle where the line from A touches it. The
        // wrong answer starts there too, since cos 45° = 212/300, but its point slides.
        const touching = t.cut(t.segment(b, a), round)
        const far = t.cut(t.perpendicular(touching, t.line(a, b)), t.circle(b, a), 2)
        return t.line(a, t.cut(t.segment(b, far), round))
      },
    ],
    wrong: [(t, a, b, c) => t.line(a, t.onCircle(t.circle(b, t.middle(b, c)), 135))],
  },
  'the point at a third of AB': {
    // With AB at 6 units, a third is 2 units or 100 pixels. The wrong answers start exactly there,
    // one as a point that slides and one by a typed radius that ignores a change of AB.
    wanted: (t, a, b) => t.scaled(b, a, '1/3'),
    right: [
      (t, a, b) => {
        // Equal ratios on two lines through A: one is a third of the way to three, so the parallel
        // through it to the line from three to B cuts AB at a third. The place of the loose point
        // does not matter.
        const one = t.free(250, 330)
        const three = t.scaled(one, a, '3')
        return t.meet(t.parallel(one, t.line(three, b)), t.line(a, b))
      },
      (t, a, b, c) => {
        // The medians meet two thirds of the way from each corner to the opposite side. The
        // parallel to AC through that point therefore crosses AB a third of the way from A.
        const centre = t.meet(t.line(a, t.middle(b, c)), t.line(b, t.middle(a, c)))
        return t.meet(t.parallel(centre, t.line(a, c)), t.line(a, b))
      },
    ],
    wrong: [
      (t, a, b) => t.onLine(t.segment(a, b), 1 / 3),
      (t, a, b) => t.cut(t.segment(a, b), t.radius(a, '2')),
    ],
  },
  'a point from which AB is seen at a right angle': {
    // The wanted point is one choice among many: whatever stays on the circle with diameter AB is
    // right, at 70 degrees or at 130. The loose point (350, 250) is on that circle at the start,
    // 150 pixels above the middle, but leaves it when A or B moves.
    wanted: (t, a, b) => t.onCircle(t.circle(t.middle(a, b), a), 70),
    right: [
      (t, a, b) => t.onCircle(t.circle(t.middle(b, a), b), 130),
      (t, a, b, c) =>
        t.meet(t.perpendicular(a, t.line(b, t.middle(a, c))), t.line(b, t.middle(a, c))),
      (t, a, b) => t.cut(t.bisector(a, b), t.circle(t.middle(a, b), b)),
    ],
    wrong: [t => t.free(350, 250), (t, a, b) => t.onLine(t.bisector(a, b), 0.5)],
  },
  'any perpendicular to AB': {
    // Here the place along AB is free and the direction is not. Answers at other places are
    // accepted, also those fixed by the middle or by C, while an upright and a line through a
    // loose point only look perpendicular at the start.
    wanted(t, a, b) {
      const line = t.line(a, b)
      return t.perpendicular(t.onLine(line, 0.5), line)
    },
    right: [
      (t, a, b) => {
        const line = t.line(a, b)
        return t.perpendicular(t.onLine(line, 0.2), line)
      },
      (t, a, b) => t.bisector(a, b),
      (t, a, b, c) => t.line(c, t.reflected(c, t.line(a, b))),
    ],
    wrong: [
      t => t.upright(t.free(300, 200)),
      (t, a, b) => t.line(t.onLine(t.line(a, b), 0.5), t.free(350, 90)),
    ],
  },
  'the curve of the midpoint between C and a point of a circle': {
    // Halving towards C turns the circle around A into one of half the size. The last wrong answer
    // covers that very circle in every position, since B lies on the driving circle, yet the test
    // expects a circle to be refused for this curve.
    wanted(t, a, b, c) {
      const driver = t.onCircle(t.circle(a, b), 20)
      return t.locus(t.middle(c, driver), driver)
    },
    right: [
      (t, a, b, c) => {
        // Starting the running point elsewhere and tracing 350 points instead of 100 makes no
        // difference: the curve counts, not how it is sampled.
        const driver = t.onCircle(t.circle(a, b), 200)
        return t.locus(t.scaled(driver, c, '1/2'), driver, 350)
      },
    ],
    wrong: [
      (t, a, b, c) => {
        // A factor of 0.49 gives a circle with a radius of 147 pixels instead of 150, which has to
        // be noticed.
        const driver = t.onCircle(t.circle(a, b), 200)
        return t.locus(t.scaled(driver, c, '0.49'), driver)
      },
      (t, a, b, c) => {
        // This copy of C has the right coordinates now, but stays behind when C is dragged.
        const driver = t.onCircle(t.circle(a, b), 200)
        return t.locus(t.middle(t.free(c.x, c.y), driver), driver)
      },
      (t, a, b, c) => t.circle(t.middle(a, c), t.middle(b, c)),
    ],
  },
}

/** How many of 20 judgements find each answer right: moves are random, and all have to agree. */
const judged = <T>(answers: readonly T[], exerciseWith: (answer: T) => { judge(): boolean }) =>
  answers.map(answer => {
    // The figure is built once for an answer and judged twenty times. A count between 0 and 20
    // would mean that the verdict depends on the random moves, which a plain true or false would
    // hide.
    const { judge } = exerciseWith(answer)
    return Array.from({ length: 20 }, judge).filter(Boolean).length
  })

test.each(Object.entries(schoolYear))('%s', (_, { wanted, right, wrong }) => {
  // Adapts a drawing that wants tools to a build that gets a recipe. The instruments keep no state
  // of their own besides the recipe, so making them anew for each drawing does no harm.
  const draw = (drawn: Draw) => (r: Recipe, corners: Corners) => drawn(instruments(r), ...corners)
  const answered = (answers: readonly Draw[]) =>
    judged(answers, answer => exercise(draw(wanted), draw(answer)))
  // Right and wrong answers are compared in one expectation, so a failure shows the counts of the
  // whole exercise at once.
  expect([answered(right), answered(wrong)]).toEqual([right.map(() => 20), wrong.map(() => 0)])
})

/** An exercise on something else than three free points. */
function on<G>(
  given: (t: Instruments) => G,
  exercise: Record<'wanted' | 'right' | 'wrong' | 'alsoRight' | 'alsoWrong', DrawOn<G>>,
  commentaireMacro = '',
) {
  const draw = (drawn: DrawOn<G>) => (r: Recipe, on: G) => drawn(instruments(r), on)
  const { wanted, right, alsoRight, wrong, alsoWrong } = exercise
  // Returns a function instead of building straight away: the tables are evaluated when the module
  // loads, before beforeAll has set the texts. The order of the answers here is the order of the
  // four counts expected below.
  return () =>
    judged([right, alsoRight, wrong, alsoWrong], answer =>
      exerciseOn(r => given(instruments(r)), draw(wanted), draw(answer), { commentaireMacro }),
    )
}

type DrawOn<G> = (t: Instruments, given: G) => CElementBase | readonly CElementBase[]

const sliderOfTeacher = (masque: boolean) =>
  on(
    t => {
      t.slider('k', false)
      // The loop runs before the two points are added, so it hides or shows the parts of the
      // slider alone.
      for (const object of t.r.list.col) Object.assign(object, { masque })
      return [t.free(300, 300), t.free(360, 280)] as const
    },
    {
      // The statement does not name k here, in contrast to the exercises with '{k}', so a typed
      // number is accepted for it. The expected one is 2.5, and the same point is reached from the
      // other end, because A + 2.5·AB = B + 1.5·AB, the factor -1.5 about B.
      wanted: (t, [a, b]) => t.scaled(b, a, 'k'),
      right: (t, [a, b]) => t.scaled(b, a, '2.5'),
      alsoRight: (t, [a, b]) => t.scaled(a, b, '-1.5'),
      wrong: (t, [a, b]) => t.scaled(b, a, '2'),
      alsoWrong: (t, [a, b]) => t.scaled(b, a, '-2.5'),
    },
  )

/**
 * Most exercises on curves need no more than a frame and its horizontal axis, along which the
 * running point of curve moves.
 */
const onAxis = (t: Instruments) => {
  const rep = t.frame()
  return { rep, axis: t.line(rep.o, rep.i) }
}

/** What is given is hidden, lies on a grid, runs to infinity or has a + and a -; or nothing is. */
const others = {
  'the centre of a circle': on(
    t => {
      // The solution is this hidden point itself, so the pupil has to find it from the circle. A
      // loose point at (400, 300) has the same place but no tie to the circle.
      const centre = Object.assign(t.free(400, 300), { masque: true })
      return { centre, round: t.circle(centre, t.free(520, 340)) }
    },
    {
      wanted: (_, { centre }) => centre,
      right(t, { round }) {
        // Three points on the circle suffice, wherever they slide: the bisectors of two chords
        // meet in the centre.
        const [a, b, c] = [10, 100, 200].map(degrees => t.onCircle(round, degrees))
        return t.meet(t.bisector(a, b), t.bisector(b, c))
      },
      alsoRight: (t, { round }) => t.r.add(CCentreCercle, { cercleAssocie: round }),
      wrong: t => t.free(400, 300),
      alsoWrong: (t, { round }) =>
        t.r.add(CPointInterieurCercle, { cercleAssocie: round, rapportHomothetie: 0 }),
    },
  ),
  'the midpoint of two crossings of a grid': on(
    t => {
      // The crossings (-4; 1) and (2; 5) have their middle at (-1; 3), which is a crossing too.
      // Naming that place by grid or by coordinates is refused, as it no longer fits once a
      // crossing has been moved.
      const rep = t.frame()
      return { rep, a: t.crossing(rep, -4, 1), b: t.crossing(rep, 2, 5) }
    },
    {
      wanted: (t, { a, b }) => t.middle(a, b),
      right: (t, { a, b }) => t.meet(t.bisector(a, b), t.line(a, b)),
      alsoRight: (t, { a, b }) => t.scaled(b, a, '1/2'),
      wrong: (t, { rep }) => t.crossing(rep, -1, 3),
      alsoWrong: (t, { rep }) => t.r.at(rep, '-1', '3'),
    },
  ),
  'a line through two crossings': on(t => t.frame(), {
    // The line is y = 2x - 1, and the right answers take other points of it: (1; 1) with (3; 5),
    // and (-1; -3) with (0.5; 0). The first wrong one uses a loose point at pixel (440, 260),
    // which is (1; 1) only until the frame changes.
    wanted: (t, rep) => t.line(t.r.at(rep, '0', '-1'), t.r.at(rep, '2', '3')),
    right: (t, rep) => t.line(t.crossing(rep, 1, 1), t.crossing(rep, 3, 5)),
    alsoRight: (t, rep) => t.line(t.crossing(rep, -1, -3), t.r.at(rep, '0.5', '0')),
    wrong: (t, rep) => t.line(t.crossing(rep, 0, -1), t.free(440, 260)),
    alsoWrong: (t, rep) => t.line(t.crossing(rep, 0, -1), t.crossing(rep, 2, 2)),
  }),
  'a point inside a triangle': on(t => t.polygon(...triangle(t.r)), {
    wanted: (t, polygoneAssocie) =>
      t.r.add(CPointInterieurPolygone, { polygoneAssocie, alpha: 0.4, beta: 0.3, gamma: 0.3 }),
    // A loose point is right here, since the whole inside is wanted. At x = 420 the long side runs
    // at y = 320, so the point (420, 160) of the first wrong answer lies outside.
    right: t => t.free(260, 340),
    alsoRight: (t, { colPoints: [a, b, c] }) => t.middle(t.middle(a, b), c),
    wrong: t => t.free(420, 160),
    alsoWrong: (t, { colPoints: [a, b, c] }) => t.moved(b, a, c),
  }),
  'any rectangle, filled': on(() => null, {
    // By its diagonals: their meet is no corner.
    wanted(t) {
      // Equal diagonals that halve each other make a rectangle, whatever the angles 20 and 100
      // become. The centre and the point that sets the radius belong to the solution, though
      // neither is a corner.
      const [o, round] = [t.free(400, 300), t.free(550, 350)]
      const [a, b] = [20, 100].map(degrees => t.onCircle(t.circle(o, round), degrees))
      return t.filled(a, b, t.turned(a, o, '180'), t.turned(b, o, '180'))
    },
    right(t) {
      // The corner d may slide along the perpendicular, which changes the rectangle into another
      // one. That is allowed, since the size was never asked for.
      const [a, b] = [t.free(100, 400), t.free(300, 350)]
      const d = t.onLine(t.perpendicular(a, t.line(a, b)), 0.5)
      return t.filled(a, b, t.moved(b, a, d), d)
    },
    alsoRight(t) {
      // Lines with fixed directions are right in this exercise: through two opposite corners they
      // enclose a rectangle however these are dragged.
      const [a, c] = [t.free(100, 100), t.free(300, 350)]
      return t.filled(a, t.meet(t.level(a), t.upright(c)), c, t.meet(t.level(c), t.upright(a)))
    },
    // Four loose corners form a rectangle only until one is dragged. The other wrong answer ties
    // the fourth corner, but leaves the right angle at the second to chance, so it ends as a
    // parallelogram.
    wrong: t => t.filled(t.free(100, 100), t.free(300, 100), t.free(300, 200), t.free(100, 200)),
    alsoWrong(t) {
      const [a, b, c] = [t.free(100, 400), t.free(300, 400), t.free(300, 200)]
      return t.filled(a, b, c, t.moved(c, b, a))
    },
  }),
  'any triangle ABC with a right angle at C': on(() => null, {
    // C runs on the circle with diameter AB, so its angle stays right. The names matter: a right
    // angle at A, or corners without names, is refused, while swapping A and B is fine.
    wanted(t) {
      const [a, b] = [t.named('A', t.free(200, 400)), t.named('B', t.free(500, 350))]
      return t.polygon(a, b, t.named('C', t.onCircle(t.circle(t.middle(a, b), a), 70)))
    },
    right: t => t.corner('C', 'A', 'B'),
    alsoRight: t => t.corner('C', 'B', 'A'),
    wrong: t => t.corner('A', 'B', 'C'),
    alsoWrong: t => t.corner('', '', ''),
  }),
  'the curve of (x; 1/x)': on(onAxis, {
    // Curves are compared as sets of points: u runs backwards in '-u' with '-1/u', and the curve
    // stays the same. A factor of 1.01 is enough to make it another one.
    wanted: (t, { rep, axis }) => t.curve(rep, axis, 'x', '1/x'),
    right: (t, { rep, axis }) =>
      Object.assign(t.curve(rep, axis, 'u', '1/u'), { gestionDiscontinuite: false }),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, '-u', '-1/u'),
    wrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', '-1/u'),
    alsoWrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', '1.01/u'),
  }),
  'the graph of 1/x for x > 0, with a sign at its end far above': on(onAxis, {
    // The sign at the end is part of what is wanted, so a plain curve of 1/x is refused; it also
    // has a branch for negative x.
    wanted: (t, { rep }) => t.openGraph(rep, '1/x'),
    right: (t, { rep }) => t.openGraph(rep, '1/x'),
    alsoRight: (t, { rep }) => t.openGraph(rep, 'x/x^2'),
    wrong: (t, { rep }) => t.openGraph(rep, '1.01/x'),
    alsoWrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', '1/u'),
  }),
  'the curve of (x; e^x), which leaves the largest numbers behind': on(onAxis, {
    wanted: (t, { rep, axis }) => t.curve(rep, axis, 'x', 'exp(x)'),
    // exp(u/2)^2 equals exp(u), and '-u' with 'exp(-u)' runs through the same curve from the other
    // side. The first wrong answer is the mirror image, as only its y has the minus.
    right: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'exp(u/2)^2'),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, '-u', 'exp(-u)'),
    wrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'exp(-u)'),
    alsoWrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', '1.01*exp(u)'),
  }),
  'the curve of (x; x³/4), drawn by points that are where the wrong ones have ended': on(onAxis, {
    wanted: (t, { rep, axis }) => t.curve(rep, axis, 'x', 'x^3/4'),
    // With x = -8u the height x³/4 is -512u³/4 = -128u³. The root to the power 0 is 1 where 3 - 8u
    // is positive and has no value where it is negative, so the wrong curve ends at u = 0.375,
    // that is at x = -3. With -12u the other one ends there too, at u = 0.25.
    right: (t, { rep, axis }) => t.curve(rep, axis, '-8*u', '-128*u^3'),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, '-u', '-u^3/4'),
    wrong: (t, { rep, axis }) => t.curve(rep, axis, '-8*u', '-128*u^3*sqrt(3-8*u)^0'),
    alsoWrong: (t, { rep, axis }) => t.curve(rep, axis, '-12*u', '-432*u^3*sqrt(3-12*u)^0'),
  }),
  'the graph of 2x - 1, drawn with a ruler': on(onAxis, {
    wanted: (t, { rep, axis }) => t.curve(rep, axis, 'x', '2*x-1'),
    // A graph that happens to be straight can be answered with a line. The ray below starts at
    // (-50; -101), which is on y = 2x - 1 and 2000 pixels left of the origin, yet it is refused
    // because it has an end.
    right: (t, { rep }) => t.line(t.crossing(rep, 0, -1), t.crossing(rep, 2, 3)),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'u+u-1'),
    wrong: (t, { rep }) => t.line(t.crossing(rep, 0, -1), t.crossing(rep, 2, 4)),
    // It begins far beside the window.
    alsoWrong: (t, { rep }) =>
      t.r.add(CDemiDroiteOA, { o: t.crossing(rep, -50, -101), a: t.crossing(rep, 2, 3) }),
  }),
  'the same for x from 0 to 3': on(onAxis, {
    // The running point is bound to a segment of the axis instead of the axis, so the graph ends
    // at (0; -1) and (3; 5). A segment between those points is the same, while a shorter one or
    // the whole line is not.
    wanted: (t, { rep }) =>
      t.curve(rep, t.segment(t.crossing(rep, 0, 0), t.crossing(rep, 3, 0)), 'x', '2*x-1'),
    right: (t, { rep }) => t.segment(t.crossing(rep, 3, 5), t.crossing(rep, 0, -1)),
    alsoRight: (t, { rep }) => t.segment(t.r.at(rep, '0', '-1'), t.r.at(rep, '3', '5')),
    wrong: (t, { rep }) => t.segment(t.crossing(rep, 2, 3), t.crossing(rep, 0, -1)),
    alsoWrong: (t, { rep }) => t.line(t.crossing(rep, 3, 5), t.crossing(rep, 0, -1)),
  }),
  'any line of slope 1, as a graph': on(onAxis, {
    wanted: (t, { rep }) =>
      t.parallel(t.free(300, 90), t.line(t.crossing(rep, 0, 0), t.crossing(rep, 1, 1))),
    // The roles are reversed here: a line is wanted and a graph answers. (u²+2u)/u is u + 2 with
    // one point missing at 0, which is tolerated; exp(ln(u)) is u for positive u only, half a
    // line. A ripple of a thousandth of a unit, 0.04 pixels here, is refused as well.
    right: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'u-3'),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, 'u', '(u^2+2*u)/u'),
    wrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'exp(ln(u))'),
    alsoWrong: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'u+sin(u)/1000'),
  }),
  'a level line with a gap, as a graph': on(onAxis, {
    // The product under the root is negative between 5.2 and 6.2, so the graph has no points there
    // and is at height 1 elsewhere. An unbroken line at that height is refused.
    wanted: (t, { rep, axis }) => t.curve(rep, axis, 'x', '1+0*sqrt((x-5.2)*(x-6.2))'),
    right: (t, { rep, axis }) => t.curve(rep, axis, 'u', 'sqrt((u-5.2)*(u-6.2))^0'),
    alsoRight: (t, { rep, axis }) => t.curve(rep, axis, '-u', '1+0*sqrt((u+5.2)*(u+6.2))'),
    wrong: (t, { rep }) => t.line(t.crossing(rep, 0, 1), t.crossing(rep, 1, 1)),
    alsoWrong: (t, { rep }) => t.line(t.crossing(rep, 0, 0), t.crossing(rep, 1, 0)),
  }),
  'where the foot of a point goes that runs round a circle': on(
    t => {
      const [o, a] = [t.free(300, 300), t.free(420, 260)]
      return { o, a, axis: t.line(o, a), running: t.onCircle(t.circle(o, a), 70) }
    },
    {
      wanted: (t, { axis, running }) =>
        t.locus(t.meet(t.perpendicular(running, axis), axis), running),
      // The foot runs to and fro along a diameter, so the path is the segment from a to the point
      // opposite, and a plain segment is accepted for a traced curve. Half the diameter, or one
      // that is 1% of a radius too long, is not.
      right: (t, { o, a }) => t.segment(a, t.scaled(a, o, '-1')),
      alsoRight: (t, { axis, running }) =>
        t.locus(t.middle(running, t.reflected(running, axis)), running),
      wrong: (t, { o, a }) => t.segment(o, a),
      alsoWrong: (t, { o, a }) => t.segment(a, t.scaled(a, o, '-1.01')),
    },
  ),
  'the highest point of a curve': on(
    t => {
      // The greatest value is 4 at x = 1. Over 0 to 3 the search gives m = 1 and the point (1; 4);
      // over 2 to 3 it gives m = 2 and the point (2; 3), so a badly chosen interval is told apart.
      const calcul = t.r.formula('4-(x-1)^2', ['x'])
      const f = t.r.add(CFonc, { nomCalcul: 'f', nomsVariables: 'x', calcul })
      // This is a tool handed to the answer and is not called while the given is built, so the
      // measure m belongs to the pupil's work.
      const greatest = (a: string, b: string) =>
        t.r.add(CMaxFonc, {
          nomCalcul: 'm',
          fonctionAssociee: f,
          a: t.r.value(a),
          b: t.r.value(b),
        })
      return { rep: t.frame(), greatest }
    },
    {
      wanted: (t, { rep }) => t.r.at(rep, '1', '4'),
      right(t, { rep, greatest }) {
        greatest('0', '3')
        return t.r.at(rep, 'm', 'f(m)')
      },
      alsoRight: (t, { rep }) => t.crossing(rep, 1, 4),
      wrong(t, { rep, greatest }) {
        greatest('2', '3')
        return t.r.at(rep, 'm', 'f(m)')
      },
      alsoWrong: t => t.free(440, 140),
    },
  ),
  'a circle of three units, where the unit is hidden': on(
    t => {
      const ends = [t.free(20, 580), t.free(70, 580)] as const
      t.r.unit(...ends)
      // The unit cannot be seen, but a length may still be typed in it, also as '1+2', or obtained
      // by tripling a radius of 1. The circle through (550, 300) has the same 150 pixels, but by a
      // loose point.
      for (const end of ends) end.masque = true
      return t.free(400, 300)
    },
    {
      wanted: (t, o) => t.radius(o, '3'),
      right: (t, o) => t.radius(o, '1+2'),
      alsoRight: (t, o) => t.circle(o, t.scaled(t.onCircle(t.radius(o, '1'), 60), o, '3')),
      wrong: (t, o) => t.radius(o, '2'),
      alsoWrong: (t, o) => t.circle(o, t.free(550, 300)),
    },
  ),
  'M with AM = k AB': on(
    t => {
      // k starts at 2 and can go from -5 to 5. min(k,3) agrees with k up to 3 and abs(k) from 0
      // on, so both fit at the start and are found out only by other values of k.
      const bounds = { valeurMini: -5, valeurMaxi: 5, valeurPas: 0.5, dialogueAssocie: true }
      t.r.add(CVariableBornee, { nomCalcul: 'k', valeur: 2, ...bounds })
      return [t.free(300, 300), t.free(360, 280)] as const
    },
    {
      wanted: (t, [a, b]) => t.scaled(b, a, 'k'),
      // About B the factor has to be 1 - k: B + (1-k)·(A-B) is A + k·(B-A), the wanted point.
      right: (t, [a, b]) => t.scaled(a, b, '1-k'),
      alsoRight: (t, [a, b]) => t.scaled(t.scaled(b, a, '-1'), a, '-k'),
      wrong: (t, [a, b]) => t.scaled(b, a, 'min(k,3)'),
      alsoWrong: (t, [a, b]) => t.scaled(b, a, 'abs(k)'),
    },
    '{k}',
  ),
  'the same with a slider that goes in steps': on(
    t => {
      // Stepping does not change the rule: the answer has to follow k. k^2 agrees with it at 0 and
      // 1 only, and a constant factor of 1 at a single value.
      t.slider('k')
      return [t.free(300, 300), t.free(360, 280)] as const
    },
    {
      wanted: (t, [a, b]) => t.scaled(b, a, 'k'),
      right: (t, [a, b]) => t.scaled(a, b, '1-k'),
      alsoRight: (t, [a, b]) => t.scaled(t.scaled(b, a, '2*k'), a, '1/2'),
      wrong: (t, [a, b]) => t.scaled(b, a, '1'),
      alsoWrong: (t, [a, b]) => t.scaled(b, a, 'k^2'),
    },
    '{k}',
  ),
  'a number that the statement tells, set by a slider': sliderOfTeacher(false),
  'the same with a slider that is hidden': sliderOfTeacher(true),
}

test.each(Object.entries(others))('%s', (_, judgements) => {
  // The two right answers come first, then the two wrong ones, in the order in which the exercise
  // was unpacked by on.
  expect(judgements()).toEqual([20, 20, 0, 0])
})

type DrawOnAxis = DrawOn<ReturnType<typeof onAxis>>

/**
 * Takes y before x, because most graphs run with x = u. Where x is another formula, y has to be
 * written in the same letter u, as in '4*u^2' with '2*u' for y = x².
 */
const graphOf =
  (y: string, x = 'u'): DrawOnAxis =>
  (t, { rep, axis }) =>
    t.curve(rep, axis, x, y)
/**
 * The running point lives on the segment from the origin to (end; 0), so the graph stops at end.
 * At that one value a step function may already leap: intgr(3) is 3 where the matching answer says
 * 2, and such a single point is not held against it.
 */
const graphUpTo =
  (end: number, y: string): DrawOnAxis =>
  (t, { rep }) =>
    t.curve(rep, t.segment(rep.o, t.crossing(rep, end, 0)), 'u', y)
const diagonalUpTo =
  (end: number): DrawOnAxis =>
  (t, { rep }) =>
    t.segment(rep.o, t.crossing(rep, end, end))
/**
 * The second point lies 2 to the right and 1 up, so these rays have slope 1/2. Those from (0; 0)
 * and from (-2; -1) are on one line and differ only in where they end.
 */
const rayFrom =
  (x: number, y: number): DrawOnAxis =>
  (t, { rep }) =>
    t.r.add(CDemiDroiteOA, { o: t.crossing(rep, x, y), a: t.crossing(rep, x + 2, y + 1) })
/** The path of the midpoint between (0; 2) and a point that runs along a ray from there. */
const halfway: DrawOnAxis = (t, { rep }) => {
  // The middle between the end of a ray and a point on it is on the same ray, so the path is the
  // ray from (0; 2) again. The matching wrong answer, the graph of u/2 + 2, goes on to the left of
  // it.
  const start = t.crossing(rep, 0, 2)
  const droiteLiee = t.r.add(CDemiDroiteOA, { o: start, a: t.crossing(rep, 2, 3) })
  const running = t.r.add(CPointLieDroite, { droiteLiee, abscisse: 1 })
  return t.locus(t.middle(start, running), running)
}

/** The path of the midpoint between the origin and a point that runs along a parabola. */
const besideParabola: DrawOnAxis = (t, { rep, axis }) => {
  // The middle between the origin and (x; x²) is (x/2; x²/2), which is a point of y = 2x². The
  // matching wrong answer is raised by 0.02 units, less than one pixel on either screen.
  const lieuAssocie = t.curve(rep, axis, 'x', 'x^2')
  const running = t.r.add(CPointLieLieuParPtLie, { lieuAssocie, abscisse: 1 })
  return t.locus(t.middle(rep.o, running), running)
}

/** Draws a power for x > 0 by a point that stays where it begins for more than half of its way. */
const lateGraph = (power: number) => graphOf(`(u-3+abs(u-3))^${power}`, 'u-3+abs(u-3)')

/** Curves that leap, end, turn or run to infinity, with answers that hardly differ. */
const curves: readonly (readonly [wanted: DrawOnAxis, right: DrawOnAxis, wrong: DrawOnAxis])[] = [
  [graphOf('si(u<1,-1,2)'), graphOf('si(u>-1,-1,2)', '-u'), graphOf('si(u<0.9,-1,2)')],
  [graphOf('intgr(u)'), graphOf('intgr(2*u)', '2*u'), graphOf('intgr(u+0.1)')],
  [
    graphOf('si(u<1.0125,1,3)'),
    graphOf('si(u<=1.0125,1,0)+si(u>=1.0125,3,0)'),
    graphOf('si(u<1.1,1,3)'),
  ],
  [graphOf('u-intgr(u)'), graphOf('2*u-intgr(2*u)', '2*u'), graphOf('abs(u-intgr(u))*sqrt(u-1)^0')],
  [graphUpTo(3, 'intgr(u)'), graphUpTo(3, 'si(u<1,0,si(u<2,1,2))'), graphUpTo(3, 'si(u<1,0,1)')],
  [graphUpTo(2, '-intgr(-u)'), graphUpTo(2, 'si(u<=1,1,2)'), graphUpTo(2, 'si(u<=1,1,2.1)')],
  [graphUpTo(1, 'u-intgr(u)'), diagonalUpTo(1), diagonalUpTo(2)],
  [lateGraph(3), graphOf('u^3*sqrt(u)^0'), lateGraph(2)],
  [graphOf('sqrt(u-2)'), graphOf('sqrt(-u-2)', '-u'), graphOf('sqrt(u-2)*sqrt(u-2.1)^0')],
  [graphOf('u^2'), graphOf('4*u^2', '2*u'), graphOf('u^2*sqrt((u-1)*(u-1.3))^0')],
  [graphOf('2*abs(u+0.5)'), graphOf('2*abs(3*u+0.5)', '3*u'), graphOf('2*abs(u+0.4)')],
  [graphOf('1/(u-1)^2'), graphOf('1/(2*u-1)^2', '2*u'), graphOf('1/(u-1.1)^2')],
  [graphOf('u/2+sqrt(u)^0-1'), rayFrom(0, 0), rayFrom(-2, -1)],
  [halfway, rayFrom(0, 2), graphOf('u/2+2')],
  [besideParabola, graphOf('2*u^2'), graphOf('2*u^2+0.02')],
  [diagonalUpTo(2), graphUpTo(2, 'u'), graphUpTo(2, '1.01*u')],
]

test.each([
  ['on a phone', 390, 600, 20],
  ['on a wide screen', 1900, 950, 40],
])('curves are told apart as well %s', (_, width, height, unit) => {
  // The same pairs are judged with 20 pixels to a unit and with 40. A leap that is off by 0.1 is
  // thus 2 pixels away on the small screen and 4 on the large one, while 19.5 or 47.5 units fit
  // across the window.
  const window = new WindowSize(width, height)
  const given = (r: Recipe) => {
    const t = instruments(r)
    const rep = t.frame(width / 2, height / 2, unit)
    return { rep, axis: t.line(rep.o, rep.i) }
  }
  // Each answer gets a figure of its own, with the wanted curve built again, so the right and the
  // wrong one cannot influence each other. One verdict per figure is asked for here, not twenty.
  const verdicts = curves.map(([wanted, ...answers]) =>
    answers.map(answer => {
      const draw = (drawn: DrawOnAxis) => (r: Recipe, on: ReturnType<typeof onAxis>) =>
        drawn(instruments(r), on)
      return exerciseOn(given, draw(wanted), draw(answer), {}, window).judge()
    }),
  )
  expect(verdicts).toEqual(curves.map(() => [true, false]))
})

/**
 * The centre of the circle through the three corners. If the corners lie on one line, the two
 * bisectors are parallel and the point does not exist.
 */
const centre: Build = (r, [a, b, c]) => {
  const t = instruments(r)
  return t.meet(t.bisector(a, b), t.bisector(a, c))
}

test('a wanted point can be chosen, and the rest is judged by that choice', () => {
  type Choice = (r: Recipe, corners: Corners) => readonly CElementBase[]
  // A tie to AB through the chosen point, against byEye, which joins it to a loose point 90 pixels
  // further down and so is upright only at the start.
  const through = (r: Recipe, [a, b]: Corners, p: CPt): CElementBase =>
    r.add(CDroitePerpendiculaire, { a: p, d: r.segment(a, b) })
  const byEye: typeof through = (r, _, p) => r.add(CDroiteAB, { a: p, b: r.point(p.x, p.y + 90) })
  const free =
    (x: number, y: number, drawn = through): Choice =>
    (r, corners) => {
      // The point P is returned with the line, so a solution asks for both. The pupil's P may be
      // elsewhere, and the line is then measured against the pupil's P.
      const p = r.point(x, y, { nom: 'P' })
      return [p, drawn(r, corners, p)]
    }
  const held =
    (abscisse: number): Choice =>
    (r, corners) => {
      // This P is bound to the side AC. The choice is limited to that side: another place on it is
      // accepted, a loose point beside it is not.
      const p = r.onLine(r.segment(corners[0], corners[2]), abscisse, { nom: 'P' })
      return [p, through(r, corners, p)]
    }
  const judge = (solution: Choice, answer: Choice) =>
    exercise(solution, (r, corners) => answer(r, corners)[0]).judge()
  expect(judge(free(300, 300), free(420, 210))).toBe(true)
  expect(judge(free(300, 300), free(420, 210, byEye))).toBe(false)
  expect(judge(held(0.3), held(0.7))).toBe(true)
  expect(judge(held(0.3), free(420, 210))).toBe(false)

  // The number of units in a length that nobody sees changes when the unit is dragged.
  const measured: Build = (r, [o]) => {
    // P and Q are 100 pixels apart, which is 2 units of 50 pixels, so a typed radius of 2 is the
    // same circle.
    const [point1, point2] = [r.point(300, 500, { nom: 'P' }), r.point(400, 500, { nom: 'Q' })]
    r.add(CLongueur, { point1, point2 })
    return r.add(CCercleOR, { o, r: r.value('PQ') })
  }
  expect(exercise(measured, (r, [o]) => instruments(r).radius(o, '2')).judge()).toBe(true)
  // A number that nobody can change stays what the statement tells, also where something shows it.
  const shownBy = (r: Recipe) => {
    const [t, corners] = [instruments(r), triangle(r)]
    // The circle below needs a unit already, so it is set here and exerciseOn adds none.
    r.unit(r.point(20, 580), r.point(70, 580))
    r.add(CVariableBornee, { nomCalcul: 'k', valeur: 2, valeurMaxi: 5 })
    t.radius(corners[0], 'k')
    return corners
  }
  const radius =
    (length: string): Build =>
    (r, [, b]) =>
      instruments(r).radius(b, length)
  expect(exerciseOn(shownBy, radius('k'), radius('2')).judge()).toBe(true)

  // Each of two points needs one of its own.
  const points =
    (count: number): Build =>
    r =>
      [100, 200].slice(0, count).map(x => r.point(x, 2 * x))
  expect([1, 2].map(count => exercise(points(2), points(count)).judge())).toEqual([false, true])
})

/** Right answers of which something has vanished since they were constructed. */
function draggedApart() {
  const flat = exercise(centre, centre)
  // C now lies on the line AB, at height 400. The bisectors of AB and AC are upright at x = 350
  // and x = 250 and no longer meet, so neither the wanted centre nor the answer exists at this
  // moment.
  flat.corners[2].placeEn(300, 400)
  const bisector =
    (draw: Draw): Build =>
    (r, corners) =>
      draw(instruments(r), ...corners)
  const apart = exercise(
    bisector((t, a, b) => t.bisector(a, b)),
    bisector(byCompass),
  )
  // After zooming, A is at (60, 120) and B at (150, 120), and the circles have a radius of about
  // 47. Dragging A to (800, 120) widens it to about 693, and the crossings move some 612 pixels
  // above and below that height, out of the window.
  apart.list.zoom(0, 0, 0.3)
  apart.corners[0].placeEn(800, 120)
  // Moving a free point does not by itself bring what hangs on it up to date, so the lists are
  // placed again before they are judged.
  for (const { list } of [flat, apart]) list.positionne(false, dimf)
  return [flat, apart]
}

test('what was given goes back to where it began, as the figure is zoomed now, and pins hold', () => {
  const r = new Recipe()
  const places = [10, 20, 30, 40, 50]
  // The first two points are pinned. They are at (10, 100) and (20, 400), and zooming leaves them
  // there while it halves the coordinates of the other three.
  const points = places.map((x, k) => r.point(x, x ** 2, { fixed: k < 2 }))
  const [o, i, j] = points
  // The grid point is counted in steps of 0.5 from an origin at 10, so -4 stands for 8, just at
  // the lower bound, and 3 for 11.5. Putting it back must not trip over the bounds.
  const [uniteX, abscisseOrigine, absMin, absMax] = ['0.5', '10', '8', '12'].map(x => r.value(x))
  const rep = r.add(CRepere, { o, i, j, uniteX, abscisseOrigine })
  const bounded = r.add(CPointBaseEnt, { rep, abs: -4, absLibres: false, absMin, absMax })
  r.list.positionne(false, dimf)
  const beginning = beginningOf(r.list, r.list.longueur())
  r.list.zoom(0, 0, 0.5)
  // Zooming alone is no change that has to be undone, hence false. After a point and the grid
  // point have moved, the same call reports true.
  expect(putBackToStart(r.list, beginning)).toBe(false)
  points[4].placeEn(7, 7)
  bounded.abs = 3
  expect(putBackToStart(r.list, beginning)).toBe(true)
  expect(bounded.abs).toBe(-4)
  // The dragged point returns to (25, 1250), its first place (50, 2500) at the present zoom of
  // 0.5, and not to the old coordinates.
  expect(points.map(({ x, y }) => [x, y])).toEqual([
    [10, 100],
    [20, 400],
    [15, 450],
    [20, 800],
    [25, 1250],
  ])
})

test('a figure zoomed and dragged about is judged as it was constructed, also when it is reopened', () => {
  // For a reopened figure the beginning is taken from the list after the dragging, so it holds the
  // disturbed places. The answers have to be found right from there as well, not only from the
  // beginning recorded at construction.
  const reopened = draggedApart().map(({ list, first }) =>
    validateAnswer(list, dimf, beginningOf(list, first)),
  )
  expect([...draggedApart().map(({ judge }) => judge()), ...reopened]).toEqual(Array(4).fill(true))
})

test('a name that is asked for counts, and what is missing is told once', () => {
  const named: Build = (r, corners) => Object.assign(centre(r, corners), { nom: 'O' })
  const { list, first, judge } = exercise(named, centre)
  // The point is in the right place and lacks only its name, which is enough for a refusal.
  expect(judge()).toBe(false)
  expect(getMissingNames(list, first)).toEqual(['O'])
  // Passing the length of the list as the first index means that nothing counts as an answer yet,
  // so the point itself is reported as missing.
  expect(getMissingTypes(list, list.longueur())).toEqual(['point'])
  const onCircle: Build = (r, [a, b]) =>
    instruments(r).onCircle(r.add(CCercleOA, { o: a, a: b }), 9)
  const built = exercise(onCircle, centre)
  // The kind is compared loosely: a point bound to a circle is wanted, and an intersection point
  // fulfils the kind, though not the place.
  expect(getMissingTypes(built.list, built.first)).toEqual([])
  expect(exercise(named, named).judge()).toBe(true)
  // A segment is known by its ends, of which only one can be seen.
  const missing = ['T', ''].map(nom => {
    // The end S is a given corner and can be seen, so its name is not asked for. The other end
    // belongs to the hidden solution: its name T is missing, while an empty name leaves nothing to
    // ask.
    const toHidden: Build = (r, [a]) =>
      r.segment(Object.assign(a, { nom: 'S' }), r.point(90, 50, { nom }))
    const half = exercise(toHidden, centre)
    return getMissingNames(half.list, half.list.longueur())
  })
  expect(missing).toEqual([['T'], []])
})

test('a line that is missing is a line, and a graph is one only if it is straight', () => {
  type Drawn = (t: Instruments, rep: CRepere) => CElementBase
  const graph =
    (y: string): Drawn =>
    (t, rep) =>
      t.curve(rep, t.line(rep.o, rep.i), 'x', y)
  const line: Drawn = (t, rep) => t.line(t.crossing(rep, 0, 0), t.crossing(rep, 1, 2))
  const point: Drawn = (t, rep) => t.crossing(rep, 0, 0)
  const missing = (wanted: Drawn, answer: Drawn) => {
    const draw = (drawn: Drawn) => (r: Recipe, rep: CRepere) => drawn(instruments(r), rep)
    const { list, first } = exerciseOn(r => instruments(r).frame(), draw(wanted), draw(answer))
    return getMissingTypes(list, first)
  }
  // A drawn line fulfils the straight graph of 2x - 1, and if it is absent the message speaks of a
  // line and not of a locus. For x² a line does not help and the locus itself is named.
  expect(missing(graph('2*x-1'), line)).toEqual([])
  expect(missing(graph('2*x-1'), point)).toEqual(['droite'])
  expect(missing(graph('x^2'), line)).toEqual(['lieu géométrique'])
  // An arrow is a segment as well.
  const [side, arrow] = [CSegment, CVecteur].map((type): Drawn => {
    return (t, rep) => t.r.add(type, { point1: rep.o, point2: rep.j })
  })
  // The relation goes one way: an arrow will do where a segment is wanted, but a segment does not
  // replace an arrow.
  expect([missing(side, arrow), missing(arrow, side)]).toEqual([[], ['vecteur']])
})

test('the statement is the last text that was given', () => {
  const say = (r: Recipe, chaineCommentaire: string) => r.add(CCommentaire, { chaineCommentaire })
  // Two texts are given and the pupil adds a third. The answer must not count, so 'Draw it.' is
  // the last one before first.
  const texts = (r: Recipe) => ['Title', 'Draw it.'].map(text => say(r, text))
  const asked = (commentaireMacro: string) => {
    const { list, first } = exerciseOn(
      texts,
      r => r.point(9, 9),
      r => say(r, 'Mine'),
      {
        commentaireMacro,
      },
    )
    // If the comment of the solution does not mark a statement, there is none, and the optional
    // access turns null into undefined.
    return (getEnonce(list, first) as CCommentaire | null)?.chaineCommentaire
  }
  expect([asked('#Enonce'), asked('')]).toEqual(['Draw it.', undefined])
})

test('a triangle of given lengths is right wherever it lies, also drawn by its sides', () => {
  /** A point K, from which the others are as far as those of the given triangle are from each other. */
  const triangle = (r: Recipe, [a, b, c]: Corners, x: number, byEye = false) => {
    const k = r.point(x, 300, { nom: 'K' })
    const moved = (to: CPt, nom: string) => r.moved(k, a, to, { nom })
    // The place of M when the triangle has its first shape, 300 pixels above K. A loose point
    // there has the right distances now and loses them when a corner of the given triangle is
    // dragged.
    const at = { x: k.x, y: k.y - 300 }
    return [k, moved(b, 'L'), byEye ? r.point(at.x, at.y, { nom: 'M' }) : moved(c, 'M')] as const
  }
  const given: Build = (r, corners) => {
    const points = triangle(r, corners, 100)
    for (const point of points) point.masque = true
    return r.polygon(...points)
  }
  const judge = (answer: Build) => exercise(given, answer, '#SolutionIso#').judge()
  // Three separate segments through the same corners. They stand in for the polygon, whereas the
  // named points alone, without sides, do not.
  const sides = (r: Recipe, [k, l, m]: Corners) => {
    for (const [from, to] of [
      [k, l],
      [l, m],
      [m, k],
    ])
      r.segment(from, to)
    return k
  }
  expect(judge((r, corners) => r.polygon(...triangle(r, corners, 400)))).toBe(true)
  expect(judge((r, corners) => sides(r, triangle(r, corners, 400)))).toBe(true)
  expect(judge((r, corners) => triangle(r, corners, 400)[0])).toBe(false)
  // Two sides have each other's lengths.
  expect(judge((r, [a, b, c]) => sides(r, triangle(r, [a, c, b], 400)))).toBe(false)
  expect(judge((r, corners) => r.polygon(...triangle(r, corners, 400, true)))).toBe(false)

  // Nobody can drag what is hidden: the statement tells its lengths.
  const told: Build = r => {
    // With 50 pixels to a unit KL is 6, KM is 4 and LM is √(36 + 16) = √52, about 7.211.
    const at = (x: number, y: number, nom: string) => r.point(x, y, { nom, masque: true })
    return r.polygon(at(100, 300, 'K'), at(400, 300, 'L'), at(100, 100, 'M'))
  }
  const typed =
    (side: string): Build =>
    r => {
      const t = instruments(r)
      const k = r.point(300, 300, { nom: 'K' })
      // K is loose and L can run on its circle, so the triangle may be shifted and turned; its
      // lengths alone are fixed. Typing 7.2 for the last side misses it by about half a pixel, and
      // that is refused.
      const l = Object.assign(t.onCircle(t.radius(k, '6'), 10), { nom: 'L' })
      const m = Object.assign(t.cross(t.radius(k, '4'), t.radius(l, side)), { nom: 'M' })
      return r.polygon(k, l, m)
    }
  const judgeTyped = (side: string) => exercise(told, typed(side), '#SolutionIso#').judge()
  expect(['sqrt(52)', '7.2'].map(judgeTyped)).toEqual([true, false])

  // The teacher's circles meet a second time, where nobody has seen and hidden it.
  const byCircles = (r: Recipe): Corners => {
    const t = instruments(r)
    const rep = t.frame()
    const [k, l] = [t.named('K', t.crossing(rep, 0, 0)), t.named('L', t.crossing(rep, 6, 0))]
    const m = t.named('M', t.cross(t.radius(k, '4'), t.radius(l, 'sqrt(52)'), 2))
    // Everything built so far is hidden. The other crossing of the circles is added after the loop
    // and so stays visible, and the test expects this not to spoil the judging by lengths.
    for (const object of r.list.col) Object.assign(object, { masque: true })
    r.add(CPointLieBipoint, { ptBipoint: (m as CPointLieBipoint).ptBipoint })
    return [k, l, m]
  }
  const intitule = '#SolutionIso#'
  const judgeMet = (side: string) =>
    exerciseOn(byCircles, (r, all) => r.polygon(...all), typed(side), { intitule }).judge()
  expect(['sqrt(52)', '7.2'].map(judgeMet)).toEqual([true, false])

  // Where it shows what a panel sets, another value tells a typed one.
  const throughMeet = (r: Recipe) => {
    const t = instruments(r)
    const [a, b] = [r.point(300, 300, { nom: 'A' }), r.point(350, 300, { nom: 'B' })]
    r.unit(a, b)
    // dialogueAssocie makes the difference to the variable k that was shown by a circle in an
    // earlier test: n can be set by the user, so a typed 2 is right just for the present value.
    r.add(CVariableBornee, { nomCalcul: 'n', valeur: 2, valeurMaxi: 5, dialogueAssocie: true })
    const circle = Object.assign(t.radius(a, 'n'), { masque: true })
    const hidden = t.cut(t.line(a, b), circle)
    const { ptBipoint } = Object.assign(hidden, { masque: true }) as CPointLieBipoint
    // The circle and its first crossing are hidden, and this second crossing is what the pupil
    // sees. A circle through it follows n, and is therefore accepted.
    const seen = r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint: 2 })
    return { t, a, seen, circle }
  }
  type Met = ReturnType<typeof throughMeet>
  const judgeCircle = (answer: Build<Met>) =>
    exerciseOn(throughMeet, (_, { circle }) => circle, answer, { intitule }).judge()
  expect(judgeCircle((_, { t, a, seen }) => t.circle(a, seen))).toBe(true)
  expect(judgeCircle((_, { t, a }) => t.radius(a, '2'))).toBe(false)
})

test('transformations take points, and those kinds that the comment of the solution names', () => {
  const r = new Recipe()
  const [a, b, c] = [r.point(0, 0), r.point(90, 0), r.point(0, 90)]
  const drawn = {
    point: a,
    droite: r.add(CDroiteAB, { a, b }),
    demidroite: r.add(CDemiDroiteOA, { o: a, a: b }),
    segment: r.segment(a, b),
    cercle: r.add(CCercleOA, { o: a, a: b }),
    arc: r.add(CArcDeCercle, { o: a, a: b, pointFinArc: c }),
    polygone: r.polygon(a, b, c),
    lignebrisee: r.add(CLigneBrisee, { colPoints: [a, b, c] }),
  }
  // Names the drawn objects whose kind is contained in the combined kinds that natPourImages
  // returns.
  const taken = (onlyPoints = false) => {
    const kinds = natPourImages(r.list, onlyPoints)
    return Object.entries(drawn).flatMap(([name, one]) => (one.estDeNature(kinds) ? name : []))
  }
  const names = Object.keys(drawn)
  expect([taken(), taken(true)]).toEqual([names, ['point']])
  // Until now the figure had no solution and all kinds were allowed. From here on the comment of
  // this button decides.
  const solution = r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [a] })
  for (const name of names) {
    solution.commentaireMacro = `#Enonce#${name}`
    // Points remain allowed whatever the comment names. The set keeps 'point' from being expected
    // twice when it is the named kind itself.
    expect(taken()).toEqual([...new Set(['point', name])])
  }
})

test('a solution that shows nothing, or cannot be recognised, makes no exercise', () => {
  const r = new Recipe()
  const point = r.point(10, 10)
  r.add(CMacroApparition, { intitule: '#Solution#' })
  r.add(CMacroApparition, { intitule: '#SolutionIso#', listeAssociee: [point] })
  // The first button has no objects, and the second asks for a point without a name, which cannot
  // be found again once the position is free. Neither counts as a solution.
  expect(getMacroPourConst(r.list)).toBeNull()
  const circle = r.add(CCercleOA, { o: r.point(0, 0, { nom: 'O' }), a: point })
  const button = r.add(CMacroApparition, { intitule: '#SolutionIso#', listeAssociee: [circle] })
  // A named centre makes the circle recognisable. The search passes over the two unusable buttons
  // before it and returns this very object.
  expect(getMacroPourConst(r.list)).toBe(button)
})

test('a teacher is told why an object cannot be asked for, and a pupil what is still missing', () => {
  const r = new Recipe()
  // The third point has an empty name on purpose, so that the segment from A to it has one end
  // that cannot be recognised.
  const [o, a, b] = ['O', 'A', ''].map((nom, k) => r.point(90 * k, k ** 2, { nom }))
  const circle = r.add(CCercleOA, { o, a: b })
  const mark = r.add(CMarqueAngleGeometrique, { a, o, b })
  const objects = [circle, r.segment(o, a), r.segment(a, b), a, mark]
  r.list.positionne(false, dimf)
  // Judged by form, the circle and the segment with two names are possible, but not a lone point,
  // even with a name. Judged by place, the angle mark alone is refused. A button with another
  // title asks for nothing, so no reason is given.
  const reasons = ['#SolutionIso#', '#Solution#', 'Show'].map(intitule =>
    objects.map(object => whyUnsolvable({ intitule }, object)),
  )
  const iso = 'SolutionIsoImp'
  expect(reasons).toEqual([
    [null, null, iso, iso, iso],
    [null, null, null, null, 'SolutionImp'],
    Array(5).fill(null),
  ])
  // A polygon can be drawn by its sides.
  const listeAssociee = [circle, r.polygon(o, a, r.point(0, 90, { nom: 'B' }))]
  r.add(CMacroApparition, { intitule: '#SolutionIso#', listeAssociee })
  // The circle in the list is the wanted one, not an answer, so it is missing. The polygon is not
  // reported, because separate segments could make up its sides.
  expect(getMissingTypes(r.list, r.list.longueur())).toEqual(['cercle'])
})

test('a teacher can know that anything would be right', () => {
  const isOpen = ([wanted, hidden = 0]: readonly [Draw, number?]) => {
    // Builds a new figure on each call, with an answer that adds nothing. The corners are hidden
    // after the building, as many as the case asks for, counted from A.
    const copy = () => {
      const solution: Build = (r, corners) => wanted(instruments(r), ...corners)
      const { list, corners } = exercise(solution, () => [])
      for (const corner of corners.slice(0, hidden)) corner.masque = true
      return list
    }
    return isSolvedByAny(copy, dimf)
  }
  // Cases where the wanted objects are not tied to anything that the pupil can see strongly enough
  // to exclude an answer: loose points throughout, or given corners that have been hidden.
  const any: readonly (readonly [Draw, number?])[] = [
    [t => t.free(50, 50)],
    [t => t.polygon(t.free(100, 300), t.free(300, 300), t.free(200, 100))],
    [t => t.line(t.free(100, 300), t.free(300, 200))],
    [t => t.r.add(CVecteur, { point1: t.free(100, 300), point2: t.free(300, 200) })],
    [t => Object.assign(t.line(t.free(100, 300), t.free(300, 200)), { nom: 'd' })],
    [t => t.r.add(CDemiDroiteOA, { o: t.free(100, 300), a: t.free(300, 200) })],
    [t => t.r.add(CLigneBrisee, { colPoints: [t.free(100, 300), t.free(300, 200)] })],
    [t => t.segment(t.named('D', t.free(100, 300)), t.free(300, 200))],
    [t => t.circle(t.free(100, 300), t.free(300, 200))],
    [t => t.circle(t.named('D', t.free(100, 300)), t.free(300, 200))],
    [(t, a, b) => t.middle(a, b), 1],
    [(t, a, b) => t.segment(a, b), 2],
    [(t, a, b, c) => [t.segment(a, b), t.segment(a, c), t.polygon(a, b, c)], 3],
  ]
  // Here something remains to be met: a visible corner, a typed length, or the relation between
  // two wanted objects, as with a segment and its midpoint when both ends are hidden.
  const some: typeof any = [
    [(t, a, b) => t.middle(a, b)],
    [(t, a, b) => t.onLine(t.line(a, b), 0.3)],
    [(t, a, b) => t.segment(a, b), 1],
    [(t, a, b) => [t.segment(a, b), t.middle(a, b)], 2],
    [t => t.radius(t.free(20, 20), '3')],
    [(t, a) => t.circle(a, t.free(300, 200))],
    [(t, a) => t.line(a, t.free(300, 200))],
    [(t, a) => t.r.add(CDemiDroiteOA, { o: a, a: t.free(300, 200) })],
  ]
  expect([any, some].map(all => all.map(isOpen))).toEqual([
    any.map(() => true),
    some.map(() => false),
  ])
})
