/*
 * Builds one figure whose expected places and values can be worked out by hand, then checks that
 * the objects in it end up there. The figure is made of rows, each pairing an object with a text
 * of places in units or a value. An object's pixels are read back into units and written as the
 * same kind of text, so that comparing strings is enough. Every transformation in the rows is also
 * applied to the points and transformable objects, and the images are checked as further rows. The
 * same rows serve a plain, a turned, and a dragged and zoomed page, and a last test compares them
 * with the class registry.
 */
import { beforeAll, expect, test } from 'vitest'
import { ComplexCalcParser } from '../../calculation/language/CalcParser'
import { CValDyn } from '../../calculation/objects/CValDyn'
import { CValeurComp } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from '../../calculation/objects/frameValues'
import {
  CLongueur,
  CMesureAbscisse,
  CMesureAffixe,
  CMesureAire,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
  CMesureCoefDir,
  CMesureLongueurLigne,
  CMesureX,
  CMesureY,
  CProduitScalaire,
} from '../../calculation/objects/measures'
import { NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { ClassOf } from '../../kernel/model/COb'
import { recordOf } from '../../kernel/model/record'
import { Recipe } from '../../player/figures/Recipe'
import fr from '../../texts/base/fr'
import { imageOf, type Site } from '../../tools/images'
import type { Definition } from '../Builder'
import {
  CLieuDiscretDeBase,
  CLieuDiscretParPointLie,
  CLieuDiscretParVariable,
} from '../display/discreteLoci'
import { CPointImage } from '../display/images'
import { CLieuDePoints, CLieuParVariable } from '../display/loci'
import {
  CHomothetie,
  CInversion,
  CRotation,
  CSimilitude,
  CSymetrieAxiale,
  CSymetrieCentrale,
  CTransformation,
  CTranslation,
  CTranslationParCoord,
  CTransParVect,
} from '../display/transformations'
import { classRegistry } from '../registerAll'
import { CArcDeCercle, CArcDeCercleDirect, CArcDeCercleIndirect, CGrandArcDeCercle } from './arcs'
import { CCercleOA, CCercleOAB, CCercleOR } from './circles'
import {
  CArcClone,
  CCercleClone,
  CDemiDroiteClone,
  CDroiteClone,
  CPointClone,
  CSegmentClone,
} from './clones'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteOm,
  CDroiteParallele,
  CDroiteParEq,
  CDroitePerpendiculaire,
  CMediatrice,
} from './derivedLines'
import {
  CBarycentre,
  CCentreCercle,
  CCentreGravite,
  CMilieu,
  CNoeudPondere,
  CPointDansRepere,
  CPointParAbscisse,
  CPointParAffixe,
  CPointParMultVect,
  CPointParSommeVect,
  CPointProjete,
} from './derivedPoints'
import { CRepere } from './frame'
import {
  CAutrePointIntersectionCercles,
  CAutrePointIntersectionDroiteCercle,
  CIntCercleCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from './intersections'
import { CDemiDroiteOA, CDroiteAB } from './lines'
import { CPointLieCercle, CPointLieDroite, CPointLieLigne, CPointLiePoint } from './linkedPoints'
import { CLieuObjetAncetre, CLieuObjetParPtLie, CLieuObjetParVariable } from './objectLoci'
import { CPointAncetrePointsMobiles, type CPt } from './points'
import { CPointLieLieuParPtLie, CPointLieLieuParVar } from './pointsOnLoci'
import { CLigneBrisee, CPolygone } from './polygons'
import { CPointBaseEnt, CPointInterieurCercle, CPointInterieurPolygone } from './regionPoints'
import { CSegment, CVecteur } from './segments'

// Runs before the tests; the figures are therefore built inside them and not while the module
// loads.
beforeAll(() => setBaseTexts(fr))

/**
 * The middle of this window is (300, 200), which is also where paper() puts (0, 0) by default. The
 * expected borders of the frame follow from that.
 */
const dimf = new WindowSize(600, 400)
const { NTtPoint, NTteDroite, NTtCercle, NLigneOuPoly, NBipoint, NTransformation, NLieu } =
  ObjectNatures
const { NObjNommable } = ObjectNatures

/**
 * In units with y pointing up, unlike the pixels that objects hold.
 */
type Place = readonly [x: number, y: number]

/**
 * The expected text is more than a result to compare with: where() uses its places to choose
 * points on circles and lines, and imagesOf() carries them to get the places of images.
 */
interface Row {
  readonly name: string
  readonly object: CElementBase
  /** Places, or a value. */
  readonly expected: string
}

/** How coordinates lie on the page: pixels of a unit, the angle of the first axis, and where (0, 0) is. */
function paper(pixels: number, angle = 0, [left, top] = [300, 200]) {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return {
    pixels,
    // Pixels grow downwards, hence the minus before the second term. With 20 pixels a unit and no
    // angle, (1, 1) lies at (320, 180).
    at: (x: number, y: number): Place => [
      left + pixels * (x * cos - y * sin),
      top - pixels * (x * sin + y * cos),
    ],
    // The inverse of at(): it undoes the shift and the scale first and then turns back by the same
    // angle, so (320, 180) gives (1, 1) again.
    read(px: number, py: number): Place {
      const [u, v] = [(px - left) / pixels, (top - py) / pixels]
      return [u * cos + v * sin, v * cos - u * sin]
    },
  }
}

type Paper = ReturnType<typeof paper>

/** Where something is, in points that it goes through: those of a line as near as it comes to the given ones. */
function where(object: CElementBase, near: readonly Place[], page: Paper): readonly Place[] {
  if (object.estDeNature(NTtPoint)) return [page.read(object.x, object.y)]
  // A missing intersection is left out, so a pair with one point left is written as a single
  // place.
  if (object.estDeNature(NBipoint))
    return [object.point1, object.point2].flatMap(p => (p ? [page.read(p.x, p.y)] : []))
  if (object instanceof CLieuObjetAncetre)
    return object.copies.flatMap(copy => where(copy, near, page))
  // Positions are a flat list of x and y in turn; each even index begins a pair.
  if (object instanceof CLieuDiscretDeBase)
    return object.positions.flatMap((x, k, all) => (k % 2 ? [] : [page.read(x, all[k + 1])]))
  if (object.estDeNature(NLigneOuPoly))
    return object.absPoints.map((x, k) => page.read(x, object.ordPoints[k]))
  // This stands before the test for lines, so segments and vectors are told by both their ends and
  // a wrong length shows.
  if (object.estDeNature(ObjectNatures.NSegment) || object.estDeNature(ObjectNatures.NVecteur))
    return [page.read(object.x1, object.y1), page.read(object.x2, object.y2)]
  // Arcs come before circles, because an arc must also show where it starts and which way round it
  // goes. The abscissa 0.5 is the middle of the arc.
  if (object.estDeNature(ObjectNatures.NArc)) {
    const middle = { x: 0, y: 0 }
    object.positionDe(0.5, middle)
    const { centreX, centreY, origine_x, origine_y } = object
    const start = page.read(origine_x, origine_y)
    return [page.read(centreX, centreY), start, page.read(middle.x, middle.y)]
  }
  if (object.estDeNature(ObjectNatures.NCercle)) {
    // Gives the point of the circle in the direction of the second expected place, which must
    // therefore be there and differ from the centre. Around (1, 1) with radius 5 and (4, 5)
    // expected, far is 1 and the answer is (4, 5); a radius of 4 would give (3.4, 4.2).
    const { centreX, centreY, rayon } = object
    const centre = page.read(centreX, centreY)
    const [x, y] = [near[1][0] - centre[0], near[1][1] - centre[1]]
    const far = rayon / page.pixels / Math.hypot(x, y)
    return [centre, [centre[0] + far * x, centre[1] + far * y]]
  }
  if (object.estDeNature(NTteDroite)) {
    const { point_x, point_y, vect } = object
    const from = page.read(point_x, point_y)
    const to = page.read(point_x + vect.x, point_y + vect.y)
    const [dx, dy] = [to[0] - from[0], to[1] - from[1]]
    const isRay = object.estDeNature(ObjectNatures.NDemiDroite)
    return near.map(([x, y], k) => {
      // The foot of the perpendicular from the expected place, as a multiple of the direction. A
      // place on the line comes back unchanged, any other one comes back moved and fails the
      // comparison.
      const along = ((x - from[0]) * dx + (y - from[1]) * dy) / (dx * dx + dy * dy)
      // The first place of a ray has to be its origin, whatever was expected there, and no later
      // one may lie behind it.
      const t = isRay ? (k === 0 ? 0 : Math.max(along, 0)) : along
      return [from[0] + t * dx, from[1] + t * dy]
    })
  }
  // What is left must be a curve. A new kind of object without a reading of its own stops here
  // instead of passing unnoticed.
  if (!object.estDeNature(NLieu)) throw new Error(`where is a ${object.className}?`)
  // Only the two ends of the first piece are read, so expected texts for curves hold two places.
  const { indicePremierPoint: first, nombrePoints } = object.infoLignes[0]
  return [first, first + nombrePoints - 1].map(k =>
    page.read(object.absPoints[k], object.ordPoints[k]),
  )
}

/**
 * Six decimals hide the noise of computing in pixels and turning back; adding 0 makes a negative
 * zero a plain one.
 */
const rounded = (x: number) => Math.round(x * 1e6) / 1e6 + 0
const written = (places: readonly Place[]) => places.map(p => p.map(rounded).join()).join(' ')
const placesIn = (text: string) =>
  text.split(' ').map(pair => pair.split(',').map(Number) as unknown as Place)

/**
 * A right angle at B between sides of length 5. The frame begins at (2, 1), where a step to the right counts 2
 * and one upwards 4, so that on the page a unit is as long one way as the other. The unit length is 1.
 */
function figure(page: Paper, isLevel = true, isWhole = isLevel) {
  // Objects are added in the order in which they depend on each other, and later rows build on
  // earlier ones. Moving one of the named points changes most of the numbers below.
  const r = new Recipe()
  const point = (x: number, y: number, nom = '') => r.point(...page.at(x, y), { nom })
  const [o, i, j] = [point(2, 1), point(4, 1), point(2, 5)]
  const [a, b, c] = [point(1, 1, 'A'), point(4, 5, 'B'), point(8, 2, 'C')]
  const [d, e, f] = [point(0, 3), point(7, 1), point(7, -7)]
  r.unit(a, point(1, 2))
  // Coordinates in this frame equal those of the page, so the expected places can be compared with
  // measured coordinates as they stand.
  const rep = r.add(CRepere, {
    ...{ o, i, j, abscisseOrigine: r.value('2'), ordonneeOrigine: r.value('1') },
    ...{ uniteX: r.value('2'), uniteY: r.value('4') },
  })

  const rows: Row[] = []
  /** Says where an object is, or which value it has. */
  function is<T extends CElementBase>(type: ClassOf<T>, of: Definition<T>, expected: string): T {
    // The object is returned so that further rows can be built on it.
    const object = r.add(type, of)
    rows.push({ name: type.className, object, expected })
    return object
  }
  /** The same for what knows how the page lies, and for what knows its borders and pixels. */
  const isUpright: typeof is = isLevel ? is : (type, of) => r.add(type, of)
  // Where the condition fails the object is still made, so that others can use it, but it gets no
  // row. A zoom changes how many units fit the window, which is why this can be switched off
  // separately.
  const isOnPage: typeof is = isWhole ? is : (type, of) => r.add(type, of)

  // Lines and rays by two points, circles by the centre and a point, arcs by centre, start and middle
  const line = is(CDroiteAB, { a, b }, '1,1 4,5')
  const slanting = is(CDroiteAB, { a: i, b: j }, '4,1 2,5')
  const ray = is(CDemiDroiteOA, { o: a, a: b }, '1,1 4,5')
  const segment = is(CSegment, { point1: a, point2: b }, '1,1 4,5')
  const ab = is(CVecteur, { point1: a, point2: b }, '1,1 4,5')
  const ad = is(CVecteur, { point1: a, point2: d }, '1,1 0,3')
  is(CDroiteParallele, { a: c, d: line }, '8,2 5,-2')
  is(CDroitePerpendiculaire, { a, d: line }, '1,1 5,-2')
  is(CMediatrice, { point1: a, point2: b }, '2.5,3 6.5,0')
  is(CBissectrice, { b, a, c: e }, '1,1 3,2')
  // The second side points exactly away from B, a straight angle, so the bisector is the
  // perpendicular: (4, -3) against (3, 4).
  is(CBissectrice, { b, a, c: point(-2, -3) }, '1,1 5,-2')
  isUpright(CDroiteDirectionFixe, { a: b, droiteHorizontale: true }, '4,5 0,5')
  isUpright(CDroiteDirectionFixe, { a: b, droiteHorizontale: false }, '4,5 4,0')
  is(CDroiteOm, { rep, o: c, m: r.value('1/2') }, '8,2 10,3')
  // A sloping, a level and an upright line: 4*1+2*5 and 4*3+2*1 both give 14, and the last one is
  // x = 3, which has no slope.
  const [slope, level, upright] = ['4*x+2*y=14', 'y=4', '2*x=6'].map(text => {
    return { rep, equation: r.formula(text, ['x', 'y']), fonction: r.formula('0') }
  })
  is(CDroiteParEq, slope, '1,5 3,1')
  is(CDroiteParEq, level, '0,4 1,4')
  const vertical = is(CDroiteParEq, upright, '3,0 3,1')
  const circle = is(CCercleOA, { o: a, a: b }, '1,1 4,5')
  const other = is(CCercleOA, { o: e, a: b }, '7,1 4,5')
  // The radius is the distance from A to B, 5, so the circle around (8, 2) passes through (3, 2).
  is(CCercleOAB, { o: c, a, b }, '8,2 3,2')
  is(CCercleOR, { o: c, r: r.value('3') }, '8,2 11,2')
  isOnPage(CCercleOR, { o: c, r: r.value(`3*${page.pixels}`), inPixels: true }, '8,2 11,2')
  // The end point is 10 away from the centre, so only its direction counts. It lies as far below
  // the horizontal as B lies above, which puts the middle of the short arc at (6, 1) and that of
  // the long one at (-4, 1).
  const arc = is(CArcDeCercle, { o: a, a: b, pointFinArc: f }, '1,1 4,5 6,1')
  is(CGrandArcDeCercle, { o: a, a: b, pointFinArc: f }, '1,1 4,5 -4,1')
  is(CArcDeCercleDirect, { o: a, a: b, pointFinArc: f }, '1,1 4,5 -4,1')
  is(CArcDeCercleIndirect, { o: a, a: b, pointFinArc: f }, '1,1 4,5 6,1')
  // Half of the 180 degrees turns (3, 4) into (-4, 3), and from A that leads to (-3, 4).
  is(CArcDeCercleDirect, { o: a, a: b, angleAuCentre: r.angle('180') }, '1,1 4,5 -3,4')
  const path = is(CLigneBrisee, { colPoints: [a, b, c] }, '1,1 4,5 8,2')
  const triangle = is(CPolygone, { colPoints: [a, b, c, a] }, '1,1 4,5 8,2 1,1')

  is(CPointLiePoint, { pointAssocie: b }, '4,5')
  is(CMilieu, { point1: a, point2: b }, '2.5,3')
  is(CCentreGravite, { point1: a, point2: c, point3: d }, '3,2')
  is(CCentreCercle, { cercleAssocie: circle }, '1,1')
  // The weights are 1 and 3, which gives (1+3*4)/4 = 3.25 and (1+3*5)/4 = 4.
  const weighted = [a, b].map((p, k) => new CNoeudPondere(r.list, p, r.value(`${1 + 2 * k}`)))
  is(CBarycentre, { col: weighted }, '3.25,4')
  is(CPointProjete, { a: d, d: line }, '1.6,1.8')
  is(CPointProjete, { a: e, d: segment }, '3.16,3.88')
  is(CPointParAbscisse, { origine: a, extremite: b, abscisse: r.value('2/5') }, '2.2,2.6')
  // Negative numbers are written as differences in these formulas: C minus twice AB is (8-6, 2-8).
  is(CPointParMultVect, { antecedent: c, vect: ab, coef: r.value('0-2') }, '2,-6')
  is(CPointParSommeVect, { antecedent: c, vecteur1: ab, vecteur2: ad }, '10,8')
  is(CPointDansRepere, { rep, abs: r.value('3'), ord: r.value('0-2') }, '3,-2')
  const affixe = new CValeurComp(r.list, r.formula('6*i-1', null, ComplexCalcParser))
  is(CPointParAffixe, { rep, affixe }, '-1,6')
  // The crossing is at 0.6 of the way from A to B, inside the segment, so the next two rows give
  // the same place in either order.
  is(CIntDroiteDroite, { droite1: line, droite2: slanting }, '2.8,3.4')
  is(CIntDroiteDroite, { droite1: slanting, droite2: segment }, '2.8,3.4')
  is(CIntDroiteDroite, { droite1: segment, droite2: slanting }, '2.8,3.4')
  // First further along the line; first to the right when going from centre to centre
  const lineMeets = is(CIntDroiteCercle, { d: line, c: circle }, '4,5 -2,-3')
  const circlesMeet = is(CIntCercleCercle, { c1: circle, c2: other }, '4,-3 4,5')
  is(CPointLieBipoint, { ptBipoint: circlesMeet, indiceDansBipoint: 1 }, '4,-3')
  const opposite = is(CPointLieBipoint, { ptBipoint: lineMeets, indiceDansBipoint: 2 }, '-2,-3')
  is(CAutrePointIntersectionCercles, { c1: circle, c2: other, pointExclu: b }, '4,-3')
  is(CAutrePointIntersectionDroiteCercle, { c: circle, d: line, pointExclu: b }, '-2,-3')
  // What only touches has one point, which is the other one, too.
  const top = r.at(rep, '1', '6')
  const tangent = { c: circle, d: r.add(CDroiteOm, { rep, o: top, m: r.value('0') }) }
  is(CIntDroiteCercle, tangent, '1,6')
  is(CAutrePointIntersectionDroiteCercle, { ...tangent, pointExclu: top }, '1,6')
  const right = r.at(rep, '6', '1')
  // The centres are 8 apart and the radii are 5 and 3, so the circles touch from outside at (6,
  // 1).
  const touching = { c1: circle, c2: r.add(CCercleOA, { o: r.at(rep, '9', '1'), a: right }) }
  is(CIntCercleCercle, touching, '6,1')
  is(CAutrePointIntersectionCercles, { ...touching, pointExclu: right }, '6,1')
  // Only what both objects reach
  const away = is(CDroiteAB, { a: e, b: c }, '7,1 8,2')
  const side = is(CSegment, { point1: b, point2: c }, '4,5 8,2')
  const upper = is(CArcDeCercle, { o: a, a: b, pointFinArc: point(-2, 5) }, '1,1 4,5 1,6')
  // The foot of the perpendicular would lie at -0.4 of the way from B to C, before the segment
  // begins.
  is(CPointProjete, { a: d, d: side }, 'absent')
  // The lines cross at -6 times AB from A, which is off the segment and also behind the origin of
  // the ray in the next row.
  is(CIntDroiteDroite, { droite1: segment, droite2: away }, 'absent')
  is(CIntDroiteDroite, { droite1: away, droite2: ray }, 'absent')
  // The line meets the circle again at (-2, -3), on the far side of A, where the segment does not
  // reach.
  is(CIntDroiteCercle, { d: segment, c: circle }, '4,5')
  is(CIntDroiteCercle, { d: line, c: upper }, '4,5')
  is(CIntCercleCercle, { c1: upper, c2: other }, '4,5')
  is(CIntCercleCercle, { c1: other, c2: upper }, '4,5')
  is(CAutrePointIntersectionDroiteCercle, { c: circle, d: segment, pointExclu: b }, 'absent')
  const held = is(CPointLieDroite, { droiteLiee: segment, abscisse: 0.2 }, '1.6,1.8')
  // The direction is one unit long in pixels, so that the abscissa counts units: 2 leads from (4,
  // 5) to (6, 5).
  const droiteLiee = r.add(CDroiteDirectionFixe, { a: b, longueurVecteur: page.pixels })
  isUpright(CPointLieDroite, { droiteLiee, abscisse: 2 }, '6,5')
  isUpright(CPointLieCercle, { cercleLie: circle, abscisse: Math.PI / 2 }, '1,6')
  is(CPointLieCercle, { cercleLie: arc, abscisse: 0.5 }, '6,1')
  // The path is 5+5 long, so 0.75 is 7.5 along it, halfway between B and C.
  is(CPointLieLigne, { ligneLiee: path, abscisse: 0.75 }, '6,3.5')
  const polar = { rapportHomothetie: 0.4, anglePolaire: Math.PI / 2 }
  isUpright(CPointInterieurCercle, { cercleAssocie: circle, ...polar }, '1,3')
  const weights = { alpha: 0.5, beta: 0.25, gamma: 0.25 }
  // Half of A and a quarter each of B and C: 0.5+1+2 = 3.5 and 0.5+1.25+0.5 = 2.25.
  is(CPointInterieurPolygone, { polygoneAssocie: triangle, ...weights }, '3.5,2.25')
  // The abscissas count steps of the frame, not units: 2+3*2 = 8 and 1-4 = -3.
  is(CPointBaseEnt, { rep, abs: 3, ord: -1 }, '8,-3')
  const bounds = { absMin: r.value('0'), absMax: r.value('4'), ordMin: r.value('0-9') }
  const bounded = { ...bounds, ordMax: r.value('9'), absLibres: false, ordLibres: false }
  // Unbounded this would be (-2, 17). Each coordinate is brought back to its nearest bound, 0 and
  // 9; in the next row the upper bound lies below the lower one, and no place is left.
  is(CPointBaseEnt, { rep, abs: -2, ord: 4, ...bounded }, '0,9')
  is(CPointBaseEnt, { rep, ...bounded, ordMax: r.value('0-12') }, 'absent')

  // Curves, by their ends, a point halfway, and what shows each state by itself
  const pointATracer = is(CMilieu, { point1: held, point2: c }, '4.8,1.9')
  const byPoint = { pointLieGenerateur: held }
  // The generating point runs from A to B, so its midpoint with C runs from (4.5, 1.5) to (6,
  // 3.5).
  const lieuAssocie = is(
    CLieuDePoints,
    { pointATracer, ...byPoint, nombreDePoints: 101 },
    '4.5,1.5 6,3.5',
  )
  is(CPointLieLieuParPtLie, { lieuAssocie, abscisse: 0.5 }, '5.25,2.5')
  is(
    CLieuDiscretParPointLie,
    { pointATracer, ...byPoint, nombreDePoints: 3 },
    '4.5,1.5 5.25,2.5 6,3.5',
  )
  // All around, without the start again
  const around = r.add(CPointLieCercle, { cercleLie: circle })
  isUpright(
    CLieuDiscretParPointLie,
    { pointATracer: around, pointLieGenerateur: around, nombreDePoints: 4 },
    '6,1 1,6 -4,1 1,-4',
  )
  // Hidden on purpose: a locus shows its element while it takes over the states and hides it again
  // afterwards, which the test checks.
  const moving = is(CSegment, { point1: held, point2: c, masque: true }, '1.6,1.8 8,2')
  const three = r.value('3')
  is(
    CLieuObjetParPtLie,
    { elementAssocie: moving, ...byPoint, nombreTraces: three },
    '1,1 8,2 2.5,3 8,2 4,5 8,2',
  )

  const t = { nomCalcul: 't', valeurMini: 1, valeurMaxi: 5 }
  const byNumber = { variableGeneratrice: r.add(CVariableBornee, t) }
  const climbing = r.at(rep, 't', '2*t')
  const drawn = { pointATracer: climbing, ...byNumber }
  const steep = is(CLieuParVariable, { ...drawn, nombreDePoints: 101 }, '1,2 5,10')
  // On this curve the abscissa is a value of the variable between 1 and 5, not a fraction: 3 gives
  // (3, 6).
  is(CPointLieLieuParVar, { lieuAssocie: steep, abscisse: 3 }, '3,6')
  is(CLieuDiscretParVariable, { ...drawn, nombreDePoints: 3 }, '1,2 3,6 5,10')
  is(
    CLieuObjetParVariable,
    { elementAssocie: climbing, ...byNumber, nombreTraces: three },
    '1,2 3,6 5,10',
  )

  // Clones can be seen where what they double is hidden.
  for (const original of [line, ray, segment, circle, arc]) original.masque = true
  is(CPointClone, { point: b }, '4,5')
  is(CDroiteClone, { droite: line }, '1,1 4,5')
  is(CDemiDroiteClone, { demidroite: ray }, '1,1 4,5')
  is(CSegmentClone, { point1: a, point2: b, segment }, '1,1 4,5')
  is(CCercleClone, { cercle: circle }, '1,1 4,5')
  is(CArcClone, { arc }, '1,1 4,5 6,1')

  is(CLongueur, { point1: a, point2: b }, '5')
  // The point lies at A minus AB. Values are written with a space after the minus.
  is(CMesureAbscisse, { origine: a, extremite: b, pointMesure: opposite }, '- 1')
  is(CMesureX, { repereAssocie: rep, pointMesure: c }, '8')
  is(CMesureY, { repereAssocie: rep, pointMesure: c }, '2')
  is(CMesureAffixe, { repereAssocie: rep, pointMesure: c }, '8 + 2 i')
  is(CMesureAire, { polygoneAssocie: triangle }, '12.5')
  is(CMesureLongueurLigne, { ligneAssociee: path }, '10')
  is(CMesureAngleGeometrique, { a: b, o: a, b: e }, '53.130102')
  // From B to (7, 1) the turn is clockwise, hence the sign that the geometric angle above does not
  // have.
  is(CMesureAngleOriente, { a: b, o: a, b: e }, '- 53.130102')
  is(CMesureCoefDir, { rep, d: slanting }, '- 2')
  is(CMesureCoefDir, { rep, d: vertical }, 'absent')
  is(CProduitScalaire, { vect1: ab, vect2: ad }, '5')
  is(CAbscisseOrigineRep, { rep }, '2')
  is(COrdonneeOrigineRep, { rep }, '1')
  is(CUnitexRep, { rep }, '2')
  is(CUniteyRep, { rep }, '4')
  // From the middle to the left border there are 300 pixels, at 20 a unit.
  isOnPage(CAbsMinRep, { rep }, '- 15')
  isOnPage(CAbsMaxRep, { rep }, '15')
  isOnPage(COrdMinRep, { rep }, '- 10')
  isOnPage(COrdMaxRep, { rep }, '10')

  // Transformations, by the images of B, C and (0, 3)
  const [angle, rapport] = [r.angle('90'), r.value('0-1/2')]
  is(CRotation, { centre: a, angle }, '-3,4 0,8 -1,0')
  // The turn takes AB to (-4, 3) and the ratio of -1/2 then makes it (2, -1.5).
  is(CSimilitude, { centre: a, angle, rapport }, '3,-0.5 1.5,-2.5 2,1.5')
  is(CHomothetie, { centre: a, rapport }, '-0.5,-1 -2.5,0.5 1.5,0')
  // Distances from the centre multiply to 5: B at 5 comes to 1, and (0, 3), whose squared distance
  // is 5, stays in place.
  is(CInversion, { centre: a, rapport: r.value('5') }, '1.6,1.8 1.7,1.1 0,3')
  is(CSymetrieCentrale, { centre: a }, '-2,-3 -6,0 2,-1')
  is(CSymetrieAxiale, { axe: line }, '4,5 0,8 3.2,0.6')
  is(CTranslation, { or: a, ex: b }, '7,9 11,6 3,7')
  is(CTranslationParCoord, { rep, x: r.value('3'), y: r.value('0-2') }, '7,3 11,0 3,1')
  is(CTransParVect, { vecteurTrans: ad }, '3,7 7,4 -1,5')
  // A second frame with its origin at A and sides of one unit; its coordinates are 1 less than
  // those of the page both ways.
  const fromA = r.add(CRepere, { o: a, i: point(2, 1), j: point(1, 2) })
  // The images come last, since they go through all rows made before. The three points must keep
  // the order in which the transformations list their images.
  return { list: r.list, rep, fromA, rows: [...rows, ...imagesOf(r, rows, [b, c, d])] }
}

/**
 * B, C and (0, 3) are not in line, so their images settle where any affine transformation takes a
 * place.
 */
const corners = placesIn('4,5 8,2 0,3')

/** Where a place is carried, known from the images of B, C and (0, 3). */
function carry([x, y]: Place, images: readonly Place[]): Place {
  const [[ox, oy], [px, py], [qx, qy]] = corners
  const [[ux, uy], [vx, vy]] = [
    [px - ox, py - oy],
    [qx - ox, qy - oy],
  ]
  // The place is written as B + s*(C-B) + t*(D-B), with D for (0, 3), and put together again from
  // the images. For A the area is -20, s is 0.5 and t is 1.25; with the images under the rotation
  // about A this gives (1, 1), as it must.
  const area = ux * vy - uy * vx
  const s = ((x - ox) * vy - (y - oy) * vx) / area
  const t = (ux * (y - oy) - uy * (x - ox)) / area
  const [o, p, q] = images
  return [
    o[0] + s * (p[0] - o[0]) + t * (q[0] - o[0]),
    o[1] + s * (p[1] - o[1]) + t * (q[1] - o[1]),
  ]
}

/** Images of all that can have some: each point of an object is carried in the same way. */
function imagesOf(r: Recipe, rows: readonly Row[], points: readonly CPt[]): readonly Row[] {
  const styles = { line: () => ({}), point: () => ({}), stylePoint: 0 }
  const keep = <T extends CElementBase>(object: T) => {
    r.list.add(object)
    return object
  }
  // The cast means that the compiler will not tell if imageOf comes to need more of its site than
  // these members.
  const site = { list: r.list, styles, addMissing: keep } as unknown as Site
  return rows.flatMap(({ object: transformation, name, expected }) => {
    if (!(transformation instanceof CTransformation)) return []
    const images = placesIn(expected)
    const found: Row[] = points.map((antecedent, k) => {
      const object = r.add(CPointImage, { antecedent, transformation })
      return { name: `${name} of a corner`, object, expected: written([images[k]]) }
    })
    // An inversion bends lines into circles, so carry() does not hold for it and only its three
    // points are checked.
    if (transformation instanceof CInversion) return found
    for (const { object, name: of, expected: places } of rows) {
      // Absent objects have no places to carry, and other natures have no image to ask for.
      if (!object.estDeNature(ObjectNatures.NTtObjPourTransf) || places === 'absent') continue
      const image = keep(imageOf(site, object, transformation))
      const there = placesIn(places).map(place => carry(place, images))
      found.push({ name: `${name} of ${of}`, object: image, expected: written(there) })
    }
    return found
  })
}

/** Where everything is, and what it is worth. */
function found(rows: readonly Row[], page: Paper): readonly Pick<Row, 'name' | 'expected'>[] {
  return rows.map(({ name, object, expected }) => {
    // Has to come first: the coordinates of what does not exist say nothing.
    if (!object.existe) return { name, expected: 'absent' }
    if (object instanceof CValDyn)
      return { name, expected: object.rendChaineValeurPourCommentaire(6) }
    // A transformation has no place of its own. Its row fails only when it does not exist; what it
    // does shows in its images.
    if (object instanceof CTransformation) return { name, expected }
    return { name, expected: written(where(object, placesIn(expected), page)) }
  })
}

/** Drags each point that can be dragged to some places and back; all that follows it does so. */
function dragAbout({ list, rows }: ReturnType<typeof figure>, page: Paper): void {
  for (const point of list.col) {
    if (!(point instanceof CPointAncetrePointsMobiles)) continue
    const { x, y } = point
    // The steps count from where the point was at first, so the last one brings it back and the
    // later points start from the original figure.
    for (const [dx, dy] of [
      [50, 0],
      [-30, 40],
      [0, 0],
    ]) {
      // The answer is ignored: a point that cannot go there stays, and the comparison holds all
      // the same.
      point.deplaceVers(dimf, x + dx, y + dy)
      // Only what depends on the point is computed anew here. The places are noted before the
      // whole figure is computed, as an object forgotten among the dependants would otherwise be
      // put right unseen.
      list.recalcule(list.dependantsPourCapture(point), false, false, dimf)
      const followed = found(rows, page)
      list.positionneFull(false, dimf)
      expect(followed).toEqual(found(rows, page))
    }
  }
}

test.each([
  ['as drawn', () => figure(paper(20)), paper(20)],
  ['turned', () => figure(paper(12, 0.7), false), paper(12, 0.7)],
  [
    'dragged about and back, zoomed and moved',
    () => {
      // Drawn at 16 pixels a unit; the zoom by 1.25 makes it 20. The origin goes from (300, 200)
      // to (350, 240) about (100, 40), and the shift then takes it to (280, 250), the page that is
      // read.
      const made = figure(paper(16), true, false)
      // Points need their places before they can be dragged from them.
      made.list.positionneFull(false, dimf)
      dragAbout(made, paper(16))
      made.list.zoom(100, 40, 1.25)
      made.list.translateDe(-70, 10)
      return made
    },
    paper(20, 0, [280, 250]),
  ],
])('everything is where it is by hand, and so are its images: %s', (_, make, page) => {
  const { list, rep, fromA, rows } = make()
  const hidden = () => list.col.filter(object => (object as CElementGraphique).masque)
  // Taken before computing, to notice a locus that leaves its element shown.
  const before = hidden()
  list.positionneFull(false, dimf)
  expect(hidden()).toEqual(before)
  expect(found(rows, page)).toEqual(rows.map(({ name, expected }) => ({ name, expected })))

  const measured = rows.flatMap(({ name, object, expected }) => {
    if (!object.estDeNature(NTtPoint) || !object.existe) return []
    const { x, y } = object.coordonneesDans(rep)
    // One is added to make up for the origin at A, so that both frames are held against the same
    // expected text.
    const other = object.coordonneesDans(fromA)
    return [
      { name, measured: written([[x, y]]), expected },
      { name, measured: written([[other.x + 1, other.y + 1]]), expected },
    ]
  })
  // Only the points that differ are kept, so a failure names them and nothing else.
  expect(measured.filter(({ measured, expected }) => measured !== expected)).toEqual([])

  // The place of a name has to lie on its object, so that the name moves along with it; what is
  // outside the window is passed over.
  const astray = rows.filter(({ object }) => {
    if (!object.estDeNature(NObjNommable) || !object.dansFen()) return false
    return object.distancePoint(object.xNom, object.yNom, false) > 1e-6
  })
  expect(astray.map(({ name }) => `the name of ${name} is elsewhere`)).toEqual([])
})

/** Whatever is found from other objects of a figure: a place, or a measure of them. */
function isFound(object: CElementBase): boolean {
  // Objects without antecedents, such as free points, are given and not found.
  const { all, antecedents } = recordOf(object)
  if (antecedents.length === 0) return false
  if (object.estDeNature(placed)) return true
  // A value counts as a measure only if one of its fields refers to a class of graphic objects;
  // pure calculations are left out.
  const types = all.map(field => classRegistry.get(field.refersTo ?? ''))
  return (
    object instanceof CValDyn && types.some(type => type?.prototype instanceof CElementGraphique)
  )
}
/**
 * Declared after the function that reads it, which works because that is called only once the
 * module has loaded.
 */
const placed = NatureMask.or(
  ...[NTtPoint, NTteDroite, NTtCercle, NBipoint, NTransformation],
  ...[NLieu, ObjectNatures.NLieuDiscret, ObjectNatures.NLieuObjet],
)

test('no class of computed points, lines, circles or loci, of transformations or measures is missing here', () => {
  const { list, rows } = figure(paper(20))
  const there = new Set(rows.map(({ object }) => object.className))
  const missing = [...classRegistry].filter(([name, type]) => {
    // Made with a list alone and never computed: only its class, nature and record are looked at.
    const object = new type(list)
    // A class registered under a name other than its own className is not asked for.
    const isOne = name === type.className && object instanceof CElementBase && isFound(object)
    return isOne && !there.has(name)
  })
  expect(missing.map(([name]) => `${name} needs a row in figure()`)).toEqual([])
})
