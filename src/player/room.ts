import { CAbsMaxRep, CAbsMinRep, COrdMaxRep, COrdMinRep } from '../calculation/objects/frameValues'
import { ObjectNatures } from '../kernel/base/kinds'
import { displayQueue } from '../kernel/base/queue'
import { type Position, WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { setReady4Typesetting } from '../kernel/model/listDisplay'
import { CRepere } from '../objects/geometry/frame'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import type { PreparedSvg } from './container'
import { legibleAt } from './figureView'
import { appearing } from './legible'
import { boxAsMade, narrow } from './TextRoom'

const { NTtPoint, NTtObj, NDroite, NSegment, NCercle, NLigneOuPoly, NLieu, NPointDansRepere } =
  ObjectNatures

/** From this width on a page shows figures as they are. */
const widthAtDesk = 1080

/** What a window at a desk shows of a figure: nobody has put anything outside to be seen. */
const usual = new WindowSize(1320, 720)

/** No figure was made in a narrower one. */
const narrowest = 600

/** For names, which stand beside their points, and farther from them as they grow. */
const marginFor = (grown: number, letters = 1) => Math.max(30, (12 + 8 * letters) * grown)

/** Where an object ends to the right and below, among other places, if its letters are so many times as large. */
function endsOf(object: CElementBase, grown: number): readonly Position[] {
  if (object instanceof CAffLiePt) {
    const { left, right, bottom } = boxAsMade(object)
    // Longer ones go on in another line, if they can.
    const most = object instanceof CCommentaire && !object.isLatex ? narrow / 2 : narrow
    const scale = right - left < most ? grown : 1
    const end = Math.min(left + scale * (right - left), usual.x - 5)
    return [{ x: Math.max(right, end) + 5, y: bottom + 5 }]
  }
  if (object.estDeNature(NLieu)) {
    const { absPoints, ordPoints, infoLignes } = object
    const count = infoLignes.reduce((sum, { nombrePoints }) => sum + nombrePoints, 0)
    const places = Array.from(absPoints.subarray(0, count), (x, k) => ({ x, y: ordPoints[k] }))
    const seen = places.filter(({ x, y }) => usual.dansFenetre(x, y))
    // A graph that goes on beyond every window has no end to show.
    const isGraph = object.pointATracer.estDeNature(NPointDansRepere)
    const isEndless = isGraph && seen.some(({ x }) => x > usual.x - 20)
    return isEndless ? seen.filter(({ x }) => x < narrowest) : seen
  }
  const margin = marginFor(grown)
  const isNamed = object.estDeNature(NTtPoint) && !object.nomMasque && object.decX >= 0
  const beside = isNamed ? marginFor(grown, object.nom.length) : 0
  return cornersOf(object).map(({ x, y }) => ({
    x: Math.max(x + margin, Math.min(x + beside, usual.x)),
    y: y + margin,
  }))
}

function cornersOf(object: CElementBase): readonly Position[] {
  if (object.estDeNature(NTtPoint)) return [object]
  if (object.estDeNature(NSegment))
    return [
      { x: object.x1, y: object.y1 },
      { x: object.x2, y: object.y2 },
    ]
  if (object.estDeNature(NCercle)) {
    const { centreX: x, centreY: y, rayon } = object
    return [
      { x: x + rayon, y },
      { x, y: y + rayon },
    ]
  }
  if (object.estDeNature(NLigneOuPoly))
    return object.absPoints.map((x, i) => ({ x, y: object.ordPoints[i] }))
  return []
}

/** What stands elsewhere in another window, as the ends of axes do. */
export function movedByWindow(list: CListeObjets): ReadonlySet<CElementBase> {
  const types = [CAbsMinRep, CAbsMaxRep, COrdMinRep, COrdMaxRep]
  const ends = list.col.filter(object => types.some(type => object instanceof type))
  return new Set(ends.flatMap(object => list.dependantsDe(object)))
}

/**
 * The window in which a graph was begun, since its axes meet in the middle of that at first: it goes on to all
 * sides from there. Axes that end somewhere say themselves how much they need.
 */
function windowOfGraph({ col }: CListeObjets): Position {
  const origins = col
    .filter(object => object instanceof CRepere)
    .filter(frame => frame.existe && frame.axes().some(axis => axis.estDeNature(NDroite)))
    .map(({ o }) => o)
    .filter(({ x, y }) => x <= usual.x && y <= usual.y)
  const [x, y] = [origins.map(({ x }) => 2 * x), origins.map(({ y }) => 2 * y)]
  return { x: Math.max(0, ...x), y: Math.max(0, ...y) }
}

/**
 * Gives a figure whose size the page leaves open more room than the window has, where something would be
 * cut off which can be seen at a desk, or will be when a button is pressed. It is then shown smaller. The
 * result says whether the figure has been computed for that.
 */
export async function makeRoom(
  { svg, width, height, isGiven, isLowFrame }: PreparedSvg,
  doc: CKorvantixDoc,
  random: boolean,
): Promise<boolean> {
  const { dimMinFig: least, listePr: list } = doc
  const grow = (places: readonly Position[]) => {
    const [right, bottom] = [places.map(({ x }) => x), places.map(({ y }) => y)]
    if (!isGiven.width) svg.setAttribute('width', `${Math.max(width, ...right)}`)
    if (!isGiven.height) svg.setAttribute('height', `${Math.max(height, ...bottom)}`)
  }
  // Some figures say themselves how much they need.
  grow([least])
  const isAsAtDesk = width >= widthAtDesk && !isLowFrame
  if (isAsAtDesk || least.x > width || (isGiven.width && isGiven.height)) return false
  list.positionneFull(random, usual)
  if (list.useLatex) {
    // It tells there if formulas can't be typeset.
    doc.svg = svg
    setReady4Typesetting(list, true)
    await displayQueue(list.id).idle()
  }
  const toAppear = appearing(list)
  const graph = windowOfGraph(list)
  const [mostX, mostY] = [Math.max(usual.x, graph.x), Math.max(usual.y, graph.y)]
  const moved = movedByWindow(list)
  const shown = list.col
    .filter(object => object.existe && !object.estElementIntermediaire() && !moved.has(object))
    .filter(object => object.estDeNature(NTtObj) && (!object.masque || toAppear.has(object)))
  // Curves of graphs go on to all sides: they count where nothing else tells how wide the figure was.
  const others = shown.filter(
    object => !(object.estDeNature(NLieu) && object.pointATracer.estDeNature(NPointDansRepere)),
  )
  const isTold = [graph, ...others.flatMap(cornersOf)].some(({ x }) => x >= narrowest)
  const objects = isTold ? others : shown
  const placesWith = (grown: number) => {
    const ends = objects
      .flatMap(object => endsOf(object, grown))
      .filter(({ x, y }) => x <= mostX && y <= mostY)
    return [least, ...ends, { x: Math.min(graph.x, usual.x), y: 0 }]
  }
  const widest = (places: readonly Position[]) => Math.max(width, ...places.map(({ x }) => x))
  let places = placesWith(1)
  // The smaller it is shown, the larger are its letters.
  if (!isGiven.width)
    for (let i = 0; i < 3; i++) places = placesWith(legibleAt(widest(places) / width))
  // A figure that is shown smaller has room below, and no graph makes it higher than its place.
  const scale = isGiven.width ? 1 : widest(places) / width
  grow([...places, { x: 0, y: Math.min(graph.y, scale * height) }])
  return true
}
