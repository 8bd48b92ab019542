/*
 * Opens the stored figures by name and checks that they can be read, saved, dragged and retyped
 * without losing their shape or their numbers. The tests start from a fresh document, change a
 * point, a formula or a running value in it, recalculate it, and then read coordinates, values or
 * surfaces back. Nothing follows a change until that recalculation, so its place between change
 * and reading matters. The language of the base texts is the one state that tests share, and it is
 * set back to French before each of them. Places are in pixels of a window of 600 by 400 unless
 * they are converted to the frame of the figure.
 */
import { beforeEach, expect, test } from 'vitest'
import { giveFormula2 } from '../../calculation/language/CalcParser'
import { CValDyn } from '../../calculation/objects/CValDyn'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import type { CMesureX } from '../../calculation/objects/measures'
import { formulasOf } from '../../calculation/tree/formulasOf'
import { joined } from '../../calculation/tree/randomDraws'
import { firstFrame } from '../../dialogs/geometryForms'
import { getTikzCodeOnly } from '../../editing/tikz/document'
import { uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { base64Decode } from '../../kernel/base/figureCode'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import { BinaryInputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { create } from '../../kernel/model/record'
import { colours } from '../../objects/Builder'
import { CLieuDeBase } from '../../objects/display/loci'
import { CSurfaceLieuDeuxPoints } from '../../objects/display/locusSurfaces'
import { CSurface, CSurfacePolygone } from '../../objects/display/surfaces'
import type { CPointLie } from '../../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import type { CPt } from '../../objects/geometry/points'
import { CPointLieLieuParPtLie } from '../../objects/geometry/pointsOnLoci'
import type { CPolygone } from '../../objects/geometry/polygons'
import type { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { CSegment, CVecteur } from '../../objects/geometry/segments'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { baseTables } from '../../texts/baseTables'
import { figures } from './figures'
import { starts } from './starts'

/**
 * The size counts in the tests: the corners to which handles are dragged lie two pixels inside it,
 * and the expected ends of axes, such as 56 and 576, are pixels across it.
 */
const window = new WindowSize(600, 400)

/**
 * Reads a code into a document of its own, so that what one test drags or types cannot reach
 * another. The handles are picked once, at opening, in the order of the list; tests that take the
 * first two as dials rely on that order.
 */
function open(code: string) {
  const doc = new CKorvantixDoc('')
  doc.read(new BinaryInputStream(base64Decode(code)))
  const { listePr: list } = doc
  const compute = () => list.positionneFull(false, window)
  // A first calculation, since several tests read places and values right after opening, without a
  // call of their own.
  compute()
  const shown = list.col.filter(
    object => object.estDeNature(ObjectNatures.NTtPoint) && !object.masque,
  ) as CPt[]
  // The cast hides that an unknown name gives undefined. A misspelt name therefore fails only
  // where its value is read, and the drag test needs `?.` for figures without an `xmax`.
  const named = (name: string) => list.col.find(object => object.getNom() === name) as CValDyn
  return { doc, list, compute, named, handles: shown.filter(point => point.estLibre()) }
}

/** One name for each figure, whatever the languages that share it. */
const different = [...new Map(Object.keys(figures).map(name => [figures[name], name])).values()]

// The test that opens the figures in each language leaves its own texts behind; this puts French
// back for the next one.
beforeEach(() => setBaseTexts(baseTables.fr))

test('names stand for figures, and languages share those without words', () => {
  const { cubefr, loiBinAppfr, diagrammeCiren } = figures
  // Both counts change with a new figure. A family with versions for three languages adds three
  // names, but only one to three different codes, depending on what the languages share.
  expect([Object.keys(figures).length, different.length]).toEqual([145, 70])
  // A family name alone, without its language, is no key. The versions are compared as strings of
  // code, so sharing means that the codes are equal.
  expect([figures.cube, figures.cubeen, figures.cubees]).toEqual([undefined, cubefr, cubefr])
  expect(new Set([loiBinAppfr, figures.loiBinAppen, figures.loiBinAppes]).size).toBe(3)
  expect(figures.diagrammeCires).toBe(diagrammeCiren)
  expect(figures.diagrammeCirfr).not.toBe(diagrammeCiren)
  expect(figures.orthoRad).toBe(figures.figRepModif)
})

test.each(Object.entries(baseTables))('in %s all open, and are saved as they are', (_, texts) => {
  setBaseTexts(texts)
  // A code that several names share is met once, under the last of them, because a later entry of
  // the Map replaces the name but not the key.
  for (const name of different) {
    // The comparison is between two savings, not with the stored code, which may be written
    // differently. Comparing to a boolean keeps long codes out of the failure message, which shows
    // the name instead.
    const saved = open(figures[name]).doc.getBase64Code()
    expect(open(saved).doc.getBase64Code() === saved, name).toBe(true)
  }
})

/** The formulas and texts of a figure: what it does when it is dragged, typed in and read. */
const rulesOf = ({ listePr: list }: CKorvantixDoc) =>
  list.col.flatMap(object => [
    ...[...formulasOf(object)].map(formula => formula.chaineCalcul([...'xyzt'])),
    object instanceof CCommentaire ? object.chaineCommentaire : '',
  ])

/**
 * Folds the character codes from left to right into one number, starting at 0, so that the
 * snapshot holds a short number in place of a whole drawing. If `joined` gave other results, all
 * the stored sums would change with it.
 */
const sumOf = (text: string) => [...text].reduce((all, sign) => joined(all, sign.charCodeAt(0)), 0)

/** Stored in many pages, they stay. Whoever means to change one looks at it with `npm run tour figure`. */
test('each is drawn as it was, and follows its rules', () => {
  const looks = different.map(name => {
    const options = { useFigUnity: false, infoLength: 12, withComments: false }
    const { doc } = open(figures[name])
    const code = getTikzCodeOnly(doc, options, window)
    // Pairs such as (1.5,-2) in the drawing. Their count in the snapshot tells a drawing with more
    // or fewer points from one where things have merely moved; `match` gives null when there are
    // none.
    const places = code.match(/\(-?[\d.]+,-?[\d.]+\)/g) ?? []
    // A changed formula may leave the first drawing as it is and show only once something is
    // dragged, so formulas and texts get a sum of their own.
    const rules = rulesOf(doc).join('\n')
    return `${name}: ${places.length} places, ${sumOf(code)}, rules ${sumOf(rules)}`
  })
  expect(looks).toMatchSnapshot()
})

test('all keep their shape in the other angle unit, but for functions that were typed', () => {
  // Figures whose names begin with cour or surf are left out: a typed sine, for instance, has
  // other values in the other unit.
  for (const name of different.filter(one => !/^(cour|surf)/.test(one))) {
    const { list, compute } = open(figures[name])
    const points = list.col.filter(object => object.estDeNature(ObjectNatures.NTtPoint)) as CPt[]
    // A point that does not exist gives false instead of coordinates, so one that appears or
    // vanishes with the change of unit is noticed as well.
    const places = () => points.map(({ existe, x, y }) => existe && [x.toFixed(3), y.toFixed(3)])
    const before = places()
    list.uniteAngle = list.uniteAngle === uniteDegre ? uniteRadian : uniteDegre
    compute()
    expect(places(), name).toEqual(before)
  }
})

test.each(different)(
  '%s: handles can be dragged, none is lost, and each number has its name',
  name => {
    const { handles, list, compute, named } = open(figures[name])
    const names = list.col.filter(object => object instanceof CValDyn).map(value => value.getNom())
    // Keeps each repetition of a name after its first place: a, b, a would leave one a. Values
    // without a name may be as many as they like.
    expect(names.filter((one, k) => one !== '' && names.indexOf(one) !== k)).toEqual([])
    // Only the figures of `starts` must have all their objects at opening. Charts leave things out
    // by dividing by a condition: `k/(k<=n)` has no value once k is beyond n.
    if (name in starts) expect(list.col.filter(object => !object.existe)).toEqual([])
    // A frame or a side that is dragged takes along what stands on it.
    const isFree = handles.some(({ className }) => className === 'CPointBase')
    // Handles are dragged one after the other in the same document, so each starts from whatever
    // the earlier ones have left behind.
    for (const point of handles) {
      const { x, y } = point
      let moved = false
      // Four corners just inside the window, then back towards the start, so that the next handle
      // finds the figure much as it was.
      for (const [toX, toY] of [
        [2, 2],
        [598, 2],
        [598, 398],
        [2, 398],
        [x, y],
      ])
        for (const part of [0.2, 0.4, 1]) {
          // The place is read anew for each part, so a part is one of the way that remains. A
          // handle that moves freely from 98 to 598 passes 198 and 358.
          point.deplaceVers(
            window,
            point.x + part * (toX - point.x),
            point.y + part * (toY - point.y),
          )
          compute()
          // Once set it stays set, so the way back to the start does not undo it. It is enough
          // that the handle has left its place at some moment.
          moved ||= !point.presqueEgal({ x, y })
          // Where there is a frame, it stays one.
          if (!(name in starts)) expect(named('xmax')?.existe).not.toBe(false)
          // Looks at all the handles and not just the dragged one, since moving one may push
          // another out of the window, where nobody could take hold of it again.
          if (!isFree) expect(handles.filter(one => !one.existe || !one.dansFenetre)).toEqual([])
        }
      expect(moved).toBe(true)
    }
  },
)

/** Of the sides: their angles with those before, which are equal, which are parallel. */
test.each([
  ['orthoDeg', 'OIJ', '90 45 45', 'aba', 'abc'],
  ['orthoRad', 'OIJ', '90 ? ?', 'abc', 'abc'],
  ['fig0', 'ABC', '? ? ?', 'abc', 'abc'],
  ['fig1', 'ABC', '90 ? ?', 'abc', 'abc'],
  ['fig2', 'ABC', '? ? ?', 'abb', 'abc'],
  ['fig3', 'ABC', '90 45 45', 'aba', 'abc'],
  ['fig4', 'ABC', '60 60 60', 'aaa', 'abc'],
  ['fig5', 'ABCD', '90 90 90 90', 'aaaa', 'abab'],
  ['fig6', 'ABCD', '90 90 90 90', 'abab', 'abab'],
  ['fig7', 'ABCD', '? ? ? ?', 'abab', 'abab'],
  ['fig8', 'ABCD', '? ? ? ?', 'aaaa', 'abab'],
  ['fig9', 'ABCD', '? ? ? ?', 'abcd', 'abad'],
  ['fig10', 'ABCD', '90 ? ? 90', 'abcd', 'abad'],
  ['fig11', 'ABCD', '? ? ? ?', 'abcb', 'abad'],
  ['fig12', 'ABCDEF', '120 120 120 120 120 120', 'aaaaaa', 'abcabc'],
  ['fig13', 'ABCDE', '108 108 108 108 108', 'aaaaa', 'abcde'],
])('%s is what its name says, wherever it is dragged', (figure, names, ...shape) => {
  const { handles, list, compute } = open(figures[figure])
  const corners = [...names].map(name => list.getPointByName(name) as CPt)
  // A side counts as drawn if some segment joins its two corners, in either direction. The last
  // corner is followed by the first.
  const isDrawn = corners.map((corner, k) => {
    const ends = [corner, corners[(k + 1) % corners.length]]
    return list.col.some(
      side => side instanceof CSegment && ends.includes(side.point1) && ends.includes(side.point2),
    )
  })
  // A frame has no side between its unit points.
  expect(isDrawn.includes(false)).toBe(names === 'OIJ')
  const sides = () =>
    corners.map(({ x, y }, k) => {
      const end = corners[(k + 1) % corners.length]
      // The height is turned over because y grows downwards on the screen, so ways grow
      // counterclockwise.
      return { length: Math.hypot(end.x - x, end.y - y), way: Math.atan2(y - end.y, end.x - x) }
    })
  const states = [sides()]
  handles.forEach((handle, k) => {
    // Each handle goes a different distance, 37, 17, -3 pixels and so on, so that the figure is
    // not just shifted as a whole. The moves add up, and the sides are recorded after each.
    handle.deplaceVers(window, handle.x + 37 - 20 * k, handle.y - 23)
    compute()
    states.push(sides())
  })
  const degrees = (from: number, to: number) => ((to - from) * 180) / Math.PI
  const angles = corners.map((_, k) => {
    const [now, ...later] = states.map(all => {
      // The angle at a corner, from the way of its side and that of the side before; for the first
      // corner, `at(-1)` is the last side. With ways 0 and -90 this gives -90 + 180 = 90. Corners
      // named clockwise would give 270 instead. Adding 360 keeps the remainder from being
      // negative.
      const turn = degrees(all[k].way, all.at(k - 1)?.way as number) + 180
      return Math.round(turn + 360) % 360
    })
    // An angle that differs in one of the states is no property of the figure and becomes a
    // question mark.
    return later.every(angle => angle === now) ? now : '?'
  })
  type Side = ReturnType<typeof sides>[0]
  // Gives each side the letter of the first side that is like it in all states. The letter tells
  // the place of that side: in abad the first and third are alike, and the fourth, like no other,
  // is d and not c.
  const alike = (are: (a: Side, b: Side) => boolean) => {
    const first = (k: number) =>
      corners.findIndex((_, j) => states.every(all => are(all[j], all[k])))
    return corners.map((_, k) => 'abcdef'[first(k)]).join('')
  }
  // Lengths may differ by less than a millionth of a pixel. The sine of the difference of two ways
  // is 0 for opposite ways too, so sides that run back are parallel.
  expect([
    angles.join(' '),
    alike((a, b) => Math.abs(a.length - b.length) < 1e-6),
    alike((a, b) => Math.abs(Math.sin(a.way - b.way)) < 1e-6),
  ]).toEqual(shape)
})

/** Sliders by the number of steps from their start, formulas as they are typed, and what follows. */
test.each([
  ['courfr', { f: 'x^3' }, { a: 2, b: 8 }],
  ['courPolfr', { f: '2*t', t: 30 }, { r: Math.PI }],
  ['graSuiteunfnfr', { f: '2*n+1', n: 5 }, { b: 11 }],
  ['boitefr', { a: 10, b: 20, c: 30 }, { V: 2 * 3 * 4 }],
  ['tetraregfr', { a: 10 }, { h: 2.4495 }],
  ['cylfr', { r: 5, h: 25 }, { V: 3 * Math.PI }],
  ['coneSimpfr', { r: 5, h: 25 }, { V: Math.PI }],
  ['coneDbfr', { h: 25, z: 35 }, { q: 2 / 3 }],
  ['loiExpfr', { λ: 4 }, { a: 1, b: 4, s: 0.4712, E: 2 }],
  ['loiBinfr', { n: 3, p: 50 }, { s: 1 / 16, E: 2, σ: 1 }],
  ['loiBinIntConffr', { n: 99, p: 50 }, { low: 0.4, high: 0.6 }],
  ['loiBinAppfr', { p: 0 }, { s: 0 }],
  ['loiBinAppfr', {}, { s: 0.72666, t: 0.7282 }],
  ['loiNormfr', { μ: '170', σ: '10' }, { a: 165, b: 190, s: 0.6687 }],
  ['loiNormeualphafr', { α: 1 }, { u: 2.5758 }],
  ['loiNormInvfr', { μ: '170', σ: '10', p: 189, c: 0 }, { t: 186.4485 }],
  ['loiNormInvfr', { μ: '170', σ: '10', p: 189, c: 1 }, { t: 153.5515 }],
  ['loiNormInvfr', { μ: '170', σ: '10', p: 189, c: 2 }, { t: 19.5996 }],
  ['graSuitRecPrTerfr', { f: 'x/2+1', a: '0', n: 2 }, { b: 1.75 }],
  [
    'histogParamfr',
    { n: 1, x2: '10', x3: '12', e1: '5', e2: '4' },
    { xmax: 12, ymax: 1.12 * 2, ek: 5 },
  ],
  ['histogSimpleMensuelfr', { max: '50' }, { a5: 65 }],
  ['histogDoubleParamfr', { n: 1, a1: '-5', b2: '15' }, { ymin: -7.4, ymax: 17.4 }],
  ['histogEmpileParamfr', { n: 0, a1: '-5', b1: '0' }, { ymin: 0, ymax: 1 }],
  ['boiteMoustachesfr', { n: 1, a1: '0.5', a2: '0.5' }, { xmin: 0.4, xmax: 0.6 }],
  ['diagrammeCirfr', { v1: '0', v2: '5', v3: '0', v4: '0' }, { p1: 0, p2: 1, q2: 100, T: 5 }],
  [
    'boiteMoustachesAvecDecfr',
    {
      n: 9,
      a1: '10',
      a2: '3',
      a3: '7',
      a4: '1',
      a5: '9',
      a6: '2',
      a7: '8',
      a8: '4',
      a9: '6',
      a10: '5',
    },
    { ad1: 1, aq1: 3, aq2: 5.5, aq3: 8, ad9: 9 },
  ],
])('%s: its numbers are right', (name, changes, results) => {
  const { list, compute, named } = open(figures[name])
  // A string is typed as the formula of that name; a number is the position of the slider, whose
  // measure has the same name with a prime. In `histogramParam` figures `n: 1` thus means two
  // classes, as n starts at 1.
  for (const [key, value] of Object.entries(changes))
    if (typeof value === 'string') expect(giveFormula2(list, key, value)).toBe(true)
    else ((named(`${key}'`) as CMesureX).pointMesure as CPointBaseEnt).abs = value
  compute()
  // For the ten numbers 1 to 10 with deciles, the first quartile has rank 10/4 = 2.5, rounded up
  // to 3, and the third 7.5, rounded up to 8. The median is the mean of the fifth and sixth, 5.5.
  for (const [key, value] of Object.entries(results))
    expect(named(key).rendValeur(), key).toBeCloseTo(value, 4)
})

/** For a value of the number that runs while they are drawn: both sides, foot and top of each column. */
test.each([
  ['histogParamfr', 2, [[5, 10, 0, 4 / 5]]],
  [
    'histogDoubleParamfr',
    2,
    [
      [1.6, 2, 0, 15],
      [2, 2.4, 0, 11],
    ],
  ],
  [
    'histogEmpileParamfr',
    2,
    [
      [1.6, 2.4, 0, 15],
      [1.6, 2.4, 15, 26],
    ],
  ],
  ['histogSimpleMensuelfr', 2, [[1.6, 2.4, 0, 41]]],
  [
    'histogDoubleMensuelfr',
    2,
    [
      [1.6, 2, 0, 41],
      [2, 2.4, 0, 35],
    ],
  ],
  [
    'histogDoubleMensuelEmpilefr',
    2,
    [
      [1.6, 2.4, 0, 41],
      [1.6, 2.4, 41, 76],
    ],
  ],
  ['loiBinfr', 1 / 20, [[0.6, 1.4, 0, 0.0004875]]],
])('%s: columns are as high as their numbers', (name, running, columns) => {
  const { handles, list, compute } = open(figures[name])
  const rep = firstFrame({ list, object: null })
  const surfaces = list.col
    .filter(object => object instanceof CLieuObjetParVariable)
    .flatMap(({ variableGeneratrice, elementAssocie: drawn }) => {
      // Sets the running number by hand, which puts the repeated column in one place. It has to
      // come before the calculation. Repeated things that are not filled polygons, such as
      // borders, are dropped.
      variableGeneratrice.valeur = running
      return drawn instanceof CSurfacePolygone ? drawn : []
    })
  compute()
  // A part that is left out for this number does not exist and must not be counted as a column.
  const boxes = surfaces
    .filter(({ existe }) => existe)
    .map(({ bord }) => {
      // Corners are read in units of the frame. The column of month 2 reaches from 2 - 0.4 to 2 +
      // 0.4, and an upper part from 41 to 41 + 35 = 76.
      const corners = (bord as CPolygone).colPoints.map(corner => corner.coordonneesDans(rep))
      const [x, y] = [corners.map(({ x }) => x), corners.map(({ y }) => y)]
      return [Math.min(...x), Math.max(...x), Math.min(...y), Math.max(...y)]
    })
  expect(boxes).toEqual(columns.map(column => column.map(side => expect.closeTo(side, 6))))
  // Those that are drawn by hand have their points on top, in the middle.
  if (handles.length < 12) return
  // These points are placed in fifths of a month but read here in months: the left column of month
  // 2 has its handle at 9 fifths, which is 1.8, the middle of 1.6 and 2.
  const tops = handles.map(handle => handle.coordonneesDans(rep))
  for (const [left, right, , high] of columns)
    expect(tops).toContainEqual({
      x: expect.closeTo((left + right) / 2, 6),
      y: expect.closeTo(high, 6),
    })
})

/** At a height of its frame. */
test.each([
  ['loiNormfr', 'a', 'b', 0.01],
  ['loiExpfr', 'a', 'b', 0.01],
  ['boiteMoustachesfr', 'aq1', 'aq3', 0.8],
  ['boiteMoustachesDoublefr', 'bq1', 'bq3', 0.3],
])('%s: it is filled from %s to %s', (name, from, to, height) => {
  const { list, named } = open(figures[name])
  const rep = firstFrame({ list, object: null })
  const surfaces = list.col.filter(object => object instanceof CSurface && object.existe)
  const isFilled = (value: number) => {
    const { x, y } = rep.getAbsCoord(value, height)
    // One surface is enough. Height 0.3 meets only the lower of two boxes, which reaches from 0.11
    // to 0.43, so the upper one cannot stand in for it.
    return surfaces.some(surface => (surface as CSurface).contient(x, y))
  }
  const [start, end] = [from, to].map(each => named(each).rendValeur())
  const near = rep.unitex / 500
  const beside = [start - near, start + near, end - near, end + near]
  // Just outside each end there must be no fill and just inside there must be, which pins both
  // ends and not merely the middle.
  expect(beside.map(isFilled)).toEqual([false, true, true, false])
})

/** Clockwise from the top. */
test.each([
  ['diagrammeCirfr', [144, 240]],
  ['diagrammeSemiCirfr', [-18, 30]],
])('%s: sectors are as wide as their numbers', (name, ends) => {
  const { list } = open(figures[name])
  // The first surface of this kind is skipped, and the second sector is measured.
  const [, { bord, point1: centre }] = list.col.filter(one => one instanceof CSurfaceLieuDeuxPoints)
  const { absPoints, ordPoints, nombreDePoints } = bord
  const angles = [0, nombreDePoints - 1].map(k => {
    // With x given first, `atan2` is 0 straight up and grows clockwise: a point to the right of
    // the centre is at 90 degrees.
    const [x, y] = [absPoints[k] - centre.x, centre.y - ordPoints[k]]
    return (Math.atan2(x, y) * 180) / Math.PI
  })
  // `atan2` gives 240 degrees as -120, so both sides are brought into the range from 0 to 360; the
  // expected -18 becomes 342.
  const turn = (angle: number) => (angle + 360) % 360
  expect(angles.map(turn)).toEqual(ends.map(end => expect.closeTo(turn(end), 6)))
})

test.each([
  ['courfr', 'x', [-7, -6, -5]],
  ['courfr', 'y', [-4, -3, -2]],
  ['loiNormfr', 'x', [-5, -4, -3]],
  ['histogSimpleMensuelfr', 'y', [0, 20, 40]],
])('%s: the numbers of axis %s begin where it does', (name, axis, numbers) => {
  const { compute, named } = open(figures[name])
  const mark = named('mark') as CVariableBornee
  const shown = [0, 1, 2].map(step => {
    // The first three steps of the running mark, each with its own calculation, give the first
    // three numbers along the axis.
    mark.valeur = step
    compute()
    return named(`${axis}mark`).rendValeur()
  })
  expect(shown).toEqual(numbers)
})

test.each([
  ['courfr', [0, 600], ['f', 'g']],
  ['loiNormfr', [56, 576], ['f']],
  ['histogSimpleMensuelfr', [56, 576], []],
])('%s: dialogs propose its axes, and no function but its own', (name, ends, functions) => {
  const { list, named } = open(figures[name])
  const rep = firstFrame({ list, object: null })
  const places = ['xmin', 'xmax'].map(end => rep.getAbsCoord(named(end).rendValeur(), 0).x)
  expect(places.map(Math.round)).toEqual(ends)
  // Any further function of one variable in the list, such as a helper of the drawing, would turn
  // up here and fail the test.
  const offered = list.col.filter(object => object.estDeNatureCalcul(CalcNatures.NFoncR1Var))
  expect(offered.map(object => object.getNom())).toEqual(functions)
})

/** Sums of vertices that are the same point, or as far from the others, as the letters say. */
test.each([
  ['cubefr', 'A+G=B+H'],
  ['boitefr', 'A+G=C+E'],
  ['pyrcarrefr', 'A+C=B+D'],
  ['pyrrectfr', 'A+C=B+D'],
  ['pyrregbasecarfr', 'A+B+C+D=O+O+O+O'],
  ['tetraregfr', 'A+B+C=H+H+H'],
  ['prismtriangfr', 'A+F=C+D'],
  // Twice as long: a is 5 and b 2.5.
  ['prismtrapfr', 'B+D+D=A+C+C'],
])('%s: from wherever it is seen, %s', (name, equation) => {
  const { handles, list, compute } = open(figures[name])
  const [turn, tilt] = handles.filter(
    ({ className }) => className === 'CPointLieCercle',
  ) as CPointLie[]
  // The two dials go opposite ways, 0.1 with 0.9 and so on, so that an equation cannot hold merely
  // because of one view.
  for (const abscisse of [0.1, 0.4, 0.9]) {
    Object.assign(turn, { abscisse })
    Object.assign(tilt, { abscisse: 1 - abscisse })
    compute()
    // Both sides have the same number of letters, so their sums agree wherever the origin is. H
    // taken three times against A+B+C says that H is their centre of gravity.
    const [one, other] = equation.split('=').map(side => {
      const corners = side.split('+').map(corner => list.getPointByName(corner) as CPt)
      const sum = (axis: 'x' | 'y') => corners.reduce((all, corner) => all + corner[axis], 0)
      return [sum('x'), sum('y')]
    })
    expect(one).toEqual(other.map(place => expect.closeTo(place, 6)))
    const places = list.col.flatMap(point =>
      /^[A-Z]$/.test((point as CPt).nom) ? `${(point as CPt).x} ${(point as CPt).y}` : [],
    )
    // If all the vertices fell on one point, the equations would hold as well; so no two may share
    // a place.
    expect(new Set(places).size).toBe(places.length)
  }
})

test.each(['courParamfr', 'courPolfr'])(
  '%s: a point runs along the curve, and its arrow that way',
  name => {
    const { list, compute, named } = open(figures[name])
    const curve = list.col.find(object => object instanceof CLieuDeBase) as CLieuDeBase
    const point = list.getPointByName('M') as CPt
    const arrow = list.col.find(object => object instanceof CVecteur && object.point1 === point)
    const slider = (named("t'") as CMesureX).pointMesure as CPointBaseEnt
    // The curve that is there at first is its own mirror image.
    giveFormula2(list, 'f', 't/2')
    const at = (step: number) => {
      slider.abs = step
      compute()
      // Copies the numbers, because the point itself changes with the next step.
      return { x: point.x, y: point.y }
    }
    for (const step of [10, 33, 71]) {
      // The step itself comes last, after its neighbours, so that the figure stands there when the
      // curve and the arrow are read below.
      const [before, after, { x, y }] = [step - 1, step + 1, step].map(at)
      expect(curve.distancePointPourSurface(x, y)).toBeLessThan(1)
      if (!(arrow instanceof CVecteur)) continue
      // The way from the step before to the step after is nearly that of the tangent, hence the
      // wide tolerance of 0.05 radians.
      const way = Math.atan2(after.y - before.y, after.x - before.x)
      expect(Math.atan2(arrow.vect.y, arrow.vect.x)).toBeCloseTo(way, 1)
    }
  },
)

test('what is put on a curve of a graph stays there, and the curve is there without its axis', () => {
  const { list, compute, named } = open(figures.courfr)
  // This function starts at -2, so the first of the three points lies on the very end of the
  // curve.
  giveFormula2(list, 'f', 'x*(x+2)^0.5')
  list.translateDe(7, 3)
  compute()
  const rep = firstFrame({ list, object: null })
  const lieuAssocie = list.col.findLast(object => object instanceof CLieuDeBase) as CLieuDeBase
  const points = [-2, 0, 2].map(x => {
    const point = create(CPointLieLieuParPtLie, list, { lieuAssocie })
    const { x: left, y: top } = rep.getAbsCoord(x, x * Math.sqrt(x + 2))
    point.deplaceVers(window, left, top)
    list.add(point)
    return point
  })
  compute()
  const places = () =>
    points.map(point => point.existe && point.coordonneesDans(rep).x.toFixed(6)).join()
  const before = places()
  // The third point settles near 2 and not on it. What counts is that zooming and shifting leave
  // all three at the same numbers of the frame.
  expect(before).toBe('-2.000000,0.000000,2.014028')
  const { x, y } = rep.o
  list.zoom(x, y, 5)
  compute()
  expect(places()).toBe(before)
  const larger = new WindowSize(1920, 800)
  list.translateDe(-33, 900)
  list.positionneFull(false, larger)
  expect(places()).toBe(before)
  // Where a function leaps, the smallest part of a number would lead to its other side.
  expect(points[1].coordonneesDans(rep).x).toBe(0)
  // A lowest height above 0 means that the horizontal axis is out of view, while the curve must
  // still be in it.
  expect([named('ymin').rendValeur() > 0, lieuAssocie.dansFen(larger)]).toEqual([true, true])
})

test.each([
  ['cubefr', 12],
  ['pyrregbasecarfr', 8],
  ['tetraregfr', 6],
  ['prismtriangfr', 9],
])('%s: wherever it is seen from, each edge is drawn once', (name, count) => {
  const { handles, list, compute } = open(figures[name])
  const ink = colours.ink.rgb()
  // Edges are known by their ink colour, so segments in other colours are not counted.
  const edges = () =>
    list.col.filter(
      object => object instanceof CSegment && object.existe && object.couleur.rgb() === ink,
    ) as CSegment[]
  const names = list.col.filter(
    object => object instanceof CCommentaire && /^[A-Z]$/.test(object.chaineCommentaire),
  ) as CCommentaire[]
  // As it opens, no name lies on an edge.
  for (const { pointLie, chaineCommentaire } of names)
    for (const { point1: a, point2: b } of edges()) {
      const at = pointLie as CPt
      const [dx, dy] = [b.x - a.x, b.y - a.y]
      // Where the name would fall on the line of the edge, 0 at one end and 1 at the other; the
      // next step limits it to the edge. For an edge from (0,0) to (10,0) and a name at (13,4),
      // 1.3 becomes 1 and the distance is 5, too near.
      const part = ((at.x - a.x) * dx + (at.y - a.y) * dy) / (dx * dx + dy * dy)
      const nearest = Math.min(1, Math.max(0, part))
      const distance = Math.hypot(at.x - a.x - nearest * dx, at.y - a.y - nearest * dy)
      expect(distance, chaineCommentaire).toBeGreaterThan(8)
    }
  const dials = handles.filter(({ className }) => className === 'CPointLieCercle') as CPointLie[]
  for (const turn of [0.07, 0.3, 0.5, 0.8, 1])
    for (const tilt of [0, 0.1, 0.4, 0.7, 1]) {
      dials[0].abscisse = turn
      dials[1].abscisse = tilt
      compute()
      // An edge drawn both as a visible and as a hidden one would raise the count, and one that is
      // neither would lower it.
      expect(edges().length).toBe(count)
      // Edges of one length at right angles, seen from afar: as complex numbers their squares add up to 0.
      if (name === 'cubefr') {
        const [a, ...ends] = [...'ABDE'].map(corner => list.getPointByName(corner) as CPt)
        const [x, y] = [ends.map(end => end.x - a.x), ends.map(end => end.y - a.y)]
        const sum = (term: (k: number) => number) => term(0) + term(1) + term(2)
        // Seen straight on, edges of length s give (s,0), (0,s) and (0,0), so s² - s² = 0, and the
        // products below are 0 too.
        expect(sum(k => x[k] ** 2 - y[k] ** 2)).toBeCloseTo(0, 6)
        expect(sum(k => x[k] * y[k])).toBeCloseTo(0, 6)
      }
      // Thin lines are the hidden edges. A cube has three of them, those that meet at its far
      // corner; at the ends of the tilt this is not asked.
      const behind = edges().filter(({ style }) => style.strokeWidth === 1)
      if (name === 'cubefr' && tilt % 1 !== 0) expect(behind.length).toBe(3)
    }
  // It can be zoomed, too.
  const width = () => Math.max(...edges().map(({ point1: a, point2: b }) => Math.abs(a.x - b.x)))
  // Measured in the last view of the loops, in pixels, so zooming by 2 must double it.
  const before = width()
  list.zoom(0, 0, 2)
  compute()
  expect(width() / before).toBeCloseTo(2)
})
