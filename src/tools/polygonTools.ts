/*
 * Makes the tools for polygons and broken lines. Free shapes share one collector of vertices,
 * which returns null when the user gave too few; the caller then stops without adding anything.
 * Square, rectangle, rhombus and equilateral triangle are rows for builtPolygon, which takes a
 * construction and the order of the corners. Parallelogram and regular polygon create image points
 * under a transformation, which must enter the list before its images. A closed outline repeats
 * its first vertex at the end.
 */
import { verticesForm } from '../dialogs/geometryForms'
import * as polygons from '../editing/constructions/polygons'
import type { TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import { Builder, flatAngle } from '../objects/Builder'
import { CPointImage } from '../objects/display/images'
import { CSurfacePolygone } from '../objects/display/surfaces'
import { CRotation, CTranslation } from '../objects/display/transformations'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { builtPolygon, join, outline } from './builtPolygons'
import { anyPoint } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** Pupils see their polygons filled. */
const fill = ({ list, styles }: ToolRun, bord: CPolygone) =>
  create(CSurfacePolygone, list, { ...styles.lightSurface(), bord })

/**
 * How the shared collector behaves for one kind of figure: a polygon closes on its first vertex, a
 * broken line may run through it and go on.
 */
interface Collecting {
  readonly hint: TextKey
  /** The first vertex again ends the collection. */
  readonly closes: boolean
  /** What the user is told who comes back to the first vertex at once. */
  readonly tooFew: TextKey
}

/**
 * Collects vertices until the stop button or, where this closes the figure, the first one again. A
 * point can be passed several times, but not twice in a row. Null when there are too few.
 */
async function vertices(run: ToolRun, collecting: Collecting): Promise<readonly CPt[] | null> {
  const { hint, closes, tooFew } = collecting
  // Filled by run.collect. The closures below read it when they are called, so they follow the
  // vertices as these come in.
  const found: CPt[] = []
  const line = (...colPoints: CPt[]) =>
    create(CLigneBrisee, run.list, { ...run.styles.line(), colPoints })
  const inside = (end: CPt): readonly CElementGraphique[] => {
    // Closes the figure through the pointer: with A and B found this is A, B, pointer, A. The
    // outline is hidden and serves as the border that the fill needs.
    const bord = create(CPolygone, run.list, { colPoints: [...found, end, found[0]] })
    return [Object.assign(bord, { masque: true }), fill(run, bord)]
  }
  // A finger is not there between two presses: the sides so far do not wait for it.
  const path = (end: CPt): readonly CElementGraphique[] => [
    ...(closes && found.length > 1 && run.app.exercise !== null ? inside(end) : []),
    ...(found.length > 1 ? [line(...found)] : []),
    ...found.slice(-1).map(latest => line(latest, end, ...(closes ? [found[0]] : []))),
  ]
  // Becomes false just when the user returns to the first vertex too early. Stopping by the button
  // leaves it true, since the button needs three vertices.
  let isEnough = true
  await run.collect(found, async () => {
    // Never the last one, not even when a polygon has just ended: many end one by a double click.
    const again = found.filter(point => point !== found.at(-1))
    const next = await run.pickOrStop(anyPoint, { hint, preview: path, again }, found.length > 2)
    // The stop button and vertices other than the first go straight through. For the very first
    // pick found[0] is undefined, so that point passes here too.
    if (next === null || next !== found[0]) return next
    // With A and B found, pressing A again is too early: null ends the collection and the warning
    // follows. With A, B and C, the same press ends a polygon, while a broken line takes A as a
    // further vertex.
    isEnough = found.length > 2
    return closes || !isEnough ? null : next
  })
  if (isEnough) return found
  await run.warn(tooFew)
  return null
}

export const polygone: Tool = {
  name: 'Polygone',
  id: 32864,
  level: 0,
  at: ['Polys', 1],
  styles: ['line'],
  async run(run) {
    const points = await vertices(run, { hint: 'indCrPoly', closes: true, tooFew: 'ch41' })
    if (points === null) return
    // The collector does not store the closing press, so the first vertex is repeated here: A, B,
    // C becomes A, B, C, A.
    const colPoints = [...points, points[0]]
    const bord = create(CPolygone, run.list, { ...run.styles.line(), colPoints })
    // addNew may return another object than bord, and the fill must belong to the one that is in
    // the figure.
    const polygon = await run.addNew(bord)
    if (run.app.exercise !== null) run.addMissing(fill(run, polygon))
    run.commit()
  },
}

export const carre = builtPolygon({
  name: 'Carre',
  id: 32990,
  level: 0,
  at: ['Polys', 3],
  construction: polygons.carreDirect,
  // The corners are listed in the order in which the outline passes them.
  corners: (a, b, { C, D }) => [a, b, C, D],
})

export const rectangle = builtPolygon({
  name: 'Rectangle',
  id: 32998,
  level: 0,
  at: ['Polys', 5],
  construction: polygons.rectangle,
  corners: (a, b, { C, D }) => [a, b, C, D],
})

/** On a diagonal. */
export const losange = builtPolygon({
  name: 'Losange',
  id: 33002,
  level: 0,
  at: ['Polys', 7],
  construction: polygons.losange,
  // Here a and b face each other, so C and D stand between them. In the order a, b, C, D the
  // diagonal would become a side.
  corners: (a, b, { C, D }) => [a, C, b, D],
})

export const triangleEq = builtPolygon({
  name: 'TriangleEq',
  id: 32991,
  level: 0,
  at: ['Polys', 4],
  construction: polygons.triangleEq,
  corners: (a, b, { C }) => [a, b, C],
})

export const parallelog: Tool = {
  name: 'Parallelog',
  id: 33034,
  level: 0,
  at: ['Polys', 6],
  styles: ['point', 'line'],
  async run(run) {
    const { list, styles } = run
    const a = await run.pick(anyPoint, { hint: 'ind2Pt1' })
    const b = await run.pick(anyPoint, { hint: 'ind2Pt2', slides: true })
    // Moves b to a, and therefore c to the fourth vertex. With a (0, 0), b (4, 0) and c (5, 3),
    // the shift is (-4, 0) and the vertex (1, 3).
    const transformation = create(CTranslation, list, { or: b, ex: a })
    const opposite = (antecedent: CPt) =>
      create(CPointImage, list, { ...styles.point(), antecedent, transformation })
    const preview = (mousePoint: CPt) => {
      const d = opposite(mousePoint)
      // The transformation is listed before the point it produces, and both before the outline.
      return [transformation, d, ...outline(run, [a, b, mousePoint, d])]
    }
    const c = await run.pick(anyPoint, { hint: 'ind3Pt3', preview })
    // Added after the last pick, so leaving the tool earlier puts no transformation into the
    // figure. It has to precede the fourth vertex, which is added while the arguments of join are
    // evaluated.
    run.add(transformation)
    join(run, [a, b, c, run.add(opposite(c))])
    run.commit()
  },
}

/** Vertices that are images of one another, so that centre and first vertex move all of it. */
export const polygoneReg: Tool = {
  name: 'PolygoneReg',
  id: 32992,
  level: 0,
  at: ['Polys', 8],
  styles: ['point', 'line'],
  once: true,
  async run(run) {
    const { list, styles } = run
    const { n } = await run.ask(verticesForm)
    const centre = await run.pick(anyPoint, { hint: 'indCentre', slides: true })
    const builder = new Builder(list, () => {})
    // A full turn divided by the number of vertices, written as a formula: 72 degrees for n = 5.
    const angle = builder.angle(`2*${flatAngle}/${n}`)
    const transformation = create(CRotation, list, { centre, angle })
    // Each vertex is the image of the one before it, starting from the first. The loop begins at 1
    // because that first one is given: n = 4 yields three new points.
    const others = (first: CPt) => {
      const found: CPt[] = []
      for (let k = 1; k < n; k++) {
        const antecedent = found.at(-1) ?? first
        found.push(create(CPointImage, list, { ...styles.point(), antecedent, transformation }))
      }
      return found
    }
    const outer = (vertices: readonly CPt[]) =>
      create(CPolygone, list, { ...styles.line(), colPoints: [...vertices, vertices[0]] })
    const preview = (first: CPt) => {
      const vertices = others(first)
      return [transformation, ...vertices, outer([first, ...vertices])]
    }
    const first = await run.pick(anyPoint, { hint: 'indPolReg', preview })
    run.add(transformation)
    // The images are added in the order of the chain, so each finds its antecedent already in the
    // list.
    const vertices = [first, ...others(first).map(vertex => run.add(vertex))]
    run.add(outer(vertices))
    run.commit([centre, ...vertices])
  },
}

export const ligneBrisee: Tool = {
  name: 'LigneBrisee',
  id: 33056,
  level: 0,
  at: ['Polys', 2],
  styles: ['line'],
  async run(run) {
    // Coming back to the first vertex does not end a broken line once it has three vertices, so
    // the stop button does. The points are used as collected, with nothing appended.
    const colPoints = await vertices(run, { hint: 'indCrLigne', closes: false, tooFew: 'ch42' })
    if (colPoints === null) return
    await run.addNew(create(CLigneBrisee, run.list, { ...run.styles.line(), colPoints }))
    run.commit()
  },
}
