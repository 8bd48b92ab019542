/*
 * Builds the tools that read an angle from a dial laid on the figure. `protractor` holds the
 * shared course: a centre is picked, then the point at zero, then a place is taken whose direction
 * is rounded to whole degrees. What differs is passed in as `make`, which builds the lasting
 * objects, and `show`, which adds to the preview. The arcs take the number as their angle at the
 * centre, while the angle tool turns it into a calculation first.
 */
import { genereNomPourCalcul } from '../calculation/language/names'
import { CValeurAngle } from '../calculation/objects/CValeur'
import { affAngle } from '../editing/constructions/measures'
import { uniteDegre } from '../kernel/base/constants'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { Builder } from '../objects/Builder'
import { CArcDeCercle, CGrandArcDeCercle } from '../objects/geometry/arcs'
import { CDemiDroiteOA } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { dial, reading } from './dial'
import { anyPoint } from './kinds'
import type { Tool, ToolRow } from './Tool'
import type { ToolRun } from './ToolRun'

/** Whole degrees from one direction to another, from -179 to 180, counterclockwise. */
function degrees(centre: Position, start: Position, end: Position): number {
  // The y of the window grows downwards, so it is subtracted the other way round from x to make
  // angles grow counterclockwise.
  const direction = ({ x, y }: Position) => Math.atan2(centre.y - y, x - centre.x)
  const turn = Math.round(((direction(end) - direction(start)) * 180) / Math.PI)
  // The inner remainder can be negative, hence the added 360. A turn of 270 gives 449 % 360 - 179
  // = -90, and -180 gives 359 - 179 = 180, so a half turn has one value only.
  return ((((turn + 179) % 360) + 360) % 360) - 179
}

/** A protractor is laid on a point, its zero is turned to another, and an angle is read. */
function protractor(
  row: ToolRow & Pick<Tool, 'styles'>,
  make: (run: ToolRun, centre: CPt, start: CPt, angle: number) => void,
  show: (run: ToolRun, centre: CPt, start: CPt, end: CPt) => readonly CElementBase[] = () => [],
): Tool {
  return {
    ...row,
    // The result of `degrees` is used as it is, without conversion, so the figure has to count in
    // degrees.
    available: ({ listePr }) => listePr.uniteAngle === uniteDegre,
    async run(run) {
      const draw = (build: (b: Builder) => void) => {
        const objects: CElementBase[] = []
        // The builder hands its objects to this array, which is returned as the preview.
        build(new Builder(run.list, object => objects.push(object)))
        return objects
      }
      const centre = await run.pick(anyPoint, { hint: 'indSommet' })
      const preview = (toward: CPt) => draw(b => dial(b, centre, toward))
      const start = await run.pick(anyPoint, { hint: 'Rap2', preview })
      const at = await run.place('Rap3', toward => [
        ...draw(b => {
          dial(b, centre, start)
          reading(b, start, centre, toward)
        }),
        ...show(run, centre, start, toward),
      ])
      // Only the position of the third place counts: it gives the number, and no point is passed
      // on for it.
      make(run, centre, start, degrees(centre, start, at))
    },
  }
}

function arcByProtractor(row: ToolRow, type: ClassOf<CArcDeCercle>): Tool {
  return protractor(
    { ...row, styles: ['line'] },
    (run, o, a, degrees) => {
      // On its way the arc ends at the pointer; the one that is kept has a rounded value instead
      // and no end point.
      const angleAuCentre = new CValeurAngle(run.list, degrees)
      run.addMissing(create(type, run.list, { ...run.styles.line(), o, a, angleAuCentre }))
      run.commit()
    },
    ({ list, styles }, o, a, pointFinArc) => [
      create(type, list, { ...styles.line(), o, a, pointFinArc }),
    ],
  )
}

export const arcsByProtractor: readonly Tool[] = [
  arcByProtractor(
    { name: 'ArcParRapporteur', id: 33036, level: 0, at: ['Cercles', 6] },
    CArcDeCercle,
  ),
  arcByProtractor(
    { name: 'ArcGrandParRapporteur', id: 33037, level: 0, at: ['Cercles', 7] },
    CGrandArcDeCercle,
  ),
]

/** The angle becomes a calculation, by which it can be changed later. */
export const angleByProtractor = protractor(
  { name: 'Rapporteur', id: 33085, level: 0, at: ['Transf', 7], styles: ['line', 'angleMark'] },
  (run, o, a, degrees) => {
    const { app, list, styles } = run
    const nomCalcul = genereNomPourCalcul(list, 'ang', true)
    // The number becomes the text of a calculation, and the measure below is applied to that
    // calculation, not to the bare number.
    const angle = run.build(b => b.calculation(nomCalcul, String(degrees)))
    run.addMissing(create(CSegment, list, { ...styles.line(), point1: o, point2: a }))
    const { side, mark, display } = run.apply(affAngle, angle, a, o)
    const [couleur, style] = [styles.getCouleur(), styles.getStyleTrait()]
    run.change(side, { couleur, style })
    run.change(mark, styles.angleMark(1))
    run.change(display, { couleur, couleurFond: app.doc.couleurFond, taillePolice: 14 })
    run.commit([])
  },
  ({ list }, o, _start, a) => [create(CDemiDroiteOA, list, { o, a })],
)
