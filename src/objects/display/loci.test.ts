/*
 * Checks the curves that a moving point draws, along with the dots, copies, regions and attached
 * points built on them, by computing small figures in a window of known size. A figure is built in
 * an orthonormal radian frame, with objects added after those they refer to. Positioning the list
 * then recomputes them, and the expectations read pixel arrays, contours or distances from the
 * results. Those are only up to date after positioning, so a changed value, sample count or place
 * is followed by another pass before it is checked.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc } from '../../calculation/objects/CCalcul'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { setBaseTexts } from '../../kernel/base/texts'
import { WindowSize } from '../../kernel/base/values'
import { frameFigures } from '../../player/figures/frames'
import fr from '../../texts/base/fr'
import { CPointDansRepere } from '../geometry/derivedPoints'
import type { CRepere } from '../geometry/frame'
import { CDroiteAB } from '../geometry/lines'
import { CLieuObjetParVariable } from '../geometry/objectLoci'
import { CPointLieLieuParPtLie, CPointLieLieuParVar } from '../geometry/pointsOnLoci'
import type { CSegment } from '../geometry/segments'
import { CCommentaire } from '../texts/CCommentaire'
import { CLieuDiscretParVariable } from './discreteLoci'
import { CLieuDePoints, CLieuParVariable } from './loci'
import { CSurfaceLieuDeuxPoints, CSurfaceLieuDroite } from './locusSurfaces'
import { CDemiPlan } from './surfaces'

beforeAll(() => setBaseTexts(fr))

/**
 * The size matters to the numbers below: what counts as too far or as a jump depends on it, and
 * the test that shifts text copies to the right edge repeats the width 600 as a plain number.
 */
const dimf = new WindowSize(600, 400)

/** The point (t, formula) and what makes its curve while t runs from 0 to 4. */
function curve(formula: string) {
  // The variable rests at 3, inside its range and not at an end, so a sampling run that failed to
  // put it back would show. Five samples over 0 to 4 fall on the whole numbers 0, 1, 2, 3 and 4,
  // which lets the tests work out values by hand.
  const r = frameFigures.orthonormal('radian', {})
  const t = r.add(CVariableBornee, { nomCalcul: 't', valeur: 3, valeurMini: 0, valeurMaxi: 4 })
  const y = r.calculation('y', formula)
  const pointATracer = r.add(CPointDansRepere, {
    rep: r.list.getByTag('rep') as CRepere,
    abs: r.value('t'),
    ord: r.value('y'),
  })
  return { r, t, y, traced: { pointATracer, variableGeneratrice: t, nombreDePoints: 5 } }
}

// An expected string lists the pieces in order, with the first and last t of each. For 1/(t-2) the
// sample at 2 is missing, which gives two pieces, and closing the curve makes the last one end at
// 0 again. t/(t=2) divides by zero except at 2, so a single point is left, written 2–2.
test('a locus is cut where its point is missing, too far or has jumped', () => {
  const jump = 'si(t<2,0-9,9)'
  // From where to where each piece goes: near its end a curve is followed on, as far as it is seen.
  const rows: [string, object, string][] = [
    ['t', {}, '0–4'],
    ['sqrt(t-1)', {}, '1–4'],
    ['sqrt(t-1.5)', {}, '1.5–4'],
    ['1/(t-2)', {}, '0–1.75 2.13–4'],
    ['1/(t-2)', { fermeOuNon: true }, '0–1.75 2.13–0'],
    [jump, {}, '0–1.5 2–4'],
    [jump, { gestionDiscontinuite: false }, '0–4'],
    ['900*t', { gestionDiscontinuite: false }, '0–0.5'],
    ['9000*t', { gestionDiscontinuite: false }, '0–0.06'],
    ['t/(t=2)', {}, '2–2'],
    // A pole is found though a window holds both sides; what is only steep stays whole.
    ['0.2/(t-2.07)', { nombreDePoints: 41 }, '0–2.03 2.08–4'],
    ['0.2/(t-2.03)', { nombreDePoints: 41 }, '0–2.02 2.05–4'],
    ['0-ln(abs(t-2.05))', { nombreDePoints: 41 }, '0–2.05 2.05–4'],
    ['th(99*(t-2.07))', { nombreDePoints: 41 }, '0–4'],
    ['mod(2*t+0.1,1)', { nombreDePoints: 41 }, '0–4'],
    // A line through rows is whole, also through every fiftieth; a curve can begin with a gap.
    ['9*(0-1)^t', {}, '0–4'],
    ['(1-2*mod(t,2))*(0-1)^(50*t)', {}, '0–4'],
    [`sqrt((t-0.2)*(t-0.8))+${jump}`, {}, '0–1.5 2–4'],
    ['t', { nombreDePoints: 1_000_000 }, ''],
  ]
  // A fresh figure for each row keeps settings and sampled arrays of one formula from reaching the
  // next.
  for (const [formula, settings, pieces] of rows) {
    const { r, traced } = curve(formula)
    // The settings come last in the spread so that a row can replace the default of 5 samples.
    const locus = r.add(CLieuParVariable, { ...traced, ...settings })
    r.list.positionne(false, dimf)
    const { o, i } = r.list.getByTag('rep') as CRepere
    // The traced point has t as its abscissa, so t can be read back from the pixel: the distance
    // from the origin divided by the length of one unit. Two decimals hide the remainder of the
    // search for the exact end.
    const t = (k: number) => Number(((locus.absPoints[k] - o.x) / (i.x - o.x)).toFixed(2))
    // A piece is stored as a start index and a count, hence the minus one: a piece that starts at
    // 5 with 3 points ends at index 7.
    const found = locus.infoLignes.map(({ indicePremierPoint: first, nombrePoints: count }) => [
      ...[t(first), t(first + count - 1)],
    ])
    // The formula stands on both sides only so that a failure names its row.
    expect([formula, found.map(ends => ends.join('–')).join(' ')]).toEqual([formula, pieces])
    // A curve exists only if some piece has at least two points. The lone point 2–2 therefore
    // counts as no curve, and neither does the row with a million samples: that number is accepted
    // when the object is filled, but positioning refuses more than 5000 and leaves the list of
    // pieces empty.
    expect(locus.existe).toBe(found.some(([from, to]) => from !== to))
    // Without pieces the defaults lead to index 0, so the lookup below stays harmless for the
    // empty row.
    const { indicePremierPoint = 0, nombrePoints = 1 } = locus.infoLignes.at(-1) ?? {}
    const end = locus.ordPoints[indicePremierPoint + nombrePoints - 1]
    if (locus.fermeOuNon) expect(end).toBe(locus.ordPoints[0])
  }
  // Nor are there dots so far away.
  const steep = curve('9000*t')
  // Positions hold x and y in turn, so a length of 2 is one dot: the sample at t = 0. The next one
  // would already be 9000 units up.
  const dots = steep.r.add(CLieuDiscretParVariable, steep.traced)
  steep.r.list.positionne(false, dimf)
  expect(dots.positions).toHaveLength(2)
  const { r, traced } = curve('t')
  // Both numbers lie outside 0 to 1,000,000, the range checked when a locus is filled, so adding
  // the object throws before anything is sampled.
  for (const nombreDePoints of [-1, 2e9])
    expect(() => r.add(CLieuParVariable, { ...traced, nombreDePoints })).toThrow()
})

test('a curve leaves the window at its edge and comes back there, on both sides of a pole', () => {
  // How many branches are seen, worked out by hand.
  const rows: [x: string, y: string, branches: number][] = [
    ['t', 'tan(t)', 2],
    ['t', '1/((t-1)*(t-3))', 3],
    ['t', '1/(t-2)^2', 2],
    ['1/(t-1.3)', 't', 2],
    ['1/(t-1.3)', '1/(t-2.6)', 3],
    ['mod(10*t,20)-10', 't', 2],
    ['t', 'mod(10*t,20)-10', 2],
  ]
  // A sample can lie anywhere beside the pole.
  const counts = Array.from({ length: 40 }, (_, k) => 20 + 3 * k)
  // The expected numbers follow from the poles inside 0 to 4. tan(t) has one there, at about 1.57,
  // and so 2 branches; 1/((t-1)*(t-3)) has two, at 1 and 3, and so 3.
  for (const [x, y, branches] of rows) {
    const { r, traced } = curve('0')
    const pointATracer = r.at(r.list.getByTag('rep') as CRepere, x, y)
    const locus = r.add(CLieuParVariable, { ...traced, pointATracer })
    const found = counts.map(nombreDePoints => {
      // The same locus is sampled anew with 20 to 137 points, which shifts the samples against the
      // pole.
      Object.assign(locus, { nombreDePoints })
      r.list.positionne(false, dimf)
      // These must be read after positioning, because a new sample count replaces the arrays and
      // an earlier reference would still show the old curve.
      const { absPoints, ordPoints, valeurs } = locus
      const isSeen = (k: number) => dimf.dansFenetre(absPoints[k], ordPoints[k])
      const seen = locus.infoLignes
        .map(({ indicePremierPoint: first, nombrePoints }) =>
          Array.from({ length: nombrePoints }, (_, k) => first + k),
        )
        .filter(piece => piece.some(isSeen))
      // A piece may end in view only where t itself starts or stops. A cut end seen anywhere
      // between would add its t to the result, which then no longer equals the bare number of
      // branches.
      const ends = seen.flatMap(piece => [piece[0], piece[piece.length - 1]]).filter(isSeen)
      return [seen.length, ...ends.map(k => valeurs[k]).filter(value => value > 0 && value < 4)]
    })
    expect([x, y, found]).toEqual([x, y, counts.map(() => [branches])])
  }
})

test('sampling leaves the figure as it was, random values included', () => {
  const { r, t, y, traced } = curve('t+rand(1)')
  r.list.positionne(true, dimf)
  const state = () => [t.valeur, y.valeur, traced.pointATracer.x, traced.pointATracer.y]
  const before = state()
  for (const locus of [r.add(CLieuParVariable, traced), r.add(CLieuDiscretParVariable, traced)]) {
    // The locus is positioned by itself and not through the list, since a pass over the whole list
    // with new random values could change y by itself and hide what the sampling did.
    locus.positionne(true, dimf)
    expect([locus.existe, ...state()]).toEqual([true, ...before])
  }
})

test('throws along a locus have a value each, a curve has one, and both stay until drawn anew', () => {
  const { r, traced } = curve('0')
  const rep = r.list.getByTag('rep') as CRepere
  // With one random number r for the whole curve, the heights at t = 0 to 4 are 0, r, r, r, r. A
  // new number for each sample would make the last three differ.
  r.add(CFonc, { nomCalcul: 'f', calcul: r.formula('si(x<2,rand(0)*x,rand(0))', ['x']) })
  const [onCurve, thrown] = [r.at(rep, 't', 'f(t)'), r.at(rep, 't', 'rand(0)')]
  const line = r.add(CLieuParVariable, { ...traced, pointATracer: onCurve })
  const throws = r.add(CLieuDiscretParVariable, { ...traced, pointATracer: thrown })
  // Whoever calls the function next must not pull it from under its curve.
  const value = r.calculation('v', 'f(1)')
  // Pixels grow downwards, so heights are measured from the origin up and divided by the unit. The
  // array of the curve has spare room behind its samples, hence the cut at 5, and the odd places
  // of the dots are their y.
  const heights = () => {
    const at = (y: number) => (rep.o.y - y) / (rep.o.y - rep.j.y)
    return {
      line: [...line.ordPoints.slice(0, 5)].map(at),
      throws: throws.positions.filter((_, k) => k % 2 === 1).map(at),
    }
  }
  const seen = [true, true].map(random => {
    r.list.positionne(random, dimf)
    const drawn = heights()
    // f(1) takes the branch r*1, so the value computed outside the curve has to equal its second
    // sample; this holds only if both use the same draw.
    expect(value.valeur).toBeCloseTo(drawn.line[1])
    expect(new Set(drawn.line.slice(2)).size).toBe(1)
    expect(new Set(drawn.throws).size).toBe(5)
    // A pass without new random values must reproduce the drawing exactly, on the curve as well as
    // for the dots.
    r.list.positionne(false, dimf)
    expect(heights()).toEqual(drawn)
    // The first height of the curve is left out because it is 0 in every draw and would count as a
    // repeated value.
    return [...drawn.line.slice(1), ...drawn.throws]
  })
  expect(seen[0].filter(height => seen[1].includes(height))).toEqual([])
})

test('a curve stays while the point that draws it is dragged', () => {
  const r = frameFigures.orthonormal('radian', {})
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const pointLieGenerateur = r.onLine(axis, 1)
  const centre = r.point(100, 100)
  const pointATracer = r.turned(pointLieGenerateur, centre, '1')
  const locus = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur })
  const follows = (point: typeof centre | typeof pointLieGenerateur) =>
    r.list.dependantsPourCapture(point).includes(locus)
  // The curve depends on both points. Only its generating point is exempt, as dragging that merely
  // moves it along the path already sampled, while moving the centre changes the curve itself.
  expect([follows(pointLieGenerateur), follows(centre)]).toEqual([false, true])
})

test('a point on a curve is where it was, also where the window shows nothing of the curve', () => {
  const r = frameFigures.orthonormal('radian', {})
  const rep = r.list.getByTag('rep') as CRepere
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const pointLieGenerateur = r.onLine(axis, 1)
  r.coordinates(rep, pointLieGenerateur, 'x', 'y')
  const pointATracer = r.at(rep, 'x', 'sqrt(x-4)')
  const lieuAssocie = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur })
  const point = r.add(CPointLieLieuParPtLie, { lieuAssocie, abscisse: 8 })
  // The curve starts at x = 4. The narrow window shows none of it, so the locus stops existing,
  // yet the attached point must still be computed from its own abscissa: x = 8 gives sqrt(4) = 2.
  const seen = [1920, 400].map(width => {
    r.list.positionne(false, new WindowSize(width, 400))
    const { x, y } = point.coordonneesDans(rep)
    return [lieuAssocie.existe, point.existe, Math.round(x), Math.round(y)]
  })
  expect(seen).toEqual([
    [true, true, 8, 2],
    [false, true, 8, 2],
  ])
  // Here sqrt(3-4) has no value, so the point has to vanish: it depends on the traced point
  // existing, not on the curve being in view.
  point.donneAbscisse(3)
  r.list.positionne(false, dimf)
  expect(point.existe).toBe(false)
})

test('a point on a curve stays in the window, also where the curve is nearer outside', () => {
  const r = frameFigures.orthonormal('radian', {})
  const rep = r.list.getByTag('rep') as CRepere
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const pointLieGenerateur = r.onLine(axis, 1)
  r.coordinates(rep, pointLieGenerateur, 'x', 'y')
  const traced = { pointATracer: r.at(rep, 'x', 'x'), pointLieGenerateur, nombreDePoints: 1001 }
  const point = r.add(CPointLieLieuParPtLie, { lieuAssocie: r.add(CLieuDePoints, traced) })
  r.list.positionne(false, dimf)
  const top = rep.coordonnees(0, 0).y
  // On the line y = x, the place nearest to (top+2, top) is (top+1, top+1), which is above the
  // window. The point must settle instead where the line crosses the upper edge.
  const [end, beside] = [rep.getAbsCoord(top, top), rep.getAbsCoord(top + 2, top)]
  point.deplaceVers(dimf, beside.x, beside.y)
  point.positionne(false, dimf)
  expect(Math.hypot(point.x - end.x, point.y - end.y)).toBeLessThan(1)
  expect(point.dansFenetre).toBe(true)
})

test('each copy of a curve has all its branches, and a window can show one alone', () => {
  const { r, traced } = curve('0')
  const rep = r.list.getByTag('rep') as CRepere
  const a = r.add(CVariableBornee, { nomCalcul: 'a', valeur: 1, valeurMini: 1, valeurMaxi: 3 })
  const along = { ...traced, pointATracer: r.at(rep, 't', 'a/(t-2)') }
  const elementAssocie = r.add(CLieuParVariable, along)
  const dots = r.add(CLieuDiscretParVariable, along)
  const copied = { elementAssocie, nombreTraces: r.value('3') }
  const family = r.add(CLieuObjetParVariable, { ...copied, variableGeneratrice: a })
  r.list.positionneFull(false, dimf)
  // Copy k is drawn with a = k + 1, and x = 1 and x = 3 lie on either side of the pole. For k = 1
  // the places are (1, -2) and (3, 2); a copy that lost a branch would be far from one of them.
  const distances = family.copies.flatMap((copy, k) =>
    [1, 3].map(x => {
      const at = rep.getAbsCoord(x, (k + 1) / (x - 2))
      return copy.distancePoint(at.x, at.y, true, 10)
    }),
  )
  expect(distances).toEqual(distances.map(() => expect.closeTo(0, 6)))
  // The small window sits first on the right branch, at (3, 1), then at (3, -1), where neither
  // branch passes.
  const seen = [1, -1].map(height => {
    const { x, y } = rep.getAbsCoord(3, height)
    const window = new WindowSize(x + 9, y + 9, x - 9, y - 9)
    return [elementAssocie.dansFen(window), dots.dansFen(window)]
  })
  expect(seen).toEqual([
    [true, true],
    [false, false],
  ])
})

test('copies of a locus have as many copies as it has in their state', () => {
  const { r, t, traced } = curve('0')
  // Both variables rest at 4, but a starts from 2 and b from 0. The three outer copies thus take a
  // = 2, 3 and 4, and with b = 4 they hold 6, 7 and 8 inner copies; using the resting a would give
  // 8 each time.
  const [a, b] = [2, 0].map((valeurMini, k) =>
    r.add(CVariableBornee, { nomCalcul: 'ab'[k], valeurMini, valeurMaxi: 4, valeur: 4 }),
  )
  const row = { elementAssocie: traced.pointATracer, nombreTraces: r.value('a+b') }
  const elementAssocie = r.add(CLieuObjetParVariable, { ...row, variableGeneratrice: t })
  const rows = { elementAssocie, variableGeneratrice: a, nombreTraces: r.value('3') }
  const triangle = r.add(CLieuObjetParVariable, rows)
  const counts = [4, 0].map(value => {
    b.donneValeur(value)
    r.list.positionne(false, dimf)
    return (triangle.copies as CLieuObjetParVariable[]).map(({ copies }) => copies.length)
  })
  expect(counts).toEqual([
    [6, 7, 8],
    [2, 3, 4],
  ])
})

test('each branch of a curve can be pressed, and a point on it dragged there and back', () => {
  const { r, traced } = curve('1/(t-2.03)')
  const rep = r.list.getByTag('rep') as CRepere
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const pointLieGenerateur = r.onLine(axis, 1)
  r.coordinates(rep, pointLieGenerateur, 'x', 'h')
  const pointATracer = r.at(rep, 'x', '1/(x-2.03)')
  const fine = { nombreDePoints: 1001 }
  const byNumber = r.add(CLieuParVariable, { ...traced, ...fine })
  const byPoint = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, ...fine })
  const held = [
    r.add(CPointLieLieuParVar, { lieuAssocie: byNumber }),
    r.add(CPointLieLieuParPtLie, { lieuAssocie: byPoint }),
  ]
  r.list.positionne(false, dimf)
  // The order 1, 3, 1.5 takes the point across the pole at 2.03 and back again.
  for (const point of held)
    for (const x of [1, 3, 1.5]) {
      const at = rep.getAbsCoord(x, 1 / (x - 2.03))
      expect(point.lieuAssocie.distancePoint(at.x, at.y, true)).toBeLessThan(1)
      point.deplaceVers(dimf, at.x, at.y)
      point.positionne(false, dimf)
      expect(Math.hypot(point.x - at.x, point.y - at.y)).toBeLessThan(1)
    }
})

test('the region between a locus and two points never crosses itself', () => {
  const { r, traced } = curve('0')
  const bord = r.add(CLieuParVariable, traced)
  const [left, right] = [r.point(300, 500), r.point(460, 500)]
  // Nearer to both ends of the locus than the one that its start is joined to
  const middle = r.point(400, 350)
  for (const [point1, point2, ...corners] of [
    [left, right, 460, 500, 300, 500],
    [right, left, 460, 500, 300, 500],
    [r.point(100, 350), middle, 400, 350, 100, 350],
  ] as const) {
    // The contour ends with the two corners, the one joined to the end of the locus first.
    // Swapping left and right gives the same corners, because the locus start is nearer to the
    // left point and its end to the right one.
    const region = r.add(CSurfaceLieuDeuxPoints, { bord, point1, point2 })
    r.list.positionne(false, dimf)
    expect(region.contour.slice(-4)).toEqual(corners)
    expect([region.contient(380, 300), region.contient(380, 240)]).toEqual([true, false])
  }
})

test('the area to a line goes on to the ends of a curve that leaves the page', () => {
  // At t = 0 and 4 the curve is near -1490 and 1490, far off the page, so its drawn pieces stop
  // well before those ends. The region must use the remembered far ends to reach x = 0 and x = 4.
  const { r, traced } = curve('sh(4*t-8)')
  const bord = r.add(CLieuParVariable, { ...traced, nombreDePoints: 100 })
  const droiteAssociee = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const area = r.add(CSurfaceLieuDroite, { bord, droiteAssociee })
  r.list.positionne(false, dimf)
  const rep = r.list.getByTag('rep') as CRepere
  const covers = (x: number, y: number) => {
    const at = rep.getAbsCoord(x, y)
    return area.contient(at.x, at.y)
  }
  expect([-0.1, 0.1, 3.9, 4.1].map(x => covers(x, x - 2))).toEqual([false, true, true, false])
})

test('each copy of a text is seen when its own point is in the window', () => {
  const { r, t, traced } = curve('0')
  const elementAssocie = r.add(CCommentaire, {
    pointLie: traced.pointATracer,
    chaineCommentaire: '#Val(t)',
  })
  const nombreTraces = r.value('5')
  const labels = r.add(CLieuObjetParVariable, {
    elementAssocie,
    variableGeneratrice: t,
    nombreTraces,
  })
  const seen = () => {
    r.list.positionneFull(false, dimf)
    return labels.copies.filter(copy => copy.hasg(false)).length
  }
  expect(seen()).toBe(5)
  // At rest the point is outside, as the last two copies are.
  const rep = r.list.getByTag('rep') as CRepere
  // The shift puts x = 2.5 on the right edge: copies at 0, 1 and 2 stay in view, while 3 and 4
  // leave, as does the original resting at 3.
  const move = 600 - rep.getAbsCoord(2.5, 0).x
  r.list.translateDe(move, 0)
  expect([seen(), traced.pointATracer.dansFenetre]).toEqual([3, false])
})

test('copies take over a new look of what they copy', () => {
  const { r, t, traced } = curve('0')
  const elementAssocie = r.segment(traced.pointATracer, r.point(0, 0))
  const locus = r.add(CLieuObjetParVariable, { elementAssocie, variableGeneratrice: t })
  const outer = r.add(CLieuObjetParVariable, { elementAssocie: locus, variableGeneratrice: t })
  r.list.positionneFull(false, dimf)
  // No positioning follows, so the new width has to reach the copies, and the copies inside
  // copies, through the style change itself.
  elementAssocie.setLineStyle(r.style(2, 5), false)
  const [copies] = outer.copies as CLieuObjetParVariable[]
  for (const copy of [...locus.copies, ...copies.copies] as CSegment[])
    expect(copy.style.strokeWidth).toBe(5)
})

test('a half-plane is found at its border', () => {
  const { r } = curve('0')
  const [a, b, pointDemiPlan] = [r.point(100, 100), r.point(200, 100), r.point(150, 300)]
  for (const bord of [r.add(CDroiteAB, { a, b }), r.segment(a, b)]) {
    const half = r.add(CDemiPlan, { bord, pointDemiPlan })
    r.list.positionne(false, dimf)
    // The place is 7 pixels from the height 100 of the border. It also lies beyond the segment's
    // end at x = 200, so a segment has to count as its whole line here.
    expect(half.distancePoint(400, 107, true, 10)).toBe(7)
  }
})
