import { afterEach, beforeEach, expect, test } from 'vitest'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import { CPointImage } from '../../objects/display/images'
import { CDemiPlan } from '../../objects/display/surfaces'
import { CSymetrieAxiale } from '../../objects/display/transformations'
import { everything } from '../../objects/everything'
import { CArcDeCercleDirect } from '../../objects/geometry/arcs'
import {
  CBissectrice,
  CDroiteParallele,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../../objects/geometry/derivedLines'
import {
  CBarycentre,
  CNoeudPondere,
  CPointDansRepere,
  CPointParAbscisse,
  CPointProjete,
} from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB } from '../../objects/geometry/lines'
import { CPointBase, CPt } from '../../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../../objects/geometry/polygons'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { CSegment, CVecteur } from '../../objects/geometry/segments'
import '../../objects/registerAll'
import fr from '../../texts/base/fr'
import { CCalcul } from './CCalcul'
import { CValDyn } from './CValDyn'
import { CValeur } from './CValeur'
import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from './frameValues'
import {
  CLongueur,
  CMesureAbscisse,
  CMesureAire,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
  CMesureCoefDir,
  CMesureLongueurLigne,
  CMesureX,
  CProduitScalaire,
} from './measures'

let doc: CKorvantixDoc

/**
 * Puts an object in the figure and positions it straight away, so whatever its definition refers
 * to must have been added and positioned earlier. The object returned is the one in the list,
 * which lets a test move it or pass it on to later definitions.
 */
function add<T extends CElementBase>(
  type: ClassOf<T>,
  definition: Parameters<typeof create<T>>[2],
): T {
  const object = create(type, doc.listePr, definition)
  doc.listePr.add(object)
  object.positionne(false, doc.dimf)
  return object
}

const point = (nom: string, x: number, y: number) => add(CPointBase, { nom, x, y })
/**
 * Positions the whole list again. Tests need it after placeEn, a new window size or another
 * uniteAngle, since the stored values do not follow such changes by themselves.
 */
const compute = () => doc.listePr.positionne(false, doc.dimf)

/** Rounded; null where there is no value. */
const shown = (...objects: CValDyn[]) =>
  objects.map(object => (object.existe ? Math.round(object.rendValeur() * 1e9) / 1e9 + 0 : null))

/** Whatever a test has built is the same after it has been saved. */
afterEach(() => {
  const bytes = doc.getBytes()
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(bytes))
  expect(again.getBytes()).toEqual(bytes)
})

let o: CPointBase
let i: CPointBase
let j: CPointBase
let rep: CRepere
let unit: CLongueur

/**
 * The unit length OI is 50 pixels. In the frame, O is (2, 3), a step to I counts 1 and one to J,
 * 100 pixels up, counts 4.
 */
beforeEach(() => {
  setBaseTexts(fr)
  doc = new CKorvantixDoc('fig')
  doc.dimf = new WindowSize(400, 300)
  o = point('O', 100, 200)
  i = point('I', 150, 200)
  // Screen y grows downwards, so y = 100 lies above O at y = 200.
  j = point('J', 100, 100)
  unit = add(CLongueur, { point1: o, point2: i })
  // When add positioned this length, the list did not yet name it as the unit. It gets its value
  // of 1 from the compute() that ends this setup.
  doc.listePr.pointeurLongueurUnite = unit
  const number = (x: number) => new CValeur(doc.listePr, x)
  const values = { abscisseOrigine: number(2), ordonneeOrigine: number(3), uniteY: number(4) }
  rep = add(CRepere, { o, i, j, ...values })
  compute()
})

test('lengths, areas and scalar products follow the unit length', () => {
  const oj = add(CLongueur, { point1: o, point2: j })
  const colPoints = [o, i, j]
  const path = add(CLigneBrisee, { colPoints })
  const triangle = add(CPolygone, { colPoints: [...colPoints, o] })
  // The same triangle run through the other way. Its signed area has the opposite sign, and the
  // expected value is still 1.
  const turned = add(CPolygone, { colPoints: [o, j, i, o] })
  // The last vector goes from O to O. A product with it is expected to be 0, not absent.
  const vectors = [i, j, o].map(point2 => add(CVecteur, { point1: o, point2 }))
  const [vi, vj, zero] = vectors
  const ij = add(CVecteur, { point1: i, point2: j })
  const measures = [
    unit,
    oj,
    add(CCalcul, { nomCalcul: 'a', chaineCalcul: 'JO+IO' }),
    add(CMesureLongueurLigne, { ligneAssociee: path }),
    add(CMesureLongueurLigne, { ligneAssociee: triangle }),
    add(CMesureAire, { polygoneAssocie: triangle }),
    add(CMesureAire, { polygoneAssocie: turned }),
    add(CProduitScalaire, { vect1: vi, vect2: vj }),
    add(CProduitScalaire, { vect1: vj, vect2: vj }),
    add(CProduitScalaire, { vect1: vj, vect2: zero }),
    add(CProduitScalaire, { vect1: vi, vect2: ij }),
    add(CProduitScalaire, { vect1: ij, vect2: vj }),
  ]
  // Kept out of the list above because it is a ratio along OI and takes no unit length; it would
  // not pass the depDe(unit) check.
  const place = add(CMesureAbscisse, { origine: o, extremite: i, pointMesure: i })
  // With 50 pixels to the unit, OI is 1 and OJ is 100 / 50 = 2. The path O, I, J is (50 + 111.803)
  // / 50 = 3.236, and closing it adds 2. The triangle covers 2500 square pixels, which is 2500 /
  // 50 / 50 = 1.
  expect(shown(...measures)).toEqual([1, 2, 3, 3.236067977, 5.236067977, 1, 1, 0, 4, 0, -1, 4])
  // A measure has to be recomputed when the unit changes even if it uses neither O nor I, so the
  // dependency is checked for the unit itself too.
  expect(measures.map(measure => measure.depDe(unit))).toEqual(measures.map(() => true))
  // No two of them are the same product.
  const products = measures.filter(measure => measure instanceof CProduitScalaire)
  for (const one of products)
    expect(products.filter(other => one.confonduAvec(other))).toEqual([one])
  i.placeEn(o.x, o.y)
  compute()
  expect(shown(place, ...measures)).toEqual([place, ...measures].map(() => null))
})

test('points on a grid and at coordinates have those that are written, however the figure is zoomed', () => {
  const uniteX = new CValeur(doc.listePr, 0.1)
  const grid = add(CRepere, { o, i, j, uniteX })
  const onGrid = add(CPointBaseEnt, { rep: grid })
  const abs = new CValeur(doc.listePr)
  // Two kinds of point get the same measure: one placed by a whole number of steps, the other by a
  // coordinate held in a value.
  const measures = [onGrid, add(CPointDansRepere, { rep: grid, abs })].map(pointMesure =>
    add(CMesureX, { repereAssocie: grid, pointMesure }),
  )
  // Changes the pixel positions while the expected coordinates stay as written, so a result worked
  // back from pixels could show rounding.
  doc.listePr.zoom(0, 0, 1.3)
  for (let k = -3; k < 6; k++) {
    onGrid.abs = k
    abs.donneValeur(k / 10)
    compute()
    // The comparison is exact, without the rounding of shown. For k = 3 the plain product 3 * 0.1
    // gives 0.30000000000000004, which would not equal the expected 0.3.
    expect(measures.map(x => x.valeur)).toEqual([k / 10, k / 10])
  }
})

test('angles, in degrees or radians', () => {
  // Gives four measures for one pair of sides: two geometric, then two oriented, with the sides
  // exchanged within each pair. Only the oriented ones should change sign.
  const angles = (b: CPointBase) => [
    add(CMesureAngleGeometrique, { a: i, o, b }),
    add(CMesureAngleGeometrique, { a: b, o, b: i }),
    add(CMesureAngleOriente, { a: i, o, b }),
    add(CMesureAngleOriente, { a: b, o, b: i }),
  ]
  // J is straight above O, K lies opposite I, and in the third case the side ends at O itself and
  // has no direction.
  const [quarter, flat, none] = [angles(j), angles(point('K', 20, 200)), angles(o)]
  doc.listePr.uniteAngle = 1
  compute()
  expect(shown(...quarter)).toEqual([90, 90, 90, -90])
  // For a half turn both orders give +180, since -180 is outside the range of an oriented angle.
  expect(shown(...flat)).toEqual([180, 180, 180, 180])
  expect(shown(...none)).toEqual([null, null, null, null])
  expect(shown(add(CCalcul, { chaineCalcul: 'JOI' }))).toEqual([90])
  doc.listePr.uniteAngle = 0
  compute()
  // The measure is the oriented angle from J to I, a quarter turn clockwise, now in radians.
  expect(quarter[3].valeur).toBe(-Math.PI / 2)
})

test('formulas know a measure by its points in either order', () => {
  add(CMesureAngleGeometrique, { a: i, o, b: j })
  add(CLongueur, { point1: j, point2: i })
  doc.listePr.uniteAngle = 1
  compute()
  // The lengths are stored as OI and JI, yet both spellings are asked for. IJ squared is (50² +
  // 100²) / 50² = 5. OJI has no value because no angle at J was measured.
  const values = ['IOJ', 'JOI', 'OI', 'IO', 'IJ^2', 'JI^2', 'OJI'].map(chaineCalcul =>
    add(CCalcul, { nomCalcul: 'c', chaineCalcul }),
  )
  expect(shown(...values)).toEqual([90, 90, 1, 1, 5, 5, null])

  // A calculation can be called like a length that is measured later.
  const namesakes = [
    add(CCalcul, { nomCalcul: 'JO', chaineCalcul: '7' }),
    add(CLongueur, { point1: j, point2: o }),
  ]
  // nomDansFormules has to tell the two apart. The calculation keeps JO and gives 7; the length
  // comes after it, falls back on OJ and gives 2.
  const called = namesakes.map(value => {
    return add(CCalcul, { nomCalcul: 'd', chaineCalcul: value.nomDansFormules() })
  })
  expect(shown(...called)).toEqual([7, 2])
})

test('a figure keeps its measures, and what it has none of, however it is turned', () => {
  const number = (x: number) => new CValeur(doc.listePr, x)
  const m = point('M', 160, 130)
  const line = (a: CPointBase, b: CPointBase) => add(CDroiteAB, { a, b })
  const near = add(CPointParAbscisse, { origine: o, extremite: m, abscisse: number(1e-7) })
  const beyond = add(CPointParAbscisse, { origine: o, extremite: j, abscisse: number(1.3) })
  // The angle at O is a right one: the foot falls on O.
  const foot = add(CPointProjete, { a: i, d: line(o, j) })
  // The weights 0.1, 0.2 and -0.3 add up to about 5.6e-17 in floating point instead of 0. The
  // barycentre must still count as having none, so the last measure is expected to be null.
  const weights = [0.1, 0.2, -0.3].map((x, k) => {
    return new CNoeudPondere(doc.listePr, [o, i, j][k], number(x))
  })
  const measures = [
    add(CMesureAbscisse, { origine: o, extremite: m, pointMesure: near }),
    add(CMesureCoefDir, { rep, d: line(o, m) }),
    add(CMesureCoefDir, { rep, d: add(CDroiteParallele, { a: m, d: line(o, j) }) }),
    add(CMesureAngleOriente, { a: i, o: foot, b: m }),
    add(CMesureAngleOriente, { a: o, o: foot, b: m }),
    add(CMesureX, { repereAssocie: rep, pointMesure: add(CBarycentre, { col: weights }) }),
  ]
  // The foot and O are one: nothing has a direction from one to the other.
  const short = add(CSegment, { point1: o, point2: foot })
  const mirror = add(CSymetrieAxiale, { axe: short })
  const absent = [
    add(CArcDeCercleDirect, { o, a: m, pointFinArc: foot }),
    line(o, foot),
    add(CDemiDroiteOA, { o, a: foot }),
    add(CMediatrice, { point1: o, point2: foot }),
    add(CBissectrice, { b: foot, a: o, c: m }),
    add(CDroitePerpendiculaire, { a: m, d: short }),
    add(CDemiPlan, { bord: short, pointDemiPlan: m }),
    add(CDemiPlan, { bord: add(CSegment, { point1: o, point2: j }), pointDemiPlan: beyond }),
    add(CPointImage, { antecedent: m, transformation: mirror }),
    add(CMesureCoefDir, { rep, d: short }),
    add(CMesureAbscisse, { origine: o, extremite: i, pointMesure: m }),
  ]
  // Offsets from the window's centre (200, 150) are taken once, before anything moves. Turning
  // from these, and not from the last position, keeps rounding from piling up over the 63 turns.
  const free = [o, i, j, m].map(p => ({ p, x: p.x - 200, y: p.y - 150 }))
  doc.listePr.uniteAngle = 1
  for (let turn = 0; turn < 6.28; turn += 0.1) {
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
    for (const { p, x, y } of free) p.placeEn(200 + x * cos - y * sin, 150 + x * sin + y * cos)
    compute()
    // From O to M is 60 pixels right and 70 up, which is 1.2 and 2.8 in the frame, hence a slope
    // of 2.8 / 1.2 = 2.333. The angle from OI is atan(70 / 60) = 49.3987 degrees. The nulls are
    // the line along the second axis, the angle with a side from the foot to O, and the
    // barycentre.
    const values = [1e-7, 2.333333333, null, 49.398705355, null, null]
    expect(shown(...measures), `${turn}`).toEqual(values)
    // Lists class names, so a failure shows which kind of object wrongly came into being.
    expect(absent.filter(object => object.existe).map(object => object.className)).toEqual([])
    expect(short.existe && short.horsFenetre).toBe(true)
  }
})

test('numbers of a frame, and what the window shows of its axes', () => {
  const of = (type: ClassOf<CAbscisseOrigineRep>) => add(type, { rep })
  const given = [CAbscisseOrigineRep, COrdonneeOrigineRep, CUnitexRep, CUniteyRep].map(of)
  const ranges = [CAbsMinRep, CAbsMaxRep, COrdMinRep, COrdMaxRep].map(of)
  expect(shown(...given, ...ranges)).toEqual([2, 3, 1, 4, 0, 8, -1, 11])
  // The first axis turned to the left
  i.placeEn(50, 200)
  doc.dimf = new WindowSize(500, 300)
  compute()
  // Abscissas now grow to the left, so the smallest is at the right edge: 2 - 400 / 50 = -6.
  expect(shown(...ranges)).toEqual([-6, 4, -1, 11])
  // The first axis below the window
  for (const p of [o, i, j]) p.placeEn(p.x, p.y + 200)
  compute()
  // The first axis is at y = 400 in a window 300 high, so it shows no abscissas. The frame's own
  // numbers do not depend on the window and remain.
  expect(shown(...given, ...ranges)).toEqual([2, 3, 1, 4, null, null, 7, 19])
  // The second one beside it
  for (const p of [o, i, j]) p.placeEn(p.x + 600, p.y - 200)
  compute()
  // O is now at x = 700 in a window 500 wide, which hides the second axis. The first one shows
  // from 2 + 200 / 50 = 6 to 2 + 700 / 50 = 16.
  expect(shown(...ranges)).toEqual([6, 16, null, null])
})

test('a value that is known by its points needs their names', () => {
  const { listePr: list } = everything()
  const values = list.col.filter(object => object instanceof CValDyn)
  const known = () => values.map(value => value.nomDesPoints())
  const careless = new Set<string>()
  for (const point of list.col.filter(object => object instanceof CPt)) {
    // Taken anew for each point, because earlier points keep their changed names.
    const before = known()
    // Lengthening a point's name must alter a value's name only if that value calls the point
    // indispensable.
    point.nom += '7'
    for (const [k, name] of known().entries())
      if (name !== before[k] && !values[k].nomIndispensable(point)) careless.add(`${values[k]}`)
  }
  expect([...careless]).toEqual([])
})

test('measures of older figures, which had no names, get one', () => {
  const old = new BinaryOutputStream()
  old.writeBoolean(false)
  // The bytes end after these integers, with no name among them.
  for (const index of [-1, 0, 1, 2]) old.writeInt(index)
  const { listePr: list } = doc
  list.add(create(CCalcul, list, { nomCalcul: 'abs1', chaineCalcul: '1' }))
  const measure = new CMesureAbscisse(list)
  // Makes read treat the bytes as a record from before names were stored. A name is then made from
  // the prefix abs, and the calculation added above already holds abs1.
  measure.nVersion = 1
  measure.read(new BinaryInputStream(old.ba), list)
  expect(measure.nomCalcul).toBe('abs2')
})
