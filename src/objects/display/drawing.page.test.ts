/*
 * Draws small figures into real SVG elements and checks what the browser holds afterwards: path
 * data, boxes, filled areas, patterns and the number of copies. Figures are built with a Recipe
 * and then displayed either at once through draw or through the asynchronous display functions,
 * which take the SVG element and window size from the document and have to be awaited. The
 * elements must be attached to the page, since boxes and lookups by id depend on it.
 */
import { expect, test } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { detruitDependants } from '../../editing/remove'
import { RgbaColor } from '../../kernel/base/colors'
import { createSvgElement } from '../../kernel/base/dom'
import { displayQueue } from '../../kernel/base/queue'
import { FillStyles } from '../../kernel/base/styles'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { afficheTout, afficheToutForCopy, redessine, update } from '../../kernel/model/listDisplay'
import { Recipe } from '../../player/figures/Recipe'
import { CArcDeCercle } from '../geometry/arcs'
import { CCercleOA } from '../geometry/circles'
import { CRepere } from '../geometry/frame'
import { CDroiteAB } from '../geometry/lines'
import { CPointLieCercle } from '../geometry/linkedPoints'
import { CLieuObjetParVariable } from '../geometry/objectLoci'
import type { CPt } from '../geometry/points'
import { CCommentaire } from '../texts/CCommentaire'
import {
  CMarqueAngleGeometrique,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
} from './angleMarks'
import { CArcDeCercleImage } from './images'
import { CLieuDePoints } from './loci'
import { CSurfaceDeuxLieux } from './locusSurfaces'
import { CSurfacePolygone } from './surfaces'
import { CSymetrieAxiale } from './transformations'

const dimf = new WindowSize(600, 400)

/**
 * Attaches the element before positioning and drawing, and leaves it in the page afterwards, so
 * figures drawn earlier in a test are still there to clash with later ones.
 */
function draw(list: CListeObjets): SVGSVGElement {
  const svg = createSvgElement('svg', { width: 600, height: 400 }) as SVGSVGElement
  document.body.append(svg)
  list.positionne(false, dimf)
  afficheToutForCopy(list, svg, RgbaColor.white)
  return svg
}

/** Path data with its numbers rounded. */
const paths = (element: Element | null) =>
  [...(element?.querySelectorAll('path') ?? [])].map(path =>
    (path.getAttribute('d') ?? '').replace(
      /-?\d+\.\d+/g,
      n => `${Math.round(Number(n) * 100) / 100}`,
    ),
  )

test('angle marks run from the first side to the second, each its own way', () => {
  const r = new Recipe()
  // The second side is (30, -40) from the vertex and so 50 long; at a radius of 20 the arc ends at
  // (12, -16) from it, which is 212,84 in the rows below.
  const [o, a, b] = [r.point(200, 100), r.point(250, 100), r.point(230, 60)]
  const [behind, atVertex] = [r.point(150, 100), r.point(200, 100)]
  const rows = [
    [CMarqueAngleGeometrique, a, b, 'M 220 100A20,20 0 0 0 212,84'],
    [CMarqueAngleGeometrique, b, a, 'M 212 84A20,20 0 0 1 220,100'],
    [CMarqueAngleOrienteDirecte, a, b, 'M 220 100A20,20 0 0 0 212,84'],
    [CMarqueAngleOrienteDirecte, b, a, 'M 212 84A20,20 0 1 0 220,100'],
    [CMarqueAngleOrienteIndirecte, a, b, 'M 220 100A20,20 0 1 1 212,84'],
    // Half a turn goes counterclockwise.
    [CMarqueAngleGeometrique, a, behind, 'M 220 100A20,20 0 0 0 180,100'],
    [CMarqueAngleGeometrique, behind, a, 'M 180 100A20,20 0 0 0 220,100'],
    [CMarqueAngleGeometrique, b, atVertex, undefined],
    [CMarqueAngleGeometrique, atVertex, b, undefined],
    [CMarqueAngleGeometrique, a, r.point(280, 100), undefined],
  ] as const
  const marks = rows.map(([type, first, last]) => r.add(type, { a: first, o, b: last, rayon: 20 }))
  draw(r.list)
  // The first path of a mark is its filling and the second its outline, hence [1]. A mark that
  // doesn't exist has no such path and gives undefined, as with a side point on the vertex or both
  // sides in one direction.
  expect(marks.map(mark => paths(mark.g)[1])).toEqual(rows.map(row => row[3]))
})

test('a half circle is reflected to the other side', () => {
  const r = new Recipe()
  // The arc has its centre at (100, 100) and a radius of 50, and its ends lie level with the
  // centre. Only its direction decides between the upper and the lower half.
  const [o, a, b, c] = [r.point(100, 100), r.point(150, 100), r.point(50, 100), r.point(100, 200)]
  const antecedent = r.add(CArcDeCercle, { o, a, pointFinArc: b })
  const mirror = r.add(CDroiteAB, { a: c, b: r.point(300, 200) })
  const transformation = r.add(CSymetrieAxiale, { axe: mirror })
  const image = r.add(CArcDeCercleImage, { antecedent, transformation })
  draw(r.list)
  const box = (object: typeof image | typeof antecedent) => (object.g as SVGPathElement).getBBox()
  // The upper half starts at y = 50. Mirrored in the line y = 200 its centre goes to y = 300 and
  // it hangs below, so its top is 300; an image that kept the direction would start at 250.
  expect([box(antecedent).y, box(image).y].map(Math.round)).toEqual([50, 300])
})

test('hatchings are those of their own surface, in every figure, copy and trace', () => {
  const r = new Recipe()
  const corners = [r.point(0, 0), r.point(100, 0), r.point(0, 100)]
  const hatched = { bord: r.polygon(...corners), styleRemplissage: FillStyles.haut45 }
  // Two surfaces share one border and differ in colour, so each needs a pattern of its own.
  for (const couleur of [RgbaColor.blue, RgbaColor.black])
    r.add(CSurfacePolygone, { ...hatched, couleur })
  const undone = new CListeObjets()
  r.list.setCopy(undone)
  const other = new CKorvantixDoc('').listePr
  r.list.setCopy(other)
  const surfaces = [r.list, undone, other].flatMap(list => {
    const svg = draw(list)
    // Each surface is also drawn a second time and put in front. As a lookup by id finds the first
    // match in the page, a repeated id would lead some surface to a foreign pattern.
    for (const surface of list.col)
      if (surface instanceof CSurfacePolygone) svg.prepend(surface.createg(svg, RgbaColor.white))
    return [...svg.querySelectorAll<SVGElement>('polyline[style*=url]')]
  })
  // Three lists with two surfaces each, drawn twice: 3 × 2 × 2 = 12.
  expect(surfaces).toHaveLength(12)
  // The fill reads url("#id") with quotes; cutting 5 characters in front and 2 at the end leaves
  // #id, which serves as the selector.
  const patterns = surfaces.map(({ style }) => document.querySelector(style.fill.slice(5, -2)))
  expect(patterns.map(pattern => pattern?.closest('g'))).toEqual(
    surfaces.map(surface => surface.closest('g')),
  )
})

test('a ring has its hole, whichever way round its borders run', () => {
  const r = new Recipe()
  // The outer circle has a radius of 100, the inner one of 40.
  const [o, a] = [r.point(200, 200), r.point(300, 200)]
  const round = (point: CPt) => {
    const circle = r.add(CCercleOA, { o, a: point })
    const traced = r.add(CPointLieCercle, { cercleLie: circle })
    return { traced, circle }
  }
  const outer = round(a)
  const inner = round(r.point(240, 200))
  const axe = r.add(CDroiteAB, { a: o, b: a })
  const locus = (pointATracer: CPt, pointLieGenerateur: CPointLieCercle) =>
    r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, fermeOuNon: true })
  const bord = locus(outer.traced, outer.traced)
  // The reflected point runs round the same inner circle the other way. With a nonzero fill rule
  // borders of one direction would add up and fill the hole, so both directions are tried.
  for (const border of [inner.traced, r.reflected(inner.traced, axe)]) {
    const deuxiemeLieu = locus(border, inner.traced)
    const ring = r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu })
    draw(r.list)
    const shape = ring.g?.querySelector('polyline') as SVGPolylineElement
    // At y = 203 these places are about 3, 30, 70 and 110 from the centre, so only the third lies
    // between the radii 40 and 100.
    const inside = [200, 230, 270, 310].map(x => shape.isPointInFill(new DOMPoint(x, 203)))
    expect(inside).toEqual([false, false, true, false])
  }
})

test('thousands of copies are shown part by part, each once, and then follow together', async () => {
  const r = new Recipe()
  // A range up to 2499 with 2500 traces puts one copy on each whole number, and each copy's text
  // tells which one it is.
  const t = r.add(CVariableBornee, { nomCalcul: 't', valeurMaxi: 2499, valeurPas: 1 })
  const says = { chaineCommentaire: '#Val(t)', pointLie: r.point(100, 100) }
  const locus = r.add(CLieuObjetParVariable, {
    elementAssocie: r.add(CCommentaire, says),
    variableGeneratrice: t,
    nombreTraces: r.value('2500'),
  })
  const svg = createSvgElement('svg', { width: 600, height: 400 })
  document.body.append(svg)
  // afficheTout and update receive the list alone, so the document has to know the element and the
  // window beforehand.
  Object.assign(r.doc, { svg, dimf })
  r.list.positionneFull(false, dimf)
  const shown = () => [...(locus.g?.children ?? [])].map(child => Number(child.textContent))
  const numbers = Array.from({ length: 2500 }, (_, k) => k)
  await afficheTout(r.list)
  // Comparing the whole sequence finds missing, repeated and misplaced copies alike.
  expect(shown()).toEqual(numbers)
  t.valeurMaxi = 4998
  r.list.positionne(false, dimf)
  await update(r.list)
  // The range is twice as long with the same number of traces, so the step is 4998 / 2499 = 2 and
  // copy k shows 2k.
  expect(shown()).toEqual(numbers.map(k => 2 * k))
})

test('all copies are there again when a figure is shown anew', async () => {
  const r = new Recipe()
  const [t, u] = ['t', 'u'].map(nomCalcul => r.add(CVariableBornee, { nomCalcul, valeurMaxi: 9 }))
  // The point depends on both variables, so the inner locus differs for each value of u.
  const end = r.turned(r.point(200, 100), r.turned(r.point(0, 0), r.point(9, 9), 'u'), 't')
  const copies = (elementAssocie: CElementGraphique, variableGeneratrice: typeof t, n: string) =>
    r.add(CLieuObjetParVariable, { elementAssocie, variableGeneratrice, nombreTraces: r.value(n) })
  const locus = copies(copies(end, t, '400'), u, '5')
  const svg = createSvgElement('svg', { width: 600, height: 400 })
  document.body.append(svg)
  Object.assign(r.doc, { svg, dimf })
  r.list.positionneFull(false, dimf)
  const counts: (number | undefined)[] = []
  for (let k = 0; k < 2; k++) {
    // Empties the page element but not the objects, which may still hold what they drew in the
    // first round.
    svg.replaceChildren()
    await afficheTout(r.list)
    counts.push(locus.g?.outerHTML.match(/M/g)?.length)
  }
  // Each copied point adds one M to the path data: 5 copies of a locus of 400 make 2000.
  expect(counts).toEqual([2000, 2000])
})

test('the dots of a grid leave an axis whole, for as long as it can be seen', async () => {
  const r = new Recipe()
  const hidden = { masque: true }
  const [o, i, j] = [r.point(100, 100, hidden), r.point(150, 100, hidden), r.point(100, 50, hidden)]
  const axis = r.add(CDroiteAB, { a: o, b: i })
  const frame = r.add(CRepere, { o, i, j, pointilles: true })
  const svg = createSvgElement('svg', { width: 600, height: 400 })
  document.body.append(svg)
  Object.assign(r.doc, { svg, dimf })
  r.list.positionneFull(false, dimf)
  await afficheTout(r.list)
  // The axis lies at y = 100, and a dot is a horizontal stroke of no length, so this counts the
  // dots that fall on the axis.
  const dotsOnAxis = () => paths(frame.g)[0].match(/ 100h0/g)?.length ?? 0
  const found = [dotsOnAxis()]
  for (const change of [() => axis.cache(), () => axis.montre()]) {
    change()
    // Only the axis is named as changed; the grid of the frame has to follow by itself.
    await redessine(r.list, [axis])
    found.push(dotsOnAxis())
  }
  detruitDependants(r.list, axis)
  // The removal isn't awaited itself, so the count has to wait until the display queue has run
  // dry.
  await displayQueue(r.list.id).idle()
  // No dots while the axis is visible, 12 once it is hidden (600 / 50), none when it is shown
  // again, and 12 after its removal.
  expect([...found, dotsOnAxis()]).toEqual([0, 12, 0, 12])
})
