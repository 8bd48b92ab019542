/*
 * Draws figures in a real page and as TikZ code, and compares both with each other and with
 * numbers worked out by hand. A test builds objects, has the list position them, and only then
 * draws, since drawings depend on computed places. They share the one `svg` element, and several
 * replace its content, so a drawing has to be measured before the next one goes in. Comparisons
 * mostly gather what is wrong with its class name, so that a failure tells which object is at
 * fault.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc, CFoncComplexe } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CSuiteRec, CSuiteRecComplexe } from '../calculation/objects/sequences'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { createSvgElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { ArrowStyles, MarkStyles, PointMotifs, SegmentMarkKinds } from '../kernel/base/styles'
import { setBaseTexts } from '../kernel/base/texts'
import { FrameStyle, WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { Drawing } from '../kernel/model/Drawing'
import { isInPicture } from '../kernel/model/listDisplay'
import { create } from '../kernel/model/record'
import {
  CMarqueAngleDroit,
  CMarqueAngleGeometrique,
  CMarqueAngleOriente,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
} from '../objects/display/angleMarks'
import { CObjetDuplique } from '../objects/display/CObjetDuplique'
import { displayClasses } from '../objects/display/classes'
import { CLieuDiscretParPointLie, CLieuDiscretParVariable } from '../objects/display/discreteLoci'
import { CLieuDePoints, CLieuParVariable } from '../objects/display/loci'
import {
  CSurfaceDeuxLieux,
  CSurfaceLieu,
  CSurfaceLieuDeuxPoints,
  CSurfaceLieuDroite,
} from '../objects/display/locusSurfaces'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
import {
  CDemiPlan,
  CSurface,
  CSurfaceArc,
  CSurfaceDisque,
  CSurfacePolygone,
  CSurfaceSecteurCirculaire,
} from '../objects/display/surfaces'
import { everything, points } from '../objects/everything'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../objects/geometry/arcs'
import { CCercleOA, CCercleOR } from '../objects/geometry/circles'
import { CDroitePerpendiculaire } from '../objects/geometry/derivedLines'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB, CElementLigne } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CLieuObjetParPtLie, CLieuObjetParVariable } from '../objects/geometry/objectLoci'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee } from '../objects/geometry/polygons'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { Recipe } from '../player/figures/Recipe'
import base from '../texts/base/en'
import {
  difference,
  dimf,
  gap,
  inPage,
  inTikz,
  look,
  misplaced,
  shapesIn,
  sheet,
  shown,
  svg,
} from './drawn'
import { Paper } from './tikz/Paper'
import { tikz } from './tikz/shapes'
import { tikzLabel } from './tikz/texts'

/** It cuts most lines, and is so large on paper that TikZ can write few of them as they are. */
const detail = new Paper(new WindowSize(260, 220), 4)
/** Half-planes go along the sides of a window. */
const inside = new WindowSize(250, 210, 10, 10)

// The drawing has to be part of the document for the browser to lay it out and measure it. The
// function returned here runs after the last test and takes it away again.
beforeAll(() => {
  setBaseTexts(base)
  document.body.append(svg)
  return () => svg.remove()
})

test('the pointer finds each object where it is drawn, and TikZ draws it there', () => {
  // The list gets further objects below, before anything is positioned.
  const { listePr: list } = everything()
  // A side of the detail cuts some at one end, some at both, and some are not in it.
  const corners = points(list).slice(0, 3)
  // Three points give six ordered pairs, so there are six segments and six half-lines, one in each
  // direction: where a window cuts one at its start, it cuts the opposite one at its end.
  for (const a of corners)
    for (const b of corners.filter(point => point !== a)) {
      list.add(create(CSegment, list, { point1: a, point2: b }))
      list.add(create(CDemiDroiteOA, list, { o: a, a: b }))
    }
  // On large paper this is far from the corner, and small.
  const o = create(CMilieu, list, { point1: corners[0], point2: corners[1] })
  // The midpoint joins the list before the circle that has it as centre.
  list.add(o)
  list.add(create(CCercleOR, list, { o, r: new CValeur(list, 30), inPixels: true }))
  list.positionneFull(false, dimf)
  expect(misplaced(list)).toEqual([])
  // What is seen in the full window is kept now, because positioning for the detail changes the
  // same objects.
  const whole = shown(list).map(object => ({ object, seen: inPage(object) }))
  list.positionneFull(false, detail.window)
  expect(misplaced(list, detail)).toEqual([])
  // An object must look the same in the detail as in the whole. Only `inside` is compared, since a
  // half-plane is outlined along the sides of its window and these differ.
  const changed = whole.filter(({ object, seen }) => difference(seen, inPage(object), inside))
  expect(changed.map(({ object }) => object.className)).toEqual([])
})

test('everything has its colour, and lines their width, in TikZ too', () => {
  const { listePr: list } = everything()
  list.positionneFull(false, dimf)
  // What a locus copies still has another colour when its turn comes; a double has that of its object.
  const isDouble = (object: CElementGraphique) => object instanceof CObjetDuplique
  // Splits the shown objects in two with one filter, the doubles first.
  const [doubles, others] = [true, false].map(is => shown(list).filter(one => isDouble(one) === is))
  // Going backwards recolours a locus before the object that it copies, so a colour taken from
  // there by mistake would show. The doubles wait until their objects have the new colour.
  for (const object of [...others.toReversed(), ...doubles]) {
    object.donneCouleur(new RgbaColor(1, 2, 3))
    if (object instanceof CElementLigne) object.style = new StrokeStyle(list, 0, 5)
    // Colour and style are set on the object, which is then updated and positioned again before it
    // is drawn.
    object.metAJour()
    object.positionne(false, dimf)
    svg.replaceChildren(object.createg(svg, RgbaColor.white))
    const looks = shapesIn(svg).map(({ style }) => style)
    const colours = looks.flatMap(({ stroke, fill }) => [stroke, fill])
    // An empty value is a colour that the shape doesn't set, and "none" one that it goes without;
    // anything else must be the new colour.
    const wrong = colours.filter(colour => !['rgb(1, 2, 3)', 'none', ''].includes(colour))
    // An object may have no such command at all, hence the empty list.
    const commands = tikz(object, sheet).match(/\\(draw|fill).*/g) ?? []
    // Letters stand for digits there.
    const different = commands.filter(command => !command.includes('hihjhk'))
    // The class name stands on both sides, so the difference shown on failure says whose colour is
    // wrong.
    expect([object.className, ...wrong, ...different]).toEqual([object.className])
    // Width is asked of lines only, and only of those that have a shape to draw.
    if (!(object instanceof CElementLigne) || looks.length === 0) continue
    expect(looks.map(({ strokeWidth }) => strokeWidth)).toContain('5')
    // A width of 5 in the page is 2 on this sheet, and the bracket makes it the last option.
    expect(commands[0]).toContain('line width = 2]')
  }
})

test('texts have the frame and the background that they are given, in TikZ too', () => {
  const { listePr: list } = everything()
  list.positionneFull(false, dimf)
  const [ink, paper] = ['rgb(1, 2, 3)', 'rgb(4, 5, 6)']
  // Letters stand for digits there.
  const colours = new Map([
    ['hihjhk', ink],
    ['hlhmhn', paper],
  ])
  // Each text is tried twice: filled without a frame, then framed without a filling. So a filling
  // taken for a frame, or the reverse, can't pass.
  for (const text of list.col.filter(isInPicture).filter(one => one instanceof CAffLiePt))
    for (const [effacementFond, encadrement, ...wanted] of [
      [true, FrameStyle.Sans, paper, 'none'],
      [false, FrameStyle.Simple, 'none', ink],
    ] as const) {
      text.donneCouleur(new RgbaColor(1, 2, 3))
      // The colour of the background is set in both cases; in the second it must not appear.
      Object.assign(text, { effacementFond, encadrement, couleurFond: new RgbaColor(4, 5, 6) })
      svg.replaceChildren(text.createg(svg, RgbaColor.white))
      // A pair is filling first, then outline, in the order of `wanted`.
      const boxes = [...svg.querySelectorAll('rect')].map(({ style }) => [style.fill, style.stroke])
      const nodes = tikz(text, sheet).match(/\\node.*/g) ?? []
      // The same pair is read from the options of a TikZ node, where an option that is absent
      // counts as "none".
      const options = nodes.map(node =>
        [/fill=(\w+)/, /draw=(\w+)/].map(one => colours.get(one.exec(node)?.[1] ?? '') ?? 'none'),
      )
      const different = [...boxes, ...options].filter(found => found.join() !== wanted.join())
      expect([text.className, ...different]).toEqual([text.className])
      // The letters themselves have the ink colour too, written as an option between commas.
      expect(nodes.filter(node => !node.includes(',hihjhk,'))).toEqual([])
    }
})

test('bold letters go on until others are asked for, in the next line and in TikZ too', () => {
  const r = new Recipe()
  // #G starts bold letters and #N ends them; here the bold stretch runs over a line break.
  const text = r.add(CCommentaire, { chaineCommentaire: 'a#Gb\nc#Nd\ne' })
  r.list.positionneFull(false, dimf)
  const letters = text.createg(svg, RgbaColor.white).querySelectorAll('tspan')
  const isBold = [...letters].map(({ textContent, style }) => textContent + style.fontWeight)
  // The text of a piece is followed by its weight, so "bbold" is a bold b, and "a" has no weight
  // of its own.
  expect(isBold).toEqual(['a', 'bbold', 'cbold', 'd', 'e'])
  // In TikZ the bold group is closed before the line break and opened again after it.
  expect(tikz(text, sheet)).toContain('{a\\textbf{b}\\\\{}\\textbf{c}d\\\\{}e}')
})

test('a copy in a locus is where its object was, whatever becomes of that', () => {
  const { listePr: list } = everything()
  list.positionneFull(false, dimf)
  // Joins the drawing in the page, the TikZ code and the distance from a fixed place, so that one
  // comparison covers what is seen and what the pointer finds.
  const drawn = (object: CElementGraphique) => {
    const distance = object.distancePoint(300, 200, false, 1000)
    return [object.createg(svg, RgbaColor.white).outerHTML, tikz(object, sheet), distance].join()
  }
  const { NSurface, NTtObjPourLieu } = ObjectNatures
  // Only what a locus can copy and surfaces are tried.
  const objects = shown(list).filter(
    object => object.estDeNature(NTtObjPourLieu) || object.estDeNature(NSurface),
  )
  const copies = objects.map(object => {
    // The order matters: the clone is brought up to date first, then takes over the state of its
    // original with `setClone`. What the original looks like is noted at the same moment.
    const copy = object.creeClone()
    copy.metAJour()
    copy.setClone(object)
    return { copy, before: drawn(object) }
  })
  // A function, because it is asked twice: right after copying and once the originals have moved.
  const different = () =>
    copies.filter(({ copy, before }) => drawn(copy) !== before).map(({ copy }) => copy.className)
  expect(different()).toEqual([])
  // The copies are not in the list, so this moves the originals alone. A copy that still looked at
  // its original would now differ.
  list.translateDe(7, 11)
  list.positionneFull(false, dimf)
  expect(different()).toEqual([])
})

test('what waits to be drawn is drawn as it was when its turn comes', () => {
  const { listePr: list } = everything()
  list.positionneFull(false, dimf)
  // Each drawing has hatchings of its own.
  const written = (drawing: SVGElement | null) => drawing?.outerHTML.replace(/hatch\d+/g, 'hatch')
  // `description` returns a function that draws later; what it needs must be taken now, while the
  // object is in this place.
  const kept = shown(list).map(object => {
    const before = written(object.createg(svg, RgbaColor.white))
    return { object, before, draw: object.description(svg, RgbaColor.white) }
  })
  // Moves everything between the request and the drawing.
  list.translateDe(7, 11)
  list.positionneFull(false, dimf)
  // Now the waiting functions draw, and the result is compared with the markup from before the
  // move.
  const different = kept.filter(({ object, before, draw }) => {
    const later = new Drawing()
    draw(later)
    // The whole markup is compared, so the setting for the pointer has to be put on this drawing
    // as well.
    later.setPointerEvents(object.pointerevents)
    return written(later.root) !== before
  })
  expect(different.map(({ object }) => object.className)).toEqual([])
})

test('a surface covers what it is to fill', () => {
  const r = new Recipe()
  const hidden = { masque: true }
  // Hidden points, since only the surfaces matter. O is the centre, A lies 100 to the right and B
  // 100 above it, as y grows downwards.
  const [o, a, b] = [
    r.point(300, 200, hidden),
    r.point(400, 200, hidden),
    r.point(300, 100, hidden),
  ]
  const [c, d] = [r.point(400, 300, hidden), r.point(300, 300, hidden)]
  // The triangle OAB, what its arc adds to it, and places below, beyond and behind them.
  const places = {
    triangle: [340, 160],
    bow: [365, 135],
    below: [340, 240],
    beyond: [380, 120],
    behind: [240, 260],
  }
  // The radius is 100. The place in the triangle is 40 across and 40 up, and 80 is less than 100.
  // For the bow 65 + 65 is more than 100, yet its distance of about 92 is within the circle;
  // "beyond" is at about 113.
  const quarter = { o, a, pointFinArc: b }
  // The short arc, the long one, the direct one, the indirect one and a full turn. The lists below
  // keep this order.
  const arcs = [
    r.add(CArcDeCercle, quarter),
    r.add(CGrandArcDeCercle, quarter),
    r.add(CArcDeCercleDirect, quarter),
    r.add(CArcDeCercleIndirect, quarter),
    r.add(CArcDeCercleDirect, { o, a, angleAuCentre: r.angle('360') }),
  ]
  // A point halfway along the short arc, which will trace it.
  const moving = r.add(CPointLieCercle, { cercleLie: arcs[0], abscisse: 0.5, masque: true })
  const along = r.onLine(r.segment(c, d), 0.5, hidden)
  // Each locus has its moving point trace itself, so the first is the quarter arc and the second
  // the segment from C to D.
  const [bord, deuxiemeLieu] = [moving, along].map(point =>
    r.add(CLieuDePoints, { pointATracer: point, pointLieGenerateur: point }),
  )
  const line = r.add(CDroiteAB, { a, b })
  // The expected list below follows this order. The two half-planes have the same edge: one is
  // chosen by O, the other by a point across the line AB.
  const surfaces = [
    ...arcs.map(arc => r.add(CSurfaceSecteurCirculaire, { bord: arc })),
    ...arcs.map(arc => r.add(CSurfaceArc, { bord: arc })),
    r.add(CSurfaceDisque, { bord: r.add(CCercleOA, { o, a }) }),
    r.add(CSurfacePolygone, { bord: r.polygon(o, a, b) }),
    ...[o, r.point(399, 101, hidden)].map(pointDemiPlan =>
      r.add(CDemiPlan, { bord: line, pointDemiPlan }),
    ),
    r.add(CSurfaceLieu, { bord }),
    r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu }),
    r.add(CSurfaceLieuDeuxPoints, { bord, point1: c, point2: d }),
    r.add(CSurfaceLieuDroite, { bord, droiteAssociee: r.add(CDroiteAB, { a: c, b: d }) }),
  ]
  r.list.positionneFull(false, dimf)
  const covered = surfaces.map(surface => {
    const { covers } = inPage(surface)
    // Asks for each place whether the drawn surface covers it, and keeps the names of those that
    // it does.
    const found = Object.entries(places).filter(([, [x, y]]) => covers({ x, y }))
    return [surface.className, ...found.map(([name]) => name)].join(' ')
  })
  // The direct arc matches the short one and the indirect the long one, since B is a quarter turn
  // counterclockwise from A. The area between the long arc and its chord takes in the triangle but
  // not the bow. A locus alone is closed by its chord and covers the bow; closed by C and D it
  // reaches "below".
  expect(covered).toEqual([
    'CSurfaceSecteurCirculaire triangle bow',
    'CSurfaceSecteurCirculaire below behind',
    'CSurfaceSecteurCirculaire triangle bow',
    'CSurfaceSecteurCirculaire below behind',
    'CSurfaceSecteurCirculaire triangle bow below behind',
    'CSurfaceArc bow',
    'CSurfaceArc triangle below behind',
    'CSurfaceArc bow',
    'CSurfaceArc triangle below behind',
    'CSurfaceArc triangle bow below behind',
    'CSurfaceDisque triangle bow below behind',
    'CSurfacePolygone triangle',
    'CDemiPlan triangle below behind',
    'CDemiPlan bow beyond',
    'CSurfaceLieu bow',
    'CSurfaceDeuxLieux triangle bow below',
    'CSurfaceLieuDeuxPoints triangle bow below',
    'CSurfaceLieuDroite triangle bow below',
  ])
  // Guards the table above: a class of surfaces that is registered for display but not tried here
  // makes the test fail.
  const tried = new Set(surfaces.map(({ className }) => className))
  const kinds = displayClasses.filter(({ prototype }) => prototype instanceof CSurface)
  // A new one wants a line above.
  expect(kinds.filter(({ className }) => !tried.has(className))).toEqual([])
  // Nothing is left where they were.
  r.list.translateDe(-40, 20)
  // The move takes effect once the list is positioned again.
  r.list.positionneFull(false, dimf)
  expect(misplaced(r.list)).toEqual([])
})

/** The names of styles, for those that are numbers. */
const styles = (all: object): readonly (readonly [string, number])[] =>
  Object.entries(all).filter(([, value]) => typeof value === 'number')

/**
 * Directions of straight strokes, in degrees from a slope, their middle, and how many don't cross what they mark
 * in their own. Two on one place are one.
 */
function strokes(drawing: SVGElement, slope: number, marked: CElementGraphique) {
  // Each line becomes its four numbers: x and y of one end, then of the other.
  const lines = [...drawing.querySelectorAll('line')].map(line =>
    ['x1', 'y1', 'x2', 'y2'].map(name => Number(line.getAttribute(name))),
  )
  // Rounded ends serve as key of the map, so two lines on one place count once.
  const apart = [...new Map(lines.map(ends => [`${ends.map(Math.round)}`, ends])).values()]
  // The turn is taken from the slope and reduced modulo 180, so it doesn't matter which end comes
  // first. On a slope of 37 degrees, a stroke at -53 gives -53 - 37 + 360 = 270, hence 90: it
  // stands upright.
  const directions = apart.map(([x1, y1, x2, y2]) => {
    const angle = (Math.atan2(y2 - y1, x2 - x1) * 180) / Math.PI
    return Math.round(angle - slope + 360) % 180
  })
  // The mean of both ends over the lines. Without a line this is 0 / 0, so the middle is NaN,
  // which the test below expects of marks without strokes.
  const mean = (k: number) =>
    Math.round(lines.reduce((sum, ends) => sum + ends[k] + ends[k + 2], 0) / 2 / lines.length)
  // A stroke is astray if its middle is more than 0.5 from what is marked.
  const astray = apart.filter(
    ([x1, y1, x2, y2]) => marked.distancePoint((x1 + x2) / 2, (y1 + y2) / 2, true, 9) > 0.5,
  )
  const middle = [mean(0), mean(1)]
  // Sorted by number: as text 135 would come before 45.
  return { directions: directions.sort((a, b) => a - b), middle, astray: astray.length }
}

test('marks have the strokes that they are named after, across the middle of what they mark', () => {
  const r = new Recipe()
  // The angle opens downwards and is the same on both sides of the vertical through O.
  const [o, a, b] = [r.point(100, 100), r.point(180, 160), r.point(20, 160)]
  const segmentAssocie = r.segment(o, a)
  // The segment goes 80 across and 60 down, about 37 degrees, and its middle is (140, 130).
  const onSegment = { slope: (Math.atan2(60, 80) * 180) / Math.PI, middle: [140, 130] }
  // Below O the arc is level.
  const onArc = { slope: 0, middle: [100, 140] }
  // The rows come from the lists of styles, so a new style is tested without a change here. Among
  // the angle marks only powers of two stay: 4 has the logarithm 2, while 6 has about 2.58 and is
  // left out, as is 0.
  const rows = [
    ...styles(SegmentMarkKinds).map(([name, motif]) => {
      return { name, mark: r.add(CMarqueSegment, { motif, segmentAssocie }), ...onSegment }
    }),
    ...styles(MarkStyles)
      // Others stand for several.
      .filter(([, style]) => Number.isInteger(Math.log2(style)))
      .map(([name, styleMarque]) => {
        // A filling at a quarter of full opacity can be told from one that ignores the colour's
        // own opacity.
        const couleur = new RgbaColor(0, 0, 0, 0.25)
        const mark = r.add(CMarqueAngleGeometrique, { a, o, b, styleMarque, couleur, rayon: 40 })
        return { name, mark, ...onArc }
      }),
  ]
  r.list.positionneFull(false, dimf)
  for (const { name, mark, slope, middle } of rows) {
    const drawing = mark.createg(svg, RgbaColor.white)
    // The name of the style tells how many strokes to expect; with neither a word nor a digit for
    // it, one.
    const count = /Double|2/.test(name) ? 2 : /Triple|3/.test(name) ? 3 : 1
    // A cross has two slanting strokes, other marks have strokes at right angles to what they
    // mark.
    const directions = name.includes('Croix') ? [45, 135] : Array(count).fill(90)
    // Marks on a segment have strokes in every style, those of angles only if the name says so.
    const hasStrokes = mark instanceof CMarqueSegment || /Trait|Croix/.test(name)
    const wanted = hasStrokes
      ? { directions, middle }
      : { directions: [], middle: [Number.NaN, Number.NaN] }
    // In an angle the strokes cross the arc, which is the mark itself.
    const marked = mark instanceof CMarqueSegment ? segmentAssocie : mark
    expect({ name, ...strokes(drawing, slope, marked) }).toEqual({ name, ...wanted, astray: 0 })
    // (100, 120) is halfway between O and the arc, so it is covered only when the sector is
    // filled. Otherwise this is false, as is the expected value beside it.
    const opacity =
      look(drawing).covers({ x: 100, y: 120 }) && shapesIn(drawing)[0].style.fillOpacity
    expect([name, opacity]).toEqual([name, name.includes('Pleine') && '0.25'])
  }
  expect(misplaced(r.list)).toEqual([])
})

test('arrows end where they lead, with the head that they are named after', () => {
  const r = new Recipe()
  // OB is 30 across and 40 up, so its length is 50. With a radius of 50 the arcs of the marks end
  // at B, just where the vector does.
  const [o, a, b] = [r.point(100, 100), r.point(150, 100), r.point(130, 60)]
  const turning = [CMarqueAngleOriente, CMarqueAngleOrienteDirecte, CMarqueAngleOrienteIndirecte]
  // Each head is tried on a vector and on the three kinds of oriented mark.
  const arrows = styles(ArrowStyles).flatMap(([name, motifFleche]) =>
    [
      r.add(CVecteur, { point1: o, point2: b, motifFleche }),
      ...turning.map(type => r.add(type, { a, o, b, rayon: 50, motifFleche })),
    ].map(arrow => ({ name, arrow })),
  )
  // Straight above O, so that it makes a right angle with A.
  const above = r.point(100, 50)
  // Both orders of the points, because the direction decides which marks go the short way round.
  const rightAngles = [
    ...turning.map(type => r.add(type, { a, o, b: above, rayon: 50 })),
    ...turning.map(type => r.add(type, { a: above, o, b: a, rayon: 50 })),
  ]
  r.list.positionneFull(false, dimf)
  for (const { name, arrow } of arrows) {
    const parts = [...arrow.createg(svg, RgbaColor.white).children] as SVGElement[]
    // The last two parts of the drawing are the shaft and then its head.
    const [shaft, head] = parts.slice(-2).map(look)
    // A head is long if some place of it is more than 6.5 from the tip. It must also touch the
    // tip, and keep within 5 of the shaft, which one turned the wrong way at B would not.
    const found = {
      name,
      isFull: parts[parts.length - 1].style.fill !== 'none',
      isFullInTikz: tikz(arrow, sheet).includes('\\filldraw'),
      isLong: head.places.some(at => gap(at, [b]) > 6.5),
      isAtEnd: gap(b, head.places) < 1.5,
      liesOnShaft: head.places.every(at => gap(at, shaft.places) < 5),
    }
    // The name of the style says whether its head is filled and whether it is long.
    const [isFull, isLong] = ['Pleine', 'Longue'].map(word => name.includes(word))
    const wanted = { name, isFull, isFullInTikz: isFull, isLong, isAtEnd: true, liesOnShaft: true }
    expect(found).toEqual(wanted)
  }
  // The long way round has no square.
  const haveCorner = rightAngles.map(mark => gap({ x: 150, y: 50 }, inPage(mark).places) < 2)
  // (150, 50) is the corner of a square of side 50 at O. From A to the point above is a quarter
  // turn counterclockwise, so the indirect mark goes the long way; with the points exchanged it is
  // the direct one.
  expect(haveCorner).toEqual([true, true, false, true, false, true])
  expect(misplaced(r.list)).toEqual([])
})

test('fillings, dashes and points look as they are named, in TikZ too', () => {
  const r = new Recipe()
  const bord = r.polygon(r.point(100, 100), r.point(200, 100), r.point(100, 200))
  // Again a quarter of full opacity, to see which styles keep it.
  const couleur = new RgbaColor(0, 0, 0, 0.25)
  // By the numbers that figures store; degrees from the right, counterclockwise
  for (const [styleRemplissage, angle, opacity, words] of [
    [0, 90, 0.25, 'pattern = vertical lines'],
    [1, 0, 0.25, 'pattern = horizontal lines'],
    [2, 45, 0.25, 'pattern = north east lines'],
    [3, 135, 0.25, 'pattern = north west lines'],
    [4, null, 1, 'color = black'],
    [5, null, 0.25, 'color = black'],
  ] as const) {
    // Surfaces pile up in the list, but only the new one is put into the page.
    const surface = r.add(CSurfacePolygone, { bord, couleur, styleRemplissage })
    r.list.positionneFull(false, dimf)
    svg.replaceChildren(surface.createg(svg, RgbaColor.white))
    // Null where the filling has no pattern, as with the last two styles.
    const hatching = svg.querySelector<SVGPathElement>('pattern path')
    // Two places a little apart on the hatching give its direction; the default only serves where
    // there is none.
    const [p, q] = [0, 1].map(length => hatching?.getPointAtLength(length) ?? { x: 0, y: 0 })
    // The difference in y is reversed because y grows downwards in the page. Adding 180 before the
    // remainder makes both directions of a line the same. Without hatching the result stays null.
    const found =
      hatching && Math.round((Math.atan2(p.y - q.y, q.x - p.x) * 180) / Math.PI + 180) % 180
    // Style 4 is fully opaque although the colour is not; the others have the opacity of the
    // colour.
    expect([words, found, shapesIn(svg)[0].style.fillOpacity]).toEqual([words, angle, `${opacity}`])
    expect(tikz(surface, sheet)).toMatch(new RegExp(`${words}.*opacity = ${opacity}]`))
  }
  for (const [style, name] of [
    [StrokeStyle.styleTraitContinu, ''],
    [StrokeStyle.styleTraitPointille, '.'],
    [StrokeStyle.styleTraitTrait, '-'],
    [StrokeStyle.styleTraitPointPoint, '-..'],
    [StrokeStyle.styleTraitPointPointPoint, '-...'],
    [StrokeStyle.styleTraitTraitLongTrait, '--'],
  ] as const) {
    bord.style = r.style(style)
    // The outline of the polygon now serves to try the kinds of line.
    const { strokeDasharray } = bord.createg(svg, RgbaColor.white).style
    // Dashes and gaps take turns in the list, so the even places are the dashes.
    const inPage = strokeDasharray.match(/\d+/g)?.filter((_, k) => k % 2 === 0) ?? []
    // The two named patterns are rewritten as lengths, so that one expression reads them like
    // those written out.
    const commands = tikz(bord, sheet).replace('dotted', 'on 1pt').replace('dashed', 'on 3pt')
    // Lengths on paper are multiplied by 3 to be judged by the same limit as in the page: "dotted"
    // gives 3, a dot, and "dashed" 9, a dash.
    const written = [...commands.matchAll(/on ([\d.]+)pt/g)].map(([, points]) => 3 * Number(points))
    // A length above 4 counts as a dash, a shorter one as a dot.
    const signs = [inPage, written].map(lengths =>
      lengths.map(length => (Number(length) > 4 ? '-' : '.')).join(''),
    )
    // A continuous line has no lengths and gives an empty name on both sides.
    expect(signs).toEqual([name, name])
  }
  // What is the same all along the outline, by the distances from the middle across and up, and how much.
  const outlines = {
    pave: [Math.max, 2],
    losange: [(x, y) => x + y, 3],
    croix: [Math.min, 0],
    multi: [(x, y) => x - y, 0],
    grandMult: [(x, y) => x - y, 0],
    pixel: [Math.hypot, 0.5],
    petitRond: [Math.hypot, 1.5],
    rond: [Math.hypot, 2.5],
    grandRond: [Math.hypot, 3.5],
  } satisfies Partial<Record<keyof typeof PointMotifs, [(x: number, y: number) => number, number]>>
  // A point's outline is checked by its law: for `pave` the larger distance is 2, so (302, 201)
  // fits, with 2 across and 1 up. The round ones have a constant distance from the middle.
  for (const [name, [law, size]] of Object.entries(outlines)) {
    const point = r.point(300, 200, { motif: PointMotifs[name as keyof typeof outlines] })
    r.list.positionneFull(false, dimf)
    const drawings = [inPage(point), inTikz(point)]
    // The factor of the list enlarges the drawing; it is set back at once, because the list is
    // shared by the points still to come.
    r.list.coefMult = 3
    const enlarged = inPage(point)
    r.list.coefMult = 1
    for (const { places } of [...drawings, enlarged]) {
      // Absolute distances fold the four quarters of the outline into one.
      const found = places.map(({ x, y }) => law(Math.abs(x - 300), Math.abs(y - 200)))
      // The enlarged drawing must be three times the size; it is known by its own array of places.
      const wanted = places === enlarged.places ? 3 * size : size
      // A place may be 0.7 off; those further away are listed after the name.
      expect([name, ...found.filter(value => Math.abs(value - wanted) > 0.7)]).toEqual([name])
    }
  }
})

test('lines, curves, copies, graphs and grids go where their numbers say', () => {
  const r = new Recipe()
  const hidden = { masque: true }
  // The frame has its origin at (100, 290), with 40 pixels to the unit across and 20 up.
  const o = r.point(100, 290, hidden)
  const i = r.point(140, 290, hidden)
  const j = r.point(100, 270, hidden)
  const rep = r.add(CRepere, { o, i, j })
  // Turns coordinates of the frame into a path in pixels: (3, 2) becomes 100 + 120 = 220 and 290 -
  // 40 = 250.
  const line = (...places: readonly (readonly [x: number, y: number])[]) =>
    `M${places.map(([x, y]) => `${100 + 40 * x} ${290 - 20 * y}`).join('L')}`
  const d = r.add(CDroiteAB, { a: o, b: i, masque: true })
  // Perpendicular to the axis at x = 3, for the right-angle mark.
  const perp = r.add(CDroitePerpendiculaire, { a: r.at(rep, '3', '2'), d })
  const elementDuplique = r.add(CLigneBrisee, { colPoints: [o, i, j] })
  // A row is an object and the path that it must match. The mark of size 20 is half a unit wide
  // and one unit high, as the units differ, which gives 3.5 and -1 in its path.
  const rows: [CElementGraphique, string][] = [
    [elementDuplique, line([0, 0], [1, 0], [0, 1])],
    [r.add(CObjetDuplique, { elementDuplique }), line([0, 0], [1, 0], [0, 1])],
    [r.polygon(o, i, j), line([0, 0], [1, 0], [0, 1], [0, 0])],
    [r.add(CMarqueAngleDroit, { perp, rayon: 20 }), line([3.5, 0], [3.5, -1], [3, -1])],
  ]

  // y = x²/2 for x from 0 to 4, by a variable and by a point on a segment; and its whole numbers.
  const onCurve = (x: number) => [x, (x * x) / 2] as const
  // 401 places, a hundredth of a unit apart, so close that the path passes for the curve.
  const curve = line(...Array.from({ length: 401 }, (_, k) => onCurve(k / 100)))
  // A dot is written as a stroke one pixel long.
  const dots = [0, 1, 2, 3, 4].map(x => `${line(onCurve(x))}h1`).join('')
  // Starts at 1, because at 0 the foot and the point of the curve are the same and the segment has
  // no length.
  const heights = [1, 2, 3, 4].map(x => line([x, 0], onCurve(x))).join('')
  const variableGeneratrice = r.add(CVariableBornee, {
    nomCalcul: 't',
    valeurMini: 0,
    valeurMaxi: 4,
  })
  // The axis ends at 4, so the point on it runs through the same numbers as the variable t.
  const axis = r.add(CSegment, { point1: o, point2: r.at(rep, '4', '0'), masque: true })
  const pointLieGenerateur = r.onLine(axis, 0.5)
  // Measures the moving point under the names x and y, which the formulas of `byPoint` need; so
  // this comes before them.
  r.coordinates(rep, pointLieGenerateur, 'x', 'y')
  // Five traces over 0 to 4 fall on the whole numbers. One class wants a plain number, the other a
  // value of the figure.
  const [nombreDePoints, nombreTraces] = [5, r.value('5')]
  const byVariable = { variableGeneratrice, pointATracer: r.at(rep, 't', 't^2/2') }
  const byPoint = { pointLieGenerateur, pointATracer: r.at(rep, 'x', 'x^2/2') }
  // A segment from the axis up to the traced point, the object whose copies make up the locus.
  const height = (foot: CPt, { pointATracer }: { pointATracer: CPt }) => {
    return { elementAssocie: r.segment(foot, pointATracer), nombreTraces }
  }
  // Each kind of locus is made by the variable and by the linked point, and both must give the
  // same path.
  rows.push(
    [r.add(CLieuParVariable, { ...byVariable, nombreDePoints: 100 }), curve],
    [r.add(CLieuDePoints, { ...byPoint, nombreDePoints: 100 }), curve],
    [r.add(CLieuDiscretParVariable, { ...byVariable, nombreDePoints }), dots],
    [r.add(CLieuDiscretParPointLie, { ...byPoint, nombreDePoints }), dots],
    [
      r.add(CLieuObjetParVariable, {
        variableGeneratrice,
        ...height(r.at(rep, 't', '0'), byVariable),
      }),
      heights,
    ],
    [
      r.add(CLieuObjetParPtLie, { pointLieGenerateur, ...height(pointLieGenerateur, byPoint) }),
      heights,
    ],
  )

  // 0, 2, 3, 3.5; and the corners of a square
  const nombreTermes = r.value('4')
  // From 0 this function gives 2, then 3, then 3.5, each half the one before plus 2.
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x/2+2' })
  // Multiplying by i is a quarter turn: 0 gives 1, then 1+i, then i, which are the corners of the
  // unit square.
  const g = r.add(CFoncComplexe, { nomCalcul: 'g', chaineCalcul: 'i*z+1', nomsVariables: 'z' })
  const u = r.add(CSuiteRec, { nomCalcul: 'u', fonctionAssociee: f, nombreTermes })
  const w = r.add(CSuiteRecComplexe, { nomCalcul: 'w', fonctionAssociee: g, nombreTermes })
  const real = { suiteAssociee: u, repereAssocie: rep }
  const complex = { suiteAssociee: w, repereAssocie: rep, motif: PointMotifs.pixel }
  // The steps go level to the line y = x and then up to the next term: from (0, 2) to (2, 2), up
  // to (2, 3), and so on.
  const steps = line([0, 2], [2, 2], [2, 3], [3, 3], [3, 3.5], [3.5, 3.5])
  // With the option set, uprights also lead from the axis at each term to the steps.
  const feet = [
    line([0, 0], [0, 2]),
    line([2, 0], [2, 3]),
    line([3, 0], [3, 3.5]),
    line([3.5, 0], [3.5, 3.5]),
  ]
  // Each corner is a path of its own, so that it can be drawn as a single dot or left to the
  // joined line.
  const corners = [line([0, 0]), line([1, 0]), line([1, 1]), line([0, 1])]
  rows.push(
    [r.add(CGrapheSuiteRec, real), steps],
    [r.add(CGrapheSuiteRec, { ...real, traitsDeRappelSurAbscisses: true }), steps + feet.join('')],
    [r.add(CGrapheSuiteRecComplexe, complex), corners.map(corner => `${corner}h1`).join('')],
    [
      r.add(CGrapheSuiteRecComplexe, { ...complex, pointsRelies: true }),
      line([0, 0], [1, 0], [1, 1], [0, 1]),
    ],
  )

  // The grid leaves its axes to others.
  const across = Array.from({ length: 15 }, (_, k) => 20 + 40 * k)
  // From 10 to 390 in steps of 20, with the axis at 290.
  const up = Array.from({ length: 20 }, (_, k) => 10 + 20 * k)
  // The line through the origin is left out, here at 100 and below at 290.
  const upright = across.filter(x => x !== 100).map(x => `M${x} 0V400`)
  const level = up.filter(y => y !== 290).map(y => `M0 ${y}H600`)
  // `quadrillageHorizontal` gives the upright lines, spaced along the horizontal axis, and
  // `quadrillageVertical` the level ones. The dots stand on the axes too.
  rows.push(
    [r.add(CRepere, { o, i, j, quadrillageHorizontal: true }), upright.join('')],
    [r.add(CRepere, { o, i, j, quadrillageVertical: true }), level.join('')],
    [
      r.add(CRepere, { o, i, j, pointilles: true }),
      across.flatMap(x => up.map(y => `M${x} ${y}h1`)).join(''),
    ],
  )

  r.list.positionneFull(false, dimf)
  // The expected path is drawn without filling, so that it is compared as a line and not as an
  // area.
  const astray = rows.filter(([object, d]) => {
    return difference(inPage(object), look(createSvgElement('path', { d, style: 'fill:none' })))
  })
  expect(astray.map(([{ className }]) => className)).toEqual([])
  expect(misplaced(r.list)).toEqual([])
})

/** The middle of a text that LaTeX sets beside a place, in pixels, if it takes as much room there. */
function middleInTikz(
  node: string,
  width: number,
  height: number,
): readonly [x: number, y: number] {
  // Reads the two coordinates after "at". A minus sign may stand apart from its digits, and
  // `Number` would not take that.
  const [, left, up] = /at \(([^,]*),([^)]*)\)/.exec(node.replace(/- /g, '-')) as RegExpExecArray
  // A node that isn't turned has no such option and gets 0.
  const angle = (Number(/rotate=([\d.]+)/.exec(node)?.[1] ?? 0) * Math.PI) / 180
  // Half the size towards the side that the node names, or nothing when it is centred on its
  // place.
  const side = (after: RegExp, before: RegExp) =>
    after.test(node) ? 0.5 : before.test(node) ? -0.5 : 0
  // The comma and the sign before "left" keep `align=left`, which is about lines of text, from
  // being taken for a position.
  const dx = side(/\bright ?,/, /[^=]left ?,/) * width
  const dy = side(/\bbelow\b/, /\babove\b/) * height
  // One unit of the drawing is 10 pixels, and its y goes up from the bottom at 400: (30, 20) is
  // the pixel (300, 200). The offset is turned with the text, counterclockwise, which means up in
  // the page.
  return [
    10 * Number(left) + dx * Math.cos(angle) + dy * Math.sin(angle),
    400 - 10 * Number(up) + dy * Math.cos(angle) - dx * Math.sin(angle),
  ]
}

test('texts and names stand in TikZ where they stand in the page', () => {
  const r = new Recipe()
  // The three alignments both ways make nine texts, and `moved` shifts each from its place.
  const [sides, moved] = [[0, 1, 2], { decX: 60, decY: -50 }]
  const texts = sides.flatMap(alignementHorizontal =>
    sides.map(alignementVertical =>
      r.add(CCommentaire, {
        ...moved,
        xNom: 300,
        yNom: 200,
        alignementHorizontal,
        alignementVertical,
        angText: r.angle('30'),
        chaineCommentaire: 'A text that is wide\nand high\nenough',
      }),
    ),
  )
  const point = r.point(100, 100, { ...moved, nom: 'Point' })
  // The point is hidden but its double is not, so the name must come from the double.
  const elementDuplique = r.point(400, 300, { ...moved, nom: 'Hidden', masque: true })
  const double = r.add(CObjetDuplique, { elementDuplique })
  r.list.positionneFull(false, dimf)
  // What it doubles is hidden.
  expect(shown(r.list)).toContain(double)
  // One drawing takes the name of the point alone, the other what the double draws when its turn
  // comes.
  const [name, later] = [new Drawing(), new Drawing()]
  point.dessineNom(name)
  double.description(svg, RgbaColor.white)(later)
  // Each row sets a drawing in the page beside the TikZ node for the same text.
  const rows: [SVGElement | null, string][] = [
    ...texts.map((text): [SVGElement, string] => [
      text.createg(svg, RgbaColor.white),
      tikz(text, sheet),
    ]),
    [name.root, tikzLabel(point, sheet)],
    [double.createg(svg, RgbaColor.white), tikzLabel(double, sheet)],
    [later.root, tikzLabel(double, sheet)],
  ]
  const apart = rows.map(([drawing, node]) => {
    // The browser can measure the text only while it is in the page.
    svg.replaceChildren(drawing as SVGElement)
    // The group around the text has the turn and the shift.
    const words = svg.querySelector('text')?.parentElement as unknown as SVGGElement
    const { x, y, width, height } = words.getBBox()
    // `getBBox` gives the box before the group is transformed, so its middle is brought into the
    // page by the matrix.
    const middle = new DOMPoint(x + width / 2, y + height / 2).matrixTransform(
      words.getCTM() as DOMMatrix,
    )
    // The size measured in the page is lent to the node, as the room that LaTeX would give the
    // text isn't known here.
    const [left, top] = middleInTikz(node, width, height)
    return Math.hypot(left - middle.x, top - middle.y)
  })
  // Letters and margins differ, more in some fonts than in others.
  expect(apart.filter(distance => distance > 15)).toEqual([])
})
