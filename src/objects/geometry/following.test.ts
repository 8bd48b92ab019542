/*
 * Builds small figures through a Recipe and checks where their lines, arcs, grids and dependent
 * points end up in a window of 600 by 400 pixels. The usual path is to create objects once, write
 * new coordinates or values straight into the free ones, run the list's positionne, and then read
 * the derived objects. That call is the link between the two halves, because a plain assignment
 * recomputes nothing. Expected places are worked out by hand or by an independent formula, and
 * many tables hold degenerate cases such as points that coincide. Each test owns its figure, but
 * the rows within a test share one, so what a row leaves behind is where the next begins.
 */
import { beforeAll, expect, test } from 'vitest'
import { giveFormula2Calc } from '../../calculation/language/CalcParser'
import { CFonc } from '../../calculation/objects/CCalcul'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { uniteRadian } from '../../kernel/base/constants'
import { setBaseTexts } from '../../kernel/base/texts'
import { type Position, WindowSize } from '../../kernel/base/values'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { Recipe } from '../../player/figures/Recipe'
import fr from '../../texts/base/fr'
import { CArcDeCercleImage, CDroiteImage, CPointImage } from '../display/images'
import { CLieuDePoints } from '../display/loci'
import { CSimilitude, CSymetrieAxiale } from '../display/transformations'
import { everything } from '../everything'
import {
  CArcDeCercle,
  type CArcDeCercleAncetre,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from './arcs'
import { CCercleOA } from './circles'
import { CDroiteClone } from './clones'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteParallele,
  CDroiteParEq,
  CDroitePerpendiculaire,
} from './derivedLines'
import { CRepere } from './frame'
import { CAutrePointIntersectionCercles, CIntDroiteDroite } from './intersections'
import { CDemiDroiteOA, CDroiteAB, type CDroiteAncetre } from './lines'
import { CPointLieCercle, CPointLieDroite, CPointLieLigne } from './linkedPoints'
import type { CPt } from './points'
import { CLigneBrisee } from './polygons'
import { CPointBaseEnt, CPointInterieurCercle, CPointInterieurPolygone } from './regionPoints'
import { CSegment } from './segments'

beforeAll(() => setBaseTexts(fr))

const dimf = new WindowSize(600, 400)
/**
 * With 6 digits closeTo accepts a difference below 5e-7, and as an asymmetric matcher it can sit
 * inside arrays and objects given to toEqual. The border rows of the first test depend on that
 * tolerance: 1e-6 is still told apart from 0, while 1e-7 is not.
 */
const near = (x: number) => expect.closeTo(x, 6)

test('lines, rays and segments are cut at the window, in its corners too', () => {
  const r = new Recipe()
  const [a, b] = [r.point(0, 0), r.point(0, 0)]
  // The three objects hang on the same two points, so one move of a and b and one pass of the list
  // bring all of them up to date. Their order is that of the three expected columns in each row.
  const cut = [
    r.add(CDroiteAB, { a, b }),
    r.add(CDemiDroiteOA, { o: a, a: b }),
    r.add(CSegment, { point1: a, point2: b }),
  ]
  // An object out of the window gives null whatever its end fields hold, so old ends are not
  // compared by mistake.
  const visible = (line: CDroiteAncetre) =>
    line.dansFen() ? [line.xext1, line.yext1, line.xext2, line.yext2] : null
  // The ends come in the order in which the object stores them. The line through (500, 300) and
  // (700, 500) is y = x - 200, which leaves through the corner (600, 400) and at (200, 0), and its
  // segment runs from the border back to (500, 300).
  type Ends = number[] | null
  // Two points; what is seen of the line, of the ray from the first one, and of the segment
  const rows: [number[], Ends, Ends, Ends][] = [
    [
      [100, 100, 200, 100],
      [0, 100, 600, 100],
      [100, 100, 600, 100],
      [100, 100, 200, 100],
    ],
    [
      [300, 500, 300, 100],
      [300, 0, 300, 400],
      [300, 0, 300, 400],
      [300, 100, 300, 400],
    ],
    [
      [500, 300, 700, 500],
      [600, 400, 200, 0],
      [500, 300, 600, 400],
      [600, 400, 500, 300],
    ],
    [[-100, 100, -50, 50], null, null, null],
    [[-5, 100, -5, 200], null, null, null],
    [[605, 100, 605, 200], null, null, null],
    [[100, -5, 200, -5], null, null, null],
    [[100, 405, 200, 405], null, null, null],
    [
      [-100, 100, 700, 100],
      [0, 100, 600, 100],
      [0, 100, 600, 100],
      [0, 100, 600, 100],
    ],
    [[-200, 100, -100, 150], [0, 200, 400, 400], [0, 200, 400, 400], null],
    [[-100, 150, -200, 100], [0, 200, 400, 400], null, null],
    // Just inside a border and on to the outside, which leaves next to nothing
    [
      [1e-6, 50, -100, 50],
      [0, 50, 600, 50],
      [1e-6, 50, 0, 50],
      [0, 50, 1e-6, 50],
    ],
    [
      [1e-7, 50, -100, 90],
      [0, 50, 125, 0],
      [0, 50, 0, 50],
      [0, 50, 0, 50],
    ],
  ]
  for (const [[ax, ay, bx, by], ...expected] of rows) {
    Object.assign(a, { x: ax, y: ay })
    Object.assign(b, { x: bx, y: by })
    r.list.positionne(false, dimf)
    // The optional call keeps a null as null, so a row can ask for an object to be unseen as well
    // as for its ends.
    expect(cut.map(visible)).toEqual(expected.map(ends => ends?.map(near) ?? null))
  }
  // Circles inside, across a border, beyond it and around the window
  const circle = r.add(CCercleOA, { o: a, a: b })
  // Each entry is the x of the centre, the x of a point on the circle at the same height, and that
  // height, 200 if left out. With 300 and 900 the radius is 600 while the farthest corner is about
  // 361 away, so the outline passes around the window unseen. With a radius of 350 at height 50 it
  // lies beyond the upper corners, 304 away, but short of the lower ones, 461 away, and so crosses
  // the window.
  const seen = [
    [300, 310],
    [-20, 10],
    [-50, -10],
    [300, 900],
    [300, 650, 50],
  ].map(([x, end, y = 200]) => {
    Object.assign(a, { x, y })
    Object.assign(b, { x: end, y })
    r.list.positionne(false, dimf)
    return circle.dansFen()
  })
  expect(seen).toEqual([true, true, false, false, true])
  // Through two opposite corners, however the slope was rounded
  for (let k = 1; k < 2000; k++) {
    // Both points are multiples of (600, 400), one by t and one by -1/t, so the line is the
    // diagonal in theory while its rounded direction differs from step to step. A cut that
    // compared borders exactly could lose one of the two corners.
    const t = k / 777
    Object.assign(a, { x: 600 * t, y: 400 * t })
    Object.assign(b, { x: -600 / t, y: -400 / t })
    r.list.positionne(false, dimf)
    expect(visible(cut[0])).toEqual([0, 0, 600, 400].map(near))
  }
})

test('points go along an arc, each kind its own way around, and so does its reflection', () => {
  const r = new Recipe()
  // The circle has its centre at (100, 100) and radius 50, and the arcs start at its rightmost
  // point. The end is a placeholder until a row moves it.
  const [o, a, end] = [r.point(100, 100), r.point(150, 100), r.point(0, 0)]
  // The axis is the level line y = 300, so a reflection keeps x and turns y into 600 - y.
  const axe = r.add(CDroiteAB, { a: r.point(0, 300), b: r.point(400, 300) })
  const transformation = r.add(CSymetrieAxiale, { axe })
  // The order matters: the flags in each row are matched to these four kinds by index.
  const arcs = [CArcDeCercle, CGrandArcDeCercle, CArcDeCercleDirect, CArcDeCercleIndirect].map(
    type => {
      const arc = r.add(type, { o, a, pointFinArc: end })
      return { arc, image: r.add(CArcDeCercleImage, { antecedent: arc, transformation }) }
    },
  )
  // The strings serve twice, as the end of the expected path text and, once split, as the
  // coordinates of the end point.
  const [north, west, south] = ['100,50', '50,100', '100,150']
  // Flags of the path of each kind, and where its middle lies
  const rows: [string, string[], Position][] = [
    [north, ['0 0', '1 1', '0 0', '1 1'], { x: 1, y: -1 }],
    [west, ['0 0', '1 1', '0 0', '1 1'], { x: 0, y: -Math.SQRT2 }],
    [south, ['0 1', '1 0', '1 0', '0 1'], { x: 1, y: 1 }],
  ]
  for (const [place, flags, short] of rows) {
    const [x, y] = place.split(',').map(Number)
    Object.assign(end, { x, y })
    r.list.positionne(false, dimf)
    // The pair holds the large-arc and sweep flags of an SVG arc. Towards the north the short way
    // is counterclockwise on the screen, '0 0', and towards the south it is clockwise, '0 1', so
    // the counterclockwise kind takes the large arc there, '1 0'.
    expect(arcs.map(({ arc }) => arc.path())).toEqual(
      flags.map(pair => `M 150 100A50,50 0 ${pair} ${place}`),
    )
    arcs.forEach(({ arc, image }, kind) => {
      const [middle, reflected] = [
        { x: 0, y: 0 },
        { x: 0, y: 0 },
      ]
      arc.positionDe(0.5, middle)
      image.positionDe(0.5, reflected)
      // A kind with the same flags as the short arc shares its middle, and any other goes the
      // opposite way round, with its middle across the centre. For the north, 50 / sqrt(2) is
      // about 35.36, which gives (135.36, 64.64) for the short way and (64.64, 135.36) for the
      // long one.
      const side = flags[kind] === flags[0] ? 50 / Math.SQRT2 : -50 / Math.SQRT2
      expect(middle).toEqual({ x: near(100 + side * short.x), y: near(100 + side * short.y) })
      expect(reflected).toEqual({ x: near(middle.x), y: near(600 - middle.y) })
      expect(image.surArc(reflected.x, reflected.y)).toBe(true)
      // This goes there and back: the place at a quarter of the arc is read, a new point is
      // dragged onto it, and the abscissa it finds has to be 0.25 again. A kind that measured from
      // the wrong end would give 0.75.
      const place = { x: 0, y: 0 }
      arc.positionDe(0.25, place)
      const dragged = r.add(CPointLieCercle, { cercleLie: arc })
      dragged.deplaceVers(dimf, place.x, place.y)
      expect(dragged.abscisse).toBeCloseTo(0.25)
      // The ends belong to the arc, whatever rounding makes of their directions.
      for (const t of [0, 1]) {
        const point = r.add(CPointLieCercle, { cercleLie: image, abscisse: t })
        point.positionne(false, dimf)
        expect(point.existe).toBe(true)
      }
    })
  }
})

test('an arc with a direction is the whole circle at a whole turn, and none at 0', () => {
  const r = new Recipe()
  const [o, a] = [r.point(100, 100), r.point(150, 100)]
  const axe = r.add(CDroiteAB, { a: r.point(0, 300), b: r.point(400, 300) })
  const transformation = r.add(CSymetrieAxiale, { axe })
  // An angle, and the eighths of the circle that are there: the short way, counterclockwise, clockwise
  const rows: [string, number[]][] = [
    ['0', [0, 0, 0]],
    ['360*7/8', [-1, 7, -1]],
    ['7*(360/7)', [0, 8, 0]],
    ['405', [1, 1, -7]],
    ['0-360', [0, 0, -8]],
  ]
  for (const [formula, eighths] of rows) {
    // The same formula is used as an angle at the centre and as a turn of the start about the
    // centre. The second gives a mere end point, yet it must keep whole turns apart from no turn,
    // as the comparison with the same eighths below demands.
    const [angleAuCentre, pointFinArc] = [r.angle(formula), r.turned(a, o, formula)]
    const types = [CArcDeCercle, CArcDeCercleDirect, CArcDeCercleIndirect]
    const arcs = types.map(type => r.add(type, { o, a, angleAuCentre }))
    const toImage = types.map(type => r.add(type, { o, a, pointFinArc }))
    const images = arcs.map(antecedent => r.add(CArcDeCercleImage, { antecedent, transformation }))
    r.list.positionne(false, dimf)
    // The sweep is signed, positive counterclockwise, and a full turn of 2 pi comes out as 8. For
    // 405 degrees the end is one eighth past the start, hence 1 the short way, 1 counterclockwise
    // and -7 clockwise. An arc that does not exist counts as 0.
    const share = (arc: CArcDeCercleAncetre) => (arc.existe ? (arc.balayage() * 4) / Math.PI : 0)
    expect([formula, ...arcs.map(share)]).toEqual([formula, ...eighths.map(near)])
    expect(toImage.map(share)).toEqual(eighths.map(near))
    // A reflection reverses the way around, so each sweep changes its sign and keeps its size.
    expect(images.map(share)).toEqual(eighths.map(share => near(-share)))
  }
  // From here on the formulas are read in radians. The arcs made above belong to the same list but
  // are not looked at again.
  r.list.uniteAngle = uniteRadian
  const whole = r.add(CArcDeCercleDirect, { o, a, angleAuCentre: r.angle('2*pi') })
  // Back at the start otherwise than by a turn about the centre, and just past that
  const by = { centre: o, angle: r.angle('pi'), rapport: r.value('0-1') }
  // A half turn takes the start to (50, 100) and the ratio -1 takes it back to (150, 100), so this
  // end coincides with the start although the angle is only pi.
  const back = r.add(CPointImage, { antecedent: a, transformation: r.add(CSimilitude, by) })
  const inHalves = r.turned(r.turned(a, o, 'pi'), o, 'pi')
  // A whole turn about (0, 100) also ends at the start, but it says nothing of a turn about the
  // centre of the arc.
  const aroundAnother = r.turned(a, r.point(0, 100), '2*pi')
  const none = [back, inHalves, aroundAnother, r.turned(a, o, '2*pi+0.000001')].map(pointFinArc =>
    r.add(CArcDeCercleDirect, { o, a, pointFinArc }),
  )
  r.list.positionne(false, dimf)
  // Only a single turn about the arc's own centre makes a whole circle. The other ends fall on the
  // start, or 0.00005 pixels from it for the extra 0.000001 radians, and leave no arc.
  expect(none.filter(arc => arc.existe)).toEqual([])
  // An SVG arc whose two ends coincide is not drawn, so the whole circle has to be written as two
  // halves that meet at (50, 100). The pattern lets that middle be off by a rounding error in y.
  expect(whole.path()).toMatch(/^M 150 100A50,50 0 0 0 50,100(\.0+\d+)?A50,50 0 0 0 150,100$/)
  expect([whole.surArc(150, 100.001), whole.surArc(100, 150)]).toEqual([true, true])
})

test('an arc and a point on a grid follow the numbers that bound them', () => {
  const r = new Recipe()
  const n = r.add(CVariableBornee, { nomCalcul: 'n', valeur: 90, valeurMaxi: 360 })
  const [o, i, j] = [r.point(100, 300), r.point(150, 300), r.point(100, 250)]
  const arc = r.add(CArcDeCercleDirect, { o, a: i, angleAuCentre: r.angle('n') })
  // With absLibres off the abscissa has to stay between the two values, and the upper one depends
  // on n.
  const bounds = { absLibres: false, absMin: r.value('0'), absMax: r.value('n/45') }
  // The abscissa starts at 9, beyond either bound, so the point sits at its maximum. For n = 90
  // this is 2 steps of 50 pixels from x = 100, hence 200, and for n = 45 it is 1 step, hence 150.
  const point = r.add(CPointBaseEnt, { rep: r.add(CRepere, { o, i, j }), abs: 9, ...bounds })
  r.list.positionne(false, dimf)
  const found = [90, 45].map(value => {
    n.donneValeur(value)
    // Just the dependants of n are recomputed here, not the whole list. An arc or a point that
    // failed to report its dependence through its angle or its bounds would keep its old place.
    r.list.recalcule(r.list.dependantsDe(n), false, false, dimf)
    return [arc.balayage(), point.x]
  })
  expect(found).toEqual([
    [near(Math.PI / 2), near(200)],
    [near(Math.PI / 4), near(150)],
  ])
})

test('a meet stays itself while its objects move', () => {
  const r = new Recipe()
  const [a, o, p] = [r.point(100, 100), r.point(0, 0), r.point(0, 0)]
  // The ray begins at a and the line passes through a, so they meet exactly at the end of the ray,
  // where a rounding error could put the meeting point behind it.
  const ray = r.add(CDemiDroiteOA, { o: a, a: o })
  const atOrigin = r.add(CIntDroiteDroite, {
    droite1: ray,
    droite2: r.add(CDroiteAB, { a: p, b: a }),
  })
  const [c1, c2] = [r.add(CCercleOA, { o, a }), r.add(CCercleOA, { o: p, a })]
  // The known common point is named as excluded, so this object has to be the second intersection
  // even when the two nearly coincide.
  const other = r.add(CAutrePointIntersectionCercles, { c1, c2, pointExclu: a })
  for (let k = 1; k < 3000; k++) {
    // Circles through the known point, from nearly touching there to far from it
    const [angle, turned] = [k, k + 10 ** -(k % 6)]
    // The centres lie 70 and 40 pixels from the common point. Their directions differ by 1 radian
    // when k is a multiple of 6 and by as little as 0.00001 when the remainder is 5, where the
    // circles nearly touch from inside.
    Object.assign(o, { x: 100 + 70 * Math.cos(angle), y: 100 + 70 * Math.sin(angle) })
    Object.assign(p, { x: 100 + 40 * Math.cos(turned), y: 100 + 40 * Math.sin(turned) })
    r.list.positionne(false, dimf)
    expect([atOrigin.existe, atOrigin.x, atOrigin.y]).toEqual([true, near(100), near(100)])
    const [ux, uy] = [p.x - o.x, p.y - o.y]
    // Two circles meet symmetrically about the line of their centres, so the second point is the
    // mirror image of the first. With u from o to p, this is twice the signed offset of (100, 100)
    // along (uy, -ux), divided by the squared length of u, and the image is (100 - across * uy,
    // 100 + across * ux).
    const across = (2 * ((100 - o.x) * uy - (100 - o.y) * ux)) / (ux * ux + uy * uy)
    expect(other.existe).toBe(true)
    expect(Math.hypot(other.x - 100 + across * uy, other.y - 100 - across * ux)).toBeLessThan(1e-4)
  }
})

test('a dragged point keeps to what holds it', () => {
  const r = new Recipe()
  const [a, b, c] = [r.point(100, 100), r.point(200, 100), r.point(100, 200)]
  const segment = r.segment(a, b)
  const ray = r.add(CDemiDroiteOA, { o: a, a: b })
  const circle = r.add(CCercleOA, { o: a, a: b })
  const arc = r.add(CArcDeCercle, { o: a, a: b, pointFinArc: c })
  const polygon = r.polygon(a, b, c)
  const rep = r.add(CRepere, { o: a, i: r.point(140, 100), j: r.point(100, 60) })
  const level = r.add(CDroiteDirectionFixe, { a, longueurVecteur: 50 })
  const onSegment = r.onLine(segment, 0.5)
  const onUpright = r.onLine(r.segment(a, c), 0.2)
  const onSlope = r.onLine(r.add(CDroiteAB, { a: r.point(400, 0), b: r.point(500, 100) }), 0.5)
  const onRay = r.add(CPointLieDroite, { droiteLiee: ray, abscisse: 0.5 })
  const onLevel = r.add(CPointLieDroite, { droiteLiee: level, abscisse: 1 })
  const onCircle = r.add(CPointLieCercle, { cercleLie: circle })
  // The radius is 150, so the leftmost point of this circle is at x = -50. A drag towards the left
  // therefore has its nearest point outside the window and is refused.
  const cut = r.add(CCercleOA, { o: a, a: r.point(250, 100) })
  const onCut = r.add(CPointLieCercle, { cercleLie: cut })
  const onArc = r.add(CPointLieCercle, { cercleLie: arc, abscisse: 0.5 })
  const onOutline = r.add(CPointLieLigne, { ligneLiee: polygon, abscisse: 0 })
  // Unlike the polygon on the same corners, this line has no side from c back to a.
  const path = r.add(CLigneBrisee, { colPoints: [a, b, c] })
  const onPath = r.add(CPointLieLigne, { ligneLiee: path, abscisse: 0 })
  const inDisc = r.add(CPointInterieurCercle, { cercleAssocie: circle })
  const inPolygon = r.add(CPointInterieurPolygone, { polygoneAssocie: polygon })
  const crossing = r.add(CPointBaseEnt, {
    rep,
    absLibres: false,
    absMin: r.value('0-1'),
    absMax: r.value('3'),
  })
  // The steps are 40 pixels as in the first frame, but the origin is shifted by 10. For a drag to
  // (5, 8) the nearest crossing is then at (-10, -10), outside the window, and the next one inside
  // is (30, 30).
  const other = { o: r.point(110, 110), i: r.point(150, 110), j: r.point(110, 70) }
  const onOtherGrid = r.add(CPointBaseEnt, { rep: r.add(CRepere, other) })
  r.list.positionne(false, dimf)
  // A point, where it is dragged, and where it is then; null where it stays
  const rows: [CPt, [number, number], [number, number] | null][] = [
    [r.point(50, 50), [600, 400], [600, 400]],
    [r.point(50, 50), [601, 400], null],
    [onSegment, [130, 170], [130, 100]],
    [onSegment, [200.6, 170], [200, 100]],
    [onSegment, [203, 100], null],
    [onSegment, [99.4, 170], [100, 100]],
    [onUpright, [170, 150], [100, 150]],
    [onUpright, [170, 200.6], [100, 200]],
    [onCircle, [100, 30], [100, 0]],
    [onCircle, [30, 100], [0, 100]],
    [onCut, [30, 100], null],
    [onSlope, [550, 50], [500, 100]],
    // The foot would be out of the window.
    [onSlope, [590, 250], null],
    [onRay, [500, 0], [500, 100]],
    [onRay, [99, 100], null],
    [onLevel, [30, 0], [30, 100]],
    [onArc, [300, 300], [100 + 50 * Math.SQRT2, 100 + 50 * Math.SQRT2]],
    [onArc, [300, 90], null],
    [onOutline, [150, 20], [150, 100]],
    [onOutline, [180, 180], [150, 150]],
    [onOutline, [90, 300], [100, 200]],
    [onPath, [90, 300], [100, 200]],
    [inDisc, [60, 150], [60, 150]],
    [inDisc, [20, 20], null],
    [inPolygon, [120, 130], [120, 130]],
    [inPolygon, [130, 170], [130, 170]],
    [inPolygon, [160, 160], null],
    [crossing, [161, 35], [180, 20]],
    [crossing, [590, 110], [220, 100]],
    // The nearest one would be out of the window.
    [crossing, [155, 400], [140, 380]],
    [onOtherGrid, [5, 8], [30, 30]],
  ]
  // Several rows use the same point, so each starts where the last one left it. A small overshoot
  // is forgiven: a foot 0.6 pixels past the end of the segment becomes the end, whereas 3 pixels
  // past it refuses the drag. For the bounded grid point, (161, 35) is 1.525 and 1.625 steps from
  // the origin, which round to 2 and 2, hence (180, 20).
  for (const [point, [x, y], expected] of rows) {
    const before = { x: point.x, y: point.y }
    // The returned flag and the final place are checked apart, so a refused drag must also leave
    // the point untouched.
    expect(point.deplaceVers(dimf, x, y)).toBe(expected !== null)
    point.positionne(false, dimf)
    const at = expected === null ? before : { x: expected[0], y: expected[1] }
    // The class name is compared with itself, which cannot fail, but it shows in the output which
    // kind of point a failing row is about.
    expect([point.className, point.x, point.y]).toEqual([point.className, near(at.x), near(at.y)])
  }
  // All of them follow what they are on, are gone with it and come back to their places.
  const held = [onSegment, onRay, onArc, onOutline, inDisc, inPolygon, crossing]
  const places = () => held.map(({ existe, x, y }) => (existe ? [near(x), near(y)] : null))
  const home = places()
  // With b on a the ray has no direction, and the arc and the disc have no radius, so their points
  // vanish. Those on the segment, the outline and the polygon remain, and the frame does not
  // depend on b at all.
  Object.assign(b, { x: 100, y: 100 })
  r.list.positionne(false, dimf)
  expect(held.map(point => point.existe)).toEqual([true, false, false, true, false, true, true])
  Object.assign(b, { x: 200, y: 100 })
  r.list.positionne(false, dimf)
  // The matchers in home were taken before b moved, so this shows that the collapse has not
  // overwritten what the points remember of their places.
  expect(held.map(({ existe, x, y }) => (existe ? [x, y] : null))).toEqual(home)
})

test('a ray that begins on a line always meets it there', () => {
  const r = new Recipe()
  const [a, b, c] = [r.point(0, 0), r.point(0, 0), r.point(0, 0)]
  const line = r.add(CDroiteAB, { a, b })
  const ray = r.add(CDemiDroiteOA, { o: r.onLine(line, 0.3), a: c })
  const meet = r.add(CIntDroiteDroite, { droite1: line, droite2: ray })
  for (let k = 1; k < 500; k++) {
    for (const [i, point] of [a, b, c].entries()) {
      // The products taken modulo the window size scatter the three points over it in a repeatable
      // way. For k = 10 the first x is 703.1 % 600, about 103.1.
      point.x = (k * [70.31, 191.7, 233.9][i]) % 600
      point.y = (k * [37.7, 51.3, 173.1][i]) % 400
    }
    r.list.positionne(false, dimf)
    expect(meet.existe).toBe(true)
  }
})

test('whatever can be pinned is not free to move then', () => {
  const free = everything()
    .listePr.col.filter(object => object instanceof CElementGraphique)
    .filter(object => 'fixed' in object && object.estLibre())
  // Without this lower bound the test would also pass if the filters above let nothing through.
  expect(free.length).toBeGreaterThan(15)
  for (const object of free) Object.assign(object, { fixed: true })
  expect(free.filter(object => object.estLibre()).map(String)).toEqual([])
})

test('a point stays where it is on a side of an outline while the corners move', () => {
  const r = new Recipe()
  const corners = [r.point(100, 300), r.point(500, 300), r.point(300, 50)]
  const [a, b, c] = corners
  // The broken line begins at c, so the side from a to b is its second one, while it is the first
  // of the polygon. Both points must be held by the side itself rather than by its number or by
  // their share of the whole length.
  const colPoints = [c, a, b]
  const held = [r.polygon(a, b, c), r.add(CLigneBrisee, { colPoints })].map(ligneLiee => {
    const point = r.add(CPointLieLigne, { ligneLiee })
    // Such a locus leads the point all around.
    r.add(CLieuDePoints, { pointATracer: point, pointLieGenerateur: point, nombreDePoints: 5 })
    return point
  })
  r.list.positionne(false, dimf)
  // The foot of (400, 310) on the side from (100, 300) to (500, 300) is (400, 300), three quarters
  // of the way along.
  for (const point of held) point.deplaceVers(dimf, 400, 310)
  r.list.positionne(false, dimf)
  // The text of the figure is kept to be compared after the rows, the last of which brings the
  // corners back. Passing through collapsed outlines must not change what would be saved.
  const start = r.code()
  // Where the corners are, and the points three quarters of the way from the first to the second
  const rows: [number[], [number, number] | null][] = [
    [
      [100, 300, 500, 300, 590, 10],
      [400, 300],
    ],
    [
      [100, 300, 500, 300, 480, 300],
      [400, 300],
    ],
    [
      [100, 100, 500, 300, 480, 300],
      [400, 250],
    ],
    [
      [100, 300, 100, 300, 300, 50],
      [100, 300],
    ],
    [[100, 300, 100, 300, 100, 300], null],
    [
      [100, 300, 500, 300, 300, 50],
      [400, 300],
    ],
  ]
  for (const [places, expected] of rows) {
    corners.forEach((corner, k) => {
      Object.assign(corner, { x: places[2 * k], y: places[2 * k + 1] })
    })
    r.list.positionne(false, dimf)
    const at = expected?.map(near) ?? null
    expect(held.map(({ existe, x, y }) => (existe ? [x, y] : null))).toEqual([at, at])
  }
  expect(r.code()).toBe(start)
  // A file saved while two corners meet has only the abscissa.
  const moveTo = (x: number) => {
    b.x = x
    r.list.positionne(false, dimf)
  }
  moveTo(a.x)
  // Giving a point its own abscissa again leaves it with that number alone, without the side and
  // the share that a drag had settled.
  for (const point of held) point.donneAbscisse(point.abscisse)
  moveTo(a.x)
  moveTo(500)
  // Four digits are asked for here instead of six, since the place has to be recovered from the
  // abscissa.
  expect(held.map(({ x }) => x)).toEqual([400, 400].map(x => expect.closeTo(x, 4)))
  // Other corners are where they were.
  moveTo(a.x)
  // With b on a, the outline is the way from a to c and back, so half of its length is the corner
  // c.
  held[0].donneAbscisse(0.5)
  moveTo(a.x)
  expect([held[0].x, held[0].y]).toEqual([near(c.x), near(c.y)])
})

test('a point keeps its place among the corners of a polygon, and does not leave it', () => {
  const r = new Recipe()
  const corners = [r.point(200, 100), r.point(300, 100), r.point(320, 200), r.point(200, 200)]
  const polygoneAssocie = r.polygon(...corners)
  const point = r.add(CPointInterieurPolygone, { polygoneAssocie })
  r.list.positionne(false, dimf)
  // Where the point is dragged, where a corner goes then, and the point with it
  const rows: [[number, number], CPt, [number, number], [number, number]][] = [
    // 0.4 A + 0.2 C + 0.4 D
    [[224, 160], corners[3], [160, 240], [208, 176]],
    // 0.2 A + 0.6 B + 0.2 C would be behind B then: it stays between B and C.
    [[284, 120], corners[1], [220, 180], [245, 185]],
    // Halfway between B and C
    [[310, 150], corners[2], [360, 240], [330, 170]],
  ]
  // In the second row the weights 0.2, 0.6 and 0.2 would put the point at (236, 168) once B is at
  // (220, 180). Instead it keeps the ratio 0.6 to 0.2 of B and C alone, a quarter of the way from
  // B to C, hence (245, 185).
  for (const [to, corner, [x, y], expected] of rows) {
    const { x: left, y: top } = corner
    point.deplaceVers(dimf, ...to)
    Object.assign(corner, { x, y })
    r.list.positionne(false, dimf)
    expect([point.x, point.y]).toEqual(expected.map(near))
    // Putting the corner back must bring the point back as well, so following a corner may not
    // alter the place that the drag has set.
    Object.assign(corner, { x: left, y: top })
    r.list.positionne(false, dimf)
    expect([point.x, point.y]).toEqual(to.map(near))
  }
})

test('what lies on a line keeps its place in a figure that is zoomed', () => {
  const r = new Recipe()
  const [a, b, c] = [r.point(300, 200), r.point(400, 200), r.point(300, 100)]
  const bisector = r.add(CBissectrice, { a, b, c })
  const parallel = r.add(CDroiteParallele, { a: b, d: bisector })
  const across = r.add(CDroitePerpendiculaire, { a: c, d: parallel })
  const axe = r.add(CDroiteAB, { a, b })
  const transformation = r.add(CSymetrieAxiale, { axe })
  const lines = [bisector, parallel, across, axe].flatMap(line => [
    line,
    r.add(CDroiteImage, { antecedent: line, transformation }),
    r.add(CDroiteClone, { droite: line }),
  ])
  // On a line through two points the abscissa is a share of the way between them, so 0.5 is
  // halfway. The other lines take 300, and a zoom has to reach that number for their points to
  // follow.
  const held = lines.map(line => r.onLine(line, line.className === 'CDroiteAB' ? 0.5 : 300))
  const places = (scale: number) =>
    held.map(({ x, y }) => [near(300 + scale * (x - 300)), near(200 + scale * (y - 200))])
  r.list.positionne(false, dimf)
  // The expected places have to be computed before the zoom, since they are read from the very
  // points that it moves.
  const expected = places(1.25)
  // A pinned one stays where it is.
  const level = r.add(CDroiteDirectionFixe, { a: r.point(300, 200, { fixed: true }) })
  const pinned = r.onLine(level, 100, { fixed: true })
  // This one is pinned too, but its share of 0.5 refers to points that the zoom moves: b goes from
  // 400 to 425, so the middle goes from 350 to 362.5.
  const halfway = r.onLine(axe, 0.5, { fixed: true })
  r.list.zoom(300, 200, 1.25)
  r.list.positionne(false, dimf)
  expect(held.map(({ x, y }) => [x, y])).toEqual(expected)
  expect([pinned.x, pinned.y]).toEqual([near(400), near(200)])
  expect([halfway.x, halfway.y]).toEqual([near(362.5), near(200)])
})

test('points run along a ray out of sight as far as along its line', () => {
  const r = new Recipe()
  const [o, a] = [r.point(0, 0), r.point(0, 0)]
  const ray = r.add(CDemiDroiteOA, { o, a })
  // Origin and a further point; the ends of the range in pixels from the origin, if there is one
  const rows: [number[], number[] | null][] = [
    [
      [200, 500, 300, 500],
      [0, 400],
    ],
    [
      [200, 500, 100, 500],
      [0, 200],
    ],
    [
      [-100, -50, 0, -50],
      [100, 700],
    ],
    // It faces the window beyond its sides, too.
    [
      [800, -200, 860, -120],
      [0, 360],
    ],
    [
      [800, -200, 740, -280],
      [0, 4000 / 3],
    ],
    // A steep one goes no further than that.
    [
      [800, -200, 828, -104],
      [0, 520],
    ],
    [
      [800, -200, 772, -296],
      [0, 32],
    ],
    [[-100, 500, -200, 500], null],
    [[-100, 100, -200, 100], null],
  ]
  for (const [[x, y, ax, ay], range] of rows) {
    Object.assign(o, { x, y })
    Object.assign(a, { x: ax, y: ay })
    r.list.positionne(false, dimf)
    // The two limits may come in either order along the ray, so they are sorted, with a numeric
    // comparison because the default one sorts as text.
    const ends = [ray.abscisseMinimale(), ray.abscisseMaximale()].sort((s, t) => s - t)
    expect(ray.horsFenetre).toBe(true)
    // In each row the second point is 100 pixels from the first, so dividing by 100 turns pixels
    // into abscissas. From (-100, -50) towards the right, the window's sides are 100 and 700
    // pixels away, which gives 1 and 7. A ray without a range has both limits at 0.
    expect(ends).toEqual((range ?? [0, 0]).map(end => near(end / 100)))
  }
})

test('a grid is left out where it would be a grey surface', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(0, 0), r.point(0, 0), r.point(0, 0)]
  const frame = { o, i, j, pointilles: true }
  // The names run crosswise to the look of the lines: quadrillageHorizontal repeats the second
  // axis along the first, giving upright lines, and quadrillageVertical gives level ones.
  const frames = [
    r.add(CRepere, { ...frame, quadrillageHorizontal: true }),
    r.add(CRepere, { ...frame, quadrillageVertical: true }),
  ]
  // Pixels from line to line across and up; how many there are of upright and level lines, and of dots
  const rows = [
    [50, 40, 12, 10, 12 * 10],
    [5, 40, 120, 10, 0],
    [50, 3, 12, 133, 0],
    [2, 1, 0, 0, 0],
  ]
  for (const [across, up, ...expected] of rows) {
    i.x = across
    j.y = up
    r.list.positionne(false, dimf)
    const [upright, level] = frames.map(each => each.grille())
    // The origin is in a corner, so steps are counted from 1 and axes are left out: 600 / 50 gives
    // 12 lines and 400 / 40 gives 10. At 5 pixels the 120 lines are still drawn, but the dots are
    // dropped because their steps span more than 100. At 2 pixels the 300 lines span more than 200
    // and go as well.
    const found = [upright.lignes.length, level.lignes.length, level.points.length]
    expect(found).toEqual(expected)
  }
})

test('an equation is a line only while it is one of the first degree', () => {
  const r = new Recipe()
  const rep = r.add(CRepere, { o: r.point(0, 0), i: r.point(1, 0), j: r.point(0, 1) })
  const a = r.add(CVariableBornee, { nomCalcul: 'a', valeurMini: 0 })
  // The root has no real value while a is 0, and is 0 once a is 1, which leaves x = 1 as an
  // equation of the first degree.
  r.calculation('s', 'sqrt(a-1)')
  const late = ['a*x+a*y=1', 'x+s*y=1', 'x+y=1/a']
  const never = ['x+y^2=1', 'x^2+y=1', 'x*y=1']
  const lines = [...late, ...never].map(text => {
    const [equation, fonction] = [r.formula(text, ['x', 'y']), r.formula('0')]
    return { text, line: r.add(CDroiteParEq, { rep, equation, fonction }) }
  })
  // The value goes back to 0 at the end, so a line that has existed once must also disappear
  // again.
  const found = [0, 1, 0].map(value => {
    a.donneValeur(value)
    r.list.positionne(false, dimf)
    return lines.filter(({ line }) => line.existe).map(({ text }) => text)
  })
  expect(found).toEqual([[], late, []])
})

test('a line with an equation has the slope that its function has now', () => {
  const r = new Recipe()
  const [o, i, j] = [r.point(0, 0), r.point(1, 0), r.point(0, 1)]
  const rep = r.add(CRepere, { o, i, j })
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: '2*x' })
  const [equation, fonction] = ['y=f(x)', 'y-f(x)'].map(text => r.formula(text, ['x', 'y']))
  // The vector is taken out once and read after each pass, so the line has to update this same
  // object in place.
  const { vect } = r.add(CDroiteParEq, { rep, equation, fonction })
  for (const slope of [2, 3]) {
    giveFormula2Calc(r.list, f, `${slope}*x`)
    r.list.positionne(false, dimf)
    // The frame has steps of one pixel and its second axis points down the screen like the pixel
    // coordinates, so the ratio of the components is the slope itself, without a change of sign.
    expect(vect.y / vect.x).toBeCloseTo(slope, 9)
  }
})
