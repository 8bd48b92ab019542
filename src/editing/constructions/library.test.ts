/*
 * Puts the constructions of the library to work in figures and checks what comes out. For the
 * tests that run through the whole library, apply makes a figure, lets source supply an object for
 * each slot of the prototype, and implements it; seen then turns the results into plain data that
 * can be compared before and after a change, while measured describes them in words for a
 * snapshot. The later tests take single constructions and check them against numbers worked out by
 * hand. Objects must be positioned again after a change before they are read.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { giveFormula2Calc } from '../../calculation/language/CalcParser'
import { type CCalcul, CFonc } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CDerivee } from '../../calculation/objects/derivatives'
import { CMatrice } from '../../calculation/objects/matrices'
import { CLongueur } from '../../calculation/objects/measures'
import { uniteRadian } from '../../kernel/base/constants'
import { base64Decode } from '../../kernel/base/figureCode'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import { BinaryInputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import type { CElementGenerique } from '../../kernel/figure/CElementGenerique'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { implemente, slotsOf } from '../../objects/constructions'
import { CLieuDeBase, CLieuDePoints } from '../../objects/display/loci'
import { CCercle, CCercleOA } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB, CDroiteAncetre } from '../../objects/geometry/lines'
import { CPointLie, CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import { CPointBase, CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { CSegment } from '../../objects/geometry/segments'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { frameFigures } from '../../player/figures/frames'
import { Recipe } from '../../player/figures/Recipe'
import es from '../../texts/base/es'
import { fusionImpConst } from '../fusion'
import { select } from '../queries'
import {
  axeGradueHor,
  graduationAxesRepere,
  graduationReperePourTrigo,
  papierMillimetre,
} from './graduations'
import { regleGraduee, stepOfRuler } from './instruments'
import { type AnyConstruction, constructions } from './library'
import { mesLongOr, mesureAngle, mesureLongueur } from './measures'
import { curseur, curseurs, roundingOf } from './sliders'

// The typesetter works in pages only.
vi.mock('../../kernel/base/typesetter')

// Formulas of the constructions must not depend on the language of the page.
beforeAll(() => setBaseTexts(es))

/**
 * One size for all positioning here: pictures taken before and after a change are comparable only
 * in the same window, and some results, such as the number line, depend on its width.
 */
const dimf = new WindowSize(600, 400)

const constructionNamed = (wanted: string) =>
  constructions.find(({ name }) => name === wanted) as AnyConstruction

/** What the numbers of the constructions are worth, by the names that they have there. */
const values: Record<string, number> = {
  a: 1,
  b: 5,
  p: 1,
  g: 1,
  r: 6,
  l: 3,
  n: 6,
  d: 2,
  ux: 1,
  uy: 1,
  nx: 10,
  ny: 8,
  xa: -4,
  xb: 3,
  px: 1,
  ya: -3,
  yb: 4,
  py: 1,
}

const rows = (r: Recipe, name: string, terms: readonly (readonly number[])[]) =>
  r.add(CMatrice, {
    nomCalcul: name,
    tabVal: terms.map((row, i) =>
      row.map((term, j) => {
        // Each term becomes a calculation of its own, so that a test can change it and see the
        // matrix follow. Row 1, column 0 of A is a10. The column must stay a single digit for the
        // names to be distinct.
        const nom = `${name.toLowerCase()}${i}${j}`
        r.calculation(nom, `(${term})`)
        return r.value(nom)
      }),
    ),
  })

type Place = readonly [x: number, y: number]

/** Something that a construction can be built on, each time at another place if none are left. */
function source(
  r: Recipe,
  { nom, natCal, natureGraphique }: CElementGenerique,
  places: Place[],
): CElementBase {
  const count = r.list.longueur()
  // The length of the list grows with each point made, so successive points get different places,
  // the same ones in each run. The remainders keep x within 90 to 520 and y within 71 to 339,
  // inside the window.
  const anywhere = (): Place => [
    90 + ((count * 83 + r.list.longueur() * 61) % 431),
    71 + ((r.list.longueur() * 47) % 269),
  ]
  // Takes places off the array that was passed in, so the slots of one construction share them in
  // order.
  const point = () => r.point(...(places.shift() ?? anywhere()))
  const isA = (kind: typeof natCal) => natCal.isNotZero() && natCal.isOfNature(kind)
  if (isA(CalcNatures.NRepere)) return r.list.getByTag('rep') as CRepere
  if (isA(CalcNatures.NMesureLongueur))
    return r.add(CLongueur, { point1: point(), point2: point() })
  if (isA(CalcNatures.NFonction))
    return r.add(CFonc, {
      nomCalcul: 'fun',
      chaineCalcul: 'x^2/7-1',
      calcul: r.formula('x^2/7-1', ['x']),
    })
  // The matrix T gets one term in each row, the others two. The first terms -3, 0 and 2 differ, as
  // the abscissas of points on one polynomial must.
  if (isA(CalcNatures.NTteMatrice))
    return nom === 'T'
      ? rows(r, nom, [[1], [-1], [0.5]])
      : rows(r, nom, [
          [-3, 1],
          [0, 2],
          [2, -1],
        ])
  // Has to come after the frame, length, function and matrix, whose kinds aren't zero either and
  // would end up as plain numbers here. The count in the name keeps two numbers of a figure apart,
  // and a slot whose name isn't in the table gets 0.5.
  if (natCal.isNotZero()) return r.calculation(`num${count}`, `(${values[nom] ?? 0.5})`)
  if (natureGraphique.isOfNature(ObjectNatures.NDroite))
    return r.add(CDroiteAB, { a: point(), b: point() })
  if (natureGraphique.isOfNature(ObjectNatures.NPolygone))
    return r.polygon(point(), point(), point())
  const circle = () => r.add(CCercleOA, { o: point(), a: point() })
  if (natureGraphique.isOfNature(ObjectNatures.NCercle)) return circle()
  if (natureGraphique.isOfNature(ObjectNatures.NLieu)) {
    // The point on the circle both drives the locus and traces it, so the locus is the circle
    // itself and closes.
    const pointATracer = r.add(CPointLieCercle, { cercleLie: circle() })
    return r.add(CLieuDePoints, {
      pointATracer,
      pointLieGenerateur: pointATracer,
      fermeOuNon: true,
    })
  }
  return point()
}

/** What an object shows, whatever its colour. */
function seen(object: CElementBase): unknown {
  if (!object.existe) return null
  if (object instanceof CLieuObjetParVariable) return object.copies.map(seen)
  // The angle is read in radians whatever the figure counts in, so that a change of its unit
  // doesn't look like a turned text.
  if (object instanceof CAffLiePt)
    return [object.chaineAAfficher, object.xNom, object.yNom, object.angText.rendValeurRadian()]
  if (object instanceof CFonc) return object.rendValeurFonction(false, 1.5)
  if (!object.estDeNature(ObjectNatures.NTtObj)) return (object as CValDyn).valeur
  const drawn: unknown[] = []
  const note =
    (name: string) =>
    (...given: unknown[]) => {
      if (given[0] !== 'style') drawn.push([name, ...given])
      return drawing
    }
  // Stands in for the drawing surface: whatever method is called on it, its name and arguments are
  // noted and the same object is returned, so chained calls work as well. Calls whose first
  // argument is 'style' are left out, which is why colours don't count.
  const drawing: never = new Proxy({}, { get: (_, name) => note(String(name)) }) as never
  ;(object as CElementGraphique).dessine(drawing, null as never, null as never)
  return drawn
}

function apply(
  construction: AnyConstruction,
  angles: 'degree' | 'radian',
  places: readonly Place[] = [],
) {
  const r = frameFigures.free(angles, {})
  const { list } = r
  const proto = construction.prototype(list)
  // A copy, because source removes the places it uses, and callers pass the same array for one
  // construction after another.
  const left = [...places]
  const sources = slotsOf(proto).map(slot => source(r, slot, left))
  // Taken after the sources are made and before the construction is implemented, so it holds
  // whatever is in the figure without being a result.
  const own = [...list.col]
  list.positionneFull(false, dimf)
  r.doc.dimf = dimf
  const application = implemente(list, proto, sources, 16)
  // Sorted by place in the list, so the order of results is that of the objects in the figure, not
  // that of the keys a construction returns.
  const results = Object.entries(construction.resultsOf(application)).sort(
    ([, one], [, other]) => one.index - other.index,
  )
  return { r, list, own, sources, results }
}

/** How what a user can change is changed. */
function changeOf(list: CListeObjets, object: CElementBase): (() => unknown) | null {
  if (object instanceof CPointBase) return () => object.placeEn(object.x + 17, object.y - 13)
  // The factor and the shift keep an abscissa between 0 and 1 within that range: 0 becomes 0.1 and
  // 1 becomes 0.85. Only 0.4 would stay where it is.
  if (object instanceof CPointLie) return () => object.donneAbscisse(0.75 * object.abscisse + 0.1)
  if (object instanceof CPointBaseEnt) return () => Object.assign(object, { abs: 2 })
  if (object.className !== 'CCalcul' && object.className !== 'CFonc') return null
  const calculation = object as CCalcul
  // Appending works for numbers and functions alike: (5) becomes (5)+2, and x^2/7-1 is raised by 2
  // everywhere.
  return () => giveFormula2Calc(list, calculation, `${calculation.chaineCalcul}+2`)
}

test.each(constructions)('$name follows its sources', construction => {
  for (const angles of ['degree', 'radian'] as const) {
    const { r, list, own, sources, results } = apply(construction, angles)
    // Objects are found by index rather than by reference, so the same function can read the
    // reopened figure, where they are other instances at the same places.
    const picture = (of = list) =>
      JSON.stringify(results.map(([, { index }]) => seen(of.col[index])))
    const missing = results.filter(([, { existe }]) => !existe)
    expect(missing.map(([key]) => key)).toEqual([])

    const followed = new Set<CElementBase>()
    const given = [...results.map(([, object]) => object), ...own]
    for (const object of given) {
      const change = changeOf(list, object)
      // Sources, results and the rest of the figure that hang on the changed object. They count as
      // followed only if the picture changes too, for a dependency that shows nowhere proves
      // nothing.
      const changed = [...sources, ...given].filter(one => one.depDe(object))
      if (change === null || changed.length === 0) continue
      const before = picture()
      change()
      list.positionneDependantsDe(false, dimf, object)
      const after = picture()
      if (after !== before) for (const one of changed) followed.add(one)
      list.positionneFull(false, dimf)
      // Positioning only the dependants must give what positioning everything gives; a difference
      // means that a dependency isn't declared. The change isn't undone, so the next one starts
      // from this state.
      expect(picture()).toBe(after)
    }
    // Each source must have had a visible effect at least once. On failure the index tells which
    // slot the construction ignores.
    expect(sources.findIndex(one => !followed.has(one))).toBe(-1)

    const reopened = new CKorvantixDoc('')
    reopened.read(new BinaryInputStream(base64Decode(r.code())))
    reopened.listePr.positionneFull(false, dimf)
    // The figure is saved after all the changes above, so this also shows that the moved points
    // and new formulas are written to the code.
    expect(picture(reopened.listePr)).toBe(picture())

    // Merged with the figure, it shows no more than before.
    fusionImpConst(list)
    const shown = select(list, { kind: ObjectNatures.NTtObj, shown: true })
    const made = results.map(([, object]) => object).filter(object => !(object as CPt).masque)
    // The order counts as well: the visible objects that weren't there before must be exactly the
    // unmasked results, in the order of the list.
    expect(shown.filter(object => !own.includes(object))).toEqual(
      made.filter(object => object.estDeNature(ObjectNatures.NTtObj)),
    )
  }
})

test('angles stay what they are when the figure comes to count them in the other unit', () => {
  const rounded = (_: string, value: unknown) =>
    typeof value === 'number' ? Math.round(value * 1e6) / 1e6 : value
  for (const construction of constructions) {
    const { list, results } = apply(construction, 'degree')
    const drawn = results.map(([, one]) => one).filter(one => one.estDeNature(ObjectNatures.NTtObj))
    const picture = () => JSON.stringify(drawn.map(seen), rounded)
    const before = picture()
    // The figure was built in degrees. Only drawn results are compared, since a calculated angle
    // may well have another value in radians; rounding to six decimals absorbs the conversion.
    list.uniteAngle = uniteRadian
    list.positionne(false, dimf)
    expect(picture(), construction.name).toBe(before)
  }
})

test.each(['Rectangle', 'MesureLongueur', 'MesLongOr', 'MesureAngle'])(
  'a tool shows %s before it is made',
  name => {
    const construction = constructionNamed(name)
    const { list, sources, results } = apply(construction, 'degree')
    const preview = construction.preview(list, ...sources)
    // The objects of a preview are positioned one by one, since the list is not asked to do it.
    for (const object of preview.objects) object.positionne(false, dimf)
    expect(results.map(([key]) => seen(preview.results[key]))).toEqual(
      results.map(([, object]) => seen(object)),
    )
  },
)

test('callers find the results in their order', () => {
  const order = constructions.map(construction => {
    const { results } = apply(construction, 'degree')
    // The snapshot holds each key with its class, less the leading C, so renaming a result,
    // reordering the objects or changing a class shows up here.
    const found = results.map(([key, { className }]) => `${key} ${className.slice(1)}`)
    return `${construction.name}: ${found.join(', ')}`
  })
  expect(order).toMatchSnapshot()
})

const at = (x: number, y: number) => `(${Math.round(x)}, ${Math.round(y)})`

/** The texts that are missing in a level or upright row, or stand beside their place there. */
function exceptions(copies: readonly CElementBase[]): readonly string[] {
  const texts = copies.filter(copy => copy instanceof CAffLiePt)
  const [first, last] = [texts[0], texts[texts.length - 1]]
  const found = texts.flatMap((text, k) => {
    if (!text.existe || text.chaineAAfficher === '') return [`none in place ${k + 1}`]
    const part = k / (texts.length - 1)
    // Places are interpolated between the first text and the last: of five texts from x = 100 to x
    // = 500 the third belongs at 300. More than one pixel off makes an exception. A single text
    // gives 0/0, and NaN is never greater than 1, so it passes.
    const [x, y] = (['xNom', 'yNom'] as const).map(
      name => text[name] - first[name] - part * (last[name] - first[name]),
    )
    return Math.hypot(x, y) > 1 ? [`but ${measured(text)}`] : []
  })
  // Others stand around a circle.
  return found.length > 1 ? [] : found
}

/** What a ruler on the screen finds of an object. */
function measured(object: CElementBase): string {
  if (object instanceof CLieuObjetParVariable) {
    const { copies } = object
    const ends = [copies[0], copies[copies.length - 1]].map(measured)
    return [`${copies.length} from ${ends.join(' to ')}`, ...exceptions(copies)].join(', ')
  }
  if (object instanceof CAffLiePt) {
    // Read in the unit of the figure, so the degree sign holds only because the tests that use
    // this make their figures in degrees.
    const turned = Math.round(object.angText.rendValeur())
    const { x, y, width, height } = object.emprise
    const place = `"${object.chaineAAfficher}" ${at(x + width / 2, y + height / 2)}`
    return turned === 0 ? place : `${place} turned ${turned}°`
  }
  if (object instanceof CPt) return at(object.x, object.y)
  if (object instanceof CSegment) return `${at(object.x1, object.y1)}–${at(object.x2, object.y2)}`
  if (object instanceof CDemiDroiteOA) return `${at(object.o.x, object.o.y)}–${measured(object.a)}…`
  // The list of corners begins and ends with the same point, so the first is dropped.
  if (object instanceof CPolygone) return object.colPoints.slice(1).map(measured).join(' ')
  if (object instanceof CCercle)
    return `radius ${Math.round(object.rayon)} about ${at(object.centreX, object.centreY)}`
  if (object instanceof CLieuDeBase) {
    const { absPoints, ordPoints, infoLignes } = object
    const [{ indicePremierPoint: first, nombrePoints: count }] = infoLignes
    // First, middle and last point of the first stretch: with 101 points, those at offsets 0, 50
    // and 100.
    const points = [0, 0.5, 1].map(part => first + Math.round(part * (count - 1)))
    return points.map(i => at(absPoints[i], ordPoints[i])).join(' ')
  }
  if (object instanceof CFonc) return `f(2) = ${object.rendValeurFonction(false, 2).toFixed(3)}`
  if (object instanceof CDroiteAncetre) return `along ${at(object.vect.x, object.vect.y)}`
  return object.estDeNature(ObjectNatures.NTtObj) ? '' : String((object as CValDyn).valeur)
}

test('constructions lie where a ruler finds them', () => {
  // Successive points are a round 100 pixels apart at first, level and then upright, so that the
  // snapshot can be checked by eye. A construction that needs more than six gets the computed
  // places of source.
  const places: readonly Place[] = [
    [200, 300],
    [300, 300],
    [300, 200],
    [400, 200],
    [500, 300],
    [550, 100],
  ]
  const told = constructions.map(construction => {
    const { list, results } = apply(construction, 'degree', places)
    // Instruments are turned upright.
    for (const [, object] of results)
      if (object instanceof CPointLieCercle) object.donneAbscisse(Math.PI / 2)
    list.positionneFull(false, dimf)
    const found = results.map(([key, object]) => `${key} ${measured(object)}`.trimEnd())
    return [construction.name, ...found].join('\n  ')
  })
  expect(told.join('\n')).toMatchSnapshot()
})

test('polynomials meet as many points and slopes as they are given', () => {
  const r = frameFigures.orthonormal('degree', {})
  const polynomial = (name: string, ...matrices: CElementBase[]) => {
    r.list.positionneFull(false, dimf)
    const construction = constructionNamed(name)
    const application = implemente(r.list, construction.prototype(r.list), matrices, 16)
    return construction.resultsOf(application).polynomial as CFonc
  }
  const wave = (n: number) => Array.from({ length: n }, (_, k) => [k - n / 3, Math.sin(k)])
  const through = polynomial('PolyParCoord', rows(r, 'A', wave(20)))
  for (const [x, y] of wave(20)) expect(through.rendValeurFonction(false, x)).toBeCloseTo(y, 6)
  // Not the slopes of the sine that gives the heights, so a polynomial can't meet them just by
  // following that curve.
  const slopes = wave(10).map((_, k) => [Math.cos(2 * k)])
  const touching = polynomial('PolyParPtTan', rows(r, 'B', wave(10)), rows(r, 'C', slopes))
  const derivative = r.add(CDerivee, { nomCalcul: 'der', fonctionAssociee: touching })
  for (const [k, [x, y]] of wave(10).entries()) {
    expect(touching.rendValeurFonction(false, x)).toBeCloseTo(y, 6)
    expect(derivative.rendValeurFonction(false, x)).toBeCloseTo(slopes[k][0], 5)
  }
})

test.each(constructions.filter(({ name }) => name.startsWith('CourbeSur')))(
  '$name draws no way to what the function is at an end itself',
  construction => {
    const { list, sources, results } = apply(construction, 'degree')
    const given = sources.find(one => one instanceof CFonc) as CFonc
    // A comparison counts as 1 where it holds, so the function is 3 at exactly x = 1 and x = 5,
    // the bounds a and b in the table of values, and 0 elsewhere. A curve that took in its end
    // values would show a jump there.
    giveFormula2Calc(list, given, '3*(x=1)+3*(x=5)')
    list.positionneFull(false, dimf)
    const curve = results.find(([key]) => key === 'curve')?.[1] as CLieuDeBase
    const [{ indicePremierPoint: first, nombrePoints: count }] = curve.infoLignes
    const heights = curve.ordPoints.slice(first, first + count)
    expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(1)
  },
)

test.each([
  ['every unit', graduationAxesRepere, 'marksX', 1, 0, '8 8'],
  ['every unit beside multiples of pi', graduationReperePourTrigo, 'marksY', 0, 1, '8 8'],
  ['every unit on graph paper', papierMillimetre, 'xWholes', 1, 0, '(-5) 11 (-7) 9'],
  ['every unit upwards on graph paper', papierMillimetre, 'yWholes', 0, 1, '(-5) 11 (-7) 9'],
] as const)('%s of any frame has its mark on a line of the grid', (_, marks, key, x, y, given) => {
  const r = new Recipe()
  const [o, i, j] = [r.point(300, 200), r.point(330, 200), r.point(300, 170)]
  // Functions, so that each use makes a value object of its own.
  const [one, two, three] = ['1', '2', '3'].map(number => () => r.value(number))
  const units = { uniteX: two(), uniteY: two() }
  const rep = r.add(CRepere, {
    o,
    i,
    j,
    abscisseOrigine: three(),
    ordonneeOrigine: one(),
    ...units,
  })
  const numbers = given.split(' ').map(number => r.calculation('', number))
  const application = implemente(r.list, marks.prototype(r.list), [rep, ...numbers], 16)
  r.list.positionneFull(false, dimf)
  const results: Readonly<Record<string, CElementGraphique>> = marks.resultsOf(application)
  const across = results[key]
  // A unit of the frame is 2 and spans 30 pixels, and the axes meet at (3, 1). With 8 marks
  // wanted, the first is at 3 - 2 * 4 = -5, which is 4 units to the left, or x = 180. On paper the
  // bounds -5 to 11 and -7 to 9 reach just as far.
  for (const k of [-4, -1, 1, 4])
    expect(across.distancePoint(300 + 30 * k * x, 200 - 30 * k * y, false, 1)).toBeCloseTo(0)
})

test('graph paper shows its wholes first, and no press is about it, for it lies everywhere', () => {
  const r = frameFigures.orthonormal('degree', {})
  const rep = r.list.col.find(object => object instanceof CRepere) as CRepere
  const bounds = [-9, 9, -6, 6].map((bound, k) => r.calculation(`n${k}`, String(bound)))
  const application = implemente(r.list, papierMillimetre.prototype(r.list), [rep, ...bounds], 16)
  const { header } = application
  r.list.positionneFull(false, dimf)
  // The eye finds the wholes among the halves, and these among the tenths.
  const lines = Object.entries(papierMillimetre.resultsOf(application))
  // The sum of the three channels serves as brightness: 642 for tenths, 527 for halves and 392 for
  // wholes, the same along both axes.
  const light = (part: string) =>
    lines.flatMap(([name, { couleur }]) =>
      name.endsWith(part) ? [couleur.red + couleur.green + couleur.blue] : [],
    )
  expect(Math.min(...light('Tenths'))).toBeGreaterThan(Math.max(...light('Halves')))
  expect(Math.min(...light('Halves'))).toBeGreaterThan(Math.max(...light('Wholes')))
  const paper = select(r.list, { kind: ObjectNatures.NLieuObjet }) as readonly CElementGraphique[]
  const near = () => paper.filter(lines => lines.distancePoint(263, 132, true, 9) !== -1).length
  expect(near()).toBeGreaterThan(0)
  // Nothing but the name in the header changes, so it is by this name that the paper is passed
  // over when a press looks for the nearest object.
  header.nomProto = 'PapierMilli'
  expect(near()).toBe(0)
})

test.each([
  [0, 150],
  [150, 0],
  [120, 90],
])('a length stands beside its segment by (%d, %d), whichever end is named first', (dx, dy) => {
  const r = frameFigures.free('degree', {})
  const [a, b] = [r.point(200, 100), r.point(200 + dx, 100 + dy)]
  for (const { build } of [mesureLongueur, mesLongOr]) {
    const displays = [build(r, a, b), build(r, b, a)].map(({ display }) => display)
    r.list.positionneFull(false, dimf)
    // The comparison takes in the text, its centre and its turn, so swapping the ends may not flip
    // it to the other side.
    expect(measured(displays[0])).toBe(measured(displays[1]))
  }
})

test.each([20, 60, 90, 150, 180])(
  'the value of an angle of %i° lies between its sides',
  degrees => {
    const r = frameFigures.free('degree', {})
    const end = (turn: number) => {
      // Angles run anticlockwise while y grows downwards on the screen, hence the minus sign for y
      // below.
      const angle = (turn * Math.PI) / 180
      return r.point(300 + 150 * Math.cos(angle), 200 - 150 * Math.sin(angle))
    }
    for (const start of [0, 50, 200, 290]) {
      const [a, o, b] = [end(start), r.point(300, 200), end(start + degrees)]
      const sides = [r.segment(o, a), r.segment(o, b)]
      const { display } = mesureAngle.build(r, a, o, b)
      r.list.positionneFull(false, dimf)
      expect(display.chaineAAfficher).toBe(`${degrees}°`)
      const { xNom: x, yNom: y } = display
      // A side can answer with a negative number instead of a distance, which is dropped; 99 then
      // keeps the minimum finite if neither side is left.
      const distances = sides.map(each => each.distancePoint(x, y, false)).filter(each => each >= 0)
      expect(Math.min(...distances, 99)).toBeGreaterThan(14)
    }
  },
)

test.each([
  [-5, 5, 0.1],
  [0, 1, 0.01],
  [0, 21, 3],
  [0, 7, 0.07],
  [0.1, 1, 0.1],
  // A bound can be a number that comes to the other one.
  [5, 5, 1],
])('a slider from %d to %d by %d has the values that it shows', (a, b, p) => {
  const r = frameFigures.free('radian', {})
  const numbers = Object.entries({ a, b, p }).map(([name, x]) => r.calculation(name, `(${x})`))
  const slider = curseur({ discret: true }).build(r, ...numbers, r.point(100, 200))
  const steps = Math.round((b - a) / p)
  for (let k = 0; k <= steps; k++) {
    Object.assign(slider.cursor, { abs: k })
    r.list.positionneFull(false, dimf)
    // Ten decimals remove the drift of binary fractions: 0.1 * 3 is 0.30000000000000004, yet the
    // slider must give exactly 0.3.
    expect(slider.value.valeur).toBe(Number((a + p * k).toFixed(10)))
  }
})

test.each([
  ['0', '100', 0, [0, 71, 100]],
  ['0', '0.1*3', 2, [0, 0.21, 0.3]],
  ['0', '2/3', 1, [0, 0.5, 2 / 3]],
  ['10', 'arccos(-1)', 2, [10, 5.13, Math.PI]],
  ['0', '2*10^9', 16, [0, 1_420_000_000, 2e9]],
  // All of them look the same: a text can show them with more decimals.
  ['0', '10^(-6)', 2, [0, 7.1e-7, 1e-6]],
])(
  'a slider from %s to %s with %d decimals has the values that it shows, and its ends',
  (a, b, nombreDecimales, wanted) => {
    const r = frameFigures.free('radian', {})
    const numbers = Object.entries({ a, b }).map(([name, x]) => r.calculation(name, x))
    const slider = curseur({ nombreDecimales }).build(r, ...numbers, r.point(100, 200))
    const found = [0, 0.71, 1].map(part => {
      Object.assign(slider.cursor, { abscisse: part })
      r.list.positionneFull(false, dimf)
      return slider.value.valeur
    })
    // Between the ends the value is rounded: from 10 down to pi, 10 - 0.71 * 6.8584 = 5.1305 gives
    // 5.13. The ends are exempt, so the last value is pi and not 3.14, and 2/3 isn't 0.7. The
    // radian figure is what makes arccos(-1) pi.
    expect(found).toEqual(wanted)
  },
)

test('only sliders without steps are rounded like the text that shows their value', () => {
  const rounded = curseurs.map(slider => {
    const objects = apply(slider, 'degree').results.map(([, object]) => object)
    // Every header gets the same name, so roundingOf can't tell the sliders apart by it.
    for (const { impProto } of objects) if (impProto) impProto.nomProto = 'Curseur'
    return objects.some(object => roundingOf(object))
  })
  expect(rounded).toEqual(curseurs.map(({ name }) => !name.includes('Discret')))
})

test('a number line has its 0, and no more numbers than can be read', () => {
  const r = frameFigures.free('degree', {})
  const { I, numbers } = axeGradueHor.build(r, r.point(300, 200, { nom: 'O' }))
  const shown = () => {
    r.list.positionneFull(false, dimf)
    return numbers.copies
      .map(copy => (copy as CAffLiePt).chaineAAfficher.replace(' ', ''))
      .join(' ')
  }
  expect(shown()).toBe('-6 -5 -4 -3 -2 -1 0 1 2 3 4 5 6')
  // The unit shrinks from 50 pixels to 15, so 32/15 = 2.13 units are needed between numbers. That
  // is above 2, so the step becomes 5, and the 300 pixels to each side hold 20 units.
  I.donneAbscisse(0.3)
  expect(shown()).toBe('-20 -15 -10 -5 0 5 10 15 20')
})

test.each([
  [40, '0 1 2 3 4 5 6 7 8 9 10 11 12'],
  [4, '0 10 20 30 40 50 60 70 80 90 100 110 120'],
  [0.4, '0 100 200 300 400 500 600 700 800 900 1000 1100 1200'],
  [400, '0 0.1 0.2 0.3 0.4 0.5 0.6 0.7 0.8 0.9 1 1.1 1.2'],
  [200, '0 0.2 0.4 0.6 0.8 1 1.2 1.4 1.6 1.8 2 2.2 2.4'],
])('where a unit length has %d pixels, a ruler has numbers that can be read', (unit, shown) => {
  const r = new Recipe()
  r.unit(r.point(0, 0), r.point(unit, 0))
  // For 4 pixels the wanted step is 36/4 = 9, and the largest of 1, 2, 5 and 10 up to 1.4 * 9 =
  // 12.6 is 10. For 200 it is 200/36 = 5.56, which allows 5, so the step is 1/5.
  const step = stepOfRuler(unit)
  const length = r.calculation('n', String(12 * step))
  const { numbers } = regleGraduee(step).build(r, length, r.point(50, 200))
  r.list.positionneFull(false, dimf)
  const { copies } = numbers
  expect(copies.map(copy => (copy as CAffLiePt).chaineAAfficher).join(' ')).toBe(shown)
  // In each row the step times the unit comes to 40 pixels, such as 4 * 10 or 200 * 0.2, so twelve
  // steps are equally long on the screen.
  expect(copies[12].xNom - copies[0].xNom).toBeCloseTo(12 * 40)
})
