import { RgbaColor } from '../kernel/base/colors'
import { createSvgElement } from '../kernel/base/dom'
import { type Position, WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isInPicture } from '../kernel/model/listDisplay'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CSurface } from '../objects/display/surfaces'
import { CRepere } from '../objects/geometry/frame'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { Paper } from './tikz/Paper'
import { tikz } from './tikz/shapes'

// For tests: what can be seen of an object, as places that know nothing of its class.

export const dimf = new WindowSize(600, 400)
/** A window on paper, ten pixels to a centimetre. */
export const sheet = new Paper(dimf, 0.1)

/** Drawings are measured in it: it must be in the page. */
export const svg = createSvgElement('svg', { width: dimf.x, height: dimf.y }) as SVGSVGElement

/** Places close to one another along all outlines, and along those that are lines; and what is filled. */
export interface Seen {
  readonly places: readonly Position[]
  readonly lines: readonly Position[]
  covers(at: Position): boolean
}

export const shapesIn = (drawing: SVGElement): readonly SVGGeometryElement[] =>
  [
    ...drawing.querySelectorAll<SVGGeometryElement>('line,path,polyline,polygon,circle,rect'),
  ].filter(shape => shape.closest('pattern') === null)

function placesOn(shape: SVGGeometryElement): readonly Position[] {
  const length = shape.getTotalLength()
  const count = Math.ceil(length / 2) || 1
  // Between its ends, which belong to it or not as they are rounded.
  return Array.from({ length: count }, (_, k) => {
    const { x, y } = shape.getPointAtLength(((k + 0.5) * length) / count)
    return { x, y }
  })
}

/** The outline of a shape, closed where it is filled, in pieces: long paths take very long to be measured. */
function outlineOf(shape: SVGGeometryElement, isFilled: boolean): readonly SVGElement[] {
  const [d, points] = [shape.getAttribute('d'), shape.getAttribute('points')]
  if (points !== null && isFilled) return [createSvgElement('polygon', { points })]
  if (d === null) return [shape]
  // Copies can lie on one another.
  return [...new Set(d.split(/(?=M)/))].map(part =>
    createSvgElement('path', { d: isFilled && !/z$/i.test(part) ? `${part}Z` : part }),
  )
}

export function look(drawing: SVGElement): Seen {
  const place = createSvgElement('g')
  place.append(drawing)
  svg.append(place)
  const shapes = shapesIn(place)
  const filled = shapes.filter(({ style }) => style.fill !== 'none')
  const outlines = shapes.flatMap(shape => {
    const [isLine, isFilled] = [shape.style.stroke !== 'none', filled.includes(shape)]
    if (!isLine && !isFilled) return []
    const pieces = outlineOf(shape, isFilled)
    place.append(...pieces)
    return { isLine, places: pieces.flatMap(piece => placesOn(piece as SVGGeometryElement)) }
  })
  const lines = outlines.filter(({ isLine }) => isLine)
  return {
    places: outlines.flatMap(({ places }) => places),
    lines: (lines.length > 0 ? lines : outlines).flatMap(({ places }) => places),
    covers: ({ x, y }) => filled.some(shape => shape.isPointInFill(new DOMPoint(x, y))),
  }
}

const draw = (object: CElementGraphique) =>
  isInPicture(object) ? object.createg(svg, RgbaColor.white) : createSvgElement('g')

export const inPage = (object: CElementGraphique): Seen => look(draw(object))

/** The way of one TikZ command, which counts in centimetres and from below, as path data. */
function pathOf(way: string, paper: Paper): string {
  const pixels = 1 / Number(paper.length(1))
  let [path, last] = ['', '']
  let at: Position = { x: 0, y: 0 }
  const bow = (centre: Position, from: number, to: number, radius: number) => {
    for (let k = 0; k <= 60; k++) {
      const angle = ((from + ((to - from) * k) / 60) * Math.PI) / 180
      at = { x: centre.x + radius * Math.cos(angle), y: centre.y - radius * Math.sin(angle) }
      path += `${path === '' ? 'M' : 'L'}${at.x} ${at.y}`
    }
  }
  const words = way.replace(/\s/g, '').matchAll(/\(([^()]*)\)|--|cycle|circle|arc|rectangle/g)
  for (const [word, inside = ''] of words) {
    const [first, second, third] = inside.split(/[,:]/).map(Number)
    if (word === 'cycle') path += 'Z'
    else if (last === 'circle') {
      path = ''
      bow(at, 0, 360, pixels * first)
    } else if (last === 'arc') {
      const [radius, angle] = [pixels * third, (first * Math.PI) / 180]
      const centre = { x: at.x - radius * Math.cos(angle), y: at.y + radius * Math.sin(angle) }
      bow(centre, first, second, radius)
    } else if (inside !== '') {
      const { x, y } = at
      at = { x: pixels * first, y: paper.window.y - pixels * second }
      if (last === 'rectangle') path += `H${at.x}V${at.y}H${x}V${y}`
      else path += `${last === '--' ? 'L' : 'M'}${at.x} ${at.y}`
    }
    last = word
  }
  return path
}

export function inTikz(object: CElementGraphique, paper = sheet): Seen {
  const drawing = createSvgElement('g')
  for (const written of new Set(tikz(object, paper).match(/\\(draw|fill)[^;]*/g))) {
    const [, command, way] = /\\(\w+) *(?:\[[^\]]*\])?(.*)/s.exec(written) as RegExpExecArray
    const shape = createSvgElement('path', { d: pathOf(way, paper) })
    shape.style.fill = command === 'draw' ? 'none' : 'black'
    shape.style.stroke = command === 'fill' ? 'none' : 'black'
    drawing.append(shape)
  }
  return look(drawing)
}

/** How far a place is from the nearest of others. */
export function gap({ x, y }: Position, others: readonly Position[]): number {
  let least = Number.POSITIVE_INFINITY
  for (const other of others) least = Math.min(least, (x - other.x) ** 2 + (y - other.y) ** 2)
  return Math.sqrt(least)
}

/** A place in a window where one of two drawings has a line and the other none. */
export function difference(one: Seen, other: Seen, window = dimf): Position | undefined {
  const lacks = (a: Seen, b: Seen) =>
    a.places.find(at => window.dansFenetre(at.x, at.y) && gap(at, b.places) > 2)
  return lacks(one, other) ?? lacks(other, one)
}

/** What a figure shows, but for texts. The base of angle marks has no angle. */
export const shown = (list: CListeObjets): readonly CElementGraphique[] =>
  list.col
    .filter(isInPicture)
    .filter(one => !(one instanceof CAffLiePt) && one.constructor !== CMarqueAngleAncetre)

const everywhere = Array.from({ length: 600 }, (_, k) => ({
  x: 20 * (k % 30) + 3,
  y: 20 * Math.floor(k / 30) + 3,
}))

/** Whether the pointer finds an object at a place exactly if it is seen there. */
function isFoundRightly(object: CElementGraphique, seen: Seen, at: Position): boolean {
  const distance = object.distancePoint(at.x, at.y, true, 8)
  const isFound = distance !== -1 && distance < 8
  const far = gap(at, seen.lines)
  // Surfaces are found at their border, though not at all of it, and know what they cover.
  if (object instanceof CSurface)
    return (
      !(isFound && far > distance + 1) &&
      (far < 1 || object.contient(at.x, at.y) === seen.covers(at))
    )
  // The heads of arrows reach farther than the lines that are found; nobody takes hold of a grid.
  return isFound ? Math.abs(far - distance) < 5 : far > 0.5 || object instanceof CRepere
}

/** Whether the pointer finds a hidden object only where hidden ones are shown. */
function canBeHidden(object: CElementGraphique, { x, y }: Position): boolean {
  const { masque } = object
  const find = (excludeMasked: boolean) => object.distancePoint(x, y, excludeMasked, 8)
  const before = find(true)
  object.masque = true
  const found = [find(false), find(true), object.hasg(true)]
  object.masque = masque
  return found.join() === [before, -1, false].join()
}

/** Which objects the pointer finds elsewhere than they are drawn, or hidden, and which TikZ draws elsewhere. */
export function misplaced(list: CListeObjets, paper = sheet): readonly string[] {
  const { window } = paper
  const isInside = ({ x, y }: Position) => window.dansFenetre(x, y)
  const inside = everywhere.filter(isInside)
  return shown(list).flatMap(object => {
    svg.replaceChildren()
    const [page, written] = [inPage(object), inTikz(object, paper)]
    if (page.places.length === 0) return []
    const tried = [...inside, ...page.lines.filter((at, k) => k % 5 === 0 && isInside(at))]
    const lost = tried.find(at => !isFoundRightly(object, page, at))
    const shownStill = page.lines.slice(0, 1).find(at => !canBeHidden(object, at))
    const other =
      difference(page, written, window) ??
      inside.find(at => gap(at, page.places) > 2 && page.covers(at) !== written.covers(at))
    const told = (what: string, at?: Position) =>
      at ? [`${object.className} ${what} (${Math.round(at.x)}, ${Math.round(at.y)})`] : []
    return [
      ...told('is found otherwise at', lost),
      ...told('is found though it is hidden at', shownStill),
      ...told('is another one in TikZ at', other),
    ]
  })
}
